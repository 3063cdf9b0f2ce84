#pragma once

#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "config/ItemCount.h"
#include "framework/Singleton.h"

#include <map>
#include <vector>

namespace engine {
class Json;
}
struct LimitTaskTemplate;

// An offer that is open: a task with a reward, or a package for sale.
struct LimitTaskData {
    enum Kind : int { Task = 1, Package = 2 };

    int id = 0;
    int endTime = 0; // of the server
    int taskType = Task;
    int para1 = 0; // the kind of task, or the package
    int para2 = 0; // what it takes: an amount, or a level
    int progress = 0;
    int target = 0;
    bool done = false; // claimed or bought

    bool isReached() const { return progress >= target; }
    // Such a task wants a certain level, once.
    bool wantsLevel() const { return para1 == TaskType::Level || para1 == TaskType::PerfectLevel; }
};

// Offers that the first clear of a level opens for some minutes. "EVENT_GETLIMITTASKREWARD" says which of them (an int)
// was opened, bought or claimed.
class LimitTaskModel : public AccountModel<LimitTaskModel> {
public:
    // "limit_task" of the save, which may be missing.
    void praseTask(const engine::Json& offers);
    void checkOpenTask(int levelId);

    void addTaskPlane(GameTaskType type, int value);
    void onBuyPackage(int packageId);

    // Forgets what is over or done. The latest end of the others, 0 when there are none.
    int hasLimitTask();
    // Whether there is a reward to claim, or a package to buy.
    bool canGetAward() const;
    // The offer that this level has opened, and the task that it has completed; 0 for none.
    int getNewTask(int levelId) const;
    int getCompleteTask(int levelId) const;
    // By id, as of the last hasLimitTask().
    const std::map<int, LimitTaskData>& offers() const { return tasks_; }
    // Null when it isn't open.
    const LimitTaskData* getTaskById(int id) const;
    static std::vector<ItemCount> getTaskAwards(int taskId);

    // The rewards are shown by the scene.
    void sendGetTaskRewardReq(int taskId);

private:
    void open(const LimitTaskTemplate& row, int endTime, int progress);
    void onGetTaskReward(int taskId);

    std::map<int, LimitTaskData> tasks_;
};
