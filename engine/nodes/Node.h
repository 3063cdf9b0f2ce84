#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"
#include "engine/core/Scheduler.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Action;
class Renderer;
class ShaderState;

// A place in the tree of what is on stage. Rotation is in degrees, positive clockwise, and kept as it was set. Scale,
// rotation and skew turn on the anchor. All hooks may be called from outside on a node that is nobody's child: its
// owner then lets it enter, draw and leave.
class Node : public Object {
public:
    Node();
    ~Node() override;
    bool init() { return true; }

    // --- placement ---
    Vec2 position() const { return position_; }
    virtual void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
    float x() const { return position_.x; }
    float y() const { return position_.y; }
    void setX(float x) { setPosition({x, position_.y}); }
    void setY(float y) { setPosition({position_.x, y}); }

    // The uniform scale is read from x.
    float scale() const { return scaleX_; }
    float scaleX() const { return scaleX_; }
    float scaleY() const { return scaleY_; }
    void setScale(float scale) { setScale(scale, scale); }
    virtual void setScale(float x, float y);
    void setScaleX(float x) { setScale(x, scaleY_); }
    void setScaleY(float y) { setScale(scaleX_, y); }

    // Rotation sets both skews and reads x.
    float rotation() const { return skewX_; }
    virtual void setRotation(float degrees) { setRotationSkew(degrees, degrees); }
    float rotationSkewX() const { return skewX_; }
    float rotationSkewY() const { return skewY_; }
    virtual void setRotationSkew(float x, float y);

    Vec2 anchor() const { return anchor_; }
    virtual void setAnchor(Vec2 anchor);
    void setAnchor(float x, float y) { setAnchor(Vec2{x, y}); }
    // While on, the position is that of the lower left corner.
    bool ignoresAnchor() const { return ignoresAnchor_; }
    virtual void setIgnoresAnchor(bool ignore);
    // An anchor for a node that ignored its own, as layers do.
    void useAnchor(Vec2 anchor)
    {
        setIgnoresAnchor(false);
        setAnchor(anchor);
    }
    void useAnchor(float x, float y) { useAnchor(Vec2{x, y}); }

    const Size& contentSize() const { return contentSize_; }
    virtual void setContentSize(Size size);

    // --- look ---
    bool isVisible() const { return visible_; }
    virtual void setVisible(bool visible);
    uint8_t opacity() const { return opacity_; }
    virtual void setOpacity(uint8_t opacity);
    Color3 color() const { return color_; }
    virtual void setColor(Color3 color);
    // What is seen: own value x parent's displayed value, where the parent hands it down.
    uint8_t displayedOpacity() const { return displayedOpacity_; }
    Color3 displayedColor() const { return displayedColor_; }
    bool cascadesOpacity() const { return cascadesOpacity_; }
    bool cascadesColor() const { return cascadesColor_; }
    virtual void setCascadesOpacity(bool on);
    virtual void setCascadesColor(bool on);
    virtual void updateDisplayedOpacity(uint8_t parentOpacity);
    virtual void updateDisplayedColor(Color3 parentColor);
    // The program and its uniforms; null draws with the standard one.
    ShaderState* shader() const { return shader_; }
    virtual void setShader(ShaderState* shader);

    // --- names ---
    int tag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }
    // One counted object of any kind; read it back by its run-time type.
    Object* userObject() const { return userObject_; }
    template <class T>
    T* userObjectAs() const
    {
        return dynamic_cast<T*>(userObject_.get());
    }
    void setUserObject(Object* object) { userObject_ = object; }
    std::intptr_t userData() const { return userData_; }
    void setUserData(std::intptr_t data) { userData_ = data; }

    // --- tree ---
    Node* parent() const { return parent_; }
    // In drawing order: by z, equal ones in the order of adding.
    const ObjectList<Node>& children() const;
    int zOrder() const { return zOrder_; }
    virtual void setZOrder(int z);
    // A child that has a parent is taken from it, with actions and timers intact.
    void addChild(Node* child) { addChild(child, child ? child->zOrder() : 0); }
    void addChild(Node* child, int z) { addChild(child, z, child ? child->tag() : -1); }
    virtual void addChild(Node* child, int z, int tag);
    // With clean-up, actions and timers of the whole subtree end; without it they wait until the node enters again.
    virtual void removeChild(Node* child, bool cleanup = true);
    virtual void removeAllChildren(bool cleanup = true);
    // Harmless without a parent.
    void removeFromParent(bool cleanup = true);
    // Keeps children, touch handlers, actions and timers intact.
    void moveTo(Node* newParent, int z);
    void moveTo(Node* newParent) { moveTo(newParent, zOrder_); }
    // An extra node between this node's own picture and its children in front, which no list of children shows. It
    // enters, leaves, fades and is cleaned up with this node. Made at the first call.
    Node* innerNode();
    bool hasInnerNode() const { return inner_; }
    // The first match in child order, or null.
    Node* childByTag(int tag) const;
    Node* childByName(std::string_view name) const;
    // Depth first, parents before their children.
    Node* findByName(std::string_view name) const;
    bool isAncestorOf(const Node* node) const;

    // --- spaces ---
    // Right at once after any change. Above the topmost node lies the world.
    const Transform& toParentTransform() const;
    Transform toWorldTransform() const;
    Vec2 toWorld(Vec2 inNode) const { return toWorldTransform().apply(inNode); }
    Vec2 toNode(Vec2 inWorld) const { return toWorldTransform().inverse().apply(inWorld); }
    // In the parent's space.
    virtual Rect boundingBox() const;
    // Moved, scaled, rotated, shown, hidden or given to another parent since the last drawing.
    bool transformChanged() const { return moved_; }
    void markMoved() { moved_ = transformDirty_ = true; }

    // --- life on stage ---
    bool isRunning() const { return running_; }
    virtual void onEnter();
    // Entering, and any transition, is over. Follows every onEnter.
    virtual void onEntered();
    virtual void onLeaving();
    virtual void onLeave();
    // Ends actions and timers of the subtree.
    virtual void cleanup();
    // Each frame while scheduled by scheduleUpdate().
    virtual void update(float elapsed);

    // --- timers and actions; they run while the node is on stage ---
    void schedule(std::string_view key, Scheduler::Callback callback, float interval,
                  unsigned repeat = Scheduler::Forever, float delay = 0);
    void scheduleOnce(std::string_view key, Scheduler::Callback callback, float delay);
    void unschedule(std::string_view key);
    bool isScheduled(std::string_view key) const;
    void scheduleUpdate();
    void unscheduleUpdate();

    Action* runAction(Action* action);
    void stopAllActions();
    void stopActionsByTag(int tag);
    Action* actionByTag(int tag) const;
    int runningActionCount() const;

    // --- drawing ---
    // Children behind, the node itself, children in front. `parentMoved` tells whether the parent's place in the world
    // changed since the last drawing.
    virtual void visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved);
    virtual void draw(Renderer& renderer, const Transform& toWorld, bool moved);

protected:
    // Single steps of visit() for those who override it.
    const Transform& updateWorldTransform(const Transform& parentToWorld, bool parentMoved, bool& moved);
    virtual void visitChildren(Renderer& renderer, const Transform& toWorld, bool moved, bool behind);
    // Marks what depends on colour and opacity as stale.
    virtual void onDisplayedColorChanged() {}

private:
    void detach(std::size_t index, bool cleanup);
    void forEachChild(bool (*wanted)(const Node&), void (Node::*hook)());
    void sortChildren() const;
    void cascadeOpacity();
    void cascadeColor();

    Vec2 position_, anchor_;
    float scaleX_ = 1, scaleY_ = 1, skewX_ = 0, skewY_ = 0;
    Size contentSize_;
    mutable Transform toParent_;
    Transform toWorld_;
    mutable bool transformDirty_ = true;
    bool moved_ = true;
    bool ignoresAnchor_ = false, visible_ = true, running_ = false, entered_ = false;
    bool cascadesOpacity_ = false, cascadesColor_ = false;
    mutable bool orderDirty_ = false;
    uint8_t opacity_ = 255, displayedOpacity_ = 255;
    Color3 color_, displayedColor_;
    int zOrder_ = 0, tag_ = -1;
    std::string name_;
    std::intptr_t userData_ = 0;
    Node* parent_ = nullptr;
    mutable ObjectList<Node> children_;
    Ref<Node> inner_;
    Ref<Object> userObject_;
    Ref<ShaderState> shader_;
};

} // namespace engine
