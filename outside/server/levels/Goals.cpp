// What players reach: achievements, the goals of their first week, and tasks that a level opens for a while.
#include "config/ItemCount.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Tasks.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"

#include <algorithm>
#include <vector>

namespace outside {

namespace {

enum { Done = 0, NothingToGet = 1, Failed = 9 };

constexpr int goalsEvent = 102, openedByLevel = 2;

// --- achievements ---

int clearedLevels(const Player& player, int first, int last, int lowestRank)
{
    return static_cast<int>(std::ranges::count_if(player.levels, [=](const auto& level) {
        return level.first >= first && level.first <= last && level.second.rank >= lowestRank;
    }));
}

int sideLevels(const Player& player)
{
    return static_cast<int>(std::ranges::count_if(player.levels, [](const auto& level) {
        const auto* chapter = ChapterTemplate::find(level.first / 100);
        // Level 305 is number 5 of chapter 3, and a side level if the chapter's FirstSubline is 5
        // or less. A level without a chapter row isn't counted.
        return level.first < 10000 && chapter && level.first % 100 >= chapter->FirstSubline && level.second.rank > F;
    }));
}

// Achievements that count levels won with a rank or better.
constexpr struct {
    // Both ends belong to the range. One level may count for several kinds: 305 won with S counts
    // for 11, 13 and 14.
    int kind, first, last, lowestRank;
} levelCounts[] = {
    {11, 1, 9999, C}, {12, 10001, 99999, C}, {13, 1, 9999, A},
    {14, 1, 9999, S}, {17, 10001, 99999, A}, {18, 10001, 99999, S},
};

// How much of a kind the player has reached in all.
int countOf(const Player& player, int kind)
{
    // A kind that has a lifetime count is answered here and reaches neither the table nor the
    // switch.
    if (const auto count = lifetimeCount(player, kind)) return *count;
    for (const auto& [levels, first, last, lowestRank] : levelCounts)
        if (levels == kind) return clearedLevels(player, first, last, lowestRank);
    switch (kind) {
    case 15:
        return sideLevels(player);
    case 36:
        return static_cast<int>(std::ranges::count_if(player.items, [](const auto& item) {
            // Item 1020001 counts if 20001 is clothing and she holds at least one of it.
            return item.first > 1000000 && isClothing(item.first - 1000000) && item.second > 0;
        }));
    case 45:
        return player.count(PlayerLevel);
    default:
        // Here the kind is the number of a collection. What counts is what she has ever got, not
        // what she still holds.
        return static_cast<int>(std::ranges::count_if(
            player.firstTimes, [kind](const auto& item) { return collectionOf(item.first) == kind; }));
    }
}

// Each climb goes step by step.
bool waits(const Player& player, const AchievementTemplate& step)
{
    const int id = step.id();
    // A step ending in 01 is open from the start, while 1103 needs 1102 to have been taken. The
    // count comes last, as it may walk through all her levels or items.
    return !player.achievements.contains(id) && (id % 100 == 1 || player.achievements.contains(id - 1)) &&
           countOf(player, leadingInt(step.Para1)) >= leadingInt(step.Para2);
}

int rewardAchievements(Call& call)
{
    Player& player = call.player();
    std::vector<int> rewarded;
    Items rewards;
    for (const int id : call.get<std::vector<int>>("achieve")) {
        const AchievementTemplate* step = AchievementTemplate::find(id);
        // A step that doesn't wait is passed over without failing the others. So is an id named
        // twice, because the first time has put it into achievements.
        if (!step || !waits(player, *step)) continue;
        // Noted at once, so a list of 1101 and then 1102 can bring both in one call; the other way
        // round 1102 is skipped.
        player.achievements.insert(id);
        player.change(step->RewardId, step->RewardNum, call.now);
        // Added up, as several steps may bring the same item.
        rewards[step->RewardId] += step->RewardNum;
        rewarded.push_back(id);
    }
    if (rewarded.empty()) return NothingToGet;
    call.reply("id_success", rewarded);
    call.reply("reward", rewards);
    return Done;
}

// --- the first week; a day's own goal is day x 100 ---

enum GoalState { Reached = 0, Rewarded = 1 };

// 1 to 7, and 8 for the time that is left after them; 0 while the week doesn't run.
int dayOfWeek(const Player& player, int64_t now)
{
    constexpr int afterLastDay = 8;
    for (const auto& [event, start] : player.eventStarts) {
        const ActivityTemplate& row = ActivityTemplate::get(event);
        if (row.ActivityType != goalsEvent || !isEventOpen(player, event, now)) continue;
        // Counted back from the end, in spans of 24 hours from her own start rather than by
        // calendar days. With an OpenTime of 192 hours, 7 full days are left a second after the
        // start, which gives 8 - 7 = 1; in the last 24 hours it is 8 - 0 = 8.
        return afterLastDay - static_cast<int>((start + row.OpenTime * 3600LL - now) / secondsADay);
    }
    return 0;
}

// As the client counts. Of some deeds only the client knows.
bool isAccomplished(const Player& player, const DailyGoalTemplate& goal)
{
    constexpr int communityVisit = 48, contestScore = 85;
    const int kind = leadingInt(goal.para1), target = leadingInt(goal.para2);
    const int sinceWeekBegan = engine::valueOr(player.goalCounts, kind);
    switch (kind) {
    case communityVisit:
    case contestScore:
        return true;
    case Task::Level:
        // Here the target is the number of a level, not an amount.
        return isCleared(player, target);
    // Clothes from before the week count as well, unlike what goalCounts holds.
    case Task::NewClothes:
        return std::ranges::count_if(player.firstTimes, [](const auto& item) { return isClothing(item.first); }) >=
               target;
    case Task::OutfitCompleted:
        return std::ranges::count_if(OutfitsTemplate::all(),
                                     [&](const auto& outfit) { return isCollected(player, outfit); }) >= target;
    case Task::PlayerLevels:
        return player.count(PlayerLevel) >= target;
    case Task::FriendAccepted:
        return std::ssize(player.friends) + sinceWeekBegan >= target;
    default:
        return sinceWeekBegan >= target;
    }
}

bool canBeReached(const Player& player, int goal, int today)
{
    // Outside the week today is 0, so goals of day 1 and later fail here.
    if (!DailyGoalTemplate::find(goal) || goal / 100 > today) return false;
    if (goal % 100 != 0) return isAccomplished(player, DailyGoalTemplate::get(goal));
    // For 300 this walks 301, 302 and so on up to the first id without a row, so the ids of a day
    // must have no gaps. The others must be Rewarded; Reached isn't enough.
    for (int other = goal + 1; DailyGoalTemplate::find(other); ++other)
        if (engine::valueOr(player.goals, other) != Rewarded) return false;
    return true;
}

// The game says when a goal is reached.
int reachGoals(Call& call)
{
    Player& player = call.player();
    const auto goals = call.get<std::vector<int>>("boids");
    const int today = dayOfWeek(player, call.now);
    // A single goal that can't be reached refuses the whole list before anything is stored. An
    // empty list passes.
    if (!std::ranges::all_of(goals, [&](int goal) { return canBeReached(player, goal, today); })) return Failed;
    // A goal that is there already keeps its state; otherwise a Rewarded one would go back to
    // Reached and could be rewarded again.
    for (const int goal : goals) player.goals.try_emplace(goal, Reached);
    return Done;
}

int rewardGoal(Call& call)
{
    const auto goal = call.player().goals.find(call.number("boid"));
    // Neither the day nor the event is asked for again: the state that reachGoals has stored
    // decides.
    if (goal == call.player().goals.end() || goal->second != Reached) return NothingToGet;
    goal->second = Rewarded;
    const DailyGoalTemplate& row = DailyGoalTemplate::get(goal->first);
    const Items reward{{row.rewardId, row.rewardNum}};
    give(call.player(), reward, call.now);
    call.reply("items", listOf(reward));
    return Done;
}

void takeGoals(Call& call, const ActivityTemplate& event, Items& presents)
{
    if (event.ActivityType != goalsEvent) return;
    constexpr int lastDay = 7;
    std::map<int, int>& goals = call.player().goals;
    const auto take = [&](int id) {
        goals[id] = Rewarded;
        const DailyGoalTemplate& row = DailyGoalTemplate::get(id);
        add(presents, sumOf({{row.rewardId, row.rewardNum}}));
    };
    // These go first, because each becomes Rewarded here and canBeReached asks for that below:
    // once 301 and 302 are taken, 300 can follow.
    for (const auto& [id, state] : std::map(goals))
        if (state == Reached) take(id);
    // The last day is passed as today, so that the goals of all seven days qualify, whatever
    // dayOfWeek would say by now.
    for (int day = 1; day <= lastDay; ++day) // their own goals ask for all the others
        if (!goals.contains(day * 100) && canBeReached(call.player(), day * 100, lastDay)) take(day * 100);
}

// --- tasks for a while ---

enum LimitedKind { WithReward = 1, PackageOffer = 2 };

// With these types the number in a task or a deed names a level, so it must be compared and not
// added up.
bool namesLevel(int type) { return type == Task::Level || type == Task::PerfectLevel; }

int targetOf(const LimitTaskTemplate& task)
{
    const int wanted = leadingInt(task.para2);
    // A level task with 305 in para2 has the target 1, as winning that level once is enough. For
    // other types the number itself is the target.
    return wanted && namesLevel(leadingInt(task.para1)) ? 1 : wanted;
}

bool hasRewardWaiting(const std::pair<const int, LimitedTask>& task)
{
    const LimitTaskTemplate& row = LimitTaskTemplate::get(task.first);
    return row.TaskType == WithReward && task.second.progress >= targetOf(row);
}

Items rewardOf(const LimitTaskTemplate& row) { return sumOf(itemsOf(row.rewardIdRun(), row.rewardNumRun())); }

int rewardLimitedTask(Call& call)
{
    Player& player = call.player();
    const auto task = player.limitedTasks.find(call.number("limit_task_id"));
    // The last second still counts. sendRewards begins with the second after it, so a reward is
    // either claimed here or sent by mail, not both.
    if (task == player.limitedTasks.end() || task->second.until < call.now) return NothingToGet;
    if (!hasRewardWaiting(*task)) return NothingToGet;
    const Items rewards = rewardOf(LimitTaskTemplate::get(task->first));
    give(player, rewards, call.now);
    // This keeps the reward from being claimed twice. It comes after the row is looked up, since
    // the iterator is invalid from here on.
    player.limitedTasks.erase(task);
    call.reply("items", rewards);
    return Done;
}

struct Settings {
    Mail letter;
    static void members(auto& settings, auto member) { member("taskLetter", settings.letter); }
};

// What she has done in time and not taken comes by mail.
void sendRewards(Call& call)
{
    const auto& tasks = std::as_const(call.player()).limitedTasks;
    const auto isLeftBehind = [&call](const auto& task) {
        // Package offers, and tasks that ran out before they were done, are not touched.
        return task.second.until < call.now && hasRewardWaiting(task);
    };
    // The search starts anew in each round, because erasing the task makes its iterator invalid.
    // It comes to an end as each round removes the task it has found.
    for (auto task = tasks.begin(); (task = std::ranges::find_if(tasks, isLeftBehind)) != tasks.end();) {
        const LimitTaskTemplate& row = LimitTaskTemplate::get(task->first);
        // A copy, because each task puts its own title on the letter and the content must stay as
        // it is.
        Mail letter = call.content.get<Settings>("letters.json").letter;
        letter.title = row.title;
        call.player().send(std::move(letter), rewardOf(row), call.now);
        call.player().limitedTasks.erase(row.id());
    }
}

// --- counting ---

void countForLimitedTasks(Player& player, const Deed& deed, int64_t now)
{
    for (auto& [id, task] : player.limitedTasks) {
        if (task.until < now) continue;
        const LimitTaskTemplate& row = LimitTaskTemplate::get(id);
        // For levels both numbers name one, so they must be equal: a deed for 305 does nothing for
        // a task that asks for 304. A single fitting deed sets the progress to 1, and more of them
        // don't add to it.
        if (row.TaskType == WithReward && leadingInt(row.para1) == deed.type && leadingInt(row.para2) == deed.amount)
            task.progress = 1;
    }
}

void endOfferOf(Player& player, int package)
{
    // In the row of an offer para1 is the package, not the type of a deed.
    const auto offer = std::ranges::find_if(player.limitedTasks, [package](const auto& task) {
        const LimitTaskTemplate& row = LimitTaskTemplate::get(task.first);
        return row.TaskType == PackageOffer && leadingInt(row.para1) == package;
    });
    if (offer != player.limitedTasks.end()) player.limitedTasks.erase(offer);
}

void countForGoals(Call& call, Player& player, const Deed& deed)
{
    if (deed.reaches(Deed::LimitedTasks)) countForLimitedTasks(player, deed, call.now);
    if (deed.type == Task::PackageBought && !deed.details.empty()) endOfferOf(player, deed.details.front().asInt());
    // Deeds about levels carry a level's number, which makes no sensible sum. Counting goes on in
    // the time after the seventh day, as only 0 stops it.
    if (!deed.reaches(Deed::Goals) || namesLevel(deed.type) || dayOfWeek(player, call.now) == 0) return;
    raise(player.goalCounts[deed.type], deed.amount);
}

void addToSave(Call& call, Save& save)
{
    const Player& player = call.player();
    std::vector<int> waiting;
    // Worked out anew for each save, since a step can begin to wait through any change of levels,
    // items or counts.
    for (const AchievementTemplate& step : AchievementTemplate::all())
        if (waits(player, step)) waiting.push_back(step.id());
    save("achieve_received", player.achievements);
    save("achieve_available", waiting);
    save("bo_info", player.goals);
    save("seven_ext_obj", player.goalCounts);
    save("limit_task", player.limitedTasks);
}

constexpr Endpoint endpoints[] = {
    {"/getachievereward", "achieve:[] stamina:i", rewardAchievements},
    {"/completebo", "boids:[] extra:[]", reachGoals},
    {"/getboreward", "boid:i stamina:i", rewardGoal},
    {"/getlimittaskreward", "limit_task_id:i tranid:t", rewardLimitedTask},
};

} // namespace

void openWithLevel(Player& player, int level, int64_t now)
{
    // With this OpenType, StartTime holds a level and not a time. An event that has started before
    // keeps its first start, so the same level doesn't begin it again.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (event.OpenType == openedByLevel && event.StartTime == level)
            player.eventStarts.try_emplace(event.id(), now - 1);
    // Unlike an event, a task is set anew whenever this runs for its level, and its earlier
    // progress is lost. OpenTime is in minutes here, so 90 gives 5400 seconds, while dayOfWeek
    // reads that of an event as hours.
    for (const LimitTaskTemplate& task : LimitTaskTemplate::all())
        if (task.StartTime == level) player.limitedTasks[task.id()] = {.until = now + task.OpenTime * 60};
}

Feature goalsFeature()
{
    return {
        .endpoints = endpoints, .save = addToSave, .due = sendRewards, .eventOver = takeGoals, .count = countForGoals};
}

} // namespace outside
