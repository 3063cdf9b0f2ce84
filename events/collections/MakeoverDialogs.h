#pragma once

#include <string>

class PBase;
class Screen;
struct ActivityTemplate;

// The theme of the makeover, with what suits it. With its start section it leads to the dressing room; without, the
// room shows it as its hint.
class TransformationStartDialog {
public:
    static void showView(const ActivityTemplate& event, PBase* scene, bool withStart);
};

// The tiers of the makeover, to be claimed there. Each claim raises "EVENT_TRANSFORMATION_REFRESHVIEW", and closing it
// after one "EVENT_TRANSFORMATION_MODELCHANGE".
class ActivityAwardDialog {
public:
    static void showView(const ActivityTemplate& event, PBase* scene);
};

// The attempts that are left, by the names of a screen's nodes. Without any, it shows the button that buys one and the
// time until there are new ones.
struct MakeoverAttempts {
    std::string count, buyButton, countdown;

    // Once. It keeps the countdown running.
    void init(Screen& screen, const ActivityTemplate& event, PBase* scene) const;
    void refresh(Screen& screen, const ActivityTemplate& event) const;
};
