#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "events/ActivityModel.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Teams.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Wire.h"

constexpr int64_t Hour = 3600, Day = 24 * Hour;
constexpr int RedDress = 320007, StrawHat = 390001; // a new player has them

class Teams : public EventJourney {
protected:
    using EventJourney::EventJourney;

    static ActivityModel& model() { return *ActivityModel::getInstance(); }

    void tapBeside();
    // In a dressing room, past its drawers.
    static void wear(const std::vector<int>& itemIds);
};
