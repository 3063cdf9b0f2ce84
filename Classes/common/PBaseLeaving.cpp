/*
 * Carries the player out of a scene: forward to another one, back to the previous one, or to the
 * title when the session ends. Forward and back both disable the scene through leave(), and stay()
 * undoes that if the player remains. Server logout and maintenance share endSession(), which
 * clears the account's data at once and shows the title after a delay. The flag in SceneManager
 * keeps that from running twice.
 */
#include "Classes/common/PBase.h"

#include "Classes/common/Pending.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/AudioHelper.h"
#include "Classes/game/util/GameManager.h"
#include "Classes/game/util/ItemDataManager.h"
#include "Classes/game/util/NetworkMsgQueue.h"
#include "Classes/game/util/ScheduleManager.h"
#include "Classes/game/util/SocialManager.h"
#include "Classes/game/util/TextHelper.h"
#include "Classes/game/util/VersionManager.h"
#include "engine/Scheduler.h"

namespace {

// The map opens its first-recharge offer again for a player whom that offer had sent to the store.
constexpr int OpenFirstRecharge = 10;

bool isFreeRoom(const SceneEntry* entry)
{
    return entry->number() == GameNumber::Room || entry->number() == GameNumber::FreeDressRoom;
}

} // namespace

void PBase::openScene(GameNumber number, SceneEnterCommand* command, bool withLoading, int hint)
{
    leave();
    SceneManager::updateCurrentSceneInfo(hint);
    SceneManager::getInstance()->pushScene(number, command);
    SceneManager::getInstance()->showTopEntryScene(withLoading);
}

void PBase::onBackButtonClick()
{
    // A second tap would pop another scene. The flag holds until stay() clears it.
    if (m_isBackClicked) return;
    m_isBackClicked = true;
    AudioHelper::getInstance()->playGameEffect("Common:button");
    leave();

    SceneManager* scenes = SceneManager::getInstance();
    // Checked before popping: with no earlier scene to return to, the title is shown instead.
    if (!scenes->lastEntry()) return showTitle();
    scenes->popSceneEntry();
    // Read after the pop, so this is the scene the player returns to.
    const SceneEntry* top = scenes->topSceneEntry();
    if (isFreeRoom(top)) AudioHelper::getInstance()->returnsToRoom = true;
    const auto* store = commandAs<IapStoreCommand>(m_enterCommand);
    auto* map = commandAs<ChapterMapCommand>(top->command());
    // Changes the map's stored command before the map is shown, and only if the store being left
    // was opened with firstChargeMark 1.
    if (store && store->firstChargeMark == 1 && map) {
        map->enterType = OpenFirstRecharge;
        map->argument = 1;
    }
    scenes->showTopEntryScene(comesBackThroughLoading());
}

void PBase::leave()
{
    // The state must be saved before the scene is disabled, or stay() would restore a disabled
    // scene.
    saveCurrentEnabled(true);
    setEnabled(false, true);
}

void PBase::stay()
{
    m_isBackClicked = false;
    restoreSavedEnabled(true);
}

// --- the end of a session ---

void PBase::logout()
{
    // Clears the state only; endSession() brings up the title afterwards.
    NetworkMsgQueue::clearAutoQueue();
    SceneManager::getInstance()->clear();
    ScheduleManager::destroyInstance();
    ItemDataManager::getInstance()->restoreToConfigData();
    GameManager::getInstance()->onLogout();
    pending::forgetAccount();
    SocialManager::destoryInstance();
    VersionManager::destroyInstance();
}

void PBase::showTitle() { SceneManager::replaceScene(createHomepage(nullptr)); }

void PBase::endSession(float delay)
{
    // exchange() sets the flag and returns its old value, so of two calls in a row only the first
    // goes on.
    if (std::exchange(SceneManager::s_inServerLogoutProcess, true)) return;
    if (m_instance) m_instance->setEnabled(false, true);
    logout();
    // Runs without a scene object, so it doesn't matter if this scene is gone by then.
    Scheduler::get().runLater(delay, showTitle);
}

void PBase::onServerLogoutMsg(const std::string& message)
{
    // endSession() has the same check but doesn't tell its result; without this one a repeated
    // message would show the tip again.
    if (SceneManager::s_inServerLogoutProcess) return;
    endSession(LogoutDelay);
    if (message == "Other Device Login") showTextTip(TextHelper::translateEntryById("2210"));
}

// The texts from the server aren't used; only the delay differs from a logout.
void PBase::onServerMaintenance(const std::string&, const std::string&) { endSession(MaintenanceDelay); }
