/*
 * Reads two kinds of outline: skeletons, with their pictures, bones, slots, attachments and
 * animations, and the settings of particles. A skeleton is read in one pass from top to bottom,
 * and names turn into indexes at once, so a line can only refer to what stands above it. Particle
 * lines each set their own part of a format that starts from its defaults. Mistakes are added to
 * the Complaints and reading continues, so one run can report many of them and a result is
 * returned in any case.
 */
#include "tools/packer/Skeletons.h"

#include <algorithm>

using engine::Color4;
using engine::Size;
using engine::Vec2;

namespace packer {

namespace {

using namespace engine::skeleton;

// Gives -1 when there is none, and the first match when a name occurs twice.
template <class List>
int indexOf(const List& list, const std::string& name)
{
    const auto found = std::ranges::find(list, name, [](const auto& element) { return element.name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

// Good for one run, which moves the result out. It keeps only a reference to sizeOf, so that
// function must live as long as the reader.
class SkeletonReader {
public:
    SkeletonReader(const std::function<Size(const std::string&)>& sizeOf, Complaints& complaints)
        : sizeOf_(sizeOf), complaints_(complaints)
    {
        // The default skin has to be number 0, because attachPlainly writes to skins[0].
        source_.skeleton.skins.push_back({"default", {}});
    }

    SkeletonSource run(const std::vector<Block>& blocks)
    {
        for (const Block& block : blocks) {
            const std::string& word = block.word(0);
            if (word == "picture")
                source_.pictures.push_back({block.word(1), block.word(2), block.place});
            else if (word == "bone")
                readBone(block);
            else if (word == "slot")
                readSlot(block);
            else if (word == "attach")
                readAttachment(block);
            else if (word == "animation")
                readAnimation(block);
            else
                complain(block, "a skeleton has no '" + word + "'");
        }
        // Only reported: the skeleton is returned even with another first bone or none. Without
        // blocks there is no place to take the file name from.
        if (skeleton().bones.empty() || skeleton().bones[0].name != "root")
            complaints_.add({blocks.empty() ? "" : blocks[0].place.file}, "the first bone is called root");
        return std::move(source_);
    }

private:
    Skeleton& skeleton() { return source_.skeleton; }
    void complain(const Block& block, const std::string& what) { complaints_.add(block.place, what); }

    // "name=12" as a number; `usual` when it isn't there
    float option(const Block& block, std::string_view name, float usual)
    {
        const auto word = std::ranges::find(block.words, name, &Word::key);
        if (word == block.words.end()) return usual;
        const auto value = asNumber(word->text);
        if (!value) complain(block, std::string(name) + " needs a number");
        return value.value_or(usual);
    }

    std::string textOption(const Block& block, std::string_view name)
    {
        const auto word = std::ranges::find(block.words, name, &Word::key);
        return word == block.words.end() ? "" : word->text;
    }

    Vec2 scaleOption(const Block& block)
    {
        const std::string text = textOption(block, "scale");
        // Two numbers set both directions apart and are tried first, because option() would report
        // them as no number. A single one, as in "scale=2", becomes 2 and 2.
        if (const auto both = asPoint(text)) return *both;
        const float scale = option(block, "scale", 1);
        return {scale, scale};
    }

    Vec2 position(const Block& block, std::size_t index)
    {
        // The position may be left out. A word with a key at this place, such as "rotate=20", is
        // already an option and must not be taken for a position.
        if (block.words.size() <= index || !block.words[index].key.empty()) return {};
        const auto point = asPoint(block.word(index));
        if (!point) complain(block, "'" + block.word(index) + "' is no position");
        return point.value_or(Vec2());
    }

    // Reports an unknown name and returns -1, which callers have to check or replace before they
    // use it as an index.
    int known(const Block& block, const char* what, const auto& list, const std::string& name)
    {
        const int index = indexOf(list, name);
        if (index < 0) complain(block, "there is no " + std::string(what) + " '" + name + "' above");
        return index;
    }

    void readBone(const Block& block)
    {
        Bone bone{.name = block.word(1)};
        // The first bone is the root, so neither a parent nor a position is read for it.
        if (!skeleton().bones.empty()) {
            // Looked up before this bone joins the list, so a parent always has a lower index than
            // its child and a bone can't be its own parent.
            bone.parent = known(block, "bone", skeleton().bones, block.word(2));
            bone.position = position(block, 3);
        }
        bone.rotation = option(block, "rotate", 0);
        bone.scale = scaleOption(block);
        skeleton().bones.push_back(std::move(bone));
    }

    void readSlot(const Block& block)
    {
        // With an unknown bone the slot hangs on bone 0 instead of keeping -1 as its index.
        Slot slot{.name = block.word(1), .bone = std::max(0, known(block, "bone", skeleton().bones, block.word(2)))};
        // "-" stands for a slot that shows nothing at first.
        if (block.word(3) != "-") slot.attachment = block.word(3);
        slot.alpha = option(block, "alpha", 1);
        slot.additive = textOption(block, "blend") == "add";
        if (const auto color = asColor(textOption(block, "color"))) slot.color = engine::Color3(*color);
        // Copied rather than moved, as the next line still needs its attachment. The slot must be
        // in the list by then, because its index is taken from the size.
        skeleton().slots.push_back(slot);
        attachPlainly(block, static_cast<int>(skeleton().slots.size()) - 1, slot.attachment);
    }

    // A picture that a slot shows without an `attach` line of its own sits in the middle of its bone.
    void attachPlainly(const Block& block, int slot, const std::string& name)
    {
        auto& attachments = skeleton().skins[0].attachments;
        // An attachment that exists already is kept, so a picture key in an animation doesn't undo
        // an `attach` line. The other way round, an `attach` line further down replaces what was
        // put here for the same slot and name.
        if (name.empty() || slot < 0 || attachments.contains({slot, name})) return;
        if (indexOf(source_.pictures, name) < 0) return complain(block, "there is no picture '" + name + "' above");
        attachments[{slot, name}] = {.region = name, .size = sizeOfPicture(name)};
    }

    Size sizeOfPicture(const std::string& name)
    {
        const int index = indexOf(source_.pictures, name);
        return index < 0 ? Size() : sizeOf_(source_.pictures[index].drawing);
    }

    void readAttachment(const Block& block)
    {
        const int slot = known(block, "slot", skeleton().slots, block.word(1));
        const std::string& picture = block.word(2);
        // Slot and picture are both looked up before leaving, so a line with two wrong names gets
        // both reported.
        if (known(block, "picture", source_.pictures, picture) < 0 || slot < 0) return;

        std::string skin = textOption(block, "skin"), name = textOption(block, "as");
        if (skin.empty()) skin = "default";
        // A skin comes into being when it is first mentioned.
        if (indexOf(skeleton().skins, skin) < 0) skeleton().skins.push_back({skin, {}});
        // The reference points into the list of skins, so no skin may be added until the
        // attachment is filled. With "as" a picture goes by another name, which lets each skin
        // show a different picture under the same name.
        Attachment& attachment =
            skeleton().skins[indexOf(skeleton().skins, skin)].attachments[{slot, name.empty() ? picture : name}];
        attachment = {picture, position(block, 3), option(block, "rotate", 0), scaleOption(block),
                      sizeOfPicture(picture)};
        // A size of its own goes before that of the drawing; one that can't be read leaves the
        // drawing's size.
        if (const std::string size = textOption(block, "size"); !size.empty())
            attachment.size = asSize(size).value_or(attachment.size);
    }

    void readAnimation(const Block& block)
    {
        const auto duration = asNumber(block.word(2));
        if (!duration || *duration <= 0) complain(block, "write: animation NAME SECONDS");
        // Goes on after a bad duration, with 1 second if there is no number, so that mistakes in
        // the lines below are found too.
        Animation animation{.name = block.word(1), .duration = duration.value_or(1)};
        for (const Block& line : block.below) {
            const std::string& word = line.word(0);
            // Written as: event NAME TIME, with a further word passed on as it is.
            if (word == "event")
                animation.events.push_back({asNumber(line.word(2)).value_or(0), line.word(1), line.word(3)});
            else if (word == "bone")
                readBoneTrack(animation, line);
            else if (word == "slot")
                readSlotTrack(animation, line);
            else
                complain(line, "an animation changes a bone or a slot, not a '" + word + "'");
        }
        skeleton().animations.push_back(std::move(animation));
    }

    // Finds the track of a bone or slot, or adds one, so that "move" and "rotate" lines for the
    // same bone fill a single track. The reference holds only until another track is added to the
    // list.
    template <class Track>
    static Track& trackOf(std::vector<Track>& tracks, int Track::*member, int index)
    {
        for (Track& track : tracks)
            if (track.*member == index) return track;
        tracks.emplace_back();
        tracks.back().*member = index;
        return tracks.back();
    }

    void readBoneTrack(Animation& animation, const Block& line)
    {
        const int bone = known(line, "bone", skeleton().bones, line.word(1));
        if (bone < 0) return;
        BoneTrack& track = trackOf(animation.bones, &BoneTrack::bone, bone);
        const std::string& what = line.word(2);
        // The bone's place from its own line: at rest at 10,20, a key written as 15,20 is stored
        // as 5,0.
        const Vec2 rest = skeleton().bones[bone].position;
        if (what == "move") {
            // The keys replace those of an earlier "move" line for the same bone in this
            // animation; they are not joined. The other kinds of keys work the same way.
            track.move = readKeys(line, [](Key& key, const std::string& text) {
                const auto point = asPoint(text);
                if (point) key.value = *point;
                return point.has_value();
            });
            // Written as places, stored as distances from the place at rest.
            for (Key& key : track.move) key.value -= rest;
        } else if (what == "rotate") {
            track.rotate = readKeys(line, readNumber);
        } else if (what == "scale") {
            track.scale = readKeys(line, [](Key& key, const std::string& text) {
                const auto single = asNumber(text);
                // A single number scales both directions alike.
                const auto scale = single ? Vec2{*single, *single} : asPoint(text);
                if (scale) key.value = *scale;
                return scale.has_value();
            });
        } else {
            complain(line, "a bone can move, rotate and scale");
        }
    }

    void readSlotTrack(Animation& animation, const Block& line)
    {
        const int slot = known(line, "slot", skeleton().slots, line.word(1));
        if (slot < 0) return;
        SlotTrack& track = trackOf(animation.slots, &SlotTrack::slot, slot);
        const std::string& what = line.word(2);
        if (what == "alpha") {
            track.alpha = readKeys(line, readNumber);
        } else if (what == "color") {
            track.color = readKeys(line, [](Key& key, const std::string& text) {
                const auto color = asColor(text);
                if (color) key.color = engine::Color3(*color);
                return color.has_value();
            });
        } else if (what == "picture") {
            track.attachment = readKeys(line, [&](Key& key, const std::string& text) {
                // "-" leaves the name empty, and attachPlainly passes over empty names.
                if (text != "-") key.name = text;
                // Gives the slot this picture in the default skin if it has none of that name yet.
                // An unknown picture is reported there, and its key is kept.
                attachPlainly(line, slot, key.name);
                return true;
            });
        } else {
            complain(line, "a slot changes its alpha, color or picture");
        }
    }

    static bool readNumber(Key& key, const std::string& text)
    {
        const auto number = asNumber(text);
        // Rotation and alpha are single numbers and use only x of the value.
        key.value.x = number.value_or(0);
        return number.has_value();
    }

    // "0 -90,0 / 0.8 90,0 ease=sine / 1 90,0 hold" from the fourth word on
    template <class Function>
    std::vector<Key> readKeys(const Block& line, const Function& readValue)
    {
        std::vector<Key> keys;
        // The words before are the kind, the name and what changes, as in "bone arm move".
        for (std::size_t i = 3; i < line.words.size(); ++i) {
            const Word& word = line.words[i];
            // The stroke only helps the eye: keys are told apart by taking times and values in
            // turn.
            if (word.text == "/") continue;
            const bool isHold = word.key.empty() && word.text == "hold";
            // Both words change the key before them, so they need one. In the example above, the
            // key at 0.8 becomes Smooth and the one at 1 becomes Hold.
            if (isHold || word.key == "ease") {
                if (keys.empty() || (!isHold && word.text != "sine"))
                    complain(line, "write ease=sine or hold behind a value");
                else
                    keys.back().ease = isHold ? Ease::Hold : Ease::Smooth;
                continue;
            }
            Key key;
            const auto time = asNumber(word.text);
            // The order of the tests matters: i moves to the value only when the time was readable
            // and a word follows. As the value is taken right here, a picture called "hold" still
            // works as a value.
            if (!time || i + 1 >= line.words.size() || !readValue(key, line.word(++i))) {
                complain(line, "write keys as: TIME VALUE / TIME VALUE");
                // After a bad pair, times and values could no longer be told apart, so the rest of
                // the line is dropped. The keys before it are kept.
                break;
            }
            key.time = *time;
            keys.push_back(std::move(key));
        }
        return keys;
    }

    const std::function<Size(const std::string&)>& sizeOf_;
    Complaints& complaints_;
    SkeletonSource source_;
};

// ---- Particles

using Format = engine::ParticleFormat;

// Ties a word to the members it sets. A spread of nullptr means that the line takes one number
// only.
struct ParticleNumber {
    std::string_view word;
    float Format::*value;
    float Format::*spread;
};

// A further setting made of a number and perhaps a spread needs just an entry here;
// readParticleLine finds it by its word.
constexpr ParticleNumber particleNumbers[] = {
    {"duration", &Format::duration, nullptr},        {"rate", &Format::rate, nullptr},
    {"life", &Format::life, &Format::lifeSpread},    {"speed", &Format::speed, &Format::speedSpread},
    {"angle", &Format::angle, &Format::angleSpread}, {"pull", &Format::pull, &Format::pullSpread},
    {"swirl", &Format::swirl, &Format::swirlSpread}, {"rotation", &Format::rotation, &Format::rotationSpread},
    {"spin", &Format::spin, &Format::spinSpread},
};

// "26 8 -> 4": start, its spread, end
bool readSizes(Format& format, const Block& block)
{
    bool isEnd = false;
    int count = 0;
    for (std::size_t i = 1; i < block.words.size(); ++i) {
        if (block.word(i) == "->") {
            isEnd = true;
            count = 0;
            continue;
        }
        const auto number = asNumber(block.word(i));
        // Each side of the arrow takes two numbers at most. Numbers before the mistake have
        // already been stored.
        if (!number || count > 1) return false;
        float Format::*const members[] = {&Format::startSize, &Format::startSizeSpread, &Format::endSize,
                                          &Format::endSizeSpread};
        // The arrow moves on by two members: in "26 8 -> 4", 26 goes to 0, 8 to 1 and 4 to 2.
        // Members that get no number keep their defaults.
        format.*members[2 * isEnd + count++] = *number;
    }
    return block.words.size() > 1;
}

bool readColors(Format& format, const Block& block)
{
    const auto start = asColor(block.word(1));
    // A single color holds from start to end.
    const auto end = block.words.size() > 2 ? asColor(block.word(3)) : start;
    // Nothing is stored until the whole line has proved readable.
    if (!start || !end || (block.words.size() > 2 && block.word(2) != "->")) return false;
    format.startColor = *start;
    format.endColor = *end;
    return true;
}

// Returns false for a line it can't read, and readParticles reports it. Settings with a form of
// their own come first; the table handles the rest.
bool readParticleLine(Format& format, const Block& block)
{
    const std::string &word = block.word(0), &value = block.word(1);
    if (word == "size") return readSizes(format, block);
    if (word == "color") return readColors(format, block);
    if (word == "follow") return format.follow = true;
    // Assigns and returns the same bool, so any blend other than "add" counts as a mistake.
    if (word == "blend") return format.additive = value == "add";
    if (word == "picture") {
        // "spark" and "spark.png" both become "spark.png".
        format.picture = value + (value.ends_with(".png") ? "" : ".png");
        return !value.empty();
    }
    if (word == "count") {
        // Fractions are cut off, so 0.5 becomes 0 and is refused.
        format.count = static_cast<int>(asNumber(value).value_or(0));
        return format.count > 0;
    }
    if (word == "area") {
        const auto size = asSize(value);
        format.area = size.value_or(Size());
        return size.has_value();
    }
    if (word == "gravity") {
        const auto point = asPoint(value);
        format.gravity = point.value_or(Vec2());
        return point.has_value();
    }
    const auto* number = std::ranges::find(particleNumbers, word, &ParticleNumber::word);
    if (number == std::end(particleNumbers)) return false;
    const auto middle = asNumber(value);
    // A missing spread counts as 0 and overwrites the default: "angle 90" sets 90 and 0, "angle 90
    // 20" sets 90 and 20.
    const auto spread = block.words.size() > 2 ? asNumber(block.word(2)) : 0;
    // A second number is refused where the setting has no spread, as in "rate 10 5".
    if (!middle || !spread || (!number->spread && block.words.size() > 2)) return false;
    format.*number->value = *middle;
    if (number->spread) format.*number->spread = *spread;
    return true;
}

} // namespace

SkeletonSource readSkeleton(const std::vector<Block>& blocks, const std::function<Size(const std::string&)>& sizeOf,
                            Complaints& complaints)
{
    return SkeletonReader(sizeOf, complaints).run(blocks);
}

// Lines may come in any order, and a later one overwrites an earlier one of the same kind. The
// picture is the one setting that must be given.
engine::ParticleFormat readParticles(const std::vector<Block>& blocks, Complaints& complaints)
{
    Format format;
    for (const Block& block : blocks)
        if (!readParticleLine(format, block)) complaints.add(block.place, "particles have no such line");
    if (format.picture.empty())
        complaints.add({blocks.empty() ? "" : blocks[0].place.file}, "the particles have no picture");
    return format;
}

} // namespace packer
