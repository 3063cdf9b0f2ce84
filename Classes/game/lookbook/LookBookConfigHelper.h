#pragma once

#include "config/ItemCount.h"

class LookBookConfigHelper {
public:
    // What more places for posts cost, after some were bought already.
    static ItemCount getBuyLogLimitPrice(int bought, int count);
};
