#pragma once

namespace engine {

// The second half of a double tap is meant for what was there at the first, not for what has come there since. While a
// TouchListener is asked whether it claims a touch, this tells whether it gets only the second half: then it may follow
// the finger, but it wasn't tapped. False for touches that are made by hand.
bool isEcho();

} // namespace engine
