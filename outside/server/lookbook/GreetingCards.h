#pragma once

#include <map>

namespace outside {

// Each greeting card that she shares brings a chance in the events for them.
struct CardChances {
    static constexpr auto word = "cardChances";
    static constexpr int mostADay = 3;

    struct OfEvent {
        int left = 0, today = 0;
        static void members(auto& it, auto member) { member("all_time", it.left), member("daily_time", it.today); }
    };
    std::map<int, OfEvent> events;

    static void members(auto& chances, auto member) { member("events", chances.events); }
};

} // namespace outside
