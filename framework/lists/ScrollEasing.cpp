/*
 * Turns the last touch positions of a finger into a speed per frame, which step() then shrinks by
 * a fifth each time until it drops below 0.05 and counts as zero.
 */
#include "framework/lists/ScrollEasing.h"

#include "engine/core/Clock.h"

#include <cmath>

void ScrollEasing::onTouchBegan(float position)
{
    speed_ = 0;
    samples_.clear();
    onTouchMoved(position);
}

void ScrollEasing::onTouchMoved(float position) { samples_.push_back({position, engine::Clock::milliseconds()}); }

void ScrollEasing::onTouchEnded(float position)
{
    constexpr int64_t measured = 100;
    constexpr float frame = 1000 / 60.f;
    onTouchMoved(position);
    const Sample last = samples_.back();
    std::erase_if(samples_, [&](const Sample& sample) { return last.time - sample.time >= measured; });
    const Sample first = samples_.front();
    // Moving 60 units in 50 ms gives 60 * 16.67 / 50, or 20 units per frame.
    speed_ = last.time == first.time ? 0 : (last.position - first.position) * frame / float(last.time - first.time);
}

std::optional<float> ScrollEasing::step()
{
    constexpr float kept = 0.8f, slowest = 0.05f;
    speed_ *= kept;
    if (std::abs(speed_) < slowest) speed_ = 0;
    return isMoving() ? std::optional(speed_) : std::nullopt;
}
