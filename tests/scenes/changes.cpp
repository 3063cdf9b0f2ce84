/*
 * Checks how the scene stack and the stage follow each other when scenes are opened, left,
 * replaced or refused, first directly and then under the loading overlay. A push changes the stack
 * at once, while the scene is built from its table row afterwards, so the tests compare stack()
 * with shown() at chosen moments. Under the overlay the old scene goes first, preloads are
 * awaited, and the overlay leaves after the new scene is there. Tests exchange rows just for
 * numbers that PlainScenes holds, which restores them at the end. A logout cuts through all this
 * and leads to the title.
 */
#include "Classes/common/scene/Loading.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "engine/core/Events.h"
#include "engine/core/Random.h"
#include "framework/bridge/QzUtils.h"
#include "tests/scenes/Stage.h"

using namespace engine;
using enum GameNumber;

class SceneStack : public Stage {};

TEST_F(SceneStack, ANumberWithoutASceneLeavesThePresentOneAlone)
{
    for (int number = 1; number <= 43; ++number) {
        SCOPED_TRACE(number);
        const SceneRow row = sceneRow(GameNumber(number));
        // Numbers that have a create function are skipped; for the others the map must stay,
        // enabled and alone on the stack.
        if (row.create) continue;
        Log::clearRecent();
        PBase::getInstance()->openScene(GameNumber(number), nullptr, true);
        player.step(3);
        EXPECT_EQ(shown(), ChapterMap);
        EXPECT_TRUE(logged(sceneName(GameNumber(number)) + " is no scene"));
        EXPECT_EQ(stack(), std::vector{1});
        EXPECT_TRUE(PBase::getInstance()->isEnabled());
    }
}

TEST_F(SceneStack, ASceneOnTopIsReplacedByItsLike)
{
    SceneManager* scenes = SceneManager::getInstance();
    scenes->pushScene(DressStore, DressStoreCommand::create(1, -1));
    SceneEnterCommand* second = DressStoreCommand::create(2, 310001);
    scenes->pushScene(DressStore, second);
    // The second DressStore took the place of the first: two entries, with the later command.
    // DesignStudio, further down, is stacked even on its like.
    EXPECT_EQ(stack(), (std::vector{1, 3}));
    EXPECT_EQ(scenes->topSceneEntry()->command(), second);
    EXPECT_EQ(scenes->lastEntry()->number(), ChapterMap);

    scenes->pushScene(DesignStudio);
    scenes->pushScene(DesignStudio);
    EXPECT_EQ(stack(), (std::vector{1, 3, 8, 8}));

    for (int i = 0; i < 4; ++i) scenes->popSceneEntry();
    EXPECT_EQ(scenes->lastEntry(), nullptr);
    scenes->popSceneEntry();
    EXPECT_TRUE(logged("popSceneEntry"));
}

TEST_F(SceneStack, ACommandOfTheWrongTypeBuildsNothing)
{
    SceneRow row = sceneRow(Room);
    // PlainScenes clears this list so that plain scenes accept whatever they get. With a type in
    // it, both a missing command and a DressStoreCommand are refused, and the stack holds the map
    // alone again.
    row.commandTypes = {4};
    exchangeSceneRow(row);
    for (const bool withCommand : {false, true}) {
        push(Room, withCommand ? DressStoreCommand::create(1, -1) : nullptr);
        player.step(3);
        EXPECT_EQ(shown(), ChapterMap);
        EXPECT_EQ(stack(), std::vector{1});
    }
    EXPECT_TRUE(logged("can't be entered"));
}

TEST_F(SceneStack, ASceneRunsItsCommandAtEveryAppearance)
{
    auto* command = DressStoreCommand::create({.store = 2});
    open(DressStore, command);
    EXPECT_EQ(scene()->commandsRun, 1);
    scene()->openScene(GameSettings);
    player.step(3);
    EXPECT_EQ(shown(), GameSettings);
    pressBack();
    EXPECT_EQ(shown(), DressStore);
    // Going back builds a new PlainScene, whose own count starts again at 1, while the command
    // stays with the stack entry and has now run twice.
    EXPECT_EQ(scene()->commandsRun, 1);
    EXPECT_EQ(scene()->enterCommand()->runCount(), 2);
}

TEST_F(SceneStack, CoveredScenesNoteWhatIsOpenAndRatingsVanish)
{
    open(IapStore);
    PlainScene* store = scene();
    SceneManager::updateCurrentSceneInfo(1050);
    EXPECT_EQ(store->lastHint, 1050);

    open(RatingNewScene);
    scene()->openScene(QueenRoom); // no such scene: the rating stays, and so does the way back
    EXPECT_EQ(stack(), (std::vector{1, 27, 41}));
    SceneManager::updateCurrentSceneInfo(0);
    // The call that gave IapStore a hint takes a rating off the stack instead: 41 goes and 27 is
    // on top.
    EXPECT_EQ(stack(), (std::vector{1, 27}));
}

TEST_F(SceneStack, TheWayBackGoesPastScenesThatCantBeBuiltAndEndsAtTheTitle)
{
    const auto breakDown = [](GameNumber number) {
        SceneRow row = sceneRow(number);
        row.create = [](SceneEnterCommand*) -> PBase* { return nullptr; };
        exchangeSceneRow(row);
    };
    open(DressStore);
    open(GameSettings);
    // Broken after it was opened, so it is in the stack when the way back reaches it. Its entry is
    // dropped and the map below comes up.
    breakDown(DressStore);
    pressBack();
    EXPECT_EQ(shown(), ChapterMap);
    EXPECT_EQ(stack(), std::vector{1});

    open(GameSettings);
    breakDown(ChapterMap);
    // A weak reference, since a strong one would keep the manager alive and the check below could
    // not tell that the logout dropped it.
    const Weak<ScheduleManager> session = ScheduleManager::getInstance();
    pressBack();
    EXPECT_EQ(shown(), Homepage);
    EXPECT_FALSE(session) << "she is logged out";
}

TEST_F(SceneStack, AfterTheEndOfASessionOnlyTheTitleTakesTouches)
{
    player.wait(0.3);
    Events::get().dispatch("zvServerLogout", std::string("Login Session TimeOut"));
    EXPECT_TRUE(Input::get().touchesBlocked());
    push(Cloakroom); // by a reply that was on its way
    // Eight rounds make 1.6 s, less than the roughly two seconds until the title comes, so
    // Cloakroom is shown all the while and must not react.
    for (int i = 0; i < 8; ++i) {
        player.wait(0.2);
        EXPECT_TRUE(Input::get().touchesBlocked()) << i;
        player.pressBack();
        EXPECT_EQ(shown(), Cloakroom);
    }
    player.wait(1);
    EXPECT_EQ(shown(), Homepage);
    EXPECT_FALSE(Input::get().touchesBlocked());
    EXPECT_TRUE(stack().empty());
}

TEST_F(SceneStack, TheStoreTakesThePlayerBackToTheOfferThatSentHim)
{
    auto* map = ChapterMapCommand::create(0, 3, 0);
    SceneManager::getInstance()->updateTopEntryCommand(ChapterMap, map);
    open(IapStore, IapStoreCommand::create(1, 20001, 1));
    pressBack();
    EXPECT_EQ(map->enterType, 0);

    // The added fourth argument makes leaving the store change the map's waiting command:
    // enterType goes from 0 to 10, argument becomes 1 and chapter stays 3.
    open(IapStore, IapStoreCommand::create(1, 20001, 1, 1));
    pressBack();
    EXPECT_EQ(shown(), ChapterMap);
    EXPECT_EQ(map->enterType, 10);
    EXPECT_EQ(map->argument, 1);
    EXPECT_EQ(map->chapter, 3);
}

TEST_F(SceneStack, TheSecondOfTwoQuickTapsWasMeantForTheFormerScene)
{
    // This is push and not open, because open would wait until touches are let through and the
    // early tap could not be tried.
    push(Cloakroom);
    player.step(2);
    int taps = 0;
    QzLayer* button = create<QzLayer>();
    button->setCustomizeTouchRect({{}, {768, 1363}}, false);
    button->setOnClick([&](Node*, QzTouchEvent&) { ++taps; });
    scene()->addChild(button);
    const auto tap = [] {
        Input::get().touchBegan(0, {384, 700});
        Input::get().touchEnded(0, {384, 700});
    };
    tap();
    EXPECT_EQ(taps, 0);
    player.wait(0.4);
    tap();
    EXPECT_EQ(taps, 1);
}

// --- the loading overlay ---

class LoadingOverlay : public Stage {};

TEST_F(LoadingOverlay, StaysForAGoodSecondAndCoversEverything)
{
    int taps = 0;
    QzLayer* button = create<QzLayer>();
    button->setCustomizeTouchRect({{}, {768, 1363}}, false);
    button->setOnClick([&](Node*, QzTouchEvent&) { ++taps; });
    scene()->addChild(button);
    const Scene* stage = player.scene();

    push(Cloakroom, nullptr, true);
    player.step(3);
    EXPECT_TRUE(Loading::isLoading());
    player.tap(Vec2{384, 700});
    player.pressBack();
    EXPECT_EQ(taps, 0);
    EXPECT_EQ(shown(), ChapterMap);

    player.wait(0.5);
    EXPECT_EQ(PBase::getInstance(), nullptr) << "the old scene is gone and nobody points to it";
    player.takePicture("loading");
    // By now a little over 1.6 s have passed since the push and nothing is built yet; 0.2 s later
    // the new scene is there, still under the overlay.
    player.wait(1.1);
    EXPECT_EQ(shown(), None);
    player.wait(0.2);
    EXPECT_EQ(shown(), Cloakroom);
    EXPECT_TRUE(Loading::isLoading());
    player.wait(0.6);
    EXPECT_FALSE(Loading::isLoading());
    EXPECT_EQ(player.scene(), stage);
    EXPECT_EQ(stage->children().size(), 1u);
}

TEST_F(LoadingOverlay, ADirectChangeBelowItLeavesTheWayFree)
{
    push(Cloakroom, nullptr, true);
    player.wait(0.2);
    push(GameSettings);
    player.step(3);
    EXPECT_EQ(shown(), GameSettings);
    EXPECT_FALSE(Loading::isLoading());
    // A second change with the overlay would fail here if the first had left its loading state
    // behind.
    open(DesignStudio, nullptr, true);
    EXPECT_EQ(shown(), DesignStudio);
}

TEST_F(LoadingOverlay, BringsWhatWasPushedLast)
{
    push(Cloakroom, nullptr, true);
    player.wait(1);
    push(DesignStudio, nullptr, true);
    player.wait(2.5);
    EXPECT_EQ(shown(), DesignStudio);
    EXPECT_EQ(stack(), (std::vector{1, 6, 8}));
    EXPECT_EQ(player.scene()->children().size(), 1u);
}

TEST_F(LoadingOverlay, WaitsForThePreloads)
{
    SceneRow row = sceneRow(Cloakroom);
    row.preload = [](SceneEnterCommand*) {
        // Two starts need two completions. After 5 s one is still open, so the overlay waits; the
        // second completion brings the scene within three steps, as the shortest time is long
        // over.
        for (int i = 0; i < 2; ++i) Events::get().dispatch("AsyncPreloadStartNotification");
    };
    exchangeSceneRow(row);
    push(Cloakroom, nullptr, true);
    player.wait(4);
    Events::get().dispatch("AsyncPreloadCompleteNotification");
    player.wait(1);
    EXPECT_EQ(shown(), None);
    Events::get().dispatch("AsyncPreloadCompleteNotification");
    player.step(3);
    EXPECT_EQ(shown(), Cloakroom);
}

TEST_F(LoadingOverlay, KeepsTheRewardOfAVideoForTheNextScene)
{
    const std::string key = QzUtils::getLastRewardVideoLockKey();
    QzUtils::setGetFreeUnlocked(key, true);
    push(Cloakroom, nullptr, true);
    // The overlay is still up and Cloakroom is not built yet, so the reward has to be kept until
    // there is a scene to hand it to.
    player.wait(0.4);
    Events::get().dispatch("zvGetFreeClosedNotif");
    player.wait(2);
    ASSERT_EQ(shown(), Cloakroom);
    EXPECT_EQ(scene()->videos, std::vector{key});
}

TEST_F(LoadingOverlay, DropsTheRewardOfAVideoWhenTheSessionEnds)
{
    QzUtils::setGetFreeUnlocked(QzUtils::getLastRewardVideoLockKey(), true);
    Events::get().dispatch("zvGetFreeClosedNotif");
    PBase::logout();
    player.wait(1);
    EXPECT_TRUE(scene()->videos.empty());
}

TEST_F(LoadingOverlay, BuildsTheSceneOnceWhateverThatPreloads)
{
    push(Cloakroom, nullptr, true);
    ASSERT_TRUE(player.waitUntil([] { return shown() == Cloakroom; }));
    // Static because the lambda has no capture; set to 0 by hand as it outlives a run of the test.
    static int built;
    built = 0;
    SceneRow row = sceneRow(Cloakroom);
    row.create = [](SceneEnterCommand*) -> PBase* { return ++built, create<PlainScene>(Cloakroom); };
    exchangeSceneRow(row);
    Events::get().dispatch("AsyncPreloadStartNotification");
    Events::get().dispatch("AsyncPreloadCompleteNotification");
    player.wait(2);
    EXPECT_EQ(built, 0);
}

TEST_F(LoadingOverlay, AForcedLogoutEndsAtTheTitle)
{
    // The moments fall on the old scene, twice on the gap without one, and on the new scene under
    // the overlay.
    for (const double moment : {0.1, 0.6, 1.0, 1.9}) {
        SCOPED_TRACE(moment);
        open(ChapterMap);
        push(Cloakroom, nullptr, true);
        player.wait(moment);
        Events::get().dispatch("zvServerLogout", std::string("Login Session TimeOut"));
        Events::get().dispatch("zvServerMaintenance", std::string("Back soon|||http://example.com"));
        EXPECT_TRUE(stack().empty());
        // With a scene present its tip tells the player; in the gap there is none to do so, and
        // the title has to say it later.
        const bool isToldAtOnce = PBase::getInstance();
        player.wait(2.5);
        EXPECT_EQ(shown(), Homepage);
        EXPECT_TRUE(isToldAtOnce || player.sees("Let's start from the front door."));
        EXPECT_FALSE(Loading::isLoading());
        // Or the next round's logout would be taken for part of this one.
        SceneManager::s_inServerLogoutProcess = false;
    }
}

TEST_F(LoadingOverlay, TwentyFastChangesLeaveOneScene)
{
    // Compared at the end: a scene that outlived its change would still listen and raise the
    // count.
    const int listeners = Events::get().count("EVENT_SHOW_COVERLAYER");
    Random::seedUniform(7);
    constexpr GameNumber ways[] = {DressStore, Cloakroom, DesignStudio, GameSettings, IapStore};
    for (int i = 0; i < 20; ++i) {
        Events::get().dispatch("EVENT_SHOW_COVERLAYER");
        push(ways[Random::between(0, 4)], nullptr, Random::between(0, 1));
        for (int presses = Random::between(0, 3); presses > 0; --presses) {
            player.step(Random::between(1, 50));
            player.pressBack();
        }
    }
    player.wait(4);
    ASSERT_NE(scene(), nullptr);
    EXPECT_EQ(shown(), SceneManager::getInstance()->topSceneEntry()->number());
    EXPECT_EQ(player.scene()->children().size(), 1u);
    EXPECT_FALSE(scene()->isCovered());
    EXPECT_EQ(Events::get().count("EVENT_SHOW_COVERLAYER"), listeners);
    EXPECT_FALSE(Loading::isLoading());
}
