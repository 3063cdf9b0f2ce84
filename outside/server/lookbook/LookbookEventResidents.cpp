// The residents in the lookbook's events: content/server/lookbook_events.json. They do what has become due since the
// last request, each thing with the time at which it would have happened, before any event is settled.
#include "config/tables/Items.h"
#include "outside/server/Feature.h"
#include "outside/server/levels/Judge.h"
#include "outside/server/lookbook/LookbookEvents.h"

#include <algorithm>
#include <random>
#include <utility>

namespace outside {

namespace {

using lookbook_events::Duration;

struct Entrant {
    int code = 0;
    std::string caption;

    static void members(auto& it, auto member) { member("by", it.code), member("text", it.caption); }
};

struct Voter {
    int code = 0, after = 0; // seconds from the event's beginning

    static void members(auto& it, auto member) { member("by", it.code), member("after", it.after); }
};

// An event that a resident sponsors again whenever it has ended.
struct Series {
    SponsoredEvent event;
    int hoursLeft = 0; // of its first round, when the opening day begins
    std::vector<Entrant> entrants;

    static void members(auto& it, auto member)
    {
        SponsoredEvent::members(it.event, member);
        member("hoursLeft", it.hoursLeft), member("entrants", it.entrants);
    }
};

struct EventPlan {
    std::vector<Series> series;
    std::vector<Entrant> guests; // of the events that players sponsor
    int entersEvery = 0;         // seconds
    std::vector<Voter> voters;   // of all events, the earliest first

    static void members(auto& it, auto member)
    {
        member("events", it.series), member("guests", it.guests), member("entersEvery", it.entersEvery);
        member("voters", it.voters);
    }
};

struct Rounds {
    static constexpr auto word = "residentsEventRounds";
    std::map<int, int64_t> next; // by sponsor: those before it have begun, or have passed unseen

    static void members(auto& it, auto member) { member("next", it.next); }
};

// By event, while residents are still to come.
struct Arrivals {
    static constexpr auto word = "residentsEventArrivals";
    using Key = int;
    std::size_t entrants = 0, voters = 0; // that have been there

    static void members(auto& it, auto member) { member("entrants", it.entrants), member("voters", it.voters); }
};

const EventPlan& planOf(const Content& content) { return content.get<EventPlan>("lookbook_events.json"); }

// --- sponsoring ---

// Of the rounds that nobody has seen, only the last is made up for: the ranking shall have somebody in it.
void beginRounds(Call& call, const Series& series)
{
    const World& world = call.world;
    const int64_t first = world.state<Calendar>().opening + series.hoursLeft * int64_t{3600} - Duration;
    if (call.now < first || !playerOf(world, series.event.sponsor)) return;

    const int64_t present = (call.now - first) / Duration;
    const auto& next = world.state<Rounds>().next;
    const int64_t unseen = next.contains(series.event.sponsor) ? next.at(series.event.sponsor) : 0;
    for (int64_t round = std::max(unseen, present - 1); round <= present; ++round) {
        SponsoredEvent draft = series.event;
        draft.began = first + round * Duration;
        if (!refusalToSponsor(world, draft)) call.world.rows<Arrivals>()[sponsorEvent(call.world, draft).id] = {};
        call.world.state<Rounds>().next[draft.sponsor] = round + 1;
    }
}

void inviteGuests(Call& call, Player&, const Deed& deed)
{
    const auto& events = call.world.rows<SponsoredEvent>();
    if (deed.type == Task::EventSponsored && !events.empty())
        call.world.rows<Arrivals>()[std::prev(events.end())->first] = {};
}

// --- entering ---

// Her entries stay up until she needs the room.
bool findRoom(World& world, const Player& resident, int64_t now)
{
    if (lookbookOf(resident).hasFreeSlot()) return true;
    for (const int64_t id : lookbookOf(resident).posts) {
        const Post& post = *world.rows<Post>().look(id);
        const SponsoredEvent* event = world.rows<SponsoredEvent>().look(post.event);
        if (post.event == 0 || post.isInRunningEvent(now) || (event && !event->isSettled)) continue;
        removePost(world, id);
        return true;
    }
    return false;
}

void enter(World& world, const Entrant& entrant, int event, int64_t time)
{
    const Player* resident = playerOf(world, entrant.code);
    if (!resident || refusalToEnter(world, entrant.code, event, time) || !findRoom(world, *resident, time)) return;
    enterEvent(world, {.owner = entrant.code, .time = time, .view = toJson(portraitOf(*resident, entrant.caption))},
               event);
}

// --- voting ---

// Each piece counts by the event's styles, and half as much again with one of its tags.
double fitOf(const Post& post, const SponsoredEvent& event)
{
    constexpr double ofAnyPiece = 1000;
    const std::vector<std::string> styles = partsOf(event.styles), tags = partsOf(event.tags);
    const auto isAskedFor = [&](const std::string& tag) { return std::ranges::count(tags, tag) > 0; };
    Composition view;
    fromJson(post.view, view);
    double fit = 0;
    for (const auto& [slot, id] : outfitOf(view.outfits[Composition::firstModel]).worn) {
        const DressTemplate* piece = DressTemplate::find(id);
        if (!piece) continue;
        double points = ofAnyPiece;
        for (const std::string& style : styles) points += pointsOf(*piece, style);
        const bool hasTag = isAskedFor(piece->style1) || isAskedFor(piece->style2) || isAskedFor(piece->style3);
        fit += hasTag ? points * 1.5 : points;
    }
    return fit;
}

// For the looks that fit best, give or take a third for her own taste.
void vote(World& world, int voter, const SponsoredEvent& event, int64_t time)
{
    if (!playerOf(world, voter)) return;
    std::mt19937 taste(static_cast<unsigned>(voter) * 1000 + static_cast<unsigned>(event.id));
    std::multimap<double, const Post*, std::greater<>> liked;
    for (const auto& [owner, entry] : event.entries) {
        const Post* post = world.rows<Post>().look(entry.post);
        if (post && owner != voter) liked.emplace(fitOf(*post, event) * static_cast<double>(67 + taste() % 67), post);
    }
    for (const auto& [liking, post] : liked)
        if (!refusalToVote(world, voter, *post, time)) voteFor(world, voter, post->id);
}

void comeTo(Call& call, const EventPlan& plan, int id)
{
    auto& rows = call.world.rows<Arrivals>();
    const SponsoredEvent* event = call.world.rows<SponsoredEvent>().look(id);
    if (!event || event->isSettled) return void(rows.erase(id));
    const auto series =
        std::ranges::find(plan.series, event->sponsor, [](const Series& it) { return it.event.sponsor; });
    const std::vector<Entrant>& entrants = series != plan.series.end() ? series->entrants : plan.guests;

    for (std::size_t i = rows.look(id)->entrants; i < entrants.size(); ++i) {
        const int64_t time = event->began + static_cast<int64_t>(i + 1) * plan.entersEvery;
        if (time > call.now) break;
        enter(call.world, entrants[i], id, time);
        ++rows.at(id).entrants;
    }
    for (std::size_t i = rows.look(id)->voters; i < plan.voters.size(); ++i) {
        const int64_t time = event->began + plan.voters[i].after;
        if (time > call.now) break;
        vote(call.world, plan.voters[i].code, *event, time);
        ++rows.at(id).voters;
    }
    if (!event->runs(call.now)) rows.erase(id);
}

void act(Call& call)
{
    const EventPlan& plan = planOf(call.content);
    for (const Series& series : plan.series) beginRounds(call, series);
    std::vector<int> events;
    for (const auto& [id, arrivals] : call.world.rows<Arrivals>()) events.push_back(id);
    for (const int id : events) comeTo(call, plan, id);
}

} // namespace

// A new player's first save must name the events already.
Feature lookbookEventResidentsFeature() { return {.newPlayer = act, .due = act, .count = inviteGuests}; }

} // namespace outside
