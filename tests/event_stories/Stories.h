#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "outside/LocalServers.h"
#include "outside/server/Player.h"
#include "tests/support/EventJourney.h"

// A journey among the events that tell stories.
class StoryJourney : public EventJourney {
protected:
    static constexpr int Day = 86400;

    // Of several nodes with one name, that within another. Null when it can't be seen.
    engine::Node* findIn(const std::string& owner, const std::string& name) const;
    // The tap shows this tip, and has gone again afterwards.
    void expectTip(const std::string& name, const std::string& textId);
};
