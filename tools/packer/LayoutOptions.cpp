/*
 * Turns the options of a node into JSON members. Each row of the table joins a name, the kinds
 * that take it and a function that writes it; findOption picks the row and writeOption calls its
 * function with the node and the output. The functions return false for a value they can't read,
 * which the caller turns into a complaint. JsonText is only appended to here, so members written
 * before a failure stay in the text.
 */
#include "tools/packer/LayoutNode.h"

#include <algorithm>
#include <array>

using engine::Size;
using engine::Vec2;

namespace packer::layout {

// Writes nothing when the text is no colour, so a caller can pass the result straight on.
bool writeColor(JsonText& json, const char* key, std::string_view text)
{
    const auto color = asColor(text);
    if (color) json.color(key, *color);
    return color.has_value();
}

// The cast drops the fraction: 12.7 is written as 12 and -12.7 as -12.
bool writeInt(JsonText& json, const char* key, std::string_view text)
{
    const auto value = asNumber(text);
    if (value) json.number(key, static_cast<int>(*value));
    return value.has_value();
}

namespace {

// What an option function may use besides its value. It holds references and is built for a single
// call in writeOption.
struct OptionTarget {
    JsonText& json;
    const Node& node;
    const LayoutCompiler::PictureSize& pictureSize;
};

// One number scales both axes, so 1.5 means 1.5,1.5; a pair such as 1,-1 sets them apart.
bool writeScale(const OptionTarget& to, const std::string& value)
{
    const auto single = asNumber(value);
    const auto scale = single ? Vec2{*single, *single} : asPoint(value);
    if (scale) to.json.pair("Scale", "ScaleX", "ScaleY", *scale);
    return scale.has_value();
}

// Serves both `rotate` and `skew`. An equal skew on both axes is a plain rotation, so rotate=30
// writes 30 twice, while skew=30,0 slants the node.
bool writeSkew(const OptionTarget& to, const std::string& value)
{
    const auto single = asNumber(value);
    const auto skew = single ? Vec2{*single, *single} : asPoint(value);
    if (!skew) return false;
    to.json.number("RotationSkewX", skew->x);
    to.json.number("RotationSkewY", skew->y);
    return true;
}

// One colour, or two with ".." between them for a gradient. A single colour writes index 1 and
// SingleColor; two write index 2, FirstColor and EndColor. BackColorAlpha comes from the first
// colour in both cases.
bool writeFill(const OptionTarget& to, const std::string& value)
{
    const std::size_t dots = value.find("..");
    // Without dots the count is npos, and substr then gives the whole value.
    const auto first = asColor(value.substr(0, dots));
    if (!first) return false;
    to.json.number("ComboBoxIndex", dots == value.npos ? 1 : 2);
    to.json.number("BackColorAlpha", first->a);
    to.json.color(dots == value.npos ? "SingleColor" : "FirstColor", *first);
    return dots == value.npos || writeColor(to.json, "EndColor", value.substr(dots + 2));
}

bool writeFillDirection(const OptionTarget& to, const std::string& value)
{
    const auto direction = asPoint(value);
    if (direction) to.json.pair("ColorVector", "ScaleX", "ScaleY", *direction);
    return direction.has_value();
}

// Writes the origin and size of the inner rectangle of a nine-part picture. It serves the bare
// word `slice`, which arrives with an empty value, and slice=x,y,width,height. Nothing is written
// until all four numbers are known, so a bad value leaves the JSON as it was.
bool writeSlice(const OptionTarget& to, const std::string& value)
{
    std::array<float, 4> inner{};
    if (value.empty()) {
        // A background names the picture where there is one; otherwise it is the node's own file.
        // The options are complete before the first is written, so `slice` may stand before
        // `background` in the text.
        const auto background = std::ranges::find(to.node.options, "background", &Word::key);
        Size size = to.pictureSize(background == to.node.options.end() ? to.node.file : background->text);
        // The size of a picture that isn't drawn comes back as zero. The node's own size takes its
        // place, or zero if it has none.
        if (size == Size()) size = to.node.size.value_or(Size());
        // The middle third each way: a picture of 90 by 60 gives origin 30,20 and size 30,20.
        inner = {size.width / 3, size.height / 3, size.width / 3, size.height / 3};
    } else {
        const std::vector<std::string> parts = split(value, ',');
        if (parts.size() != inner.size()) return false;
        for (std::size_t i = 0; i < inner.size(); ++i) {
            const auto number = asNumber(parts[i]);
            if (!number) return false;
            inner[i] = *number;
        }
    }
    to.json.flag("Scale9Enable", true);
    to.json.number("Scale9OriginX", inner[0]);
    to.json.number("Scale9OriginY", inner[1]);
    to.json.number("Scale9Width", inner[2]);
    to.json.number("Scale9Height", inner[3]);
    return true;
}

// The word `add` is short for 1,1; other blends are given as a pair of numbers.
bool writeBlend(const OptionTarget& to, const std::string& value)
{
    const auto factors = value == "add" ? Vec2{1, 1} : asPoint(value);
    if (factors) to.json.pair("BlendFunc", "Src", "Dst", *factors);
    return factors.has_value();
}

// "#rrggbb" or "#rrggbb:" and what follows the colon
std::pair<std::string, std::string> colorAndRest(const std::string& value)
{
    // "#ff0000:2" gives "#ff0000" and "2". Without a colon the second part is empty, which the
    // callers take as not given.
    const std::size_t colon = value.find(':');
    return {value.substr(0, colon), colon == value.npos ? "" : value.substr(colon + 1)};
}

// The width may be left out, and then no OutlineSize is written. A bad colour ends the work before
// the width is looked at.
bool writeOutline(const OptionTarget& to, const std::string& value)
{
    const auto [color, width] = colorAndRest(value);
    to.json.flag("OutlineEnabled", true);
    return writeColor(to.json, "OutlineColor", color) && (width.empty() || writeInt(to.json, "OutlineSize", width));
}

bool writeShadow(const OptionTarget& to, const std::string& value)
{
    const auto [color, rest] = colorAndRest(value);
    to.json.flag("ShadowEnabled", true);
    if (!writeColor(to.json, "ShadowColor", color)) return false;
    if (rest.empty()) return true;
    const auto offset = asPoint(rest);
    if (!offset) return false;
    to.json.number("ShadowOffsetX", static_cast<int>(offset->x));
    to.json.number("ShadowOffsetY", static_cast<int>(offset->y));
    return true;
}

// The client takes a missing alignment for the first word, PREFIX_Center for the middle and any other text for the
// last.
bool writeAlignment(JsonText& json, const char* key, const std::string& value, std::string_view first,
                    std::string_view last, const char* prefix)
{
    // The default needs no member, so this succeeds without writing one.
    if (value == first) return true;
    // Other words have to be refused here, because the client would quietly take a misspelt one
    // for the last alignment.
    if (value != "center" && value != last) return false;
    // With the prefix "HT_", center gives "HT_Center" and right gives "HT_End".
    json.text(key, std::string(prefix) + (value == "center" ? "Center" : "End"));
    return true;
}

} // namespace

// One row for each option, with the nodes that take it and what it writes.
struct Option {
    std::string_view name;
    // A mask of kind bits; the option fits a node when its bit is among them.
    unsigned kinds;
    // Part of the lookup, so one name can have a row as a bare word and another with a value.
    bool isFlag;
    // A plain function pointer, so the lambdas in the table can't capture anything and take all
    // they need from the target.
    bool (*write)(const OptionTarget& to, const std::string& value);
    const char* ending = nullptr; // the value is a file
};

namespace {

// Names for the isFlag column, to keep the rows readable.
constexpr bool Flag = true, Value = false;

// The first fitting row wins, so rows that share a name must differ in kinds or in the flag
// column. `slice` has one row of each form, and `vertical` writes a different member for a scroll
// than for a list or page. A row with an ending has its value completed to a full path while the
// layout is read, before its function sees it.
const Option options[] = {
    {"hidden", Any, Flag, [](auto& to, auto&) { return to.json.flag("VisibleForFrame", false); }},
    {"scale", Any, Value, writeScale},
    {"rotate", Any, Value, writeSkew},
    {"skew", Any, Value, writeSkew},
    {"color", Any, Value, [](auto& to, auto& value) { return writeColor(to.json, "CColor", value); }},
    {"alpha", Any, Value, [](auto& to, auto& value) { return writeInt(to.json, "Alpha", value); }},
    {"tag", Any, Value, [](auto& to, auto& value) { return writeInt(to.json, "Tag", value); }},
    {"data", Any, Value, [](auto& to, auto& value) { return to.json.text("UserData", value); }},

    {"clip", Layers, Flag, [](auto& to, auto&) { return to.json.flag("ClipAble", true); }},
    {"fill", Layers, Value, writeFill},
    {"fill-direction", Layers, Value, writeFillDirection},
    {"background", Layers, Value, [](auto& to, auto& value) { return to.json.file("FileData", value); }, ".png"},
    {"slice", Layers | Image | Button, Flag, writeSlice},
    {"slice", Layers | Image | Button, Value, writeSlice},

    {"flip-x", Sprite, Flag, [](auto& to, auto&) { return to.json.flag("FlipX", true); }},
    {"flip-y", Sprite, Flag, [](auto& to, auto&) { return to.json.flag("FlipY", true); }},
    {"blend", Pictures | Particles, Value, writeBlend},
    {"plain", Pictures | Skeleton, Flag, [](auto& to, auto&) { return to.json.flag("LayoutOnly", true); }},
    {"editor-only", Pictures | Skeleton, Flag, [](auto& to, auto&) { return to.json.flag("EditorOnly", true); }},

    {"pressed", Button, Value, [](auto& to, auto& value) { return to.json.file("PressedFileData", value); }, ".png"},
    {"disabled", Button, Value, [](auto& to, auto& value) { return to.json.file("DisabledFileData", value); }, ".png"},
    {"text-color", Button, Value, [](auto& to, auto& value) { return writeColor(to.json, "TextColor", value); }},
    {"off", Button, Flag, [](auto& to, auto&) { return to.json.flag("DisplayState", false); }},

    {"font", Text | Button, Value, [](auto& to, auto& value) { return to.json.file("FontResource", value); }, ".ttf"},
    {"font-size", Text | Button, Value, [](auto& to, auto& value) { return writeInt(to.json, "FontSize", value); }},
    {"align", Text, Value,
     [](auto& to, auto& value) {
         return writeAlignment(to.json, "HorizontalAlignmentType", value, "left", "right", "HT_");
     }},
    {"valign", Text, Value,
     [](auto& to, auto& value) {
         return writeAlignment(to.json, "VerticalAlignmentType", value, "top", "bottom", "VT_");
     }},
    {"outline", Text, Value, writeOutline},
    {"shadow", Text, Value, writeShadow},

    {"play", Skeleton, Value, [](auto& to, auto& value) { return to.json.text("Animation", value); }},
    {"skin", Skeleton, Value, [](auto& to, auto& value) { return to.json.text("Skin", value); }},
    {"once", Skeleton, Flag, [](auto& to, auto&) { return to.json.flag("Loop", false); }},
    {"still", Skeleton, Flag, [](auto& to, auto&) { return to.json.flag("AutoPlay", false); }},

    {"vertical", Scroll, Flag, [](auto& to, auto&) { return to.json.text("ScrollDirectionType", "Vertical"); }},
    {"vertical", List | Page, Flag, [](auto& to, auto&) { return to.json.text("DirectionType", "Vertical"); }},
};

} // namespace

// Name, form and kind all have to fit: `hidden` is found as a flag, but hidden=1 is looked up as a
// value and gives null. The pointer is into the static table and stays valid.
const Option* findOption(std::string_view name, bool isFlag, unsigned kind)
{
    for (const Option& option : options)
        if (option.name == name && option.isFlag == isFlag && (option.kinds & kind)) return &option;
    return nullptr;
}

const char* fileEnding(const Option& option) { return option.ending; }

// The target is a temporary that lives until the call returns, so an option function must not keep
// a reference to it.
bool writeOption(const Option& option, const std::string& value, const Node& node,
                 const LayoutCompiler::PictureSize& pictureSize, JsonText& json)
{
    return option.write({json, node, pictureSize}, value);
}

} // namespace packer::layout
