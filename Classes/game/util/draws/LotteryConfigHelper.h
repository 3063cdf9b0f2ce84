#pragma once

#include "config/ItemCount.h"

#include <string>
#include <vector>

// Draws: their prices, collections and exclusive packages.
class LotteryConfigHelper {
public:
    // The currency and the amount.
    static ItemCount getLotteryPrice(int drawType, bool tenfold);
    // The ticket that pays for a draw.
    static int getLotteryCardId(int drawType);
    static ItemCount getLotteryToken(int drawType);

    struct Pictures {
        std::string normal, limited;
    };
    static Pictures getLotteryAdsImgPath(int drawType);

    // Nothing in the game calls these.
    static int getLotteryDiscount1(int drawType);
    static int getLotteryDiscount10(int drawType);

    // --- Collections. Limited ones are there only while a rate-up event runs ---

    struct CollectionCount {
        int total = 0, owned = 0;

        bool operator==(const CollectionCount&) const = default;
    };
    static CollectionCount getLotteryCollectionCount(int drawType, bool limited);

    struct CollectionGroup {
        int groupId = 0;
        std::vector<int> entryIds; // keys of DrawCollectionTemplate

        bool operator==(const CollectionGroup&) const = default;
    };
    static std::vector<CollectionGroup> getLotteryCollectionItemsByTypeWithLimit(int drawType, bool limited);

    // Nothing in the game calls these.
    static bool haveLimitLotteryCollections(int drawType);
    static std::vector<CollectionGroup> getLotteryCollectionItemsByType(int drawType);

    // --- Exclusive packages, those with the best items first ---

    static std::vector<int> getExclusiveItemListInLottery(int packageId);
    static int getPackageMaxStar(int packageId);
    static bool comparePackage(int one, int other);

    // Nothing in the game calls this.
    static std::vector<int> getLotteryExclusivePackageList(int drawType);
};
