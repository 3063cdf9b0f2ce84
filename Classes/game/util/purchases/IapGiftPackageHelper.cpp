/*
 * Turns table rows of gift packages into lists of what they contain or show.
 */
#include "Classes/game/util/purchases/IapGiftPackageHelper.h"

#include "config/tables/Purchases.h"

std::vector<ItemCount> IapGiftPackageHelper::getGiftPackageRewardItems(const PackageTemplate& row)
{
    return itemsOf(row.ItemIdRun(), row.ItemNumRun());
}

std::vector<ItemCount> IapGiftPackageHelper::getGiftPackageRewardItems(int packageId)
{
    return getGiftPackageRewardItems(PackageTemplate::get(packageId));
}

std::vector<IapGiftPackageHelper::Part> IapGiftPackageHelper::getGiftPackageRewardItems(const PackageViewTemplate& row)
{
    std::vector<Part> parts;
    int place = 0;
    for (const int item : row.partRun()) {
        ++place;
        // Empty places are skipped but still counted: 5, 0, 7 gives item 5 at place 1 and item 7
        // at place 3.
        if (item > 0) parts.push_back({item, place});
    }
    return parts;
}
