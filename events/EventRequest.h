#pragma once

#include "Classes/brightmere/BrightmereEvent.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkData.h"
#include "config/ItemCount.h"
#include "engine/data/Value.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace engine {
class Json;
} // namespace engine
enum class GameErrorCode : int;

constexpr NetworkData EventRequestOptions{
    .addUserCode = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true};

// Words for a refusal, by its code. An empty text is the usual one.
using RefusalText = std::function<std::string(int code)>;

// Asks the server as the timed events do. What it refuses shows an error tip with the number of what was asked for, and
// only what it grants comes back: once, and also when the scene has been left, or after she has heard of a failure.
void sendEventRequest(const std::string& path, engine::ValueMap parameters, GameErrorCode error,
                      std::function<void(const engine::Json& reply)> onGranted,
                      const NetworkData& options = EventRequestOptions, RefusalText refusal = {});
// The same for one that NetworkDataHelper names.
void sendEventRequest(const std::function<void(ReplyCallback)>& send, int event, GameErrorCode error,
                      std::function<void(const engine::Json& reply)> onGranted, RefusalText refusal = {});
void showEventRefusal(GameErrorCode error, int code, const std::string& text = {});

// A claim or a purchase in a timed event, which may have ended meanwhile: a Deal that says so when it is refused.
void makeEventDeal(int event, Deal deal);
// The same without a `send` of its own.
//
//     makeEventDeal("/buy_ac_cd", {{"activity_id", event}}, {.error = GameErrorCode::BuyEventChapterTimes,
//                                                            .costsKey = "dec_diamond"});
void makeEventDeal(const std::string& path, engine::ValueMap parameters, Deal deal,
                   NetworkData options = EventRequestOptions);

// {"10001": 5}, for a request.
engine::ValueMap itemsParameter(const std::map<int, int>& items);
// Of a reply's member that names only one. No item when it names none.
ItemCount firstItem(const engine::Json& items);

constexpr int SpentInEvent = 143; // among the destinations of what players spend

// Books what a reply gives and takes, and tells analytics in one batch, in the order of the calls.
class EventBooking {
public:
    std::vector<ItemCount> receive(const engine::Json* items);
    void pay(const std::vector<ItemCount>& items, int destination, int extra = 0);
    void report(const std::string& action, engine::ValueList parameters);
    void track() const;

private:
    std::vector<BrightmereEvent> reports_;
};
