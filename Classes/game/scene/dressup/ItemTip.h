#pragma once

#include "Classes/common/scene/Screen.h"
#include "framework/nodes/QzLayer.h"

// A card that shows an item large, with its stars, styles and description, while a finger rests on it.
class ItemTip : public QzLayer, public Screen {
public:
    bool init();
    void showItem(int itemId);
    void hide();

protected:
    QzLayerJson* screenLayout() const override { return m_pLayerJson; }

private:
    QzLayerJson* m_pLayerJson = nullptr; // child
};
