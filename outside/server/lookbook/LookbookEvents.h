#pragma once

#include "config/LookbookEventRules.h"
#include "outside/server/lookbook/Lookbook.h"

// The events that players sponsor in the lookbook, and their rules: for endpoints and for the residents alike. Whatever
// asks for a refusal answers 0 when there is none.
namespace outside {

struct SponsoredEvent {
    static constexpr auto word = "sponsoredEvents";
    using Key = int;

    struct Entry {
        int64_t post = 0; // may be taken down once the event is over
        int rankStatus = lookbook_events::Unsettled;
        static void members(auto& entry, auto member) { member("post", entry.post), member("rank", entry.rankStatus); }
    };

    int id = 0, sponsor = 0;
    std::string title, description;
    std::string styles, tags; // joined by ","
    int tier = 0;             // of SponsorTemplate
    int64_t began = 0;
    std::map<int, Entry> entries; // by player
    std::map<int, int> votesUsed; // by player
    bool isSettled = false;

    int64_t end() const { return began + lookbook_events::Duration; }
    bool runs(int64_t now) const { return now < end(); }

    static void members(auto& it, auto member)
    {
        member("id", it.id), member("sponsor", it.sponsor), member("title", it.title);
        member("description", it.description), member("styles", it.styles), member("tags", it.tags);
        member("tier", it.tier), member("began", it.began), member("entries", it.entries);
        member("votesUsed", it.votesUsed), member("settled", it.isSettled);
    }
};

// What a player has done in the last week in which she did anything.
struct EventWeek {
    static constexpr auto word = "lookbookEventWeek";
    int64_t number = 0; // of weekOfDay()
    int sponsored = 0, entered = 0;

    static void members(auto& week, auto member)
    {
        member("number", week.number), member("sponsored", week.sponsored), member("entered", week.entered);
    }
};

// The parts of an event's styles or tags.
std::vector<std::string> partsOf(const std::string& joined);

// Of a draft with its sponsor and its beginning. The price is the caller's business.
int refusalToSponsor(const World& world, const SponsoredEvent& draft);
// It gets its id.
const SponsoredEvent& sponsorEvent(World& world, SponsoredEvent draft);

int refusalToEnter(const World& world, int player, int event, int64_t now);
// Publishes it as its owner's entry.
void enterEvent(World& world, Post post, int event);

int refusalToVote(const World& world, int voter, const Post& post, int64_t now);
void voteFor(World& world, int voter, int64_t post);

} // namespace outside
