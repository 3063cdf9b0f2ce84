// Timed events.
#include "config/tables/Events.h"
#include "config/ItemCount.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

namespace outside {

namespace {

enum { Done = 0, TooPoor = 1, SoldOut = 2, Failed = 9 };

// One more round of attempts at the levels of events.
int buyAttempts(Call& call)
{
    Player& player = call.player();
    // Prices go by the number of the round: after two rounds the row of the third is looked up.
    // Where the table has no further row, no more can be bought.
    const StepChargeTemplate* price = priceOf(ForEvents, player.eventPlaysBought + 1);
    if (!price) return SoldOut;
    if (!player.pay(Diamonds, price->priceNum, call.now)) return TooPoor;
    ++player.eventPlaysBought;
    call.reply("dec_diamond", price->priceNum);
    // Read after the counter has risen, so that the answer includes the round just paid.
    call.reply("last_num", eventPlaysLeft(player));
    call.reply("buy_num", player.eventPlaysBought);
    return Done;
}

// The first package of an event is free, all others cost tokens.
int choosePackage(Call& call)
{
    Player& player = call.player();
    const int id = call.number("pack_id"), event = call.number("activity_id");
    const auto* package = ChooseTemplate::find(id);
    if (!package || package->activityID != event || !isEventOpen(player, event, call.now)) return Failed;
    // Each package can be taken once, whether it was free or paid.
    if (player.packagesChosen.contains(id)) return SoldOut;

    // Choices from other events don't count here. This must be settled before the new choice is
    // noted below, or no package would be free.
    const bool isFree = std::ranges::none_of(player.packagesChosen, [event](const auto& choice) {
        return ChooseTemplate::get(choice.first).activityID == event;
    });
    Items rewards, cost;
    if (!isFree) {
        // Paid before anything is given: a player who is too poor leaves without rewards and
        // without a noted choice.
        if (!player.pay(package->TokenId, package->TokenNum, call.now)) return TooPoor;
        cost[package->TokenId] = package->TokenNum;
    }
    // An item that the run names twice is given twice.
    for (const int item : itemsOf(package->ItemIdRun())) ++rewards[item];
    give(player, rewards, call.now);
    // 1 marks a free choice and 2 a paid one.
    player.packagesChosen[id] = isFree ? 1 : 2;
    call.reply("rewards", rewards);
    call.reply("cost", cost);
    return Done;
}

// Nobody has fought a boss or made somebody over so far: those events tell how a new player stands.

int getBossReward(Call& call)
{
    call.reply("isReward", 0);
    return Done;
}

// The state is the same for each player and isn't stored. Its theme is the first of the table, or
// 0 when the table is empty.
int getMakeover(Call& call)
{
    constexpr int attemptsADay = 3;
    const auto themes = ChangeTemplate::all();
    JsonObject state;
    state("total_score", 0);
    state("best_score", 0);
    state("times", attemptsADay);
    state("cur_themes", themes.empty() ? 0 : themes.begin()->id());
    call.reply("reform", state);
    call.reply("collocation", JsonObject());
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/buy_ac_cd", "activity_id:i tranid:t", buyAttempts},
    {"/activitychoose", "activity_id:i pack_id:i tranid:t", choosePackage},
    {"/getbossrewardstatus", "tranid:t", getBossReward},
    {"/openactivityrefrom", "tranid:t", getMakeover},
};

} // namespace

Feature eventsFeature() { return {.endpoints = endpoints}; }

} // namespace outside
