#pragma once

#include "config/ItemCount.h"

#include <vector>

// The sign-in calendar, whose days are page x 100 + day with 30 days a page, and the monthly cards.
class DailyTaskConfigHelper {
public:
    // The day after the last one signed in (0 for none); -1 when there is none.
    static int getNextSignInRewardId(int lastId);
    static std::vector<int> getSignInRewardListInPage(int page);
    static ItemCount getSignInRewardInfo(int id);
    static int getSignInRewardVipLevel(int id);

    static std::vector<ItemCount> getMonthlyCaldRewardInfo(int dailyTaskId);
    static int getMonthlyCardDays(int dailyTaskId);
};
