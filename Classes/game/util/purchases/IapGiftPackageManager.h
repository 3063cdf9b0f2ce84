#pragma once

#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "framework/Singleton.h"

#include <map>
#include <optional>
#include <vector>

// All gift packages while a player is logged in. Each save builds them anew: keep a package's id, not the package.
class IapGiftPackageManager : public AccountModel<IapGiftPackageManager> {
public:
    // From the tables, as for a player who has bought nothing.
    void initWithPackageTemplateConfig();
    void clearGiftPkgData();

    // Null for a package that isn't there.
    IapGiftPackageItem* getIapGiftPkgItemById(int id);
    // The one that a level activates.
    IapGiftPackageItem* getIapTaskGiftPkgItemByTaskId(int levelId);
    // The price of an outfit of DiscountTemplate, for which all players together have paid in so many tokens.
    void setBargain(int outfit, int tokens);

    // --- packages that are open ---

    using Packages = std::vector<IapGiftPackageItem*>;
    // By their ids; sorted ones as they are shown.
    Packages getOpenedGiftPkgItems(bool sorted);
    Packages getOpenedGiftPkgItems(bool sorted, bool onPageTwo);
    // Only those whose level has been cleared.
    Packages getOpenedGiftPkgItemsByTagType(PackageTagType tag, bool sorted);
    // Those that bring an item; sorted ones tab by tab.
    Packages getOpenedGiftPkgItemsByRewardId(int itemId, bool sorted);
    // Whether one can be had for nothing.
    bool hasFreePkg();

    // Those of levels that can still be bought.
    // Nothing in the game calls this.
    Packages getOpenTaskGiftPkg();

    // --- packages for levels ---

    // The level's package while it is open and can be bought, else null.
    IapGiftPackageItem* getOfferedTaskGiftPkg(int levelId);
    // Counts results of a level. True when that has activated its package: the server wants to know.
    bool addTaskIapGiftPkgPlane(int levelId, int amount, ScoreRank rank);
    // The package to offer after this level, if the player hasn't seen the offer.
    std::optional<int> isActivateTaskGiftPush(int levelId);

    // --- how far the player is on the way to the best content of a random box, by the box's package ---

    int getPkgGuaranteedTimes(int id) const;
    void setPkgGuaranteedTimes(int id, int count) { guaranteed_[id] = count; }
    void clearPkgGuaranteedTimes() { guaranteed_.clear(); }

    // Nothing in the game calls this.
    int addPkgGuaranteedTimes(int id) { return ++guaranteed_[id]; }

private:
    std::map<int, IapGiftPackageItem> packages_;
    std::map<int, IapGiftPackageItem*> levelPackages_; // by level
    std::map<int, int> guaranteed_;
};
