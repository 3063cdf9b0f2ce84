#pragma once

#include "Classes/game/scene/figure/RoomModel.h"

class OutfitBase;

// A figure in a set of the collection, over default clothes. The set may show itself by other pieces than its own, or
// in other colours.
class OutfitModel : public RoomModel {
public:
    // Null without an outfit. Dye id 0 stands for the set's own colours.
    static OutfitModel* create(int skin, const OutfitBase* outfit, bool grayNeverObtained, int dyeId = 0);
    bool init(int skin, const OutfitBase* outfit, bool grayNeverObtained, int dyeId);

    void loadOutfit(const OutfitBase* outfit, bool grayNeverObtained, int dyeId = 0);
};
