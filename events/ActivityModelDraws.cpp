// Dyeing, recipes, the treasure map and the nine-grid.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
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

ActivityData& progress() { return GameManager::getInstance()->activityData; }
ItemDataManager& items() { return *ItemDataManager::getInstance(); }

} // namespace

// --- dyeing ---

int ActivityModel::getDyeingNum(int activityId)
{
    int count = 0;
    for (const DyeingActivity& row : DyeingActivity::all()) {
        if (row.activityId != activityId) continue;
        for (const int colour : {row.colour1, row.colour2})
            if (const ItemBase* item = colour ? items().getItemById(colour) : nullptr) count += item->isActivated;
    }
    return count;
}

void ActivityModel::sendBuyItemByLimitDyeing(int activityId, int itemId, int outfitId)
{
    const auto onBought = [itemId](const Json& reply) {
        EventBooking booking;
        booking.pay({{ItemId::Diamonds, bounded::amount(reply.getInt("cost"))}}, SpentInEvent);
        const std::vector<ItemCount> rewards = booking.receive(reply.find("reward"));
        booking.track();
        if (rewards.size() <= 1)
            Events::get().dispatch("EVENT_SHOW_AWARD", rewards);
        else
            Events::get().dispatch("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA",
                                   GetRewardEvnetData{.withSkip = true, .showRewardsAtEnd = true, .rewards = rewards});
        Events::get().dispatch("EVENT_BUY_ITEM_LIMITDYEING", itemId);
    };
    sendEventRequest("/buyitemdyeingactivity",
                     {{"activity_id", activityId}, {"itemid", itemId}, {"outfit_id", outfitId}},
                     GameErrorCode::BuyDyeingItems, onBought);
}

void ActivityModel::sendGetItemByLimitDyeing(int activityId, int rewardId)
{
    const auto onClaimed = [activityId, rewardId](const Json& reply) {
        EventBooking booking;
        const std::vector<ItemCount> rewards = booking.receive(reply.find("reward"));
        booking.track();
        progress().changeActivityRewardCount(activityId, rewardId, 1);
        Events::get().dispatch("EVENT_SHOW_AWARD", rewards);
        Events::get().dispatch("EVENT_GET_ITEM_LIMITDYEING", rewardId);
    };
    sendEventRequest("/receivedyeingactivity", {{"activity_id", activityId}, {"itemid", rewardId}},
                     GameErrorCode::DyeingItems, onClaimed);
}

// --- recipes ---

bool ActivityModel::isClaimRecipe(int activityId)
{
    return std::ranges::all_of(event_rules::awardRowsOf(activityId),
                               [](const auto* row) { return items().getItemCountById(row->itemId) > 0; });
}

bool ActivityModel::isCanDesign(int activityId)
{
    return std::ranges::any_of(event_rules::awardRowsOf(activityId), [activityId](const auto* row) {
        return progress().getActivitySelfPlane(activityId, row->itemId) == 0 && items().getRecipeById(row->itemId) &&
               DesignStudioConfigHelper::isRecipeExecutable(row->itemId) == DesignStudioConfigHelper::Executable;
    });
}

void ActivityModel::sendClaimAllRecipe(int activityId)
{
    sendEventRequest(
        "/getmakedrwaing", {{"activity_id", activityId}}, GameErrorCode::AllRecipes, [](const Json& reply) {
            Events::get().dispatch("EVENT_LIMITCLOTHINGNEW_CLAIMRECIPE", receiveItems(reply.find("rewards")));
        });
}

// --- the treasure map ---

void ActivityModel::sendRefreshTreatureReq(int activityId, int diamonds)
{
    const auto onRefreshed = [](const Json& reply) {
        constexpr int ForTreasures = 145; // among the destinations of what players spend
        const int event = reply.getInt("activity_id"), paid = bounded::amount(reply.getInt("diamond"));
        const FindTreasureActivityData& hunt = save::readNewTreasures(reply);
        EventBooking booking;
        if (paid > 0) booking.pay({{ItemId::Diamonds, paid}}, ForTreasures);
        booking.report("treasureHunt", {event, 2, hunt.luckPercent(), int{hunt.hasRareTreasure()}, "", paid});
        booking.track();
        Events::get().dispatch("EVENT_FINDTREATURE_REFRISH_SUCCESS");
    };
    const auto onRefused = [](int code) {
        Events::get().dispatch("EVENT_FINDTREATURE_REFRISH_ERROR");
        return TextHelper::translateEntryById(code == 2 ? "2433" : code == 3 ? "2434" : "2432");
    };
    NetworkData options = EventRequestOptions;
    options.unsteady = WhatWaitingChanges;
    sendEventRequest("/refreshtreasure",
                     {{"type", diamonds > 0 ? 2 : 1}, {"diamond", diamonds}, {"activity_id", activityId}},
                     GameErrorCode::TreasureMapRefresh, onRefreshed, options, onRefused);
}

// --- the nine-grid ---

void ActivityModel::sendJiugonggeOpen(int activityId, int lattice, int cell)
{
    const auto onOpened = [activityId, lattice, cell](const Json& reply) {
        const ItemCount found = firstItem(reply.get("item")), cost = firstItem(reply.get("cost"));
        if (found.itemId) {
            progress().setJiugonggeData(lattice, cell, found);
            receiveItems(std::vector{found});
        }
        progress().checkUnlock(LatticeConfig::getNextLatticeId(activityId, lattice));
        if (cost.itemId) payItems({cost});
        if (found.itemId) {
            Events::get().dispatch("EVENT_SHOW_AWARD", std::vector{found});
            BrightmereHelper::trackSingleEvent("luckyLotto", {activityId, 3, lattice + 1, found.itemId});
        }
        Events::get().dispatch("EVENT_JIUGONGGE_OPEN", cell);
    };
    sendEventRequest("/lattice", {{"activity_id", activityId}, {"latticedisk", lattice}, {"latticeid", cell}},
                     GameErrorCode::NineGrid, onOpened);
}
