#pragma once

#include <cstdint>
#include <string>

// How the entrances to the events look at a time of the year.
class ActivityViewConfig {
public:
    struct View {
        std::string layout, eventIcon, contestIcon;

        bool operator==(const View&) const = default;
    };
    static View getActivityView(int64_t serverTime);
};
