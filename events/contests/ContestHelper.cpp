#include "events/contests/ContestHelper.h"

#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"

int ContestHelper::getReconmmendContest(int contestId) { return CompetitionTemplate::get(contestId).reconmmend; }

float ContestHelper::getContestPlayerRankingScore(int vote)
{
    return TextHelper::_45(100 + static_cast<float>(vote) / 4, 0) / 100;
}

float ContestHelper::getContestPlayerScore(int vote, int styleBonus, int unwornBonus)
{
    return getContestPlayerRankingScore(vote) + static_cast<float>(styleBonus) / 100 +
           static_cast<float>(unwornBonus) / 100;
}
