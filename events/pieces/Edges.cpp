/*
 * Shifts nodes by half of what the screen has beyond the 768 by 1363 design. The shifts add to the
 * present position, so repeating them moves a node further.
 */
#include "events/pieces/Edges.h"

#include "Classes/common/scene/PBase.h"
#include "engine/graphics/View.h"

Size roomBeyondDesign()
{
    const Size visible = View::get().visibleSize();
    return {visible.width - 768, visible.height - 1363};
}

void moveWithEdge(Node* node, Vec2 edge, const PBase& scene)
{
    const Size room = roomBeyondDesign();
    // At a visible height of 1663 and a bottom margin of 30, edge {0, -1} moves a node down by 150
    // - 30 = 120.
    const float margin = edge.y > 0 ? scene.marginTop() : scene.marginBottom();
    node->setPosition(node->position() + Vec2{edge.x * room.width / 2, edge.y * (room.height / 2 - margin)});
}

void moveShadesToEdges(Screen& screen)
{
    Node *top = screen.need<Node>("top_blackbg"), *bottom = screen.need<Node>("buttom_blackbg");
    top->setY(top->y() + roomBeyondDesign().height / 2);
    bottom->setY(bottom->y() - roomBeyondDesign().height / 2);
}
