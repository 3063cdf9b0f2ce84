#pragma once

#include "tools/packer/Tables.h"

namespace packer {

// Carries on the series of contests.tsv: the themes that the tables hold come again in turn, with their requirements,
// until there are as many contests as the sheet says, and at least `least`.
void repeatContests(const Sheet& series, int least, Tables& tables, Complaints& complaints);

} // namespace packer
