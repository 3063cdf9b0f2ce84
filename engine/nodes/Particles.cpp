/*
 * Moves a swarm of particles and draws each as a textured quad. init() loads the format and the
 * texture, and onEnter() asks for updates. update() then ages and moves the living, drops the dead
 * and lets new ones be born, while draw() blends size and colour between birth and death by age. A
 * particle's position is relative to the system; the place in the world where the system stood at
 * its birth is kept beside it, so that draw() can leave it behind when the node moves.
 */
#include "engine/nodes/Particles.h"

#include "engine/data/PropertyList.h"
#include "engine/graphics/Renderer.h"
#include "engine/platform/Mix.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace engine {
namespace {

// Decoration has dice of its own, so that it changes nothing in the game.
float varied(float value, float spread)
{
    // One generator for all systems, started with its default seed. A spread of 0 returns the
    // value exactly and uses up no number.
    static std::minstd_rand dice;
    return spread == 0 ? value : std::uniform_real_distribution(value - spread, value + spread)(dice);
}

Color4 varied(Color4 color, Color4 spread)
{
    // A channel of 250 with a spread of 20 is drawn from 230 to 270, so it has to be cut at 255
    // before it goes back into a byte.
    const auto channel = [](uint8_t value, uint8_t range) {
        return static_cast<uint8_t>(std::clamp(varied(float(value), float(range)), 0.f, 255.f));
    };
    return {channel(color.r, spread.r), channel(color.g, spread.g), channel(color.b, spread.b),
            channel(color.a, spread.a)};
}

float radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

} // namespace

bool Particles::init(const std::string& file)
{
    const ValueMap values = PropertyList::readMap(file);
    // An empty list counts as a missing one. A missing picture doesn't fail here; draw() then
    // shows nothing.
    if (values.empty()) return false;
    format_ = ParticleFormat::read(values);
    texture_ = TextureCache::get().load(format_.picture);
    // The source factor 1 also makes draw() premultiply the colours, so a particle that fades adds
    // less and less light.
    if (format_.additive) blend_ = {1, 1};
    return true;
}

void Particles::onEnter()
{
    Node::onEnter();
    scheduleUpdate();
}

bool Particles::isHidden() const
{
    // The walk stops at the first invisible node, this one or an ancestor, and runs off the root
    // to null when there is none.
    const Node* node = this;
    while (node && node->isVisible()) node = node->parent();
    return node;
}

Particles::Particle Particles::born(Vec2 birthPlace) const
{
    const ParticleFormat& f = format_;
    const float angle = radians(varied(f.angle, f.angleSpread)), speed = varied(f.speed, f.speedSpread);
    // Drawn before the rest because a negative endSize takes over this very number: a particle
    // born at 23 out of 20 ± 5 stays at 23.
    const float startSize = std::max(0.f, varied(f.startSize, f.startSizeSpread));
    // Half the area serves as the spread around 0, so a width of 100 gives places from -50 to 50.
    // Life is at least 0.01, since draw() divides by it.
    return {
        .birthPlace = birthPlace,
        .position = {varied(0, f.area.width / 2), varied(0, f.area.height / 2)},
        .velocity = Vec2{std::cos(angle), std::sin(angle)} * speed,
        .pull = varied(f.pull, f.pullSpread),
        .swirl = varied(f.swirl, f.swirlSpread),
        .age = 0,
        .life = std::max(0.01f, varied(f.life, f.lifeSpread)),
        .startSize = startSize,
        .endSize = f.endSize < 0 ? startSize : std::max(0.f, varied(f.endSize, f.endSizeSpread)),
        .rotation = varied(f.rotation, f.rotationSpread),
        .spin = varied(f.spin, f.spinSpread),
        .startColor = varied(f.startColor, f.startColorSpread),
        .endColor = varied(f.endColor, f.endColorSpread),
    };
}

void Particles::update(float elapsed)
{
    if (isHidden()) return;
    for (Particle& particle : particles_) {
        particle.age += elapsed;
        const float distance = particle.position.length();
        // A particle exactly at the centre has no direction. The zero vector avoids dividing by 0
        // and leaves pull and swirl without effect for this step.
        const Vec2 outwards = distance > 0 ? particle.position / distance : Vec2();
        const Vec2 sideways{-outwards.y, outwards.x};
        particle.velocity += (format_.gravity + outwards * particle.pull + sideways * particle.swirl) * elapsed;
        particle.position += particle.velocity * elapsed;
        particle.rotation += particle.spin * elapsed;
    }
    // The dead go before the births, so their places can be filled in the same step.
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });

    if (!isOver()) {
        // Without a rate, a count of 20 and a life of 2 seconds give 10 births a second.
        const float rate = format_.rate > 0 ? format_.rate : format_.count / std::max(0.01f, format_.life);
        // Fractions carry over: at 20 a second and steps of 0.03 seconds, the first step leaves
        // 0.6 and no birth, the second reaches 1.2, bears one and keeps 0.2.
        due_ += rate * elapsed;
        const Vec2 here = toWorld({});
        // A birth that finds no room is still taken off due_; otherwise the missed ones would pile
        // up and burst out later.
        for (; due_ >= 1; --due_)
            if (liveCount() < format_.count) particles_.push_back(born(here));
        age_ += elapsed;
    } else if (particles_.empty() && removes_) {
        removeFromParent();
    }
}

void Particles::draw(Renderer& renderer, const Transform& toWorld, bool)
{
    if (!texture_ || particles_.empty()) return;
    // Not `toWorld`, which may lead into a picture of this node alone.
    const Transform fromWorld = toWorldTransform().inverse();
    const float aspect = texture_->size().width / texture_->size().height;
    const Color3 tint = displayedColor();
    for (const Particle& particle : particles_) {
        // Stays below 1, as update() removes a particle once its age reaches its life.
        const float way = particle.age / particle.life;
        Color4 color = tinted(mix(particle.startColor, particle.endColor, way), tint, displayedOpacity());
        if (blend_.source == 1) color = premultiplied(color);

        // A particle that doesn't follow starts from its birth place, brought into the node's
        // present space, which cancels the node's movement since then. The choice is made at each
        // drawing, so setFollows() acts on living particles too.
        const Vec2 center =
            format_.follow ? particle.position : particle.position + fromWorld.apply(particle.birthPlace);
        // Half the height, because the corners are measured from the centre.
        const float angle = radians(particle.rotation), height = mix(particle.startSize, particle.endSize, way) / 2;
        const Vec2 up = Vec2{-std::sin(angle), std::cos(angle)} * height;
        // `up` turned clockwise by a quarter and scaled to half the width. Without rotation, up is
        // (0, h) and right is (h × aspect, 0).
        const Vec2 right = Vec2{up.y, -up.x} * aspect;
        const Vertex quad[] = {{toWorld.apply(center - right - up), color, {0, 1}},
                               {toWorld.apply(center + right - up), color, {1, 1}},
                               {toWorld.apply(center - right + up), color, {0, 0}},
                               {toWorld.apply(center + right + up), color, {1, 0}}};
        renderer.quad(quad, texture_, blend_, shader());
    }
}

} // namespace engine
