#pragma once

#include "config/ActivityType.h"
#include "config/tables/Events.h"
#include "tests/support/Journey.h"
#include "tests/support/OwnTables.h"

#include <array>

class ActivityScene;

// A journey among the timed events.
class EventJourney : public Journey {
protected:
    static constexpr int Daisies = 53001, Seashells = 53002, Lanterns = 53003;

    using Journey::Journey;

    // By touches: from the map to the list, and through the list to the page of an event.
    void openList();
    ActivityScene* openEvent(int id);
    ActivityScene* openFromList(int id);
    // Some lead back to the map, where their page opens in a dialog.
    void tapInList(int id);
    // Drags the page's list until the reward is in sight, and taps it.
    void tapReward(int rewardId);
    // Taps the popups of rewards away.
    void takeRewards();
    // In the dressing room: the first of her dresses.
    void putOnADress();
    // She clears a level with rank S, without story and dressing room, and it drops these items.
    void clearLevel(int level, const std::map<int, int>& drops = {});
    // The next request to this path is granted with these members: R"("cost":5)".
    void script(const std::string& path, const std::string& members);

    // A listed event that runs from the opening day for a month. Slots are item, count and tokens.
    static ActivityTemplate eventRow(int id, ActivityType type, const std::vector<std::array<int, 3>>& slots = {});

    OwnTables tables;
};
