// Publishing posts and group photos, withdrawing from one, and the places for posts and models.
#include "config/tables/Shops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Words.h"
#include "outside/server/events/Contests.h"
#include "outside/server/lookbook/LookbookEvents.h"

#include <algorithm>

namespace outside {

namespace {

// Publishes posts and group photos, takes a partner out of a photo, and sells further places. Both
// kinds of publishing read the client's view through viewOf, which gives nothing unless isAllowed
// agrees. Handlers go through their refusals first, with payment as the last of them, and only
// then change the lookbook, so a refused request costs and changes nothing. Counting for tasks
// comes after the post exists.
enum Code { Done = 0, NoFreeSlot = 1, PartnersPostIsGone = 2, TooFewDiamonds = 7, TooLittleGold = 8, Refused = 9 };
// Shares its number with NoFreeSlot, which withdraw never returns.
constexpr int photoIsGone = 1;
constexpr int groupPhotoPrice = 2000, mostProps = 5, longestCaption = 150, lastPartner = 105;
constexpr int withdrawalMail = 2, mailLife = 30 * secondsADay;

// --- what may be shown ---

// Nobody asks who owns the clothes: levels lend some.
bool isAllowed(const Composition& view, int modelSlots)
{
    constexpr int effect = 49, propTypes[] = {53, 54, 55, 58, 59};
    const int highestKey = view.type == Composition::GroupPhoto ? lastPartner : Composition::firstModel;
    // Her own models count down from firstModel and a partner's count up from it to lastPartner.
    // With 2 bought places she may use firstModel and the two keys below it.
    const auto isModel = [&](int key) { return key >= Composition::firstModel - modelSlots && key <= highestKey; };
    int props = 0, effects = 0;
    for (const auto& [key, placed] : view.placed) {
        // Props and effects are keyed by item number, whose kind is what is left after dividing by
        // 10000: 530007 is of kind 53. Model keys are far smaller and give 0, so they fall through
        // to the outfit check.
        if (key / 10000 == effect)
            ++effects;
        else if (std::ranges::count(propTypes, key / 10000) > 0)
            ++props;
        else if (!view.outfits.contains(key))
            return false;
    }
    // The loop has made sure that a placed model has an outfit. With firstModel placed, its outfit
    // therefore exists, and countPost relies on that.
    return view.placed.contains(Composition::firstModel) &&
           std::ranges::all_of(view.outfits | std::views::keys, isModel) && props <= mostProps && effects <= 1 &&
           lengthOf(view.caption) <= longestCaption;
}

std::optional<Composition> viewOf(const Call& call, Composition::Type type)
{
    Composition view;
    // Parsing has to come first, as the other checks read what it fills in. The type must fit the
    // request, or a group photo could be published as a plain post without its price.
    const bool isGood =
        fromJson(call.text("view"), view) && view.type == type && isAllowed(view, lookbookOf(call.player()).modelSlots);
    return isGood ? std::optional(view) : std::nullopt;
}

void countPost(Call& call, const Composition& view)
{
    // Only the first model's outfit is searched for dyed pieces.
    count(call, Task::PostPublished, 1, dyedPiecesOf(outfitOf(view.outfits.at(Composition::firstModel))));
}

// --- publishing ---

int publishPost(Call& call)
{
    if (!lookbookOf(call.player()).hasFreeSlot()) return NoFreeSlot;
    const std::optional<Composition> view = viewOf(call, Composition::OwnPost);
    if (!view) return Refused;
    // What is kept is what was checked, not the text that came.
    const Post post{.owner = call.player().code,
                    .time = call.now,
                    .view = toJson(*view),
                    .tags = call.get<std::vector<int>>("label")};
    if (const int event = call.number("atv_id")) {
        // Asked before enterEvent, so that a refused entry leaves no post behind.
        if (const int refusal = refusalToEnter(call.world, post.owner, event, call.now)) return refusal;
        enterEvent(call.world, post, event);
        count(call, Task::EventPost);
    } else {
        publish(call.world, post);
    }
    // A post for an event counts for both tasks. It must be in the lookbook by now, because
    // noteFirstPost takes her newest post when PostPublished is counted.
    countPost(call, *view);
    return Done;
}

int publishPhoto(Call& call)
{
    Player& player = call.player();
    if (!lookbookOf(player).hasFreeSlot()) return NoFreeSlot;
    const std::optional<Composition> view = viewOf(call, Composition::GroupPhoto);
    if (!view) return Refused;
    const Post* origin = findPost(call.world, view->origin);
    if (!origin) return PartnersPostIsGone;
    // The partner named by the client has to own the original post, and nobody makes a group photo
    // with herself.
    if (origin->owner != call.number("co_owner") || origin->owner == player.code) return Refused;
    if (const Block block = lookbookOf(player).blockWith(origin->owner)) return block;
    // The last check, since it takes the gold when it succeeds.
    if (!player.pay(Gold, groupPhotoPrice, call.now)) return TooLittleGold;

    publishGroupPhoto(call.world, player.code, *view, *origin, call.now, call.number("notice") != 0);
    countPost(call, *view);
    call.reply("costs", Items{{Gold, groupPhotoPrice}});
    return Done;
}

// The view that comes along is not looked at: the post isn't hers.
int withdraw(Call& call)
{
    const Post* found = findPost(call.world, call.text("logid"));
    const std::string reasons = call.text("reasons");
    if (!found) return photoIsGone;
    // Stands before the partner check, so that repeating the request is answered as done and sends
    // no second mail.
    if (std::ranges::count(lookbookOf(call.player()).photosLeft, found->id)) return Done;
    if (found->partner != call.player().code) return Refused;
    // Only digits and commas may pass: the reasons go into the mail's content, where semicolons
    // part the fields.
    if (reasons.empty() || reasons.find_first_not_of("0123456789,") != reasons.npos) return Refused;

    Post& post = call.world.rows<Post>().at(found->id);
    takeOutPartner(call.world, post);

    // The content reads post, partner, reasons, such as "812;1004;1,3".
    call.world.players.at(post.owner)
        .send({.kind = Mail::Game,
               .type = withdrawalMail,
               .time = call.now,
               .expire = call.now + mailLife,
               .content = std::to_string(post.id) + ';' + std::to_string(call.player().code) + ';' + reasons});
    return Done;
}

// --- more places ---

// Takes the price of the next "num" steps of a list.
int buySteps(Call& call, PriceList list, int bought)
{
    // With 2 steps bought and 3 wanted, the prices of steps 3, 4 and 5 are added up. If one of
    // them has no row the whole purchase is refused, so the end of the price list is also the
    // limit. The caller adds the places once this returns 0.
    const int wanted = call.number("num");
    if (wanted < 1) return Refused;
    int price = 0;
    for (int step = 1; step <= wanted; ++step) {
        const StepChargeTemplate* row = priceOf(list, bought + step);
        if (!row) return Refused;
        price += row->priceNum;
    }
    if (!call.player().pay(Diamonds, price, call.now)) return TooFewDiamonds;
    call.reply("usedim", price);
    return Done;
}

int buyPostSlots(Call& call)
{
    // Free places aren't in the price list, so they are taken off to get the number of steps
    // bought.
    if (const int refusal = buySteps(call, ForPostSlots, lookbookOf(call.player()).slots - freePostSlots))
        return refusal;
    call.player().state<Lookbook>().slots += call.number("num");
    return Done;
}

int buyModelSlots(Call& call)
{
    // Nothing is taken off here: the price list counts from 0 model places.
    if (const int refusal = buySteps(call, ForModelSlots, lookbookOf(call.player()).modelSlots)) return refusal;
    call.player().state<Lookbook>().modelSlots += call.number("num");
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/lbreleaselog", "view:t8000 atv_id:i label:[]16 tranid:t", publishPost},
    {"/lbgroupphoto", "view:t8000 co_owner:i notice:i atv_id:i tranid:t", publishPhoto},
    {"/lbmodifygrouplog", "logid:t view:t8000 reasons:t20 type:i", withdraw},
    {"/lbaddlogvacancy", "num:i tranid:t", buyPostSlots},
    {"/lbaddmodel", "num:i tranid:t", buyModelSlots},
};

} // namespace

Feature lookbookPostingFeature() { return {.endpoints = endpoints}; }

} // namespace outside
