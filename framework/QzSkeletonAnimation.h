#pragma once

#include "engine/Skeleton.h"
#include "framework/QzBase.h"

#include <map>
#include <string>

// A skeleton that can be touched, faded and cloned like every other framework node.
class QzSkeletonAnimation : public SkeletonNode, public QzBase {
public:
    QzSkeletonAnimation();

    static QzSkeletonAnimation* createWithData(SkeletonData* data);
    // Through the cache of skeleton data. Null when a file is missing.
    static QzSkeletonAnimation* createWithFile(const std::string& jsonFile, const std::string& atlasFile);
    // NAME.json and NAME.atlas.
    static QzSkeletonAnimation* createWithFile(const std::string& name);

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
    void pauseAllAnimation() { setTimeScale(0); }
    void resumeAllAnimation(float timeScale = 1) { setTimeScale(timeScale); }

    bool isSkeletonAniCompleted(int track) const;
    bool isAnimationLoop(int track) const { return playing(track) && playing(track)->loop; }
    // "" when the track is empty.
    std::string getPlayingAnimationName(int track) const;
    // The one that started last, also after the track was cleared.
    std::string getAnimationName(int track) const;

    // --- bounds and touch ---
    void setTouchAbleSize(Size size);
    Size getContentScaleSize() override { return boundingBox().size(); }
    Rect getContentRectInWorld() override;
    Rect getContentRectInNode() override { return pictureBox(); }

    void loadSpriteTexture(bool) override {}
    void unloadSpriteTexture() override {}
    void loadSpriteTextureAddSuffix(const std::string&, const std::string&, bool) override {}
    void loadSpriteTextureRemoveSuffix(const std::string&, bool) override {}
    QzBase* clone(bool withTouch, bool cloneOthers) override;

    void onEnter() override;
    void onLeave() override;

protected:
    void onPlayStarted(int track) override;

private:
    std::string skeletonDataFile_, atlasFile_;
    std::map<int, std::string> startedNames_;
};
