// Five days of gifts and tasks for a player who was away for long.
#include "outside/server/friends/Returns.h"

#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/Purchases.h"

namespace outside {

namespace {

enum { Done = 0, NotYet = 1, ClaimedBefore = 2, NobodysCode = 4, Failed = 9 };
constexpr int returnFunction = 16;
constexpr int daysOfWelcome = 5, daysWithGifts = 3, tasksOfDay = 3;

// content/server/returns.json
struct Welcome {
    int daysAway = 14;
    Items forCode{{Diamonds, 30}};
    Mail letter; // with what she has earned and not taken in her days of welcome
    static void members(auto& welcome, auto member)
    {
        member("daysAway", welcome.daysAway), member("forCode", welcome.forCode), member("letter", welcome.letter);
    }
};

const Welcome& welcomeOf(const Call& call) { return call.content.get<Welcome>("returns.json"); }
const Homecoming& homecomingOf(const Player& player) { return player.state<Homecoming>(); }

// From 1; 0 while she isn't being welcomed.
int dayOfWelcome(const Player& player, int64_t now)
{
    // Days are counted in full spans from began: 90000 seconds after it, one span has passed,
    // which gives 1 + 1 = 2. Without the check of began, 0 would be taken for a real start.
    const int64_t began = homecomingOf(player).began, day = (now - began) / secondsADay + 1;
    return began > 0 && day >= 1 && day <= daysOfWelcome ? static_cast<int>(day) : 0;
}

// --- a gift for each of the first days ---

int getCheckIns(Call& call)
{
    const int today = dayOfWelcome(call.player(), call.now);
    if (today == 0) return Failed;
    std::map<int, int> days;
    // On day 2 she sees days 1 and 2; from day 3 to day 5 she sees all three.
    for (int day = 1; day <= std::min(today, daysWithGifts); ++day)
        days[day] = homecomingOf(call.player()).checkIns.contains(day);
    call.reply("recall_task_sign", days);
    return Done;
}

const ReturnSignInTemplate* giftOf(int day)
{
    // The rows are 101 to 103. The range is checked first, because checkIn passes on a number from
    // the client, which could otherwise reach some other row.
    return day >= 1 && day <= daysWithGifts ? ReturnSignInTemplate::find(100 + day) : nullptr;
}

int checkIn(Call& call)
{
    const int day = call.number("sign_id");
    const ReturnSignInTemplate* gift = giftOf(day);
    if (!gift) return Failed;
    // A missed day can be made up for as long as the welcome lasts. After it today is 0, and every
    // day is refused here.
    if (day > dayOfWelcome(call.player(), call.now)) return NotYet;
    // The insertion is also the test: it fails for a day that is already there, before anything is
    // granted.
    if (!call.player().state<Homecoming>().checkIns.insert(day).second) return ClaimedBefore;
    grant(call, {{gift->ItemId, gift->ItemNum}});
    return Done;
}

// --- tasks ---

bool isBonus(const ReturnTaskTemplate& task) { return task.id() % 100 == 0; }

// The type has to match first. Then DesignedWith wants the text of para3 among the details, and
// MaterialsByStar wants its number as the first detail; for other types the details don't matter.
bool isAskedFor(const ReturnTaskTemplate& task, const Deed& deed)
{
    enum { DesignedWith = 20, MaterialsByStar = 21 };
    if (leadingInt(task.para1) != deed.type) return false;
    if (deed.type == DesignedWith) return std::ranges::count(deed.details, task.para3, &engine::Value::asText) > 0;
    return deed.type != MaterialsByStar ||
           (!deed.details.empty() && deed.details.front().asInt() == leadingInt(task.para3));
}

void countDeed(Call& call, Player& player, const Deed& deed)
{
    const int today = deed.reaches(Deed::ReturnTasks) ? dayOfWelcome(player, call.now) : 0;
    if (today == 0) return;
    for (const ReturnTaskTemplate& task : ReturnTaskTemplate::all()) {
        // The hundreds of an id are its day: 203 belongs to day 2 and counts from then until the
        // welcome ends, but not on day 1.
        if (task.id() / 100 > today || !isAskedFor(task, deed)) continue;
        int& progress = player.state<Homecoming>().progress[task.id()];
        if (progress < leadingInt(task.para2)) raise(progress, deed.amount);
    }
}

bool isDone(const Homecoming& she, const ReturnTaskTemplate& task)
{
    if (!isBonus(task)) return engine::valueOr(she.progress, task.id()) >= leadingInt(task.para2);
    // The bonus task 200 needs 201, 202 and 203 to be claimed; that they are done isn't enough.
    for (int number = 1; number <= tasksOfDay; ++number)
        if (!she.claimed.contains(task.id() + number)) return false;
    return true;
}

int claimTask(Call& call)
{
    const ReturnTaskTemplate* task = ReturnTaskTemplate::find(call.number("taskid"));
    const int today = dayOfWelcome(call.player(), call.now);
    if (!task || today == 0) return Failed;
    if (task->id() / 100 > today || !isDone(homecomingOf(call.player()), *task)) return NotYet;
    // Comes after the check of isDone, since a task that is once in claimed can't be claimed
    // again.
    if (!call.player().state<Homecoming>().claimed.insert(task->id()).second) return ClaimedBefore;
    grant(call, {{task->rewardId, task->rewardNum}});
    return Done;
}

// --- when she is back, and when the days of welcome are over ---

void sendPresents(Call& call)
{
    const int64_t began = homecomingOf(call.player()).began;
    // Until the fifth day is over she can still take everything herself.
    if (began == 0 || call.now < began + daysOfWelcome * int64_t{secondsADay}) return;
    Items presents;
    // The day on which she was last seen, so noticeHer must not move lastSeen before this call. If
    // that was day 2, she gets the gifts of days 1 and 2, but not the third.
    const int lastDay = dayOfWelcome(call.player(), homecomingOf(call.player()).lastSeen);
    for (int day = 1; day <= lastDay; ++day)
        if (const auto* gift = giftOf(day); gift && call.player().state<Homecoming>().checkIns.insert(day).second)
            add(presents, sumOf({{gift->ItemId, gift->ItemNum}}));
    // The first pass puts the single tasks into claimed, and only then can isDone find their bonus
    // task done in the second.
    for (const bool isForWholeDay : {false, true}) // which asks for all the others
        for (const ReturnTaskTemplate& task : ReturnTaskTemplate::all()) {
            if (isBonus(task) != isForWholeDay || !isDone(homecomingOf(call.player()), task)) continue;
            if (call.player().state<Homecoming>().claimed.insert(task.id()).second)
                add(presents, sumOf({{task.rewardId, task.rewardNum}}));
        }
    call.player().send(welcomeOf(call).letter, presents, call.now);
}

// Serves new players too: their lastSeen is 0, which counts as no absence, so they only get a time
// from which a later one can be measured.
void noticeHer(Call& call)
{
    constexpr int hour = 3600;
    const int64_t lastSeen = homecomingOf(call.player()).lastSeen;
    if (call.now - lastSeen < hour) return;
    sendPresents(call);
    Homecoming& she = call.player().state<Homecoming>();
    she.lastSeen = call.now;
    const bool wasAway = lastSeen > 0 && call.now - lastSeen >= int64_t{welcomeOf(call).daysAway} * secondsADay;
    // lastSeen has moved on by now, so a player who hasn't unlocked the function yet won't be
    // welcomed for this absence later.
    if (!wasAway || !isFunctionUnlocked(call.player(), returnFunction)) return;
    // Check-ins, claimed tasks and progress begin empty, which is another reason why sendPresents
    // has to run before. recalledBy is kept, so that coming back twice during one event doesn't
    // allow a second code.
    she = {.lastSeen = call.now,
           .began = call.now + secondsToNextDay(call.now) - secondsADay,
           .recalledBy = she.recalledBy};
    renewRecallOffers(call.player());
}

// --- the code of who has called her back ---

int enterCode(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::RecallFriends});
    Player& player = call.player();
    const Player* caller = call.world.look(call.number("recall_code"));
    if (!event || dayOfWelcome(player, call.now) == 0) return Failed;
    if (!caller || !caller->hasSave || caller->code == player.code) return NobodysCode;
    // One code for each event. It is noted only after the checks above, so a wrong code doesn't
    // use up her chance.
    if (!player.state<Homecoming>().recalledBy.emplace(event->id(), caller->code).second) return ClaimedBefore;
    call.reply("uname", caller->name);
    call.reply("ulvl", caller->count(PlayerLevel));
    // An entry that is there already is left alone, so a 1 for a reward the caller has had doesn't
    // fall back to 0.
    call.world.find(caller->code)->state<Recaller>().returned[event->id()].emplace(player.code, 0);
    grant(call, welcomeOf(call).forCode);
    return Done;
}

// --- the save ---

JsonObject describeTasks(const Homecoming& she)
{
    Members tasks;
    for (const ReturnTaskTemplate& task : ReturnTaskTemplate::all()) {
        JsonObject state;
        state("flag", int{she.claimed.contains(task.id())});
        state("num", engine::valueOr(she.progress, task.id()));
        tasks(task.Key, state);
    }
    JsonObject welcome;
    welcome("recall_task_flag", 1);
    welcome("recall_task_begin", she.began);
    welcome("recall_task_status", tasks);
    return welcome;
}

JsonObject describeRecall(const Call& call, int event)
{
    const auto& recalledBy = homecomingOf(call.player()).recalledBy;
    JsonObject recall;
    recall("atv_id", event);
    // enterCode grants the gift together with storing the code, so a stored code means that she
    // has had it.
    recall("rcv_rw_flag", int{recalledBy.contains(event)});
    const Recaller& she = std::as_const(call.player()).state<Recaller>();
    recall("shr_flag", int{she.hasSharedToday});
    recall("shr_rw_flag", int{she.hasPresentOfToday});
    if (const Player* caller = call.world.look(engine::valueOr(recalledBy, event))) {
        recall("uname", caller->name);
        recall("ulvl", caller->count(PlayerLevel));
    }
    return recall;
}

void addToSave(Call& call, Save& save)
{
    // The two parts don't depend on each other: tasks are sent during her own days of welcome, the
    // recall while its event runs.
    if (dayOfWelcome(call.player(), call.now) > 0) save("recall_task_info", describeTasks(homecomingOf(call.player())));
    const ActivityTemplate* event = runningEvent(call, ActivityType::RecallFriends);
    if (event) save("shr_rcv_code_status", describeRecall(call, event->id()));
}

constexpr Endpoint endpoints[] = {
    {"/getrecalltaskstatus", "", getCheckIns},
    {"/getrecalltasksignreward", "sign_id:i tranid:t", checkIn},
    {"/getrecalltaskreward", "taskid:i tranid:t", claimTask},
    {"/receiverecallcode", "activity_id:i recall_code:i tranid:t", enterCode},
};

} // namespace

Feature returnsFeature()
{
    return {.endpoints = endpoints, .save = addToSave, .newPlayer = noticeHer, .due = noticeHer, .count = countDeed};
}

} // namespace outside
