/*
 * Decodes picture files into a packed buffer of four-byte RGBA pixels and writes that buffer out
 * as PNG or JPEG. Loading by name reads the bytes and passes them to the encoded form of init,
 * which decodes them, has the size form allocate the buffer and then fills it row by row.
 * premultiplied_ records whether the colours were multiplied by alpha on the way in, so that save
 * can divide it out again.
 */
#include "engine/Image.h"

#include "engine/Log.h"

#include <SDL_image.h>

#include <cstring>

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// SDL keeps its last error for each thread and doesn't hear when a worker ends.
struct ThreadEnd {
    ~ThreadEnd() { SDL_TLSCleanup(); }
};

Surface decode(const Bytes& encoded)
{
    // Constructed at the first decode on each thread, so its destructor runs when that thread
    // ends.
    thread_local const ThreadEnd threadEnd;
    static_cast<void>(threadEnd);
    // Loads the decoders once, before several workers ask for them.
    static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);
    static_cast<void>(formats);
    Surface surface(IMG_Load_RW(SDL_RWFromConstMem(encoded.data(), static_cast<int>(encoded.size())), 1),
                    SDL_FreeSurface);
    // Callers copy four bytes a pixel in R, G, B, A order, so other formats are converted. A
    // failed conversion leaves the surface null.
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32)
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    return surface;
}

void copyPremultiplied(const unsigned char* from, unsigned char* to, std::size_t pixels)
{
    for (std::size_t i = 0; i < pixels * 4; i += 4) {
        const unsigned alpha = from[i + 3];
        for (int channel = 0; channel < 3; ++channel) {
            // Rounded division by 255 with shifts alone: 200 at alpha 128 gives 25728, then (25728
            // + 100) >> 8 = 100.
            const unsigned product = from[i + channel] * alpha + 128;
            to[i + channel] = static_cast<unsigned char>((product + (product >> 8)) >> 8);
        }
        to[i + 3] = static_cast<unsigned char>(alpha);
    }
}

void copyStraight(const unsigned char* from, unsigned char* to, std::size_t pixels)
{
    for (std::size_t i = 0; i < pixels * 4; i += 4) {
        const unsigned alpha = from[i + 3];
        // Undoes the multiplication with rounding, though small losses remain: 100 at alpha 128
        // gives 199, not 200. Alpha 0 has no colour to recover, and the cap holds colours larger
        // than their alpha.
        for (int channel = 0; channel < 3; ++channel)
            to[i + channel] =
                alpha ? static_cast<unsigned char>(std::min(255u, (from[i + channel] * 255u + alpha / 2) / alpha)) : 0;
        to[i + 3] = static_cast<unsigned char>(alpha);
    }
}

bool endsWith(std::string text, std::string_view ending)
{
    for (char& c : text) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return text.ends_with(ending);
}

} // namespace

bool Image::init(const std::string& file, bool premultiply)
{
    const Bytes encoded = Files::get().read(file);
    if (encoded.empty()) {
        Log::print(Log::Warning, "Image", "no picture: %s", file.c_str());
        return false;
    }
    if (init(encoded, premultiply)) return true;
    Log::print(Log::Warning, "Image", "broken picture: %s", file.c_str());
    return false;
}

bool Image::init(const Bytes& encoded, bool premultiply)
{
    if (encoded.empty()) return false;
    const Surface surface = decode(encoded);
    if (!surface || !init(surface->w, surface->h)) return false;
    premultiplied_ = premultiply;
    const std::size_t row = static_cast<std::size_t>(width_) * 4;
    for (int y = 0; y < height_; ++y) {
        // Surface rows may be padded, so the source advances by pitch, not by width times 4.
        const auto* from = static_cast<const unsigned char*>(surface->pixels) + y * surface->pitch;
        if (premultiply)
            copyPremultiplied(from, pixel(0, y), width_);
        else
            std::memcpy(pixel(0, y), from, row);
    }
    return true;
}

bool Image::init(int width, int height)
{
    if (width <= 0 || height <= 0) return false;
    width_ = width;
    height_ = height;
    pixels_.assign(static_cast<std::size_t>(width) * height * 4, 0);
    return true;
}

bool Image::save(const std::string& fullPath, bool dropAlpha) const
{
    if (pixels_.empty()) return false;
    // The surface below borrows this memory, so the copy must outlive it.
    Bytes bytes = pixels_;
    // Without alpha the colours stay multiplied, which looks like the picture laid over black.
    if (premultiplied_ && !dropAlpha) copyStraight(pixels_.data(), bytes.data(), bytes.size() / 4);
    Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(bytes.data(), width_, height_, 32, width_ * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    if (dropAlpha && surface) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGB24, 0));
    if (!surface) return false;
    // The ending alone picks the format, in either case of letters; an unknown one writes nothing
    // and returns false.
    if (endsWith(fullPath, ".png")) return IMG_SavePNG(surface.get(), fullPath.c_str()) == 0;
    if (endsWith(fullPath, ".jpg") || endsWith(fullPath, ".jpeg"))
        return IMG_SaveJPG(surface.get(), fullPath.c_str(), 90) == 0;
    return false;
}

} // namespace engine
