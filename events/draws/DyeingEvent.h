#pragma once

#include <string>
#include <vector>

class PBase;
struct DyeingActivity;

// One outfit of a dyeing event: a chain of pieces that unlock one after the other.
struct ActivityOutfitData {
    int id = 0;
    std::string name;
    std::vector<const DyeingActivity*> rows; // the table's
};

// What the page of a dyeing event and its pop-ups share.
namespace dyeing_event {

// By id, and their pieces in the order in which they unlock.
std::vector<ActivityOutfitData> outfitsOf(int activityId);
// Colour 0 is the undyed piece. 0 for a colour that the piece doesn't have.
int itemOf(const DyeingActivity& piece, int colour);

bool wasEverOwned(int itemId);
bool isUnlocked(const DyeingActivity& piece);

// Asks whether the player wants the piece for its price, and buys it. With too few diamonds she is offered some.
void offerPiece(PBase* scene, const DyeingActivity& piece);

} // namespace dyeing_event
