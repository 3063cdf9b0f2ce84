/*
 * Sends questions and deals about timed events, after checking whether the event has ended.
 * Questions get their reply handler from answering(); deals get a wrapped onRefused and go on to
 * makeDeal(). For an ended event nothing is sent, and the handler of refusals runs at once with
 * ReplyCode::NoResponse.
 */
#include "events/EventRequest.h"

#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

using namespace engine;

namespace {

// She may still be on its page.
bool hasEnded(int event) { return ActivityTemplate::find(event) && !ActivityHelper::isOpen(event); }
void sayItHasEnded()
{
    Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById(texts::EventIsOver));
}

// onAnswer goes into both members, so an answer is booked the same way whichever of the two
// receives it.
ReplyCallback answering(int event, GameErrorCode error, std::function<void(const Json& reply)> onAnswer,
                        RefusalText refusal)
{
    const auto onReply = [=, refusal = std::move(refusal)](int code, const Json* data) {
        if (code == ReplyCode::Success) return onAnswer(*data);
        const std::string words = refusal ? refusal(code) : "";
        // The caller's own words win even after the end. Only without them does the end of the
        // event explain the refusal.
        if (words.empty() && hasEnded(event))
            sayItHasEnded();
        else
            showEventRefusal(error, code, words);
    };
    return {onReply, {.book = onAnswer}};
}

} // namespace

void sendEventRequest(const std::string& path, ValueMap parameters, GameErrorCode error,
                      std::function<void(const Json& reply)> onAnswer, const NetworkData& options, RefusalText refusal)
{
    // Read before the parameters are moved into the message. An id without a row counts as not
    // ended, so its request goes out.
    const int event = valueOr(parameters, "activity_id").asInt();
    ReplyCallback answer = answering(event, error, std::move(onAnswer), std::move(refusal));
    // The null reply does no harm, since only Success reads it.
    if (hasEnded(event)) return answer(ReplyCode::NoResponse, nullptr);
    NetworkDataHelper::sendMessage(path, std::move(parameters), std::move(answer), options);
}

void sendEventRequest(const std::function<void(ReplyCallback)>& send, int event, GameErrorCode error,
                      std::function<void(const Json& reply)> onAnswer)
{
    const ReplyCallback answer = answering(event, error, std::move(onAnswer), {});
    if (hasEnded(event)) return answer(ReplyCode::NoResponse, nullptr);
    Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    // Takes the cover away before the answer is handled, on success and refusal alike.
    const auto uncover = [answer](int code, const Json* data) {
        Events::get().dispatch("EVENT_HIDE_COVERLAYER");
        answer(code, data);
    };
    send({uncover, *answer.late});
}

void showEventRefusal(GameErrorCode error, int code, const std::string& text)
{
    Events::get().dispatch(
        "EVENT_SHOW_ERROR_TIPS",
        ErrorTip{text.empty() ? TextHelper::translateEntryById(texts::DidNotWork) : text, error, code});
}

void makeEventDeal(int event, Deal deal)
{
    // The deal's own handler comes first. A code with a text in `refusals` is then left to the
    // deal, and only the remaining ones are explained by the end of the event. The texts are
    // copied because the deal itself is moved on below.
    const auto refused = [event, texts = deal.refusals, own = std::move(deal.onRefused)](int code, const Json* reply) {
        if (own && own(code, reply)) return true;
        if (texts.contains(code) || !hasEnded(event)) return false;
        sayItHasEnded();
        return true;
    };
    if (hasEnded(event)) return void(refused(ReplyCode::NoResponse, nullptr));
    deal.onRefused = refused;
    makeDeal(std::move(deal));
}

void makeEventDeal(const std::string& path, ValueMap parameters, Deal deal, const NetworkData& options)
{
    const int event = valueOr(parameters, "activity_id").asInt();
    // Moves the parameters away, so the event's id has to be read above.
    deal.send = countsOnce(path, std::move(parameters), options);
    makeEventDeal(event, std::move(deal));
}

ValueMap itemsParameter(const std::map<int, int>& items)
{
    ValueMap members;
    for (const auto& [item, count] : items) members[std::to_string(item)] = count;
    return members;
}

ItemCount firstItem(const Json& items)
{
    const std::vector<ItemCount> all = readItems(&items);
    return all.empty() ? ItemCount() : all.front();
}
