#pragma once

class ChapterMap;
class TipDialog;

// The goals of the first week, one day at a time; day 0 is today.
TipDialog* openDailyGoalTask(ChapterMap* map, int day);
