#pragma once

#include "engine/nodes/Model.h"
#include "framework/nodes/QzBase.h"

#include <optional>
#include <string>

class DrawNode3D;

// A solid figure that can be touched and dragged like a flat one. A finger hits it where it sees the box around the
// visible parts.
class QzSprite3D : public SolidNode, public QzBase {
public:
    QzSprite3D();
    ~QzSprite3D() override;
    // Null when the model can't be loaded. Without a camera it is seen from before the middle of the window.
    static QzSprite3D* create(const std::string& modelFile, Camera3* camera = nullptr);
    static QzSprite3D* create(const std::string& modelFile, const std::string& textureFile, Camera3* camera = nullptr);

    // From a time on for a while, so many times, or for ever below 1. An empty file means the model's own, an empty
    // name the first animation. Null when there is none.
    Action* playAnimation(const std::string& animationFile, const std::string& name, float fromTime, float duration,
                          int repeatCount, bool stopOthers);
    Action* playAnimation(float fromTime, float duration, int repeatCount, bool stopOthers)
    {
        return playAnimation({}, {}, fromTime, duration, repeatCount, stopOthers);
    }

    Box3 getTouchAABB() const { return customBox_ ? *customBox_ : box(); }
    bool containsTouchLocation(const Touch& touch) override;
    bool isDebugDrawEnabled() const { return wires_; }

    Size getContentScaleSize() override { return boundingBox().size(); }
    Rect getContentRectInWorld() override;
    Rect getContentRectInNode() override { return toWorldTransform().inverse().apply(getContentRectInWorld()); }
    // The clone has no camera of its own.
    QzBase* clone(bool withTouch, bool cloneOthers) override;

    void onEnter() override;
    void onLeave() override;
    void update(float elapsed) override;

    // Nothing in the game calls these.
    Camera3* getCamera3d() const { return camera(); }
    void setCamera3d(Camera3* camera) { setCamera(camera); }
    const std::string& getModelFileName() const { return modelFile_; }
    const std::string& getModelTextureFileName() const { return textureFile_; }
    // Takes touches in place of the box around the visible parts.
    void setCustomizeTouchAABB(const Box3& box) { customBox_ = box; }
    void cancelCustomizeTouchAABB() { customBox_.reset(); }
    // Shows the touch box as a green wire cube.
    void setDebugDrawEnabled(bool on);

private:
    std::string modelFile_, textureFile_;
    std::optional<Box3> customBox_;
    Ref<DrawNode3D> wires_;
};
