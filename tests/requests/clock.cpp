/*
 * Sets the server's time to chosen moments, lets it run on and checks what falls due: resets,
 * polls, stamina, delayed events and the reports about a session. The fixture starts at noon on a
 * Thursday; setTime() ties a server time to the current uptime, so that Clock::advance() moves
 * both. Most of the work happens in the frames after startBackgroundUpdate(), which is why sleep()
 * lets some follow its jump.
 */
#include "tests/support/Home.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/GdprManager.h"

namespace {

constexpr int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
constexpr int Thursday = 1'767'225'600; // the first of January 2026, 00:00 UTC
constexpr int Sunday = Thursday + 3 * Day;

class ServerClock : public Home {
protected:
    ServerClock() { setTime(Thursday + 12 * Hour); }

    void setTime(int time) { clock().setServerTime(time, static_cast<int>(Clock::uptime())); }
    static ScheduleManager& clock() { return *ScheduleManager::getInstance(); }
    static int now() { return ScheduleManager::getServerTime(); }
    // Without a frame in between, as when the application is in the background.
    void sleep(int seconds)
    {
        // The time passes in one jump, so whatever was due in between is found by these frames
        // together.
        Clock::advance(seconds);
        player.step(12);
    }
};

} // namespace

TEST_F(ServerClock, DaysBeginAtElevenAndWeeksOnSunday)
{
    struct Case {
        int time, previousDay, secondsToNextDay, previousWeek;
    };
    constexpr int Eleven = 11 * Hour;
    const Case cases[] = {
        {Sunday + Eleven - 1, Sunday - Day + Eleven, 1, Sunday - 7 * Day + Eleven},
        {Sunday + Eleven, Sunday - Day + Eleven, 0, Sunday - 7 * Day + Eleven},
        {Sunday + Eleven + 1, Sunday + Eleven, Day - 1, Sunday + Eleven},
        {Sunday + 3 * Day, Sunday + 2 * Day + Eleven, Eleven, Sunday + Eleven},
    };
    for (const Case& expected : cases) {
        setTime(expected.time);
        EXPECT_EQ(clock().getPrevDailyUpdateTime(), expected.previousDay);
        // Despite the name this is the number of seconds left, the same as the next call gives.
        EXPECT_EQ(clock().getNextDailyUpdateTime(), expected.secondsToNextDay);
        EXPECT_EQ(clock().getNextDailyTimesCD(), expected.secondsToNextDay);
        EXPECT_EQ(clock().getPrevWeeklyUpdateTime(), expected.previousWeek);
    }
    Clock::advance(100);
    EXPECT_EQ(now(), Sunday + 3 * Day + 100);
}

TEST_F(ServerClock, StaminaGrowsByAPointEverySixMinutes)
{
    ItemDataManager& items = *ItemDataManager::getInstance();
    const auto stamina = [&] { return items.getItemCountById(ItemId::Stamina); };
    items.setItemCountById(ItemId::Stamina, 10);
    items.setMaxStamina(30);
    clock().startBackgroundUpdate();
    const int start = now();
    clock().setStaminaTime(start);

    // A point needs more than the full 360 seconds. The second left over isn't lost: staminaTime()
    // moves by 360 and not to the present.
    sleep(360);
    EXPECT_EQ(stamina(), 10);
    sleep(1);
    EXPECT_EQ(stamina(), 11);
    EXPECT_EQ(clock().staminaTime(), start + 360);
    // 7301 seconds have gathered by now, good for 20 points, which would make 31. The maximum of
    // 30 cuts that off.
    sleep(7300);
    EXPECT_EQ(stamina(), 30);
    sleep(3600);
    EXPECT_EQ(stamina(), 30);
    // Who has spent some waits a whole period again.
    items.changeStamina(-5, false);
    EXPECT_EQ(clock().staminaTime(), now());
}

TEST_F(ServerClock, ResetsAndPollsKeepTheirTimes)
{
    std::map<std::string, int> heard;
    const Ref<EventListener> listeners[] = {Events::get().on("99DailyUpdate", [&](Event&) { ++heard["day"]; }),
                                            Events::get().on("99HourlyUpdate", [&](Event&) { ++heard["hour"]; })};
    GameManager& game = *GameManager::getInstance();
    setTime(Sunday + 20 * Minute + 5);
    clock().startBackgroundUpdate();
    game.summaryData.shareCount = 3;
    game.friendDailyStamina = 30;
    game.contestData.voteCount = 9;
    LBEventModel& lookbookEvents = *LBEventModel::getInstance();
    lookbookEvents.enterCount = 4;
    lookbookEvents.countResetTime = now() + 11 * Hour;
    wait();
    servers.journal.clear();
    const auto polls = [&](const char* path) { return servers.journal.count(path); };

    // From 00:20:05 to 00:50:05 no hour turns. Each list is fetched once, however many turns were
    // missed.
    sleep(30 * Minute);
    EXPECT_EQ(heard["hour"], 0);
    for (const char* path : {"/flist", "/getfinvites", "/maillist", "/lbgetnotify"}) EXPECT_EQ(polls(path), 1) << path;
    // Who looks into the mailbox has the next mails five minutes later.
    Clock::advance(200);
    game.refreshMailList(false);
    wait();
    // The friends were last fetched 400 seconds ago and are due, the mails just 200 seconds ago.
    // Another 200 seconds make the mails due and bring the clock to 01:00:05.
    sleep(200);
    EXPECT_EQ(polls("/flist"), 2);
    EXPECT_EQ(polls("/maillist"), 2);
    sleep(3 * Minute + 20);
    EXPECT_EQ(polls("/maillist"), 3);
    EXPECT_EQ(heard["hour"], 1);
    sleep(5 * Hour); // once for all that was missed
    EXPECT_EQ(heard["hour"], 2);

    EXPECT_EQ(heard["day"], 0);
    EXPECT_EQ(game.summaryData.shareCount, 3);
    // It is now past eleven on Sunday, where day and week begin together, and the event is heard
    // twice. The lookbook's count stays until 11:20:05.
    sleep(5 * Hour); // a new day and a new week
    EXPECT_EQ(heard["day"], 2);
    EXPECT_EQ(game.summaryData.shareCount, 0);
    EXPECT_EQ(game.friendAcceptStamina, 30);
    EXPECT_EQ(game.contestData.voteCount, 0);
    EXPECT_EQ(lookbookEvents.enterCount, 4);
    sleep(Hour);
    EXPECT_EQ(lookbookEvents.enterCount, 0); // its weeks have an end of their own
    // Seven days are added to the old end, not to the moment of the reset, so the hour of the day
    // doesn't drift.
    EXPECT_EQ(lookbookEvents.countResetTime, Sunday + 20 * Minute + 5 + 11 * Hour + 7 * Day);
    for (EventListener* listener : listeners) Events::get().remove(listener);
}

TEST_F(ServerClock, DelayedEventsRunOnceOrAgainAndAgain)
{
    clock().startBackgroundUpdate();
    std::string heard;
    clock().addCustomDelayTimeEvent(
        300, [&] { heard += "once "; }, false);
    clock().addCustomDelayTimeEvent(
        100, [&] { heard += "often "; }, true);
    sleep(98);
    EXPECT_EQ(heard, "");
    // 112 seconds have passed, and the next run is due 100 after that. Counted from 100 instead,
    // it would come within the following 98.
    sleep(14); // counts from here on
    EXPECT_EQ(heard, "often ");
    sleep(98);
    EXPECT_EQ(heard, "often ");
    sleep(100);
    EXPECT_EQ(heard, "often once often ");

    // A log-out within an event ends all others.
    clock().addCustomDelayTimeEvent(
        0, [] { ScheduleManager::destroyInstance(); }, false);
    // Events run in the order they were added: the repeated one is heard once more, then the
    // log-out comes, and this one is dropped.
    clock().addCustomDelayTimeEvent(
        0, [&] { heard += "too late"; }, false);
    sleep(1000);
    EXPECT_EQ(heard, "often once often often ");
}

TEST_F(ServerClock, ShortPausesDontEndASession)
{
    GdprManager::getInstance()->functionAllOpen();
    clock().startBackgroundUpdate();
    const int start = now();
    const auto leave = [this](int after, int pause) {
        android.clearCalls();
        Clock::advance(after);
        clock().checkUserSession(true);
        Clock::advance(pause);
        clock().checkUserSession(false);
        return android.last("trackAppsFlyerEvent").text;
    };
    // The first stay lasts from 0 to 8 and the second begins at 15. A pause of 7 seconds is passed
    // over, so the report below runs from 0 to 40 and includes it.
    EXPECT_EQ(leave(8, 7), "");
    const auto report = [](int begin, int end) {
        return testing::HasSubstr("stime:i_" + std::to_string(begin) + ";etime:i_" + std::to_string(end) +
                                  ";period:i_" + std::to_string(end - begin));
    };
    EXPECT_THAT(leave(25, 100), report(start, start + 40));
    // She is back at 140 and leaves at 148. The 20 seconds after that are long enough to end the
    // session.
    EXPECT_THAT(leave(8, 20), report(start + 140, start + 148));

    // Who logs out while the game is in the background has been told of already.
    Clock::advance(60);
    clock().checkUserSession(true);
    // Clears what leaving has reported, so that the check sees the log-out alone.
    android.clearCalls();
    ScheduleManager::destroyInstance();
    EXPECT_EQ(android.last("trackAppsFlyerEvent").text, "");
}

TEST_F(ServerClock, AStayBeyondMidnightCountsAsTwo)
{
    GdprManager::getInstance()->functionAllOpen();
    // Five seconds before midnight UTC, which the wait of ten then crosses. This limit isn't the
    // one at eleven.
    setTime(Thursday + Day - 5);
    clock().startBackgroundUpdate();
    BrightmereHelper::s_loginTime = now() - 100;
    const int session = BrightmereHelper::s_sessionId;
    servers.journal.clear();
    player.wait(10);
    EXPECT_EQ(BrightmereHelper::s_sessionId, session + 1);
    std::string sent;
    for (const auto& entry : servers.journal.entries())
        if (entry.host != "game") sent += entry.sent;
    for (const char* event : {"background", "sessionRecord", "backgroundDetail", "currency", "login"})
        EXPECT_THAT(sent, testing::HasSubstr(event));
    // It is static and would carry over into the next test.
    BrightmereHelper::s_loginTime = 0;
}
