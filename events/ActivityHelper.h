#pragma once

#include "config/ActivityType.h"
#include "config/EventRules.h"
#include "engine/core/Geometry.h"
#include "engine/data/Value.h"
#include "events/ActivityAwardInfo.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct ActivityTaskTemplate;
struct ActivityTemplate;

// The timed events. Each is a row of ActivityTemplate, and each question looks at the rows anew: what is open follows
// from the server's clock and from the levels that the player has passed. Lists are in the order of the rows' keys,
// unless they say otherwise.
class ActivityHelper {
public:
    // --- which events run (ActivityHelper.cpp) ---

    // Null for one that isn't in the table.
    static const ActivityTemplate* getActivityTemplateById(int id);
    static bool isOpen(const ActivityTemplate* event);
    static bool isOpen(int id) { return isOpen(getActivityTemplateById(id)); }
    static bool isOpen(ActivityType type);
    static std::vector<int> getOpenActivitysByType(ActivityType type);
    // Those that players find in the list of events, in its order.
    static std::vector<int> getOpenActivitys();

    // Seconds left; 0 or less when it is over, and for one without an end.
    static int getActivityCD(const ActivityTemplate& event);
    // Whether it still runs when this time has passed.
    static bool outlasts(const ActivityTemplate& event, int seconds);
    // Whether it still runs after the next turn of the day. On its last day there is nothing to promise for tomorrow.
    static bool isOpenTomorrow(const ActivityTemplate& event);
    // Its first 24 hours are day 1.
    static int getEventDay(const ActivityTemplate& event);
    // The longest of those in the list of events.
    static int getMaxActivityCD();

    // The first open one; 0, or -1 for the server's, when there is none.
    static int getOpenFullServerActivityId();
    static int getOpenedRecallFriendActivityId();
    static int getOpenedGiveFlowerActivityId();
    // Whether the player can pay a draw of the limited lottery that runs.
    static bool isCanLotteryLimitTime();

    // Empty for a token that the catalogue doesn't know.
    static std::string getTokenName(const ActivityTemplate& event);
    // Where a box of the treasure map lies on the map of a chapter. Positions count from 1 to 10.
    static engine::Vec2 getFindTreasureActivityPoint(int chapter, int position);

    // Nothing in the game calls these.

    // Of all types but this one, and still to begin.
    static std::vector<int> getWillBeOpenActivitysByType(ActivityType type);
    // -1 when none is open.
    static int getLimitMysteryActivityCD();

    // --- rewards and red dots (ActivityHelperRewards.cpp) ---

    // The two places where the tables list rewards.
    static std::vector<event_rules::Slot> getActivityTemplateRewardItems(const ActivityTemplate& event)
    {
        return event_rules::slotsOf(event);
    }
    static std::vector<const ActivityAwardTemplate*> getActivityTemplateRewardItems(int activityId)
    {
        return event_rules::awardRowsOf(activityId);
    }
    // All that "/rcvactivityreward" gives in this event, by the rule of its type, with what the player has reached.
    static std::vector<ActivityAwardInfo> getRewards(const ActivityTemplate& event);
    static std::optional<ActivityAwardInfo> getReward(const ActivityTemplate& event, int rewardId);
    // All that one of them brings, of which the list names the first.
    static std::vector<ItemCount> contentsOf(const ActivityTemplate& event, const ActivityAwardInfo& reward);

    // Whether there is something to claim or to do.
    static bool isHaveCanGetActivityReward(const ActivityTemplate* event);
    // The same of the events in the list.
    static bool isHaveCanGetRewardActivity();
    // The recycle shop has its dot until 1 is stored under this key of the user defaults.
    static std::string recycleShopSeenKey(int id) { return "RecycleShop_" + std::to_string(id); }

    // Nothing in the game calls this.
    static int getAllCanClaimCount();

    // --- the codes by which players call others back (ActivityHelperInvitations.cpp) ---

    static std::string userCode2InvitationCode(int userCode);
    // 0 for a code that can't be read.
    static int invitationCode2UserCode(std::string_view code);

    // --- tasks and progress (ActivityHelperProgress.cpp) ---

    enum TaskState : int { InProgress = 0, Done = 1, Claimed = 2 };
    using TaskStates = std::map<int, TaskState>; // by task id

    // What the player does, as GameTaskUtils tells it: counts for the tasks of all open events.
    static void addActivityPlane(int taskType, int amount, const engine::ValueList& values);
    // Tokens and clothes that events count.
    static void addActivityPlaneByItems(int itemId, int delta, bool isNew);
    static void addRechargeActivityPlane(int purchaseId);
    static void onActivityDailyUpdate();

    // The event with tasks for each day.
    static TaskStates getEventActivityStatus(int id);

    // The grid of nine tasks, from the left to the right and from the top to the bottom.
    static std::vector<const ActivityTaskTemplate*> getTask9BoxConfigByActivityId(int id);
    static TaskStates getTask9BoxStatus(int id);

    // What an item that was just gained for the first time counts in an open event, and the picture of these points.
    struct Points {
        int amount = 0;
        std::string icon;

        bool operator==(const Points&) const = default;
    };
    static Points getPointActivityPointByItemId(int itemId);
};
