/*
 * Runs a quiz in which the player guesses which of two contest players scored higher. A pair is
 * fetched first, a vote sends it back with her choice, and the reply brings both the verdict and
 * the next pair. The model keeps the pair, the contest id, the last verdict and the guesses left,
 * and screens hear of changes through events. The ranking is loaded separately, and its rank text
 * leads to the matching awards.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/GameNumber.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RankRewards.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"
#include "events/pieces/Ranks.h"

using namespace engine;

namespace {

bool isInQuiz()
{
    const PBase* scene = PBase::getInstance();
    // There may be no scene at all, which counts as being outside the quiz.
    return scene && scene->getGameNumber() == GameNumber::GuessScoreVoteScene;
}

} // namespace

void ActivityModel::initGuessScoreData()
{
    // Only the rankings, the pair and the verdict are dropped. The guesses left and the day's
    // purchases stay as they are.
    clearGuessScoreRankList();
    guessMyRank.reset();
    guessPlayerA.reset();
    guessPlayerB.reset();
    guessVoteResult.reset();
}

void ActivityModel::dailyUpdateGuessScore()
{
    // The daily guesses are added to those left over: with 2 left and a daily number of 5 she has
    // 7. Only the count of bought guesses starts again.
    guessVoteNum += ParaConfigTemplate::get("5001").para;
    guessDailyBuyTime = 0;
}

bool ActivityModel::takeGuessPair(const Json& reply)
{
    const Json *first = reply.find("playera"), *second = reply.find("playerb");
    // Both players are looked for before anything is written, so an incomplete reply leaves the
    // old pair and its contest id together.
    if (!first || !second) return false;
    guessPlayerA = parseContestPlayer(*first);
    guessPlayerB = parseContestPlayer(*second);
    guessCompetitionId = reply.getInt("competition_id");
    return true;
}

void ActivityModel::sendGuessScoreGetPlayers()
{
    const auto onReply = [this](int code, const Json* reply) {
        // The reply is looked into only after the code says success, and success without a full
        // pair falls through to the refusal.
        if (code == ReplyCode::Success && takeGuessPair(*reply))
            return Events::get().dispatch("EVENT_GUESSSCORE_GETPLAYERS");
        const bool isNoPairLeft = code == 1 || code == 2;
        // A success that brought no pair is passed on as a failure, since the refusal needs a code
        // that isn't success.
        showEventRefusal(GameErrorCode::GuessPlayers, code == ReplyCode::Success ? ReplyCode::Failed : code,
                         isNoPairLeft ? TextHelper::translateEntryById("1723") : "");
    };
    // The event takes her to the quiz, so it isn't for an answer that comes late.
    NetworkDataHelper::sendMessage("/getguessstwoplayer", {}, onReply, EventQuestionOptions);
}

void ActivityModel::sendGuessScoreVote(int side, int activityId)
{
    // The vote names both players, so without a full pair nothing is sent.
    if (!guessPlayerA || !guessPlayerB) return;
    const auto book = [this, side](const Json& reply, Receipt& receipt) {
        // The scores come as chosen and not chosen, whatever the names of the keys suggest about
        // who won.
        const int chosen = bounded::amount(reply.getInt("player_socre_winner")),
                  other = bounded::amount(reply.getInt("playerbr_socre_loser"));
        const ItemCount reward = firstItem(reply.get("add_rewards"));
        // The item is added here because the deal is marked with booksItems. Leaving out either of
        // the two would upset how the reward is counted.
        if (reward.itemId) receiveItems({reward});
        // The quiz names them with its verdict, also when that comes late.
        if (reward.itemId && !isInQuiz()) receipt.rewards = {reward};
        // A tie counts as a wrong guess. The scores are put back in the order of the sides: for
        // side 2 with 40 for the chosen player and 55 for the other, A gets 55, B gets 40 and the
        // guess is wrong.
        guessVoteResult = {.correct = chosen > other,
                           .scoreA = side == 1 ? chosen : other,
                           .scoreB = side == 1 ? other : chosen,
                           .rewardCount = reward.count,
                           .totalScore = bounded::amount(reply.getInt("socre")),
                           .rewardItemId = reward.itemId};
        --guessVoteNum;
        // The guess has counted, also when no next pair comes with it.
        if (!takeGuessPair(reply)) {
            guessPlayerA.reset();
            guessPlayerB.reset();
        }
    };
    // Relies on book having filled guessVoteResult, which is read here without a test.
    const auto tell = [this, activityId](const Receipt&) {
        BrightmereHelper::trackSingleEvent("fashionistasQuiz",
                                           {activityId, 3, guessVoteResult->rewardCount, guessVoteResult->totalScore});
        Events::get().dispatch("EVENT_GUESSSCORE_VOTE");
    };
    // The winner is the player she picked, not the one with the higher score. Any side other than
    // 1 stands for player B. The values are read now, before the reply replaces the pair.
    makeEventDeal("/voteguessscore",
                  {{"winner", (side == 1 ? guessPlayerA : guessPlayerB)->code},
                   {"loser", (side == 1 ? guessPlayerB : guessPlayerA)->code},
                   {"activity_id", activityId},
                   {"competition_id", guessCompetitionId}},
                  {.error = GameErrorCode::GuessVote,
                   .book = book,
                   .booksItems = true,
                   .report = tell,
                   .show = Deal::Show::ByScreen});
}

void ActivityModel::sendGuessScoreBuyTimes(int number, int activityId)
{
    // Bought guesses raise both the number left and the day's tally, and neither changes unless
    // the purchase goes through.
    const auto book = [this, number](const Json&, Receipt&) {
        guessVoteNum += number;
        guessDailyBuyTime += number;
    };
    const auto tell = [activityId](const Receipt&) {
        BrightmereHelper::trackSingleEvent("fashionistasQuiz", {activityId, 4});
        Events::get().dispatch("EVENT_GUESSSCORE_BUYTIMES");
    };
    makeEventDeal("/buyguessscoretimes", {{"number", number}, {"activity_id", activityId}},
                  {.error = GameErrorCode::BuyGuessTimes, .costsKey = "reduce_diamond", .book = book, .report = tell});
}

void ActivityModel::sendGuessScoreGetRank(int activityId)
{
    const auto onRanking = [this](const Json& reply) {
        clearGuessScoreRankList();
        guessMyRank.reset();
        for (const Json& row : reply.get("ranklist").get("rank"))
            guessRankList.push_back({.playerId = row.getInt("player_id"),
                                     .playerName = row.getText("player_name"),
                                     .score = row.getInt("score")});
        // Ranks are worked out here from the rows, and this has to come before her own rank is
        // read from the list.
        rankWithTies(guessRankList);
        if (const Json* own = reply.get("ranklist").find("my")) {
            // Her rank number comes from the list, while score and rank text come from her own
            // entry. If she isn't listed the number is 0, and without an own entry guessMyRank
            // stays empty.
            const auto listed = std::ranges::find(guessRankList, GameManager::getInstance()->playerData.userCode,
                                                  &GuessScoreRank::playerId);
            guessMyRank = {.rank = listed == guessRankList.end() ? 0 : listed->rank,
                           .score = own->getInt("score"),
                           .rankText = own->getText("rank")};
        }
        Events::get().dispatch("EVENT_GUESSSCORE_GETRANK");
    };
    sendEventRequest("/getrankguessscore", {{"activity_id", activityId}}, GameErrorCode::GuessRanking, onRanking);
}

std::vector<ItemCount> ActivityModel::getGuessScoreRankAwardList(const std::string& rankText)
{
    // The text must equal the one in the reward table exactly. The first match wins, and an
    // unknown text gives an empty list.
    for (const RankRewardTemplate* row : rank_rewards::rowsOf(rank_rewards::Guessing))
        if (row->RankStr == rankText) return itemsOf(row->RewardItemRun(), row->RewardCountRun());
    return {};
}
