/*
 * Turns what the player does with posts, slots and presents into makeDeal calls. A deal gets a
 * step that sends the request, a price where one is known beforehand, and a book step that brings
 * her counts in line with the reply; tracking and task progress work from the same receipt. The
 * number of posts has a second source, the list that arrives through setPostCount, and
 * timesCounted settles which of the two applies. The steps capture what they need by value,
 * because the reply comes after the calling function has returned.
 */
#include "Classes/game/lookbook/LookBookDeals.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/DyedPieces.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

namespace {

// OnPostSlots and OnModelSlots go to makeDeal as its destination; the other two go straight to
// genConsumptionEvent, because posts and presents build their consumption events here.
enum Destination { OnPostSlots = 13, OnModelSlots = 35, OnPosts = 36, OnPresents = 142 };
constexpr int ModelSlotSteps = 9;

GameManager& game() { return *GameManager::getInstance(); }

auto thenCall(std::function<void()> onDone)
{
    return [onDone = std::move(onDone)](const Receipt&) { onDone(); };
}

void showSlots(const Receipt&) { Events::get().dispatch("lb_refresh_slot_count_event"); }

// What the list of her posts has told meanwhile isn't changed again by the answer to an earlier request.
int timesCounted = 0;
// Has to be called when the request is made, not when it is answered, since `before` is taken at
// that moment. Say she has 5 posts and deletes 2, and the list reports 3 before the answer comes:
// setPostCount has raised timesCounted, so the answer leaves the 3 instead of making it 1.
auto changingPostCount(int by)
{
    return [by, before = timesCounted] {
        if (timesCounted == before) game().lookbookLogCount += by;
    };
}

void bookPost(const NewPost& post, const Receipt& receipt)
{
    const ClothesSet& outfit = post.composition.modelOutfits.at(LookBookComposition::FirstModel);
    std::vector<BrightmereEvent> events;
    for (const auto& [item, count] : receipt.costs)
        events.push_back(BrightmereHelper::genConsumptionEvent(item, count, OnPosts));
    events.emplace_back("dressDetail", ValueList{"3", "", outfit.print()});
    if (post.eventId > 0) {
        LBEventModel::getInstance()->onEntered();
        events.emplace_back("LBEvent", ValueList{"4"});
        BrightmereHelper::trackSingleEvent("LBEvent", {"4"});
        GameTaskUtils::addGameTaskPlane(GameTaskSource::LookbookEvent, 1);
    }
    BrightmereHelper::trackEvent(events);
    GameTaskUtils::addGameTaskPlane(GameTaskSource::LookbookPost, 1, dyedPiecesOf(outfit));
}

void bookPresent(const Json& reply, Receipt& receipt)
{
    game().refreshFullServerEvent();
    // Hearts arrive in a field of their own, apart from the reward list. They have to go to the
    // front, because reportPresent looks for them only there.
    if (const int hearts = bounded::amount(reply.getInt64("heartnum")); hearts > 0)
        receipt.rewards.insert(receipt.rewards.begin(), {ItemId::HeartValue, hearts});
    GameTaskUtils::addGameTaskPlane(GameTaskSource::LookbookPresent, 1);
}

void reportPresent(int present, int eventId, const Receipt& receipt)
{
    const bool isLarge = present == Present::Large, isFree = present == Present::FreeSmall;
    std::vector<BrightmereEvent> events;
    // Without hearts at the front nothing is tracked about the gain. A free present isn't reported
    // as consumption either, so a free one without hearts sends no event at all.
    if (!receipt.rewards.empty() && receipt.rewards.front().itemId == ItemId::HeartValue) {
        const int hearts = receipt.rewards.front().count;
        const BrightmereSource source{isFree ? 12000 : isLarge ? 12002 : 12001};
        events = {BrightmereHelper::genSingleRewardItemEvent(ItemId::HeartValue, hearts, source),
                  BrightmereEvent("sendFlower", {std::to_string(eventId), std::to_string(present)}),
                  BrightmereEvent("scoreInformation", {isLarge ? "250" : "30"})};
    }
    if (!isFree) events.push_back(BrightmereHelper::genConsumptionEvent(present, 1, OnPresents));
    if (!events.empty()) BrightmereHelper::trackEvent(events);
}

} // namespace

// --- posts ---

bool affordsGroupPhoto(PBase* scene)
{
    constexpr int AboveDialogs = 2002;
    return affordOrShowShortage(scene, GroupPhotoPrice.itemId, GroupPhotoPrice.count, AboveDialogs);
}

void setPostCount(int count)
{
    // Raised even if the count is the same: a list that confirms the old number still overrules
    // the requests under way, whose changes must not be added to it.
    ++timesCounted;
    if (std::exchange(game().lookbookLogCount, count) != count) showSlots({});
}

void publishPost(const NewPost& post, std::function<void()> onDone, std::function<void()> onLate,
                 std::function<bool(int)> onRefused)
{
    const auto send = [post](ReplyCallback reply) {
        const std::string view = post.composition.toEscaped();
        constexpr bool PartnerHearsOfIt = true;
        // A group photo goes out by a request of its own, which carries the co-owner but neither
        // eventId nor tagIds.
        if (post.composition.type == LookBookComposition::GroupPhoto)
            NetworkDataHelper::lbSaveGroupPhotoLogReq(view, post.coOwnerId, PartnerHearsOfIt, std::move(reply));
        else
            NetworkDataHelper::lbSaveLogReq(view, post.eventId, post.tagIds, std::move(reply));
    };
    // changingPostCount(1) runs here, before the request is sent, so that a list arriving in
    // between is noticed.
    const auto book = [post, countIt = changingPostCount(1)](const Json&, Receipt& receipt) {
        countIt();
        bookPost(post, receipt);
    };
    makeDeal({.send = send,
              .error = GameErrorCode::PublishPost,
              .onRefused = [onRefused](int code, const Json*) { return onRefused(code); },
              .book = book,
              .onGranted =
                  [onLate = std::move(onLate)](const Receipt& receipt) {
                      if (receipt.isLate) onLate();
                  },
              .onShown = std::move(onDone)});
}

void deletePosts(const std::vector<std::string>& logIds, std::function<void()> onDone, const std::string& failure)
{
    // The cast comes before the minus, as negating the unsigned size would wrap around: 3 posts
    // give -3.
    const auto book = [countThem = changingPostCount(-static_cast<int>(logIds.size()))](const Json&, Receipt&) {
        countThem();
    };
    // Pages compare their rows with the count, so the rows go first.
    const auto show = [onDone = std::move(onDone)](const Receipt& receipt) {
        onDone();
        showSlots(receipt);
    };
    makeDeal(
        {.send = [logIds](ReplyCallback reply) { NetworkDataHelper::lbDelLogReq(logIds, std::move(reply)); },
         .onRefused = telling({.error = GameErrorCode::DeletePosts, .plain = {{1, "700236"}}, .otherwise = failure}),
         .book = book,
         .onGranted = show});
}

void buyPostSlots(int count, ItemCount price, std::function<void()> onDone)
{
    const auto book = [count](const Json&, Receipt&) { game().lookbookLogLimit += count; };
    makeDeal({.send = [count](ReplyCallback reply) { NetworkDataHelper::lbAddLogLimitReq(count, std::move(reply)); },
              .price = {price},
              .onRefused = telling({.error = GameErrorCode::BuyPostSlots,
                                    .numbered = {{7, "500061"}, {9, texts::DidNotWork}},
                                    .otherwise = "600014"}),
              .costsKey = "usedim",
              .book = book,
              .destination = OnPostSlots,
              .report = showSlots,
              .onGranted = thenCall(std::move(onDone))});
}

std::optional<ItemCount> nextModelSlotPrice()
{
    // Prices go by the number of the purchase, so with 3 bought it is the 4th that is looked up.
    // Limit and price are read with the same ModelSlotSteps and must stay in step.
    const int bought = game().summaryData.lookbookModelCount;
    if (bought >= TaskConfigHelper::getMaxBuyCount(0, ModelSlotSteps)) return std::nullopt;
    return TaskConfigHelper::getTaskBuyPriceByTimes(bought + 1, 0, ModelSlotSteps);
}

void buyModelSlot(std::function<void()> onDone)
{
    const auto book = [](const Json&, Receipt&) { ++game().summaryData.lookbookModelCount; };
    makeDeal({.send = [](ReplyCallback reply) { NetworkDataHelper::lbAddModelReq(1, std::move(reply)); },
              .error = GameErrorCode::BuyEditorModel,
              .price = {nextModelSlotPrice().value_or(ItemCount())},
              .refusals = {{7, "500061"}},
              .costsKey = "usedim",
              .book = book,
              .destination = OnModelSlots,
              .onGranted = thenCall(std::move(onDone))});
}

// --- presents ---

int presentsAtHand(int itemId)
{
    ItemDataManager* items = ItemDataManager::getInstance();
    // With 3 small ones owned and 2 free ones this gives 5; the free stock doesn't count towards
    // large ones.
    return owned(itemId) + (itemId == Present::Small ? items->getLBRedFreePreCount() : 0);
}

void givePresent(int itemId, const std::string& logId, int eventId, std::function<void()> onDone)
{
    constexpr int RewardOrder = 3500;
    // The free stock decides what is paid, not what is asked for: with 1 free small one left the
    // price is one FreeSmall, without it one Small, and the server gets type 1 both times. Pass
    // Small or Large; FreeSmall itself would go out as type 2.
    const bool isFree = itemId == Present::Small && ItemDataManager::getInstance()->getLBRedFreePreCount() > 0;
    const int present = isFree ? Present::FreeSmall : itemId, type = itemId == Present::Small ? 1 : 2;
    makeDeal({.send = [=](ReplyCallback reply) { NetworkDataHelper::lbGivePreReq(logId, type, std::move(reply)); },
              .price = {{present, 1}},
              .onRefused = telling(refusalsOfPraise(GameErrorCode::GivePresent)),
              .rewardsKey = "reward",
              .book = bookPresent,
              .report = [=](const Receipt& receipt) { reportPresent(present, eventId, receipt); },
              .onGranted = thenCall(std::move(onDone)),
              .zOrder = RewardOrder});
}
