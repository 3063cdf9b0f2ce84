#pragma once

#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "framework/Singleton.h"

#include <functional>
#include <map>
#include <vector>

// The seven-day goals: a week in which each day brings new ones. Their event begins with the first clear of a level,
// and the goals of all days up to the present one count by themselves. When one is done the server hears of it; the
// player then claims its reward. A day whose goals are all claimed has a reward of its own.
//
// Goals are known by day x 100 + number, a day's reward by day x 100.
class DailyGoalTaskManager : public AccountModel<DailyGoalTaskManager> {
public:
    using Ids = std::vector<int>;
    static constexpr int LastDay = 7;

    struct Task {
        enum State : int {
            InProgress = 0,
            Done = 1,
            Claimed = 2,
            Reported = 3, // done, and the server hasn't answered yet
        };
        int taskId = 0;
        GameTaskType type = 0;
        int target = 0;
        int progress = 0;
        int state = InProgress;
    };

    DailyGoalTaskManager();

    // --- the week ---

    // Looks whether the event runs. Only then anything counts.
    bool isOpen();
    // Seconds since it began and until it ends; 0 before it has begun.
    int getCreatedTime() const;
    int getRemainingTime() const;
    // 1 to 7, and 8 for the time that is left after them.
    int getCurDay() const;
    // Seconds; negative once that day has begun.
    int getTimeUntilDay(int day) const;

    // --- the goals ---

    // From the save's counters and from what the player has.
    void initAllData();
    // Adds what new days bring, or puts everything away when the week is over.
    void refresh();
    // Null for goals of days to come.
    const Task* getTaskById(int id) const;
    static Ids getTaskIdsByDay(int day);
    int getTaskNumByDay(int day) const;
    // As far as the server knows: in progress, done or claimed. Also for the rewards of days.
    int getServerTaskState(int id) const;
    // As far as this device knows.
    int getTaskState(int id) const;

    void addTaskPlane(GameTaskType type, int amount);
    // Whom she has asked may be a friend by now, which only the list of friends tells.
    void followFriendCount();
    // Those in progress.
    Ids getExecuteTaskByType(GameTaskType type) const;

    // Tells the server what is done; a day's reward goes with its day.
    void onSetDailyGoalDoneReq(const Ids& taskIds, const Ids& days, std::function<void(int code)> onReply = {});
    // Answers 0 once the server knows that this goal or day is done; tells it if need be.
    void confirmDone(int id, std::function<void(int code)> onKnown);

    // --- rewards that wait ---

    Ids getCanRewardTaskByDay(int day) const;
    int cheakAllTaskStatusAndGetCanGetRewardCount() const;
    // How many of a day's goals are claimed, and whether all are.
    int getOnedayGetRewardTaskCount(int day) const;
    bool validateTaskAllGetedByDay(int day) const { return getOnedayGetRewardTaskCount(day) == getTaskNumByDay(day); }
    // The server has given this reward. With a day's last goal the day is reported as done.
    void setClaimed(int id);

private:
    void addNewTasks();
    void initData(Task& task);
    void setTaskDonePlan(Task& task, int amount);
    void onSetDailyGoalDoneBack(const Ids& taskIds);

    std::map<int, Task> tasks_;
    bool isOpen_ = false;
};
