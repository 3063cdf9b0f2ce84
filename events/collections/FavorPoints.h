#pragma once

#include <climits>
#include <functional>
#include <vector>

struct ActivityTemplate;

// The event in which gifts win a neighbour's favour, and episodes of her story bring the gifts.
namespace favor_points {

// Gives as many gifts as the player has and the last tier still needs, up to `atMost`, or says in a tip why there are
// none to give. When they are booked, `onGained` is told the points, and "EVENT_GETACTIVITYREWARD" is raised. It also
// runs when the page has gone: wrap it in whileShown().
void sendGifts(const ActivityTemplate& event, std::function<void(int points)> onGained, int atMost = INT_MAX);

// Of a bar on which the tiers stand at equal steps, the last at its end: 0 to 100.
float barPercentage(const ActivityTemplate& event);

constexpr int chapterOf(int activityId) { return activityId * 100; }

struct Episode {
    int taskId = 0;
    bool isOpen = false, isNew = false;
};
// Those that are cleared are open, and the first that isn't.
std::vector<Episode> episodesOf(int activityId);

} // namespace favor_points
