/*
 * Checks two parts of the chapter map: the column of buttons at its left and the queue of popups
 * that wait for their turn. LeftColumn hands the map the game's own rows with states the test can
 * change, then looks at places and taps. PopupQueue lets a player arrive and reads the stored
 * popup time or the queue itself.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "outside/server/Player.h"
#include "tests/support/Journey.h"
#include "tests/support/OnScreen.h"

#include <gmock/gmock.h>

namespace {

// The game's rows with states that the test sets.
class LeftColumn : public Journey {
protected:
    void SetUp() override
    {
        arrive({.prepare = [](outside::Player& known) { known.age = 0; }});
        lasting = {true, TextHelper::formatDuring(23 * 3600 + 59 * 60), true};
        ending = {true, TextHelper::formatDuring(5), false};
        opened = 0;
        // The states are static, so lambdas without a capture can read them and a test can change
        // them while the map is open.
        for (SideButton& row : rows) {
            row.function = features::AlwaysOpen;
            row.state = [] { return lasting; };
            row.open = [](ChapterMap*) { ++opened; };
        }
        rows[1].state = [] { return ending; };
        SceneManager::getInstance()->clear();
        // A scene below the map gives it a back button; the first test clears the stack to see the
        // column move up.
        SceneManager::getInstance()->pushScene(GameNumber::GameSettings);
        ASSERT_TRUE(open(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 0)));
        player.waitForScene<ChapterMap>()->getMenu()->initLeftSideButtons(rows);
        player.wait(0.5);
    }
    Vec2 placeOf(const std::string& name) { return Player::middleOf(player.waitFor(name + "_button")); }

    static inline SideButton::State lasting, ending;
    static inline int opened = 0;
    std::vector<SideButton> rows{sideButtons().begin(), sideButtons().end()};
};

TEST_F(LeftColumn, ElevenButtonsFitAndCloseUpWhenOneGoes)
{
    player.takePicture("map-left-column");
    float above = placeOf("back").y;
    for (const SideButton& row : rows) {
        EXPECT_TRUE(isOnScreen(player.find(std::string(row.name) + "_layer"))) << row.name;
        EXPECT_LE(placeOf(row.name).y, above - 85) << row.name;
        above = placeOf(row.name).y;
    }
    EXPECT_EQ(player.read("time_reward_limit_label"), ending.text);

    const Vec2 second = placeOf("time_reward");
    // The column looks at the states again within about a second, hence the 1.1; daily_goal then
    // has to stand exactly where time_reward stood.
    ending.shown = false;
    player.wait(1.1);
    EXPECT_FALSE(player.find("time_reward_button"));
    EXPECT_EQ(placeOf("daily_goal"), second);

    const Vec2 top = placeOf("back");
    SceneManager::getInstance()->clear();
    player.wait(1.1);
    EXPECT_NEAR(placeOf("free_spin").y, top.y, 8) << "it takes the place of the back button";
}

TEST_F(LeftColumn, WhatHasJustEndedDoesNotOpen)
{
    player.tap("time_reward_button");
    EXPECT_EQ(opened, 1);
    ending.shown = false;
    // Tapped at once, without time for the column to refresh: the tap itself must ask for the
    // state again and not rely on the last look.
    player.tap("time_reward_button");
    EXPECT_EQ(opened, 1);
    EXPECT_FALSE(player.find("time_reward_button"));
}

class PopupQueue : public Journey {};

TEST_F(PopupQueue, TheDailyPopupsComeOnceInAGameDay)
{
    const auto lastTime = [] {
        std::string time;
        DataManager::getInstance()->getLocalTabelValueForKey("ShowEnterGameDialog", time);
        return std::atoll(time.c_str());
    };
    arrive({.day = 2, .hour = 9, .popups = true});
    const int64_t first = lastTime();
    EXPECT_NEAR(first, now(), 2);
    // Two steps of an hour from nine o'clock: at about ten the stored time stays, at about eleven
    // a new game day has begun and it is set anew.
    passTime(3600);
    comeAgain(true);
    EXPECT_EQ(lastTime(), first);
    passTime(3600); // the same date, but the game's next day
    comeAgain(true);
    EXPECT_NEAR(lastTime(), now(), 2);
}

TEST_F(PopupQueue, AnEntryIsTakenOutByKindAndId)
{
    constexpr int level = 203;
    arrive({.prepare = [](outside::Player& known) { known.waitingRewards = {203}; }});
    open(GameNumber::ChapterMap, ChapterMapCommand::create(ChapterMapCommand::LevelCleared, 2, level));
    auto* map = player.waitForScene<ChapterMap>();
    const auto holdsTheTask = testing::Contains(std::pair(MapPopup::LimitedTask, 2));
    EXPECT_THAT(map->popupQueue(), holdsTheTask) << "it waits behind the level's present";
    // Both the kind and the id have to match. Each of these two calls agrees in one half only, so
    // the entry stays until LimitedTask and 2 come together.
    map->removePopupQueue(MapPopup::LimitedTask, 1);
    map->removePopupQueue(MapPopup::Package, 2);
    EXPECT_THAT(map->popupQueue(), holdsTheTask);
    map->removePopupQueue(MapPopup::LimitedTask, 2);
    EXPECT_THAT(map->popupQueue(), testing::Not(holdsTheTask));
}

} // namespace
