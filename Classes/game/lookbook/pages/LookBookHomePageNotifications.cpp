/*
 * Shows the player's notifications, opens what they point to, and lets her choose and delete them.
 * The list kept by GameManager is the source: setNotifyScrollView builds the rows from a sorted
 * copy, and replies change the stored list and the rows side by side. The choice lives in the rows
 * themselves, and showNotifyControls derives the buttons from it, so it has to be called after a
 * change of choice, mode or row count. initNotifyEditLayer must come before the other row work, as
 * it creates the list.
 */
#include "Classes/game/lookbook/pages/LookBookHomePage.h"

#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/rows/LookBookNotifyItem.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/ConfigTable.h"
#include "framework/bridge/QzUtils.h"

namespace {

using Row = LookBookNotifyItem;

// Returned by reference, so marking as read and erasing change GameManager's own list and not a
// copy.
std::vector<LookBookNotifyStruct>& stored() { return GameManager::getInstance()->lookbookNotifies; }
Refusals inSilence() { return {.otherwise = ""}; }

} // namespace

void LookBookHomePage::initNotifyEditLayer()
{
    notifyScroll_ =
        putList<CusNonstandardScroll, Row>(need<Node>("diary_inf_rect"), need<QzLayer>("diary_inf_list_layer"));
    for (const char* name : {"diary_inf_explain_label", "diary_inf_empty_label"}) writeWrapped(need<QzLayer>(name));
    for (const char* name : {"inf_delete_label", "inf_checkall_label", "diary_inf_edit_text"}) writeOwnText(name);

    onTap("diary_inf_edit_label", [this] { setEditingNotifies(!isEditingNotifies_); });
    onTap("inf_delete_layer", [this] { deleteSelectedNotifies(); });
    onTap("inf_checkall_layer", [this] {
        // Works as a toggle: with 3 of 5 rows chosen a tap chooses all 5, and with 5 of 5 it
        // clears them.
        const bool wereAll = std::ssize(selectedNotifies()) == notifyScroll_->getItemCount();
        for (Row* row : rowsOf<Row>(notifyScroll_)) row->setIsSelected(!wereAll);
        showNotifyControls();
    })->noClickMoveEffect();
}

void LookBookHomePage::setNotifyScrollView()
{
    // Reversed before the stable sort, so that among equal times the one stored last comes first:
    // A at 5, B at 9 and C at 5 are listed as B, C, A.
    std::vector<LookBookNotifyStruct> notifies(stored().rbegin(), stored().rend());
    std::ranges::stable_sort(notifies, std::greater(), &LookBookNotifyStruct::notifyTime);
    notifyScroll_->setItems(loadDataOf(notifies), -1);
    for (Row* row : rowsOf<Row>(notifyScroll_)) row->setItemEvent([this, row] { onNotifyItemEvent(row); });
    // Leaves the editing mode and brings the buttons and the empty notice in line with the new
    // rows.
    setEditingNotifies(false);
}

void LookBookHomePage::updateLookBookNotifyTips()
{
    // all_of holds for an empty list, so no notifications means no red dot.
    const bool hasUnread = !std::ranges::all_of(stored(), &LookBookNotifyStruct::read);
    for (const char* name : {"diary_tab_notifications_reddot", "tab_diary_reddot"})
        need<Node>(name)->setVisible(hasUnread);
}

// --- reading ---

void LookBookHomePage::onNotifyItemEvent(Row* row)
{
    if (!QzUtils::canClick("LB_NTF_EVENT", 500)) return;
    // While editing, a tap only changes the choice; nothing is opened or marked as read.
    if (isEditingNotifies_) {
        row->setIsSelected(!row->selected);
        return showNotifyControls();
    }
    if (row->notify.read) return openNotify(row->notify);

    // The list may have been built anew by the time of the reply.
    const auto markRead = [this, notify = row->notify](const Json&) {
        // The |= turns on just the matching id and leaves those already read as they are.
        for (LookBookNotifyStruct& known : stored()) known.read |= known.id == notify.id;
        for (Row* listed : rowsOf<Row>(notifyScroll_))
            if (listed->notify.id == notify.id) listed->setReadStatus(true);
        updateLookBookNotifyTips();
        openNotify(notify);
    };
    // An unread notification opens only from the reply handler, after it has been marked. The same
    // request deletes when its second argument is true, as in deleteSelectedNotifies.
    NetworkDataHelper::lbReadNotifyReq({row->notify.id}, false, awaitReply(this, inSilence(), markRead));
}

// The type decides what targetKey means: it starts with the owner's id for a board message and is
// the post's id for a message about a post. A type without a case opens nothing.
void LookBookHomePage::openNotify(const LookBookNotifyStruct& notify)
{
    switch (notify.type) {
    case Row::Present1:
    case Row::Present2:
        return onVisitPlayer(notify.informer, Likes);
    case Row::BoardMessage: {
        const int boardOwner = leadingInt(notify.targetKey);
        return boardOwner == getPlayerId() ? onDiaryLayerTabEvent(DiaryTab::Messages)
                                           : onVisitPlayer(boardOwner, Likes);
    }
    case Row::GroupPhoto:
    case Row::System:
    case Row::OtherSystem:
        // A notification that names the player herself as informer has no other page to visit.
        if (notify.informer != getPlayerId()) onVisitPlayer(notify.informer);
        return;
    case Row::PostMessage:
        return showLogInfoLayer(notify.targetKey, notify.noticeTime, true);
    }
}

// --- choosing and deleting ---

void LookBookHomePage::setEditingNotifies(bool editing)
{
    isEditingNotifies_ = editing;
    need<QzSprite>("diary_inf_edit_bg")
        ->loadSpriteTexture(editing ? "game/ui/kit/button_rose_small.png" : "game/ui/kit/button_cream_small.png");
    UILabelHelper::reloadLabelWithConfig(writeOwnText("diary_inf_edit_text"),
                                         TextHelper::translateEntryById(editing ? "700094" : "700091"),
                                         editing ? 505 : 405);
    // The choice is cleared both on entering and on leaving the mode. The delete button depends on
    // the choice alone, so this is also what hides it.
    for (Row* row : rowsOf<Row>(notifyScroll_)) {
        row->setEidtView(editing);
        row->setIsSelected(false);
    }
    showNotifyControls();
}

std::vector<int> LookBookHomePage::selectedNotifies() const
{
    std::vector<int> ids;
    for (const Row* row : rowsOf<Row>(notifyScroll_))
        if (row->selected) ids.push_back(row->notify.id);
    return ids;
}

void LookBookHomePage::showNotifyControls()
{
    const auto rows = notifyScroll_->getItemCount(), selected = static_cast<int>(selectedNotifies().size());
    need<Node>("diary_inf_empty_layer")->setVisible(rows == 0);
    need<Node>("diary_inf_edit_label")->setVisible(rows > 0);
    need<Node>("inf_checkall_layer")->setVisible(isEditingNotifies_ && rows > 0);
    need<Node>("inf_delete_layer")->setVisible(selected > 0);
    // With no rows 0 == 0 would show the box as ticked, but the layer around it is hidden then.
    need<QzSprite>("inf_checkall_btn")
        ->loadSpriteTexture(lookBookPicture(selected == rows ? "btn/lb_btn_choice_02" : "btn/lb_btn_choice_01"));
}

void LookBookHomePage::deleteSelectedNotifies()
{
    const std::vector<int> ids = selectedNotifies();
    if (ids.empty()) return;
    // The ids are copied at the time of the tap, so a choice changed while the request is under
    // way doesn't alter what gets removed.
    const auto remove = [this, ids](const Json&) {
        const auto isGone = [&ids](const LookBookNotifyStruct& notify) {
            return std::ranges::count(ids, notify.id) > 0;
        };
        std::erase_if(stored(), isGone);
        for (const Row* row : rowsOf<Row>(notifyScroll_))
            if (isGone(row->notify)) notifyScroll_->removeItem(row->index);
        notifyScroll_->loadDefItems(0);
        // Comes after the erasing, as the red dots are worked out from what is left in the stored
        // list.
        updateLookBookNotifyTips();
        showNotifyControls();
    };
    NetworkDataHelper::lbReadNotifyReq(ids, true, awaitReply(this, inSilence(), remove));
}
