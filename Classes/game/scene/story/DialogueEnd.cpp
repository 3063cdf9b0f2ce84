/*
 * Decides what follows the last line of a story. A level that is only a story is cleared here and
 * the scene goes back; for the others the dressing room takes the scene's place. Both ways depend
 * on levelId_ alone.
 */
#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/levels/LevelDeals.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "framework/layouts/QzLayerJson.h"

void Dialogue::endDialogue()
{
    if (TaskConfigHelper::isStoryOnly(levelId_))
        clearStoryLevel();
    else
        enterDressingRoom();
}

void Dialogue::enterDressingRoom()
{
    leave();
    AppsflyerHelper::trackEvent("stage_enter", {{"stage", levelId_}});
    BrightmereHelper::trackSingleEvent("levelStart", {BrightmereHelper::brightmereLevel(levelId_), "1"});
    // Only story and advanced tasks check these two timers on entering.
    if (TaskConfigHelper::isStoryTask(levelId_) || TaskConfigHelper::isAdvancedTask(levelId_)) {
        GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::Level);
        GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::LevelRoom);
    }
    // The room takes the story's place, so the way back leads past it.
    SceneManager* scenes = SceneManager::getInstance();
    // The story's entry must go before the room's is pushed, or the pop would take the room away.
    // Nothing is shown until both are done.
    scenes->popSceneEntry();
    scenes->pushScene(GameNumber::Room,
                      RoomCommand::create({.taskId = levelId_, .clothesSet = ClothesSet::getDefaultSet()}));
    scenes->showTopEntryScene(false);
}

// The story is the whole level.
void Dialogue::clearStoryLevel()
{
    // A level played again has nothing left to clear, so it goes straight back.
    if (TaskConfigHelper::isCleared(levelId_)) return onBackButtonClick();
    // After a failure a tap tries again, and the back button leaves.
    clearStory(levelId_, whileShown([this] { onBackButtonClick(); }),
               whileShown([this] { sceneJson()->setEnabled(true, false); }));
}
