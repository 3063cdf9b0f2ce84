/*
 * Ties the server's time at login to the device's uptime and runs the game's timed work by the
 * resulting clock. setServerTime has to come before startBackgroundUpdate, which derives the
 * starting times of the jobs from that clock and schedules update(). At every tenth call update()
 * reads the time once and hands it to each job in turn, and most jobs compare it with a recorded
 * time of their own. A job or callback may destroy the instance, so the loops compare m_pInstance
 * with this before they go on. Session tracking uses the same clock but is also driven from
 * outside.
 */
#include "Classes/game/util/net/ScheduleManager.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "events/ActivityHelper.h"
#include "events/TransformationActivityModel.h"
#include "events/teams/WorldBossModel.h"

using namespace engine;

namespace {

constexpr int Hour = 3600, Day = 24 * Hour, Week = 7 * Day;
constexpr int PollPeriod = 300;
constexpr int FramesBetweenChecks = 10;
constexpr int ShortPause = 10; // seconds that don't end a session

// Moves a recorded time forward by whole periods, as far as `now` allows. False when not even one has passed.
bool advance(int& time, int now, int period)
{
    // A job that is several periods late runs once, and its time stays on the grid: with time 0,
    // period 300 and now 750 it becomes 600, so the next run is due at 900 and not at 1050.
    if (now - time < period) return false;
    time += (now - time) / period * period;
    return true;
}

// The latest moment before `now` that lies `start` seconds after the beginning of a period.
int previousBoundary(int now, int sincePeriodBegan, int start, int period)
{
    // With a start of 39600, noon (43200) gives now - 3600, and 10:00 (36000) gives now - 82800,
    // which is yesterday. Exactly at the start the result is a whole period ago, so advance()
    // still finds that reset due.
    return now - sincePeriodBegan + start - (sincePeriodBegan > start ? 0 : period);
}

void refreshFriends(FriendType type)
{
    constexpr bool force = true, isAuto = true;
    FriendManager::instance()->refreshFriendList(type, force, {}, isAuto);
}

void refreshMails()
{
    GameManager::getInstance()->refreshMailList(true);
    GameManager::getInstance()->onGetLookBookNotifysReq();
}

void refreshServerEvents()
{
    GameManager::getInstance()->refreshFullServerEvent();
    GameManager::getInstance()->refreshFullServerBuyPackage();
    WorldBossModel::sendGetBossRewardStatus();
}

void trackSession(int start, int end, const char* when)
{
    Log::print(Log::Debug, "QzUtils", "Send User Session Time When Entering %s : %d.", when, end - start);
    AppsflyerHelper::trackEvent("session", {{"stime", start}, {"etime", end}, {"period", end - start}});
}

} // namespace

Ref<ScheduleManager> ScheduleManager::m_pInstance;

ScheduleManager* ScheduleManager::getInstance()
{
    if (!m_pInstance) m_pInstance = Ref<ScheduleManager>::adopt(new ScheduleManager);
    return m_pInstance;
}

void ScheduleManager::destroyInstance()
{
    if (!m_pInstance) return;
    // Needs the instance, as it reads the clock through getInstance(), which would create a new
    // one after the reset below. The jobs are unscheduled before the release because their lambda
    // holds a plain this.
    m_pInstance->checkUserSession(true);
    Scheduler::get().unscheduleAll(m_pInstance.get());
    m_pInstance = nullptr;
}

// --- the clock ---

void ScheduleManager::setServerTime(int serverTime, int uptime)
{
    m_syncUptime = uptime;
    m_syncServerTime = serverTime;
    m_serverTimeSet = true;
    // Follows the three assignments because it reads the clock they set. Boundaries that already
    // lie behind the new time are thereby no longer due.
    m_dailyTime = getPrevDailyUpdateTime();
    m_weeklyTime = getPrevWeeklyUpdateTime();
}

int ScheduleManager::getServerTime()
{
    const ScheduleManager& clock = *getInstance();
    // A login that told 1000 at uptime 50 makes it 1030 at uptime 80. The device's calendar clock
    // plays no part.
    return static_cast<int>(Clock::uptime()) - clock.m_syncUptime + clock.m_syncServerTime;
}

int ScheduleManager::knownServerTime() { return getInstance()->isServerTimeSet() ? getServerTime() : 0; }

int ScheduleManager::getServerTimeInDay() const { return getServerTime() % Day; }

int ScheduleManager::getPrevDailyUpdateTime() const
{
    const int now = getServerTime();
    return previousBoundary(now, now % Day, getUTCRefreshTime(), Day);
}

int ScheduleManager::getPrevWeeklyUpdateTime() const
{
    const int now = getServerTime();
    // Seconds since Sunday 00:00 UTC: Wednesday noon is 3 * 86400 + 43200 = 302400, and the
    // boundary lies 262800 seconds back, on Sunday at 11:00.
    return previousBoundary(now, getWeekDay(now) * Day + now % Day, getUTCRefreshTime(), Week);
}

int ScheduleManager::getNextDailyUpdateTime() const
{
    // 3600 at 10:00 UTC, 0 exactly at 11:00, and 82800 at noon, where the difference is negative
    // and a day is added.
    const int left = getUTCRefreshTime() - getServerTimeInDay();
    return left < 0 ? left + Day : left;
}

// Goes by the recorded reset, so it reaches 0 or less while a reset is due but hasn't run yet.
int ScheduleManager::getNextDailyTimesCD() const { return m_dailyTime + Day - getServerTime(); }

int ScheduleManager::getNextWeeklyTimesCD() const { return m_weeklyTime + Week - getServerTime(); }

int ScheduleManager::getWeekDay(int64_t time)
{
    constexpr int FirstWeekDay = 4; // 1970 began on a Thursday
    return static_cast<int>((time / Day + FirstWeekDay) % 7);
}

// Shifts the time so that the count changes at the refresh time and not at midnight: 125999 is day
// 0, and 126000, which is 11:00 on the second day, is day 1.
int ScheduleManager::dayOf(int time) { return (time - getUTCRefreshTime()) / Day; }

bool ScheduleManager::mayDayHaveTurnedSince(int time)
{
    constexpr int Spare = 2;
    // The margin widens the span at both ends, so doubtful cases count as turned: a time one
    // second after the boundary gives true, although it belongs to the new day.
    return dayOf(time - Spare) != dayOf(getServerTime() + Spare);
}

// --- periodic jobs ---

void ScheduleManager::startBackgroundUpdate()
{
    const int now = getServerTime();
    initStaminaTimingStatus();
    m_weeklyTime = getPrevWeeklyUpdateTime();
    m_dailyTime = getPrevDailyUpdateTime();
    m_hourlyTime = now - now % Hour;
    // These begin at now because their first requests go out right below; the next are due a full
    // period later.
    m_friendTime = m_mailTime = m_fullServerTime = now;
    for (const FriendType type : {FriendType::Game, FriendType::Asking, FriendType::Social}) refreshFriends(type);
    refreshMails();
    GameManager::getInstance()->contestData.initContestListInStatus();
    m_dailyGoalTime = getNextDailyGoalTaskUpdateTime();
    m_sessionStart = now;
    m_sessionPause = 0;
    m_isPlaying = true;
    Scheduler::get().schedule(
        this, "jobs", [this](float) { update(); }, 0);
}

void ScheduleManager::firstRequest()
{
    // The flag is set before anything is sent. It belongs to the instance, so the next login asks
    // again.
    if (std::exchange(m_firstRequested, true)) return;
    refreshServerEvents();
    if (ActivityHelper::isOpen(ActivityType::Transformation))
        TransformationActivityModel::getInstance()->sendGetInfo(false);
}

void ScheduleManager::turnDay()
{
    if (!m_isPlaying) return;
    const int now = getServerTime();
    // Weekly comes first, as among the regular jobs, and may end the instance, hence the check
    // before the daily part. On Sunday both are due, so scenes hear "99DailyUpdate" twice.
    weeklyUpdate(now);
    if (m_pInstance == this) dailyUpdate(now);
}

void ScheduleManager::resetMailUpdateTime() { m_mailTime = getServerTime(); }

void ScheduleManager::update()
{
    if (++m_frameCount < FramesBetweenChecks) return;
    m_frameCount = 0;

    constexpr void (ScheduleManager::*Jobs[])(int) = {
        &ScheduleManager::updateStamina,
        &ScheduleManager::weeklyUpdate,
        &ScheduleManager::dailyUpdate,
        &ScheduleManager::hourlyUpdate,
        &ScheduleManager::friendUpdate,
        &ScheduleManager::mailUpdate,
        &ScheduleManager::scheduleDailyGoalTaskUpdate,
        &ScheduleManager::fullServerEventUpdate,
        &ScheduleManager::lookBookEventUpdate,
        &ScheduleManager::trackDayBoundary,
        &ScheduleManager::runDelayedEvents,
    };
    // One reading for the whole round, so that no two jobs find themselves on different sides of a
    // boundary.
    const int now = getServerTime();
    for (const auto job : Jobs) {
        // Any job may end in a log-out.
        if (m_pInstance != this) return;
        (this->*job)(now);
    }
}

void ScheduleManager::weeklyUpdate(int now)
{
    if (!advance(m_weeklyTime, now, Week)) return;
    GameManager::getInstance()->initWeeklyTaskMaps();
    GameManager::getInstance()->initWeeklyTaskPointMaps();
    Events::get().dispatch("99DailyUpdate");
}

void ScheduleManager::dailyUpdate(int now)
{
    if (!advance(m_dailyTime, now, Day)) return;
    GameManager& game = *GameManager::getInstance();
    // advance() has already moved m_dailyTime, so this is the beginning of the new day.
    game.summaryData.startDay(m_dailyTime);
    game.mysteryShopData.adsRefreshTimes = AdsLotteryHelper::getDailyLimitTimes("2");
    game.friendAcceptStamina = game.friendDailyStamina;
    game.contestData.voteCount = game.contestData.voteContestId = 0;
    DataManager::getInstance()->setVoteContest(-1);
    DataManager::getInstance()->setVoteContestTimes(0);
    game.initDailyTaskMaps();
    game.initDailyTaskPointMaps();
    IapCooldownManager::getInstance()->dailyUpdate();
    // A card still counts in its last second, and several valid cards add just one to the task.
    const auto isValid = [now](const auto& card) { return card.second >= now; };
    if (std::ranges::any_of(game.monthlyCardData.cards, isValid))
        GameTaskUtils::addGameTaskPlane(GameTaskSource::MonthlyCardDay, 1);
    ActivityHelper::onActivityDailyUpdate();
    Events::get().dispatch("99DailyUpdate");
}

void ScheduleManager::hourlyUpdate(int now)
{
    if (!advance(m_hourlyTime, now, Hour)) return;
    GameManager::getInstance()->contestData.initContestListInStatus();
    if (SocialManager::getInstance()->refreshesFriends) SocialManager::getInstance()->getFacebookFriendList();
    Events::get().dispatch("99HourlyUpdate");
}

void ScheduleManager::friendUpdate(int now)
{
    // Stands above the period test, so it runs at every check and not just every 300 seconds.
    SocialManager::getInstance()->updateUserRefreshFriendTime();
    if (!advance(m_friendTime, now, PollPeriod)) return;
    refreshFriends(FriendType::Game);
    refreshFriends(FriendType::Asking);
    if (SocialManager::getInstance()->refreshesFriends) refreshFriends(FriendType::Social);
}

void ScheduleManager::mailUpdate(int now)
{
    // Counts from the actual refresh and not on a fixed grid as advance() does, since
    // resetMailUpdateTime may move the time in between.
    if (now - m_mailTime < PollPeriod) return;
    m_mailTime = now;
    refreshMails();
}

void ScheduleManager::scheduleDailyGoalTaskUpdate(int now)
{
    DailyGoalTaskManager* goals = DailyGoalTaskManager::getInstance();
    if (now < m_dailyGoalTime || goals->getRemainingTime() <= 0) return;
    m_dailyGoalTime = getNextDailyGoalTaskUpdateTime();
    goals->refresh();
}

// When the next of the seven days begins.
int ScheduleManager::getNextDailyGoalTaskUpdateTime() const
{
    // The remainder is what is left of the current day, and the extra second lands just beyond its
    // end: with 180000 seconds left, two days and 7200, the next update is 7201 seconds away.
    return getServerTime() + DailyGoalTaskManager::getInstance()->getRemainingTime() % Day + 1;
}

void ScheduleManager::fullServerEventUpdate(int now)
{
    if (now - m_fullServerTime < PollPeriod) return;
    m_fullServerTime = now;
    refreshServerEvents();
}

void ScheduleManager::lookBookEventUpdate(int now) { LBEventModel::getInstance()->updateWeek(now); }

// --- stamina ---

void ScheduleManager::updateStaminaTiming(int stamina, int maximum)
{
    if (stamina < 0 || maximum < 0) return;
    const bool counts = stamina < maximum;
    // The start is taken only when counting begins. Spending more while a point is already under
    // way doesn't cost the time gathered for it.
    if (counts && !m_staminaTiming) m_staminaTime = save::timeAfter(0);
    m_staminaTiming = counts;
}

void ScheduleManager::initStaminaTimingStatus()
{
    // Sets only the flag and keeps m_staminaTime, so the time since that start still counts.
    if (owned(ItemId::Stamina) < owned(ItemId::MaxStamina)) m_staminaTiming = true;
}

void ScheduleManager::updateStamina(int now)
{
    // The point is there when its period is over, not just full.
    if (!m_staminaTiming || now - m_staminaTime <= StaminaPeriod) return;
    // After 800 seconds these are 2 points. The start then moves on by 720, which leaves 80
    // seconds towards the next point.
    const int points = (now - m_staminaTime) / StaminaPeriod;
    const int room = owned(ItemId::MaxStamina) - owned(ItemId::Stamina);
    // Only what fits below the maximum is reported: 5 points with room for 3 are tracked as 3.
    if (room > 0)
        BrightmereHelper::trackEvent({BrightmereHelper::genSingleRewardItemEvent(
            ItemId::Stamina, std::min(points, room), BrightmereSource::StaminaRecovery)});
    ItemDataManager::getInstance()->changeStamina(points, false);
    m_staminaTime += points * StaminaPeriod;
}

// --- delayed events ---

void ScheduleManager::addCustomDelayTimeEvent(int delay, std::function<void()> callback, bool repeat)
{
    m_delayEvents.push_back({delay, getServerTime(), repeat, std::move(callback)});
}

void ScheduleManager::runDelayedEvents(int now)
{
    // Events that are added meanwhile wait for the next check.
    const std::size_t count = m_delayEvents.size();
    // Goes by index up to the count taken before, since a callback may add events and so move the
    // vector's contents. Finished events are erased only after the loop, which keeps the indices
    // valid.
    for (std::size_t i = 0; i < count && m_pInstance == this; ++i) {
        DelayedEvent& event = m_delayEvents[i];
        if (now - event.startTime < event.delay) continue;
        // A repeated event counts from this run and not from when it was due, so delays add up.
        // All changes to the event come before the callback, after which the reference may no
        // longer hold.
        event.startTime = now;
        event.isOver = !event.repeat;
        // Calls a copy, because the stored function may be moved or destroyed while it runs.
        if (const std::function<void()> callback = event.callback) callback();
    }
    std::erase_if(m_delayEvents, [](const DelayedEvent& event) { return event.isOver; });
}

// --- sessions ---

void ScheduleManager::checkUserSession(bool background)
{
    if (!m_serverTimeSet) return;
    const int now = getServerTime();
    if (background) {
        if (m_sessionStart == 0) return; // it has been told of, or hasn't begun
        // A session this short isn't reported yet. Begun at 100 and left at 107, it goes on if she
        // is back at 112; if she returns at 130, 100 to 107 is reported and a new one begins.
        if (now - m_sessionStart <= ShortPause) {
            m_sessionPause = now;
            return;
        }
        trackSession(m_sessionStart, now, "Background");
        m_sessionStart = m_sessionPause = 0;
        return;
    }
    if (m_sessionPause > 0 && now - m_sessionPause <= ShortPause) return;
    if (m_sessionPause > 0) trackSession(m_sessionStart, m_sessionPause, "Foreground");
    m_sessionStart = now;
    m_sessionPause = 0;
}

// A stay beyond midnight (UTC) counts as two.
void ScheduleManager::trackDayBoundary(int now)
{
    // Checks come several times within a second. The flag ends the session once, and if tracking
    // returns false, the next check in this second tries again.
    if (now % Day == Day - 1 && !m_dayEndTracked) m_dayEndTracked = BrightmereHelper::trackSessionEnd();
    // The flag is cleared only in second 1, so the new session begins once, and only if the end of
    // the old one was tracked.
    if (now % Day != 1 || !std::exchange(m_dayEndTracked, false)) return;

    std::vector<BrightmereEvent> events;
    // Made before the session id goes up, while the login event is made after it.
    if (BrightmereHelper::getBrightmereSessionTime() > 0) events.push_back(BrightmereHelper::genCurrencyEvent());
    ++BrightmereHelper::s_sessionId;
    events.push_back(BrightmereHelper::genLoginEvent(0, true));
    BrightmereHelper::trackEvent(events);
}
