#include "Classes/game/util/purchases/Shortage.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/TextHelper.h"

#include <functional>
#include <map>

bool affordOrShowShortage(PBase* scene, int currency, int64_t price, int zOrder)
{
    if (currency == 0 || owned(currency) >= price) return true;
    if (!CommonGameDialog::showShortage(scene, currency, zOrder))
        scene->showTextTip(TextHelper::getItemNotEnoughFeedback(currency));
    return false;
}

bool affordOrShowShortage(PBase* scene, const std::vector<ItemCount>& price, int zOrder)
{
    std::map<int, int64_t, std::greater<>> totals;
    for (const auto& [currency, count] : price) totals[currency] += count;
    const auto affords = [&](int currency) {
        const auto total = totals.find(currency);
        return total == totals.end() || affordOrShowShortage(scene, currency, total->second, zOrder);
    };
    const bool affordsAll = affords(ItemId::Diamonds) &&
                            std::ranges::all_of(totals, [&](const auto& total) { return affords(total.first); });
    if (!affordsAll) scene->removeGuideLayer();
    return affordsAll;
}
