#include "tools/packer/Layout.h"

#include "tools/packer/JsonText.h"

#include <algorithm>
#include <array>

using engine::Color4;
using engine::Size;
using engine::Vec2;

namespace packer {

namespace {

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

constexpr NodeKind nodeKinds[] = {
    {"layer", Layer, "PanelObjectData"},
    {"label", Label, "PanelObjectData"},
    {"sprite", Sprite, "SpriteObjectData", "FileData", ".png"},
    {"image", Image, "ImageViewObjectData", "FileData", ".png"},
    {"button", Button, "ButtonObjectData", "NormalFileData", ".png"},
    {"text", Text, "TextObjectData"},
    {"bmtext", BitmapText, "TextBMFontObjectData", "LabelBMFontFile_CNB", ".fnt", true},
    {"skeleton", Skeleton, "ZvSpineObjectData", "JsonFile", ".json", true},
    {"scroll", Scroll, "ScrollViewObjectData"},
    {"list", List, "ListViewObjectData"},
    {"page", Page, "PageViewObjectData"},
    {"particles", Particles, "ParticleObjectData", "FileData", ".plist", true},
    {"map", Map, "GameMapObjectData", "FileData", ".tmx", true},
    {"nested", Nested, "ProjectNodeObjectData", "FileData", ".json", true},
};

constexpr unsigned anchoredAtCorner = Layers | Nested;

const NodeKind* findKind(std::string_view word)
{
    const auto* kind = std::ranges::find(nodeKinds, word, &NodeKind::word);
    return kind == std::end(nodeKinds) ? nullptr : kind;
}

struct Node {
    Place place;
    const NodeKind* kind = nullptr;
    std::string name;
    Vec2 position, anchor{0.5f, 0.5f};
    std::optional<Size> size;
    std::optional<std::string> text;
    std::string userData, file;
    std::vector<Word> options; // files among them as full paths
    int actionTag = 0;
    std::vector<Node> children;
};

// ---- Options: one row for each, with the nodes that take it and what it writes. A false result is a malformed value.

struct OptionTarget {
    JsonText& json;
    const Node& node;
    const LayoutCompiler::PictureSize& pictureSize;
};

bool writeColor(JsonText& json, const char* key, std::string_view text)
{
    const auto color = asColor(text);
    if (color) json.color(key, *color);
    return color.has_value();
}

bool writeInt(JsonText& json, const char* key, std::string_view text)
{
    const auto value = asNumber(text);
    if (value) json.number(key, static_cast<int>(*value));
    return value.has_value();
}

bool writeScale(const OptionTarget& to, const std::string& value)
{
    const auto single = asNumber(value);
    const auto scale = single ? Vec2{*single, *single} : asPoint(value);
    if (scale) to.json.pair("Scale", "ScaleX", "ScaleY", *scale);
    return scale.has_value();
}

bool writeSkew(const OptionTarget& to, const std::string& value)
{
    const auto single = asNumber(value);
    const auto skew = single ? Vec2{*single, *single} : asPoint(value);
    if (!skew) return false;
    to.json.number("RotationSkewX", skew->x);
    to.json.number("RotationSkewY", skew->y);
    return true;
}

bool writeFill(const OptionTarget& to, const std::string& value)
{
    const std::size_t dots = value.find("..");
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

bool writeSlice(const OptionTarget& to, const std::string& value)
{
    std::array<float, 4> inner{};
    if (value.empty()) {
        const auto background = std::ranges::find(to.node.options, "background", &Word::key);
        Size size = to.pictureSize(background == to.node.options.end() ? to.node.file : background->text);
        if (size == Size()) size = to.node.size.value_or(Size());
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

bool writeBlend(const OptionTarget& to, const std::string& value)
{
    const auto factors = value == "add" ? Vec2{1, 1} : asPoint(value);
    if (factors) to.json.pair("BlendFunc", "Src", "Dst", *factors);
    return factors.has_value();
}

// "#rrggbb" or "#rrggbb:" and what follows the colon
std::pair<std::string, std::string> colorAndRest(const std::string& value)
{
    const std::size_t colon = value.find(':');
    return {value.substr(0, colon), colon == value.npos ? "" : value.substr(colon + 1)};
}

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

// The client takes a missing alignment for the first word, "…_Center" for the middle and anything else for the last.
bool writeAlignment(JsonText& json, const char* key, const std::string& value, std::string_view first,
                    std::string_view last, const char* prefix)
{
    if (value == first) return true;
    if (value != "center" && value != last) return false;
    json.text(key, std::string(prefix) + (value == "center" ? "Center" : "End"));
    return true;
}

struct Option {
    std::string_view name;
    unsigned kinds;
    bool isFlag;
    bool (*write)(const OptionTarget& to, const std::string& value);
    const char* ending = nullptr; // the value is a file
};

constexpr bool Flag = true, Value = false;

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

    {"flip-x", Pictures, Flag, [](auto& to, auto&) { return to.json.flag("FlipX", true); }},
    {"flip-y", Pictures, Flag, [](auto& to, auto&) { return to.json.flag("FlipY", true); }},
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

const Option* findOption(std::string_view name, bool isFlag, unsigned kind)
{
    for (const Option& option : options)
        if (option.name == name && option.isFlag == isFlag && (option.kinds & kind)) return &option;
    return nullptr;
}

// ---- Repetition

// Replaces each run of exactly `depth` dollar signs. Below an inner `each` the outer value is written with one more.
std::string replaceDollars(const std::string& text, const std::string& value, std::size_t depth)
{
    std::string result;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = std::min(text.find_first_not_of('$', at), text.size());
        if (end == at)
            result += text[at++];
        else
            result += end - at == depth ? value : text.substr(at, end - at);
        at = std::max(at, end);
    }
    return result;
}

Block withValue(Block block, const std::string& value, std::size_t depth)
{
    for (Word& word : block.words) word.text = replaceDollars(word.text, value, depth);
    const std::size_t inner = block.word(0) == "each" ? depth + 1 : depth;
    for (Block& child : block.below) child = withValue(std::move(child), value, inner);
    return block;
}

// "001..004" with as many digits as written, or "hair,dress,top"
std::vector<std::string> valuesOf(const std::string& text)
{
    const std::size_t dots = text.find("..");
    if (dots == text.npos) return split(text, ',');
    const std::string first = text.substr(0, dots), last = text.substr(dots + 2);
    if (!isWholeNumber(first) || !isWholeNumber(last) || first.size() > 6 || last.size() > 6) return {};
    std::vector<std::string> values;
    for (int i = std::stoi(first); i <= std::stoi(last); ++i) {
        const std::string digits = std::to_string(i);
        values.push_back(std::string(first.size() - std::min(first.size(), digits.size()), '0') + digits);
    }
    return values;
}

// ---- Timelines

constexpr std::string_view curves[] = {"sine", "quad",   "cubic",   "quart", "quint",
                                       "expo", "circle", "elastic", "back",  "bounce"};

// "sine-out" as the number of its curve; 0 when there is no such curve.
int curveNumber(std::string_view name)
{
    for (int i = 0; i < static_cast<int>(std::size(curves)); ++i) {
        if (!name.starts_with(curves[i])) continue;
        const std::string_view way = name.substr(curves[i].size());
        if (way == "-in") return 3 * i + 1;
        if (way == "-out") return 3 * i + 2;
        if (way == "-in-out") return 3 * i + 3;
    }
    return 0;
}

bool writePoint(JsonText& json, const Block& frame)
{
    const auto point = asPoint(frame.word(1));
    if (!point) return false;
    json.number("X", point->x);
    json.number("Y", point->y);
    return true;
}

bool writeInnerAction(JsonText& json, const Block& frame)
{
    const std::string &how = frame.word(1), &what = frame.word(2);
    if (how == "frame") {
        json.text("InnerActionType", "SingleFrame");
        return writeInt(json, "SingleFrameIndex", what);
    }
    if ((how != "loop" && how != "once") || what.empty()) return false;
    json.text("InnerActionType", how == "loop" ? "LoopAction" : "NoLoopAction");
    // The client's format spells the key this way.
    return json.text("CurrentAniamtionName", what == "all" ? "-- ALL --" : what);
}

struct Track {
    std::string_view word;
    const char* property;
    bool (*write)(JsonText& json, const Block& frame);
};

const Track tracks[] = {
    {"move", "Position", writePoint},
    {"scale", "Scale", writePoint},
    {"skew", "RotationSkew", writePoint},
    {"anchor", "AnchorPoint", writePoint},
    {"alpha", "Alpha", [](auto& json, auto& frame) { return writeInt(json, "Value", frame.word(1)); }},
    {"order", "ZOrder", [](auto& json, auto& frame) { return writeInt(json, "Value", frame.word(1)); }},
    {"event", "FrameEvent", [](auto& json, auto& frame) { return json.text("Value", frame.word(1)); }},
    {"color", "CColor", [](auto& json, auto& frame) { return writeColor(json, "Color", frame.word(1)); }},
    {"show", "VisibleForFrame",
     [](auto& json, auto& frame) {
         json.flag("Value", frame.word(1) == "true");
         return frame.word(1) == "true" || frame.word(1) == "false";
     }},
    {"picture", "FileData",
     [](auto& json, auto& frame) {
         json.open("TextureFile");
         json.text("Type", "Normal");
         json.text("Path", frame.word(1));
         return json.close();
     }},
    {"play", "ActionValue", writeInnerAction},
};

// ---- Compiling one layout

class Compilation {
public:
    Compilation(const LayoutCompiler::Parts& parts, const LayoutCompiler::PictureSize& pictureSize,
                Complaints& complaints, LayoutCompiler::Result& result)
        : parts_(parts), pictureSize_(pictureSize), complaints_(complaints), result_(result)
    {
    }

    void run(const std::string& file, const std::vector<Block>& blocks)
    {
        std::vector<Node> roots;
        const Block* timeline = nullptr;
        for (const Block& block : blocks) {
            if (block.word(0) == "timeline")
                timeline = &block;
            else
                readInto(roots, block, {});
        }
        if (roots.size() != 1 || roots[0].kind->bit != Layer) {
            complaints_.add({file}, "a layout is one layer with everything else indented below it");
            return;
        }
        if (!roots[0].size) complaints_.add(roots[0].place, "the layout itself needs a size");

        JsonText animation;
        writeAnimation(animation, timeline, roots[0]);

        JsonText json;
        json.open();
        json.open("Content");
        json.open("Content");
        json.raw(animation.take());
        json.open("ObjectData");
        writeNode(json, roots[0]);
        json.close();
        json.close();
        json.close();
        json.close();
        result_.json = json.take();
    }

private:
    void readInto(std::vector<Node>& nodes, const Block& block, Vec2 offset)
    {
        const std::string& word = block.word(0);
        if (word == "folder")
            folder_ = block.word(1) + "/";
        else if (word == "each")
            readEach(nodes, block, offset);
        else if (word == "use")
            readPart(nodes, block, offset);
        else if (const NodeKind* kind = findKind(word))
            nodes.push_back(readNode(block, *kind, offset));
        else
            complaints_.add(block.place, "there is no node kind '" + word + "'");
    }

    void readEach(std::vector<Node>& nodes, const Block& block, Vec2 offset)
    {
        const std::vector<std::string> values = valuesOf(block.word(1));
        const auto step = block.words.size() > 2 ? asPoint(block.word(2)) : Vec2();
        if (values.empty() || !step) return complaints_.add(block.place, "write: each 001..004 140,0");
        for (const std::string& value : values) {
            for (const Block& child : block.below) readInto(nodes, withValue(child, value, 1), offset);
            offset += *step;
        }
    }

    void readPart(std::vector<Node>& nodes, const Block& block, Vec2 offset)
    {
        const std::vector<Block>* part = parts_(block.word(1));
        const auto shift = block.words.size() > 2 ? asPoint(block.word(2)) : Vec2();
        if (!part) return complaints_.add(block.place, "there is no layouts/" + block.word(1) + ".part");
        if (!shift) return complaints_.add(block.place, "'" + block.word(2) + "' is no position");
        if (++partDepth_ > 8) {
            complaints_.add(block.place, "parts use each other in a circle");
        } else {
            const std::string folder = folder_;
            for (const Block& child : *part) readInto(nodes, child, offset + *shift);
            folder_ = folder;
        }
        --partDepth_;
    }

    Node readNode(const Block& block, const NodeKind& kind, Vec2 offset)
    {
        Node node{.place = block.place, .kind = &kind, .name = block.word(1), .position = offset};
        if (kind.bit & anchoredAtCorner) node.anchor = {};
        if (node.name.empty()) complaints_.add(block.place, "the node has no name");
        for (std::size_t i = 2; i < block.words.size(); ++i) readWord(node, block.words[i], offset);

        if (kind.bit == Label && (!node.size || node.userData.empty()))
            complaints_.add(block.place, "a label needs a text id and the size that its text has to fit in");
        if (kind.needsFile && node.file.empty()) complaints_.add(block.place, "the node needs a file");
        mentionFile(node);

        result_.nodes.emplace_back(node.name, kind.word);
        for (const Block& child : block.below) readInto(node.children, child, {});
        return node;
    }

    void readWord(Node& node, Word word, Vec2 offset)
    {
        const unsigned kind = node.kind->bit;
        const auto complain = [&](const std::string& what) { complaints_.add(node.place, what); };

        if (!word.key.empty() || findOption(word.text, true, kind)) {
            const bool isFlag = word.key.empty();
            if (isFlag) word.key.swap(word.text);
            const Option* option = findOption(word.key, isFlag, kind);
            if (!option) return complain("a " + std::string(node.kind->word) + " has no option '" + word.key + "'");
            if (option->ending) {
                word.text = pathOf(word.text, option->ending);
                const bool isFont = std::string_view(option->ending) == ".ttf";
                result_.mentions.push_back(
                    {isFont ? Mention::File : Mention::Picture, word.text, {}, node.place, node.size.value_or(Size())});
            }
            node.options.push_back(std::move(word));
        } else if (word.quoted) {
            if (!(kind & (Text | BitmapText | Button)))
                return complain("a " + std::string(node.kind->word) + " shows no text");
            node.text = word.text;
        } else if (const auto position = asPoint(word.text)) {
            node.position = offset + *position;
        } else if (const auto size = asSize(word.text)) {
            node.size = size;
        } else if (word.text.starts_with('@')) {
            const auto anchor = asPoint(std::string_view(word.text).substr(1));
            if (!anchor) return complain("'" + word.text + "' is no anchor point");
            node.anchor = *anchor;
        } else if (isWholeNumber(word.text) && (kind & (Layer | Label))) {
            node.userData = word.text;
            result_.mentions.push_back({Mention::Row, word.text, "TextTemplate", node.place, {}});
        } else if (node.kind->fileKey && node.file.empty()) {
            node.file = pathOf(word.text, node.kind->ending);
        } else {
            complain("a " + std::string(node.kind->word) + " has no option '" + word.text + "'");
        }
    }

    std::string pathOf(const std::string& name, std::string_view ending) const
    {
        const std::string path = name.find('/') == name.npos ? folder_ + name : name;
        return path.ends_with(ending) ? path : path + std::string(ending);
    }

    void mentionFile(const Node& node)
    {
        if (node.file.empty()) return;
        const Mention::Kind kind = node.kind->bit & Pictures    ? Mention::Picture
                                   : node.kind->bit == Skeleton ? Mention::Skeleton
                                   : node.kind->bit == Nested   ? Mention::Layout
                                                                : Mention::File;
        result_.mentions.push_back({kind, node.file, {}, node.place, node.size.value_or(Size())});
    }

    void writeNode(JsonText& json, const Node& node)
    {
        const NodeKind& kind = *node.kind;
        json.text("ctype", kind.type);
        json.text("Name", node.name);
        json.pair("AnchorPoint", "ScaleX", "ScaleY", node.anchor);
        json.pair("Position", "X", "Y", node.position);
        if (node.size && kind.bit != Sprite) json.pair("Size", "X", "Y", {node.size->width, node.size->height});
        if (node.size && kind.bit == Text) json.flag("IsCustomSize", true);
        if (!node.file.empty()) json.file(kind.fileKey, node.file);
        if (node.text) json.text(kind.bit == Button ? "ButtonText" : "LabelText", *node.text);
        if (!node.userData.empty()) json.text("UserData", node.userData);
        if (node.actionTag) json.number("ActionTag", node.actionTag);

        for (const Word& word : node.options) {
            const Option* option = findOption(word.key, word.text.empty() && !word.quoted, kind.bit);
            if (!option || !option->write({json, node, pictureSize_}, word.text))
                complaints_.add(node.place, "'" + word.text + "' is no value for " + word.key);
        }
        if (node.children.empty()) return;
        json.openList("Children");
        for (const Node& child : node.children) {
            json.open();
            writeNode(json, child);
            json.close();
        }
        json.closeList();
    }

    void writeAnimation(JsonText& json, const Block* timeline, Node& root)
    {
        const auto duration = timeline ? asNumber(timeline->word(1)) : 0;
        if (!duration || (timeline && *duration < 1))
            complaints_.add(timeline->place, "a timeline needs its length in frames");

        json.open("Animation");
        json.number("Duration", static_cast<int>(duration.value_or(0)));
        if (timeline) {
            for (const Word& word : timeline->words)
                if (word.key == "speed") json.number("Speed", asNumber(word.text).value_or(1));
            json.openList("Timelines");
            for (const Block& block : timeline->below)
                if (block.word(0) != "range") writeTrack(json, block, root);
            json.closeList();
        }
        json.close();

        json.openList("AnimationList");
        for (const Block& block : timeline ? timeline->below : std::vector<Block>()) {
            if (block.word(0) != "range") continue;
            json.open();
            json.text("Name", block.word(1));
            if (!writeInt(json, "StartIndex", block.word(2)) || !writeInt(json, "EndIndex", block.word(3)))
                complaints_.add(block.place, "write: range NAME FIRST LAST");
            json.close();
        }
        json.closeList();
    }

    void writeTrack(JsonText& json, const Block& block, Node& root)
    {
        const auto* track = std::ranges::find(tracks, block.word(0), &Track::word);
        if (track == std::end(tracks))
            return complaints_.add(block.place, "a timeline moves no '" + block.word(0) + "'");
        Node* node = findNode(root, block.word(1));
        if (!node) return complaints_.add(block.place, "the layout has no node '" + block.word(1) + "'");
        if (!node->actionTag) node->actionTag = ++lastActionTag_;

        json.open();
        json.number("ActionTag", node->actionTag);
        json.text("Property", track->property);
        json.openList("Frames");
        for (Block frame : block.below) {
            if (track->word == "picture") {
                frame.words.resize(std::max<std::size_t>(frame.words.size(), 2));
                frame.words[1].text = pathOf(frame.words[1].text, ".png");
                result_.mentions.push_back({Mention::Picture, frame.word(1), {}, frame.place, {}});
            }
            json.open();
            if (!writeInt(json, "FrameIndex", frame.word(0)) || !track->write(json, frame))
                complaints_.add(frame.place, "this is no frame for " + block.word(0));
            writeTween(json, frame);
            json.close();
        }
        json.closeList();
        json.close();
    }

    void writeTween(JsonText& json, const Block& frame)
    {
        for (const Word& word : frame.words) {
            if (word.key.empty() && word.text == "hold") json.flag("Tween", false);
            if (word.key != "ease" && word.key != "curve") continue;
            const int number = word.key == "curve" ? -1 : curveNumber(word.text);
            if (number == 0) complaints_.add(frame.place, "there is no curve '" + word.text + "'");
            json.open("EasingData");
            json.number("Type", number);
            json.close();
            if (word.key != "curve") continue;

            const std::vector<std::string> numbers = split(word.text, ',');
            if (numbers.size() != 8) complaints_.add(frame.place, "a curve is four points: curve=x,y,x,y,x,y,x,y");
            json.openList("Points");
            for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
                json.open();
                json.number("X", asNumber(numbers[i]).value_or(0));
                json.number("Y", asNumber(numbers[i + 1]).value_or(0));
                json.close();
            }
            json.closeList();
        }
    }

    static Node* findNode(Node& node, const std::string& name)
    {
        for (Node& child : node.children) {
            if (child.name == name) return &child;
            if (Node* found = findNode(child, name)) return found;
        }
        return nullptr;
    }

    const LayoutCompiler::Parts& parts_;
    const LayoutCompiler::PictureSize& pictureSize_;
    Complaints& complaints_;
    LayoutCompiler::Result& result_;
    std::string folder_;
    int partDepth_ = 0, lastActionTag_ = 0;
};

} // namespace

LayoutCompiler::LayoutCompiler(Parts parts, PictureSize pictureSize, Complaints& complaints)
    : parts_(std::move(parts)), pictureSize_(std::move(pictureSize)), complaints_(complaints)
{
}

LayoutCompiler::Result LayoutCompiler::compile(const std::string& file, const std::vector<Block>& blocks) const
{
    Result result;
    Compilation(parts_, pictureSize_, complaints_, result).run(file, blocks);
    return result;
}

bool answersLookup(std::string_view asked, std::string_view kind)
{
    const NodeKind *wanted = findKind(asked), *found = findKind(kind);
    if (!wanted || !found) return false;
    switch (wanted->bit) {
    case Sprite:
        return found->bit & Pictures;
    case Image:
        return found->bit & (Image | Button);
    case Layer:
        return found->bit & (Layers | Label | Nested);
    case Scroll:
        return found->bit & Views;
    case Text:
        return found->bit & (Text | BitmapText);
    default:
        return found->bit == wanted->bit;
    }
}

} // namespace packer
