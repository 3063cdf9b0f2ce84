#pragma once

#include "Classes/game/scene/dressup/menu/EntryOverlay.h"

#include <functional>

class QzSprite;

// Lies on an outfit that can be worn in two ways: as its pieces are, or as its special model shows it.
class RoomScrollSelectModelLayer : public EntryOverlay {
public:
    // The source has "default_icon_bg" and "special_icon_bg", which hold "default_icon" and "special_icon"; false when
    // one is missing.
    bool init(QzLayer* source);

    static bool hasSpecialModel(const RoomScrollItem* entry);
    void setRoomScrollItemItem(RoomScrollItem* entry);
    using Select = std::function<void(RoomScrollItem*)>;
    void setSelectBtnEvent(Select defaultModel, Select specialModel);

private:
    QzSprite *defaultButton_ = nullptr, *specialButton_ = nullptr; // children
};
