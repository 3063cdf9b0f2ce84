/*
 * Decides from the event table, the server's clock and the player's levels which events run and
 * how long they last. Single events go through startOf(), which brings both ways of opening down
 * to one start in seconds; isOpen() and getActivityCD() add the duration to it. The lists filter
 * the table with isOpen(), and the questions about days, longest times and first open events build
 * on those lists and on getActivityCD(). RecallPackage stands apart: its end comes from
 * ActivityModel instead of the table.
 */
#include "events/ActivityHelper.h"

#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/DrawRules.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityModel.h"

namespace {

constexpr int Hour = 3600;

ActivityType typeOf(const ActivityTemplate& event) { return ActivityType{event.ActivityType}; }

// -1 for an event that hasn't begun by the player's levels, and for one that nothing can open.
int64_t startOf(const ActivityTemplate& event)
{
    if (event.OpenType == ActivityFixedManager::ByCalendar) return TextHelper::configTimeToUTCTime(event.StartTime);
    if (event.OpenType != ActivityFixedManager::ByLevel) return -1;
    const int start = ActivityFixedManager::getInstance()->getActivityTime(event.id());
    // For these events `StartTime` holds a level, not a date. A stored start alone isn't enough:
    // the level has to count as passed too.
    return start >= 0 && GameManager::getInstance()->isPassChapterTask(event.StartTime) ? start : -1;
}

// `none` is what the caller wants to hear when no event of the type is open, as the public methods
// differ in that value.
int firstOpen(ActivityType type, int none)
{
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(type);
    return events.empty() ? none : events.front();
}

} // namespace

const ActivityTemplate* ActivityHelper::getActivityTemplateById(int id) { return ActivityTemplate::find(id); }

bool ActivityHelper::isOpen(const ActivityTemplate* event)
{
    if (!event) return false;
    const int now = ScheduleManager::getServerTime();
    // Must come before startOf(), since the row's start and duration have no say for this type.
    if (typeOf(*event) == ActivityType::RecallPackage) return ActivityModel::getInstance()->recallBuyEndTime > now;
    const int64_t start = startOf(*event);
    // An `OpenTime` of 0 or less means no end. Otherwise the last second still counts: with a
    // start of 1000 and 2 hours, the event is open up to and including 8200. The product is made
    // in 64 bits so that a long duration can't overflow.
    return start > 0 && start <= now && (event->OpenTime <= 0 || now <= start + int64_t{event->OpenTime} * Hour);
}

bool ActivityHelper::isOpen(ActivityType type)
{
    return std::ranges::any_of(ActivityTemplate::all(),
                               [&](const auto& event) { return typeOf(event) == type && isOpen(&event); });
}

std::vector<int> ActivityHelper::getOpenActivitysByType(ActivityType type)
{
    std::vector<int> ids;
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (typeOf(event) == type && isOpen(&event)) ids.push_back(event.id());
    return ids;
}

std::vector<int> ActivityHelper::getOpenActivitys()
{
    constexpr int Listed = 1;
    std::vector<std::pair<int, int>> events; // by place and id
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (event.DisplayType == Listed && isOpen(&event)) events.emplace_back(event.arrange, event.id());
    // Pairs compare by place first, so the id only settles the order of events that share a place.
    std::ranges::sort(events);

    std::vector<int> ids;
    for (const auto& [place, id] : events) ids.push_back(id);
    return ids;
}

std::vector<int> ActivityHelper::getWillBeOpenActivitysByType(ActivityType type)
{
    std::vector<int> ids;
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (typeOf(event) != type &&
            TextHelper::configTimeToUTCTime(event.StartTime) > ScheduleManager::getServerTime())
            ids.push_back(event.id());
    return ids;
}

// An event that hasn't begun gives 0. With a start of 1000, 2 hours and a clock at 4600, 3600
// seconds are left. Once the end has passed the result is negative.
int ActivityHelper::getActivityCD(const ActivityTemplate& event)
{
    const int now = ScheduleManager::getServerTime();
    if (typeOf(event) == ActivityType::RecallPackage) return ActivityModel::getInstance()->recallBuyEndTime - now;
    const int64_t start = startOf(event);
    return start < 0 ? 0 : static_cast<int>(start + int64_t{event.OpenTime} * Hour - now);
}

bool ActivityHelper::outlasts(const ActivityTemplate& event, int seconds)
{
    // Events without an end have to be answered first, because getActivityCD() gives them 0 or
    // less.
    return event.OpenTime <= 0 || getActivityCD(event) > seconds;
}

bool ActivityHelper::isOpenTomorrow(const ActivityTemplate& event)
{
    return outlasts(event, ScheduleManager::getInstance()->getNextDailyTimesCD());
}

int ActivityHelper::getEventDay(const ActivityTemplate& event)
{
    // Duration less time left is the time since the start, so `OpenTime` cancels out. Of 72 hours
    // with 47 left, 25 have passed, and 25 / 24 + 1 is day 2. This needs an event that has begun,
    // since getActivityCD() answers 0 for others.
    return (event.OpenTime * Hour - getActivityCD(event)) / (24 * Hour) + 1;
}

int ActivityHelper::getMaxActivityCD()
{
    const bool isSeason = ActivityModel::isInSpecialActivity();
    // Starting from 0 keeps events without an end, whose time left isn't positive, from lowering
    // the result; an empty list gives 0 as well.
    int longest = 0;
    for (const int id : getOpenActivitys()) {
        const ActivityTemplate& event = ActivityTemplate::get(id);
        if (!isSeason || typeOf(event) != ActivityType::PassAward) longest = std::max(longest, getActivityCD(event));
    }
    return longest;
}

int ActivityHelper::getLimitMysteryActivityCD()
{
    const int id = firstOpen(ActivityType::MysteryShop, 0);
    return id ? getActivityCD(ActivityTemplate::get(id)) : -1;
}

int ActivityHelper::getOpenFullServerActivityId() { return firstOpen(ActivityType::FullServer, -1); }
int ActivityHelper::getOpenedRecallFriendActivityId() { return firstOpen(ActivityType::RecallFriends, 0); }
int ActivityHelper::getOpenedGiveFlowerActivityId() { return firstOpen(ActivityType::GiveFlowers, 0); }

bool ActivityHelper::isCanLotteryLimitTime()
{
    const auto isLottery = [](int id) { return typeOf(ActivityTemplate::get(id)) == ActivityType::LimitedLottery; };
    // Looks only at events in the list, so a lottery that is open but not listed there doesn't
    // count.
    if (std::ranges::none_of(getOpenActivitys(), isLottery)) return false;
    const ItemCount price = LotteryConfigHelper::getLotteryPrice(draw_rules::LimitedPool, false);
    return owned(price.itemId) >= price.count;
}

std::string ActivityHelper::getTokenName(const ActivityTemplate& event)
{
    const ItemBase* token = ItemDataManager::getInstance()->getItemById(event.TokenType);
    return token ? token->name : "";
}

engine::Vec2 ActivityHelper::getFindTreasureActivityPoint(int chapter, int position)
{
    const MapDropTemplate& map = MapDropTemplate::get(chapter);
    const std::pair<int, int> points[] = {
        {map.Point1x, map.Point1y},   {map.Point2x, map.Point2y}, {map.Point3x, map.Point3y},
        {map.Point4x, map.Point4y},   {map.Point5x, map.Point5y}, {map.Point6x, map.Point6y},
        {map.Point7x, map.Point7y},   {map.Point8x, map.Point8y}, {map.Point9x, map.Point9y},
        {map.Point10x, map.Point10y},
    };
    // Position 1 is the first point, hence the step back by one below. A position outside the
    // range gives a default point instead of reading past the array.
    if (position < 1 || position > std::ssize(points)) return {};
    const auto [x, y] = points[position - 1];
    return {static_cast<float>(x), static_cast<float>(y)};
}
