#pragma once

#include "Classes/common/scene/Screen.h"
#include "framework/nodes/QzLayer.h"

#include <functional>

class PBase;
class RoomBgItem;

// What stands under a background that the player sees but doesn't own: its name, and its price or a way to get it. It
// comes up from the lower edge of the screen.
class BuyRoomBgItemLayer : public QzLayer, public Screen {
public:
    // Puts one on the scene, whose button buys the background or tells where to get it. Null without a background.
    static BuyRoomBgItemLayer* offer(PBase* scene, const RoomBgItem* background, std::function<void()> onBought);
    bool init(const RoomBgItem* background, const std::function<void()>& onButton);

private:
    QzLayerJson* screenLayout() const override { return m_pLayerJson; }

    QzLayerJson* m_pLayerJson = nullptr; // child
};
