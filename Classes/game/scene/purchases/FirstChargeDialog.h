#pragma once

#include <functional>

class PBase;
class TipDialog;

// The present for the first purchase: its button leads to the purchase store, and afterwards takes the present. The
// callback runs when the dialog closes, not when the player leaves for the store.
TipDialog* openFirstChargeDialog(PBase* scene, std::function<void()> onClosed);
