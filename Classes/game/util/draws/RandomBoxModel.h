#pragma once

#include <map>

// Random boxes are items that the server opens. Their counts are in the catalogue, which raises
// "EVENT_RANDOM_BOX_REFRESH" with the box's id whenever one changes.
namespace RandomBoxModel {

// By their ids; only those of which the player has some.
std::map<int, int> getOwnedBoxItems();
int getOwnedBoxItemTotal();
bool haveBoxItems();

// Once the rewards are booked, "EVENT_RANDOM_BOX_SHOW_REWARDS" brings them as a std::vector<ItemCount>, and one more
// refresh follows. A refusal shows a tip.
void openOwnedBoxItemsReq(int boxId, int count);

// Nothing in the game calls this.
bool haveBoxItemById(int boxId);

} // namespace RandomBoxModel
