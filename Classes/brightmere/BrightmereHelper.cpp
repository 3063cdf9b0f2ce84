/*
 * Packs events into a signed request and keeps the clocks that measure sessions and downloads.
 * Consent is checked before anything is printed, so events that are held back use up no sequence
 * numbers. One description of device and player serves a whole batch. The two clocks work alike:
 * asking for the time passed also starts the next stretch.
 */
#include "Classes/brightmere/BrightmereHelper.h"

#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/Settings.h"
#include "engine/data/Json.h"
#include "engine/platform/Http.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvCryptUtils.h"

namespace {

constexpr char TrackPath[] = "/v1/track/1180";

std::string clientPlatform()
{
    const std::string& channel = QzUtils::getOrvelChannel();
    if (channel == "NOWGG") return channel;
    // Any channel other than the two named counts as Amazon.
    return channel == "GOOGLE_PLAY" ? "Android" : "Amazon";
}

std::string deviceAndPlayer()
{
    const std::string& group = BrightmereHelper::s_confVersion;
    const int player = GameQuestions::get().playerId();
    std::string members = jsonMember("$client", clientPlatform()) + ',' + jsonMember("$uid", QzUtils::getDeviceId());
    // Written without quotes, as a JSON number or a bare null, so the group must consist of
    // digits.
    members += ",\"$conf_version\":" + (group.empty() ? "null" : group) + ',' +
               jsonMember("$app_version", QzUtils::getAppVersion());
    // Without a network the member is left out altogether.
    if (QzUtils::isNetworkAvailable())
        members += ',' + jsonMember("$network_type", QzUtils::isWifiNetworkAvailable() ? "WIFI" : "Mobile Data");
    members += ',' + jsonMember("$timezone", QzUtils::getTimeZone());
    // Here a missing player is the quoted text "null", unlike the bare one above.
    return members + ',' + jsonMember("$fb_id", player > 0 ? std::to_string(player) : "null");
}

} // namespace

void BrightmereHelper::trackSingleEvent(const std::string& action, ValueList parameters)
{
    trackEvent({BrightmereEvent(action, std::move(parameters))});
}

void BrightmereHelper::trackEvent(const std::vector<BrightmereEvent>& events)
{
    if (events.empty() || !GdprManager::getInstance()->functionIsOpen(GdprFunction::Analytics)) return;
    std::string list;
    for (const BrightmereEvent& event : events) list += (list.empty() ? "" : ",") + event.printInJsonFormat_Tidal();
    const std::string body = '{' + deviceAndPlayer() + ",\"$events\":[" + list + "]}";

    auto* request = create<HttpRequest>(settings().addresses.analytics + TrackPath, body, HttpRequest::Callback());
    // The signature is taken over the exact text that is sent with the key behind it, so the body
    // must not change after this point.
    request->setHeaders(
        {"Content-Type:application/json", "sign:" + ZvCryptUtils::MD5Digest(body + settings().keys.analyticsSigning)});
    Http::get().sendImmediately(request);
}

std::string BrightmereHelper::brightmereLevel(int taskId)
{
    // Moves the chapter from the hundreds to the ten thousands: 203 / 100 is 2, and 203 + 2 * 9900
    // is 20003. Numbers below 100 stay as they are.
    const std::string level = std::to_string(taskId + taskId / 100 * 9900);
    return TaskConfigHelper::isSideTask(taskId) ? level + "s" : level;
}

int BrightmereHelper::getBrightmereSessionTime()
{
    const int64_t now = ScheduleManager::knownServerTime();
    // Returns before the exchange, so an unknown server time does not spoil the stored one.
    if (now <= 0 || s_loginTime <= 0) return 0;
    // The stored time moves up to now, so no second is counted twice. All callers share it: each
    // call shortens what the next one gets.
    return static_cast<int>(now - std::exchange(s_loginTime, now));
}

int BrightmereHelper::calculateDownloadDuration()
{
    static int64_t last = 0;
    // 0 marks that there was no earlier call, and the first step therefore reports no duration.
    const int64_t now = QzUtils::getSystemUptime(), previous = std::exchange(last, now);
    return previous == 0 ? 0 : static_cast<int>(now - previous);
}

void BrightmereHelper::trackDownload(int step, const std::string& detail, const std::string& secondDetail, int part)
{
    // The duration is taken even when consent is missing and nothing is sent, so it still spans
    // just the time since the step before.
    trackSingleEvent("Download", {std::to_string(part), step, detail, secondDetail, calculateDownloadDuration()});
}
