#pragma once

#include "Classes/game/util/state/Singleton.h"

#include <map>
#include <optional>
#include <vector>

namespace engine {
class Json;
} // namespace engine
struct ActivityTemplate;

// The order that the player holds in the event of limited orders.
struct LimitOrderInfo {
    enum Status : int { Drawn = 0, Running = 1, Finished = 2 };

    int orderId = 0;     // 0 for none
    int orderTaskId = 0; // its row in LimitOrderTemplate
    int finishTime = 0;  // of one that runs
    int next = 0;
    int status = Drawn;
    int refreshNum = 0; // exchanged today
    int buyNum = 0;     // attempts that were bought
    int expireTime = 0; // from then on the server has another one
};

// What the player has in the timed events, beside the progress that ActivityData counts, and what they ask of the
// server. The save fills it. A refused request shows an error tip and changes nothing; one that was granted ends in an
// event of its own, which views listen to.
class ActivityModel : public AccountModel<ActivityModel> {
public:
    // The season in which the list of events has a page of its own.
    static bool isInSpecialActivity();

    using ItemCounts = std::map<int, int>; // by item id

    // --- limited orders (ActivityModelOrders.cpp) ---

    std::optional<LimitOrderInfo> limitOrderInfo;
    // The clothes put aside for each of the order's requirements, 1 to 3.
    std::map<int, ItemCounts> orderItemMap;

    // Null changes nothing. Another order needs other clothes.
    void initOderData(const engine::Json* order);
    int getOrderItemCount(int slot) const;
    ItemCounts getOrderItemMap(int slot) const;
    void setOrderItemMap(int slot, const ItemCounts& items) { orderItemMap[slot] = items; }
    // Takes everything back when the player doesn't own as much any more.
    void checkOrderItemMap();
    int getOtherUsedItemCount(int itemId, int slot) const;
    int getUsedItemCount(int itemId, int slot) const;

    // --- event chapters: their levels share one count of attempts (ActivityModelChapters.cpp) ---

    int chapterLastNum = 0; // that are left
    int chapterBuyNum = 0;  // purchases today

    // "EVENT_BUY_AC_CD"
    void sendChapterBuyTimes(int activityId);
    // A new day. More than the day's allowance stays.
    void initChapterCount();

    // --- camps (ActivityModelCamps.cpp) ---

    enum Camp : int { NoCamp = 0, Bright = 1, Dark = 2 };
    int selectedCamp = NoCamp;
    std::map<int, int> campScoreMap;
    int campContribution = 0; // the player's own
    int campAwardStatus = 0;  // 1: claimed

    // Null for a player who hasn't fought yet.
    void initCampFightData(const engine::Json* status);
    int getCampFightScore(int camp) const;
    int getAllCampFightScore() const;
    // The last hours only show the result.
    static bool isCloseCampFight(const ActivityTemplate& event);
    bool canClaimCampFightAward(const ActivityTemplate& event) const;

    // --- shops (ActivityModelShops.cpp) ---

    // What was bought in the shops whose goods are limited, by event.
    std::map<int, ItemCounts> limitShopLimitTimesMap;

    void initLimitShopData(const engine::Json& purchases);
    int getLimitShopLimitTimes(int activityId, int itemId) const;
    void addLimitShopLimitTimes(int activityId, int itemId, int amount);

    // The packages of which an event gives only one, by package.
    enum ChooseStatus : int { NotChosen = 0, ChosenForFree = 1, Bought = 2 };
    std::map<int, int> chooseMap;

    void clearChooseMap() { chooseMap.clear(); }
    void setChooseStatus(int package, int status) { chooseMap[package] = status; }
    int getChooseStatus(int package) const;
    bool canClaimChoose(int activityId) const;
    // "EVENT_CHOOSE_CLAIM_PKG"
    void sendClaimChoosePkg(int activityId, int package);

    // --- contests in events (ActivityModelContests.cpp) ---

    std::vector<int> usedDressList; // worn in entries to contests while a competition event runs

    void initCompetitionData() { usedDressList.clear(); }
    void addUsedDress(int itemId) { usedDressList.push_back(itemId); }
    bool isUsedDress(int itemId) const;

    // In the last phase only contests that began before it count.
    enum class CompetitionPhase : int { NotStarted = 0, Over = 1, Running = 2, Counting = 3, Closing = 4 };
    static CompetitionPhase getCompetitionEventState(int activityId);
    // An event to which this contest counts (0: one that begins now); 0 for none.
    static int getOpenCompetitionEvent(int contestId);

    // Guessing which of two outfits has scored more.
    int guessVoteNum = 0; // attempts left
    int guessDailyBuyTime = 0;

    void dailyUpdateGuessScore();

    // --- the grid of nine tasks (ActivityModelTaskGrid.cpp) ---

    int task9BoxRefreshCount = 0; // new grids bought today
    int task9BoxGrandStatus = 0;  // 1: the grand reward can be claimed

    void initTask9BoxData() { task9BoxRefreshCount = 0; }
    // When all rows and columns are claimed, or there is no grid yet.
    static bool canRefreshTask9Box(int activityId);
    // The next nine tasks. "EVENT_TASK9BOX_REFRESHCD"
    void refreshTask9Box(int activityId);

    // --- other events ---

    int anniversaryStatus = 0; // 1: all rewards of the review are claimed
    int recallBuyEndTime = 0;  // of the offer for players who are back
};
