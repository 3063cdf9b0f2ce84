/*
 * Paints SVG texts and other pictures onto a cairo surface, reads or changes its pixels directly,
 * and writes it as PNG. Cairo keeps its own view of the memory, so code that reads pixels flushes
 * the surface first, and code that writes them marks it dirty afterwards. All calculations on
 * colours have to respect that cairo stores them multiplied by alpha.
 */
#include "tools/packer/Pixels.h"

#include <algorithm>
#include <cairo.h>
#include <librsvg/rsvg.h>

namespace packer {

namespace {

// Pixels are 0xAARRGGBB with the colours multiplied by alpha.
uint32_t* rowOf(cairo_surface_t* surface, int y)
{
    // The stride counts bytes and may be larger than four times the width, so rows must be found
    // by it and only then read as whole pixels.
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                       static_cast<std::ptrdiff_t>(y) * cairo_image_surface_get_stride(surface));
}

std::shared_ptr<cairo_surface_t> makeSurface(cairo_format_t format, int width, int height)
{
    // Sides below 1 are raised to 1, so an empty box still gives a surface that can be drawn on.
    // The pointer releases the surface with its last owner.
    return {cairo_image_surface_create(format, std::max(width, 1), std::max(height, 1)), cairo_surface_destroy};
}

} // namespace

Box Box::united(const Box& other) const
{
    // An empty box adds nothing; without these lines its corner at 0, 0 would stretch the result.
    // Otherwise {2, 3, 4, 5} and {10, 1, 2, 2} give {2, 1, 10, 7}.
    if (empty()) return other;
    if (other.empty()) return *this;
    const int left = std::min(x, other.x), top = std::min(y, other.y);
    return {left, top, std::max(x + width, other.x + other.width) - left,
            std::max(y + height, other.y + other.height) - top};
}

// Copies of a Pixels share one surface, so drawing on a copy or shifting its colours changes the
// first one too.
Pixels::Pixels(int width, int height) : surface_(makeSurface(CAIRO_FORMAT_ARGB32, width, height)) {}

int Pixels::width() const { return cairo_image_surface_get_width(surface_.get()); }
int Pixels::height() const { return cairo_image_surface_get_height(surface_.get()); }

std::string Pixels::draw(const std::string& svg, float scale, float x, float y)
{
    GError* error = nullptr;
    // Works with or without an error set by the library, and frees it after copying the message.
    const auto asText = [&] {
        const std::string text = error ? error->message : "the drawing can't be read";
        g_clear_error(&error);
        return text;
    };
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    if (!drawing) return asText();

    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height))
        return "width and height are missing";
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> pen(cairo_create(surface_.get()), cairo_destroy);
    // Moving comes before scaling, so x and y are pixels of this picture and aren't scaled. With
    // scale 2 and x = 10, the drawing's point 3 comes to 16.
    cairo_translate(pen.get(), x, y);
    cairo_scale(pen.get(), scale, scale);
    const RsvgRectangle place{0, 0, width, height};
    return rsvg_handle_render_document(drawing.get(), pen.get(), &place, &error) ? "" : asText();
}

void Pixels::draw(const Pixels& picture, float scale, float x, float y)
{
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> pen(cairo_create(surface_.get()), cairo_destroy);
    cairo_translate(pen.get(), x, y);
    cairo_scale(pen.get(), scale, scale);
    cairo_set_source_surface(pen.get(), picture.surface_.get(), 0, 0);
    cairo_paint(pen.get());
}

Box Pixels::visible() const
{
    cairo_surface_flush(surface_.get());
    // The borders start the wrong way round so that the first visible pixel sets them all. If
    // right is still -1 at the end, there was none.
    int left = width(), right = -1, top = height(), bottom = -1;
    for (int y = 0; y < height(); ++y) {
        const uint32_t* row = rowOf(surface_.get(), y);
        for (int x = 0; x < width(); ++x) {
            if (row[x] >> 24 == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = y;
        }
    }
    // Both borders belong to the box, hence the 1: columns 3 to 7 are 5 wide.
    return right < 0 ? Box() : Box{left, top, right - left + 1, bottom - top + 1};
}

Pixels Pixels::cut(const Box& box) const
{
    Pixels result(box.width, box.height);
    // The negative offset brings the box's corner to 0, 0; cairo clips what lies outside the new
    // surface.
    result.draw(*this, 1, -box.x, -box.y);
    return result;
}

void Pixels::shift(const engine::ColorShift& shift)
{
    cairo_surface_flush(surface_.get());
    for (int y = 0; y < height(); ++y) {
        uint32_t* row = rowOf(surface_.get(), y);
        for (int x = 0; x < width(); ++x) {
            const uint32_t alpha = row[x] >> 24;
            // Fully transparent pixels have no colour to shift, and dividing by their alpha
            // wouldn't work.
            if (alpha == 0) continue;
            float rgb[3];
            // The alpha is divided out first: with alpha 128 a stored 64 is a colour of 0.5.
            // Rounding may have left a value slightly above alpha, so it is capped at 1.
            for (int i = 0; i < 3; ++i) rgb[i] = std::min(1.f, (row[x] >> (16 - 8 * i) & 0xff) / float(alpha));
            shift.apply(rgb);
            row[x] = alpha << 24;
            // Multiplied by alpha again and rounded: 0.5 * 128 + 0.5 is cut to 64. The colours
            // must still lie between 0 and 1 here, or the bits would run into the next channel.
            for (int i = 0; i < 3; ++i) row[x] |= static_cast<uint32_t>(rgb[i] * alpha + 0.5f) << (16 - 8 * i);
        }
    }
    cairo_surface_mark_dirty(surface_.get());
}

engine::Bytes Pixels::png() const
{
    // Opaque pictures need no alpha channel, which makes large backgrounds smaller.
    std::shared_ptr<cairo_surface_t> written = surface_;
    cairo_surface_flush(surface_.get());
    bool opaque = true;
    for (int y = 0; y < height() && opaque; ++y) {
        const uint32_t* row = rowOf(surface_.get(), y);
        opaque = std::all_of(row, row + width(), [](uint32_t pixel) { return pixel >> 24 == 0xff; });
    }
    if (opaque) {
        // RGB24 also uses 32 bits a pixel and ignores the upper eight, so whole rows can be
        // copied. With full alpha the multiplied colours are the plain ones.
        written = makeSurface(CAIRO_FORMAT_RGB24, width(), height());
        for (int y = 0; y < height(); ++y) std::copy_n(rowOf(surface_.get(), y), width(), rowOf(written.get(), y));
        cairo_surface_mark_dirty(written.get());
    }

    engine::Bytes bytes;
    // Captures nothing, since cairo takes a plain function; the bytes to append to come through
    // the first argument.
    const auto append = [](void* target, const unsigned char* data, unsigned length) {
        auto& bytes = *static_cast<engine::Bytes*>(target);
        bytes.insert(bytes.end(), data, data + length);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_write_to_png_stream(written.get(), append, &bytes);
    return bytes;
}

} // namespace packer
