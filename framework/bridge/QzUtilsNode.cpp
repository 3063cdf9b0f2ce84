/*
 * Answers questions about the node tree and its geometry, and holds helpers for file name
 * suffixes, angles and rectangles. Visibility, scale and rotation are gathered by walking from a
 * node up through its parents, while the two searches go down through findBelow. The anchor
 * setters move a node's position along with its anchor.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/core/Clock.h"
#include "engine/nodes/Node.h"

#include <numbers>

bool QzUtils::isVisibleInParent(const Node* node)
{
    while (node && node->isVisible()) node = node->parent();
    // The walk stops at the first hidden node, so only a fully visible chain ends in null. A null
    // node counts as visible.
    return !node;
}

namespace {

// A direct child wins over deeper matches, but below that the first child's whole branch is
// searched before the second's. The node itself is not tested.
template <class Test>
Node* findBelow(const Node* node, const Test& matches)
{
    if (!node) return nullptr;
    for (const Ref<Node>& child : node->children())
        if (matches(*child)) return child;
    for (const Ref<Node>& child : node->children())
        if (Node* found = findBelow(child, matches)) return found;
    return nullptr;
}

} // namespace

Node* QzUtils::findChildByTag(const Node* node, int tag)
{
    return findBelow(node, [tag](const Node& child) { return child.tag() == tag; });
}

Node* QzUtils::findChildByNameStartWith(const Node* node, const std::string& prefix)
{
    return findBelow(node, [&](const Node& child) { return child.name().starts_with(prefix); });
}

Vec2 QzUtils::getNodeToWorldScale(const Node* node)
{
    Vec2 scale{1, 1};
    for (; node; node = node->parent()) scale = {scale.x * node->scaleX(), scale.y * node->scaleY()};
    return scale;
}

Vec2 QzUtils::getNodeToWorldRotationXY(const Node* node)
{
    Vec2 rotation;
    for (; node; node = node->parent()) rotation += {node->rotationSkewX(), node->rotationSkewY()};
    return rotation;
}

Rect QzUtils::calculateAABBInWorld(const Node* node)
{
    // The bounding box is already in the parent's space, hence the parent's transform and not the
    // node's own.
    const Rect box = node->boundingBox();
    return node->parent() ? node->parent()->toWorldTransform().apply(box) : box;
}

Rect QzUtils::combineAABBInWorld(const Rect& rect, const Node* node) { return rect.united(calculateAABBInWorld(node)); }

Rect QzUtils::combineAABBInWorld(std::initializer_list<const Node*> nodes)
{
    if (nodes.size() == 0) return {};
    Rect box = calculateAABBInWorld(*nodes.begin());
    for (const Node* node : nodes) box = combineAABBInWorld(box, node);
    return box;
}

void QzUtils::setNodeAnchorPoint(Node* node, Vec2 anchor)
{
    // With size 100 by 40, scale 2 and an anchor going from 0,0 to 0.5,0.5, the position moves by
    // 100,40. Rotation does not enter into this sum; setNodeAnchorPoint2 goes through the node's
    // transform instead.
    const Vec2 moved = anchor - node->anchor();
    const Size size = node->contentSize();
    node->setPosition(node->position() +
                      Vec2{node->scaleX() * moved.x * size.width, node->scaleY() * moved.y * size.height});
    node->setAnchor(anchor);
}

void QzUtils::setNodeAnchorPoint2(Node* node, Vec2 anchor)
{
    // The new position has to be worked out before setAnchor, because the transform still has to
    // reflect the old anchor.
    const Size size = node->contentSize();
    if (!node->ignoresAnchor())
        node->setPosition(node->toParentTransform().apply({size.width * anchor.x, size.height * anchor.y}));
    node->setAnchor(anchor);
}

int64_t QzUtils::millisecond() { return Clock::milliseconds(); }

std::string QzUtils::removeFileSuffix(const std::string& name, const std::string& suffix)
{
    // The last suffix goes together with what stands between it and the last dot: "icon-hd2.png"
    // without "-hd" becomes "icon.png". A suffix found in a folder name is left alone.
    const std::size_t start = name.rfind(suffix), dot = name.rfind('.');
    if (suffix.empty() || start == std::string::npos || dot == std::string::npos) return name;
    if (name.find('/', start) != std::string::npos) return name;
    return name.substr(0, start) + (dot >= start ? name.substr(dot) : std::string());
}

std::string QzUtils::addFileSuffix(const std::string& name, const std::string& suffix, const std::string& extra)
{
    std::string result = removeFileSuffix(name, suffix);
    const std::size_t dot = result.rfind('.');
    return dot == std::string::npos ? result : result.insert(dot, suffix + extra);
}

float QzUtils::twoPointRadian(Vec2 a, Vec2 b)
{
    const Vec2 d = a - b;
    if (d.y == 0) return 0;
    return d.x == 0 ? std::numbers::pi_v<float> / 2 : std::atan(d.y / d.x);
}

float QzUtils::twoPointRadianNormal(Vec2 a, Vec2 b)
{
    constexpr float pi = std::numbers::pi_v<float>;
    const float radian = twoPointRadian(a, b);
    // The slope alone cannot tell opposite directions apart, so the side of b on which a lies
    // decides. If a - b is -1,-1 the slope gives pi/4, and adding pi makes it 5/4 pi.
    const bool right = a.x > b.x, above = a.y > b.y;
    if (right) return radian < 0 ? radian + 2 * pi : radian;
    if (!above) return radian + pi;
    return radian < 0 ? radian + pi : radian;
}

float QzUtils::subDegree(float a, float b)
{
    // Gives the smaller angle between two directions, provided both lie within the same turn: 10
    // and 350 differ by -340, which becomes 20.
    const float difference = a - b;
    if (difference < -180) return difference + 360;
    if (difference < 0) return -difference;
    return difference > 180 ? 360 - difference : difference;
}

void QzUtils::zoomRect(Rect& rect, float scale)
{
    // The corner moves first because it needs the old size: x 10 and width 100 at scale 2 become x
    // -40 and width 200, with the centre still at 60.
    rect.x -= rect.width * (scale - 1) / 2;
    rect.y -= rect.height * (scale - 1) / 2;
    rect.width *= scale;
    rect.height *= scale;
}
