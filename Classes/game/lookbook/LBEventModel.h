#pragma once

#include "Classes/game/lookbook/dialogs/WeeklyRanking.h"
#include "Classes/game/lookbook/post/LookBookLogInfo.h"
#include "config/LookbookEventRules.h"
#include "framework/Singleton.h"

#include <functional>
#include <map>
#include <optional>

struct LBEventInfo {
    int id = 0;
    std::string name; // the sponsor's
    int uid = 0;      // the sponsor
    std::string title, description;
    std::string style, tag; // joined by ","
    int rewardsId = 0;      // of SponsorTemplate
    int popularity = 0, attendCount = 0;
    int endTime = 0;
    int flagAttend = 0; // 1: the player has entered it
    int rankStatus = 0; // her place, or a lookbook_events::RankStatus

    bool isOver() const;
};

// An event that the player is about to sponsor.
struct LBEventDraft {
    std::string title, description, style, tag;
    int rewardsId = 0;
};

// The events of the lookbook that players sponsor, enter and vote in. A request that succeeds is followed by the event
// that stands beside it; one that fails changes nothing and shows a tip. Screens keep copies of records.
class LBEventModel : public AccountModel<LBEventModel> {
public:
    using EventList = std::vector<LBEventInfo>;
    enum SortType : int { ByEnd = 1, ByEntries, PaidInDiamonds, PaidInGold, PaidInPresent2, PaidInPresent1 };
    static constexpr int NoVotes = -1;

    int sortType = ByEnd, sortAscending = 0; // of the running events
    EventList hotEvents, sponsoredEvents, processingEvents, attendedEvents;
    int processingSum = 0;

    std::optional<LBEventInfo> currentEvent; // that was asked for last
    engine::Ref<LookBookLogInfo> myEventLog; // the player's entry in it

    int createCount = 0, enterCount = 0; // events sponsored and entered this week
    int countResetTime = 0;              // when both begin anew
    std::map<int, int> voteCounts;       // votes used in each event, or NoVotes

    WeeklyRanking ranking; // of the sponsors
    int rankPhaseEndTime = 0;

    // What was known before is forgotten.
    void readSave(const engine::Json& save);
    // A week that is over begins anew.
    void updateWeek(int now);
    // The player has published an entry.
    void onEntered();

    bool maySponsor() const { return createCount < lookbook_events::EventsAWeek; }
    bool mayEnter() const { return enterCount < lookbook_events::EntriesAWeek; }
    // NoVotes where none is offered. An event that has begun since the last save couldn't be named there.
    int votesUsedIn(int eventId, int beginTime) const;
    // False for events whose page she hasn't seen.
    bool isOver(int eventId) const;
    // Sorting by a currency leaves out the events that were paid in another.
    EventList getProcessEventBySort() const;

    void sendGetHotEvent();                                     // "EVENT_LBEVENT_GETHOTEVENT"
    void sendGetProcessEvent();                                 // "EVENT_LBEVENT_GETPORCESSINGEVENT"
    void sendGetSponsorEvent();                                 // "EVENT_LBEVENT_GETSPONSOREVENT"
    void sendGetAttendedEvent();                                // "EVENT_LBEVENT_GETATTENDEDEVENT"
    void sendGetSponsorRank();                                  // "EVENT_LBEVENT_GETSPONSORRANK"
    void sendGetEventInfo(int eventId);                         // "EVENT_LBEVENT_GETEVENTINFO"
    void sendGetLookBook(int eventId, int indexId, bool cover); // "EVENT_LBEVENT_GETLOOKBOOK", with a const Json*
    // "EVENT_LBEVENT_SPONSOREVENT" with the reply's code, also for TooManySponsored and TooManyRunning.
    void sendSponsorEvent(const LBEventDraft& draft);
    // "EVENT_LBEVENT_VOTELOOKBOOK", and then the callback.
    void sendVoteLookBook(LookBookLogInfo* post, std::function<void()> done);

private:
    void onGetEventInfo(const engine::Json& reply);

    int savedAt_ = 0;
    std::map<int, int> endTimes_; // of the events that she has asked for
};
