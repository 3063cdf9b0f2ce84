/*
 * Tells which sales run at one moment: the event of all sales of that kind must be open, and the
 * sale's own time window must contain now. Time and event flags are read when the object is made
 * and don't follow later changes, so one object serves a whole page and a later question needs a
 * new one.
 */
#pragma once

#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Shops.h"

// Which sales run at one moment.
class ShopSales {
public:
    static constexpr int boutiqueEvent = 21, tokenEvent = 27;

    static bool isEventOpen(int eventType) { return !GameQuestions::get().openEvents(eventType).empty(); }

    template <class Sale>
    static TextHelper::TimeWindow windowOf(const Sale& sale)
    {
        return TextHelper::configWindow(sale.startime, sale.endtime);
    }

    int64_t now = ScheduleManager::getServerTime();
    bool boutique = isEventOpen(boutiqueEvent);
    bool tokens = isEventOpen(tokenEvent);

    // The sale of a good that runs now, or none.
    const FashionshopSaleTemplate* inBoutique(int itemId) const
    {
        return boutique ? running(FashionshopSaleTemplate::find(itemId)) : nullptr;
    }
    const TokenshopSaleTemplate* forTokens(int itemId) const
    {
        return tokens ? running(TokenshopSaleTemplate::find(itemId)) : nullptr;
    }

private:
    template <class Sale>
    const Sale* running(const Sale* sale) const
    {
        // A good without a sale comes in as null.
        return sale && windowOf(*sale).contains(now) ? sale : nullptr;
    }
};
