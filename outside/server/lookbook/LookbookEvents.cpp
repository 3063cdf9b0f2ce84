// The lookbook's events: sponsoring, entering and voting, their end, and the sponsors' ranking of the week.
#include "outside/server/lookbook/LookbookEvents.h"

#include "config/ItemCount.h"
#include "config/TextRules.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Words.h"
#include "outside/server/friends/Residents.h"
#include "outside/server/levels/Judge.h"
#include "outside/server/lookbook/WeeklyRanking.h"

#include <algorithm>
#include <utility>

namespace outside {

using namespace lookbook_events;

namespace {

// Runs sponsored events from opening to removal and answers the client's requests about them. Each
// change has its refusal question, which the caller asks first with the same time, because the
// functions that change the world check nothing themselves. What a player has done this week is
// kept in her EventWeek, which both sponsoring and entering count up. The due pass settles events
// that have ended, credits their sponsors in Fame, pays the phases that are over and finally drops
// old events. The residents' code uses the same rules with past times, so these functions go by
// the time they are given.
enum Code { Done = 0, NotThere = 1, NoVoteLeft = 3, VotedAlready = 4, CannotPay = 8, Refused = 9 };
// A settled event stays in the lists until 28 days after its end.
constexpr int entriesAPage = 12, keptFor = 28 * secondsADay, mailLife = 30 * secondsADay;
constexpr std::size_t hotEvents = 5;

// Kept apart from the rows, because old events are erased and their ids must not come back. The
// first event gets 1, so a post whose event is 0 belongs to none.
struct LastEvent {
    static constexpr auto word = "lastSponsoredEvent";
    int id = 0;

    static void members(auto& last, auto member) { member("id", last.id); }
};

// A sponsor's points, by phase and player, until that phase is paid.
struct Fame {
    static constexpr auto word = "sponsorsFame";
    using Key = std::pair<int, int>;
    int points = 0;

    static void members(auto& fame, auto member) { member("points", fame.points); }
};

using EventList = std::vector<const SponsoredEvent*>;

// The newest first.
EventList eventsThat(const World& world, auto passes)
{
    // The pointers lead into the rows themselves and hold only as long as those rows are not
    // erased. Events that began in the same second are ordered by id, so the order is the same at
    // each request.
    EventList events;
    for (const auto& [id, event] : world.rows<SponsoredEvent>())
        if (passes(event)) events.push_back(&event);
    std::ranges::sort(events, std::greater(), [](const SponsoredEvent* it) { return std::pair(it->began, it->id); });
    return events;
}

// The beginning is compared too, since residents catch up with times in the past: an event that
// began at 500 must not count as running for something done at 400.
EventList runningEvents(const World& world, int64_t now)
{
    return eventsThat(world, [now](const SponsoredEvent& event) { return event.began <= now && event.runs(now); });
}

const SponsoredEvent* findEvent(const World& world, int id) { return world.rows<SponsoredEvent>().look(id); }

// A copy of her counters, fresh when her last week is over. If week 12 is stored with 2 sponsored,
// week 12 gives 2 and week 13 gives 0. An earlier time, such as a late act in week 11, still gets
// the counters of week 12, so going back never wipes them. The player must exist.
EventWeek weekOf(const World& world, int player, int64_t now)
{
    const EventWeek& last = world.players.at(player).state<EventWeek>();
    const int64_t week = weekOfDay(dayOf(now));
    return last.number >= week ? last : EventWeek{week};
}

// Stores the week that weekOf() gives before handing it out, so an increment goes to the current
// week and not to a past one.
EventWeek& changeWeekOf(World& world, int player, int64_t now)
{
    const EventWeek week = weekOf(world, player, now);
    return world.players.at(player).state<EventWeek>() = week;
}

// Opposites share their letter.
bool areGoodStyles(const std::vector<std::string>& styles)
{
    // An insert that fails means that the letter is taken, which refuses two opposites and also
    // the same code twice. An empty list passes.
    std::set<char> letters;
    return styles.size() <= MostStyles && std::ranges::all_of(styles, [&](const std::string& code) {
               return isStyleParameter(code) && letters.insert(code[0]).second;
           });
}

bool areGoodTags(const std::vector<std::string>& tags)
{
    constexpr int forClothes = 1;
    // Each tag found is taken out of the set, so a tag given twice fails the second time, just as
    // an unknown one does.
    std::set<std::string> left;
    for (const NewFilterTemplate& row : NewFilterTemplate::all())
        if (row.FilterType == forClothes) left.insert(row.TextId);
    return tags.size() <= MostTags && std::ranges::all_of(tags, [&](const auto& tag) { return left.erase(tag) > 0; });
}

} // namespace

// --- the rules ---

std::vector<std::string> partsOf(const std::string& joined)
{
    // "a,b" gives "a" at 0, then goes on at 2 and gives "b"; the next start, 4, is past the size
    // of 3 and ends the loop. An empty string has no parts, but "a," has a second, empty one,
    // because a start equal to the size still counts.
    std::vector<std::string> parts;
    for (std::size_t first = 0; !joined.empty() && first <= joined.size(); first += parts.back().size() + 1)
        parts.push_back(joined.substr(first, joined.find(',', first) - first));
    return parts;
}

// Everything is judged at the draft's own beginning, which for a resident may lie in the past. The
// limits come before the content, so a bad draft over the weekly limit is answered with
// TooManySponsored. The tier is looked up here, so that later code may get it without asking
// again.
int refusalToSponsor(const World& world, const SponsoredEvent& draft)
{
    if (weekOf(world, draft.sponsor, draft.began).sponsored >= EventsAWeek) return TooManySponsored;
    if (std::ssize(runningEvents(world, draft.began)) >= parameter(MostRunningParameter)) return TooManyRunning;
    const bool isGood = SponsorTemplate::find(draft.tier) && !text_rules::isBlank(draft.title) &&
                        lengthOf(draft.title) <= LongestTitle && lengthOf(draft.description) <= LongestDescription &&
                        areGoodStyles(partsOf(draft.styles)) && areGoodTags(partsOf(draft.tags));
    return isGood ? Done : Refused;
}

// Counts the event for the week in which it begins, not for the week of the call. The result
// refers to the stored row, whose id is also its key.
const SponsoredEvent& sponsorEvent(World& world, SponsoredEvent draft)
{
    const int id = draft.id = ++world.state<LastEvent>().id;
    ++changeWeekOf(world, draft.sponsor, draft.began).sponsored;
    return world.rows<SponsoredEvent>()[id] = std::move(draft);
}

// An event that has been erased is answered like one that has ended. The weekly limit and the
// single entry in each event share one code.
int refusalToEnter(const World& world, int player, int id, int64_t now)
{
    const SponsoredEvent* event = findEvent(world, id);
    if (!event || !event->runs(now)) return EventIsOver;
    if (event->entries.contains(player) || weekOf(world, player, now).entered >= EntriesAWeek) return NoFurtherEntry;
    return Done;
}

// The post must come with its owner and time, since the week is counted by them. That happens
// before the post is moved away, and the entry is written last because it needs the id of the
// published post. The post carries the event's beginning itself, as it may outlast the event's
// row.
void enterEvent(World& world, Post post, int id)
{
    SponsoredEvent& event = world.rows<SponsoredEvent>().at(id);
    post.event = id;
    post.eventBegan = event.began;
    ++changeWeekOf(world, post.owner, post.time).entered;
    const Post& published = publish(world, std::move(post));
    event.entries[published.owner] = {published.id};
}

// A post outside any event has event 0, finds no row and is answered with EventIsOver. A block
// between the two players is returned as it is, so its value serves as the code. A voter who has
// no row in votesUsed yet has used 0.
int refusalToVote(const World& world, int voter, const Post& post, int64_t now)
{
    const SponsoredEvent* event = findEvent(world, post.event);
    if (!event || !event->runs(now)) return EventIsOver;
    if (const Block block = lookbookOf(world.players.at(voter)).blockWith(post.owner)) return block;
    if (post.voters.contains(voter)) return VotedAlready;
    return engine::valueOr(event->votesUsed, voter) < VotesAnEvent ? Done : NoVoteLeft;
}

// The vote is written twice and both must stay in step: the post's voters decide the places and
// stop a second vote, while the event's votesUsed limits the voter and adds up to the popularity.
void voteFor(World& world, int voter, int64_t id)
{
    Post& post = world.rows<Post>().at(id);
    post.voters.insert(voter);
    ++world.rows<SponsoredEvent>().at(post.event).votesUsed[voter];
}

namespace {

// --- the end of an event, and of a week ---

void sendPrize(Call& call, const SponsoredEvent& event, int winner, int place, const ItemCount& prize)
{
    if (residentsOf(call.content).contains(winner)) return; // they never open their mail
    call.world.players.at(winner).send({.kind = Mail::EventRank,
                                        .time = call.now,
                                        .expire = call.now + mailLife,
                                        .title = event.title,
                                        .content = std::to_string(place),
                                        .items = {{prize.itemId, prize.count}}});
}

// The flag is set first, so that the early return for a single entry also leaves the event
// settled. Such an entry becomes Void: no prize is sent and the sponsor gets no points.
void settle(Call& call, SponsoredEvent& event)
{
    const World& world = call.world;
    event.isSettled = true;
    if (event.entries.size() == 1) {
        event.entries.begin()->second.rankStatus = Void;
        return;
    }
    std::vector<const Post*> posts;
    // The post of each entry must still exist here. That is why posts in running events cannot be
    // deleted, and why a deleted player's entries are taken out of the events.
    for (const auto& [player, entry] : event.entries) posts.push_back(&world.rows<Post>().at(entry.post));
    // Most votes first, then the earlier post, then the lower id. No place is shared: with 5, 5
    // and 3 votes the places are 1, 2 and 3. The signed size is needed for the minus sign.
    std::ranges::sort(posts, {}, [](const Post* it) { return std::tuple(-std::ssize(it->voters), it->time, it->id); });

    const SponsorTemplate& tier = SponsorTemplate::get(event.tier);
    // As the table of prizes shows them: they close up where a column is empty.
    const std::vector<ItemCount> prizes = itemsOf(tier.rewardIdRun(), tier.rewardNumRun());
    // Places count from 1 and prizes from 0. With three prizes the fourth post gets its place but
    // no mail, and after LastPlace there is just NoPlace.
    for (int place = 1; const Post* post : posts) {
        event.entries.at(post->owner).rankStatus = place <= LastPlace ? place : NoPlace;
        if (place <= std::ssize(prizes)) sendPrize(call, event, post->owner, place, prizes[place - 1]);
        ++place;
    }
    // The points belong to the phase in which the event ended, even if it is settled later.
    // Further events of the same sponsor in that phase add to the same row.
    call.world.rows<Fame>()[{phaseOf(world, event.end()), event.sponsor}].points += tier.fenshu;
}

WeeklyRanking rankingOf(const World& world, int phase)
{
    std::map<int, int> points;
    for (const auto& [key, fame] : world.rows<Fame>())
        if (key.first == phase) points[key.second] = fame.points;
    return {world, points, rank_rewards::Sponsors};
}

// Settling has to come before paying: an event that ended in the last phase still adds its
// sponsor's points to that phase, which is then paid and erased.
void closeWhatIsOver(Call& call)
{
    auto& events = call.world.rows<SponsoredEvent>();
    // Means two things: for an unsettled event that it has ended, for a settled one that it ended
    // at least 28 days ago. It is asked again after settling, so an event is dropped at once if
    // nobody made a request for that long.
    const auto isDue = [&](const SponsoredEvent& it) { return !it.runs(it.isSettled ? call.now - keptFor : call.now); };
    for (const SponsoredEvent* event : eventsThat(call.world, isDue)) {
        if (!event->isSettled) settle(call, events.at(event->id));
        if (isDue(*event)) events.erase(int{event->id});
    }

    auto& fame = call.world.rows<Fame>();
    // Fame is ordered by phase first, so the oldest phase is at the front. With rows for 7 and 8
    // and the present phase 8, phase 7 is paid, its rows are erased and the loop stops. The
    // erasing is what keeps a phase from being paid twice.
    while (!fame.empty() && fame.begin()->first.first < phaseOf(call.world, call.now)) {
        const int phase = fame.begin()->first.first;
        rankingOf(call.world, phase).pay(call, Mail::EventRank, phase);
        while (!fame.empty() && fame.begin()->first.first == phase) fame.erase(Fame::Key{fame.begin()->first});
    }
}

// --- lists ---

JsonObject describeEvent(const Call& call, const SponsoredEvent& event)
{
    const auto own = event.entries.find(call.player().code);
    // The sum of all votes given in the event. It may be more than the votes on the entries that
    // are left, since a withdrawn entry leaves votesUsed as it is.
    int votes = 0;
    for (const auto& [voter, used] : event.votesUsed) votes += used;
    JsonObject it;
    it("id", event.id), it("uid", event.sponsor), it("name", rankedPlayer(call.world, event.sponsor).name);
    it("title", event.title), it("description", event.description), it("style", event.styles), it("tag", event.tags);
    it("rewards_id", event.tier), it("popularity", votes), it("attend_count", event.entries.size());
    it("begain_time", event.began), it("end_time", event.end()), it("flag_attend", int{own != event.entries.end()});
    if (own != event.entries.end()) it("rank_status", own->second.rankStatus);
    return it;
}

int showEvents(Call& call, const EventList& events)
{
    std::vector<JsonObject> rows;
    for (const SponsoredEvent* event : events) rows.push_back(describeEvent(call, *event));
    call.reply("events", rows);
    return Done;
}

int getHotEvents(Call& call)
{
    EventList events = runningEvents(call.world, call.now);
    std::ranges::sort(events, {}, [](const SponsoredEvent* it) { return std::pair(-std::ssize(it->entries), it->id); });
    // Cut to the shorter of the two sizes, because resizing a shorter list to five would add null
    // pointers.
    events.resize(std::min(events.size(), hotEvents));
    return showEvents(call, events);
}

int getRunningEvents(Call& call)
{
    const EventList events = runningEvents(call.world, call.now);
    call.reply("sum", events.size());
    return showEvents(call, events);
}

int getSponsoredEvents(Call& call)
{
    const int code = call.player().code;
    return showEvents(call, eventsThat(call.world, [code](const SponsoredEvent& it) { return it.sponsor == code; }));
}

int getAttendedEvents(Call& call)
{
    const int code = call.player().code;
    return showEvents(call,
                      eventsThat(call.world, [code](const SponsoredEvent& it) { return it.entries.contains(code); }));
}

int getRanking(Call& call)
{
    // Running events are missing from these points, which are added when an event is settled.
    rankingOf(call.world, phaseOf(call.world, call.now)).addTo(call, {});
    call.reply("cd", secondsToNextPhase(call.now));
    return Done;
}

// --- one event ---

int getEvent(Call& call)
{
    const SponsoredEvent* event = findEvent(call.world, call.number("id"));
    if (!event) return NotThere;
    std::vector<const Post*> own;
    // Without an entry this is the default post, 0. If no post is found, or hers has been taken
    // down since, the event is still shown, with an empty list.
    const int64_t entry = engine::valueOr(event->entries, call.player().code).post;
    if (const Post* post = call.world.rows<Post>().look(entry)) own.push_back(post);
    call.reply("event", describeEvent(call, *event));
    call.reply("lblogs", describe(call, own));
    return Done;
}

int getEntries(Call& call)
{
    const SponsoredEvent* event = findEvent(call.world, call.number("id"));
    if (!event) return NotThere;
    const auto& posts = std::as_const(call.world).rows<Post>();
    // Entries of players with a block between them and her are left out before the page is cut, so
    // they take no room on it. Posts that were taken down after the event are passed over by the
    // check below.
    std::set<int64_t> ids;
    for (const auto& [player, entry] : event->entries)
        if (lookbookOf(call.player()).blockWith(player) == NoBlock) ids.insert(entry.post);
    std::vector<const Post*> page;
    for (const int64_t id :
         newestOf(ids, call.number("index_id"), entriesAPage, [&](int64_t id) { return posts.contains(id); }))
        page.push_back(&posts.at(id));
    call.reply("lblogs", describe(call, page));
    return Done;
}

int sponsor(Call& call)
{
    const SponsoredEvent draft{.sponsor = call.player().code,
                               .title = call.text("title"),
                               .description = call.text("description"),
                               .styles = call.text("style"),
                               .tags = call.text("tag"),
                               .tier = call.number("rewards_id"),
                               .began = call.now};
    // The order matters: a refused draft costs nothing, and no event is opened before it is paid.
    if (const int refusal = refusalToSponsor(call.world, draft)) return refusal;
    const SponsorTemplate& tier = SponsorTemplate::get(draft.tier);
    if (!call.player().pay(tier.TokenType1, tier.TokenNum1, call.now)) return CannotPay;

    call.reply("id", sponsorEvent(call.world, draft).id);
    call.reply("costs", Items{{tier.TokenType1, tier.TokenNum1}});
    // Must follow sponsorEvent(), because inviteGuests() takes the newest event for the one just
    // sponsored.
    count(call, Task::EventSponsored);
    return Done;
}

int vote(Call& call)
{
    const Post* post = findPost(call.world, call.text("logid"));
    // The event named by the client must be the post's own, or the vote would count in another
    // event than she sees.
    if (!post || post->event != call.number("sponsor_id")) return NotThere;
    if (const int refusal = refusalToVote(call.world, call.player().code, *post, call.now)) return refusal;
    voteFor(call.world, call.player().code, post->id);
    return Done;
}

// --- the player ---

void addToSave(Call& call, Save& save)
{
    const int code = call.player().code;
    const EventWeek week = weekOf(call.world, code, call.now);
    save("spont_create_count", week.sponsored);
    save("spont_enter_count", week.entered);
    save("spont_atv_countdown", secondsToNextPhase(call.now));

    // The client offers votes only in events that are named here.
    std::map<int, int> votes;
    // A running event is named even with 0 votes used, and an ended one as long as it is kept and
    // she has voted in it. If event 7 runs and she gave 2 votes in event 5, now over, the list is
    // 5: 2 and 7: 0.
    for (const auto& [id, event] : call.world.rows<SponsoredEvent>())
        if (event.runs(call.now) || event.votesUsed.contains(code)) votes[id] = engine::valueOr(event.votesUsed, code);
    save("spont_vote_num", votes);
}

// Her posts go with her. What she has sponsored runs to its end, for those who have entered it.
void withdrawEntries(Call& call, Player& gone)
{
    // Covers settled events too, as long as they are kept. If one entry is left in a running
    // event, it ends as Void. The votes that the player gave stay counted.
    const auto hasHerEntry = [&](const SponsoredEvent& it) { return it.entries.contains(gone.code); };
    for (const SponsoredEvent* event : eventsThat(call.world, hasHerEntry))
        call.world.rows<SponsoredEvent>().at(event->id).entries.erase(gone.code);
}

// The field names must match what the handlers read: those with "i" by number(), those with "t" by
// text().
constexpr Endpoint endpoints[] = {
    {"/lbopenevent", "", getHotEvents},
    {"/lbprocessingevent", "", getRunningEvents},
    {"/lbmysponsored", "", getSponsoredEvents},
    {"/lbmyattend", "", getAttendedEvents},
    {"/lbsponsorrank", "", getRanking},
    {"/lbeventcheck", "id:i", getEvent},
    {"/lbevententerlookbooks", "id:i index_id:i", getEntries},
    {"/spontactivitycreate", "title:t description:t style:t tag:t rewards_id:i tranid:t", sponsor},
    {"/lbsponsorvote", "logid:t sponsor_id:i logtm:i tranid:t", vote},
};

} // namespace

Feature lookbookEventsFeature()
{
    // The residents act on the same two occasions and must do so first, because comeTo() drops
    // whoever is still to come once the event is settled.
    return {.endpoints = endpoints,
            .save = addToSave,
            .newPlayer = closeWhatIsOver,
            .due = closeWhatIsOver,
            .playerGone = withdrawEntries};
}

} // namespace outside
