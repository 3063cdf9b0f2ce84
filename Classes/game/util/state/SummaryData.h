#pragma once

#include "Classes/game/util/state/PlayerData.h"

#include <map>
#include <string>

// Showings or draws that are left, and the server time at which more come (0 or less: no wait is running).
struct LotteryDrawInfo {
    int id = 0;
    int freeTimes = 0;
    int cdTime = 0;
};

// The player's counters of the day and other small values, as the save brings them.
class SummaryData {
public:
    std::map<int, LotteryDrawInfo> lotteryDrawInfos;        // by draw type
    std::map<int, LotteryDrawInfo> interstitialInfos;       // by placement
    int shareCount = 0;                                     // today
    int signInRewardId = 0;                                 // the last one taken
    int signInRewardTaken = 0;                              // above 0: today's is taken
    int roomEnterTaskId = 0, roomEnterTime = 0;             // the dressing room that was last entered
    std::map<int, int> taskFreePassTimes, taskBuyPassTimes; // of levels, today
    int friendCount = 0;
    std::map<int, int> dailyGoalVoteCounts, dailyGoalTaskCounts; // by goal key
    // By task of the seven-day goals: 0 done, other values reward taken. Others aren't done.
    std::map<int, int> dailyGoalTaskStates;
    int nicknameEditCount = 0;
    std::string countryCode;
    std::map<int, bool> interstitialCountryEnabled; // by placement
    int freePassSystemTime = 0, freePassPeriod = 0, freePassCd = 0;
    AdsDrawStatus adsDrawStatus;
    int spinDropId = 0; // what the prize wheel holds
    int gradeFlag = 0;
    int iapFlag = 0;
    int treasureHuntTimes = 0;
    int lookbookModelCount = 0;

    // --- free draws of the lottery ---

    void initLotteryFreeTimes(int drawType, int freeTimes, int cdTime);
    // New ones come when the wait is over.
    int getLotteryFreeTimes(int drawType);
    int getLotteryAllFreeTimes();

    // Nothing in the game calls these.
    void setLotteryCD(int drawType, int cdTime) { lotteryDrawInfos[drawType].cdTime = cdTime; }
    // What is left afterwards.
    int decreaseLotteryFreeTimes(int drawType);

    // --- full-screen advertisements ---

    void initInterstitialTimes();
    void setInterstitialTimes(int placement, int times, int cdTime);
    void setCountryCode(const std::string& code);

    // Nothing in the game calls these.
    LotteryDrawInfo& getInterstitialTimes(int placement) { return interstitialInfos[placement]; }
    void reduceInterstitialTimes(int placement);
    // This game shows none.
    bool isInterstitialEnabled(int) const { return false; }

    // --- the rest ---

    void setSignInRewardInfo(int id, int taken);
    bool isSignInRewardAvail() const;

    // The day's passes of all levels.
    void refreshTaskData();
    // Those of event levels are the event model's, who has one count for all.
    int getTaskFreePassTimes(int taskId) const;

    void setDailyGoalVotoCount(int key, int count) { dailyGoalVoteCounts[key] = count; }
    int getDailyGoalVotoCount(int key) const;
    void setDailyGoalTaskCount(int key, int count) { dailyGoalTaskCounts[key] = count; }
    int getDailyGoalTaskCount(int key) const;

    // A new day that began at this time.
    void startDay(int time);
    // For a player who leaves.
    void clear() { *this = {}; }
};
