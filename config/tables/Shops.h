#pragma once

#include "config/ConfigColumns.h"

// A good of the boutique, by item id. `tag1` is its category, `tag2` "hot" puts it on the first page. The level
// `levellimit` unlocks it. `additem` is the batch in which it came, `levelshow` lists levels that suggest it
// (";101;205;").
CONFIG_TABLE(FashionshopTemplate, string(Key), string(name), int(moneytype), int(price), string(tag1), string(tag2),
             int(arrange), int(levellimit), int(additem), string(levelshow))

// A timed sale in the boutique, by item id: from the config time `startime` for `endtime` hours.
CONFIG_TABLE(FashionshopSaleTemplate, string(Key), string(name), int(moneytype), int(price), int(arrange), int(sale),
             int(startime), int(endtime))

// A good of the store for the token `moneytype`, by item id; columns as in FashionshopTemplate. It is sold from the
// config time `time` on, and more than once only with `Repetition`.
CONFIG_TABLE(TokenshopTemplate, string(Key), string(name), int(moneytype), int(price), string(tag1), string(tag2),
             int(arrange), int(levellimit), bool(Repetition), int(time), int(additem))

// A timed sale in a token store, by item id: from the config time `startime` for `endtime` hours.
CONFIG_TABLE(TokenshopSaleTemplate, string(Key), string(name), int(moneytype), int(price), int(arrange), int(sale),
             int(startime), int(endtime))

// An offer of the mystery store, by offer id. `discount` is the percentage of the price that is paid, `discountT` the
// same during a timed event.
CONFIG_TABLE(MysteryshopTemplate, string(Key), int(itemID), int(itemNum), int(weight), int(tokenType), int(Price),
             int(discount), int(discountT))

// A good of the recycle shop, by item id.
CONFIG_TABLE(ItemRecycleLibTemplate, string(Key), int(Part), int(Weight), string(MoneyType), int(Price), int(LimtTimes),
             int(FirstData), string(PackageID), string(FirstEvent), int(Outfit), string(OutfitID), int(DyeingType),
             run(string, Tag, 4))

// A good of an event's shop, by item id. `sale` is the percentage of the price that is paid. It can be bought
// `limitTimes` times (0: no limit) from the config time `OpenTime` on.
CONFIG_TABLE(EventshopLimitTemplate, string(Key), string(name), int(moneytype), int(price), int(arrange), int(sale),
             int(limitTimes), int(ActivityId), string(OpenTime), int(num))

// An outfit of the bargain event, by its place 1 to 3. Each discount is a percentage taken off.
CONFIG_TABLE(DiscountTemplate, string(Key), int(PackageId), string(ClothesName), int(Price), run(int, Discount, 3),
             run(int, DiscountNum, 3), string(Clothes), string(ClothesIcon))

// The price of the n-th purchase of something, where n is the key modulo 100 and `type` tells what is bought.
CONFIG_TABLE(StepChargeTemplate, string(Key), int(type), int(priceType), int(priceNum))
