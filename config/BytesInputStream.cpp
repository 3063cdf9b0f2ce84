/*
 * Opens config files as streams and holds the longer reads, which check what is left before they
 * move on.
 */
#include "config/BytesInputStream.h"

#include "config/ConfigTableWriter.h"
#include "engine/data/Files.h"

#include <algorithm>

std::unique_ptr<BytesInputStream> BytesInputStream::openFile(const std::string& path)
{
    auto bytes = engine::Files::get().read(path);
    if (bytes.empty()) return nullptr;
    return std::make_unique<BytesInputStream>(std::move(bytes));
}

bool BytesInputStream::isBytesStream(const unsigned char* bytes, std::size_t length)
{
    constexpr std::size_t start = 6; // after a number and the marker's length
    constexpr std::string_view marker = ConfigTableWriter::marker;
    // The length is compared first, so that short input is never read past its end.
    return length >= start + marker.size() && std::equal(marker.begin(), marker.end(), bytes + start);
}

void BytesInputStream::readFully(std::vector<unsigned char>& bytes)
{
    const auto taken = take(bytes.size());
    std::copy(taken.begin(), taken.end(), bytes.begin());
}

void BytesInputStream::read(std::vector<unsigned char>& bytes)
{
    const uint32_t count = readUInt();
    // Checked here because take() would return an empty text and the list would be cleared. The
    // count itself stays consumed.
    if (count > remaining()) {
        ranOut_ = true;
        return;
    }
    const auto taken = take(count);
    bytes.assign(taken.begin(), taken.end());
}

void BytesInputStream::skip(std::size_t count)
{
    // Unlike a read that doesn't fit, this moves to the end: skipping 8 of 5 bytes leaves 0.
    if (count > remaining()) ranOut_ = true;
    position_ += std::min(count, remaining());
}
