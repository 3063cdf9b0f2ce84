#pragma once

#include "engine/nodes/Node.h"
#include "engine/nodes/Sprite.h"

namespace engine {

// Shows a part of a sprite's picture. It takes picture and size from the sprite and ignores the sprite's visibility,
// parent and place. The percentage may lie outside 0 to 100: then it shows all or nothing.
class ProgressNode : public Node {
public:
    enum class Kind { Radial, Bar };

    bool init(Sprite* sprite);
    Sprite* sprite() const { return sprite_; }
    void setSprite(Sprite* sprite);

    Kind kind() const { return kind_; }
    void setKind(Kind kind) { kind_ = kind; }
    float percentage() const { return percentage_; }
    void setPercentage(float percentage);
    // A bar grows from here...
    Vec2 midpoint() const { return midpoint_; }
    void setMidpoint(Vec2 midpoint) { midpoint_ = midpoint; }
    // ...along these axes. Radial ones run clockwise from the top.
    void setChangeRate(Vec2 rate) { changeRate_ = rate; }

    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

private:
    Ref<Sprite> sprite_;
    Kind kind_ = Kind::Radial;
    float percentage_ = 0;
    Vec2 midpoint_{0.5f, 0.5f}, changeRate_{1, 1};
};

} // namespace engine
