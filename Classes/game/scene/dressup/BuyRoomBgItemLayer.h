#pragma once

#include "Classes/common/scene/Screen.h"
#include "framework/nodes/QzLayer.h"

#include <functional>

class RoomBgItem;

// What stands under a background that the player sees but doesn't own: its name, and its price or a way to get it. It
// comes up from the lower edge of the screen.
class BuyRoomBgItemLayer : public QzLayer, public Screen {
public:
    bool init(const RoomBgItem* background, const std::function<void()>& onButton);

private:
    QzLayerJson* screenLayout() const override { return m_pLayerJson; }

    QzLayerJson* m_pLayerJson = nullptr; // child
};
