#pragma once

#include "Classes/game/util/items/ItemBase.h"
#include "config/ItemCount.h"

class DressItem;

// A set of clothes to collect.
class OutfitBase : public ItemBase {
public:
    DressItem* iconDress = nullptr;
    int pageId = 0;
    int arrange = 0;
    ItemCount outfitReward;
    std::vector<DressItem*> parts;
    bool isClip = false;
    int startTime = 0; // a config time; 0 never opens, 1 is open always
    int random = 0;

    bool isRewarded = false;
    bool isTipsShown = false;
    bool collectDone = false;

    bool isOpen(int64_t serverTime) const;
    // Every part was obtained. Once true it stays so.
    bool isCollectDone();
    // How many parts were obtained.
    int getPlane() const;
    // The percentage of what must be collected for it: parts, or materials for those that are made.
    float getOutfitProgress() const;

    // What a figure wears to show the outfit, if it isn't just the parts.
    bool isHaveViewPart() const;
    std::vector<DressItem*> getViewPartVec() const;
    // The same of its dyed copies.
    std::vector<DressItem*> getDyePartVec(int dyedId) const;
    std::vector<DressItem*> getDyeViewPartVec(int dyedId) const;
    bool canDyeing() const;

    void restorePlayerData() override;

    // The part that shows the outfit, a dress or top if there is one.
    // Nothing in the game calls this.
    int getIconDressId() const;
};

// An outfit in other colours.
class DyeingOutfitBase : public ItemBase {
public:
    std::vector<DressItem*> parts;
    int outfitId = 0;
    DressItem* iconDress = nullptr;
    int startTime = 0;
    bool collectDone = false;

    bool isOpen(int64_t serverTime) const;
    bool isCollectDone();
    int getPlane() const;
    bool isHaveViewPart() const;
    std::vector<DressItem*> getViewPartVec() const;

    void restorePlayerData() override;

    // Nothing in the game calls this.
    int getIconDressId() const;
};

// An outfit that the player keeps in a box of the dressing room. Boxes count from 0.
class CustomOutfitBase : public ItemBase {
public:
    int index = 0;
    std::vector<int> itemIds;

    void setCustomOutfitItems(std::vector<int> items);

    // Without ids that name no clothes.
    // Nothing in the game calls this.
    std::vector<DressItem*> getPartVec() const;
};

// The clothes of an outfit of any kind. Other items have none.
std::vector<int> outfitPieces(const ItemBase* item);
