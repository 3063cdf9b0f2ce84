#pragma once

#include "engine/data/Value.h"
#include "events/ActivityType.h"

#include <map>
#include <string>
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
    // Of all types but this one, and still to begin.
    static std::vector<int> getWillBeOpenActivitysByType(ActivityType type);

    // Seconds left; 0 or less when it is over, and for one without an end.
    static int getActivityCD(const ActivityTemplate& event);
    // The longest of those in the list of events.
    static int getMaxActivityCD();
    // -1 when none is open.
    static int getLimitMysteryActivityCD();

    // The first open one; 0, or -1 for the server's, when there is none.
    static int getOpenFullServerActivityId();
    static int getOpenedRecallFriendActivityId();
    static int getOpenedGiveFlowerActivityId();
    // Whether the player can pay a draw of the limited lottery that runs.
    static bool isCanLotteryLimitTime();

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
