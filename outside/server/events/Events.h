#pragma once

#include "config/ActivityType.h"
#include "config/ItemCount.h"
#include "outside/server/Endpoint.h"

#include <initializer_list>
#include <optional>

struct ActivityTemplate;

// What all timed events share on the server: progress, claims, and "/rcvactivityreward". An event with requests or save
// members of its own is a feature of its own (Feature.h) that builds on this.
namespace outside {

// What a player has reached. The maps go by event, and then by the event's own keys; all of it is in her save.
struct EventProgress {
    static constexpr auto word = "events";
    using Values = std::map<int, std::map<int, int>>;

    struct Calendar {
        int days = 0;
        bool isClaimedToday = false;
        static void members(auto& calendar, auto member)
        {
            member("daily", calendar.days), member("flag", calendar.isClaimedToday);
        }
    };

    Values counters;           // key 0 is the main one; tasks count under their own
    Values claims;             // by reward
    Values designs;            // how often each recipe was made
    std::map<int, int> shares; // her part in what the whole server has reached
    std::map<int, Calendar> calendars;
    int gridsBought = 0;            // today
    std::vector<int> finishedGrids; // events in which a new grid has followed a finished one
    int camp = 0;

    int counter(int event, int key = 0) const;
    bool hasClaimed(int event, int reward) const;
    bool hasFinishedGrid(int event) const;
    // Counters stop at the largest int.
    void add(int event, int amount, int key = 0);

    static void members(auto& progress, auto member)
    {
        member("counters", progress.counters), member("claims", progress.claims);
        member("designs", progress.designs), member("shares", progress.shares);
        member("calendars", progress.calendars);
        member("gridsBought", progress.gridsBought), member("finishedGrids", progress.finishedGrids);
        member("camp", progress.camp);
    }
};

// What the players have reached together, by event. The neighbours' part comes on top: totalOf().
struct EventTotal {
    static constexpr auto word = "eventTotals";
    int sum = 0;
    static void members(auto& total, auto member) { member("sum", total.sum); }
};

// --- which events run ---

// The event that a request names in "activity_id". Null when it is closed or of none of these types: refuse it.
const ActivityTemplate* eventOf(const Call& call, std::initializer_list<ActivityType> types);
std::vector<const ActivityTemplate*> openEvents(const Player& player, ActivityType type, int64_t now);
// The first of the sender's, or null.
const ActivityTemplate* runningEvent(const Call& call, ActivityType type);
// Its first 24 hours are day 1.
int dayOfEvent(const Player& player, const ActivityTemplate& event, int64_t now);

// --- progress (EventProgress.cpp) ---

// Adds to the total and to the player's share, in all open events of this type.
void addToWholeServer(Call& call, Player& player, ActivityType type, int amount);
int totalOf(const Call& call, const ActivityTemplate& event);
// How much of what neighbours do in so many hours of the event is done by now, if they do it evenly.
int doneByNow(const Call& call, const ActivityTemplate& event, int hours, int whole);

// Whether the tasks of a day are done, but for the one that asks for just that.
bool isDayFinished(const EventProgress& progress, int event, int day);
// The grid's tasks, from the left to the right and from the top to the bottom: whether each is done.
std::vector<bool> cellsOfGrid(const EventProgress& progress, int event);
bool canRedrawGrid(const EventProgress& progress, int event);
void redrawGrid(EventProgress& progress, int event);

// --- rewards (EventRewards.cpp): each type has a rule, named by a row of EventRewards.def ---

struct EventReward {
    Items items;
    bool isReached = true;
    ItemCount price = {};
};
// None for an id that the event doesn't have. A rule only looks: whether it was claimed, paying and giving aren't its
// business.
using RewardRule = std::optional<EventReward>(const Call& call, const ActivityTemplate& event, int id);

// A slot of the event's row, which is reached with so much progress.
std::optional<EventReward> slotReward(const ActivityTemplate& event, int id, int progress);

enum ClaimResult { Claimed = 0, TooFewTokens = 1, NotReached = 2, ClaimedAlready = 3, NoSuchReward = 9 };
// All of a claim but its reply, for endpoints that are a claim in another form.
ClaimResult claimEventReward(Call& call, const ActivityTemplate& event, int id, Items& given);

// For an event that is over: adds what she has reached and not claimed, which counts as claimed from now on. Goods that
// have a price aren't among it.
void takeUnclaimed(Call& call, const ActivityTemplate& event, Items& presents);
// The letter gets the event's name for "<event>" and the rank for "<rank>". Without items there is none.
void mailReward(Call& call, Mail letter, const ActivityTemplate& event, const Items& items, int rank = 0);

} // namespace outside
