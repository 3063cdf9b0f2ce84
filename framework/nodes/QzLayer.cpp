/*
 * Groups nodes and passes framework calls on to the children that convertToQzBase recognises,
 * skipping the others. Clipping is a rectangle with a flag for the space it is given in;
 * showsPoint and visit both read that pair and have to treat it alike, or touches and drawing
 * would disagree about what is in sight.
 */
#include "framework/nodes/QzLayer.h"

#include "engine/graphics/Renderer.h"

QzLayer::QzLayer()
{
    setCascadesOpacity(true);
    setCascadesColor(true);
}

void QzLayer::setClipArea(const Rect& area, bool inParentSpace)
{
    clipArea_ = area;
    clipInParent_ = inParentSpace;
    clips_ = true;
}

bool QzLayer::showsPoint(Vec2 world) const
{
    // Without a parent there is no parent space, and the point is compared in world coordinates.
    const Node* space = clipInParent_ ? parent() : this;
    return !clips_ || clipArea_.contains(space ? space->toNode(world) : world);
}

Rect QzLayer::getContentRectInWorld()
{
    // Tells "no child yet" from an empty rectangle, so the first child's rectangle is taken as it
    // is. Children spanning x from 20 to 30 and from 50 to 60 give 20 to 60, not 0 to 60.
    std::optional<Rect> content;
    for (const Ref<Node>& child : children()) {
        QzBase* base = convertToQzBase(child);
        if (!base) continue;
        const Rect rect = base->getContentRectInWorld();
        content = content ? content->united(rect) : rect;
    }
    return content.value_or(getSelfRectInWorld());
}

Rect QzLayer::getContentRectInNode() { return toWorldTransform().inverse().apply(getContentRectInWorld()); }

void QzLayer::loadSpriteTexture(bool async)
{
    setVisible(true);
    for (const Ref<Node>& child : children())
        if (QzBase* base = convertToQzBase(child)) base->loadSpriteTexture(async);
}

void QzLayer::unloadSpriteTexture()
{
    setVisible(false);
    for (const Ref<Node>& child : children())
        if (QzBase* base = convertToQzBase(child)) base->unloadSpriteTexture();
}

// Unlike loadSpriteTexture, this and the function below leave the layer's visibility alone.
void QzLayer::loadSpriteTextureAddSuffix(const std::string& suffix, const std::string& replacement, bool async)
{
    for (const Ref<Node>& child : children())
        if (QzBase* base = convertToQzBase(child)) base->loadSpriteTextureAddSuffix(suffix, replacement, async);
}

void QzLayer::loadSpriteTextureRemoveSuffix(const std::string& suffix, bool async)
{
    for (const Ref<Node>& child : children())
        if (QzBase* base = convertToQzBase(child)) base->loadSpriteTextureRemoveSuffix(suffix, async);
}

QzBase* QzLayer::clone(bool withTouch, bool cloneOthers)
{
    auto* copy = create<QzLayer>();
    copy->setContentSize(contentSize());
    copy->setIgnoresAnchor(ignoresAnchor());
    copyProperties(this, copy, withTouch);
    // The protected node is not among the children, so its contents need a pass of their own, into
    // the protected node of the copy.
    if (hasProtectedNode()) cloneSubNodes(getProtectedNode(), copy->getProtectedNode(), withTouch, cloneOthers);
    cloneSubNodes(this, copy, withTouch, cloneOthers);
    return copy;
}

void QzLayer::onEnter()
{
    doOnEnter();
    Layer::onEnter();
}

void QzLayer::onLeave()
{
    doOnExit();
    Layer::onLeave();
}

void QzLayer::visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved)
{
    if (!clips_) return Layer::visit(renderer, parentToWorld, parentMoved);
    // Leaves before the clip is pushed, so that each push below is met by its pop.
    if (!isVisible()) return;
    // An area in the layer's own space goes through the layer's transform first. For a layer moved
    // by (30, 20), an area at (0, 0) lands at (30, 20) in the parent; given in the parent's space
    // it stays at (0, 0).
    renderer.pushClip((clipInParent_ ? parentToWorld : toParentTransform().then(parentToWorld)).apply(clipArea_));
    Layer::visit(renderer, parentToWorld, parentMoved);
    renderer.popClip();
}

// The values are relative to each node's parent, so the two nodes only coincide on stage when
// their parents' spaces do.
void copyNodeTransform(Node* target, const Node* source)
{
    target->setPosition(source->position());
    target->setAnchor(source->anchor());
    target->setIgnoresAnchor(source->ignoresAnchor());
    target->setScale(source->scaleX(), source->scaleY());
    target->setRotation(source->rotation());
    target->setZOrder(source->zOrder());
}
