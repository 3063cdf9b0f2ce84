#pragma once

#include <vector>

class PBase;
class Screen;

// Which nodes of a centred layout go with which edge of the screen.
struct ScreenFit {
    using Names = std::vector<const char*>;
    Names top, bottom, left, right;
    // They grow with the screen: areas stand on their lower edge, hanging ones on their upper one, others on their
    // middle.
    Names areas, hanging, centred;

    void apply(Screen& screen, const PBase& scene) const;
};
