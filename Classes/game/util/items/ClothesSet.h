#pragma once

#include "Classes/game/util/items/DressType.h"
#include "engine/data/Value.h"

#include <map>
#include <string>
#include <vector>

struct DressLimitStruct;

// An outfit: one item for each slot, the four base looks of the body and an item that reshapes it. Its text form is
// what databases, posts and contests store.
class ClothesSet {
public:
    // Items that stand in for an empty slot of their kind.
    static constexpr int defaultHair = 310001, defaultDress = 320000, defaultTop = 330000, defaultBottom = 340000,
                         defaultMakeup = 510001;
    // No dress, no top, no bottom: nobody chooses them or needs to own them.
    static constexpr bool isPlaceholder(int itemId)
    {
        return itemId == defaultDress || itemId == defaultTop || itemId == defaultBottom;
    }

    ClothesSet() = default;
    // Default hair, dress and makeup. Looks that aren't given are the player's.
    static ClothesSet getDefaultSet(int skin = 0, int makeup = 0, int hair = 0, int dress = 0);
    // Reads the text form. An empty text gives the default hair, dress and makeup; a text without slots gives none.
    explicit ClothesSet(const std::string& text);

    int skin = 1;
    int makeupType = 1;
    int hairType = 1;
    int dressType = 1;
    int modelChangeId = 0;

    // Ascending by slot.
    const std::map<DressType, int>& clothesMap() const { return clothesMap_; }
    void setClothesMap(std::map<DressType, int> clothes);
    // The same items in the order in which they were put on, the latest last.
    const std::vector<int>& itemIds() const { return itemIds_; }

    void setItem(DressType slot, int itemId);
    void removeItem(DressType slot);
    // 0 for an empty slot.
    int getItem(DressType slot) const;
    bool isItemInClothesSet(DressType slot) const { return clothesMap_.contains(slot); }
    bool isItemInClothesSetByItemId(int itemId) const;
    std::vector<DressType> getKeyList() const;

    // True for a dress, or for a top and a bottom, other than the default ones.
    bool checkIsDressClothes() const;
    // A base look of 0 becomes 1.
    void checkNudity();

    // How many of the items satisfy a requirement; a dress counts for two.
    int getDressLimitStatisfied(const DressLimitStruct& requirement) const;
    // Takes off what the player doesn't own, except what the level (0 for none) lends, and puts default clothes in its
    // place. False when something had to go.
    bool checkAvailable(int levelId);

    std::string print() const;
    // As requests carry it: the base looks, and each item by the name of its slot. What is there already stays.
    void printToValueMap(engine::ValueMap& map) const;

    // Base looks other than the skin don't count.
    bool operator==(const ClothesSet& other) const;

    // Nothing in the game calls this.
    int getAccessaryCount() const;

private:
    std::map<DressType, int> clothesMap_;
    std::vector<int> itemIds_;
};
