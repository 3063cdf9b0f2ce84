/*
 * Derives wall time and uptime from the boot clock or, in manual mode, from a microsecond counter
 * that advance() moves.
 */
#include "engine/core/Clock.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace engine::Clock {
namespace {

std::atomic<bool> manual;
std::atomic<int64_t> manualMicroseconds;
constexpr int64_t ManualUptime = 50'000;
std::atomic<int64_t> manualStart;

int64_t sinceBoot()
{
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec * 1'000'000LL + time.tv_nsec / 1000;
}

// The wall time at which the device would have started, read once.
int64_t bootTime()
{
    // Being static, it keeps later changes of the wall clock out of milliseconds().
    static const int64_t time =
        std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::system_clock::now().time_since_epoch())
            .count() -
        sinceBoot();
    return time;
}

} // namespace

int64_t milliseconds() { return (manual ? manualMicroseconds.load() : bootTime() + sinceBoot()) / 1000; }

int64_t seconds() { return milliseconds() / 1000; }

int64_t uptime()
{
    // Counts from the manual start: after advance(2.5) it gives 50,002.
    if (manual) return ManualUptime + (manualMicroseconds - manualStart) / 1'000'000;
    return sinceBoot() / 1'000'000;
}

void useManual(int64_t startMilliseconds)
{
    // Set before the flag, so whoever sees manual mode on finds the new start time.
    manualStart = manualMicroseconds = startMilliseconds * 1000;
    manual = true;
}

void useMachine() { manual = false; }

bool isManual() { return manual; }

// The half rounds to the nearest microsecond: 1/60 s adds 16,667, where the cast alone would give
// 16,666.
void advance(double seconds) { manualMicroseconds += static_cast<int64_t>(seconds * 1e6 + 0.5); }

} // namespace engine::Clock
