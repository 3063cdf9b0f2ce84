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

    // Taps, and waits until the screen has answered.
    void tap(const std::string& name, double seconds = 0.8);
    void tapIn(const std::string& owner, const std::string& name);
    // Two taps before any answer can come.
    void tapTwice(const std::string& name);
    void tapBeside();
    void go(const std::string& button, GameNumber scene);
    // The text with this id is on screen, up to its first placeholder.
    bool says(int textId) const;
    // In a dressing room, past its drawers.
    static void wear(const std::vector<int>& itemIds);

    std::size_t sent(const std::string& path) const { return servers.journal.count(path); }
    void refuseNext(const std::string& path);
    // A request of another player, each with a transaction of its own.
    int ask(wire::Player& who, const std::string& path, const std::string& members = {});
    // Those of her letters that have this title.
    std::vector<outside::Mail> lettersCalled(const std::string& title, int playerCode = 0);
    // Now, and after a new start.
    void expectBooksStayBalanced();

private:
    int transactions_ = 0;
};
