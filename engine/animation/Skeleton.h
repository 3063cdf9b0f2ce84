#pragma once

#include "engine/animation/SkeletonFormat.h"
#include "engine/graphics/Texture.h"
#include "engine/nodes/Node.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

// Jointed figures: bones, slots with pictures, and animations on tracks. The files are described in SkeletonFormat.h.
namespace engine {

// Where the pictures of a skeleton are. Workers may make and read it.
class SkeletonAtlas : public Object {
public:
    struct Region {
        Ref<Texture> page; // null when its picture is missing
        Rect rect;         // from the top
        bool flipped = false;
    };

    // False when the file is missing or describes no page.
    bool init(const std::string& file);
    // Null for an unknown name.
    const Region* find(const std::string& name) const;

    // Pictures that stand in for pages of that name, in any atlas that is read from now on. The first one stays.
    static void registerPage(const std::string& name, Texture* texture);
    static void unregisterPage(const std::string& name);
    static Ref<Texture> registeredPage(const std::string& name);

private:
    std::map<std::string, Region> regions_;
};

// What all figures of one file share. Workers may make and read it.
class SkeletonData : public Object {
public:
    // False when there are no bones. The error text may be set although data came back.
    bool init(const std::string& jsonFile, SkeletonAtlas* atlas);
    const std::string& error() const { return error_; }
    SkeletonAtlas* atlas() const { return atlas_; }
    const skeleton::Skeleton& model() const { return model_; }

    // Null and -1 for unknown names.
    const skeleton::Animation* animation(const std::string& name) const;
    int bone(const std::string& name) const;
    int slot(const std::string& name) const;

private:
    Ref<SkeletonAtlas> atlas_;
    skeleton::Skeleton model_;
    std::string error_;
};

// An animation that plays, or waits for its turn, on a track.
class SkeletonPlay : public Object {
public:
    const skeleton::Animation* animation = nullptr;
    bool loop = false;
    double time = 0; // seconds; grows over all rounds of a loop, and stops at the duration without one
    float timeScale = 1;

    bool isComplete() const { return time >= animation->duration; }

private:
    friend class SkeletonNode;
    Ref<SkeletonPlay> next, fadingOut;
    double age = 0, nextAt = 0; // seconds since it began
    double told = -1;           // the time up to which events are reported
    bool completed = false;
    float mixDuration = 0;
};

class SkeletonNode : public Node {
public:
    SkeletonNode();
    ~SkeletonNode() override;
    // False without data.
    bool init(SkeletonData* data);
    SkeletonData* data() const { return data_; }

    // --- playing; a track is applied over those with lower numbers, and what none of them moves stays as it is ---
    // Replaces what the track plays and what waits there. Null for an unknown name.
    SkeletonPlay* play(const std::string& animation, bool loop, int track = 0);
    // Behind what the track plays: so many seconds after that began, or, up to 0, from its end on.
    SkeletonPlay* queue(const std::string& animation, bool loop, int track = 0, float delay = 0);
    // Null for a track that plays nothing. A play without loop stays there in its last pose.
    SkeletonPlay* playing(int track = 0) const;
    // The pose stays as it is.
    void stopTrack(int track);
    void stopTracks();
    void setToSetupPose();
    // Negative runs backwards.
    float timeScale() const { return timeScale_; }
    void setTimeScale(float scale) { timeScale_ = scale; }
    // How long one animation passes into another when it replaces it.
    void setMix(const std::string& from, const std::string& to, float seconds);

    // One replaceable handler (track, loop count). It comes exactly once for a play without loop and may start the next
    // animation, hide or remove the node, or stop all tracks.
    void setOnComplete(std::function<void(int track, int loops)> handler) { complete_ = std::move(handler); }

    // --- bones, in the node's space; none for an unknown name ---
    struct BonePlace {
        Vec2 position;
        float rotation = 0; // counterclockwise
        Vec2 scale;
    };
    std::optional<BonePlace> bone(const std::string& name) const;
    std::optional<BonePlace> setupBone(const std::string& name) const;

    // --- slots; unknown ones are left alone ---
    bool setSkin(const std::string& name);
    // 0 to 1; 1 for an unknown slot.
    float slotAlpha(const std::string& slot) const;
    void setSlotAlpha(const std::string& slot, float alpha);
    // The attachment of that name; else the one that the slot shows; else that of the set-up pose; else null.
    const skeleton::Attachment* attachment(const std::string& slot, const std::string& name = {}) const;
    // Another picture in the place of the slot's attachment, until an animation changes that.
    bool setSlotTexture(const std::string& slot, Texture* texture, bool flipped = false);
    // Shows nothing there.
    void clearSlot(const std::string& slot);

    // Of the visible pictures, in the node's space and in the parent's.
    Rect pictureBox() const;
    Rect boundingBox() const override { return toParentTransform().apply(pictureBox()); }

    BlendFunc blendFunc() const { return blend_; }
    void setBlendFunc(BlendFunc blend) { blend_ = blend; }

    void onEnter() override;
    void update(float elapsed) override;
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

protected:
    virtual void onPlayStarted(int /*track*/) {}
    virtual void onPlayEnded(int /*track*/) {}
    virtual void onPlayCompleted(int track, int loops);
    virtual void onPlayEvent(int /*track*/, const skeleton::Event&) {}

private:
    struct BoneState {
        Vec2 position;
        float rotation = 0;
        Vec2 scale{1, 1};
        Transform toNode;
    };
    struct SlotState {
        std::string attachment;
        float alpha = 1;
        Color3 color;
        Ref<Texture> ownTexture;
        bool ownFlipped = false;
    };
    // What happened in a step; told when the pose is complete.
    struct Notice {
        int track;
        Ref<SkeletonPlay> play;
        const skeleton::Event* event; // null for a completion
        int loops;
    };

    const skeleton::Attachment* findAttachment(int slot, const std::string& name) const;
    std::vector<BoneState> setupBones() const;
    void placeBones(std::vector<BoneState>& bones) const;
    std::optional<BonePlace> placeOf(const std::vector<BoneState>& bones, const std::string& name) const;
    Ref<SkeletonPlay> makePlay(const std::string& animation, bool loop) const;
    void start(int track, Ref<SkeletonPlay> play);
    void advance(int track, float elapsed, std::vector<Notice>& notices);
    void apply(const SkeletonPlay& play, float weight);
    void applyTracks();
    template <class See>
    void forPictures(See see) const;

    Ref<SkeletonData> data_;
    ObjectList<SkeletonPlay> tracks_; // null where nothing plays
    std::vector<BoneState> bones_;
    std::vector<SlotState> slots_;
    const skeleton::Skin* skin_ = nullptr;
    std::map<std::pair<std::string, std::string>, float> mixes_;
    float timeScale_ = 1;
    BlendFunc blend_ = PremultipliedBlend;
    std::function<void(int, int)> complete_;
};

} // namespace engine
