#pragma once

#include "tools/packer/Package.h"
#include "tools/packer/Tables.h"

namespace packer {

// For tests of size: fills the tables up with copies of the real clothes until there are 20 000 items. They share the
// pictures of their originals. "server/start.json" in the package gives 5 000 of them to a new player, in a
// world with this opening day.
void addLargeWardrobe(Tables& tables, int opening, Package& package, Complaints& complaints);

} // namespace packer
