#pragma once

namespace engine {
class Node;
}

// Takes every touch for a moment, unseen: the second half of a double tap would undo what the first has done.
void catchSecondTap(engine::Node* parent, int zOrder, float seconds);
