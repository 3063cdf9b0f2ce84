/*
 * Looks up the share bonus row for a share count.
 */
#pragma once

#include "config/tables/General.h"

class ShareBonusConfigHelper {
public:
    static const ShareBonusTemplate* getShareBonusConfigByShareCount(int count)
    {
        return ShareBonusTemplate::find(count);
    }
};
