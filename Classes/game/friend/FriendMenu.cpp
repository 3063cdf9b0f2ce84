/*
 * Shows players as rows of a scrolling list: friends with rank and stamina button, others with
 * buttons to accept, refuse or add. FriendScroll makes one row for each record; a row fills its
 * view in fillView and sends taps to the scene, which does the work. The rows of friends look up
 * their cooldown again once a second. After rows are removed, the ranks are right again only when
 * renumber has run.
 */
#include "Classes/game/friend/FriendMenu.h"

#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/friend/FriendScene.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"

#include <tuple>

namespace {

constexpr int LongestName = 8, IsFriendStyle = 4002, IsAskedStyle = 4004;

std::string captioned(const char* caption, int number)
{
    return TextHelper::translateEntryById(caption) + std::to_string(number);
}

} // namespace

// --- any row ---

bool FriendRow::init(FriendScene* scene, const char* model, Friend* player)
{
    scene_ = scene;
    player_ = player;
    return LazyRow::init(scene->need<QzLayer>(model));
}

void FriendRow::showPlayer(std::string_view avatar, std::string_view info, const std::string& name)
{
    // The avatar is drawn only if the model has a place for it.
    if (auto* place = parts().find(avatar)) CircleAvatar::createOn(place, player_->clothes, player_->frameId);
    parts().write(info, captioned("500012", player_->level) + "  " + TextHelper::subLongString(name, LongestName));
    // The touch goes along, so that isOnButton can tell a tap on the row from one on its buttons.
    onRowTap([this](const Touch& touch) { scene_->onFriendItemClick(this, touch); });
}

std::string FriendRow::timeSincePlayed() const
{
    const int seconds = ScheduleManager::getServerTime() - player_->lastPlayed;
    // The last game may lie at or after the server's time as known here. A difference of 0 or -10
    // is shown as 1 second.
    return TextHelper::convertTimeToLastPlayedString(std::max(seconds, 1));
}

void FriendRow::addButton(std::string_view name, std::function<void()> action)
{
    onPartTap(name, std::move(action));
    // Remembered for isOnButton. A button that the model lacks is left out, so no null gets into
    // the list.
    if (auto* button = parts().sprite(name)) buttons_.push_back(button);
}

bool FriendRow::isOnButton(const Touch& touch) const
{
    // Hidden buttons don't count, so a tap where one would be still belongs to the row.
    return std::ranges::any_of(
        buttons_, [&](QzSprite* button) { return button->isVisible() && button->containsTouchLocation(touch); });
}

void FriendRow::setSelectStatus(bool selected)
{
    // The base class goes first, because showSelection asks it for the status.
    LazyRow::setSelectStatus(selected);
    showSelection();
}

// --- a friend ---

FriendMenuItem* FriendMenuItem::create(FriendScene* scene, int index, Friend* player)
{
    return engine::create<FriendMenuItem>(scene, index, player);
}

bool FriendMenuItem::init(FriendScene* scene, int index, Friend* player)
{
    // Kept for fillView, which needs it for the rank when the view is built.
    index_ = index;
    return FriendRow::init(scene, "social_entry_layer", player);
}

void FriendMenuItem::fillView()
{
    // A friend from the social network goes by the name used there, everybody else by the
    // nickname.
    const bool isSocial = player_->type == FriendType::Social, isPlayer = friendId() == Friend::PlayerId;
    showPlayer("social_entry_icon", "social_entry_info_label", isSocial ? player_->socialNickname : player_->nickname);
    // In the lists the player has a fixed id that tells others nothing, so her own row shows her
    // user code.
    parts().write("player_id_label",
                  captioned("1680", isPlayer ? GameManager::getInstance()->playerData.userCode : friendId()));
    parts().write("social_entry_collection_label", captioned("1658", player_->collection));
    parts().show("social_entry_facebook_icon", isSocial);
    // The button gets its action for every row, but only game friends can be deleted, so it is
    // hidden for the rest.
    parts().show("social_entry_delete_button", player_->type == FriendType::Game);
    addButton("social_entry_delete_button", [this] { scene_->showDeleteFriendDialog(*player_); });
    addButton("social_entry_energy_button", [this] { scene_->onFriendStaminaButtonClick(friendId()); });
    initStaminaButtonAndLabel();
    initRankSpriteAndLabel(index_);
    showSelection();
}

void FriendMenuItem::showSelection()
{
    const bool isPlayer = friendId() == Friend::PlayerId;
    // The player's row has a background of its own only while it isn't selected; when selected it
    // looks like the others.
    parts().showPicture("social_entry_bg", isPlayer && !getSelectStatus() ? "game/ui/system/friends/mine_bg.png"
                                                                          : "game/ui/system/friends/friends_bg.png");
    parts().show("social_entry_selected", getSelectStatus());
    parts().write("playtime_label", isPlayer ? TextHelper::translateEntryById("1682")
                                             : TextHelper::fillIn("1679", {{"<time>", timeSincePlayed()}}));
}

void FriendMenuItem::initRankSpriteAndLabel(int index)
{
    index_ = index;
    // Indexes start at 0 and ranks at 1, so the first row gets rank 1.
    showRank(this, {"social_entry_rank123", "social_entry_rank_bg", "social_entry_rank_label"}, index + 1);
}

void FriendMenuItem::initStaminaButtonAndLabel()
{
    // The timer calls this for rows whose view isn't built yet as well. They have nothing to
    // update, and fillView calls it again later.
    if (!hasView()) return;
    // Nobody sends stamina to herself, so the player's row is done once the button is hidden.
    if (friendId() == Friend::PlayerId) return parts().show("social_entry_energy_button", false);
    // A poll may have brought a newer record.
    const Friend* latest = FriendManager::instance()->getFriendById(friendId(), player_->type);
    // Somebody who has left the list meanwhile is shown by the row's own record.
    const std::optional<int> wait = (latest ? latest : player())->staminaWait();
    if (wait) parts().write("social_entry_energy_label", TextHelper::convertTimeToHourMinuteSecondFormat(*wait));
    // The countdown with its mark and the button exclude each other. A wait of 0 still shows the
    // countdown, and the button follows a second later.
    parts().show("social_entry_energy_label", wait.has_value());
    parts().show("social_entry_energy_sent", wait.has_value());
    parts().show("social_entry_energy_button", !wait);
}

// --- somebody else ---

FriendReqMenuItem* FriendReqMenuItem::create(FriendScene* scene, Friend* player)
{
    return engine::create<FriendReqMenuItem>(scene, player);
}

bool FriendReqMenuItem::init(FriendScene* scene, Friend* player)
{
    // Taken from the record once. From then on setFriendStatus changes the row alone, not the
    // record's type.
    status_ = player->getFriendStatus();
    return FriendRow::init(scene, "requested_entry_layer", player);
}

void FriendReqMenuItem::fillView()
{
    showPlayer("requested_entry_icon", "requested_info_label", player_->nickname);
    constexpr float Blank = 6;
    const Label* played = parts().writeOwnText("requested_played_label");
    Label* time = parts().write("requested_time_label", timeSincePlayed());
    Label* ago = parts().writeOwnText("requested_ago_label");
    // The three labels form one line, so each starts 6 behind the right edge of the one before.
    // The time must be written and moved first: if it then ends at 146, the last label starts at
    // 152.
    time->setX(played->boundingBox().right() + Blank);
    ago->setX(time->boundingBox().right() + Blank);
    addButton("requested_accept_button", [this] { scene_->onFriendAcceptButtonClick(friendId()); });
    addButton("requested_refuse_button", [this] { scene_->onFriendRefuseButtonClick(friendId()); });
    addButton("requested_add_button", [this] { scene_->onFriendAddButtonClick(friendId()); });
    // Comes after the buttons have their actions, and shows those that fit the status. A later
    // change of status then only has to show and hide.
    setFriendStatus(status_);
    showSelection();
}

void FriendReqMenuItem::setFriendStatus(Friend::Status status)
{
    status_ = status;
    // A friend or somebody already asked gets a text instead of buttons. Somebody who asks gets
    // accept and refuse, a stranger gets add.
    const bool isFriend = status == Friend::IsFriend, isSettled = isFriend || status == Friend::IsAsked;
    parts().show("requested_accept_button", status == Friend::IsAsking);
    parts().show("requested_refuse_button", status == Friend::IsAsking);
    parts().show("requested_add_button", status == Friend::IsStranger);
    if (isSettled)
        UILabelHelper::reloadLabelWithConfig(parts().writeOwnText("player_add_text_label"),
                                             TextHelper::translateEntryById(isFriend ? "500009" : "500008"),
                                             isFriend ? IsFriendStyle : IsAskedStyle);
    parts().show("player_add_text_label", isSettled);
}

void FriendReqMenuItem::showSelection() { parts().show("requested_entry_selected", getSelectStatus()); }

// --- the list ---

FriendScroll* FriendScroll::create(Kind kind, const FriendManager::Friends& players, const Rect& view,
                                   FriendScene* scene)
{
    return engine::create<FriendScroll>(kind, players, view, scene);
}

bool FriendScroll::init(Kind kind, const FriendManager::Friends& players, const Rect& view, FriendScene* scene)
{
    const bool areFriends = kind == GameFriends || kind == SocialFriends;
    std::vector<LazyRow*> rows;
    for (Friend* player : players) {
        // The number of rows so far is the index of the next one, so the ranks follow the order of
        // `players`. Sort them before making the list.
        if (areFriends)
            rows.push_back(FriendMenuItem::create(scene, static_cast<int>(rows.size()), player));
        else
            rows.push_back(FriendReqMenuItem::create(scene, player));
    }
    if (!LazyRowList::init(rows, view)) return false;
    // Only friends have a stamina button to keep up to date, so the other lists run no timer.
    if (areFriends)
        schedule(
            "STAMINA_COOLDOWN", [this](float) { updateStaminaCooldown(); }, 1);
    return true;
}

void FriendScroll::sortFriendList(FriendManager::Friends& players)
{
    // Larger collections come first, then higher levels, then smaller ids, so that equal players
    // keep a fixed order. Collection 200 beats 120 at any level, and of two with 120, level 12
    // comes before level 9. Widening to 64 bits keeps the negation from overflowing.
    std::ranges::sort(players, {}, [](const Friend* player) {
        return std::tuple(-int64_t{player->collection}, -int64_t{player->level}, player->id);
    });
}

FriendRow* FriendScroll::getFriendById(int id) const
{
    const std::vector<FriendRow*> all = rows<FriendRow>();
    const auto row = std::ranges::find(all, id, &FriendRow::friendId);
    return row == all.end() ? nullptr : *row;
}

void FriendScroll::setSelectFriend(FriendRow* row)
{
    // The old row is cleared before the new one is marked, so choosing the same row again leaves
    // it selected. Null just clears the selection.
    if (selected_) selected_->setSelectStatus(false);
    selected_ = row;
    if (selected_) selected_->setSelectStatus(true);
}

bool FriendScroll::removeFriendItems(const std::vector<int>& ids)
{
    const auto leaves = [&](const LazyRow* row) {
        // The cast relies on init, which puts nothing but FriendRow objects into the list.
        return std::ranges::count(ids, static_cast<const FriendRow*>(row)->friendId()) > 0;
    };
    // Must come before the rows go, or setSelectFriend would later clear the status of a row that
    // has been removed.
    if (selected_ && leaves(selected_)) selected_ = nullptr;
    const int before = getItemCount();
    removeRows(leaves);
    // False if none of the ids had a row. The ranks aren't touched: removing the second of three
    // leaves 1 and 3 until renumber makes them 1 and 2.
    return getItemCount() < before;
}

void FriendScroll::renumber()
{
    // For lists of friends only, since the other rows have no rank.
    for (FriendMenuItem* row : rows<FriendMenuItem>()) row->initRankSpriteAndLabel(getItemIndex(row));
}

void FriendScroll::updateStaminaCooldown()
{
    for (FriendMenuItem* row : rows<FriendMenuItem>()) row->initStaminaButtonAndLabel();
}
