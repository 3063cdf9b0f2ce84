#pragma once

#include "config/ConfigColumns.h"

// An item of any kind, by item id: clothes, materials, currencies, boxes, cards and so on. `currency` is the item that
// pays `price1`. `hide` is 1 for a visible item, 0 for a hidden one, or the config time at which it appears. Nobody can
// hold more than `limit` (0: no limit). Coupons are open from `startTime` for `openTime` hours.
CONFIG_TABLE(ItemTemplate, string(Key), string(name), int(type), int(currency), int(price1), int(hide), int(reward),
             int(limit), int(star), string(icon), string(ani), string(tips), int(startTime), int(openTime))

// Where an item can be had, by item id. Each column lists ids within one source, separated by ";".
CONFIG_TABLE(ItemAccessTemplate, string(Key), string(dressShop), string(mysShop), string(crownShop), string(trophyShop),
             string(heartShop), string(resolveShop), run(string, lottery, 3), string(recipe), string(achievement),
             string(outfit), string(dyeing), string(synthetic), string(activity), string(signin), string(contest),
             string(onetimeRewardTask), string(iapGiftPkg), string(limitTimeReward), string(randomBox),
             run(string, rewardTask, 5), string(upgrade))

// How a piece of clothing is drawn, tagged and scored, by item id. `modelpath1` and `modelpath2` name the pictures of
// its two pieces. Of each pair of parameters (`paraA1`, `paraA2`) only one counts: the first if it is at least 1. `HSL`
// holds three numbers that shift the colour, such as "(20,0.1,0)".
CONFIG_TABLE(DressTemplate, string(Key), string(name), int(part), bool(combination), string(modelpath1),
             string(modelpath2), string(adjustPara), run(string, style, 3), string(Material1), string(Material2),
             string(part1), string(part2), run(string, color, 3), string(event), int(paraA1), int(paraA2), int(paraB1),
             int(paraB2), int(paraC1), int(paraC2), int(paraD1), int(paraD2), int(paraE1), int(paraE2), int(arrange),
             string(HSL), string(tipsShadow), int(showType), bool(headModel))

// A piece of clothing that everybody wears by default, by item id.
CONFIG_TABLE(DressDefaultTemplate, string(Key), int(num))

// Where the two pieces of a piece of clothing lie on the model, by item id.
CONFIG_TABLE(DressPosTemplate, string(Key), float(posX), float(posY), float(posX2), float(posY2))

// The lowest score for each grade, by item type (an item's id divided by 10000).
CONFIG_TABLE(DressScoreTemplate, string(Key), int(SS), int(S), int(A), int(B))

// A piece of clothing that replaces a part of the body's picture, by item id. With `hide` 1 it is a special model.
CONFIG_TABLE(ModelTemplate, string(Key), string(topPath), float(topX), float(topY), string(bottomPath), float(bottomX),
             float(bottomY), int(hide))

// An option of a filter. `FilterType` 1 are styles, 3 colours, 4 materials, 5 tags of lookbook posts; `TextId` is the
// tag itself.
CONFIG_TABLE(NewFilterTemplate, string(Key), int(FilterType), string(TextId))

// The shop data of a room background, by item id.
CONFIG_TABLE(BackgroundTemplate, string(Key), int(getType), int(currency), int(price1), int(arrange))

// A greeting card or letter paper, by item id, with the place and size of its text. `getType` 1 can be bought.
CONFIG_TABLE(GreetingcardTemplate, string(Key), int(getType), int(currency), int(price1), int(arrange),
             float(locationx), float(locationy), float(weight), float(height))

// A template for greeting cards, by item id, with `sticker` text frames. `getType` 1 is free, 2 can be bought.
CONFIG_TABLE(CoverTemplate, string(Key), int(getType), int(currency), int(price1), int(sticker), int(arrange),
             string(jsonFile), bool(isclip))

// What a random box holds, by item id: the items of one or two packages (DropTemplate). `outfit` 1 holds an outfit.
CONFIG_TABLE(RandomBoxTemplate, string(Key), string(approach), int(dropType1), int(dropId1), int(weight1),
             int(dropId1Para), int(dropType2), int(dropId2), int(weight2), int(outfit), string(approach2))

// What the model wears to show a random box, by the box's item id.
CONFIG_TABLE(RandomBoxViewTemplate, string(Key), run(int, part, 12))

// One item of a reward package. The rows with the same `dropID` are the package; its icon is that of the first.
CONFIG_TABLE(DropTemplate, string(Key), int(dropID), int(itemID), int(itemNum), int(weight), string(icon))

// A gift of the favour-point event, by item id, and its value in the two modes of the gift dialog.
CONFIG_TABLE(GiftTemplate, string(Key), int(num1), int(num2))
