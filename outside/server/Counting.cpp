/*
 * Turns what players do into deeds, each with a type, an amount and details, and hands them to the
 * features. countLevel and countItem split a result or a change of items into such types and pass
 * them on, mostly through count. That one refreshes the player, raises her lifetime counter if the
 * type has one, and tells the features, again for each variant when there are details. A mask in
 * the deed says which trackers it is meant for.
 */
#include "outside/server/Counting.h"

#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"

#include <algorithm>
#include <limits>

namespace outside {

namespace {

using engine::ValueList;

// Who counts which types: A achievements, D tasks of the day and the week, G goals, L limited tasks, E events,
// R returning players' tasks. Types that aren't named here reach events only.
const std::map<std::string_view, std::vector<int>> typesOfTrackers = {
    {"ADGE", {1, 19, 41, 58}},
    {"ADGER", {37, 38}},
    {"ADE", {54}},
    {"AGE", {45, 52, 53}},
    {"AE", {13, 14, 15, 16, 17, 18, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36}},
    {"D", {49, 80}},
    {"DE", {11, 12, 55, 56, 60, 62, 78, 79, 81}},
    {"DER", {43}},
    {"DG", {82}},
    {"DGE", {57, 59, 63, 66}},
    {"DGER", {42}},
    {"G", {83, 84, 85, 86}},
    {"GE", {22, 23, 46, 47, 48, 64}},
    {"GL", {10}},
    {"L", {87}},
    {"ER", {7, 20, 21, 40, 44}},
};

// What is counted as well when details come.
struct Variants {
    std::vector<int> filtered;
    // 0 if there is none.
    int ofFirstDetail = 0; // which is its amount
};
const std::map<int, Variants> variants = {
    {Task::Dyed, {{2, 70, 71}}},     {Task::Designed, {{20, 68, 69}}}, {Task::ContestEntered, {{4}, 3}},
    {Task::PostPublished, {{6}, 5}}, {Task::OutfitCompleted, {{24}}},  {Task::PackageBought, {{9}}},
};

const std::map<int, const char*> lifetimeCounters = {
    {Task::Dyed, "dyeing_cnt"},        {Task::FailedLevel, "f_cnt"},
    {Task::Designed, "make_cnt"},      {Task::ContestEntered, "competition_cnt"},
    {Task::ContestVote, "vote_cnt"},   {Task::SynthesisDraw, "syn_draw_cnt"},
    {Task::GoldDraw, "gold_draw_cnt"}, {Task::DiamondDraw, "diamond_draw_cnt"},
    {Task::SignIn, "sign_cnt"},        {Task::ClothesBought, "buy_cnt"},
};

// Each letter gives the bit of its place in "ADGLER", so "DE" becomes 2 + 16 = 18. The order has
// to agree with the constants of Deed. The first row with the type decides, so a type may stand in
// one row only.
int trackersOf(int type)
{
    constexpr std::string_view bits = "ADGLER";
    for (const auto& [letters, types] : typesOfTrackers) {
        if (std::ranges::find(types, type) == types.end()) continue;
        int trackers = 0;
        for (const char letter : letters) trackers |= 1 << bits.find(letter);
        return trackers;
    }
    return Deed::Events;
}

void tell(Call& call, Player& player, int type, int amount, const ValueList& details = {})
{
    tellFeatures(&Feature::count, call, player, Deed{type, amount, details, trackersOf(type)});
}

// The types that a level counts for in its kind of chapters.
struct LevelTypes {
    int cleared, good, perfect, firstGood, firstPerfect;
};
constexpr LevelTypes ofStory{11, 72, 73, 13, 14}, ofAdvanced{12, 74, 75, 17, 18};

// The ranks build on each other, and the "first" types compare with the former rank. A story level
// cleared twice with S after a former A adds 2 to each of 11, 72 and 73, nothing to 13 and 1 to
// 14.
void countRank(Call& call, const LevelResult& result, const LevelTypes& types)
{
    count(call, types.cleared, result.times);
    if (result.rank < A) return;
    count(call, types.good, result.times);
    if (result.formerRank < A) count(call, types.firstGood);
    if (result.rank < S) return;
    count(call, types.perfect, result.times);
    // The amount is the number of the level here, not how often it was cleared.
    count(call, Task::PerfectLevel, result.level);
    if (result.formerRank < S) count(call, types.firstPerfect);
}

void countFirstStoryClear(Call& call, int level)
{
    constexpr int sideLevel = 15;
    // The table gives this type to tasks and events, which countRank has told of every clear. This
    // deed carries its own mask, so achievements hear of first clears alone.
    tellFeatures(&Feature::count, call, call.player(), Deed{ofStory.cleared, 1, {}, Deed::Achievements});
    const ChapterTemplate* chapter = ChapterTemplate::find(level / 100);
    if (chapter && level % 100 >= chapter->FirstSubline) count(call, sideLevel);
}

void countSpent(Call& call, int item, int amount)
{
    if (item == Gold) count(call, Task::GoldSpent, amount);
    if (item == Diamonds) count(call, Task::DiamondsSpent, amount);
    if (item == Stamina) count(call, Task::StaminaSpent, amount);
}

void countGained(Call& call, int item, int amount)
{
    enum { Dyes = 7, CertainDyes = 8, MaterialsByStar = 21, Tickets = 40, CertainMaterials = 88 };
    constexpr int ticket = 3000002, materialType = 100, dyeType = 110;
    if (item == Gold) count(call, Task::GoldGained, amount);
    if (item == Diamonds) count(call, Task::DiamondsGained, amount);
    if (item == ticket) count(call, Tickets, amount);
    // The type is what stands before the last four digits: 1100005 gives 110, a dye. It is counted
    // once without details, and once with the item for those who want certain ones.
    if (item / 10000 == dyeType) {
        count(call, Dyes, amount);
        count(call, CertainDyes, amount, {item});
    }
    if (item / 10000 == materialType) {
        count(call, MaterialsByStar, amount, {ItemTemplate::get(item).star});
        count(call, CertainMaterials, amount, {item});
    }
}

void countNewClothes(Call& call, int item)
{
    count(call, Task::NewClothes);
    for (const OutfitsTemplate& outfit : OutfitsTemplate::all()) {
        const auto parts = outfit.partRun();
        // The player is looked at as she is now, so the item has to be hers before this runs.
        if (std::ranges::find(parts, item) != parts.end() && isCollected(call.player(), outfit))
            count(call, Task::OutfitCompleted, 1, {outfit.pageID});
    }
}

} // namespace

void count(Call& call, int type, int amount, const ValueList& details)
{
    count(call, call.player(), type, amount, details);
}

void count(Call& call, Player& player, int type, int amount, const ValueList& details)
{
    // Callers may pass amounts of 0 or less; nothing is counted then.
    if (amount <= 0) return;
    refresh(call, player);
    if (const auto* name = engine::lookUp(lifetimeCounters, type)) raise(player.counters[*name], amount);
    tell(call, player, type, amount, details);

    const Variants* more = details.empty() ? nullptr : engine::lookUp(variants, type);
    if (!more) return;
    // A contest entered with a first detail of 5 also counts as type 3 with an amount of 5, and
    // then as type 4 with the original amount and details.
    if (more->ofFirstDetail) tell(call, player, more->ofFirstDetail, std::max(0, details.front().asInt()));
    for (const int variant : more->filtered) tell(call, player, variant, amount, details);
}

// Stops at the greatest int: with 3 left, an amount of 10 adds 3. A negative amount adds nothing.
// The counter itself must not be negative, or the subtraction would overflow.
void raise(int& counter, int amount) { counter += std::clamp(amount, 0, std::numeric_limits<int>::max() - counter); }

// Nothing means that the type has no such counter, which is different from a count of 0.
std::optional<int> lifetimeCount(const Player& player, int type)
{
    const auto* name = engine::lookUp(lifetimeCounters, type);
    return name ? std::optional(engine::valueOr(player.counters, *name)) : std::nullopt;
}

void countLevel(Call& call, const LevelResult& result)
{
    // A failed level counts as that and as nothing else.
    if (result.rank == F) return count(call, Task::FailedLevel);
    if (isAdvancedLevel(result.level)) {
        countRank(call, result, ofAdvanced);
    } else if (result.level < 10000) {
        countRank(call, result, ofStory);
        // A former rank of F or below means that it hasn't been cleared before.
        if (result.formerRank <= F) countFirstStoryClear(call, result.level);
    }
    count(call, Task::Level, result.level);
    count(call, Task::AnyLevel, result.times);
}

void countItem(Call& call, const ItemChange& change)
{
    // A change of 0 goes the second way, where count drops it.
    if (change.by < 0)
        countSpent(call, change.item, -change.by);
    else
        countGained(call, change.item, change.by);
    tellFeatures(&Feature::itemChanged, call, change);

    const int collection = change.isNew ? collectionOf(change.item) : 0;
    if (!collection) return;
    count(call, collection, isClothing(change.item) ? change.by : 1);
    if (isClothing(change.item)) countNewClothes(call, change.item);
}

// Gives the type that counts new things of this item's kind, or 0 if there is none. A shoe such as
// 380012 has slot 38 and gives 31; its recipe, 1380012, gives 36.
int collectionOf(int item)
{
    enum { SockDecoration = 37, Shoes = 38, Bag = 46, Hand = 47, Makeup = 51 };
    constexpr int recipeOffset = 1000000, recipes = 36;
    if (!isClothing(item)) return item > recipeOffset && isClothing(item - recipeOffset) ? recipes : 0;
    const int slot = item / 10000;
    if (slot < SockDecoration) return slot - firstSlot + 25; // hair, dress, top, bottom, coat, socks
    if (slot == SockDecoration) return 30;
    if (slot == Shoes) return 31;
    // The bag has to be tested before the next line, which takes the other slots from 39 to 47.
    if (slot == Bag) return 33;
    if (slot <= Hand) return 32;
    return slot == Makeup ? 35 : 34;
}

} // namespace outside
