/*
 * Reads and writes single pixels of four bytes each, converts colours to and from their
 * alpha-multiplied form, and fills areas. The fill keeps its open seeds in a vector instead of
 * calling itself, so a large area doesn't deepen the call stack. It reads and paints through the
 * two point functions, which check the bounds, and it knows finished pixels by their fill colour.
 */
#include "framework/nodes/QzGraphics.h"

#include "engine/graphics/Image.h"

#include <algorithm>
#include <cstdlib>

namespace {

template <class Function>
void forEachPixel(Image* image, Function function)
{
    for (int y = 0; y < image->height(); ++y)
        for (int x = 0; x < image->width(); ++x) function(image->pixel(x, y));
}

bool isInside(const Image& image, int x, int y) { return x >= 0 && y >= 0 && x < image.width() && y < image.height(); }

// (10, 20, 30, 255) and (12, 18, 30, 250) are 2 + 2 + 0 + 5 = 9 apart, so they count as alike from
// a tolerance of 9 on.
int distance(const Color4& a, const Color4& b)
{
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a);
}

// Fills row by row: a seed paints its row in both directions and leaves one seed for each gap above and below.
class Filling {
public:
    // The boundary colours are held by reference and must outlive this object.
    Filling(Image* image, const Color4& fill, const std::vector<Color4>& boundaries, int tolerance)
        : image_(image), fill_(fill), boundaries_(boundaries), tolerance_(tolerance)
    {
    }

    void from(int x, int y)
    {
        seeds_.push_back({x, y});
        while (!seeds_.empty()) {
            const Seed seed = seeds_.back();
            seeds_.pop_back();
            // Left starts beside the seed and right on it, so right ends one past the last painted
            // pixel. The seed may itself be the boundary pixel that closes a gap: for a gap from 3
            // to 5 the seed is 6, left runs down to 3, right stays at 6, and the range is 3 to 5.
            int left = seed.x, right = seed.x;
            while (left - 1 >= 1 && paint(left - 1, seed.y)) --left;
            while (right <= image_->width() - 2 && paint(right, seed.y)) ++right;
            for (const int row : {seed.y - 1, seed.y + 1}) searchNewSeed(left, right - 1, row);
        }
    }

private:
    struct Seed {
        int x, y;
    };

    bool isBoundary(const Color4& color) const
    {
        return std::ranges::any_of(boundaries_, [&](const Color4& one) { return distance(color, one) <= tolerance_; });
    }

    bool paint(int x, int y)
    {
        if (isBoundary(QzGraphics::getImagePointColor(image_, x, y))) return false;
        QzGraphics::setImagePointColor(image_, x, y, fill_);
        return true;
    }

    void searchNewSeed(int left, int right, int y)
    {
        if (y <= 0 || y >= image_->height() - 1) return;
        bool inGap = false;
        for (int x = left; x <= right; ++x) {
            const Color4 color = QzGraphics::getImagePointColor(image_, x, y);
            // Pixels that already have the fill colour get no seed; otherwise neighbouring rows
            // would go on seeding each other without end.
            const bool fillable = distance(color, fill_) > 0 && !isBoundary(color);
            if (inGap && !fillable) seeds_.push_back({x, y});
            inGap = fillable;
        }
        // A gap that is still open at the end of the range has no closing pixel, so its own last
        // pixel becomes the seed.
        if (inGap) seeds_.push_back({right, y});
    }

    Image* image_;
    Color4 fill_;
    const std::vector<Color4>& boundaries_;
    int tolerance_;
    std::vector<Seed> seeds_;
};

} // namespace

void QzGraphics::blendAlpha(Image* image)
{
    forEachPixel(image, [](unsigned char* pixel) {
        const float alpha = pixel[3] / 255.f;
        for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>(pixel[i] * alpha);
    });
}

void QzGraphics::unblendAlpha(Image* image)
{
    forEachPixel(image, [](unsigned char* pixel) {
        const float alpha = pixel[3] / 255.f;
        // Nothing to divide by: such pixels keep their colours.
        if (alpha == 0) return;
        // Fractions cut off by blendAlpha don't come back: 200 at alpha 128 became 100 and returns
        // as 199. The limit is for colours larger than their alpha, which would not fit into the
        // byte.
        for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>(std::min(pixel[i] / alpha, 255.f));
    });
}

Color4 QzGraphics::getImagePointColor(const Image* image, int x, int y)
{
    if (!isInside(*image, x, y)) return {0, 0, 0, 0};
    // Rows lie one after the other, four bytes to a pixel: (3, 2) in a picture 10 wide starts at
    // byte (2 * 10 + 3) * 4 = 92.
    const unsigned char* pixel = image->pixels() + (static_cast<std::size_t>(y) * image->width() + x) * 4;
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

void QzGraphics::setImagePointColor(Image* image, int x, int y, const Color4& color)
{
    if (!isInside(*image, x, y)) return;
    unsigned char* pixel = image->pixel(x, y);
    pixel[0] = color.r;
    pixel[1] = color.g;
    pixel[2] = color.b;
    pixel[3] = color.a;
}

void QzGraphics::fillColor(Image* image, Vec2 point, const Color4& fill, const std::vector<Color4>& boundaries,
                           int tolerance)
{
    // An empty side would give std::clamp an upper bound of -1 below its lower bound of 0, which
    // it doesn't allow.
    if (image->width() < 1 || image->height() < 1) return;
    // On a side of 100 pixels, -3 becomes 0, 12.7 becomes 12 and 500 becomes 99.
    const auto inside = [](float value, int length) { return std::clamp(static_cast<int>(value), 0, length - 1); };
    Filling(image, fill, boundaries, tolerance).from(inside(point.x, image->width()), inside(point.y, image->height()));
}
