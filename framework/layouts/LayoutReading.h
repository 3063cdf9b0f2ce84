#pragma once

#include "engine/core/Geometry.h"

#include <string>
#include <string_view>

namespace engine {
class Json;
class Node;
} // namespace engine

// What both layout formats read alike.
namespace layout {

// The file that a member such as "FileData" names; "" without one.
std::string fileOf(const engine::Json& json, std::string_view key);
// Its parts are named "R", "G" and "B", in the older format with something in front; white without them.
engine::Color3 colorOf(const engine::Json& json, const std::string& prefix = {});
// The number of a frame or a count of them: a million at most, so that two can be added and subtracted.
int frameOf(const engine::Json& json, std::string_view key);
// The atlas that belongs to a skeleton file, and the picture of a bitmap font.
std::string withEnding(std::string file, std::string_view ending, std::string_view newEnding);
// Moves the entries of a vertical list down until the first one no longer sticks out at the top.
void alignFirstEntry(engine::Node* list);

} // namespace layout
