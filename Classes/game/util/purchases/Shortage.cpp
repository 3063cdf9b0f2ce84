/*
 * Checks before a purchase whether the player can pay and has room for the goods, and tells her if
 * not. Both list checks first add up the lines with the same id, then stop at the first that
 * fails, so she gets one message and not several. The check of a price list hands each total to
 * the check for a single currency.
 */
#include "Classes/game/util/purchases/Shortage.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"

#include <functional>
#include <map>

bool affordOrShowShortage(PBase* scene, int currency, int64_t price, int zOrder, const char* textId)
{
    if (currency == 0 || owned(currency) >= price) return true;
    if (CommonGameDialog::showShortage(scene, currency, zOrder)) return false;
    const std::string name = ItemConfigHelper::getItemName(currency);
    scene->showTextTip(TextHelper::fillIn(textId, {{"<item>", name}, {"<money>", name}}));
    return false;
}

bool affordOrShowShortage(PBase* scene, const std::vector<ItemCount>& price, int zOrder, const char* textId)
{
    std::map<int, int64_t, std::greater<>> totals;
    // Two lines of 30 and 50 ask for 80 at once; checked one by one, both would pass with only 60
    // in hand.
    for (const auto& [currency, count] : price) totals[currency] += count;
    const auto affords = [&](int currency) {
        const auto total = totals.find(currency);
        return total == totals.end() || affordOrShowShortage(scene, currency, total->second, zOrder, textId);
    };
    // A price without diamonds passes the first check. If they suffice, the second pass asks about
    // them again without showing anything.
    const bool affordsAll = affords(ItemId::Diamonds) &&
                            std::ranges::all_of(totals, [&](const auto& total) { return affords(total.first); });
    if (!affordsAll) scene->removeGuideLayer();
    return affordsAll;
}

bool hasRoomOrTell(PBase* scene, const std::vector<ItemCount>& goods)
{
    std::map<int, int64_t> totals;
    for (const auto& [itemId, count] : goods) totals[itemId] += count;
    const bool fits = std::ranges::all_of(totals, [](const auto& total) {
        const ItemBase* item = ItemDataManager::getInstance()->getItemById(total.first);
        // An id without an item counts as fitting. With 3 held and a maximum of 5, 2 more fit and
        // 3 don't.
        return !item || item->count + total.second <= item->maxCount;
    });
    if (!fits) scene->tell(texts::WardrobeIsFull);
    return fits;
}
