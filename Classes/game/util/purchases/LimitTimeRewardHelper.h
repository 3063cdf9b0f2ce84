#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Json;
}

// Gifts that a level or an earlier gift hands out, and that can be claimed when some time has passed.
class LimitTimeRewardHelper {
public:
    static bool limitTimeRewardItemIsInTask(int rewardId, int taskId);
    // The name of a picture, without its ending.
    static std::string getLimitTimeRewardAds(int rewardId);

    // --- the player's ---

    static std::vector<int> unclaimed();
    // Seconds until it can be claimed, 0 when it can; none for one that she hasn't, or has claimed.
    static std::optional<int> waitFor(int rewardId);
    // The one that this level has handed out, else the last one that can be claimed; 0 for none.
    static int offerAfterLevel(int taskId);

    // Those that a reply hands out. Gives the last of them, 0 for none.
    static int keepNewOnes(const engine::Json& reply);
    static void markClaimed(int rewardId);
};
