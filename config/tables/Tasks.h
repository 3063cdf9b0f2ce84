#pragma once

#include "config/ConfigColumns.h"

// Task types and needed amounts are numbers written as text.

// A step of an achievement, by chain number x 100 + step. `Para1` is the task type, `Para2` what it takes.
CONFIG_TABLE(AchievementTemplate, string(Key), int(Type), int(Group), run(string, Para, 3), string(Name),
             string(Description), int(RewardId), int(RewardNum))

// A daily task. `Para1` is the task type, `Para2` what it takes. A monthly card runs for `CycleTime` days and gives the
// package `PackageID`.
CONFIG_TABLE(DailyTaskTemplate, string(Key), run(string, Para, 3), int(PackageID), int(CycleTime), string(Description),
             int(Point), int(RewardId), int(RewardNum), int(TaskStart), int(rank))

// A milestone of the daily (`Type` 1) or weekly (2) task points. The last reward is there while the event is open.
CONFIG_TABLE(DailyTaskIntegrateTemplate, string(Key), int(Point), int(Type), run(int, RewardId, 3),
             run(int, RewardNum, 3), int(Activityid), string(RewardIcon), int(ActivityReward1), int(ActivityNum3),
             bool(AdsReward))

// One of the seven-day goals, by day x 100 + number.
CONFIG_TABLE(DailyGoalTemplate, string(Key), string(title), string(para1), string(para2), int(rewardId), int(rewardNum),
             string(Icon))

// A weekly task. `Para1` is the task type, `Para2` what it takes. It opens with the level `TaskStart`.
CONFIG_TABLE(WeekTaskTemplate, string(Key), run(string, Para, 3), string(Description), int(Point), int(RewardId),
             int(RewardNum), int(TaskStart), int(rank))

// A task that the first clear of the level `StartTime` opens for `OpenTime` minutes. `TaskType` 2 gives the package
// `para1`.
CONFIG_TABLE(LimitTaskTemplate, string(Key), int(TaskType), int(StartTime), int(OpenTime), string(title),
             string(Description), string(para1), string(para2), run(int, rewardId, 6), run(int, rewardNum, 6))

// A task of a timed event, by group x 100 + number. `para1` is the task type, `para2` its parameter, `para3` what it
// takes.
CONFIG_TABLE(EventTaskTemplate, string(Key), string(title), run(string, para, 3), int(rewardId), int(rewardNum))

// A task for returning players. `para1` is the task type, `para2` what it takes, `para3` its parameter.
CONFIG_TABLE(ReturnTaskTemplate, string(Key), string(title), run(string, para, 3), int(rewardId), int(rewardNum))

// A day of the sign-in calendar, by page x 100 + day.
CONFIG_TABLE(SignInTemplate, string(Key), int(Page), int(ItemId), int(ItemNum), int(Vip))

// A day of the sign-in for returning players, by 100 + day.
CONFIG_TABLE(ReturnSignInTemplate, string(Key), int(count), int(ItemId), int(ItemNum))

// A reward to be claimed within a time. With `triggerType` 1 it belongs to the level `para`.
CONFIG_TABLE(TimeRewardTemplate, string(Key), int(triggerType), int(para), int(OpenTime), string(Banner),
             run(int, ItemId, 12), run(int, ItemNum, 12))

// A tier of a pass event, numbered from 1 over all events. A is the free track, B the paid one.
CONFIG_TABLE(PassTemplate, string(Key), int(TokenNum), run(int, ItemA, 3), run(int, NumA, 3), run(int, ItemB, 3),
             run(int, NumB, 3), int(ActivityId))
