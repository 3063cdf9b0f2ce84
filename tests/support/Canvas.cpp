/*
 * Translates between pixels and letters through one table. rows() reads the target back and looks
 * up each colour, image() goes the other way, and picture() makes a texture of that image.
 */
#include "tests/support/Canvas.h"

#include <map>

using namespace engine;

namespace {

const std::map<char, Color4> Letters{{'r', {255, 0, 0}},     {'g', {0, 255, 0}}, {'b', {0, 0, 255}},
                                     {'w', {255, 255, 255}}, {'k', {0, 0, 0}},   {'.', {0, 0, 0, 0}}};

} // namespace

std::string Canvas::rows() const
{
    std::string rows;
    Image* image = target_->readBack();
    for (int y = 0; y < image->height(); ++y) {
        for (int x = 0; x < image->width(); ++x) {
            const unsigned char* c = image->pixel(x, y);
            // All four channels have to match exactly; a slightly blended edge gives '?'.
            const auto known =
                std::ranges::find(Letters, Color4{c[0], c[1], c[2], c[3]}, &std::pair<const char, Color4>::second);
            rows += known == Letters.end() ? '?' : known->first;
        }
        if (y + 1 < image->height()) rows += '\n';
    }
    return rows;
}

Image* Canvas::image(const std::string& rows)
{
    const int width = static_cast<int>(std::min(rows.find('\n'), rows.size()));
    const int height = static_cast<int>(std::ranges::count(rows, '\n')) + 1;
    Image* image = create<Image>(width, height);
    for (int i = 0; i < width * height; ++i) {
        // i / width skips the line breaks passed so far. With a width of 3, pixel 4 is letter 5,
        // at (1, 1). A letter outside the table throws.
        const Color4 c = Letters.at(rows[i + i / width]);
        std::ranges::copy(std::array{c.r, c.g, c.b, c.a}, image->pixel(i % width, i / width));
    }
    return image;
}

Texture* Canvas::picture(const std::string& rows) { return create<Texture>(image(rows)); }
