/*
 * Decodes pictures into one gapless block of RGBA bytes and writes such blocks back to files.
 * Loading by name reads the bytes and hands them to the loading from bytes, which has
 * PictureHeader check them before decode() runs. Loaded and blank pictures both end in take(),
 * which alone sets the surface, the size and the pixel pointer. Colours are multiplied by alpha
 * after take(), and save() undoes this on a copy.
 */
#include "engine/graphics/Image.h"

#include "engine/core/Log.h"
#include "engine/graphics/PictureHeader.h"

#include <SDL_image.h>

#include <algorithm>
#include <cctype>

namespace engine {
namespace {

void premultiply(uint32_t* pixels, std::size_t count)
{
    for (std::size_t i = 0; i < count; ++i) {
        const uint32_t pixel = pixels[i], alpha = pixel >> 24;
        // Two channels at a time: x / 255 is (x + 128 + (x + 128) / 256) / 256.
        const auto times = [alpha](uint32_t channels) {
            // Both products fit their 16 bits, as 255 * 255 + 128 is 65153, so neither channel
            // spills into the other. A channel of 200 at alpha 128 becomes 100.
            const uint32_t product = channels * alpha + 0x800080;
            return (product + (product >> 8 & 0xff00ff)) >> 8 & 0xff00ff;
        };
        pixels[i] = alpha << 24 | times(pixel & 0xff00ff) | (times(pixel >> 8 & 0xff) << 8);
    }
}

// The reverse; what was lost in dark colours stays lost.
void straighten(unsigned char* pixels, std::size_t count)
{
    for (unsigned char* pixel = pixels; pixel < pixels + count * 4; pixel += 4) {
        const unsigned alpha = pixel[3];
        // Alpha 0 would divide by zero, and at 255 the colour is already right. In between, 100 at
        // alpha 128 becomes 199.
        if (alpha == 0 || alpha == 255) continue;
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = static_cast<unsigned char>(std::min(255u, (pixel[channel] * 255u + alpha / 2) / alpha));
    }
}

SDL_Surface* decode(PictureHeader::Kind kind, const Bytes& encoded)
{
    // Loads the decoders once, before several workers ask for them.
    static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);
    static_cast<void>(formats);

    // Not by the library's own guess, which would take a dozen other formats as well.
    constexpr SDL_Surface* (*decoders[])(SDL_RWops*) = {IMG_LoadPNG_RW, IMG_LoadJPG_RW, IMG_LoadWEBP_RW};
    SDL_RWops* source = SDL_RWFromConstMem(encoded.data(), static_cast<int>(encoded.size()));
    // The table is indexed by Kind and must keep its order. These loaders leave the source open,
    // so it is closed below whether they succeed or not.
    SDL_Surface* surface = decoders[static_cast<int>(kind)](source);
    SDL_RWclose(source);
    return surface;
}

bool endsWith(std::string text, std::string_view ending)
{
    for (char& c : text) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return text.ends_with(ending);
}

} // namespace

bool Image::init(const std::string& file, bool premultiplied)
{
    const Bytes encoded = Files::get().read(file);
    if (encoded.empty()) {
        Log::print(Log::Warning, "Image", "no picture: %s", file.c_str());
        return false;
    }
    if (init(encoded, premultiplied)) return true;
    Log::print(Log::Warning, "Image", "broken picture: %s", file.c_str());
    return false;
}

bool Image::init(const Bytes& encoded, bool premultiplied)
{
    const std::optional<PictureHeader> header = PictureHeader::read(encoded);
    if (!header) return false;
    Surface surface(decode(header->kind, encoded), SDL_FreeSurface);
    if (!surface) return false;
    // Asked before the conversion, since RGBA32 has an alpha channel even for an opaque picture. A
    // palette counts because its entries may be transparent.
    const bool transparent = SDL_ISPIXELFORMAT_ALPHA(surface->format->format) || surface->format->palette;
    // The conversion is done before reset() frees the old surface. If it fails, the surface is
    // null and take() refuses it.
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!take(std::move(surface))) return false;
    premultiplied_ = premultiplied;
    if (premultiplied && transparent)
        premultiply(reinterpret_cast<uint32_t*>(pixels_), static_cast<std::size_t>(width_) * height_);
    return true;
}

bool Image::init(int width, int height)
{
    if (width <= 0 || height <= 0) return false;
    return take({SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface});
}

bool Image::take(Surface surface)
{
    // pixel() and premultiply() step over the rows without gaps, so a row of three pixels must
    // take exactly 12 bytes. On refusal the former picture stays.
    if (!surface || surface->pitch != surface->w * 4) return false;
    surface_ = std::move(surface);
    width_ = surface_->w;
    height_ = surface_->h;
    pixels_ = static_cast<unsigned char*>(surface_->pixels);
    return true;
}

bool Image::save(const std::string& fullPath, bool dropAlpha) const
{
    if (!surface_) return false;
    const Surface copy(
        SDL_ConvertSurfaceFormat(surface_.get(), dropAlpha ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32, 0),
        SDL_FreeSurface);
    if (!copy) return false;
    // Only the copy is changed. Without alpha it has three bytes a pixel and keeps the multiplied
    // colours, as if seen on black.
    if (premultiplied_ && !dropAlpha)
        straighten(static_cast<unsigned char*>(copy->pixels), static_cast<std::size_t>(width_) * height_);
    if (endsWith(fullPath, ".png")) return IMG_SavePNG(copy.get(), fullPath.c_str()) == 0;
    if (endsWith(fullPath, ".jpg") || endsWith(fullPath, ".jpeg"))
        return IMG_SaveJPG(copy.get(), fullPath.c_str(), 90) == 0;
    return false;
}

} // namespace engine
