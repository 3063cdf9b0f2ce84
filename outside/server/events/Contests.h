#pragma once

#include "engine/data/Value.h"
#include "outside/server/Endpoint.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

struct CompetitionTemplate;

// Contests: their records, and what other features may ask of them. Nothing has to run while a contest does: the
// residents enter it and it is settled when a request first needs that.
namespace outside {

// Its score is the sum of three parts, in hundredths of a heart: what the votes bring, and two bonuses.
struct ContestEntry {
    static constexpr auto word = "contestEntries";
    using Key = std::pair<int, int>; // contest, player

    Outfit outfit;
    int para = 0, unworn = 0; // the bonuses for style and for pieces that were in no other contest
    int appeal = 0;           // how the residents like it
    int wins = 0, losses = 0; // by the votes of real players
    int event = 0;            // the competition to which it counts
    Items reward;             // that entering has brought

    static void members(auto& entry, auto member)
    {
        member("outfit", entry.outfit), member("para", entry.para), member("unworn", entry.unworn);
        member("appeal", entry.appeal), member("wins", entry.wins), member("losses", entry.losses);
        member("event", entry.event), member("reward", entry.reward);
    }
};

// A contest that the residents have entered, by its id.
struct Contest {
    static constexpr auto word = "contests";

    bool isSettled = false;
    std::map<int, int> votes; // once it is: the ranking value of each player, for good

    static void members(auto& contest, auto member)
    {
        member("settled", contest.isSettled), member("votes", contest.votes);
    }
};

// Two entries that a player was shown.
struct ContestPair {
    int contest = 0, first = 0, second = 0;

    bool is(int ofContest, int one, int other) const
    {
        return contest == ofContest && ((first == one && second == other) || (first == other && second == one));
    }
    static void members(auto& pair, auto member)
    {
        member("contest", pair.contest), member("first", pair.first), member("second", pair.second);
    }
};

struct Contestant {
    static constexpr auto word = "contests";

    std::set<int> entered, claimed; // contests
    std::map<int, int> used;        // by piece: the first contest in which it was worn

    int votesToday = 0, lastVoted = 0;
    std::map<int, int> goalVotes; // by goal of the first week
    int64_t penaltyEnd = 0;
    ContestPair dealt;
    // The last vote and its gift, in case she hasn't heard the answer.
    ContestPair judged;
    Items gift;

    static void members(auto& she, auto member)
    {
        member("entered", she.entered), member("claimed", she.claimed), member("used", she.used);
        member("votesToday", she.votesToday), member("lastVoted", she.lastVoted), member("goalVotes", she.goalVotes);
        member("penaltyEnd", she.penaltyEnd), member("dealt", she.dealt), member("judged", she.judged);
        member("gift", she.gift);
    }
};

// --- the schedule ---

// The tutorial contest is in all phases at once, on any date.
bool isTutorial(const CompetitionTemplate& contest);
bool takesEntries(const CompetitionTemplate& contest, int64_t now);
bool takesVotes(const CompetitionTemplate& contest, int64_t now);
bool hasResults(const CompetitionTemplate& contest, int64_t now);
int64_t closingTimeOf(const CompetitionTemplate& contest);

// --- entries (ContestField.cpp) ---

// A whole outfit that meets the contest's requirements.
bool isAdmitted(const Outfit& outfit, const CompetitionTemplate& contest, int64_t now);
// With its bonuses. `used` as in Contestant.
ContestEntry entryOf(const Outfit& outfit, const CompetitionTemplate& contest, const std::map<int, int>& used = {});

// The codes of all who take part, the residents included.
std::vector<int> entrantsOf(Call& call, const CompetitionTemplate& contest);

// How an entry stands with the voters by now.
struct Tally {
    int wins = 0, losses = 0;
    int votes = 0; // the ranking value: 0 is one heart, and 400 more are one more
};
Tally tallyOf(Call& call, const CompetitionTemplate& contest, int player);
// Who it is and what she wears, as all replies about contests say it.
JsonObject entrantOf(const Call& call, int contest, int player);

// --- results (ContestField.cpp); only of contests that have them ---

struct ContestStanding {
    int player = 0;
    int votes = 0; // the ranking value
    int score = 0; // in hundredths, as the client adds it up
};
// None for a player who hasn't entered.
std::optional<ContestStanding> standingOf(Call& call, const CompetitionTemplate& contest, int player);
// The best first.
std::vector<ContestStanding> standingsOf(Call& call, const CompetitionTemplate& contest);

// What tasks ask of an outfit that is shown to others: how many pieces come from the dyeing studio, and their colours.
engine::ValueList dyedPiecesOf(const Outfit& outfit);

// "competition" of the mail list: her results after that contest, and all whose rewards wait.
JsonObject contestMailsOf(Call& call, int lastKnown);

} // namespace outside
