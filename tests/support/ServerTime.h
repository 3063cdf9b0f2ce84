#pragma once

#include "Classes/game/util/net/ScheduleManager.h"
#include "engine/core/Clock.h"

// The time that the game has from its server, without a server.
class ServerTime {
public:
    explicit ServerTime(int64_t time = 1'767'225'600) { set(time); }
    ~ServerTime() { ScheduleManager::destroyInstance(); }

    static void set(int64_t time)
    {
        ScheduleManager::getInstance()->setServerTime(static_cast<int>(time),
                                                      static_cast<int>(engine::Clock::uptime()));
    }
    static void pass(int seconds) { set(ScheduleManager::getServerTime() + seconds); }
};
