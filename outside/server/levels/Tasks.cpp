// Tasks of the day and of the week, the boxes for their points, and the sign-in calendar.
#include "outside/server/levels/Tasks.h"

#include "config/ItemCount.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/shops/Purchases.h"

#include <algorithm>

namespace outside {

namespace {

// What the handlers here return as their result. Done goes with the rewards in the reply, the
// others leave the player's record as it was.
enum { Done = 0, NothingToGet = 1, TooFewPoints = 2, Failed = 9 };
constexpr int freeStamina = 67, weeklyBox = 2;

Tasks& tasksOf(Call& call) { return call.player().state<Tasks>(); }

// --- tasks ---

// Weekly tasks have no cards.
int cardOf(const DailyTaskTemplate& task) { return task.PackageID; }
int cardOf(const WeekTaskTemplate&) { return 0; }

// Counts come from the period, but a monthly card isn't counted: whether it runs is asked anew at
// each call. A running card shows its full target and at least 1, so Para2 of 5 gives 5 and Para2
// of 0 gives 1; without a running card it is 0.
template <class Row>
int progressOf(Call& call, const Row& task, const TaskPeriod& period)
{
    const int type = leadingInt(task.Para1);
    if (type != Task::MonthlyCard) return engine::valueOr(period.counts, type);
    return call.player().state<Purchases>().isCardRunning(cardOf(task), call.now) ? std::max(1, leadingInt(task.Para2))
                                                                                  : 0;
}

// The level in TaskStart must have a rank above F, and each task can be fetched once per period.
// The save's "current" doesn't look at either, so a task can show full progress there and still
// not wait here.
template <class Row>
bool waits(Call& call, const Row& task, const TaskPeriod& period)
{
    const bool isOpen = engine::valueOr(call.player().levels, task.TaskStart).rank > F;
    if (!isOpen || period.received.contains(task.id())) return false;
    const int progress = progressOf(call, task, period);
    switch (leadingInt(task.Para1)) {
    case Task::MonthlyCard:
        return progress > 0;
    // This one depends on the time of day, not on a count. Para2 and Para3 are minutes since the
    // day began: 720 and 840 open it from second 43200 to second 50400, both included.
    case freeStamina: {
        const int time = secondsADay - secondsToNextDay(call.now);
        return time >= leadingInt(task.Para2) * 60 && time <= leadingInt(task.Para3) * 60;
    }
    default:
        return progress >= leadingInt(task.Para2);
    }
}

// What one request grants.
struct Grant {
    std::vector<int> ids;
    Items rewards;
    int points = 0;

    // An unknown or unready task is passed over without an error, so the others of the same
    // request still count. It is marked as received at once, which makes a repeated id in one list
    // fail in waits() the second time.
    template <class Row>
    void takeIfWaiting(Call& call, const Row* task, TaskPeriod& period)
    {
        if (!task || !waits(call, *task, period)) return;
        period.received.insert(task->id());
        ids.push_back(task->id());
        points += task->Point;
        if (leadingInt(task->Para1) != Task::MonthlyCard)
            return add(rewards, sumOf({{task->RewardId, task->RewardNum}}));
        // A card task pays what the card's own package row lists, in place of RewardId and
        // RewardNum.
        const PackageTemplate& card = PackageTemplate::get(cardOf(*task));
        add(rewards, sumOf(itemsOf(card.ItemIdRun(), card.ItemNumRun())));
    }

    // Points of daily tasks go to the week as well: tasks worth 10 and 20 add 30 to the week here
    // and 30 to the day in rewardDailyTasks(). Weekly tasks add to the week alone.
    int answer(Call& call) const
    {
        give(call.player(), rewards, call.now);
        tasksOf(call).week.points += points;
        count(call, Task::TaskPoints, points);
        call.reply("rewards", rewards);
        call.reply("id_success", ids);
        call.reply("point", points);
        return Done;
    }
};

// Answers Done even when nothing waited, with empty lists and 0 points, whereas the weekly request
// then answers NothingToGet.
int rewardDailyTasks(Call& call)
{
    Grant grant;
    TaskPeriod& day = tasksOf(call).day;
    for (const int id : call.get<std::vector<int>>("dtask"))
        grant.takeIfWaiting(call, DailyTaskTemplate::find(id), day);
    day.points += grant.points;
    return grant.answer(call);
}

int rewardWeeklyTask(Call& call)
{
    Grant grant;
    grant.takeIfWaiting(call, WeekTaskTemplate::find(call.number("dtask")), tasksOf(call).week);
    return grant.ids.empty() ? NothingToGet : grant.answer(call);
}

// Points are a threshold and aren't spent: with 80 points the boxes at 60 and at 80 both open.
// Both refusals come before the box is marked, so a refused one can be asked for again.
int rewardPoints(Call& call)
{
    const DailyTaskIntegrateTemplate* box = DailyTaskIntegrateTemplate::find(call.number("reward_id"));
    if (!box) return Failed;
    TaskPeriod& period = box->Type == weeklyBox ? tasksOf(call).week : tasksOf(call).day;
    if (period.boxes.contains(box->id())) return NothingToGet;
    if (period.points < box->Point) return TooFewPoints;
    period.boxes.insert(box->id());

    Items rewards = sumOf(itemsOf(box->RewardIdRun(), box->RewardNumRun()));
    // The extra reward depends on the event being open when the box is fetched, not when the
    // points were earned.
    if (box->Activityid > 0 && isEventOpen(call.player(), box->Activityid, call.now))
        add(rewards, sumOf({{box->ActivityReward1, box->ActivityNum3}}));
    grant(call, rewards);
    return Done;
}

// --- the calendar ---

int dayAfter(int signedDay)
{
    constexpr int daysOnPage = 30;
    // From 0 it leads to 101, from 105 to 106, and from 130 to 201, the first day of the next
    // page.
    return signedDay == 0 || signedDay % 100 == daysOnPage ? signedDay / 100 * 100 + 101 : signedDay + 1;
}

// The client names the day, but only the one after the last signed is taken. Days of absence skip
// nothing, since lastSigned moves by signing alone.
int signIn(Call& call)
{
    Tasks& tasks = tasksOf(call);
    if (tasks.signedOn == dayOf(call.now)) return NothingToGet;
    const SignInTemplate* day = SignInTemplate::find(call.number("sign"));
    if (!day || day->id() != dayAfter(tasks.lastSigned)) return Failed;
    tasks.lastSigned = day->id();
    tasks.signedOn = dayOf(call.now);

    const Items reward = sumOf({{day->ItemId, day->ItemNum}});
    give(call.player(), reward, call.now);
    count(call, Task::SignIn);
    call.reply("reward", reward);
    call.reply("cd", secondsToNextDay(call.now));
    return Done;
}

// --- what goes on by itself ---

// A task counts before its level has opened it.
void countForTasks(Call&, Player& player, const Deed& deed)
{
    if (!deed.reaches(Deed::DailyTasks)) return;
    Tasks& tasks = player.state<Tasks>();
    // Both periods count the same deed, each on its own, so fetching or resetting the day doesn't
    // touch the week.
    for (TaskPeriod* period : {&tasks.day, &tasks.week}) raise(period->counts[deed.type], deed.amount);
}

// Rewards not fetched by now are lost with their counts. player.day must already be the new day
// here; comparing weeks, not single days, also covers a long absence. The calendar goes on where
// it was.
void beginAnew(Call&, Player& player, int64_t formerDay)
{
    Tasks& tasks = player.state<Tasks>();
    tasks.day = {};
    if (weekOfDay(formerDay) != weekOfDay(player.day)) tasks.week = {};
}

// Every row of the table is written, also those without progress. Boxes appear only once opened,
// each with the value 1.
template <class Row>
void addPeriod(Call& call, Save& save, const std::string& name, const TaskPeriod& period)
{
    JsonObject tasks;
    for (const Row& task : Row::all()) {
        JsonObject state;
        state("current", progressOf(call, task, period));
        state("received", period.received.count(task.id()));
        tasks(task.Key, state);
    }
    std::map<int, int> boxes;
    for (const int box : period.boxes) boxes[box] = 1;
    save(name, tasks);
    save(name + "_point", boxes);
    save(name + "_point_num", period.points);
}

void addToSave(Call& call, Save& save)
{
    const Tasks& tasks = tasksOf(call);
    addPeriod<DailyTaskTemplate>(call, save, "daily_task", tasks.day);
    addPeriod<WeekTaskTemplate>(call, save, "week_task", tasks.week);
    JsonObject calendar;
    calendar("lastid", tasks.lastSigned);
    // 0 tells that today's sign-in is still to be had.
    calendar("cd", tasks.signedOn == dayOf(call.now) ? secondsToNextDay(call.now) : 0);
    save("daily_sign", calendar);
}

constexpr Endpoint endpoints[] = {
    {"/getdtaskreward", "dtask:[] stamina:i tranid:t?", rewardDailyTasks},
    {"/getwtaskreward", "dtask:i stamina:i tranid:t?", rewardWeeklyTask},
    {"/receivedailytaskpointreward", "reward_id:i stamina:i tranid:t?", rewardPoints},
    {"/dailysign", "sign:i stamina:i tranid:t?", signIn},
};

} // namespace

Feature tasksFeature()
{
    return {.endpoints = endpoints, .save = addToSave, .newDay = beginAnew, .count = countForTasks};
}

} // namespace outside
