#pragma once

#include "outside/LocalServers.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Wire.h"

// A journey among the sample's events of collecting and tasks, which all run for the same three weeks.
class Collecting : public EventJourney {
protected:
    static constexpr int FirstDay = 7, UntilTheEnd = 21 * 86400;
    static constexpr int Gold = 10001, Diamonds = 20001, Stamina = 30001;

    using EventJourney::EventJourney;

    std::size_t claimsSent() const { return sent("/rcvactivityreward"); }

    // Through the result, and the story after it.
    void goOnToThePage()
    {
        for (int taps = 0; taps < 30 && shown() != GameNumber::ActivityScene; ++taps) {
            if (shown() == GameNumber::Dialogue)
                player.tap("skip_button");
            else
                player.tap(engine::Vec2{10, 10});
            player.wait(1.5);
        }
        ASSERT_TRUE(reaches(GameNumber::ActivityScene));
        player.wait(0.5);
        closePopups();
    }

    // Members are numbers.
    static int ask(wire::Player& asker, const std::string& path, const std::map<std::string, int>& members = {})
    {
        std::string data;
        for (const auto& [name, value] : members)
            data += (data.empty() ? "\"" : ",\"") + name + "\":" + std::to_string(value);
        return asker.askAnew(path, data);
    }
};
