/*
 * Collects the colour tags of an outfit's pieces from the dyeing studio behind their count: two
 * pieces with the tags 3, 5 and 7 give 2, 3, 5, 7.
 */
#include "Classes/game/util/tasks/DyedPieces.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"

engine::ValueList dyedPiecesOf(const ClothesSet& outfit)
{
    int dyed = 0;
    // Holds the place of the count, which is known only after the loop.
    engine::ValueList details{0};
    for (const auto& [slot, itemId] : outfit.clothesMap()) {
        const DressItem* piece = ItemDataManager::getInstance()->getDressById(itemId);
        if (!piece || !piece->isDyeingStoreDress()) continue;
        ++dyed;
        details.insert(details.end(), piece->colorTags.begin(), piece->colorTags.end());
    }
    details.front() = dyed;
    return details;
}
