#pragma once

#include <functional>

class ChapterMap;
class TipDialog;

// The gifts and tasks of a player who is back, on the day 1 to 3. Day 0 is the first with something to claim.
TipDialog* openReturnTaskDialog(ChapterMap* map, int day);
// The greeting. Its button leads there by `onJump` and closes it.
TipDialog* openReturnTaskTipsDialog(ChapterMap* map, const std::function<void()>& onJump);
