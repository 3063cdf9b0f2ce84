#pragma once

#include "events/ActivityRecords.h"
#include "events/contests/ContestPlayer.h"
#include "framework/Singleton.h"

#include <functional>
#include <map>
#include <optional>
#include <vector>

namespace engine {
class Json;
} // namespace engine
class PBase;
class ReplyCallback;
struct ActivityTemplate;

// What the player has in the timed events, beside the progress that ActivityData counts, and what they ask of the
// server. A save fills it, and leaves alone what only requests bring: the page that has asked may be open. A refused
// request shows an error tip and changes nothing; one that was granted ends in an event of its own, which views listen
// to.
class ActivityModel : public AccountModel<ActivityModel> {
public:
    // The season in which the list of events has a page of its own.
    static bool isInSpecialActivity();

    using ItemCounts = std::map<int, int>; // by item id

    // --- claims (ActivityModelRewards.cpp) ---

    // Books the reward, shows it and tells analytics. "EVENT_GETACTIVITYREWARD"
    static void sendGetActivityRewardReq(const ActivityTemplate& event, int rewardId);

    // Whether the number of things that the player has made reaches a reward that is still there.
    // Nothing in the game calls this.
    static bool isCanClaimAward(const ActivityTemplate& event);

    // --- the go buttons of tasks (ActivityModelJumps.cpp) ---

    static bool needJumpTask(int taskType);
    // `param` is the task's own: the item, for one that asks for an item.
    static void jumpTask(int taskType, PBase* scene, const std::string& param = {});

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

    // "EVENT_GETORDERINFO"
    void sendGetOrderInfo(int activityId);
    void sendByOrderTimes(int activityId, int num);
    // When clothes that were put aside are gone, all are taken back instead: "EVENT_REFRESH_ORDERITEM".
    void sendSubmitOrder(int activityId);
    // "EVENT_REFRESH_ORDER_ANI"; after a claim when its rewards have been looked at.
    void sendRefreshOrder(int activityId);
    void sendAbandonOrder(int activityId);
    void sendGetOrderAward(int activityId);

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
    std::vector<GuessScoreRank> campRankList;

    // Null for a player who hasn't fought yet.
    void initCampFightData(const engine::Json* status);
    int getCampFightScore(int camp) const;
    int getAllCampFightScore() const;
    // The last hours only show the result.
    static bool isCloseCampFight(const ActivityTemplate& event);
    bool canClaimCampFightAward(const ActivityTemplate& event) const;

    // NoCamp lets the server draw. "EVENT_CHOOSE_CAMP", once the reward for that has been looked at.
    void sendChooseCamp(int activityId, int camp);
    // "EVENT_CAMP_FIGHT_INFO"
    void sendGetCampFightInfo(int activityId);
    // "EVENT_CAMP_FIGHT_RANK" with the camp as an int
    void sendGetCampFightRank(int activityId, int camp);
    // "EVENT_CAMP_RCV_REWARD"
    void sendGetCampAward(int activityId);
    // "EVENT_CAMP_EXCHANGE_SCORE"
    void sendExchangeScore(int activityId, const ItemCounts& items);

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

    // Own and everybody's contributions go to ActivityData. "EVENT_GET_BARGAIN_INFO"
    static void sendGetBargainInfo(int activityId);

    // --- the recycle shop, by event (ActivityModelRecycling.cpp) ---

    using RecycleOffers = std::map<int, RecycleShopItemData>; // by item
    std::map<int, RecycleOffers> recycleShopItemMap;
    std::map<int, RecycleShopData> recycleShopDataMap;

    // Null before the server has been asked.
    const RecycleShopData* getRecycleShopData(int activityId) const;
    RecycleOffers getRecycleShopItemData(int activityId) const;
    int getRecycleShopLimitTimes(int activityId, int itemId) const;
    void addRecycleShopLimitTimes(int activityId, int itemId, int amount);
    // Its events carry the activity id as an int. "EVENT_GETITEMRECYCLE"
    void sendGetRecycleShopData(int activityId);
    // "EVENT_ITEMRECYCLEREFRESH" or "EVENT_ITEMRECYCLEREFRESH_ERROR"
    void sendRefreshRecycleShop(int activityId, int type);
    // "EVENT_ITEMRECYCLELUCKY"
    void sendSetRecycleShopLuckyOutfit(int activityId, int outfitId);
    // An item stands in the list as often as it is wanted. The caller books the reply and shows a refusal.
    static void sendBuyRecycleShopItem(const std::vector<int>& itemIds, ReplyCallback reply, int activityId);

    // --- dyeing, recipes, treasures and the nine-grid (ActivityModelDraws.cpp) ---

    int dyeUnlockMarker = 0; // the last colour that the page has found unlocked

    // How many of the event's colours the player has ever had.
    static int getDyeingNum(int activityId);
    // A piece or an outfit; the other is 0. "EVENT_BUY_ITEM_LIMITDYEING" with the item as an int
    static void sendBuyItemByLimitDyeing(int activityId, int itemId, int outfitId);

    // Whether the player owns all recipes of the event; and whether she can make one that she hasn't made yet.
    static bool isClaimRecipe(int activityId);
    static bool isCanDesign(int activityId);
    // "EVENT_LIMITCLOTHINGNEW_CLAIMRECIPE" with a std::vector<ItemCount>, which the page shows
    static void sendClaimAllRecipe(int activityId);

    // "EVENT_FINDTREATURE_REFRISH_SUCCESS" or "EVENT_FINDTREATURE_REFRISH_ERROR"
    static void sendRefreshTreatureReq(int activityId, int diamonds);
    // Boards are those of LatticeConfig, cells count from 0. "EVENT_JIUGONGGE_OPEN" with the cell as an int
    static void sendJiugonggeOpen(int activityId, int lattice, int cell);

    // "EVENT_GET_ITEM_LIMITDYEING" with the reward's id as an int
    // Nothing in the game calls this.
    static void sendGetItemByLimitDyeing(int activityId, int rewardId);

    // --- contests in events (ActivityModelContests.cpp) ---

    std::vector<int> usedDressList; // worn in entries to contests while a competition event runs

    std::vector<CompetitionEventRank> competitionRankList, competitionFriendRankList;
    std::optional<CompetitionEventRank> competitionSelfRank;

    void clearCompetitionRankList();
    void addUsedDress(int itemId) { usedDressList.push_back(itemId); }
    bool isUsedDress(int itemId) const;

    // In the last phase only contests that began before it count.
    enum class CompetitionPhase : int { NotStarted = 0, Over = 1, Running = 2, Counting = 3, Closing = 4 };
    static CompetitionPhase getCompetitionEventState(int activityId);
    // An event to which this contest counts (0: one that begins now); 0 for none.
    static int getOpenCompetitionEvent(int contestId);

    // "EVENT_COMPETITIONEVENT_GETRANK" with the event as an int
    void sendGetCompetitionRankInfo(int activityId);
    // "EVENT_COMPETITIONEVENT_GETAWARD" with the same
    void sendGetCompetitionReward(int activityId);
    // "1st", "22nd", "1,000th"
    static std::string numTransformRank(int rank);

    // Nothing in the game calls this.
    void initCompetitionData();

    // --- guessing which of two outfits has scored more (ActivityModelGuesses.cpp) ---

    int guessVoteNum = 0; // attempts left
    int guessDailyBuyTime = 0;
    int guessCompetitionId = 0; // in which the pair has met
    std::optional<ContestPlayer> guessPlayerA, guessPlayerB;
    std::optional<GuessScoreVoteResult> guessVoteResult; // of the last guess
    std::vector<GuessScoreRank> guessRankList;
    std::optional<GuessScoreRank> guessMyRank;

    void clearGuessScoreRankList() { guessRankList.clear(); }
    void dailyUpdateGuessScore();
    static std::vector<ItemCount> getGuessScoreRankAwardList(const std::string& rankText);
    // "EVENT_GUESSSCORE_GETPLAYERS"
    void sendGuessScoreGetPlayers();
    // Side 1 is the first of the pair. The next pair comes with the answer. "EVENT_GUESSSCORE_VOTE"
    void sendGuessScoreVote(int side, int activityId);
    // "EVENT_GUESSSCORE_BUYTIMES"
    void sendGuessScoreBuyTimes(int number, int activityId);
    // "EVENT_GUESSSCORE_GETRANK"
    void sendGuessScoreGetRank(int activityId);

    // The attempts stay.
    // Nothing in the game calls this.
    void initGuessScoreData();

    // --- the grid of nine tasks (ActivityModelTaskGrid.cpp) ---

    int task9BoxRefreshCount = 0; // new grids bought today
    int task9BoxGrandStatus = 0;  // 1: the grand reward can be claimed

    void initTask9BoxData() { task9BoxRefreshCount = 0; }
    // When all rows and columns are claimed, or there is no grid yet.
    static bool canRefreshTask9Box(int activityId);
    // The next nine tasks. "EVENT_TASK9BOX_REFRESHCD"
    void refreshTask9Box(int activityId);
    // The same for diamonds; `buyId` is the row of StepChargeTemplate.
    void sendRefreshTask9BoxCd(int activityId, int buyId);

    // --- the review of the year (ActivityModelReview.cpp) ---

    std::optional<AnniversaryReviewData> anniversaryReviewData;
    int anniversaryStatus = 0; // 1: all its rewards are claimed

    // Without the busy cover. "EVENT_ANNIVERSARY"
    void sendGetExperienceReviewInfo(int activityId);
    // The type is the page. "EVENT_RECEIVE_ANNIVERSARY"
    void sendGetExperienceReviewAward(int activityId, int type);

    // --- other events ---

    int recallBuyEndTime = 0; // of the offer for players who are back

private:
    // False, and the former pair stays, unless the reply names both.
    bool takeGuessPair(const engine::Json& reply);
};
