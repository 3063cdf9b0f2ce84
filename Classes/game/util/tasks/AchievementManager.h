#pragma once

#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "framework/Singleton.h"

#include <map>
#include <vector>

enum class AchievementState : int {
    InProgress = 0,
    NewlyDone = 1, // the player hasn't been congratulated yet
    Done = 2,
    Finished = 4, // the reward of the last step is claimed, too
};

// A climb: one step after the other counts the same kind of task, and each has its target and its reward.
struct AchievementObj {
    int id = 0; // of the present step
    int progress = 0;
    int target = 0;
    AchievementState state = AchievementState::InProgress;
    GameTaskType type = 0;

    bool planeIsDone() const { return progress >= target; }
    bool isDone() const { return state == AchievementState::NewlyDone || state == AchievementState::Done; }

    enum Status : int { Open = 0, Claimable = 1, AllClaimed = 2 };
    // As players see it.
    Status getStatus() const;
};

// The achievements of the player: one climb for each kind of task that the table names. They are built anew from each
// save; from then on they count by themselves.
class AchievementManager : public AccountModel<AchievementManager> {
public:
    using Ids = std::vector<int>; // of steps

    // --- the save ---

    // Begins anew behind the steps whose rewards were received, and counts what the player has. The ids of a climb
    // come in ascending order.
    void restoreDataAndSetDataByServer(const Ids& received);
    // What the server takes for done, whatever is counted here.
    void setEnforceCompleted(Ids ids) { enforceCompleted_ = std::move(ids); }
    bool isEnforceCompleted(int id) const;

    // --- progress ---

    void addAchievementPlane(GameTaskType type, int amount);
    // By task type.
    const std::map<GameTaskType, AchievementObj>& achievements() const { return records_; }
    // Null when there is none, or when the climb stands on another step.
    AchievementObj* getAchievementObjByType(GameTaskType type);
    AchievementObj* getAchievementObjById(int id);

    // --- congratulations ---

    // All steps that were reached and not celebrated yet.
    Ids getAllCanShowAchievement() const;
    void updateAchievementStateNewDoneToDone(int id);
    bool isShowed(int id) const;

    // --- rewards ---

    bool isHaveCanRewardAchievementTask() const;
    // Everything that one claim brings: rewards may complete further steps.
    Ids getAllCanReceiveAchievements() const;
    // The server has given these rewards.
    void setAchievementsGeted(const Ids& ids);

private:
    using Records = std::map<GameTaskType, AchievementObj>;

    void initAllAchievement();
    void initPlaneByPlayerData();
    void count(AchievementObj& record, int amount) const;
    void setAchievementToNext(AchievementObj& record) const;
    AchievementState doneState(int id) const;
    void countReward(Records& records, int id) const;

    Records records_;
    Ids showed_;
    Ids enforceCompleted_;
};
