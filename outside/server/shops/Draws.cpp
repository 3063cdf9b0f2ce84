// The pools that clothes are drawn from.
#include "config/tables/Draws.h"
#include "config/DrawRules.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/shops/Draws.h"

#include <algorithm>

namespace outside {
namespace {

using namespace draw_rules;

enum { Done = 0, Failed = 9 };
enum { Single = 1, Ten = 2 };
constexpr int DrawFunction = 2, GoldPool = 1, LastDiamondPool = 3, WithTheDay = 1;
// Her clock may be a second ahead, and what it shows as free isn't charged for.
constexpr int64_t Ahead = 1;

// Neither left nor wait looks whether a moment has passed. They are right only once
// giveBackFreeDraws has removed the pools that are due.
struct FreeDraws {
    static constexpr auto word = "freeDraws";
    std::map<int, int> used;          // by pool
    std::map<int, int64_t> returning; // when they are all back

    int left(const DrawTypeTemplate& pool) const
    {
        const auto found = used.find(pool.id());
        return std::max(pool.tag2 - (found == used.end() ? 0 : found->second), 0);
    }
    int wait(const DrawTypeTemplate& pool, int64_t now) const
    {
        const auto found = returning.find(pool.id());
        return found == returning.end() ? 0 : static_cast<int>(found->second - now);
    }
    // With a daily pool each draw sets the moment. With the others only the last free draw does:
    // of three, the first two start no wait, and the third starts CDNum minutes, at least one
    // second.
    void use(const DrawTypeTemplate& pool, int64_t now)
    {
        ++used[pool.id()];
        // Ahead is added on this side too. Otherwise a draw in the last second of a day would
        // return at midnight, which giveBackFreeDraws already accepts in that same second.
        if (pool.CDType == WithTheDay)
            returning[pool.id()] = now + Ahead + secondsToNextDay(now + Ahead);
        else if (left(pool) == 0)
            returning[pool.id()] = now + std::max(pool.CDNum * 60, 1);
    }
    static void members(auto& draws, auto member) { member("used", draws.used), member("returning", draws.returning); }
};

void giveBackFreeDraws(Call& call)
{
    FreeDraws& draws = call.player().state<FreeDraws>();
    // The counters go first, since the moments erased below are what names their pools.
    for (const auto& [pool, moment] : draws.returning)
        if (moment <= call.now + Ahead) draws.used.erase(pool);
    std::erase_if(draws.returning, [&](const auto& pool) { return pool.second <= call.now + Ahead; });
}

JsonObject statusOf(Call& call)
{
    const FreeDraws& draws = call.player().state<FreeDraws>();
    JsonObject status;
    for (const DrawTypeTemplate& pool : DrawTypeTemplate::all()) {
        JsonObject state;
        state("free", draws.left(pool));
        state("cd", draws.wait(pool, call.now));
        status(pool.Key, state);
    }
    return status;
}

int getDrawStatus(Call& call)
{
    call.reply("draw_status", statusOf(call));
    return Done;
}

void countDraws(Call& call, int pool, PaidWith paid, int times)
{
    // Pools above this one count for no task. In the others a free draw or one paid with something
    // else still counts as AnyDraw, and every count goes up by the number of draws, not by one.
    if (pool > LastDiamondPool) return;
    if (pool == GoldPool && paid == PaidWith::Gold) count(call, Task::GoldDraw, times);
    if (pool != GoldPool && paid == PaidWith::Diamonds) count(call, Task::DiamondDraw, times);
    count(call, Task::AnyDraw, times);
}

int draw(Call& call)
{
    Player& player = call.player();
    const auto* pool = DrawTypeTemplate::find(call.number("drawid"));
    const int type = call.number("drawtype"), times = type == Ten ? Tenfold : 1;
    if (!pool || pool->id() == LimitedPool || (type != Single && type != Ten)) return Failed;
    if (!isFunctionUnlocked(player, DrawFunction)) return Failed;

    FreeDraws& free = player.state<FreeDraws>();
    // Her clock may be behind, and she pays what she has been shown.
    constexpr int Grace = 2;
    const bool rateUp = isRateUp(pool->id(), [&](int event) {
        return isEventOpen(player, event, call.now) || isEventOpen(player, event, call.now - Grace);
    });
    const Payment payment =
        paymentOf(pool->id(), type == Ten, {free.left(*pool), player.count(pool->TikectId), rateUp});
    // Only a single draw can be free. Ten are paid for even while free ones are left.
    const bool isFree = type == Single && free.left(*pool) > 0;
    // A price without an item can't be paid, so it is refused unless the draw is free.
    if (!isFree && (payment.price.itemId == 0 || player.count(payment.price.itemId) < payment.price.count))
        return Failed;
    // Drawn before anything is taken, so that a pool that yields too few prizes costs her neither
    // a free draw nor money.
    const std::vector<Goods> prizes = drawPrizes(call.world, pool->id(), rateUp, times);
    if (std::ssize(prizes) != times) return Failed;

    if (isFree)
        free.use(*pool, call.now);
    else
        player.change(payment.price.itemId, -payment.price.count, call.now);
    for (const auto& [item, num] : prizes) player.change(item, num, call.now);
    Items tokens;
    // Tokens are given per draw: a TokenNum of 2 makes 2 for a single draw and 2 * Tenfold for the
    // large one.
    if (pool->TokenId != 0 && pool->TokenNum > 0) tokens[pool->TokenId] = pool->TokenNum * times;
    give(player, tokens, call.now);
    countDraws(call, pool->id(), payment.kind, times);

    JsonObject summary;
    summary("ctype", static_cast<int>(payment.kind));
    summary("cvalue", payment.price.count);
    // Read after the free draw was used, so she sees what is left from now on.
    summary("freetime", free.left(*pool));
    summary("cd", free.wait(*pool, call.now));
    summary("items", prizes);
    summary("token", tokens);
    call.reply("summary", summary);
    return Done;
}

void addToSave(Call& call, Save& save) { save("draw_status", statusOf(call)); }

constexpr Endpoint endpoints[] = {
    {"/getdrawstatus", "", getDrawStatus},
    {"/draw", "drawid:i drawtype:i tranid:t", draw},
};

} // namespace

std::vector<Goods> drawPrizes(World& world, int pool, bool rateUp, int times)
{
    std::vector<const DressDrawTemplate*> rows;
    for (const DressDrawTemplate& row : DressDrawTemplate::all()) {
        // Rows with a limitTime join the pool only while its rates are up. Without a positive
        // weight a row can't be drawn at all.
        if (row.dropID != pool || row.weight <= 0 || (row.limitTime && !rateUp)) continue;
        rows.push_back(&row);
    }
    std::vector<Goods> prizes;
    // With no rows there is nothing to pick from, and the result stays empty.
    for (int i = 0; i < times && !rows.empty(); ++i) {
        const DressDrawTemplate* row = *drawByWeight(world, rows, &DressDrawTemplate::weight);
        // The itemID of a Collection is a drop group, from which the item is drawn in a second
        // step. Since the group decides what comes out, draw compares the number of prizes with
        // the number it asked for.
        Items prize;
        if (row->Collection)
            drawFromGroup(world, row->itemID, prize);
        else
            prize[row->itemID] = 1;
        for (const auto& [item, num] : prize) prizes.push_back({item, num});
    }
    return prizes;
}

Feature drawsFeature() { return {.endpoints = endpoints, .save = addToSave, .due = giveBackFreeDraws}; }

} // namespace outside
