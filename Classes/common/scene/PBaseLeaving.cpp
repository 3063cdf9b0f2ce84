/*
 * Takes the player from one scene to another, back to the one before, and out to the title when
 * the session ends. openScene and onBackButtonClick freeze the scene with leave and let
 * SceneManager show the entry on top. endSession blocks input, tells the reason, tears the session
 * down with logout and replaces the scene after a delay. logout runs again in showTitle, so its
 * steps have to bear being repeated.
 */
#include "Classes/common/scene/PBase.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Touch.h"

#include <map>

namespace {

bool isFreeRoom(const SceneEntry* entry)
{
    return entry->number() == GameNumber::Room || entry->number() == GameNumber::FreeDressRoom;
}

// The text that tells the player why the session is over.
std::string farewell(const std::string& reason)
{
    static const std::map<std::string, const char*> texts{{"Login Session TimeOut", "800112"},
                                                          {"Other Device Login", "2210"},
                                                          {"Force Upgrade", "2135"},
                                                          {"Decrypt Exception", "400004"}};
    const auto text = texts.find(reason);
    // An unknown reason gives an empty text, which endSession and showTitle take as nothing to
    // tell.
    return text != texts.end() ? TextHelper::translateEntryById(text->second) : "";
}

} // namespace

void PBase::openScene(GameNumber number, SceneEnterCommand* command, bool withLoading, int hint)
{
    leave();
    // Runs before the push, while the entry of the scene being left has nothing above it yet.
    SceneManager::updateCurrentSceneInfo(hint);
    SceneManager::getInstance()->pushScene(number, command);
    SceneManager::getInstance()->showTopEntryScene(withLoading);
}

void PBase::onBackButtonClick()
{
    // A second tap would pop one more entry; stay clears the mark if the scene remains after all.
    if (m_isBackClicked) return;
    m_isBackClicked = true;
    playButtonEffect();
    leave();

    SceneManager* scenes = SceneManager::getInstance();
    if (!scenes->lastEntry()) return showTitle();
    scenes->popSceneEntry();
    const SceneEntry* top = scenes->topSceneEntry();
    if (isFreeRoom(top)) AudioHelper::getInstance()->returnsToRoom = true;
    // The map opens its first-recharge offer again for a player whom that offer had sent to the store.
    const auto* store = commandAs<IapStoreCommand>(m_enterCommand);
    auto* map = commandAs<ChapterMapCommand>(top->command());
    if (store && store->firstChargeMark == 1 && map) {
        // Has to be written before showTopEntryScene, which shows the entry that holds this
        // command.
        map->enterType = ChapterMapCommand::FromStore;
        map->argument = 1;
    }
    scenes->showTopEntryScene(comesBackThroughLoading());
}

// Saves first: once everything is disabled, the saved state would be the disabled one, and stay
// could not bring the controls back.
void PBase::leave()
{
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
    NetworkMsgQueue::clearAutoQueue();
    SceneManager::getInstance()->clear();
    ScheduleManager::destroyInstance();
    ItemDataManager::getInstance()->restoreToConfigData();
    GameManager::getInstance()->onLogout();
    AccountModels::endAll();
    IapManager::getInstance()->stop();
    SocialManager::destoryInstance();
    VersionManager::destroyInstance();
}

void PBase::showTitle(const std::string& word)
{
    logout(); // also of what was begun since the session ended
    PBase* title = createHomepage(nullptr);
    if (title && !word.empty()) title->showTextTip(word);
    SceneManager::replaceScene(title);
}

void PBase::endSession(float delay, const std::string& reason)
{
    // The first call sets the flag, so a further message during the delay ends here.
    if (std::exchange(SceneManager::s_inServerLogoutProcess, true)) return;
    if (Scene* stage = Director::get().runningScene()) Input::get().blockTouches(stage);
    std::string word = farewell(reason);
    if (m_instance) {
        m_instance->setEnabled(false, true);
        m_instance->hideCoverLayer(); // of a request that nobody answers any more
        // Emptied once shown here, so the title does not repeat it; with no scene instance the
        // word is left for showTitle.
        if (!word.empty()) m_instance->showTextTip(std::exchange(word, {}));
    }
    // Read now, because logout destroys the ScheduleManager that knows the time; a fresh one gets
    // it back below.
    const bool knowsTime = ScheduleManager::getInstance()->isServerTimeSet();
    const int now = ScheduleManager::getServerTime();
    logout();
    // The scene stays for a moment, and what it counts down goes on.
    if (knowsTime) ScheduleManager::getInstance()->setServerTime(now, static_cast<int>(Clock::uptime()));
    Scheduler::get().runLater(delay, [word] { showTitle(word); });
}

void PBase::onServerLogoutMsg(const std::string& message) { endSession(LogoutDelay, message); }

void PBase::onServerMaintenance(const std::string&, const std::string&) { endSession(MaintenanceDelay); }
