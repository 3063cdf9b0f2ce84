#pragma once

#include "config/ItemCount.h"

#include <cstddef>
#include <memory>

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

// A prize that is booked, and that the player hasn't seen yet. The actions of a spin hold it. If its screen goes before
// it was shown, the scene on stage shows it, as long as she is logged in.
class Prize {
public:
    explicit Prize(ItemCount item);
    ~Prize();
    Prize(const Prize&) = delete;
    Prize& operator=(const Prize&) = delete;

    ItemCount item() const { return item_; }
    // To be shown now.
    ItemCount take();

private:
    ItemCount item_;
    int session_;
    bool isShown_ = false;
};
using PrizePtr = std::shared_ptr<Prize>;

} // namespace wheel_spin
