/*
 * Taps outside a layer to close it, and puts clothes on directly in the current scene, which must
 * be a dressing room.
 */
#include "tests/event_teams/Teams.h"

#include "Classes/game/scene/dressup/RoomBase.h"

void Teams::tapBeside()
{
    player.tap(Vec2{6, 6});
    player.wait(0.8);
}

void Teams::wear(const std::vector<int>& itemIds)
{
    auto* room = dynamic_cast<RoomBase*>(PBase::getInstance());
    ASSERT_TRUE(room);
    for (const int itemId : itemIds) room->dressClothes(itemId);
}
