#pragma once

#include <cstdint>
#include <map>
#include <set>

namespace outside {

// What a player has done and fetched in one day, or in one week.
struct TaskPeriod {
    std::map<int, int> counts; // by task type
    std::set<int> received, boxes;
    int points = 0;

    static void members(auto& period, auto member)
    {
        member("counts", period.counts), member("received", period.received);
        member("boxes", period.boxes), member("points", period.points);
    }
};

struct Tasks {
    static constexpr auto word = "tasks";
    TaskPeriod day, week;
    int lastSigned = 0;   // a day of the calendar: page x 100 + day
    int64_t signedOn = 0; // as dayOf() counts

    static void members(auto& tasks, auto member)
    {
        member("day", tasks.day), member("week", tasks.week);
        member("lastSigned", tasks.lastSigned), member("signedOn", tasks.signedOn);
    }
};

} // namespace outside
