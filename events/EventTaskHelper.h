#pragma once

#include <map>
#include <vector>

struct ActivityTemplate;
struct EventTaskTemplate;

// Events of several days have tasks for each day. A task's id is day x 100 + number.
class EventTaskHelper {
public:
    static const EventTaskTemplate* getEventTasks(int taskId);
    static std::map<int, std::vector<const EventTaskTemplate*>> getEventTasks();
    static bool isCompleteEventTasks(int activityId, int day);
    // 0 or less once its date has come.
    static int secondsUntilDay(const ActivityTemplate& event, int day);
    // From its date on, once the tasks of the day before are done. Only then do its own count.
    static bool isDayOpen(const ActivityTemplate& event, int day);
};
