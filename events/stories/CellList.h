#pragma once

#include <vector>

class QzLayer;
class QzScrollLayer;
namespace engine {
class Node;
}

// A visible copy of a layout's pattern, which is hidden.
QzLayer* copyCell(QzLayer* pattern);

enum class ListRuns { Downwards, Sideways };
// Cells of any kinds, one after the other, that scroll inside a node of a layout.
QzScrollLayer* putCellList(engine::Node* area, const std::vector<QzLayer*>& cells, ListRuns direction, float gap = 0);
