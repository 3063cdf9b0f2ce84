#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <vector>

struct DailyTaskInfo;

// Claiming what tasks bring. Each claim asks about stamina, covers the scene, and then shows a refusal or books and
// shows the rewards. The callback runs when something that a screen shows has changed; wrap it in whileShown().
//
// For the hub's marks, goals raise "EVENT_REFRESHDAILYGOAL"; daily and weekly tasks, their boxes and the sign-in raise
// "EVENT_DAILYTASK_CLAIMED".
namespace claims {

using Done = std::function<void()>;

void achievement(int id, Done done);
// These two say so when there is nothing to claim.
void allAchievements(Done done);
void dailyTasks(const std::vector<int>& ids, Done done);
void weeklyTask(int id, Done done);
// Of the day or of the week, as its row says.
void pointBox(int id, Done done);
void signIn(int dayId, Done done);
// A goal of the first week, or a day's reward. What the server hasn't confirmed as done is reported first.
void goal(int id, Done done);

// What a claim would bring now.
std::vector<ItemCount> rewardsOfTask(const DailyTaskInfo& task);
std::vector<ItemCount> rewardsOfPointBox(int id);

} // namespace claims
