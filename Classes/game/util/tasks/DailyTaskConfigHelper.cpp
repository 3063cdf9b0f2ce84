/*
 * Answers questions about the sign-in calendar and the monthly cards from the tables alone and
 * keeps no state.
 */
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"

#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"

#include <algorithm>

int DailyTaskConfigHelper::getNextSignInRewardId(int lastId)
{
    constexpr int firstDay = 101, daysOnPage = 30;
    if (lastId == 0) return firstDay;
    const int day = lastId % 100;
    // Within a page the next id follows without a look at the table: 112 gives 113.
    if (day < daysOnPage) return lastId + 1;
    // From 130 this is 130 - 30 + 101 = 201, the first day of the next page. If that row is
    // missing, the calendar has ended.
    const int nextPage = lastId - day + firstDay;
    return day == daysOnPage && SignInTemplate::find(nextPage) ? nextPage : -1;
}

std::vector<int> DailyTaskConfigHelper::getSignInRewardListInPage(int page)
{
    std::vector<int> days;
    for (const SignInTemplate& day : SignInTemplate::all())
        if (day.Page == page) days.push_back(day.id());
    // The order of the rows doesn't matter to callers this way.
    std::ranges::sort(days);
    return days;
}

ItemCount DailyTaskConfigHelper::getSignInRewardInfo(int id)
{
    const SignInTemplate& day = SignInTemplate::get(id);
    return {day.ItemId, day.ItemNum};
}

int DailyTaskConfigHelper::getSignInRewardVipLevel(int id) { return SignInTemplate::get(id).Vip; }

std::vector<ItemCount> DailyTaskConfigHelper::getMonthlyCaldRewardInfo(int dailyTaskId)
{
    // The task's row only names a package, which holds the items and their numbers.
    const PackageTemplate& package = PackageTemplate::get(DailyTaskTemplate::get(dailyTaskId).PackageID);
    return itemsOf(package.ItemIdRun(), package.ItemNumRun());
}

int DailyTaskConfigHelper::getMonthlyCardDays(int dailyTaskId) { return DailyTaskTemplate::get(dailyTaskId).CycleTime; }
