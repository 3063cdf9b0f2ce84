// Contests: entering, voting, and fetching the results.
#include "outside/server/events/Contests.h"

#include "config/tables/Contests.h"
#include "config/tables/Items.h"
#include "config/tables/Tasks.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Teams.h"
#include "outside/server/friends/Friends.h"
#include "outside/server/levels/Judge.h"

#include <algorithm>

namespace outside {

namespace {

// Takes entries to contests, deals pairs of entries to vote on, and tells results and prizes. A
// request reaches its handler through the endpoints table; the handler looks up the contest,
// checks its phase, changes records and returns one of these codes or of its own. What a player
// did is in her Contestant, what she entered is a ContestEntry row under contest and player, and
// votes of others change that row. A pair must be dealt before it can be voted on, and prizes wait
// until voting has closed. Handlers whose answer may be lost keep enough to give it again.
enum Code { Done = 0, NoSuchContest = 1, WrongPhase = 2, OutfitRefused = 3, TooFewTickets = 4, Failed = 9 };
constexpr int ticket = 3000002, hour = 3600;

const CompetitionTemplate* contestOf(const Call& call) { return CompetitionTemplate::find(call.number("comid")); }

// The second at which entering ends is also the second at which voting begins. An openTime of 24
// puts it 86400 seconds after the contest's date.
int64_t entryEndOf(const CompetitionTemplate& contest)
{
    return secondsOf(contest.date) + contest.openTime * int64_t{hour};
}

// --- entering ---

int refusalOf(const Call& call, const CompetitionTemplate* contest, const Outfit& outfit)
{
    // This has to come first, since the next checks dereference the contest.
    if (!contest) return NoSuchContest;
    if (!takesEntries(*contest, call.now)) return WrongPhase;
    // Pieces that belong to everybody need not be in her wardrobe.
    const auto isHers = [&](const auto& worn) { return isEverybodys(worn.second) || call.player().owns(worn.second); };
    return std::ranges::all_of(outfit.worn, isHers) && isAdmitted(outfit, *contest, call.now) ? Done : OutfitRefused;
}

// In the place of her entry, if she has one.
ContestEntry& enter(Call& call, const CompetitionTemplate& contest, const Outfit& outfit)
{
    const int id = contest.id();
    Contestant& she = call.player().state<Contestant>();
    ContestEntry& entry = call.world.rows<ContestEntry>()[{id, call.player().code}];
    // The insertion tells whether the id was new, so it marks her as entered and finds out if she
    // was before in one step.
    const bool isFirst = she.entered.insert(id).second;
    if (isFirst || !isTutorial(contest)) { // whose result stands already
        // Scored against the pieces as they were used before this outfit; the update of that map
        // has to stay below.
        const ContestEntry scored = entryOf(outfit, contest, she.used);
        // Only the three scores are copied, so the wins, losses, event and reward of an earlier
        // entry survive a change of outfit.
        entry.para = scored.para, entry.unworn = scored.unworn, entry.appeal = scored.appeal;
    }
    entry.outfit = outfit;

    // Pieces of her former outfit for this contest are released first, and those that she still
    // wears are put back by the loop below.
    std::erase_if(she.used, [id](const auto& piece) { return piece.second == id; });
    // A piece that is already noted for another contest stays with that one, because try_emplace
    // doesn't overwrite.
    for (const auto& [slot, item] : outfit.worn)
        if (!isNoClothing(item)) she.used.try_emplace(item, id);
    return entry;
}

// Gives the tokens that her pieces bring in a competition.
Items compete(Call& call, const CompetitionTemplate& contest, ContestEntry& entry)
{
    // Zero means that the contest counts to no competition; then the entry keeps the event it had
    // and no tokens are given.
    const int event = competitionFor(call, contest);
    if (event == 0) return {};
    entry.event = event;
    const Items tokens = takeTokensFor(call, event, entry.outfit);
    give(call.player(), tokens, call.now);
    return tokens;
}

// The thousands digit decides: 325016 gives 325 and then 5, so it is dyed. 320016 gives 0 and
// therefore needs the test of its own.
bool isDyed(int item) { return item == 320016 || item / 1000 % 10 == 5; }

// A second one for the same contest means that she hasn't heard the answer to the first.
int enrol(Call& call)
{
    // Payment and entry rewards happen once per contest. A repeated request goes through the same
    // steps without them and reads the reward from the stored entry.
    const CompetitionTemplate* contest = contestOf(call);
    const Outfit outfit = call.outfit();
    // Done is zero, so only a real refusal enters the branch.
    if (const int refusal = refusalOf(call, contest, outfit)) return refusal;
    Player& player = call.player();
    // Has to be read before enter(), which adds the contest to the set.
    const bool isFirst = !player.state<Contestant>().entered.contains(contest->id());
    // She pays before anything is recorded, so a player with too few tickets leaves no entry
    // behind.
    if (isFirst && !player.pay(ticket, contest->ticket, call.now)) return TooFewTickets;

    ContestEntry& entry = enter(call, *contest, outfit);
    if (isFirst) {
        // Kept in the entry itself, which is a reference to the stored row, so that a repeated
        // request can be told the same reward.
        entry.reward = sumOf(
            {{contest->enterRewardId, contest->enterRewardNum}, {contest->enterRewardId2, contest->enterRewardNum2}});
        give(player, entry.reward, call.now);
        count(call, Task::ContestEntered, 1, dyedPiecesOf(outfit));
    }
    // Added to the stored reward as well, so the answer shows the entry rewards and the
    // competition tokens together.
    add(entry.reward, compete(call, *contest, entry));
    call.reply("ticket", contest->ticket);
    call.reply("reward", entry.reward);
    return Done;
}

// Changes the outfit of a contest that she is in, free of charge. The answer has only the tokens
// of this change, and the stored reward stays as it was.
int enrolAgain(Call& call)
{
    const CompetitionTemplate* contest = contestOf(call);
    const Outfit outfit = call.outfit();
    if (const int refusal = refusalOf(call, contest, outfit)) return refusal;
    if (!call.player().state<Contestant>().entered.contains(contest->id())) return OutfitRefused;
    call.reply("reward", compete(call, *contest, enter(call, *contest, outfit)));
    return Done;
}

// For gold, a piece is forgotten as used, so it can be noted for a new contest. The codes 1 and 2
// have their own meaning here, not that of Code.
int freePiece(Call& call)
{
    enum { TooLittleGold = 1, FreeAlready = 2 };
    const int item = call.number("item"), price = ItemTemplate::get(item).price1;
    Contestant& she = call.player().state<Contestant>();
    // Tested before paying, so a repeated request costs nothing.
    if (!she.used.contains(item)) return FreeAlready;
    if (!call.player().pay(Gold, price, call.now)) return TooLittleGold;
    she.used.erase(item);
    call.reply("cost", price);
    return Done;
}

// --- voting ---

// Empty when there are fewer than two others.
ContestPair drawPair(Call& call, const CompetitionTemplate& contest)
{
    std::vector<int> others = entrantsOf(call, contest);
    // She may not judge her own entry.
    std::erase(others, call.player().code);
    if (others.size() < 2) return {};
    const auto seen = call.get<std::set<int>>("exclude");
    // Entries that she hasn't seen are moved to the front and drawn from first; when none is left,
    // the draw is among all. With others 4, 7, 9 and 4 and 9 seen, the first call finds one fresh
    // entry and takes 7, the second finds none and chooses between 4 and 9.
    const auto take = [&] {
        const auto isFresh = [&](int code) { return !seen.contains(code); };
        const auto fresh = std::ranges::partition(others, isFresh).begin() - others.begin();
        const auto drawn = others.begin() + call.world.draw(static_cast<int>(fresh ? fresh : std::ssize(others)));
        // Copied before the erasure, which makes the iterator invalid.
        const int code = *drawn;
        // Without this the second call could draw the same player again.
        others.erase(drawn);
        return code;
    };
    const int first = take();
    return {contest.id(), first, take()};
}

void replyWithPair(Call& call, const CompetitionTemplate& contest, const ContestPair& pair)
{
    // Contest 0 marks an empty pair; the answer then has no players in it.
    if (pair.contest == 0) return;
    for (const auto& [name, code] : {std::pair("playera", pair.first), std::pair("playerb", pair.second)}) {
        const Tally tally = tallyOf(call, contest, code);
        JsonObject entrant = entrantOf(call, pair.contest, code);
        entrant("ranking", tally.votes);
        entrant("win", tally.wins);
        entrant("lose", tally.losses);
        call.reply(name, entrant);
    }
}

int dealPair(Call& call)
{
    const CompetitionTemplate* contest = contestOf(call);
    if (!contest) return NoSuchContest;
    if (!takesVotes(*contest, call.now)) return WrongPhase;
    Contestant& she = call.player().state<Contestant>();
    // A new deal ends the chance to repeat the last vote, whose answer would otherwise be given
    // with this pair.
    she.judged = {};
    // Replaces a pair that she was shown but didn't vote on, so a vote has to name the new one.
    she.dealt = drawPair(call, *contest);
    replyWithPair(call, *contest, she.dealt);
    return she.dealt.contest ? Done : Failed;
}

// The number must match exactly, so a gift for 5 votes comes with the fifth and not again with the
// sixth. Rows for other VIP levels than 0 are passed over.
Items giftFor(int votesToday)
{
    for (const VoteRewardTemplate& gift : VoteRewardTemplate::all())
        if (gift.vipLevel == 0 && gift.voteNum == votesToday) return {{gift.rewardId, gift.rewardNum}};
    return {};
}

// Expects that vote() has matched both players with the dealt pair, since it changes their entries
// without a check of its own.
void countVote(Call& call, const CompetitionTemplate& contest, int winner, int loser)
{
    Contestant& she = call.player().state<Contestant>();
    if (call.number("flag")) {
        // A flagged vote changes no tally but adds an hour of penalty, to what is left or to now,
        // and never beyond a day from now. Flagged at 1000 the penalty ends at 4600; flagged again
        // at 1600, at 8200.
        she.penaltyEnd = std::min(std::max(she.penaltyEnd, call.now) + hour, call.now + secondsADay);
    } else if (!isTutorial(contest)) {
        ++call.world.rows<ContestEntry>().at({contest.id(), winner}).wins;
        ++call.world.rows<ContestEntry>().at({contest.id(), loser}).losses;
    }
    // The client names the goals; a set counts each once, and those that don't ask for contest
    // votes are skipped.
    for (const int goal : call.get<std::set<int>>("calboids"))
        if (leadingInt(DailyGoalTemplate::get(goal).para1) == Task::ContestVote) ++she.goalVotes[goal];
    she.lastVoted = contest.id();
    // The vote is counted first, so the gift is that of the new number. It is overwritten even
    // when empty, or a repeated answer would show an older gift.
    she.gift = giftFor(++she.votesToday);
    give(call.player(), she.gift, call.now);
    count(call, Task::ContestVote);
}

// Who votes on the last pair once more hasn't heard the answer, and gets it again.
int vote(Call& call)
{
    // Stands for an unknown contest as well as for one outside its voting phase.
    constexpr int NotVoting = 1;
    const CompetitionTemplate* contest = contestOf(call);
    if (!contest || !takesVotes(*contest, call.now)) return NotVoting;
    Contestant& she = call.player().state<Contestant>();
    const int winner = call.number("winner"), loser = call.number("loser");
    // The pair matches in either order, as the winner can be the one shown second.
    if (she.dealt.is(contest->id(), winner, loser)) {
        countVote(call, *contest, winner, loser);
        // Remembered before the next draw overwrites the dealt pair; this is how a repeated vote
        // is recognised.
        she.judged = she.dealt;
        // With "end" set she wants no further pair, and the empty one can't be voted on.
        she.dealt = call.number("end") ? ContestPair() : drawPair(call, *contest);
    } else if (!she.judged.is(contest->id(), winner, loser)) {
        return Failed;
    }
    // A repeated vote skips the counting and the draw, so it gets the next pair that was already
    // drawn for it.
    replyWithPair(call, *contest, she.dealt);
    if (!she.gift.empty()) call.reply("reward", she.gift);
    return Done;
}

// The answer is the point in time at which the penalty ends, which may be past, or 0 if there was
// none.
int getPenalty(Call& call)
{
    call.reply("time", call.player().state<Contestant>().penaltyEnd);
    return Done;
}

// --- results ---

JsonObject rowOf(const Call& call, int contest, const ContestStanding& standing)
{
    JsonObject row = entrantOf(call, contest, standing.player);
    row("final_score", standing.score);
    return row;
}

int getBest(Call& call)
{
    constexpr std::size_t most = 100;
    const CompetitionTemplate* contest = contestOf(call);
    if (!contest) return NoSuchContest;
    if (!hasResults(*contest, call.now)) return WrongPhase;
    std::vector<JsonObject> rows;
    // Standings come best first, so the first hundred rows are the best hundred.
    for (const ContestStanding& standing : standingsOf(call, *contest))
        if (rows.size() < most) rows.push_back(rowOf(call, contest->id(), standing));
    call.reply("comtops", rows);
    return Done;
}

int getFriendsResults(Call& call)
{
    const CompetitionTemplate* contest = contestOf(call);
    if (!contest) return NoSuchContest;
    if (!hasResults(*contest, call.now)) return WrongPhase;
    std::map<int, JsonObject> rows;
    // Friends who didn't enter have no standing and so no row.
    for (const int code : allFriendsOf(call.world, call.player()))
        if (const auto standing = standingOf(call, *contest, code)) rows[code] = rowOf(call, contest->id(), *standing);
    call.reply("comfinfos", rows);
    return Done;
}

Items prizesFor(const CompetitionTemplate& contest, int score)
{
    // The steps add up: a score of 460 wins both L and both M rewards, but not the H ones.
    const struct {
        int from, item, count;
    } prizes[] = {
        {400, contest.rewardIdL1, contest.rewardNumL1}, {400, contest.rewardIdL2, contest.rewardNumL2},
        {450, contest.rewardIdM1, contest.rewardNumM1}, {450, contest.rewardIdM2, contest.rewardNumM2},
        {500, contest.rewardIdH1, contest.rewardNumH1}, {500, contest.rewardIdH2, contest.rewardNumH2},
    };
    Items won;
    // A reward without an item is left out, and two rows with the same item are summed.
    for (const auto& [from, item, count] : prizes)
        if (score >= from && item > 0) won[item] += count;
    return won;
}

int claimPrizes(Call& call)
{
    enum { ClaimedAlready = 5, NoResult = 7 };
    const CompetitionTemplate* contest = contestOf(call);
    if (!contest || !hasResults(*contest, call.now)) return NoResult;
    const auto standing = standingOf(call, *contest, call.player().code);
    if (!standing) return NoResult;
    // Marks the prizes as claimed and detects a second claim at once. It comes after the checks,
    // so that a request made too early doesn't use up the claim.
    if (!call.player().state<Contestant>().claimed.insert(contest->id()).second) return ClaimedAlready;
    const Items prizes = prizesFor(*contest, standing->score);
    grant(call, prizes);
    return Done;
}

// --- the save and the day ---

void addToSave(Call& call, Save& save)
{
    const Contestant& she = call.player().state<Contestant>();
    std::map<int, Outfit> outfits;
    // A contest without a stored entry is left out of the outfits.
    for (const int contest : she.entered)
        if (const ContestEntry* entry = call.world.rows<ContestEntry>().look({contest, call.player().code}))
            outfits[contest] = entry->outfit;
    save("com_enroll_info", outfits);
    save("com_used", she.used);
    save("daily_vote", she.votesToday);
    save("last_vote_competition", she.lastVoted);
    save("bo_vote", she.goalVotes);
}

// Only the daily numbers are reset, so vote gifts can be won anew; entries, used pieces, goal
// votes and the penalty last beyond the day.
void beginDay(Call&, Player& player, int64_t)
{
    Contestant& she = player.state<Contestant>();
    she.votesToday = she.lastVoted = 0;
}

constexpr Endpoint endpoints[] = {
    {"/comenroll", "comid:i activity_id:i tranid:t", enrol},
    {"/comreenroll", "comid:i activity_id:i tranid:t?", enrolAgain},
    {"/comresetunworn", "item:i tranid:t", freePiece},
    {"/comgetversus", "comid:i exclude:[]", dealPair},
    {"/comvote", "comid:i winner:i loser:i score:i end:i flag:i exclude:[] calboids:[] tranid:t", vote},
    {"/getvotecheattime", "", getPenalty},
    {"/comgettops", "comid:i", getBest},
    {"/comgetfinfos", "comid:i", getFriendsResults},
    {"/comrcvreward", "comid:i tranid:t", claimPrizes},
};

} // namespace

// The first value is the number of dyed pieces and the rest are their colours, with repetitions.
// Two pieces, one with two colours and one with a single one, give a 2 followed by three colours.
engine::ValueList dyedPiecesOf(const Outfit& outfit)
{
    int dyed = 0;
    // Holds the place of the number, which is known only after the loop.
    engine::ValueList details{0};
    for (const auto& [slot, item] : outfit.worn) {
        if (!isDyed(item)) continue;
        ++dyed;
        for (const std::string_view color : DressTemplate::get(item).colorRun())
            if (!color.empty()) details.emplace_back(std::string(color));
    }
    details.front() = dyed;
    return details;
}

bool isTutorial(const CompetitionTemplate& contest) { return contest.reconmmend == 3; }

int64_t closingTimeOf(const CompetitionTemplate& contest)
{
    return entryEndOf(contest) + contest.voteTime * int64_t{hour};
}

// The start belongs to a phase and its end doesn't. With openTime and voteTime both 24 and a date
// at second 1000000, entries are taken up to 1086399, votes from 1086400 to 1172799, and results
// are out from 1172800.
bool takesEntries(const CompetitionTemplate& contest, int64_t now)
{
    return isTutorial(contest) || (now >= secondsOf(contest.date) && now < entryEndOf(contest));
}

bool takesVotes(const CompetitionTemplate& contest, int64_t now)
{
    return isTutorial(contest) || (now >= entryEndOf(contest) && now < closingTimeOf(contest));
}

bool hasResults(const CompetitionTemplate& contest, int64_t now)
{
    return isTutorial(contest) || now >= closingTimeOf(contest);
}

// Two lists with different rules: results has only what is news since lastKnown, while waiting
// names all finished contests with unclaimed prizes, news or not.
JsonObject contestMailsOf(Call& call, int lastKnown)
{
    const Player& player = call.player();
    const Contestant& she = player.state<Contestant>();
    std::vector<JsonObject> results;
    std::vector<int> waiting;
    for (const int id : she.entered) {
        const CompetitionTemplate* contest = CompetitionTemplate::find(id);
        if (!contest || !hasResults(*contest, call.now)) continue;
        if (!she.claimed.contains(id)) waiting.push_back(id);
        // The tutorial contest has the lowest id, and may be entered after others.
        const bool isNews = id > lastKnown || (isTutorial(*contest) && !she.claimed.contains(id));
        // With lastKnown at 12, contest 13 is news and contest 11 isn't, while the tutorial stays
        // news until its prizes are claimed.
        const auto standing = isNews ? standingOf(call, *contest, player.code) : std::nullopt;
        if (!standing) continue;
        // Dereferenced without a test, because a standing exists only for a player who has
        // entered.
        const ContestEntry& entry = *call.world.rows<ContestEntry>().look({id, player.code});
        JsonObject& result = results.emplace_back();
        result("com_id", id);
        result("title", contest->name);
        // The tutorial is open on any date, so its mail bears the time at which the player was
        // created.
        result("time", isTutorial(*contest) ? player.created : closingTimeOf(*contest));
        result("vote", standing->votes);
        result("para", entry.para);
        result("unworn", entry.unworn);
        result("com_image", entry.outfit);
    }
    JsonObject mails;
    mails("list", results);
    mails("receivable", waiting);
    return mails;
}

Feature contestsFeature() { return {.endpoints = endpoints, .save = addToSave, .newDay = beginDay}; }

} // namespace outside
