/*
 * Turns designing, dyeing and exchanging into a Deal that holds the request, the price and the
 * handling of refusals. All three pass through strike(), which adds the settings they share and
 * hands the deal to makeDeal(). Their report callbacks then work from the receipt or from captured
 * ids to move task progress on and send analytics. Designing differs in that the reply names the
 * piece made, so it fills the receipt itself.
 */
#include "Classes/game/util/studios/StudioDeals.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "config/StudioRules.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"

#include <algorithm>

namespace {

using StudioDeals::OnDone;

enum Destination { SpentOnDesign = 11, SpentOnDyeing = 144 };
// Given to paid designs and to exchanges. Free designs and dyeing pass no such text.
const std::map<int, std::string> Overtaken = {{30, texts::OfferHasChanged}};

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }

// The studios show what was gained themselves. `report` tells tasks and analytics.
void strike(Deal deal, const OnDone& onDone, std::function<void(const Receipt&)> report)
{
    // These three fields are set here for every studio deal, so a value that the caller put in
    // them would be lost.
    deal.show = Deal::Show::ByScreen;
    deal.report = std::move(report);
    deal.onGranted = [onDone](const Receipt& receipt) {
        // onDone may be empty, and calling an empty std::function throws.
        if (onDone) onDone(receipt.rewards);
    };
    makeDeal(std::move(deal));
}

std::vector<BrightmereEvent> spendingOf(const Receipt& receipt, Destination destination)
{
    std::vector<BrightmereEvent> events;
    // One event for each item that was spent, all with the same destination; a free dyeing has no
    // price to list.
    for (const auto& [item, count] : receipt.costs)
        events.push_back(BrightmereHelper::genConsumptionEvent(item, count, destination));
    return events;
}

// What tasks may ask of a new piece: the given traits, its item type and its styles.
engine::ValueList detailsOf(const DressItem& piece, const std::vector<std::string>& traits)
{
    engine::ValueList values(traits.begin(), traits.end());
    // The type is the id without its last four digits. Designing passes the codes of the piece's
    // paras as traits, dyeing its colour tags.
    values.emplace_back(piece.id / 10000);
    values.insert(values.end(), piece.styleTags.begin(), piece.styleTags.end());
    return values;
}

// --- designing ---

std::vector<ItemCount> priceOf(int recipeId, bool isFree)
{
    std::vector<ItemCount> price = DesignStudioConfigHelper::getRecipeDetail(recipeId);
    // A free design takes no more than the player has: if 5 are needed and she owns 3, the line
    // says 3. Otherwise the full counts stand and gold goes in front.
    if (isFree)
        for (auto& [item, count] : price) count = std::min(count, owned(item));
    else
        price.insert(price.begin(), {ItemId::Gold, DesignStudioConfigHelper::getRecipeGoldCost(recipeId)});
    // Drops materials of which a free design finds none, and the gold line of a recipe that costs
    // nothing.
    std::erase_if(price, [](ItemCount line) { return line.count <= 0; });
    return price;
}

void countForTasks(int itemId)
{
    // When the catalogue does not know the piece, the design still counts for tasks, but without
    // details.
    engine::ValueList details;
    if (const DressItem* piece = catalogue().getDressById(itemId)) {
        std::vector<std::string> codes;
        for (const DressItem::Para& para : piece->paras) codes.push_back(paraTypeToString(para.type));
        details = detailsOf(*piece, codes);
    }
    GameTaskUtils::addGameTaskPlane(GameTaskSource::Design, 1, details);
}

// The highest tier that is reached and not claimed, counted from 1; 0 for none.
int waitingTier(int eventId)
{
    const ActivityData& progress = GameManager::getInstance()->activityData;
    const auto tiers = ActivityHelper::getActivityTemplateRewardItems(ActivityTemplate::get(eventId));
    // Searched from the top down, so the first match is the highest. With tiers at 5, 10 and 20
    // tokens and a total of 12, the answer is 2; once that tier is claimed it is 1, if that one is
    // still open.
    for (int index = static_cast<int>(tiers.size()) - 1; index >= 0; --index)
        if (!progress.isClaimActivityReward(eventId, index) &&
            tiers[static_cast<std::size_t>(index)].tokenCount <= progress.getActivitySelfTotal(eventId))
            return index + 1;
    return 0;
}

void countForEvents(int recipeId, std::vector<BrightmereEvent>& analytics)
{
    ActivityData& progress = GameManager::getInstance()->activityData;
    // The two event types keep their recipes in different places: here among the reward slots of
    // the event's template, below in award rows of their own. An event that does not list the
    // recipe gets no progress.
    for (const int event : ActivityHelper::getOpenActivitysByType(ActivityType::ClothingDesign))
        if (std::ranges::any_of(ActivityHelper::getActivityTemplateRewardItems(ActivityTemplate::get(event)),
                                [recipeId](const auto& slot) { return slot.reward.itemId == recipeId; }))
            progress.addActivitySelfPlane(event, 1, recipeId);

    for (const int event : ActivityHelper::getOpenActivitysByType(ActivityType::ClothingDesignNew)) {
        if (std::ranges::count(ActivityHelper::getActivityTemplateRewardItems(event), recipeId,
                               &ActivityAwardTemplate::itemId) == 0)
            continue;
        progress.addActivitySelfPlane(event, 1, recipeId);
        analytics.push_back(BrightmereEvent("limitedDesign", {event, "4", "", recipeId}));
        // Asked after the progress has been added, so that a tier reached by this very design is
        // reported too.
        if (const int tier = waitingTier(event))
            analytics.push_back(BrightmereEvent("limitedDesign", {event, "5", tier}));
    }
}

void reportDesign(int recipeId, const Receipt& receipt)
{
    // The booking step leaves the receipt empty when the reply holds no valid item. Without this
    // check front() would read from an empty list.
    if (receipt.rewards.empty()) return;
    const int itemId = receipt.rewards.front().itemId;
    countForTasks(itemId);

    const SceneEntry* below = SceneManager::getInstance()->lastEntry();
    // lastEntry() may be null. A design made with the room as that entry sends this event as well
    // as the general one.
    if (below && below->number() == GameNumber::Room) AppsflyerHelper::trackEvent("roomtodesign", {{"item", recipeId}});
    AppsflyerHelper::trackEvent("design", {{"item", recipeId}});

    std::vector<BrightmereEvent> events = spendingOf(receipt, SpentOnDesign);
    countForEvents(recipeId, events);
    events.push_back(BrightmereEvent("design", {itemId / 10000, itemId}));
    events.push_back(BrightmereHelper::genSingleRewardItemEvent(itemId, 1, BrightmereSource::DesignStudio));
    // Spending, event progress, the design and the gained piece go out together in one call, in
    // that order.
    BrightmereHelper::trackEvent(events);
}

} // namespace

void StudioDeals::makeItem(int recipeId, bool isFree, OnDone onDone)
{
    const auto send = [recipeId, isFree](ReplyCallback reply) {
        if (isFree)
            NetworkDataHelper::makeFreeItem(recipeId, reply);
        else
            NetworkDataHelper::makeItem(recipeId, reply);
    };
    // Runs on the reply, because the piece comes from the server and not from the recipe's outcome
    // in the config.
    const auto book = [recipeId, isFree](const Json& reply, Receipt& receipt) {
        const int itemId = reply.getInt("item");
        if (itemId <= 0) return;
        // The price is worked out again here. For a free design it depends on what the player
        // owns, and that may have changed since the request was sent.
        receipt = {{{itemId, 1}}, priceOf(recipeId, isFree)};
        if (RecipeItem* recipe = catalogue().getRecipeById(recipeId)) {
            // Done only for a valid item, so a recipe is not marked as designed by a reply that
            // made nothing.
            recipe->isDesigned = true;
            recipe->setIsNewItem(false, true);
        }
    };
    // Paid and free designs differ in request, error code and price. A free one also has no text
    // of its own for refusals and offers no retry.
    strike({.send = send,
            .error = isFree ? GameErrorCode::MakeFreeItem : GameErrorCode::MakeItem,
            .price = priceOf(recipeId, isFree),
            .required = {"item"},
            .refusals = isFree ? std::map<int, std::string>() : Overtaken,
            .offersRetry = !isFree,
            .book = book},
           onDone, [recipeId](const Receipt& receipt) { reportDesign(recipeId, receipt); });
}

// --- dyeing ---

bool StudioDeals::isLockedForDyeing(int itemId)
{
    // Goes by the activation flag and not by the count. An item that the catalogue does not know
    // counts as never owned.
    const auto wasEverOwned = [](int id) {
        const ItemBase* item = catalogue().getItemById(id);
        return item && item->isActivated;
    };
    // The rule itself lives in studio_rules; it is handed these two questions so that it needs no
    // access to events or the catalogue.
    return studio_rules::isLockedForDyeing(
        itemId, [](int event) { return ActivityHelper::isOpen(event); }, wasEverOwned);
}

void StudioDeals::dyeItem(int targetId, int sourceId, bool isFree, OnDone onDone)
{
    std::vector<ItemCount> price;
    // A free dyeing leaves the price empty, so neither the source nor the materials are booked as
    // spent. Otherwise the source is one line of the price, before the materials.
    if (!isFree) {
        price = studio_rules::materialsOf(DyeingTemplate::get(targetId));
        price.insert(price.begin(), {sourceId, 1});
    }
    // For a free dyeing the server gets ForFree in place of the source. The real sourceId is still
    // used in the analytics below.
    const auto send = [targetId, source = isFree ? studio_rules::ForFree : sourceId](ReplyCallback reply) {
        NetworkDataHelper::dyeingItem(targetId, source, reply);
    };
    const auto report = [targetId, sourceId, isFree](const Receipt& receipt) {
        // Without a catalogue entry the task progress is skipped, while the analytics are sent all
        // the same. A free dyeing counts for tasks without details.
        if (const DressItem* piece = catalogue().getDressById(targetId))
            GameTaskUtils::addGameTaskPlane(GameTaskSource::Dyeing, 1,
                                            isFree ? engine::ValueList() : detailsOf(*piece, piece->colorTags));
        AppsflyerHelper::trackEvent("dyeing", {{"originalid", sourceId}, {"deyingid", targetId}});
        std::vector<BrightmereEvent> events = spendingOf(receipt, SpentOnDyeing);
        events.push_back(BrightmereHelper::genSingleRewardItemEvent(targetId, 1, BrightmereSource::DyeingStudio));
        BrightmereHelper::trackEvent(events);
    };
    // The result is known before the request, so it is given as goods and not read from the reply
    // by a booking step.
    strike({.send = send, .error = GameErrorCode::Dye, .price = price, .goods = {{targetId, 1}}}, onDone, report);
}

// --- exchanging ---

void StudioDeals::exchange(int chestId, const std::vector<int>& pieces, OnDone onDone)
{
    const bool isFree = chestId == studio_rules::ForFree;
    std::vector<ItemCount> price;
    // One line for each copy: the pieces 5, 5, 7 give three lines of 1, with 5 in two of them.
    for (const int piece : pieces) price.push_back({piece, 1});
    // The pieces are captured by value, as the caller's list may have changed or gone by the time
    // this runs. The report below does the same.
    const auto send = [chestId, pieces](ReplyCallback reply) {
        NetworkDataHelper::syntheticDrawItem(chestId, pieces, reply);
    };
    strike({.send = send,
            .error = GameErrorCode::Exchange,
            .price = price,
            .refusals = Overtaken,
            .offersRetry = !isFree,
            .source = BrightmereSource::FragmentSynthesis},
           onDone, [pieces](const Receipt&) {
               GameTaskUtils::addGameTaskPlane(GameTaskSource::SynthesisDraw, 1);
               // Carries the pieces that were sent, so a listener can tell them from others chosen
               // while the request was under way.
               engine::Events::get().dispatch("EVENT_PIECES_EXCHANGED", pieces);
           });
}
