#pragma once

#include "Classes/game/util/state/FunctionConfigHelper.h"

#include <span>
#include <string>

class ChapterMap;
class ChapterMapMenu;

// A button in the hub's left column: something that comes and goes. The menu asks every row once a second, and closes
// up those that are shown.
struct SideButton {
    struct State {
        bool shown = false;
        std::string text; // under the button, mostly the time left; without one its plate is hidden
        bool dot = false;
    };

    const char* name; // its nodes are NAME_layer, NAME_button, and for a text NAME_plate and NAME_limit_label
    MenuFunctionCode function = features::AlwaysOpen;
    State (*state)() = nullptr;
    // Only while it is still to be shown.
    void (*open)(ChapterMap*) = nullptr;
    // For a button that has more to show than its state; after each refresh while it is shown.
    void (*decorate)(ChapterMapMenu*, const State&) = nullptr;
    const char* label = nullptr; // where the text's place has another name
    float dotAt = 0.85f;         // of the button's size

    State now() const;
};

// From the top down. They follow the back button.
std::span<const SideButton> sideButtons();
