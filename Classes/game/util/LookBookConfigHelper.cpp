/*
 * Adds up the stepped prices of the next purchases: with 2 bought and a count of 3, steps 203 to
 * 205.
 */
#include "Classes/game/util/LookBookConfigHelper.h"

#include "config/tables/Shops.h"

ItemCount LookBookConfigHelper::getBuyLogLimitPrice(int bought, int count)
{
    constexpr int diamonds = 20001, beforeFirstStep = 200;
    ItemCount price{diamonds};
    for (int i = 1; i <= count; ++i) price.count += StepChargeTemplate::get(beforeFirstStep + bought + i).priceNum;
    return price;
}
