#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/data/Value.h"
#include "engine/graphics/Image.h"

#include <functional>
#include <map>
#include <string>

namespace engine {

class Texture;

// Whoever shows a texture and follows when it is made anew.
class TextureUser {
public:
    TextureUser() = default;
    TextureUser(const TextureUser&) = delete;
    TextureUser& operator=(const TextureUser&) = delete;

protected:
    ~TextureUser() { follow(nullptr); }
    void follow(Texture* texture);
    Texture* followed() const { return texture_; }
    // The texture has another picture, perhaps of another size.
    virtual void onTextureRemade(Size formerSize) = 0;

private:
    friend class Texture;
    Ref<Texture> texture_;
    TextureUser *previous_ = nullptr, *next_ = nullptr;
};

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

    // The same texture with another picture: sprites that show it whole take the new size at once, sprites on a part of
    // it keep their rectangle. Main thread only.
    void remake(Image* image);
    // Replaces the pixels of a part, whose upper left corner is given.
    void paste(Image* part, int x, int y);

private:
    friend class TextureUser;
    int width_ = 0, height_ = 0;
    bool premultiplied_ = true;
    unsigned name_ = 0;
    Ref<Image> pending_;
    TextureUser* users_ = nullptr;
};

// Textures by full path or key. Workers may ask and load; they keep the answer in a Ref, since the main thread may drop
// the cache's own at any time.
class TextureCache {
public:
    using Loaded = std::function<void(Texture*)>;

    static TextureCache& get();

    // Null when the file is missing or broken, unless the missing-picture hook answers.
    Ref<Texture> load(const std::string& file);
    // Exactly one answer always comes, on the main thread: the texture or null. For a cached file it may come at once.
    void loadAsync(const std::string& file, Loaded done);
    Ref<Texture> find(const std::string& keyOrFile) const;
    Texture* add(Image* image, const std::string& key);
    // By the name as it was asked for, the full path, or the texture.
    void remove(const std::string& keyOrFile);
    void remove(const Texture* texture);
    // Those that only the cache holds.
    void removeUnused();
    void removeAll();
    int count() const;
    // Runs for each texture, in the order of the keys.
    void forEach(const std::function<void(const std::string& key, Texture*)>& visit) const;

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
    // Makes the texture anew in place from the file that has arrived; false when it is not cached or the file is
    // broken.
    bool reload(const std::string& file);

private:
    TextureCache();
    struct State;
    State* state_; // lives as long as the process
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

// The frames that a property list describes, and further names for them.
struct SpriteSheet {
    ObjectMap<std::string, SpriteFrame> frames;
    std::map<std::string, std::string> aliases;

    static SpriteSheet read(const ValueMap& propertyList, Texture* texture);
    // Frames that are here already stay.
    void add(SpriteSheet other);
    // By its name or an alias; null when there is none.
    SpriteFrame* find(const std::string& name) const;
    // The picture named in the list, else the list's own name with ".png".
    static std::string pictureOf(const ValueMap& propertyList, const std::string& file);
};

class SpriteFrameCache {
public:
    static SpriteFrameCache& get();
    // A property list of frames, and its picture unless the list names it. Frames that are there already stay.
    bool addFile(const std::string& propertyList, const std::string& picture = {});
    void add(SpriteFrame* frame, const std::string& name);
    SpriteFrame* find(const std::string& name) const;
    void remove(const std::string& name);
    void removeUnused();
    void removeAll();

private:
    SpriteSheet sheet_;
};

} // namespace engine
