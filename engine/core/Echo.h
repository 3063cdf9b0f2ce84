#pragma once

namespace engine {

// The second half of a double tap is meant for what was there at the first, not for what has come there since. While a
// TouchListener is asked whether it claims a touch, this tells whether it gets only the second half: then it may follow
// the finger, but it wasn't tapped. False for touches that are made by hand.
bool isEcho();

// While a TouchListener is told that a touch has ended: it was a tap, and it does something. Only such taps have a
// second half, so who has missed a button can tap it at once.
void answerTap();

} // namespace engine
