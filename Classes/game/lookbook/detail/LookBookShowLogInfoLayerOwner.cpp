/*
 * Fills and wires the part of a shown post that tells whose it is, who shares its photo and how it
 * was received. initDiaryTextLayer attaches the taps, whose handlers read post_ at the moment of
 * the tap, while the show methods write post_ and commentCount_ into the layout. refreshView and
 * updateComCountView change that state first and then redraw through showCounts. What reaches
 * beyond the layer goes to page_ or out as an event.
 */
#include "Classes/game/lookbook/detail/LookBookShowLogInfoLayer.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"

namespace {

int ownId() { return GameManager::getInstance()->playerData.userCode; }

} // namespace

void LookBookShowLogInfoLayer::initDiaryTextLayer()
{
    LookBookPageBase::setFlowerActivityView(need<Node>("event_gift1_layer"), need<Node>("event_gift2_layer"));
    onTap("diary_player_head_bg", [this] { visitPlayer(post_->attribute.ownerId); })->noClickMoveEffect();
    onButton("comment_icon_like_icon", [this] { playButtonEffect(), page_->toggleLike(post_); });
    for (const char* name : {"comment_icon_present01_icon", "comment_icon_present02_icon"})
        onButton(name, [this] { page_->onGetLogCommentInfoReq(post_->attribute.key.logId, post_->eventId); });
    onButton("groupphoto_btn", [this] { page_->onGroupPhotoButtonClick(post_); });
    onButton("diary_prompt_btn", [this] {
        playButtonEffect();
        // The listener gets a plain pointer with no share in the post, so it needs a hold of its
        // own if it keeps the post.
        Events::get().dispatch("EVENT_LB_SHOW_WITHDRAWDIALOG", post_.get());
    });
    onTap("groupphoto_name_layer", [this] {
        // The origin can be opened only when both halves of its key are there; with the id or the
        // time missing the tap does nothing.
        const LookBookLogKey& origin = post_->originKey;
        if (post_->groupPhotoId > 0 && !origin.logId.empty() && origin.logTime != 0)
            page_->onGroupPhotoNameClick(post_);
    });
}

void LookBookShowLogInfoLayer::visitPlayer(int playerId)
{
    playButtonEffect();
    // The sound has played by now, even when the tap leads nowhere because that player is oneself
    // or her page is already open.
    if (playerId != ownId() && playerId != page_->getPlayerId()) page_->onVisitPlayer(playerId);
}

void LookBookShowLogInfoLayer::showOwner()
{
    const LookBookLogAttribute& about = post_->attribute;
    const int ownLevel = owned(ItemId::PlayerLevel);
    putAvatar(need<Node>("diary_player_head_bg"), about.ownerOutfit, about.avatarFrameId);
    write("diary_text_name_label", about.ownerName);
    // On her own post the level comes from what she owns now, not from the number stored with the
    // post.
    write("diary_text_level_label", std::to_string(about.isSelf() ? ownLevel : about.ownerLevel));
    write("diary_text_time_label", TextHelper::formatLookBookTime(about.key.logTime, ScheduleManager::getServerTime()));
    // Escaped, so that characters a player typed are not read as markup.
    putScrollingText(need<QzLayer>("diary_text_label"),
                     markup::escape(post_->text.empty() ? TextHelper::translateEntryById("700055") : post_->text),
                     need<Node>("diary_text_arrow"));
    need<Node>("groupphoto_btn")->setVisible(!about.isSelf());
}

void LookBookShowLogInfoLayer::showCoOwner()
{
    const bool hasCoOwner = showPartnerPlate(need<Node>("groupphoto_name_layer"), *post_);
    // groupPhotoId is compared with a userCode, so it names a player here: the way out is offered
    // to the partner, not to the owner.
    need<Node>("diary_prompt_btn")->setVisible(hasCoOwner && post_->groupPhotoId == ownId());
}

void LookBookShowLogInfoLayer::showCounts()
{
    const LookBookLogAttribute& about = post_->attribute;
    need<QzSprite>("comment_icon_like_icon")
        ->loadSpriteTexture(lookBookPicture(about.isLiked ? "icon/like_icon" : "icon/unlike_icon"));
    showReactionCounts(layout_, about);
    write("comment_icon_comment_count", TextHelper::formatLookBookCount(commentCount_));
}

void LookBookShowLogInfoLayer::refreshView(const LookBookLogAttribute& attribute)
{
    // News of another post must not overwrite these reactions. The counts are redrawn either way.
    if (attribute.key.logId == post_->attribute.key.logId) post_->attribute.takeReactions(attribute);
    showCounts();
}

void LookBookShowLogInfoLayer::updateComCountView(int count)
{
    commentCount_ = count;
    showCounts();
}
