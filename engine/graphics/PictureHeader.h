#pragma once

#include "engine/data/Files.h"

#include <optional>

namespace engine {

// What the bytes of a picture say of themselves. It is read before they are decoded, since the decoders believe any
// length and any size.
struct PictureHeader {
    enum class Kind { Png, Jpeg, Webp };
    static constexpr int LongestSide = 4096;

    Kind kind;
    int width, height;

    // None for another kind of file, for a side that is too long, and for a PNG file that isn't whole.
    static std::optional<PictureHeader> read(const Bytes& file);
};

} // namespace engine
