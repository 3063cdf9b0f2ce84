#pragma once

#include "engine/nodes/Node.h"

#include <string>

namespace engine {

// A rectangular grid of tiles from a ".tmx" file. Each layer of the file is a child by its name, the first at the back.
// Tiles come from pictures beside the file; layers list them as comma-separated values or as elements.
class TileMap : public Node {
public:
    // False, with a line in the log, for a missing file and for other kinds of maps.
    bool init(const std::string& file);
};

} // namespace engine
