#pragma once

#include "engine/animation/Action.h"
#include "engine/core/Background.h"
#include "engine/core/Clock.h"
#include "engine/core/Scheduler.h"

#include <functional>

// Turns the manual clock frame by frame, without a scene and without drawing.
inline void frames(int count, float elapsed = 1 / 60.f)
{
    for (int i = 0; i < count; ++i) {
        engine::Background::waitUntilIdle();
        engine::Clock::advance(elapsed);
        engine::Scheduler::get().runPosted();
        engine::Scheduler::get().step(elapsed);
        engine::ActionManager::get().step(elapsed);
        engine::ReleasePool::drain();
    }
}
