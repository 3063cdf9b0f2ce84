#include "events/ActivityFixedManager.h"

#include "Classes/common/Pending.h"
#include "Classes/game/util/FirstChargeModel.h"
#include "Classes/game/util/ScheduleManager.h"
#include "config/tables/Events.h"

int ActivityFixedManager::getActivityTime(int id) const
{
    const auto start = startTimes_.find(id);
    return start == startTimes_.end() ? -1 : start->second;
}

int ActivityFixedManager::getActivityTime(ActivityType type) const
{
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityType{event.ActivityType} == type) return getActivityTime(event.id());
    return -1;
}

void ActivityFixedManager::checkOpenActivity(int openType, int value)
{
    const int now = ScheduleManager::getServerTime();
    for (const ActivityTemplate& event : ActivityTemplate::all()) {
        if (event.OpenType != openType || event.StartTime != value) continue;
        setActivityTime(event.id(), now - 1);
        if (ActivityType{event.ActivityType} == ActivityType::DailyGoals) pending::startDailyGoals();
        if (ActivityType{event.ActivityType} == ActivityType::FirstRecharge)
            FirstChargeModel::getInstance()->state = FirstChargeModel::Open;
    }
}
