#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Reads big-endian numbers and length-prefixed texts from bytes that it owns, front to back. A read that doesn't fit
// into what is left gives 0 or the empty text and is remembered: see ranOut().
class BytesInputStream {
public:
    // The whole file; none when it is missing or empty.
    static std::unique_ptr<BytesInputStream> openFile(const std::string& path);

    explicit BytesInputStream(std::vector<unsigned char> bytes) : bytes_(std::move(bytes)) {}

    uint8_t readByte() { return static_cast<uint8_t>(readNumber(1)); }
    int16_t readShort() { return static_cast<int16_t>(readNumber(2)); }
    uint16_t readUShort() { return static_cast<uint16_t>(readNumber(2)); }
    int32_t readInt() { return static_cast<int32_t>(readNumber(4)); }
    uint32_t readUInt() { return readNumber(4); }

    // The same without a copy; lives as long as the stream.
    std::string_view readShortView() { return take(readUShort()); }

    // Replaces the list by bytes that follow their count in 4 bytes, or leaves it alone.
    void read(std::vector<unsigned char>& bytes);
    void skip(std::size_t count);

    std::size_t remaining() const { return bytes_.size() - position_; }
    bool ranOut() const { return ranOut_; }

    // Nothing in the game calls these.

    // True for the bytes of a config table file.
    static bool isBytesStream(const unsigned char* bytes, std::size_t length);
    // A text after its length in 2 bytes, or in 4. When the text doesn't fit, only the length is consumed.
    std::string readShortString() { return std::string(readShortView()); }
    std::string readString() { return std::string(take(readUInt())); }
    // Fills the list with as many bytes as it already holds, or leaves it alone.
    void readFully(std::vector<unsigned char>& bytes);

private:
    uint32_t readNumber(std::size_t size)
    {
        if (size > remaining()) return ranOut_ = true, 0;
        uint32_t number = 0;
        for (std::size_t i = 0; i < size; ++i) number = number << 8 | bytes_[position_++];
        return number;
    }

    std::string_view take(std::size_t count)
    {
        if (count > remaining()) return ranOut_ = true, std::string_view();
        const auto* text = reinterpret_cast<const char*>(bytes_.data()) + position_;
        position_ += count;
        return {text, count};
    }

    std::vector<unsigned char> bytes_;
    std::size_t position_ = 0;
    bool ranOut_ = false;
};
