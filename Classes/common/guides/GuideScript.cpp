/*
 * Plays scripted guides one step at a time. play() picks the step that the scene's command has
 * reached; its show() lays an overlay over the scene and, after the wait, draw() fills it and
 * hands taps to onTap(). An accepted tap ends in goOn(), which runs the step's own deed or asks
 * the scene for the next step. Progress is kept in the scene's command and not in the steps, so
 * begin() has to set one first, and finish() releases it.
 */
#include "Classes/common/guides/GuideScript.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/guides/GuideParts.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Log.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace guides {

namespace {

constexpr char BottomSpeaker[] = "game/ui/system/guide/guide_side_head.png";
constexpr char FloatingSpeaker[] = "game/ui/system/guide/guide_bottom_head.png";
constexpr float ReadyAfter = 0.3f, CircleScale = 0.6f;
constexpr float BetweenDetails = 0.7f; // the next one has come by then

void giveUp(PBase* scene)
{
    if (const GuideCommand* command = scene->guideCommand())
        Log::print(Log::Warning, "guides", "step %d of %s finds no target", command->step, command->name.c_str());
    finish(scene);
}

void track(const char* event, const Tracking& tracking, const char* state)
{
    AppsflyerHelper::trackEvent(event, {{"guide", tracking.name}});
    // {"syntheticdraw_studio", "synthetic"} sends the first name above and the second one here;
    // {"lottery"} sends the same name to both.
    BrightmereHelper::trackSingleEvent("newguide", {tracking.partner ? tracking.partner : tracking.name, state});
}

} // namespace

// --- a step ---

Step& Step::saying(const char* textId, Vec2 offset, std::optional<Vec2> onShortScreens)
{
    // Chosen while the step is being built. That bubble_ has a value is also what makes draw() use
    // a bubble instead of the lower edge.
    bubble_ = onThisScreen(offset, onShortScreens.value_or(offset));
    return saying(textId);
}

Step& Step::untilDone(Deed onLeft)
{
    stays_ = true;
    return then(std::move(onLeft));
}

void Step::show(PBase* scene) const
{
    // A step made by run() ends here, without layer or taps, so its deed has to move the guide on
    // or finish it.
    if (!hasOverlay_) return first_();
    GuideLayer* layer = scene->addGuideLayer(opacity_);
    // Counted from now and not from the drawing, so the wait is included: after(0.7f) alone makes
    // the layer deaf for 1 s.
    layer->delaySwallowLayerClick(deaf_.value_or(wait_ + ReadyAfter));
    if (first_) first_();
    if (wait_ == 0) return draw(scene, *layer);
    // The copy is needed because the list that holds this step is gone when the delay ends.
    layer->runActionDelay(wait_, [step = *this, scene, layer] { step.draw(scene, *layer); });
}

void Step::draw(PBase* scene, GuideLayer& layer) const
{
    if (isPause_) return goOn(scene);
    // Asked before the target, so a step whose target is missing can be skipped instead of ending
    // the guide.
    if (isOver_ && isOver_()) return scene->triggerGuideLayerNextStep();
    QzBase* target = target_ ? target_() : nullptr;
    if (target_ && !target) return giveUp(scene);
    const Rect box = target ? boxOf(target) : Rect();
    const Vec2 middle = box.center();

    if (finger_) {
        layer.showFingerSprite(middle + finger_->offset, FingerPicture, finger_->rotation, CircleScale, false);
        layer.playFingerTouchEffect(finger_->stroke, finger_->time);
    }
    if (glitter_) layer.addParticle(glitter_, middle);
    if (frame_) layer.showRectTipsView(middle, {box.width + *frame_, box.height + *frame_});
    if (text_ && bubble_) layer.showFloatingComment(middle + *bubble_, FloatingSpeaker, textOf(text_));
    if (text_ && !bubble_) layer.showBottomComment(BottomSpeaker, textOf(text_));
    layer.setSwallowLayerClickEvent(
        [step = *this, scene](Node*, QzTouchEvent& event) { step.onTap(scene, event.touch.location()); });
    if (draw_) draw_(layer, box);
}

void Step::onTap(PBase* scene, Vec2 point) const
{
    if (scene->isCovered() || (counts_ && !counts_(point))) return;
    // Asked anew, as the target may have gone or moved since the drawing. Steps from lookAt() skip
    // this and don't compare the tap with their target.
    QzBase* target = isGuarded_ ? target_() : nullptr;
    if (isGuarded_ && !target) return giveUp(scene);
    if (target && !boxOf(target).contains(point)) return;

    // The action may take the layer from the scene; the reference keeps it for the calls below.
    const Ref<GuideLayer> layer = scene->guideLayer();
    if (action_)
        action_();
    else if (target && !press(target))
        return;
    // After untilDone(), a scene that still takes input keeps its overlay for another tap. If the
    // action has disabled it, the step goes on.
    if (stays_ && scene->isEnabled()) return;

    layer->clear();
    layer->setSwallowLayerEnabled(false);
    if (pause_ == 0) return goOn(scene);
    layer->runActionDelay(pause_, [step = *this, scene] { step.goOn(scene); });
}

void Step::goOn(PBase* scene) const
{
    // then_ replaces the next step, so it has to begin, show or finish something itself. Without
    // it, a step that stays waits for a call from outside, such as goOnIn().
    if (then_)
        then_();
    else if (!stays_)
        scene->triggerGuideLayerNextStep();
}

// --- the kinds of steps ---

Step say(const char* textId) { return Step().saying(textId); }

Step lookAt(Target target)
{
    Step step;
    step.target_ = std::move(target);
    return step;
}

Step pointAt(Target target, const Finger& finger)
{
    Step step = lookAt(std::move(target));
    step.isGuarded_ = true;
    return step.withFinger(finger);
}

Step closeDetails(PBase* scene)
{
    const auto pointBeside = [scene](GuideLayer& layer, const Rect&) {
        // draw() has asked skippedIf() just before, so a detail is open here.
        layer.showFingerSprite(openDialog<ItemDetail>(scene)->getColsePosByGuide(), FingerPicture, 0, CircleScale,
                               false);
        layer.playFingerTouchEffect(Finger().stroke, Finger().time);
    };
    // then() shows the guide again without advancing the command, so this same step returns. With
    // two details open it is drawn twice, and the third time skippedIf() leads on.
    return Step()
        .after(0.35f)
        .skippedIf([scene] { return !openDialog<ItemDetail>(scene); })
        .drawing(pointBeside)
        .doing(closing<ItemDetail>(scene))
        .pausing(BetweenDetails)
        .then([scene] { scene->showGuideLayer(); });
}

Step wait(float seconds)
{
    Step step;
    step.isPause_ = true;
    return step.after(seconds);
}

Step run(Deed deed)
{
    Step step;
    step.hasOverlay_ = false;
    return step.first(std::move(deed));
}

void play(PBase* scene, const std::vector<Step>& steps)
{
    const GuideCommand* command = scene->guideCommand();
    if (command && command->step < std::ssize(steps)) steps[static_cast<std::size_t>(command->step)].show(scene);
}

// --- beginning and ending ---

void begin(PBase* scene, const std::string& name, int lastStep)
{
    // showGuideLayer() finds its script by the command's name, so the command comes first.
    scene->setGuideCommand(name, lastStep);
    scene->showGuideLayer();
}

void trackStart(const Tracking& tracking) { track("guide_start", tracking, "0"); }

void finish(PBase* scene, const char* flag, const Tracking& tracking)
{
    scene->removeGuideLayer();
    scene->releaseGuideCommand();
    if (flag) setFinished(flag);
    if (tracking.name) track("guide_end", tracking, "1");
}

void setFinished(const char* flag) { DataManager::getInstance()->setGuideFinished(flag); }

bool isFinished(const char* flag)
{
    bool finished = false;
    DataManager::getInstance()->isGuideFinished(flag, finished);
    return finished;
}

void handOver(GameNumber number, const std::string& name)
{
    // There is one slot for all guides, so a second call replaces the first.
    GameManager::getInstance()->pendingGuideScene = static_cast<int>(number);
    GameManager::getInstance()->pendingGuideName = name;
}

bool takeOver(GameNumber number, const std::string& name)
{
    GameManager* game = GameManager::getInstance();
    // A mismatch leaves the slot as it is, for the scene that it is meant for.
    if (game->pendingGuideScene != static_cast<int>(number) || game->pendingGuideName != name) return false;
    game->pendingGuideScene = 0;
    game->pendingGuideName.clear();
    return true;
}

// --- questions ---

bool isInGuide(const PBase* scene, std::string_view name, std::optional<int> step)
{
    const GuideCommand* command = scene->guideCommand();
    // Without a given step, the command's own step is compared with itself, which holds at any
    // step.
    return command && command->name == name && step.value_or(command->step) == command->step;
}

void goOnIn(PBase* scene, std::initializer_list<std::string_view> names, std::optional<int> step)
{
    if (std::ranges::any_of(names, [&](std::string_view name) { return isInGuide(scene, name, step); }))
        scene->triggerGuideLayerNextStep();
}

bool isPassed(int taskId) { return GameManager::getInstance()->isPassChapterTask(taskId); }

bool isNextPassed(int taskId) { return isPassed(TaskConfigHelper::getNextTaskId(taskId)); }

bool hasDone(Done task)
{
    const AchievementObj* climb = AchievementManager::getInstance()->getAchievementObjByType(static_cast<int>(task));
    return climb && climb->progress > 0;
}

bool isNewToDesigning()
{
    return isPassed(204) && !hasDone(Done::Design) && !owns(DesignStudioConfigHelper::getRecipeOutcome(FirstRecipe));
}

Target nodeOf(PBase* scene, const char* name)
{
    return [scene, name] { return scene->sceneJson()->getSubBase(name); };
}

QzBase* partOf(const Node* dialog, const char* name)
{
    return QzBase::convertToQzBase(dialog ? dialog->findByName(name) : nullptr);
}

std::string textOf(const char* textId) { return TextHelper::translateEntryById(textId); }

Vec2 onThisScreen(Vec2 usual, Vec2 onShortScreens)
{
    return GameManager::getInstance()->shortScreen ? onShortScreens : usual;
}

} // namespace guides
