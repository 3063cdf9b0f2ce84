// How a player shows herself to others, and the boxes in which she keeps outfits.
#include "config/TextRules.h"
#include "config/tables/Texts.h"
#include "outside/server/Feature.h"
#include "outside/server/Looks.h"
#include "outside/server/Words.h"
#include "outside/server/levels/Judge.h"

#include <algorithm>
#include <vector>

namespace outside {

namespace {

enum { Done = 0, Failed = 9 };

constexpr std::size_t longestGreeting = 34, longestName = 20, mostBoxes = 10;
constexpr int boxPrice = 100;

struct Box {
    std::string name; // without one the client makes it up
    std::vector<int> items;

    static void members(auto& box, auto member) { member("name", box.name), member("items", box.items); }
};

struct OutfitBoxes {
    static constexpr auto word = "outfitBoxes";
    // Everybody begins with one empty box at position 1, and addBox() counts on from there.
    std::map<int, Box> byPosition{{1, {}}};

    static void members(auto& boxes, auto member) { member("boxes", boxes.byPosition); }
};

std::map<int, Box>& boxesOf(Call& call) { return call.player().state<OutfitBoxes>().byPosition; }

// Null if she has no box at the position asked for. Looking with find() matters: the index
// operator would create the box, unpaid.
Box* namedBox(Call& call)
{
    const auto found = boxesOf(call).find(call.number("position"));
    return found == boxesOf(call).end() ? nullptr : &found->second;
}

bool mayWear(const Player& player, int item) { return isClothing(item) && (player.owns(item) || isEverybodys(item)); }

// A request names a slot by its number, or by the text of that number.
bool isEachInItsSlot(const Call& call)
{
    // The slot is what stands before an item's last four digits: 1020005 belongs to slot 102, as
    // 1020005 / 10000 is 102. Both ways to name a slot are checked, and 0 passes as nothing worn.
    for (int slot = firstSlot; slot <= lastSlot; ++slot)
        for (const std::string& name : {std::to_string(slot), TextTemplate::get(slot).texten})
            if (const int item = call.number(name.c_str()); item != 0 && item / 10000 != slot) return false;
    return true;
}

int setImage(Call& call)
{
    constexpr int backgrounds = 200, firstBackground = 2000001;
    Player& player = call.player();
    const int background = call.number("bg");
    const Outfit outfit = call.outfit();
    // The first background is there for everybody. Any other must be of the right type, as 2000015
    // / 10000 is 200, and her own.
    if (background != firstBackground && (background / 10000 != backgrounds || !player.owns(background))) return Failed;
    if (!hasKnownLooks(outfit) || !isEachInItsSlot(call)) return Failed;
    // One piece that she may not wear refuses the whole outfit. Image and background are set after
    // all checks, so they change together or not at all.
    if (!std::ranges::all_of(outfit.worn, [&](const auto& worn) { return mayWear(player, worn.second); }))
        return Failed;
    player.image = outfit;
    player.background = background;
    return Done;
}

int setGreeting(Call& call)
{
    enum { Unfit = 1 };
    const std::string greeting = call.text("greeting");
    // The limit is in characters, so letters of several bytes don't shorten what she may write.
    if (lengthOf(greeting) > longestGreeting || hasForbiddenWord(greeting)) return Unfit;
    call.player().greeting = greeting;
    return Done;
}

int fillBox(Call& call)
{
    enum { NoSuchBox = 3 };
    Box* box = namedBox(call);
    if (!box) return NoSuchBox;
    const auto items = call.get<std::vector<int>>("items");
    // The whole list is checked before the box changes, so a refusal keeps its former outfit. An
    // empty list passes and empties the box.
    if (!std::ranges::all_of(items, [&](int item) { return mayWear(call.player(), item); })) return Failed;
    box->items = items;
    return Done;
}

int addBox(Call& call)
{
    enum { NotTheNext = 1, HasAll = 2, TooPoor = 5 };
    std::map<int, Box>& boxes = boxesOf(call);
    // Positions run from 1 without a gap, since boxes are only added at the end: with three boxes
    // the next is 4. Removing one from the middle would break this count.
    const int next = static_cast<int>(boxes.size()) + 1;
    if (boxes.size() >= mostBoxes) return HasAll;
    // Once a box is bought the next position has moved on, so the same request sent twice is
    // refused the second time instead of being charged again.
    if (call.number("position") != next) return NotTheNext;
    // The last step that can fail, so she doesn't pay without getting the box.
    if (!call.player().pay(Diamonds, boxPrice, call.now)) return TooPoor;
    boxes[next] = {};
    call.reply("diamond", boxPrice);
    return Done;
}

int renameBox(Call& call)
{
    enum { BadLength = 2, Forbidden = 3 };
    Box* box = namedBox(call);
    const std::string name = call.text("name");
    if (!box) return Failed;
    // A box may be without a name, but she can't take its name away again: blank text is refused.
    if (text_rules::isBlank(name) || lengthOf(name) > longestName) return BadLength;
    if (hasForbiddenWord(name)) return Forbidden;
    box->name = name;
    return Done;
}

// Asking for the boxes here also gives a new player's save the first one, though nothing is stored
// for it yet.
void addToSave(Call& call, Save& save) { save("custom_outfit_status", boxesOf(call)); }

constexpr Endpoint endpoints[] = {
    {"/setbgimage", "bg:i skin:i makeup_type:i hair_type:i dress_type:i", setImage},
    {"/setgreeting", "greeting:t", setGreeting},
    {"/savecustomsuits", "position:i items:[]40", fillBox},
    {"/addboxcustomsuits", "position:i diamond:i stamina:i", addBox},
    {"/modifynamecustomsuits", "position:i name:t", renameBox},
};

} // namespace

Feature wardrobeFeature() { return {.endpoints = endpoints, .save = addToSave}; }

} // namespace outside
