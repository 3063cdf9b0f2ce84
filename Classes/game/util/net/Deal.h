#pragma once

#include "Classes/brightmere/BrightmereEvent.h"
#include "Classes/game/util/net/NetworkData.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "config/ItemCount.h"
#include "engine/core/Events.h"
#include "engine/data/Value.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

enum class BrightmereSource : int;
enum class GameErrorCode : int;

// What has changed hands.
struct Receipt {
    std::vector<ItemCount> rewards, costs;
    bool isLate = false; // she has heard that it failed, and may have begun the same in another way since
};

// A claim or a purchase, from the question whether she can pay to the last reward on screen. Whatever is granted is
// booked, whether or not a screen is still there; so `book` touches models only, and the callbacks of a screen are
// wrapped in whileShown().
//
// When no answer can be had, she hears of the failure (Attempts.h). An answer that comes later is booked, reported and
// its rewards are shown, but it leads no further: `onShown` isn't called, and `onGranted` only to refresh the screen,
// which is where the deal shows the rewards itself. "EVENT_LATE_ANSWER" tells every other screen that shows what may
// have changed.
//
//     makeDeal({.send = [level](ReplyCallback reply) { NetworkDataHelper::getOnetimeReward(level, reply); },
//               .error = GameErrorCode::LevelReward,
//               .promised = presentOf(level),
//               .book = [level](const Json&, Receipt&) { markTaken(level); },
//               .source = BrightmereSource::LevelBonus,
//               .onGranted = whileShown([this](const Receipt&) { refresh(); })});
struct Deal {
    // --- asking ---

    // Sends a request that counts once, without a cover of its own: one of NetworkDataHelper, or countsOnce().
    std::function<void(ReplyCallback)> send;
    GameErrorCode error{};
    // What she has been told that it costs. If she has less, she is shown where to get more and nothing is sent. She
    // pays this unless the reply lists what it has taken.
    std::vector<ItemCount> price;
    // What it is going to bring. If that fills stamina beyond its maximum, the player is asked first.
    std::vector<ItemCount> promised;

    // --- a refusal: nothing is booked ---

    // A success without one of these members, with an empty list there, or one that makes no sense can't be booked.
    std::vector<std::string> required;
    std::function<bool(const engine::Json& reply)> makesSense;
    // The text of the tip, by the reply's code; "400002" for all others.
    std::map<int, std::string> refusals;
    // Without any reply the popup whose button tries again takes the place of the tip.
    bool offersRetry = false;
    // Comes before the tip. True when it has told the player itself.
    std::function<bool(int code, const engine::Json* reply)> onRefused;

    // --- booking ---

    // The members of the reply that list what is given and taken, in either form of readItems(). A plain number of
    // costs is in diamonds. Empty for none.
    std::string rewardsKey = "items", costsKey = "costs";
    // What is given besides, for replies that don't name it. If she can't hold it all, she is told and nothing is sent.
    std::vector<ItemCount> goods;
    bool isBag = false; // they leave the shopping bags (late ones always do: she may have put them there since)
    // The model's own part. It comes before the items are booked, and may change the receipt.
    std::function<void(const engine::Json& reply, Receipt&)> book;
    // `book` books the items, too, in an order of its own; the receipt only tells what to show.
    bool booksItems = false;

    // --- analytics, in one batch: gains with a source, costs with a destination, then what else there is ---

    std::optional<BrightmereSource> source;
    std::optional<int> destination;
    int extra = 0; // of the costs
    std::function<std::vector<BrightmereEvent>(const Receipt&)> analytics;

    // --- telling others, also of a late answer. Like `book` it touches no screen ---

    // All is booked: what counts towards tasks, and events that screens listen to.
    std::function<void(const Receipt&)> report;
    // What has to wait until she has looked at the rewards.
    std::function<void()> reportShown;

    // --- showing ---

    // All is booked, and the rewards are about to be shown. For the screen alone. Unless it shows them itself, it only
    // refreshes what she sees here: she may be at something else.
    std::function<void(const Receipt&)> onGranted;
    enum class Show { ByScreen, Rewards, Purchases }; // ByScreen: onGranted shows them, unless they come late
    Show show = Show::Rewards;
    bool withSkip = false, showRewardsAtEnd = false; // of several
    int zOrder = 2999;                               // of all popups, also those of a shortage or a retry
    // The last popup has closed, or there was none.
    std::function<void()> onShown;
};

void makeDeal(Deal deal);
// For `send`. Of the options only those that are special: {.addStamina = true}
std::function<void(ReplyCallback)> countsOnce(std::string path, engine::ValueMap parameters = {},
                                              NetworkData options = {});
// For `report`: tells all screens by an event.
template <class... Payload>
auto announcing(const char* event, Payload... payload)
{
    return [=](const Receipt&) { engine::Events::get().dispatch(event, payload...); };
}
// Whether these rewards would fill stamina beyond its maximum.
bool overflowsStamina(const std::vector<ItemCount>& rewards);
