/*
 * Builds a gift package from its table row and works out whether it is open, how often it was
 * bought and what pays for it. The row's StartTime decides between a package with a fixed start
 * and one that waits for a level. Times are compared with the server's clock. The count of
 * purchases is renewed when somebody asks for it, not by a timer, so reading it can change the
 * object.
 */
#include "Classes/game/util/purchases/IapGiftPackageItem.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapGiftPackageHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Purchases.h"

#include <algorithm>

namespace {

constexpr int Hour = 3600, Day = 24 * Hour;
constexpr int LastLevelId = 1'000'000'000; // above it a start is a config time

// An empty name stays empty, so that a missing picture can be told from a file name.
std::string picture(const std::string& name) { return name.empty() ? name : name + ".png"; }

// How long a count of purchases lasts; 0 for ever.
int windowOf(int limitType)
{
    switch (limitType) {
    case IapGiftPackageItem::EachDay:
        return Day;
    case IapGiftPackageItem::EachWeek:
        return 7 * Day;
    case IapGiftPackageItem::EachSeason:
        return 210 * Day;
    default:
        return 0;
    }
}

} // namespace

IapGiftPackageItem::IapGiftPackageItem(const PackageTemplate& row)
    : id(row.id()), packageClass(row.Class), rewardItems(IapGiftPackageHelper::getGiftPackageRewardItems(row)),
      taskId(row.TaskID), contribution(row.contribution), iapId1(row.IapId1), iapId2(row.IapId2),
      priceType(row.PriceType), price(row.Price), originalPrice(static_cast<int>(row.Original)),
      topLeftType(row.TopLeftType), topLeftText(row.TopLeftText), packageName(row.PackageName), text(row.Text),
      iconFile(row.Icon + ".png"), modelFile(picture(row.Model)), bannerFile(picture(row.Banner)), type(row.Type),
      tagType(PackageTagType(row.page)), taskStart(row.TaskStart), arrange(row.arrange), popup(row.Popup),
      popupUIType(row.PopupUIType), openDuration(row.OpenTime * Hour), limitType(row.LimitType),
      limitTimes(row.LimitTimes)
{
    for (const std::string_view icon : row.PopupIconRun())
        if (!icon.empty()) popupIcons.emplace_back(icon);
    // One column serves two purposes: a StartTime of 1200 means level 1200, and startTime stays 0
    // until the package is activated.
    if (row.StartTime > LastLevelId) {
        startTime = static_cast<int>(TextHelper::configTimeToUTCTime(row.StartTime));
    } else {
        openType = ForLevel;
        openTaskId = row.StartTime;
    }
}

bool IapGiftPackageItem::isOpen() const
{
    const int now = ScheduleManager::getServerTime();
    if (openType == Timed && now <= startTime) return false;
    // Either a start time or enough progress opens a level's package.
    if (openType == ForLevel && startTime == 0 && openTaskProgress < openTaskTimes) return false;
    // Opened at 1000 for 3600 seconds, it is last open at 4599.
    return openDuration == 0 || now < startTime + openDuration;
}

int IapGiftPackageItem::getCooldownTime() const
{
    return openDuration == 0 ? 0 : startTime + openDuration - ScheduleManager::getServerTime();
}

int IapGiftPackageItem::getBuyedCount()
{
    const int window = windowOf(limitType), now = ScheduleManager::getServerTime();
    // Past this line the refresh time isn't later than now, which std::clamp needs of its bounds.
    if (window == 0 || now < buyedCountRefreshTime) return buyedCount;
    // The first window begins with the package, and each ends where the next one begins.
    const int lastEnd = std::clamp(startTime, buyedCountRefreshTime, now);
    // Skips windows that went by unseen. With a window of 86400, a last end of 1000 and now at
    // 201000, two whole windows have passed, so the third end is taken: 260200. The result is
    // always later than now.
    buyedCountRefreshTime = lastEnd + ((now - lastEnd) / window + 1) * window;
    return buyedCount = 0;
}

int IapGiftPackageItem::getRefreshCountCooldownTime()
{
    if (windowOf(limitType) == 0) return 0;
    // Called for its side effect: it moves a refresh time that has passed into the future.
    getBuyedCount();
    return buyedCountRefreshTime - ScheduleManager::getServerTime();
}

void IapGiftPackageItem::setBuyedCountDataByServer(int timesLeft, int refreshIn)
{
    // A limit of 5 with 2 left means 3 were bought. More left than the limit counts as none
    // bought.
    buyedCount = std::max(0, limitTimes - timesLeft);
    buyedCountRefreshTime = ScheduleManager::getServerTime() + refreshIn;
}

int IapGiftPackageItem::getCurrencyId() const
{
    switch (priceType) {
    case Gold:
        return ItemId::Gold;
    case Diamonds:
        return ItemId::Diamonds;
    case Trophies:
        return ItemId::Trophies;
    case HeartValue:
        return ItemId::HeartValue;
    default:
        return 0;
    }
}

bool IapGiftPackageItem::isBatchBuy() const
{
    constexpr int ManyTimes = 5;
    // Besides the price in diamonds, it takes at most one kind of item and a limit of at least
    // five, or none.
    return priceType == Diamonds && packageClass != RandomBox && rewardItems.size() <= 1 &&
           (limitType == Unlimited || limitTimes >= ManyTimes);
}
