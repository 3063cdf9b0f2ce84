#include "engine/core/Scheduler.h"

#include <algorithm>
#include <mutex>
#include <string>
#include <unordered_map>

namespace engine {
namespace {

// A frame that ends a hair early still reaches the timer that is due with it.
constexpr double Tolerance = 1e-4;

struct Timer {
    std::string key;
    Scheduler::Callback callback;
    const void* target;
    const Object* owner;
    double interval, due, last;
    unsigned left; // further runs after the next one
    uint64_t order;
    double pausedAt = -1;
    bool removed = false;
};
using TimerPtr = std::shared_ptr<Timer>;

} // namespace

struct Scheduler::State {
    std::unordered_map<const void*, std::vector<TimerPtr>> byTarget;
    std::vector<TimerPtr> due; // reused from step to step
    double now = 0;
    uint64_t nextOrder = 0;
    uintptr_t laterCount = 0;

    std::mutex postedMutex;
    std::vector<std::function<void()>> posted;

    Timer* find(const void* target, std::string_view key) const
    {
        const auto timers = byTarget.find(target);
        if (timers == byTarget.end()) return nullptr;
        for (const TimerPtr& timer : timers->second)
            if (timer->key == key) return timer.get();
        return nullptr;
    }

    void erase(const void* target, const Timer* timer)
    {
        const auto timers = byTarget.find(target);
        if (timers == byTarget.end()) return;
        std::erase_if(timers->second, [timer](const TimerPtr& other) {
            if (other.get() == timer) other->removed = true;
            return other.get() == timer;
        });
        if (timers->second.empty()) byTarget.erase(timers);
    }
};

Scheduler::Scheduler() : state_(std::make_unique<State>()) {}

Scheduler& Scheduler::get()
{
    static auto* scheduler = new Scheduler;
    return *scheduler;
}

void Scheduler::schedule(Target target, std::string_view key, Callback callback, float interval, unsigned repeat,
                         float delay, bool paused)
{
    unschedule(target, key);
    State& s = *state_;
    auto timer = std::make_shared<Timer>(Timer{
        .key = std::string(key),
        .callback = std::move(callback),
        .target = target.key,
        .owner = target.owner,
        .interval = interval,
        .due = s.now + (delay > 0 ? delay : interval),
        .last = s.now,
        .left = repeat,
        .order = s.nextOrder++,
    });
    if (paused) timer->pausedAt = s.now;
    s.byTarget[target.key].push_back(std::move(timer));
}

void Scheduler::unschedule(Target target, std::string_view key)
{
    if (const Timer* timer = state_->find(target.key, key)) state_->erase(target.key, timer);
}

void Scheduler::unscheduleAll(Target target)
{
    const auto timers = state_->byTarget.find(target.key);
    if (timers == state_->byTarget.end()) return;
    // Callbacks may own what asks for timers when it dies, so they go last.
    const std::vector<TimerPtr> removed = std::move(timers->second);
    state_->byTarget.erase(timers);
    for (const TimerPtr& timer : removed) timer->removed = true;
}

bool Scheduler::isScheduled(Target target, std::string_view key) const { return state_->find(target.key, key); }

void Scheduler::pause(Target target)
{
    const auto timers = state_->byTarget.find(target.key);
    if (timers == state_->byTarget.end()) return;
    for (const TimerPtr& timer : timers->second)
        if (timer->pausedAt < 0) timer->pausedAt = state_->now;
}

void Scheduler::resume(Target target)
{
    const auto timers = state_->byTarget.find(target.key);
    if (timers == state_->byTarget.end()) return;
    for (const TimerPtr& timer : timers->second) {
        if (timer->pausedAt < 0) continue;
        const double absence = state_->now - timer->pausedAt;
        timer->due += absence;
        timer->last += absence;
        timer->pausedAt = -1;
    }
}

void Scheduler::runLater(float seconds, std::function<void()> function)
{
    // Odd addresses below the first page are nobody's.
    const auto target = reinterpret_cast<const void*>(state_->laterCount++ % 2048 * 2 + 1);
    schedule(
        target, std::to_string(state_->nextOrder), [function = std::move(function)](float) { function(); }, 0, 0,
        seconds);
}

void Scheduler::runOnMainThread(std::function<void()> function)
{
    const std::lock_guard lock(state_->postedMutex);
    state_->posted.push_back(std::move(function));
}

void Scheduler::runPosted()
{
    std::vector<std::function<void()>> functions;
    {
        const std::lock_guard lock(state_->postedMutex);
        functions.swap(state_->posted);
    }
    for (const auto& function : functions) function();
}

void Scheduler::step(float elapsed)
{
    State& s = *state_;
    s.now += elapsed;

    std::vector<TimerPtr> due = std::move(s.due);
    for (const auto& [target, timers] : s.byTarget) {
        for (const TimerPtr& timer : timers)
            if (timer->pausedAt < 0 && timer->due <= s.now + Tolerance) due.push_back(timer);
    }
    std::ranges::sort(due, [](const TimerPtr& a, const TimerPtr& b) {
        return a->due != b->due ? a->due < b->due : a->order < b->order;
    });

    for (const TimerPtr& timer : due) {
        const double sinceLast = s.now - timer->last;
        const bool waitsForTime = timer->interval > 0 && sinceLast <= 0;
        if (timer->removed || timer->pausedAt >= 0 || waitsForTime) continue;
        const Ref<const Object> held(timer->owner);
        timer->last = s.now;
        timer->due = timer->interval > 0 ? timer->due + timer->interval : s.now;
        if (timer->left == 0) {
            s.erase(timer->target, timer.get());
        } else if (timer->left != Forever) {
            --timer->left;
        }
        timer->callback(static_cast<float>(sinceLast));
    }
    due.clear();
    s.due = std::move(due);
}

} // namespace engine
