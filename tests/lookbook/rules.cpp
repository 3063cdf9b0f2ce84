/*
 * Checks that a price for several places adds up the table's steps: 50 and 80 make 130 of item
 * 20001.
 */
#include "Classes/game/lookbook/LookBookConfigHelper.h"
#include "config/tables/Shops.h"
#include "tests/support/Game.h"

#include <gtest/gtest.h>

TEST(LookBookRules, EachPlaceForALookCostsMore)
{
    Game game;
    game.table<StepChargeTemplate>({{.Key = "203", .priceNum = 50}, {.Key = "204", .priceNum = 80}});
    EXPECT_EQ(LookBookConfigHelper::getBuyLogLimitPrice(2, 3), (ItemCount{20001, 130}));
}
