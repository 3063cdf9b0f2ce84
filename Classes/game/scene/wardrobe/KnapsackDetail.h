#pragma once

class PBase;

// Something from the player's bag, and for a material the way to more of it.
void openKnapsackDetail(PBase* scene, int itemId);
