/*
 * Runs the entrance screen of the contests, with doors to the list, to voting and to the ranking.
 * Its counts come from the contest data in GameManager and are written on creation and again on
 * each entry. A tap on the voting door picks a series with nextSeries, saves it in DataManager and
 * only then opens the voting scene.
 */
#include "events/contests/ContestPortal.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/ContestPieces.h"

#include <algorithm>

namespace {

constexpr std::size_t RankingPages = 3;

ContestData& contests() { return GameManager::getInstance()->contestData; }

struct VoteSeries {
    int contestId = 0, votes = 0;
};

// The series that she has begun, while it can go on; else a new one, in contest -1 when none takes votes.
VoteSeries nextSeries()
{
    const int today = contests().voteCount;
    // Votes done in the present series, from the day's count: 10 gives 10 and 11 gives 1. A full
    // series must read as 10, not 0, or it would seem able to go on.
    VoteSeries last{contests().voteContestId, today > 0 ? (today - 1) % ContestHelper::Series + 1 : 0};
    // Without a contest in the running data, the series saved at the last tap is used.
    if (last.contestId <= 0) {
        DataManager::getInstance()->getVoteContest(last.contestId);
        DataManager::getInstance()->getVoteContestTimes(last.votes);
    }
    // The contest may have stopped taking votes since the series began.
    const bool isVoting = std::ranges::count(contests().contestLists[ContestType::Voting], last.contestId) > 0;
    return isVoting && last.votes < ContestHelper::Series
               ? last
               : VoteSeries{ContestHelper::getNextVotingContest(last.contestId)};
}

} // namespace

PBase* createContestPortal(SceneEnterCommand*) { return create<ContestPortal>(); }

bool ContestPortal::init()
{
    if (!initFrame("competition_main")) return false;
    onAreaTap(need<QzLayer>("challenge_layer"), [this] { onContestChallengeEntryClick(); });
    onAreaTap(need<QzLayer>("vote_layer"), [this] { onContestVoteEntryClick(); });
    onAreaTap(need<QzLayer>("rank_layer"), [this] { onContestResultEntryClick(); });
    showCounts();
    return true;
}

// The list that she comes from has been marked as seen only now.
void ContestPortal::onEntered()
{
    ContestScene::onEntered();
    showCounts();
}

void ContestPortal::showCounts()
{
    // Votes beyond the daily number still count up, so the display stops at 30/30.
    write("vote_daily_total_label", std::to_string(std::min(contests().voteCount, ContestHelper::DailyVotes)) + '/' +
                                        std::to_string(ContestHelper::DailyVotes));
    need<QzSprite>("challenge_hint_count")->setVisible(ContestHelper::isShowHint());
}

void ContestPortal::onContestChallengeEntryClick()
{
    playButtonEffect();
    openScene(GameNumber::ContestList);
}

void ContestPortal::onContestVoteEntryClick()
{
    playButtonEffect();
    const VoteSeries series = nextSeries();
    // Leaves before anything is saved, so the stored series survives when no contest takes votes.
    if (series.contestId < 0) return tell("1741");
    DataManager::getInstance()->setVoteContest(series.contestId);
    DataManager::getInstance()->setVoteContestTimes(series.votes);
    openScene(GameNumber::ContestVote, ContestIdCommand::create(series.contestId));
}

void ContestPortal::onContestResultEntryClick()
{
    playButtonEffect();
    // The ranking opens only once three contests have finished.
    if (contests().contestLists[ContestType::Finished].size() < RankingPages) return tell("1154");
    openScene(GameNumber::ContestRank);
}

// The action set here opens the given contest directly, without asking nextSeries or saving a
// series.
QzBase* ContestPortal::getVoteBtn(int contestId)
{
    auto* door = need<QzLayer>("vote_layer");
    onAreaTap(door, [this, contestId] { openScene(GameNumber::ContestVote, ContestIdCommand::create(contestId)); });
    return door;
}
