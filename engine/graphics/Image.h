#pragma once

#include "engine/core/Object.h"
#include "engine/data/Files.h"

#include <memory>
#include <string>

struct SDL_Surface;

namespace engine {

// RGBA bytes in memory, rows from the top. The kind of file is told by its content, not by its name.
class Image : public Object {
public:
    // False when the file is missing or broken. Pictures are premultiplied with their alpha unless told otherwise.
    bool init(const std::string& file, bool premultiply = true);
    bool init(const Bytes& encoded, bool premultiply = true);
    bool init(int width, int height);

    int width() const { return width_; }
    int height() const { return height_; }
    bool isPremultiplied() const { return premultiplied_; }
    unsigned char* pixels() { return pixels_; }
    const unsigned char* pixels() const { return pixels_; }
    unsigned char* pixel(int x, int y) { return pixels_ + (static_cast<std::size_t>(y) * width_ + x) * 4; }

    // PNG or JPEG by the file's ending.
    bool save(const std::string& fullPath, bool dropAlpha = false) const;

private:
    using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;
    bool take(Surface surface);

    int width_ = 0, height_ = 0;
    bool premultiplied_ = true;
    Surface surface_{nullptr, nullptr};
    unsigned char* pixels_ = nullptr; // of the surface, without gaps between the rows
};

} // namespace engine
