/*
 * Plays an opened lookbook post through the client's own buttons: its messages, likes, presents,
 * clothes and the visits that start from it. A test logs in, has posts on the server, opens the
 * lookbook and a post, taps, and then compares the screen, the client's rows and the server's
 * world. The server is also changed behind the client's back, or told to refuse or lose a reply,
 * which has to be arranged before the tap that sends the request.
 */
#include "tests/lookbook_editor/InEditor.h"

#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/rows/LookBookMessageItem.h"
#include "Classes/game/scene/dressup/LookPiecesList.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "gxlib/GXEditBox.h"

using testing::ElementsAre;

class Detail : public InEditor {
protected:
    // typed() adds "_field" to this name to reach the edit box, while write() takes it as it is.
    static constexpr char Box[] = "diary_message_frame_label";

    // Waits for the list, since it may still be opening after a tap. The result holds bare
    // pointers to the list's rows, so the tests call this again after each send or delete instead
    // of keeping a vector.
    std::vector<LookBookMessageItem*> messages()
    {
        return rowsOf<LookBookMessageItem>(dynamic_cast<QzCellList*>(player.waitFor("message_list")));
    }
    std::string typed() { return dynamic_cast<gxlib::GXEditBox*>(player.find(std::string(Box) + "_field"))->getText(); }
    void send(const std::string& words)
    {
        write(Box, words);
        press("diary_message_send_btn");
    }
    // Serves refused gifts as well as accepted ones, so it checks nothing itself; callers compare
    // stock or popularity afterwards.
    void give(int kind)
    {
        press("send_present_" + std::to_string(kind));
        dismissRewards();
    }
    // The givers' dialog lies over the post and has to go first. btn_back then leaves the post, so
    // that openPost can pick another one from the list.
    void closeGivers()
    {
        press("title_close");
        press("btn_back");
    }
};

TEST_F(Detail, SheReadsWritesAnswersAndDeletes)
{
    arriveEquipped();
    wire::Player& ann = secondAccount();
    // Markup and quotes in the name show whether it is escaped on the wire and drawn as plain
    // text, here and in the reply prefix below.
    onServer([](outside::Player& her) { her.name = "<br/>\"Ann\""; }, ann.code);
    const std::string id = publish(ann.code, viewOf("Say something"), 60);
    servers.game.change([&](outside::World& world) {
        // Times rise with i, so "Number 12", the one by Ann, is the newest and heads the list, and
        // "Number 0" comes last.
        for (int i = 0; i < 13; ++i)
            outside::leaveMessage(world, {.post = std::stoi(id),
                                          .time = now() - 50 + i,
                                          .writer = i == 12 ? ann.code : Hazel + i,
                                          .text = "Number " + std::to_string(i)});
    });
    openLookbook();
    openPost(id);
    EXPECT_EQ(player.read("comment_icon_comment_count"), "13");
    EXPECT_EQ(player.read("diary_text_name_label"), "<br/>\"Ann\"");
    press("comment_icon_like_icon");
    EXPECT_EQ(player.read("comment_icon_like_count"), "1");
    // The row in the list behind the post must learn of the like too, not just the counter on
    // screen.
    EXPECT_TRUE(list()->rowOf(id)->post()->attribute.isLiked);

    press("comment_icon_comment_icon");
    // Ten of the thirteen messages come with the first page. The assertion also guards the
    // indexing that follows.
    ASSERT_EQ(messages().size(), 10u);
    // The top message and the post are both Ann's, so the reader may not delete it.
    EXPECT_FALSE(messages()[0]->findByName("diary_message_delete_btn")->isVisible());
    // Each of these counts as empty: nothing, blanks, a reply prefix with no name or words, and
    // the wide and no-break spaces that a plain blank check would miss.
    for (const char* nothing : {"", "   ", "Reply :", "\u3000\u00a0"}) send(nothing);
    EXPECT_EQ(sent("/lbaddmessage"), 0u);
    // A refusal must leave the words in the box, so that the second tap on send works without
    // typing them again.
    refuseNext("/lbaddmessage", 7);
    const std::string words = "So \"nice\" \\ <font size=\"99\">!";
    send(words);
    EXPECT_EQ(typed(), words);
    press("diary_message_send_btn");
    EXPECT_TRUE(shows(words));

    // One backspace too many still leaves an answer.
    for (std::size_t hers = 1; const std::string kept : {"Reply <br/>\"Ann\":", "Reply <br/>\"Ann\"", ""}) {
        // Each answer goes on top and pushes Ann's message down by one: it is at 1 below the words
        // just sent, then at 2, then at 3.
        press(messages()[hers++], "diary_message_withdraw_btn");
        ASSERT_EQ(typed(), "Reply <br/>\"Ann\":");
        send(kept + "A rather long answer");
        EXPECT_EQ(messages()[0]->message.messageText, "A rather long answer");
        // With the prefix whole, or short of its colon, the answer still goes to Ann; with the
        // prefix wiped out it becomes a plain message with addressee 0.
        EXPECT_EQ(messages()[0]->message.addresseeId, kept.empty() ? 0 : ann.code);
    }
    player.wait(3);
    player.takePicture("detail-messages");
    // Takes away the third answer, the one without an addressee. The two answers to Ann move up to
    // 0 and 1 and the earlier words to 2.
    press(messages()[0], "diary_message_delete_btn");
    ASSERT_EQ(messages().size(), 10u);
    EXPECT_EQ(messages()[0]->message.addresseeId, ann.code);
    ASSERT_EQ(messages()[2]->message.messageText, words);
    // The id is read from the client's row while the capture is built, before the server drops the
    // message. The client still shows the row and so can ask to delete what is already gone.
    servers.game.change(
        [id = std::stoi(messages()[2]->message.msgId)](outside::World& world) { outside::removeMessage(world, id); });
    press(messages()[2], "diary_message_delete_btn");
    EXPECT_EQ(messages()[2]->message.messageText, "Number 12") << "Ann has deleted it just before";

    auto* board = dynamic_cast<QzCellList*>(player.find("message_list"));
    // Index 9 is the last row of the first page; pulling on from there fetches the older messages.
    board->scrollToItemByIndex(9);
    player.drag(Vec2{384, 200}, {384, 600}, 1);
    player.wait(1);
    // 13 from the start, plus the words and three answers, less the two deleted, make 15.
    ASSERT_EQ(messages().size(), 15u);
    EXPECT_EQ(messages().back()->message.messageText, "Number 0");
    // Back closes just the message list; the post below stays open and its counter has followed
    // the changes.
    player.pressBack();
    player.wait(0.6);
    EXPECT_FALSE(player.find("message_list"));
    ASSERT_TRUE(player.find("post_detail"));
    EXPECT_EQ(player.read("comment_icon_comment_count"), "15");
    expectBooksBalance();
}

TEST_F(Detail, AMessageNeedsNoListThatHasCome)
{
    arriveEquipped();
    const std::string id = publish(Hazel, viewOf(""), 60);
    openLookbook();
    openPost(id);
    EXPECT_TRUE(shows(text(700055)));
    // The list itself is refused, so the dialog opens without rows. Sending must still work and
    // put the new message in as the sole row.
    refuseNext("/lbgetmessageinfo", 2);
    press("comment_icon_comment_icon");
    EXPECT_TRUE(shows(text(700318)));
    send("First!");
    EXPECT_EQ(messages().size(), 1u);
}

TEST_F(Detail, ListsTheOwnersClothesAndSurvivesAForeignFrame)
{
    arriveEquipped();
    outside::Composition view;
    outside::fromJson(viewOf("Line one\nline two"), view);
    // All three keys get the same far-off position, which the client has to cope with when it
    // draws the post.
    view.placed[100] = view.placed[102] = view.placed[Bird] = {.x = 40000, .y = 43000};
    view.outfits[100] = "31:310002;32:320003;";
    view.outfits[102] = "32:320004;";
    // The second part has a huge key and the number 9, values the client must survive when another
    // player's post carries them.
    view.cardParts = {{0, {CoverGirl, 0}}, {2'000'000'000, {CoverGirl, 9}}};
    const std::string id = publish(Hazel, outside::toJson(view), 60);
    openLookbook();
    openPost(id);
    EXPECT_TRUE(player.sees("line two"));
    // The buttons are hidden, btn_back included, until a tap on the stage brings them back;
    // without that tap player_look could not be pressed.
    press("btn_hidden");
    EXPECT_FALSE(player.find("btn_back"));
    player.tap(Vec2{384, 100});
    press("player_look");
    player.takePicture("detail-clothes");

    // Relies on the pieces list being the last child of the scroll layer.
    const auto* pieces = dynamic_cast<LookPiecesList*>(player.find("scroll_rect_layer")->children().back().get());
    std::vector<int> ids;
    for (const RoomScrollItem* piece : pieces->entries()) ids.push_back(piece->itemId());
    // The clothes of key 100 come first and the prop last. 320004, worn by key 102, is left out:
    // the list shows what the owner's models wear, not the partner's.
    EXPECT_THAT(ids, ElementsAre(310002, 320003, 320001, 380001, 510001, Bird));
    press(pieces->entries()[0], "favorite_btn");
    EXPECT_TRUE(ItemDataManager::getInstance()->getDressById(310002)->isFavorite);
    expectBooksBalance();
}

TEST_F(Detail, SheGivesAllThreePresents)
{
    arriveEquipped({{Present::Small, 1}, {Present::Large, 1}});
    wire::Player& ann = secondAccount();
    std::vector<std::string> posts;
    for (int i = 0; i < 5; ++i) posts.push_back(publish(ann.code, viewOf("For presents"), 10 + i));
    openLookbook();
    openPost(posts[0]);
    // The likes arrive after the post was opened, so its counter can't know them until opening the
    // givers brings fresh numbers.
    servers.game.change([&](outside::World& world) {
        for (int i = 0; i < 3; ++i) outside::like(world, world.players.at(Hazel + i), std::stoi(posts[0]), now() - i);
    });
    press("comment_icon_present01_icon");
    press("title_close");
    EXPECT_EQ(player.read("comment_icon_like_count"), "3") << "the look below has heard of them";
    press("comment_icon_present01_icon");
    EXPECT_EQ(player.read("mine_pre_01_owned_count_label"), "3/3");
    // The free present is spent first: 3/3 becomes 2/3 and a wait of eight hours starts, shown as
    // 7h 59m moments later.
    expectCountsOnce("/lbgiveproperty", [this] { give(1); });
    player.wait(2);
    player.takePicture("detail-presents");
    EXPECT_EQ(player.read("mine_pre_01_owned_count_label"), "2/3");
    EXPECT_TRUE(shows("7h 59m"));
    // This post has had its small present, so neither giving nor buying another is offered.
    EXPECT_FALSE(player.find("send_present_1") || player.find("buy_present_1"));
    // The refused gift must leave the large present in stock; the next tap then spends it.
    refuseNext("/lbgiveproperty", 10);
    give(2);
    EXPECT_EQ(count(Present::Large), 1);
    give(2);
    EXPECT_EQ(count(ItemId::HeartValue), 17);
    // Three likes and two presents make five entries.
    EXPECT_EQ(dynamic_cast<QzCellList*>(player.find("giver_list"))->getItemCount(), 5);
    press("title_close");
    EXPECT_EQ(player.read("comment_icon_present02_count"), "1");
    press("btn_back");
    EXPECT_TRUE(list()->rowOf(posts[0])->post()->attribute.gavePresent2);

    // Two free presents are left. Posts 1 and 2 use them up while the stock stays at 1, and post 3
    // takes the one from stock, which leaves 0. Either present icon opens the same dialog.
    for (const int post : {1, 2, 3}) {
        openPost(posts[post]);
        press("comment_icon_present02_icon");
        EXPECT_EQ(count(Present::Small), 1) << "free ones come first";
        give(1);
        closeGivers();
    }
    EXPECT_EQ(count(Present::Small), 0);
    EXPECT_EQ(bookOf(ann.code).notifications.back().type, outside::Notification::Present1);
    expectBooksBalance();

    openPost(posts[4]);
    press("comment_icon_present01_icon");
    // With neither free nor stocked presents the button leads to the store. Coming back must bring
    // up the post and its dialog again.
    go("buy_present_1", GameNumber::IapStore);
    player.takePicture("presents-store");
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.waitFor("buy_present_1");
    // Eight hours restore one free present, and the open dialog has to notice by itself.
    passTime(8 * 3600);
    player.wait(1.5);
    EXPECT_TRUE(player.find("send_present_1"));
    EXPECT_TRUE(player.find("post_detail"));
    expectBooksBalance();
    comeAgain();
    // Hours add up from the first gift, with one present already back after 8. At 15 there is
    // still 1, at 16 there are 2, and 30 more hours stop at the limit of 3.
    for (const auto& [hours, stock] : {std::pair(7, 1), {1, 2}, {30, 3}}) {
        passTime(hours * 3600);
        expectBooksBalance();
        EXPECT_EQ(count(Present::FreeSmall), stock);
    }
}

TEST_F(Detail, WhatIsAnsweredLateStaysWithItsPost)
{
    arriveEquipped();
    const std::string first = publish(Hazel, viewOf("First"), 20), second = publish(Hazel, viewOf("Second"), 10);
    openLookbook();
    openPost(first);
    press("comment_icon_present01_icon");
    // The request goes out but its answer is lost, so the client doesn't know how the gift to the
    // first post ended.
    loseNextReply("/lbgiveproperty");
    press("send_present_1");
    closeGivers();
    openPost(second);
    press("comment_icon_present01_icon");
    // The first tap on the second post leaves its popularity at 0, as the unfinished gift has to
    // be settled first. The second tap gives to the post now open.
    give(1);
    EXPECT_EQ(postOf(second).popularity(), 0) << "she is asked to tap again";
    EXPECT_TRUE(player.find("send_present_1"));
    give(1);
    EXPECT_FALSE(player.find("send_present_1"));
    // Equal popularity shows that the first gift stayed with its own post and was not counted on
    // the second.
    EXPECT_EQ(postOf(first).popularity(), postOf(second).popularity());
    expectBooksBalance();
}

TEST_F(Detail, AnOpenPostSaysWhyItAnswersNoMore)
{
    arriveEquipped();
    const std::string gone = publish(Hazel, viewOf("Gone"), 10), kept = publish(Hazel, viewOf("Kept"), 20);
    openLookbook();
    // Needs an open post and ends back at the list. The pause matters for the removed post, where
    // both texts are the same: the second check could otherwise be met by the first notice.
    const auto readWhy = [this](int aboutPresents, int aboutMessages) {
        press("comment_icon_present01_icon");
        EXPECT_TRUE(shows(text(aboutPresents)));
        player.wait(3);
        press("comment_icon_comment_icon");
        EXPECT_TRUE(shows(text(aboutMessages)));
        press("diary_message_close_btn");
        press("btn_back");
    };
    openPost(gone);
    // Removed after the post was opened, so the client learns of it from the answers to its next
    // requests.
    servers.game.change([&](outside::World& world) { outside::removePost(world, std::stoi(gone)); });
    readWhy(700329, 700329);
    openPost(kept);
    // Here the post still exists but its owner has blocked the player, and presents and messages
    // each have their own text.
    servers.game.change([this](outside::World& world) { outside::block(world, Hazel, code); });
    readWhy(700145, 700144);
}

TEST_F(Detail, VisitsLeadFromPageToPageAndBackToTheOpenPost)
{
    constexpr int Admirer = Hazel + 1;
    arriveEquipped();
    const std::string id = publish(Hazel, viewOf("Come and see me"), 60);
    servers.game.change(
        [&](outside::World& world) { outside::like(world, world.players.at(Admirer), std::stoi(id), now()); });
    // The cast to a reference throws if the current scene is no lookbook page, so call it after
    // the page has been reached.
    const auto visited = [] { return dynamic_cast<LookBookPageBase&>(*PBase::getInstance()).getPlayerId(); };
    openLookbook();
    openPost(id);
    go("diary_player_head_bg", GameNumber::LookBookOther);
    EXPECT_EQ(visited(), Hazel);

    player.wait(1);
    openPost(id);
    press("diary_player_head_bg");
    ASSERT_TRUE(player.find("post_detail")) << "it is her page already";
    // The like put in above makes the admirer an entry in this dialog, whose head leads on to her
    // page.
    press("comment_icon_present01_icon");
    press("comment_details_head_icon");
    player.wait(2);
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    EXPECT_EQ(visited(), Admirer);

    // Hazel's page is not kept on the way back: the second visit replaced the first, and the home
    // page returns with its post open.
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage)) << "one visit gives way to the next";
    EXPECT_TRUE(player.waitFor("post_detail"));
}

TEST_F(Detail, AnotherPlayersAnswerLeadsFromTheNewsToHerPost)
{
    arriveEquipped();
    fillSlots(1);
    const std::string id = newestPost(code);
    wire::Player& ann = secondAccount();
    // Sent as raw members, so the \n is a JSON escape that the server turns into a line break, and
    // the closing quote after the id has to be added by hand.
    ASSERT_EQ(ann.ask("/lbaddmessage",
                      R"("uid":0,"cid":0,"msg":"Line one\nline two","logtm":0,"tranid":"a","logid":")" + id + '"'),
              0);
    openLookbook();
    press("tab_diary_layer");
    press("diary_tab_notifications_layer");
    press("inf_list_visit_btn");
    player.wait(1.5);
    ASSERT_EQ(messages().size(), 1u);
    EXPECT_TRUE(player.sees("line two"));
    // Ann wrote the message, but the owner of a post may delete what others leave there.
    EXPECT_TRUE(messages()[0]->findByName("diary_message_delete_btn")->isVisible()) << "the post is hers";
    press("diary_message_close_btn");
    press("comment_icon_present01_icon");
    // On her own post she is offered presents to buy but none to give.
    EXPECT_TRUE(player.find("buy_present_1") && player.find("buy_present_2"));
    EXPECT_FALSE(player.find("send_present_1"));
}
