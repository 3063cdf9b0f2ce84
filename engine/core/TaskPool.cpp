#include "engine/core/TaskPool.h"

#include "engine/core/Background.h"
#include "engine/core/PerProcess.h"
#include "engine/core/Scheduler.h"

#include <SDL_thread.h>

#include <condition_variable>
#include <list>
#include <map>
#include <mutex>
#include <thread>

namespace engine::TaskPool {
namespace {

struct Task {
    std::function<void()> job, done;
    std::unique_ptr<Background::Job> running = std::make_unique<Background::Job>();
};

class Queue {
public:
    Queue() : thread_([this] { run(); }) {}
    // At the end of the process: the job that runs is finished, the others are dropped.
    ~Queue()
    {
        {
            const std::lock_guard lock(mutex_);
            stopped_ = true;
        }
        changed_.notify_one();
        thread_.join();
    }

    void add(Task task)
    {
        {
            const std::lock_guard lock(mutex_);
            tasks_.push_back(std::move(task));
        }
        changed_.notify_one();
    }

private:
    void run()
    {
        for (;;) {
            std::unique_lock lock(mutex_);
            changed_.wait(lock, [this] { return stopped_ || !tasks_.empty(); });
            if (stopped_) return SDL_TLSCleanup(); // jobs that decode leave the library's error text behind
            Task task = std::move(tasks_.front());
            tasks_.pop_front();
            lock.unlock();

            task.job();
            // The job goes along, so that what it holds dies on the main thread.
            Scheduler::get().runOnMainThread([job = std::move(task.job), done = std::move(task.done)] {
                if (done) done();
            });
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::list<Task> tasks_; // keeps no room for the longest queue there ever was
    bool stopped_ = false;
    std::thread thread_; // last, so that it finds the others ready
};

} // namespace

void enqueue(const std::string& queue, std::function<void()> job, std::function<void()> done)
{
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    perProcess<std::map<std::string, Queue>>()[queue].add({std::move(job), std::move(done)});
}

} // namespace engine::TaskPool
