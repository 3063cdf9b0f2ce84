// What the residents have put into the lookbook before anybody logs in: content/server/lookbook.json.
#include "outside/server/Feature.h"
#include "outside/server/Lookbook.h"

#include <algorithm>
#include <utility>

namespace outside {

namespace {

// A model, when it wears something, or else a prop.
struct Thing {
    // With something in wears the item goes unused, and without it the skin does: compose() then
    // takes the item as the prop's key.
    int item = 0, skin = 1;
    std::vector<int> wears;
    std::pair<int, int> at{234, 430}; // its middle on the stage
    int scale = 100, turn = 0;
    bool isMirrored = false, isPartners = false;

    static void members(auto& it, auto member)
    {
        member("item", it.item), member("skin", it.skin), member("wears", it.wears), member("at", it.at);
        member("scale", it.scale), member("turn", it.turn), member("mirrored", it.isMirrored);
        member("partners", it.isPartners);
    }
};

struct Remark {
    // An addressee of 0 is nobody in particular; any other has to exist in the world, or post()
    // leaves the remark out.
    int writer = 0, addressee = 0;
    std::string text;

    static void members(auto& it, auto member)
    {
        member("by", it.writer), member("to", it.addressee), member("text", it.text);
    }
};

struct Look {
    int owner = 0, hoursOld = 0;
    std::string caption;
    int background = 2000001, crop = Composition().crop;
    std::pair<int, int> corner{40, 620};
    std::vector<Thing> things; // from the back to the front
    // A card of 0 means none, and compose() then adds neither its back nor its front.
    int card = 0, stickers = 0;
    int partner = 0; // it is a group photo with her latest post
    std::vector<int> likes;
    std::vector<Remark> messages;

    static void members(auto& it, auto member)
    {
        member("by", it.owner), member("hoursOld", it.hoursOld), member("text", it.caption);
        member("background", it.background), member("crop", it.crop), member("corner", it.corner);
        member("stage", it.things), member("card", it.card), member("stickers", it.stickers),
            member("with", it.partner);
        member("likes", it.likes), member("messages", it.messages);
    }
};

struct Seed {
    std::string welcome;
    // The key is the one who follows, the list holds those whom she follows.
    std::map<int, std::vector<int>> follows;
    std::vector<Look> posts;

    static void members(auto& it, auto member)
    {
        member("welcome", it.welcome), member("follows", it.follows), member("posts", it.posts);
    }
};

// Belongs to the world and not to a player, so that a world that is opened again doesn't get the
// same posts twice.
struct Seeded {
    static constexpr auto word = "lookbookSeeded";
    bool isDone = false;

    static void members(auto& it, auto member) { member("done", it.isDone); }
};

const Seed& seedOf(const Content& content) { return content.get<Seed>("lookbook.json"); }

// The skin, then "slot:item;" for each piece: skin 2 with item 310005 gives "skin:2;31:310005;".
std::string outfitText(const Thing& model)
{
    std::string text = "skin:" + std::to_string(model.skin) + ';';
    for (const int item : model.wears) text += std::to_string(item / 10000) + ':' + std::to_string(item) + ';';
    return text;
}

// Everything shares one stacking order that counts up from 1: back of the card, things, front of
// the card, stickers. A card with two things and one sticker gets 1, then 2 and 3, then 4, then 5.
Composition compose(const Look& look)
{
    // Stickers are numbered from 1 in the same map, so they have to stay below 100 or one would
    // replace the front.
    constexpr int backPart = 0, frontPart = 100;
    Composition view{.background = look.background,
                     .caption = look.caption,
                     .cropX = look.corner.first,
                     .cropY = look.corner.second,
                     .crop = look.crop};
    int order = 0, ownKey = Composition::firstModel, partnersKey = Composition::firstModel;
    if (look.card) view.cardParts[backPart] = {look.card, ++order};
    for (const Thing& thing : look.things) {
        // Own models take firstModel and count down, the partner's begin one above it and count
        // up, so the two never meet. Two props of the same item share a key, and the later one
        // replaces the earlier.
        const int key = thing.wears.empty() ? thing.item : thing.isPartners ? ++partnersKey : ownKey--;
        // The view counts in hundredths of the content's units: 234 becomes 23400.
        view.placed[key] = {thing.at.first * 100, thing.at.second * 100, thing.turn, thing.scale, ++order,
                            thing.isMirrored};
        if (!thing.wears.empty()) view.outfits[key] = outfitText(thing);
    }
    if (look.card) view.cardParts[frontPart] = {look.card, ++order};
    for (int sticker = 1; sticker <= look.stickers; ++sticker) view.cardParts[sticker] = {look.card, ++order};
    return view;
}

void post(World& world, const Look& look, int64_t time)
{
    Composition view = compose(look);
    const Player* partner = playerOf(world, look.partner);
    // A partner who is missing or has no post yet makes this an ordinary post, stored with partner
    // 0.
    const bool isGroupPhoto = partner && !lookbookOf(*partner).posts.empty();
    if (isGroupPhoto) {
        const Post& origin = world.rows<Post>().at(*lookbookOf(*partner).posts.rbegin());
        view.type = Composition::GroupPhoto;
        view.origin = std::to_string(origin.id);
        view.originTime = origin.time;
    }
    const int64_t id =
        publish(world,
                {.owner = look.owner, .time = time, .view = toJson(view), .partner = isGroupPhoto ? look.partner : 0})
            .id;

    // The others come by within the hour.
    for (const int code : look.likes)
        if (playerOf(world, code)) like(world, world.players.at(code), id, time += 60);
    // The time runs on from the last like, and visitors who are skipped don't move it: two likes
    // and a remark come 60, 120 and 420 seconds after the post.
    for (const auto& [writer, addressee, text] : look.messages)
        if (playerOf(world, writer) && (addressee == 0 || playerOf(world, addressee)))
            leaveMessage(world,
                         {.post = id, .time = time += 300, .writer = writer, .addressee = addressee, .text = text});
}

// Ages count back from the opening day.
void seed(World& world, const Content& content, int64_t now)
{
    std::vector<Look> looks = seedOf(content).posts;
    // Without posts nothing is marked as done, so content that gets some later is still taken in.
    // The follows below wait with them.
    if (looks.empty() || std::exchange(world.state<Seeded>().isDone, true)) return;
    const int64_t opening = std::as_const(world).state<Calendar>().opening;
    // Oldest first, because a group photo takes the partner's latest post, which must be published
    // by then. Equal ages keep the order of the content.
    std::ranges::stable_sort(looks, std::greater(), &Look::hoursOld);
    // A look 48 hours old is dated 172800 seconds before the opening, or before now if the world
    // has no opening day.
    for (const Look& look : looks)
        if (playerOf(world, look.owner)) post(world, look, (opening ? opening : now) - look.hoursOld * int64_t{3600});

    for (const auto& [follower, codes] : seedOf(content).follows)
        for (const int code : codes)
            if (playerOf(world, follower) && playerOf(world, code)) follow(world, follower, code);
}

// From herself, so that it leads to nobody's page.
void welcome(Call& call)
{
    // An empty text in the content means that new players get no greeting.
    const std::string& text = seedOf(call.content).welcome;
    if (!text.empty()) notify(call.player(), {.informer = call.player().code, .time = call.now, .content = text});
}

} // namespace

Feature lookbookResidentsFeature() { return {.openWorld = seed, .newPlayer = welcome}; }

} // namespace outside
