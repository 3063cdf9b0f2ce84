#pragma once

class QzBase;
namespace engine {
class Node;
} // namespace engine

// Players tap the words of an icon, too. `area` is their place, or the layer around the icon and them.
void takeTapsOn(const engine::Node* area, QzBase* icon);
