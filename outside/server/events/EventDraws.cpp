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

// Draws from the limited lottery, sells its tickets and turns the cells of the lucky boards. Each
// request makes its checks and draws first and changes the player's items only when nothing can
// fail any more. Lottery draws also bring event tokens, whose surplus is turned into gold at once.
// Boards are kept in LuckyBoards, and from the cells that are face up follow the goals still
// missing, the rows that can still be drawn and whether the next board is open.
enum { Done = 0, TooPoor = 1, TakenAlready = 2, Locked = 3, Failed = 9 };

// --- the limited lottery ---

constexpr int GoldForPoint = 30;

// Tokens beyond the last milestone are of no use.
void exchangeSurplus(Call& call, const ActivityTemplate& event)
{
    const auto milestones = event_rules::awardRowsOf(event.id());
    // With 130 tokens and a last milestone at 100, 30 are surplus and bring 900 gold. An event
    // without milestones has no surplus, so its tokens stay.
    const int surplus = milestones.empty() ? 0 : call.player().count(event.TokenType) - milestones.back()->tokenNum;
    if (surplus <= 0) return;
    // Limited before the multiplication, so that the product fits into an int.
    const int gold = std::min(surplus, std::numeric_limits<int>::max() / GoldForPoint) * GoldForPoint;
    call.player().change(event.TokenType, -surplus, call.now);
    call.player().change(Gold, gold, call.now);
    call.reply("point_id", event.TokenType);
    call.reply("point", surplus);
    call.reply("coin_id", int{Gold});
    call.reply("coin_num", gold);
}

int drawLimited(Call& call)
{
    enum { Single = 1, Ten = 2 };
    const ActivityTemplate* event = eventOf(call, {ActivityType::LimitedLottery});
    const DrawTypeTemplate* pool = DrawTypeTemplate::find(LimitedPool);
    // An unknown type passes as a single draw here and is refused by the next check.
    const int type = call.number("type"), times = type == Ten ? Tenfold : 1;
    if (!event || !pool || (type != Single && type != Ten)) return Failed;

    Player& player = call.player();
    const int currency = itemOf(PaidWith{pool->type}, LimitedPool), price = type == Ten ? pool->cost10 : pool->cost1;
    if (player.count(currency) < price) return TooPoor;
    std::vector<Goods> prizes = drawPrizes(call.world, LimitedPool, false, times);
    // Fewer prizes than asked for end the request before she has paid.
    if (std::ssize(prizes) != times) return Failed;
    // Tokens join the prizes, so that the loop below gives them and the answer shows them with the
    // rest.
    if (event->TokenType != 0 && pool->TokenNum > 0) prizes.push_back({event->TokenType, pool->TokenNum * times});

    player.change(currency, -price, call.now);
    for (const auto& [item, num] : prizes) player.change(item, num, call.now);
    call.reply("items_arry", prizes);
    call.reply("costs", Items{{currency, price}});
    // Has to follow the prizes, since the tokens of this draw may be the ones that pass the last
    // milestone.
    exchangeSurplus(call, *event);
    return Done;
}

int buyTickets(Call& call)
{
    Player& player = call.player();
    const LotteryTemplate* ticket = LotteryTemplate::find(call.number("item_id"));
    const int count = call.number("item_num");
    if (!ticket || count < 1 || openEvents(player, ActivityType::LimitedLottery, call.now).empty()) return Failed;
    // In 64 bits, because a large count could overflow an int. Once she is known to have that
    // much, the casts below lose nothing.
    const int64_t price = int64_t{ticket->price} * count;
    if (price > player.count(ticket->currency)) return TooPoor;
    const int limit = ItemTemplate::get(ticket->id()).limit;
    // A limit of 0 means none. What is held is subtracted from the limit instead of added to the
    // count, which avoids an overflow: with a limit of 99 and 95 held, 5 tickets are refused and 4
    // are sold.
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

    // By the id of the board, and within it by the place of the cell.
    std::map<int, Cells> boards;

    static void members(auto& record, auto member) { member("boards", record.boards); }
};

// A copy, and an empty one for a board on which nothing was turned yet.
LuckyBoards::Cells cellsOf(const Player& player, int board)
{
    return engine::valueOr(player.state<LuckyBoards>().boards, board);
}

// A goal is found when any open cell holds its item, whatever row it came from.
std::vector<int> missingGoals(const Player& player, const LatticeTemplat& board)
{
    std::vector<int> goals = goalsOf(board);
    for (const auto& [place, cell] : cellsOf(player, board.id())) std::erase(goals, cell.item);
    return goals;
}

// The board before is the one with the highest lower id in the same event, whatever the order of
// the table. It needs only its goals found, not all its cells turned, and the first board is open
// from the start.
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
    // On a board of 9 with 2 goals missing, 6 open cells leave 3, so any row may come. With 7
    // open, 2 are left for 2 goals, and from then on only goals are drawn.
    const bool needsGoal = std::ssize(goals) >= board.LatticeNum - std::ssize(cells);
    std::vector<const DropTemplate*> rows;
    for (const DropTemplate& row : DropTemplate::all()) {
        if (row.dropID != board.DropId || row.weight <= 0) continue;
        if (needsGoal && std::ranges::count(goals, row.itemID) == 0) continue;
        // A row that lies open on this board is out of the draw, though another row with the same
        // item may still come.
        if (std::ranges::any_of(cells, [&](const auto& cell) { return cell.second.row == row.id(); })) continue;
        rows.push_back(&row);
    }
    // The draw needs at least one row, and rows without weight were left out above.
    return rows.empty() ? nullptr : *drawByWeight(call.world, rows, &DropTemplate::weight);
}

int turnCell(Call& call)
{
    Player& player = call.player();
    const ActivityTemplate* event = eventOf(call, {ActivityType::NineGrid});
    const LatticeTemplat* board = LatticeTemplat::find(call.number("latticedisk"));
    const int place = call.number("latticeid");
    if (!event || !board || board->EventID != event->id() || place < 0 || place >= board->LatticeNum) return Failed;
    if (!isUnlocked(player, *board)) return Locked;
    // A repeated request for the same cell ends here, before it costs tokens.
    if (cellsOf(player, board->id()).contains(place)) return TakenAlready;
    if (player.count(event->TokenType) < board->TokenNum) return TooPoor;
    // Drawn before the payment, so an exhausted group costs her nothing.
    const DropTemplate* prize = drawForCell(call, *board);
    if (!prize) return Failed;

    player.change(event->TokenType, -board->TokenNum, call.now);
    player.change(prize->itemID, prize->itemNum, call.now);
    // The row is stored with the item, because later draws leave out rows and not items.
    player.state<LuckyBoards>().boards[board->id()][place] = {prize->id(), prize->itemID, prize->itemNum};
    call.reply("item", Items{{prize->itemID, prize->itemNum}});
    call.reply("cost", Items{{event->TokenType, board->TokenNum}});
    return Done;
}

void addToSave(Call& call, Save& save)
{
    JsonObject boards;
    for (const auto& [id, cells] : std::as_const(call.player()).state<LuckyBoards>().boards) {
        // By place, each with the one item that was found there; cells still face down don't
        // appear.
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

Feature eventDrawsFeature() { return {.endpoints = endpoints, .save = addToSave}; }

} // namespace outside
