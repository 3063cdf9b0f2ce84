/*
 * Sorts scores by player into ranked places, and provides what is needed to mail rewards once an
 * event has ended. A Ranking does its sorting in the constructor, and its methods only read the
 * result. The scores of residents can be cut down to the present hour by reachedByNow, which takes
 * and returns the same kind of map that a Ranking is built from. For rewards, takeEnded reports an
 * event and drops it from the caller's set in one go, rankRewardOf looks up the items, and the
 * longer mailReward fills in the letter before the shorter one sends it.
 */
#include "outside/server/events/Rankings.h"

#include "config/ItemCount.h"
#include "config/tables/Events.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"

#include <algorithm>

namespace outside {

namespace {

// Changes the first occurrence only, and leaves a text without the pattern as it is.
void replace(std::string& text, std::string_view pattern, const std::string& words)
{
    if (const std::size_t place = text.find(pattern); place != text.npos) text.replace(place, pattern.size(), words);
}

} // namespace

Ranking::Ranking(const std::map<int, int>& scores)
{
    places_.reserve(scores.size());
    for (const auto& [player, score] : scores) places_.push_back({player, score});
    // The map yields players by ascending number and the sort is stable, so equal scores stay in
    // that order.
    std::ranges::stable_sort(places_, std::greater{}, &Placed::score);
    for (std::size_t i = 0; i < places_.size(); ++i)
        places_[i].rank =
            i > 0 && places_[i].score == places_[i - 1].score ? places_[i - 1].rank : static_cast<int>(i) + 1;
}

const Placed* Ranking::of(int player) const
{
    const auto found = std::ranges::find(places_, player, &Placed::player);
    return found == places_.end() ? nullptr : &*found;
}

int64_t Ranking::sum() const
{
    int64_t sum = 0;
    for (const Placed& place : places_) sum += place.score;
    return sum;
}

std::map<int, int> reachedByNow(const Call& call, const ActivityTemplate& event, int hours, std::map<int, int> scores,
                                int step)
{
    constexpr int day = 24;
    for (auto& [resident, score] : scores) {
        // With a score of 300 over 72 hours, 100 count from the start and doneByNow spreads the
        // other 200. An event of a day or less gives the whole score at once.
        const int first = score * day / std::max(hours, day);
        // The division rounds down to whole steps: 137 in steps of 10 becomes 130.
        score = (first + doneByNow(call, event, hours, score - first)) / step * step;
    }
    std::erase_if(scores, [](const auto& resident) { return resident.second == 0; });
    return scores;
}

const Player& rankedPlayer(const World& world, int code)
{
    // Static, because a reference to it is returned.
    static const Player gone{
        .name = "Moved away", .image = {.worn = {{31, 310001}, {51, 510001}}}, .items = {{PlayerLevel, 1}}};
    const Player* known = world.look(code);
    return known && known->hasSave ? *known : gone;
}

Items rewardsOf(const RankRewardTemplate& row) { return sumOf(itemsOf(row.RewardItemRun(), row.RewardCountRun())); }

Items rankRewardOf(rank_rewards::Keys keys, std::string_view rank)
{
    for (const RankRewardTemplate* row : rank_rewards::rowsOf(keys))
        if (row->RankStr == rank) return rewardsOf(*row);
    return {};
}

std::vector<const ActivityTemplate*> takeEnded(const Call& call, std::set<int>& events)
{
    std::vector<const ActivityTemplate*> ended;
    std::erase_if(events, [&](int id) {
        // An event that hasn't begun isn't open either, so without the first test it would be
        // taken for one that is over.
        if (call.now < startOfEvent(call.player(), id) || isEventOpen(call.player(), id, call.now)) return false;
        // An id without a template leaves the set too, but isn't reported.
        if (const auto* event = ActivityTemplate::find(id)) ended.push_back(event);
        return true;
    });
    return ended;
}

void mailReward(Call& call, Mail letter, const ActivityTemplate& event, const Items& items, int rank)
{
    replace(letter.title, "<event>", event.Name);
    replace(letter.content, "<event>", event.Name);
    replace(letter.content, "<rank>", std::to_string(rank));
    mailReward(call, std::move(letter), items);
}

void mailReward(Call& call, Mail letter, const Items& items)
{
    constexpr int daysToClaim = 30;
    if (items.empty()) return;
    letter.time = call.now;
    letter.expire = call.now + daysToClaim * secondsADay;
    letter.items = items;
    call.player().send(std::move(letter));
}

} // namespace outside
