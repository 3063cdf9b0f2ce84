/*
 * Groups the tasks of events by day and works out when a day opens. The day is the id divided by
 * 100, so task 203 belongs to day 2.
 */
#include "events/EventTaskHelper.h"

#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "events/ActivityHelper.h"

#include <algorithm>

const EventTaskTemplate* EventTaskHelper::getEventTasks(int taskId) { return EventTaskTemplate::find(taskId); }

std::map<int, std::vector<const EventTaskTemplate*>> EventTaskHelper::getEventTasks()
{
    std::map<int, std::vector<const EventTaskTemplate*>> days;
    for (const EventTaskTemplate& task : EventTaskTemplate::all()) days[task.id() / 100].push_back(&task);
    return days;
}

bool EventTaskHelper::isCompleteEventTasks(int activityId, int day)
{
    // Tasks of other days pass, and so does the one for the whole day. A day without tasks is
    // therefore complete.
    return std::ranges::all_of(EventTaskTemplate::all(), [&](const EventTaskTemplate& task) {
        return task.id() / 100 != day || leadingInt(task.para1) == event_rules::AllOfTheDay ||
               GameQuestions::get().eventProgress(activityId, task.id()) >= leadingInt(task.para3);
    });
}

int EventTaskHelper::secondsUntilDay(const ActivityTemplate& event, int day)
{
    constexpr int Hour = 3600;
    // For day 3 and an OpenTime of 5, (2 * 24 - 5) = 43 hours are added to the event's countdown.
    return ((day - 1) * 24 - event.OpenTime) * Hour + ActivityHelper::getActivityCD(event);
}

bool EventTaskHelper::isDayOpen(const ActivityTemplate& event, int day)
{
    return day <= ActivityHelper::getEventDay(event) && isCompleteEventTasks(event.id(), day - 1);
}
