#include "Classes/game/util/tasks/LimitTaskModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapGiftPackageHelper.h"
#include "Classes/game/util/state/Rewards.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/EventRequest.h"

#include <algorithm>

namespace {

// Such a task wants a certain level, once.
bool wantsLevel(GameTaskType type) { return type == TaskType::Level || type == TaskType::PerfectLevel; }

void tellChange(int taskId) { engine::Events::get().dispatch("EVENT_GETLIMITTASKREWARD", taskId); }

enum Step : int { Bought = 1, Reached = 2, Claimed = 3 };
BrightmereEvent trackingOf(int taskId, Step step) { return BrightmereEvent("flashTask", {taskId, step}); }

} // namespace

// --- opening ---

void LimitTaskModel::praseTask(const engine::Json& offers)
{
    tasks_.clear();
    save::forEachId(offers, [this](int id, const engine::Json& state) {
        if (const LimitTaskTemplate* row = LimitTaskTemplate::find(id))
            open(*row, state.getInt("end_time"), state.getInt("status_num"));
    });
}

void LimitTaskModel::checkOpenTask(int levelId)
{
    for (const LimitTaskTemplate& row : LimitTaskTemplate::all()) {
        if (row.StartTime != levelId) continue;
        open(row, ScheduleManager::getServerTime() + row.OpenTime * 60, 0);
        tellChange(row.id());
    }
}

void LimitTaskModel::open(const LimitTaskTemplate& row, int endTime, int progress)
{
    const int subject = leadingInt(row.para1), wanted = leadingInt(row.para2);
    tasks_[row.id()] = {.id = row.id(),
                        .endTime = endTime,
                        .taskType = row.TaskType,
                        .para1 = subject,
                        .para2 = wanted,
                        .progress = progress,
                        .target = wantsLevel(subject) && wanted ? 1 : wanted};
}

// --- progress ---

void LimitTaskModel::addTaskPlane(GameTaskType type, int value)
{
    for (auto& [id, task] : tasks_) {
        if (task.taskType != LimitTaskData::Task || task.para1 != type) continue;
        if (!wantsLevel(type))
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
    offer->second.done = true;
    tellChange(offer->first);
    BrightmereHelper::trackEvent({trackingOf(offer->first, Bought)});
}

// --- what there is ---

int LimitTaskModel::hasLimitTask()
{
    const int now = ScheduleManager::getServerTime();
    std::erase_if(tasks_, [now](const auto& entry) { return entry.second.endTime < now || entry.second.done; });
    int latest = 0;
    for (const auto& [id, task] : tasks_) latest = std::max(latest, task.endTime);
    return latest;
}

bool LimitTaskModel::canGetAward() const
{
    return std::ranges::any_of(tasks_, [now = ScheduleManager::getServerTime()](const auto& entry) {
        const LimitTaskData& task = entry.second;
        return task.endTime >= now && (task.taskType == LimitTaskData::Package || (!task.done && task.isReached()));
    });
}

int LimitTaskModel::getNewTask(int levelId) const
{
    for (const LimitTaskTemplate& row : LimitTaskTemplate::all())
        if (row.StartTime == levelId && tasks_.contains(row.id())) return row.id();
    return 0;
}

int LimitTaskModel::getCompleteTask(int levelId) const
{
    for (const LimitTaskTemplate& row : LimitTaskTemplate::all()) {
        const LimitTaskData* task = getTaskById(row.id());
        if (task && task->para2 == levelId && task->isReached() && !task->done) return task->id;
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
    const auto onGranted = [taskId](const engine::Json& reply) {
        getInstance()->onGetTaskReward(taskId, receiveItems(reply.find("items")));
    };
    sendEventRequest("/getlimittaskreward", {{"limit_task_id", taskId}}, GameErrorCode::LimitTaskReward, onGranted);
}

void LimitTaskModel::onGetTaskReward(int taskId, const std::vector<ItemCount>& rewards)
{
    if (!rewards.empty()) engine::Events::get().dispatch("EVENT_SHOW_AWARD", rewards);
    if (LimitTaskData* task = engine::lookUp(tasks_, taskId)) task->done = true;
    tellChange(taskId);

    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::LimitedTask);
    events.push_back(trackingOf(taskId, Claimed));
    BrightmereHelper::trackEvent(events);
}
