/*
 * Reads an event's row: one function puts a store price into its text, the other flattens the
 * bundles named by its reward tiers into one list of clothes, tier after tier.
 */
#include "events/shops/Recharges.h"

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RechargeBundles.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"

std::string recharges::descriptionOf(const ActivityTemplate& event)
{
    std::string text = event.info1;
    TextHelper::replacePattern(text, "<iapid>", IapManager::getInstance()->getIapItemStringPriceByIapKey(event.Para));
    return text;
}

std::vector<int> recharges::clothesOf(const ActivityTemplate& event)
{
    std::vector<int> clothes;
    for (const ActivityAwardInfo& tier : ActivityHelper::getRewards(event))
        for (const ItemCount& item : rechargeBundle(tier.itemId)) {
            // The first other item ends this bundle only, and the next tier still follows: dress,
            // recipe, currency, dress gives two entries.
            if (!isRecipe(item.itemId) && !isDressItem(item.itemId)) break;
            clothes.push_back(item.itemId);
        }
    return clothes;
}
