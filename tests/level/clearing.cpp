// What the server gives for a level is hers, whatever has become of the screen that asked.
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "config/tables/Purchases.h"
#include "framework/nodes/QzSprite.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"

using namespace engine;

namespace {

// begin() gives a rank to Swept alone. Dressed is submitted from the dressing room, and OnlyAStory
// ends with a tap in its dialogue.
constexpr int Swept = 101, Dressed = 201, OnlyAStory = 202;

class Clearing : public Journey {
protected:
    // A way to clear a level: `begin` brings up the screen with `button`, and tapping that sends
    // the request to `path`.
    struct Road {
        const char *path, *button;
        std::function<void()> begin;
    };
    // The lambdas capture `this`, so the table belongs to the fixture and isn't static. Two roads
    // share a path, which is why the traces name the button.
    const Road roads[3] = {
        {"/stageclear", "submit_button",
         [this] {
             const ClothesSet outfit("31:310002;32:320007;51:510001;");
             open(GameNumber::Room, RoomCommand::create({.taskId = Dressed, .clothesSet = outfit}));
         }},
        {"/stageclear", "skip_button", [this] { open(GameNumber::Dialogue, DialogueCommand::create(1, OnlyAStory)); }},
        {"/stagesweep", "button_40097", [this] { player.waitForScene<ChapterMap>()->showLevelSummaryByLevel(Swept); }},
    };

    // Arrives anew for each road, so a count to compare with must be read after this call and not
    // before the loop.
    void begin(const Road& road)
    {
        arrive({.items = {{ItemId::Stamina, 30}}, .cleared = 201, .ranks = {{Swept, outside::S}}});
        road.begin();
        player.wait(1.5);
    }

    // The tap stays unanswered until the settings are up, and only then does release() let the
    // reply through. Any earlier, it would still find the screen that asked.
    void tapAndLeave(const Road& road)
    {
        tapUnanswered(road.button, road.path);
        PBase::getInstance()->openScene(GameNumber::GameSettings);
        // The bound turns a scene that doesn't come into a failed check instead of an endless
        // loop.
        constexpr int Enough = 100;
        for (int frames = 0; frames < Enough && shown() != GameNumber::GameSettings; ++frames) player.stepOn();
        ASSERT_EQ(shown(), GameNumber::GameSettings);
        servers.game.listener().release();
        player.wait(1);
    }
};

TEST_F(Clearing, IsBookedThoughSheIsElsewhere)
{
    for (const Road& road : roads) {
        SCOPED_TRACE(road.button);
        begin(road);
        const int before = count(ItemId::Experience);
        tapAndLeave(road);
        EXPECT_GT(count(ItemId::Experience), before);
        EXPECT_EQ(shown(), GameNumber::GameSettings);
        expectBooksBalance();
    }
}

TEST_F(Clearing, CountsOnceThoughTheAnswerIsLost)
{
    for (const Road& road : roads) {
        SCOPED_TRACE(road.button);
        begin(road);
        // The tap goes in as a function, so it happens when the helper calls it and not before.
        expectCountsOnce(road.path, [&] { player.tap(road.button); });
    }
}

// Neither the answer nor what became of it can be had at once.
TEST_F(Clearing, IsBookedThoughTheAnswerComesLate)
{
    for (const Road& road : roads) {
        SCOPED_TRACE(road.button);
        begin(road);
        const int before = count(ItemId::Experience);
        // This has to precede the tap, as it is the next reply on this path that gets lost.
        loseNextReply(road.path);
        player.tap(road.button);
        EXPECT_TRUE(says("400002"));
        // The client hasn't heard of the clear yet, so nothing may change before the question is
        // answered.
        EXPECT_EQ(count(ItemId::Experience), before);
        closePopups();
        backToMap();

        // Her next request begins with the question.
        NetworkDataHelper::getOnetimeReward(0, {});
        player.wait(2);
        player.takePicture(std::string("clearing-late-") + road.button);
        EXPECT_GT(count(ItemId::Experience), before);
        expectBooksBalance();
    }
}

TEST_F(Clearing, OpensTheNextLevelOnTheMapThoughTheAnswerComesLate)
{
    // From 15 experience this clear is enough for a new player level, which the last checks look
    // for.
    arrive({.items = {{ItemId::Stamina, 30}, {ItemId::Experience, 15}}, .cleared = 201, .chapter = 2});
    open(GameNumber::Dialogue, DialogueCommand::create(1, OnlyAStory));
    player.wait(1.5);
    loseNextReply("/stageclear");
    player.tap("skip_button");
    EXPECT_TRUE(says("400002"));
    backToMap();
    // Looks the button up afresh on each call; a locked level is told by its picture's file name.
    const auto isLocked = [this] {
        return dynamic_cast<QzSprite*>(player.find("level_button_003"))
            ->getSpriteFileName()
            .ends_with("level_lock.png");
    };
    // Without this check the later one would also pass on a button that had been open from the
    // start.
    EXPECT_TRUE(isLocked());
    NetworkDataHelper::getOnetimeReward(0, {});
    player.wait(2);
    EXPECT_FALSE(isLocked());
    EXPECT_TRUE(player.find("levelup_layer"));
    player.takePicture("clearing-late-level");
}

// The end of the level's story lies between the dressing room and the map then.
TEST_F(Clearing, TheMapHearsOfASecondTryToo)
{
    static constexpr int WithFinale = 104, Package = 100005;
    OwnTables tables;
    tables.set<PackagePopupTemplate>({{.Key = "1", .packageId = Package, .type = 1, .levelPara = WithFinale}});
    arrive({.items = {{ItemId::Stamina, 30}},
            .prepare = [this](outside::Player& her) { her.activePackages[Package] = now(); }});
    LevelResultRecord first{.levelId = WithFinale, .outfit = ClothesSet("31:310002;32:320007;51:510001;")};
    first.score.rank = ScoreRank::B;
    open(GameNumber::RatingNewScene,
         RatingNewCommand::create(std::make_shared<const LevelResultRecord>(std::move(first))));
    // One tap each for the score, the rewards and the buttons.
    const auto tapThrough = [this] {
        for (int taps = 0; taps < 3; ++taps) {
            player.tap(Vec2{10, 10});
            player.wait(1.2);
        }
    };
    tapThrough();
    go("button_10100", GameNumber::Room);
    player.wait(1);
    player.tap("submit_button");
    // This result comes from a real submit and not from a record built here, so the number of taps
    // isn't assumed: the loop below goes on in rounds of three until the scene is left.
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
    while (shown() == GameNumber::RatingNewScene) tapThrough();
    go("skip_button", GameNumber::ChapterMap);
    EXPECT_TRUE(player.seesSoon("A Helping Hand"));
}

TEST_F(Clearing, WithAnotherOutfitWaitsForHerWord)
{
    // Another item for the slot that holds 510001 in the first road's outfit, as 510002 / 10000 is
    // 51 too. One changed slot makes it another outfit.
    constexpr int Wink = 510002;
    begin(roads[0]);
    const int before = count(ItemId::Experience);
    loseNextReply("/stageclear");
    player.tap("submit_button");
    EXPECT_TRUE(says("400002"));
    player.wait(3);
    dynamic_cast<RoomBase*>(PBase::getInstance())->dressClothes(Wink);
    player.tap("submit_button");
    EXPECT_TRUE(says("7124051"));
    EXPECT_FALSE(says("400002", 0));
    player.wait(0.8);
    player.takePicture("clearing-worked-after-all");
    EXPECT_EQ(shown(), GameNumber::Room);
    EXPECT_GT(count(ItemId::Experience), before);
    // One request in all: the second tap has to find out that the first clear was booked without
    // sending the new outfit as a clear of its own.
    EXPECT_EQ(sent("/stageclear"), 1u);
    expectBooksBalance();
}

TEST_F(Clearing, IsBookedThoughTheReasonCantBeRead)
{
    begin(roads[0]);
    // The scripted answer is a failure whose reason isn't in a form the client can read, yet it
    // carries an item. She has to get that item although no result screen follows.
    servers.game.change([](outside::World& world) {
        world.scripts[Dressed].push_back({.rank = outside::F, .failReason = R"({"rs":77})", .items = {{320002, 1}}});
    });
    player.tap(roads[0].button);
    EXPECT_TRUE(player.seesSoon("Server Response in wrong format.", 3));
    player.wait(1);
    EXPECT_EQ(shown(), GameNumber::Room);
    EXPECT_EQ(count(320002), 1);
    expectBooksBalance();
}

} // namespace
