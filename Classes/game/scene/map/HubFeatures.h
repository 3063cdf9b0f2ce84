#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"

#include <span>

class ChapterMap;

// What a button of the hub shows because something waits behind it.
enum class HubMark {
    None,
    Dot,
    Energy, // free stamina
    Shake,  // a dot, and the button can't keep still
};

// A feature of the game that the hub leads to.
struct HubFeature {
    // The column is full with eight buttons, the bar with nine.
    enum Place { TopBar, RightColumn, BottomBar };

    const char* button; // in the layout of the hub's menu
    Place place;
    const char* tracking; // its number in analytics, if it has one
    MenuFunctionCode function = features::AlwaysOpen;
    GameNumber scene = GameNumber::None;
    // In place of just opening the scene.
    void (*open)(ChapterMap*) = nullptr;
    HubMark (*mark)() = nullptr;
    // When a tap sounds and is tracked. A silent one is for what makes a sound itself, as dialogs do; it is always
    // tracked.
    enum Echo { Always, Silent, TrackedWhenOpen, WhenOpen } echo = Always;

    bool isUnlocked() const;
};

// In the order in which their buttons stand.
std::span<const HubFeature> hubFeatures();
