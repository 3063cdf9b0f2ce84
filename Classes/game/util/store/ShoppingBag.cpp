/*
 * Holds the lines of each shop in a map and enters each bag in a common list, so that a purchase
 * can be taken out of all of them. Stored lines come back through restore, which ends in reprice,
 * since prices and ownership may have changed in between.
 */
#include "Classes/game/util/store/ShoppingBag.h"

#include "Classes/game/scene/SceneManager.h"

#include <algorithm>

namespace {

// The constructor enters a bag and the destructor strikes it out, so no pointer here outlives its
// bag.
std::vector<ShoppingBag*> bags;

// Takes one line at most: of two equal pieces, buying one leaves the other.
void removeFirst(auto& lines, int itemId)
{
    const auto line = std::ranges::find(lines, itemId, [](const auto& one) { return one.itemId; });
    if (line != lines.end()) lines.erase(line);
}

} // namespace

ShoppingBag::ShoppingBag() { bags.push_back(this); }
ShoppingBag::~ShoppingBag() { std::erase(bags, this); }

void ShoppingBag::takeOutOfAll(const std::vector<ItemCount>& bought)
{
    // Generic because living bags and stored ones have different line types, both with an itemId.
    const auto takeOut = [&](auto& shops) {
        for (auto& [shop, lines] : shops)
            for (const ItemCount& good : bought) removeFirst(lines, good.itemId);
    };
    for (ShoppingBag* bag : bags) takeOut(bag->lines_);
    for (auto* store : SceneManager::getInstance()->commands<DressStoreCommand>()) takeOut(store->bag);
}

const PurchaseLines& ShoppingBag::linesOf(DressStoreType shop) const
{
    // Shared by all shops without an entry, so that asking doesn't create one.
    static const PurchaseLines none;
    const auto found = lines_.find(shop);
    return found == lines_.end() ? none : found->second;
}

int ShoppingBag::count(DressStoreType shop, int itemId) const
{
    return static_cast<int>(std::ranges::count(linesOf(shop), itemId, &DressStoreItemPriceStruct::itemId));
}

bool ShoppingBag::isEmpty() const
{
    // A shop can keep an entry after its last line has gone, so the map's size wouldn't tell.
    return std::ranges::all_of(lines_, [](const auto& shop) { return shop.second.empty(); });
}

void ShoppingBag::remove(DressStoreType shop, int itemId) { removeFirst(lines_[shop], itemId); }

void ShoppingBag::dropWhatIsHers()
{
    for (auto& [shop, lines] : lines_) {
        const int money = ShopConfigHelper::DressStoreTypeToMoneyId(shop);
        std::erase_if(lines,
                      [money](const auto& line) { return !ShopConfigHelper::isForSaleToHer(money, line.itemId); });
    }
}

void ShoppingBag::reprice()
{
    // Ownership and locks go first, so only lines that stay are priced.
    dropWhatIsHers();
    for (auto& [shop, lines] : lines_) {
        const int money = ShopConfigHelper::DressStoreTypeToMoneyId(shop);
        std::erase_if(lines,
                      [money](const auto& line) { return ShopConfigHelper::isShopItemLocked(money, line.itemId); });
        for (DressStoreItemPriceStruct& line : lines) {
            const ItemCount price = ShopConfigHelper::getItemPriceInfo(money, line.itemId);
            line.moneyType = price.itemId;
            line.price = price.count;
        }
    }
}

ShoppingBag::Stored ShoppingBag::stored() const
{
    Stored stored;
    for (const auto& [shop, lines] : lines_)
        for (const DressStoreItemPriceStruct& line : lines)
            stored[static_cast<int>(shop)].push_back({line.itemId, line.moneyType, line.price});
    return stored;
}

void ShoppingBag::restore(const Stored& stored)
{
    for (const auto& [number, lines] : stored) {
        const auto shop = static_cast<DressStoreType>(number);
        // Without this, restoring twice would double the lines.
        clear(shop);
        for (const BagLine& line : lines) add(shop, {line.itemId, line.currencyId, line.price});
    }
    reprice();
}
