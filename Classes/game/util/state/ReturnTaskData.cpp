/*
 * Builds the tasks for a returning player from a table and adds progress when told what the player
 * did. Days are counted from startTime by the server's clock. Progress is added only while the
 * event is open, so buildTasks(), startTime and open have to be set before addReturnTaskPlane()
 * can have an effect.
 */
#include "Classes/game/util/state/ReturnTaskData.h"

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "config/tables/Tasks.h"

namespace {

constexpr int Day = 24 * 3600, LastDay = 5;

enum Type : int { DesignWith = 20, StarMaterial = 21, CheckIns = 200 };

// Whether what the player did is what the task asks for.
bool counts(const ReturnTask& task, const engine::ValueList& values)
{
    switch (task.taskType) {
    case 7:
    case 37:
    case 38:
    case 40:
    case 42:
    case 43:
    case 44:
        return true;
    case DesignWith:
        // One match anywhere among the values is enough here, while StarMaterial compares the
        // first value alone.
        return std::ranges::find(values, task.condition.asText(), &engine::Value::asText) != values.end();
    case StarMaterial:
        return !values.empty() && values.front().asInt() == task.condition.asInt();
    // Check-in tasks end up here too, so their progress never comes from addReturnTaskPlane().
    default:
        return false;
    }
}

} // namespace

void ReturnTaskData::buildTasks()
{
    for (const ReturnTaskTemplate& row : ReturnTaskTemplate::all()) {
        ReturnTask task{.taskId = row.id(),
                        .taskType = GameTaskUtils::stringTypeToGameTaskType(row.para1),
                        .condition = row.para3,
                        .target = leadingInt(row.para2),
                        .title = row.title,
                        .rewardId = row.rewardId,
                        .rewardNum = row.rewardNum};
        if (task.taskType == CheckIns) {
            task.condition = "";
            task.target = 3;
        }
        // A task that is already there keeps its progress and its claimed mark when the table is
        // read again.
        tasks.try_emplace(task.taskId, std::move(task));
    }
    ReturnTaskTemplate::Release();
    for (int day = 1; day <= 3; ++day) checkInStates.try_emplace(day, 0);
}

// The first 86399 seconds after the start are day 1; second 86400 begins day 2.
int ReturnTaskData::getCurDay() const { return (ScheduleManager::getServerTime() - startTime) / Day + 1; }

bool ReturnTaskData::isOpen()
{
    if (open && getCurDay() > LastDay) open = false;
    return open;
}

int ReturnTaskData::getEndDateCD() const { return startTime + LastDay * Day - ScheduleManager::getServerTime(); }

void ReturnTaskData::addReturnTaskPlane(int taskType, int amount, const engine::ValueList& values)
{
    if (!isOpen()) return;
    const int day = getCurDay();
    for (auto& [id, task] : tasks) {
        // Task 203 belongs to day 2 (203 / 100) and goes on counting on the later days.
        const bool isRunning = id / 100 <= day && !task.claimed && task.progress < task.target;
        if (isRunning && task.taskType == taskType && counts(task, values)) task.progress += amount;
    }
}
