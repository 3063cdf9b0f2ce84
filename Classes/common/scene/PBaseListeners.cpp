/*
 * Connects a scene with the events of the game and of its ads. defEnterEvent registers the
 * listeners, which unpack the payload and pass it on to methods of the scene. For ads, a started
 * event notes the time, and the closed or failed event hands that time on through endAdvertising.
 * A rewarded video that unlocked something is granted a little later by grantVideoReward, on
 * whichever scene is there by then.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/RewardVideo.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/core/Scheduler.h"
#include "framework/bridge/QzUtils.h"

namespace {

// Sent as a number to the tracking, from 1 for started to 4 for clicked.
enum AdvertisingStep { Started = 1, Closed, Failed, Clicked };
constexpr const char* ClickOnInterstitial = "2";

// The text may come as const char* or in the type of the fallback, so the pointer form is tried
// first.
std::string textOf(const Event& event, const std::string& fallback = {})
{
    if (event.has<const char*>()) return *event.get<const char*>();
    return event.valueOr(fallback);
}

std::string networkState()
{
    if (!QzUtils::isNetworkAvailable()) return "NotReachable";
    return QzUtils::isWifiNetworkAvailable() ? "ReachableViaLocalAreaNetwork" : "ReachableViaCarrierDataNetwork";
}

// On the scene that is on stage by then; while another one is being loaded the reward waits for it.
void grantVideoReward(const std::string& key)
{
    // Calls itself every 0.2 seconds until a scene exists. The weak reference ends this at logout,
    // which destroys the ScheduleManager, so the next player does not get the reward.
    Scheduler::get().runLater(0.2f, [key, session = Weak<ScheduleManager>(ScheduleManager::getInstance())] {
        if (!session) return; // who watched it has logged out
        if (PBase* scene = PBase::getInstance())
            scene->onGetFreeVideoUnlocked(key);
        else
            grantVideoReward(key);
    });
}

} // namespace

void PBase::defEnterEvent()
{
    listen("99DailyUpdate", [this](Event&) {
        onDailyUpdate();
        initShareBonusButton();
        widgets_->refreshShareBonus();
    });
    listen("99HourlyUpdate", [this](Event&) { onHourlyUpdate(); });
    listen("99TopItemUpdate", [this](Event& event) {
        // A payload of another type gives null, and the event is then ignored.
        if (const int* itemId = event.get<int>()) onTopDisplayUpdated(*itemId);
    });
    listen("99Outfit", [this](Event& event) {
        if (const int* outfitId = event.get<int>()) onOutfitCountChanged(*outfitId);
    });

    listen("zvServerLogout", [this](Event& event) { onServerLogoutMsg(textOf(event, "Login Session TimeOut")); });
    listen("zvServerMaintenance", [this](Event& event) {
        const std::string text = textOf(event), separator = "|||";
        // In "Back soon|||page" the separator is at 9, so the message is the first 9 characters
        // and the address starts at 12. Without a separator the address is empty, and substr with
        // npos keeps the whole text.
        const std::size_t end = text.find(separator);
        const std::string url = end == std::string::npos ? "" : text.substr(end + separator.size());
        onServerMaintenance(text.substr(0, end), url);
    });

    listen("EVENT_SHOW_COVERLAYER", [this](Event&) { showCoverLayer(true); });
    listen("EVENT_HIDE_COVERLAYER", [this](Event&) { hideCoverLayer(); });
    listen("EVENT_SHOW_TEXTTIPS", [this](Event& event) { showTextTip(textOf(event)); });
    listen("EVENT_SHOW_NEEDED_TEXTTIP", [this](Event& event) { widgets_->tipsOf(this).showInAnyCase(textOf(event)); });
    listen("EVENT_SHOW_ERROR_TIPS", [this](Event& event) {
        if (const auto* tip = event.get<ErrorTip>()) showTextTipByErrorCode(tip->message, tip->code, tip->status);
    });
    listen("EVENT_SHOW_TOPTPIPS", [this](Event& event) { queueTopTips(event.valueOr(0)); });
    listen("EVENT_SHOW_AWARD", [this](Event& event) {
        if (const auto* rewards = event.get<std::vector<ItemCount>>()) showItemDetailList(*rewards, 0, ItemZ);
    });
    listen("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA", [this](Event& event) {
        const auto* data = event.get<GetRewardEvnetData>();
        if (!data || data->rewards.empty()) return;
        // The kind decides here between the purchase ribbon and the reward or rarity ribbon.
        if (data->kind == 1)
            showItemPurchaseDetailListWithCustomData(*data);
        else
            showItemDetailListWithCustomData(*data);
    });

    listen("sharePhotoCompleted", [this](Event&) { onSharePhotoComplete(); });
    listen("zvStoreIapPurchasedNotif", [this](Event&) { onStoreClosedAndPurchased(); });
    listenToAdvertising();
}

// --- advertising ---

void PBase::listenToAdvertising()
{
    // Lifts the cover layer only if this scene still waits for a video, so a cover put up for
    // something else stays.
    const auto endWait = [this] {
        if (!isScheduled(AwaitedRewardVideo)) return;
        unschedule(AwaitedRewardVideo);
        hideCoverLayer();
    };
    listen("zvGetFreeStartedNotif", [this, endWait](Event&) {
        endWait();
        trackAdvertising("rewardedVideo", Started);
        m_adStartTime = ScheduleManager::knownServerTime();
    });
    listen("zvGetFreeClosedNotif", [this, endWait](Event&) {
        endWait(); // it may have failed to open
        onGetFreeClosed();
    });
    listen("zvInterstitialStartedNotif", [this](Event&) {
        trackAdvertising("interstitial", Started);
        tellInterstitial(3);
        m_adStartTime = ScheduleManager::knownServerTime();
    });
    listen("zvInterstitialClosedNotif", [this](Event&) {
        trackAdvertising("interstitial", Closed);
        tellInterstitial(5);
        endAdvertising();
    });
    listen("zvInterstitialFailNotif", [this](Event&) {
        trackAdvertising("interstitial", Failed);
        tellInterstitial(4);
        endAdvertising();
    });
    listen("zvAdsClick", [this](Event& event) {
        // Any other text, an empty one too, counts as a click on a rewarded video.
        trackAdvertising(textOf(event) == ClickOnInterstitial ? "interstitial" : "rewardedVideo", Clicked);
    });
}

void PBase::trackAdvertising(const std::string& action, int step, const std::string& reason)
{
    BrightmereHelper::trackSingleEvent(action, {std::to_string(step), m_videoSource, reason, networkState()});
}

// The callback is taken out before the call, so it hears one outcome: after 3 for started, a later
// 4 or 5 finds none unless a new one was set.
void PBase::tellInterstitial(int outcome)
{
    if (const auto callback = std::exchange(m_interstitialCallback, nullptr)) callback(outcome);
}

// The start time goes back to 0, so the same start is not reported twice; an ad that failed before
// it started reports 0.
void PBase::endAdvertising() { GameTimerManager::getInstance()->checkOnAdsEnd(std::exchange(m_adStartTime, 0)); }

void PBase::onGetFreeClosed()
{
    const std::string key = QzUtils::getLastRewardVideoLockKey();
    const bool unlocked = QzUtils::isGetFreeUnlocked(key);
    // The scene hears of the closing first; the reward follows through the delayed grant.
    onGetFreeVideoClosed(key, unlocked);
    if (unlocked) {
        grantVideoReward(key);
        trackAdvertising("rewardedVideo", Closed);
    } else
        trackAdvertising("rewardedVideo", Failed, TextHelper::translateEntryById("1228"));
    endAdvertising();
}
