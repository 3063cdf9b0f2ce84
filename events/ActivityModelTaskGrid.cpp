/*
 * Replaces the grid of tasks in an event, either directly or after a paid request to the server. A
 * grid may be replaced for nothing when there is none yet or when every line's reward is claimed.
 * Both ways end in refreshTask9Box, which rewrites the stored tasks and the claims together.
 */
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/EventRules.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"

#include <ranges>

namespace {

using event_rules::GridLines;

ActivityData& progress() { return GameManager::getInstance()->activityData; }

} // namespace

bool ActivityModel::canRefreshTask9Box(int activityId)
{
    return progress().getActivityPlaneMap(activityId).empty() ||
           std::ranges::all_of(std::views::iota(0, GridLines),
                               [&](int line) { return progress().isClaimActivityReward(activityId, line); });
}

void ActivityModel::refreshTask9Box(int activityId)
{
    // This has to be a copy, because the stored map is cleared below while the former grid is
    // still needed.
    const ActivityData::Planes former = progress().getActivityPlaneMap(activityId);
    // The highest task id of the former grid is handed on, or 0 when there was none: after tasks
    // 4, 5 and 9 it is 9.
    const std::vector<int> cells = event_rules::nextGrid(activityId, former.empty() ? 0 : former.rbegin()->first);
    progress().clearActivityPlaneMap(activityId);
    for (const int task : cells) progress().addActivityPlane(activityId, 0, task);
    // Claims belong to the lines of the old grid. Left standing, they would let canRefreshTask9Box
    // replace the new one at once.
    for (int line = 0; line < GridLines; ++line) progress().setActivityRewardCount(activityId, line, 0);
    // The first grid doesn't count: the status goes from 0 to 1 only when a grid is replaced, and
    // other values stay.
    if (!former.empty() && task9BoxGrandStatus == 0) task9BoxGrandStatus = 1;
    engine::Events::get().dispatch("EVENT_TASK9BOX_REFRESHCD");
}

void ActivityModel::sendRefreshTask9BoxCd(int activityId, int buyId)
{
    const auto redraw = [this, activityId](const Receipt&) {
        // Counted before the redraw, whose event may make a page read the number.
        ++task9BoxRefreshCount;
        refreshTask9Box(activityId);
    };
    makeEventDeal("/refreshsudoku", {{"activity_id", activityId}, {"buy_id", buyId}},
                  {.error = GameErrorCode::TaskGridRefresh, .costsKey = "diamond", .report = redraw});
}
