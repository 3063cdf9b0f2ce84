#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "config/RankRewards.h"

#include <functional>
#include <string>
#include <vector>

class LayoutPart;
class Screen;
namespace engine {
class Json;
class Node;
} // namespace engine

struct LookBookHotRankItemInfo {
    int playerId = 0;
    std::string name;
    int level = 1, score = 0, rank = 0, avatarFrameId = 0;
    ClothesSet outfit;
};

// One of the lookbook's rankings, and the parts of a screen that show it.
struct WeeklyRanking {
    // The members of a reply that hold it.
    struct Keys {
        const char *phase = "phase", *ownScore = "hotnum", *ownRank = "hotrank", *players = "hotplayers";
    };
    static WeeklyRanking read(const engine::Json& reply, const Keys& keys);

    int phase = 0, ownScore = 0;
    std::string ownRank;                          // "3", a share like "20%", or "100%" for none
    std::vector<LookBookHotRankItemInfo> players; // the best first; equals share their rank

    // "selfrank_line_layer", which is hidden without a rank.
    void showOwnLine(Screen& screen) const;
    // In these nodes of a line, which is hidden without a rank. The last one says that she has no points.
    void showOwnRank(const LayoutPart& line, const char* medal, const char* number, const char* unranked) const;
    // Copies of "rank_line_layer" in a list that fills the area. A tap on another player's head is passed on.
    engine::Node* putRows(Screen& screen, engine::Node* area, std::function<void(int playerId)> onVisit) const;

    // What these rows promise: copies of "rank_layer" in the area.
    struct RewardTable {
        rank_rewards::Keys rewards;
        const char *area = "rank_rules_rect", *digit = "ranking_num_img", *share = "rank_attending_label";
        bool ranksByKey = false; // single ranks count from the first key, whatever their rows call them
        std::function<void(int itemId)> onItem = {};
    };
    static void putRewards(Screen& screen, const RewardTable& table);
};
