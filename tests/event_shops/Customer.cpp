/*
 * Goes by way of the map to an event's page, and clears bought goods away; a failed ASSERT_TRUE
 * leaves only the helper, not the test.
 */
#include "tests/event_shops/Customer.h"

void Customer::visit(int event)
{
    backToMap();
    ASSERT_TRUE(openEvent(event));
    player.wait(0.8);
}

void Customer::takeGoods()
{
    ASSERT_TRUE(player.waitFor("item_detail", 5));
    player.wait(0.5);
    closePopups();
}
