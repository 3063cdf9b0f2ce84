#pragma once

class PBase;

// Shows how many crowns the player's fragments make, and makes them.
void openSynthesizeDialog(PBase* scene);
