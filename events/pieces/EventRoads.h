#pragma once

#include "config/ActivityType.h"

#include <functional>

class PBase;
struct ActivityTemplate;

// The buttons of pages that lead to where their event takes place. Each makes the sound of a button.
namespace event_roads {

void toMysteryShop(PBase* scene);
// Where this event's sale is: the boutique, or a token shop.
void toDiscountedShop(PBase* scene, ActivityType type);
void toRateUpPool(PBase* scene, const ActivityTemplate& event);
// The diamonds of the purchase store.
void toRecharge(PBase* scene, std::function<void()> onLeaving = {});
// Where a player adds to the total of the whole server.
void toContribute(PBase* scene, ActivityType type);

} // namespace event_roads
