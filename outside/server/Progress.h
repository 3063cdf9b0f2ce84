#pragma once

#include "outside/server/Endpoint.h"

#include <string>

namespace outside {

// The players of a progress file. A missing file is an empty world; a damaged one is set aside under a name of its own,
// never overwritten.
World readProgress(const std::string& path);

// Replaces the file at once or not at all.
bool writeProgress(const std::string& path, const std::string& text);

Gifts readGifts(const std::string& path);

} // namespace outside
