#pragma once

#include "config/ConfigColumns.h"

// An offer of the purchase store, by goods id. `IapId` is the platform store's product id, of those sold for real
// money. `PriceType` 0 is nothing, 1 gold, 2 diamonds, anything else an item. It can be had `FreeTimes` times for
// nothing or bought `LimitTimes` times until the daily reset (`CDType` 1) or within `CDNum` minutes.
CONFIG_TABLE(IAPTemplate, string(Key), string(IapId), string(Page), string(Icon), string(Model), string(ItemName),
             int(ItemId), int(ItemNum), string(BonusName), int(BonusId), int(BonusNum), int(PriceType), int(Price),
             string(Discount), int(LimitTimes), int(FreeTimes), int(CDType), int(CDNum), string(Show), int(Platform),
             int(arrange), int(LuckyValue))

// A gift package, by package id. `PriceType` 1 is gold, 2 diamonds, 3 real money, 5 nothing, 6 and 7 tokens. It is sold
// from the config time `StartTime` for `OpenTime` hours (0: for ever); up to 1000000000, `StartTime` is the level that
// offers it. `TaskStart` is the level to be cleared first.
CONFIG_TABLE(PackageTemplate, string(Key), string(IapId1), string(IapId2), string(PackageName), int(Class),
             string(Icon), bool(Type), string(Model), int(PriceType), int(Price), float(Original), bool(TopLeftType),
             string(TopLeftText), int(StartTime), int(OpenTime), int(LimitType), int(LimitTimes), int(TaskID),
             string(Text), string(Banner), int(arrange), int(TaskStart), bool(Show), int(Platform),
             run(int, ItemId, 20), run(int, ItemNum, 20), bool(Popup), run(string, PopupIcon, 3), int(PopupUIType),
             int(LuckyValue), int(contribution), int(page))

// What the model wears to show a package, by package id.
CONFIG_TABLE(PackageViewTemplate, string(Key), run(int, part, 12))

// A rule for offering a package in a popup. Type 1: after the level `levelPara`.
CONFIG_TABLE(PackagePopupTemplate, string(Key), int(packageId), int(type), int(packagePara), int(levelPara),
             int(energyPara), int(goldPara))

// A coupon that buys the package `packId` through another store product, by item id.
CONFIG_TABLE(CouponTemplate, string(Key), string(iapId), int(packId))

// An offer of the outside payment service.
CONFIG_TABLE(CodaCashItemTemplate, string(Key), int(GameType), int(GameTypeID), string(IapId), int(Class),
             string(ItemName1), string(ItemName2), string(Icon), int(LimitType), int(LimitTimes), int(StartTime),
             int(OpenTime), int(Rank), run(int, ItemId, 12), run(int, ItemNum, 12), string(Remark))

// A package of the choose-one-of-three event.
CONFIG_TABLE(ChooseTemplate, string(Key), string(name), int(activityID), int(TokenId), int(TokenNum), int(Price),
             run(int, ItemId, 10), string(banner))

// A package, by package id, for which the player picks `RangeNum` others: those of DesireSupplyTemplate with the same
// event and tier.
CONFIG_TABLE(DesirePurchaseTemplate, string(Key), int(activityNum), int(GearType), int(RangeNum))

// A package offered for picking.
CONFIG_TABLE(DesireSupplyTemplate, string(Key), int(PackageId), int(activityNum), int(GearType), int(arrange))

// A tier of the accumulated recharge event. Rewards with a count of 0 are left out.
CONFIG_TABLE(RechargeReward, string(Key), int(item1ID), int(item1Num), int(item2ID), int(item2Num), int(item3ID),
             int(item3Num), int(item4ID), int(item4Num), int(item5ID), int(item5Num))
