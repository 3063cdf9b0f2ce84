#pragma once

#include "engine/core/Geometry.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Label;
class Node;
} // namespace engine

// Texts with tags in them, as the rich-text widgets read them.
namespace markup {

// Makes a text that others wrote safe to stand in a markup: the widgets show it exactly as it is, whatever it contains.
std::string escape(std::string_view text);
// What escape() made safe, as it is shown.
std::string unescape(std::string_view text);

// The value in double quotes after the keyword; none for a tag without that keyword.
std::optional<std::string_view> attribute(std::string_view tag, std::string_view keyword);
// The same for values that can be read; others are reported in the log and count as missing.
std::optional<float> sizeAttribute(std::string_view tag);
std::optional<engine::Color4> colorAttribute(std::string_view tag, std::string_view keyword);
// No text is larger than a dialog or too small to be seen.
float boundedSize(float size);

// Pieces of text and pictures, set one after another into rows. A piece that is too wide for the rest of its row goes
// on in the next one: between words if that is possible, else between characters.
class Rows {
public:
    struct Row {
        std::vector<engine::Node*> pieces;
        float width = 0, height = 0;
    };
    using LabelFactory = std::function<engine::Label*(const std::string&)>;

    // Of this width at most; infinite for rows that never break.
    explicit Rows(float width) : width_(width) {}

    void addText(std::string_view text, const LabelFactory& newLabel);
    void addPicture(engine::Node* picture);
    void startRow() { rows_.emplace_back(); }

    std::vector<Row>& all() { return rows_; }

private:
    void add(engine::Node* piece);
    std::size_t fittingPart(std::string_view text, const LabelFactory& newLabel) const;

    float width_;
    std::vector<Row> rows_{1};
};

} // namespace markup
