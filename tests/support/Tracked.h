#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace outside {
class Journal;
}

// What the publishing partner hears of the player.
//
//     Tracked tracked(servers.journal);
//     tap("draw_button");
//     EXPECT_EQ(tracked.take({"lottery"}), (Tracked::Events{"lottery 1 1 0"}));
class Tracked {
public:
    using Events = std::vector<std::string>;

    explicit Tracked(const outside::Journal& journal) : journal_(journal) {}

    // The events of these names since the last call, each with its values; an empty value is a dash. They are in the
    // order in which they happened: each travels by itself, and one may overtake another.
    Events take(const std::vector<std::string>& names);

private:
    const outside::Journal& journal_;
    std::size_t seen_ = 0;
};
