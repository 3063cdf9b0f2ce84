// The competition: while it runs, what players reach in contests adds up to one ranking.
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Contests.h"
#include "outside/server/events/Events.h"
#include "outside/server/events/Rankings.h"
#include "outside/server/events/Teams.h"
#include "outside/server/friends/Friends.h"
#include "outside/server/friends/Residents.h"

#include <algorithm>
#include <map>

namespace outside {

namespace {

// Adds up, for each player, the scores of the contests that fall into a competition event, and
// pays prizes by rank. Entering a contest goes through competitionFor, which picks the event, and
// takeTokensFor, which notes it as unpaid and pays tokens for new pieces. The ranking isn't stored
// but built anew from the contest entries whenever it is needed. A prize is claimed in the event's
// last hours or mailed by sendPrizes after its end; both put the event into claimed, and it leaves
// unpaid, so it is paid once.
enum Code { Done = 0, TooEarly = 2, ClaimedAlready = 3, NotRanked = 4, Failed = 9 };

using Contests = std::vector<const CompetitionTemplate*>;
using Tiers = std::vector<const RankRewardTemplate*>;

// An event enters unpaid with the first contest entry made for it, even before it opens. The
// pieces in worn are kept by event, so a piece can pay again in the next one.
struct Competitor {
    static constexpr auto word = "competitions";
    std::map<int, std::set<int>> worn; // the pieces that have paid, by event
    std::set<int> claimed;             // events whose prize she has got
    std::set<int> unpaid;              // those that she has entered and whose prize she hasn't got

    static void members(auto& she, auto member)
    {
        member("worn", she.worn), member("claimed", she.claimed), member("unpaid", she.unpaid);
    }
};

struct Settings {
    Mail letter;
    static void members(auto& settings, auto member) { member("competitionLetter", settings.letter); }
};

const Competitor& competitorOf(const Player& player) { return player.state<Competitor>(); }

int64_t lastHoursOf(const Call& call, const ActivityTemplate& event)
{
    // With an OpenTime of 168 and a Para that starts with 24, the last hours begin 144 hours after
    // the start.
    return startOfEvent(call.player(), event.id()) + (event.OpenTime - leadingInt(event.Para)) * int64_t{3600};
}

// It begins before the event's last hours, and takes entries while the event runs.
bool countsFor(const Call& call, const ActivityTemplate& event, const CompetitionTemplate& contest)
{
    // A contest that began before the event is tested at the event's start: it counts if it still
    // takes entries then. A later one is tested at its own start.
    const int64_t start = secondsOf(contest.date);
    return start < lastHoursOf(call, event) &&
           takesEntries(contest, std::max(start, startOfEvent(call.player(), event.id())));
}

// Those that have taken entries for it so far.
Contests contestsOf(const Call& call, const ActivityTemplate& event)
{
    Contests contests;
    for (const CompetitionTemplate& contest : CompetitionTemplate::all())
        if (secondsOf(contest.date) <= call.now && countsFor(call, event, contest)) contests.push_back(&contest);
    return contests;
}

// Until a contest is decided, its entries count with the part of their result that is certain: their bonuses.
Ranking rankingOf(Call& call, const ActivityTemplate& event)
{
    // An undecided entry with para 40 and unworn 10 counts 50; once the contest has results, the
    // full score of its standing takes the place of those 50.
    const int id = event.id();
    const auto& residents = residentsOf(call.content);
    std::map<int, int> scores;
    for (const CompetitionTemplate* contest : contestsOf(call, event)) {
        const bool isForResidents = !isTutorial(*contest);
        // Called for its effect alone: the residents' rows must exist before they are read below.
        if (isForResidents) entrantsOf(call, *contest); // who enter when somebody asks
        std::map<int, int> counted;
        // A player's entry counts for the one event it was made for. Residents' entries name no
        // event, so they are let in by their code.
        for (const auto& [key, entry] : rowsOfAll<ContestEntry>(call.world, contest->id()))
            if (entry.event == id || (isForResidents && residents.contains(key.second)))
                counted.emplace_hint(counted.end(), key.second, entry.para + entry.unworn);
        // Standings cover everybody in the contest, so those who aren't counted for this event are
        // skipped.
        if (!counted.empty() && hasResults(*contest, call.now))
            for (const ContestStanding& standing : standingsOf(call, *contest))
                if (const auto she = counted.find(standing.player); she != counted.end()) she->second = standing.score;
        for (const auto& [player, score] : counted) scores[player] += score;
    }
    return Ranking(scores);
}

Tiers tiers() { return rank_rewards::rowsOf(rank_rewards::Competition); }

// Rows name a place, or from the eleventh on a share. Null when none fits.
const RankRewardTemplate* tierOf(const Tiers& tiers, const Ranking& ranking, const Placed& she)
{
    // The first row that fits wins, so rows have to run from the best prize down: with limits 1, 2
    // and 3, rank 2 fails the first and takes the second.
    const auto best = std::ranges::find_if(tiers, [&](const RankRewardTemplate* tier) {
        const int limit = leadingInt(tier->RankStr);
        // Row ids ending in 00 to 09 compare the rank itself; the others leave the share to
        // isWithin.
        return tier->id() % 100 < 10 ? she.rank <= limit : ranking.isWithin(she, limit);
    });
    return best == tiers.end() ? nullptr : *best;
}

int getRanking(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::Competition});
    if (!event) return Failed;
    const Ranking ranking = rankingOf(call, *event);
    const Tiers rewards = tiers();
    const auto rowOf = [&](const Placed& place) {
        const Player& she = rankedPlayer(call.world, place.player);
        const RankRewardTemplate* tier = tierOf(rewards, ranking, place);
        JsonObject row;
        row("player_id", place.player);
        row("player_name", she.name);
        row("avatar_frame_id", she.frame);
        row("image", she.image);
        row("score", place.score);
        row("rank", place.rank);
        row("rankstring", tier ? tier->RankStr : "");
        // Only her own row tells whether the prize has been claimed.
        if (place.player == call.player().code) row("status", competitorOf(she).claimed.contains(event->id()));
        return row;
    };

    std::vector<JsonObject> best, friends;
    for (const Placed& place : ranking.best(100)) best.push_back(rowOf(place));
    // She belongs to her own circle. The list keeps the places of the whole ranking, so friends
    // may stand at 4, 17 and 230.
    std::set<int> circle = allFriendsOf(call.world, call.player());
    circle.insert(call.player().code);
    for (const Placed& place : ranking.all())
        if (circle.contains(place.player)) friends.push_back(rowOf(place));
    JsonObject lists;
    lists("rank", best);
    lists("friend", friends);
    call.reply("ranklist", lists);
    return Done;
}

int claimReward(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::Competition});
    if (!event) return Failed;
    const auto isDecided = [&](const CompetitionTemplate* contest) { return hasResults(*contest, call.now); };
    // Both are needed: the last hours have begun, and each contest that counts has its results, so
    // the ranking can't move after a prize is paid. With no contests all_of is true, and the
    // request ends at NotRanked.
    if (call.now < lastHoursOf(call, *event) || !std::ranges::all_of(contestsOf(call, *event), isDecided))
        return TooEarly;
    if (competitorOf(call.player()).claimed.contains(event->id())) return ClaimedAlready;
    const Ranking ranking = rankingOf(call, *event);
    const Placed* she = ranking.of(call.player().code);
    // The list of tiers is a temporary, but tierOf hands back a pointer that was stored in it, not
    // one into it, so tier stays valid.
    const RankRewardTemplate* tier = she ? tierOf(tiers(), ranking, *she) : nullptr;
    if (!tier) return NotRanked;

    Competitor& winner = call.player().state<Competitor>();
    // Both sets change together: claimed refuses a second request, and leaving unpaid keeps
    // sendPrizes from mailing the prize again.
    winner.claimed.insert(event->id());
    winner.unpaid.erase(event->id());
    give(call.player(), rewardsOf(*tier), call.now);
    call.reply("rewards", rewardsOf(*tier));
    return Done;
}

// What she hasn't claimed in the last hours of an event comes by mail. Its stall has closed: instead of tokens she gets
// what they pay for there.
void sendPrizes(Call& call)
{
    if (competitorOf(call.player()).unpaid.empty()) return;
    for (const ActivityTemplate* event : takeEnded(call, call.player().state<Competitor>().unpaid)) {
        // Noted before the rank is known, so an event without a fitting tier is finished too.
        call.player().state<Competitor>().claimed.insert(event->id());
        const Ranking ranking = rankingOf(call, *event);
        const Placed* she = ranking.of(call.player().code);
        const RankRewardTemplate* tier = she ? tierOf(tiers(), ranking, *she) : nullptr;
        // A tier implies a place, so she can be used below without another test.
        if (!tier) continue;
        Items prize = rewardsOf(*tier);
        takeUnclaimed(call, *event, prize);
        mailReward(call, call.content.get<Settings>("teams.json").letter, *event, prize, she->rank);
    }
}

void addToSave(Call& call, Save& save)
{
    // Pieces of several open events merge into one set; those of closed events are left out, and
    // the set is written even when empty.
    std::set<int> pieces;
    for (const auto& [event, worn] : competitorOf(call.player()).worn)
        if (isEventOpen(call.player(), event, call.now)) pieces.insert(worn.begin(), worn.end());
    save("competition_dress", pieces);
}

constexpr Endpoint endpoints[] = {
    {"/getrankcompetition", "activity_id:i", getRanking},
    {"/getcompetitionreward", "activity_id:i tranid:t", claimReward},
};

} // namespace

int competitionFor(const Call& call, const CompetitionTemplate& contest)
{
    const auto takesHers = [&](const ActivityTemplate& event) {
        const bool isOpen = isEventOpen(call.player(), event.id(), call.now);
        // The tutorial contest has its results at once, and would change a ranking that is final.
        if (isTutorial(contest)) return isOpen && call.now < lastHoursOf(call, event);
        // An event that hasn't opened yet can take an entry as well, if the contest still accepts
        // entries when the event starts.
        return (isOpen || call.now < startOfEvent(call.player(), event.id())) && countsFor(call, event, contest);
    };
    // The first event in table order gets the entry; 0 means that none takes it.
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (ActivityType{event.ActivityType} == ActivityType::Competition && takesHers(event)) return event.id();
    return 0;
}

Items takeTokensFor(Call& call, int event, const Outfit& outfit)
{
    const int token = ActivityTemplate::get(event).TokenType;
    // Comes before the test below: an entry made ahead of the event earns no tokens, but its prize
    // must still be sent.
    call.player().state<Competitor>().unpaid.insert(event);
    if (!isEventOpen(call.player(), event, call.now)) return {};
    Items tokens;
    for (const auto& [slot, item] : outfit.worn) {
        const ItemTemplate* piece = ItemTemplate::find(item);
        // The order matters: insert runs only for pieces that pay, and gives false for one already
        // recorded, so a piece with reward 5 brings 5 once and then nothing. The token is tested
        // last, so pieces are recorded even when the event has none.
        if (piece && piece->reward > 0 && call.player().state<Competitor>().worn[event].insert(item).second && token)
            tokens[token] += piece->reward;
    }
    return tokens;
}

Feature competitionFeature() { return {.endpoints = endpoints, .save = addToSave, .due = sendPrizes}; }

} // namespace outside
