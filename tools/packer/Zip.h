#pragma once

#include "engine/data/Files.h"

#include <map>
#include <string>

namespace packer {

// The same files always give the same bytes. Names are taken as they are. Empty when it fails.
engine::Bytes zipOf(const std::map<std::string, engine::Bytes>& files);

} // namespace packer
