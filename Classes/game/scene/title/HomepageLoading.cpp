/*
 * Runs the loading bar of the title and reads the game's data behind it. showUpdateLoadingLayer()
 * prepares the bar, which then either follows the figures of an update or runs by itself towards a
 * target. For the game's data a worker thread fills ItemDataManager while a scheduled watch looks
 * at its progress and its ready flag. Once the data is ready the bar runs to 100, the layer fades
 * out and checkAccount() takes over.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "config/Settings.h"
#include "engine/animation/Action.h"
#include "engine/core/Random.h"
#include "engine/core/TaskPool.h"
#include "engine/text/Label.h"

namespace {

// A run from 0 to 20 takes 0.8 seconds; the full bar then stays for another 0.2.
constexpr float SecondsPerPercent = 0.04f, FullTime = 0.2f;
constexpr float BackgroundFade = 0.6f;
// The name under which the watch is scheduled and later taken off again.
constexpr char Watch[] = "game data";

enum DownloadStep { DataStarted = 41, DataLoaded = 42 };

// Null for Unchanged, which makes showUpdateLoadingLayer() leave the top text as it stands.
const char* topText(LoadingUpdateType type)
{
    switch (type) {
    case LoadingUpdateType::Version:
        return "401014";
    case LoadingUpdateType::Plain:
        return "2112";
    case LoadingUpdateType::GameData:
        return "2106";
    case LoadingUpdateType::Unchanged:
        break;
    }
    return nullptr;
}

} // namespace

// --- the bar ---

void Homepage::showUpdateLoadingLayer(LoadingUpdateType type)
{
    for (const char* name :
         {"play_btn", "repair_btn", "fb_signin_btn", "start_label", "already_account", "logout_btn", "delete_btn"})
        setButtonVisible(name, false);
    setButtonVisible("version_update_layer", true);

    // From here on the bar can be used: refreshUpdateLoadingPercent() ignores calls before this,
    // while playLoadingAction() relies on it.
    m_progressBar = barOf(need<QzSprite>("summary_bar"));
    m_progressBar->setPercentage(0);
    m_loadingPercent = 0;
    if (const char* text = topText(type)) setLoadingText("top_text_label", TextHelper::translateEntryById(text));
    for (const char* name : {"bottom_text_label", "summary_text_label", "summary_text2_label"})
        setLoadingText(name, "");
}

Label* Homepage::setLoadingText(const std::string& name, const std::string& text)
{
    Label* label = write(name, text);
    if (text.empty()) label->setText("");
    return label;
}

// The title appears from behind the loading pictures.
void Homepage::hideUpdateLoadingLayer()
{
    setButtonVisible("version_update_layer", false);
    unschedule("updateAni");
    auto* pictures = need<QzLayer>("download_layer");
    // Lets the pictures inside the layer fade together with it.
    pictures->setCascadesOpacity(true);
    pictures->runActionFadeOut(BackgroundFade, 0, true);
}

void Homepage::refreshUpdateLoadingPercent(int percent, const UpdateInfo& info)
{
    if (!m_progressBar) return;
    // A percentage below zero counts as an empty bar.
    m_progressBar->setPercentage(static_cast<float>(std::max(percent, 0)));
    setLoadingText("top_text_label", info.text);
    setLoadingText("summary_text_label", info.percentText);
    setLoadingText("bottom_text_label", info.sizeText);
    setLoadingText("summary_text2_label", info.countText);
}

float Homepage::playLoadingAction(float targetPercent, float secondsPerPercent)
{
    m_loadingPercent = targetPercent;
    const float present = m_progressBar->percentage();
    // Counts from where the bar stands now, which may be short of the last target. The least
    // distance is one percent, so the time never becomes zero: from 100 to 100 still takes 0.04
    // seconds at the usual pace.
    const float duration = std::max(1.f, targetPercent - present) * secondsPerPercent;
    // The doubled sign prints a single one, as in "(20%)".
    const std::string format = TextHelper::translateEntryById(topText(LoadingUpdateType::GameData)) + " (%0.0f%%)";
    Label* label = setLoadingText("top_text_label", "");
    // The old run of bar and text must end first, or two would pull at the same values.
    for (Node* node : {static_cast<Node*>(m_progressBar), static_cast<Node*>(label)}) node->stopAllActions();
    m_progressBar->runAction(act::progressTo(duration, targetPercent));
    label->runAction(LabelChange::create(duration, present, targetPercent, format.c_str()));
    return duration;
}

void Homepage::initVersionLabel()
{
    setLoadingText("version_label", TextHelper::translateEntryById("500533") + ' ' + settings().application.version +
                                        '_' + VersionManager::getInstance()->resVersion);
    setButtonVisible("privacy_policy_btn", true);
}

// --- the game's data ---

// A worker builds the item catalogue while the bar keeps moving: first to a part that anybody may believe, then with
// the worker.
void Homepage::loadGameData()
{
    if (m_loginStatus == LoginStatus::NewDevice) BrightmereHelper::trackSingleEvent("touchToStart", {"1"});
    BrightmereHelper::trackDownload(DataStarted, {}, {}, 2);
    showUpdateLoadingLayer(LoadingUpdateType::GameData);

    const int start = Random::between(15, 30);
    ItemDataManager* items = ItemDataManager::getInstance();
    // Both fields are reset before the worker starts. A ready flag left from an earlier reading
    // would end the watch at once, and a later reset could wipe out what the worker has reported.
    items->loadingProgress = start;
    items->configDataReady = false;
    playLoadingAction(static_cast<float>(start), SecondsPerPercent);
    TaskPool::enqueue("game data", [items] { items->initConfigData(); });
    schedule(
        Watch, [this](float) { watchGameData(); }, 0);
}

void Homepage::watchGameData()
{
    const ItemDataManager* items = ItemDataManager::getInstance();
    if (!items->configDataReady) {
        const auto progress = static_cast<float>(items->loadingProgress);
        // Starts a new run only when the worker is ahead of the present target; otherwise the
        // current run would be restarted on each look. With a target of 20 and a progress of 45,
        // the bar goes on to 45.
        if (progress > m_loadingPercent) playLoadingAction(progress, SecondsPerPercent);
        return;
    }
    // Taken off before the last run, so that the end is planned only once.
    unschedule(Watch);
    // Waits for the bar to arrive: from 60 it needs 1.6 seconds, and with the pause the account
    // follows after 1.8.
    runActionDelay(playLoadingAction(100, SecondsPerPercent) + FullTime, [this] { onGameDataLoaded(); });
}

void Homepage::onGameDataLoaded()
{
    BrightmereHelper::trackDownload(DataLoaded, {}, {}, 2);
    hideUpdateLoadingLayer();
    // Marks the data as read, so that a way begun anew need not read it again.
    ItemDataManager::getInstance()->needLoadConfigData = false;
    checkAccount();
    if (m_loginStatus == LoginStatus::NewDevice) BrightmereHelper::trackSingleEvent("touchToStart", {"5"});
}
