#pragma once

#include <cstdint>
#include <map>
#include <set>

// Players who come back after a long time, and those who have called them.
namespace outside {

struct Homecoming {
    static constexpr auto word = "homecoming";
    int64_t lastSeen = 0;            // to the hour
    int64_t began = 0;               // the start of the day on which she last came back; 0 for never
    std::set<int> checkIns, claimed; // days, tasks
    std::map<int, int> progress;     // by task
    std::map<int, int> recalledBy;   // by event: whose code she has entered

    static void members(auto& she, auto member)
    {
        member("lastSeen", she.lastSeen), member("began", she.began), member("checkIns", she.checkIns);
        member("claimed", she.claimed), member("progress", she.progress), member("recalledBy", she.recalledBy);
    }
};

struct Recaller {
    static constexpr auto word = "recaller";
    // By event, the players who have entered her code: 1 when she has had her reward for that one, else 0.
    std::map<int, std::map<int, int>> returned;
    std::map<int, int64_t> firstShares; // by event: when she first shared it
    bool hasSharedToday = false, hasPresentOfToday = false;

    static void members(auto& she, auto member)
    {
        member("returned", she.returned), member("firstShares", she.firstShares);
        member("hasSharedToday", she.hasSharedToday), member("hasPresentOfToday", she.hasPresentOfToday);
    }
};

} // namespace outside
