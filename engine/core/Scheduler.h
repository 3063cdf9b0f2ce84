#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <memory>
#include <string_view>

namespace engine {

// Timers of the main loop. A timer belongs to a target and has a text key; scheduling the same key again leaves one
// timer with the later settings. Due timers run in order of expiry, equal ones in the order of posting. Scheduling and
// unscheduling take effect at once, also from inside the callback that runs.
class Scheduler {
public:
    using Callback = std::function<void(float elapsed)>;
    static constexpr unsigned Forever = ~0u;

    // Any address can be a target. An object is held while one of its callbacks runs.
    struct Target {
        Target(const Object* object) : key(object), owner(object) {}
        Target(const void* address, const Object* heldWhileRunning = nullptr) : key(address), owner(heldWhileRunning) {}
        const void* key;
        const Object* owner = nullptr;
    };

    static Scheduler& get();

    // Runs first after `delay` if there is one, else after one interval, then `repeat` times more. Interval 0 without
    // repeat and delay runs once, in the next frame; interval 0 repeating runs in every frame. The callback gets the
    // true time since its previous run. A late timer runs once a frame and carries the rest over.
    void schedule(Target target, std::string_view key, Callback callback, float interval, unsigned repeat = Forever,
                  float delay = 0, bool paused = false);
    // Once, in the next frame.
    void scheduleOnce(Target target, std::string_view key, Callback callback, float delay = 0)
    {
        schedule(target, key, std::move(callback), 0, 0, delay);
    }
    void unschedule(Target target, std::string_view key);
    void unscheduleAll(Target target);
    bool isScheduled(Target target, std::string_view key) const;
    // Time stands still for a paused target.
    void pause(Target target);
    void resume(Target target);

    // After n seconds of the main loop, bound to nobody.
    void runLater(float seconds, std::function<void()> function);
    // From any thread: runs at the next frame, in the order posted.
    void runOnMainThread(std::function<void()> function);

    // One frame. The director calls it.
    void runPosted();
    void step(float elapsed);

private:
    Scheduler();
    struct State;
    std::unique_ptr<State> state_; // lives as long as the process, so static objects may unschedule while it exits
};

} // namespace engine
