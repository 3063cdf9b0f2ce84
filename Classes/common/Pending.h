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
class QzLayer;
class TipDialog;
struct LookBookLogKey;
class ZvModalDialog;
enum class ItemBaseAccess : int;

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
namespace pending {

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
