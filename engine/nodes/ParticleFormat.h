#pragma once

#include "engine/core/Geometry.h"
#include "engine/data/Value.h"

#include <string>

// Particle files ("particles/NAME.plist"): a property list whose keys are the names of the members below. Each value
// that varies has a companion whose name ends in "Spread": every particle gets value ± spread. Points are texts
// "{x,y}", colours "rrggbbaa"; a missing key keeps the default shown here. A count above 10 000 and a rate above 100
// 000 read as these.
namespace engine {

struct ParticleFormat {
    std::string picture; // path in the package
    int count = 20;      // most particles alive at once
    float duration = 0;  // seconds until no more are born; 0 = goes on for ever. The system ends with its last particle
    float rate = 0;      // born a second; 0 = count / life, so that the number alive stays even
    float life = 1, lifeSpread = 0;

    Size area;                         // born anywhere in this box around the system's position
    float speed = 0, speedSpread = 0;  // units a second
    float angle = 90, angleSpread = 0; // direction in degrees, counterclockwise, 0 = to the right
    Vec2 gravity;                      // acceleration
    float pull = 0, pullSpread = 0;    // acceleration away from the system's position
    float swirl = 0, swirlSpread = 0;  // acceleration across that direction, counterclockwise

    float startSize = 20, startSizeSpread = 0; // height of the picture in units
    float endSize = -1, endSizeSpread = 0;     // below 0 = as at the start
    float rotation = 0, rotationSpread = 0;    // degrees at birth, counterclockwise
    float spin = 0, spinSpread = 0;            // degrees a second
    Color4 startColor, startColorSpread{0, 0, 0, 0};
    Color4 endColor, endColorSpread{0, 0, 0, 0};

    bool additive = false; // light that adds up, instead of covering what is behind
    bool follow = false;   // living particles move with the system; the code may change it

    static ParticleFormat read(const ValueMap& values);
    ValueMap write() const; // only what differs from the defaults
};

} // namespace engine
