#pragma once

#include <string>

// A task of the day or of the week.
struct DailyTaskInfo {
    enum Cycle : int { Daily = 1, Weekly = 2 };
    // Kinds with rules of their own: the daily reward of a monthly card, sharing, and free stamina that can be claimed
    // between two times of the day.
    static constexpr int MonthlyCardType = 49, ShareType = 55, StaminaType = 67;

    int cycleKind = 0;
    int taskId = 0;
    int taskType = 0;
    int target = 0;     // for free stamina its beginning in minutes of the game's day
    std::string param3; // ... and its end
    int packageId = 0;  // the kind of monthly card
    int cycleTime = 0;
    std::string description;
    int rewardId = 0, rewardNum = 0;
    int taskStart = 0; // the level that opens it
    int rank = 0;
    int point = 0; // that it gives
    int progress = 0;
    bool rewardReceived = false;

    // Once open, it stays so.
    bool isOpen();
    bool isFinish();

private:
    bool openCached_ = false;
};
