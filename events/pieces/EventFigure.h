#pragma once

#include <string>
#include <vector>

class RoomModel;
namespace engine {
class Node;
}

// What a page shows of its rewards: a figure that wears them where "event_model" stands, or a picture in "event_img".
class EventFigure {
public:
    // May be repeated. Without a place for the figure it is the picture, whose name has no ending.
    void show(const engine::Node* layout, bool asFigure, const std::string& picture);
    // Over default clothes. A recipe stands for its piece; what can't be worn is left out.
    void dress(const std::vector<int>& itemIds) const;
    // Null while the picture shows.
    RoomModel* model() const;

    // For figures of a page's own, as in popups.
    static RoomModel* putModel(engine::Node* place);
    static void dress(RoomModel* model, const std::vector<int>& itemIds);

private:
    RoomModel* model_ = nullptr; // a node of the layout
};
