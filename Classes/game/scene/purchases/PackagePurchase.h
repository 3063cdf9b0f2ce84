#pragma once

#include "Classes/game/util/purchases/IapManager.h"

#include <functional>
#include <string>

class PBase;

// What the player asks for with a tap on the buy button of a gift package.
struct PackagePurchase {
    int packageId = 0;
    int count = 1;          // for real money it is always one
    std::string indexs;     // the packages that she chose with it, joined by ";"
    std::string productKey; // of a coupon; without one the package's own product
    std::optional<IapManager::Source> source;
    // She has too little and is being told where to get more: the place to close the dialog that sells.
    std::function<void()> onShortage;
};

// The way from that tap to the purchase: a tip for a package that is closed or sold out; the question whether so much
// stamina is wanted; enough money; the question whether a monthly card that runs shall be prolonged; then the game
// server or the platform store. IapManager books and shows what comes of it.
//
//     buyPackage(scene, {.packageId = id, .onShortage = whileShown([this] { closeDialog(); })});
void buyPackage(PBase* scene, const PackagePurchase& purchase);

// For all that is sold: runs `buy` at once, or when the player has agreed to more stamina than she can hold.
void askAboutStamina(PBase* scene, std::vector<ItemCount> goods, int count, const std::function<void()>& buy);
// The step of a package on its way to being sold, for analytics.
enum class PackageStep { Opened = 1, BuyTapped = 2, Bought = 3 };
void trackPackage(PackageStep step, int packageId);
