#pragma once

#include "Classes/game/scene/tasks/TaskPart.h"

#include <vector>

class QzSprite;

// A box that the points of the day or of the week open. It is the payload of "EVENT_DAILYTASK_POINT_REWARD", which asks
// to claim it, and of "EVENT_DAILYTASK_POINTAWARDDIALOG", which asks to look inside.
struct PointBox {
    int kind = 0; // a DailyTaskInfo::Cycle
    int id = 0;

    static std::vector<PointBox> allOf(int kind);
    int points() const;
    bool isClaimed() const;
    bool waits() const;
    // The icon wobbles while it waits, and a tap raises the event that is due.
    void showOn(QzSprite* icon, QzBase* touchPart) const;
};

// The points of the day or of the week as a bar, with their boxes along it.
class DailyTaskPointLayer : public QzLayer {
public:
    bool init(QzLayer* pattern, int kind);
    void refreshTaskPointLayer(bool animate);

private:
    int kind_ = 0, maximum_ = 0;
    ProgressNode* bar_ = nullptr; // children
    std::vector<std::pair<PointBox, TaskPart>> boxes_;
};
