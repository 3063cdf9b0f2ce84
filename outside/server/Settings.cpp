// What a player changes about herself: name, looks and the frame of her portrait.
#include "outside/server/Feature.h"
#include "outside/server/Looks.h"
#include "outside/server/Words.h"

namespace outside {

namespace {

enum { Done = 0, TooPoor = 1, NotOwned = 2, Refused = 9 };

constexpr int namePrice = 100, frameType = 8;

int setName(Call& call)
{
    Player& player = call.player();
    const std::string name = call.text("nick");
    // This comes before the price, so a refused name costs nothing.
    if (!player.hasSave || !isGoodName(name)) return Refused;
    // Her present name is accepted without payment and isn't counted as a change.
    if (name == player.name) return Done;
    // The first change is free, as nameChanges is still 0; each later one costs namePrice
    // diamonds. Payment is the last thing that can fail, so a name is never paid for and then
    // refused.
    if (player.nameChanges > 0 && !player.pay(Diamonds, namePrice, call.now)) return TooPoor;
    player.name = name;
    ++player.nameChanges;
    count(call, Task::Nickname);
    return Done;
}

int setLooks(Call& call)
{
    // A copy is changed, so refused looks leave the stored image as it was. What else the outfit
    // holds is kept.
    Outfit image = call.player().image;
    image.skin = call.number("skin");
    image.makeup = call.number("makeup_type");
    image.hair = call.number("hair_type");
    image.dress = call.number("dress_type");
    if (!hasKnownLooks(image)) return Refused;
    call.player().image = image;
    return Done;
}

int setFrame(Call& call)
{
    const int frame = call.number("frame_id");
    // The type is what stands before the last four digits: 80012 / 10000 is 8. Frame 0 needs no
    // owner.
    if (frame != 0 && (frame / 10000 != frameType || !call.player().owns(frame))) return NotOwned;
    call.player().frame = frame;
    return Done;
}

// The title asks for no name.
void nameTheNameless(Call&, Player& player, int64_t)
{
    if (player.name.empty()) player.name = "Guest " + std::to_string(player.code);
}

constexpr Endpoint endpoints[] = {
    {"/setnick", "nick:t", setName},
    {"/setskin", "skin:i makeup_type:i hair_type:i dress_type:i", setLooks},
    {"/setframeid", "frame_id:i", setFrame},
};

} // namespace

Feature settingsFeature() { return {.endpoints = endpoints, .newDay = nameTheNameless}; }

} // namespace outside
