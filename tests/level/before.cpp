/*
 * Tests the window that opens before a level, and the rounds, purchases and films that can be
 * reached from it. BeforeLevel puts a state into the game and often into the test server as well,
 * opens the window on the chapter map, taps buttons by name and then compares both sides. Many
 * checks wait first, because replies and windows take time. Numbers set on one side alone make the
 * two differ on purpose.
 */
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"
#include "Classes/game/scene/level/FastPassDialog.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "engine/data/Json.h"
#include "outside/android/Android.h"
#include "tests/level/Levels.h"

#include <gmock/gmock.h>

class BeforeLevel : public Levels {
protected:
    void openLevel(int level)
    {
        // The hundreds of a level id are its chapter: 101 and 104 lie in chapter 1, 202 in chapter
        // 2.
        openMap(level / 100);
        player.wait(1);
        player.waitForScene<ChapterMap>()->showLevelSummaryByLevel(level);
        player.wait(0.6);
    }
    // On both sides.
    void keepResult(int level, const std::string& rank)
    {
        ClothesSet outfit("");
        outfit.setItem(DressType::Dress, 320007);
        data->saveTaskBestSet(level, 61000, rank, outfit);
        // The server's rank is ten times the ScoreRank value. The replies written by hand below
        // use the same scale, where 40 is read as A.
        servers.game.change([&](outside::World& world) {
            world.players.at(server.code).levels[level] = {61000, static_cast<int>(Scorer::stringToRank(rank)) * 10};
        });
    }
    int count(int itemId) { return catalogue.getItemCountById(itemId); }
    // Works on a copy of the world, so [] gives 0 for an item she doesn't have and changes nothing
    // on the server.
    int countOnServer(int itemId) { return servers.game.snapshot().players.at(server.code).items[itemId]; }
};

TEST_F(BeforeLevel, ANewLevelShowsWhatItGivesAndBeginsItsStory)
{
    openLevel(101);
    player.takePicture("level_in_new");
    EXPECT_TRUE(player.find("appraise_new"));
    EXPECT_FALSE(player.find("appraise_star_layer"));
    EXPECT_FALSE(player.find("daily_pass_layer"));
    EXPECT_TRUE(player.find("reward004_layer")) << "two pieces, the thread and the bag";
    player.tap("reward004_bg");
    player.wait(1);
    player.takePicture("level_in_bag");
    EXPECT_TRUE(player.sees("One of these"));
    player.tap(Vec2{20, 20});
    player.wait(1);
    EXPECT_EQ(player.read("cost_num_label"), "4");
    // Exactly what the label says the level costs, so the start must work with nothing to spare.
    catalogue.setItemCountById(ItemId::Stamina, 4);
    player.tap("button_40001");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::Dialogue; }));
    EXPECT_EQ(data->getLastTaskEntered(), 101);
}

TEST_F(BeforeLevel, AStoryWithoutAnOutfitHasNoRanking)
{
    openLevel(202);
    player.takePicture("level_in_story");
    EXPECT_TRUE(player.sees("This time there is only a story to enjoy."));
    EXPECT_FALSE(player.sees("Nobody is in the list yet. Be the first!"));
    EXPECT_FALSE(player.sees("Two and a half stars, and you can repeat it at once."));
}

TEST_F(BeforeLevel, ALevelDoneWellIsRepeatedAtOnce)
{
    GameManager::getInstance()->playerData.name = "Lina";
    keepResult(101, "A");
    openLevel(101);
    player.takePicture("level_in");
    EXPECT_TRUE(player.sees("61000"));
    const int gold = count(ItemId::Gold);
    player.tap("button_40097");
    ASSERT_TRUE(player.waitUntil([this] { return player.find("complete_icon"); }));

    // Five rounds of ten points are enough for a new level, which is celebrated first.
    player.wait(1.5);
    player.takePicture("level_up");
    EXPECT_EQ(player.read("levelup_layer_new_level_label"), std::to_string(count(ItemId::PlayerLevel)));
    EXPECT_EQ(player.read("levelup_layer_stamina_label"), "30");
    // Closes the celebration. The rounds then need the time below to come up to the fifth.
    player.tap(Vec2{20, 20});
    player.wait(4);
    player.takePicture("sweep");
    EXPECT_FALSE(player.find("levelup_layer"));
    EXPECT_TRUE(player.sees("5th round"));

    // At least 160 gold is expected from a round, so 800 from five.
    EXPECT_GE(count(ItemId::Gold), gold + 5 * 160);
    for (const int item : {ItemId::Gold, ItemId::Experience, 320001})
        EXPECT_EQ(count(item), countOnServer(item)) << item;
}

// Somebody who looks for a material comes from elsewhere.
TEST_F(BeforeLevel, ARepeatOnADetourLeavesHerPlaceInTheStory)
{
    keepResult(101, "S");
    catalogue.setItemCountById(ItemId::PlayerLevel, 50);
    // Puts her place in the story at 203, repeats 101 and reads the place again, which comes back
    // through the reference argument.
    const auto placeAfterRepeat = [this] {
        data->setLastNormalTaskEntered(203);
        openLevel(101);
        player.tap("button_40000");
        EXPECT_TRUE(player.waitUntil([this] { return player.find("complete_icon"); }));
        int level = 0;
        data->getLastNormalTaskEntered(level);
        return level;
    };
    EXPECT_EQ(placeAfterRepeat(), 101);
    // The map is now opened from the dressing room, and this time the repeat has to leave the 203
    // as it was.
    open(GameNumber::Room, RoomCommand::create({}));
    EXPECT_EQ(placeAfterRepeat(), 203);
}

TEST_F(BeforeLevel, WhatStandsInTheWayIsSaid)
{
    // Nothing may have begun: the map is still shown, and the gold is the same on both sides.
    const auto stays = [this](const char* why) {
        player.wait(1.5);
        EXPECT_EQ(shown(), GameNumber::ChapterMap) << why;
        EXPECT_EQ(countOnServer(ItemId::Gold), count(ItemId::Gold)) << why;
    };
    keepResult(101, "B");
    openLevel(101);
    player.tap("button_40000");
    EXPECT_TRUE(player.seesSoon(TextHelper::translateEntryById("1165"), 1));
    stays("a rank that isn't good enough");

    // One less than the 4 that the level costs.
    catalogue.setItemCountById(ItemId::Stamina, 3);
    player.tap("button_40001");
    player.wait(0.5);
    player.takePicture("level_in_tired");
    stays("too little stamina");

    // 101 is done but 103 isn't, so the message has to name 1-3, the level before this one.
    openLevel(104);
    player.tap("button_40001");
    EXPECT_TRUE(player.seesSoon("1-3", 1));
    stays("a level that is still locked");
}

TEST_F(BeforeLevel, RoundsForAMaterialTellHowMuchOfItThereIs)
{
    keepResult(101, "S");
    openMap();
    catalogue.setItemCountById(ItemId::PlayerLevel, 50);
    // The dialog is opened in the callback, once the rounds are there, hence the wait below.
    LevelSweep::start(PBase::getInstance(), 101, 1,
                      [](const LevelSweep& sweep) { openFastPassDialog(PBase::getInstance(), sweep, 320001); });
    ASSERT_TRUE(player.waitUntil([this] { return player.find("material_clear_layer"); }));
    player.wait(1.5);
    player.takePicture("sweep_material");
    EXPECT_EQ(player.read("material_new_add_label"), "+1");
    player.tap("button_40097");
    // The label adds up over the repeats: 1 from the first round and 5 more.
    EXPECT_TRUE(player.waitUntil([this] { return player.read("material_new_add_label") == "+6"; }));
}

TEST_F(BeforeLevel, WhatTheRoundsAreForIsSeenAmongManyThings)
{
    keepResult(101, "S");
    openMap();
    // Read without asking the server. The wanted item is one of five and comes twice, so the label
    // must pick it by its id.
    const auto reply = Json::parse(
        R"({"level": 40, "time_items": [{"310002": 1, "320001": 1, "10001": 50, "30001": 10, "1002801": 2}]})");
    const auto sweep = LevelSweep::read(*reply, 101, 1);
    openFastPassDialog(PBase::getInstance(), sweep, 1002801);
    player.wait(1.5);
    EXPECT_EQ(player.read("material_new_add_label"), "+2");
}

// The server has taken the stamina and given the gold.
TEST_F(BeforeLevel, RoundsCountThoughTheReplyListsNothingThatLayThere)
{
    keepResult(101, "S");
    openMap();
    const int gold = count(ItemId::Gold);
    // Cuts the list of items out of the reply, while the server still does its part. The rounds
    // shown can't be counted from that list then.
    servers.game.listener().addFault({.path = "/stagesweep", .without = "/data/time_items"});
    LevelSweep::start(PBase::getInstance(), 101, 2,
                      [](const LevelSweep& sweep) { openFastPassDialog(PBase::getInstance(), sweep); });
    EXPECT_TRUE(player.seesSoon("2nd round"));
    EXPECT_GT(count(ItemId::Gold), gold);
    EXPECT_EQ(count(ItemId::Stamina), countOnServer(ItemId::Stamina));
}

TEST_F(BeforeLevel, WhatLayInARoundIsSorted)
{
    const auto reply = Json::parse(R"({"level": 40, "time_items": [{"10001": 50, "320001": 1, "310002": 1}]})");
    const auto sweep = LevelSweep::read(*reply, 101, 1);
    EXPECT_EQ(sweep.result.score.rank, ScoreRank::A);
    EXPECT_EQ(sweep.result.staminaCost, 4);
    // Clothes come before the currency here, though the reply has them the other way round.
    EXPECT_EQ(sweep.rounds, (std::vector<std::vector<ItemCount>>{{{310002, 1}, {320001, 1}, {10001, 50}}}));
    EXPECT_TRUE(sweep.result.rewardItems[1].isNew);
    // The braids are at index 2, as in the reply: rewardItems keeps that order, unlike rounds.
    EXPECT_FALSE(sweep.result.rewardItems[2].isNew) << "the player had a pair of braids already";
}

TEST_F(BeforeLevel, LevelsOfAdvancedChaptersHaveTheirRoundsOfTheDay)
{
    constexpr int level = 10101;
    // A reference into the game's own data, so a window that is already open can see the changes.
    std::map<int, int>& left = GameManager::getInstance()->summaryData.taskFreePassTimes;
    openMap();
    left[level] = 3;
    // Five are asked for but three are left, and the smaller number counts.
    EXPECT_EQ(LevelSweep::possibleRounds(level, 5), 3);
    openLevelSummary(PBase::getInstance(), level, false);
    player.wait(0.6);
    EXPECT_TRUE(player.sees("Repeat x3"));
    EXPECT_FALSE(player.find("daily_pass_add"));

    left[level] = 0;
    // The open window looks at the number again by itself, and a little more than a second is
    // enough for that.
    player.wait(1.1);
    player.takePicture("level_in_advanced");
    EXPECT_TRUE(player.find("daily_pass_add"));
    player.tap("button_40001");
    player.wait(1.5);
    EXPECT_EQ(shown(), GameNumber::ChapterMap);
}

TEST_F(BeforeLevel, MoreRoundsOfTheDayAreBought)
{
    constexpr int level = 10101;
    // The rows that exist are copied along, so the other levels stay in the table beside the new
    // one.
    std::vector<LevelScoreTemplate> levels;
    for (const LevelScoreTemplate& row : LevelScoreTemplate::all()) levels.push_back(row);
    levels.push_back({.Key = std::to_string(level), .name = "The Garden Again", .energyConsume = 4, .limitTimes = 3});
    table(levels);
    SummaryData& summary = GameManager::getInstance()->summaryData;
    // Comes after the table, so that the new level can be taken in, and before the 0, which it
    // might otherwise overwrite.
    summary.refreshTaskData();
    summary.taskFreePassTimes[level] = 0;
    // All 3 of limitTimes are used, which matches the 0 in the game.
    servers.game.change([&](outside::World& world) { world.players.at(server.code).passesUsed[level] = 3; });
    catalogue.setItemCountById(ItemId::Diamonds, 30);

    openMap();
    openLevelSummary(PBase::getInstance(), level, false);
    player.wait(0.6);
    player.tap("daily_pass_add");
    player.wait(0.6);
    player.takePicture("more_rounds");
    EXPECT_TRUE(player.sees("+3"));
    player.tap("button_40039");
    EXPECT_TRUE(player.waitUntil([&] { return summary.taskFreePassTimes[level] == 3; }));
    player.wait(1.5);
    player.takePicture("more_rounds_bought");
    EXPECT_FALSE(player.find("daily_pass_add"));
    EXPECT_TRUE(player.sees("3/3"));
    // Each side takes the price of 10 off its own number: 30 becomes 20 here, and the server goes
    // down to 90.
    EXPECT_EQ(count(ItemId::Diamonds), 20);
    EXPECT_EQ(countOnServer(ItemId::Diamonds), 90);

    // Two of them at once.
    keepResult(level, "S");
    LevelSweep::start(PBase::getInstance(), level, 2, [](const LevelSweep&) {});
    // Three were bought and two are used at once.
    EXPECT_TRUE(player.waitUntil([&] { return summary.taskFreePassTimes[level] == 1; }));

    // The next ones are dearer.
    summary.taskFreePassTimes[level] = 0;
    // Enough for the first price of 10, but not for the second.
    catalogue.setItemCountById(ItemId::Diamonds, 19);
    player.wait(1);
    player.tap("daily_pass_add");
    player.wait(0.6);
    player.tap("button_40039");
    player.wait(0.6);
    player.takePicture("more_rounds_too_dear");
    EXPECT_EQ(summary.taskFreePassTimes[level], 0);
    // Still 1 from the purchase above, as the refused one isn't counted.
    EXPECT_EQ(summary.taskBuyPassTimes[level], 1);
    player.tap("button_001");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::IapStore; }, 1));
}

TEST_F(BeforeLevel, AQuestionOfYesterdayTakesNothing)
{
    constexpr int level = 10101;
    std::map<int, int>& left = GameManager::getInstance()->summaryData.taskFreePassTimes;
    catalogue.setItemCountById(ItemId::Diamonds, 30);
    keepResult(level, "S");
    openMap();
    left[level] = 0;
    openLevelSummary(PBase::getInstance(), level, false);
    player.wait(0.6);
    player.tap("daily_pass_add");
    player.wait(0.6);
    // The rounds are back while the question is still open, as on a new day. Saying yes must then
    // close it without sending a purchase.
    left[level] = 3;
    player.tap("button_40039");
    player.wait(1.5);
    EXPECT_FALSE(player.find("button_40039"));
    EXPECT_EQ(servers.journal.count("/buysd"), 0u);

    for (const int rounds : {1, 3}) {
        left[level] = rounds;
        player.wait(1.1);
        EXPECT_TRUE(player.sees("Repeat x" + std::to_string(rounds)));
    }
}

TEST_F(BeforeLevel, RoundsForAnEventAreBoughtByItsPrices)
{
    constexpr int Event = 3441;
    catalogue.setItemCountById(ItemId::Diamonds, 30);
    openMap();
    offerTaskPassTimes(PBase::getInstance(), 10101, Event);
    player.wait(0.6);
    player.tap("button_40039");
    player.wait(1.5);
    // Stops here if nothing was sent, as the next line follows the pointer.
    ASSERT_TRUE(servers.journal.last("/buysd"));
    // The event given to offerTaskPassTimes shows in the request as type 5.
    EXPECT_THAT(servers.journal.last("/buysd")->sent, testing::HasSubstr(R"("type":5)"));
}

TEST_F(BeforeLevel, AFilmBringsWhatIsShort)
{
    const outside::Android android(engine::Files::get().writablePath() + "phone/");
    openLevel(101);
    const auto startTired = [this] {
        // Both sides get the same 3, so that the 10 from a film make 13 on either of them.
        catalogue.setItemCountById(ItemId::Stamina, 3);
        servers.game.change(
            [this](outside::World& world) { world.players.at(server.code).items[ItemId::Stamina] = 3; });
        player.tap("button_40001");
        player.wait(0.6);
    };
    for (int film = 1; film <= 3; ++film) {
        startTired();
        player.tap("button_002");
        EXPECT_TRUE(player.waitUntil([this] { return count(ItemId::Stamina) == 13; })) << film;
        player.wait(1);
        player.takePicture("film_reward");
        // Clears the reward away, so that the next round can tap the level's button again.
        player.tap(Vec2{20, 20});
        player.wait(1);
    }
    EXPECT_EQ(IapCooldownManager::getInstance()->getIapFreeTimes(201), 0);
    startTired();
    player.takePicture("films_all_seen");
    player.tap("button_002");
    // Leaves time for a reward to arrive, so the unchanged 3 means that a fourth film brings
    // nothing.
    player.wait(3);
    EXPECT_EQ(count(ItemId::Stamina), 3) << "there are three a day";
}
