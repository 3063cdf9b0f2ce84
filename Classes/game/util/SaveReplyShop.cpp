// Free draws, advertisements and passes for levels.
#include "Classes/game/util/AdsLotteryHelper.h"
#include "Classes/game/util/GameManager.h"
#include "Classes/game/util/SaveReply.h"
#include "config/tables/Draws.h"
#include "engine/Clock.h"

using namespace engine;

namespace {

// No wait, or its end.
int endOfWait(const Json& entry)
{
    const int seconds = entry.getInt("cd");
    // The reply gives the seconds that are left, and these are turned into a point in time. Zero
    // and negative values pass through unchanged, so callers can tell them from a running wait.
    return seconds > 0 ? save::timeAfter(seconds) : seconds;
}

void readPrizeWheel(const Json* wheel)
{
    constexpr int FirstPrizes = 101;
    GameManager& game = *GameManager::getInstance();
    AdsDrawStatus& status = game.summaryData.adsDrawStatus;
    // Without an entry of its own the wheel gets the full limits of the table and starts with the
    // first prizes.
    if (!wheel) {
        status.playTimes = AdsLotteryHelper::getOneTimePlayTimes("1");
        status.dailyTimes = AdsLotteryHelper::getDailyLimitTimes("1");
        status.nextDailyTime = 0;
        game.summaryData.spinDropId = FirstPrizes;
        return;
    }
    status.playTimes = wheel->getInt("left_cont_times");
    // Only a running wait overwrites nextPlayTime, while nextDailyTime below goes back to 0 when
    // there is none.
    if (const int wait = wheel->getInt("cont_cd"); wait > 0) status.nextPlayTime = save::timeAfter(wait);
    status.dailyTimes = wheel->getInt("left_daily_times");
    const int wait = wheel->getInt("daily_cd");
    status.nextDailyTime = wait > 0 ? save::timeAfter(wait) : 0;
    game.summaryData.spinDropId = wheel->getInt("next_pack_id");
}

} // namespace

void save::readDraws(const Json& save)
{
    GameManager& game = *GameManager::getInstance();
    SummaryData& summary = game.summaryData;
    // Each draw type starts from zero, so one that the save leaves out doesn't keep the numbers of
    // an earlier save. The entries of the save have to come after this, or they would be wiped
    // again.
    for (const DrawTypeTemplate& row : DrawTypeTemplate::all()) summary.initLotteryFreeTimes(row.id(), row.tag2, 0);
    forEachId(save.find("draw_status"), [&](int type, const Json& state) {
        summary.initLotteryFreeTimes(type, state.getInt("free"), endOfWait(state));
    });
    summary.initInterstitialTimes();
    forEachId(save.find("negative_draw_status"), [&](int placement, const Json& state) {
        summary.setInterstitialTimes(placement, state.getInt("free"), endOfWait(state));
    });

    // Without this member the wheel and the store refreshes stay as they are. The save numbers the
    // places differently from the table: the wheel is "100" here and "1" there, the store "0" here
    // and "2" there.
    if (const Json* videos = save.find("ads_draw_status")) {
        readPrizeWheel(videos->find("100"));
        const Json* store = videos->find("0");
        game.mysteryShopData.adsRefreshTimes =
            store ? store->getInt("left_daily_times") : AdsLotteryHelper::getDailyLimitTimes("2");
    }
}

void save::readPasses(const Json& save)
{
    SummaryData& summary = GameManager::getInstance()->summaryData;
    // Comes before the early return, so that it happens for a save without passes too.
    summary.refreshTaskData();
    const Json* passes = save.find("sd_status");
    if (!passes) return;
    summary.freePassCd = passes->getInt("cd");
    summary.freePassPeriod = passes->getInt("period");
    // The cooldown counts from the moment it was read, so this has to be stored together with
    // freePassCd.
    summary.freePassSystemTime = static_cast<int>(Clock::uptime());

    // Only of levels that have passes at all.
    const auto read = [&](const char* member, std::map<int, int>& counts) {
        // Using find instead of the index operator keeps levels that the map lacks from being
        // added. A level that the save leaves out keeps its count.
        forEachId(passes->find(member), [&](int level, const Json& count) {
            if (const auto known = counts.find(level); known != counts.end()) known->second = count.asInt();
        });
    };
    read("times", summary.taskFreePassTimes);
    read("BuyTimes", summary.taskBuyPassTimes);
}
