#pragma once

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

constexpr NetworkData EventQuestionOptions{
    .addUserCode = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true, .isQuestion = true};

// Words for a refusal, by its code. An empty text is the usual one.
using RefusalText = std::function<std::string(int code)>;

// Nothing is sent about an event that has ended: she is told so, and whoever hears of refusals hears of one without an
// answer.

// Only asks the server. A refusal shows an error tip with the number of what was asked for. An answer also comes back
// when the scene has been left, or after she has heard of a failure. What changes anything there is a deal: see below.
void sendEventRequest(const std::string& path, engine::ValueMap parameters, GameErrorCode error,
                      std::function<void(const engine::Json& reply)> onAnswer,
                      const NetworkData& options = EventQuestionOptions, RefusalText refusal = {});
// The same for one that NetworkDataHelper names.
void sendEventRequest(const std::function<void(ReplyCallback)>& send, int event, GameErrorCode error,
                      std::function<void(const engine::Json& reply)> onAnswer);
void showEventRefusal(GameErrorCode error, int code, const std::string& text = {});

// A claim or a purchase in a timed event: a Deal. The event's own rewards are claimed by claimEventReward()
// (pieces/EventClaim.h).
void makeEventDeal(int event, Deal deal);
// The same for a request that names its event.
//
//     makeEventDeal("/buy_ac_cd", {{"activity_id", event}}, {.error = GameErrorCode::BuyEventChapterTimes,
//                                                            .costsKey = "dec_diamond"});
void makeEventDeal(const std::string& path, engine::ValueMap parameters, Deal deal, const NetworkData& options = {});

// {"10001": 5}, for a request.
engine::ValueMap itemsParameter(const std::map<int, int>& items);
// Of a reply's member that names only one. No item when it names none.
ItemCount firstItem(const engine::Json& items);

constexpr int SpentInEvent = 143; // among the destinations of what players spend
