// The event's own shop: fixed goods, of which some are limited and some come later.
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "events/ActivityModel.h"
#include "events/shops/BagShopView.h"
#include "events/shops/EventPass.h"

namespace {

// Supplies the goods, their limits and the purchase for the base class, which calls these
// overrides.
class LimitShopView : public BagShopView {
public:
    bool init(const PageRequest& request)
    {
        if (!BagShopView::init(request, "game/json/UI/System/event/event_39_mysteryshop.json")) return false;
        showGoods("item_rect", ShopConfigHelper::getItemsInEventStore(activityId));
        return true;
    }

private:
    Limit limitOf(int itemId) const override
    {
        Limit limit{ActivityModel::getInstance()->getLimitShopLimitTimes(activityId, itemId),
                    ShopConfigHelper::getEventStoreLimitTimes(itemId)};
        // Once the pass takes no more points, both numbers are made equal, so that nothing is left
        // to buy: 2 of 5 becomes 5 of 5, and a total of 0 becomes 1 of 1.
        if (itemId == ItemId::PassPoints && !event_pass::takesPoints())
            limit.bought = limit.total = std::max(1, limit.total);
        return limit;
    }
    bool isOnSale(int itemId) const override { return ShopConfigHelper::isEventStoreItemOpen(itemId); }
    int itemsPerLine(int itemId) const override { return ShopConfigHelper::getEventStoreItemNum(itemId); }
    int destination() const override { return 33; }

    Deal dealFor(const std::vector<int>& ids) override
    {
        // A local copy, because the two functions below may run after this view is gone. They hold
        // ids and event by value and never touch this.
        const int event = activityId;
        const auto count = [ids, event](const Json&, Receipt&) {
            // Counts one purchase for each entry, so an id that is in the list twice is counted
            // twice.
            for (const int id : ids) ActivityModel::getInstance()->addLimitShopLimitTimes(event, id, 1);
        };
        return {.send = [ids, event](ReplyCallback reply) { NetworkDataHelper::buyItem(ids, std::move(reply), event); },
                .book = count};
    }
};

} // namespace

ActivityViewBase* createLimitShopView(const PageRequest& request) { return create<LimitShopView>(request); }
