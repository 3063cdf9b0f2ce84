#pragma once

#include "Classes/game/util/text/TextHelper.h"
#include "outside/LocalServers.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Wire.h"

// A journey among the sample's events of collecting and tasks, which all run for the same three weeks.
class Collecting : public EventJourney {
protected:
    static constexpr int FirstDay = 7, UntilTheEnd = 21 * 86400;
    static constexpr int Gold = 10001, Diamonds = 20001, Stamina = 30001;

    using EventJourney::EventJourney;

    std::size_t sent(const std::string& path) const { return servers.journal.count(path); }
    std::size_t claimsSent() const { return sent("/rcvactivityreward"); }
    bool seesText(const std::string& id) const { return player.sees(TextHelper::translateEntryById(id)); }

    void tap(const std::string& name)
    {
        player.tap(name);
        player.wait(0.7);
    }
    void tapIn(const std::string& owner, const std::string& name)
    {
        const Node* around = player.waitFor(owner, 3);
        ASSERT_TRUE(around);
        player.tap(around->findByName(name));
        player.wait(0.7);
    }

    // Through the result, and the story after it.
    void goOnToThePage()
    {
        for (int taps = 0; taps < 30 && shown() != GameNumber::ActivityScene; ++taps) {
            shown() == GameNumber::Dialogue ? player.tap("skip_button") : player.tap(engine::Vec2{10, 10});
            player.wait(1.5);
        }
        ASSERT_TRUE(reaches(GameNumber::ActivityScene));
        player.wait(0.5);
        closePopups();
    }

    // With a transaction id of its own. Members are numbers.
    int ask(wire::Player& asker, const std::string& path, const std::map<std::string, int>& members = {})
    {
        std::string data = R"("tranid":"t)" + std::to_string(++transactions_) + '"';
        for (const auto& [name, value] : members) data += ",\"" + name + "\":" + std::to_string(value);
        return asker.ask(path, data);
    }

private:
    int transactions_ = 0;
};
