#pragma once

#include <string>

class Screen;

// One of two tabs of the wardrobe's scenes: the shown one has its chosen background and a bright label.
void showWardrobeTab(Screen& screen, const std::string& chosenBackground, const std::string& label, bool isShown);
