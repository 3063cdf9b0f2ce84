#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/ContestData.h"
#include "outside/LocalServers.h"
#include "tests/support/Journey.h"

class ContestRoom;
class ContestVote;
class RoomScrollItem;

// At noon of the opening day.
constexpr int Tutorial = 31000, LastClosed = 31007, Regatta = 31008, Tea = 31009; // these two take votes
constexpr int Lanterns = 31010, Sunset = 31011, SnowDay = 31012;                  // open, open, coming
constexpr int64_t Hour = 3600, Day = 24 * Hour;

// Of a new player's clothes.
constexpr int Braids = 310002, RedDress = 320007, BlueDress = 320008, Blouse = 330001, Skirt = 340001;
constexpr int RosyShoes = 380001, StrawHat = 390001, Basket = 460001;
constexpr int HatOfPackage = 392101; // its picture is downloaded

class Contests : public Journey {
protected:
    using Journey::Journey;

    static ContestData& known();
    static ContestRoom& room();
    static ContestVote& booth();
    void go(const std::string& button, GameNumber scene);
    // In a list that fills the lower part of the screen.
    void bringIntoView(const std::string& entry);
    // Its pictures are then fetched one by one.
    void loseClothesPackage();

    // From the map.
    void toPortal();
    void toList();
    // From the list.
    void toRoom(int contestId);
    // In the room: the list of the piece is opened by its drawer.
    RoomScrollItem* entryOf(int itemId);
    void wear(const std::vector<int>& itemIds);
    // Submits, and comes back to the list.
    void enter();
    // Without a screen. She wears her own hair and face, unless others are among the pieces.
    void enterDirectly(int contestId, const std::vector<int>& itemIds);

    // From the map to the first pair.
    void toBooth();
    // She looks for a while, likes one, and closes what follows until the next pair or contest is there.
    void vote(int side);
};
