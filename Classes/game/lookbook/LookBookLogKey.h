#pragma once

#include <string>

// Which post: two of them are the same only when both id and time are.
struct LookBookLogKey {
    std::string logId;
    int logTime = 0; // seconds of the server clock

    bool operator==(const LookBookLogKey&) const = default;
};
