// What players do counts for the tasks and goals of open events.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "config/tables/Tasks.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/EventTaskHelper.h"

using namespace engine;

namespace {

using event_rules::MainCounter;

// A reference to the game's own record, so what is added through it stays.
ActivityData& progress() { return GameManager::getInstance()->activityData; }

// The rule compares conditions as text, so values of other kinds are turned into text first, in
// the same order.
int counted(int taskType, const std::string& condition, int amount, const ValueList& values)
{
    std::vector<std::string> texts;
    for (const Value& value : values) texts.push_back(value.asText());
    return event_rules::counted(taskType, condition, amount, texts);
}

ActivityHelper::TaskState stateOf(int event, int task, bool isDone)
{
    // A claim outranks the count: a claimed task stays Claimed even if its counter no longer
    // reaches the goal.
    if (progress().isClaimActivityReward(event, task)) return ActivityHelper::Claimed;
    return isDone ? ActivityHelper::Done : ActivityHelper::InProgress;
}

// Says which tasks are done that weren't before, and answers them.
std::vector<int> announce(const ActivityHelper::TaskStates& before, const ActivityHelper::TaskStates& now)
{
    constexpr int EventTaskIsDone = 1; // among the kinds of notices
    std::vector<int> done;
    // Only the step from InProgress to Done is news. A task that was done before, or that is gone
    // from the new states, is passed over, and several tasks share one notice.
    for (const auto& [task, state] : before)
        if (state == ActivityHelper::InProgress && now.contains(task) && now.at(task) == ActivityHelper::Done)
            done.push_back(task);
    if (!done.empty()) Events::get().dispatch("EVENT_SHOW_TOPTPIPS", EventTaskIsDone);
    return done;
}

// A day's tasks count once those of the day before are done.
void countForDayTasks(int id, int taskType, int amount, const ValueList& values)
{
    const int today = ActivityHelper::getEventDay(ActivityTemplate::get(id));
    const auto days = EventTaskHelper::getEventTasks();
    // Additions are collected first and applied after the loop. If they were applied at once, the
    // action that finishes day 1 could open day 2 within the same call and count there as well.
    std::vector<std::pair<int, int>> additions; // by task
    for (int day = 1; day <= std::min<int64_t>(today, std::ssize(days)); ++day) {
        // Stops at the first day whose predecessor isn't complete, so later days get nothing
        // either.
        if (!EventTaskHelper::isCompleteEventTasks(id, day - 1)) break;
        if (const auto* tasks = lookUp(days, day))
            for (const EventTaskTemplate* task : *tasks)
                if (leadingInt(task->para1) == taskType)
                    additions.emplace_back(task->id(), counted(taskType, task->para2, amount, values));
    }

    // The states have to be taken before the additions, as announce() finds finished tasks by
    // comparing the two.
    const auto before = ActivityHelper::getEventActivityStatus(id);
    for (const auto& [task, addition] : additions) progress().addActivityPlane(id, addition, task);
    std::vector<BrightmereEvent> reports;
    for (const int task : announce(before, ActivityHelper::getEventActivityStatus(id)))
        reports.emplace_back("limitedTask", ValueList{id, 2, task});
    if (!reports.empty()) BrightmereHelper::trackEvent(reports);
}

// Unlike the tasks of days, those of the grid don't wait for one another, so each addition is
// applied at once. The loop runs over a finished list of rows and not over the progress map from
// which that list was built, so writing to the map can't disturb it.
void countForTaskGrid(int id, int taskType, int amount, const ValueList& values)
{
    const auto before = ActivityHelper::getTask9BoxStatus(id);
    for (const ActivityTaskTemplate* task : ActivityHelper::getTask9BoxConfigByActivityId(id))
        if (leadingInt(task->Para1) == taskType)
            progress().addActivityPlane(id, counted(taskType, task->Para2, amount, values), task->id());
    // However many tasks this action finishes, one report is sent.
    if (!announce(before, ActivityHelper::getTask9BoxStatus(id)).empty())
        BrightmereHelper::trackSingleEvent("Sudoku", {id, 2});
}

// The piece, if this event gives points for it.
const DressItem* pieceWithPoints(const ActivityTemplate& event, int itemId)
{
    // Items that aren't clothes have no piece here, and a piece counts only if it fits the tags in
    // the event's `Para`.
    const DressItem* piece = ItemDataManager::getInstance()->getDressById(itemId);
    return piece && piece->isHaveAttrByAllTag(event.Para) ? piece : nullptr;
}

// How much an item that comes or goes adds to the event.
int pointsFor(const ActivityTemplate& event, int itemId, int delta, bool isNew)
{
    // The sign of `delta` tells spending from gaining: a delta of -30 adds 30 to SpentTokens and 0
    // to GainedTokens, and +30 does the reverse. Clothes add their stars, and only when they are
    // gained for the first time.
    switch (ActivityType{event.ActivityType}) {
    case ActivityType::SpentTokens:
        return event.TokenType == itemId ? std::max(0, -delta) : 0;
    case ActivityType::GainedTokens:
        return event.TokenType == itemId ? std::max(0, delta) : 0;
    case ActivityType::ClothesPoints:
        if (const DressItem* piece = isNew && delta > 0 ? pieceWithPoints(event, itemId) : nullptr) return piece->star;
        return 0;
    default:
        return 0;
    }
}

} // namespace

// The two kinds of events count separately, so one action can advance tasks in several open
// events.
void ActivityHelper::addActivityPlane(int taskType, int amount, const ValueList& values)
{
    for (const int id : getOpenActivitysByType(ActivityType::DayTasks)) countForDayTasks(id, taskType, amount, values);
    for (const int id : getOpenActivitysByType(ActivityType::TaskGrid)) countForTaskGrid(id, taskType, amount, values);
}

void ActivityHelper::addActivityPlaneByItems(int itemId, int delta, bool isNew)
{
    for (const ActivityTemplate& event : ActivityTemplate::all()) {
        // The points are worked out before isOpen() is asked, which spares the clock and level
        // checks for the rows that this item doesn't concern.
        const int points = pointsFor(event, itemId, delta, isNew);
        if (points <= 0 || !isOpen(&event)) continue;
        progress().addActivityPlane(event.id(), points, MainCounter);
        Events::get().dispatch("activityRefrishTokenEvent");
    }
}

void ActivityHelper::addRechargeActivityPlane(int purchaseId)
{
    // Here a purchase counts as 1 whatever it cost; the price matters only for the events below.
    for (const int id : getOpenActivitysByType(ActivityType::AccumulatedRecharge))
        progress().addActivityPlane(id, 1, MainCounter);

    const float paid = IapManager::getInstance()->getIapItemPriceByIapId(purchaseId);
    for (const int id : getOpenActivitysByType(ActivityType::RechargeReward)) {
        const float wanted = IapManager::getInstance()->getIapItemPriceByIapKey(ActivityTemplate::get(id).Para);
        // The purchase has to cost at least as much as the one that `Para` names: with 5 wanted,
        // 10 counts and 3 doesn't. A wanted price of 0 or less never counts, as otherwise any
        // purchase would do. Once reward 0 is claimed the counter stands still.
        if (wanted > 0 && paid >= wanted && !progress().isClaimActivityReward(id, 0))
            progress().addActivityPlane(id, 1, MainCounter);
    }
}

// Resets what is kept per day. Grids, greeting cards, recall and score guessing are touched only
// while their events are open; the login calendars and the chapter counts are reset regardless.
void ActivityHelper::onActivityDailyUpdate()
{
    ActivityModel& model = *ActivityModel::getInstance();
    for (const int id : getOpenActivitysByType(ActivityType::TaskGrid)) {
        model.initTask9BoxData();
        if (model.canRefreshTask9Box(id)) model.refreshTask9Box(id);
    }
    // Also of those that are over, as one may open again.
    for (auto& [id, calendar] : progress().loginRewardActivityDatas) calendar.flag = false;
    for (const int id : getOpenActivitysByType(ActivityType::GreetingCards))
        progress().getGreetingCardsActivityData(id).dailyTime = 0;
    // Both flags go together: were only the second cleared, a share of the day before would look
    // like one that still waits for its reward.
    if (isOpen(ActivityType::RecallFriends)) progress().shareCodeShared = progress().shareCodeShareRewarded = false;
    if (isOpen(ActivityType::GuessScore)) model.dailyUpdateGuessScore();
    model.initChapterCount(); // shared by all events with levels
}

// Works out the states of all days, including those that haven't come yet; callers that care about
// the day check it themselves.
ActivityHelper::TaskStates ActivityHelper::getEventActivityStatus(int id)
{
    TaskStates states;
    for (const auto& [day, tasks] : EventTaskHelper::getEventTasks()) {
        const EventTaskTemplate* wholeDay = nullptr;
        int done = 0;
        for (const EventTaskTemplate* task : tasks) {
            if (leadingInt(task->para1) == event_rules::AllOfTheDay) {
                // The task for the whole day is put aside until the others are counted, so its
                // place among the rows doesn't matter.
                wholeDay = task;
                continue;
            }
            const int count = progress().getActivityPlane(id, task->id());
            const TaskState state = stateOf(id, task->id(), count >= leadingInt(task->para3));
            states[task->id()] = state;
            // Claimed tasks count as done too, or claiming one would undo the whole day.
            done += state != InProgress;
        }
        // The task for the whole day is in `tasks` itself, hence the 1 less: with 5 rows, 4 done
        // are enough.
        if (wholeDay) states[wholeDay->id()] = stateOf(id, wholeDay->id(), done >= std::ssize(tasks) - 1);
    }
    return states;
}

std::vector<const ActivityTaskTemplate*> ActivityHelper::getTask9BoxConfigByActivityId(int id)
{
    std::vector<const ActivityTaskTemplate*> tasks;
    // The keys of the progress map say which tasks are in the grid, so a task belongs to it once
    // it has an entry, even at 0. Keys without a task row, such as other counters, are left out.
    for (const auto& [task, value] : progress().getActivityPlaneMap(id))
        if (const auto* row = ActivityTaskTemplate::find(task)) tasks.push_back(row);
    // The order by `Index` gives each task its cell, which the lines of the grid rely on.
    std::ranges::stable_sort(tasks, {}, &ActivityTaskTemplate::Index);
    return tasks;
}

ActivityHelper::TaskStates ActivityHelper::getTask9BoxStatus(int id)
{
    TaskStates states;
    for (const ActivityTaskTemplate* task : getTask9BoxConfigByActivityId(id)) {
        const int count = progress().getActivityPlane(id, task->id());
        // The goal is the number at the start of `Para3`; a count that equals it is enough.
        states[task->id()] = stateOf(id, task->id(), count >= leadingInt(task->Para3));
    }
    return states;
}

ActivityHelper::Points ActivityHelper::getPointActivityPointByItemId(int itemId)
{
    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    // Answers only while the item is marked as newly activated; afterwards the result is empty, as
    // it is for an unknown item.
    if (!item || !item->isNewlyActivated) return {};
    // The first open event that fits the piece gives the answer, even if others count the same
    // piece.
    for (const int id : getOpenActivitysByType(ActivityType::ClothesPoints))
        if (const DressItem* piece = pieceWithPoints(ActivityTemplate::get(id), itemId))
            return {piece->star, ActivityTemplate::get(id).ScoreIcon + ".png"};
    return {};
}
