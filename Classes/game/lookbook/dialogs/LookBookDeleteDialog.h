#pragma once

class PBase;

// Lets the player take any number of her posts down.
void showLookBookDeleteDialog(PBase* scene, int zOrder);
