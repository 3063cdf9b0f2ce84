#pragma once

#include "engine/Node.h"
#include "engine/Texture.h"

#include <string>
#include <vector>

namespace engine {

// A shower of small pictures, described by a property list. It starts at once. A hidden one stands still and emits when
// it is shown.
class Particles : public Node {
public:
    enum class Positions { Free, Relative };

    // False when the file is missing.
    bool init(const std::string& file);

    BlendFunc blendFunc() const { return blend_; }
    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    // Free particles stay where they are, relative ones follow the emitter.
    void setPositions(Positions type) { positions_ = type; }
    bool removesWhenFinished() const { return removes_; }
    void setRemovesWhenFinished(bool on) { removes_ = on; }
    bool isActive() const { return active_; }
    void stop() { active_ = false; }
    void restart();
    int liveCount() const { return static_cast<int>(particles_.size()); }

    void onEnter() override;
    void update(float elapsed) override;
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

    struct Settings;

private:
    struct Particle {
        Vec2 position, velocity;
        float age, life, size, endSize, rotation, spin;
        Color4 color, endColor;
    };
    std::shared_ptr<const Settings> settings_;
    Ref<Texture> texture_;
    std::vector<Particle> particles_;
    BlendFunc blend_ = AdditiveBlend;
    Positions positions_ = Positions::Free;
    bool removes_ = false, active_ = true;
    float emitted_ = 0, age_ = 0;
};

} // namespace engine
