#pragma once

#include "Classes/game/lookbook/post/LookBookComposition.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "config/ItemCount.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class PBase;

// What the player asks of the lookbook's server that costs or brings something. The scene on stage is covered meanwhile
// and tells her of a refusal. `onDone` runs when all is booked: screens wrap it in whileShown().

// --- posts ---

constexpr ItemCount GroupPhotoPrice{ItemId::Gold, 2000};
// Otherwise she is shown where to get more, above the dialog that she is in.
bool affordsGroupPhoto(PBase* scene);

// As the list of her posts tells. A page that shows them has filled its list before.
void setPostCount(int count);

struct NewPost {
    LookBookComposition composition;
    int eventId = 0;
    std::vector<int> tagIds;
    int coOwnerId = 0; // of a group photo
};
// `onRefused` gets the reply's code, and answers whether it has told the player. `onLate` comes in place of `onDone`
// when she has been told that it failed.
void publishPost(const NewPost& post, std::function<void()> onDone, std::function<void()> onLate,
                 std::function<bool(int)> onRefused);

// These two raise "lb_refresh_slot_count_event", as does a new count. An entry stays as long as its event runs;
// `failure` is the text for whatever else may go wrong.
void deletePosts(const std::vector<std::string>& logIds, std::function<void()> onDone,
                 const std::string& failure = texts::DidNotWork);
void buyPostSlots(int count, ItemCount price, std::function<void()> onDone);

// None when she has all that there are.
std::optional<ItemCount> nextModelSlotPrice();
void buyModelSlot(std::function<void()> onDone);

// --- presents ---

namespace Present {
constexpr int Small = 1200001, Large = 1200002;
constexpr int FreeSmall = 1200003; // its stock fills up by itself
} // namespace Present

// How many of a small or a large one she could give.
int presentsAtHand(int itemId);
// A small one is taken from the free stock first. What she gets for it is shown after `onDone`.
void givePresent(int itemId, const std::string& logId, int eventId, std::function<void()> onDone);
