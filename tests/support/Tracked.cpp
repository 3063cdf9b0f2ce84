/*
 * Turns the events sent to hosts other than "game" into lines of text, and goes on in the journal
 * where the last call stopped.
 */
#include "tests/support/Tracked.h"

#include "engine/data/Json.h"
#include "outside/Journal.h"

#include <algorithm>
#include <map>
#include <ranges>

Tracked::Events Tracked::take(const std::vector<std::string>& names)
{
    // Sorted by "$seq", and an event sent again within one call replaces itself.
    std::map<int, std::string> events;
    const auto entries = journal_.entries();
    for (; seen_ < entries.size(); ++seen_) {
        const auto body = entries[seen_].host == "game" ? nullptr : engine::Json::parse(entries[seen_].sent);
        if (!body) continue;
        for (const engine::Json& event : body->get("$events")) {
            // Events not asked for are passed over for good, since seen_ moves on regardless.
            if (std::ranges::count(names, event.getText("$action")) == 0) continue;
            std::string& line = events[event.getInt("$seq")] = event.getText("$action");
            // The first one is the player's level.
            for (int i = 2; const char* value = event.findText("v" + std::to_string(i)); ++i)
                line += ' ' + (*value ? std::string(value) : "-");
        }
    }
    const auto lines = std::views::values(events);
    return {lines.begin(), lines.end()};
}
