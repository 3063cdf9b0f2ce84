#pragma once

#include "Classes/game/scene/dressup/RoomDressPriceLayer.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"

// Lies on a piece that was worn in another contest: a button, which turns into what it costs to make it unworn again.
class ContestUnwornLayer : public RoomDressPriceLayer {
public:
    bool init(QzLayer* source)
    {
        return RoomDressPriceLayer::init(source, {"unworn_btn", "unworn_price_layer", "unworn_price_label"});
    }
};

// The wardrobe in a contest. Its entries say which pieces are unworn, and a search finds all clothes of the game.
class ContestMenuLayer : public RoomMenuLayer {
public:
    // `inCompetition`: an event runs in which some pieces bring tokens.
    bool init(RoomBase* room, int contestId, bool inCompetition);

    // On that piece of the present list, unless it is unworn.
    void showUnwornLayer(int itemId);
    void hideUnwornLayer();
    // The player agrees to the price.
    void setBuyUnwornBtnCallBack(std::function<void(int itemId)> onConfirm);
    // Its mark fades in.
    void markUnworn(int itemId);

protected:
    RoomScrollItem* createClothesEntry(QzLayer* view) const override;
    bool isWorthFinding(const DressItem&) const override { return true; }
    void onListFilled(RoomScrollLayer* list) override;

private:
    int contestId_ = 0;
    bool inCompetition_ = false;
    Ref<ContestUnwornLayer> unwornLayer_;
};
