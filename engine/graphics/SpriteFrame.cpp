/*
 * Turns property lists into sprite frames and keeps them by name for the whole process.
 * SpriteFrameCache::addFile reads a list, settles which picture belongs to it, loads that through
 * the texture cache and merges the sheet made by SpriteSheet::read into one shared sheet. A lookup
 * tries the frame names first and then the aliases, which are kept in a map of their own and hold
 * names, not frames.
 */
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/data/PropertyList.h"
#include "engine/graphics/Texture.h"

namespace engine {
namespace {

// A missing key gives a shared empty value instead of null, so lookups can be nested without
// checks in between. A found value is a reference into the map and lives no longer than it.
const Value& member(const ValueMap& map, std::string_view key)
{
    static const Value none;
    const Value* found = lookUp(map, key);
    return found ? *found : none;
}

// Four ways of writing the same have grown over time; null when the format is unknown.
SpriteFrame* readFrame(const ValueMap& entry, int format, Texture* texture)
{
    const auto number = [&](std::string_view key) { return member(entry, key).asFloat(); };
    const auto text = [&](std::string_view key) { return member(entry, key).asText(); };
    switch (format) {
    case 0:
        // Untrimmed sizes may be written negative here; -64 counts as 64.
        return create<SpriteFrame>(texture, Rect(number("x"), number("y"), number("width"), number("height")), false,
                                   Vec2{number("offsetX"), number("offsetY")},
                                   Size{std::abs(number("originalWidth")), std::abs(number("originalHeight"))});
    // Both share their keys, but "rotated" is read for format 2 only.
    case 1:
    case 2:
        return create<SpriteFrame>(texture, PropertyList::rectFrom(text("frame")),
                                   format == 2 && member(entry, "rotated").asBool(),
                                   PropertyList::pointFrom(text("offset")), PropertyList::sizeFrom(text("sourceSize")));
    case 3:
        // Only the origin of "textureRect" is used; the size comes from "spriteSize".
        return create<SpriteFrame>(
            texture,
            Rect(PropertyList::rectFrom(text("textureRect")).origin(), PropertyList::sizeFrom(text("spriteSize"))),
            member(entry, "textureRotated").asBool(), PropertyList::pointFrom(text("spriteOffset")),
            PropertyList::sizeFrom(text("spriteSourceSize")));
    }
    return nullptr;
}

} // namespace

bool SpriteFrame::init(Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size originalSize)
{
    texture_ = texture;
    rect_ = rect;
    rotated_ = rotated;
    offset_ = offset;
    originalSize_ = originalSize;
    return texture != nullptr;
}

SpriteSheet SpriteSheet::read(const ValueMap& propertyList, Texture* texture)
{
    SpriteSheet sheet;
    const int format = member(member(propertyList, "metadata").map(), "format").asInt();
    for (const auto& [name, entry] : member(propertyList, "frames").map()) {
        SpriteFrame* frame = readFrame(entry.map(), format, texture);
        // With an unknown format every entry is skipped and the sheet stays empty.
        if (!frame) continue;
        sheet.frames.emplace(name, frame);
        for (const Value& alias : member(entry.map(), "aliases").list()) sheet.aliases[alias.asText()] = name;
    }
    return sheet;
}

std::string SpriteSheet::pictureOf(const ValueMap& propertyList, const std::string& file)
{
    const std::string named = member(member(propertyList, "metadata").map(), "textureFileName").asText();
    // Without a name in the list, "ui/hero.plist" gives "ui/hero.png".
    return named.empty() ? file.substr(0, file.rfind('.')) + ".png" : Files::relativeTo(file, named);
}

void SpriteSheet::add(SpriteSheet other)
{
    // Moves over only the names that are missing here; the rest perish with `other`.
    frames.merge(other.frames);
    // Aliases go the other way round: the old ones are merged into the new, so for the same alias
    // the newer list wins.
    other.aliases.merge(aliases);
    aliases = std::move(other.aliases);
}

SpriteFrame* SpriteSheet::find(const std::string& name) const
{
    // An alias is followed once; an alias of an alias finds nothing.
    return valueOr(frames, frames.contains(name) ? name : valueOr(aliases, name));
}

SpriteFrameCache& SpriteFrameCache::get()
{
    static auto* cache = new SpriteFrameCache;
    return *cache;
}

bool SpriteFrameCache::addFile(const std::string& propertyList, const std::string& picture)
{
    const ValueMap list = PropertyList::readMap(propertyList);
    if (list.empty()) {
        Log::print(Log::Warning, "SpriteFrameCache", "no frames: %s", propertyList.c_str());
        return false;
    }
    const Ref<Texture> texture =
        TextureCache::get().load(picture.empty() ? SpriteSheet::pictureOf(list, propertyList) : picture);
    if (!texture) return false;
    sheet_.add(SpriteSheet::read(list, texture));
    return true;
}

// Unlike addFile(), this replaces a frame of the same name.
void SpriteFrameCache::add(SpriteFrame* frame, const std::string& name) { sheet_.frames[name] = frame; }

SpriteFrame* SpriteFrameCache::find(const std::string& name) const { return sheet_.find(name); }

// Aliases of the frame stay behind and find nothing until a frame of that name is added again.
void SpriteFrameCache::remove(const std::string& name) { sheet_.frames.erase(name); }

void SpriteFrameCache::removeUnused()
{
    // A count of 1 is the map's own reference.
    std::erase_if(sheet_.frames, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

void SpriteFrameCache::removeAll() { sheet_ = {}; }

} // namespace engine
