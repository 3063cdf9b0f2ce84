#pragma once

#include <functional>

class PBase;
class PopupDialog;

// Three skins, of which one is marked. The one that is confirmed goes to the callback; in the settings only another one
// than the player's can be. The caller shows the dialog.
// Nothing in the game calls this.
PopupDialog* createSkinDialog(PBase* scene, int skin, std::function<void(int skin)> chosen);
