/*
 * Puts a 3D model into the node tree, plays its animations as actions and tests touches against
 * it. The touch test projects the corners of the touch box to the screen and looks for the finger
 * in one of its faces. The debug wires draw the box from the same getTouchAABB(), so they show
 * what touches are tested against. The file names are remembered for clone().
 */
#include "framework/nodes/QzSprite3D.h"

#include "framework/bridge/QzUtils.h"
#include "framework/nodes/DrawNode3D.h"

#include <algorithm>

namespace {

// On which side of the line from a to b the point lies.
float side(Vec2 a, Vec2 b, Vec2 point) { return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x); }

// The point is inside when it lies on the same side of all four edges. Either side will do,
// because a face seen from behind runs the other way round, and a point on an edge counts as
// inside. For the square (0,0), (2,0), (2,2), (0,2), the point (1,1) gives 2 four times; (3,1)
// gives 2, then -2, and is outside.
bool isInFace(const std::array<Vec2, 4>& face, Vec2 point)
{
    bool left = true, right = true;
    for (std::size_t i = 0; i < face.size(); ++i) {
        const float at = side(face[i], face[(i + 1) % face.size()], point);
        left = left && at >= 0;
        right = right && at <= 0;
    }
    return left || right;
}

} // namespace

QzSprite3D::QzSprite3D()
{
    setCascadesOpacity(true);
    setCascadesColor(true);
}

QzSprite3D::~QzSprite3D() = default;

QzSprite3D* QzSprite3D::create(const std::string& modelFile, Camera3* camera)
{
    auto* sprite = engine::create<QzSprite3D>(modelFile);
    if (!sprite) return nullptr;
    sprite->modelFile_ = modelFile;
    sprite->setCamera(camera);
    sprite->setContentSize(sprite->boundingBox().size());
    return sprite;
}

QzSprite3D* QzSprite3D::create(const std::string& modelFile, const std::string& textureFile, Camera3* camera)
{
    QzSprite3D* sprite = create(modelFile, camera);
    if (!sprite) return nullptr;
    sprite->textureFile_ = textureFile;
    sprite->setPicture(TextureCache::get().load(textureFile));
    return sprite;
}

Action* QzSprite3D::playAnimation(const std::string& animationFile, const std::string& name, float fromTime,
                                  float duration, int repeatCount, bool stopOthers)
{
    // Without an animation file the animation is looked for in the sprite's own model.
    Model* source = animationFile.empty() ? model() : engine::create<Model>(animationFile);
    Action* action = engine::create<ModelAction>(source, name, fromTime, duration);
    // Leaving before stopAllActions() means that an animation that can't be made doesn't disturb
    // the running ones.
    if (!action) return nullptr;
    if (stopOthers) stopAllActions();
    // A count of 0 or less repeats forever; 3 plays it three times.
    return runAction(repeatCount < 1 ? act::repeatForever(action)
                                     : act::repeat(action, static_cast<unsigned>(repeatCount)));
}

// A look from the eye along the finger meets the box exactly where one of its faces is seen.
bool QzSprite3D::containsTouchLocation(const Touch& touch)
{
    // Each row goes round one face from corner to neighbouring corner, as isInFace() requires. The
    // numbers depend on the order in which corners() returns the eight points.
    static constexpr int faces[][4] = {{0, 1, 2, 3}, {4, 5, 6, 7}, {0, 1, 6, 7},
                                       {3, 2, 5, 4}, {0, 3, 4, 7}, {1, 2, 5, 6}};
    const Transform toWorld = toWorldTransform();
    std::array<Vec2, 8> seen;
    std::ranges::transform(getTouchAABB().corners(), seen.begin(),
                           [&](Vec3 corner) { return see(corner, toWorld).place; });
    return std::ranges::any_of(faces, [&](const auto& face) {
        return isInFace({seen[face[0]], seen[face[1]], seen[face[2]], seen[face[3]]}, touch.location());
    });
}

void QzSprite3D::setDebugDrawEnabled(bool on)
{
    // Without this test, switching on twice would add a second set of wires.
    if (on == isDebugDrawEnabled()) return;
    if (on) {
        wires_ = engine::create<DrawNode3D>();
        addChild(wires_);
        scheduleUpdate();
    } else {
        wires_->removeFromParent();
        // update() takes a null here as the sign that there is nothing to draw.
        wires_ = nullptr;
        unscheduleUpdate();
    }
}

void QzSprite3D::update(float elapsed)
{
    SolidNode::update(elapsed);
    if (!wires_) return;
    // Turn, camera and box may change between frames, so the wires take them anew on each update,
    // after the last cube is cleared.
    wires_->setTurn(turn());
    wires_->setCamera(camera());
    wires_->clear();
    wires_->drawCube(getTouchAABB().corners(), {0, 255, 0, 255});
}

Rect QzSprite3D::getContentRectInWorld() { return QzUtils::calculateAABBInWorld(this); }

QzBase* QzSprite3D::clone(bool withTouch, bool cloneOthers)
{
    // The copy is built from its files again; an empty textureFile_ means that no separate texture
    // was named at creation.
    QzSprite3D* copy = textureFile_.empty() ? create(modelFile_) : create(modelFile_, textureFile_);
    copyProperties(this, copy, withTouch);
    copy->setOpacity(opacity());
    copy->setColor(color());
    cloneSubNodes(this, copy, withTouch, cloneOthers);
    return copy;
}

void QzSprite3D::onEnter()
{
    doOnEnter();
    SolidNode::onEnter();
}

void QzSprite3D::onLeave()
{
    doOnExit();
    SolidNode::onLeave();
}
