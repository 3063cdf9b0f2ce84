/*
 * Follows the player through her dealings with others: following, searching, blocking, the weekly
 * ranking and the tags of posts and players. The residents' side is set up directly in the
 * server's world, and the dialogs are then worked by pressing named nodes. Lists come in pages, so
 * a row can be reached only while its page is shown, and many steps check what happens when a page
 * empties. Results are compared both on screen and in the server's books.
 */
#include "tests/lookbook_editor/InEditor.h"

#include "Classes/game/lookbook/dialogs/LookBookTagDialogs.h"
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "outside/server/lookbook/WeeklyRanking.h"

using testing::ElementsAre;

namespace {

// Searches depth first and tests the node itself before its children, so the first match in tree
// order wins. Gives null if nothing fits; the starting node must not be null.
Node* findBelow(Node* node, const std::function<bool(const Node*)>& fits)
{
    if (fits(node)) return node;
    for (Node* child : node->children())
        if (Node* found = findBelow(child, fits)) return found;
    return nullptr;
}

} // namespace

class Players : public InEditor {
protected:
    // So many residents both ways.
    void followResidents(int count)
    {
        servers.game.change([&](outside::World& world) {
            // The comma joins both calls into one loop body, so each resident is followed and
            // follows back.
            for (int i = 0; i < count; ++i)
                outside::follow(world, code, Hazel + i), outside::follow(world, Hazel + i, code);
        });
    }
    // Returns the rows of the page now shown, not the whole list, and doesn't wait for the list to
    // appear.
    std::vector<LookBookFollowItem*> followRows()
    {
        return rowsOf<LookBookFollowItem>(dynamic_cast<QzCellList*>(player.find("player_list")));
    }
    // Waits for the row, which lets a test press it right after a search or a change of page.
    Node* rowOf(int playerCode) { return player.waitFor("player_" + std::to_string(playerCode)); }
};

TEST_F(Players, FollowedOnesComeOnceEachOverThreePages)
{
    arrive();
    followResidents(13);
    openLookbook();
    press("avatar_followingnum_layer");
    player.takePicture("follows");
    // A multiset keeps repeats: somebody shown on two pages would make it longer than the server's
    // set. It is also sorted, which the element by element comparison below relies on.
    std::multiset<int> seen;
    for (int page = 1; page <= 3; ++page) {
        EXPECT_EQ(player.read("pagenum_label"), std::to_string(page) + "/3");
        for (const auto* row : followRows()) seen.insert(row->player.playerId);
        if (page < 3) press("nextpage_btn");
    }
    EXPECT_TRUE(std::ranges::equal(seen, bookOf(code).following));
    EXPECT_FALSE(player.find("nextpage_btn"));
    // Goes back from page 3 to page 2, where Hazel + 7 stands.
    press("uppage_btn");
    press(rowOf(Hazel + 7), "list_unfollowing_btn");
    EXPECT_EQ(player.read("following_count_label"), "Following 12/999");
    EXPECT_FALSE(bookOf(code).following.contains(Hazel + 7));
    // The count on the page below must have followed the dialog, from 13 down to 12.
    press("title_close");
    EXPECT_EQ(player.read("avatar_followingnum_label"), "Following 12");

    press("avatar_followersnum_layer");
    EXPECT_FALSE(player.find("add_player_btn"));
    press("nextpage_btn");
    // Unfollowing ended one direction only, so she is still among the followers and can be
    // followed again, back to 13.
    press(rowOf(Hazel + 7), "list_follow_btn");
    EXPECT_EQ(bookOf(code).following.size(), 13u);
    player.tap(rowOf(Hazel + 7)->findByName("list_avatar_head"));
    EXPECT_TRUE(reaches(GameNumber::LookBookOther));
}

TEST_F(Players, AreFoundByNameByIdAndAmongFriends)
{
    // The player's own name also starts with "Haze", so a search for it would find her too if she
    // weren't left out.
    arrive({.prepare = [](outside::Player& her) { her.friends = {Hazel + 3}, her.name = "Hazelnut"; }});
    openLookbook();
    press("avatar_followingnum_layer");
    EXPECT_TRUE(shows(text(700072)));
    const auto search = [this](const char* field, const std::string& wanted) {
        write(field, wanted);
        press("search_btn_layer");
    };
    press("add_player_btn");
    player.takePicture("follows-choice");
    press("add_type_search_layer");
    // Two letters are too few, and the client doesn't even ask the server.
    search("search_name_label", "ha");
    EXPECT_EQ(sent("/searchusername"), 0u);
    // The quote and backslash must reach the server escaped; the search then simply finds nobody.
    search("search_name_label", "\"no\\body");
    EXPECT_TRUE(shows(text(700097)));
    // Capitals make no difference, and one row means that the player herself is not among the
    // hits.
    search("search_name_label", "hAZE");
    ASSERT_EQ(followRows().size(), 1u);
    player.takePicture("follows-search");
    press(rowOf(Hazel), "list_follow_btn");

    // Cancelling the search returns to the followed ones, now the one just added.
    press("search_cancel_btn");
    EXPECT_EQ(followRows().size(), 1u);
    press("add_player_btn");
    press("add_type_searchid_layer");
    // Her own id and a text that is no number are each turned down with their own words. The first
    // pair names the type that the braces after it take on.
    for (const auto& [wanted, words] : {std::pair(std::to_string(code), 700158), {"2x", 700157}}) {
        search("search_id_label", wanted);
        EXPECT_TRUE(shows(text(words)));
    }
    search("search_id_label", std::to_string(Hazel + 9));
    EXPECT_TRUE(rowOf(Hazel + 9));
    press("search_cancel_btn");
    press("add_player_btn");
    press("add_type_sync_layer");
    EXPECT_TRUE(rowOf(Hazel + 3));
}

TEST_F(Players, AreBlockedAndUnblockedPageByPage)
{
    arrive();
    followResidents(7);
    // Eight namesakes fill more than one page of hits, and five players are blocked from the
    // start.
    servers.game.change([&](outside::World& world) {
        for (int i = 20; i < 28; ++i) world.players.at(Hazel + i).name = "<br/>Twin " + std::to_string(i);
        for (int i = 30; i < 35; ++i) outside::block(world, code, Hazel + i);
    });
    // Confirms the question that the row's button brings up; the row must be on the page shown.
    const auto answerYes = [this](int playerCode, const char* button) {
        press(rowOf(playerCode), button);
        press("button_002");
    };
    openLookbook();
    press("blocklist_btn");
    press("addblock_btn");
    press("following_btn");
    player.takePicture("blocks-search");
    // Seven are followed and six fit on a page, so Hazel + 6 stands alone on the second. Blocking
    // her empties that page and the dialog must fall back to 1/1.
    press("down_btn");
    answerYes(Hazel + 6, "block_btn");
    EXPECT_EQ(player.read("pagenum_label"), "1/1") << "she was the only one on her page";
    EXPECT_EQ(player.read("avatar_followingnum_label"), "Following 6");
    EXPECT_EQ(player.read("avatar_followersnum_label"), "Followers 6") << "it ends both ways";
    // Her posts have to leave the list behind the dialog as well.
    for (const LookBookLogItem* card : list()->rows()) EXPECT_NE(card->post()->attribute.ownerId, Hazel + 6);

    write("search_enter_label", "twin ");
    press("search_btn");
    // Moves to the second page on purpose: the next search has a single hit and must start from
    // page one again.
    press("down_btn");
    write("search_enter_label", "twin 21 "); // as a phone completes it
    press("search_btn");
    press(rowOf(Hazel + 21), "block_btn");
    EXPECT_TRUE(shows("You and <br/>Twin 21 won't"));
    // After the refusal the notice is put away with button_001 and the first question is still
    // there to be confirmed again. Once that works, the search has no hit left and says so.
    refuseNext("/addlbblack", 3);
    press("button_002");
    EXPECT_TRUE(shows("so <br/>Twin 21 can't"));
    press("button_001");
    press("button_002");
    EXPECT_TRUE(shows(text(700097)));
    press("title_close");

    press("blocklist_btn");
    player.wait(3);
    player.takePicture("blocks");
    // The list now holds 5 + 1 + 1 = 7, which puts Hazel + 34 alone on page two. Unblocking her
    // leaves one page and 6 blocked.
    press("down_btn");
    answerYes(Hazel + 34, "unblock_btn");
    EXPECT_EQ(player.read("pagenum_label"), "1/1");
    EXPECT_EQ(bookOf(code).blocked.size(), 6u);
}

TEST_F(Players, AWeekOfPopularityEndsInAReward)
{
    arrive();
    const std::string id = publish(code, viewOf("Popular"));
    openLookbook();
    press("btn_hotrank");
    EXPECT_EQ(player.read("selfrank_line_ranking_text_label"), "No rank");
    EXPECT_EQ(player.read("tips_label"), "Week (1)");
    press("title_close");

    servers.game.change([&](outside::World& world) {
        // Ten large presents make 2,500, so each is worth 250.
        for (int i = 20; i < 30; ++i) outside::present(world, Hazel + i, std::stoi(id), outside::Present::Large, now());
    });
    press("btn_hotrank");
    player.takePicture("ranking");
    EXPECT_EQ(player.read("selfrank_line_hotvalue_label"), "2,500");
    EXPECT_TRUE(player.find("selfrank_line_icon"));
    press("send_rank_tab_layer");
    player.takePicture("ranking-givers");
    // Opening a tab takes its mark away, while the tab not yet visited keeps its own.
    EXPECT_FALSE(player.find("send_rank_tab_new") || player.find("rank_rules_layer"));
    EXPECT_TRUE(player.find("new_rank_tab_new"));

    // Five seconds past the end of the week, with the dialog left open: it must move to week 2 by
    // itself and start from 0.
    passTime(outside::secondsToNextPhase(now()) + 5);
    player.wait(2);
    EXPECT_EQ(player.read("tips_label"), "Week (2)");
    press("pop_rank_tab_layer");
    EXPECT_EQ(player.read("selfrank_line_hotvalue_label"), "0");
    // Equal points share a rank and the next one is skipped: 3, 3, 5.
    for (const auto& [resident, rank] : {std::pair(Hazel + 2, "3"), {Hazel + 3, "3"}, {Hazel + 4, "5"}})
        EXPECT_EQ(textIn(rowOf(resident), "rank_line_ranking_label"), rank);
    player.tap(rowOf(Hazel)->findByName("rank_line_head_icon"));
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));

    // A new day and a new login come before the mail is looked for, and the reward must have been
    // sent once, not per visit.
    nextDay();
    comeAgain();
    onServer([](outside::Player& her) {
        EXPECT_EQ(std::ranges::count(her.mails, outside::Mail::HotRank, &outside::Mail::kind), 1);
    });
    const int diamonds = count(ItemId::Diamonds);
    press("mail_button");
    player.wait(1.1);
    // The cast gives null for nodes that are no label, so the search can pass over the whole
    // scene.
    const auto title = [](const Node* node) {
        const auto* label = dynamic_cast<const Label*>(node);
        return label && label->text() == "Lookbook, issue 1";
    };
    player.tap(findBelow(player.scene(), title));
    player.wait(1);
    EXPECT_TRUE(shows("1st"));
    press("button_40016");
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 100);
    expectBooksBalance();
}

// --- tags ---

TEST_F(Players, APostTakesUpToFiveTags)
{
    arrive();
    openEditor();
    // 507 is chosen beforehand; 999 must not take up one of the five places.
    LookBookChooseTagDialog::showView(editor(), {507, 999});
    player.wait(0.6);
    // 507 and 501 to 504 fill the five places, so 505 is not taken. The second tap on 501 frees a
    // place, which 506 gets, leaving 502, 503, 504, 506 and 507.
    for (const int tag : {501, 502, 503, 504, 505, 501, 506}) press("tag_" + std::to_string(tag));
    player.takePicture("tags-of-post");
    press("button_70052");
    publishLook();
    EXPECT_THAT(postOf(newestPost(code)).tags, ElementsAre(502, 503, 504, 506, 507));
}

TEST_F(Players, HerOwnTagsChangeWhenTheDialogCloses)
{
    arrive();
    GameManager::getInstance()->setLookbookTags({503, 501});
    std::vector<int> heard;
    PBase* scene = PBase::getInstance();
    // Both events go into one vector so that their order can be checked: 0 stands for a change, a
    // tag number for a selection, and -1 for a selection without a value.
    Events::get().on(scene, "EVENT_CHANGELOOKBOOKTAG", [&](Event&) { heard.push_back(0); });
    Events::get().on(scene, "EVENT_SELECTLOOKBOOKTAG", [&](Event& event) { heard.push_back(event.valueOr(-1)); });
    LookBookTagDialog::showView(scene);
    player.wait(0.6);
    press(player.find("tag_506"), "lb_category02_tag_add");
    // Held for 0.7 seconds rather than tapped, which brings up the delete button pressed below.
    player.press("tag_503", 0.7);
    player.takePicture("tags-of-player");
    press(player.find("tag_503"), "lb_category01_tag_delete");
    // Adding and deleting stay inside the dialog; nobody is told yet.
    EXPECT_THAT(heard, ElementsAre());
    // Leaves the editing state, so that the next tap on a tag selects it instead. That closes the
    // dialog, which reports the change first and the chosen tag second.
    press("lb_edit_bg");
    press("tag_506");
    EXPECT_THAT(GameManager::getInstance()->getLookbookTags(), ElementsAre(501, 506));
    EXPECT_THAT(heard, ElementsAre(0, 506));
}
