/*
 * Judges votes by their side and speed. isCheat() tests a vote against the streak so far, and
 * vote() extends or restarts that streak once the vote counts.
 */
#include "events/contests/voting/ContestVoteCheatAI.h"

#include "config/tables/General.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

enum Limit { HastyVotes = 1, HasteInMilliseconds = 2, VotesForOneSide = 3 };

int limit(Limit which) { return ParaConfigTemplate::get(which).para; }

} // namespace

void ContestVoteCheatAI::showLikeButton() { shownAt_ = QzUtils::millisecond(); }

bool ContestVoteCheatAI::isHasty() const { return QzUtils::millisecond() - shownAt_ < limit(HasteInMilliseconds); }

bool ContestVoteCheatAI::isCheat(Side side)
{
    if (lastSide_ != Nobody && side != lastSide_) {
        streak_ = hasty_ = 0;
        return false;
    }
    // The vote in question isn't in the counts yet, hence the + 1: with a limit of 5, it is spam
    // after four.
    return (isHasty() && hasty_ + 1 >= limit(HastyVotes)) || streak_ + 1 >= limit(VotesForOneSide);
}

void ContestVoteCheatAI::vote(Side side)
{
    const bool goesOn = std::exchange(lastSide_, side) == side;
    streak_ = goesOn ? streak_ + 1 : 1;
    hasty_ = goesOn && isHasty() ? hasty_ + 1 : 0;
}

void ContestVoteCheatAI::clear()
{
    lastSide_ = Nobody;
    streak_ = hasty_ = 0;
}

int64_t ContestVoteCheatAI::lengthenPenalty(int64_t end, int64_t now)
{
    constexpr int64_t Hour = 3600, Day = 86400;
    // A penalty already past starts from now. One that ends in 23.5 hours would reach 24.5 and is
    // cut to 24.
    return std::min(std::max(end, now) + Hour, now + Day);
}
