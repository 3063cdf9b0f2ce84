#pragma once

#include "engine/animation/Skeleton.h"
#include "framework/nodes/QzBase.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// A skeleton that can be touched, faded and cloned like every other framework node.
class QzSkeletonAnimation : public SkeletonNode, public QzBase {
public:
    QzSkeletonAnimation();

    static QzSkeletonAnimation* createWithData(SkeletonData* data);
    // Through the cache of skeleton data. Null when a file is missing.
    static QzSkeletonAnimation* createWithFile(const std::string& jsonFile, const std::string& atlasFile);
    // NAME.json and NAME.atlas.
    static QzSkeletonAnimation* createWithFile(const std::string& name);

    // Nothing in the game calls these.
    const std::string& getSkeletonDataFile() const { return skeletonDataFile_; }
    void setSkeletonDataFile(std::string file) { skeletonDataFile_ = std::move(file); }
    const std::string& getAtlasFile() const { return atlasFile_; }
    void setAtlasFile(std::string file) { atlasFile_ = std::move(file); }

    // --- playing; null for an unknown name ---
    // Replaces whatever the track plays or has queued.
    SkeletonPlay* playAnimation(const std::string& name, bool loop, int track = 0);
    SkeletonPlay* addAnimation(const std::string& name, bool loop, int track, float delay)
    {
        return queue(name, loop, track, delay);
    }
    void stopAnimation(int track) { stopTrack(track); }
    void stopAllAnimation() { stopTracks(); }

    // "" when the track is empty.
    std::string getPlayingAnimationName(int track) const;

    // Nothing in the game calls these.
    void pauseAllAnimation() { setTimeScale(0); }
    void resumeAllAnimation(float timeScale = 1) { setTimeScale(timeScale); }
    static void pauseAnimation(SkeletonPlay* play) { resumeAnimation(play, 0); }
    static void resumeAnimation(SkeletonPlay* play, float timeScale = 1)
    {
        if (play) play->timeScale = timeScale;
    }
    static void seekAnimation(SkeletonPlay* play, float seconds)
    {
        if (play) play->time = seconds;
    }
    bool isSkeletonAniCompleted(int track) const;
    bool isAnimationLoop(int track) const { return playing(track) && playing(track)->loop; }
    // The one that started last, also after the track was cleared.
    std::string getAnimationName(int track) const;
    // From its end to its start, looped many times over if asked to. Any other play runs forwards again.
    SkeletonPlay* playAnimationReverse(const std::string& name, bool loop);
    void setAnimationMix(const std::string& from, const std::string& to, float duration) { setMix(from, to, duration); }
    // Between every two of them.
    void setAnimationMix(const std::vector<std::string>& names, float duration);
    // Null for unknown names.
    const skeleton::Animation* getAnimation(const std::string& name) const { return data()->animation(name); }
    const skeleton::Event* getEvent(const std::string& name) const;
    // Seconds from the start of the animation, or -1 without such an event. An empty text matches any.
    float getAnimationEventTime(const std::string& animation, const std::string& event,
                                const std::string& text = {}) const;

    // --- nodes that follow, from anywhere on stage, until they die or are let go ---
    struct Following {
        Vec2 offset; // in skeleton units
        bool rotation = false, scale = false;
        float rotationOffset = 0; // degrees
        float scaleFactor = 1;
    };

    // Nothing in the game calls these.

    // False when there is no such bone, slot or picture in the slot.
    bool bindNodeToBone(Node* node, const std::string& bone, const Following& following);
    bool bindNodeToSlotAttachment(Node* node, const std::string& slot, const std::string& attachment,
                                  const Following& following);
    void removeBindNode(const Node* node);

    // --- slots (QzSkeletonSlots.cpp); unknown ones are left alone ---
    uint8_t getSlotOpacity(const std::string& slot) const { return static_cast<uint8_t>(slotAlpha(slot) * 255); }
    void slotFadeTo(const std::string& slot, float duration, uint8_t opacity);
    // The slot stays as it is then.
    void stopSlotFadeTo(const std::string& slot);

    // Another picture in the place of the slot's own; a missing one changes nothing.
    using SkeletonNode::setSlotTexture;
    bool setSlotTexture(const std::string& slot, const std::string& file, bool flipped = false);
    // Writes into the page that all skeletons of this atlas share; null clears the place. False when there is no such
    // picture, or the image is smaller than its place.
    bool setSlotAttachmentTexture(const std::string& slot, const std::string& attachment, const Image* image);
    bool setSlotAttachmentTexture(const std::string& slot, const std::string& attachment, const std::string& file);

    struct SlotInfo {
        Vec2 anchor;   // where the bone begins, in parts of the picture
        Vec2 position; // in the parent's space, apart from this node's scale and rotation
        Size size;
        float rotation = 0; // of the bone, counterclockwise
    };
    // None for an unknown or empty slot.
    std::optional<SlotInfo> getSlotInfo(const std::string& slot) const;
    // In this node's space and in the world; the node's own place for unknown names.
    Vec2 getSlotPosition(const std::string& slot) const { return getBonePosition(boneOfSlot(slot)); }
    Vec2 getBonePosition(const std::string& name) const { return bone(name).value_or(BonePlace()).position; }

    // Nothing in the game calls these.
    void setSlotOpacity(const std::string& slot, uint8_t opacity) { setSlotAlpha(slot, opacity / 255.f); }
    void slotFadeIn(const std::string& slot, float duration) { slotFadeTo(slot, duration, 255); }
    void slotFadeOut(const std::string& slot, float duration) { slotFadeTo(slot, duration, 0); }
    void clearSlotFadeTo() { fades_.clear(); }
    void clearSlotTexture(const std::string& slot) { clearSlot(slot); }
    Vec2 getSlotAnchorPoint(const std::string& slot) const { return getSlotInfo(slot).value_or(SlotInfo()).anchor; }
    Vec2 getSlotWorldPosition(const std::string& slot) const { return toWorld(getSlotPosition(slot)); }
    Vec2 getBoneWorldPosition(const std::string& name) const { return toWorld(getBonePosition(name)); }

    // --- bounds and touch ---
    void setTouchAbleSize(Size size);
    Size getContentScaleSize() override { return boundingBox().size(); }
    Rect getContentRectInWorld() override;
    Rect getContentRectInNode() override { return pictureBox(); }

    QzBase* clone(bool withTouch, bool cloneOthers) override;

    void onEnter() override;
    void onLeave() override;
    void update(float elapsed) override;

protected:
    void onPlayStarted(int track) override;

private:
    struct Bound {
        Weak<Node> node;
        std::string bone;
        const skeleton::Attachment* attachment; // null when only the bone counts
        Following following;
    };
    struct Fade {
        std::string slot;
        float perSecond, target;
    };

    std::string boneOfSlot(const std::string& slot) const;
    void placeBoundNodes();
    void stepFades(float elapsed);

    std::vector<Bound> bound_;
    std::vector<Fade> fades_;
    std::string skeletonDataFile_, atlasFile_;
    std::map<int, std::string> startedNames_;
};
