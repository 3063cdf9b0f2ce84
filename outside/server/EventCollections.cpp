// What the events of collecting and tasks need beside claims: new grids for diamonds, and goals of the whole server.
#include "config/tables/Events.h"
#include "config/tables/Shops.h"
#include "outside/server/Events.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

namespace outside {

namespace {

// All refusals come before the payment or with it, so a refused grid costs nothing and leaves the
// record as it was.
int buyGrid(Call& call)
{
    enum { Done = 0, TooPoor = 1, LinesLeft = 2, Failed = 9 };
    constexpr int gridPrices = 4;
    const ActivityTemplate* event = eventOf(call, {ActivityType::TaskGrid});
    const auto& before = std::as_const(call.player()).state<EventProgress>();
    // The request must name the row that is due. With two grids bought that is 4 * 100 + 2 + 1 =
    // 403; another id fails, as does a number for which the table has no row.
    const int row = gridPrices * 100 + before.gridsBought + 1;
    const StepChargeTemplate* price = StepChargeTemplate::find(row);
    if (!event || call.number("buy_id") != row || !price || price->type != gridPrices) return Failed;
    if (!canRedrawGrid(before, event->id())) return LinesLeft;
    if (!call.player().pay(Diamonds, price->priceNum, call.now)) return TooPoor;

    auto& progress = call.player().state<EventProgress>();
    ++progress.gridsBought;
    redrawGrid(progress, event->id());
    call.reply("diamond", price->priceNum);
    return Done;
}

// Every counted deed of every player passes here, and presents sent are picked out. A deed with
// amount 3 passes on 3, not 1.
void countPresent(Call& call, Player&, const Deed& deed)
{
    if (deed.type == Task::PresentSent) addToWholeServer(call, ActivityType::FullServer, deed.amount);
}

constexpr Endpoint endpoints[] = {
    {"/refreshsudoku", "activity_id:i buy_id:i tranid:t", buyGrid},
};

} // namespace

Feature eventCollectionsFeature() { return {.endpoints = endpoints, .count = countPresent}; }

} // namespace outside
