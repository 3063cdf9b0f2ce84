#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Json;
}
class ItemBase;
class LookBookLogInfo;
class LookBookLogItem;
class LookBookPageBase;
class PBase;
class QzBase;
class QzLayer;
class TipDialog;
struct LookBookLogKey;
class ZvModalDialog;
enum class ItemBaseAccess : int;

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
namespace pending {

// Guides and dialogs.
inline void completeGuideStep() {}
inline bool isGuideWaitingForPopup() { return false; }
// A node that guides can point at, and let the present guide go on.
inline void showGuideTarget(const char*, QzBase*) {}
inline void hideGuideTarget(const char*) {}
inline bool isGuideRunning() { return false; }
// A step of a guide from the tables is on screen.
inline bool isGuideStepShown() { return false; }
// The request of a scripted guide's step has been answered: the guide goes on, or waits for the same tap again. Nothing
// happens unless the scene's guide has this name and is at this step; no name stands for any guide at any step.
inline void onGuideRequestAnswered(PBase*, bool, const char* = nullptr, int = 0) {}
// The rewards of that request have been shown: the guide of this name counts one more step, without showing it.
inline void onGuideRewardsShown(PBase*, const char*) {}
// What has happened, and at which level.
inline void offerGuideHint(int, int) {}
// To the button of the package that a level has opened.
inline void guideToPackage(PBase*, int) {}

// A dialog of the map: whatever waits for it goes on.
inline void showDialog(const std::function<void()>& next)
{
    if (next) next();
}

// The guides "dress_store" and "buy_swimsuit" go on 0.75 s after a purchase in the store, and end when it is refused.
inline void tellGuideOfPurchase(PBase*, bool) {}

// The lookbook's post detail and dialogs. Their buttons are hidden or take no taps while they aren't there.
inline bool hasLookBookDialogs() { return false; }
// From a row, which may be null, with the number of its messages; or with a whole reply, its messages shown or not.
// When it closes it calls the page's onLogInfoLayerClosed().
inline QzLayer* createPostDetail(LookBookPageBase*, LookBookLogInfo*, LookBookLogItem*, int) { return nullptr; }
inline QzLayer* createPostDetail(LookBookPageBase*, LookBookLogInfo*, const engine::Json&, bool) { return nullptr; }
inline void playPostDetailEntrance(QzLayer*, const std::function<void()>& done) { done(); }
inline void refreshPostDetail(QzLayer*) {}
inline TipDialog* createLookBookCommentDialog(LookBookPageBase*) { return nullptr; }
// With the post's event, and the open detail or null.
inline void reloadLookBookCommentDialog(TipDialog*, const engine::Json&, int, QzLayer*) {}
inline TipDialog* createGroupPhotoDialog(PBase*, const std::string&, int, const LookBookLogKey&) { return nullptr; }
inline TipDialog* createWithdrawDialog(PBase*, std::function<void(const std::vector<int>&)>) { return nullptr; }
// At this z-order.
inline void showLookBookDeleteDialog(PBase*, int) {}
inline void showLookBookSlotBuyDialog(PBase*, int) {}
// 1 for the followed players, 2 for the followers.
inline void showLookBookFollowDialog(LookBookPageBase*, int) {}
inline void showLookBookHotRankDialog(LookBookPageBase*) {}
inline void showLookBookBlockListDialog(LookBookPageBase*) {}

// The lookbook's events.
inline void sendVoteLookBook(LookBookLogInfo*, const std::function<void()>&) {}
inline void sendGetEventInfo(int) {}

} // namespace pending
