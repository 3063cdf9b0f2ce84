#pragma once

#include "config/ItemCount.h"

#include <cstdint>
#include <vector>

class PBase;

// Whether the player can pay. If she has less, she is shown where to get more. Of what can't be got that way the text
// says that she lacks it; its placeholder is "<item>" or "<money>". A price without a currency is paid.
//
//     if (!affordOrShowShortage(this, ItemId::Diamonds, price)) return;
//
// A Deal that names its price asks this itself. Ask before it only where another question comes in between, or where
// she is told in other words.
bool affordOrShowShortage(PBase* scene, int currency, int64_t price, int zOrder = 2000, const char* textId = "1111");
// For a price in several currencies. A shortage of diamonds is shown before all others, and ends a guide that would lie
// over it. StoreDeals.h has the same for the lines of a shopping bag.
bool affordOrShowShortage(PBase* scene, const std::vector<ItemCount>& price, int zOrder = 2000,
                          const char* textId = "1111");

// Whether she may hold so many more of all these; if not, she is told. A Deal asks this for its `goods`.
bool hasRoomOrTell(PBase* scene, const std::vector<ItemCount>& goods);
