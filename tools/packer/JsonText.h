#pragma once

#include "engine/core/Geometry.h"

#include <string>
#include <string_view>

namespace packer {

// Writes JSON text piece by piece. Numbers have at most two decimals. The calls that write a member return true, so
// that a row of a table can end with them.
class JsonText {
public:
    bool open(const char* key = nullptr);
    bool close();
    bool openList(const char* key = nullptr);
    bool closeList();

    bool text(const char* key, std::string_view value);
    bool flag(const char* key, bool value);
    bool number(const char* key, double value);
    // {"X": 1, "Y": 2}
    bool pair(const char* key, const char* first, const char* second, engine::Vec2 value);
    // {"R": 255, "G": 0, "B": 0}
    bool color(const char* key, engine::Color4 value);
    // {"Path": "..."}
    bool file(const char* key, std::string_view path);

    std::string take() { return std::move(text_); }

private:
    void begin(const char* key);

    std::string text_;
};

} // namespace packer
