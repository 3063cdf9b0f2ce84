/*
 * Converts skeletons between JSON text and the header's structures, and atlas pages between their
 * line-based text and theirs. Reading a skeleton walks bones, slots, skins and animations in that
 * order, because the later parts turn names into indices of the lists already filled. Writing goes
 * the other way and turns the indices back into names, so they must be valid and the names unique
 * within their list. Bad content doesn't stop the reading: the element is repaired or skipped, and
 * the caller's error string keeps the latest message.
 */
#include "engine/animation/SkeletonFormat.h"

#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace engine::skeleton {

namespace {

// Expects six hex digits without a prefix: "ffcc00" gives 255, 204, 0. A shorter text fills the
// low end, so "ff" is pure blue.
Color3 colorFrom(std::string_view text)
{
    uint32_t value = 0xffffff;
    // When no digit is found, from_chars leaves the value as it was, so an empty or unreadable
    // text stays white.
    std::from_chars(text.data(), text.data() + text.size(), value, 16);
    return {uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value)};
}

// Rounds of a loop are counted.
constexpr float ShortestAnimation = 0.001f;

// Gives the index of the first element with this name, or -1. Of two elements with one name the
// second can't be reached.
template <class List>
int indexOf(const List& list, std::string_view name)
{
    const auto found =
        std::ranges::find(list, name, [](const auto& element) { return std::string_view(element.name); });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

// Members are looked up by their exact names, so the tree's getters, which don't mind the case, are good enough.
class Reader {
public:
    // Tree and error string are held by reference and must outlive the reader. run() moves the
    // skeleton out, so a reader is good for one run.
    Reader(const Json& root, std::string& error) : root_(root), error_(error) {}

    Skeleton run()
    {
        // The order matters: slots look up bones, skins look up slots, animations look up both.
        // Slots read before the bones would find none and be dropped.
        for (const Json& bone : root_.get("bones")) readBone(bone);
        for (const Json& slot : root_.get("slots")) readSlot(slot);
        for (const Json& skin : root_.get("skins")) readSkin(skin);
        for (const Json& animation : root_.get("animations")) readAnimation(animation);
        // Checked last, so this message replaces the earlier ones.
        if (skeleton_.bones.empty()) error_ = "the skeleton has no bones";
        // A member isn't moved by a plain return; without std::move the whole skeleton would be
        // copied.
        return std::move(skeleton_);
    }

private:
    void readBone(const Json& json)
    {
        Bone bone{json.getText("name")};
        bone.position = {json.getFloat("x"), json.getFloat("y")};
        bone.rotation = json.getFloat("rotation");
        bone.scale = {json.getFloat("scaleX", 1), json.getFloat("scaleY", 1)};
        // The search sees just the bones read so far, so a parent that stands further down counts
        // as unknown.
        if (const std::string parent = json.getText("parent"); !parent.empty()) {
            bone.parent = indexOf(skeleton_.bones, parent);
            if (bone.parent < 0) error_ = "the bone " + bone.name + " comes before its parent " + parent;
        }
        // Bones without a parent, or with an unknown one, hang on bone 0; the first bone keeps -1.
        // Each parent index is thus smaller than the bone's own, and a walk up the parents ends at
        // bone 0.
        if (bone.parent < 0 && !skeleton_.bones.empty()) bone.parent = 0;
        skeleton_.bones.push_back(std::move(bone));
    }

    void readSlot(const Json& json)
    {
        Slot slot{json.getText("name"), indexOf(skeleton_.bones, json.getText("bone"))};
        if (slot.bone < 0) {
            error_ = "the slot " + slot.name + " has no bone";
            // The slot is kept on the first bone, so the slots after it keep their places in the
            // drawing order.
            slot.bone = 0;
        }
        slot.attachment = json.getText("attachment");
        slot.alpha = json.getFloat("alpha", 1);
        slot.color = colorFrom(json.getText("color"));
        slot.additive = json.getBool("additive");
        // Without bones, index 0 would point at nothing. Each slot that is stored has a valid bone
        // index.
        if (!skeleton_.bones.empty()) skeleton_.slots.push_back(std::move(slot));
    }

    void readSkin(const Json& json)
    {
        Skin skin{std::string(json.name()), {}};
        for (const Json& slot : json) {
            const int index = indexOf(skeleton_.slots, slot.name());
            if (index < 0) {
                error_ = "the skin " + skin.name + " names an unknown slot " + std::string(slot.name());
                continue;
            }
            for (const Json& member : slot) {
                // Creates the map entry and fills it in place. As all its fields are set here, a
                // name that occurs twice under one slot ends with the later values.
                Attachment& attachment = skin.attachments[{index, std::string(member.name())}];
                // An attachment that names no region uses its own name.
                attachment.region = member.getText("region", member.name());
                attachment.position = {member.getFloat("x"), member.getFloat("y")};
                attachment.rotation = member.getFloat("rotation");
                attachment.scale = {member.getFloat("scaleX", 1), member.getFloat("scaleY", 1)};
                attachment.size = {member.getFloat("width"), member.getFloat("height")};
            }
        }
        // The default skin is moved to the front wherever it stands in the file; the others keep
        // their order. Nothing read here refers to skins by index, so shifting them does no harm.
        if (skin.name == "default")
            skeleton_.skins.insert(skeleton_.skins.begin(), std::move(skin));
        else
            skeleton_.skins.push_back(std::move(skin));
    }

    // Reads the key lists of all tracks. `x` and `y` are the member names for the two halves of
    // the value, "" where a track has none, and `missing` stands in for a half that isn't given:
    // {"time": 0.5, "x": 2} becomes (2, 1) in a scale list, where `missing` is 1, but (2, 0) in a
    // move list.
    static std::vector<Key> readKeys(const Json& list, const char* x, const char* y, float missing)
    {
        std::vector<Key> keys;
        for (const Json& json : list) {
            Key key{json.getFloat("time")};
            const std::string ease = json.getText("ease");
            // No word or an unknown one means linear, which is why the writer leaves linear out.
            key.ease = ease == "smooth" ? Ease::Smooth : ease == "hold" ? Ease::Hold : Ease::Linear;
            key.value = {json.getFloat(x, missing), json.getFloat(y, missing)};
            key.color = colorFrom(json.getText("color"));
            key.name = json.getText("name");
            keys.push_back(std::move(key));
        }
        // Sorting makes the order of the times hold for files that don't keep it. It is stable, so
        // keys of the same time stay in file order.
        std::ranges::stable_sort(keys, {}, &Key::time);
        return keys;
    }

    void readAnimation(const Json& json)
    {
        Animation animation{std::string(json.name()), json.getFloat("duration"), {}, {}, {}};
        // The animation is kept under its name. A duration below the limit, a negative one too,
        // becomes exactly 0.
        if (animation.duration < ShortestAnimation) {
            error_ = "the animation " + animation.name + " has no duration";
            animation.duration = 0;
        }
        for (const Json& bone : json.get("bones")) {
            // Tracks of unknown bones are dropped and the rest is read on, so the index in a
            // stored track is valid.
            const int index = indexOf(skeleton_.bones, bone.name());
            if (index < 0) {
                error_ = "the animation " + animation.name + " moves an unknown bone";
                continue;
            }
            // Moves and angles are added, so a missing number is 0; scales are multiplied, so it
            // is 1. Either way the bone stays as it is at rest.
            animation.bones.push_back({index, readKeys(bone.get("move"), "x", "y", 0),
                                       readKeys(bone.get("rotate"), "angle", "", 0),
                                       readKeys(bone.get("scale"), "x", "y", 1)});
        }
        for (const Json& slot : json.get("slots")) {
            const int index = indexOf(skeleton_.slots, slot.name());
            if (index < 0) {
                error_ = "the animation " + animation.name + " changes an unknown slot";
                continue;
            }
            // Colour and attachment keys carry no number; what counts for them is the key's colour
            // or name, so no member names are passed.
            animation.slots.push_back({index, readKeys(slot.get("alpha"), "value", "", 1),
                                       readKeys(slot.get("color"), "", "", 0),
                                       readKeys(slot.get("attachment"), "", "", 0)});
        }
        for (const Json& event : json.get("events"))
            animation.events.push_back({event.getFloat("time"), event.getText("name"), event.getText("text")});
        // Stable as with the keys: events of the same moment keep their order.
        std::ranges::stable_sort(animation.events, {}, &Event::time);
        skeleton_.animations.push_back(std::move(animation));
    }

    const Json& root_;
    std::string& error_;
    Skeleton skeleton_;
};

// Streams the document into a buffer as it goes, so each object or array must be closed before its
// neighbour begins. Values the reader would fill in by itself are mostly left out. Nothing resets
// the buffer, so a writer makes one document.
class Writer {
public:
    std::string run(const Skeleton& skeleton)
    {
        json_.StartObject();
        list("bones", skeleton.bones, [&](const Bone& bone) {
            text("name", bone.name);
            // The reader finds a parent by name among the bones before it, so the list must have
            // parents first here too.
            if (bone.parent >= 0) text("parent", skeleton.bones[bone.parent].name);
            place(bone);
        });
        list("slots", skeleton.slots, [&](const Slot& slot) {
            text("name", slot.name);
            text("bone", skeleton.bones[slot.bone].name);
            text("attachment", slot.attachment);
            number("alpha", slot.alpha, 1);
            color(slot.color);
            if (slot.additive) key("additive"), json_.Bool(true);
        });
        object("skins", skeleton.skins, [&](const Skin& skin) {
            // The map is ordered by slot index first, so the attachments of a slot lie side by
            // side and one object per slot is enough. Keys (0, "a"), (0, "b"), (2, "a") open an
            // object at the first and close it at the third, where the next opens. The start value
            // -1 matches no slot.
            int open = -1;
            for (const auto& [name, attachment] : skin.attachments) {
                if (name.first != open) {
                    if (open >= 0) json_.EndObject();
                    open = name.first;
                    key(skeleton.slots[open].name);
                    json_.StartObject();
                }
                key(name.second);
                json_.StartObject();
                text("region", attachment.region);
                place(attachment);
                number("width", attachment.size.width);
                number("height", attachment.size.height);
                json_.EndObject();
            }
            // Closes the last slot's object; a skin without attachments has opened none.
            if (open >= 0) json_.EndObject();
        });
        object("animations", skeleton.animations, [&](const Animation& animation) { write(animation, skeleton); });
        json_.EndObject();
        return buffer_.GetString();
    }

private:
    void key(const std::string& name) { json_.Key(name.c_str()); }
    void text(const char* name, const std::string& value)
    {
        if (!value.empty()) key(name), json_.String(value);
    }
    // Leaves out a value that equals `usual` exactly. `usual` must therefore be the default the
    // reader takes for this member, or the value changes on the way through the file.
    void number(const char* name, float value, float usual = 0)
    {
        if (value == usual) return;
        char digits[32];
        // to_chars gives the shortest digits that read back as the same float, with a point in any
        // locale: 0.1f becomes 0.1. The value must be finite, as JSON has no infinity.
        const auto end = std::to_chars(std::begin(digits), std::end(digits), value).ptr;
        key(name), json_.RawValue(digits, end - digits, rapidjson::kNumberType);
    }
    void color(Color3 value)
    {
        // Six digits and the terminator. The padding matters: (0, 10, 0) is "000a00", while "0a0"
        // would be read back as a blue of 160.
        char digits[7];
        std::snprintf(digits, sizeof digits, "%02x%02x%02x", value.r, value.g, value.b);
        if (value != Color3()) text("color", digits);
    }
    // Bones and attachments share the names of these members. The caller must have opened the
    // object.
    void place(const auto& placed)
    {
        number("x", placed.position.x);
        number("y", placed.position.y);
        number("rotation", placed.rotation);
        number("scaleX", placed.scale.x, 1);
        number("scaleY", placed.scale.y, 1);
    }
    // Writes an array of objects, opening and closing each around `write`, which adds just the
    // members. An empty list leaves no trace, not even its key.
    template <class List, class Function>
    void list(const char* name, const List& elements, const Function& write)
    {
        if (elements.empty()) return;
        key(name), json_.StartArray();
        for (const auto& element : elements) json_.StartObject(), write(element), json_.EndObject();
        json_.EndArray();
    }
    // Like list(), but the name of each member becomes its key, where the reader takes it from.
    // With no members an empty object is written.
    template <class List, class Function>
    void object(const char* name, const List& members, const Function& write)
    {
        key(name), json_.StartObject();
        for (const auto& member : members) key(member.name), json_.StartObject(), write(member), json_.EndObject();
        json_.EndObject();
    }
    // The value members come from `write`, time and ease are common to all tracks. A time of 0 is
    // left out like other zeros.
    template <class Function>
    void keys(const char* name, const std::vector<Key>& keys, const Function& write)
    {
        list(name, keys, [&](const Key& key) {
            number("time", key.time);
            write(key);
            if (key.ease != Ease::Linear) text("ease", key.ease == Ease::Smooth ? "smooth" : "hold");
        });
    }

    void write(const Animation& animation, const Skeleton& skeleton)
    {
        // `usual` has to agree with the `missing` of readAnimation. With point(0) for scales, a
        // factor of 0 would be left out and come back as 1.
        const auto point = [this](float usual) {
            return [this, usual](const Key& key) { number("x", key.value.x, usual), number("y", key.value.y, usual); };
        };
        number("duration", animation.duration);
        key("bones"), json_.StartObject();
        for (const BoneTrack& track : animation.bones) {
            key(skeleton.bones[track.bone].name), json_.StartObject();
            keys("move", track.move, point(0));
            keys("rotate", track.rotate, [this](const Key& key) { number("angle", key.value.x); });
            keys("scale", track.scale, point(1));
            json_.EndObject();
        }
        json_.EndObject();
        key("slots"), json_.StartObject();
        for (const SlotTrack& track : animation.slots) {
            key(skeleton.slots[track.slot].name), json_.StartObject();
            keys("alpha", track.alpha, [this](const Key& key) { number("value", key.value.x, 1); });
            keys("color", track.color, [this](const Key& key) { color(key.color); });
            // A key that hides the picture has an empty name, which text() leaves out; such a key
            // is written with its time alone.
            keys("attachment", track.attachment, [this](const Key& key) { text("name", key.name); });
            json_.EndObject();
        }
        json_.EndObject();
        list("events", animation.events, [this](const Event& event) {
            number("time", event.time);
            text("name", event.name);
            text("text", event.text);
        });
    }

    // Declared before json_, which is built on it and must go first when the writer is destroyed.
    rapidjson::StringBuffer buffer_;
    rapidjson::Writer<rapidjson::StringBuffer> json_{buffer_};
};

// "  size: 60, 90.000000"
Vec2 pairAfterColon(const std::string& line)
{
    // Without a colon, find gives npos, and npos + 1 is 0, so the line is read from its start. For
    // "  rotate: false" strtof finds no number and the pair is (0, 0); a second number is read
    // just when a comma follows the first directly.
    const char* position = line.c_str() + line.find(':') + 1;
    char* end = nullptr;
    const float x = std::strtof(position, &end);
    return {x, *end == ',' ? std::strtof(end + 1, nullptr) : 0};
}

// The counterpart of pairAfterColon: 60 and 90.5 become "60, 90.5".
std::string pairText(float x, float y)
{
    const auto text = [](float value) {
        char digits[32];
        return std::string(digits, std::to_chars(std::begin(digits), std::end(digits), value).ptr);
    };
    return text(x) + ", " + text(y);
}

} // namespace

Skeleton read(std::string_view json, std::string& error)
{
    const std::unique_ptr<Json> root = Json::parse(json);
    if (!root) {
        error = "the skeleton is no JSON text";
        return {};
    }
    // The tree lives until the return. The skeleton has its own strings, so it doesn't depend on
    // the tree afterwards.
    return Reader(*root, error).run();
}

std::string write(const Skeleton& skeleton) { return Writer().run(skeleton); }

// Sorts the lines by what comes before them and by their shape. The first line after an empty one
// is a page's picture, a line without ": " starts a region, and an indented property goes to the
// latest region. Page properties such as "format: RGBA8888" aren't indented and are passed over,
// as is everything before the first empty line.
std::vector<Page> readAtlas(std::string_view text)
{
    std::vector<Page> pages;
    bool afterEmpty = false;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        std::string line(text.substr(0, end));
        // The last line may lack its line break: for "ab", `end` is 2 and min(3, 2) removes just
        // what is there.
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.ends_with('\r')) line.pop_back();

        // The blank after the colon is part of the test, so a region may be called "a:b", but not
        // "a: b".
        const bool isProperty = line.find(": ") != line.npos;
        if (line.empty()) {
            afterEmpty = true;
            continue;
        }
        if (afterEmpty)
            pages.push_back({line, {}});
        else if (pages.empty())
            continue;
        else if (!isProperty)
            pages.back().regions.push_back({.name = line});
        else if (line.starts_with(' ') && !pages.back().regions.empty()) {
            Region& region = pages.back().regions.back();
            // The line holds ": ", so there is a character other than a blank to find.
            const std::string_view name = std::string_view(line).substr(line.find_first_not_of(' '));
            const Vec2 pair = pairAfterColon(line);
            if (name.starts_with("xy:")) region.rect.x = pair.x, region.rect.y = pair.y;
            if (name.starts_with("size:")) region.rect.width = pair.x, region.rect.height = pair.y;
            if (name.starts_with("orig:")) region.original = {pair.x, pair.y};
            if (name.starts_with("offset:")) region.offset = pair;
            if (name.starts_with("rotate:")) region.rotated = line.ends_with("true");
        }
        afterEmpty = false;
    }
    return pages;
}

// The line break in front of each page makes the empty line by which readAtlas knows a page, for
// the first page too. Properties of regions need their indent, or they would be taken for
// properties of the page.
std::string writeAtlas(const std::vector<Page>& pages)
{
    std::string text;
    for (const Page& page : pages) {
        text += "\n" + page.picture + "\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n";
        for (const Region& region : page.regions)
            text += region.name + "\n  rotate: " + (region.rotated ? "true" : "false") +
                    "\n  xy: " + pairText(region.rect.x, region.rect.y) +
                    "\n  size: " + pairText(region.rect.width, region.rect.height) +
                    "\n  orig: " + pairText(region.original.width, region.original.height) +
                    "\n  offset: " + pairText(region.offset.x, region.offset.y) + "\n  index: -1\n";
    }
    return text;
}

} // namespace engine::skeleton
