// The scripted guides of the chapter map.

#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/scene/tasks/DailyTaskDialog.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/LevelRules.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

#include <map>

using namespace guides;

namespace {

using Script = std::vector<Step>;

// The values are offset from the target's middle, rotation, stroke and time. FromFarAbove moves 40
// down instead of 30 and takes 0.6, where FromAbove keeps the default 0.5.
constexpr Finger FromAbove{{0, 25}, 200, {0, -30}}, FromFarAbove{{0, 25}, 200, {0, -40}, 0.6f};
constexpr Finger FromTheLeft{{-15, -5}, 80, {15, 15}};

bool isPresentReady(int taskId) { return DataManager::getInstance()->isOnetimeRewardReady(taskId); }

// --- entering a level ---

Step enterLevel(ChapterMap* map, int taskId)
{
    // then() replaces this guide's command by that of Level_Summary, so a step listed after this
    // one would not be reached.
    return pointAt([=] { return map->getChapterNode(taskId); }, FromFarAbove).after(0.25f).then([map] {
        begin(map, "Level_Summary", 1);
    });
}

Script firstTaskGuide(ChapterMap* map) { return {enterLevel(map, 101)}; }

Script secondTaskGuide(ChapterMap* map) { return {enterLevel(map, 102)}; }

Script levelSummaryGuide(ChapterMap* map)
{
    // The button is looked up 0.7 s after the step begins; if the summary isn't open by then, the
    // guide ends.
    return {pointAt(inDialog<LevelSummary>(map, &LevelSummary::getStartBtn), {.offset = {10, -10}, .stroke = {}})
                .after(0.7f)
                .untilDone()};
}

// --- presents of levels ---

Step claimPresent(ChapterMap* map)
{
    return pointAt(inDialog<LevelRewardDialog>(map, &LevelRewardDialog::getClaimButton)).untilDone();
}

Step closePresent(ChapterMap* map)
{
    // The close button is needed just to place the finger: a tap anywhere closes the dialog. If
    // the button isn't found, the guide ends. partOf is a plain function, which inDialog() invokes
    // with the dialog as its first argument.
    return lookAt(inDialog<LevelRewardDialog>(map, partOf, "title_close"))
        .withFinger()
        .doing(closing<LevelRewardDialog>(map))
        .pausing(0.7f);
}

Script onetimeRewardGuide(ChapterMap* map)
{
    return {
        say("300025").first([map] { map->showLevelRewardDialog(101); }).after(0.7f),
        claimPresent(map).after(0.1f).saying("300026", {-170, -175}, Vec2{-170, -150}),
        closeDetails(map),
        closePresent(map),
        run([map] {
            // finish() must come first, because it releases the command that the scene has. After
            // begin() it would take Second_Task away again.
            finish(map, nullptr, {"onetime_reward"});
            begin(map, "Second_Task", 1);
        }),
    };
}

Script buySwimsuitGuide(ChapterMap* map)
{
    const auto skipPresent = [map] {
        // Passes over the two closing steps: advance(2) leads from step 0 to 2, and the next step
        // is then 3, level 209.
        map->guideCommand()->advance(2);
        map->triggerGuideLayerNextStep();
    };
    // The list is built anew for each step, and by the second one the present may be claimed. That
    // changes only entry 0; the places of the others stay the same.
    return {
        isPresentReady(208) ? claimPresent(map).first([map] { map->showLevelRewardDialog(208); }).after(0.7f)
                            : run(skipPresent),
        closeDetails(map),
        closePresent(map),
        enterLevel(map, 209),
    };
}

Script designRewardGuide(ChapterMap* map)
{
    const auto open = [map] {
        auto* arrival = commandAs<ChapterMapCommand>(map->enterCommand());
        if (arrival && arrival->enterType == ChapterMapCommand::LevelCleared)
            arrival->enterType = ChapterMapCommand::Visit; // or the present would come a second time
        map->showLevelRewardDialog(204);
    };
    // This guide is begun without a tracked start, and begin() replaces its command without
    // finish(), so no end is reported either.
    return {
        claimPresent(map).first(open).after(0.8f).withFinger({{5, -5}}).glittering(),
        closeDetails(map),
        closeDetails(map),
        closePresent(map).deafFor(0.7f).then([map] { begin(map, "Design_Studio", 4); }),
    };
}

// --- buttons of the hub ---

Target hubButton(ChapterMap* map, const char* name)
{
    // The pointer is kept and not the text, so the name must outlive the target. The callers here
    // pass literals.
    return [=] { return map->hubButton(name); };
}

Script toFeature(ChapterMap* map, const char* textId, const char* button, const Finger& finger)
{
    return {say(textId).after(0.25f), pointAt(hubButton(map, button), finger).after(0.25f).untilDone()};
}

Script lotteryGuide(ChapterMap* map) { return toFeature(map, "300050", "lottery_button", FromFarAbove); }
Script addFriendGuide(ChapterMap* map) { return toFeature(map, "300084", "friend_button", FromTheLeft); }
Script designStudioGuide(ChapterMap* map) { return toFeature(map, "300054", "studio_button", FromAbove); }
Script syntheticDrawStudioGuide(ChapterMap* map) { return toFeature(map, "300091", "exchange_button", FromAbove); }
Script dyeingStudioGuide(ChapterMap* map) { return toFeature(map, "300092", "dyeing_button", FromAbove); }

Script contestGuide(ChapterMap* map)
{
    Script steps = toFeature(map, "300064", "activity_button", FromTheLeft);
    steps.back().glittering();
    return steps;
}

void slideFingerIn(GuideLayer& layer, const Rect& button)
{
    // The goal is a quarter of the way into the button: with x 300 and width 80 it is 320, and the
    // finger starts 200 to the left of that, at 120, and 30 lower.
    const Vec2 goal{button.x + button.width / 4, button.center().y};
    layer.showFingerSprite(goal, FingerPicture, 80, 0, false);
    layer.finger()->setPosition(goal - Vec2{200, 30});
    layer.finger()->runAction(act::sequence({act::moveTo(0.5f, goal), act::call([&layer, goal] {
                                                 layer.playFingerTouchEffect({15, 10}, 0.5f);
                                                 layer.addParticle(Glitter, goal);
                                             })}));
}

Script difficultyGuide(ChapterMap* map)
{
    return {
        say("300073").after(0.25f),
        pointAt(hubButton(map, "master_button")).after(0.25f).drawing(slideFingerIn).untilDone([map] {
            // Runs when the tap has disabled the scene. Until then the flag stays unset and the
            // step takes further taps.
            finish(map, "master_level", {"master_level"});
        }),
    };
}

Script dailyTaskGuide(ChapterMap* map)
{
    const Target claim = inDialog<DailyTaskDialog>(map, &DailyTaskDialog::getFristClaimButton);
    const auto openTasks = [map] { map->showDailyTaskDialog(static_cast<int>(DailyTaskPage::Daily)); };
    // The null test comes first, as there is no button without an open dialog. With nothing to
    // claim, the guide passes over the claiming step to its end.
    const auto isNothingDone = [claim] { return !claim() || claim()->isGrayEnabled(); };
    const auto end = [map] {
        // The present of level 105 waits until the tasks are closed, and 0.8 s more. If no such
        // dialog is open, it is not shown from here.
        if (auto* tasks = openDialog<DailyTaskDialog>(map))
            tasks->setOnDialogCloseByTipModalDialog(
                [map](ZvModalDialog*) { map->runActionDelay(0.8f, [map] { map->showLevelRewardDialog(105); }); });
        map->setNextChapterAniVisible(true);
        finish(map, "daily_task", {"daily_task"});
    };
    // The claiming step has no untilDone(), so a pressed claim leads to the end without waiting
    // for a reply.
    return {
        say("300071").first([map] { map->setNextChapterAniVisible(false); }).after(0.55f).deafFor(0.55f),
        pointAt(hubButton(map, "task_button"), FromTheLeft).after(0.25f).deafFor(1.1f).glittering().doing(openTasks),
        pointAt(claim)
            .after(0.5f)
            .skippedIf(isNothingDone)
            .deafFor(1.4f)
            .glittering()
            .saying("300072", {-250, -175}, Vec2{-200, -150}),
        run(end),
    };
}

// --- from the design studio, at the level that drops a material ---

void reopenLevel(ChapterMap* map)
{
    auto* arrival = commandAs<ChapterMapCommand>(map->enterCommand());
    if (!arrival) return;
    arrival->enterType = ChapterMapCommand::Visit;
    arrival->executeOnce();
    // The level's number holds its chapter: 307 / 100 is 3, so the summary opens only on that
    // chapter's map, and not twice.
    if (!openDialog<LevelSummary>(map) && arrival->argument / 100 == map->getChapterId())
        map->showLevelSummaryByLevel(arrival->argument);
    map->enableLevelButton(false);
}

Step explainLevel(ChapterMap* map)
{
    // The summary is the target without any mark on it. It is named so that the guide ends if none
    // is open after 0.7 s.
    return lookAt([map] { return openDialog<LevelSummary>(map); })
        .first([map] { reopenLevel(map); })
        .after(0.7f)
        .deafFor(1.1f)
        .saying("300081");
}

void whenLevelCloses(ChapterMap* map, Deed deed)
{
    if (auto* summary = openDialog<LevelSummary>(map))
        summary->setOnDialogCloseByTipModalDialog([deed = std::move(deed)](ZvModalDialog*) { deed(); });
}

Script makeItemGuide(ChapterMap* map)
{
    constexpr int Material = 320035;
    const auto frameRepeatButton = [map](GuideLayer& layer, const Rect&) {
        // The frame comes 2 s after the drawing, which is also when taps begin to count. The
        // button is looked up after the delay, since the summary may have closed meanwhile.
        layer.runActionDelay(2, [map, &layer] {
            if (QzBase* button = partOf(openDialog<LevelSummary>(map), "button_40000"))
                layer.showRectTipsView(boxOf(button).center(), boxOf(button).size());
        });
    };
    const auto letHerPlay = [map] {
        // Just the overlay goes. The command must remain at this step, because closing the summary
        // leads on from it. The flag is set now, so the guide counts as finished even if its last
        // step is never reached.
        map->removeGuideLayer();
        setFinished("make_item");
        whenLevelCloses(map, [map] { map->triggerGuideLayerNextStep(); });
    };
    QzSprite* back = map->getMenu()->need<QzSprite>("back_button");
    // Asked again whenever the list is built, so for the last step it is the state after the
    // summary has closed. With 2 of the material, a visible button and an enabled map, that step
    // points at the back button; with 1 the guide just finishes.
    const bool leadsBack = owned(Material) > 1 && back->isVisible() && map->isEnabled();
    return {
        explainLevel(map),
        lookAt(inDialog<LevelSummary>(map, partOf, "appraise_star_layer"))
            .framed()
            .saying("300082")
            .drawing(frameRepeatButton)
            .deafFor(2),
        say("300083").then(letHerPlay),
        leadsBack ? pointAt([back] { return back; }, {.stroke = {-5, 15}})
                        .saying("300122", {150, -250})
                        .deafFor(0)
                        .untilDone([map] { finish(map); })
                  : run([map] { finish(map); }),
    };
}

Script repeatTaskGuide(ChapterMap* map)
{
    return {
        explainLevel(map),
        say("300083"),
        run([map] {
            // The bubble is shown by the map and not by the overlay, so it outlasts finish() and
            // is hidden when the summary closes.
            map->showTipsBubbleFrame(textOf("300098"), onThisScreen({120, 1100}, {120, 970}));
            whenLevelCloses(map, [map] { map->hideTipsBubbleFrame(); });
            finish(map, "swimwear", {"swimwear"});
        }),
    };
}

// --- the package that a level has opened ---

void showPackageNote(GuideLayer& layer, const Rect& button)
{
    constexpr int NoteStyle = 1016;
    QzSprite* panel = QzSprite::create("game/ui/system/guide/giftPkgPushGuideBg.png");
    if (!panel) return;
    panel->setAnchor(1, 1);
    panel->setPosition(button.x - 10, button.top());
    Label* note = UILabelHelper::createLabelWithConfig(textOf("1233"), NoteStyle);
    TextHelper::setLabelDisplayWidth(note, 300);
    note->setAnchor(0, 1);
    note->setPosition(24, panel->contentSize().height - 20);
    panel->addChild(note);
    layer.addChild(panel, ZOrder);
}

Script giftPkgPushGuide(ChapterMap* map)
{
    const Step note =
        lookAt(hubButton(map, "package_button")).after(0.25f).deafFor(3).framed().drawing(showPackageNote).then([map] {
            finish(map);
        });
    // A tap finishes the guide at any of these steps, so taps don't lead from one to the next. The
    // equal entries show the same note whether the command is at step 0, 1 or 2.
    return {note, note, note};
}

// --- which one is due ---

void start(ChapterMap* map, const char* name, int lastStep, const Tracking& tracking)
{
    begin(map, name, lastStep);
    trackStart(tracking);
}

void checkFirstChapter(ChapterMap* map)
{
    if (!isPassed(101)) {
        // While 101 isn't passed, the chain stops here even if no guide is due, so the later
        // branches may take it as passed.
        if (!isNextPassed(101)) start(map, "First_Task", 1, {"first_task"});
    } else if (isPresentReady(101)) {
        start(map, "First_Onetime_Reward", 8, {"onetime_reward"});
    } else if (!isPassed(102)) {
        if (!isNextPassed(102)) begin(map, "Second_Task", 1);
    } else if (takeOver(GameNumber::ChapterMap, "make_item")) {
        // takeOver() empties the slot when it succeeds, so it is asked only when nothing above is
        // due; till then the guide handed over keeps waiting.
        begin(map, "make_item", 3);
    } else if (isPassed(105) && !isFinished("daily_task") && !isNextPassed(105)) {
        start(map, "Daily_Task", 4, {"daily_task"});
    }
}

void checkSecondChapter(ChapterMap* map)
{
    constexpr int Swimsuit = 330005;
    // Any of the others takes its place.
    if (isPassed(208) && !isPassed(209) && !owns(Swimsuit) && !isFinished("buy_swimsuit"))
        begin(map, "buy_swimsuit1", 5);

    if (isPassed(201) && !isFinished("lottery") && !hasDone(Done::Draw)) {
        start(map, "Lottery", 2, {"lottery"});
    } else if (!GameManager::getInstance()->robotFriendAdded && isPassed(202)) {
        start(map, "Add_Friend", 2, {"add_friend"});
    } else if (isPassed(204) && isPresentReady(204)) {
        // Comes before Design_Studio, which also needs level 204: the last step of the present's
        // guide begins that one itself.
        begin(map, "Design_Reward", 3);
    } else if (isNewToDesigning()) {
        start(map, "Design_Studio", 3, {"design_studio"});
    } else if (isPassed(206) && !isFinished("contest")) {
        if (!isNextPassed(206)) start(map, "Contest", 3, {"competition"});
    } else if (takeOver(GameNumber::ChapterMap, "Repeat")) {
        begin(map, "Repeat", 3);
    }
}

void checkThirdChapter(ChapterMap* map)
{
    const int last = level_rules::opensAdvancedChapters();
    if (!hasDone(Done::Exchange) && isPassed(301))
        start(map, "SyntheticDraw_Studio", 3, {"syntheticdraw_studio", "synthetic"});
    else if (isPassed(last) && !isFinished("master_level") && !isNextPassed(last))
        start(map, "Difficulty", 3, {"master_level"});
}

} // namespace

void ChapterMap::checkGuideLayerStatus()
{
    if (chapter_ == 1) checkFirstChapter(this);
    if (chapter_ == 2) checkSecondChapter(this);
    if (chapter_ == 3) checkThirdChapter(this);
    if (chapter_ == 4 && !hasDone(Done::Dyeing) && isPassed(404)) start(this, "Dyeing_Studio", 3, {"dyeing_studio"});
}

void ChapterMap::showGuideLayer()
{
    // Holds functions and not finished lists, because the steps depend on this map and on the
    // state of the moment.
    static const std::map<std::string, Script (*)(ChapterMap*)> scripts{
        {"First_Task", firstTaskGuide},
        {"Second_Task", secondTaskGuide},
        {"Level_Summary", levelSummaryGuide},
        {"First_Onetime_Reward", onetimeRewardGuide},
        {"buy_swimsuit1", buySwimsuitGuide},
        {"Design_Reward", designRewardGuide},
        {"Lottery", lotteryGuide},
        {"Add_Friend", addFriendGuide},
        {"Design_Studio", designStudioGuide},
        {"SyntheticDraw_Studio", syntheticDrawStudioGuide},
        {"Dyeing_Studio", dyeingStudioGuide},
        {"Contest", contestGuide},
        {"Difficulty", difficultyGuide},
        {"Daily_Task", dailyTaskGuide},
        {"make_item", makeItemGuide},
        {"Repeat", repeatTaskGuide},
        {"GiftPkgPush_Task", giftPkgPushGuide},
    };
    // A command whose name is missing in the table shows nothing.
    for (const auto& [name, script] : scripts)
        if (isInGuide(this, name)) return play(this, script(this));
}
