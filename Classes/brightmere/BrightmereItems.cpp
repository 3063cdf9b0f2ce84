/*
 * Builds the events for things gained and spent, from two tables. One gives the names of the
 * actions for currencies, tokens and the like; the other turns a source into the number used for
 * that kind of thing. A gain needs both, and its kind decides which parameters follow; spending
 * needs only the first and shortens its destination instead. Nothing is sent from here: the
 * callers get the events and pass them on.
 */
#include "Classes/brightmere/BrightmereHelper.h"

#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "engine/core/Lookup.h"

using namespace engine;

// Events for what the player gains and spends.
namespace {

using namespace ItemId;
constexpr int RedFlower = 1200001, GoldenFlower = 1200002;

// Both ends belong to the range, so a single id is written with itself as first and last.
struct Range {
    int first, last;
    bool has(int itemId) const { return itemId >= first && itemId <= last; }
};
constexpr Range Tokens{50100, 50299};
constexpr Range Clothes{310000, 999999};

struct Resource {
    Range ids;
    const char *gained, *spent;
    // False keeps a name out of getConsumptionEventName alone; genConsumptionEvent still uses it.
    bool spendingIsNamed = true; // for getConsumptionEventName
};
// The first matching row wins, so ranges should not overlap. Tokens is the only row for more than
// one id, which is why its events must name the id as well.
constexpr Resource resources[] = {
    {{Gold, Gold}, "gotCoin", "useCoin"},
    {{Diamonds, Diamonds}, "gotDiamond", "useDiamond"},
    {{Crowns, Crowns}, "gotCrown", "useCrown"},
    {{Trophies, Trophies}, "gotTrophy", "useTrophy"},
    {{HeartValue, HeartValue}, "gotHeart", "useHeart"},
    {Tokens, "gotToken", "useToken"},
    {{RedFlower, RedFlower}, "gotredflower", "useredflower", false},
    {{GoldenFlower, GoldenFlower}, "gotgoldenflower", "usegoldenflower", false},
    {{ContestTickets, ContestTickets}, "gotTicket", "useTicket"},
};

const Resource* resourceOf(int itemId)
{
    const auto found = std::ranges::find_if(resources, [=](const Resource& r) { return r.ids.has(itemId); });
    return found == std::end(resources) ? nullptr : &*found;
}

// The partner's numbers for a source, a column for each kind of thing. 0: the source goes out as it is.
enum Column {
    ForGold,
    ForDiamonds,
    ForStamina,
    ForTrophies,
    ForCrowns,
    ForTickets,
    ForHearts,
    ForClothes,
    ForFlowers,
    ForItems
};
// Numbers left out at the end of a row would become 0, which means that the source is sent
// unchanged.
struct SourceRow {
    int source;
    int numbers[10];
};
// clang-format off
constexpr SourceRow sources[] = {
    //       gold dia sta tro cro tic hea clo flo items
    {100,    { 1,  1,  2,  0,  0,  1,  0,  0,  1,  0}},
    {150,    {15, 13, 10,  6,  4,  5,  0, 18,  1,  8}},
    {200,    {10,  0,  0,  0,  0,  0,  0,  0,  0,  0}},
    {300,    {16, 14, 11,  0,  0,  6,  0,  0,  0, 12}},
    {400,    {17, 15, 12,  0,  0,  7,  6, 19,  0,  9}},
    {401,    { 0,  0,  0,  0,  0,  0,  0, 23,  0,  0}},
    {1100,   {13,  0,  0,  0,  0,  0,  0,  4,  0,  2}},
    {1200,   { 2,  2,  3,  0,  0,  0,  0,  3,  0,  1}},
    {2100,   { 0,  0,  0,  0,  0,  0,  0,  2,  0,  0}},
    {2200,   { 0,  0,  0,  0,  0,  0,  0,  1,  0,  0}},
    {2300,   { 0,  0,  0,  0,  0,  0,  0, 12,  0,  0}},
    {2400,   { 0,  0,  0,  0,  0,  0,  0,  0,  0,  7}},
    {2500,   { 0,  0,  0,  0,  0,  0,  0, 20,  0,  0}},
    {2600,   { 0,  0,  0,  0,  0,  0,  0, 22,  0,  0}},
    {2700,   { 0,  0,  0,  0,  0,  0,  0, 21,  0,  0}},
    {3000,   { 0,  0,  0,  0,  0,  0,  0, 14,  0,  0}},
    {3100,   { 7,  7,  0,  0,  0,  0,  0, 13,  0,  5}},
    {3200,   { 0,  0,  0,  0,  0,  0,  0, 15,  0,  0}},
    {4100,   { 0,  0,  0,  0,  0,  0,  0, 10,  0,  4}},
    {4200,   { 0,  0,  0,  0,  1,  0,  0, 11,  0,  0}},
    {5100,   { 3,  3,  4,  1,  0,  0,  0,  0,  0, 14}},
    {5200,   { 4,  4,  5,  5,  0,  0,  0,  6,  0,  0}},
    {5300,   { 5,  5,  6,  3,  0,  0,  0,  5,  0,  3}},
    {5400,   { 6,  6,  7,  0,  0,  0,  0,  7,  0,  0}},
    {5500,   { 9,  9,  0,  0,  0,  0,  0,  0,  0,  0}},
    {5600,   {18, 16, 13,  7,  0,  0,  0, 24,  0, 15}},
    {6100,   { 8,  8,  0,  2,  0,  0,  0, 16,  0, 11}},
    {6200,   {12,  0,  0,  0,  0,  2,  0,  0,  0,  0}},
    {6300,   {12,  0,  0,  0,  0,  3,  0,  0,  0,  0}},
    {7000,   {11, 11,  0,  0,  0,  0,  0,  0,  0,  0}},
    {8000,   {14, 12,  9,  4,  3,  4,  5, 17,  2,  6}},
    {9000,   { 0,  0,  8,  0,  0,  0,  0,  0,  0,  0}},
    {12000,  { 0,  0,  0,  0,  0,  0,  1,  0,  0,  0}},
    {12001,  { 0,  0,  0,  0,  0,  0,  2,  0,  0,  0}},
    {12002,  { 0,  0,  0,  0,  0,  0,  3,  0,  0,  0}},
    {12003,  { 0,  0,  0,  0,  0,  0,  4,  0,  2,  0}},
    {12004,  {20, 18,  0,  0,  0,  0,  0,  0,  0, 18}},
    {12005,  {19, 17,  0,  0,  0,  0,  0,  0,  0, 17}},
    {12006,  {21, 19,  0,  0,  0,  0,  0,  0,  0, 19}},
    {100000, { 0,  0,  1,  0,  0,  0,  0,  0,  0,  0}},
    {110000, { 0, 10,  0,  0,  0,  0,  0,  0,  0,  0}},
    {120000, { 0,  0,  0,  0,  2,  0,  0,  0,  0,  0}},
    {130000, { 0, 20,  0,  0,  0,  0,  0, 25,  0,  0}},
};
// clang-format on

Column columnOf(int itemId)
{
    switch (itemId) {
    case Gold:
        return ForGold;
    case Diamonds:
        return ForDiamonds;
    case Stamina:
        return ForStamina;
    case Crowns:
        return ForCrowns;
    case Trophies:
        return ForTrophies;
    case HeartValue:
        return ForHearts;
    case ContestTickets:
        return ForTickets;
    case RedFlower:
    case GoldenFlower:
        return ForFlowers;
    default:
        return itemId >= Clothes.first && itemId <= Clothes.last + 1 ? ForClothes : ForItems;
    }
}

// Gold from Mail (8000) gives 14. Stamina from ContestResult (6100) finds a 0 and goes out as
// 6100. LimitedTask (12008) has no row and goes out as 12008 for whatever is gained.
int itemSource(int itemId, BrightmereSource source)
{
    const int asked = static_cast<int>(source);
    const auto row = std::ranges::find(sources, asked, &SourceRow::source);
    const int number = row == std::end(sources) ? 0 : row->numbers[columnOf(itemId)];
    return number ? number : asked;
}

// Drops the leading part of large numbers: 12003 becomes 2003 and 3105 becomes 105. It is done
// once, so 2003 is not shortened further. Numbers up to 1000, and 10000 itself, stay as they are.
int folded(int destination)
{
    if (destination > 10000) return destination % 10000;
    return destination > 1000 && destination < 10000 ? destination % 1000 : destination;
}

} // namespace

BrightmereEvent BrightmereHelper::genSingleRewardItemEvent(int itemId, int count, BrightmereSource source, int extra)
{
    const GameQuestions& game = GameQuestions::get();
    const int number = itemSource(itemId, source);
    if (itemId == Stamina) return BrightmereEvent("gotEnergy", {count, number});
    // Clothes are told by id, with the id's leading digits first: 310005 gives 31. Neither the
    // count nor `extra` is sent for them, but a 1 marks the first of its kind.
    if (Clothes.has(itemId))
        return BrightmereEvent("gotClothing", {itemId / 10000, itemId, number, game.isFirstOfItsKind(itemId) ? 1 : 0});
    const Resource* resource = resourceOf(itemId);
    // Things without a row share one action, so the id has to tell them apart.
    if (!resource) return BrightmereEvent("gotItem", {count, itemId, number});

    BrightmereEvent event(resource->gained, {count, number});
    // Stands before the amount owned, so for tokens the amount and `extra` move one place back.
    if (Tokens.has(itemId)) event.addParam(itemId);
    // Read as the event is made: whether the gain is already in it depends on whether the caller
    // has added it before.
    event.addParam(owned(itemId));
    event.addParam(extra);
    return event;
}

std::vector<BrightmereEvent> BrightmereHelper::genRewardItemEvents(const std::vector<ItemCount>& items,
                                                                   BrightmereSource source, int extra)
{
    std::vector<BrightmereEvent> events;
    // One event for each entry, in the given order and with the same `extra`. An empty list gives
    // no events, and trackEvent then sends no request.
    for (const auto& [itemId, count] : items) events.push_back(genSingleRewardItemEvent(itemId, count, source, extra));
    return events;
}

BrightmereEvent BrightmereHelper::genConsumptionEvent(int itemId, int count, int destination, int extra)
{
    const Resource* resource = resourceOf(itemId);
    // The id goes along for currencies too, although their action names them already, so the
    // places are the same for whatever is spent.
    return BrightmereEvent(resource ? resource->spent : "useItem", {count, folded(destination), extra, itemId});
}

std::string BrightmereHelper::getConsumptionEventName(int itemId)
{
    const Resource* resource = resourceOf(itemId);
    // "" covers both an id without a row and one whose name is held back, such as the flowers.
    return resource && resource->spendingIsNamed ? resource->spent : "";
}

std::string BrightmereHelper::getShareSource(GameNumber scene)
{
    static const std::map<int, std::string> places = {{3, "2"}, {5, "5"}, {11, "1"}, {13, "7"}, {21, "4"}, {23, "6"}};
    // Scenes that are not listed share the answer "0".
    return valueOr(places, static_cast<int>(scene), "0");
}
