/*
 * Writes the "Animation" and "AnimationList" members of a layout from its timeline block. Each
 * track finds its node by name, gives it a tag if it has none, and writes its frames under that
 * tag; the named ranges follow in a list of their own. The tags are stored in the node tree, so
 * this has to run before the nodes are written. Without a timeline both members are written empty.
 */
#include "tools/packer/LayoutNode.h"

#include <algorithm>

namespace packer::layout {

namespace {

// The position in this list is part of the output: curveNumber counts three numbers for each name,
// so reordering or inserting names changes the meaning of existing layouts.
constexpr std::string_view curves[] = {"sine", "quad",   "cubic",   "quart", "quint",
                                       "expo", "circle", "elastic", "back",  "bounce"};

// "sine-out" as the number of its curve; 0 when there is no such curve.
int curveNumber(std::string_view name)
{
    // Numbers start at 1, which leaves 0 free for a failure: sine-in is 1, cubic-out is 3 * 2 + 2
    // = 8 and bounce-in-out is 30. A name without a way, such as "sine", also gives 0.
    for (int i = 0; i < static_cast<int>(std::size(curves)); ++i) {
        if (!name.starts_with(curves[i])) continue;
        const std::string_view way = name.substr(curves[i].size());
        if (way == "-in") return 3 * i + 1;
        if (way == "-out") return 3 * i + 2;
        if (way == "-in-out") return 3 * i + 3;
    }
    return 0;
}

// Word 0 of a frame is its index, so the point is word 1.
bool writePoint(JsonText& json, const Block& frame)
{
    const auto point = asPoint(frame.word(1));
    if (!point) return false;
    json.number("X", point->x);
    json.number("Y", point->y);
    return true;
}

// Takes `frame NUMBER`, `loop NAME` or `once NAME`, where the name `all` stands for every
// animation.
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

// A kind of track: its word in the text, the property name in the JSON, and the function that
// writes the value of one frame. The function returns false when it can't read the frame.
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
         // Any word but "true" writes false; the return value then reports whatever is neither of
         // the two.
         json.flag("Value", frame.word(1) == "true");
         return frame.word(1) == "true" || frame.word(1) == "false";
     }},
    {"picture", "FileData",
     [](auto& json, auto& frame) {
         json.open("TextureFile");
         json.text("Type", "Normal");
         // The path is already complete, as the layout compiler fills in folder and ending before
         // the timeline gets here.
         json.text("Path", frame.word(1));
         return json.close();
     }},
    {"play", "ActionValue", writeInnerAction},
};

// Writes one timeline. It changes the node tree only by giving out tags, and numbers them afresh
// for each layout.
class TimelineWriter {
public:
    TimelineWriter(Node& root, JsonText& json, Complaints& complaints)
        : root_(root), json_(json), complaints_(complaints)
    {
    }

    // Goes over the lines below the timeline twice, because tracks and ranges may be mixed in the
    // text but belong to separate lists in the JSON.
    void run(const Block& timeline)
    {
        const auto duration = asNumber(timeline.word(1));
        if (!duration || *duration < 1) complaints_.add(timeline.place, "a timeline needs its length in frames");

        json_.open("Animation");
        // An unreadable length has been complained about; 1 is written so that the JSON stays
        // complete.
        json_.number("Duration", static_cast<int>(duration.value_or(1)));
        for (const Word& word : timeline.words)
            if (word.key == "speed") json_.number("Speed", asNumber(word.text).value_or(1));
        json_.openList("Timelines");
        for (const Block& block : timeline.below)
            if (block.word(0) != "range") writeTrack(block);
        json_.closeList();
        json_.close();

        json_.openList("AnimationList");
        for (const Block& block : timeline.below)
            if (block.word(0) == "range") writeRange(block);
        json_.closeList();
    }

private:
    // Both numbers have to be readable. The object is closed in either case, so a bad range
    // doesn't upset the nesting.
    void writeRange(const Block& block)
    {
        json_.open();
        json_.text("Name", block.word(1));
        if (!writeInt(json_, "StartIndex", block.word(2)) || !writeInt(json_, "EndIndex", block.word(3)))
            complaints_.add(block.place, "write: range NAME FIRST LAST");
        json_.close();
    }

    // Track and node are looked up before anything is opened, so an unknown one leaves no
    // half-written object behind.
    void writeTrack(const Block& block)
    {
        const auto* track = std::ranges::find(tracks, block.word(0), &Track::word);
        if (track == std::end(tracks))
            return complaints_.add(block.place, "a timeline moves no '" + block.word(0) + "'");
        Node* node = findNode(root_, block.word(1));
        if (!node) return complaints_.add(block.place, "the layout has no node '" + block.word(1) + "'");
        // Tags start at 1, since 0 marks a node that nothing moves and is left out of its JSON. A
        // node with a move track and an alpha track keeps one tag for both.
        if (!node->actionTag) node->actionTag = ++lastActionTag_;

        json_.open();
        json_.number("ActionTag", node->actionTag);
        json_.text("Property", track->property);
        json_.openList("Frames");
        for (const Block& frame : block.below) {
            json_.open();
            if (!writeInt(json_, "FrameIndex", frame.word(0)) || !track->write(json_, frame))
                complaints_.add(frame.place, "this is no frame for " + block.word(0));
            // Tween words may stand anywhere in the frame, so all of them are tried.
            for (const Word& word : frame.words) writeTween(word, frame.place);
            json_.close();
        }
        json_.closeList();
        json_.close();
    }

    // Ignores words that don't concern the tween. `hold` switches it off, `ease` names a curve by
    // its number, and `curve` writes type -1 with its own points.
    void writeTween(const Word& word, const Place& place)
    {
        if (word.key.empty() && word.text == "hold") json_.flag("Tween", false);
        if (word.key != "ease" && word.key != "curve") return;
        const int number = word.key == "curve" ? -1 : curveNumber(word.text);
        if (number == 0) complaints_.add(place, "there is no curve '" + word.text + "'");
        json_.open("EasingData");
        json_.number("Type", number);
        json_.close();
        if (word.key != "curve") return;

        const std::vector<std::string> numbers = split(word.text, ',');
        if (numbers.size() != 8) complaints_.add(place, "a curve is four points: curve=x,y,x,y,x,y,x,y");
        json_.openList("Points");
        // Takes the numbers in pairs; the bound leaves out an odd last one instead of reading past
        // the end. The eight numbers of a correct curve give four points.
        for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) {
            json_.open();
            json_.number("X", asNumber(numbers[i]).value_or(0));
            json_.number("Y", asNumber(numbers[i + 1]).value_or(0));
            json_.close();
        }
        json_.closeList();
    }

    // Searches depth first, so the first of several nodes with the same name is the one that
    // moves. The root itself isn't compared, and a timeline can therefore move only what is inside
    // the layout.
    static Node* findNode(Node& node, const std::string& name)
    {
        for (Node& child : node.children) {
            if (child.name == name) return &child;
            if (Node* found = findNode(child, name)) return found;
        }
        return nullptr;
    }

    Node& root_;
    JsonText& json_;
    Complaints& complaints_;
    int lastActionTag_ = 0;
};

} // namespace

void writeTimeline(const Block* timeline, Node& root, JsonText& json, Complaints& complaints)
{
    if (timeline) return TimelineWriter(root, json, complaints).run(*timeline);
    // The client asks for both members in any case.
    json.open("Animation");
    json.number("Duration", 0);
    json.close();
    json.openList("AnimationList");
    json.closeList();
}

} // namespace packer::layout
