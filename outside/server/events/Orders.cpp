// Limited orders: a few each day, which take clothes, materials and time.
#include "outside/server/events/Orders.h"

#include "config/StoryRules.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/levels/Judge.h"

namespace outside {

namespace {

using namespace story_rules;

// Runs the limited orders: the player holds one at a time, starts it by handing in clothes and
// materials, waits, and claims the reward or gives it up. All of this is kept in her OrderBook,
// where row 0 means no order and finish 0 one that isn't started. Requests reach the book through
// askedBook and bookOf, which first bring it up to date for the event and the day. draw and
// takeNext put the next order in, and takeReadyOrder adds the reward of a finished one to the
// presents when the event is over.
enum { Done = 0, TooPoor = 1, NoMoreToday = 2, TooEarly = 3, Failed = 9 };
// Only for the client: describe works it out from the finish time, and the book doesn't store it.
enum Status { Offered = 0, Running = 1, Finished = 2 };
constexpr int clocksDiffer = 2; // seconds by which a phone may be ahead

// content/server/orders.json
struct Trade {
    int freeADay = 3;
    static void members(auto& trade, auto member) { member("freeADay", trade.freeADay); }
};

// --- which order she holds ---

// Another one than `unlike`, if there is any.
void draw(World& world, OrderBook& book, bool isPaid, int unlike = 0)
{
    // Orders of other events, the one to avoid and those with a negative weight count as 0, so
    // they can't be drawn.
    const auto weightOf = [&](const LimitOrderTemplate& order) {
        const int weight = isPaid ? order.PaidWeight : order.FreeWeight;
        return order.EventID == book.event && order.id() != unlike ? std::max(0, weight) : 0;
    };
    const auto& orders = LimitOrderTemplate::all();
    const auto drawn = drawByWeight(world, orders, weightOf);
    // When the order to avoid is the only one with a weight, it is drawn again after all. The
    // second call has nothing to avoid, so it goes no deeper.
    if (drawn == orders.end() && unlike != 0) return draw(world, book, isPaid);

    // Each draw gets a new number, even when the same row comes again. advanceOrder uses it to
    // tell a request for the present order from one for an earlier order.
    ++book.serial;
    book.row = drawn == orders.end() ? 0 : (*drawn).id();
    book.isPaid = isPaid;
    book.finish = 0;
}

// Free orders go first, and paid ones follow when no free one is to come. With neither, the row
// stays 0 and she holds nothing.
void takeNext(World& world, OrderBook& book)
{
    const int last = std::exchange(book.row, 0);
    book.finish = 0;
    const bool isPaid = book.freeToCome == 0;
    int& toCome = isPaid ? book.paidToCome : book.freeToCome;
    if (toCome == 0) return;
    --toCome;
    draw(world, book, isPaid, last);
}

// As it is today. What she has started or paid for outlasts the day.
OrderBook& bookOf(Call& call, const ActivityTemplate& event)
{
    OrderBook& book = call.player().state<OrderBook>();
    // The serial goes on across events, so a number from an earlier one can't fit an order of this
    // one.
    if (book.event != event.id()) book = {.event = event.id(), .serial = book.serial};
    if (book.row != 0 && !LimitOrderTemplate::find(book.row)) draw(call.world, book, book.isPaid); // a newer table
    // What follows happens once a day, at the first look at the book.
    if (book.day == call.player().day) return book;
    book.day = call.player().day;
    // Set, not added: free orders not taken yesterday lapse. Those in paidToCome are left as they
    // are.
    book.freeToCome = call.content.get<Trade>("orders.json").freeADay;
    book.exchanged = book.bought = 0;
    // With 3 free ones a day, the first is dealt here and 2 are still to come. If she keeps an
    // order from before, all 3 are.
    if (book.finish == 0 && !(book.row != 0 && book.isPaid)) takeNext(call.world, book);
    return book;
}

JsonObject describe(const OrderBook& book, int64_t now)
{
    JsonObject order;
    order("id", book.row != 0 ? book.serial : 0);
    order("task_id", book.row);
    // An order whose finish is exactly now counts as Finished, and its remaining time is 0.
    order("status", int{book.finish == 0 ? Offered : book.finish > now ? Running : Finished});
    order("gcd", std::max<int64_t>(0, book.finish - now));
    order("next", book.freeToCome + book.paidToCome);
    order("refresh_num", book.exchanged);
    order("buy_num", book.bought);
    return order;
}

// --- what an order takes ---

// A parameter or a tag.
bool hasStyle(const DressTemplate& piece, const std::string& style)
{
    // A parameter fits as soon as the piece has any points in it. Other words have to be among the
    // tags, and an empty one fits nothing.
    if (isStyleParameter(style)) return pointsOf(piece, style) > 0;
    return !style.empty() && std::ranges::count(piece.styleRun(), style) > 0;
}

bool fits(int item, const Requirement& requirement)
{
    // Null for items that aren't clothes, which fit no requirement.
    const DressTemplate* piece = DressTemplate::find(item);
    return piece && ItemTemplate::get(item).star >= requirement.star && hasStyle(*piece, requirement.style);
}

// The pieces come in one heap. They can be shared out when there are just enough, and no choice of requirements is the
// only place for more pieces than it asks for.
bool meetsExactly(const Items& clothes, const std::vector<Requirement>& requirements)
{
    // Each bit of choice stands for one requirement, and every combination is tried. The work
    // doubles with each requirement, and the shift needs fewer of them than an unsigned has bits.
    const unsigned all = (1u << requirements.size()) - 1;
    for (unsigned choice = 0; choice <= all; ++choice) {
        int64_t room = 0, confined = 0;
        for (std::size_t i = 0; i < requirements.size(); ++i) room += choice >> i & 1 ? requirements[i].pieces : 0;
        // Confined are the pieces that fit nothing outside the choice. Say A asks for 2 and B for
        // 1: three pieces that fit only A fail at choice A, 3 > 2. Two that fit only A and one
        // that fits both pass: 2 for A, 0 for B, 3 for both.
        for (const auto& [item, count] : clothes) {
            bool fitsElsewhere = false;
            for (std::size_t i = 0; i < requirements.size(); ++i)
                fitsElsewhere |= !(choice >> i & 1) && fits(item, requirements[i]);
            confined += fitsElsewhere ? 0 : count;
        }
        // The empty choice has no room, so a single piece that fits nowhere fails there. For the
        // full choice the numbers have to be equal, which refuses too few pieces; without
        // requirements, only an empty heap passes.
        if (confined > room || (choice == all && confined != room)) return false;
    }
    return true;
}

int start(Call& call, OrderBook& book, const LimitOrderTemplate& order)
{
    const auto clothes = call.get<Items>("cloth");
    // A negative count would turn the removal below into a gift.
    const auto isAllowed = [](const auto& piece) { return piece.second > 0 && !isIgnoreItem(piece.first); };
    if (book.finish != 0 || !std::ranges::all_of(clothes, isAllowed) || !meetsExactly(clothes, requirementsOf(order)))
        return Failed;
    const Items materials = sumOf(materialsOf(order));
    // Clothes and materials are put together before counting, so an item in both is checked
    // against the sum.
    Items price = clothes;
    add(price, materials);
    Player& player = call.player();
    if (std::ranges::any_of(price, [&](const auto& item) { return player.count(item.first) < item.second; }))
        return TooPoor;

    // Only reached when she has enough of everything, so nothing is taken for an order that can't
    // start.
    for (const auto& [item, count] : price) player.change(item, -count, call.now);
    // Time is in minutes: 90 gives 5400 seconds.
    book.finish = call.now + order.Time * 60LL;
    call.reply("cost", materials);
    return Done;
}

int claim(Call& call, OrderBook& book, const LimitOrderTemplate& order)
{
    // With a finish of 1000, a claim is accepted from 998 on.
    if (book.finish == 0 || book.finish > call.now + clocksDiffer) return TooEarly;
    const Items rewards = sumOf(rewardsOf(order));
    grant(call, rewards);
    takeNext(call.world, book);
    return Done;
}

// Only for an order that was started; one that wasn't is changed by exchangeOrder. The clothes and
// materials handed in aren't given back.
int abandon(Call& call, OrderBook& book)
{
    if (book.finish == 0) return Failed;
    takeNext(call.world, book);
    return Done;
}

// --- requests ---

OrderBook* askedBook(Call& call)
{
    const ActivityTemplate* event = eventOf(call, {ActivityType::LimitedOrders});
    return event ? &bookOf(call, *event) : nullptr;
}

int answerWith(Call& call, const OrderBook& book)
{
    call.reply("limit_order_info", describe(book, call.now));
    return Done;
}

int getOrder(Call& call)
{
    const OrderBook* book = askedBook(call);
    return book ? answerWith(call, *book) : Failed;
}

int advanceOrder(Call& call)
{
    enum Step { Start = 1, Claim = 2, Abandon = 3 };
    OrderBook* book = askedBook(call);
    const LimitOrderTemplate* order = book ? LimitOrderTemplate::find(book->row) : nullptr;
    // A claim that is sent twice fails here, as the first has already put another order, or none,
    // in its place.
    if (!order || call.number("oid") != book->serial) return Failed;
    const int step = call.number("status");
    const int result = step == Start     ? start(call, *book, *order)
                       : step == Claim   ? claim(call, *book, *order)
                       : step == Abandon ? abandon(call, *book)
                                         : Failed;
    // After a claim or giving up, the answer already describes the next order.
    return result == Done ? answerWith(call, *book) : result;
}

int exchangeOrder(Call& call)
{
    OrderBook* book = askedBook(call);
    if (!book || book->finish != 0) return Failed;
    const int price = orderPrice(ForAnotherOrder, book->exchanged);
    if (!call.player().pay(Diamonds, price, call.now)) return TooPoor;
    ++book->exchanged;
    // The new order counts as paid, so it is drawn by PaidWeight and outlasts the day. It uses up
    // none of those to come, and also works when she holds no order.
    draw(call.world, *book, true, book->row);
    JsonObject order = describe(*book, call.now);
    order("diamond", price);
    call.reply("limit_order_info", order);
    return Done;
}

int buyOrders(Call& call)
{
    OrderBook* book = askedBook(call);
    const int number = call.number("num");
    if (!book || number < 1) return Failed;
    // Subtracting on this side keeps a huge number from overflowing the sum.
    if (number > ordersForSale() - book->bought) return NoMoreToday;
    int price = 0;
    // Each one has the price of its own place in the day: with 2 bought, 3 more cost the prices at
    // 2, 3 and 4.
    for (int i = 0; i < number; ++i) price += orderPrice(ForMoreOrders, book->bought + i);
    if (!call.player().pay(Diamonds, price, call.now)) return TooPoor;
    book->bought += number;
    book->paidToCome += number;
    // Without an order at hand nothing else would bring up the first of the new ones, since
    // takeNext otherwise follows a claim, giving up or a new day.
    if (book->row == 0) takeNext(call.world, *book);
    call.reply("cost", Items{{Diamonds, price}});
    return answerWith(call, *book);
}

void addToSave(Call& call, Save& save)
{
    const ActivityTemplate* event = runningEvent(call, ActivityType::LimitedOrders);
    // Going through bookOf means that this may deal the day's first order.
    if (event) save("limit_order_info", describe(bookOf(call, *event), call.now));
}

// Only one that was ready in time: before she starts another, she is told that it won't be paid.
void takeReadyOrder(Call& call, const ActivityTemplate& event, Items& presents)
{
    const OrderBook& held = std::as_const(call.player()).state<OrderBook>();
    // OpenTime is in hours: 48 gives 172800 seconds after her own start of the event.
    const int64_t end = startOfEvent(call.player(), event.id()) + event.OpenTime * int64_t{3600};
    const LimitOrderTemplate* order = LimitOrderTemplate::find(held.row);
    if (held.event != event.id() || !order || held.finish == 0 || held.finish > end) return;
    add(presents, sumOf(rewardsOf(*order)));
    // Takes the finished order out of the book, so that its reward can't be added a second time.
    takeNext(call.world, call.player().state<OrderBook>());
}

constexpr Endpoint endpoints[] = {
    {"/getOrder", "activity_id:i", getOrder},
    {"/receiveOrder", "activity_id:i oid:i status:i cloth:{}? tranid:t", advanceOrder},
    {"/obtainOrder", "activity_id:i tranid:t", exchangeOrder},
    {"/purchaseOrder", "activity_id:i num:i tranid:t", buyOrders},
};

} // namespace

Feature ordersFeature() { return {.endpoints = endpoints, .save = addToSave, .eventOver = takeReadyOrder}; }

} // namespace outside
