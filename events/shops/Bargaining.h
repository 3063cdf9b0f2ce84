#pragma once

#include <functional>

namespace engine {
class Json;
}
struct ActivityTemplate;

// All players pay tokens into outfits, whose prices fall step by step (config/Bargains.h). Outfits are the rows of
// DiscountTemplate.
namespace bargaining {

constexpr int Outfits = 3; // they count from 1

// As the server has last told it.
struct Standing {
    int total = 0, own = 0; // tokens paid in
    int discount = 0;       // percent
    int price = 0;
    bool isAtTopStep = false;
};
Standing standingOf(int activityId, int outfit);

// The event's last hours, in which the prices stand.
bool isFinalPhase(const ActivityTemplate& event);

// Asks under the busy cover and books the answer; `isTaken` is false when others have reached the top step first. Any
// other refusal shows an error tip instead. `onAnswered` also runs when the page has gone: wrap it in whileShown().
void bargainItem(const ActivityTemplate& event, int outfit, int amount, std::function<void(bool isTaken)> onAnswered);
void bookContributions(int activityId, const engine::Json& reply);

} // namespace bargaining
