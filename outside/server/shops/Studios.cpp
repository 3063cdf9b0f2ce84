// The four studios: designing, dyeing, exchanging and upgrading clothes.
#include "config/tables/Studios.h"
#include "config/StudioRules.h"
#include "config/tables/Draws.h"
#include "config/tables/Items.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/events/EventDesigns.h"

#include <algorithm>
#include <limits>

namespace outside {

namespace {

using namespace studio_rules;

enum { Done = 0, TooFew = 1, AtLimit = 2, Locked = 3, Failed = 9 };
enum Studio { Design = 1, Exchange = 7, Dyeing = 8, Upgrade = 20 }; // keys of FunctionTemplate

// What the guides show the studios with.
constexpr int guideRecipe = 1320019, guideColor = 385001, guideChest = 2;

struct StudioRecord {
    static constexpr auto word = "studios";

    std::set<int> usedRecipes;
    bool hadFreeDesign = false, hadFreeDye = false, hadFreeExchange = false;

    static void members(auto& record, auto member)
    {
        member("usedRecipes", record.usedRecipes), member("hadFreeDesign", record.hadFreeDesign);
        member("hadFreeDye", record.hadFreeDye), member("hadFreeExchange", record.hadFreeExchange);
    }
};

// --- taking and giving ---

// An item may stand in a row twice, and a sum may be more than an int holds.
using Bill = std::map<int, int64_t>;

Bill billOf(const std::vector<ItemCount>& items, int times = 1)
{
    Bill bill;
    for (const auto& [item, count] : items) bill[item] += int64_t{count} * times;
    std::erase_if(bill, [](const auto& line) { return line.second <= 0; });
    return bill;
}

// All of the bill for so many of the result, or nothing.
int trade(Call& call, const Bill& bill, int result, int pieces = 1)
{
    Player& player = call.player();
    if (!isShown(result, call.now)) return Failed;
    const int limit = ItemTemplate::get(result).limit;
    if (pieces > (limit > 0 ? limit : std::numeric_limits<int>::max()) - player.count(result)) return AtLimit;
    for (const auto& [item, count] : bill)
        if (player.count(item) < count) return TooFew;
    for (const auto& [item, count] : bill) player.change(item, -static_cast<int>(count), call.now);
    player.change(result, pieces, call.now);
    return Done;
}

// What tasks may ask of a new piece: the given traits, its item type and its styles.
engine::ValueList detailsOf(int piece, engine::ValueList traits)
{
    traits.emplace_back(piece / 10000);
    for (const std::string_view style : DressTemplate::get(piece).styleRun())
        if (!style.empty()) traits.emplace_back(std::string(style));
    return traits;
}

// --- designing ---

engine::ValueList parametersOf(const DressTemplate& piece)
{
    engine::ValueList codes;
    char pair = 'A';
    for (const int first : {piece.paraA1, piece.paraB1, piece.paraC1, piece.paraD1, piece.paraE1})
        codes.emplace_back(std::string{pair++, first >= 1 ? '1' : '2'});
    return codes;
}

int design(Call& call, const DesignStudioTemplate& recipe, const Bill& bill)
{
    if (!isShown(recipe.id(), call.now)) return Failed;
    if (const int refusal = trade(call, bill, recipe.outcome)) return refusal;
    call.player().state<StudioRecord>().usedRecipes.insert(recipe.id());
    countForDesignEvents(call, recipe.id());
    count(call, Task::Designed, 1, detailsOf(recipe.outcome, parametersOf(DressTemplate::get(recipe.outcome))));
    call.reply("item", recipe.outcome);
    return Done;
}

// Also before the studio's door on the map opens: events have recipes to make for beginners, too.
int makeItem(Call& call)
{
    const auto* recipe = DesignStudioTemplate::find(call.number("design"));
    if (!recipe || !call.player().owns(recipe->id())) return Failed;
    std::vector<ItemCount> costs = materialsOf(*recipe);
    costs.push_back({Gold, recipe->cost});
    return design(call, *recipe, billOf(costs));
}

// Materials go as far as they are there. One that she never had stays untouched, or it would read as once owned.
int makeFreeItem(Call& call)
{
    Player& player = call.player();
    if (!isFunctionUnlocked(player, Design)) return Locked;
    const auto* recipe = DesignStudioTemplate::find(call.number("design"));
    if (!recipe || recipe->id() != guideRecipe || player.state<StudioRecord>().hadFreeDesign) return Failed;
    Bill bill;
    for (const auto& [item, count] : billOf(materialsOf(*recipe)))
        if (player.owns(item)) bill[item] = std::min<int64_t>(count, player.count(item));
    const int code = design(call, *recipe, bill);
    if (code == Done) player.state<StudioRecord>().hadFreeDesign = true;
    return code;
}

// --- dyeing ---

int dyeForGuide(Call& call, int target)
{
    bool& hadIt = call.player().state<StudioRecord>().hadFreeDye;
    if (hadIt || target != guideColor) return Failed;
    if (const int refusal = trade(call, {}, target)) return refusal;
    hadIt = true;
    count(call, Task::Dyed);
    return Done;
}

int dye(Call& call)
{
    const Player& player = call.player();
    if (!isFunctionUnlocked(player, Dyeing)) return Locked;
    const int targetId = call.number("nitem"), sourceId = call.number("oitem");
    if (sourceId == ForFree) return dyeForGuide(call, targetId);

    const DyeingTemplate *target = DyeingTemplate::find(targetId), *source = DyeingTemplate::find(sourceId);
    if (!target || !source || target == source || target->groupId != source->groupId) return Failed;
    const auto isOpen = [&](int event) { return isEventOpen(player, event, call.now); };
    const auto wasOwned = [&](int item) { return player.items.contains(item); };
    if (isLockedForDyeing(undyedOf(*target), isOpen, wasOwned)) return Locked;

    std::vector<ItemCount> costs = materialsOf(*target);
    costs.push_back({sourceId, 1});
    if (const int refusal = trade(call, billOf(costs), targetId)) return refusal;
    engine::ValueList colors;
    for (const std::string_view color : DressTemplate::get(targetId).colorRun())
        if (!color.empty()) colors.emplace_back(std::string(color));
    count(call, Task::Dyed, 1, detailsOf(targetId, colors));
    return Done;
}

// --- exchanging ---

int packageOf(World& world, const SyntheticDrawTemplate& chest)
{
    const int place = world.draw(chest.drop1rate + chest.drop2rate + chest.drop3rate);
    if (place < chest.drop1rate) return chest.drop1id;
    return place < chest.drop1rate + chest.drop2rate ? chest.drop2id : chest.drop3id;
}

// The prize may be at its limit: she has had her draw all the same.
int drawFor(Call& call, const Items& pieces, int package)
{
    Items prize;
    drawFromGroup(call.world, package, prize, &call.player());
    if (prize.empty() || !isShown(prize.begin()->first, call.now)) return Failed;
    for (const auto& [piece, count] : pieces) call.player().change(piece, -count, call.now);
    give(call.player(), prize, call.now);
    count(call, Task::SynthesisDraw);
    call.reply("items", listOf(prize));
    return Done;
}

int exchangeForGuide(Call& call)
{
    if (call.player().state<StudioRecord>().hadFreeExchange) return Failed;
    const int code = drawFor(call, {}, SyntheticDrawTemplate::get(guideChest).dropfirst);
    if (code == Done) call.player().state<StudioRecord>().hadFreeExchange = true;
    return code;
}

int exchange(Call& call)
{
    if (!isFunctionUnlocked(call.player(), Exchange)) return Locked;
    if (call.number("sdid") == ForFree) return exchangeForGuide(call);
    const auto* chest = SyntheticDrawTemplate::find(call.number("sdid"));
    const auto offered = call.get<std::vector<int>>("items");
    if (!chest || offered.size() != ExchangeSlots) return Failed;
    if (chest->Lock == "TRUE") return Locked;

    Items pieces;
    for (const int piece : offered) ++pieces[piece];
    for (const auto& [piece, count] : pieces) {
        if (!isClothing(piece) || ItemTemplate::get(piece).star != chest->star) return Failed;
        if (call.player().count(piece) <= count) return TooFew;
    }
    return drawFor(call, pieces, packageOf(call.world, *chest));
}

// --- upgrading ---

int upgrade(Call& call)
{
    if (!isFunctionUnlocked(call.player(), Upgrade)) return Locked;
    const auto* row = UpdateTemplate::find(call.number("item_id"));
    const int times = call.number("num");
    if (!row || times < 1) return Failed;
    if (!hasCome(row->StartTime, call.now - 1)) return Failed; // as in the studio: only after that second
    const Bill bill = billOf(costsOf(*row), times);
    if (const int refusal = trade(call, bill, row->upid, times)) return refusal;
    call.reply("reward", Items{{row->upid, times}});
    call.reply("consume", bill);
    return Done;
}

void addToSave(Call& call, Save& save) { save("design_used", call.player().state<StudioRecord>().usedRecipes); }

constexpr Endpoint endpoints[] = {
    {"/makeitem", "design:i tranid:t", makeItem},
    {"/makefreeitem", "design:i tranid:t", makeFreeItem},
    {"/dye", "nitem:i oitem:i tranid:t", dye},
    {"/syndraw", "sdid:i items:[] tranid:t", exchange},
    {"/dressUpgrade", "item_id:i num:i tranid:t", upgrade},
};

} // namespace

Feature studiosFeature() { return {.endpoints = endpoints, .save = addToSave}; }

} // namespace outside
