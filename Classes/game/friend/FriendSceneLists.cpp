/*
 * Builds the scene's friend lists, keeps a row chosen in them and closes the gap when rows leave.
 * The lists stand in scrolls_ by kind, with null where there was nobody to list, and putScroll
 * replaces one as a whole, so a row pointer must not be kept across a rebuild. Choosing takes two
 * steps: select marks the row, and showPlayer brings up the person. In the two friend menus the
 * player has both a row in the list and an entry below it, which select keeps alike.
 */
#include "Classes/game/friend/FriendScene.h"

#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"

namespace {

using enum FriendScroll::Kind;

constexpr int MaskZOrder = 5000;
constexpr float BeforeClosingUp = 0.5f, AfterClosingUp = 1.5f;

// By kind.
constexpr const char* ScrollPlaces[] = {"",
                                        "game_scroll_rect",
                                        "social_scroll_rect",
                                        "requested_scroll_rect",
                                        "recommended_scroll_rect",
                                        "friend_search_scroll_rect"};

// Rows far from the view have no buttons yet.
QzBase* buttonOf(FriendRow* row, const char* name)
{
    if (!row) return nullptr;
    row->loadView();
    return row->parts().sprite(name);
}

} // namespace

// --- building ---

FriendScroll* FriendScene::putScroll(FriendScroll::Kind kind, const Friends& players)
{
    FriendScroll*& list = scrolls_[kind];
    // The slot is emptied before the old list goes, so the early return for no players leaves null
    // there and not a pointer to a removed list.
    if (list) std::exchange(list, nullptr)->removeFromParent();
    if (players.empty()) return nullptr;
    auto* place = need<QzLayer>(ScrollPlaces[kind]);
    list = FriendScroll::create(kind, players, {{}, place->contentSize()}, this);
    place->addChild(list);
    return list;
}

// Compares ids as sets, so order, duplicates and changed names or levels make no difference. Her
// own row is taken out first, because the players passed in come without her: rows for her, 7 and
// 9 match the players 9 and 7.
bool FriendScene::lists(FriendScroll::Kind kind, const Friends& players) const
{
    std::set<int> listed, wanted;
    if (scrolls_[kind])
        for (const FriendRow* row : scrolls_[kind]->rows<FriendRow>()) listed.insert(row->friendId());
    listed.erase(Friend::PlayerId);
    for (const Friend* player : players) wanted.insert(player->id);
    return listed == wanted;
}

void FriendScene::refreshGameFriendMenu()
{
    FriendManager& manager = *FriendManager::instance();
    Friends friends = manager.getFriendsByFriendType(FriendType::Game);
    if (GameManager::getInstance()->robotFriendAdded) friends.emplace_back(manager.getRobotFriend());
    // A missing list and no friends would also count as equal in lists(), so the list itself is
    // tested first. Otherwise a player without friends would never get the list that holds her own
    // row.
    if (scrolls_[GameFriends] && lists(GameFriends, friends)) return;

    const FriendRow* former = scrolls_[GameFriends] ? scrolls_[GameFriends]->selectedRow() : nullptr;
    // The id is copied now because initFriendList removes the old list, and former points into it.
    const int formerId = former ? former->friendId() : Friend::PlayerId;
    FriendScroll* list = initFriendList(GameFriends, std::move(friends));
    FriendRow* row = list->getFriendById(formerId);
    // The friend chosen before may be gone. Her own row serves instead, since initFriendList adds
    // her to the list it builds.
    if (!row) row = list->getFriendById(Friend::PlayerId);
    list->scrollToRow(list->getItemIndex(row));
    select(row);
}

void FriendScene::onFriendsUpdated()
{
    if (menu_ != MenuStatus::GameFriends) return;
    beforeMenuShown();
    const FriendRow* row = selectedOrFirst(GameFriends);
    // Showing a player loads outfit and greeting anew, so it is left out while the same person is
    // still up.
    if (row->friendId() != shownId_) showPlayer(*row->player());
}

void FriendScene::initSocialFriendMenu()
{
    const Friends& friends = FriendManager::instance()->getFriendsByFriendType(FriendType::Social);
    select(initFriendList(SocialFriends, friends)->getFriendByIndex(0));
}

// The player stands among her friends, and once more below them, where she is always in sight.
FriendScroll* FriendScene::initFriendList(FriendScroll::Kind kind, Friends friends)
{
    // The parameter is a copy, so adding her and sorting leave the caller's list as it was.
    Friend* player = FriendManager::instance()->getPlayer();
    friends.emplace_back(player);
    FriendScroll::sortFriendList(friends);
    // The entry is made once per kind and stays while the lists above it are rebuilt. The
    // reference writes the new entry straight into ownEntries_.
    if (FriendMenuItem*& entry = ownEntries_[kind]; !entry) {
        entry = FriendMenuItem::create(this, 0, player);
        copyNodeTransform(entry, need<QzLayer>("social_player_layer"));
        entry->useAnchor(0, 0);
        entry->noClickMoveEffect();
        entry->loadView();
        need<QzLayer>(kind == GameFriends ? "game_friend_layer" : "social_friend_layer")->addChild(entry);
    }
    return putScroll(kind, friends);
}

// The entry takes its rank from the index of her row and its highlight from that row's state, so
// it has to be refreshed after a change of order or selection.
void FriendScene::refreshStandAloneItem(FriendScroll::Kind kind)
{
    if (!scrolls_[kind]) return;
    const FriendRow* own = scrolls_[kind]->getFriendById(Friend::PlayerId);
    ownEntries_[kind]->initRankSpriteAndLabel(scrolls_[kind]->getItemIndex(own));
    ownEntries_[kind]->setSelectStatus(own->getSelectStatus());
}

void FriendScene::setGameFriendCountLabelView()
{
    // Her own row is not a friend: 13 rows make a count of 12, and a list with her row alone makes
    // 0 and brings up the notice.
    const int count = scrolls_[GameFriends] ? scrolls_[GameFriends]->getItemCount() - 1 : 0;
    write("game_friend_count_label",
          TextHelper::translateEntryById("1673") + outOf(count, GameManager::getInstance()->friendLimit));
    setShown("friend_notice_layer", menu_ == MenuStatus::GameFriends && count == 0);
}

// --- choosing ---

void FriendScene::onFriendItemClick(FriendRow* row, const Touch& touch)
{
    if (row->getSelectStatus()) return;
    playButtonEffect();
    // A touch on a button inside the row does not choose the row, though the click sound has been
    // played by then.
    if (row->isOnButton(touch)) return;
    // The entry below a list is no child of it, and select takes the row's parent for its list. So
    // the entry is exchanged for her real row, which is also scrolled into view.
    for (const FriendScroll::Kind kind : {GameFriends, SocialFriends}) {
        if (row != ownEntries_[kind]) continue;
        row = scrolls_[kind]->getFriendById(Friend::PlayerId);
        scrolls_[kind]->scrollToRow(scrolls_[kind]->getItemIndex(row));
    }
    select(row);
    showPlayer(*row->player());
}

void FriendScene::select(FriendRow* row)
{
    // The cast is unchecked: the row has to be a direct child of a FriendScroll.
    auto* list = static_cast<FriendScroll*>(row->parent());
    // The two lists of the add menu have one selection between them.
    if (list == scrolls_[Requests] || list == scrolls_[Recommended])
        for (FriendScroll* either : {scrolls_[Requests], scrolls_[Recommended]})
            if (either) either->setSelectFriend(nullptr);
    list->setSelectFriend(row);
    for (const FriendScroll::Kind kind : {GameFriends, SocialFriends})
        if (list == scrolls_[kind]) refreshStandAloneItem(kind);
}

FriendRow* FriendScene::selectedOrFirst(FriendScroll::Kind kind) const
{
    const FriendScroll* list = scrolls_[kind];
    if (!list) return nullptr;
    return list->selectedRow() ? list->selectedRow() : list->getFriendByIndex(0);
}

FriendRow* FriendScene::chooseRow()
{
    if (menu_ == MenuStatus::GameFriends) return selectedOrFirst(GameFriends);
    if (menu_ == MenuStatus::SocialFriends) return selectedOrFirst(SocialFriends);
    if (menu_ == MenuStatus::SearchResult) return selectedOrFirst(SearchResult);

    const FriendScroll* recommended = scrolls_[Recommended];
    if (recommended && isInRobotGuide()) return recommended->getFriendByIndex(0);
    // A selection among the recommended is looked up before the requests, because selectedOrFirst
    // falls back to the first request and would hide it. Without a selection there, requests come
    // first.
    if (recommended && recommended->selectedRow()) return recommended->selectedRow();
    FriendRow* request = selectedOrFirst(Requests);
    return request ? request : selectedOrFirst(Recommended);
}

// --- rows that leave ---

// No touch counts until the list has come to rest: the next row has moved under the finger.
void FriendScene::removeRows(FriendScroll::Kind kind, const Ids& ids)
{
    if (!scrolls_[kind] || !scrolls_[kind]->removeFriendItems(ids)) return;
    // The mask is fully transparent and stays for 0.5 + 1.5 = 2 seconds. The callback runs after
    // the first 0.5, and the rest leaves time for the rows to move.
    showMastLayer(MaskZOrder, {0, 0, 0, 0});
    runAction(
        act::sequence({act::delay(BeforeClosingUp), act::call([this, kind] { onRemoveFriendFromScrollCallback(kind); }),
                       act::delay(AfterClosingUp), act::call([this] { hideMastLayer(); })}));
}

void FriendScene::onRemoveFriendFromScrollCallback(FriendScroll::Kind kind)
{
    // Among game friends the rows that stay only get new numbers, and her entry follows with its
    // rank. In the other lists the next person to decide on is brought up.
    if (kind == GameFriends) {
        scrolls_[kind]->renumber();
        return refreshStandAloneItem(kind);
    }
    showFirstPlayerToAdd();
}

void FriendScene::showFirstPlayerToAdd()
{
    FriendRow* row = selectedOrFirst(Requests);
    if (!row) row = selectedOrFirst(Recommended);
    if (row) select(row);
    // With no row left in either list, the player herself is shown, so the figure is not left on
    // somebody who has gone.
    showPlayer(row ? *row->player() : *FriendManager::instance()->getPlayer());
}

// --- for guides ---

QzBase* FriendScene::getFriendBtn() const
{
    return scrolls_[GameFriends] ? scrolls_[GameFriends]->getFriendById(Friend::RobotId) : nullptr;
}

QzBase* FriendScene::getSendEnergyBtn() const
{
    // getFriendBtn hands out the row under its base type, so it is cast back here. Null passes
    // through the cast, and buttonOf answers it with null.
    return buttonOf(dynamic_cast<FriendRow*>(getFriendBtn()), "social_entry_energy_button");
}

QzBase* FriendScene::getPlayerAddBtn() const
{
    return scrolls_[Recommended] ? buttonOf(scrolls_[Recommended]->getFriendByIndex(0), "requested_add_button")
                                 : nullptr;
}
