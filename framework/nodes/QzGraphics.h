#pragma once

#include "engine/core/Geometry.h"

#include <vector>

namespace engine {
class Image;
}
using namespace engine;

// Work on single pixels of a picture in memory. Points outside the picture are transparent and can't be painted.
namespace QzGraphics {

Color4 getImagePointColor(const Image* image, int x, int y);
void setImagePointColor(Image* image, int x, int y, const Color4& color);

// Nothing in the game calls these.

// Multiplies the colours with their alpha, and undoes it.
void blendAlpha(Image* image);
void unblendAlpha(Image* image);
// Paints everything around the point up to pixels that are like one of the boundary colours: the differences of their
// four values, added up, are at most the tolerance. The outermost pixels of the picture stay, except in the point's
// own row.
void fillColor(Image* image, Vec2 point, const Color4& fill, const std::vector<Color4>& boundaries, int tolerance);

} // namespace QzGraphics
