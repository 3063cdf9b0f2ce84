// What the residents have put into the lookbook before anybody logs in, and what they do there later:
// content/server/lookbook.json.
#include "outside/server/Feature.h"
#include "outside/server/events/Events.h"
#include "outside/server/lookbook/Lookbook.h"
#include "outside/server/lookbook/WeeklyRanking.h"

#include <algorithm>
#include <utility>

namespace outside {

namespace {

// A model, when it wears something, or else a prop.
struct Thing {
    // For a prop the item is also its key on the stage; the skin counts only for a model.
    int item = 0, skin = 1;
    std::vector<int> wears;
    // In whole units; compose multiplies them by 100.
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

// post() takes the three fields apart by position, so their order matters.
struct Remark {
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
    // The card is an item, or 0 for none. The stickers are how many of its parts are pasted on
    // top.
    int card = 0, stickers = 0;
    int partner = 0; // it is a group photo with her latest post
    std::vector<int> likes, smallPresents, largePresents;
    std::vector<Remark> messages;

    // The strings are the names used in lookbook.json, several of which differ from the fields.
    static void members(auto& it, auto member)
    {
        member("by", it.owner), member("hoursOld", it.hoursOld), member("text", it.caption);
        member("background", it.background), member("crop", it.crop), member("corner", it.corner);
        member("stage", it.things), member("card", it.card), member("stickers", it.stickers),
            member("with", it.partner);
        member("likes", it.likes), member("messages", it.messages);
        member("smallPresents", it.smallPresents), member("largePresents", it.largePresents);
    }
};

// A resident comes by at a player's first post.
struct Visit {
    // Counted from the time of the player's post.
    int visitor = 0, after = 0; // seconds
    bool likes = false, follows = false;
    std::string message, photo; // the caption of a group photo that she takes with it
    std::vector<Present> presents;

    static void members(auto& it, auto member)
    {
        member("by", it.visitor), member("after", it.after), member("likes", it.likes), member("follows", it.follows);
        member("says", it.message), member("photo", it.photo), member("gives", it.presents);
    }
};

struct Seed {
    std::string welcome;
    std::map<int, std::vector<int>> follows;
    std::vector<Look> posts;
    // visitFirstPost stops at the first visit that isn't due yet, so one out of order would hold
    // up those behind it.
    std::vector<Visit> visits;        // the earliest first
    std::map<int, Popularity> weekly; // what they earn and give among themselves

    static void members(auto& it, auto member)
    {
        member("welcome", it.welcome), member("follows", it.follows), member("posts", it.posts);
        member("firstPost", it.visits), member("weekly", it.weekly);
    }
};

// Kept with the world. The posts are put in once, while the weekly points come again in each
// phase, hence two separate marks.
struct Seeded {
    static constexpr auto word = "lookbookSeeded";
    bool isDone = false;
    int phase = 0; // the last one whose points they have

    static void members(auto& it, auto member) { member("done", it.isDone), member("phase", it.phase); }
};

struct FirstPost {
    static constexpr auto word = "firstPost";
    int64_t id = 0;
    // Also the index in Seed::visits of the next visit, so entries put in front of it would shift
    // who is still to come.
    std::size_t visits = 0; // that are over

    static void members(auto& it, auto member) { member("id", it.id), member("visits", it.visits); }
};

const Seed& seedOf(const Content& content) { return content.get<Seed>("lookbook.json"); }

// Skin 2 with item 120034 gives "skin:2;12:120034;": each item is preceded by its number divided
// by 10000.
std::string outfitText(const Thing& model)
{
    std::string text = "skin:" + std::to_string(model.skin) + ';';
    for (const int item : model.wears) text += std::to_string(item / 10000) + ':' + std::to_string(item) + ';';
    return text;
}

Composition compose(const Look& look)
{
    constexpr int backPart = 0, frontPart = 100;
    Composition view{.background = look.background,
                     .caption = look.caption,
                     .cropX = look.corner.first,
                     .cropY = look.corner.second,
                     .crop = look.crop};
    // One counter gives everything its layer, starting from 1. Own models take keys downwards from
    // firstModel and a partner's take them upwards from the one after it, the same ranges that
    // isAllowed accepts.
    int order = 0, ownKey = Composition::firstModel, partnersKey = Composition::firstModel;
    // The card lies behind the things with one part and before them with another. Stickers use the
    // keys between 0 and 100, so there must be fewer than 100.
    if (look.card) view.cardParts[backPart] = {look.card, ++order};
    for (const Thing& thing : look.things) {
        // A prop's key is its item number, so a second one of the same item would replace the
        // first.
        const int key = thing.wears.empty() ? thing.item : thing.isPartners ? ++partnersKey : ownKey--;
        // Positions are kept in hundredths: 234 becomes 23400.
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
    const Player* partner = playerOf(world, look.partner);
    // Sets are ordered, so the last id is the highest. A partner who is unknown or has no post yet
    // gives 0, and the look then becomes a plain post.
    const int64_t origin = partner && !lookbookOf(*partner).posts.empty() ? *lookbookOf(*partner).posts.rbegin() : 0;
    const int64_t id =
        origin ? publishGroupPhoto(world, look.owner, compose(look), world.rows<Post>().at(origin), time, false).id
               : publish(world, {.owner = look.owner, .time = time, .view = toJson(compose(look))}).id;

    // The others come by within the hour.
    for (const int code : look.likes)
        if (playerOf(world, code)) like(world, world.players.at(code), id, time += 60);
    // The clock runs on from the likes: after two of them, at 60 and 120 seconds, the first
    // present comes at 180. Givers who aren't players are passed over and take no time.
    for (const auto& [kind, givers] :
         {std::pair(Present::Small, look.smallPresents), {Present::Large, look.largePresents}})
        for (const int code : givers)
            if (playerOf(world, code)) present(world, code, id, kind, time += 60);
    // Messages follow 300 seconds apart. One that addresses an unknown player is left out as a
    // whole, while 0 addresses nobody in particular.
    for (const auto& [writer, addressee, text] : look.messages)
        if (playerOf(world, writer) && (addressee == 0 || playerOf(world, addressee)))
            leaveMessage(world,
                         {.post = id, .time = time += 300, .writer = writer, .addressee = addressee, .text = text});
}

// Ages count back from the opening day.
void seed(World& world, const Content& content, int64_t now)
{
    // A copy, because it gets sorted below.
    std::vector<Look> looks = seedOf(content).posts;
    // exchange sets the mark and tells whether it was set before, so the rest runs once for a
    // world. An empty list returns before that and leaves the world unmarked, so posts added later
    // can still be put in.
    if (looks.empty() || std::exchange(world.state<Seeded>().isDone, true)) return;
    const int64_t opening = std::as_const(world).state<Calendar>().opening;
    // The oldest come first, so a partner's earlier post is there when a group photo looks for it.
    // Looks of the same age keep their order in the content.
    std::ranges::stable_sort(looks, std::greater(), &Look::hoursOld);
    // Before an opening day is set, ages count from now. The 64-bit factor keeps the seconds from
    // overflowing an int.
    for (const Look& look : looks)
        if (playerOf(world, look.owner)) post(world, look, (opening ? opening : now) - look.hoursOld * int64_t{3600});

    for (const auto& [follower, codes] : seedOf(content).follows)
        for (const int code : codes)
            if (playerOf(world, follower) && playerOf(world, code)) follow(world, follower, code);
}

// From herself, so that it leads to nobody's page.
void welcome(Call& call)
{
    const std::string& text = seedOf(call.content).welcome;
    // With an empty text no notification is sent.
    if (!text.empty()) notify(call.player(), {.informer = call.player().code, .time = call.now, .content = text});
}

// --- a player's first post ---

// If she takes it down, whoever hasn't been there yet comes to her next one.
void noteFirstPost(Call&, Player& player, const Deed& deed)
{
    const std::set<int64_t>& posts = lookbookOf(player).posts;
    const int64_t first = std::as_const(player).state<FirstPost>().id;
    // Runs on counted deeds of other kinds too, which change nothing. While the noted post still
    // stands, newer ones don't replace it. The number of visits isn't reset, so nobody comes
    // twice.
    if (deed.type == Task::PostPublished && !posts.empty() && !posts.contains(first))
        player.state<FirstPost>().id = *posts.rbegin();
}

Thing modelOf(const Player& resident, std::pair<int, int> at, int scale = 100)
{
    Thing model{.skin = resident.image.skin, .at = at, .scale = scale};
    // The slot isn't needed, since outfitText derives each prefix from the item number.
    for (const auto& [slot, item] : resident.image.worn) model.wears.push_back(item);
    return model;
}

// Side by side with the post's first model, before her own background.
Composition photoWith(const Player& resident, const Post& origin, const std::string& caption)
{
    // She is the only thing on the stage, so compose puts her at firstModel with order 1.
    Composition view = compose({.caption = caption,
                                .background = resident.background,
                                .crop = Composition::upright,
                                .corner = {40, 170},
                                .things = {modelOf(resident, {90, 430})}}),
                other;
    fromJson(origin.view, other);
    // The partner takes the next key and order 2. Both positions are in hundredths: she stands at
    // 9000 and the partner at 38000, on the same height.
    view.placed[Composition::firstModel + 1] = {.x = 38000, .y = 43000, .order = 2, .isMirrored = true};
    // Only the outfit of the post's first model is taken over; its place there doesn't matter.
    view.outfits[Composition::firstModel + 1] = other.outfits[Composition::firstModel];
    return view;
}

void comeBy(Call& call, const Visit& visit, const Post& post)
{
    World& world = call.world;
    // Dated by the plan and not by the present time, so a player who returns days later finds the
    // visit at the hour it was due.
    const int64_t time = post.time + visit.after;
    // Fetched without a check, so the caller has to rule out unknown visitors.
    Player& visitor = world.players.at(visit.visitor);
    if (visit.likes) like(world, visitor, post.id, time);
    // Residents keep to the limit for following too, and one who has reached it does the rest of
    // the visit all the same.
    if (visit.follows && std::ssize(lookbookOf(visitor).following) < lookbook_rules::MostFollowed)
        follow(world, visitor.code, post.owner);
    if (!visit.message.empty())
        leaveMessage(world, {.post = post.id, .time = time, .writer = visitor.code, .text = visit.message});
    for (const Present kind : visit.presents) present(world, visitor.code, post.id, kind, time);
    // The presents given also count towards the event of the whole server, one for each.
    addToWholeServer(call, visitor, ActivityType::FullServer, static_cast<int>(visit.presents.size()));
    // Without a free place the photo is dropped; it isn't tried again, as the visit counts as
    // over.
    if (!visit.photo.empty() && lookbookOf(visitor).hasFreeSlot())
        publishGroupPhoto(world, visitor.code, photoWith(visitor, post, visit.photo), post, time, true);
}

void visitFirstPost(Call& call)
{
    const std::vector<Visit>& visits = seedOf(call.content).visits;
    // A copy, since the loop changes the stored state while it runs.
    const FirstPost first = std::as_const(call.player()).state<FirstPost>();
    const Post* post = std::as_const(call.world).rows<Post>().look(first.id);
    // Goes on where the last call stopped and makes up for all visits that have come due since. If
    // the post was taken down the loop doesn't start, and the remaining visits wait for the next
    // post.
    for (std::size_t i = first.visits; post && i < visits.size() && post->time + visits[i].after <= call.now; ++i) {
        // A visitor who is refused is skipped but still counted, so she doesn't come later when
        // the refusal no longer holds.
        if (!refusalAbout(call, visits[i].visitor)) comeBy(call, visits[i], *post);
        call.player().state<FirstPost>().visits = i + 1;
    }
}

// --- the week's ranking ---

void earnWeeklyPoints(Call& call)
{
    const auto& weekly = seedOf(call.content).weekly;
    const int phase = phaseOf(call.world, call.now);
    // The stored phase lets the points in once a phase, whichever player's call comes first.
    if (weekly.empty() || phase <= std::as_const(call.world).state<Seeded>().phase) return;
    call.world.state<Seeded>().phase = phase;
    for (const auto& [code, points] : weekly) {
        // Residents named in the content but not in the world get no row, which rankingBy relies
        // on.
        if (!playerOf(call.world, code)) continue;
        // Makes the row if there is none yet. The points are added, so what was earned earlier in
        // the phase stays.
        Popularity& sum = call.world.rows<Popularity>()[code];
        sum.received += points.received;
        sum.given += points.given;
    }
}

// After the ranking has begun its phase.
void act(Call& call)
{
    earnWeeklyPoints(call);
    visitFirstPost(call);
}

void meetNewPlayer(Call& call)
{
    // A new player's call can be the first of a phase, so the points are brought up to date here
    // as well.
    earnWeeklyPoints(call);
    welcome(call);
}

} // namespace

// Built by the same compose as the looks, with the resident as the only model, scaled to 74 and
// cropped square. It stands outside the unnamed namespace so that other code can call it.
Composition portraitOf(const Player& resident, const std::string& caption)
{
    constexpr int square = 0;
    return compose({.caption = caption,
                    .background = resident.background,
                    .crop = square,
                    .corner = {40, 200},
                    .things = {modelOf(resident, {234, 320}, 74)}});
}

Feature lookbookResidentsFeature()
{
    // The posts are put in when the world opens, visits and points follow whenever a player's call
    // is due, and noteFirstPost only marks the post that visitFirstPost works on later.
    return {.openWorld = seed, .newPlayer = meetNewPlayer, .due = act, .count = noteFirstPost};
}

} // namespace outside
