#pragma once

#include <cstdint>

class PBase;

// Whether the player can pay. If she has less, she is shown where to get more. Of what can't be got that way the text
// says that she lacks it; its placeholder is "<item>" or "<money>". A price without a currency is paid.
//
//     if (!affordOrShowShortage(this, ItemId::Diamonds, price)) return;
//
// StoreDeals.h has the same for several lines of a shopping bag.
bool affordOrShowShortage(PBase* scene, int currency, int64_t price, int zOrder = 2000, const char* textId = "1111");
