#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"

#include <ranges>

namespace {

// The first rewards of the event are those for three rows and three columns.
constexpr int Lines = 6;
constexpr std::size_t Cells = 9;

ActivityData& progress() { return GameManager::getInstance()->activityData; }

} // namespace

bool ActivityModel::canRefreshTask9Box(int activityId)
{
    return progress().getActivityPlaneMap(activityId).empty() ||
           std::ranges::all_of(std::views::iota(0, Lines),
                               [&](int line) { return progress().isClaimActivityReward(activityId, line); });
}

void ActivityModel::refreshTask9Box(int activityId)
{
    std::vector<const ActivityTaskTemplate*> tasks;
    for (const ActivityTaskTemplate& task : ActivityTaskTemplate::all())
        if (task.ActivityId == activityId) tasks.push_back(&task);
    std::ranges::stable_sort(tasks, {}, &ActivityTaskTemplate::Index);

    const ActivityData::Planes former = progress().getActivityPlaneMap(activityId);
    const int last = former.empty() ? 0 : former.rbegin()->first;
    std::vector<int> cells;
    for (const ActivityTaskTemplate* task : tasks)
        if (task->id() > last && cells.size() < Cells) cells.push_back(task->id());
    // After the last tasks come the first ones again.
    for (std::size_t i = 0; cells.size() < std::min(Cells, tasks.size()); ++i) cells.push_back(tasks[i]->id());

    progress().clearActivityPlaneMap(activityId);
    for (const int task : cells) progress().addActivityPlane(activityId, 0, task);
    for (int line = 0; line < Lines; ++line) progress().setActivityRewardCount(activityId, line, 0);
    if (!former.empty() && task9BoxGrandStatus == 0) task9BoxGrandStatus = 1;
    engine::Events::get().dispatch("EVENT_TASK9BOX_REFRESHCD");
}
