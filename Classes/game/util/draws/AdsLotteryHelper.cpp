/*
 * Reads the limits and waits of video places from AdsTemplate and the contents of a drop package
 * from DropTemplate. Both waits are multiplied by 60 to give seconds, so a PlayCd of 5 becomes
 * 300.
 */
#include "Classes/game/util/draws/AdsLotteryHelper.h"

#include "config/tables/General.h"
#include "config/tables/Items.h"

#include <algorithm>

int AdsLotteryHelper::getOneTimePlayTimes(const std::string& key) { return AdsTemplate::get(key).Times; }
int AdsLotteryHelper::getPlayCds(const std::string& key) { return AdsTemplate::get(key).PlayCd * 60; }
int AdsLotteryHelper::getDailyLimitTimes(const std::string& key) { return AdsTemplate::get(key).DailyLimit; }
int AdsLotteryHelper::getShowDialogCds(const std::string& key) { return AdsTemplate::get(key).PopupCd * 60; }
int AdsLotteryHelper::getOpenedLevel(const std::string& key) { return AdsTemplate::get(key).OpenLevel; }

std::vector<ItemCount> AdsLotteryHelper::getDorpRewards(int dropId)
{
    std::vector<const DropTemplate*> rows;
    for (const DropTemplate& row : DropTemplate::all())
        if (row.dropID == dropId) rows.push_back(&row);
    // Sorting by row id makes the order of the rewards independent of the order in which the table
    // hands out its rows.
    std::ranges::stable_sort(rows, {}, &DropTemplate::id);
    std::vector<ItemCount> items;
    for (const auto* row : rows) items.push_back({row->itemID, row->itemNum});
    return items;
}
