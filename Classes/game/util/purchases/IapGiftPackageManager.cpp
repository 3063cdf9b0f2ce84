/*
 * Owns the gift packages on sale and picks out those to show. initWithPackageTemplateConfig has to
 * run first: it fills packages_, indexes the packages that wait for a level in levelPackages_, and
 * adds the conditions for activating them. Results of a level go to addTaskIapGiftPkgPlane, which
 * starts the package's time once enough have gathered; the queries then find it open. They hand
 * out pointers into packages_, which end with clearGiftPkgData.
 */
#include "Classes/game/util/purchases/IapGiftPackageManager.h"

#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/Bargains.h"
#include "config/tables/Levels.h"
#include "config/tables/Purchases.h"
#include "engine/core/Lookup.h"

#include <algorithm>
#include <tuple>

using namespace engine;

namespace {

// Higher ones first.
void sortAsShown(IapGiftPackageManager::Packages& packages)
{
    // Ids settle ties, so the order is the same each time: (arrange 5, id 12) comes before (5,
    // 10), and that before (3, 40).
    std::ranges::sort(packages, std::greater(),
                      [](const IapGiftPackageItem* package) { return std::tuple(package->arrange, package->id); });
}

} // namespace

void IapGiftPackageManager::initWithPackageTemplateConfig()
{
    // try_emplace leaves existing entries alone, so without clearing, old prices and counts would
    // survive a reload.
    clearGiftPkgData();
    for (const PackageTemplate& row : PackageTemplate::all()) {
        if (!row.Show) continue;
        const auto [place, isNew] = packages_.try_emplace(row.id(), row);
        IapGiftPackageItem& package = place->second;
        // If several packages wait for the same level, the first in the table gets it.
        if (isNew && package.openType == IapGiftPackageItem::ForLevel)
            levelPackages_.try_emplace(package.openTaskId, &package);
    }
    for (const LevelSuggestionTemplate& row : LevelSuggestionTemplate::all()) {
        // Relies on the index built above; the row's id is the level. Rows for levels without a
        // package on sale are skipped.
        IapGiftPackageItem* package = row.package > 0 ? getIapTaskGiftPkgItemByTaskId(row.id()) : nullptr;
        if (!package) continue;
        package->openTaskTimes = row.times;
        package->openTaskRank = stringToScoreRank(row.rankType);
    }
}

void IapGiftPackageManager::clearGiftPkgData()
{
    // These point into packages_, so they go before what they point to.
    levelPackages_.clear();
    packages_.clear();
}

IapGiftPackageItem* IapGiftPackageManager::getIapGiftPkgItemById(int id) { return lookUp(packages_, id); }

IapGiftPackageItem* IapGiftPackageManager::getIapTaskGiftPkgItemByTaskId(int levelId)
{
    return valueOr(levelPackages_, levelId);
}

void IapGiftPackageManager::setBargain(int outfit, int tokens)
{
    const DiscountTemplate* row = DiscountTemplate::find(outfit);
    IapGiftPackageItem* package = row ? getIapGiftPkgItemById(row->PackageId) : nullptr;
    if (!package) return;
    // A discount of 30 shows the old price and "-30%". With 0 the old price and the badge are
    // switched off again, so the call can be repeated as tokens change.
    const int discount = bargainedDiscount(*row, tokens);
    package->price = bargainedPrice(*row, tokens);
    package->originalPrice = discount == 0 ? 0 : row->Price;
    package->topLeftType = discount != 0;
    package->topLeftText = "-" + std::to_string(discount) + "%";
}

// --- packages that are open ---

IapGiftPackageManager::Packages IapGiftPackageManager::getOpenedGiftPkgItems(bool sorted)
{
    Packages open;
    for (auto& [id, package] : packages_)
        if (package.isOpen()) open.push_back(&package);
    if (sorted) sortAsShown(open);
    return open;
}

IapGiftPackageManager::Packages IapGiftPackageManager::getOpenedGiftPkgItems(bool sorted, bool onPageTwo)
{
    Packages open = getOpenedGiftPkgItems(sorted);
    // True keeps the packages tagged Limited, false keeps all the others.
    std::erase_if(open, [onPageTwo](const IapGiftPackageItem* package) {
        return (package->tagType == PackageTagType::Limited) != onPageTwo;
    });
    return open;
}

IapGiftPackageManager::Packages IapGiftPackageManager::getOpenedGiftPkgItemsByTagType(PackageTagType tag, bool sorted)
{
    Packages open = getOpenedGiftPkgItems(sorted);
    std::erase_if(open, [tag](const IapGiftPackageItem* package) {
        // Besides the wrong tab, this drops packages whose taskStart the player hasn't passed yet.
        return package->tagType != tag || !GameManager::getInstance()->isPassChapterTask(package->taskStart);
    });
    return open;
}

IapGiftPackageManager::Packages IapGiftPackageManager::getOpenedGiftPkgItemsByRewardId(int itemId, bool sorted)
{
    Packages open = getOpenedGiftPkgItems(sorted);
    std::erase_if(open, [itemId](const IapGiftPackageItem* package) {
        return std::ranges::find(package->rewardItems, itemId, &ItemCount::itemId) == package->rewardItems.end();
    });
    // Groups by tab, Clothes first. The sort must be stable to keep the order of sortAsShown
    // within each tab.
    if (sorted) std::ranges::stable_sort(open, {}, &IapGiftPackageItem::tagType);
    return open;
}

IapGiftPackageManager::Packages IapGiftPackageManager::getOpenTaskGiftPkg()
{
    Packages open;
    for (const auto& [level, package] : levelPackages_)
        if (package->isOpen() && package->isHavaBuyCount()) open.push_back(package);
    return open;
}

bool IapGiftPackageManager::hasFreePkg()
{
    // The entry can't be const, because isHavaBuyCount may begin a new count.
    return std::ranges::any_of(packages_, [](auto& entry) {
        IapGiftPackageItem& package = entry.second;
        return package.priceType == IapGiftPackageItem::Free && package.isHavaBuyCount() && package.isOpen();
    });
}

// --- packages for levels ---

IapGiftPackageItem* IapGiftPackageManager::getOfferedTaskGiftPkg(int levelId)
{
    IapGiftPackageItem* package = getIapTaskGiftPkgItemByTaskId(levelId);
    return package && package->isOpen() && package->isHavaBuyCount() ? package : nullptr;
}

bool IapGiftPackageManager::addTaskIapGiftPkgPlane(int levelId, int amount, ScoreRank rank)
{
    IapGiftPackageItem* package = getIapTaskGiftPkgItemByTaskId(levelId);
    // startTime stays set after the package closes, so it is activated once and later results no
    // longer count. A rank above openTaskRank doesn't count either.
    if (!package || package->isOpen() || package->startTime != 0 || package->openTaskRank < rank) return false;
    package->openTaskProgress += amount;
    // With openTaskTimes at 3 and an amount of 1 each time, the third result gets past this line,
    // and the opening time runs from that moment.
    if (package->openTaskProgress < package->openTaskTimes) return false;
    package->buyedCount = 0;
    package->startTime = ScheduleManager::getServerTime();
    return true;
}

std::optional<int> IapGiftPackageManager::isActivateTaskGiftPush(int levelId)
{
    constexpr int AfterLevel = 1;
    for (const PackagePopupTemplate& row : PackagePopupTemplate::all()) {
        if (row.type != AfterLevel || row.levelPara != levelId) continue;
        IapGiftPackageItem* package = getIapGiftPkgItemById(row.packageId);
        // A package that can't be had ends the search, even if later rows name the same level. One
        // for which isShowGiftPkgPopup is true merely passes the turn to the next row.
        if (!package || !package->isOpen() || !package->isHavaBuyCount()) return std::nullopt;
        if (!DataManager::getInstance()->isShowGiftPkgPopup(row.packageId)) return row.packageId;
    }
    return std::nullopt;
}

int IapGiftPackageManager::getPkgGuaranteedTimes(int id) const { return valueOr(guaranteed_, id); }
