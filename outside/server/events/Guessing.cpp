// Guessing which of two entries to a past contest has scored more.
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Contests.h"
#include "outside/server/events/Events.h"
#include "outside/server/events/Rankings.h"
#include "outside/server/events/Teams.h"

#include <algorithm>

namespace outside {

namespace {

// Deals a player pairs of entries from past contests, judges her guesses and ranks the players by
// the tokens that these brought. The pair on offer and the one judged last are kept in Guesser, in
// her save, while the points lie in the world's GuessPoints rows, where rankingOf joins them with
// those of the residents. A guess spends an attempt, pays tokens and deals the next pair at once.
// settle hands out each day's attempts and, once an event is over, mails the rank rewards to those
// who took part.
enum Code { Done = 0, NoPair = 1, TooPoor = 1, NoAttempt = 3, SoldOut = 4, Failed = 9 };
enum Parameter { AttemptsADay = 5001, PurchasesADay = 5002, Price = 5003 };

// Read from teams.json through settingsOf. The points are final scores, and rankingOf has
// reachedByNow work out how much of them counts at the moment.
struct GuessSettings {
    int forRight = 0, forWrong = 0; // tokens
    std::map<int, int> points;      // of the residents, at the end
    Mail letter;

    static void members(auto& settings, auto member)
    {
        member("tokensForRightGuess", settings.forRight), member("tokensForWrongGuess", settings.forWrong);
        member("guessPoints", settings.points), member("guessLetter", settings.letter);
    }
};

// All but the unpaid events belong to one run of the event, and settle starts them afresh when
// another run begins. Attempts add up from day to day within a run, while boughtToday starts at 0
// each day.
struct Guesser {
    static constexpr auto word = "guessing";

    int event = 0;   // that the following belong to
    int64_t day = 0; // whose attempts she has got
    int attempts = 0, boughtToday = 0;
    // A pair whose contest is 0 is an empty one.
    ContestPair dealt;
    // The last guess and what it brought, in case she hasn't heard the answer.
    ContestPair judged;
    Items tokens;

    std::set<int> unpaid; // events whose rank rewards are still to be sent

    static void members(auto& she, auto member)
    {
        member("event", she.event), member("day", she.day), member("attempts", she.attempts);
        member("boughtToday", she.boughtToday), member("dealt", she.dealt), member("judged", she.judged);
        member("tokens", she.tokens), member("unpaid", she.unpaid);
    }
};

const GuessSettings& settingsOf(const Call& call) { return call.content.get<GuessSettings>("teams.json"); }

Ranking rankingOf(const Call& call, const ActivityTemplate& event)
{
    const GuessSettings& settings = settingsOf(call);
    // The step is kept at 1 or more, even when the settings give nothing for a wrong guess.
    std::map<int, int> scores =
        reachedByNow(call, event, event.OpenTime, settings.points, std::max(1, settings.forWrong));
    // The rows are keyed by event and player, so key.second is the player's code. Adding, not
    // assigning, keeps any score already there under the same code.
    for (const auto& [key, she] : rowsOfAll<GuessPoints>(call.world, event.id())) scores[key.second] += she.points;
    return Ranking(scores);
}

// --- pairs ---

// Empty when no two others have different scores there.
ContestPair drawPairOf(Call& call, const CompetitionTemplate& contest, const ContestPair& avoided)
{
    std::vector<ContestStanding> others = standingsOf(call, contest);
    // She is never asked about her own entry.
    std::erase_if(others, [&](const ContestStanding& she) { return she.player == call.player().code; });
    const auto count = static_cast<int>(others.size());
    // Both searches start at a random place and go round from there, so a fitting pair is found
    // whenever there is one, without drawing again. With 4 others and a start at 3, the order is
    // 3, 0, 1, 2.
    const int firstPlace = call.world.draw(count), secondPlace = call.world.draw(count);
    // This relies on the standings being in order of score: if the first and the last are equal,
    // all are, and no pair can be told apart. With nobody left, i < count fails first and front()
    // isn't reached.
    for (int i = 0; i < count && others.front().score != others.back().score; ++i) {
        const ContestStanding& first = others[(firstPlace + i) % count];
        for (int j = 0; j < count; ++j) {
            const ContestStanding& second = others[(secondPlace + j) % count];
            if (first.score != second.score && !avoided.is(contest.id(), first.player, second.player))
                return {contest.id(), first.player, second.player};
        }
    }
    return {};
}

// From one of the contests that have ended last. Never the pair just judged: a vote on that one is a repeat.
bool deal(Call& call)
{
    constexpr std::ptrdiff_t recent = 6;
    std::vector<const CompetitionTemplate*> contests;
    for (const CompetitionTemplate& contest : CompetitionTemplate::all())
        if (!isTutorial(contest) && hasResults(contest, call.now)) contests.push_back(&contest);
    // Keeps the last six in the order of the table: of 9 contests the first 3 go, of 4 none does.
    contests.erase(contests.begin(), contests.end() - std::min(recent, std::ssize(contests)));
    std::ranges::rotate(contests, contests.begin() + call.world.draw(static_cast<int>(contests.size())));

    Guesser& she = call.player().state<Guesser>();
    // Emptied first, so that the contest stays 0 and the result is false when none of the contests
    // yields a pair.
    she.dealt = {};
    for (auto contest = contests.begin(); contest != contests.end() && !she.dealt.contest; ++contest)
        she.dealt = drawPairOf(call, **contest, she.judged);
    return she.dealt.contest != 0;
}

// Without a pair the fields are left out, so a guess still gets its answer when there is nothing
// more to deal.
void replyWithPair(Call& call)
{
    const ContestPair& pair = call.player().state<Guesser>().dealt;
    if (!pair.contest) return;
    call.reply("competition_id", pair.contest);
    call.reply("playera", entrantOf(call, pair.contest, pair.first));
    call.reply("playerb", entrantOf(call, pair.contest, pair.second));
}

// --- requests ---

int getPair(Call& call)
{
    if (!runningEvent(call, ActivityType::GuessScore)) return Failed;
    if (!deal(call)) return NoPair;
    replyWithPair(call);
    return Done;
}

// A guess either fits the pair on offer or repeats the one judged last. A repeat is told the same
// scores and tokens again, but costs no attempt and pays nothing. Any other pair is refused, so
// the client can't choose what it is asked.
int guess(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::GuessScore});
    const CompetitionTemplate* contest = CompetitionTemplate::find(call.number("competition_id"));
    if (!event || !contest) return Failed;
    Guesser& she = call.player().state<Guesser>();
    const int chosen = call.number("winner"), other = call.number("loser");
    const bool isNew = she.dealt.is(contest->id(), chosen, other);
    if (!isNew && !she.judged.is(contest->id(), chosen, other)) return Failed;
    // Only a new guess needs an attempt: the repeat of her very last one has to get through with 0
    // left.
    if (isNew && she.attempts < 1) return NoAttempt;

    const auto scoreOf = [&](int player) {
        // An entry without a standing counts with the score of an empty one.
        return standingOf(call, *contest, player).value_or(ContestStanding()).score;
    };
    // A reference into the world's rows, so the total told below includes what this guess has
    // added.
    int& points = call.world.rows<GuessPoints>()[{event->id(), call.player().code}].points;
    if (isNew) {
        // Only a strictly higher score is right; a tie pays like a wrong guess.
        const int tokens = scoreOf(chosen) > scoreOf(other) ? settingsOf(call).forRight : settingsOf(call).forWrong;
        --she.attempts;
        // This has to come before deal(), which overwrites the dealt pair and avoids the judged
        // one.
        she.judged = she.dealt;
        she.tokens = {{event->TokenType, tokens}};
        // Only events in which she has guessed at least once get in here, and so only these bring
        // her a rank reward.
        she.unpaid.insert(event->id());
        points += tokens;
        give(call.player(), she.tokens, call.now);
        deal(call);
    }
    call.reply("player_socre_winner", scoreOf(chosen));
    call.reply("playerbr_socre_loser", scoreOf(other));
    call.reply("add_rewards", she.tokens);
    call.reply("socre", points);
    replyWithPair(call);
    return Done;
}

int buyAttempts(Call& call)
{
    // The cap also keeps the price within an int, for any price of up to 214748 a piece.
    constexpr int noLimit = -1, mostAtOnce = 10'000;
    const int number = call.number("number"), limit = parameter(PurchasesADay);
    if (!eventOf(call, {ActivityType::GuessScore}) || number < 1 || number > mostAtOnce) return Failed;
    Guesser& she = call.player().state<Guesser>();
    // With a limit of 20 and 18 bought today, 2 more pass and 3 are refused as a whole.
    if (limit != noLimit && she.boughtToday + number > limit) return SoldOut;
    const int price = number * parameter(Price);
    if (!call.player().pay(Diamonds, price, call.now)) return TooPoor;
    she.attempts += number;
    she.boughtToday += number;
    call.reply("reduce_diamond", price);
    return Done;
}

int getRanking(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::GuessScore});
    if (!event) return Failed;
    const Ranking ranking = rankingOf(call, *event);
    std::vector<JsonObject> rows;
    // The rows carry no rank of their own. Her own entry is added apart from them, with its rank,
    // even if she isn't among the best 50, and is left out if she has no score.
    for (const Placed& she : ranking.best(50)) {
        JsonObject& row = rows.emplace_back();
        row("player_id", she.player);
        row("player_name", rankedPlayer(call.world, she.player).name);
        row("score", she.score);
    }
    JsonObject lists;
    lists("rank", rows);
    if (const Placed* she = ranking.of(call.player().code)) {
        JsonObject own;
        own("rank", std::to_string(she->rank));
        own("score", she->score);
        lists("my", own);
    }
    call.reply("ranklist", lists);
    return Done;
}

// --- what the clock brings ---

// The first places get theirs on top of what everybody gets.
void sendRankReward(Call& call, const ActivityTemplate& event)
{
    const Ranking ranking = rankingOf(call, event);
    const Placed* she = ranking.of(call.player().code);
    if (!she) return;
    // "100%" is the row for everybody in the ranking; the second lookup goes by the exact rank,
    // such as "3".
    Items items = rankRewardOf(rank_rewards::Guessing, "100%");
    add(items, rankRewardOf(rank_rewards::Guessing, std::to_string(she->rank)));
    mailReward(call, settingsOf(call).letter, event, items, she->rank);
}

void settle(Call& call)
{
    Player& player = call.player();
    const Guesser& known = std::as_const(player).state<Guesser>();
    if (!known.unpaid.empty())
        for (const ActivityTemplate* event : takeEnded(call, player.state<Guesser>().unpaid))
            sendRankReward(call, *event);

    const ActivityTemplate* event = runningEvent(call, ActivityType::GuessScore);
    if (!event) return;
    Guesser& she = player.state<Guesser>();
    // The day falls back to 0 along with the rest, so the first attempts of the new run are handed
    // out right below. Attempts left from the old run are gone, but the rewards still owed for it
    // stay.
    if (she.event != event->id()) she = {.event = event->id(), .unpaid = she.unpaid};
    if (she.day == player.day) return;
    she.day = player.day;
    // Added to what is left: 2 unused and 5 new ones make 7. Days on which she didn't play aren't
    // made up for, as this runs once however many have passed.
    she.attempts += parameter(AttemptsADay);
    she.boughtToday = 0;
}

void addToSave(Call& call, Save& save)
{
    settle(call); // a new player's first save comes before anything is due
    // The client adds the first attempts of the next run to those that it knows of, so old ones aren't told.
    const Guesser she =
        runningEvent(call, ActivityType::GuessScore) ? std::as_const(call.player()).state<Guesser>() : Guesser();
    JsonObject attempts;
    attempts("vote_num", she.attempts);
    attempts("daily_buy_time", she.boughtToday);
    save("guess_score_info", attempts);
}

constexpr Endpoint endpoints[] = {
    {"/getguessstwoplayer", "tranid:t", getPair},
    {"/voteguessscore", "activity_id:i competition_id:i winner:i loser:i tranid:t", guess},
    {"/buyguessscoretimes", "activity_id:i number:i tranid:t", buyAttempts},
    {"/getrankguessscore", "activity_id:i", getRanking},
};

} // namespace

// settle runs both when things are due and from addToSave; the day kept in Guesser stops the
// second call from handing out attempts again.
Feature guessingFeature() { return {.endpoints = endpoints, .save = addToSave, .due = settle}; }

} // namespace outside
