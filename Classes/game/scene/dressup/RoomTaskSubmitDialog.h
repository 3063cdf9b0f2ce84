#pragma once

#include "Classes/game/scene/dressup/RequirementDialog.h"

// Stands in the way of an outfit that misses a requirement of its level, and says which. The dressing room keeps one
// and shows it again.
class RoomTaskSubmitDialog : public RequirementDialog {
public:
    // The scene is a dressing room.
    static RoomTaskSubmitDialog* create(PBase* scene);
    bool init(PBase* scene);

private:
    void leaveOut(float height);
};
