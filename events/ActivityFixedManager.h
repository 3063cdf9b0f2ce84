#pragma once

#include "config/ActivityType.h"
#include "framework/Singleton.h"

#include <map>

// The events that don't begin by the calendar but when the player passes a level, and when they did. The server keeps
// these times; the save brings them back.
class ActivityFixedManager : public AccountModel<ActivityFixedManager> {
public:
    // An event begins only once.
    void setActivityTime(int id, int time) { startTimes_.try_emplace(id, time); }
    // -1 for one that hasn't begun.
    int getActivityTime(int id) const;
    // Of the first event of this type.
    int getActivityTime(ActivityType type) const;
    void clearActicityMap() { startTimes_.clear(); }

    enum OpenType : int { ByCalendar = 1, ByLevel = 2 };
    // Begins all events that open this way, by this value of their `StartTime`.
    void checkOpenActivity(int openType, int value);

private:
    std::map<int, int> startTimes_;
};
