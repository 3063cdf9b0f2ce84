#pragma once

#include "engine/core/Geometry.h"
#include "tools/packer/Complaints.h"

#include <string>
#include <vector>

namespace packer {

// A thing that a source names and that has to be there.
struct Mention {
    enum Kind { Picture, Layout, Skeleton, File, Row };

    Kind kind;
    std::string name;  // path in the package, or the key of a row
    std::string table; // Row: where the row is looked up
    Place place;
    engine::Size size; // Picture: how large it is shown, when that is known
};

using Mentions = std::vector<Mention>;

} // namespace packer
