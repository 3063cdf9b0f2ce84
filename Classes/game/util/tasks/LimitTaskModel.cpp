/*
 * Keeps the limited offers by id and follows them from opening to claiming or buying. They come
 * from the save or are opened by a level; progress then arrives through addTaskPlane(), and a
 * claim or purchase only sets done. A record leaves the map when hasLimitTask() is called or the
 * save is read anew, so canGetAward() and the two questions by level check the end time for
 * themselves.
 */
#include "Classes/game/util/tasks/LimitTaskModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapGiftPackageHelper.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"

#include <algorithm>

namespace {

void tellChange(int taskId) { engine::Events::get().dispatch("EVENT_GETLIMITTASKREWARD", taskId); }

enum Step : int { Bought = 1, Reached = 2, Claimed = 3 };
// Records stay until somebody asks for all offers.
bool isOver(const LimitTaskData& task) { return task.endTime < ScheduleManager::getServerTime(); }

BrightmereEvent trackingOf(int taskId, Step step) { return BrightmereEvent("flashTask", {taskId, step}); }

} // namespace

// --- opening ---

void LimitTaskModel::praseTask(const engine::Json& offers)
{
    tasks_.clear();
    save::forEachId(offers, [this](int id, const engine::Json& state) {
        if (const LimitTaskTemplate* row = LimitTaskTemplate::find(id))
            open(*row, bounded::time(state.getInt("end_time")), bounded::amount(state.getInt("status_num")));
    });
}

void LimitTaskModel::checkOpenTask(int levelId)
{
    for (const LimitTaskTemplate& row : LimitTaskTemplate::all()) {
        // StartTime holds the level that opens the offer, not a time. Opening an offer again
        // starts it afresh, with progress 0 and a new end. An OpenTime of 30 gives 1800 seconds.
        if (row.StartTime != levelId) continue;
        open(row, save::timeAfter(row.OpenTime * 60), 0);
        tellChange(row.id());
    }
}

void LimitTaskModel::open(const LimitTaskTemplate& row, int endTime, int progress)
{
    LimitTaskData& task = tasks_[row.id()] = {.id = row.id(),
                                              .endTime = endTime,
                                              .taskType = row.TaskType,
                                              .para1 = leadingInt(row.para1),
                                              .para2 = leadingInt(row.para2),
                                              .progress = progress};
    // A level is reached once, so its target is 1: para1 10 with para2 305 gives 1, while para1 41
    // with para2 5 gives 5. This must come after para1 is set, as wantsLevel() reads it.
    task.target = task.wantsLevel() && task.para2 ? 1 : task.para2;
}

// --- progress ---

void LimitTaskModel::addTaskPlane(GameTaskType type, int value)
{
    for (auto& [id, task] : tasks_) {
        if (task.taskType != LimitTaskData::Task || task.para1 != type) continue;
        // For a level task the value is a level: 305 sets progress to 1 if para2 is 305, and any
        // other level leaves it alone. Added up, a wrong level would reach the target.
        if (!task.wantsLevel())
            task.progress += value;
        else if (value == task.para2)
            task.progress = 1;
        if (task.isReached()) BrightmereHelper::trackEvent({trackingOf(id, Reached)});
    }
}

void LimitTaskModel::onBuyPackage(int packageId)
{
    const auto offer = std::ranges::find_if(tasks_, [packageId](const auto& entry) {
        return entry.second.taskType == LimitTaskData::Package && entry.second.para1 == packageId;
    });
    if (offer == tasks_.end()) return;
    // Set before the event goes out, so that a listener that calls hasLimitTask() already finds
    // the offer gone.
    offer->second.done = true;
    const int id = offer->first; // listeners may forget the offer
    tellChange(id);
    BrightmereHelper::trackEvent({trackingOf(id, Bought)});
}

// --- what there is ---

int LimitTaskModel::hasLimitTask()
{
    // An offer lasts through the second of its endTime: with 1000 it is still there at 1000 and
    // removed at 1001. Pointers that getTaskById() gave to removed offers are no longer valid.
    std::erase_if(tasks_, [](const auto& entry) { return isOver(entry.second) || entry.second.done; });
    int latest = 0;
    for (const auto& [id, task] : tasks_) latest = std::max(latest, task.endTime);
    return latest;
}

bool LimitTaskModel::canGetAward() const
{
    return std::ranges::any_of(tasks_, [](const auto& entry) {
        const LimitTaskData& task = entry.second;
        return !isOver(task) && (task.taskType == LimitTaskData::Package || (!task.done && task.isReached()));
    });
}

int LimitTaskModel::getNewTask(int levelId) const
{
    for (const LimitTaskTemplate& row : LimitTaskTemplate::all())
        if (const LimitTaskData* task = getTaskById(row.id()); task && row.StartTime == levelId && !isOver(*task))
            return row.id();
    return 0;
}

int LimitTaskModel::getCompleteTask(int levelId) const
{
    // If several tasks fit, the first in the table's order wins. Once a task is claimed, done
    // keeps it from being named again.
    for (const LimitTaskTemplate& row : LimitTaskTemplate::all()) {
        const LimitTaskData* task = getTaskById(row.id());
        if (task && task->para2 == levelId && task->isReached() && !task->done && !isOver(*task)) return task->id;
    }
    return 0;
}

const LimitTaskData* LimitTaskModel::getTaskById(int id) const { return engine::lookUp(tasks_, id); }

std::vector<ItemCount> LimitTaskModel::getTaskAwards(int taskId)
{
    const LimitTaskTemplate& row = LimitTaskTemplate::get(taskId);
    if (row.TaskType != LimitTaskData::Package) return itemsOf(row.rewardIdRun(), row.rewardNumRun());
    return IapGiftPackageHelper::getGiftPackageRewardItems(leadingInt(row.para1));
}

// --- claiming ---

void LimitTaskModel::sendGetTaskRewardReq(int taskId)
{
    makeDeal({.send = countsOnce("/getlimittaskreward", {{"limit_task_id", taskId}}),
              .error = GameErrorCode::LimitTaskReward,
              .promised = getTaskAwards(taskId),
              .source = BrightmereSource::LimitedTask,
              .report = [taskId](const Receipt&) { getInstance()->onGetTaskReward(taskId); }});
}

void LimitTaskModel::onGetTaskReward(int taskId)
{
    // The offer may have been forgotten while the request was under way. The event and the
    // tracking go out all the same.
    if (LimitTaskData* task = engine::lookUp(tasks_, taskId)) task->done = true;
    tellChange(taskId);
    BrightmereHelper::trackEvent({trackingOf(taskId, Claimed)});
}
