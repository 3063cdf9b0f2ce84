#pragma once

#include <functional>
#include <string>

namespace engine {
class Json;
}
class ItemBase;
class PBase;
class PackageDialog;
class QzBase;
class ZvModalDialog;
enum class ItemBaseAccess : int;

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
namespace pending {

// The hub's links to the community fold out.
inline void showCommunity(PBase*) {}

// Guides and dialogs.
inline void completeGuideStep() {}
inline bool isGuideWaitingForPopup() { return false; }
// A node that guides can point at, and let the present guide go on.
inline void showGuideTarget(const char*, QzBase*) {}
inline void hideGuideTarget(const char*) {}
inline bool isGuideRunning() { return false; }
// What has happened, and at which level.
inline void offerGuideHint(int, int) {}
// To the button of the package that a level has opened.
inline void guideToPackage(PBase*, int) {}

// A dialog of the map: whatever waits for it goes on.
inline void showDialog(const std::function<void()>& next)
{
    if (next) next();
}

// The dialog that sells a random box as a package.
inline PackageDialog* createRandomBoxGiftBuyDialog(PBase*) { return nullptr; }
// What a random box may hold.
inline void showRandomBox(int, PBase*) {}
// The upgrade studio is on stage and shall show this item.
inline void selectUpgradeItem(PBase*, int) {}

// The guides "dress_store" and "buy_swimsuit" go on 0.75 s after a purchase in the store, and end when it is refused.
inline void tellGuideOfPurchase(PBase*, bool) {}

} // namespace pending
