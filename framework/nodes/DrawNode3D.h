#pragma once

#include "engine/nodes/Model.h"

using namespace engine;

// Lines in space.
class DrawNode3D : public SpaceNode {
public:
    void drawLine(Vec3 from, Vec3 to, Color4 color) { lines_.push_back({from, to, color}); }
    // The twelve edges of a box, whose corners stand in the order of Box3::corners().
    void drawCube(const std::array<Vec3, 8>& corners, Color4 color);
    void clear() { lines_.clear(); }
    int lineCount() const { return static_cast<int>(lines_.size()); }

    void setBlendFunc(BlendFunc blend) { blend_ = blend; }

    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

    // Nothing in the game calls this.
    BlendFunc getBlendFunc() const { return blend_; }

private:
    struct Line {
        Vec3 from, to;
        Color4 color;
    };
    std::vector<Line> lines_;
    BlendFunc blend_ = PremultipliedBlend;
};
