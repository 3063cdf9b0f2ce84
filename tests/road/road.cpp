/*
 * Plays the first level from the title to the map and takes a picture at each stop, once for each
 * of three screen shapes. A second test clears two levels, closes the game and starts it again, to
 * see that the gold and the books are as they were. Both wait for a scene before they touch
 * anything in it, and an ASSERT ends the test where the road breaks off, since later touches would
 * find nothing.
 */
#include "tests/road/Road.h"

class RoadOnEveryScreen : public Road, public testing::WithParamInterface<std::pair<const char*, Size>> {
protected:
    // The size has to go through the constructor of Road, because the base is built before
    // anything in this class.
    RoadOnEveryScreen() : Road(GetParam().second) {}
    // "03-map" on the tall screen becomes road-03-map-tall. The first screen has an empty suffix.
    void takePicture(const std::string& name) { player.takePicture("road-" + name + GetParam().first); }
};

TEST_P(RoadOnEveryScreen, LeadsFromTheTitleThroughALevelAndBack)
{
    player.start(std::make_unique<GameApplication>());
    player.waitFor("play_btn", 40);
    takePicture("01-title");
    player.tap("play_btn");
    player.waitFor("confirm_btn");
    player.wait(0.6);
    takePicture("02-look");
    // Done before the tap that leads to the map, so that the guides are behind her when it opens.
    putGuidesBehind(servers);
    player.tap("confirm_btn");

    ASSERT_TRUE(scene(GameNumber::ChapterMap));
    player.wait(2);
    takePicture("03-map");
    player.tap("level_button_001");
    player.wait(1);
    takePicture("04-level");
    if (player.find("button_40001")) player.tap("button_40001");

    ASSERT_TRUE(scene(GameNumber::Dialogue));
    player.wait(2);
    for (const char* moment : {"05-letter", "06-story"}) {
        player.tap(Vec2{384, 300});
        player.wait(2);
        takePicture(moment);
    }
    player.tap("skip_button");

    ASSERT_TRUE(scene(GameNumber::Room));
    player.wait(2);
    takePicture("07-room");
    player.tap("dress_icon");
    player.wait(1);
    player.tap(firstPiece);
    player.wait(1);
    takePicture("08-dressed");
    player.tap("submit_button");

    ASSERT_TRUE(scene(GameNumber::RatingNewScene));
    player.wait(0.5);
    takePicture("09-result");
    player.wait(4);
    takePicture("10-rewards");
    const Vec2 beside{10, 10};
    // The result takes several taps to leave, and the number isn't fixed here. Eight is the limit,
    // so a result that won't close ends in the ASSERT below and not in an endless loop.
    for (int taps = 0; taps < 8 && PBase::getInstance()->getGameNumber() == GameNumber::RatingNewScene; ++taps) {
        player.tap(beside);
        player.wait(1.5);
    }
    // A story may follow the result; without one she is on the map already and this is passed
    // over.
    if (PBase::getInstance()->getGameNumber() == GameNumber::Dialogue) {
        player.wait(1);
        takePicture("11-finale");
        player.tap("skip_button");
    }
    ASSERT_TRUE(scene(GameNumber::ChapterMap));
    player.wait(2);
    takePicture("12-map");
}

// Height to width is about 1.77, 2.33 and 1.33.
INSTANTIATE_TEST_SUITE_P(Screens, RoadOnEveryScreen,
                         testing::Values(std::pair{"", Size{768, 1363}}, std::pair{"-tall", Size{768, 1792}},
                                         std::pair{"-wide", Size{1022, 1363}}));

TEST_F(Road, WhatWasPlayedIsThereAfterANewStart)
{
    player.start(std::make_unique<GameApplication>());
    createPlayer();
    clearLevel("level_button_001");
    expectBooksBalance();
    clearLevel("level_button_002");
    expectBooksBalance();
    const int gold = ItemDataManager::getInstance()->getItemCountById(ItemId::Gold);

    endGame(player);
    player.start(std::make_unique<GameApplication>());
    player.waitFor("notice_close");
    player.wait(1);
    player.takePicture("road-20-news");
    player.tap("notice_close");
    player.wait(0.5);
    player.tap("start_label");
    ASSERT_TRUE(scene(GameNumber::ChapterMap));
    player.wait(2);
    player.takePicture("road-21-back-again");
    bool sawCalendar = false;
    for (int popups = 0; popups < 5; ++popups) { // offers, the calendar, the news about a complete outfit
        // Looked for before the tap, which may close it. The calendar may come at any of the five
        // turns, so one sighting is kept through the rest.
        sawCalendar |= player.find("sign_layer") != nullptr;
        player.tap(Vec2{10, 400});
        player.wait(2);
    }
    EXPECT_TRUE(sawCalendar);
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(ItemId::Gold), gold);
    expectBooksBalance();
    clearLevel("level_button_001");
    expectBooksBalance();
}
