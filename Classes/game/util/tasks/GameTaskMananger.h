#pragma once

#include "engine/core/Object.h"

#include <map>
#include <string>

// A task that counts towards a target.
class GameTaskBase : public engine::Object {
public:
    int progress = 0;
    int target = 0;
    std::string param;
    int taskId = 0;
    std::string taskName, taskDesc;
    int rewardId = 0, rewardNum = 0;
    int state = 0; // 0 while it is open
    int taskType = 0;
    int nextTaskId = 0; // in its chain, 0 for the last one
    int chainId = 0;

    // Nothing in the game calls these.
    virtual void addPlane(int amount) { progress += amount; }
    virtual void resert() { progress = state = 0; }
    virtual void claimedReward() {}
    bool isDoneTask() const { return (state >= 1 && state <= 3) || progress >= target; }
};

// One of a chain, each of which opens the next.
class ChainTask : public GameTaskBase {
public:
    bool init() { return true; }
};

enum class GameTaskSystem : int { Achievements = 0 };

// The chains of achievements, as tasks by their id.
class GameTaskMananger {
public:
    std::map<GameTaskSystem, engine::ObjectMap<int, GameTaskBase>> tasks;

    void initWithConfig();
};
