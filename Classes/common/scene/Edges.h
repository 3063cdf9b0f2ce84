#pragma once

#include "engine/nodes/Node.h"

class PBase;
class Screen;

// What the layouts are drawn for.
constexpr engine::Size DesignSize{768, 1363};

// How much wider and higher the screen is than the layouts.
engine::Size roomBeyondDesign();
void shift(engine::Node* node, engine::Vec2 by);
// Moves a node of a centred layout as far as an edge of the screen lies from that of the layout, clear of the phone's
// margins: {0, 1} is the upper edge, {-1, 0} the left one, {1, -1} the lower right corner.
void moveWithEdge(engine::Node* node, engine::Vec2 edge, const PBase& scene);
// The same for "top_blackbg" and "buttom_blackbg", which go to the very edge.
void moveShadesToEdges(Screen& screen);
// On a screen without room above the layout, a margin at the top pushes what hangs there onto what lies below. That has
// to make way by so much, if the layout has `spare` between the two.
float pushedFromAbove(const PBase& scene, float spare);
// For a layout that is full: it gets smaller instead, and what hangs at its upper edge doesn't move against the rest.
// That has to be raised by the result after moveWithEdge().
float shrinkBelowMargin(engine::Node* layout, const PBase& scene);
