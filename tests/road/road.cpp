#include "Classes/GameApplication.h"
#include "Classes/common/PBase.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/story/Dialogue.h"
#include "Classes/game/util/DataManager.h"
#include "Classes/game/util/ItemDataManager.h"
#include "Classes/game/util/ItemIds.h"
#include "config/Settings.h"
#include "engine/Files.h"
#include "framework/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

// The whole game, from its first start on, as a player meets it: through touches only.
class Road : public testing::Test {
protected:
    explicit Road(Size screen = {768, 1363}) : screen_(screen)
    {
        Settings local = settings();
        servers.enterAddresses(local);
        useSettings(std::move(local));
    }
    ~Road() override
    {
        endGame(player);
        useSettings(former_);
    }

    PBase* scene(GameNumber number)
    {
        const bool came = player.waitUntil(
            [number] { return PBase::getInstance() && PBase::getInstance()->getGameNumber() == number; }, 40);
        EXPECT_TRUE(came) << "scene " << static_cast<int>(number) << " doesn't come";
        return came ? PBase::getInstance() : nullptr;
    }

    void createPlayer()
    {
        player.tap("play_btn");
        player.tap("confirm_btn");
        ASSERT_TRUE(scene(GameNumber::ChapterMap));
        player.wait(2);
    }

    // From the map through a level and back.
    void clearLevel(const std::string& button)
    {
        SCOPED_TRACE(button);
        player.tap(button);
        player.tap("button_40001");
        ASSERT_TRUE(scene(GameNumber::Dialogue));
        player.wait(1);
        player.tap("skip_button");
        ASSERT_TRUE(scene(GameNumber::Room));
        player.wait(1);
        player.tap("dress_icon");
        player.wait(1);
        player.tap(firstPiece);
        player.wait(0.5);
        player.tap("submit_button");
        ASSERT_TRUE(scene(GameNumber::RatingNewScene));
        goOnToTheMap();
    }

    void goOnToTheMap()
    {
        const Vec2 beside{10, 10};
        for (int taps = 0; taps < 30 && PBase::getInstance()->getGameNumber() != GameNumber::ChapterMap; ++taps) {
            PBase::getInstance()->getGameNumber() == GameNumber::Dialogue ? player.tap("skip_button")
                                                                          : player.tap(beside);
            player.wait(1.5);
        }
        ASSERT_TRUE(scene(GameNumber::ChapterMap));
        player.wait(2);
    }

    // What the client believes that she has is what the server knows.
    void expectBooksBalance()
    {
        outside::World world = servers.game.snapshot();
        ASSERT_EQ(world.players.size(), 1u);
        const outside::Player& known = world.players.begin()->second;
        ItemDataManager* items = ItemDataManager::getInstance();
        for (const int item : {ItemId::Gold, ItemId::Diamonds, ItemId::Stamina, ItemId::MaxStamina, ItemId::Experience,
                               ItemId::PlayerLevel})
            EXPECT_EQ(items->getItemCountById(item), known.count(item)) << "item " << item;
        for (const auto& [item, dress] : items->dressMap) EXPECT_EQ(dress.count, known.count(item)) << "dress " << item;
        for (const auto& [level, record] : known.levels) {
            int score = 0;
            std::string rank;
            EXPECT_EQ(DataManager::getInstance()->getTaskBestScoreAndRank(level, score, rank), 0) << "level " << level;
            EXPECT_EQ(score, record.score) << "level " << level;
        }
    }

    const Size screen_;
    const Vec2 firstPiece{screen_.width - 128, screen_.height - 263}; // in the wardrobe's list
    Player player{screen_};
    const Settings former_ = settings();
    const bool scrambled_ = ZvDecryptFileUtils::install(former_.assetScramble);
    outside::Android android{Files::get().writablePath() + "phone/"};
    outside::LocalServers servers{{}};
};

class RoadOnEveryScreen : public Road, public testing::WithParamInterface<std::pair<const char*, Size>> {
protected:
    RoadOnEveryScreen() : Road(GetParam().second) {}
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
    takePicture("05-story");
    player.tap(Vec2{384, 300});
    player.wait(1);
    takePicture("06-story");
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
    for (int taps = 0; taps < 8 && PBase::getInstance()->getGameNumber() == GameNumber::RatingNewScene; ++taps) {
        player.tap(beside);
        player.wait(1.5);
    }
    if (PBase::getInstance()->getGameNumber() == GameNumber::Dialogue) {
        player.wait(1);
        takePicture("11-finale");
        player.tap("skip_button");
    }
    ASSERT_TRUE(scene(GameNumber::ChapterMap));
    player.wait(2);
    takePicture("12-map");
}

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
    player.tap("start_label");
    ASSERT_TRUE(scene(GameNumber::ChapterMap));
    player.wait(2);
    player.takePicture("road-21-back-again");
    player.tap(Vec2{10, 10}); // beside the news about a complete outfit
    player.wait(1);
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(ItemId::Gold), gold);
    expectBooksBalance();
    clearLevel("level_button_001");
    expectBooksBalance();
}
