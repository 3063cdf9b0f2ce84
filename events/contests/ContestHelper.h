#pragma once

// What the tables say of a contest, by its id.
class ContestHelper {
public:
    // Other than 0 for one that the game recommends.
    static int getReconmmendContest(int contestId);

    // --- scores; the server counts the votes, and the bonuses in hundredths ---

    static float getContestPlayerRankingScore(int vote);
    static float getContestPlayerScore(int vote, int styleBonus, int unwornBonus);
};
