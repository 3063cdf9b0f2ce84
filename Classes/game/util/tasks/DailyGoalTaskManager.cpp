/*
 * Runs a week of goals from counters in the shared summary data and a local task for each goal of
 * the days reached so far. A new goal takes its first progress from those counters or from what
 * the player has, and then follows later events. Reaching the target marks it as reported and
 * sends a request; the reply makes it done, and a claim closes it. The summary holds the server's
 * view and the task the device's, and the former decides whether a request is needed. The const
 * queries read a stored open flag, which isOpen() renews.
 */
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityHelper.h"

#include <algorithm>

namespace {

using Task = DailyGoalTaskManager::Task;
using Ids = DailyGoalTaskManager::Ids;

constexpr int Hour = 3600, Day = 24 * Hour;

SummaryData& summary() { return GameManager::getInstance()->summaryData; }

// The first row of this type, or null when the table has none.
const ActivityTemplate* weekEvent()
{
    for (const ActivityTemplate& row : ActivityTemplate::all())
        if (ActivityType{row.ActivityType} == ActivityType::DailyGoals) return &row;
    return nullptr;
}

int startTime() { return ActivityFixedManager::getInstance()->getActivityTime(ActivityType::DailyGoals); }

} // namespace

DailyGoalTaskManager::DailyGoalTaskManager() { isOpen(); }

// --- the week ---

bool DailyGoalTaskManager::isOpen() { return isOpen_ = ActivityHelper::isOpen(ActivityType::DailyGoals); }

int DailyGoalTaskManager::getCreatedTime() const
{
    return startTime() > 0 ? ScheduleManager::getServerTime() - startTime() : 0;
}

int DailyGoalTaskManager::getRemainingTime() const
{
    return startTime() > 0 ? weekEvent()->OpenTime * Hour - getCreatedTime() : 0;
}

int DailyGoalTaskManager::getCurDay() const
{
    // Counted back from the end: with 190800 seconds left, 190800 / 86400 is 2 and the day is 8 -
    // 2 = 6. With nothing left it is 8.
    const int left = getRemainingTime();
    return LastDay + 1 - std::max(0, left) / Day;
}

// Day 3 begins after 172800 seconds, so 72800 remain when the event is 100000 seconds old.
int DailyGoalTaskManager::getTimeUntilDay(int day) const { return (day - 1) * Day - getCreatedTime(); }

// --- the goals ---

// They are numbered without gaps.
Ids DailyGoalTaskManager::getTaskIdsByDay(int day)
{
    Ids ids;
    // Day 3 gives 301, 302 and so on up to the first missing row; the bound keeps the search below
    // 400.
    for (int id = day * 100 + 1; id < day * 100 + 100 && DailyGoalTemplate::find(id); ++id) ids.push_back(id);
    return ids;
}

void DailyGoalTaskManager::initAllData()
{
    // Clearing makes the goals start over from the saved counters, whereas refresh() keeps the
    // progress of those it has.
    tasks_.clear();
    if (isOpen()) addNewTasks();
}

void DailyGoalTaskManager::refresh()
{
    if (isOpen()) return addNewTasks();
    tasks_.clear();
}

void DailyGoalTaskManager::addNewTasks()
{
    const int today = getCurDay();
    for (int day = 1; day <= today; ++day) {
        for (const int id : getTaskIdsByDay(day)) {
            const auto [entry, isNew] = tasks_.try_emplace(id);
            // A goal that already counts keeps its progress and state.
            if (!isNew) continue;
            const DailyGoalTemplate& row = DailyGoalTemplate::get(id);
            Task& task = entry->second;
            task = {.taskId = id,
                    .type = GameTaskUtils::stringTypeToGameTaskType(row.para1),
                    .target = leadingInt(row.para2)};
            initData(task);
            // The server's word comes last, because initData() may just have set Reported for a
            // goal that is already done or claimed. Where the server knows nothing this is 0, and
            // the local state stands.
            if (const int known = getServerTaskState(id)) task.state = known;
        }
    }
}

void DailyGoalTaskManager::initData(Task& task)
{
    ItemDataManager* items = ItemDataManager::getInstance();
    const auto progress = [&]() -> int {
        switch (task.type) {
        case TaskType::Level:
            // For a level the amount is the level itself, not a count, because setTaskDonePlan()
            // compares it with the target.
            return GameManager::getInstance()->isPassChapterTask(task.target) ? task.target : 0;
        case TaskType::NewClothes:
            return static_cast<int>(items->getHavedDress().size());
        case TaskType::Outfits:
            return static_cast<int>(items->getAllActivatedOutfit().size());
        case TaskType::ContestVotes:
            return summary().getDailyGoalVotoCount(task.taskId);
        case TaskType::PlayerLevels:
            return owned(ItemId::PlayerLevel);
        case TaskType::Friends:
            return summary().friendCount;
        default:
            return summary().getDailyGoalTaskCount(task.type);
        }
    };
    setTaskDonePlan(task, progress());
}

const Task* DailyGoalTaskManager::getTaskById(int id) const { return engine::lookUp(tasks_, id); }

int DailyGoalTaskManager::getTaskNumByDay(int day) const { return static_cast<int>(getTaskIdsByDay(day).size()); }

int DailyGoalTaskManager::getServerTaskState(int id) const
{
    // No entry means in progress, 0 means done and other values mean claimed, so the stored
    // numbers are not those of Task::State.
    const int* state = engine::lookUp(summary().dailyGoalTaskStates, id);
    if (!state) return Task::InProgress;
    return *state == 0 ? Task::Done : Task::Claimed;
}

int DailyGoalTaskManager::getTaskState(int id) const
{
    const Task* task = getTaskById(id);
    // Days to come and the rewards of days have no local task and fall back on the server's view.
    return task ? task->state : getServerTaskState(id);
}

void DailyGoalTaskManager::addTaskPlane(GameTaskType type, int amount)
{
    if (!isOpen()) return;
    // As the server does: goals of days to come begin with this count, also without a new login.
    if (amount > 0 && type != TaskType::Level && type != TaskType::ContestScore)
        summary().dailyGoalTaskCounts[type] += amount;
    for (auto& [id, task] : tasks_)
        if (task.type == type && task.state == Task::InProgress) setTaskDonePlan(task, amount);
}

void DailyGoalTaskManager::followFriendCount()
{
    if (!isOpen()) return;
    for (auto& [id, task] : tasks_)
        if (task.type == TaskType::Friends && task.state == Task::InProgress)
            setTaskDonePlan(task, summary().friendCount - task.progress);
}

void DailyGoalTaskManager::setTaskDonePlan(Task& task, int amount)
{
    constexpr int goalIsDone = 2; // among the kinds of notices
    if (amount <= 0) return;
    if (task.type == TaskType::Level || task.type == TaskType::ContestScore) {
        // A level must match exactly, and a score must reach the target in a single result. Both
        // then show a progress of 1, whatever the target; other kinds add up.
        if (task.type == TaskType::Level ? amount != task.target : amount < task.target) return;
        task.progress = 1;
    } else {
        task.progress += amount;
        if (task.progress < task.target) return;
    }
    task.state = Task::Reported;
    BrightmereHelper::trackSingleEvent("dialyGoal", {task.taskId, 0});

    // A goal that the server already knows gets here when its task is set up again, and needs
    // neither a request nor a notice.
    if (getServerTaskState(task.taskId) != Task::InProgress) return;
    onSetDailyGoalDoneReq({task.taskId}, {});
    engine::Events::get().dispatch("EVENT_REFRESHDAILYGOAL");
    engine::Events::get().dispatch("EVENT_SHOW_TOPTPIPS", goalIsDone);
}

Ids DailyGoalTaskManager::getExecuteTaskByType(GameTaskType type) const
{
    Ids ids;
    for (const auto& [id, task] : tasks_)
        if (isOpen_ && task.type == type && task.state == Task::InProgress) ids.push_back(id);
    return ids;
}

void DailyGoalTaskManager::onSetDailyGoalDoneReq(const Ids& taskIds, const Ids& days, std::function<void(int)> onReply)
{
    // The reply looks the manager up anew and so doesn't need this object to outlive the request.
    // States change before onReply runs, so the caller sees them updated. After a failure the goal
    // stays Reported, and confirmDone() can send it again.
    NetworkDataHelper::setDailyGoalDone(taskIds, days, [taskIds, onReply](int code, const engine::Json*) {
        if (code == 0) getInstance()->onSetDailyGoalDoneBack(taskIds);
        if (onReply) onReply(code);
    });
    // The list must hold at least one id, because front() reads it.
    BrightmereHelper::trackSingleEvent("sevendaysTask", {taskIds.front(), 0});
}

void DailyGoalTaskManager::confirmDone(int id, std::function<void(int)> onKnown)
{
    if (getServerTaskState(id) != Task::InProgress) return onKnown(ReplyCode::Success);
    // 300 is the reward of day 3 and goes with that day; 302 is a goal and goes without one.
    onSetDailyGoalDoneReq({id}, id % 100 == 0 ? Ids{id / 100} : Ids{}, std::move(onKnown));
}

void DailyGoalTaskManager::onSetDailyGoalDoneBack(const Ids& taskIds)
{
    for (const int id : taskIds) {
        // Its reward may have been claimed meanwhile.
        if (!summary().dailyGoalTaskStates.try_emplace(id, 0).second) continue;
        // The id of a day's reward has no task, only its entry in the summary.
        if (Task* task = engine::lookUp(tasks_, id)) task->state = Task::Done;
        AppsflyerHelper::trackEvent("dgtaskfinish", {{"taskid", id}});
    }
}

// --- rewards that wait ---

Ids DailyGoalTaskManager::getCanRewardTaskByDay(int day) const
{
    Ids ids;
    if (day > LastDay) return ids;
    // Once the week is over, the stored states alone tell what is unclaimed. As 300 / 100 is 3,
    // the day's own reward is found along with its goals.
    if (!isOpen_) {
        for (const auto& [id, state] : summary().dailyGoalTaskStates)
            if (id / 100 == day && state == 0) ids.push_back(id);
        return ids;
    }
    const Ids goals = getTaskIdsByDay(day);
    int claimed = 0;
    for (const int id : goals) {
        const int state = getTaskState(id);
        // Reported counts too, so a reward shows as waiting before the server has answered.
        if (state == Task::Done || state == Task::Reported) ids.push_back(id);
        claimed += state == Task::Claimed;
    }
    // Without the test for empty, a day without goals would pass as whole, with 0 of 0 claimed.
    const bool isWhole = !goals.empty() && claimed == std::ssize(goals);
    if (isWhole && getServerTaskState(day * 100) != Task::Claimed) ids.push_back(day * 100);
    return ids;
}

int DailyGoalTaskManager::cheakAllTaskStatusAndGetCanGetRewardCount() const
{
    // Leftovers of a closed week aren't counted here, though getCanRewardTaskByDay() still lists
    // them.
    if (!isOpen_) return 0;
    int count = 0;
    for (int day = 1; day <= LastDay; ++day) count += static_cast<int>(getCanRewardTaskByDay(day).size());
    return count;
}

int DailyGoalTaskManager::getOnedayGetRewardTaskCount(int day) const
{
    const auto isClaimed = [this](int id) { return getServerTaskState(id) == Task::Claimed; };
    return static_cast<int>(std::ranges::count_if(getTaskIdsByDay(day), isClaimed));
}

void DailyGoalTaskManager::setClaimed(int id)
{
    // Stored before the day is checked, since that check reads the summary.
    summary().dailyGoalTaskStates[id] = 1;
    if (Task* task = engine::lookUp(tasks_, id)) task->state = Task::Claimed;
    if (!isOpen()) return refresh();
    const int day = id / 100;
    // If day 2 has the goals 201 to 204, the last claim among them reports 200. The claim of 200
    // itself must not report it again.
    if (id % 100 != 0 && validateTaskAllGetedByDay(day)) onSetDailyGoalDoneReq({day * 100}, {day});
}
