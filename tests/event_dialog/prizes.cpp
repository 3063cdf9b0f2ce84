/*
 * Pays, draws and claims on the dialog's pages, and compares labels, items and sent requests
 * before and after. A test stocks the player or scripts the server first, because a page shows
 * what it was told when it opened. Where an answer is refused, the test turns or flips the page to
 * see it recover. The hunts are also checked on the map beneath, through the data in GameManager
 * that page and map share.
 */
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/server/events/EventShops.h"
#include "tests/event_dialog/Browsing.h"
#include "tests/support/Tracked.h"

namespace {

class Prizes : public Browsing {
protected:
    // Returns a reference into the game's own data, so each call sees the boxes as they are at
    // that moment.
    static const FindTreasureActivityData& hunt(int event)
    {
        return GameManager::getInstance()->activityData.getFindTreasureActivityData(event);
    }
    // A box must lie on the map exactly when the hunt's chapter is the one on show; in another
    // chapter, a box that is found counts as wrong. With no treasures the result is true, so the
    // number of boxes needs a check of its own. The current scene must be the map.
    bool mapShowsTheBoxesOf(int event)
    {
        const auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());
        return std::ranges::all_of(hunt(event).treasures, [&](const auto& box) {
            return (map->findByName("treasure_" + std::to_string(box.position)) != nullptr) ==
                   (hunt(event).chapterId == map->getChapterId());
        });
    }
};

TEST_F(Prizes, BargainingLowersAPrice)
{
    come({{Seashells, 500}});
    // The sum that was bargained so far belongs to the world and not to her own state, so it is
    // changed there.
    servers.game.change([](outside::World& world) { world.rows<outside::Bargain>()[Haggling].totals = {{1, 262}}; });
    refuseNext("/getbargainatvinfo", 9);
    visit(Haggling);
    EXPECT_FALSE(at("button_40091"));
    tap("prev_layer");
    tap("next_layer");
    ASSERT_TRUE(at("button_40091")) << "it asks again";
    const int price = std::stoi(read("sale_price_label"));
    // Nineteen taps raise the amount from 1 to 20, which is what the label must say and what 500 -
    // 480 seashells confirm.
    for (int taps = 0; taps < 19; ++taps) tap("add_btn", 0.3);
    expectGrantedOnce("/bargainitem", "button_40091");
    EXPECT_EQ(read("contribution_count_label"), "20");
    EXPECT_LT(std::stoi(read("sale_price_label")), price);
    EXPECT_EQ(count(Seashells), 480);
    player.takePicture("dialog-bargained");

    passTime(4 * 86400);
    visit(Haggling);
    EXPECT_TRUE(at("activity15_final_layer") && !at("button_40091"));
    player.takePicture("dialog-bargain-final");
}

TEST_F(Prizes, WhoCannotPaySendsNothing)
{
    come({{Diamonds, 5}});
    visit(Haggling);
    expectTip("button_40091", "enough to pay in");

    // No attempt is left, and one costs 25 diamonds, as the makeover test shows with 30 - 5. She
    // has 5, so even the confirming tap must send nothing.
    script("/openactivityrefrom", R"("reform":{"times":0})");
    visit(Mirror);
    tap("dailytimes_add_btn");
    tap("button_002");
    EXPECT_EQ(sent("/buyactivityreformtimes"), 0u);
    closePopups();

    visit(Trail);
    // Compared with a count taken here and not with 0, because the map can ask for new boxes by
    // itself.
    const std::size_t before = sent("/refreshtreasure");
    tap("giftrefresh_button", 0.4);
    EXPECT_TRUE(player.sees("No new treasures"));
    EXPECT_TRUE(at("button_40060"));
    EXPECT_EQ(sent("/refreshtreasure"), before);
}

TEST_F(Prizes, TheLotteryDrawsOnceAndTenTimes)
{
    constexpr int Ticket = 53701, Stardust = 53702;
    come({{Ticket, 10}, {Diamonds, 500}});
    visit(Starlight);
    Tracked tracked(servers.journal);
    expectGrantedOnce("/timelimitdrawactivity", "activity08_draw1_layer");
    take();
    // Both names are asked for, but only the first may turn up: one draw is told once, as a
    // reward.
    EXPECT_EQ(tracked.take({"activityReward", "limitedLottery"}), Tracked::Events{"activityReward 3701 1"});
    EXPECT_EQ(read("drawitem_label"), "9");
    player.wait(0.6); // the buttons rest until the card is gone, and half a second more
    // The single draw left 9 tickets, and this one has to use up the rest. The double tap must not
    // lead to a second draw.
    tapTwice("activity08_draw5_layer");
    player.tap("skip_button");
    player.wait(2);
    player.pressBack();
    player.wait(1);
    EXPECT_EQ(count(Ticket), 0);
    closePopups();
    // Opened anew, so that the label is built from the stock after the draws and must agree with
    // it.
    visit(Starlight);
    EXPECT_EQ(read("activity08_consumption_01_num_label"), std::to_string(count(Stardust)));

    tap("activity08_draw1_layer");
    tap("button_40113");
    // With no tickets left, the tap on the draw led to a purchase. The card is taken only if one
    // came; either way she must end up with one ticket.
    if (player.find("item_detail")) take();
    EXPECT_EQ(read("drawitem_label"), "1");
    for (int times = 0; times < 2; ++times) {
        tap("button_10011");
        player.pressBack();
        player.wait(1);
    }
    flip();
    EXPECT_FALSE(at("activity08_draw_layer"));
    expectTip("#2", "more Stardust. Still missing: ");
    tap("#0");
    take();
    flip();
    EXPECT_TRUE(at("activity08_draw_layer"));
    expectBooksBalance();
}

TEST_F(Prizes, TheLotteryClosesWhenNothingIsLeftInIt)
{
    // She already owns 323701, 313701 and 393701, so neither button may send a draw, although her
    // 12 tickets would pay for it.
    come({{53701, 12}, {53702, 250}, {323701, 1}, {313701, 1}, {393701, 1}});
    visit(Starlight);
    for (const char* button : {"activity08_draw1_layer", "activity08_draw5_layer"}) tap(button);
    EXPECT_EQ(sent("/timelimitdrawactivity"), 0u);
}

TEST_F(Prizes, GiftsWinTheCaptainOneAtATime)
{
    constexpr int Jar = 53501;
    // A gift is worth 10 points: 85 becomes 95, then 105 with the second. The tip further down
    // fits this, as 105 and the missing 45 make 150.
    come({{Jar, 2}}, {{Marmalade, {{0, 85}}}});
    visit(Marmalade);
    expectGrantedOnce("/atvcopygivegift", "sendgift_btn");
    EXPECT_EQ(read("lovepoint_num_label"), "95");
    tap("sendgift_btn");
    EXPECT_EQ(count(Jar), 0);
    expectTip("sendgift_btn", "You have no gifts");
    // After 15 seconds either line may be the one on show, so both are accepted.
    player.wait(15);
    EXPECT_TRUE(player.sees("Orange, with peel") || player.sees("the kettle is on"));
    flip();
    EXPECT_FALSE(at("sendgift_btn"));
    expectTip("#2", "First earn more points. Still missing: 45");
    tap("#1");
    take();
    flip();
    EXPECT_TRUE(at("sendgift_btn"));
    expectBooksBalance();

    // Starts over with 900 points, where nothing is left to win: the button is gone although she
    // holds two gifts.
    come({{Jar, 2}}, {{Marmalade, {{0, 900}}}});
    visit(Marmalade);
    EXPECT_FALSE(at("sendgift_btn"));
    EXPECT_TRUE(player.sees("a berth for you") || player.sees("best friend"));
}

TEST_F(Prizes, EachOfTwoFriendsHasHerOwnHeartsAndTheirBoxesLieOnTheMap)
{
    arrive({.items = {{53404, 2}, {Diamonds, 100}}, .day = FriendsDay});
    player.wait(2);
    visit(TwoFriends);
    EXPECT_EQ(read("giftrefresh_item03_count_label"), "0/1");
    // One gift goes to each side. Both labels must read 20; if the hearts were shared, the second
    // would show the sum of both gifts.
    for (const std::string side : {"left", "right"}) {
        tap("sent_" + side + "_layer");
        tap("gift_53404/gift_01_bg");
        tap("button_40115", 2);
        tap("title_close");
        EXPECT_EQ(read(side + "_lovepoint_num_label"), "20");
        EXPECT_TRUE(at(side + "_reddot"));
    }
    EXPECT_FALSE(at("sent_left_reddot"));
    // Claiming on the right must put out the right dot alone, as the left friend's reward is still
    // waiting.
    tap("right_reward_layer");
    tap("award_6");
    take();
    tap("title_close");
    EXPECT_TRUE(at("left_reddot") && !at("right_reddot"));
    tap("giftrefresh_button");
    // New boxes cost 12 diamonds, so 100 becomes 88.
    EXPECT_EQ(count(Diamonds), 88);
    EXPECT_TRUE(mapShowsTheBoxesOf(TwoFriends));
    tap("activity20_content_anrrow", 1.2);
    player.takePicture("dialog-friends-folded");
    tap("activity20_content_anrrow", 1.2);
    // The refused request puts a button in the place of the boxes. Folding the part away and out
    // again must bring back those that the hunt still holds.
    refuseNext("/refreshtreasure", 2);
    tap("giftrefresh_button");
    EXPECT_TRUE(at("button_40060") && !at("giftrefresh_item01_icon"));
    for (int folds = 0; folds < 2; ++folds) tap("activity20_content_anrrow", 1.2);
    EXPECT_TRUE(at("giftrefresh_item01_icon")) << "the boxes are still there";
    expectBooksBalance();
}

TEST_F(Prizes, FriendsWhoTakeNoMoreGiftsNeedNoMoreBoxes)
{
    const auto fillHearts = [](outside::Player& her) {
        // Keys 1 and 2 are the two friends. With 200 points each they take no more gifts, so the
        // page has to stop her before any diamonds are spent.
        her.state<outside::EventProgress>().counters[TwoFriends] = {{1, 200}, {2, 200}};
    };
    arrive({.items = {{Diamonds, 100}}, .day = FriendsDay, .prepare = fillHearts});
    player.wait(2);
    visit(TwoFriends);
    expectTip("giftrefresh_button", "all the favour that there is");
    EXPECT_EQ(count(Diamonds), 100);
    EXPECT_TRUE(at("giftrefresh_item01_icon"));
}

TEST_F(Prizes, TheMakeoverSellsAnAttemptWhenNoneIsLeft)
{
    come({{Diamonds, 30}});
    refuseNext("/openactivityrefrom", 9);
    visit(Mirror);
    EXPECT_FALSE(at("challenge_btn"));
    tap("prev_layer");
    tap("next_layer");
    EXPECT_EQ(read("dailytimes_label"), "Attempts: 3/3");
    EXPECT_FALSE(at("dailytimes_add_btn"));
    for (const char* button : {"acdtivity19_drop_layer", "activity19_reward_btn"}) {
        // More texts than before stand for a window that opened, whatever it says.
        const std::size_t before = player.texts().size();
        tap(button);
        EXPECT_GT(player.texts().size(), before) << button;
        player.pressBack();
        player.wait(1);
    }

    script("/openactivityrefrom", R"("reform":{"total_score":150000,"times":0,"cur_themes":0})");
    visit(Mirror);
    EXPECT_EQ(read("nextreward_num_label"), "400000");
    EXPECT_TRUE(at("activity19_reward_reddot"));
    player.takePicture("dialog-makeover");
    // The purchase needs two taps, one to ask and one to confirm, so both are handed over as a
    // single action that must count once.
    expectCountsOnce("/buyactivityreformtimes", [this] {
        tap("dailytimes_add_btn");
        tap("button_002");
    });
    EXPECT_EQ(count(Diamonds), 5);
    EXPECT_EQ(read("dailytimes_label"), "Attempts: 1/3");

    visit(Mirror);
    tap("challenge_btn");
    tap("activity_start_bg");
    EXPECT_TRUE(reaches(GameNumber::Room));
}

TEST_F(Prizes, NobodyAsksForAMakeoverThatIsOver)
{
    come();
    visit(Bunting);
    // Time passes while the dialog is open, so the arrow leads to a page that was listed while its
    // event still ran.
    passTime(60 * 86400);
    expectTip("next_layer", "This event is over");
}

TEST_F(Prizes, NewBoxesComeFromThePageAndTheMapGoesOnFollowing)
{
    arrive({.items = {{Diamonds, 20}, {53406, 30}}, .cleared = 104, .day = EveryPage});
    player.wait(2);
    visit(Trail);
    EXPECT_EQ(read("giftrefresh_button_count_label"), "12");
    refuseNext("/refreshtreasure", 2);
    tap("giftrefresh_button", 0.4);
    EXPECT_TRUE(player.sees("No more paid hunts today"));
    EXPECT_TRUE(at("activity04_preparegift_failed_img"));
    player.takePicture("dialog-hunt-failed");
    // The picture of the failure must vanish while the rewards are shown, and flipping back must
    // offer the ordinary button again.
    flip();
    EXPECT_TRUE(at("#1"));
    EXPECT_FALSE(at("activity04_preparegift_failed_img"));
    flip();
    EXPECT_TRUE(at("giftrefresh_button"));
    visit(Trail);
    expectCountsOnce("/refreshtreasure", [this] { tap("button_40060"); });
    EXPECT_EQ(count(Diamonds), 8);
    EXPECT_TRUE(at("giftrefresh_button"));

    flip();
    tap("#1");
    take();
    EXPECT_EQ(count(53406), 0);
    // A drag from the third reward to the first has to scroll the list and must not be taken for a
    // swipe that turns the page.
    player.drag(Player::middleOf(at("#2")), Player::middleOf(at("#0")), 1);
    player.wait(1);
    EXPECT_EQ(page()->activityId, Trail);
    EXPECT_TRUE(at("activity04_content_exchange_upbutton"));

    leave();
    const std::size_t before = sent("/refreshtreasure");
    // The five seconds beyond eight hours carry the clock safely past the edge. The dialog is
    // closed by now, so the one further request has to come from the map itself.
    passTime(8 * 3600 + 5);
    player.wait(2);
    EXPECT_EQ(sent("/refreshtreasure"), before + 1);
    EXPECT_EQ(hunt(Trail).treasures.size(), 3u);
    EXPECT_TRUE(mapShowsTheBoxesOf(Trail));
    expectBooksBalance();
}

} // namespace
