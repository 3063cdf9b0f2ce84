#pragma once

#include "Classes/game/util/state/ContestData.h"
#include "config/ItemCount.h"
#include "events/contests/ContestPlayer.h"

#include <array>
#include <functional>
#include <optional>

// What the contest scenes ask of the server. Each request books what its reply brings, whether or not the scene is
// still there, and calls back only when it has succeeded.
namespace ContestRequests {

// --- these put up the cover and tell the player of a refusal ---

// A first entry or another one. The callback gets the first reward; none has id 0.
void enrol(int contestId, const ClothesSet& outfit, int eventId, std::function<void(ItemCount)> onEntered);
// For gold a piece counts as unworn again.
void resetUnworn(int itemId, std::function<void()> onFree);

using Pair = std::array<ContestPlayer, 2>;
// The cover is the caller's to put up.
void fetchPair(int contestId, std::function<void(const Pair&)> onDealt);

struct Ballot {
    int contestId = 0;
    Pair pair;
    int liked = 0; // in the pair
    bool endsSeries = false, isSpam = false;
};
struct Counted {
    std::optional<Pair> next;
    std::optional<ItemCount> reward;
};
// Without any reply the server may have counted it all the same; sent again, it counts once. "EVENT_CONTEST_VOTED"
// brings the ballot as soon as it is known to count, also when the answer comes late.
void vote(const Ballot& ballot, std::function<void(const Counted&)> onCounted, std::function<void()> onUnanswered);

// The rewards of her result are shown as well.
void claimReward(int contestId);

// --- rankings: they are kept in ContestData, and the callback gets the reply's code ---

void fetchWorldRanking(int contestId, std::function<void(int code)> done);
// Her own row, if she has one, is put among those of her friends.
void fetchFriendRanking(int contestId, std::optional<RankEntity> own, std::function<void(int code)> done);

} // namespace ContestRequests
