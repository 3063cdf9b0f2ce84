// Who takes part in a contest and how they do: the bonuses of an outfit, the residents' entries and votes, the result.
#include "config/tables/Contests.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Contests.h"
#include "outside/server/events/Rankings.h"
#include "outside/server/friends/Residents.h"
#include "outside/server/levels/Judge.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <random>

namespace outside {

namespace {

// Fills a contest with the residents' entries and turns bonuses and votes into scores. Whatever
// reads the field goes through letResidentsEnter first, which dresses the residents once and
// leaves a Contest row as the mark. Votes are duels drawn from a Dice seeded by contest and
// player, so the same question gets the same answer and nothing needs storing while voting runs.
// The first request for results settles a contest for good and keeps its votes in that row; the
// tutorial contest is worked out anew each time. Scores join those votes with the bonuses that
// entryOf fixed at entry.
enum Slot { Hair = 31, Dress = 32, Top = 33, Bottom = 34, Shoes = 38, Makeup = 51 };
// An item's slot is its id divided by 10000: 310001 gives 31, Hair, and 510001 gives 51, Makeup.
constexpr int ownHair = 310001, ownFace = 510001;

// The same for a contest and a player, whenever it is asked.
class Dice {
public:
    // The arithmetic is unsigned, so the negative player that tally passes simply wraps. It gives
    // the votes another seed than the dressing, which uses the positive code.
    Dice(int contest, int player) : engine_(static_cast<unsigned>(contest) * 2654435761u ^ player * 40503u)
    {
        engine_.discard(3); // near seeds begin alike
    }
    int below(std::size_t bound) { return static_cast<int>(engine_() % bound); }
    // The engine yields 1 to 2147483646. A chance of 0.5 takes the values below 1073741823, and a
    // chance of 0 none.
    bool happens(double chance) { return static_cast<double>(engine_()) < chance * std::minstd_rand::max(); }
    // Nothing to choose from gives 0, which putOn ignores; it also keeps below() from dividing by
    // zero.
    int oneOf(const std::vector<int>& choices) { return choices.empty() ? 0 : choices[below(choices.size())]; }

private:
    // Every draw moves it on, so adding, dropping or reordering draws changes all that follow, and
    // with them outfits and votes.
    std::minstd_rand engine_;
};

// --- bonuses, by the rules of the dressing room's two bars ---

int worthOf(const DressTemplate& piece, const std::string& bonus)
{
    // A style counts against its opposite: for a bonus ending in 1, a piece with 30 points there
    // and 10 in the same letter's 2 is worth 20, and the reverse -20. Any other bonus is a tag,
    // worth 1 or 0.
    if (isStyleParameter(bonus))
        return pointsOf(piece, bonus) - pointsOf(piece, std::string{bonus[0], bonus[1] == '1' ? '2' : '1'});
    return hasTag(piece, bonus);
}

// From 0 to 1.
double fitOf(const Outfit& outfit, const CompetitionTemplate& contest)
{
    int64_t worth = 0;
    for (const auto& [slot, item] : outfit.worn) {
        const DressTemplate* piece = DressTemplate::find(item);
        if (piece && !isEverybodys(item)) worth += worthOf(*piece, contest.bonusType);
    }
    if (worth <= 0) return 0;
    // Worth 30 of a bonusPara of 120 gives 0.25. A bonusPara of 0 never divides, because a
    // positive worth isn't below it.
    return worth < contest.bonusPara ? static_cast<double>(worth) / contest.bonusPara : 1;
}

// Rounds, since a product such as 0.29 * 100 falls just short of 29 and would be cut to 28.
int hundredths(double hearts) { return static_cast<int>(std::lround(hearts * 100)); }

// --- how a resident dresses ---

std::vector<const CompetitionLimitTemplate*> requirementsOf(const CompetitionTemplate& contest)
{
    std::vector<const CompetitionLimitTemplate*> requirements;
    const int id = contest.id();
    for (const CompetitionLimitTemplate& row : CompetitionLimitTemplate::all())
        if (row.CompetitionId == id) requirements.push_back(&row);
    return requirements;
}

class Dresser {
public:
    Dresser(const Call& call, const CompetitionTemplate& contest, const Player& resident)
        : contest_(contest), look_(resident.image), now_(call.now), dice_(contest.id(), resident.code)
    {
        // A piece found in both lists lies in the drawer twice and is drawn twice as often.
        for (const Items* items : {&resident.items, &call.gifts.start})
            for (const auto& [item, count] : *items)
                if (isClothing(item) && count > 0 && !isNoClothing(item)) drawers_[item / 10000].push_back(item);
    }

    // Most take the first outfit that will do; some try on many.
    std::optional<Outfit> choose(const std::vector<const CompetitionLimitTemplate*>& requirements)
    {
        constexpr int tries[] = {1, 1, 1, 1, 1, 2, 2, 4, 12};
        std::optional<Outfit> best;
        for (int left = tries[dice_.below(std::size(tries))]; left > 0; --left) {
            Outfit outfit = anything();
            // An outfit that can't be mended uses up a try. When all fail, the result is empty and
            // the resident stays out.
            if (!mend(outfit, requirements)) continue;
            if (!best || fitOf(outfit, contest_) > fitOf(*best, contest_)) best = std::move(outfit);
        }
        return best;
    }

private:
    Outfit anything()
    {
        Outfit outfit = look_;
        outfit.worn = {{Hair, ownHair}, {Makeup, ownFace}};
        // Half of them start from a dress, half from a top, for which putOn finds a bottom. An
        // empty drawer gives 0 and leaves the slot as it is.
        for (const int slot : {Hair, Shoes, dice_.happens(0.5) ? Dress : Top})
            putOn(outfit, dice_.oneOf(drawers_[slot]));
        for (const auto& [slot, pieces] : drawers_)
            if (slot > Bottom && slot != Shoes && dice_.happens(0.25)) putOn(outfit, dice_.oneOf(pieces));
        return outfit;
    }

    void putOn(Outfit& outfit, int item)
    {
        if (item == 0) return;
        const int slot = item / 10000;
        outfit.worn[slot] = item;
        // A dress and a top with bottom exclude each other, so whichever comes last drives out the
        // other.
        if (slot == Dress) outfit.worn.erase(Top), outfit.worn.erase(Bottom);
        if (slot != Top && slot != Bottom) return;
        outfit.worn.erase(Dress);
        // Calls itself once at most: the second piece finds the first already worn. If the drawer
        // is empty, the outfit stays incomplete and isWhole has to judge it.
        if (const int other = slot == Top ? Bottom : Top; !outfit.worn.contains(other))
            putOn(outfit, dice_.oneOf(drawers_[other]));
    }

    // A piece for one requirement may take the place of one for another, so it can take a while.
    bool mend(Outfit& outfit, const std::vector<const CompetitionLimitTemplate*>& requirements)
    {
        constexpr int patience = 60;
        for (int step = 0; step < patience; ++step) {
            const auto missed =
                std::ranges::find_if(requirements, [&](auto* row) { return !meets(outfit, *row, now_); });
            // Meeting the requirements isn't enough, because the changes may have left an outfit
            // that isn't whole.
            if (missed == requirements.end()) return isWhole(outfit);
            std::vector<int> helpful;
            for (const auto& [slot, pieces] : drawers_)
                std::ranges::copy_if(pieces, std::back_inserter(helpful),
                                     [&](int item) { return countsFor(item, **missed, now_); });
            // When no piece helps, nothing is put on, and the try fails after the remaining steps.
            putOn(outfit, dice_.oneOf(helpful));
        }
        return false;
    }

    // Held by reference, so a Dresser must not outlive the contest; letResidentsEnter uses it
    // within one statement.
    const CompetitionTemplate& contest_;
    const Outfit look_;
    const int64_t now_;
    Dice dice_;
    std::map<int, std::vector<int>> drawers_; // by slot
};

void letResidentsEnter(Call& call, const CompetitionTemplate& contest)
{
    // The row itself is the mark. It is made before the entries, and settle relies on finding it.
    if (call.world.rows<Contest>().contains(contest.id())) return;
    call.world.rows<Contest>()[contest.id()] = {};
    const auto requirements = requirementsOf(contest);
    for (const auto& [code, habits] : residentsOf(call.content)) {
        const Player* resident = call.world.look(code);
        if (const auto outfit = resident ? Dresser(call, contest, *resident).choose(requirements) : std::nullopt)
            call.world.rows<ContestEntry>()[{contest.id(), code}] = entryOf(*outfit, contest);
    }
}

auto entriesOf(Call& call, const CompetitionTemplate& contest)
{
    letResidentsEnter(call, contest);
    // Keys are contest and player, so the range from 0 to INT_MAX spans the codes of one contest.
    return call.world.rows<ContestEntry>().between({contest.id(), 0}, {contest.id(), INT_MAX});
}

// --- votes ---

// The residents see each entry beside so many others, evenly over the time of voting.
constexpr int duelsOfEntry = 120;

// The appeal of all that an entry may be compared with. In the tutorial contest, which never closes, those are the
// residents alone.
std::vector<int> rivalsIn(Call& call, const CompetitionTemplate& contest)
{
    const auto& residents = residentsOf(call.content);
    std::vector<int> rivals;
    // One list serves all entries, so an entry's own appeal is in it too.
    for (const auto& [key, entry] : entriesOf(call, contest))
        if (!isTutorial(contest) || residents.contains(key.second)) rivals.push_back(entry.appeal);
    return rivals;
}

// With so much more appeal than the other entry. Closing a large contest asks a million times.
double chanceToWin(int lead)
{
    constexpr double tolerance = 10; // such a lead wins three votes of four
    constexpr int certain = 400;
    // Computed once, for leads from -400 to 400. A lead of 10 reads index 410, about 0.73; larger
    // leads are clamped to the ends, which keeps the index inside the table.
    static const auto chances = [] {
        std::array<double, 2 * certain + 1> all{};
        for (int i = -certain; i <= certain; ++i) all[i + certain] = 1 / (1 + std::exp(-i / tolerance));
        return all;
    }();
    return chances[std::clamp(lead, -certain, certain) + certain];
}

Tally tally(const CompetitionTemplate& contest, int player, const ContestEntry& entry, const std::vector<int>& rivals,
            int duels)
{
    constexpr double swing = 1.3; // hearts that winning or losing everything would bring
    constexpr int caution = 4;    // a few votes say little
    // Starts from the votes stored in the entry; the residents' duels come on top.
    Tally result{.wins = entry.wins, .losses = entry.losses};
    Dice dice(contest.id(), -player);
    // Each duel takes the same two draws in turn, so with unchanged rivals a smaller number of
    // duels is the beginning of the full run, and the tally grows towards the final one.
    for (int duel = 0; duel < duels && !rivals.empty(); ++duel) {
        const double chance = chanceToWin(entry.appeal - dice.oneOf(rivals));
        ++(dice.happens(chance) ? result.wins : result.losses);
    }
    // With an initialScore of 3, 90 wins and 30 losses give 3 + 1.3 * 60 / 124, about 3.63 hearts,
    // and so 1052 votes. The caution also keeps the divisor above zero when there are no votes.
    const double hearts =
        contest.initialScore + swing * (result.wins - result.losses) / (result.wins + result.losses + caution);
    result.votes = std::max(0, static_cast<int>(std::lround((hearts - 1) * 400)));
    return result;
}

// Doesn't look at the clock: call it only when the results are due, since votes are frozen from
// then on and later entries get none.
const std::map<int, int>& settle(Call& call, const CompetitionTemplate& contest)
{
    const Contest* known = call.world.rows<Contest>().look(contest.id());
    if (known && known->isSettled) return known->votes;
    // Has to come before at(), because it lets the residents enter and so makes the row.
    const std::vector<int> rivals = rivalsIn(call, contest);
    Contest& settled = call.world.rows<Contest>().at(contest.id());
    settled.isSettled = true;
    for (const auto& [key, entry] : entriesOf(call, contest))
        settled.votes[key.second] = tally(contest, key.second, entry, rivals, duelsOfEntry).votes;
    return settled.votes;
}

ContestStanding standing(int player, const ContestEntry& entry, int votes)
{
    // Four votes are a hundredth of a heart, and the 2 rounds to the nearest: 1052 votes give 100
    // + 263 = 363, to which the bonuses are added.
    return {player, votes, 100 + (votes + 2) / 4 + entry.para + entry.unworn};
}

// The tutorial contest is never settled: its entries can't change and get no real votes, so they always count the same.
ContestStanding standingInTutorial(const CompetitionTemplate& contest, int player, const ContestEntry& entry,
                                   const std::vector<int>& rivals)
{
    return standing(player, entry, tally(contest, player, entry, rivals, duelsOfEntry).votes);
}

} // namespace

bool isAdmitted(const Outfit& outfit, const CompetitionTemplate& contest, int64_t now)
{
    // The same two tests that mend uses, so players and residents are held to the same rules.
    return isWhole(outfit) &&
           std::ranges::all_of(requirementsOf(contest), [&](const auto* row) { return meets(outfit, *row, now); });
}

ContestEntry entryOf(const Outfit& outfit, const CompetitionTemplate& contest, const std::map<int, int>& used)
{
    constexpr int forAStar = 2;
    int stars = 0, unwornStars = 0;
    for (const auto& [slot, item] : outfit.worn) {
        if (isNoClothing(item)) continue;
        // A piece without stars counts as one star.
        const int star = std::max(1, ItemTemplate::get(item).star);
        const int* wornIn = engine::lookUp(used, item);
        stars += star;
        // A piece last used in this very contest still counts as unworn, so entering again costs
        // no bonus.
        if (!wornIn || *wornIn == contest.id()) unwornStars += star;
    }
    const double fit = fitOf(outfit, contest);
    // A fit of 0.25 with a bonusScore of 2 gives para 50, and with 18 stars an appeal of 43.
    // Twelve unworn stars bring 24, unless unworeScore caps it: 0.2 allows 20. Event, wins and
    // losses are left for the caller.
    return {.outfit = outfit,
            .para = hundredths(fit * contest.bonusScore),
            .unworn = std::min(unwornStars * forAStar, hundredths(contest.unworeScore)),
            .appeal = hundredths(fit) + stars};
}

// Asking for the entrants also makes the residents enter, which the competition's ranking relies
// on.
std::vector<int> entrantsOf(Call& call, const CompetitionTemplate& contest)
{
    std::vector<int> codes;
    for (const auto& [key, entry] : entriesOf(call, contest)) codes.push_back(key.second);
    return codes;
}

Tally tallyOf(Call& call, const CompetitionTemplate& contest, int player)
{
    const std::vector<int> rivals = rivalsIn(call, contest);
    const int64_t length = contest.voteTime * int64_t{3600}, left = closingTimeOf(contest) - call.now;
    const bool isOver = hasResults(contest, call.now) || length <= 0;
    // With 24 hours of voting and 6 left, 120 * 18 / 24 = 90 duels have been held. Before voting
    // starts the number is negative and none are. A length of 0 never gets here, as isOver covers
    // it.
    const int duels = isOver ? duelsOfEntry : static_cast<int>(duelsOfEntry * (length - left) / length);
    const auto& entries = std::as_const(call.world).rows<ContestEntry>();
    // The player must have an entry, or at() throws.
    return tally(contest, player, entries.at({contest.id(), player}), rivals, duels);
}

JsonObject entrantOf(const Call& call, int contest, int player)
{
    const Player& she = rankedPlayer(call.world, player);
    JsonObject entrant;
    entrant("code", player);
    entrant("nick", she.name);
    entrant("fbname", she.socialName);
    entrant("level", she.count(PlayerLevel));
    entrant("frame_id", she.frame);
    entrant("image", she.image);
    // The outfit as it was entered; image above is what she wears now.
    entrant("com_image", std::as_const(call.world).rows<ContestEntry>().at({contest, player}).outfit);
    return entrant;
}

std::optional<ContestStanding> standingOf(Call& call, const CompetitionTemplate& contest, int player)
{
    // Comes first, so a resident who is asked about before anybody opened the contest is found
    // too. Without an entry the result is empty.
    letResidentsEnter(call, contest);
    const ContestEntry* entry = call.world.rows<ContestEntry>().look({contest.id(), player});
    if (!entry) return {};
    if (isTutorial(contest)) return standingInTutorial(contest, player, *entry, rivalsIn(call, contest));
    return standing(player, *entry, engine::valueOr(settle(call, contest), player));
}

std::vector<ContestStanding> standingsOf(Call& call, const CompetitionTemplate& contest)
{
    std::vector<ContestStanding> standings;
    if (isTutorial(contest)) {
        const std::vector<int> rivals = rivalsIn(call, contest);
        for (const auto& [key, entry] : entriesOf(call, contest))
            standings.push_back(standingInTutorial(contest, key.second, entry, rivals));
    } else {
        // Settles the contest if nobody has asked yet. The reference points into the Contest row,
        // so nothing is copied.
        const std::map<int, int>& votes = settle(call, contest);
        for (const auto& [key, entry] : entriesOf(call, contest))
            standings.push_back(standing(key.second, entry, engine::valueOr(votes, key.second)));
    }
    // Best first; with equal scores the order of the entries stays, so ties don't change between
    // calls.
    std::ranges::stable_sort(standings, std::greater{}, &ContestStanding::score);
    return standings;
}

} // namespace outside
