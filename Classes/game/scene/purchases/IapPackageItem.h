#pragma once

#include "Classes/game/menu/MenuItemBase.h"

#include <optional>
#include <string>

class IapGiftPackageItem;

// A gift package in the lists of the purchase store, and the words in which all screens tell of packages.
class IapPackageItem : public MenuItemBase {
public:
    // As a copy of one of the templates in the store's layout.
    bool init(const QzLayerJson* templates, int packageId);
    int packageId() const { return packageId_; }

    void initCooldownView();
    // All that follows from how often it has been bought.
    void reloadBuyedCountData();

    // --- words (IapPackageItemTexts.cpp) ---

    // "2d 3h", "5h"; nothing for a time that is over.
    static std::string getCdToStr(int seconds);
    // "Ends in 2d 3h"; none for a package that is closed or doesn't close.
    static std::optional<std::string> getCooldownStr(const IapGiftPackageItem& package);
    // The time alone, or nothing.
    static std::string getCooldownStrByItem(const IapGiftPackageItem& package);
    // How many are left, or when there are more; none without a limit.
    static std::optional<std::string> getLimitCountStr(IapGiftPackageItem& package);
    static std::string getNewPriceStr(const IapGiftPackageItem& package);
    static std::optional<std::string> getOldPriceStr(const IapGiftPackageItem& package);

    // Of the random box that a package sells, else 0: after how many the best comes for sure, how many pieces there
    // are to collect, and how many of them the player owns.
    static int getRandomBoxGuaranteedNum(const IapGiftPackageItem& package);
    static int getRandomBoxAllNum(const IapGiftPackageItem& package);
    static int getRandomBoxCollectedNum(const IapGiftPackageItem& package);

private:
    struct Look;
    void refreshRandomBox(const IapGiftPackageItem& package);

    int packageId_ = 0;
    const Look* look_ = nullptr;
    Node* card_ = nullptr; // child
};
