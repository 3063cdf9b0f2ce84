// The model and its views, on tables of the tests' own; and the handlers that the sample game's guides don't use.

#include "Classes/common/guides/GuideHandlers.h"
#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/guides/GuideView.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "engine/graphics/View.h"
#include "tests/guides/Guided.h"
#include "tests/support/OtherTables.h"

namespace {

// Runs the guide model on small tables made here, to check how triggers choose a guide, how a step
// waits, loses its target and finds it again, and which node a handler points at. step() and
// guide() build the rows, Steps puts them into its tables, and show() starts a single step over
// the scene that is open. A test therefore has to arrive somewhere before it shows a step, since
// handlers look for their targets in the current scene. The last test goes over the sample game's
// own tables and holds their rows to a few rules.
GuideStep step(const char* key, const char* guide, const char* next, const char* handler, const char* argument = "")
{
    GuideStep row;
    row.Key = key, row.guideId = guide, row.nextStep = next, row.callFunc = handler, row.arg = argument;
    // With a transparency of 100 the mask is opaque: the test of the hole expects pure black
    // beside the target.
    row.haveHand = 1, row.transparency = 100, row.isSwallowsTouches = true;
    return row;
}

// The triggers and first steps are lists separated by semicolons and matched by position: "2;3"
// with "a;b" begins at "a" for trigger 2 and at "b" for trigger 3.
Guide guide(const char* key, const char* after, const char* triggers, int value, const char* steps)
{
    Guide row;
    row.Key = key, row.preTask = after, row.trigger_type = triggers, row.trigger_value = value, row.beginStep = steps;
    return row;
}

class Steps : public Guided {
protected:
    // One guide of one step, which has begun.
    void show(const GuideStep& only)
    {
        tables.set<Guide>({guide("1", "", "9", 0, "1")});
        tables.set<GuideStep>({only});
        // Started directly, so the guide's trigger plays no part. A next step of "0" means that
        // the guide ends after this one.
        guideModel().start("1", "1");
    }
    // Shows a step with this handler and checks that its spot lies inside the window. If a node is
    // named, the spot must also be less than one unit from the node's middle.
    void expectTarget(const char* handler, const char* argument, const char* node = nullptr)
    {
        SCOPED_TRACE(handler);
        show(step("1", "1", "0", handler, argument));
        // There is no view while the target can't be found, so this has to stop the helper before
        // the pointer is used.
        ASSERT_TRUE(guideModel().strongView);
        const Vec2 spot = guideModel().strongView->spot();
        EXPECT_TRUE(Rect({}, View::get().windowSize()).contains(spot));
        if (node) EXPECT_LT((Player::middleOf(player.waitFor(node, 1)) - spot).length(), 1);
    }
    ChapterMap* map() { return dynamic_cast<ChapterMap*>(PBase::getInstance()); }

    OtherTables tables;
};

// The map lives on for a moment, and may just be starting its guides.
TEST_F(Steps, AGuideThatBeginsAfterTheLogoutIsNotTheNextPlayers)
{
    arrive();
    PBase::getInstance()->onServerLogoutMsg("");
    show(step("1", "1", "0", ""));
    // Makes sure that the guide really began on the map she is leaving; without this the last
    // check would pass even if nothing had been cleared.
    ASSERT_TRUE(guideModel().isRunning());
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::Homepage; }, 20));
    EXPECT_FALSE(guideModel().isRunning());
}

TEST_F(Steps, TriggersChooseTheGuideAndItsFirstStep)
{
    arrive();
    // Guide 20 stands before guide 30 and shares its trigger, but waits for index 15. So level 600
    // gives 30 at index 10 and 20 at index 15. Guide 40 names no first step and therefore never
    // starts.
    tables.set<Guide>({guide("10", "", "2;3", 500, "a;b"), guide("20", "15", "2", 600, "a"),
                       guide("30", "", "2", 600, "b"), guide("40", "", "3", 700, "")});
    tables.set<GuideStep>({step("a", "10", "0", "emptyStep"), step("b", "10", "0", "emptyStep")});
    struct Case {
        int index, type, value;
        const char *guide, *step;
    };
    for (const Case& c :
         {Case{1, 2, 500, "10", "a"}, Case{1, 3, 500, "10", "b"}, Case{10, 2, 500, "", ""}, Case{10, 2, 600, "30", "b"},
          Case{15, 2, 600, "20", "a"}, Case{1, 3, 600, "", ""}, Case{1, 3, 700, "", ""}}) {
        // Ends the guide of the case before, so that each check starts with none running, and only
        // then sets the index.
        guideModel().abandon();
        guideModel().guideIndex = c.index;
        guideModel().check(GuideTriggerType{c.type}, c.value);
        EXPECT_EQ(guideModel().guideKey + guideModel().stepKey, std::string(c.guide) + c.step)
            << c.index << ' ' << c.type << ' ' << c.value;
    }
}

TEST_F(Steps, AGuideLeadsToTheOneThatWaitsForIt)
{
    arrive({.guideIndex = 11200});
    GuideStep crucial = step("a", "20000", "0", "emptyStep");
    crucial.isCrucialStep = true;
    // The delay is in seconds. After 1.4 the step still stands, and 0.3 later, at 1.7, it has
    // passed and the guide that names 20000 as its predecessor has taken over.
    crucial.delayTime = "1.5";
    tables.set<Guide>({guide("20000", "11200", "9", 0, "a"), guide("20100", "20000", "2", EveryFeature, "b")});
    tables.set<GuideStep>({crucial, step("b", "20100", "0", "talkStep", "ChapterMap")});
    guideModel().start("20000", "a");
    player.wait(1.4);
    EXPECT_EQ(guideModel().stepKey, "a");
    player.wait(0.3);
    EXPECT_EQ(guideModel().guideKey, "20100");

    guideModel().pause();
    EXPECT_FALSE(guideModel().strongView);
    guideModel().resume();
    EXPECT_TRUE(guideModel().strongView);
    EXPECT_FALSE(guideModel().find());
    guideModel().skip();
    player.wait(0.2);
    EXPECT_FALSE(guideModel().isRunning() || guideModel().strongView);
    // Skipping counts as finishing: the server gets the skipped guide's number.
    EXPECT_EQ(indexOnServer(), 20100);
}

TEST_F(Steps, TheMaskHasItsHoleAtTheTarget)
{
    arrive();
    const Vec2 level = Player::middleOf(player.find("level_button_002"));
    // The two points lie 40 and 90 units to the left of the button's middle, so the hole's edge
    // must fall between them. The colour inside has to be read before the mask appears, to have
    // something to compare with.
    const Vec2 inside = level + Vec2{-40, 10}, outside = level + Vec2{-90, 0};
    const Color4 before = player.colorAt(inside);
    expectTarget("findChapterNodeBtn", "102", "level_button_002");
    player.wait(0.2);
    EXPECT_EQ(player.colorAt(inside), before);
    EXPECT_EQ(player.colorAt(outside), (Color4{0, 0, 0, 255}));
}

TEST_F(Steps, AStepIsPendingAgainWhenItsSceneOrTargetGoes)
{
    arrive();
    expectTarget("findChapterNodeBtn", "102");
    // The step itself is not lost when the scene changes. Only its view goes, and it returns on
    // the map without the guide being started again.
    open(GameNumber::Achievement);
    EXPECT_FALSE(guideModel().strongView);
    backToMap();
    ASSERT_TRUE(guideModel().strongView);

    map()->showLevelSummaryByLevel(101);
    player.wait(0.5);
    expectTarget("findStartBtn", "", "button_40001");
    closePopups();
    EXPECT_FALSE(guideModel().strongView);
    // The dialog is new, so the handler has to find the button afresh. No wait follows, as the
    // mask must be there as soon as the dialog is.
    map()->showLevelSummaryByLevel(101);
    EXPECT_TRUE(guideModel().strongView);
}

TEST_F(Steps, ATargetBeyondTheScreenLetsHerGoOnAfterAWhile)
{
    arrive();
    player.find("level_001")->setX(-900);
    // expectTarget() can't be used here, since it demands a spot inside the window. The first tap
    // must do nothing; only after the wait does a tap anywhere end the step, so that she isn't
    // stuck.
    show(step("1", "1", "0", "findChapterNodeBtn", "101"));
    player.tap(Vec2{300, 300});
    player.wait(6.5);
    EXPECT_TRUE(guideModel().isRunning());
    player.tap(Vec2{300, 300});
    player.step(2);
    EXPECT_FALSE(guideModel().isRunning());
}

TEST_F(Steps, TheHubsButtonsAreBroughtIntoView)
{
    arrive({.cleared = 304});
    // The buttons start out folded away, so a handler that only looked up the node without opening
    // the column would give a wrong spot.
    map()->getMenu()->setRightButtonsOpen(false, false);
    player.wait(0.2);
    map()->getTaskBtn();
    player.wait(0.2);
    for (const auto& [handler, button] : {std::pair{"findTaskBtn", "task_button"},
                                          {"findResolveBtn", "exchange_button"},
                                          {"findDrawBtn", "lottery_button"},
                                          {"findMasterBtn", "master_button"},
                                          {"findEmailBtn", "mail_button"}})
        expectTarget(handler, "", button);
}

TEST_F(Steps, TheOtherHandlersFindTheirTargets)
{
    arrive({.cleared = 104});
    player.wait(2.5);
    EXPECT_EQ(player.waitFor("guide_hint", 1)->parent()->name(), "next_chapter_button");
    // Called directly, without a step: outside the room the handler must answer that there is no
    // target instead of failing.
    EXPECT_FALSE((*guides::findHandler("findPriceLayerBuyBtn"))(guideModel(), "")) << "outside the room";

    auto* room = dynamic_cast<Room*>(open(GameNumber::Room, RoomCommand::create({.taskId = 201})));
    tap("top_icon");
    QzBase* suggested = room->getRoomMenu()->getMenuItem(330004);
    ASSERT_TRUE(suggested);
    guides::press(suggested);
    player.wait(0.5);
    expectTarget("findPriceLayerBuyBtn", "");
    pupil.tapSpot();
    player.wait(0.6);
    expectTarget("findPriceLayerConfirmBtn", "");
    pupil.tapSpot();
    player.wait(1);
    // Either outcome is accepted: the piece has been bought, or a dialog with a second button has
    // come up instead.
    EXPECT_TRUE(count(330004) == 1 || player.find("button_002"));
}

TEST_F(Steps, TheTimedGiftIsClosedByATap)
{
    arrive({.cleared = 103});
    servers.game.change([](outside::World& world) { world.scripts[104].push_back({.total = 1, .rank = outside::A}); });
    pupil.enterLevel(104);
    // The step begins before its target exists. It stays pending through dressing and submitting,
    // and gets its mask when the gift's dialog opens.
    show(step("1", "1", "0", "findCloseOutfit"));
    dynamic_cast<Room*>(PBase::getInstance())->dressClothes(320007);
    tap("submit_button");
    pupil.follow();
    EXPECT_EQ(pupil.steps.size(), 1);
    EXPECT_FALSE(guideModel().hasView("LimitTimeGiftDialog"));
}

TEST_F(Guided, TheSampleTablesKeepTheRules)
{
    std::set<std::string> withCrucialStep;
    for (const GuideStep& row : GuideStep::all()) {
        SCOPED_TRACE(row.Key);
        EXPECT_TRUE(guides::findHandler(row.callFunc));
        // isInterruptStep() asks about the current step, so the key is set by hand for each row;
        // abandon() below clears it again.
        guideModel().stepKey = row.Key;
        EXPECT_EQ(guideModel().isInterruptStep(), row.callFunc == "interruptStep");
        // Only these three steps may have this click type; a further row that has it fails here.
        EXPECT_EQ(row.clickType == 1, row.Key == "100604" || row.Key == "100606" || row.Key == "100908");
        if (row.isCrucialStep) withCrucialStep.insert(row.guideId);
    }
    guideModel().abandon();
    // The crucial step is the point from which the server counts a guide as done, so a guide
    // without one could not be secured against an interruption.
    for (const Guide& row : Guide::all()) EXPECT_TRUE(withCrucialStep.contains(row.Key)) << row.Key;
    for (const GuideWeak& row : GuideWeak::all()) EXPECT_TRUE(guides::findHandler(row.callFunc)) << row.Key;
}

} // namespace
