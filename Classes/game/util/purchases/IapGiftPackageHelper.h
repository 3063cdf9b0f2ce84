#pragma once

#include "config/ItemCount.h"

#include <vector>

struct PackageTemplate;
struct PackageViewTemplate;

// What is in a gift package.
class IapGiftPackageHelper {
public:
    static std::vector<ItemCount> getGiftPackageRewardItems(const PackageTemplate& row);
    // None for a package that isn't there.
    static std::vector<ItemCount> getGiftPackageRewardItems(int packageId);

    // What the model wears to show a package, and the place 1 to 12 of each piece.
    struct Part {
        int itemId = 0;
        int place = 0;

        bool operator==(const Part&) const = default;
    };
    static std::vector<Part> getGiftPackageRewardItems(const PackageViewTemplate& row);
};
