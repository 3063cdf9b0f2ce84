#pragma once

#include <cstdint>

// The one clock. Frame time, waits, time-outs, double taps and uptime all come from here. By default it follows the
// machine; tests switch it to manual and turn it by hand.
namespace engine::Clock {

// Begins at the wall time since 1970 and then runs evenly, also through sleep, whatever happens to the wall clock.
int64_t milliseconds();
// Whole seconds since the device started; counts sleep, never jumps, costs next to nothing.
int64_t uptime();
// Seconds since 1970 for seeds and file dates: milliseconds() / 1000.
int64_t seconds();

// From now on time stands still until advance() moves it.
void useManual(int64_t startMilliseconds = 1'767'225'600'000);
void useMachine();
bool isManual();
void advance(double seconds);

} // namespace engine::Clock
