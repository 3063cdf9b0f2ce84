// What comes to the player by itself: pushed packages, the present for the first purchase, timed gifts.
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/rating/RatingNewScene.h"
#include "outside/LocalServers.h"
#include "outside/server/shops/Purchases.h"
#include "tests/purchases/Shopper.h"
#include "tests/support/Tracked.h"

#include <gmock/gmock.h>

namespace {

// play() goes through a whole level with a result written on the server beforehand, and stops at
// the rewards. A test then looks at what is pushed on the result, and again on the map or in the
// room.
class Offers : public Shopper {
protected:
    void enterRoom(int level)
    {
        ASSERT_TRUE(open(GameNumber::Room, RoomCommand::create({.taskId = level, .clothesSet = ClothesSet("")})));
        player.wait(1);
        closePopups();
    }

    // Up to the moment at which its rewards have been put away.
    void play(int level, int rank)
    {
        // The result is appended to the level's script before the outfit is handed in, so the rank
        // comes from the test and not from the clothes.
        servers.game.change(
            [&](outside::World& world) { world.scripts[level].push_back({.total = 9000, .rank = rank}); });
        if (shown() != GameNumber::Room) enterRoom(level);
        auto* room = dynamic_cast<Room*>(PBase::getInstance());
        for (const int piece : outfit) room->dressClothes(piece);
        player.wait(0.6);
        player.tap("submit_button");
        ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
        // Compared with >=, as the scene may have passed the stage between two looks.
        ASSERT_TRUE(player.waitUntil([] { return result()->stage() >= RatingNewScene::ShowsRewards; }));
        player.wait(1.5);
        for (int taps = 0; taps < 4 && player.sees("For you!"); ++taps) {
            closeByTapBeside(); // a new player level may lie on top
            player.wait(1);
        }
    }
    // Null as long as another scene is shown, so it may be used only once the result has been
    // reached.
    static RatingNewScene* result() { return dynamic_cast<RatingNewScene*>(PBase::getInstance()); }

    // A test may replace it before it plays; the pieces have to be among the items she arrives
    // with.
    std::vector<int> outfit{320001, 380001};
};

TEST_F(Offers, ArePushedOnceADayAndWaitBehindTheirButton)
{
    arrive({.items = {{Diamonds, 1000}}, .cleared = 102, .popups = true});
    Tracked tracked(servers.journal);
    const std::string all = "specialOffer 100004,102404,102406,102407, ";
    // Other popups may come first. They are tapped away until the package appears, for five rounds
    // at most.
    for (int i = 0; i < 5 && !player.find("packs_bg"); ++i) {
        player.wait(1);
        if (!player.find("packs_bg")) closeByTapBeside();
    }
    player.wait(1);
    EXPECT_EQ(player.read("title_text_label"), "Winterberry Queen") << "the newest";
    player.takePicture("purchases-push-outfit");
    closePopups();
    player.takePicture("purchases-map");
    // Both events end in 1 when the package came by itself, and in 2 below, where she opened it
    // with the button.
    EXPECT_EQ(tracked.take({"specialOffer"}), (Tracked::Events{all + "102406 0 1", all + "102406 3 1"}));

    tap("special_offer_button");
    player.takePicture("purchases-push-poster");
    tap("button_40054");
    takeGoods();
    EXPECT_EQ(count(Diamonds), 1300);
    // The goods may come before or after the dialog has gone.
    EXPECT_THAT(tracked.take({"specialOffer"}), testing::UnorderedElementsAre(all + "100004 0 2", all + "100004 1 2",
                                                                              all + "100004 2 2", all + "100004 3 2"));

    tap("special_offer_button");
    EXPECT_FALSE(player.find("pushed_100004"));
    player.takePicture("purchases-push-tea");
    turnTo("pushed_102407", "item_scroll_rect");
    player.takePicture("purchases-push-trophies");
    // Three cards and their list are tapped away above the button, and one tap is too many.
    const Vec2 button = Player::middleOf(player.find("button_40054"));
    // The first tap buys, and the next ones land on the cards that now cover the same spot. A last
    // tap that bought again would leave less than 1 of 2.
    for (int taps = 0; taps < 6; ++taps) {
        player.tap(button);
        player.wait(1.3);
    }
    EXPECT_TRUE(player.sees("Left this week: 1/2"));
    player.wait(0.5);
    tap("button_40054");
    takeGoods();
    // Two purchases of 40.
    EXPECT_EQ(count(ItemId::Trophies), 80);
    expectAllIsBooked();

    comeAgain(true);
    // Whatever lies on top is closed in each round, so that a package can't go unseen behind
    // another popup.
    for (int i = 0; i < 4; ++i) {
        player.wait(1);
        EXPECT_FALSE(player.find("packs_bg"));
        closeByTapBeside();
    }
}

TEST_F(Offers, TwoWeakResultsOpenAPackageOnTheResultInTheRoomAndOnTheMap)
{
    outfit = {330003, 340002, 380002};
    arrive({.items = {{Diamonds, 100}, {330003, 1}, {340002, 1}, {380002, 1}}, .chapter = 2});
    play(203, outside::C);
    EXPECT_FALSE(player.find("sale_iap_button"));
    backToMap();
    play(203, outside::C);
    EXPECT_EQ(player.read("title_text_label"), "A Helping Hand");
    player.takePicture("purchases-result");
    closeByTapBeside();
    EXPECT_GE(result()->stage(), RatingNewScene::ShowsButtons);
    backToMap();

    play(203, outside::C);
    closePopups();
    // The qualified call runs the version in PBase even where the result scene overrides it.
    result()->PBase::onBackButtonClick();
    ASSERT_TRUE(player.waitFor("pushed_100005"));
    closePopups();

    comeAgain();
    enterRoom(203);
    player.takePicture("purchases-room");
    tap("bg_button");
    tap("price_layer");
    ASSERT_TRUE(player.find("background_button"));
    // The wait gives the button time to come back while the background is shown, which it must not
    // do.
    player.wait(61);
    EXPECT_FALSE(player.find("special_offer_button")) << "nothing stands before a background that is looked at";
    tap("back_button");
    tap("special_offer_button");
    tap("sale_iap_button");
    takeGoods();
    EXPECT_EQ(count(332402), 1);
    EXPECT_FALSE(player.find("special_offer_button"));
    expectAllIsBooked();
}

TEST_F(Offers, APackageBoughtOnTheResultIsNotPushedOnTheMap)
{
    outfit = {330003, 340002, 380002};
    arrive({.items = {{Diamonds, 100}, {330003, 1}, {340002, 1}, {380002, 1}}, .chapter = 2});
    // The package is closed unbought first, so that it is still on offer at the third result.
    for (int tries = 0; tries < 2; ++tries) {
        play(203, outside::C);
        closePopups();
        backToMap();
    }
    play(203, outside::C);
    tap("sale_iap_button");
    takeGoods();
    EXPECT_EQ(count(332402), 1);
    closePopups();
    result()->PBase::onBackButtonClick();
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    // Time for a push to appear, without which the check below could pass too early.
    player.wait(2);
    EXPECT_FALSE(player.find("packs_bg"));
}

TEST_F(Offers, TheFirstPurchaseLeadsBackToItsPresent)
{
    arriveRich();
    tap("First_recharge_button");
    player.takePicture("purchases-first");
    EXPECT_FALSE(player.find("claim_button"));
    enterStore("recharge_button");
    tapOffer(Thimble);
    takeGoods();
    player.tap("back_button");
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    player.wait(1);
    expectCountsOnce("/getfirstcashbuyreward", [this] { tap("claim_button"); });
    takeGoods();
    // 1000, 60 bought and 60 from the present.
    EXPECT_EQ(count(Diamonds), 1120);
    EXPECT_EQ(count(400003), 1);
    player.wait(1);
    EXPECT_FALSE(player.find("First_recharge_button"));
    expectAllIsBooked();
}

TEST_F(Offers, TheNextOneWaitsUntilSheHasSeenWhatSheGot)
{
    // The state is set on the server's side, so that the present is ready without a purchase.
    arrive({.day = 1, .popups = true, .prepare = [](outside::Player& her) { her.firstRecharge = 2; }});
    ASSERT_TRUE(player.waitFor("claim_button"));
    player.wait(1);
    tap("claim_button");
    ASSERT_TRUE(player.waitFor("item_detail"));
    // The time passes with a card still open, which must hold the next popup back; only when both
    // cards are closed may it come.
    player.wait(3);
    EXPECT_FALSE(player.sees("Winterberry Queen"));
    for (int cards = 0; cards < 2; ++cards) {
        closeByTapBeside();
        player.wait(1.2);
    }
    EXPECT_TRUE(player.sees("Winterberry Queen"));
}

TEST_F(Offers, ATimedGiftAndItsFollowUpAreClaimedOnTheMap)
{
    arrive({.items = {{Diamonds, 0}, {Gold, 0}}, .prepare = [this](outside::Player& known) {
                // Due 600 seconds from now, so the first tap on the claim button is too early and
                // must send nothing.
                known.state<outside::Purchases>().gifts[2401] = {now() + 600};
            }});
    tap("time_reward_button");
    player.takePicture("purchases-gift-waits");
    tap("btn_claim");
    EXPECT_EQ(sent("/gettimerewardgift"), 0u);
    passTime(600);
    player.wait(3);
    player.takePicture("purchases-gift");
    expectCountsOnce("/gettimerewardgift", [this] { tap("btn_claim"); });
    for (int i = 0; i < 2; ++i) {
        player.waitFor("item_detail");
        player.wait(1);
        closeByTapBeside();
    }
    EXPECT_TRUE(player.waitFor("gift_2402", 2));
    EXPECT_EQ(count(Gold), 500);

    comeAgain();
    // 7200 seconds are the wait of the follow-up gift, which begins when the first one is claimed.
    passTime(2 * 3600);
    tap("time_reward_button");
    const Vec2 button = Player::middleOf(player.find("btn_claim"));
    // Two taps in a row must claim once: 20 diamonds and no more.
    player.tap(button);
    player.tap(button);
    takeGoods();
    EXPECT_EQ(count(Diamonds), 20);
    EXPECT_FALSE(player.find("time_reward_button"));
    expectAllIsBooked();
}

TEST_F(Offers, OnTheResultTheButtonsComeAfterTheLastGift)
{
    arrive({.items = {{320001, 1}, {380001, 1}}, .cleared = 103});
    play(104, outside::S);
    ASSERT_TRUE(player.waitFor("gift_2401", 3));
    passTime(600);
    tap("btn_claim");
    for (int i = 0; i < 2; ++i) {
        player.waitFor("item_detail");
        player.wait(1);
        closeByTapBeside();
    }
    ASSERT_TRUE(player.waitFor("gift_2402", 2));
    player.wait(1);
    // The follow-up gift is still open, so the scene stays at its rewards; closing it, even
    // unclaimed, lets the buttons come.
    EXPECT_EQ(result()->stage(), RatingNewScene::ShowsRewards);
    tap("close_layer");
    EXPECT_GE(result()->stage(), RatingNewScene::ShowsButtons);
    expectAllIsBooked();
}

} // namespace
