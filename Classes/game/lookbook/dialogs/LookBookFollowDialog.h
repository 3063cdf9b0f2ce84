#pragma once

class LookBookPageBase;

enum class FollowList { Followings = 1, Followers = 2 };

// Whom a player follows, or who follows her. In her own lists she follows and unfollows, and finds further players.
void showLookBookFollowDialog(LookBookPageBase* page, FollowList list, int playerId);
