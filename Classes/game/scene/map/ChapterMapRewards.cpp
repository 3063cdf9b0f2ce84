/*
 * Places a present on each level that has a one-time reward and opens the dialogs where rewards
 * are taken. initLevelReward stores the sprite in presents_ under its task id, and refreshPresents
 * goes through that map again once the reward dialog reports back or the bonus dialog closes.
 */
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/level/LevelBonus.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/animation/Action.h"
#include "engine/core/Random.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int PresentZ = 5800, WobbleAction = 550;

} // namespace

// It wobbles while it can be taken, and is gone when it was.
void ChapterMap::initLevelReward(int level)
{
    // Level 12 of chapter 3 gives task 312, the key used for the reward, its state and presents_.
    const int taskId = chapter_ * 100 + level;
    if (TaskConfigHelper::getTaskOneTimeRewardInfo(taskId).empty()) return;
    QzSprite* present = copyJsonSprite(sceneJson(), "level_reward");
    addQzSpriteTouchDefEffact(present);
    present->setTouchSwallowsTouches(true);
    present->setOnClick([this, taskId](Node*, QzTouchEvent&) { showLevelRewardDialog(taskId); });
    levelLayer(level)->addChild(present, PresentZ);
    presents_[taskId] = present;

    const bool isReached = GameManager::getInstance()->canClaimTaskReward(taskId);
    const bool isWaiting = DataManager::getInstance()->isOnetimeRewardReady(taskId);
    // Hidden only when the level is reached and nothing waits any more, which means the reward was
    // taken. An unreached level shows its present with the other picture and without wobbling.
    present->setVisible(isWaiting || !isReached);
    if (!isReached) present->loadSpriteTexture("game/ui/system/level/map/map_bonus.png");
    if (!isWaiting) return;
    // A random start in tenths of a second, where 17 gives 1.7 seconds, keeps several presents
    // from wobbling in step.
    const float delay = static_cast<float>(Random::between(0, 30)) / 10;
    present->runActionDelay(delay, [present] { runRewardAction(present, WobbleAction); });
}

void ChapterMap::refreshPresents()
{
    for (const auto& [taskId, present] : presents_)
        if (GameManager::getInstance()->canClaimTaskReward(taskId))
            present->setVisible(DataManager::getInstance()->isOnetimeRewardReady(taskId));
}

void ChapterMap::showLevelRewardDialog(int taskId, Next next)
{
    TipDialog* dialog = openLevelRewardDialog(this, taskId, [this](int) { refreshPresents(); });
    // goOnAfter also copes with a dialog that did not open, so a popup queue waiting on `next`
    // still goes on.
    if (next) goOnAfter(dialog, std::move(next));
}

void ChapterMap::showLevelBonus(int level, bool withNotice)
{
    auto* dialog = engine::create<LevelBonus>(chapter_, this);
    if (!dialog) return;
    dialog->show(this);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    dialog->setBonusMenuScrollPosition(level);
    dialog->setOnDialogCloseByTipModalDialog([this, withNotice](ZvModalDialog*) {
        refreshPresents();
        if (withNotice) showCongratNotice({});
    });
}
