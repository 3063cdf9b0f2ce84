#pragma once

#include "engine/Node.h"
#include "engine/Texture.h"

#include <functional>
#include <memory>
#include <string>

// Jointed figures: bones, slots with pictures, and animations on tracks.
namespace engine {

class SkeletonAtlas : public Object {
public:
    // Pages come from the registered slot textures first, then from the texture cache. Workers may call it.
    bool init(const std::string& file);
    struct Region {
        std::string name;
        Ref<Texture> page;
        Rect rect; // from the top
        Vec2 offset;
        Size original;
    };
    const Region* find(const std::string& name) const;
    const std::vector<Region>& regions() const { return regions_; }

    // A process-wide list of pictures that stand in for a page of that name.
    static void registerPage(const std::string& name, Texture* texture);
    static void unregisterPage(const std::string& name);

private:
    std::vector<Region> regions_;
};

// What all figures of one file share. Parsed on any thread.
class SkeletonData : public Object {
public:
    SkeletonData();
    ~SkeletonData() override;
    bool init(const std::string& jsonFile, SkeletonAtlas* atlas);
    // Filled also when data came back.
    const std::string& error() const { return error_; }
    SkeletonAtlas* atlas() const { return atlas_; }
    // Seconds; 0 for an unknown name.
    float duration(const std::string& animation) const;
    bool hasAnimation(const std::string& name) const;
    bool hasSkin(const std::string& name) const;

    struct Model;
    const Model& model() const { return *model_; }

private:
    Ref<SkeletonAtlas> atlas_;
    std::unique_ptr<Model> model_;
    std::string error_;
};

class SkeletonNode : public Node {
public:
    SkeletonNode();
    ~SkeletonNode() override;
    bool init(SkeletonData* data);
    SkeletonData* data() const { return data_; }

    // Replaces what the track plays; track 1 is applied over track 0. False for an unknown name.
    bool play(const std::string& animation, bool loop, int track = 0);
    // Plays after what the track plays now.
    bool queue(const std::string& animation, bool loop, int track = 0, float delay = 0);
    void stopTracks();
    void stopTrack(int track);
    void setToSetupPose();
    bool setSkin(const std::string& name);
    float timeScale() const { return timeScale_; }
    void setTimeScale(float scale) { timeScale_ = scale; }
    // "" when the track plays nothing; a play without loop stays on its track in its last pose.
    std::string currentAnimation(int track = 0) const;
    float trackTime(int track = 0) const;
    bool isTrackLooping(int track = 0) const;

    // Of the set-up pose and of the present one, in the node's space. (0, 0) for an unknown name.
    Vec2 setupBonePosition(const std::string& bone) const;
    Vec2 bonePosition(const std::string& bone) const;
    float boneRotation(const std::string& bone) const;
    // The box of the visible pictures, in the parent's space.
    Rect boundingBox() const override;

    BlendFunc blendFunc() const { return blend_; }
    void setBlendFunc(BlendFunc blend) { blend_ = blend; }

    // Slots: opacity, and a picture of one's own in place of the attachment.
    void setSlotOpacity(const std::string& slot, float opacity);
    bool setSlotTexture(const std::string& slot, Texture* texture);
    Rect slotBounds(const std::string& slot) const;

    // One replaceable handler (track, loop count). It comes exactly once for a play without loop and may start the next
    // animation, hide or remove the node, or stop all tracks.
    void setOnComplete(std::function<void(int track, int loops)> handler) { complete_ = std::move(handler); }
    void update(float elapsed) override;
    void onEnter() override;
    void onLeave() override;
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

protected:
    virtual void onTrackStart(int) {}
    virtual void onTrackEnd(int) {}
    virtual void onTrackComplete(int track, int loops);
    virtual void onTrackEvent(int, const std::string&) {}

private:
    Ref<SkeletonData> data_;
    struct Pose;
    std::unique_ptr<Pose> pose_;
    float timeScale_ = 1;
    BlendFunc blend_ = PremultipliedBlend;
    std::function<void(int, int)> complete_;
};

} // namespace engine
