#pragma once

#include <functional>

class ReturnTaskData;

// What a player who is back can claim. Each callback comes when all is booked, also after the screen has gone.
namespace returns {

constexpr int Days = 3, TasksOfDay = 3;
enum CheckIn : int { NotYet = 0, Waiting = 1, Taken = 2 };

ReturnTaskData& data();
// How many of a day's tasks are claimed. All of them bring its bonus, which is the task with the number 0.
int claimedOn(int day);
// The first day that has something to claim; 0 for none.
int dayWithReward();

void askForCheckIns(std::function<void()> onKnown);
void claimCheckIn(int day, std::function<void()> onClaimed);
void claimTask(int taskId, std::function<void()> onClaimed);
// `userCode` is that of the player who has called her back.
void claimForCode(int userCode, int activityId, std::function<void()> onClaimed);

} // namespace returns
