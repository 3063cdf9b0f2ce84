/*
 * Keeps the player's side of the look book events: lists, the open event, votes and weekly counts.
 * Questions go through ask, which lets the model read a good reply and then dispatches an event,
 * so pages listen and afterwards look into the model. Sponsoring and voting change what she owns
 * or has used up, so they go through makeDeal and are booked in its book callbacks. readSave sets
 * the starting state; what later replies bring is laid over it.
 */
#include "Classes/game/lookbook/LBEventModel.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"

#include <algorithm>

namespace {

constexpr int Week = 7 * 24 * 3600;

LBEventInfo readEvent(const Json& row)
{
    return {.id = row.getInt("id"),
            .name = row.getText("name"),
            .uid = row.getInt("uid"),
            .title = row.getText("title"),
            .description = row.getText("description"),
            .style = row.getText("style"),
            .tag = row.getText("tag"),
            .rewardsId = row.getInt("rewards_id"),
            .popularity = bounded::amount(row.getInt64("popularity")),
            .attendCount = bounded::amount(row.getInt64("attend_count")),
            .endTime = bounded::time(row.getInt64("end_time")),
            .flagAttend = row.getInt("flag_attend"),
            .rankStatus = row.getInt("rank_status")};
}

LBEventModel::EventList readEvents(const Json& reply)
{
    LBEventModel::EventList events;
    for (const Json& row : reply.get("events")) events.push_back(readEvent(row));
    return events;
}

// Equals stand in the order of their ids, either way.
void sortEvents(LBEventModel::EventList& events, int LBEventInfo::*key, bool ascending)
{
    std::ranges::sort(events, {}, [=](const LBEventInfo& event) {
        // Descending order negates the key and leaves the id alone: counts of 5, 9 and 5 for the
        // ids 2, 7 and 1 give the order 7, 1, 2. The key is widened before it is negated, because
        // the lowest int has no positive counterpart.
        return std::pair(ascending ? event.*key : -int64_t{event.*key}, event.id);
    });
}

// One request with what its answer needs: the event for success, and the error and text for
// failure.
struct Question {
    const char* path;
    GameErrorCode error;
    const char* event;
    ValueMap parameters = {};
    const char* required = nullptr; // a reply without this member is a failure
    const char* failure = texts::DidNotWork;
    bool covers = true;
};

// The reply comes only to the scene that has asked, so the model is still there.
void ask(const Question& question, std::function<void(const Json&)> read)
{
    // The question is copied into the answer, because the caller's temporary is gone when the
    // reply comes.
    const auto answer = [question, read = std::move(read)](int code, const Json* reply) {
        // A success without the required member is turned into a failure before the code is
        // tested, so read can count on finding it.
        if (code == ReplyCode::Success && question.required && !reply->find(question.required))
            code = ReplyCode::Failed;
        if (code != ReplyCode::Success)
            return Events::get().dispatch(
                "EVENT_SHOW_ERROR_TIPS",
                ErrorTip{TextHelper::translateEntryById(question.failure), question.error, code});
        // The model is updated before the event goes out, so listeners already find the new state.
        // After a failure neither happens, and the old data stay.
        if (read) read(*reply);
        Events::get().dispatch(question.event, reply);
    };
    NetworkDataHelper::sendMessage(question.path, question.parameters, answer,
                                   {.addUserCode = true, .addToken = true, .showCoverLayer = question.covers});
}

// She may have left the form for another scene before she heard that it has worked.
void forgetForm(const LBEventDraft& sponsored)
{
    // A form is recognised by title and description, so one she has since rewritten is kept. In a
    // match only the page, its argument and the pages below survive; the other fields return to
    // their defaults.
    for (auto* page : SceneManager::getInstance()->commands<LBEventCommand>())
        if (page->title == sponsored.title && page->description == sponsored.description)
            static_cast<LBEventFields&>(*page) = {
                .page = page->page, .argument = page->argument, .pagesBelow = page->pagesBelow};
}

} // namespace

bool LBEventInfo::isOver() const { return ScheduleManager::getServerTime() >= endTime; }

// --- the player's own part ---

void LBEventModel::readSave(const Json& save)
{
    // Lists and the open event are dropped here, so nothing fetched before the load is shown
    // against the new counts.
    sortType = ByEnd;
    sortAscending = 0;
    hotEvents = sponsoredEvents = processingEvents = attendedEvents = {};
    currentEvent.reset();
    myEventLog = nullptr;

    createCount = bounded::amount(save.getInt("spont_create_count"));
    enterCount = bounded::amount(save.getInt("spont_enter_count"));
    countResetTime = save::timeAfter(save.getInt("spont_atv_countdown"));
    // Marks the moment up to which the saved votes can know of events; votesUsedIn compares with
    // it.
    savedAt_ = ScheduleManager::getServerTime();
    voteCounts.clear();
    save::forEachId(save.get("spont_vote_num"),
                    [this](int event, const Json& votes) { voteCounts[event] = bounded::amount(votes.asInt()); });
}

void LBEventModel::updateWeek(int now)
{
    // At exactly countResetTime the old counts still stand. The next limit is a week of 604800
    // seconds after the old one, not after now, so late calls do not shift the hour of the reset.
    if (now <= countResetTime) return;
    createCount = enterCount = 0;
    countResetTime += Week;
}

// A page that shows the event again has to ask for it, and gets her entry with it.
void LBEventModel::onEntered()
{
    ++enterCount;
    currentEvent.reset();
}

int LBEventModel::votesUsedIn(int eventId, int beginTime) const
{
    // An event missing from the counts has 0 votes if it began at or after the load, since the
    // save could not have listed it. With a load at 1000, a beginning at 1200 gives 0 and one at
    // 900 gives NoVotes.
    return valueOr(voteCounts, eventId, beginTime >= savedAt_ ? 0 : NoVotes);
}

bool LBEventModel::isOver(int eventId) const
{
    // End times are known only for events whose info has been fetched; others do not count as
    // over.
    const auto end = endTimes_.find(eventId);
    return end != endTimes_.end() && ScheduleManager::getServerTime() >= end->second;
}

// --- lists ---

LBEventModel::EventList LBEventModel::getProcessEventBySort() const
{
    static const std::map<int, int> currencies{{PaidInDiamonds, ItemId::Diamonds},
                                               {PaidInGold, ItemId::Gold},
                                               {PaidInPresent2, Present::Large},
                                               {PaidInPresent1, Present::Small}};
    // Filtering and sorting work on a copy, so a change of currency can bring back events that the
    // last one left out.
    EventList events = processingEvents;
    if (sortType == ByEnd || sortType == ByEntries) {
        sortEvents(events, sortType == ByEnd ? &LBEventInfo::endTime : &LBEventInfo::attendCount, sortAscending);
        return events;
    }
    // The remaining sort types are currencies. They keep the events whose reward tier is paid in
    // that currency and order them by tier; an event with an unknown tier is left out.
    std::erase_if(events, [currency = valueOr(currencies, sortType)](const LBEventInfo& event) {
        const SponsorTemplate* tier = SponsorTemplate::find(event.rewardsId);
        return !tier || tier->TokenType1 != currency;
    });
    sortEvents(events, &LBEventInfo::rewardsId, sortAscending);
    return events;
}

void LBEventModel::sendGetHotEvent()
{
    ask({"/lbopenevent", GameErrorCode::HotLookBookEvents, "EVENT_LBEVENT_GETHOTEVENT"}, [this](const Json& reply) {
        hotEvents = readEvents(reply);
        sortEvents(hotEvents, &LBEventInfo::attendCount, false);
    });
}

void LBEventModel::sendGetProcessEvent()
{
    ask({"/lbprocessingevent", GameErrorCode::RunningLookBookEvents, "EVENT_LBEVENT_GETPORCESSINGEVENT"},
        [this](const Json& reply) {
            processingEvents = readEvents(reply);
            processingSum = bounded::amount(reply.getInt64("sum"));
        });
}

void LBEventModel::sendGetSponsorEvent()
{
    ask({"/lbmysponsored", GameErrorCode::SponsoredLookBookEvents, "EVENT_LBEVENT_GETSPONSOREVENT"},
        [this](const Json& reply) { sponsoredEvents = readEvents(reply); });
}

void LBEventModel::sendGetAttendedEvent()
{
    ask({"/lbmyattend", GameErrorCode::AttendedLookBookEvents, "EVENT_LBEVENT_GETATTENDEDEVENT"},
        [this](const Json& reply) { attendedEvents = readEvents(reply); });
}

void LBEventModel::sendGetSponsorRank()
{
    ask({.path = "/lbsponsorrank",
         .error = GameErrorCode::SponsorRanking,
         .event = "EVENT_LBEVENT_GETSPONSORRANK",
         .failure = "700090"},
        [this](const Json& reply) {
            ranking = WeeklyRanking::read(reply, {});
            // A reply without this member counts as a full week to go.
            rankPhaseEndTime = save::timeAfter(reply.getInt("cd", Week));
        });
}

// --- one event ---

void LBEventModel::sendGetEventInfo(int eventId)
{
    // The event is named as required, because onGetEventInfo reads it without a test.
    ask({"/lbeventcheck", GameErrorCode::LookBookEventInfo, "EVENT_LBEVENT_GETEVENTINFO", {{"id", eventId}}, "event"},
        [this](const Json& reply) { onGetEventInfo(reply); });
}

void LBEventModel::onGetEventInfo(const Json& reply)
{
    myEventLog = nullptr;
    // Each post replaces the one before, so the last stays. Without posts the pointer remains
    // null, which means that she has no entry.
    for (const Json& post : reply.get("lblogs")) myEventLog = LookBookLogInfo::createWithJson(&post);
    currentEvent = readEvent(reply.get("event"));
    // Kept apart from currentEvent, so isOver can still answer after onEntered has dropped the
    // event.
    endTimes_[currentEvent->id] = currentEvent->endTime;
    // Her own post decides whether she takes part, whatever the event's row said.
    currentEvent->flagAttend = myEventLog ? 1 : 0;
    if (!myEventLog) return;

    const PlayerData& me = GameManager::getInstance()->playerData;
    // Name, level, frame and outfit are filled in from her present data, not from the reply.
    LookBookLogAttribute& about = myEventLog->attribute;
    about.ownerName = me.name;
    about.ownerLevel = owned(ItemId::PlayerLevel);
    about.avatarFrameId = me.frameId;
    about.ownerOutfit = me.getClothesSet();
}

void LBEventModel::sendGetLookBook(int eventId, int indexId, bool cover)
{
    // Nothing is stored for this question: the posts go to the listeners with the event itself.
    ask({.path = "/lbevententerlookbooks",
         .error = GameErrorCode::LookBookEventPosts,
         .event = "EVENT_LBEVENT_GETLOOKBOOK",
         .parameters = {{"id", eventId}, {"index_id", indexId}},
         .covers = cover},
        {});
}

// --- what counts ---

void LBEventModel::sendSponsorEvent(const LBEventDraft& draft)
{
    static constexpr int OnSponsoring = 141;
    static constexpr char Answered[] = "EVENT_LBEVENT_SPONSOREVENT";
    const SponsorTemplate& tier = SponsorTemplate::get(draft.rewardsId);
    // Tells whether it has handled the refusal. The two limits go to the listeners as a code under
    // the same event that reports success with 0.
    const auto refused = [](int code, const Json*) {
        const bool hasPopup = code == lookbook_events::TooManySponsored || code == lookbook_events::TooManyRunning;
        if (hasPopup) Events::get().dispatch(Answered, code);
        return hasPopup;
    };
    const auto book = [this](const Json& reply, Receipt&) {
        // The new event gets its entry at once, so votesUsedIn finds 0 without comparing times.
        voteCounts[reply.getInt("id")] = 0;
        ++createCount;
        GameTaskUtils::addGameTaskPlane(GameTaskSource::LookbookSponsor, 1);
    };
    const auto analytics = [draft](const Receipt&) {
        return std::vector{BrightmereEvent("LBEvent", {"2", std::to_string(draft.rewardsId), draft.style, draft.tag})};
    };
    makeDeal({.send = countsOnce("/spontactivitycreate", {{"title", escapeJson(draft.title)},
                                                          {"description", escapeJson(draft.description)},
                                                          {"style", escapeJson(draft.style)},
                                                          {"tag", escapeJson(draft.tag)},
                                                          {"rewards_id", draft.rewardsId}}),
              .error = GameErrorCode::SponsorLookBookEvent,
              .price = {{tier.TokenType1, tier.TokenNum1}},
              .onRefused = refused,
              .rewardsKey = "",
              .book = book,
              .destination = OnSponsoring,
              .analytics = analytics,
              .onGranted = [draft](const Receipt&) {
                  // The form is emptied before the event goes out, so a page that reacts to it
                  // does not find the old text.
                  forgetForm(draft);
                  Events::get().dispatch(Answered, 0);
              }});
}

void LBEventModel::sendVoteLookBook(LookBookLogInfo* post, std::function<void()> done)
{
    const LookBookLogKey& key = post->attribute.key;
    // The Ref keeps the post alive until the server has answered, even if its page has been closed
    // by then.
    const auto book = [this, post = Ref(post)](const Json&, Receipt&) {
        post->eventVoterId = GameManager::getInstance()->playerData.userCode;
        // Her own entry may be a second object for the same post, so it is matched by key and
        // marked as well.
        if (myEventLog && myEventLog->attribute.key == post->attribute.key)
            myEventLog->eventVoterId = post->eventVoterId;
        ++voteCounts[post->eventId];
    };
    makeDeal(
        {.send = countsOnce("/lbsponsorvote",
                            {{"logid", escapeJson(key.logId)}, {"sponsor_id", post->eventId}, {"logtm", key.logTime}}),
         .onRefused = telling(refusalsOfPraise(GameErrorCode::LookBookEventPosts)),
         .rewardsKey = "",
         .costsKey = "",
         .book = book,
         .report = announcing("EVENT_LBEVENT_VOTELOOKBOOK"),
         .onGranted = [done = std::move(done)](const Receipt&) { done(); }});
}
