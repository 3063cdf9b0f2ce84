// Free draws, advertisements, passes for levels, and what the purchase store sells.
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Draws.h"
#include "config/tables/Shops.h"
#include "engine/core/Clock.h"

using namespace engine;

namespace {

// No wait, or its end.
int endOfWait(const Json& entry)
{
    // Zero or less comes back unchanged, so a caller sees 0 when there is nothing to wait for,
    // while 90 seconds become the result of timeAfter(90).
    const int seconds = bounded::amount(entry.getInt("cd"));
    return seconds > 0 ? save::timeAfter(seconds) : seconds;
}

// Null is a valid argument: the save knows nothing of the wheel, which then gets the limits the
// helper has for "1", no daily wait and the first prizes.
void readPrizeWheel(const Json* wheel)
{
    constexpr int FirstPrizes = 101;
    GameManager& game = *GameManager::getInstance();
    AdsDrawStatus& status = game.summaryData.adsDrawStatus;
    if (!wheel) {
        status.playTimes = AdsLotteryHelper::getOneTimePlayTimes("1");
        status.dailyTimes = AdsLotteryHelper::getDailyLimitTimes("1");
        status.nextDailyTime = 0;
        game.summaryData.spinDropId = FirstPrizes;
        return;
    }
    status.playTimes = bounded::amount(wheel->getInt("left_cont_times"));
    // nextPlayTime is written only for a positive wait, whereas nextDailyTime below is written
    // either way, with 0 for no wait.
    if (const int wait = wheel->getInt("cont_cd"); wait > 0) status.nextPlayTime = save::timeAfter(wait);
    status.dailyTimes = bounded::amount(wheel->getInt("left_daily_times"));
    const int wait = wheel->getInt("daily_cd");
    status.nextDailyTime = wait > 0 ? save::timeAfter(wait) : 0;
    game.summaryData.spinDropId = wheel->getInt("next_pack_id");
}

// --- the purchase store ---

void readOffers(const Json* status)
{
    // Without a status nothing is stored, and the countdown isn't started either.
    if (!status) return;
    IapCooldownManager& offers = *IapCooldownManager::getInstance();
    // getfree takes precedence, daily_limit is looked at only without it, and an offer with
    // neither is passed over.
    save::forEachId(*status, [&offers](int id, const Json& offer) {
        if (const Json* free = offer.find("getfree"))
            offers.setIapCooldownInfoFromServer(id, IapCooldownManager::FreeClaims,
                                                bounded::amount(free->getInt("free")),
                                                bounded::amount(free->getInt("cd")));
        else if (const Json* daily = offer.find("daily_limit"))
            offers.setIapCooldownInfoFromServer(id, IapCooldownManager::Purchases,
                                                bounded::amount(daily->getInt("limit")),
                                                bounded::amount(daily->getInt("cd")));
    });
    offers.startCooldownUpdate();
}

// Lays the server's numbers over the configured packages, so the configuration has to be loaded
// first. Where a lookup by id gives null, the entry is skipped.
void readPackages(const Json& save)
{
    IapGiftPackageManager& packages = *IapGiftPackageManager::getInstance();
    packages.initWithPackageTemplateConfig();
    // The outfits of the bargain have no other discount than what players have reached.
    for (const DiscountTemplate& row : DiscountTemplate::all())
        if (IapGiftPackageItem* package = packages.getIapGiftPkgItemById(row.PackageId)) {
            package->originalPrice = 0;
            package->topLeftType = false;
        }
    save::forEachId(save.get("activity_all_bargain"), [&packages](int outfit, const Json& tokens) {
        packages.setBargain(outfit, bounded::amount(tokens.asInt()));
    });

    save::forEachId(save.get("gift_active"), [&packages](int id, const Json& time) {
        if (IapGiftPackageItem* package = packages.getIapGiftPkgItemById(id))
            package->startTime = bounded::time(time.asInt());
    });
    save::forEachId(save.get("gift_status"), [&packages](int id, const Json& status) {
        if (IapGiftPackageItem* package = packages.getIapGiftPkgItemById(id))
            package->setBuyedCountDataByServer(bounded::amount(status.getInt("times")),
                                               bounded::amount(status.getInt("cd")));
    });
    // The loop sets only the packages that the save names; without this, counts from an earlier
    // save would stay for the others.
    packages.clearPkgGuaranteedTimes();
    save::forEachId(save.get("package_guaranteed"), [&packages](int id, const Json& count) {
        packages.setPkgGuaranteedTimes(id, bounded::amount(count.asInt()));
    });
}

} // namespace

// Touches only the pools that the reply names, so it can take a whole save, as from readDraws, or
// a reply with little more than draw_status.
void save::readFreeDraws(const Json& reply)
{
    forEachId(reply.get("draw_status"), [](int pool, const Json& state) {
        GameManager::getInstance()->summaryData.initLotteryFreeTimes(pool, bounded::amount(state.getInt("free")),
                                                                     endOfWait(state));
    });
}

void save::readDraws(const Json& save)
{
    GameManager& game = *GameManager::getInstance();
    SummaryData& summary = game.summaryData;
    // Each draw type starts with the number in its table row and no wait, then the save overwrites
    // the pools it names. In the opposite order these defaults would wipe out the server's counts.
    for (const DrawTypeTemplate& row : DrawTypeTemplate::all()) summary.initLotteryFreeTimes(row.id(), row.tag2, 0);
    readFreeDraws(save);
    summary.initInterstitialTimes();
    forEachId(save.get("negative_draw_status"), [&](int placement, const Json& state) {
        summary.setInterstitialTimes(placement, bounded::amount(state.getInt("free")), endOfWait(state));
    });

    // Absence means two things here: without ads_draw_status the wheel and the store keep their
    // values, but if it is there and lacks "100" or "0", that one falls back to its defaults.
    if (const Json* videos = save.find("ads_draw_status")) {
        readPrizeWheel(videos->find("100"));
        const Json* store = videos->find("0");
        game.mysteryShopData.adsRefreshTimes =
            store ? bounded::amount(store->getInt("left_daily_times")) : AdsLotteryHelper::getDailyLimitTimes("2");
    }
}

void save::readPasses(const Json& save)
{
    SummaryData& summary = GameManager::getInstance()->summaryData;
    // Stands before the early return, so it also happens for a save without sd_status.
    summary.refreshTaskData();
    const Json* passes = save.find("sd_status");
    if (!passes) return;
    summary.freePassCd = bounded::amount(passes->getInt("cd"));
    summary.freePassPeriod = bounded::amount(passes->getInt("period"));
    // The wait is a number of seconds, not a moment, so the uptime at reading is kept beside it:
    // 600 seconds read at uptime 1000 have 500 left at 1100.
    summary.freePassSystemTime = static_cast<int>(Clock::uptime());

    // Only of levels that have passes at all.
    const auto read = [&](const char* member, std::map<int, int>& counts) {
        forEachId(passes->get(member), [&](int level, const Json& count) {
            // Looks the level up with find, as [] would insert levels that the map doesn't have.
            if (const auto known = counts.find(level); known != counts.end())
                known->second = bounded::amount(count.asInt());
        });
    };
    read("times", summary.taskFreePassTimes);
    read("BuyTimes", summary.taskBuyPassTimes);
}

void save::readPurchases(const Json& save)
{
    readOffers(save.find("mall_status"));
    readPackages(save);
    // A save without this member leaves the state as it is.
    if (save.find("first_cash_reward")) FirstChargeModel::getInstance()->state = save.getInt("first_cash_reward");
}
