/*
 * Turns a package's times, limits, prices and random box contents into strings and counts for
 * display. The methods are static and keep no state: each works from the package it is given, with
 * translated words from TextHelper, store prices from IapManager and box contents from
 * ItemDataManager. An empty optional means that the package has no such line at all, while an
 * empty string is a line without words.
 */
#include "Classes/game/scene/purchases/IapPackageItem.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/TextHelper.h"

#include <algorithm>

namespace {

constexpr int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

// Days and hours, or hours and minutes.
std::string twoUnits(int seconds, bool withZero)
{
    // From one day on the units are days and hours, below that hours and minutes, and the rest is
    // cut off, not rounded: 183600 seconds give 2 and 3, 7500 seconds give 2 and 5.
    const bool isLong = seconds >= Day;
    const int large = seconds / (isLong ? Day : Hour), small = isLong ? seconds % Day / Hour : seconds % Hour / Minute;
    const std::string first = std::to_string(large) + TextHelper::translateEntryById(isLong ? "1803" : "1804");
    // For 18000 seconds this leaves five hours alone; withZero adds the 0 minutes.
    if (small == 0 && !withZero) return first;
    return first + ' ' + std::to_string(small) + TextHelper::translateEntryById(isLong ? "1804" : "1805");
}

const char* limitText(int limitType)
{
    switch (limitType) {
    case IapGiftPackageItem::ForEver:
        return "1220";
    case IapGiftPackageItem::EachDay:
        return "1202";
    case IapGiftPackageItem::EachWeek:
        return "1219";
    case IapGiftPackageItem::EachSeason:
        return "1226";
    default:
        return "";
    }
}

// Both cooldown methods ask this, so they agree on which packages have a countdown. A duration of
// 0 stands for a package that doesn't close.
bool isCountingDown(const IapGiftPackageItem& package) { return package.isOpen() && package.openDuration != 0; }

const BoxItem* boxOf(const IapGiftPackageItem& package)
{
    // The first reward is taken to be the box and later ones are ignored. The test for an empty
    // list must come before front().
    if (package.packageClass != IapGiftPackageItem::RandomBox || package.rewardItems.empty()) return nullptr;
    return ItemDataManager::getInstance()->getBoxItemById(package.rewardItems.front().itemId);
}

int countPieces(const IapGiftPackageItem& package, bool onlyOwned)
{
    const BoxItem* box = boxOf(package);
    if (!box) return 0;
    // Entries are counted, not distinct ids, so an id listed twice adds two to the total and, if
    // owned, two to the owned number.
    return static_cast<int>(std::ranges::count_if(box->drops, [onlyOwned](const ItemCount& content) {
        const int id = content.itemId;
        // Drops of other kinds stay out of both counts; otherwise the owned number might never
        // reach the total.
        return (isDressItem(id) || isRecipe(id) || isRoomBackground(id)) && (!onlyOwned || owns(id));
    }));
}

} // namespace

// --- times and limits ---

std::string IapPackageItem::getCdToStr(int seconds) { return seconds < 0 ? "" : twoUnits(seconds, false); }

std::optional<std::string> IapPackageItem::getCooldownStr(const IapGiftPackageItem& package)
{
    if (!isCountingDown(package)) return std::nullopt;
    return TextHelper::fillIn("1218", {{"<surplus_time>", getCdToStr(package.getCooldownTime())}});
}

std::string IapPackageItem::getCooldownStrByItem(const IapGiftPackageItem& package)
{
    return isCountingDown(package) ? getCdToStr(package.getCooldownTime()) : "";
}

std::optional<std::string> IapPackageItem::getLimitCountStr(IapGiftPackageItem& package)
{
    if (package.limitType == IapGiftPackageItem::Unlimited) return std::nullopt;
    // Held at 0, so 5 purchases against a limit of 3 don't show as -2.
    const int left = std::max(0, package.limitTimes - package.getBuyedCount());
    // A lifetime limit stays here even with none left, because there is no refresh to wait for.
    if (left > 0 || package.limitType == IapGiftPackageItem::ForEver)
        return TextHelper::fillIn(limitText(package.limitType), {{"<surplus_num>", std::to_string(left)},
                                                                 {"<total_num>", std::to_string(package.limitTimes)}});
    const int wait = package.getRefreshCountCooldownTime();
    return wait > 0 ? TextHelper::translateEntryById("1455") + twoUnits(wait, true) : "";
}

// --- prices ---

std::string IapPackageItem::getNewPriceStr(const IapGiftPackageItem& package)
{
    if (package.priceType != IapGiftPackageItem::RealMoney) return std::to_string(package.price);
    return IapManager::getInstance()->getIapItemPrice(package.id);
}

std::optional<std::string> IapPackageItem::getOldPriceStr(const IapGiftPackageItem& package)
{
    if (package.originalPrice == 0) return std::nullopt;
    // Free packages go with real money here, unlike in getNewPriceStr(), where they show their
    // plain number.
    if (package.priceType == IapGiftPackageItem::RealMoney || package.priceType == IapGiftPackageItem::Free)
        return IapManager::getInstance()->getIapItemOldPrice(package.id);
    return std::to_string(package.originalPrice);
}

// --- random boxes ---

int IapPackageItem::getRandomBoxGuaranteedNum(const IapGiftPackageItem& package)
{
    const BoxItem* box = boxOf(package);
    return box ? box->dropIdPara : 0;
}

int IapPackageItem::getRandomBoxAllNum(const IapGiftPackageItem& package) { return countPieces(package, false); }
int IapPackageItem::getRandomBoxCollectedNum(const IapGiftPackageItem& package) { return countPieces(package, true); }
