#pragma once

#include <vector>

struct RankRewardTemplate;

// Which rows of RankRewardTemplate belong to which ranking.
namespace rank_rewards {

struct Keys {
    int first = 0, last = 0;
};
constexpr Keys Popularity{100, 199}, Sponsors{200, 299}, Guessing{300, 399}, Competition{400, 499};
constexpr Keys BrightCamp{650, 659}, DarkCamp{670, 679};
constexpr int WinningCamp = 601; // for each of its helpers

// Those that are there, by key.
std::vector<const RankRewardTemplate*> rowsOf(Keys keys);

} // namespace rank_rewards
