/*
 * Counts jobs under one mutex. The end of each job wakes waitUntilIdle(), which compares the count
 * with what the held function reports.
 */
#include "engine/core/Background.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine::Background {
namespace {

struct State {
    std::mutex mutex;
    std::condition_variable changed;
    int jobs = 0;
    std::function<int()> held;
};

State& state()
{
    // Never deleted, so a job that ends while the process exits still finds its mutex.
    static auto* s = new State;
    return *s;
}

const std::thread::id mainThread = std::this_thread::get_id();

} // namespace

Job::Job()
{
    const std::lock_guard lock(state().mutex);
    ++state().jobs;
}

Job::~Job()
{
    const std::lock_guard lock(state().mutex);
    --state().jobs;
    state().changed.notify_all();
}

int running()
{
    const std::lock_guard lock(state().mutex);
    return state().jobs;
}

bool isMainThread() { return std::this_thread::get_id() == mainThread; }

// With three jobs and two held back, this waits for one to end. The held function runs under the
// mutex, so it must not call running() or create a Job.
void waitUntilIdle()
{
    State& s = state();
    std::unique_lock lock(s.mutex);
    // Who holds work back doesn't tell when that changes, so it is asked again after a moment.
    while (s.jobs > (s.held ? s.held() : 0)) s.changed.wait_for(lock, std::chrono::milliseconds(1));
}

void setHeld(std::function<int()> held)
{
    const std::lock_guard lock(state().mutex);
    state().held = std::move(held);
}

} // namespace engine::Background
