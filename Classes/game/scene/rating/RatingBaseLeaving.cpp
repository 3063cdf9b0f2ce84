/*
 * Handles the ways out of a result: back, on to another scene, into another try, and into the
 * picture for sharing and out of it again. hasFinale is the question behind most of it, since a
 * level that was passed may have a closing story to show before she gets where she is going. The
 * scene stack does that work: whatever is pushed last is shown first. Sharing hides some nodes in
 * onShareLayerBefore, and onShareLayerClosed must bring the same ones back.
 */
#include "Classes/game/scene/rating/RatingBase.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/pieces/EventTips.h"
#include "events/teams/WorldBossModel.h"
#include "framework/nodes/QzSprite.h"

bool RatingBase::hasFinale() const
{
    // Only a plain level that was passed can have one; a rank of F, a makeover or a boss rules it
    // out before the level's configuration is asked.
    return !isMakeover() && !isWorldBoss() && result_.score.rank > ScoreRank::F &&
           TaskConfigHelper::isFinaleExistInTask(result_.levelId);
}

// The end of the level's story is told on the way back, wherever she goes first.
void RatingBase::updateEnterCommand(int)
{
    if (hasFinale())
        SceneManager::getInstance()->pushScene(GameNumber::Dialogue, DialogueCommand::create(2, result_.levelId));
}

// But the map is the end of the way, so the story comes before it.
void RatingBase::openScene(GameNumber number, SceneEnterCommand* command, bool withLoading, int hint)
{
    if (number != GameNumber::ChapterMap || !hasFinale()) return PBase::openScene(number, command, withLoading, hint);
    leave();
    // The order matters: the result's entry goes, the map is pushed, and the story is pushed on
    // top of it. The story is therefore shown first, with the map waiting underneath.
    SceneManager* scenes = SceneManager::getInstance();
    scenes->popSceneEntry(); // the result's own
    scenes->pushScene(number, command);
    updateEnterCommand(hint);
    scenes->showTopEntryScene(withLoading);
}

void RatingBase::onBackgroundClick()
{
    // With neither a boss nor a story to see to, the common way back is enough.
    if (!isWorldBoss() && !hasFinale()) return PBase::onBackButtonClick();
    leave();
    // The boss's scene comes with the news of the attack.
    if (isWorldBoss()) return WorldBossModel::getInstance()->sendGetInfo(whileShown([this] { stay(); }));
    SceneManager::updateCurrentSceneInfo(0);
    SceneManager::getInstance()->showTopEntryScene(false);
}

void RatingBase::onRetryButtonClick()
{
    playButtonEffect();
    const int level = result_.levelId;
    // Each of these checks ends the attempt while the result is still on screen, as openScene
    // comes only after the last of them.
    if (!isLevelStillOpen(this, level)) return;
    if (owned(ItemId::Stamina) < TaskConfigHelper::getTaskStaminaCost(level))
        return showTextTip(TextHelper::getItemNotEnoughFeedback(ItemId::Stamina));
    if (LevelSweep::isMetered(level) && GameManager::getInstance()->summaryData.getTaskFreePassTimes(level) < 1)
        return tell("1166");

    // The room opens with what the figure is wearing, so she goes on from the outfit that was just
    // judged.
    openScene(GameNumber::Room, RoomCommand::create({.taskId = level, .clothesSet = model_->outfit()}));
    AppsflyerHelper::trackEvent("stage_enter", {{"stage", level}});
}

// --- sharing ---

void RatingBase::onShareButtonClick()
{
    playButtonEffect();
    // Stays disabled until onShareLayerClosed, so a second tap can't open another share layer.
    need<QzSprite>("share_button")->setEnabled(false, true);
    showShareLayer(nullptr, "", 0);
}

void RatingBase::onShareLayerBefore(Node* node)
{
    PBase::onShareLayerBefore(node);
    // Remembers the state before hiding. Some of these nodes may be hidden already, such as the
    // retry button in a makeover, and simply showing them afterwards would bring them out.
    const auto hide = [](QzBase* shown) {
        shown->saveCurrentVisible();
        shown->nodeInstance()->setVisible(false);
    };
    // onShareLayerClosed goes through the same list, so it must not change while the share layer
    // is open.
    for (const char* name : hiddenInPictures_) hide(convertToQzBase(need<Node>(name)));
    hide(retryButton_);
}

void RatingBase::onShareLayerClosed(Node* node)
{
    PBase::onShareLayerClosed(node);
    for (const char* name : hiddenInPictures_) convertToQzBase(need<Node>(name))->restoreSavedVisible();
    retryButton_->restoreSavedVisible();
    need<QzSprite>("share_button")->setEnabled(true, true);
}
