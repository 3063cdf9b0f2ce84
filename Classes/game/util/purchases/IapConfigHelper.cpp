/*
 * Answers questions about the store's offers straight from the config tables, without keeping any
 * state. Lists and reverse lookups scan whole tables, while the other getters read the one row of
 * an id. Some values are translated on the way: price types into item ids, cooldowns into seconds,
 * picture names into file names.
 */
#include "Classes/game/util/purchases/IapConfigHelper.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "config/tables/Purchases.h"

#include <algorithm>

std::vector<int> IapConfigHelper::getIapItemList(int page)
{
    // A bit in the offer's Platform: 2 and 3 pass the test below, 1 doesn't.
    constexpr int ThisPlatform = 2;
    // Any page other than Diamonds is taken as the special one.
    const std::string_view name = page == Diamonds ? "diamond" : "special";
    std::vector<int> offers;
    for (const IAPTemplate& offer : IAPTemplate::all())
        if (offer.Page == name && (offer.Platform & ThisPlatform) != 0) offers.push_back(offer.id());
    return offers;
}

int IapConfigHelper::getIapItemIdByAppStoreId(const std::string& productId)
{
    if (productId.empty()) return 0; // as offers have it that aren't sold for money
    // Offers go first: the first one with this product wins over packages and coupons.
    for (const IAPTemplate& offer : IAPTemplate::all())
        if (offer.IapId == productId) return offer.id();
    // Several packages may share a product, and the highest id wins: of 12 and 30 it is 30.
    // Coupons are looked at when no package matches, and the same rule picks among their packages.
    int found = 0;
    for (const PackageTemplate& package : PackageTemplate::all())
        if (package.IapId1 == productId) found = std::max(found, package.id());
    if (found > 0) return found;
    for (const CouponTemplate& coupon : CouponTemplate::all())
        if (coupon.iapId == productId) found = std::max(found, coupon.packId);
    return found;
}

int IapConfigHelper::getSelectedIapConfigIdByMoneyId(int itemId)
{
    // 0 stands for "none yet", so the first match is taken whatever its id; after that only a
    // lower id replaces it.
    int smallest = 0;
    for (const IAPTemplate& offer : IAPTemplate::all())
        if (offer.ItemId == itemId && (smallest == 0 || offer.id() < smallest)) smallest = offer.id();
    return smallest;
}

ItemCount IapConfigHelper::getIapItemReward(int id)
{
    const IAPTemplate& offer = IAPTemplate::get(id);
    return {offer.ItemId, offer.ItemNum};
}

ItemCount IapConfigHelper::getIapItemBonus(int id)
{
    const IAPTemplate& offer = IAPTemplate::get(id);
    return {offer.BonusId, offer.BonusNum};
}

ItemCount IapConfigHelper::getIapItemPriceInfo(int id)
{
    enum PriceType { Nothing, Gold, Diamonds };
    const IAPTemplate& offer = IAPTemplate::get(id);
    switch (offer.PriceType) {
    case Nothing:
        return {};
    case Gold:
        return {ItemId::Gold, offer.Price};
    case Diamonds:
        return {ItemId::Diamonds, offer.Price};
    default:
        // Any other type is itself the id of the item to pay with.
        return {offer.PriceType, offer.Price};
    }
}

std::string IapConfigHelper::getIapItemAppStoreId(int id) { return IAPTemplate::get(id).IapId; }
int IapConfigHelper::getIapItemFreeTimes(int id) { return IAPTemplate::get(id).FreeTimes; }
int IapConfigHelper::getIapItemLimitTimes(int id) { return IAPTemplate::get(id).LimitTimes; }

IapConfigHelper::Cooldown IapConfigHelper::getIapCooldownInfo(int id)
{
    const IAPTemplate& offer = IAPTemplate::get(id);
    // The table counts in minutes: 30 becomes 1800 seconds.
    return {offer.CDType, offer.CDNum * 60};
}

std::string IapConfigHelper::getIapItemPage(int id) { return IAPTemplate::get(id).Page; }
int IapConfigHelper::getIapItemArrange(int id) { return IAPTemplate::get(id).arrange; }
std::string IapConfigHelper::getIapItemName(int id) { return IAPTemplate::get(id).ItemName; }
std::string IapConfigHelper::getIapItemBonusDespcription(int id) { return IAPTemplate::get(id).BonusName; }
std::string IapConfigHelper::getIapItemDiscountDescription(int id) { return IAPTemplate::get(id).Discount; }
// The table holds text here; any other spelling, such as "true", counts as no.
bool IapConfigHelper::isShowRewardNum(int id) { return IAPTemplate::get(id).Show == "TRUE"; }
std::string IapConfigHelper::getIapItemIconFilename(int id) { return IAPTemplate::get(id).Icon + ".png"; }

std::string IapConfigHelper::getIapItemImageFilename(int id)
{
    const IAPTemplate& offer = IAPTemplate::get(id);
    return offer.Model.empty() ? ItemDataManager::getItemModelFile(offer.ItemId) : offer.Model + ".png";
}
