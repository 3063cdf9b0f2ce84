/*
 * Hands out shared textures by file path or key and holds a reference to each until it is removed.
 * A picture on the device is stored under its full path; a missing one is asked for through the
 * callback and stored under the remote root plus its path, with the placeholder's image in it.
 * When the file arrives, reloadTextureNoadd gives that same texture its new image, so pointers
 * handed out earlier stay good. setRemoteUpdateCall has to come first, since without a callback a
 * missing picture gives null. Manual textures and icon frames are a second store, which removing
 * ordinary textures doesn't touch.
 */
#include "Classes/game/util/items/CustomTextureManager.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/PropertyList.h"
#include "engine/graphics/DeferredImage.h"

using engine::create, engine::Files, engine::Image, engine::Ref, engine::Texture;

namespace {

using Textures = std::unordered_map<std::string, Ref<Texture>>;

// Under the key itself, or under the full path that it stands for.
Textures::const_iterator find(const Textures& textures, const std::string& key)
{
    // The exact key goes first, because made pictures may be stored under keys that are no file
    // path at all.
    const auto found = textures.find(key);
    return found != textures.end() ? found : textures.find(Files::get().fullPath(key));
}

// Passes null on, so callers needn't check the image first, but they have to keep a null texture
// out of the map.
Texture* textureOf(Image* image) { return image ? create<Texture>(image) : nullptr; }

void logCounts(const char* title, const auto& objects)
{
    for (const auto& [name, object] : objects)
        engine::Log::print(engine::Log::Debug, "Pictures", "%s \"%s\": held %d times", title, name.c_str(),
                           object->referenceCount());
}

} // namespace

void CustomTextureManager::setRemoteUpdateCall(std::function<void(const std::string& path)> callback,
                                               const std::string& remoteRoot, const std::string& placeholder,
                                               bool useWebp)
{
    remoteUpdateCallback_ = std::move(callback);
    remoteRoot_ = remoteRoot;
    // Resolved once, here, so the placeholder's file has to be reachable before this call.
    placeholderPath_ = Files::get().fullPath(placeholder);
    useWebp_ = useWebp;
}

Texture* CustomTextureManager::addImage(const std::string& path)
{
    const std::string full = Files::get().fullPath(path);
    // An empty full path means that the device doesn't have the file.
    if (full.empty()) return addImageByRemote(path);
    if (const auto known = textures_.find(full); known != textures_.end()) return known->second;
    Texture* texture = textureOf(create<engine::DeferredImage>(full));
    // A failure isn't stored, so the next request tries again, and code that walks the map can use
    // each texture without a null check.
    if (texture) textures_[full] = texture;
    return texture;
}

Texture* CustomTextureManager::addImageByRemote(const std::string& path)
{
    if (!remoteUpdateCallback_) return nullptr;
    const std::string wanted = useWebp_ ? Files::asWebp(path) : path;
    // Runs before the lookup, so the callback hears of each request for a missing picture, even
    // while its placeholder is already waiting.
    remoteUpdateCallback_(wanted);

    // With root "r/" and path "a/b.png" the key is "r/a/b.png". With WebP the key carries the
    // converted name, so the arrival has to be reported by that name too.
    const std::string key = remoteRoot_ + wanted;
    if (const auto known = textures_.find(key); known != textures_.end()) return known->second;
    // Each missing picture gets a texture of its own. With one shared placeholder, the first file
    // to arrive would change what all the waiting places show.
    Texture* placeholder = textureOf(create<Image>(placeholderPath_));
    if (placeholder) textures_[key] = placeholder;
    return placeholder;
}

Texture* CustomTextureManager::addImage(Image* image, const std::string& key)
{
    // A known key wins and the new image is ignored; to replace a made picture, remove its key
    // first.
    if (const auto known = textures_.find(key); known != textures_.end()) return known->second;
    Texture* texture = textureOf(image);
    if (texture) textures_[key] = texture;
    return texture;
}

bool CustomTextureManager::reloadTextureNoadd(const std::string& path)
{
    const std::string full = Files::get().fullPath(path);
    // Finds the placeholder only if the full path equals the root plus the wanted path, so the
    // file must have been saved below the remote root. A file that nobody waits for isn't loaded.
    const auto waiting = textures_.find(full);
    Image* image = waiting == textures_.end() ? nullptr : create<Image>(full);
    // Changes the texture in place instead of replacing the map's entry. A broken file leaves the
    // placeholder showing.
    if (image) waiting->second->remake(image);
    return image;
}

Texture* CustomTextureManager::getTextureForKey(const std::string& key, bool exactKeyOnly) const
{
    const auto found = exactKeyOnly ? textures_.find(key) : find(textures_, key);
    return found == textures_.end() ? nullptr : found->second.get();
}

void CustomTextureManager::removeTexture(const Texture* texture)
{
    // Compares the pointer, so the texture goes from all keys that it is stored under. Others who
    // hold a reference keep it alive.
    std::erase_if(textures_, [&](const auto& entry) { return entry.second.get() == texture; });
}

void CustomTextureManager::removeTextureForKey(const std::string& key)
{
    if (const auto found = find(textures_, key); found != textures_.end()) textures_.erase(found);
}

void CustomTextureManager::removeUnusedTextures()
{
    // A count of 1 is the map's own reference. A placeholder that nobody holds goes too, and
    // reloadTextureNoadd then returns false for its file.
    std::erase_if(textures_, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

void CustomTextureManager::addManualTextures(const std::string& key, Texture* texture)
{
    // An existing entry stays; a new texture under the same key is ignored until the old one is
    // removed.
    manualTextures_.try_emplace(key, texture);
}

Texture* CustomTextureManager::getManualTextureForKey(const std::string& key) const
{
    const auto found = find(manualTextures_, key);
    return found == manualTextures_.end() ? nullptr : found->second.get();
}

void CustomTextureManager::removeManualTexture(const Texture* texture)
{
    std::erase_if(manualTextures_, [&](const auto& entry) { return entry.second.get() == texture; });
}

void CustomTextureManager::removeManualTextureForKey(const std::string& key)
{
    if (const auto found = find(manualTextures_, key); found != manualTextures_.end()) manualTextures_.erase(found);
}

void CustomTextureManager::addIconSpriteFramesWithFile(const std::string& propertyList)
{
    const std::string full = Files::get().fullPath(propertyList);
    if (full.empty()) return;
    const engine::ValueMap sheet = engine::PropertyList::readMap(full);
    // The picture isn't loaded here: its texture must already be among the manual ones under the
    // name that the sheet gives, or no frames are added.
    if (Texture* texture = getManualTextureForKey(engine::SpriteSheet::pictureOf(sheet, propertyList)))
        addIconSpriteFramesWithDictionary(sheet, texture);
}

void CustomTextureManager::addIconSpriteFramesWithDictionary(const engine::ValueMap& dictionary, Texture* texture)
{
    icons_.add(engine::SpriteSheet::read(dictionary, texture));
}

engine::SpriteFrame* CustomTextureManager::getIconSpriteFrameByName(const std::string& name) const
{
    return icons_.find(name);
}

void CustomTextureManager::printfTextureInfo() const
{
    int64_t total = 0;
    for (const auto& [key, texture] : textures_) {
        // Widened before multiplying: 8192 x 8192 at 32 bits is 2^31 bits, one more than a 32-bit
        // int holds.
        const int64_t bytes = int64_t{texture->pixelWidth()} * texture->pixelHeight() * texture->bitsPerPixel() / 8;
        total += bytes;
        engine::Log::print(engine::Log::Debug, "Pictures", "\"%s\" rc=%d id=%u %d x %d @ %d bpp => %d KB", key.c_str(),
                           texture->referenceCount(), texture->name(), texture->pixelWidth(), texture->pixelHeight(),
                           texture->bitsPerPixel(), static_cast<int>(bytes / 1024));
    }
    engine::Log::print(engine::Log::Debug, "Pictures", "TextureCache dumpDebugInfo: %d textures, for %d KB (%.2f MB)",
                       static_cast<int>(textures_.size()), static_cast<int>(total / 1024),
                       static_cast<double>(total) / (1024 * 1024));
}

void CustomTextureManager::printManualTextureInfo() const { logCounts("sheet", manualTextures_); }
void CustomTextureManager::printCustomSpriteFrameInfo() const { logCounts("icon", icons_.frames); }
