/*
 * Turns a texture, a rectangle in it and the flips into four corners ready to draw. The init()
 * forms lead to the one that takes texture, rectangle and rotation, which hands over to
 * setTexture() and setTextureRect(). Setters merely mark the corners as dirty; corners() works
 * them out when next asked, and draw() moves a copy of them into the world.
 */
#include "engine/nodes/Sprite.h"

#include "engine/core/Log.h"

#include <tuple>

namespace engine {

Sprite::Sprite() { setAnchor(0.5f, 0.5f); }

bool Sprite::init(const std::string& file)
{
    const Ref<Texture> texture = TextureCache::get().load(file);
    return texture && init(texture.get());
}

bool Sprite::init(const std::string& file, const Rect& rect)
{
    const Ref<Texture> texture = TextureCache::get().load(file);
    return texture && init(texture, rect);
}

bool Sprite::init(Texture* texture) { return init(texture, texture ? Rect({}, texture->size()) : Rect()); }

bool Sprite::init(SpriteFrame* frame)
{
    // The common init() knows nothing of trimming and takes the rectangle's size as the whole.
    // setSpriteFrame() must follow to put in the original size and the offset.
    if (!frame || !init(frame->texture(), frame->rect(), frame->isRotated())) return false;
    setSpriteFrame(frame);
    return true;
}

bool Sprite::initWithFrameName(const std::string& name)
{
    SpriteFrame* frame = SpriteFrameCache::get().find(name);
    if (!frame) Log::print(Log::Warning, "Sprite", "no sprite frame: %s", name.c_str());
    return init(frame);
}

bool Sprite::init(Texture* texture, const Rect& rect, bool rotated)
{
    setTexture(texture);
    setTextureRect(rect, rotated);
    return true;
}

void Sprite::setTexture(Texture* texture)
{
    follow(texture);
    cornersDirty_ = true;
    // A blend function set by hand survives a change of texture, and opacityModifiesColor_ stays
    // as it was with it.
    if (blendSet_ || !texture) return;
    blend_ = texture->isPremultiplied() ? PremultipliedBlend : StraightBlend;
    opacityModifiesColor_ = texture->isPremultiplied();
}

void Sprite::setTextureRect(const Rect& rect, bool rotated, Size untrimmed)
{
    rect_ = rect;
    rotated_ = rotated;
    untrimmed_ = untrimmed;
    offset_ = {};
    cornersDirty_ = true;
    setContentSize(untrimmed);
}

void Sprite::setSpriteFrame(SpriteFrame* frame)
{
    setTexture(frame->texture());
    setTextureRect(frame->rect(), frame->isRotated(), frame->originalSize());
    // After setTextureRect(), which sets the offset back to 0.
    offset_ = frame->offset();
}

void Sprite::onTextureRemade(Size formerSize)
{
    cornersDirty_ = true;
    // A sprite that showed the whole texture goes on doing so at the new size; one that showed a
    // part keeps its rectangle.
    if (rect_ == Rect({}, formerSize)) setTextureRect(Rect({}, texture()->size()));
}

void Sprite::setFlippedX(bool on)
{
    flippedX_ = on;
    cornersDirty_ = true;
}

void Sprite::setFlippedY(bool on)
{
    flippedY_ = on;
    cornersDirty_ = true;
}

void Sprite::setBlendFunc(BlendFunc blend)
{
    blend_ = blend;
    blendSet_ = true;
}

const std::array<Vertex, 4>& Sprite::corners()
{
    if (!cornersDirty_) return corners_;
    cornersDirty_ = false;

    // Where the picture lies in the untrimmed box, and which part of it the texture has.
    const Size sheet = texture() ? texture()->size() : Size{1, 1};
    // A rotated rectangle isn't cut: its width and height are those of the upright picture, which
    // lies sideways in the sheet.
    const Rect shown = rotated_ ? rect_ : rect_.intersection(Rect({}, sheet));
    // With 100 untrimmed, a rectangle 60 wide and an offset of 5, left is 20 + 5 = 25. What is cut
    // off at the left, shown.x - rect_.x, moves the edge inwards.
    float left = (untrimmed_.width - rect_.width) / 2 + offset_.x + shown.x - rect_.x;
    // The sheet counts downwards, so top(), the greater y, is the picture's lower edge there. The
    // difference is what was cut off below.
    float bottom = (untrimmed_.height - rect_.height) / 2 + offset_.y + rect_.top() - shown.top();
    float right = left + shown.width, top = bottom + shown.height;
    // Mirrored in the untrimmed box, so that the empty margins change sides too: 25 to 85 in a box
    // of 100 becomes 15 to 75. The pair holds both results before either variable changes.
    if (flippedX_) std::tie(left, right) = std::pair(untrimmed_.width - right, untrimmed_.width - left);
    if (flippedY_) std::tie(bottom, top) = std::pair(untrimmed_.height - top, untrimmed_.height - bottom);
    corners_[0].position = {left, bottom};
    corners_[1].position = {right, bottom};
    corners_[2].position = {left, top};
    corners_[3].position = {right, top};

    // A rotated picture lies in the sheet turned clockwise by a quarter.
    const float u0 = shown.x / sheet.width, v0 = shown.y / sheet.height;
    const float u1 = (shown.x + (rotated_ ? shown.height : shown.width)) / sheet.width;
    const float v1 = (shown.y + (rotated_ ? shown.width : shown.height)) / sheet.height;
    // In the order of corners_: lower left, lower right, upper left, upper right. The lower ones
    // take v1, as v grows downwards.
    const Vec2 upright[] = {{u0, v1}, {u1, v1}, {u0, v0}, {u1, v0}};
    const Vec2 turned[] = {{u0, v0}, {u0, v1}, {u1, v0}, {u1, v1}};
    // Bit 0 of a corner's index means right, bit 1 upper. XOR with 1 thus swaps left and right,
    // with 2 lower and upper: flipped in x, corner 0 takes the texture point of corner 1.
    const int flip = (flippedX_ ? 1 : 0) | (flippedY_ ? 2 : 0);
    for (int i = 0; i < 4; ++i) corners_[i].texture = (rotated_ ? turned : upright)[i ^ flip];

    const Color4 color(displayedColor(), displayedOpacity());
    // The colour is stored with the corners, which is why onDisplayedColorChanged() marks them
    // dirty.
    for (Vertex& corner : corners_) corner.color = opacityModifiesColor_ ? premultiplied(color) : color;
    return corners_;
}

void Sprite::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    if (!texture()) return;
    // A copy, since the stored corners must stay in the node's own space for the next call.
    std::array<Vertex, 4> quad = corners();
    for (Vertex& vertex : quad) vertex.position = toWorld.apply(vertex.position);
    renderer.quad(quad.data(), texture(), blend_, shader());
}

} // namespace engine
