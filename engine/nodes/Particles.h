#pragma once

#include "engine/graphics/Texture.h"
#include "engine/nodes/Node.h"
#include "engine/nodes/ParticleFormat.h"

#include <string>
#include <vector>

namespace engine {

// A shower of small pictures. It starts at once; while it is hidden it stands still.
class Particles : public Node {
public:
    // A property list as ParticleFormat describes it. False when the file is missing.
    bool init(const std::string& file);

    BlendFunc blendFunc() const { return blend_; }
    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    // Whether living particles move along with the node; otherwise they stay where they are.
    bool follows() const { return format_.follow; }
    void setFollows(bool on) { format_.follow = on; }
    // With clean-up, once its time is over and the last particle gone.
    void setRemovesWhenFinished(bool on) { removes_ = on; }
    int liveCount() const { return static_cast<int>(particles_.size()); }

    void onEnter() override;
    void update(float elapsed) override;
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

private:
    struct Particle {
        Vec2 birthPlace; // of the node, in the world
        Vec2 position, velocity;
        float pull, swirl;
        float age, life;
        float startSize, endSize, rotation, spin;
        Color4 startColor, endColor;
    };
    bool isHidden() const;
    bool isOver() const { return format_.duration > 0 && age_ >= format_.duration; }
    Particle born(Vec2 birthPlace) const;

    ParticleFormat format_;
    Ref<Texture> texture_;
    BlendFunc blend_ = PremultipliedBlend;
    bool removes_ = false;
    float age_ = 0, due_ = 0; // particles that should have been born by now
    std::vector<Particle> particles_;
};

} // namespace engine
