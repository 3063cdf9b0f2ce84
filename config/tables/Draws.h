#pragma once

#include "config/ConfigColumns.h"

// A kind of draw and its prices for one and for ten. `type` 1 takes gold, 2 diamonds, 3 the ticket `TikectId`. `tag2`
// draws are free each time.
CONFIG_TABLE(DrawTypeTemplate, string(Key), int(type), int(cost1), int(discount1), int(cost10), int(discount10),
             int(bonus10), int(tag2), int(CDType), int(CDNum), int(TokenId), int(TokenNum), int(TikectId),
             string(ImgNormal), string(ImgLimit), int(FirsttimeDraw))

// A prize of the draw `dropID`. With `Collection` it is an exclusive package, whose items are those of the package
// `itemID` in DropTemplate.
CONFIG_TABLE(DressDrawTemplate, string(Key), int(dropID), int(itemID), string(Info), int(weight), bool(Collection),
             int(LuckyValue), bool(limitTime))

// An item in the collection album of the draw `dropID`. `limit` ones belong to rate-up events.
CONFIG_TABLE(DrawCollectionTemplate, string(Key), int(dropID), int(groupID), int(itemID), string(Info), bool(limit),
             bool(upTag))

// A treasure chest of the synthesis studio, with three packages of DropTemplate. It is closed with `Lock` "TRUE".
CONFIG_TABLE(SyntheticDrawTemplate, string(Key), string(info), string(icon), int(star), int(num), int(dropfirst),
             int(drop1id), int(drop1rate), int(drop2id), int(drop2rate), int(drop3id), int(drop3rate),
             string(drop1icon), string(drop1text), string(drop2icon), string(drop2text), string(drop3icon),
             string(drop3text), string(drop4icon), string(drop4text), string(tips), string(Lock))

// A token on sale in the limited-time draw, by item id.
CONFIG_TABLE(LotteryTemplate, string(Key), int(num), int(price), int(currency))

// A board of the nine-grid event. `ItemId` lists its goals, separated by ";".
CONFIG_TABLE(LatticeTemplat, string(Key), string(ItemId), int(DropId), int(TokenId), int(TokenNum), int(LatticeNum),
             string(Icon), int(EventID), string(PopupBG), string(BackCard))
