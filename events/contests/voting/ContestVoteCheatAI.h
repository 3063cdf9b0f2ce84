#pragma once

#include <cstdint>

// Tells votes that nobody can have meant: many in a row for one side, or several of those in haste. The limits are the
// parameters 1 to 3.
class ContestVoteCheatAI {
public:
    enum Side { Nobody, Right, Left };

    // A pair stands, and its buttons can be used.
    void showLikeButton();
    // Before the vote is sent. A change of sides ends the streak.
    bool isCheat(Side side);
    // The server has counted one that was no spam.
    void vote(Side side);
    void clear();

    // An hour more, and never more than a day. Server times.
    static int64_t lengthenPenalty(int64_t end, int64_t now);

private:
    bool isHasty() const;

    Side lastSide_ = Nobody;
    int streak_ = 0;
    int hasty_ = 0; // in a row, not counting the first of the streak
    int64_t shownAt_ = 0;
};
