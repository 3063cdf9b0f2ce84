/*
 * Leads the player through guides step by step. A trigger picks a guide from the table, its step's
 * handler looks for a target among the registered views, and createGuideView puts the pointer on
 * it. Completing a step moves to the next one, to a following guide, or ends it all. stepShown_
 * links the parts: while it is false the step is pending, and find tries it again. Hints take the
 * same way through runHandler, but have their own key and view and give way to a step's view.
 */
#include "Classes/game/util/guides/GuideModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/guides/GuideHandlers.h"
#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/guides/GuideView.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/ConfigTable.h"
#include "config/tables/Guides.h"
#include "engine/core/Lookup.h"

#include <algorithm>
#include <sstream>

namespace {

// Stands in a step's nextStep when it is the last one.
constexpr char NoStep[] = "0";
constexpr std::string_view InterruptSteps[] = {"100204", "100315", "100506", "100703", "100711", "100903",
                                               "100916", "101007", "101010", "101208", "101212"};

std::vector<std::string> entriesOf(const std::string& list)
{
    std::vector<std::string> entries;
    std::istringstream text(list);
    for (std::string entry; std::getline(text, entry, ';');) entries.push_back(entry);
    return entries;
}

int highestLevel() { return GameManager::getInstance()->maxMainTask; }

} // namespace

bool GuideModel::isInterruptStep() const { return std::ranges::count(InterruptSteps, stepKey) > 0; }

// --- scenes and dialogs ---

bool GuideModel::viewAppeared(const std::string& name, QzBase* view)
{
    getInstance()->insertView(name, view);
    return getInstance()->find();
}

void GuideModel::viewLeft(const std::string& name, const QzBase* view)
{
    if (getInstance()->view(name) == view) getInstance()->removeView(name);
}

QzBase* GuideModel::view(const std::string& name) const { return valueOr(views_, name); }

void GuideModel::onSceneLeft()
{
    // This has to come first, as abandon clears the step by which it is recognised.
    if (isInterruptStep()) abandon();
    // A step that has no view on the stage becomes pending, so that the next scene can show it.
    if (!strongView) stepShown_ = false;
}

// --- guides ---

void GuideModel::check(GuideTriggerType type, int value)
{
    // Who has played before there were guides needs none for what lies behind her.
    if (guideIndex == 0) {
        // Takes the highest guide whose level is already passed. With the highest level at 10,
        // guides for levels up to 9 are counted as done, while one for level 10 can still start.
        for (const Guide& guide : Guide::all())
            if (guide.trigger_value < highestLevel()) guideIndex = std::max(guideIndex, guide.id());
        if (guideIndex > 0) sendUpdateGuideid(guideIndex);
    }
    for (const Guide& guide : Guide::all()) {
        // The guide before it must be done, and it must not be done itself. With guideIndex 2, a
        // guide 3 whose preTask is 2 may start, but a guide 4 whose preTask is 3 may not.
        if (leadingInt(guide.preTask) > guideIndex || guide.id() <= guideIndex || guide.trigger_value != value)
            continue;
        // The two lists belong together by position: with the types "2;3", entering a room starts
        // at the second of the steps. An entry without a partner in the other list is ignored.
        const std::vector<std::string> types = entriesOf(guide.trigger_type), steps = entriesOf(guide.beginStep);
        for (std::size_t i = 0; i < std::min(types.size(), steps.size()); ++i)
            if (GuideTriggerType{leadingInt(types[i])} == type) return start(guide.Key, steps[i]);
    }
}

void GuideModel::start(const std::string& guide, const std::string& step)
{
    if (!Guide::find(guide)) return;
    clearGudeView();
    paused_ = false;
    guideKey = guide;
    stepKey = step;
    continueGuide();
}

// A handler may open a popup, which appears and asks again.
bool GuideModel::find() { return !stepShown_ && !isInHandler_ && continueGuide(); }

bool GuideModel::continueGuide()
{
    const GuideStep* step = GuideStep::find(stepKey);
    // An unknown step or handler leaves stepShown_ as it was.
    if (!step || !guides::findHandler(step->callFunc)) return false;
    // The handler's answer is written last, and so replaces what a step completed within the
    // handler has set.
    stepShown_ = runHandler(step->callFunc, step->arg, false);
    // A handler that skips has told of the step on which it has landed.
    if (stepShown_ && stepKey == step->Key) BrightmereHelper::trackSingleEvent("newguide", {stepKey, "0"});
    return stepShown_;
}

bool GuideModel::runHandler(const std::string& name, const std::string& argument, bool isWeak)
{
    const guides::Handler* handler = guides::findHandler(name);
    if (!handler) return false;
    // Tells createGuideView, which the handler may call, whether to build for the hint or for the
    // step.
    weakMode_ = isWeak;
    // Handlers can nest, since one that completes its step runs the next one's. Restoring the old
    // value keeps find locked until the outermost has returned.
    const bool wasInHandler = std::exchange(isInHandler_, true);
    const bool isShown = (*handler)(*this, argument);
    isInHandler_ = wasInHandler;
    return isShown;
}

void GuideModel::completeStep()
{
    // Also clears the way for a hint that completeGuide may show, because showWeakGuide does
    // nothing while there is a strong view.
    clearGudeView();
    const GuideStep* step = GuideStep::find(stepKey);
    if (!step) return;
    BrightmereHelper::trackSingleEvent("newguide", {stepKey, "1"});
    // Runs while guideKey still names the guide of the completed step, as a crucial step counts
    // that guide as done. `step` still points at the completed step afterwards.
    setNextStep();
    if (step->nextStep == NoStep) {
        if (!completeGuide()) abandon();
    } else if (const GuideStep* next = GuideStep::find(stepKey)) {
        // The next step may belong to another guide, which becomes the running one.
        guideKey = next->guideId;
        continueGuide();
    } else {
        abandon();
    }
}

void GuideModel::completeStep(const std::string& step)
{
    if (stepKey == step) completeStep();
}

void GuideModel::setNextStep()
{
    const GuideStep* step = GuideStep::find(stepKey);
    if (!step) return;
    if (step->isCrucialStep) countAsDone();
    if (step->nextStep != NoStep) stepKey = step->nextStep;
}

bool GuideModel::completeGuide()
{
    // A copy, because check may start another guide and overwrite guideKey. Comparing the two at
    // the end shows whether that has happened.
    const std::string finished = guideKey;
    checkWeak(WeakTriggerType::GuideCompleted, leadingInt(finished));
    for (const Guide& guide : Guide::all()) {
        if ((!guide.preTask.empty() && guide.preTask != finished) || guide.trigger_type.empty()) continue;
        check(GuideTriggerType{leadingInt(guide.trigger_type)}, highestLevel());
        break;
    }
    return guideKey != finished;
}

void GuideModel::skip()
{
    // Before abandon, which clears the key that countAsDone reads.
    if (isRunning()) countAsDone();
    abandon();
}

void GuideModel::abandon()
{
    clearGudeView();
    guideKey.clear();
    stepKey.clear();
}

void GuideModel::pause()
{
    clearGudeView();
    stepShown_ = false;
    paused_ = true;
}

void GuideModel::resume()
{
    // Without an earlier pause this does nothing, and start also forgets a pause.
    if (std::exchange(paused_, false)) find();
}

void GuideModel::countAsDone()
{
    // One number stands for all guides up to it, since check passes over every id that isn't
    // higher.
    guideIndex = leadingInt(guideKey);
    sendUpdateGuideid(guideIndex);
}

void GuideModel::sendUpdateGuideid(int index)
{
    // A guide that the server doesn't know to be done would begin again, with its errands already run.
    NetworkDataHelper::insist([index](ReplyCallback reply) {
        NetworkDataHelper::sendMessage(
            "/guideindex", {{"index", index}}, std::move(reply),
            {.addUserCode = true, .zeroTimestamp = true, .addToken = true, .addTransactionId = true});
    });
}

// --- hints ---

void GuideModel::checkWeak(WeakTriggerType type, int value)
{
    for (const GuideWeak& hint : GuideWeak::all())
        if (WeakTriggerType{hint.trigger_type} == type && hint.trigger_value == value) return showWeakGuide(hint.Key);
}

void GuideModel::showWeakGuide(const std::string& key)
{
    // Looking for its target might move what the step's mask is cut around.
    if (strongView) return;
    weakKey_ = key;
    if (const GuideWeak* hint = GuideWeak::find(key)) runHandler(hint->callFunc, hint->arg, true);
}

bool GuideModel::needShowWeakGuideView() const { return weakView && !weakView->isVisible(); }

void GuideModel::showWeakGuideView()
{
    if (weakView) weakView->setVisible(true);
}

// --- views ---

bool GuideModel::createGuideView(QzBase* target, std::function<void()> onClick)
{
    // A target that isn't on a running stage counts as missing. The handler can pass this answer
    // on, which leaves the step pending.
    if (!PBase::getInstance() || (target && !target->nodeInstance()->isRunning())) return false;
    // A step may be shown without a target, a hint may not.
    if (weakMode_ && !target) return false;
    // A new view of either kind replaces the hint.
    if (weakView) std::exchange(weakView, nullptr)->removeFromParent();
    if (weakMode_) {
        weakView = engine::create<GuideWeakView>(target, *GuideWeak::find(weakKey_));
        return weakView != nullptr;
    }
    clearGudeView();
    strongView = engine::create<GuideView>(target, *GuideStep::find(stepKey), std::move(onClick));
    if (strongView) PBase::addView(strongView, guides::ZOrder);
    return strongView != nullptr;
}

void GuideModel::clearGudeView()
{
    // The pointer is emptied before the view is removed. When the view then reports through
    // onViewGone that it has gone, it no longer matches, and the step isn't made pending by
    // mistake.
    if (strongView) std::exchange(strongView, nullptr)->removeFromParent();
}

void GuideModel::onViewGone(const GuideView* view)
{
    // Only a view that was removed by something else, such as its scene, is still the present one
    // here.
    if (strongView != view) return;
    strongView = nullptr;
    stepShown_ = false;
}
