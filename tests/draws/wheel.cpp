#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/android/Android.h"
#include "tests/support/Errand.h"

#include <cmath>

namespace {

class Wheel : public Errand {
protected:
    void enter()
    {
        arrive();
        player.tap("free_spin_button");
        ASSERT_TRUE(reaches(GameNumber::FreeSpin));
    }
    // She wins what stops under the pointer.
    void spin()
    {
        const auto prizes = AdsLotteryHelper::getDorpRewards(GameManager::getInstance()->summaryData.spinDropId);
        std::vector<int> before;
        for (const ItemCount& prize : prizes) before.push_back(count(prize.itemId));
        player.tap("roll");
        ASSERT_TRUE(player.waitFor("item_detail", 60));
        const float turned = std::fmod(player.find("spin_plate_bg002")->rotation() + 360, 360.f);
        const auto slot = static_cast<std::size_t>((360 - turned) / 45);
        EXPECT_EQ(count(prizes.at(slot).itemId), before[slot] + prizes[slot].count);
        player.wait(1);
        closePopups();
        player.wait(2.5);
    }
};

TEST_F(Wheel, ARunAPauseTheLastSpinAndTheNextDay)
{
    enter();
    player.takePicture("wheel-ready");
    for (int i = 0; i < 3; ++i) spin();
    EXPECT_FALSE(player.find("roll"));
    player.takePicture("wheel-pause");
    expectBooksBalance();
    passTime(3600);
    for (int i = 0; i < 2; ++i) spin();
    EXPECT_TRUE(player.sees("Spins left today 0/5"));
    EXPECT_FALSE(player.find("roll"));
    expectBooksBalance();
    nextDay();
    spin();
    expectBooksStayBalanced();
}

TEST_F(Wheel, AFilmClosedEarlyBuysNothingAndALostReplyCountsOnce)
{
    enter();
    android.react(51, {{54}, {55, "", 0, 1}});
    tap("roll", 4);
    EXPECT_EQ(sent("/adsdraw"), 0u);
    expectCountsOnce(
        "/adsdraw", [this] { tap("roll"); }, [this] { tap("button_001", 1); });
    player.pressBack();
    expectBooksStayBalanced();
}

} // namespace
