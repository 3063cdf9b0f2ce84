#pragma once

class PBase;

// The dialogs around the outfit that a player wishes for in the recycle shop. An outfit that the catalogue doesn't know
// opens none.

// Lets her choose it among the shop's candidates.
struct RecycleShopOutfit {
    static void showView(int activityId, PBase* scene);
};

// Its pieces, and where to get each.
struct RecycleShopOutfitDetail {
    static void showView(int outfitId, PBase* scene);
};

// It is complete; she may go on to the next wish.
struct RecycleShopOutfitCollected {
    static void showView(int activityId, int outfitId, PBase* scene);
};
