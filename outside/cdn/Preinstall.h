#pragma once

namespace outside {

// Leaves the writable folder as the download of the package of further clothes would have: for tests and rehearsals,
// which begin in the middle of the game.
void preinstallClothes();

} // namespace outside
