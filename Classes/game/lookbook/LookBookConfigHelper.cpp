/*
 * Sums one step price in diamonds for each further place: with 2 bought and 3 wanted, steps 203 to
 * 205.
 */
#include "Classes/game/lookbook/LookBookConfigHelper.h"

#include "Classes/game/util/items/ItemIds.h"
#include "config/tables/Shops.h"

ItemCount LookBookConfigHelper::getBuyLogLimitPrice(int bought, int count)
{
    constexpr int beforeFirstStep = 200;
    ItemCount price{ItemId::Diamonds};
    for (int i = 1; i <= count; ++i) price.count += StepChargeTemplate::get(beforeFirstStep + bought + i).priceNum;
    return price;
}
