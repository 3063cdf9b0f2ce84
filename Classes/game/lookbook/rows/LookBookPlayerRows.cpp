/*
 * Fills the rows that stand for players: recommended ones to tick, followers and followed ones,
 * and those who reacted to a post. In each class fill() writes what stays the same for a record,
 * and showState() what a tap or a setter can change. The setters go through set(), which redraws a
 * filled row at once and otherwise just keeps the value until the row is loaded.
 */
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"

#include "Classes/common/scene/Screen.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

std::string captioned(const char* textId, int number)
{
    return TextHelper::translateEntryById(textId) + ' ' + std::to_string(number);
}

} // namespace

// --- recommended ---

void LookBookRecommendItem::fill()
{
    showAvatar("welcome_list_player_head", player.image, player.avatarFrameId);
    parts().write("welcome_list_player_name_label", TextHelper::subLongString(player.nick, 7));
    parts().write("welcome_list_player_level_label", captioned("500012", player.level));
    // Goes through setIsSelected() instead of flipping the field, so that showState() runs and the
    // check mark follows.
    onRowTap([this] {
        Screen::playButtonEffect();
        setIsSelected(!selected);
    });
}

void LookBookRecommendItem::showState() { parts().show("welcome_list_player_check", selected); }

// --- following ---

void LookBookFollowItem::setLoadData(const CusTableLoadData& data)
{
    player = data.as<LookBookPlayerStruct>();
    // Undoes a hideFollowButtons() meant for the former record, so that call has to come after
    // this one.
    hasButtons_ = true;
}

void LookBookFollowItem::setItemEvent(Action follow, Action unfollow)
{
    // Stored without a redraw; the set() below redraws once, when both actions are in place.
    onFollow_ = std::move(follow);
    set(onUnfollow_, std::move(unfollow));
}

void LookBookFollowItem::setFollowButtonStatus(bool followed)
{
    // Changed before set(), whose redraw writes the count: 10 becomes 11 on following and 9 on
    // unfollowing. The count moves at each call, so call this once for each real change.
    player.followersCount += followed ? 1 : -1;
    set(player.isFollowed, followed);
}

void LookBookFollowItem::fill()
{
    showAvatar("list_avatar_bg", player.image, player.avatarFrameId);
    parts().write("list_player_name_label", TextHelper::subLongString(player.nick, 6));
    parts().write("list_player_level_label", captioned("500012", player.level));
    parts().write("list_following_label", captioned("700003", player.followingCount));
}

void LookBookFollowItem::showState()
{
    parts().write("list_followers_label", captioned("700004", player.followersCount));
    parts().show("list_follow_btn", hasButtons_ && !player.isFollowed);
    parts().show("list_unfollowing_btn", hasButtons_ && player.isFollowed);
    onTap("list_follow_btn", onFollow_);
    onTap("list_unfollowing_btn", onUnfollow_);
    onAreaTap("list_avatar_head", onHead_);
}

// --- likes and presents ---

void LookBookCommentItem::setLoadData(const CusTableLoadData& data)
{
    entry = data.as<LookBookCommentItemStruct>();
    // The actions belong to the former entry and must not run for this one. Set them anew after
    // each load; canDelete_ is kept.
    onVisit_ = onDelete_ = nullptr;
}

void LookBookCommentItem::fill()
{
    using Entry = LookBookCommentItemStruct;
    constexpr const char* icons[] = {"like_icon", "present01_icon", "present02_icon"};
    // The type less Entry::Like is the index into icons, so Like gives 0, and the types up to
    // Present2 must keep the order of that array. A type in neither range leaves both layers as
    // the pattern has them.
    const bool isPresent = entry.type >= Entry::Like && entry.type <= Entry::Present2, isComment = entry.type > 99;
    if (isPresent || isComment) {
        parts().show("details_present_layer", isPresent);
        parts().show("details_comment_layer", isComment);
    }
    if (isPresent) {
        parts().write("details_present_name_label", entry.giverName);
        parts().showPicture("details_present_icon",
                            std::string("game/ui/common/item/icon/") + icons[entry.type - Entry::Like] + ".png");
    } else if (isComment) {
        parts().write("comment_details_name_label", entry.giverName);
        parts().write("comment_details_text_label", entry.text);
    }
    parts().write("comment_details_level_label", std::to_string(entry.giverLevel));
    writeAge("comment_details_time_label", entry.giveTime);
    showAvatar("comment_details_head_icon", entry.giverOutfit, entry.avatarFrameId);
}

void LookBookCommentItem::showState()
{
    parts().show("comment_details_delete_icon", canDelete_);
    parts().show("comment_details_visit_icon", !canDelete_);
    onTap("comment_details_head_icon", onVisit_);
    onTap("comment_details_delete_icon", onDelete_);
}
