/*
 * Answers questions about draws by reading the config tables anew on each call; nothing is kept in
 * between. A draw type is both the key of a row in DrawTypeTemplate and the dropID under which
 * collection entries and packages are found. The two grouped collection lists share one scan and
 * differ only in the test that they hand to it. For packages the calls build on each other: the
 * item list gives the highest star, the star gives the order, and the order sorts the list.
 */
#include "Classes/game/util/draws/LotteryConfigHelper.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Draws.h"
#include "config/tables/Items.h"

#include <algorithm>
#include <map>
#include <tuple>

namespace {

// Collects the entries of one draw that pass the test. The map puts the groups in ascending order
// of their ids, while the entries within a group keep the order of the table. A group without a
// passing entry doesn't appear at all.
template <class Test>
std::vector<LotteryConfigHelper::CollectionGroup> groupsOf(int drawType, Test test)
{
    std::map<int, std::vector<int>> groups;
    for (const DrawCollectionTemplate& entry : DrawCollectionTemplate::all())
        if (entry.dropID == drawType && test(entry)) groups[entry.groupID].push_back(entry.id());
    std::vector<LotteryConfigHelper::CollectionGroup> list;
    for (auto& [group, entries] : groups) list.push_back({group, std::move(entries)});
    return list;
}

} // namespace

ItemCount LotteryConfigHelper::getLotteryPrice(int drawType, bool tenfold)
{
    const DrawTypeTemplate& draw = DrawTypeTemplate::get(drawType);
    // The tenfold price is a column of its own, so it need not be ten times the single one.
    const int price = tenfold ? draw.cost10 : draw.cost1;
    switch (draw.type) {
    case 1:
        return {ItemId::Gold, price};
    case 2:
        return {ItemId::Diamonds, price};
    case 3:
        return {draw.TikectId, price};
    // An unknown type still gives the amount, but with item id 0.
    default:
        return {0, price};
    }
}

int LotteryConfigHelper::getLotteryDiscount1(int drawType) { return DrawTypeTemplate::get(drawType).discount1; }

int LotteryConfigHelper::getLotteryDiscount10(int drawType) { return DrawTypeTemplate::get(drawType).discount10; }

int LotteryConfigHelper::getLotteryCardId(int drawType) { return DrawTypeTemplate::get(drawType).TikectId; }

ItemCount LotteryConfigHelper::getLotteryToken(int drawType)
{
    const DrawTypeTemplate& draw = DrawTypeTemplate::get(drawType);
    return {draw.TokenId, draw.TokenNum};
}

LotteryConfigHelper::Pictures LotteryConfigHelper::getLotteryAdsImgPath(int drawType)
{
    const DrawTypeTemplate& draw = DrawTypeTemplate::get(drawType);
    return {draw.ImgNormal, draw.ImgLimit};
}

LotteryConfigHelper::CollectionCount LotteryConfigHelper::getLotteryCollectionCount(int drawType, bool limited)
{
    CollectionCount count;
    for (const DrawCollectionTemplate& entry : DrawCollectionTemplate::all()) {
        // Counts either the limited entries or the others; a total of both takes two calls.
        if (entry.dropID != drawType || entry.limit != limited) continue;
        ++count.total;
        if (owns(entry.itemID)) ++count.owned;
    }
    return count;
}

bool LotteryConfigHelper::haveLimitLotteryCollections(int drawType)
{
    return getLotteryCollectionCount(drawType, true).total > 0;
}

std::vector<LotteryConfigHelper::CollectionGroup> LotteryConfigHelper::getLotteryCollectionItemsByType(int drawType)
{
    return groupsOf(drawType, [](const auto&) { return true; });
}

std::vector<LotteryConfigHelper::CollectionGroup>
LotteryConfigHelper::getLotteryCollectionItemsByTypeWithLimit(int drawType, bool limited)
{
    return groupsOf(drawType, [limited](const auto& entry) { return entry.limit == limited; });
}

std::vector<int> LotteryConfigHelper::getExclusiveItemListInLottery(int packageId)
{
    const auto* package = DressDrawTemplate::find(packageId);
    std::vector<int> items;
    // An unknown package has no items, which getPackageMaxStar then turns into its lowest answer,
    // 1.
    if (!package) return items;
    for (const DropTemplate& drop : DropTemplate::all())
        if (drop.dropID == package->itemID) items.push_back(drop.itemID);
    return items;
}

int LotteryConfigHelper::getPackageMaxStar(int packageId)
{
    int star = 1;
    for (const int item : getExclusiveItemListInLottery(packageId))
        star = std::max(star, GameQuestions::get().itemStar(item));
    return star;
}

bool LotteryConfigHelper::comparePackage(int one, int other)
{
    // The negated star puts high stars first, and equal stars fall back on the lower id. Packages
    // 3 with 4 stars, 7 with 5 and 9 with 5 come out as 7, 9, 3. Each comparison scans the drop
    // table for both packages.
    return std::tuple(-getPackageMaxStar(one), one) < std::tuple(-getPackageMaxStar(other), other);
}

std::vector<int> LotteryConfigHelper::getLotteryExclusivePackageList(int drawType)
{
    std::vector<int> packages;
    for (const DressDrawTemplate& package : DressDrawTemplate::all())
        if (package.dropID == drawType && package.Collection) packages.push_back(package.id());
    std::ranges::sort(packages, comparePackage);
    return packages;
}
