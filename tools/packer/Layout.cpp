/*
 * Compiles the text blocks of one layout into JSON: the blocks are read into a tree of nodes, then
 * the tree is written. Reading expands `each` and `use`, completes file names and collects the
 * mentions and node kinds of the result. The timeline is written between the two, because it gives
 * moved nodes the tags that are then written with them. Most mistakes become a complaint and the
 * work goes on, so one run can report several.
 */
#include "tools/packer/Layout.h"

#include "tools/packer/LayoutNode.h"

#include <algorithm>

using engine::Size;
using engine::Vec2;

namespace packer {

namespace layout {

namespace {

// A kind with no file key takes no file. The ending is added to a file name written without it,
// and a final true makes a missing file a complaint; a sprite, image or button may do without one.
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

} // namespace

const NodeKind* findKind(std::string_view word)
{
    const auto* kind = std::ranges::find(nodeKinds, word, &NodeKind::word);
    return kind == std::end(nodeKinds) ? nullptr : kind;
}

} // namespace layout

using namespace layout;

namespace {

// Kinds whose anchor is 0,0 unless the text gives another; the rest start with the centre set in
// Node.
constexpr unsigned anchoredAtCorner = Layers | Nested;

// Replaces each run of exactly `depth` dollar signs. Below an inner `each` the outer value is written with one more.
std::string replaceDollars(const std::string& text, const std::string& value, std::size_t depth)
{
    // With depth 1 and value 003, "item_$" becomes "item_003" while "$$" stays. The inserted value
    // isn't scanned again in this pass.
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

// Fills the value into a block and everything below it. The words of an inner `each` itself still
// use the current depth; its children need one dollar sign more, because a single one there
// belongs to the inner loop.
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
    // Six digits at most keep std::stoi in range. An empty list, also the result when the last
    // number is below the first, makes readEach complain.
    if (!isWholeNumber(first) || !isWholeNumber(last) || first.size() > 6 || last.size() > 6) return {};
    std::vector<std::string> values;
    for (int i = std::stoi(first); i <= std::stoi(last); ++i) {
        const std::string digits = std::to_string(i);
        // Padded to the width of the first number: 008..010 gives 008, 009, 010, and 8..10 gives
        // 8, 9, 10.
        values.push_back(std::string(first.size() - std::min(first.size(), digits.size()), '0') + digits);
    }
    return values;
}

// State of a single compile call: the folder in force and the depth of nested parts. It holds
// references, so what it is given has to outlive it.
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
        std::optional<Block> timeline;
        for (const Block& block : blocks) {
            // Picture paths are completed at once, with the folder in force at this point; writing
            // has to wait until the nodes are known.
            if (block.word(0) == "timeline")
                timeline = withPicturePaths(block);
            else
                readInto(roots, block, {});
        }
        if (roots.size() != 1 || roots[0].kind->bit != Layer) {
            complaints_.add({file}, "a layout is one layer with everything else indented below it");
            return;
        }
        if (!roots[0].size) complaints_.add(roots[0].place, "the layout itself needs a size");

        JsonText json;
        json.open();
        json.open("Content");
        json.open("Content");
        writeTimeline(timeline ? &*timeline : nullptr, roots[0], json, complaints_);
        json.open("ObjectData");
        writeNode(json, roots[0]);
        json.close();
        json.close();
        json.close();
        json.close();
        result_.json = json.take();
    }

private:
    // Adds the nodes that one block stands for to the end of the list. The offset comes from the
    // enclosing `each` and `use` blocks.
    void readInto(std::vector<Node>& nodes, const Block& block, Vec2 offset)
    {
        const std::string& word = block.word(0);
        // Holds for later blocks, also beyond the node it is written in, until another folder line
        // or the end of the part.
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

    // Reads the children once per value and moves on by the step: with 001..004 and 140,0 the
    // copies are shifted by 0, 140, 280 and 420.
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

    // Reads the blocks of a part in place of the `use` line. A final as=NAME replaces single
    // dollar signs in the part; without it they are left alone.
    void readPart(std::vector<Node>& nodes, const Block& block, Vec2 offset)
    {
        const std::vector<Block>* part = parts_(block.word(1));
        const bool hasName = block.words.back().key == "as";
        // Counts the words without the name: `use PATH as=NAME` leaves 2 and so no position, `use
        // PATH 10,20 as=NAME` leaves 3 and shifts by 10,20.
        const auto shift = block.words.size() - hasName > 2 ? asPoint(block.word(2)) : Vec2();
        if (!part) return complaints_.add(block.place, "there is no layouts/" + block.word(1) + ".part");
        if (!shift) return complaints_.add(block.place, "'" + block.word(2) + "' is no position");
        // Eight levels are read and the ninth is refused, which ends a part that uses itself.
        if (++partDepth_ > 8) {
            complaints_.add(block.place, "parts use each other in a circle");
        } else {
            // A part starts with the folder of its user, but its own folder lines must not reach
            // the blocks after the `use`.
            const std::string folder = folder_;
            for (const Block& child : *part)
                readInto(nodes, hasName ? withValue(child, block.words.back().text, 1) : child, offset + *shift);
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

        // Checked after all words are read, since size, text id and file are told apart by form
        // and not by place.
        if (kind.bit == Label && (!node.size || node.userData.empty()))
            complaints_.add(block.place, "a label needs a text id and the size that its text has to fit in");
        if (kind.needsFile && node.file.empty()) complaints_.add(block.place, "the node needs a file");
        mentionFile(node);

        result_.nodes.emplace_back(node.name, kind.word);
        // Children are placed relative to this node, so their offset starts again at zero.
        for (const Block& child : block.below) readInto(node.children, child, {});
        return node;
    }

    // Decides by its form what a word is; the order of the tests settles doubtful cases. A bare
    // word that is an option of this kind is taken as one even where a file name could stand, and
    // a quoted word without a key is text to show.
    void readWord(Node& node, Word word, Vec2 offset)
    {
        const unsigned kind = node.kind->bit;
        const auto complain = [&](const std::string& what) { complaints_.add(node.place, what); };

        if (!word.key.empty() || (!word.quoted && findOption(word.text, true, kind))) {
            const bool isFlag = word.key.empty();
            // A flag is stored with its name as the key and an empty text, which is how writeNode
            // recognises it.
            if (isFlag) word.key.swap(word.text);
            const Option* option = findOption(word.key, isFlag, kind);
            if (!option) return complain("a " + std::string(node.kind->word) + " has no option '" + word.key + "'");
            if (const char* ending = fileEnding(*option)) {
                word.text = pathOf(word.text, ending);
                const bool isFont = std::string_view(ending) == ".ttf";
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
            // Replaces the default anchor of the kind.
            node.anchor = *anchor;
        } else if (isWholeNumber(word.text) && (kind & (Layer | Label) || !node.file.empty())) {
            // A layer or label takes a number as a text id at once. Other kinds need their file
            // first, so the first number after a sprite's name can still be its file.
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
        // After `folder ui`, star becomes ui/star.png; a name with a slash keeps its own path.
        const std::string path = name.find('/') == name.npos ? folder_ + name : name;
        return path.ends_with(ending) ? path : path + std::string(ending);
    }

    // Frames that change a picture name it like a sprite does.
    Block withPicturePaths(Block timeline)
    {
        for (Block& track : timeline.below) {
            if (track.word(0) != "picture") continue;
            for (Block& frame : track.below) {
                if (frame.words.size() < 2) continue;
                frame.words[1].text = pathOf(frame.words[1].text, ".png");
                result_.mentions.push_back({Mention::Picture, frame.word(1), {}, frame.place, {}});
            }
        }
        return timeline;
    }

    void mentionFile(const Node& node)
    {
        if (node.file.empty()) return;
        const Mention::Kind kind = node.kind->bit & Pictures    ? Mention::Picture
                                   : node.kind->bit == Skeleton ? Mention::Skeleton
                                   : node.kind->bit == Nested   ? Mention::Layout
                                                                : Mention::File;
        // The words are all read by now, so this carries the final size of the node, or zero
        // without one.
        result_.mentions.push_back({kind, node.file, {}, node.place, node.size.value_or(Size())});
    }

    void writeNode(JsonText& json, const Node& node)
    {
        const NodeKind& kind = *node.kind;
        json.text("ctype", kind.type);
        json.text("Name", node.name);
        json.pair("AnchorPoint", "ScaleX", "ScaleY", node.anchor);
        json.pair("Position", "X", "Y", node.position);
        // A sprite's size stays out of the JSON and goes into the mention of its file instead.
        if (node.size && kind.bit != Sprite) json.pair("Size", "X", "Y", {node.size->width, node.size->height});
        if (node.size && kind.bit == Text) json.flag("IsCustomSize", true);
        if (!node.file.empty()) json.file(kind.fileKey, node.file);
        if (node.text) json.text(kind.bit == Button ? "ButtonText" : "LabelText", *node.text);
        if (!node.userData.empty()) json.text("UserData", node.userData);
        if (node.actionTag) json.number("ActionTag", node.actionTag);

        for (const Word& word : node.options) {
            // Has to tell flags from values as readWord did. An unquoted `alpha=` with nothing
            // after it is looked up as a flag here, isn't found and ends in the complaint.
            const Option* option = findOption(word.key, word.text.empty() && !word.quoted, kind.bit);
            if (!option || !writeOption(*option, word.text, node, pictureSize_, json))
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

    const LayoutCompiler::Parts& parts_;
    const LayoutCompiler::PictureSize& pictureSize_;
    Complaints& complaints_;
    LayoutCompiler::Result& result_;
    std::string folder_;
    int partDepth_ = 0;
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

// Not symmetric: asking for a sprite finds a button, but asking for a button finds only buttons.
// Kinds without a case answer for themselves alone, and an unknown word on either side gives
// false.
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
