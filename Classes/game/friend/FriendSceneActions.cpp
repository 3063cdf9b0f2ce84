/*
 * Carries out what the player does to one other player or to all at once: send stamina, ask,
 * accept, refuse, delete. The tap handlers check for room and gather ids, and the buttons of
 * single rows and those for all meet in sendStamina, ask, accept and refuse. These hand the ids to
 * FriendManager and touch the screen only in the answer. Rows change for the players that the
 * answer names, not for those that were sent. Counts and grey buttons are worked out again after
 * the rows.
 */
#include "Classes/game/friend/FriendScene.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/guides/GuideModel.h"

namespace {

using enum FriendScroll::Kind;
using Answer = FriendManager::Answer;

constexpr int SendAllButton = 40149, AddAllButton = 40152, DeletePopup = 1103;

FriendManager& manager() { return *FriendManager::instance(); }

} // namespace

// --- the one-key buttons ---

void FriendScene::initOneKeyButtons()
{
    sendAllButton_ = putButton(SendAllButton, [this] { onAllFriendsSendStaminaButtonClick(); });
    addAllButton_ = putButton(AddAllButton, [this] { onAllFriendsAddButtonClick(); });
    onButton("friend_add_allaccept_btn", [this] { onAllFriendsAcceptButtonClick(); });
    onButton("friend_add_allrefuse_btn", [this] { onAllFriendsRefuseButtonClick(); });
    // Both buttons must exist by now, since refreshButtons uses them without a check.
    refreshButtons();
}

// A grey one still takes a tap, and says why it is grey.
void FriendScene::refreshButtons()
{
    // Reads menu_ and showsRequests_, so whoever changes either must do so before calling this.
    setShown("energy_shortcut_layer", menu_ == MenuStatus::GameFriends || menu_ == MenuStatus::SocialFriends);
    sendAllButton_->setGrayEnabled(getCanSendStaminaFriends().empty());
    addAllButton_->setGrayEnabled(manager().getCanAddFriends().empty());
    setShown("friend_add_shortcut_layer", menu_ == MenuStatus::AddFriend && showsRequests_);
    for (const char* name : {"friend_add_allaccept_btn", "friend_add_allrefuse_btn"})
        need<QzSprite>(name)->setGrayEnabled(manager().getCanAcceptFriends().empty());
}

// Menus other than the social one count the game friends, which includes those where the button is
// hidden.
FriendScene::Ids FriendScene::getCanSendStaminaFriends() const
{
    return manager().getCanSendStaminaFriends(menu_ == MenuStatus::SocialFriends ? FriendType::Social
                                                                                 : FriendType::Game);
}

void FriendScene::onAllFriendsSendStaminaButtonClick()
{
    playButtonEffect();
    const Ids ids = getCanSendStaminaFriends();
    if (ids.empty())
        tell("401021");
    else
        sendStamina(ids);
}

void FriendScene::onAllFriendsAddButtonClick()
{
    playButtonEffect();
    // The reasons are checked from the broadest on: no room at all, then nobody left to ask.
    if (manager().roomForFriends() == 0) return tell("1685");
    const Ids ids = manager().getCanAddFriends();
    if (ids.empty()) return tell("1688");
    // This tip doesn't end the action. With 5 recommended and 3 who can be asked, she reads it and
    // the 3 are still asked.
    if (ids.size() < manager().getFriendsByFriendType(FriendType::Recommended).size()) tell("1685");
    ask(ids);
}

void FriendScene::onAllFriendsAcceptButtonClick()
{
    playButtonEffect();
    if (manager().roomForFriends() == 0) return tell("1685");
    const Ids ids = manager().getCanAcceptFriends();
    if (ids.empty()) return tell("1687");
    // Whether somebody is left out is settled now, because the list of requests may be another one
    // when the answer arrives. With 10 requests and 4 that can be accepted it is true.
    accept(ids, ids.size() < manager().getFriendsByFriendType(FriendType::Asking).size());
}

// Refusing takes no place in her list, so the room isn't checked here.
void FriendScene::onAllFriendsRefuseButtonClick()
{
    playButtonEffect();
    const Ids ids = manager().getCanAcceptFriends();
    if (ids.empty())
        tell("1687");
    else
        refuse(ids);
}

// --- the buttons of a row ---

void FriendScene::onFriendStaminaButtonClick(int id)
{
    playButtonEffect();
    sendStamina({id});
}

void FriendScene::onFriendAddButtonClick(int id)
{
    playButtonEffect();
    // Comes before the check for room, so a full list doesn't keep the robot friend out.
    if (id == Friend::RobotId) return addRobot();
    if (manager().roomForFriends() == 0)
        tell("1659");
    else
        ask({id});
}

// A single request leaves nobody out, hence the false: the tip about a full list then depends on
// the answer alone.
void FriendScene::onFriendAcceptButtonClick(int id)
{
    playButtonEffect();
    if (manager().roomForFriends() == 0)
        tell("1659");
    else
        accept({id}, false);
}

void FriendScene::onFriendRefuseButtonClick(int id)
{
    playButtonEffect();
    refuse({id});
}

void FriendScene::showDeleteFriendDialog(const Friend& player)
{
    // Keeps the id and not the reference, because the dialog can outlast the Friend object it was
    // opened for.
    const auto confirm = [this, id = player.id](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        manager().deleteFriend(id, whileShown([this, id](const Answer&) { onFriendDeleted(id); }));
    };
    const auto cancel = [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); };
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(DeletePopup, this, confirm, cancel);
    if (!popup) return;
    // A nickname is free text, and unescaped characters in it could be read as markup by the
    // popup.
    popup->fillIn({{"<name>", markup::escape(player.nickname)}});
    popup->show(this);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

// --- what the answers change on the screen ---

void FriendScene::sendStamina(const Ids& ids)
{
    manager().sendStamina(ids, whileShown([this](const Answer&) {
                              // One player can stand in both lists, so both are updated, whichever
                              // is in sight. A list that hasn't been built is null.
                              for (FriendScroll* list : {scrolls_[GameFriends], scrolls_[SocialFriends]})
                                  if (list) list->updateStaminaCooldown();
                              refreshButtons();
                              tell("1690");
                          }));
}

void FriendScene::ask(const Ids& ids)
{
    manager().askPlayers(ids, whileShown([this](const Answer& answer) {
                             // The same player can be recommended and found, so her row changes in
                             // both lists.
                             for (const FriendScroll::Kind kind : {Recommended, SearchResult})
                                 setRowStatus(kind, answer.players, Friend::IsAsked);
                             refreshButtons();
                             // The answer says that one of them had asked her already, so the add
                             // menu is fetched and built anew. In the search result this waits
                             // until leaveSearchResult.
                             if (answer.hadAskedToo && menu_ == MenuStatus::AddFriend) onAddButtonClick();
                         }));
}

void FriendScene::addRobot()
{
    manager().addRobotFriend(whileShown([this](const Answer&) {
        // The robot's row is put only among the recommended players. The guide step counts as done
        // once the answer is here, not at the tap.
        setRowStatus(Recommended, {Friend::RobotId}, Friend::IsFriend);
        GuideModel::getInstance()->completeStep("100606");
    }));
}

void FriendScene::accept(const Ids& ids, bool leftOut)
{
    manager().acceptRequests(ids, whileShown([this, leftOut](const Answer& answer) {
                                 showAnswered(answer.players, Friend::IsFriend);
                                 // At most one tip appears, and a reason in the answer outweighs
                                 // leftOut. With leftOut set and OthersListFull she reads 1686,
                                 // with leftOut and no reason 1685. An answer without players and
                                 // without a reason says nothing.
                                 if (answer.reason == Answer::OwnListFull || (answer.reason == 0 && leftOut))
                                     tell("1685");
                                 else if (answer.reason == Answer::OthersListFull)
                                     tell("1686");
                                 else if (!answer.players.empty())
                                     tell("1663");
                             }));
}

void FriendScene::refuse(const Ids& ids)
{
    manager().refuseRequests(
        ids, whileShown([this](const Answer& answer) { showAnswered(answer.players, Friend::IsStranger); }));
}

// In the search result the row stays and only its status changes. In the add menu an answered
// request loses its row.
void FriendScene::showAnswered(const Ids& ids, Friend::Status status)
{
    if (menu_ == MenuStatus::SearchResult) {
        setRowStatus(SearchResult, ids, status);
        isAddMenuStale_ = true;
    } else {
        removeRows(Requests, ids);
        // Must follow the removal, because it counts the rows that are left: when the last request
        // goes, the recommended players slide up.
        setAddScrollLayerLayoutView();
    }
    setAddButtonCount();
    refreshButtons();
}

// Only for lists made of FriendReqMenuItem rows, so not for the two friend lists. A list that
// isn't built yet is skipped, and ids without a row have no effect.
void FriendScene::setRowStatus(FriendScroll::Kind kind, const Ids& ids, Friend::Status status)
{
    if (!scrolls_[kind]) return;
    for (FriendReqMenuItem* row : scrolls_[kind]->rows<FriendReqMenuItem>())
        if (std::ranges::count(ids, row->friendId()) > 0) row->setFriendStatus(status);
}

void FriendScene::onFriendDeleted(int id)
{
    const FriendScroll* list = scrolls_[GameFriends];
    if (const FriendRow* row = list->getFriendById(id); row && row->getSelectStatus()) {
        // There is always a neighbour: the player's own row stays.
        const int index = list->getItemIndex(row);
        // The row below takes over, or the one above if the last was deleted: of 4 rows, index 1
        // gives 2 and index 3 gives 2.
        FriendRow* next = list->getFriendByIndex(index + 1 < list->getItemCount() ? index + 1 : index - 1);
        // The selection moves before the row is removed, so that it doesn't rest on a row that is
        // about to go. If another row was selected, the player on the left stays.
        select(next);
        showPlayer(*next->player());
    }
    removeRows(GameFriends, {id});
    setGameFriendCountLabelView();
    refreshButtons();
}
