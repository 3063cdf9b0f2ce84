#pragma once

#include <functional>
#include <string>

namespace engine::TaskPool {

// Jobs of one queue run one after another on one worker. The completion runs on the main thread after its job, and
// after everything that the job posted there.
void enqueue(const std::string& queue, std::function<void()> job, std::function<void()> done = {});

} // namespace engine::TaskPool
