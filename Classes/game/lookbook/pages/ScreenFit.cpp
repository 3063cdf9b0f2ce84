/*
 * Fits a centred layout to the real screen: nodes first move with their edge, then the growing
 * ones gain the height left over after the margins.
 */
#include "Classes/game/lookbook/pages/ScreenFit.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"

void ScreenFit::apply(Screen& screen, const PBase& scene) const
{
    const auto move = [&](const Names& names, Vec2 edge) {
        for (const char* name : names) moveWithEdge(screen.need<Node>(name), edge, scene);
    };
    move(top, {0, 1}), move(hanging, {0, 1});
    move(bottom, {0, -1}), move(areas, {0, -1});
    move(left, {-1, 0}), move(right, {1, 0});

    const float gained = roomBeyondDesign().height - scene.marginTop() - scene.marginBottom();
    for (const Names* names : {&areas, &hanging, &centred})
        for (const char* name : *names) {
            Node* node = screen.need<Node>(name);
            node->setContentSize({node->contentSize().width, node->contentSize().height + gained});
            // The middle shifts by half the difference: margins of 40 above and 20 below move it
            // by -10.
            if (names == &centred) node->setY(node->y() + (scene.marginBottom() - scene.marginTop()) / 2);
        }
}
