#pragma once

namespace engine {
class Node;
}

// How arrows beckon, for ever.

// Up and down, for a list that goes on. Once is enough.
void bob(engine::Node* arrow);
// Inwards and back. A step is -1 for the arrow on the left and 1 for that on the right.
void swayArrow(engine::Node* arrow, int step);
