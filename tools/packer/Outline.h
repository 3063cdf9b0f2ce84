#pragma once

#include "engine/core/Geometry.h"
#include "tools/packer/Complaints.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The indented text forms that layouts, sounds, skeletons and particles are written in.
namespace packer {

// `text`, `"text with blanks"`, `key=text` or `key="text with blanks"`
struct Word {
    std::string key, text;
    bool quoted = false;
};

// A line and the lines indented below it.
struct Block {
    Place place;
    std::vector<Word> words; // never empty
    std::vector<Block> below;

    const std::string& word(std::size_t index) const;
};

std::vector<Block> readOutline(const std::string& file, std::string_view text, Complaints& complaints);

// What a word says when all of it has the form: "12.5", "12,-3", "200x80", "#ff8800" or "#ff880080".
std::optional<float> asNumber(std::string_view text);
std::optional<engine::Vec2> asPoint(std::string_view text);
std::optional<engine::Size> asSize(std::string_view text);
std::optional<engine::Color4> asColor(std::string_view text);
bool isWholeNumber(std::string_view text);

std::vector<std::string> split(std::string_view text, char separator);

} // namespace packer
