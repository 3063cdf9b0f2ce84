// What the player buys, gets and marks outside the levels.
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

#include <set>
#include <utility>

namespace outside {

namespace {

enum { Done = 0, TooPoor = 1, SoldOut = 2, Failed = 9 };

int buyBackground(Call& call)
{
    enum { ForSale = 1, CantPay = 8 };
    Player& player = call.player();
    const int id = call.number("bgid");
    const auto* background = BackgroundTemplate::find(id);
    if (!background || background->getType != ForSale || player.owns(id)) return Failed;
    // Payment comes after the other checks, so a background that she owns or that isn't for sale
    // costs nothing.
    if (!player.pay(background->currency, background->price1, call.now)) return CantPay;
    player.change(id, 1, call.now);
    return Done;
}

int answerAgeSurvey(Call& call)
{
    const int age = call.number("age");
    if (age < 1 || age > 150) return Failed;
    Items thanks;
    // Accepted ages start at 1, so a stored 0 means that she hasn't answered yet. The gift must be
    // chosen before the age is stored; a later answer changes the age but brings an empty list.
    if (call.player().age == 0) thanks = call.gifts.ageSurvey;
    call.player().age = age;
    give(call.player(), thanks, call.now);
    call.reply("items", listOf(thanks));
    return Done;
}

// What a level gives once, when it was won well enough.
int openPresent(Call& call)
{
    const int level = call.number("stage");
    // erase returns how many it removed, and 0 means that no present waits for this level. Check
    // and claim are one step, so asking twice gives one present.
    if (!call.player().waitingRewards.erase(level)) return Failed;
    const Items items = presentOf(level);
    give(call.player(), items, call.now);
    call.reply("items", listOf(items));
    return Done;
}

// Those of an event's story have no screen any more when it is over.
void takePresents(Call& call, const ActivityTemplate& event, Items& presents)
{
    // The loop walks a copy, because the erase below would invalidate its place in the original
    // set.
    for (const int level : std::set(std::as_const(call.player()).waitingRewards)) {
        // Level 1203 belongs to chapter 12. Levels from chapters of other events keep waiting.
        if (ActivityChapterTemplate::get(level / 100).activityId != event.id()) continue;
        call.player().waitingRewards.erase(level);
        add(presents, presentOf(level));
    }
}

// Each share of a day has its own reward, up to the last row.
int thankForShare(Call& call)
{
    count(call, Task::Share);
    Items reward;
    // The third share of a day raises the count to 3 and looks up row 3. Past the last row nothing
    // is found, and the answer is Done with an empty list.
    if (const auto* bonus = ShareBonusTemplate::find(++call.player().shares))
        reward[bonus->rewardId] = bonus->rewardNumber;
    give(call.player(), reward, call.now);
    call.reply("items", listOf(reward));
    return Done;
}

// The next share is then number 1 again and finds the first row.
void forgetShares(Call&, Player& player, int64_t) { player.shares = 0; }

int addBookmark(Call& call)
{
    // The item must exist, but she needn't own it.
    if (!ItemTemplate::find(call.number("item_id"))) return Failed;
    call.player().bookmarks.insert(call.number("item_id"));
    return Done;
}

int removeBookmark(Call& call)
{
    // Erasing an item that isn't marked does nothing, and the answer is still Done.
    call.player().bookmarks.erase(call.number("item_id"));
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/buybg", "bgid:i", buyBackground},
    {"/agesurvey", "age:i", answerAgeSurvey},
    {"/getonetimereward", "stage:i stamina:i", openPresent},
    {"/fbshared", "type:i stamina:i", thankForShare},
    {"/addwearitemtobookmark", "item_id:i tranid:t", addBookmark},
    {"/deletewearitemtobookmark", "item_id:i tranid:t", removeBookmark},
};

} // namespace

Feature shopFeature() { return {.endpoints = endpoints, .newDay = forgetShares, .eventOver = takePresents}; }

} // namespace outside
