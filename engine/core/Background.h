#pragma once

#include <functional>

// Keeps count of work that goes on beside the main thread, so that a test can step from one quiet moment to the next
// and every run is the same.
namespace engine::Background {

// One piece of work, from its start until its result has been handed to the main thread.
class Job {
public:
    Job();
    ~Job();
    Job(const Job&) = delete;
    Job& operator=(const Job&) = delete;
};

int running();
bool isMainThread();
// Returns when all work is done except as many pieces as `held` says are being held back on purpose.
void waitUntilIdle();
void setHeld(std::function<int()> held);

} // namespace engine::Background
