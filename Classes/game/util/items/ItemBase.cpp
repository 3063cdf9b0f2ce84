/*
 * Applies a change of an item's count and passes it on. changeItemCount clamps the count through
 * addToCount first, then reports to the tasks, the open passes, the new mark and the event bus, so
 * listeners read the finished count. Hiding and the displayed count are worked out afresh at each
 * call from server time and the open passes.
 */
#include "Classes/game/util/items/ItemBase.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"

namespace {

void countPassPoints(int delta)
{
    for (const int event : ActivityHelper::getOpenActivitysByType(ActivityType::PassAward))
        GameManager::getInstance()->activityData.addActivityPlane(event, delta, 0);
}

} // namespace

bool ItemBase::isHide(int64_t time) const
{
    // Settles the two special values before any clock is read: 0 gives true, 1 gives false.
    if (hideUntil <= 1) return hideUntil == 0;
    return hideUntil > (time ? time : ScheduleManager::getServerTime());
}

bool ItemBase::isCanGetInLevelReward() const
{
    return std::ranges::any_of(accessMap, [](const auto& entry) { return isRewardAccess(entry.first); });
}

void ItemBase::setIsNewItem(bool isNew, bool store)
{
    isNewItem = isNew;
    if (store) DataManager::getInstance()->setIsNewTagItem(id, isNew);
}

int ItemBase::countToShow() const
{
    if (id != ItemId::PassPoints) return count;
    const std::vector<int> passes = ActivityHelper::getOpenActivitysByType(ActivityType::PassAward);
    // countPassPoints adds to each open pass, but the figure shown is that of the first.
    return passes.empty() ? count : GameManager::getInstance()->activityData.getActivityPlane(passes.front(), 0);
}

bool ItemBase::addToCount(int delta)
{
    // Judged by the count before the change, so an item used up and then got again counts as first
    // again.
    const bool hadNone = count == 0;
    // Summed in 64 bits, so a large delta can't overflow before the clamp: 0 + 5 with a limit of 1
    // gives 1.
    count = static_cast<int>(std::clamp<int64_t>(int64_t{count} + delta, 0, maxCount));
    return hadNone && delta > 0;
}

void ItemBase::changeItemCount(int delta)
{
    if (delta == 0) return;
    const bool isFirst = addToCount(delta);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ItemCount, delta, {id, isFirst, star});
    if (delta > 0 && id == ItemId::PassPoints) countPassPoints(delta);
    if (isFirst) setIsNewItem(true, true);
    changeItemCountEvent(delta);
}

void ItemBase::changeItemCountEvent(int delta)
{
    engine::Events& events = engine::Events::get();
    if (isSpecialItem(id)) events.dispatch("99TopItemUpdate", id);
    if (isBoxItem(id)) events.dispatch("EVENT_RANDOM_BOX_REFRESH", id);

    const ItemMaterialCollectTipsInfo& wanted = GameManager::getInstance()->materialCollectTips;
    if (delta > 0 && wanted.isCollected() && wanted.itemId == id && count >= wanted.needCount)
        events.dispatch("collect_material_tips_nof");
}

void ItemBase::restorePlayerData()
{
    // What the tables gave stays, so the record serves the next player without a rebuild.
    count = 0;
    isFavorite = isNewItem = isActivated = isNewlyActivated = false;
    activateTime = dbIndex = 0;
}
