#pragma once

#include "Classes/game/util/items/ItemBase.h"
#include "config/ItemCount.h"
#include "engine/core/Geometry.h"

class DressItem;

// The items that are neither clothes nor outfits.

class RecipeItem : public ItemBase {
public:
    struct Material {
        ItemBase* item;
        int count;
    };

    DressItem* outcomeDress = nullptr;
    int cost = 0; // in gold
    std::vector<Material> materialList;
    std::string tag;
    bool isDesigned = false; // the player has made its dress

    std::string getIconFile() const override;
    void changeItemCount(int delta) override;
    void restorePlayerData() override;
};

class MaterialItem : public ItemBase {};

class SkinItem : public ItemBase {};

class RoomBgItem : public ItemBase {
public:
    // Others are got elsewhere.
    bool isForSale() const { return getType == 1; }

    int getType = 0;
    int arrange = 0;
    std::string modelFile;
};

// A greeting card or letter paper, with the place of its text.
class GreetingCardsItem : public ItemBase {
public:
    engine::Vec2 textPosition;
    float width = 0, height = 0;
    int arrange = 0;
    std::string modelFile;
    int getType = 0;
};

class GreetingCardTemplateItem : public ItemBase {
public:
    int sticker = 0;
    std::string jsonFile; // the layout
    int arrange = 0;
    int getType = 0;
};

class CouponItem : public ItemBase {
public:
    int startTime = 0; // a config time
    int durationHours = 0;

    enum OpenState : int { NotYet, Open, Expired };
    int getItemOpenState() const;
    // Seconds, while it is open.
    int getEndCountdown() const;
};

// A present for lookbook posts.
class LookBookPreItem : public ItemBase {
public:
    int nextRefillTime = 0; // of the free one
};

class BoxItem : public ItemBase {
public:
    int dropType = 0;
    int dropId = 0;
    int outfitId = 0;
    std::string approach, approach2;
    std::vector<ItemCount> drops;
    int dropIdPara = 0;

    // What a figure wears to show it.
    std::vector<ItemCount> getViewItems() const;
};

class AvatarFrameItem : public ItemBase {
public:
    std::string modelFile;
    std::string animation;
};
