#pragma once

#include "engine/core/Geometry.h"
#include "engine/data/Value.h"

// Property lists (XML): a file as a dictionary or a list, and the texts "{x,y}", "{w,h}" and "{{x,y},{w,h}}".
namespace engine::PropertyList {

ValueMap readMap(const std::string& file);
ValueList readList(const std::string& file);
ValueMap parseMap(std::string_view text);
std::string toText(const Value& value);
bool write(const ValueMap& values, const std::string& fullPath);
bool write(const ValueList& values, const std::string& fullPath);

Vec2 pointFrom(std::string_view text);
Size sizeFrom(std::string_view text);
Rect rectFrom(std::string_view text);

} // namespace engine::PropertyList
