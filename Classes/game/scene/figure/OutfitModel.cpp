/*
 * Dresses a bare figure in a set, piece by piece. The skin is set before the pieces, and each load
 * starts again from default clothes, so nothing of an earlier set remains. loadOutfit itself needs
 * a non-null outfit.
 */
#include "Classes/game/scene/figure/OutfitModel.h"

#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/OutfitBase.h"

OutfitModel* OutfitModel::create(int skin, const OutfitBase* outfit, bool grayNeverObtained, int dyeId)
{
    return engine::create<OutfitModel>(skin, outfit, grayNeverObtained, dyeId);
}

bool OutfitModel::init(int skin, const OutfitBase* outfit, bool grayNeverObtained, int dyeId)
{
    if (!outfit || !initBare()) return false;
    setSkin(skin);
    loadOutfit(outfit, grayNeverObtained, dyeId);
    return true;
}

void OutfitModel::loadOutfit(const OutfitBase* outfit, bool grayNeverObtained, int dyeId)
{
    resetToDefault();
    setGrays(grayNeverObtained ? Grays::NeverObtained : Grays::None);
    // A dye id outranks the pieces for show, and these outrank the set's own.
    const auto parts = dyeId != 0                 ? outfit->getDyeViewPartVec(dyeId)
                       : outfit->isHaveViewPart() ? outfit->getViewPartVec()
                                                  : outfit->parts;
    for (const DressItem* part : parts) onModelItemChange(ItemTypeToDressType(part->type), part->id, false, true);
}
