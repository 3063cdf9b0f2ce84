/*
 * Sends the contests' requests to the server and books what comes back: entries, votes, rewards
 * and rankings. Entering, freeing a piece, voting and claiming go through makeDeal(), which takes
 * the sending, the booking and the callbacks as separate functions; fetching a pair or a ranking
 * handles its reply directly. They share ContestData, reached through contests(). Its votedUsers
 * grows with each dealt pair and goes out with the requests for a pair and for a vote.
 */
#include "events/contests/ContestRequests.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/DyedPieces.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityModel.h"
#include "events/contests/ContestHelper.h"
#include "mail/MailManager.h"

#include <algorithm>

using namespace engine;
using namespace ContestRequests;

namespace {

ContestData& contests() { return GameManager::getInstance()->contestData; }

// Yields true in each case, so that a refusal handler can end with it and report that the player
// has been told.
bool tell(const std::string& text, GameErrorCode error, int code)
{
    Events::get().dispatch("EVENT_SHOW_ERROR_TIPS", ErrorTip{text, error, code});
    return true;
}

bool tellShortageOf(int itemId, GameErrorCode error, int code)
{
    return tell(TextHelper::getItemNotEnoughFeedback(itemId), error, code);
}

// --- entering ---

void markAsUsed(int contestId, const ClothesSet& outfit, bool inCompetition)
{
    // Forgetting the contest's former pieces first lets another entry replace them; otherwise
    // pieces taken off since would still count as used there.
    ActivityModel* events = ActivityModel::getInstance();
    contests().removeContestUsedDressData(contestId);
    for (const auto& [slot, itemId] : outfit.clothesMap()) {
        if (!ClothesSet::isPlaceholder(itemId)) contests().addContestUsedDressData(itemId, contestId);
        const DressItem* piece = ItemDataManager::getInstance()->getDressById(itemId);
        if (inCompetition && piece && piece->reward > 0 && !events->isUsedDress(itemId)) events->addUsedDress(itemId);
    }
}

void trackEntry(int contestId, const ClothesSet& outfit, bool isFirst, int tickets)
{
    constexpr int ForContest = 1001, ForDearContest = 1002, Dear = 11;
    const std::string id = std::to_string(contestId);
    BrightmereHelper::trackSingleEvent("dressDetail", {"2", id, outfit.print()});
    AppsflyerHelper::trackEvent(isFirst ? "com_commit" : "com_recommit", {{"competition", contestId}});
    std::vector<BrightmereEvent> events;
    // A free entry sends no consumption event. The kind depends on the price: 10 tickets go as
    // 1001, 11 as 1002.
    if (tickets > 0)
        events.push_back(BrightmereHelper::genConsumptionEvent(
            ItemId::ContestTickets, tickets, tickets < Dear ? ForContest : ForDearContest, contestId));
    events.push_back(BrightmereEvent("challenge", {id, "1"}));
    BrightmereHelper::trackEvent(events);
}

// --- voting ---

std::optional<Pair> takePair(const Json& reply)
{
    const Json *first = reply.find("playera"), *second = reply.find("playerb");
    // Both or none: a reply with just one player deals no pair and leaves votedUsers untouched.
    if (!first || !second) return {};
    Pair pair{parseContestPlayer(*first), parseContestPlayer(*second)};
    // Both players go into votedUsers as soon as they are dealt, not when one of them is picked.
    for (const ContestPlayer& entrant : pair) contests().insertVotedUser(entrant.code);
    return pair;
}

void trackVote(const Ballot& ballot, const std::optional<ItemCount>& reward)
{
    AppsflyerHelper::trackEvent("com_vote", {{"competition", ballot.contestId},
                                             {"candidate1", ballot.pair[0].code},
                                             {"candidate2", ballot.pair[1].code},
                                             {"winner", ballot.liked + 1}});
    // Read after vote() has raised it, so this ballot is included. The vote that reaches
    // DailyVotes still has the source ContestVote; the next one is a bonus.
    const int votes = contests().voteCount;
    std::vector<BrightmereEvent> events;
    if (votes % 5 == 0) events.push_back(BrightmereEvent("vote", {std::to_string(votes / 10 + 1)}));
    const auto source =
        votes <= ContestHelper::DailyVotes ? BrightmereSource::ContestVote : BrightmereSource::ContestVoteBonus;
    if (reward) events.push_back(BrightmereHelper::genSingleRewardItemEvent(reward->itemId, reward->count, source));
    if (!events.empty()) BrightmereHelper::trackEvent(events);
}

// --- rankings ---

std::shared_ptr<RankEntity> rankEntityOf(const Json& row, int playerCode)
{
    // The score comes in hundredths: 9875 becomes 98.75, and the cast before the division keeps
    // the fraction. The code is passed in because the two rankings hold it in different places.
    const ContestPlayer she = parseContestPlayer(row);
    return std::make_shared<RankEntity>(RankEntity{.nick = she.nick,
                                                   .fbName = TextHelper::inOneLine(row.getText("fbname")),
                                                   .score = static_cast<float>(row.getInt("final_score")) / 100,
                                                   .contestClothesSet = she.comImage,
                                                   .imageClothesSet = she.image,
                                                   .playerCode = playerCode,
                                                   .level = she.level,
                                                   .frameId = she.frameId});
}

// Equal scores share a rank, and the next one follows without a gap. Nothing at all is no rank.
ContestData::Ranking ranked(ContestData::Ranking rows)
{
    // Stable, so equal scores keep the order in which they came, with her own row after those of
    // her friends.
    std::ranges::stable_sort(rows, std::greater{}, &RankEntity::score);
    int rank = 0;
    float former = 0;
    // exchange() hands back the score of the row before while storing this one, and the comparison
    // adds 1 or 0. Scores of 90, 90 and 80 get the ranks 1, 1 and 2. Just neighbours are compared,
    // so the rows have to be sorted by now.
    for (const auto& row : rows) row->rank = rank += std::exchange(former, row->score) != row->score;
    return rows;
}

} // namespace

void ContestRequests::enrol(int contestId, const ClothesSet& outfit, int eventId,
                            std::function<void(ItemCount)> onEntered)
{
    constexpr int TooFewTickets = 4;
    // Asked before sending, because book sets the status to Entered; asked later, a first entry
    // would look like a repeated one.
    const bool isFirst = DataManager::getInstance()->getContestStatus(contestId) != ContestHelper::Entered;
    const GameErrorCode error = isFirst ? GameErrorCode::ContestEntry : GameErrorCode::ContestReentry;
    const auto request = isFirst ? NetworkDataHelper::enrollContest : NetworkDataHelper::reEnrollContest;
    // The lambda holds its own copy of the outfit, so what is booked is what was sent, even if the
    // caller's changes before the reply.
    const auto book = [=](const Json& reply, Receipt& receipt) {
        const int tickets = bounded::amount(reply.getInt("ticket"));
        if (tickets > 0) receipt.costs.push_back({ItemId::ContestTickets, tickets});
        DataManager::getInstance()->setContestCommitInfo(contestId, ContestHelper::Entered, outfit);
        markAsUsed(contestId, outfit, ContestHelper::getCompetition(contestId) != 0);
        if (isFirst) GameTaskUtils::addGameTaskPlane(GameTaskSource::ContestEntry, 1, dyedPiecesOf(outfit));
        trackEntry(contestId, outfit, isFirst, tickets);
    };
    const auto onRefused = [error](int code, const Json*) {
        // Codes 1 to 3 yield false here and have their texts in refusals below.
        return code == TooFewTickets && tellShortageOf(ItemId::ContestTickets, error, code);
    };
    const auto onGranted = [onEntered = std::move(onEntered)](const Receipt& receipt) {
        onEntered(receipt.rewards.empty() ? ItemCount() : receipt.rewards.front());
    };
    // Designated initialisers have to keep the order in which Deal declares its members.
    makeDeal({.send = [=](ReplyCallback reply) { request(contestId, outfit, eventId, std::move(reply)); },
              .error = error,
              .refusals = {{1, "1723"}, {2, "1716"}, {3, "1717"}},
              .onRefused = onRefused,
              .rewardsKey = "reward",
              .book = book,
              .onGranted = onGranted,
              .show = Deal::Show::ByScreen});
}

void ContestRequests::resetUnworn(int itemId, std::function<void()> onFree)
{
    enum { TooLittleGold = 1, FreeAlready = 2 };
    constexpr int ForUnworn = 12;
    const auto onRefused = [=](int code, const Json*) {
        if (code == TooLittleGold) return tellShortageOf(ItemId::Gold, GameErrorCode::UnwornReset, code);
        if (code != FreeAlready) return false;
        // A piece that is free already is what the caller wanted, so this refusal ends like a
        // success but books no cost.
        contests().dressUnwarn(itemId);
        onFree();
        return true;
    };
    const auto book = [itemId](const Json& reply, Receipt& receipt) {
        receipt.costs.push_back({ItemId::Gold, bounded::amount(reply.getInt("cost"))});
        contests().dressUnwarn(itemId);
    };
    makeDeal({.send = [itemId](ReplyCallback reply) { NetworkDataHelper::buyUnwornReq(itemId, std::move(reply)); },
              .error = GameErrorCode::UnwornReset,
              .onRefused = onRefused,
              .book = book,
              .destination = ForUnworn,
              .extra = itemId,
              .onGranted = [onFree](const Receipt&) { onFree(); }});
}

void ContestRequests::fetchPair(int contestId, std::function<void(const Pair&)> onDealt)
{
    // This request doesn't go through makeDeal(), so the handler itself takes down the caller's
    // cover. It does so before looking at the code, as a failure must not leave it standing.
    const auto onReply = [onDealt = std::move(onDealt)](int code, const Json* reply) {
        Events::get().dispatch("EVENT_HIDE_COVERLAYER");
        // The reply is read on success alone. A success that lacks one of the players ends in a
        // message too, not in the callback.
        if (const auto pair = code == ReplyCode::Success ? takePair(*reply) : std::nullopt) return onDealt(*pair);
        const char* text = code == 1 ? "1723" : code == 2 ? "1716" : texts::DidNotWork;
        tell(TextHelper::translateEntryById(text), GameErrorCode::ContestVote, code);
    };
    NetworkDataHelper::getContestVotePlayers(contestId, contests().votedUsers, onReply);
}

void ContestRequests::vote(const Ballot& ballot, std::function<void(const Counted&)> onCounted,
                           std::function<void()> onUnanswered)
{
    // Shared, because book fills it while report and onGranted read it through their own copies of
    // the pointer. Both rely on book having run before.
    const auto counted = std::make_shared<Counted>();
    const auto send = [ballot](ReplyCallback reply) {
        // liked has to be 0 or 1: with 1 the winner is pair[1] and the loser pair[0].
        const ContestPlayer &winner = ballot.pair[ballot.liked], &loser = ballot.pair[1 - ballot.liked];
        NetworkDataHelper::voteContest(ballot.contestId, winner.code, loser.code, winner.win, ballot.endsSeries,
                                       contests().votedUsers, ballot.isSpam, std::move(reply));
    };
    const auto book = [ballot, counted](const Json& reply, Receipt& receipt) {
        DataManager::getInstance()->increaseVoteContestTimes(1);
        ++contests().voteCount;
        contests().voteContestId = ballot.contestId; // a day that turns in between forgets it
        GameTaskUtils::addGameTaskPlane(GameTaskSource::ContestVote, 1);
        // The reply to a vote can bring the next pair as well. If a player is missing, next stays
        // empty and the caller needs fetchPair() to go on.
        counted->next = takePair(reply);
        if (!receipt.rewards.empty()) counted->reward = receipt.rewards.front();
    };
    const auto onRefused = [onUnanswered = std::move(onUnanswered)](int code, const Json*) {
        if (code == ReplyCode::NoResponse) onUnanswered();
        return false;
    };
    // Hides the free function tell() for the rest of vote().
    const auto tell = [ballot, counted](const Receipt&) {
        trackVote(ballot, counted->reward);
        Events::get().dispatch("EVENT_CONTEST_VOTED", ballot);
    };
    makeDeal({.send = send,
              .error = GameErrorCode::ContestVote,
              .refusals = {{1, "1716"}},
              .onRefused = onRefused,
              .rewardsKey = "reward",
              .book = book,
              .report = tell,
              .onGranted = [counted, onCounted = std::move(onCounted)](const Receipt&) { onCounted(*counted); },
              .show = Deal::Show::ByScreen});
}

void ContestRequests::claimReward(int contestId)
{
    enum { ClaimedAlready = 5, NoResult = 7 };
    const auto onRefused = [contestId](int code, const Json*) {
        if (code == NoResult) contests().getContestEmailRewarded(contestId);
        const char* text = code == ClaimedAlready ? "2204" : code == NoResult ? "1457" : "1742";
        return tell(TextHelper::translateEntryById(text), GameErrorCode::ContestReward, code);
    };
    const auto book = [contestId](const Json&, Receipt&) {
        // There may be no mail for this contest, hence the check. One that exists is marked here,
        // so that it agrees with the claim.
        if (MailBase* mail = MailManager::getInstance()->getMail(contestId, MailBase::Contest))
            mail->received = mail->read = true;
    };
    makeDeal({.send = [=](ReplyCallback reply) { NetworkDataHelper::claimContestReward(contestId, std::move(reply)); },
              .onRefused = onRefused,
              .rewardsKey = "reward",
              .book = book,
              .source = BrightmereSource::ContestResult});
}

void ContestRequests::fetchWorldRanking(int contestId, std::function<void(int)> done)
{
    NetworkDataHelper::getContestWorldRankDataReq(contestId, [=](int code, const Json* reply) {
        // A failure passes its code on and leaves the ranking kept before as it is.
        if (code != ReplyCode::Success) return done(code);
        ContestData::Ranking rows;
        for (const Json& row : reply->get("comtops")) rows.push_back(rankEntityOf(row, row.getInt("code")));
        contests().setContestResultRankData(contestId, ranked(std::move(rows)));
        done(code);
    });
}

void ContestRequests::fetchFriendRanking(int contestId, std::optional<RankEntity> own, std::function<void(int)> done)
{
    NetworkDataHelper::getContestFriendRankDataReq(contestId, [=](int code, const Json* reply) {
        if (code != ReplyCode::Success) return done(code);
        ContestData::Ranking rows;
        // Here the player's code is the number at the start of the row's key, not a field of the
        // row.
        for (const Json& row : reply->get("comfinfos")) rows.push_back(rankEntityOf(row, leadingInt(row.name())));
        // Added before ranked() so that she gets a rank among the others. The rank is written to
        // this copy, not to the caller's row.
        if (own) rows.push_back(std::make_shared<RankEntity>(*own));
        contests().setContestResultFriendData(contestId, ranked(std::move(rows)));
        done(code);
    });
}
