/*
 * Gives the wardrobe tests their steps in the dressing room: they tap what a player would tap and
 * look up the items and the outfit in the current scene.
 */
#include "tests/wardrobe/Dressing.h"

#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"

// Throws std::bad_cast when another kind of scene is showing.
RoomBase& Dressing::room() { return dynamic_cast<RoomBase&>(*PBase::getInstance()); }

const ClothesSet& Dressing::worn() { return room().getRoomModel()->outfit(); }

void Dressing::pick(const std::string& button, int itemId)
{
    tap(button);
    // Looked up after the tap, since the button decides which list is showing.
    RoomScrollLayer* list = room().getRoomMenu()->getCurViewRoomScrollLayer();
    ASSERT_TRUE(list && list->getRoomItemByItemId(itemId)) << itemId;
    player.tap(list->getRoomItemByItemId(itemId));
    player.wait(0.8);
}

void Dressing::wearDress(int itemId)
{
    // With this button on the screen, a step back is needed before dresses can be chosen.
    if (player.find("back_block")) tap("back_block");
    pick("dress_icon", itemId);
}

void Dressing::enter(const std::string& text)
{
    player.tap(player.find("mood_input_label") ? "mood_input_label" : "nickname_input_label");
    player.type(text);
    tap("button_002");
}
