#pragma once

#include <functional>
#include <vector>

class PBase;
class TipDialog;

// Asks why the player wants out of a group photo. It comes unshown, tells the numbers of her reasons in ascending
// order, and stays open until somebody closes it.
TipDialog* createLookBookWithdrawDialog(PBase* scene, std::function<void(const std::vector<int>&)> onSubmit);
