#pragma once

#include "engine/nodes/Layer.h"
#include "framework/nodes/QzBase.h"

#include <optional>

// The framework's layer: base of scenes, dialogs, list entries and widgets. Its area for touches is the union of its
// framework children; its own content size only counts when it has none.
class QzLayer : public Layer, public QzBase {
public:
    QzLayer();

    // Drawing is cut to this rectangle and to those of enclosing layers; in the layer's space or in its parent's.
    void setClipArea(const Rect& area, bool inParentSpace = false);
    void setClipEnabled(bool enabled) { clips_ = enabled; }
    bool isClipAreaEnabled() const { return clips_; }
    // Whether this layer's clipping leaves a point of the screen in sight.
    bool showsPoint(Vec2 world) const;

    // Drawn between the layer and its children, listed nowhere.
    bool hasProtectedNode() const { return hasInnerNode(); }
    Node* getProtectedNode() { return innerNode(); }

    Rect getSelfRectInNode() const { return {{}, contentSize()}; }
    Rect getSelfRectInWorld() const { return toWorldTransform().apply(getSelfRectInNode()); }

    Size getContentScaleSize() override { return getContentRectInWorld().size(); }
    Rect getContentRectInWorld() override;
    Rect getContentRectInNode() override;
    // Shows or hides the layer and loads or unloads the pictures of its framework children.
    void loadSpriteTexture(bool async) override;
    void loadSpriteTexture(const char*) = delete;
    void unloadSpriteTexture() override;
    void loadSpriteTextureAddSuffix(const std::string& suffix, const std::string& replacement, bool async) override;
    void loadSpriteTextureRemoveSuffix(const std::string& suffix, bool async) override;
    QzBase* clone(bool withTouch, bool cloneOthers) override;

    void onEnter() override;
    void onLeave() override;
    void visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved) override;

private:
    bool clips_ = false, clipInParent_ = false;
    Rect clipArea_;
};

// Places one node exactly like another: position, anchor, scale, rotation and z; nothing else.
void copyNodeTransform(Node* target, const Node* source);
