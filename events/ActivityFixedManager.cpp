/*
 * Records when events began that open on a trigger, and answers that time by event or by type.
 * checkOpenActivity() matches a trigger against the rows of the event table and stores a start in
 * `startTimes_`, from which both getters read.
 */
#include "events/ActivityFixedManager.h"

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"

using namespace engine;

int ActivityFixedManager::getActivityTime(int id) const { return valueOr(startTimes_, id, -1); }

int ActivityFixedManager::getActivityTime(ActivityType type) const
{
    // The first row of the type decides, even if it hasn't begun and a later one has.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityType{event.ActivityType} == type) return getActivityTime(event.id());
    return -1;
}

void ActivityFixedManager::checkOpenActivity(int openType, int value)
{
    const int now = ScheduleManager::getServerTime();
    for (const ActivityTemplate& event : ActivityTemplate::all()) {
        if (event.OpenType != openType || event.StartTime != value) continue;
        // An event that has a start already keeps it, but the steps below run again for it.
        setActivityTime(event.id(), now - 1);
        if (ActivityType{event.ActivityType} == ActivityType::DailyGoals)
            DailyGoalTaskManager::getInstance()->initAllData();
        if (ActivityType{event.ActivityType} == ActivityType::FirstRecharge)
            FirstChargeModel::getInstance()->state = FirstChargeModel::Open;
    }
}
