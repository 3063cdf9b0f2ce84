#pragma once

#include <string>
#include <vector>

class PBase;
struct ActivityTemplate;
struct PassTemplate;

// The pass is the gift package that its event names in `Para`. It opens the second reward of each tier.
namespace event_pass {

// In their order. A tier's free reward has the id of its key less 1.
std::vector<const PassTemplate*> tiersOf(int activityId);
// False when more points would bring nothing: no pass is open, or she has reached its last tier.
bool takesPoints();
int packageOf(const ActivityTemplate& event);
bool isBought(const ActivityTemplate& event);
// The cheaper product of the store that a coupon of the player's stands for now. Empty without one.
std::string couponProductOf(const ActivityTemplate& event);

} // namespace event_pass

// The dialog that lists what the pass brings, and sells it.
struct PassAwardBuyView {
    static void showView(const ActivityTemplate& event, PBase* scene);
};
