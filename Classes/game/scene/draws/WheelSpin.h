#pragma once

#include <cstddef>

namespace engine {
class Action;
class Node;
} // namespace engine

// How a wheel with eight prizes spins. Its slots count clockwise from the top, from 0.
namespace wheel_spin {

// Of the slot's middle.
constexpr float degreesOf(std::ptrdiff_t slot) { return 45 * (static_cast<float>(slot) + 0.5f); }
// For a plate that stands upright: it stops with this slot under the pointer.
engine::Action* turnTo(std::ptrdiff_t slot);
// The pointer swings for as long, to the sound of the wheel.
void tick(engine::Node* pointer);

} // namespace wheel_spin
