// Dyeing, recipes, the treasure map and the nine-grid.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/EventRules.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Studios.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/EventRequest.h"
#include "events/LatticeConfig.h"

using namespace engine;

namespace {

// Returned by reference, so what the deals below write lands in the shared game state.
ActivityData& progress() { return GameManager::getInstance()->activityData; }
ItemDataManager& items() { return *ItemDataManager::getInstance(); }

} // namespace

// --- dyeing ---

int ActivityModel::getDyeingNum(int activityId)
{
    // Counts table entries rather than distinct items, so a colour that stands in two rows of the
    // event counts twice.
    int count = 0;
    for (const DyeingActivity& row : DyeingActivity::all()) {
        if (row.activityId != activityId) continue;
        // A colour of 0 is an empty place in the row and is never looked up. An item that isn't
        // found adds nothing.
        for (const int colour : {row.colour1, row.colour2})
            if (const ItemBase* item = colour ? items().getItemById(colour) : nullptr) count += item->isActivated;
    }
    return count;
}

void ActivityModel::sendBuyItemByLimitDyeing(int activityId, int itemId, int outfitId)
{
    // The reply code for a full wardrobe, which gets its own text in the refusals below.
    constexpr int NoRoom = 2;
    const auto takeDiamonds = [](const Json& reply, Receipt& receipt) {
        // The reply gives the price as a bare number, so it is turned into a diamond cost here
        // instead of being read through a costs key.
        receipt.costs = {{ItemId::Diamonds, bounded::amount(reply.getInt("cost"))}};
    };
    // Told after what she has spent.
    const auto gains = [](const Receipt& receipt) {
        return BrightmereHelper::genRewardItemEvents(receipt.rewards, BrightmereSource::Event);
    };
    makeEventDeal("/buyitemdyeingactivity", {{"activity_id", activityId}, {"itemid", itemId}, {"outfit_id", outfitId}},
                  {.error = GameErrorCode::BuyDyeingItems,
                   .refusals = {{NoRoom, texts::WardrobeIsFull}},
                   .rewardsKey = "reward",
                   .book = takeDiamonds,
                   .destination = SpentInEvent,
                   .analytics = gains,
                   .report = announcing("EVENT_BUY_ITEM_LIMITDYEING", itemId),
                   .withSkip = true,
                   .showRewardsAtEnd = true});
}

void ActivityModel::sendGetItemByLimitDyeing(int activityId, int rewardId)
{
    // The claim is counted only when the reply is booked, so a refused request leaves the reward
    // open. The ids are captured by value because the lambda outlives this call.
    const auto book = [=](const Json&, Receipt&) { progress().changeActivityRewardCount(activityId, rewardId, 1); };
    makeEventDeal("/receivedyeingactivity", {{"activity_id", activityId}, {"itemid", rewardId}},
                  {.error = GameErrorCode::DyeingItems,
                   .rewardsKey = "reward",
                   .book = book,
                   .source = BrightmereSource::Event,
                   .report = announcing("EVENT_GET_ITEM_LIMITDYEING", rewardId)});
}

// --- recipes ---

bool ActivityModel::isClaimRecipe(int activityId)
{
    // True also when the event has no award rows, as there is then nothing left to claim.
    return std::ranges::all_of(event_rules::awardRowsOf(activityId), [](const auto* row) { return owns(row->itemId); });
}

bool ActivityModel::isCanDesign(int activityId)
{
    // All three conditions must hold for the same row: no plane counted for the item in this
    // event, a recipe at hand, and the studio's word that it can be made. The recipe is looked up
    // before the studio is asked.
    return std::ranges::any_of(event_rules::awardRowsOf(activityId), [activityId](const auto* row) {
        return progress().getActivitySelfPlane(activityId, row->itemId) == 0 && items().getRecipeById(row->itemId) &&
               DesignStudioConfigHelper::isRecipeExecutable(row->itemId) == DesignStudioConfigHelper::Executable;
    });
}

void ActivityModel::sendClaimAllRecipe(int activityId)
{
    // The granted items travel with the event, so the page can show them itself. That is why the
    // deal leaves the showing to the screen.
    const auto showOnPage = [](const Receipt& receipt) {
        Events::get().dispatch("EVENT_LIMITCLOTHINGNEW_CLAIMRECIPE", receipt.rewards);
    };
    makeEventDeal("/getmakedrwaing", {{"activity_id", activityId}},
                  {.error = GameErrorCode::AllRecipes,
                   .rewardsKey = "rewards",
                   .onGranted = showOnPage,
                   .show = Deal::Show::ByScreen});
}

// --- the treasure map ---

void ActivityModel::sendRefreshTreatureReq(int activityId, int diamonds)
{
    constexpr int ForTreasures = 145; // among the destinations of what players spend
    // The hunt is read when this runs, not when the request is sent, so the values are those of
    // that moment. The price comes from the first cost in the receipt, or is 0 for a refresh that
    // cost nothing.
    const auto analytics = [activityId](const Receipt& receipt) {
        const FindTreasureActivityData& hunt = progress().getFindTreasureActivityData(activityId);
        const int paid = receipt.costs.empty() ? 0 : receipt.costs.front().count;
        return std::vector{BrightmereEvent("treasureHunt",
                                           {activityId, 2, hunt.luckPercent(), int{hunt.hasRareTreasure()}, "", paid})};
    };
    const auto refused = [](int code, const Json*) {
        // The page hears of the failure before the refusal is shown. Codes 2 and 3 have texts of
        // their own, and every other code shares the third.
        Events::get().dispatch("EVENT_FINDTREATURE_REFRISH_ERROR");
        showEventRefusal(GameErrorCode::TreasureMapRefresh, code,
                         TextHelper::translateEntryById(code == 2   ? "2433"
                                                        : code == 3 ? "2434"
                                                                    : "2432"));
        return true;
    };
    // Type 2 is a refresh paid with diamonds and type 1 one without: 30 diamonds send type 2,
    // while 0 sends type 1.
    makeEventDeal("/refreshtreasure",
                  {{"type", diamonds > 0 ? 2 : 1}, {"diamond", diamonds}, {"activity_id", activityId}},
                  {.error = GameErrorCode::TreasureMapRefresh,
                   .onRefused = refused,
                   .costsKey = "diamond",
                   .book = [](const Json& reply, Receipt&) { save::readNewTreasures(reply); },
                   .destination = ForTreasures,
                   .analytics = analytics,
                   .report = announcing("EVENT_FINDTREATURE_REFRISH_SUCCESS")},
                  {.unsteady = WhatWaitingChanges});
}

// --- the nine-grid ---

void ActivityModel::sendJiugonggeOpen(int activityId, int lattice, int cell)
{
    // The deal names no keys for rewards or costs, so this fills the receipt by hand. An item id
    // of 0 means that the reply holds no such item, and that part of the receipt is left alone.
    const auto open = [=](const Json& reply, Receipt& receipt) {
        const ItemCount found = firstItem(reply.get("item")), cost = firstItem(reply.get("cost"));
        if (found.itemId) {
            // The find is stored under its lattice and cell before the next lattice is checked for
            // unlocking, so that check can already count this cell.
            progress().setJiugonggeData(lattice, cell, found);
            receipt.rewards = {found};
        }
        if (cost.itemId) receipt.costs = {cost};
        progress().checkUnlock(LatticeConfig::getNextLatticeId(activityId, lattice));
    };
    // Analytics get one entry for each reward and so none for an empty cell, but the page is told
    // in either case. Lattices count from 0 here and from 1 in analytics, so lattice 0 is sent as
    // 1.
    const auto tell = [=](const Receipt& receipt) {
        for (const ItemCount& found : receipt.rewards)
            BrightmereHelper::trackSingleEvent("luckyLotto", {activityId, 3, lattice + 1, found.itemId});
        Events::get().dispatch("EVENT_JIUGONGGE_OPEN", cell);
    };
    makeEventDeal("/lattice", {{"activity_id", activityId}, {"latticedisk", lattice}, {"latticeid", cell}},
                  {.error = GameErrorCode::NineGrid, .book = open, .report = tell});
}
