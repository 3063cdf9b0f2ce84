#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "config/ItemCount.h"

#include <map>
#include <string>
#include <vector>

// What the server tells of single events. ActivityModel keeps these records.

// The order that the player holds in the event of limited orders.
struct LimitOrderInfo {
    enum Status : int { Drawn = 0, Running = 1, Finished = 2 };

    int orderId = 0;     // 0 for none
    int orderTaskId = 0; // its row in LimitOrderTemplate
    int finishTime = 0;  // of one that runs
    int next = 0;        // orders that are left
    int status = Drawn;
    int refreshNum = 0; // exchanged today
    int buyNum = 0;     // attempts that were bought
    int expireTime = 0; // from then on the server has another one
};

// The player's year in figures. Four of its pages have a reward.
struct AnniversaryReviewData {
    enum Page : int { Clothes = 1, Contests = 2, Friends = 3, Days = 4 };
    struct Reward {
        ItemCount item;
        bool isClaimed = false;
    };

    std::string createTime;
    int day = 0;
    int itemTotal = 0, fourStarCount = 0, fiveStarCount = 0, sixStarCount = 0;
    int contestTotal = 0, maxScore = 0;
    std::string maxScoreTime, maxScoreTheme;
    int fiveScoreCount = 0, fourPointFiveCount = 0, fourScoreCount = 0;
    int friendTotal = 0;
    std::string friendTime;
    int lookBookTotal = 0;
    std::map<int, Reward> rewards; // by page
};

struct RecycleShopItemData {
    int itemId = 0;
    int price = 0;
    int limitSale = 0;  // shown as its discount
    int limitTimes = 0; // how often the player has bought it
};

struct RecycleShopData {
    int luckyOutfitId = 0; // 0 while none is chosen
    int refreshTime = 0;   // when other offers come
    std::vector<int> luckyOutfits;
};

struct CompetitionEventRank {
    int playerId = 0;
    int score = 0;
    std::string rankString; // as the server writes it for players
    int rank = 0;
    std::string playerName;
    int avatarFrameId = 0;
    ClothesSet clothesSet;
    int status = 0; // of the player's own row: 1 when its reward is claimed
};

// A row in the rankings of the score guess and of the camps.
struct GuessScoreRank {
    int playerId = 0;
    int rank = 0; // equal scores share one
    std::string playerName;
    int score = 0;
    std::string rankText; // of the player's own row
};

struct GuessScoreVoteResult {
    bool correct = false;
    int scoreA = 0, scoreB = 0;
    int rewardCount = 0;
    int totalScore = 0;
    int rewardItemId = 0;
};
