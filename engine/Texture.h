#pragma once

#include "engine/Geometry.h"
#include "engine/Image.h"
#include "engine/Object.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A picture on the graphics card; without a graphics context an object of the right size. One pixel is one unit.
class Texture : public Object {
public:
    Texture() = default;
    ~Texture() override;
    // The upload waits for the first use on the main thread, so workers may make textures.
    bool init(Image* image);
    // An empty one to draw into.
    bool init(int width, int height);

    Size size() const { return {static_cast<float>(width_), static_cast<float>(height_)}; }
    int pixelWidth() const { return width_; }
    int pixelHeight() const { return height_; }
    int bitsPerPixel() const { return 32; }
    bool isPremultiplied() const { return premultiplied_; }
    // The graphics name; uploads the picture if that is still to be done. 0 without a context.
    unsigned name();

    // The same texture with another picture: sprites that show it whole take the new size at once.
    void remake(Image* image);
    // Changes with each remake.
    int generation() const { return generation_; }

private:
    int width_ = 0, height_ = 0, generation_ = 0;
    bool premultiplied_ = true;
    unsigned name_ = 0;
    Ref<Image> pending_;
};

// Textures by full path or key. Lookups take a lock, so workers may ask; removal and purging belong to the main thread.
class TextureCache {
public:
    using Loaded = std::function<void(Texture*)>;

    static TextureCache& get();

    // Null when the file is missing or broken, unless the missing-picture hook answers.
    Texture* load(const std::string& file);
    // Exactly one answer always comes, on the main thread: the texture or null. For a cached file it may come at once.
    void loadAsync(const std::string& file, Loaded done);
    Texture* find(const std::string& keyOrFile) const;
    Texture* add(Image* image, const std::string& key);
    // By the name as it was asked for, the full path, or the texture.
    void remove(const std::string& keyOrFile);
    void remove(const Texture* texture);
    // Those that only the cache holds.
    void removeUnused();
    void removeAll();
    int count() const;

    // Read when a load is asked for, and part of the key.
    void setPremultiplies(bool on);

    // Asked when a picture is missing. From the last ".png" on, the path becomes ".webp"; `ask` gets that path, and the
    // placeholder stands in until reload() brings the file that has arrived.
    struct MissingPictures {
        std::function<void(const std::string& path)> ask;
        std::string folder; // ends in "/"; textures are cached under folder + path
        std::string placeholder;
        bool askForWebp = true;
    };
    void setMissingPictures(MissingPictures hook);
    // Makes the texture anew in place; a path that is not cached is left alone.
    void reload(const std::string& fullPath);

private:
    TextureCache();
    struct State;
    std::unique_ptr<State> state_;
};

// A part of a texture: rectangle counted from the top, rotated flag, offset and untrimmed size.
class SpriteFrame : public Object {
public:
    bool init(Texture* texture, const Rect& rect) { return init(texture, rect, false, {}, rect.size()); }
    bool init(Texture* texture, const Rect& rect, bool rotated, Vec2 offset, Size originalSize);

    Texture* texture() const { return texture_; }
    const Rect& rect() const { return rect_; }
    bool isRotated() const { return rotated_; }
    Vec2 offset() const { return offset_; }
    Size originalSize() const { return originalSize_; }

private:
    Ref<Texture> texture_;
    Rect rect_;
    bool rotated_ = false;
    Vec2 offset_;
    Size originalSize_;
};

class SpriteFrameCache {
public:
    static SpriteFrameCache& get();
    // A property list of frames; without a picture's name it is the same file with ".png".
    bool addFile(const std::string& propertyList, const std::string& picture = {});
    void add(SpriteFrame* frame, const std::string& name);
    SpriteFrame* find(const std::string& name) const;
    void remove(const std::string& name);
    void removeUnused();
    void removeAll();

private:
    ObjectMap<std::string, SpriteFrame> frames_;
};

} // namespace engine
