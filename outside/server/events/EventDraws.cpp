// The events of chance: the limited lottery with its tickets, and the lucky boards.
#include "config/DrawRules.h"
#include "config/EventRules.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Lookup.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/events/Events.h"
#include "outside/server/shops/Draws.h"

#include <algorithm>
#include <limits>

namespace outside {

namespace {

using namespace draw_rules;

enum { Done = 0, TooPoor = 1, TakenAlready = 2, Locked = 3, Failed = 9 };

// --- the limited lottery ---

ItemCount priceOf(int times)
{
    const DrawTypeTemplate& pool = DrawTypeTemplate::get(LimitedPool);
    return {itemOf(PaidWith{pool.type}, LimitedPool), times == Tenfold ? pool.cost10 : pool.cost1};
}

// Takes the price. The prizes, and with them the event's tokens, are for the caller to give.
std::vector<Goods> payAndDraw(Call& call, const ActivityTemplate& event, int times)
{
    std::vector<Goods> prizes = drawPrizes(call.world, LimitedPool, false, times);
    if (std::ssize(prizes) != times) return {};
    const int tokens = DrawTypeTemplate::get(LimitedPool).TokenNum * times;
    if (event.TokenType != 0 && tokens > 0) prizes.push_back({event.TokenType, tokens});
    call.player().change(priceOf(times).itemId, -priceOf(times).count, call.now);
    return prizes;
}

// Tokens beyond the last milestone are of no use: they are taken for gold, which is for the caller to give.
struct Surplus {
    int tokens = 0, gold = 0;
};
Surplus takeSurplus(Call& call, const ActivityTemplate& event)
{
    constexpr int goldForToken = 30;
    const auto milestones = event_rules::awardRowsOf(event.id());
    const int tokens = milestones.empty() ? 0 : call.player().count(event.TokenType) - milestones.back()->tokenNum;
    if (tokens <= 0) return {};
    call.player().change(event.TokenType, -tokens, call.now);
    return {tokens, std::min(tokens, std::numeric_limits<int>::max() / goldForToken) * goldForToken};
}

int drawLimited(Call& call)
{
    enum { Single = 1, Ten = 2 };
    const ActivityTemplate* event = eventOf(call, {ActivityType::LimitedLottery});
    const int type = call.number("type"), times = type == Ten ? Tenfold : 1;
    if (!event || !DrawTypeTemplate::find(LimitedPool) || (type != Single && type != Ten)) return Failed;

    Player& player = call.player();
    const ItemCount price = priceOf(times);
    if (player.count(price.itemId) < price.count) return TooPoor;
    const std::vector<Goods> prizes = payAndDraw(call, *event, times);
    if (prizes.empty()) return Failed;
    for (const auto& [item, num] : prizes) player.change(item, num, call.now);
    call.reply("items_arry", prizes);
    call.reply("costs", Items{{price.itemId, price.count}});

    const Surplus surplus = takeSurplus(call, *event);
    if (surplus.tokens == 0) return Done;
    player.change(Gold, surplus.gold, call.now);
    call.reply("point_id", event->TokenType);
    call.reply("point", surplus.tokens);
    call.reply("coin_id", int{Gold});
    call.reply("coin_num", surplus.gold);
    return Done;
}

// False when the tickets don't pay for it.
bool drawIntoLetter(Call& call, const ActivityTemplate& event, int times, Items& presents)
{
    const ItemCount price = priceOf(times);
    if (price.count <= 0 || call.player().count(price.itemId) < price.count) return false;
    const std::vector<Goods> prizes = payAndDraw(call, event, times);
    if (prizes.empty()) return false;
    for (const auto& [item, num] : prizes) {
        if (item == event.TokenType)
            call.player().change(item, num, call.now); // they may reach a milestone
        else
            presents[item] += num;
    }
    if (const int gold = takeSurplus(call, event).gold) presents[Gold] += gold;
    return true;
}

// Draws for her with the tickets that are left, unless another lottery takes them.
void useUpTickets(Call& call, const ActivityTemplate& event, Items& presents)
{
    if (ActivityType{event.ActivityType} != ActivityType::LimitedLottery ||
        PaidWith{DrawTypeTemplate::get(LimitedPool).type} != PaidWith::Cards ||
        comesLater(call, ActivityType::LimitedLottery))
        return;
    for (const int times : {Tenfold, 1})
        while (drawIntoLetter(call, event, times, presents)) continue;
}

int buyTickets(Call& call)
{
    Player& player = call.player();
    const LotteryTemplate* ticket = LotteryTemplate::find(call.number("item_id"));
    const int count = call.number("item_num");
    if (!ticket || count < 1 || openEvents(player, ActivityType::LimitedLottery, call.now).empty()) return Failed;
    const int64_t price = int64_t{ticket->price} * count;
    if (price > player.count(ticket->currency)) return TooPoor;
    const int limit = ItemTemplate::get(ticket->id()).limit;
    if (count > (limit > 0 ? limit : std::numeric_limits<int>::max()) - player.count(ticket->id())) return Failed;

    player.change(ticket->currency, -static_cast<int>(price), call.now);
    player.change(ticket->id(), count, call.now);
    call.reply("costs", Items{{ticket->currency, static_cast<int>(price)}});
    return Done;
}

// --- the lucky boards ---

struct LuckyBoards {
    static constexpr auto word = "luckyBoards";

    struct Cell {
        int row = 0; // of DropTemplate: each comes up once on a board
        int item = 0, num = 0;
        static void members(auto& cell, auto member)
        {
            member("row", cell.row), member("item", cell.item), member("num", cell.num);
        }
    };
    using Cells = std::map<int, Cell>; // those that are face up

    std::map<int, Cells> boards;

    static void members(auto& record, auto member) { member("boards", record.boards); }
};

LuckyBoards::Cells cellsOf(const Player& player, int board)
{
    return engine::valueOr(player.state<LuckyBoards>().boards, board);
}

std::vector<int> missingGoals(const Player& player, const LatticeTemplat& board)
{
    std::vector<int> goals = goalsOf(board);
    for (const auto& [place, cell] : cellsOf(player, board.id())) std::erase(goals, cell.item);
    return goals;
}

bool isUnlocked(const Player& player, const LatticeTemplat& board)
{
    const LatticeTemplat* before = nullptr;
    for (const LatticeTemplat& other : LatticeTemplat::all())
        if (other.EventID == board.EventID && other.id() < board.id() && (!before || other.id() > before->id()))
            before = &other;
    return !before || missingGoals(player, *before).empty();
}

// Null when the board's group is used up. The last cells are kept for the goals that are still missing.
const DropTemplate* drawForCell(Call& call, const LatticeTemplat& board)
{
    const LuckyBoards::Cells cells = cellsOf(call.player(), board.id());
    const std::vector<int> goals = missingGoals(call.player(), board);
    const bool needsGoal = std::ssize(goals) >= board.LatticeNum - std::ssize(cells);
    std::vector<const DropTemplate*> rows;
    for (const DropTemplate& row : DropTemplate::all()) {
        if (row.dropID != board.DropId || row.weight <= 0) continue;
        if (needsGoal && std::ranges::count(goals, row.itemID) == 0) continue;
        if (std::ranges::any_of(cells, [&](const auto& cell) { return cell.second.row == row.id(); })) continue;
        rows.push_back(&row);
    }
    return rows.empty() ? nullptr : *drawByWeight(call.world, rows, &DropTemplate::weight);
}

// Takes the price. What lies there is for the caller to give; null when she can't pay or nothing is left.
const DropTemplate* turn(Call& call, const ActivityTemplate& event, const LatticeTemplat& board, int place)
{
    Player& player = call.player();
    if (player.count(event.TokenType) < board.TokenNum) return nullptr;
    const DropTemplate* prize = drawForCell(call, board);
    if (!prize) return nullptr;
    player.change(event.TokenType, -board.TokenNum, call.now);
    player.state<LuckyBoards>().boards[board.id()][place] = {prize->id(), prize->itemID, prize->itemNum};
    return prize;
}

int turnCell(Call& call)
{
    Player& player = call.player();
    const ActivityTemplate* event = eventOf(call, {ActivityType::NineGrid});
    const LatticeTemplat* board = LatticeTemplat::find(call.number("latticedisk"));
    const int place = call.number("latticeid");
    if (!event || !board || board->EventID != event->id() || place < 0 || place >= board->LatticeNum) return Failed;
    if (!isUnlocked(player, *board)) return Locked;
    if (cellsOf(player, board->id()).contains(place)) return TakenAlready;
    if (player.count(event->TokenType) < board->TokenNum) return TooPoor;
    const DropTemplate* prize = turn(call, *event, *board, place);
    if (!prize) return Failed;

    player.change(prize->itemID, prize->itemNum, call.now);
    call.reply("item", Items{{prize->itemID, prize->itemNum}});
    call.reply("cost", Items{{event->TokenType, board->TokenNum}});
    return Done;
}

// Turns cells for her with the tokens that are left, unless another event takes them.
void useUpTokens(Call& call, const ActivityTemplate& event, Items& presents)
{
    if (ActivityType{event.ActivityType} != ActivityType::NineGrid || takesTokensLater(call, event.TokenType)) return;
    for (const LatticeTemplat& board : LatticeTemplat::all()) {
        if (board.EventID != event.id() || !isUnlocked(call.player(), board)) continue;
        for (int place = 0; place < board.LatticeNum; ++place)
            if (!cellsOf(call.player(), board.id()).contains(place))
                if (const DropTemplate* prize = turn(call, event, board, place))
                    presents[prize->itemID] += prize->itemNum;
    }
}

void useUp(Call& call, const ActivityTemplate& event, Items& presents)
{
    useUpTickets(call, event, presents);
    useUpTokens(call, event, presents);
}

void addToSave(Call& call, Save& save)
{
    JsonObject boards;
    for (const auto& [id, cells] : std::as_const(call.player()).state<LuckyBoards>().boards) {
        std::map<int, Items> found;
        for (const auto& [place, cell] : cells) found[place] = {{cell.item, cell.num}};
        JsonObject board;
        board("cells", found);
        boards(std::to_string(id), board);
    }
    save("lattice_drop_info", boards);
}

constexpr Endpoint endpoints[] = {
    {"/timelimitdrawactivity", "activity_id:i type:i tranid:t", drawLimited},
    {"/buytoken", "item_id:i item_num:i tranid:t", buyTickets},
    {"/lattice", "activity_id:i latticedisk:i latticeid:i tranid:t", turnCell},
};

} // namespace

Feature eventDrawsFeature() { return {.endpoints = endpoints, .save = addToSave, .eventOver = useUp}; }

} // namespace outside
