// The review of a player's year: her figures, and a reward for four of them.
#include "config/StoryRules.h"
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/Contests.h"
#include "outside/server/events/Events.h"
#include "outside/server/friends/Friends.h"
#include "outside/server/lookbook/Lookbook.h"

#include <algorithm>

namespace outside {

namespace {

// The codes that both requests return.
enum { Done = 0, ClaimedBefore = 1, Failed = 9 };
// The pages count from 1, so tables by page are read at page - 1. Days has to stay the last: the
// loops end with it, and addToSave takes its value as the number of pages.
enum Page { Clothes = 1, Contests, Friends, Days };

// The items themselves are kept, not just a mark, so a claimed page goes on showing what she got
// even when her figures have grown since.
struct Reviews {
    static constexpr auto word = "reviews";
    std::map<int, std::map<int, Items>> claimed; // by event and page: what she has got

    static void members(auto& reviews, auto member) { member("claimed", reviews.claimed); }
};

// A time of 0 or less means that it never happened, and is sent as an empty text.
std::string timeText(int64_t time) { return time > 0 ? std::to_string(time) : ""; }

// How many different pieces she has had, by their stars; under 0 all of them. What she gives away stays in the album.
std::map<int, int> clothesOf(const Player& player)
{
    std::map<int, int> clothes;
    for (const auto& [item, time] : player.firstTimes) {
        if (!isClothing(item)) continue;
        ++clothes[0];
        // A piece without stars counts in the total only. Counted here as well, it would go under
        // 0 a second time.
        if (const int stars = ItemTemplate::get(item).star; stars > 0) ++clothes[stars];
    }
    return clothes;
}

// Leaves out tutorials and contests that have no template any more. Both the page's total and its
// reward are counted from this list.
std::vector<const CompetitionTemplate*> contestsOf(const Player& player)
{
    std::vector<const CompetitionTemplate*> contests;
    for (const int id : player.state<Contestant>().entered)
        if (const auto* contest = CompetitionTemplate::find(id); contest && !isTutorial(*contest))
            contests.push_back(contest);
    return contests;
}

JsonObject describeClothes(const Player& player)
{
    // A copy that may be changed, since [] adds a 0 for a number of stars of which she has none.
    std::map<int, int> clothes = clothesOf(player);
    JsonObject figures;
    figures("total", clothes[0]);
    figures("four_stars", clothes[4]);
    figures("five_stars", clothes[5]);
    figures("six_stars", clothes[6]);
    return figures;
}

// Date and theme are those of her best result. The contest may have begun before she came to the lane.
JsonObject describeContests(Call& call)
{
    const auto contests = contestsOf(call.player());
    const CompetitionTemplate* best = nullptr;
    int bestScore = 0, five = 0, fourAndAHalf = 0, four = 0;
    for (const CompetitionTemplate* contest : contests) {
        const auto standing =
            hasResults(*contest, call.now) ? standingOf(call, *contest, call.player().code) : std::nullopt;
        // A contest without results or without a standing still counts in the total, but in none
        // of the score figures.
        if (!standing) continue;
        const int score = standing->score;
        // Each result falls into one band only: 460 counts as four and a half, not as four too.
        if (score >= 400) ++(score >= 500 ? five : score >= 450 ? fourAndAHalf : four);
        // The first standing is taken whatever its score, and later ones must beat it, so of equal
        // results the earlier in the list gives date and theme.
        if (best && score <= bestScore) continue;
        best = contest;
        bestScore = score;
    }
    JsonObject figures;
    figures("total", static_cast<int>(contests.size()));
    figures("max_score", bestScore);
    figures("time", timeText(best ? std::max(secondsOf(best->date), call.player().created) : 0));
    figures("theme", best ? best->name : "");
    figures("five_score", five);
    figures("four_point_five", fourAndAHalf);
    figures("four_score", four);
    return figures;
}

// The players who like one of her posts.
int admirersOf(const Call& call)
{
    // A set, so that a player who likes several of her posts counts once.
    std::set<int> admirers;
    for (const int64_t id : lookbookOf(call.player()).posts)
        if (const Post* post = findPost(call.world, std::to_string(id)))
            for (const auto& [admirer, time] : post->likes) admirers.insert(admirer);
    // Her own likes don't count.
    admirers.erase(call.player().code);
    return static_cast<int>(admirers.size());
}

std::map<int, Items> claimsOf(const Player& player, int event)
{
    return engine::valueOr(player.state<Reviews>().claimed, event);
}

// The reward that her figures would bring at this moment, without regard to what she has claimed.
// The page must be from Clothes to Days, as it picks the goal type by page - 1. Days has no figure
// of its own and asks with 0. Without a fitting goal there are no items.
Items rewardOf(const Call& call, int page)
{
    const int figure = page == Clothes    ? clothesOf(call.player())[0]
                       : page == Contests ? static_cast<int>(contestsOf(call.player()).size())
                       : page == Friends  ? friendCountOf(call.world, call.player())
                                          : 0;
    const MemoryActivity* goal = story_rules::reviewGoal(story_rules::ReviewGoalTypes[page - 1], figure);
    return goal ? Items{{goal->RewardId, goal->RewardNum}} : Items();
}

// The event's parameter begins with the level that she needs; 0 asks for none. With 305, an entry
// for 304 among her levels is enough, and otherwise 305 itself must be reached.
bool hasComeFarEnough(const Call& call, const ActivityTemplate& event)
{
    const int level = leadingInt(event.Para);
    return level == 0 || call.player().levels.contains(level - 1) || isReached(call.player(), level, call.now);
}

// Null when no review is on as well as when she hasn't come far enough, so both requests fail
// alike in either case.
const ActivityTemplate* reviewOf(const Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::AnniversaryReview});
    return event && hasComeFarEnough(call, *event) ? event : nullptr;
}

int getReview(Call& call)
{
    const ActivityTemplate* event = reviewOf(call);
    if (!event) return Failed;
    const Player& player = call.player();
    JsonObject data, friends, rewards, status;
    friends("total", friendCountOf(call.world, call.player()));
    friends("time", timeText(player.state<Friendships>().firstMade));
    data("create_time", timeText(player.created));
    // The first day counts: who was created today is at day 1, and who came yesterday at day 2.
    data("day", dayOf(call.now) - dayOf(player.created) + 1);
    data("item", describeClothes(player));
    data("competitions", describeContests(call));
    data("friends", friends);
    data("look_book_total", admirersOf(call));

    // In the order of Page: the key of the reward, then that of the status.
    constexpr std::pair<const char*, const char*> names[] = {{"clothcollect", "item_status"},
                                                             {"competitiontimes", "competition_status"},
                                                             {"friendsnum", "friends_status"},
                                                             {"logindays", "day_status"}};
    const std::map<int, Items> claims = claimsOf(player, event->id());
    for (int page = Clothes; page <= Days; ++page) {
        // A claimed page shows the stored items, an open one what a claim would give now.
        rewards(names[page - 1].first, claims.contains(page) ? claims.at(page) : rewardOf(call, page));
        status(names[page - 1].second, int{claims.contains(page)});
    }
    call.reply("data", data);
    call.reply("reward", rewards);
    call.reply("status", status);
    return Done;
}

// Works out the reward anew from her present figures instead of relying on what getReview showed.
int claimReward(Call& call)
{
    const ActivityTemplate* event = reviewOf(call);
    const int page = call.number("type");
    if (!event || page < Clothes || page > Days) return Failed;
    if (claimsOf(call.player(), event->id()).contains(page)) return ClaimedBefore;
    const Items reward = rewardOf(call, page);
    // Nothing is noted in this case, so she can claim the page later, once her figures reach a
    // goal.
    if (reward.empty()) return Failed;
    // This entry is what makes a second claim return ClaimedBefore, and what keeps takePresents
    // from giving the page again.
    call.player().state<Reviews>().claimed[event->id()][page] = reward;
    grant(call, reward);
    return Done;
}

// Gathers the rewards of the pages that she left unclaimed when the event is over. Each page is
// marked as claimed on the way, so a further call for the same event adds nothing.
void takePresents(Call& call, const ActivityTemplate& event, Items& presents)
{
    if (ActivityType{event.ActivityType} != ActivityType::AnniversaryReview || !hasComeFarEnough(call, event)) return;
    std::map<int, Items>& claimed = call.player().state<Reviews>().claimed[event.id()];
    // try_emplace leaves an existing entry alone, and only new ones are added to the presents. A
    // page without a goal gets an empty entry and brings nothing.
    for (int page = Clothes; page <= Days; ++page)
        if (const auto [own, isNew] = claimed.try_emplace(page, rewardOf(call, page)); isNew)
            add(presents, own->second);
}

void addToSave(Call& call, Save& save)
{
    const ActivityTemplate* event = runningEvent(call, ActivityType::AnniversaryReview);
    // 1 only when all four pages are claimed, and 0 without a running review.
    save("anniversary_status", int{event && claimsOf(call.player(), event->id()).size() == Days});
}

constexpr Endpoint endpoints[] = {
    {"/anniversary", "activity_id:i", getReview},
    {"/receive_anniversary", "activity_id:i type:i tranid:t", claimReward},
};

} // namespace

Feature reviewFeature() { return {.endpoints = endpoints, .save = addToSave, .eventOver = takePresents}; }

} // namespace outside
