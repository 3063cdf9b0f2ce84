#pragma once

#include <functional>
#include <string>

class PBase;

// The popups in which the player writes a line.

// `onConfirmed` gets what she has written, unchecked.
void openEditGreetingDialog(PBase* scene, const std::string& greeting,
                            std::function<void(const std::string&)> onConfirmed);
// For the outfit box of that index, if she has it. `onRenamed` runs when the box has its new name.
void openUpdateOutfitNameDialog(PBase* scene, int box, int zOrder, std::function<void()> onRenamed);
