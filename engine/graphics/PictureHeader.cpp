#include "engine/graphics/PictureHeader.h"

#include <webp/decode.h>

namespace engine {
namespace {

using namespace std::literals;
using Kind = PictureHeader::Kind;

constexpr std::string_view PngBeginning = "\x89PNG\r\n\x1a\n\0\0\0\rIHDR"sv, JpegBeginning = "\xff\xd8"sv;

// The highest byte comes first.
uint32_t numberAt(std::string_view file, std::size_t place, int bytes)
{
    uint32_t number = 0;
    for (const char byte : file.substr(place, bytes)) number = number << 8 | static_cast<uint8_t>(byte);
    return number;
}

std::optional<PictureHeader> bounded(Kind kind, uint32_t width, uint32_t height)
{
    constexpr uint32_t longest = PictureHeader::LongestSide;
    if (width == 0 || height == 0 || width > longest || height > longest) return std::nullopt;
    return PictureHeader{kind, static_cast<int>(width), static_cast<int>(height)};
}

// Chunks of length, name, content and checksum. A few bytes of a packed one can stand for megabytes, which take the
// decoder a tenth of a second; more than one or two are rare.
std::optional<PictureHeader> readPng(std::string_view file)
{
    constexpr std::size_t signature = 8, aroundContent = 12;
    constexpr int mostPacked = 8;
    int packed = 0;
    for (std::size_t chunk = signature; chunk + aroundContent <= file.size();) {
        const std::size_t length = numberAt(file, chunk, 4);
        if (length > file.size() - chunk - aroundContent) break;
        const std::string_view name = file.substr(chunk + 4, 4);
        if (name == "IEND") return bounded(Kind::Png, numberAt(file, 16, 4), numberAt(file, 20, 4));
        if ((name == "zTXt" || name == "iTXt" || name == "iCCP") && ++packed > mostPacked) break;
        chunk += aroundContent + length;
    }
    return std::nullopt;
}

// Each pass over a whole picture costs time and memory, and may take few bytes. Ten are usual.
bool hasManyScans(std::string_view file)
{
    constexpr int most = 64;
    int scans = 0;
    for (std::size_t at = 0; scans <= most && (at = file.find("\xff\xda", at)) != file.npos; at += 2) ++scans;
    return scans > most;
}

// Segments of a marker, a length that counts itself, and the content. The first frame has the size.
std::optional<PictureHeader> readJpeg(std::string_view file)
{
    constexpr std::size_t frameWithSize = 9;
    for (std::size_t segment = JpegBeginning.size(); segment + frameWithSize <= file.size();) {
        const uint32_t marker = numberAt(file, segment, 2);
        const bool isTable = marker == 0xffc4 || marker == 0xffcc || (marker >= 0xffdb && marker <= 0xfffe);
        if (marker == 0xffff)
            ++segment; // padding
        else if (isTable)
            segment += 2 + numberAt(file, segment + 2, 2);
        else if (marker >= 0xffc0 && marker <= 0xffcf)
            return bounded(Kind::Jpeg, numberAt(file, segment + 7, 2), numberAt(file, segment + 5, 2));
        else
            break;
    }
    return std::nullopt;
}

} // namespace

std::optional<PictureHeader> PictureHeader::read(const Bytes& file)
{
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    if (text.starts_with(PngBeginning)) return readPng(text);
    if (text.starts_with(JpegBeginning)) return hasManyScans(text) ? std::nullopt : readJpeg(text);
    int width = 0, height = 0;
    if (!WebPGetInfo(file.data(), file.size(), &width, &height)) return std::nullopt;
    return bounded(Kind::Webp, static_cast<uint32_t>(width), static_cast<uint32_t>(height));
}

} // namespace engine
