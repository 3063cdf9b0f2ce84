#pragma once

#include "engine/data/Files.h"

namespace engine {

// Whether the decoder may have it: an Ogg Vorbis, MP3 or WAV file, and none in which few bytes stand for hours. The
// library decodes a dozen other formats as well, and all of a file at once.
bool isSoundFile(const Bytes& file);

} // namespace engine
