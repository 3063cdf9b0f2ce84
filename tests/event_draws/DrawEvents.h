#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "outside/LocalServers.h"
#include "outside/server/Player.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Tracked.h"
#include "tests/support/Wire.h"

// A journey to the events of draws, designs and colours.
class DrawEvents : public EventJourney {
protected:
    static constexpr int FirstDay = 14, Weeks = 7 * 86400;
    static constexpr int Gold = ItemId::Gold, Diamonds = ItemId::Diamonds;
    static constexpr int Thread = 1002801, Lace = 1002802, RoseDye = 1102801, SkyDye = 1102802;

    using EventJourney::EventJourney;

    // She comes on the first day with these items, and opens the event.
    bool visit(int event, const std::map<int, int>& items = {});
    // The events are over, and she hasn't left the page.
    void outstay() { passTime(3 * Weeks); }
    // From the scene that an event has led to.
    void comeBack();

    // Of the copies of a cell, in the order of their list. Null when there are fewer.
    engine::Node* cell(const std::string& name, std::size_t place) const;
    void tapCell(const std::string& name, std::size_t place, const std::string& part = {});
    bool cellShows(const std::string& name, std::size_t place, const std::string& part) const;
    // Taps the popups of rewards away, and leaves open what lies below them.
    void lookAtRewards();
    // A tip that begins so; it is waited away.
    bool isTold(const std::string& beginning);

    outside::Items itemsOf(const wire::Player& other);
    struct Refusal {
        std::string what, path, members;
    };
    // None is granted, and her items stay as they are.
    void expectRefused(wire::Player& other, const std::vector<Refusal>& requests);
};
