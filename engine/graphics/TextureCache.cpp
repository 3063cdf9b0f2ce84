#include "engine/core/Background.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"
#include "engine/core/TaskPool.h"
#include "engine/graphics/DeferredImage.h"
#include "engine/graphics/Texture.h"

#include <atomic>
#include <mutex>

namespace engine {

struct TextureCache::State {
    // Guards `textures` alone. `premultiplies` is atomic because it is read without the lock.
    mutable std::mutex mutex;
    ObjectMap<std::string, Texture> textures;
    std::atomic<bool> premultiplies = true;
    MissingPictures missing;

    // Pictures that keep their colours are cached apart.
    static std::string key(const std::string& fullPath, bool premultiplied)
    {
        return premultiplied ? fullPath : fullPath + " (straight)";
    }

    Ref<Texture> find(const std::string& key) const
    {
        // The result is a Ref made while the lock is held, so a removal on another thread can't
        // destroy the texture before the caller has it.
        const std::lock_guard lock(mutex);
        return valueOr(textures, key);
    }

    // Of two that decoded the same picture, the first one's stays.
    Ref<Texture> add(const std::string& key, Image* image)
    {
        const std::lock_guard lock(mutex);
        // This makes an empty entry for a new key, so a failed init() has to erase it again.
        Ref<Texture>& place = textures[key];
        if (!place) {
            place = Ref<Texture>::adopt(new Texture);
            if (!place->init(image)) {
                textures.erase(key);
                return nullptr;
            }
        }
        return place;
    }

    // Safe on workers: nothing enters the release pool.
    Ref<Texture> decode(const std::string& fullPath, const std::string& key, bool premultiplied)
    {
        const auto image = Ref<DeferredImage>::adopt(new DeferredImage);
        return image->init(fullPath, premultiplied) ? add(key, image) : nullptr;
    }

    Ref<Texture> placeholder(const std::string& file)
    {
        if (!missing.ask) {
            Log::print(Log::Warning, "TextureCache", "no picture: %s", file.c_str());
            return nullptr;
        }
        // The hook is asked on every request, even if the placeholder is cached already.
        const std::string path = missing.askForWebp ? Files::asWebp(file) : file;
        if (Background::isMainThread())
            missing.ask(path);
        else
            Scheduler::get().runOnMainThread([ask = missing.ask, path] { ask(path); });
        // The key is the path that the arriving file will have: folder "new/" and "ui/a.png" give
        // "new/ui/a.webp". That is how reload() finds the texture.
        const std::string key = missing.folder + path;
        if (Ref<Texture> texture = find(key)) return texture;
        return decode(missing.placeholder, key, true);
    }
};

TextureCache& TextureCache::get()
{
    static auto* cache = new TextureCache;
    return *cache;
}

TextureCache::TextureCache() : state_(new State) {}

Ref<Texture> TextureCache::find(const std::string& keyOrFile) const
{
    // Read once, so that both lookups use the same setting even if it changes in between.
    const bool premultiplied = state_->premultiplies;
    if (Ref<Texture> texture = state_->find(State::key(keyOrFile, premultiplied))) return texture;
    // The name was no key as it stands, so it is tried as a file.
    const std::string path = Files::get().fullPath(keyOrFile);
    return path.empty() ? nullptr : state_->find(State::key(path, premultiplied));
}

Ref<Texture> TextureCache::load(const std::string& file)
{
    if (file.empty()) return nullptr;
    if (Ref<Texture> texture = find(file)) return texture;
    const std::string path = Files::get().fullPath(file);
    if (path.empty()) return state_->placeholder(file);
    // The key and the decoding must agree on this, hence one read for both.
    const bool premultiplied = state_->premultiplies;
    return state_->decode(path, State::key(path, premultiplied), premultiplied);
}

void TextureCache::loadAsync(const std::string& file, Loaded done)
{
    if (const Ref<Texture> cached = find(file)) return done(cached);
    const std::string path = Files::get().fullPath(file);
    // load() does the work for a missing file, on the main thread, and its answer may be the
    // placeholder.
    if (path.empty()) return Scheduler::get().runOnMainThread([this, file, done] { done(load(file)); });

    // Taken now, so a change of the setting before the worker starts doesn't affect this request.
    const bool premultiplied = state_->premultiplies;
    // Carries the result from the worker's step to the callback; both lambdas share it.
    const auto texture = std::make_shared<Ref<Texture>>();
    TaskPool::enqueue(
        DeferredImage::nextDecoder(),
        [this, path, premultiplied, texture] {
            // An earlier task may have cached the picture since the request, which spares decoding
            // it again.
            const std::string key = State::key(path, premultiplied);
            *texture = state_->find(key);
            if (!*texture) *texture = state_->decode(path, key, premultiplied);
        },
        [texture, done] { done(*texture); });
}

Texture* TextureCache::add(Image* image, const std::string& key) { return state_->add(key, image); }

void TextureCache::remove(const std::string& keyOrFile)
{
    if (const Ref<Texture> texture = find(keyOrFile)) remove(texture);
}

void TextureCache::remove(const Texture* texture)
{
    const std::lock_guard lock(state_->mutex);
    // Goes by the texture, not the key, so all entries that hold it disappear.
    std::erase_if(state_->textures, [texture](const auto& entry) { return entry.second == texture; });
}

void TextureCache::removeUnused()
{
    const std::lock_guard lock(state_->mutex);
    // The count can't rise through the cache in the meantime, since find() needs the same lock.
    std::erase_if(state_->textures, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

void TextureCache::removeAll()
{
    const std::lock_guard lock(state_->mutex);
    // Textures that others hold live on, but the next load of the same file makes a new one.
    state_->textures.clear();
}

int TextureCache::count() const
{
    const std::lock_guard lock(state_->mutex);
    return static_cast<int>(state_->textures.size());
}

void TextureCache::forEach(const std::function<void(const std::string&, Texture*)>& visit) const
{
    const std::lock_guard lock(state_->mutex);
    // The lock is held during each visit, so `visit` must not call back into the cache: a find()
    // or remove() there would lock up.
    for (const auto& [key, texture] : state_->textures) visit(key, texture);
}

void TextureCache::setPremultiplies(bool on) { state_->premultiplies = on; }

// Not guarded by the mutex, so set the hook before workers load anything.
void TextureCache::setMissingPictures(MissingPictures hook) { state_->missing = std::move(hook); }

bool TextureCache::reload(const std::string& file)
{
    const Ref<Texture> texture = find(file);
    if (!texture) return false;
    // Decoded the way the texture was made, whatever the setting is now. A broken file leaves the
    // texture as it was.
    const Ref<Image> image = create<Image>(file, texture->isPremultiplied());
    if (!image) return false;
    texture->remake(image);
    return true;
}

} // namespace engine
