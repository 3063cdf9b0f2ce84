#pragma once

#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"

class RoomDressPriceLayer;

// The wardrobe in a level. It also holds what the boutique suggests for the level; a price lies on such a piece while
// it is worn. Lists of all kinds of clothes leave out what the level doesn't allow.
class TaskRoomMenuLayer : public RoomMenuLayer {
public:
    static TaskRoomMenuLayer* create(RoomBase* room, int taskId, const TaskConfigHelper::TaskLimit& limit);
    bool init(RoomBase* room, int taskId, const TaskConfigHelper::TaskLimit& limit);

    // In rooms of the world boss and of the makeover event only the best outfit is remembered.
    void showOnlyBestMemory();

    // Lays the price over a piece that can be bought. False when it can't.
    bool showPriceLayer(RoomScrollItem* entry);
    void hidePriceLayer();
    // The player agrees to the price.
    void setBuyItemBtnCallBack(std::function<void(RoomScrollItem*)> onConfirm);

    QzBase* getPriceLayerBuyBtn() const override;
    QzBase* getPriceLayerConfirmBtn() const override;

protected:
    int levelId() const override { return m_taskId; }
    bool isAllowed(const DressItem& item) const override;
    void onListFilled(RoomScrollLayer* list) override;
    void refreshPriceLayerByByClothes(RoomScrollLayer* list) override;
    void trackClick(const char* code) const override;

private:
    int m_taskId = 0;
    TaskConfigHelper::TaskLimit m_limit;
    Ref<RoomDressPriceLayer> m_pPriceLayer;
};
