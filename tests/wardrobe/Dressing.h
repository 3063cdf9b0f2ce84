#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "outside/server/Player.h"
#include "tests/support/Journey.h"

class ClothesSet;
class RoomBase;

// A player on her way through the free room and the wardrobe. Each step waits until the screen has settled.
class Dressing : public Journey {
protected:
    using Journey::Journey;

    static constexpr int Pinafore = 320007, OtherDress = 320008, RoseDress = 320001; // the last one she lacks
    static constexpr int FirstRoom = 2000001, Terrace = 2000002, Pavilion = 2000003, Arbour = 2002701;

    void enterRoom() { go("fitting_button", GameNumber::FreeDressRoom); }

    static RoomBase& room();
    static const ClothesSet& worn();
    // An entry of the list that a button of the room's menu opens.
    void pick(const std::string& button, int itemId);
    void wearDress(int itemId);
    // Into the field of the open popup, which she confirms.
    void enter(const std::string& text);
};
