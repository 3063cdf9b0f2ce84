#pragma once

class ItemBase;

// Marks clothes as favourites, here and on the server. What shows such marks listens to "EVENT_FASVORITES_REFRESH",
// which carries the item's id (int).
namespace FavoritesModel {

void addToFavoritesReq(int itemId);
void removeFromFavoritesReq(int itemId);
// Whichever of the two it takes. False, and nothing is sent, when there is no room for another favourite.
bool toggle(const ItemBase& item);

} // namespace FavoritesModel
