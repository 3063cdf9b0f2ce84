/*
 * Plays limited offers through their dialog. Each test arrives with a prepared save, gets to the
 * dialog by a play, by the map's button or by showView, and then compares item counts, requests
 * and the model with what the taps should have changed. The enum's ids both name the pages and
 * look up offers in the model, so they have to match the offer table.
 */
#include "tests/tasks/TaskJourney.h"

#include "Classes/game/scene/tasks/LimitTaskView.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"

namespace {

enum { Encore = 1, Dance = 2, ForDiamonds = 4, ForMoney = 5 };

// Id 4 gives the node offer_4. The name tells buttons apart, as the pages for diamonds and for
// money both have a sale_iap_button.
std::string page(int id) { return "offer_" + std::to_string(id); }

class Limited : public TaskJourney {
protected:
    void turnPage()
    {
        player.drag(Vec2{600, 800}, Vec2{150, 800}, 0.3);
        player.wait(1);
    }
    // Closes what comes before it.
    bool comes(int id)
    {
        // It taps only after 1.5 seconds without the page, so the page isn't closed by a tap meant
        // for what lies before it. After 20 taps it gives up.
        for (int taps = 0; taps < 20 && !player.waitUntil([&] { return player.find(page(id)); }, 1.5); ++taps)
            player.tap(Vec2{10, 10});
        player.wait(0.6);
        return player.find(page(id));
    }
};

TEST_F(Limited, AFirstClearOpensATaskAndTheResultThatCompletesItShowsIt)
{
    arrive({.items = {{ItemId::Stamina, 12}, {ItemId::PlayerLevel, 9}}, .cleared = 102});
    EXPECT_FALSE(player.find("limit_task_button"));
    play(103, outside::A);
    ASSERT_TRUE(comes(Encore));
    player.takePicture("tasks-limited");
    player.tap("go_to_button");
    player.wait(1);

    playUpToResult(103, outside::S);
    ASSERT_TRUE(comes(Encore));
    ASSERT_EQ(shown(), GameNumber::RatingNewScene);
    const int diamonds = count(ItemId::Diamonds);
    expectCountsOnce("/getlimittaskreward", [this] { player.tap("claim_button"); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 5);
    EXPECT_TRUE(player.find("reward_claimed_icon"));
    leaveResult(); // by a tap beside the dialog
    EXPECT_FALSE(player.find("limit_task_button"));
    comeAgain();
    EXPECT_FALSE(player.find("limit_task_button"));
}

TEST_F(Limited, APageOutlivesItsOfferAndTheCloseFunctionRunsOnce)
{
    arrive({.items = {{ItemId::Stamina, 0}}, .cleared = 103, .prepare = [](outside::Player& known) {
                // Planted in the server's record before the arrival, so the offer can be claimed
                // without a play.
                known.limitedTasks[Encore].progress = 1;
            }});
    EXPECT_TRUE(isMarked("limit_task_button"));
    int closed = 0;
    LimitTaskView::showView(map(), 0, [&] { ++closed; });
    player.wait(0.8);
    player.tap("claim_button");
    takeRewards();
    // The model has dropped the offer while its page is still shown, so the page has to do without
    // it from here on.
    EXPECT_TRUE(LimitTaskModel::getInstance()->offers().empty());
    EXPECT_TRUE(player.find("reward_claimed_icon"));
    player.tap("title_close");
    player.tap(Vec2{10, 10});
    player.wait(1);
    // The close button and the tap beside the dialog both ask to close, but one call is allowed.
    EXPECT_EQ(closed, 1);
}

TEST_F(Limited, AnOfferThatEndsWhileItIsShownSaysSo)
{
    arrive({.cleared = 203});
    LimitTaskView::showView(map(), ForDiamonds);
    player.wait(0.8);
    passTime(12 * Hour + 1);
    EXPECT_TRUE(says("2401"));
    tapIn(page(ForDiamonds), "sale_iap_button");
    EXPECT_TRUE(says("2412"));
    EXPECT_EQ(sent("/giftbuy"), 0);
}

TEST_F(Limited, PackagesAreBoughtForDiamondsAndForMoney)
{
    arrive({.cleared = 203});
    const int diamonds = count(ItemId::Diamonds);
    openWith("limit_task_button");
    turnPage();
    turnPage();
    EXPECT_EQ(player.read("title_text_label"), "For the Captain's Dance");
    player.takePicture("tasks-offer");
    tapIn(page(ForDiamonds), "sale_iap_button");
    takeRewards();
    player.tap(Vec2{10, 10}); // beside all of them together
    player.wait(1);
    EXPECT_EQ(count(ItemId::Diamonds), diamonds - 40);
    EXPECT_EQ(count(322406), 1);
    EXPECT_FALSE(QzBase::convertToQzBase(partOf(page(ForDiamonds), "sale_iap_button"))->isEnabled());
    EXPECT_EQ(readIn(page(ForDiamonds), "sale_weekly_label"), "Left: 0/1");

    turnPage();
    player.takePicture("tasks-offer-money");
    tapIn(page(ForMoney), "sale_iap_button");
    // The money brings 180 on top of what the first purchase left: 200 would go to 160 and then to
    // 340.
    ASSERT_TRUE(player.waitUntil([&] { return count(ItemId::Diamonds) == diamonds - 40 + 180; }));
    closePopups();
    expectBooksBalance();
    comeAgain();
    EXPECT_FALSE(LimitTaskModel::getInstance()->getTaskById(ForDiamonds));
    EXPECT_FALSE(LimitTaskModel::getInstance()->getTaskById(ForMoney));
    // Dance wasn't taken and stays, so coming again doesn't simply empty the model.
    EXPECT_TRUE(LimitTaskModel::getInstance()->getTaskById(Dance));
}

} // namespace
