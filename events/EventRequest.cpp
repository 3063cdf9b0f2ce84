#include "events/EventRequest.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

using namespace engine;

namespace {

// She may still be on the page of an event that has ended.
std::string refusalOfEnded(int event)
{
    return ActivityTemplate::find(event) && !ActivityHelper::isOpen(event) ? TextHelper::translateEntryById("2412")
                                                                           : "";
}

ReplyCallback granting(int event, GameErrorCode error, std::function<void(const Json& reply)> onGranted,
                       RefusalText refusal)
{
    const auto onReply = [=, refusal = std::move(refusal)](int code, const Json* data) {
        if (code == ReplyCode::Success) return onGranted(*data);
        const std::string words = refusal ? refusal(code) : "";
        showEventRefusal(error, code, words.empty() ? refusalOfEnded(event) : words);
    };
    return {onReply, {.book = onGranted}};
}

} // namespace

void sendEventRequest(const std::string& path, ValueMap parameters, GameErrorCode error,
                      std::function<void(const Json& reply)> onGranted, const NetworkData& options, RefusalText refusal)
{
    const int event = valueOr(parameters, "activity_id").asInt();
    NetworkDataHelper::sendMessage(path, std::move(parameters),
                                   granting(event, error, std::move(onGranted), std::move(refusal)), options);
}

void sendEventRequest(const std::function<void(ReplyCallback)>& send, int event, GameErrorCode error,
                      std::function<void(const Json& reply)> onGranted, RefusalText refusal)
{
    Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    const ReplyCallback answer = granting(event, error, std::move(onGranted), std::move(refusal));
    const auto uncover = [answer](int code, const Json* data) {
        Events::get().dispatch("EVENT_HIDE_COVERLAYER");
        answer(code, data);
    };
    send({uncover, *answer.late});
}

void showEventRefusal(GameErrorCode error, int code, const std::string& text)
{
    Events::get().dispatch("EVENT_SHOW_ERROR_TIPS",
                           ErrorTip{text.empty() ? TextHelper::translateEntryById("400002") : text, error, code});
}

void makeEventDeal(int event, Deal deal)
{
    deal.onRefused = [event, error = deal.error, texts = deal.refusals,
                      own = std::move(deal.onRefused)](int code, const Json* reply) {
        if (own && own(code, reply)) return true;
        const auto text = texts.find(code);
        showEventRefusal(error, code,
                         text == texts.end() ? refusalOfEnded(event) : TextHelper::translateEntryById(text->second));
        return true;
    };
    makeDeal(std::move(deal));
}

void makeEventDeal(const std::string& path, ValueMap parameters, Deal deal, NetworkData options)
{
    options.showCoverLayer = false; // the deal has one
    const int event = valueOr(parameters, "activity_id").asInt();
    deal.send = [path, parameters = std::move(parameters), options](ReplyCallback reply) {
        NetworkDataHelper::sendMessage(path, parameters, std::move(reply), options);
    };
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

std::vector<ItemCount> EventBooking::receive(const Json* items)
{
    const std::vector<ItemCount> rewards = receiveItems(items);
    std::ranges::copy(BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::Event),
                      std::back_inserter(reports_));
    return rewards;
}

void EventBooking::pay(const std::vector<ItemCount>& items, int destination, int extra)
{
    payItems(items);
    for (const auto& [item, count] : items)
        reports_.push_back(BrightmereHelper::genConsumptionEvent(item, count, destination, extra));
}

void EventBooking::report(const std::string& action, ValueList parameters)
{
    reports_.emplace_back(action, std::move(parameters));
}

void EventBooking::track() const
{
    if (!reports_.empty()) BrightmereHelper::trackEvent(reports_);
}
