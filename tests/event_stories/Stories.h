#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "outside/LocalServers.h"
#include "outside/server/Player.h"
#include "tests/support/EventJourney.h"

// A journey among the events that tell stories.
class StoryJourney : public EventJourney {
protected:
    static constexpr int Day = 86400;

    // Taps, and waits until the screen has answered.
    void tap(const std::string& name, double seconds = 0.8);
    // Of several nodes with one name, that within another. Null when it can't be seen.
    engine::Node* findIn(const std::string& owner, const std::string& name) const;
    void tapIn(const std::string& owner, const std::string& name, double seconds = 0.8);
    std::string readIn(const std::string& owner, const std::string& name) const;
    // The tap shows this tip, and has gone again afterwards.
    void expectTip(const std::string& name, const std::string& textId);

    std::size_t sent(const std::string& path) const { return servers.journal.count(path); }
    void refuseNext(const std::string& path, int code);
    // Now, and after a new start.
    void expectBooksStayBalanced();
};
