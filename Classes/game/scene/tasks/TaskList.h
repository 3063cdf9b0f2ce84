#pragma once

#include "Classes/common/lists/CusTableScroll.h"
#include "Classes/game/scene/tasks/TaskPart.h"

// A list of tasks, days or rewards, by their ids. Each cell is a copy of one part of a layout, made and filled when it
// comes near the view. It is named as the part, with "_" and its id. Taps beside the view reach no cell.
class TaskList : public CusTableScroll {
public:
    using Fill = std::function<void(const TaskPart& cell, int id)>;
    struct Arrangement {
        CusTableScrollType direction = CusTableScrollType::Vertical;
        int perLine = 1;
        float lineSpace = 10, cellSpace = 0;
    };

    // As large as the frame, and in it. The pattern is hidden.
    static TaskList* put(QzLayer* frame, QzLayer* pattern, const Arrangement& arrangement, Fill fill);

    // The list is at its start.
    void show(const std::vector<int>& ids);
    // The ids 0, 1, 2 and so on, for what a vector holds.
    void showPlaces(std::size_t count);
    // The cells are filled anew, each in its place.
    void refresh();
    void scrollToId(int id);
    // The first one in view, 0 for none.
    int idOnTop() const;
    // Null for an id that isn't listed, or whose cell hasn't been near the view.
    QzLayer* cellOf(int id) const;
    // From the first one on.
    std::vector<QzLayer*> cellsOnScreen() const;
};
