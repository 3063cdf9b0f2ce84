// Tasks of the day and of the week, and the rewards for their points.

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityHelper.h"

using namespace engine;

namespace {

using Tasks = std::map<int, DailyTaskInfo>;
using Points = std::map<int, int>;

// One template serves both tables because their rows share these column names. The package and the
// cycle time aren't among them; initDailyTaskMaps adds those for daily tasks.
template <class Row>
DailyTaskInfo taskOf(const Row& row, DailyTaskInfo::Cycle cycle)
{
    DailyTaskInfo task;
    task.cycleKind = cycle;
    task.taskId = row.id();
    task.taskType = GameTaskUtils::stringTypeToGameTaskType(row.Para1);
    task.target = leadingInt(row.Para2);
    task.param3 = row.Para3;
    task.description = row.Description;
    task.rewardId = row.RewardId;
    task.rewardNum = row.RewardNum;
    task.taskStart = row.TaskStart;
    task.rank = row.rank;
    task.point = row.Point;
    return task;
}

// One table holds the milestones of both cycles, told apart by their type. Each gets an entry from
// the start, because setState ignores ids that have none.
Points milestones(DailyTaskInfo::Cycle cycle)
{
    Points states;
    for (const DailyTaskIntegrateTemplate& row : DailyTaskIntegrateTemplate::all())
        if (row.Type == cycle) states[row.id()] = 0;
    return states;
}

bool cardHasEnded(const DailyTaskInfo& task)
{
    return task.taskType == DailyTaskInfo::MonthlyCardType &&
           !GameManager::getInstance()->monthlyCardData.isOpen(task.packageId);
}

// Calls back for each task that this finishes. A monthly card counts once a day, and what it counts isn't another's.
template <class Finished>
void count(Tasks& tasks, int taskType, int amount, Finished finished)
{
    for (auto& [id, task] : tasks) {
        if (task.taskType != taskType) continue;
        // Taken before the progress changes, so that the callback comes only when the target is
        // crossed. With a target of 3, going from 2 to 3 calls back; going on to 4 doesn't, though
        // the progress still grows.
        const bool wasFinished = task.isFinish();
        if (taskType == DailyTaskInfo::MonthlyCardType && (wasFinished || cardHasEnded(task))) continue;
        task.progress += amount;
        if (!wasFinished && task.isFinish()) finished(id);
    }
}

bool isReceived(const Tasks& tasks, int id)
{
    const DailyTaskInfo* task = lookUp(tasks, id);
    return task && task->rewardReceived;
}

void setState(Points& states, int id, int state)
{
    // Writing through a lookup instead of operator[] keeps unknown ids out of the map.
    if (int* held = lookUp(states, id)) *held = state;
}

// Adds up finished tasks and reached milestones whose rewards weren't taken. Two such tasks, with
// 40 points and milestones at 20 (taken), 30 and 60, make 3. The tasks can't be const, since
// isOpen may fill its cache.
int waitingRewards(Tasks& tasks, const Points& states, int points)
{
    const auto waits = [](auto& entry) {
        DailyTaskInfo& task = entry.second;
        return !task.rewardReceived && !cardHasEnded(task) && task.isOpen() && task.isFinish();
    };
    const auto isReached = [&](const auto& entry) {
        const DailyTaskIntegrateTemplate* row = DailyTaskIntegrateTemplate::find(entry.first);
        return entry.second != 1 && row && points >= row->Point;
    };
    return static_cast<int>(std::ranges::count_if(tasks, waits) + std::ranges::count_if(states, isReached));
}

} // namespace

bool DailyTaskInfo::isOpen()
{
    // Only a yes is remembered. A closed task is checked anew on each call, so it opens as soon as
    // its starting level is passed, and then stays open until the maps are built again.
    if (!openCached_) openCached_ = GameManager::getInstance()->isPassChapterTask(taskStart);
    return openCached_;
}

bool DailyTaskInfo::isFinish()
{
    // Stamina tasks go by the clock and not by progress: target and param3 are minutes since the
    // last daily update, both ends included. A target of 720 with "840" is finished from second
    // 43200 to 50400 and unfinished again afterwards.
    if (taskType != StaminaType) return progress >= target;
    const int time = ScheduleManager::getServerTime() - ScheduleManager::getInstance()->getPrevDailyUpdateTime();
    return isOpen() && time >= target * 60 && time <= leadingInt(param3) * 60;
}

void GameManager::initDailyTaskMaps()
{
    // Progress and received flags go with the old entries, so whatever was known of them has to be
    // filled in after this call.
    dailyTasks.clear();
    for (const DailyTaskTemplate& row : DailyTaskTemplate::all()) {
        // This is a reference to the entry in the map; with a copy, the two fields set below would
        // be lost.
        DailyTaskInfo& task = dailyTasks[row.id()] = taskOf(row, DailyTaskInfo::Daily);
        task.packageId = row.PackageID;
        task.cycleTime = row.CycleTime;
    }
    // Released only after the loop, which still reads the rows.
    DailyTaskTemplate::Release();
}

void GameManager::initWeeklyTaskMaps()
{
    weeklyTasks.clear();
    for (const WeekTaskTemplate& row : WeekTaskTemplate::all())
        weeklyTasks[row.id()] = taskOf(row, DailyTaskInfo::Weekly);
    WeekTaskTemplate::Release();
}

void GameManager::initDailyTaskPointMaps()
{
    // Points and milestone states are reset together: old points with fresh states would offer
    // rewards again that were already taken.
    dailyTaskPoints = 0;
    dailyTaskPointStatus = milestones(DailyTaskInfo::Daily);
}

void GameManager::initWeeklyTaskPointMaps()
{
    weeklyTaskPoints = 0;
    weeklyTaskPointStatus = milestones(DailyTaskInfo::Weekly);
}

void GameManager::changeDailyTaskProgress(int taskType, int amount)
{
    constexpr int taskIsDone = 3; // among the kinds of notices
    // The return also keeps stamina tasks from reaching the weekly count below.
    if (taskType == DailyTaskInfo::StaminaType) return;
    count(dailyTasks, taskType, amount, [](int id) {
        BrightmereHelper::trackSingleEvent("dailyTask", {std::to_string(id), "0"});
        engine::Events::get().dispatch("EVENT_SHOW_TOPTPIPS", taskIsDone);
    });
    // Daily progress is passed on to the weekly tasks. A caller that reports it here must not
    // report it to changeWeeklyTaskProgress as well, or the week counts it twice.
    changeWeeklyTaskProgress(taskType, amount);
}

void GameManager::changeWeeklyTaskProgress(int taskType, int amount)
{
    // Finished weekly tasks give no notice and aren't tracked, hence the empty callback.
    count(weeklyTasks, taskType, amount, [](int) {});
}

bool GameManager::isDailyTaskRewardReceived(int id) const { return isReceived(dailyTasks, id); }
bool GameManager::isWeeklyTaskRewardReceived(int id) const { return isReceived(weeklyTasks, id); }
int GameManager::getDailyTaskPointStatus(int id) const { return valueOr(dailyTaskPointStatus, id); }
int GameManager::getWeeklyTaskPointStatus(int id) const { return valueOr(weeklyTaskPointStatus, id); }
void GameManager::setDailyTaskPointStatus(int id, int state) { setState(dailyTaskPointStatus, id, state); }
void GameManager::setWeeklyTaskPointStatus(int id, int state) { setState(weeklyTaskPointStatus, id, state); }

bool GameManager::haveActivityRewardByDailyPointId(int id) const
{
    return ActivityHelper::isOpen(DailyTaskIntegrateTemplate::get(id).Activityid);
}

int GameManager::getDailyTaskStatus(int id, int cycleKind)
{
    Tasks& tasks = cycleKind == DailyTaskInfo::Weekly ? weeklyTasks : dailyTasks;
    const auto found = tasks.find(id);
    // An unknown id and a task whose starting level isn't passed yet both read as in progress. Any
    // cycle kind other than weekly is looked up among the daily tasks.
    if (found == tasks.end() || !found->second.isOpen()) return InProgress;

    DailyTaskInfo& task = found->second;
    // Checked before the reward, so a task whose card has ended reads as unavailable even if its
    // reward was taken.
    if (cardHasEnded(task)) return Unavailable;
    // This must come before isFinish, which turns false when the time window closes; a reward
    // already taken would then show as in progress.
    if (task.taskType == DailyTaskInfo::StaminaType && task.rewardReceived) return Rewarded;
    if (!task.isFinish()) return InProgress;
    return task.rewardReceived ? Rewarded : Finished;
}

std::vector<int> GameManager::getAllCanReceiveDailyIds()
{
    // Going through getDailyTaskStatus leaves out closed tasks and ended cards. Milestones aren't
    // included, unlike in getAvailDailyTaskCount.
    std::vector<int> ids;
    for (const auto& [id, task] : dailyTasks)
        if (getDailyTaskStatus(id, DailyTaskInfo::Daily) == Finished) ids.push_back(id);
    return ids;
}

int GameManager::getAvailDailyTaskCount() { return waitingRewards(dailyTasks, dailyTaskPointStatus, dailyTaskPoints); }

int GameManager::getAvailWeeklyTaskCount()
{
    return waitingRewards(weeklyTasks, weeklyTaskPointStatus, weeklyTaskPoints);
}

bool GameManager::canReceiveEnergyRewardByTaskId(int id)
{
    const auto task = dailyTasks.find(id);
    // There is no separate check of the starting level, because isFinish includes it for stamina
    // tasks.
    return task != dailyTasks.end() && task->second.taskType == DailyTaskInfo::StaminaType &&
           !task->second.rewardReceived && task->second.isFinish();
}

bool GameManager::canReceiveEnergyReward() { return !getCanReceiveEnergyRewardTasks().empty(); }

std::vector<int> GameManager::getCanReceiveEnergyRewardTasks()
{
    // The ids come in ascending order, as the map is sorted by them.
    std::vector<int> ids;
    for (const auto& [id, task] : dailyTasks)
        if (canReceiveEnergyRewardByTaskId(id)) ids.push_back(id);
    return ids;
}
