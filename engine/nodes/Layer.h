#pragma once

#include "engine/nodes/Node.h"

namespace engine {

// As large as the window; ignores its anchor, which lies in the middle.
class Layer : public Node {
public:
    Layer();
    bool init() { return true; }
};

// A rectangle of one colour.
class ColorLayer : public Layer {
public:
    bool init(Color4 color);
    bool init(Color4 color, Size size);
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;
};

// Fades from one colour to another along a direction.
class GradientLayer : public ColorLayer {
public:
    bool init(Color4 start, Color4 end, Vec2 direction = {0, -1});
    Color4 startColor() const { return start_; }
    Color4 endColor() const { return end_; }
    Vec2 direction() const { return direction_; }
    void setColors(Color4 start, Color4 end);
    void setDirection(Vec2 direction);
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

private:
    Color4 start_, end_;
    Vec2 direction_;
};

// What the director shows.
class Scene : public Node {
public:
    bool init();
};

} // namespace engine
