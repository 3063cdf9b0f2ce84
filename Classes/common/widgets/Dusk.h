#pragma once

namespace engine {
class ColorLayer;
class Node;
} // namespace engine

// The dimness behind a popup goes at once, and touches pass from then on. What this leaves of it fades behind whatever
// comes next.
void leaveDusk(const engine::ColorLayer* dimness, engine::Node* parent, int zOrder);
