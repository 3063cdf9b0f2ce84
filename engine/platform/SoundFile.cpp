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
    const int64_t channels = numberAt(file, chunk + 10, 2), rate = numberAt(file, chunk + 12, 4);
    const int64_t bits = std::max<int64_t>(channels * numberAt(file, chunk + 22, 2), 1);
    return rate >= lowestRate && std::ssize(file) * 8 / bits <= LongestSound * rate;
}

struct Mp3Frame {
    std::size_t length = 0; // 0 for what is none
    uint32_t rate = 0, samples = 0;
};

Mp3Frame mp3FrameAt(std::string_view file, std::size_t place)
{
    constexpr uint32_t rates[] = {44100, 48000, 32000}, halvings[] = {2, 0, 1, 0}; // of version 2.5, none, 2 and 1
    constexpr uint32_t kilobits[][15] = {{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},
                                         {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};
    const uint32_t kind = numberAt(file, place + 1, 1), form = numberAt(file, place + 2, 1);
    const uint32_t version = kind >> 3 & 3, bitrate = form >> 4, rate = form >> 2 & 3;
    const bool isHeader = numberAt(file, place, 1) == 0xff && (kind & 0xe6) == 0xe2 && version != 1;
    if (!isHeader || bitrate == 0 || bitrate == 15 || rate == 3) return {};
    Mp3Frame frame{.rate = rates[rate] >> halvings[version], .samples = version == 3 ? 1152u : 576u};
    frame.length = frame.samples / 8 * kilobits[version == 3][bitrate] * 1000 / frame.rate + (form >> 1 & 1);
    return frame;
}

// What titles and covers take before the sound.
std::size_t tagLength(std::string_view file)
{
    std::size_t length = 0;
    if (!file.starts_with("ID3") || numberAt(file, 3, 1) == 0xff || numberAt(file, 4, 1) == 0xff) return 0;
    for (std::size_t place = 6; place < 10; ++place) {
        const uint32_t sevenBits = numberAt(file, place, 1);
        if (sevenBits > 0x7f) return 0;
        length = length << 7 | sevenBits;
    }
    return length + 10;
}

// A tag, and frames that each tell their length. Whatever else lies between them may be frames of the longest kind to
// the decoder.
bool isMp3(std::string_view file)
{
    constexpr int bytesASecond = 1000;
    if (!file.starts_with("ID3") && (numberAt(file, 0, 1) != 0xff || numberAt(file, 1, 1) < 0xe0)) return false;
    double seconds = 0;
    int64_t others = 0;
    for (std::size_t place = tagLength(file); place < file.size();) {
        const Mp3Frame frame = mp3FrameAt(file, place);
        const std::size_t next = place + frame.length;
        const bool isFrame = frame.length > 0 && (next >= file.size() || mp3FrameAt(file, next).rate == frame.rate);
        if (isFrame) seconds += static_cast<double>(frame.samples) / frame.rate;
        others += !isFrame;
        place = isFrame ? next : place + 1;
    }
    return seconds + static_cast<double>(others) / bytesASecond <= LongestSound;
}

} // namespace

bool isSoundFile(const Bytes& file)
{
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    return text.starts_with("OggS") ? isVorbis(text) : isWave(text) || isMp3(text);
}

} // namespace engine
