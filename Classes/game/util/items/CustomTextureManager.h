#pragma once

#include "engine/graphics/Texture.h"
#include "framework/Singleton.h"

#include <functional>
#include <string>
#include <unordered_map>

// The pictures of items, kept apart from the engine's cache, which scenes empty. A picture that the device doesn't have
// yet is asked for, and a placeholder stands in: the same texture turns into the picture when that has arrived.
class CustomTextureManager : public Singleton<CustomTextureManager> {
public:
    // How missing pictures are asked for: by their path below the folder, which ends in "/".
    void setRemoteUpdateCall(std::function<void(const std::string& path)> callback, const std::string& remoteRoot,
                             const std::string& placeholder, bool useWebp);

    // Null when the file is broken, or missing and nobody can be asked.
    engine::Texture* addImage(const std::string& path);
    engine::Texture* addImageByRemote(const std::string& path);
    // A made picture, for instance a recoloured one. A texture that is there already stays as it is.
    engine::Texture* addImage(engine::Image* image, const std::string& key);
    // The file for a placeholder has arrived. False when nobody had asked for it or it is broken.
    bool reloadTextureNoadd(const std::string& path);

    engine::Texture* getTextureForKey(const std::string& key, bool exactKeyOnly = false) const;
    // Those that nobody shows any more.
    void removeUnusedTextures();

    // Nothing in the game calls these.
    void removeTexture(const engine::Texture* texture);
    void removeTextureForKey(const std::string& key);
    void removeAllTextures() { textures_.clear(); }

    // --- sheets of icons: the texture is handed over first, then its property list is read ---

    engine::Texture* getManualTextureForKey(const std::string& key) const;

    void addIconSpriteFramesWithDictionary(const engine::ValueMap& dictionary, engine::Texture* texture);

    // Nothing in the game calls these.
    void addManualTextures(const std::string& key, engine::Texture* texture);
    void removeManualTexture(const engine::Texture* texture);
    void removeManualTextureForKey(const std::string& key);
    void removeAllManualTextures() { manualTextures_.clear(); }
    void addIconSpriteFramesWithFile(const std::string& propertyList);
    engine::SpriteFrame* getIconSpriteFrameByName(const std::string& name) const;
    void removeIconSpriteFrames() { icons_ = {}; }
    // Into the log, for developers.
    void printfTextureInfo() const;
    void printManualTextureInfo() const;
    void printCustomSpriteFrameInfo() const;

private:
    using Textures = std::unordered_map<std::string, engine::Ref<engine::Texture>>;

    Textures textures_;
    Textures manualTextures_;
    engine::SpriteSheet icons_;
    std::function<void(const std::string& path)> remoteUpdateCallback_;
    std::string remoteRoot_, placeholderPath_;
    bool useWebp_ = false;
};
