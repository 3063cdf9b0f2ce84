/*
 * Adds to ItemBase what recipes, coupons and boxes do differently. A coupon's state is worked out
 * from the server time at each call, never stored.
 */
#include "Classes/game/util/items/ItemRecords.h"

#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "engine/core/Events.h"

std::string RecipeItem::getIconFile() const { return outcomeDress ? outcomeDress->getIconFile() : iconFile; }

void RecipeItem::changeItemCount(int delta)
{
    // Read before the base class changes the count: going from 0 to 2 sends the event and sets the
    // mark, going from 2 to 3 does neither.
    const bool hadNone = count == 0;
    ItemBase::changeItemCount(delta);
    if (!hadNone || delta <= 0) return;
    engine::Events::get().dispatch("99Recipe");
    // Screens that follow the event may have taken the mark away.
    if (count > 0) setIsNewItem(true, true);
}

void RecipeItem::restorePlayerData()
{
    ItemBase::restorePlayerData();
    isDesigned = false;
}

int CouponItem::getItemOpenState() const
{
    const int64_t start = TextHelper::configTimeToUTCTime(startTime), now = ScheduleManager::getServerTime();
    if (now < start) return NotYet;
    // The end itself is already expired: 2 hours last 7200 seconds from the start.
    return now < start + int64_t{durationHours} * 3600 ? Open : Expired;
}

int CouponItem::getEndCountdown() const
{
    if (getItemOpenState() != Open) return 0;
    const int64_t end = TextHelper::configTimeToUTCTime(startTime) + int64_t{durationHours} * 3600;
    return static_cast<int>(end - ScheduleManager::getServerTime());
}

std::vector<ItemCount> BoxItem::getViewItems() const
{
    std::vector<ItemCount> items;
    // Zeros are empty places in the row.
    for (const int part : RandomBoxViewTemplate::get(id).partRun())
        if (part != 0) items.push_back({part, 1});
    return items;
}
