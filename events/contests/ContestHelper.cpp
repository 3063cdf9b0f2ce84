/*
 * Answers questions about contests from three sources: the config row for dates and texts, the
 * contest lists of GameManager for what is open or in voting, and DataManager for what is stored
 * about the player. The schedule rests on one number, the seconds since a contest's start, which
 * is negative before it. Status and countdown text both compare it with the lengths of the open
 * and voting phases. Nothing is cached, so each call works from the current server time.
 */
#include "events/contests/ContestHelper.h"

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Contests.h"
#include "engine/core/Random.h"
#include "events/ActivityModel.h"

#include <algorithm>

namespace {

// In seconds, like all times here: the announcement comes 172800 seconds before the start.
constexpr int64_t Hour = 3600, AnnouncedBefore = 48 * Hour;

const CompetitionTemplate& rowOf(int contestId) { return CompetitionTemplate::get(contestId); }
// Returns a copy, so callers may erase from it without touching the game's own list.
std::vector<int> contestsThatAre(ContestType type)
{
    return GameManager::getInstance()->contestData.contestLists[type];
}

} // namespace

// --- the schedule ---

ContestHelper::Status ContestHelper::getContestStatus(int contestId)
{
    const int64_t elapsed = getContestCountDownTime(contestId), openTime = getContestOpenTime(contestId);
    // The order of the tests matters, as each relies on the earlier ones having failed. With 72
    // hours open and 24 of voting, -49 hours is Unannounced, -1 Coming, 10 Open, 72 Voting and 96
    // Closed.
    if (elapsed < -AnnouncedBefore) return Unannounced;
    if (elapsed < 0) return Coming;
    if (elapsed < openTime) return Open;
    return elapsed < openTime + getContestVoteTime(contestId) ? Voting : Closed;
}

int64_t ContestHelper::getContestStartDate(int contestId)
{
    return TextHelper::configTimeToUTCTime(rowOf(contestId).date);
}

// The row gives hours, so 72 becomes 259200. Hour has 64 bits, and the product is computed in
// them.
int64_t ContestHelper::getContestOpenTime(int contestId) { return rowOf(contestId).openTime * Hour; }
int64_t ContestHelper::getContestVoteTime(int contestId) { return rowOf(contestId).voteTime * Hour; }

int64_t ContestHelper::getContestCloseTime(int contestId)
{
    return getContestStartDate(contestId) + getContestOpenTime(contestId) + getContestVoteTime(contestId);
}

// The tutorial contest has no date of its own.
int ContestHelper::getCompetition(int contestId)
{
    return ActivityModel::getOpenCompetitionEvent(isTutorial(contestId) ? 0 : contestId);
}

int64_t ContestHelper::getContestCountDownTime(int contestId)
{
    return ScheduleManager::getServerTime() - getContestStartDate(contestId);
}

std::string ContestHelper::getContestCountDownStr(int64_t elapsed, int64_t openTime, int64_t voteTime)
{
    if (elapsed < -AnnouncedBefore || elapsed > openTime + voteTime) return {};
    // Counts towards the next change of phase. Five hours before the start this leaves 5 hours; 10
    // hours into a phase of 72 it leaves 62.
    const int64_t end = elapsed < 0 ? 0 : elapsed < openTime ? openTime : openTime + voteTime;
    return TextHelper::fillIn(elapsed < 0 ? "1720" : "1709",
                              {{"<time>", TextHelper::convertTimeToContestCountDownString(end - elapsed)}});
}

std::string ContestHelper::getContestCountDownStr(int contestId)
{
    return getContestCountDownStr(getContestCountDownTime(contestId), getContestOpenTime(contestId),
                                  getContestVoteTime(contestId));
}

// --- where the player stands ---

bool ContestHelper::isLocked(int contestId)
{
    // Only an Ordinary contest can be locked. The others are open to players who have not unlocked
    // the function yet.
    return getReconmmendContest(contestId) == Ordinary &&
           !FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::Contests);
}

std::vector<int> ContestHelper::getOpeningContestList()
{
    std::vector<int> contests = contestsThatAre(ContestType::Open);
    // Drops contests the player has already touched as well as locked ones, so the hints below
    // count neither.
    std::erase_if(contests,
                  [](int id) { return DataManager::getInstance()->getContestStatus(id) > Untouched || isLocked(id); });
    return contests;
}

int ContestHelper::getContestHintCountNumber()
{
    const int today = ScheduleManager::getInstance()->getPrevDailyUpdateTime();
    return static_cast<int>(std::ranges::count_if(getOpeningContestList(), [today](int id) {
        // A contest counts if its stored time is not later than the last daily update, so a hint
        // that was reset after the update stays away until the next one.
        return DataManager::getInstance()->getContestReddotRefreshTime(id) <= today;
    }));
}

void ContestHelper::resetContestHintData()
{
    for (const int id : getOpeningContestList()) DataManager::getInstance()->setContestReddotRefreshTime(id);
}

int ContestHelper::getNextVotingContest(int avoided)
{
    std::vector<int> contests = contestsThatAre(ContestType::Voting);
    if (contests.empty()) return -1;
    // The avoided contest is dropped only if there is another: 4 and 7 without 4 leave 7, but a
    // lone 4 is returned again. This keeps the list from being empty below.
    if (contests.size() > 1) std::erase(contests, avoided);
    return contests[engine::Random::between(0, static_cast<int>(contests.size()) - 1)];
}

// --- the theme ---

int ContestHelper::getReconmmendContest(int contestId) { return rowOf(contestId).reconmmend; }
std::string ContestHelper::getContestName(int contestId) { return rowOf(contestId).name; }
std::string ContestHelper::getContestDescription(int contestId) { return rowOf(contestId).situation; }
std::string ContestHelper::getContestVoteInfo(int contestId) { return rowOf(contestId).voteIntro; }
std::string ContestHelper::getContestBackgroundPath(int contestId) { return rowOf(contestId).background; }
std::string ContestHelper::getContestSoundKey(int contestId) { return rowOf(contestId).soundkey; }
int ContestHelper::getContestTicketCost(int contestId) { return rowOf(contestId).ticket; }
