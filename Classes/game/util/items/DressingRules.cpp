/*
 * Changes an outfit in place, one slot at a time, and keeps its pieces compatible. Putting
 * something on first removes what clashes in body shape, then stores the item, then clears the
 * slots that it replaces. Covering fills the gaps with default clothes and may itself put things
 * on, so these steps call each other. Clashing items are collected on the way and handed back to
 * the caller.
 */
#include "Classes/game/util/items/DressingRules.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/ModelConfigHelper.h"

#include <algorithm>
#include <initializer_list>

using enum DressType;

namespace {

bool isOneOf(DressType slot, std::initializer_list<DressType> slots)
{
    return std::ranges::find(slots, slot) != slots.end();
}

// The slot alone isn't enough: a plain top without a model configuration clashes with nothing.
bool shapesBody(DressType slot, int itemId)
{
    return (DressingRules::shapesUpperBody(slot) || DressingRules::shapesLowerBody(slot)) &&
           ModelConfigHelper::getModelConfig(itemId);
}

class Dressing {
public:
    explicit Dressing(ClothesSet& outfit) : outfit_(outfit) {}

    void putOn(DressType slot, int itemId)
    {
        // Must come before setItem, which overwrites the slot's old item. That item counts as
        // well: a shaped top that replaces another shaped top puts the old one into `clashed`.
        removeClashing(slot, itemId);
        outfit_.setItem(slot, itemId);
        removeReplaced(slot);
    }

    void takeOff(DressType slot)
    {
        if (!has(slot)) return;
        // Makeup goes back to the default face, so taking it off leaves its slot filled.
        if (slot == Makeup)
            outfit_.setItem(Makeup, ClothesSet::defaultMakeup);
        else
            outfit_.removeItem(slot);
    }

    void cover()
    {
        if (!has(Dress)) {
            // A coat, or a top or bottom other than the default, calls for a two-piece outfit: top
            // 330005 alone gets bottom 340000. A default top alone doesn't count and gives way to
            // the default dress.
            if (has(Coat) || wears(Top, ClothesSet::defaultTop) || wears(Bottom, ClothesSet::defaultBottom))
                completeTopAndBottom();
            else
                putOn(Dress, ClothesSet::defaultDress);
        }
        if (!has(Hair)) putOn(Hair, ClothesSet::defaultHair);
    }

    std::vector<int> clashed;

private:
    bool has(DressType slot) const { return outfit_.isItemInClothesSet(slot); }
    bool wears(DressType slot, int defaultItem) const { return has(slot) && outfit_.getItem(slot) != defaultItem; }

    void completeTopAndBottom()
    {
        if (!has(Top)) putOn(Top, ClothesSet::defaultTop);
        if (!has(Bottom)) putOn(Bottom, ClothesSet::defaultBottom);
    }

    void removeClashing(DressType slot, int itemId)
    {
        if (!shapesBody(slot, itemId)) return;
        // The slots are listed up front, so the loop may change the outfit. Each item is read
        // afresh, since an earlier round may have emptied or refilled its slot.
        for (const DressType other : outfit_.getKeyList()) {
            const int worn = outfit_.getItem(other);
            if (!isDressItem(worn) || !shapesBody(other, worn) || DressingRules::areCompatible(slot, other)) continue;
            takeOff(other);
            clashed.push_back(worn);
            // Fills the gap at once, even if changeItem was called without `keepCovered`.
            cover();
        }
    }

    void removeReplaced(DressType slot)
    {
        if (slot == Dress) {
            takeOff(Top);
            takeOff(Bottom);
        } else if ((slot == Top || slot == Bottom) && has(Dress)) {
            // Putting a top over a dress removes the dress, and covering then adds the missing
            // bottom.
            takeOff(Dress);
            cover();
        } else if (slot == Coat && outfit_.getItem(Dress) == ClothesSet::defaultDress) {
            // A coat turns the default dress into default top and bottom; any other dress stays on
            // under it.
            takeOff(Dress);
            completeTopAndBottom();
        }
    }

    ClothesSet& outfit_;
};

} // namespace

std::vector<int> DressingRules::changeItem(ClothesSet& outfit, DressType slot, int itemId, bool keepCovered)
{
    Dressing dressing(outfit);
    if (itemId != 0)
        dressing.putOn(slot, itemId);
    else
        dressing.takeOff(slot);
    if (keepCovered) dressing.cover();
    return dressing.clashed;
}

void DressingRules::keepCovered(ClothesSet& outfit) { Dressing(outfit).cover(); }

bool DressingRules::shapesUpperBody(DressType slot)
{
    return isOneOf(slot, {Dress, Top, Coat, Wrist, Bracelet, Hand, Makeup});
}

bool DressingRules::shapesLowerBody(DressType slot) { return isOneOf(slot, {Dress, Bottom, Shoes, Makeup}); }

bool DressingRules::areCompatible(DressType first, DressType second)
{
    // Dress and makeup are in both groups, so they clash with all shaping pieces. A top goes with
    // shoes, as one shapes the upper body and the other the lower.
    return !(shapesUpperBody(first) && shapesUpperBody(second)) && !(shapesLowerBody(first) && shapesLowerBody(second));
}
