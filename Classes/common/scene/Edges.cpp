/*
 * Fits layouts drawn at a fixed size to the real screen: the room left over is split evenly
 * between opposite edges, and the scene's margins are taken off at top and bottom.
 */
#include "Classes/common/scene/Edges.h"

#include "Classes/common/scene/PBase.h"
#include "engine/graphics/View.h"

#include <algorithm>

Size roomBeyondDesign()
{
    const Size visible = View::get().visibleSize();
    return {visible.width - DesignSize.width, visible.height - DesignSize.height};
}

void shift(Node* node, Vec2 by) { node->setPosition(node->position() + by); }

void moveWithEdge(Node* node, Vec2 edge, const PBase& scene)
{
    const Size room = roomBeyondDesign();
    const float margin = edge.y > 0 ? scene.marginTop() : scene.marginBottom();
    shift(node, {edge.x * room.width / 2, edge.y * (room.height / 2 - margin)});
}

float pushedFromAbove(const PBase& scene, float spare)
{
    return std::max(0.f, scene.marginTop() - roomBeyondDesign().height / 2 - spare);
}

float shrinkBelowMargin(Node* layout, const PBase& scene)
{
    const float taken = pushedFromAbove(scene, 0);
    // For a centred layout at scale 1 with 60 taken, the scale becomes about 0.956, and moving
    // down by 30 keeps the lower edge where it was.
    layout->setScale(layout->scale() * (1 - taken / DesignSize.height));
    shift(layout, {0, -taken / 2});
    return taken;
}

void moveShadesToEdges(Screen& screen)
{
    Node *top = screen.need<Node>("top_blackbg"), *bottom = screen.need<Node>("buttom_blackbg");
    top->setY(top->y() + roomBeyondDesign().height / 2);
    bottom->setY(bottom->y() - roomBeyondDesign().height / 2);
}
