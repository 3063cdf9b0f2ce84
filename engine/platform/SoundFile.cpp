#include "engine/platform/SoundFile.h"

namespace engine {
namespace {

constexpr int64_t LongestSound = 30 * 60; // seconds

// The lowest byte comes first. 0 beyond the end.
uint32_t numberAt(std::string_view file, std::size_t place, int bytes)
{
    uint32_t number = 0;
    while (bytes-- > 0)
        if (place + bytes < file.size()) number = number << 8 | static_cast<uint8_t>(file[place + bytes]);
    return number;
}

// One stream of pages. Each packet gives half a long block at most.
bool isVorbis(std::string_view file)
{
    constexpr std::size_t head = 27;
    constexpr uint32_t beginsStream = 2;
    int64_t samples = 0, rate = 0, halfBlock = 0;
    for (std::size_t page = 0; page < file.size();) {
        const bool begins = numberAt(file, page + 5, 1) & beginsStream;
        if (!file.substr(page).starts_with("OggS") || begins != (page == 0)) return false;
        const std::size_t lengths = page + head, content = lengths + numberAt(file, page + 26, 1);
        if (content >= file.size()) break; // it was cut off
        if (page == 0) {
            if (!file.substr(content).starts_with("\1vorbis")) return false;
            rate = numberAt(file, content + 12, 4);
            halfBlock = (1 << (numberAt(file, content + 28, 1) >> 4)) / 2;
        }
        page = content;
        for (std::size_t i = lengths; i < content; ++i) {
            const uint32_t length = numberAt(file, i, 1);
            if (length < 255) samples += halfBlock;
            page += length;
        }
    }
    return samples <= LongestSound * rate;
}

// Chunks of a name, a length and an even number of bytes. Notes of a studio may come before the format.
bool isWave(std::string_view file)
{
    constexpr uint32_t lowestRate = 8000;
    if (!file.starts_with("RIFF") || file.find("WAVE") != 8) return false;
    std::size_t chunk = 12;
    while (chunk < file.size() && !file.substr(chunk).starts_with("fmt ")) {
        const std::size_t length = numberAt(file, chunk + 4, 4);
        chunk += 8 + length + length % 2;
    }
    return numberAt(file, chunk + 12, 4) >= lowestRate;
}

bool isMp3(std::string_view file)
{
    return file.starts_with("ID3") || (numberAt(file, 0, 1) == 0xff && numberAt(file, 1, 1) >= 0xe0);
}

} // namespace

bool isSoundFile(const Bytes& file)
{
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    return text.starts_with("OggS") ? isVorbis(text) : isWave(text) || isMp3(text);
}

} // namespace engine
