#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <vector>

// The game's clock: the server's time, when its days and weeks begin, and what the game does by it while a player is
// logged in. Logging out ends it, and the next login begins a new one. Times are seconds since 1970 unless they are
// said to be left or to last.
//
// Days begin at 11:00 UTC, weeks on Sunday at that time. Scenes learn of it by "99DailyUpdate" (also for a week) and of
// every full hour by "99HourlyUpdate".
class ScheduleManager : public engine::Object {
public:
    static ScheduleManager* getInstance();
    static void destroyInstance();

    // --- the clock ---

    // What a login told, and the device's uptime when it did.
    void setServerTime(int serverTime, int uptime);
    bool isServerTimeSet() const { return m_serverTimeSet; }
    // Runs on with the device's uptime. Before a login it is the uptime.
    static int getServerTime();
    // 0 before a login, for whoever has to know that.
    static int knownServerTime();
    int getServerTimeInDay() const;
    // Of the zone that the game's days go by, in seconds; and when its day begins, in the UTC day.
    static int getUTCOffset() { return -25200; }
    static int getUTCRefreshTime() { return 39600; }

    // At once if it is due, and not with the next of the regular checks. It may end in a log-out.
    void turnDay();
    int getPrevDailyUpdateTime() const;
    int getPrevWeeklyUpdateTime() const;
    // Seconds left.
    int getNextDailyUpdateTime() const;
    // Seconds left since the last reset was carried out, for countdowns.
    int getNextDailyTimesCD() const;
    int getNextWeeklyTimesCD() const;
    // 0 is Sunday.
    static int getWeekDay(int64_t time);
    // Counts the game's days.
    static int dayOf(int time);
    // By this clock or by the server's, which may differ by a second.
    static bool mayDayHaveTurnedSince(int time);

    // --- periodic jobs ---

    // Once the save is read.
    void startBackgroundUpdate();
    // What the map needs to know once after the start.
    void firstRequest();
    // A list of mails has arrived: the next one is due a full period later.
    void resetMailUpdateTime();

    // --- stamina: a point in 360 seconds up to the maximum ---

    static constexpr int StaminaPeriod = 360;
    // The present count or the maximum has changed. Begins to count for the next point, or stops.
    void updateStaminaTiming(int stamina, int maximum);
    void setStaminaTime(int time) { m_staminaTime = time; }
    // Since when the next point is counted.
    int staminaTime() const { return m_staminaTime; }

    // --- delayed events ---

    // Runs after so many seconds of the server, once or again and again, unless the player logs out before.
    void addCustomDelayTimeEvent(int delay, std::function<void()> callback, bool repeat);

    // --- sessions, for attribution ---

    // The application goes to the background (true) or is back.
    void checkUserSession(bool background);

private:
    struct DelayedEvent {
        int delay;
        int startTime;
        bool repeat;
        std::function<void()> callback;
        bool isOver = false;
    };

    void update();
    void updateStamina(int now);
    void initStaminaTimingStatus();
    void weeklyUpdate(int now);
    void dailyUpdate(int now);
    void hourlyUpdate(int now);
    void friendUpdate(int now);
    void mailUpdate(int now);
    void scheduleDailyGoalTaskUpdate(int now);
    int getNextDailyGoalTaskUpdateTime() const;
    void fullServerEventUpdate(int now);
    void lookBookEventUpdate(int now);
    void trackDayBoundary(int now);
    void runDelayedEvents(int now);

    static engine::Ref<ScheduleManager> m_pInstance;

    int m_frameCount = 0;
    bool m_serverTimeSet = false, m_isPlaying = false, m_firstRequested = false;
    int m_syncServerTime = 0, m_syncUptime = 0;
    // When each job ran last, or runs next.
    int m_dailyTime = 0, m_weeklyTime = 0, m_hourlyTime = 0;
    int m_friendTime = 0, m_mailTime = 0, m_fullServerTime = 0, m_dailyGoalTime = 0;
    bool m_staminaTiming = false;
    int m_staminaTime = 0;
    int m_sessionStart = 0, m_sessionPause = 0;
    bool m_dayEndTracked = false;
    std::vector<DelayedEvent> m_delayEvents;
};
