#pragma once

class LookBookHomePage;

// Whom the player has blocked. From there she unblocks them, and goes on to find others to block.
void showLookBookBlockListDialog(LookBookHomePage* page);
