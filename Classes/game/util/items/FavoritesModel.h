#pragma once

// Marks clothes as favourites, here and on the server. What shows such marks listens to "EVENT_FASVORITES_REFRESH",
// which carries the item's id (int).
namespace FavoritesModel {

void addToFavoritesReq(int itemId);
void removeFromFavoritesReq(int itemId);

} // namespace FavoritesModel
