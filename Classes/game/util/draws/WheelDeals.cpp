/*
 * Runs the prize wheel: whether it is open, whether a spin is left, and the spin itself. A spin
 * sends the present prize pack to the server, and the reply is booked into the summary data, which
 * also holds the counters that isSpinLeft reads. The prize is kept aside during booking and handed
 * to the caller once the deal is granted.
 */
#include "Classes/game/util/draws/WheelDeals.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "engine/data/Json.h"

#include <memory>

namespace {

constexpr int WheelId = 100, DayIsOver = 1;
constexpr GameErrorCode SpinError{275};

// Uses up one play of the day and one of the present round. From 5 daily and 1 round play it goes
// to 4 and 0, so the cooldown for the next round starts. From 1 and 1 it goes to 0 and 0, and only
// the time of the next day is set, unless one is already there.
void countPlay(AdsDrawStatus& plays)
{
    --plays.dailyTimes, --plays.playTimes;
    if (plays.playTimes <= 0 && plays.dailyTimes > 0)
        plays.nextPlayTime = save::timeAfter(AdsLotteryHelper::getPlayCds("1"));
    else if (plays.dailyTimes <= 0 && plays.nextDailyTime == 0)
        plays.nextDailyTime = ScheduleManager::getServerTime() + ScheduleManager::getInstance()->getNextDailyTimesCD();
}

void book(const engine::Json& reply, int item)
{
    SummaryData& summary = GameManager::getInstance()->summaryData;
    // The number of this spin within the day. With a limit of 5 and 3 plays left it is 5 - 3 + 1 =
    // 3. It has to be worked out before countPlay lowers the counter.
    const int ordinal = AdsLotteryHelper::getDailyLimitTimes("1") - summary.adsDrawStatus.dailyTimes + 1;
    AppsflyerHelper::trackEvent(
        "adsdraw", {{"dropid", summary.spinDropId}, {"itemid", item}, {"dropnum", ordinal}, {"droptype", WheelId}});
    // Only after the event has been tracked, which reports the pack that this prize came from.
    summary.spinDropId = reply.getInt("next_pack_id");
    countPlay(summary.adsDrawStatus);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::PrizeWheel, 1);
}

} // namespace

bool isPrizeWheelOpen() { return GameManager::getInstance()->isPassChapterTask(AdsLotteryHelper::getOpenedLevel("1")); }

bool isSpinLeft()
{
    AdsDrawStatus& plays = GameManager::getInstance()->summaryData.adsDrawStatus;
    return plays.isCanDraw() && plays.playTimes > 0;
}

void spinPrizeWheel(std::function<void(const SpinResult&)> onWon, std::function<void()> onRefused)
{
    const int prizes = GameManager::getInstance()->summaryData.spinDropId;
    // Shared by the two callbacks below, which run after this function has returned: booking fills
    // it and granting reads it.
    const auto result = std::make_shared<SpinResult>();
    makeDeal({.send = [prizes](ReplyCallback reply) { NetworkDataHelper::adsSpinDrawReq(prizes, reply); },
              .error = SpinError,
              .required = {"items"},
              .refusals = {{DayIsOver, "2310"}},
              .offersRetry = true,
              .onRefused =
                  [onRefused](int code, const engine::Json*) {
                      if (code != DayIsOver) onRefused();
                      return false;
                  },
              .book =
                  [result](const engine::Json& reply, Receipt& receipt) {
                      // A reply without rewards uses up no play and leaves the pack as it is;
                      // onGranted then reports it as refused.
                      if (receipt.rewards.empty()) return;
                      *result = {receipt.rewards.front(), overflowsStamina(receipt.rewards)};
                      book(reply, result->prize.itemId);
                  },
              .source = BrightmereSource::PrizeWheel,
              .onGranted =
                  [=](const Receipt& receipt) {
                      if (receipt.rewards.empty())
                          onRefused();
                      else
                          onWon(*result);
                  },
              .show = Deal::Show::ByScreen});
}
