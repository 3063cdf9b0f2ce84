// The scripted guides, from their checks to their ends.

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/settings/GameHelpDialog.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "config/tables/Tasks.h"
#include "engine/graphics/View.h"
#include "framework/nodes/QzSprite.h"
#include "outside/server/Player.h"
#include "tests/guides/Scripted.h"

using namespace guides;

namespace {

// Follows the scripted guides from the check that starts them to their ends. A scene holds the
// running guide as a command of name and step, such as "menu_tip:2", and a guide that spans
// several scenes needs a new check in each, which is why the tests alternate between
// checkAndFollow() and reaches(). The helpers here set what the checks read: waiting presents,
// finished guides and the progress of achievements. They change the running client, so they come
// after the arrival and before the check. One large table covers which guide is chosen, and the
// tests after it walk through the guides themselves.
void presentWaits(int level) { DataManager::getInstance()->insertOnetimeRewardReadyTask(level); }

// Unlike presentWaits(), this puts the present into the server's record before she arrives, so
// that it can really be claimed and not just be seen by a check.
auto withPresent(int level)
{
    return [level](outside::Player& known) { known.waitingRewards.insert(level); };
}

// The checks take progress in the matching achievement as the sign that she has used a feature,
// and then leave out the guide to it.
void hasBeenTo(Done task)
{
    AchievementManager::getInstance()->getAchievementObjByType(static_cast<int>(task))->progress = 1;
}

// What the second chapter would show first.
void knowsDrawsAndFriends()
{
    setFinished("lottery");
    GameManager::getInstance()->robotFriendAdded = true;
}

// --- the overlay ---

TEST_F(Scripted, TheOverlayTakesAllTapsAndHearsThemWhenItIsReady)
{
    arriveWith({.cleared = 105});
    scene()->setGuideCommand("by hand", 1);
    // Held weakly to show that adding a second overlay removes the first; the pointer has to be
    // empty further down.
    const Weak<GuideLayer> former = scene()->addGuideLayer();
    GuideLayer* layer = scene()->addGuideLayer(96);
    scene()->setGuideSwallowLayerDefaultCallback();
    for (const char* expected : {"by hand:1", "by hand:1"}) {
        const std::string before = command();
        layer->delaySwallowLayerClick(1);
        tap("level_button_001", 1);
        EXPECT_EQ(command(), before);
        tap("level_button_001");
        EXPECT_EQ(command(), expected);
    }
    EXPECT_FALSE(former || player.find("button_40001"));

    const Vec2 middle = Rect({}, View::get().windowSize()).center();
    // The finger turns according to the quarter of the window it points at, and the middle lines
    // count as left and lower: {0, 200} gives 270, but one unit further to the right, {1, 200},
    // gives 0.
    for (const auto& [aside, rotation] :
         {std::pair{Vec2{0, 200}, 270}, {Vec2{}, 180}, {Vec2{1, 200}, 0}, {Vec2{100, -400}, 90}}) {
        layer->showFingerSprite(middle + aside, FingerPicture, -1, 0.6f, true);
        layer->playFingerTouchEffect({}, 0.5f);
        player.wait(0.6);
        EXPECT_EQ(layer->finger()->rotation(), rotation);
    }
    player.takePicture("script-circles");
    // Shrinks the area that swallows taps to a corner of 10 by 10, so the same tap that was held
    // back before now reaches the level button.
    layer->adjustSwallowLayer({0, 0, 10, 10});
    tap("level_button_001");
    EXPECT_TRUE(player.find("button_40001"));
}

// --- the checks ---

TEST_F(Scripted, EachCheckChoosesItsGuide)
{
    using enum GameNumber;
    struct Case {
        GameNumber scene;
        int where; // chapter or level
        int cleared;
        const char* guide;
        // Runs after the scene has been opened and just before the check, whereas the items are
        // already hers on arrival.
        std::function<void()> prepare = [] {};
        std::map<int, int> items = {};
    };
    // Stands for another scene having handed over a guide of this name to the given scene.
    const auto waits = [](GameNumber number, const char* name) { return [=] { handOver(number, name); }; };
    const auto flag = [](const char* name) { return [=] { setFinished(name); }; };
    const auto been = [](Done task) { return [=] { hasBeenTo(task); }; };
    // Most guides of the second chapter come up only when the draws and friends are dealt with, so
    // that is done first and the row's own preparation after it.
    const auto later = [](const std::function<void()>& more) { return [=] { knowsDrawsAndFriends(), more(); }; };
    // Owning this piece is what takes the design studio's guide out of the way: with 204 cleared
    // and no such piece the map chooses "Design_Studio", while the rows with the piece get past
    // it.
    const std::map<int, int> firstStitch{{320019, 1}};
    // Neighbouring rows often differ in one condition. With 101 cleared, a waiting present gives
    // "First_Onetime_Reward" and none gives "Second_Task"; "make_item" handed over to the map is
    // taken up there, but handed over to the room it leaves the map with "Daily_Task".
    const Case cases[] = {
        {ChapterMap, 1, 0, "First_Task"},
        {ChapterMap, 1, 101, "First_Onetime_Reward", [] { presentWaits(101); }},
        {ChapterMap, 1, 101, "Second_Task"},
        {ChapterMap, 1, 105, "make_item", waits(ChapterMap, "make_item")},
        {ChapterMap, 1, 105, "Daily_Task", waits(Room, "make_item")},
        {ChapterMap, 1, 105, "", flag("daily_task")},
        {ChapterMap, 1, 106, ""},
        {ChapterMap, 2, 208, "Lottery"},
        {ChapterMap, 2, 202, "Add_Friend", been(Done::Draw)},
        {ChapterMap, 2, 204, "Design_Reward", later([] { presentWaits(204); })},
        {ChapterMap, 2, 204, "Design_Studio", knowsDrawsAndFriends},
        {ChapterMap, 2, 206, "Contest", knowsDrawsAndFriends, firstStitch},
        {ChapterMap, 2, 207, "", later(waits(ChapterMap, "Repeat")), firstStitch},
        {ChapterMap, 2, 208, "buy_swimsuit1", knowsDrawsAndFriends, firstStitch},
        {ChapterMap, 2, 203, "Repeat", later(waits(ChapterMap, "Repeat"))},
        {ChapterMap, 3, 311, "SyntheticDraw_Studio"},
        {ChapterMap, 3, 311, "Difficulty", been(Done::Exchange)},
        {ChapterMap, 3, 401, "", been(Done::Exchange)},
        {ChapterMap, 4, 404, "Dyeing_Studio"},
        {ChapterMap, 4, 404, "", been(Done::Dyeing)},
        {Room, 103, 0, "menu_tip"},
        {Room, 102, 101, "task_tip"},
        {Room, 102, 101, "", [] {}, {{320066, 1}}},
        {Room, 209, 208, "", flag("buy_swimsuit")},
        {Room, 209, 209, ""},
        {Room, 304, 303, "", [] {}, {{320024, 1}}},
        {DressStore, 0, 102, ""},
        {ContestPortal, 0, 207, ""},
        {DesignStudio, 0, 204, "Design_Studio", waits(DesignStudio, "Swimwear")},
        {DesignStudio, 0, 203, "", waits(DesignStudio, "make_item")},
        {SyntheticDrawStudio, 0, 302, "", been(Done::Exchange)},
        {DyeingStudio, 0, 403, ""},
        {Lottery, 0, 201, "", flag("lottery")},
        {Dialogue, 102, 101, "First_Dialogue"},
        {Dialogue, 102, 102, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE("case " + std::to_string(&c - cases));
        // The second column is a chapter only in the rows for the map. For a room or dialogue it
        // is a level, and she arrives in chapter 1.
        arriveWith({.items = c.items, .cleared = c.cleared, .chapter = c.scene == ChapterMap ? c.where : 1});
        // Clears what an earlier row handed over; otherwise that guide could be taken up by this
        // row's scene.
        handOver(None, "");
        if (c.scene == Room)
            openRoom(c.where);
        else if (c.scene == Dialogue)
            open(c.scene, DialogueCommand::create(1, c.where));
        else if (c.scene != ChapterMap)
            open(c.scene, c.scene == Lottery ? LotteryCommand::create(1) : nullptr);
        EXPECT_EQ(command(), "") << "no scene checks by itself";
        c.prepare();
        scene()->checkGuideLayerStatus();
        // Only the name is compared, so "menu_tip:3" would count as "menu_tip". Without a guide
        // there is no colon, and the whole empty text is taken.
        EXPECT_EQ(command().substr(0, command().find(':')), c.guide);
    }
}

// --- the first levels ---

TEST_F(Scripted, TheFirstLevelFromMapToResult)
{
    arriveWith({.cleared = 0});
    checkAndFollow("First_Task");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    checkAndFollow("First_Dialogue");
    ASSERT_TRUE(reaches(GameNumber::Room));
    scene()->checkGuideLayerStatus();
    followScript("menu_tip:2");
    player.tap(Vec2{20, 640});
    player.wait(1.5);
    EXPECT_EQ(command(), "menu_tip:2") << "a tap beside the target";

    followScript("menu_tip:9");
    // Only the first request is refused. After it the guide must still stand, so that following it
    // sends the result again and reaches the rating.
    refuseNext("/stageclear", 9);
    tapOn();
    player.wait(1);
    followScript();
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
    // Looks into the request itself: the pieces the finger pointed at must be part of the outfit
    // that was submitted.
    for (const char* piece : {"325024", "380030"})
        EXPECT_NE(servers.journal.last("/stageclear")->sent.find(piece), std::string::npos) << piece;
}

TEST_F(Scripted, TheFirstPresentLeadsToTheSecondLevel)
{
    arrive({.cleared = 101, .prepare = withPresent(101)});
    scene()->checkGuideLayerStatus();
    followScript("First_Onetime_Reward:1");
    // Set only after the first step, just before the taps that claim the present. One refusal must
    // not end the guide.
    refuseNext("/getonetimereward", 9);
    followScript();
    EXPECT_EQ(count(ItemId::Diamonds), 105);
    EXPECT_TRUE(reaches(GameNumber::Dialogue));
    EXPECT_EQ(ChapterMap::lastLevelEntered(false), 102);
}

TEST_F(Scripted, TheSecondLevelLeadsThroughTheStore)
{
    arriveWith({.cleared = 101});
    openRoom(102);
    // The errand crosses three scenes, and each goes by a name of its own: "task_tip" in the room,
    // "dress_store" in the store and "store_exit" back in the room.
    checkAndFollow("task_tip");
    ASSERT_TRUE(reaches(GameNumber::DressStore));
    checkAndFollow("dress_store");
    ASSERT_TRUE(reaches(GameNumber::Room));
    checkAndFollow("store_exit");
    EXPECT_EQ(count(320066), 1);
    EXPECT_TRUE(player.sees("Add whatever you like,\nthen tap Done!"));
    scene()->checkGuideLayerStatus();
    // Now that she owns the dress, a further check in the same room must not send her to the store
    // again.
    EXPECT_EQ(command(), "");
    player.wait(1);
    player.tap("back_block");
    player.wait(1);
    EXPECT_FALSE(player.sees("Add whatever you like,\nthen tap Done!")) << "it covers her";
}

TEST_F(Scripted, ARefusedPurchaseEndsTheGuide)
{
    arriveWith({.cleared = 101});
    open(GameNumber::DressStore);
    refuseNext("/buy", 9);
    checkAndFollow("dress_store");
    EXPECT_EQ(count(320066), 0);
    // Both matter: a scene that stayed disabled or kept its overlay would take no more taps after
    // the failed purchase.
    EXPECT_TRUE(scene()->isEnabled() && !scene()->guideLayer());
}

TEST_F(Scripted, TheLongPressLessonLeadsToTheMenuLesson)
{
    arriveWith({.cleared = 0});
    openRoom(101);
    begin(scene(), "item_tip", 4);
    followScript("item_tip:1");
    const Vec2 entry = scene()->guideLayer()->finger()->position();
    // The touch is held by hand because a tap would release it at once, and the detail is to be
    // open only for as long as the finger stays down.
    Input::get().touchBegan(0, entry);
    player.wait(1.5);
    EXPECT_TRUE(player.find("item_detail"));
    player.takePicture("script-long-press");
    Input::get().touchEnded(0, entry);
    EXPECT_FALSE(player.find("item_detail") || player.find("guide_skip"));
    player.tap("guide_skip");
    EXPECT_EQ(command(), "item_tip:4");

    scene()->guideCommand()->step = 1; // the steps that skipping leaves out
    scene()->triggerGuideLayerNextStep();
    followScript();
    EXPECT_TRUE(reaches(GameNumber::RatingNewScene));
}

TEST_F(Scripted, Level105OpensItsHelpOnce)
{
    arriveWith({.cleared = 104});
    // Both rounds belong to the same arrival, so the second one meets what the first has noted and
    // must not open the help again.
    for (const bool isFirst : {true, false}) {
        openRoom(105)->checkGuideLayerStatus();
        EXPECT_EQ(openDialog<GameHelpDialog>(scene()) != nullptr, isFirst);
        backToMap();
    }
}

TEST_F(Scripted, AMissingTargetEndsTheGuideUnfinished)
{
    arriveWith({.cleared = 105});
    // This guide points into a level's summary, which isn't open. The overlay has to give up and
    // remove the command too, or the map below would stay blocked.
    begin(scene(), "Level_Summary", 1);
    player.wait(1);
    EXPECT_FALSE(scene()->guideLayer() || scene()->guideCommand());
    tap("level_button_001");
    EXPECT_TRUE(player.find("button_40001"));
}

// --- from the hub to the features ---

TEST_F(Scripted, TheDailyTasksEndAtAPresent)
{
    // With a single task in the table, the hour alone decides whether there is something to claim:
    // nothing at 13, the stamina at 16. The claim costs one more tap, three instead of two.
    tables.set<DailyTaskTemplate>({DailyTaskTemplate::get(7)}); // the stamina at tea time
    for (const bool canClaim : {false, true}) {
        arriveWith({.cleared = 105, .hour = canClaim ? 16 : 13});
        // The counter belongs to the fixture and would otherwise add up over both rounds.
        taps = 0;
        checkAndFollow("Daily_Task");
        EXPECT_EQ(taps, canClaim ? 3 : 2);
        EXPECT_TRUE(isFinished("daily_task"));
        player.wait(1);
        while (player.find("item_detail")) tap("item_detail", 1);
        tap("title_close", 1.5);
        // The present for the level comes last, after the item details and the list of tasks have
        // been closed.
        EXPECT_TRUE(openDialog<LevelRewardDialog>(scene()));
    }
}

TEST_F(Scripted, TheDraws)
{
    arriveWith({.cleared = 201, .chapter = 2});
    checkAndFollow("Lottery");
    ASSERT_TRUE(reaches(GameNumber::Lottery));
    // The same name serves the map and the draw scene. The first check only leads here; the second
    // one makes the draw and marks the guide as finished.
    checkAndFollow("Lottery");
    EXPECT_TRUE(isFinished("lottery"));
    EXPECT_EQ(sent("/draw"), 1);
    EXPECT_FALSE(player.find("item_detail"));
}

TEST_F(Scripted, FriendsAndMasterLevels)
{
    arriveWith({.cleared = 202, .chapter = 2});
    setFinished("lottery");
    checkAndFollow("Add_Friend");
    EXPECT_TRUE(reaches(GameNumber::FriendScene));

    // A new arrival in the middle of the test, as the two guides need different progress: 202 in
    // chapter 2, then 311 in chapter 3.
    arriveWith({.cleared = 311, .chapter = 3});
    hasBeenTo(Done::Exchange);
    checkAndFollow("Difficulty");
    player.wait(1);
    // The map has turned from chapter 3 to the master levels, whose chapter has the number 101.
    EXPECT_EQ(dynamic_cast<ChapterMap*>(scene())->getChapterId(), 101);
    EXPECT_TRUE(isFinished("master_level"));
}

TEST_F(Scripted, TheContests)
{
    arriveWith({.items = {{320019, 1}}, .cleared = 206, .chapter = 2});
    knowsDrawsAndFriends();
    for (const GameNumber next : {GameNumber::ContestPortal, GameNumber::ContestList}) {
        checkAndFollow("Contest");
        ASSERT_TRUE(reaches(next));
        // The guide runs over the map, the portal and the list. It must not count as finished on
        // the way, or the next scene's check would no longer take it up.
        EXPECT_FALSE(isFinished("contest"));
    }
    checkAndFollow("Contest");
    scene()->checkGuideLayerStatus();
    EXPECT_EQ(command(), "");
}

TEST_F(Scripted, APresentLeadsToTheFreeDesign)
{
    // She has the two materials but no gold, so the design can succeed only if it costs none.
    arrive({.items = {{ItemId::Gold, 0}, {1002801, 1}, {1002802, 1}},
            .cleared = 204,
            .chapter = 2,
            .prepare = withPresent(204)});
    knowsDrawsAndFriends();
    checkAndFollow("Design_Reward");
    GameManager::getInstance()->robotFriendAdded = false;
    ASSERT_TRUE(reaches(GameNumber::DesignStudio));
    refuseNext("/makefreeitem", 9);
    checkAndFollow("Design_Studio");
    // One piece in spite of the refusal: the guide tried again, and the refused request gave her
    // nothing.
    EXPECT_EQ(count(320019), 1);
    expectBooksBalance();
}

TEST_F(Scripted, TheFreeExchange)
{
    // A single sample is enough for this exchange, and the books must balance although the first
    // request is refused.
    arrive({.items = {{310007, 1}}, .cleared = 302, .chapter = 3});
    checkAndFollow("SyntheticDraw_Studio");
    ASSERT_TRUE(reaches(GameNumber::SyntheticDrawStudio));
    refuseNext("/syndraw", 9);
    checkAndFollow("SyntheticDraw_Studio");
    EXPECT_EQ(count(412801), 1);
    expectBooksBalance();
}

TEST_F(Scripted, TheFreeDye)
{
    arrive({.cleared = 404, .chapter = 4});
    checkAndFollow("Dyeing_Studio");
    ASSERT_TRUE(reaches(GameNumber::DyeingStudio));
    // Unlike a refusal, this loses only the answer. The server may already have dyed the piece, so
    // the repeated request must not give her a second one.
    loseNextReply("/dye");
    checkAndFollow("Dyeing_Studio");
    EXPECT_EQ(count(385001), 1);
    expectBooksBalance();
}

TEST_F(Scripted, TheFirstGreetingCard)
{
    arrive({});
    open(GameNumber::GreetingCardScene, GreetingCardCommand::create());
    // Popups would lie over the scene and take the taps meant for the guide.
    closePopups();
    refuseNext("/addinititem", 9);
    checkAndFollow("SGreetingCard_reward");
    EXPECT_EQ(count(2010001) + count(2020001), 2);
    expectBooksBalance();
}

// --- getting what a level requires ---

TEST_F(Scripted, TheSwimsuitIsBought)
{
    // She owns the piece from the design studio and has the present of 208 waiting on the server,
    // so that the guide on the map is the one for the swimsuit.
    arrive({.items = {{320019, 1}}, .cleared = 208, .chapter = 2, .prepare = withPresent(208)});
    knowsDrawsAndFriends();
    checkAndFollow("buy_swimsuit1");
    EXPECT_EQ(ChapterMap::lastLevelEntered(false), 209);
    // The map's guide has done its part by entering level 209. The rest is tested from a fresh
    // arrival, with the room opened directly.
    comeAgain();

    openRoom(209);
    checkAndFollow("buy_swimsuit");
    ASSERT_TRUE(reaches(GameNumber::DressStore));
    // Room and store share the name "buy_swimsuit"; only the way out has another, "store_exit2".
    checkAndFollow("buy_swimsuit");
    ASSERT_TRUE(reaches(GameNumber::Room));
    checkAndFollow("store_exit2");
    EXPECT_EQ(count(330005), 1);
    EXPECT_TRUE(isFinished("buy_swimsuit"));
    expectBooksBalance();
}

TEST_F(Scripted, AMaterialIsLookedForAndTheWayLeadsBack)
{
    arriveWith({.items = {{320019, 1}}, .cleared = 303, .ranks = {{101, outside::C}}});
    openRoom(304);
    checkAndFollow("make_item");
    ASSERT_TRUE(reaches(GameNumber::DesignStudio));
    checkAndFollow("make_item");
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    checkAndFollow("make_item");
    // The guide is marked as finished on the map, yet it isn't over: closing the level's dialog
    // moves it to step 3, which leads back to the studio.
    EXPECT_TRUE(isFinished("make_item"));
    tap("title_close");
    EXPECT_EQ(command(), "make_item:3");
    followScript();
    EXPECT_TRUE(reaches(GameNumber::DesignStudio));
}

TEST_F(Scripted, TheSecondMaterialOfATop)
{
    arriveWith({.cleared = 203, .ranks = {{203, outside::C}}});
    knowsDrawsAndFriends();
    // Started by hand at step 1, since this test is about the steps and not about the check that
    // would choose them. From here on the scenes hand over to each other, first as "Swimwear" and
    // then as "Repeat".
    begin(openRoom(204), "swimwear", 1);
    followScript();
    ASSERT_TRUE(reaches(GameNumber::DesignStudio));
    checkAndFollow("Swimwear");
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    checkAndFollow("Repeat");
    EXPECT_TRUE(isFinished("swimwear"));
    const std::string tip = "Play this level until\nyou have enough.";
    EXPECT_TRUE(player.sees(tip));
    player.takePicture("script-bubble");
    tap("title_close");
    // The bubble belongs to the level's dialog and must not stay behind on the map when that is
    // closed.
    EXPECT_FALSE(player.sees(tip));
}

} // namespace
