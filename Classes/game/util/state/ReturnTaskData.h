#pragma once

#include "engine/data/Value.h"

#include <map>
#include <string>

struct ReturnTask {
    int taskId = 0; // day x 100 + number
    int taskType = 0;
    engine::Value condition;
    int target = 0;
    int progress = 0;
    bool claimed = false;
    std::string title;
    int rewardId = 0, rewardNum = 0;
};

// The five days that welcome back a player who was away.
class ReturnTaskData {
public:
    bool open = false;
    std::map<int, int> checkInStates; // by day: 0 while the gift isn't taken
    int startTime = 0;
    std::map<int, ReturnTask> tasks;

    // From the table. What is known of the check-in days stays.
    void buildTasks();

    int getCurDay() const;
    // Closes it when its days are over.
    bool isOpen();
    // Seconds, negative afterwards.
    int getEndDateCD() const;
    void addReturnTaskPlane(int taskType, int amount, const engine::ValueList& values);
};
