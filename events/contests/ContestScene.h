#pragma once

#include "Classes/common/scene/PBase.h"

#include <initializer_list>

// What the scenes of the contests share, but for their dressing room: a frame that fits the screen, and their name with
// the guides.
class ContestScene : public PBase {
public:
    void playGameBgMusic() override;
    void onEnter() override;
    void onLeave() override;

protected:
    virtual bool isKnownToGuides() const { return true; }
    // Loads a layout of the contests, puts its upper bar at the edges of the screen and wires its buttons.
    bool initFrame(const std::string& layout);
    // As moveWithEdge() does.
    void moveWith(std::initializer_list<const char*> names, Vec2 edge);
    // How much higher the screen is than the layout, clear of the phone's margins.
    float moreHeight() const;
    // By that much. These nodes stand on their lower edge.
    void heighten(std::initializer_list<const char*> names);
    // An area as wide as the layout reaches the lower edge and both sides.
    void fitList(const char* name);
    // Whenever a minute of the server's clock is full.
    void everyMinute(std::function<void()> update);
};
