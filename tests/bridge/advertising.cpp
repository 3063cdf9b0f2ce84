#include "tests/bridge/Phone.h"

#include "engine/core/Director.h"
#include "engine/core/Touch.h"
#include "engine/platform/Audio.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

TEST_F(Phone, PlaysARewardedVideoToItsEnd)
{
    for (const char* event :
         {"_zvGetFreeStartedQzBase", "zvGetFreeStartedNotif", "zvGetFreeRewardNotif", "zvGetFreeClosedNotif"})
        listenTo(event);
    QzUtils::playGetFreeRewardVideo("spin");
    QzUtils::playGetFreeRewardVideo("other"); // too soon
    player.wait(0.5);
    EXPECT_THAT(events, ElementsAre("_zvGetFreeStartedQzBase", "zvGetFreeStartedNotif:"));
    EXPECT_TRUE(Director::get().isStopped());
    EXPECT_EQ(Audio::masterVolume(), 0);

    player.wait(1);
    EXPECT_FALSE(Director::get().isStopped());
    EXPECT_EQ(Audio::masterVolume(), 1);
    EXPECT_EQ(events.size(), 4u);
    EXPECT_EQ(events.back(), "zvGetFreeClosedNotif:");
    EXPECT_TRUE(QzUtils::isGetFreeUnlocked("spin"));
    EXPECT_FALSE(QzUtils::isGetFreeUnlocked("other"));
    EXPECT_EQ(android.count(51), 1);

    QzUtils::setGetFreeRewardIntervalTime(60);
    android.clearCalls();
    Clock::advance(58);
    EXPECT_FALSE(QzUtils::isGetFreeRewardVideoReady("spin"));
    EXPECT_EQ(android.count(52), 0);
    Clock::advance(2);
    EXPECT_TRUE(QzUtils::isGetFreeRewardVideoReady("spin"));
    QzUtils::setGetFreeRewardIntervalTime(0);
}

TEST_F(Phone, GoesOnAfterAnAdvertisementThatClosesAtOnce)
{
    listenTo("zvInterstitialStartedNotif");
    listenTo("zvInterstitialClosedNotif");
    android.react(31, {{119}, {120, "", 0, 0.05}});
    QzUtils::showChartboost(QzChartboostLocation::Hub);
    player.wait(1);
    EXPECT_FALSE(Director::get().isStopped());
    EXPECT_THAT(events, ElementsAre("zvInterstitialStartedNotif:", "zvInterstitialClosedNotif:"));
}

TEST_F(Phone, LeavesNothingPressedBehindAnAdvertisement)
{
    auto* button = create<QzSprite>("game/ui/kit/button_cream_large.png");
    button->setPosition(300, 300);
    bool ended = false;
    button->setOnClick([](Node*, QzTouchEvent&) {});
    button->setOnTouchEnded([&](Node*, QzTouchEvent&) { ended = true; });
    player.scene()->addChild(button);
    player.step();
    Input::get().touchBegan(1, {300, 300});
    player.step();
    android.react(51, {{54}});
    QzUtils::playGetFreeRewardVideo("spin");
    player.wait(1);
    EXPECT_TRUE(Director::get().isStopped());
    EXPECT_TRUE(ended);
    android.raise({55});
    player.step(2);
    Input::get().touchEnded(1, {300, 300});
}

TEST_F(Phone, PacesInterstitials)
{
    android.react(31, {});
    android.react(31, {});
    android.react(31, {});
    std::vector<int> shown;
    for (int call = 1; call <= 7; ++call) {
        QzUtils::showChartboost(3, call == 4, QzChartboostLocation::Hub);
        shown.push_back(android.count(31));
    }
    EXPECT_THAT(shown, ElementsAre(0, 0, 1, 2, 2, 2, 3));

    QzUtils::setAdsDisabled(true);
    QzUtils::showChartboost(1, true, QzChartboostLocation::Hub);
    EXPECT_FALSE(QzUtils::isInterstitialReady(QzChartboostLocation::Hub));
    QzUtils::setAdsDisabled(false);
    EXPECT_EQ(android.count(31), 3);
}
