#pragma once

#include "Classes/game/util/state/ReturnTaskData.h"
#include "config/ItemCount.h"

#include <map>
#include <string>
#include <vector>

struct FindTreasureActivityData {
    struct Treasure {
        bool claimed = false;
        int packId = 0;
        int position = 0;
    };
    int chapterId = 0;
    std::vector<Treasure> treasures;
    int cdTime = 0; // when the wait ends
    int activityId = 0;
    int luckValue = 0;
    int luckDropFlag = 0;

    void setActivityRewardClaimd(int position);
    // How far the player's luck has come, and whether it has brought the rare treasure.
    int luckPercent() const;
    bool hasRareTreasure() const;
};

struct LimitTimeLotteryActivityData {
    int packId = 0;
    int luckNum = 0;
};

struct LoginRewardActivityData {
    int daily = 0;
    bool flag = false;
};

struct GreetingCardsActivityData {
    int allTime = 0;
    int dailyTime = 0;
};

struct RecalledFriend {
    int userId = 0;
    bool flag = false;
    int level = 0;
    std::string name;
};

// What the player has reached in the timed events, by event id. "Plane" means progress. What is missing counts as 0.
class ActivityData {
public:
    using Planes = std::map<int, int>; // by the event's own keys

    std::map<int, Planes> activityPlanes;
    std::map<int, Planes> activitySelfPlanes;               // the player's own share
    std::map<int, int> fullActivityPlanes;                  // the same in events of the whole server
    std::map<int, std::map<int, int>> activityRewardCounts; // how often each reward was claimed
    std::map<int, FindTreasureActivityData> findTreasureActivityDatas;
    // The event in which players share a code and enter another's.
    int shareCodeActivityId = 0;
    std::string shareCodeUserName;
    int shareCodeUserLevel = 1;
    bool shareCodeReceiveRewarded = false;
    bool shareCodeShared = false;
    bool shareCodeShareRewarded = false;
    int recalledFriendCount = 0;
    std::vector<RecalledFriend> recalledFriends;
    std::map<int, LimitTimeLotteryActivityData> limitTimeLotteryActivityDatas;
    std::map<int, LoginRewardActivityData> loginRewardActivityDatas;
    std::map<int, GreetingCardsActivityData> greetingCardsActivityDatas;
    std::map<int, std::vector<ItemCount>> jiugonggeMap; // the cells of each nine-grid; item 0: not collected yet
    std::map<int, bool> jiugonggeUnlock;

    // --- progress. Nothing is added that is negative, or belongs to a negative key ---

    int getActivityPlane(int act, int key) const;
    void setActivityPlane(int act, int value, int key);
    void addActivityPlane(int act, int amount, int key);
    Planes getActivityPlaneMap(int act) const;
    void clearActivityPlaneMap(int act);

    // Only values above 0.
    int getActivitySelfPlane(int act, int key) const;
    void setActivitySelfPlane(int act, int value, int key);
    void addActivitySelfPlane(int act, int amount, int key);
    // How many keys have progress.
    int getActivitySelfTotal(int act) const;

    int getFullActivityPlane(int act) const;
    void setFullActivityPlane(int act, int value) { fullActivityPlanes[act] = value; }

    // Nothing in the game calls this.
    void addFullActivityPlane(int act, int amount);

    // --- rewards ---

    int getRewardClaimCount(int act, int index) const;
    bool isClaimActivityReward(int act, int index) const { return getRewardClaimCount(act, index) > 0; }
    void setActivityRewardCount(int act, int index, int count) { activityRewardCounts[act][index] = count; }
    void changeActivityRewardCount(int act, int index, int delta);
    // The index after the last one claimed; 0 for an event that isn't known.
    int getClaimedRewardMaxIdx(int act) const;

    // --- single events; created when they aren't there ---

    FindTreasureActivityData& getFindTreasureActivityData(int act) { return findTreasureActivityDatas[act]; }
    void setFindTreasureActivityData(int act, FindTreasureActivityData data);
    LimitTimeLotteryActivityData& getLimitTimeLotteryActivityData(int act)
    {
        return limitTimeLotteryActivityDatas[act];
    }
    LoginRewardActivityData& getLoginRewardActivityData(int act) { return loginRewardActivityDatas[act]; }
    GreetingCardsActivityData& getGreetingCardsActivityData(int act) { return greetingCardsActivityDatas[act]; }
    // Three cards a day count.
    void onAddGreetingCardActivityPlane();
    ReturnTaskData& getReturnTaskData();

    // Nothing in the game calls this.
    FindTreasureActivityData& getFindTreasureActivityDataByChapterId(int chapter);

    // --- the nine-grid: one grid after the other opens when all its items are found ---

    void initJiugonggeMap();
    std::vector<ItemCount>& getJiugonggeData(int lattice) { return jiugonggeMap[lattice]; }
    void setJiugonggeData(int lattice, int index, ItemCount item);
    int getJiugonggeCollectedNum(int lattice) const;
    int getJiugonggeCollectedTotleNum(int lattice) const;
    void checkUnlock(int lattice);
    bool isJiugonggeUnlock(int lattice) const;

    // For a new save, and for a player who leaves.
    void clear() { *this = {}; }

    // Nothing in the game calls these.
    std::map<int, std::vector<ItemCount>>& getJiugonggeMap() { return jiugonggeMap; }
    bool isJiugonggeAllColltected(int act) const;

private:
    ReturnTaskData returnTaskData_;
    bool returnTaskLoaded_ = false;
};
