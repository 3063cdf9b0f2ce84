#pragma once

#include "engine/core/Geometry.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Skeleton files: "NAME.json" (bones, slots, skins, animations), "NAME.atlas" (where each picture stands on its page)
// and the page pictures beside them. These structures are the whole content of the files; the packer writes them, the
// skeleton node plays them.
//
// Space: y points up, rotations are in degrees and run counterclockwise, times are in seconds. A bone's values count
// from its parent, an attachment's from its slot's bone.
//
// {
//   "bones": [{"name": "root"}, {"name": "beam", "parent": "root", "x": -90, "rotation": 15, "scaleX": 2}],
//   "slots": [{"name": "light", "bone": "beam", "attachment": "light", "alpha": 0, "color": "ffcc00",
//              "additive": true}],
//   "skins": {"default": {"light": {"light": {"region": "light", "x": 4, "y": 0, "rotation": 0,
//                                             "width": 60, "height": 90}}}},
//   "animations": {"ckk": {"duration": 1.2,
//       "bones": {"beam": {"move": [{"time": 0, "x": -90, "y": 0}, ...], "rotate": [{"time": 0, "angle": 30}, ...],
//                          "scale": [{"time": 0, "x": 1, "y": 1, "ease": "smooth"}, ...]}},
//       "slots": {"light": {"alpha": [{"time": 0, "value": 1}, ...], "color": [{"time": 0, "color": "ff0000"}, ...],
//                           "attachment": [{"time": 0, "name": "light"}, {"time": 0.5, "name": ""}]}},
//       "events": [{"time": 0.5, "name": "hit", "text": "left"}]}}
// }
//
// Parents come before their children; the first bone is "root". Slots are drawn in the order of the list. A missing
// number is 0, a missing scale or alpha 1, a missing colour white. An attachment is looked up in the chosen skin, then
// in "default". Keys of one list stand in the order of their times; before the first key its value holds, after the
// last one the last.
namespace engine::skeleton {

struct Bone {
    std::string name;
    int parent = -1; // only the root has none
    Vec2 position;
    float rotation = 0;
    Vec2 scale{1, 1};
};

struct Slot {
    std::string name;
    int bone = 0;
    std::string attachment; // shown at rest; "" = nothing
    float alpha = 1;
    Color3 color;
    bool additive = false; // blended (one, one) instead of (one, one minus source alpha)
};

// A picture of the atlas on a bone, its middle at the position.
struct Attachment {
    std::string region;
    Vec2 position;
    float rotation = 0;
    Vec2 scale{1, 1};
    Size size;
};

struct Skin {
    std::string name;
    std::map<std::pair<int, std::string>, Attachment> attachments; // by slot and name
};

// How the value goes from a key to the next one: evenly, starting and ending softly, or not until the next key.
enum class Ease { Linear, Smooth, Hold };

struct Key {
    float time = 0;
    Ease ease = Ease::Linear;
    Vec2 value; // move: added to the position; scale: multiplied; rotate: x is added to the rotation; alpha: x
    Color3 color;
    std::string name; // attachment
};

struct BoneTrack {
    int bone = 0;
    std::vector<Key> move, rotate, scale;
};

struct SlotTrack {
    int slot = 0;
    std::vector<Key> alpha, color, attachment;
};

struct Event {
    float time = 0;
    std::string name, text;
};

struct Animation {
    std::string name;
    float duration = 0;
    std::vector<BoneTrack> bones;
    std::vector<SlotTrack> slots;
    std::vector<Event> events;
};

struct Skeleton {
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<Skin> skins; // the first is "default"
    std::vector<Animation> animations;
};

// What can be read is returned; `error` names the last thing that couldn't, or stays as it is. A text that is no JSON
// or has no bones gives a skeleton without bones.
Skeleton read(std::string_view json, std::string& error);
std::string write(const Skeleton& skeleton);

// Atlas text. Each page begins with an empty line, then its picture's name and the lines "format: RGBA8888",
// "filter: Linear,Linear" and "repeat: none". Each region is its name and, indented by two blanks, "rotate: false",
// "xy: x, y" (from the upper left corner), "size: w, h", "orig: w, h", "offset: x, y" and "index: -1". A negative
// height in "orig" turns the picture upside down.
struct Region {
    std::string name;
    Rect rect; // in pixels from the page's upper left corner
    Size original;
    Vec2 offset;
    bool rotated = false;
};

struct Page {
    std::string picture; // beside the atlas file
    std::vector<Region> regions;
};

std::vector<Page> readAtlas(std::string_view text);
std::string writeAtlas(const std::vector<Page>& pages);

} // namespace engine::skeleton
