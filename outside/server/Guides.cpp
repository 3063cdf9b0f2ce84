// How far a player has been shown around.

#include "outside/server/Feature.h"

#include <algorithm>

namespace outside {

namespace {

// Requests may overtake each other, and come from several devices: a guide that is done stays done.
int noteGuide(Call& call)
{
    int& stage = call.player().guideStage;
    stage = std::max(stage, call.number("index"));
    return 0;
}

constexpr Endpoint endpoints[] = {{"/guideindex", "index:i tranid:t", noteGuide}};

} // namespace

Feature guidesFeature() { return {.endpoints = endpoints}; }

} // namespace outside
