/*
 * Taps through the store: a good is selected first, then bought through the popup that asks or put
 * in the bag.
 */
#include "tests/store/Shopping.h"

DressStore* Shopping::enterStore() { return dynamic_cast<DressStore*>(go("shop_button", GameNumber::DressStore)); }

void Shopping::askFor(int id)
{
    select(id);
    tapIn(good(id), "item_buy_mask");
}

void Shopping::buy(int id)
{
    askFor(id);
    tap("button_002");
    closePopups();
}

void Shopping::putInBag(int id)
{
    select(id);
    tapIn(good(id), "addbag_layer", 1.5);
}
