// Random boxes: those that a player owns, and those that she buys with a guarantee.
#include "outside/server/shops/RandomBoxes.h"

#include "config/DrawRules.h"
#include "config/ItemCount.h"
#include "config/tables/Items.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

#include <algorithm>

namespace outside {

namespace {

Items drawFromBox(World& world, const RandomBoxTemplate& box)
{
    // With weights of 70 and 30, draws of 0 to 69 pick dropId1 and 70 to 99 pick dropId2. A box
    // without a second group skips this draw.
    const bool isSecond = box.dropId2 > 0 && world.draw(box.weight1 + box.weight2) >= box.weight1;
    Items prize;
    drawFromGroup(world, isSecond ? box.dropId2 : box.dropId1, prize);
    return prize;
}

int openOwnedBoxes(Call& call)
{
    enum { Done = 0, TooFew = 1, Failed = 9 };
    const RandomBoxTemplate* box = RandomBoxTemplate::find(call.number("item_id"));
    const int number = call.number("num");
    if (!box || number < 1) return Failed;
    // The box is its own currency: pay takes the opened boxes from her stock before anything is
    // drawn, so a refusal gives no prize.
    if (!call.player().pay(box->id(), number, call.now)) return TooFew;
    Items prizes;
    for (int opened = 0; opened < number; ++opened) add(prizes, drawFromBox(call.world, *box));
    give(call.player(), prizes, call.now);
    call.reply("items", listOf(prizes));
    return Done;
}

// What one collects: clothes, their recipes and backgrounds.
bool isPiece(int item) { return isClothing(item) || isClothing(item - 1000000) || item / 10000 == 200; }

// The pieces of the box that she neither owns nor is about to get.
std::vector<ItemCount> lackingPieces(const RandomBoxTemplate& box, const Player& player, const Items& coming)
{
    // An item with several rows in these groups is listed once for each, so a guaranteed pick
    // finds it more often.
    std::vector<ItemCount> pieces;
    for (const DropTemplate& row : DropTemplate::all())
        if ((row.dropID == box.dropId1 || row.dropID == box.dropId2) && isPiece(row.itemID) &&
            !player.owns(row.itemID) && !coming.contains(row.itemID))
            pieces.push_back({row.itemID, row.itemNum});
    return pieces;
}

void addToSave(Call& call, Save& save)
{
    save("package_guaranteed", std::as_const(call.player()).state<Guarantees>().boxes);
}

constexpr Endpoint endpoints[] = {{"/opentreasurebox", "item_id:i num:i stamina:i tranid:t", openOwnedBoxes}};

} // namespace

void openBoughtBoxes(Call& call, int package, int boxId, Items& goods)
{
    const RandomBoxTemplate* box = RandomBoxTemplate::find(boxId);
    if (!box || !goods.contains(boxId)) return;
    const int guarantee = draw_rules::boxesToGuarantee(box->dropId1Para);
    int& since = call.player().state<Guarantees>().boxes[package];
    // extract takes the boxes out of the goods, so they aren't handed over beside their contents.
    // The number is fixed here: a box among the prizes stays unopened.
    for (int left = goods.extract(boxId).mapped(); left > 0; --left) {
        // Listed anew for each box, because goods grows: a piece from the first box is no longer
        // lacking for the second.
        const std::vector<ItemCount> lacking = lackingPieces(*box, call.player(), goods);
        // With a guarantee of 10, nine boxes without a lacking piece make the tenth give one.
        // While she lacks nothing, the cap holds the count at 10; beyond it the equality below
        // would fail.
        since = std::min(since + 1, guarantee);
        Items prize;
        if (since == guarantee && !lacking.empty()) {
            const ItemCount piece = lacking[call.world.draw(static_cast<int>(lacking.size()))];
            prize[piece.itemId] = piece.count;
        } else {
            prize = drawFromBox(call.world, *box);
        }
        for (const auto& [item, count] : prize) {
            // A lucky draw restarts the count just as a guaranteed piece does. The list was made
            // before this prize joined the goods, so a new piece is still found in it.
            if (std::ranges::count(lacking, item, &ItemCount::itemId) > 0) since = 0;
            goods[item] += count;
        }
    }
    call.reply("guaranteed", since);
}

Feature randomBoxesFeature() { return {.endpoints = endpoints, .save = addToSave}; }

} // namespace outside
