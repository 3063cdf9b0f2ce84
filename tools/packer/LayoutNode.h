#pragma once

#include "tools/packer/JsonText.h"
#include "tools/packer/Layout.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The parts that the layout compiler is made of.
namespace packer::layout {

enum : unsigned {
    Layer = 1 << 0,
    Label = 1 << 1,
    Sprite = 1 << 2,
    Image = 1 << 3,
    Button = 1 << 4,
    Text = 1 << 5,
    BitmapText = 1 << 6,
    Skeleton = 1 << 7,
    Scroll = 1 << 8,
    List = 1 << 9,
    Page = 1 << 10,
    Particles = 1 << 11,
    Map = 1 << 12,
    Nested = 1 << 13,

    Views = Scroll | List | Page,
    Layers = Layer | Views,
    Pictures = Sprite | Image | Button,
    Any = ~0u,
};

struct NodeKind {
    std::string_view word;
    unsigned bit;
    const char* type;
    const char* fileKey = nullptr;
    const char* ending = "";
    bool needsFile = false;
};

// Null for a word that names no kind.
const NodeKind* findKind(std::string_view word);

struct Node {
    Place place;
    const NodeKind* kind = nullptr;
    std::string name;
    engine::Vec2 position, anchor{0.5f, 0.5f};
    std::optional<engine::Size> size;
    std::optional<std::string> text;
    std::string userData, file;
    std::vector<Word> options; // files among them as full paths
    int actionTag = 0;
    std::vector<Node> children;
};

// An option that a kind of node takes: a word of its own (`hidden`) or one with a value (`alpha=128`).
struct Option;
const Option* findOption(std::string_view name, bool isFlag, unsigned kind);
// Ending of the file that the option names; null when it names none.
const char* fileEnding(const Option& option);
// False for a value that the option doesn't understand.
bool writeOption(const Option& option, const std::string& value, const Node& node,
                 const LayoutCompiler::PictureSize& pictureSize, JsonText& json);

// Writes the key frames and named ranges, and marks the nodes that they move. `timeline` may be null.
void writeTimeline(const Block* timeline, Node& root, JsonText& json, Complaints& complaints);

// Members made from text; false when the text is malformed.
bool writeColor(JsonText& json, const char* key, std::string_view text);
bool writeInt(JsonText& json, const char* key, std::string_view text);

} // namespace packer::layout
