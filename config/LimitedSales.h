#pragma once

#include "config/tables/Events.h"

#include <array>
#include <cstdio>

// The gift packages of a limited sale.
struct LimitedSale {
    std::array<int, 2> singles{};
    int bundle = 0;
};

// Its event names them in `Para`: "first;second;bundle". All are 0 unless it names three.
inline LimitedSale limitedSaleOf(const ActivityTemplate& event)
{
    LimitedSale sale;
    const int found = std::sscanf(event.Para.c_str(), "%9d;%9d;%9d", &sale.singles[0], &sale.singles[1], &sale.bundle);
    return found == 3 ? sale : LimitedSale();
}
