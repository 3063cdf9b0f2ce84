#pragma once

#include "engine/core/Geometry.h"

#include <string>

namespace engine {
class Node;
}

// Plays an animation of a skeleton once, at a place in a node, and takes it away again.
void playFlourish(const std::string& skeleton, const std::string& animation, engine::Node* parent, engine::Vec2 place,
                  int zOrder);
