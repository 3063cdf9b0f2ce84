#pragma once

#include <string>

namespace packer {

// A quiet rounded rectangle with a name in it, as SVG elements. The colour comes from the name.
std::string placeholder(const std::string& name, float x, float y, float width, float height);
// The same as a whole drawing.
std::string placeholderDrawing(const std::string& name, float width, float height);

} // namespace packer
