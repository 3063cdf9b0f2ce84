#pragma once

enum class RewardState { NotReached, Available, Claimed };

// One reward of an event, and how the player stands with it at the moment when she was asked about.
struct ActivityAwardInfo {
    int rewardIndex = 0; // its id, by which it is claimed
    int itemId = 0;      // the first item, where it gives several
    int itemCount = 0;
    int tokenCount = 0;  // what it takes: a price or a goal
    int progress = 0;    // what the player has of that
    bool isPaid = false; // the claim takes `tokenCount` of the event's token
    RewardState state = RewardState::NotReached;

    int missing() const { return progress < tokenCount ? tokenCount - progress : 0; }
};
