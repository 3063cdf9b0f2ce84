/*
 * Plays through the pages that list posts: the hot ones, those of followed players, another
 * player's and her own. A step presses a button on the page and then compares what the page shows
 * with what the server's world holds, or counts the requests in its journal. Rows are asked for by
 * index again after each change, because posts move up and rows are used again. Several cases
 * change the world directly or spoil a reply, so that page and server disagree for a while.
 */
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "framework/nodes/QzSprite.h"
#include "tests/support/InLookbook.h"

namespace {

using testing::ElementsAre, testing::IsEmpty;

class Feeds : public InLookbook {
protected:
    using InLookbook::InLookbook;
    // Looks the row up on each call, so the answer is the post that stands at this index now, not
    // the one that stood there before.
    static std::string idOf(int index) { return row(index)->post()->attribute.key.logId; }
    // Counts the rows that have a picture at the moment. Rows far from the visible part are
    // expected to have given theirs up.
    static int picturesHeld()
    {
        return static_cast<int>(
            std::ranges::count_if(list()->rows(), [](const Node* row) { return row->findByName("post_picture"); }));
    }
};

TEST_F(Feeds, TheHotPostsStandInOneColumnOrTwo)
{
    arrive();
    openLookbook();
    ASSERT_EQ(list()->getItemCount(), 30);
    EXPECT_EQ(textIn(row(0), "list_player_name_label"), "Hazel");
    player.takePicture("lookbook-hot");
    const std::string second = idOf(1);

    press("lb_switch_layout02");
    // The order must outlive the change of layout: the second post is still the second, but now
    // stands in the right column.
    EXPECT_EQ(idOf(1), second);
    EXPECT_GT(row(1)->x(), 350);
    player.takePicture("lookbook-hot-two");
    press("lb_switch_layout01"); // too soon
    EXPECT_GT(row(1)->x(), 350);
    for (const int index : {4, 8, 12}) {
        list()->scrollToItemByIndex(index);
        player.wait(0.2);
        player.takePicture("lookbook-hot-" + std::to_string(index));
    }

    // Going down all 30 rows must not gather 30 pictures. Afterwards the first row has lost its
    // own and gets it back only when it is scrolled into view.
    for (int index = 0; index < 30; ++index) {
        list()->scrollToItemByIndex(index);
        player.wait(0.1);
        EXPECT_LE(picturesHeld(), 14) << index;
    }
    EXPECT_FALSE(row(0)->findByName("post_picture"));
    list()->scrollToItemByIndex(0);
    player.wait(0.2);
    EXPECT_TRUE(row(0)->findByName("post_picture"));

    // The layout she chose holds when the page is opened again.
    backToMap();
    openLookbook();
    EXPECT_GT(row(1)->x(), 350);
}

TEST_F(Feeds, ALikeCanBeTakenBackAndCountsOnce)
{
    arrive();
    openLookbook();
    press("lb_switch_layout02");
    // Asks the server's world, not the page, so that the label can be compared with it below.
    const auto likes = [this] { return postOf(idOf(0)).likes.size(); };
    const std::size_t before = likes();
    // The values are what she adds to the count: with 5 likes before, the presses give 6, 5 and 6.
    for (const std::size_t more : {1, 0, 1}) {
        press(row(0), "comment_icon_like_icon");
        EXPECT_EQ(likes(), before + more);
        EXPECT_EQ(textIn(row(0), "comment_icon_like_count"), std::to_string(before + more));
    }
    expectBooksBalance();

    // The post goes from the server while its row is still listed. The press must then end in a
    // message and leave the row without a like.
    servers.game.change([&](outside::World& world) { outside::removePost(world, std::stoi(idOf(1))); });
    press(row(1), "comment_icon_like_icon");
    EXPECT_TRUE(shows(text(700016)));
    EXPECT_FALSE(row(1)->post()->attribute.isLiked);
}

TEST_F(Feeds, SheFollowsRecommendedPlayersAndReadsThemPageByPage)
{
    arrive();
    openLookbook();
    press("hot_follow_btn");
    player.takePicture("lookbook-welcome");
    // Nobody is chosen yet, so confirming gives only a message and the dialog stays.
    press("button_10035");
    EXPECT_TRUE(shows(text(700063)));

    const auto offered = rowsOf<LookBookRecommendItem>(
        dynamic_cast<QzCellList*>(player.find("welcome_list_player_rect")->children()[0].get()));
    ASSERT_EQ(offered.size(), 6u);
    // The second tap on row 3 takes the choice back, which leaves rows 0 and 2 as the ones she
    // follows.
    for (const int index : {0, 2, 3, 3}) player.tap(offered[index]), player.wait(0.3);
    const int first = offered[0]->player.playerId, second = offered[2]->player.playerId;
    for (int i = 0; i < 18; ++i) publish(first, viewOf("Look " + std::to_string(i)), 100 + i);
    // Counted after publishing and before the feed is read. The steps below need a total of 20 to
    // 30, so that the third page is the last.
    const auto posts = std::ssize(bookOf(first).posts) + std::ssize(bookOf(second).posts);
    press("button_10035");
    EXPECT_THAT(bookOf(code).following, ElementsAre(first, second));
    EXPECT_EQ(player.read("avatar_followingnum_label"), "Following 2");

    // The feed comes in pages of ten: 10, then 20, then all. The suffixes give the literals the
    // type of std::ssize, as the elements of such a list must agree.
    for (const auto listed : {10l, 20l, posts}) {
        ASSERT_EQ(list()->getItemCount(), listed);
        pullUp(list());
    }
    EXPECT_TRUE(shows(text(700051)));
    EXPECT_TRUE(std::ranges::is_sorted(list()->rows(), std::greater(),
                                       [](const LookBookLogItem* row) { return row->post()->attribute.key.logTime; }));
    // Once the end has been reached, another pull must not even ask the server.
    const std::size_t asked = servers.journal.count("/lbgetfollowlogs");
    pullUp(list());
    EXPECT_EQ(servers.journal.count("/lbgetfollowlogs"), asked);
    // Refreshing throws the further pages away, and the mark that the end was reached with them.
    press("hot_refresh_btn");
    ASSERT_EQ(list()->getItemCount(), 10);
    pullUp(list());
    EXPECT_EQ(list()->getItemCount(), 20) << "the list begins anew, and so do its pages";

    press("avatar_followingnum_layer");
    for (const int followed : {first, second})
        press(player.waitFor("player_" + std::to_string(followed)), "list_unfollowing_btn");
    press("title_close");
    EXPECT_TRUE(player.find("welcome_list_player_rect")) << "nobody is left whose looks she could see";
}

TEST_F(Feeds, FollowingFromACardMarksAllHerCards)
{
    arrive();
    openLookbook();
    // The first card is Hazel's, so her book on the server must name the player as a follower.
    press(row(0), "list_follow");
    EXPECT_THAT(bookOf(Hazel).followers, testing::Contains(code));
    EXPECT_EQ(player.read("avatar_followingnum_label"), "Following 1");
    EXPECT_FALSE(row(0)->findByName("list_follow")->isVisible());

    // What the dialog of presents reports knows nothing of following.
    LookBookLogAttribute reported{.key = row(0)->post()->attribute.key, .present1Count = 3};
    dynamic_cast<LookBookPageBase&>(*PBase::getInstance()).updateLogAttributeView(reported);
    EXPECT_EQ(textIn(row(0), "comment_icon_like_count1"), "3");
    // She follows nobody but Hazel, so the marks must agree with the owner on each card, not just
    // on the one she pressed.
    for (const LookBookLogItem* card : list()->rows())
        EXPECT_EQ(card->post()->attribute.isFollowed, card->post()->attribute.ownerId == Hazel);
}

TEST_F(Feeds, SheVisitsBefriendsAndBlocks)
{
    arrive();
    openLookbook();
    press("lb_switch_layout02");
    list()->scrollToItemByIndex(4);
    player.wait(0.2);
    // Kept as a number, since the row is gone once the other page opens.
    const int owner = row(4)->post()->attribute.ownerId;
    const std::size_t followers = bookOf(owner).followers.size();
    press(row(4), "list_player_head_bg");
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    player.wait(1);
    EXPECT_EQ(list()->getItemCount(), std::ssize(bookOf(owner).posts));
    player.takePicture("lookbook-other");

    // The second value is what she adds to the followers: with 5 before, 6, 5 and 6. The button on
    // the card must vanish and return along with the one at the top.
    for (const auto& [button, more] : {std::pair("follow_btn", 1), {"unfollowing_btn", 0}, {"follow_btn", 1}}) {
        press(button);
        EXPECT_EQ(player.read("avatar_followersnum_label"), "Followers " + std::to_string(followers + more));
        EXPECT_EQ(bookOf(owner).followers.size(), followers + more);
        EXPECT_EQ(row(0)->findByName("list_follow")->isVisible(), !more);
    }
    // The one request comes from the visit itself. A tap on the head of the player whose page is
    // open must not start another.
    press(row(0), "list_player_head_bg");
    EXPECT_EQ(sent("/getblackflag"), 1u) << "she is here already";
    press("copy_btn_layer");
    onServer([&](outside::Player& her) { EXPECT_THAT(her.asked, ElementsAre(owner)); });

    press("block_btn");
    player.takePicture("lookbook-block");
    press("button_002");
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    // Blocking also ends the following, and the hot list is read without that player's posts.
    EXPECT_EQ(player.read("avatar_followingnum_label"), "Following 0");
    ASSERT_GT(list()->getItemCount(), 20);
    for (const LookBookLogItem* card : list()->rows()) EXPECT_NE(card->post()->attribute.ownerId, owner);
    // No card leads to the blocked player any more, so the visit is started on the page itself.
    dynamic_cast<LookBookPageBase&>(*PBase::getInstance()).onVisitPlayer(owner);
    EXPECT_TRUE(player.seesSoon(text(700143)));
    expectBooksBalance();
}

TEST_F(Feeds, WhoHasMovedAwayHoldsNobody)
{
    arrive();
    const int gone = secondAccount().code;
    const std::string post = publish(gone, viewOf("Packing"), 10);
    openLookbook();
    // Everything but the code goes back to its default, while the post that was published before
    // is still listed.
    onServer([](outside::Player& her) { her = {.code = her.code}; }, gone);
    press(list()->rowOf(post), "list_follow");
    EXPECT_TRUE(player.seesSoon(text(700333)));
    // The same message is expected again below, so the first one gets time to disappear.
    player.wait(4);
    const auto visit = [&] { dynamic_cast<LookBookPageBase&>(*PBase::getInstance()).onVisitPlayer(gone); };
    visit();
    EXPECT_TRUE(player.seesSoon(text(700333)));
    EXPECT_EQ(shown(), GameNumber::LookBookHomePage);

    player.wait(3);
    // The answer is made up to say that nothing stands in the way. The page therefore opens, and
    // only its own request finds nobody.
    servers.game.listener().addFault({.path = "/getblackflag", .text = R"({"data":{"rt":0,"black_flag":0}})"});
    visit();
    ASSERT_TRUE(reaches(GameNumber::LookBookOther)) << "she has left just now";
    EXPECT_TRUE(player.seesSoon(text(700333)));
    player.takePicture("lookbook-other-gone");
    player.pressBack();
    EXPECT_TRUE(reaches(GameNumber::LookBookHomePage));
}

TEST_F(Feeds, SheDeletesThePostThatSheSees)
{
    arrive();
    // The last value is the age in seconds. The look of 600 seconds is the newer one, so it stands
    // in row 0 and its label says 10min.
    const std::string kept = publish(code, viewOf("Kept"), 900), gone = publish(code, viewOf("Gone", 320003), 600);
    comeAgain();
    openLookbook();
    // The like arrives while the page is already open. Its label stays at 0 until she opens the
    // diary, which asks for the counters again.
    servers.game.change(
        [&](outside::World& world) { outside::like(world, world.players.at(Hazel), std::stoi(kept), now()); });
    EXPECT_EQ(player.read("hot_label"), "0");
    press("tab_diary_layer");
    EXPECT_EQ(player.read("hot_label"), "1") << "others have been here meanwhile";
    press("mylook_btn");
    EXPECT_EQ(player.read("mylook_count_label"), "Your looks: 2/12");
    player.takePicture("lookbook-diary");
    player.wait(5);
    EXPECT_EQ(textIn(row(0), "list_player_time_label"), "10min");
    passTime(60);
    EXPECT_EQ(textIn(row(0), "list_player_time_label"), "11min");

    // The rows are used again for other posts.
    const std::string newest = publish(code, viewOf("Newest"), 300);
    // Going to the messages and back makes the page ask for the looks again.
    const auto readAnew = [this] { press("diary_tab_message_layer"), press("diary_tab_diary_layer"); };
    readAnew();
    EXPECT_EQ(textIn(row(0), "list_text_label"), "Newest");
    expectBooksBalance();
    loseNextReply("/lbdeletelog");
    press(row(0), "list_delete_icon");
    // The reply was lost, but the server had already done the work: a look that is gone comes back
    // with id 0.
    EXPECT_EQ(postOf(newest).id, 0);
    readAnew();

    press("btn_heartshop");
    ASSERT_TRUE(reaches(GameNumber::DressStore));
    NetworkDataHelper::getOnetimeReward(0, {}); // there is none, but now the answer comes
    player.wait(1);
    expectBooksBalance();
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    ASSERT_EQ(list()->getItemCount(), 2);
    // Row 0 is "Gone" again after "Newest" has left, so "Kept" must be the one that remains.
    expectCountsOnce("/lbdeletelog", [this] { press(row(0), "list_delete_icon"); });
    EXPECT_THAT(bookOf(code).posts, ElementsAre(std::stoi(kept)));
    // Taken before the last look is deleted. The row has to go without the whole list being read
    // once more.
    const std::size_t read = sent("/lbgetselflogs");
    press(row(0), "list_delete_icon");
    EXPECT_EQ(sent("/lbgetselflogs"), read) << "the others stay where they are";
    EXPECT_TRUE(player.find("diary_list_empty_layer"));
    player.wait(3);
    player.takePicture("lookbook-diary-empty");
    expectBooksBalance();
}

// Nothing brings one back, and the next one's bin comes to where the last one's was.
TEST_F(Feeds, ImpatientTapsDeleteOneLookOnly)
{
    arrive();
    for (const char* caption : {"First", "Second", "Third", "Fourth"}) publish(code, viewOf(caption));
    comeAgain();
    openLookbook();
    press("tab_diary_layer");
    player.wait(1);
    // The place is found once and then tapped blindly, as a finger would: after each deletion,
    // another look's bin lies there.
    const Vec2 bin = Player::middleOf(player.find("list_delete_icon"));
    const auto looks = [&] { return bookOf(code).posts.size(); };

    // Four taps within about a second take one look away, not four.
    for (int taps = 0; taps < 4; ++taps) {
        player.tap(bin);
        player.wait(0.3);
    }
    EXPECT_EQ(looks(), 3u);

    player.wait(1);
    // The answer is held back until release(). The pause in which taps don't count must therefore
    // begin with the answer: if it began with the tap, it would be over by now and the next tap
    // would cost another look.
    tapUnanswered("list_delete_icon", "/lbdeletelog");
    player.stepOn(60);
    servers.game.listener().release();
    ASSERT_TRUE(player.waitUntil([&] { return list()->getItemCount() == 2; }));
    player.tap(bin);
    player.wait(1);
    EXPECT_EQ(looks(), 2u) << "the answer took its time";

    player.tap(bin);
    player.wait(1);
    EXPECT_EQ(looks(), 1u) << "now she means the next one";
}

TEST_F(Feeds, AnEntryOfAnEventHasItsMarksAndStays)
{
    arrive();
    const std::string id = publish(code, viewOf("Entered"));
    servers.game.change([&](outside::World& world) {
        outside::Post& post = world.rows<outside::Post>().at(std::stoi(id));
        post.event = 7;
        // The entry began 48 hours less one minute ago, 172740 seconds. It still counts as running
        // now, and passTime(60) below carries it over the limit.
        post.eventBegan = now() - 48 * 3600 + 60;
    });
    comeAgain();
    LBEventModel::getInstance()->voteCounts[7] = 3;
    openLookbook();
    press("tab_diary_layer");
    player.takePicture("lookbook-entry");
    // The button is grey but not dead: a press still has to say why she can't vote.
    EXPECT_TRUE(dynamic_cast<QzSprite&>(*player.find("lb_event_vote_btn")).isGrayEnabled());
    press("lb_event_vote_btn");
    EXPECT_TRUE(shows(text(700259)));
    player.wait(3);
    // While the event runs, the look can't be deleted, and the row stays.
    press(row(0), "list_delete_icon");
    EXPECT_TRUE(shows(text(700236)));
    EXPECT_EQ(list()->getItemCount(), 1);

    passTime(60);
    press("lbevent_icon");
    EXPECT_TRUE(shows(text(921038)));
    press("button_001");
    EXPECT_FALSE(player.find("lbevent_icon"));
    // The same press now meets an ordinary refusal and gets the general message, as the mark of
    // the event has been taken off. The next press goes through.
    refuseNext("/lbdeletelog", 9);
    press(row(0), "list_delete_icon");
    EXPECT_TRUE(shows(text(700057))) << "the event isn't to blame any more";
    player.wait(0.5);
    press(row(0), "list_delete_icon");
    EXPECT_THAT(bookOf(code).posts, IsEmpty());
}

TEST_F(Feeds, WithoutItsCountersThePageOffersToTryAgain)
{
    arrive();
    // Only the first request for the counters fails. Without them no list is built, so list() is
    // null until she tries again.
    servers.game.listener().addFault({.path = "/lbgetfifecount", .rt = 5});
    player.tap("lookbook_button");
    ASSERT_TRUE(player.seesSoon("Try again"));
    EXPECT_FALSE(list());
    player.wait(0.5);
    press("button_001");
    EXPECT_TRUE(player.waitUntil([] { return list() != nullptr; }));

    // Her own looks haven't come, either.
    refuseNext("/lbgetselflogs", 9);
    press("tab_diary_layer");
    // The refused request is already in this number. The second press asks again because nothing
    // has come, while the third has its looks and asks no more.
    const std::size_t asked = sent("/lbgetselflogs");
    press("tab_diary_layer");
    EXPECT_EQ(sent("/lbgetselflogs"), asked + 1);
    press("tab_diary_layer");
    EXPECT_EQ(sent("/lbgetselflogs"), asked + 1);
}

class FeedsOnOtherScreens : public Feeds, public testing::WithParamInterface<Size> {
protected:
    // Hands the size to the constructor that Feeds inherits, so the game starts on that screen.
    FeedsOnOtherScreens() : Feeds(GetParam()) {}
};

TEST_P(FeedsOnOtherScreens, TheListFillsThePage)
{
    arrive();
    openLookbook();
    player.takePicture("lookbook-hot-" + std::to_string(static_cast<int>(GetParam().height)));
    // The y axis points upwards, so area.y is the lower edge. The distances to the tab below and
    // the button above must be the same on both screens, and only the height of the list may
    // differ.
    const Rect area = list()->getSelfRectInWorld();
    EXPECT_NEAR(area.y - Player::middleOf(player.find("tab_hot_icon")).y, 72, 2);
    EXPECT_NEAR(Player::middleOf(player.find("hot_moment_btn")).y - (area.y + area.height), 48, 2);
}
INSTANTIATE_TEST_SUITE_P(, FeedsOnOtherScreens, testing::Values(Size{720, 1600}, Size{768, 1024}));

} // namespace
