/*
 * Shows a post as a card in a list and handles the taps on it. setLoadData picks the pattern, fill
 * writes what stays the same for a post, and showState writes what can change: likes, presents,
 * the follow button and the event's marks. The picture follows by a scheduled call. The post is
 * shared with other views, so after a change to it refrishView only has to read it again. Voting
 * goes through LBEventModel, whose answer brings the card back to refrishView.
 */
#include "Classes/game/lookbook/rows/LookBookLogItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

using lookbook_events::VotesAnEvent;
// Stands in for a count when there is none to show, so it has to be ruled out before the number is
// compared with the limit.
constexpr int NoVotes = LBEventModel::NoVotes;

void tell(const char* textId)
{
    if (PBase* scene = PBase::getInstance()) scene->tell(textId);
}

int votesUsedIn(const LookBookLogInfo& entry)
{
    return LBEventModel::getInstance()->votesUsedIn(entry.eventId, entry.eventBeginTime);
}

} // namespace

bool LookBookLogItem::init(std::shared_ptr<const Style> style)
{
    style_ = std::move(style);
    // The parameter has been moved from by now, so the patterns are read through the member.
    return LookBookRow::init(style_->patterns);
}

// The old content goes first, since it belongs to the former post and perhaps to another pattern.
// rectType is the index into the names and must be 0 to 2: 1 gives "list_01" in compact mode and
// "list_04" otherwise. The style's layer must hold every pattern that can be picked.
void LookBookLogItem::setLoadData(const CusTableLoadData& data)
{
    // By crop: square, upright, wide.
    constexpr const char *compact[] = {"list_02", "list_01", "list_03"}, *large[] = {"list_06", "list_04", "list_05"};
    dropContent();
    post_ = data.as<Ref<LookBookLogInfo>>();
    const char* name = (style_->compactMode ? compact : large)[post_->rectType];
    pattern_ = dynamic_cast<QzLayer*>(style_->patterns->childByName(name));
    cellSize = pattern_->contentSize();
}

void LookBookLogItem::refrishView()
{
    // A card without content needs nothing, as it reads the post when it is filled.
    if (isFilled()) showState();
}

// --- filling ---

void LookBookLogItem::fill()
{
    showOwner();
    showCaption();
    // Only patterns with this layer name the partner of a group photo.
    if (Node* plate = parts().find("groupphoto_name_layer")) showPartnerPlate(plate, *post_);
    writeAge("list_player_time_label", post_->attribute.key.logTime);
    bindTaps();
    // A frame of its own.
    scheduleOnce(
        "LoadLogInfoUpdate", [this](float) { loadImage(); }, 0);
}

void LookBookLogItem::loadImage()
{
    // The node is looked up when the call runs, not kept from fill, because the content can be
    // dropped in between.
    if (Node* place = parts().find("list_diary_img")) post_->showCropOn(place);
}

void LookBookLogItem::showOwner()
{
    const LookBookLogAttribute& about = post_->attribute;
    // For the player's own posts the name and level come from her present state, so they are right
    // even if she has changed since the post was read. Outfit and avatar frame are the post's in
    // both cases.
    const bool isOwn = about.isSelf();
    const std::string& name = isOwn ? GameManager::getInstance()->playerData.name : about.ownerName;
    const int level = isOwn ? owned(ItemId::PlayerLevel) : about.ownerLevel;
    showAvatar("list_player_head_bg", about.ownerOutfit, about.avatarFrameId);
    parts().write("list_player_name_label", TextHelper::subLongString(name, 6));
    parts().write("list_player_level_label", std::to_string(level));
}

void LookBookLogItem::showCaption()
{
    auto* place = parts().find<QzLayer>("list_text_label");
    if (!place) return;
    const std::string caption =
        TextHelper::inOneLine(post_->text.empty() ? TextHelper::translateEntryById("700055") : post_->text);
    const Size room = place->contentSize();
    // The first try allows 28. If the label turns out wider or higher than its place, it is
    // written again with 15: in a place 40 high, a label 55 high gets the shorter text.
    const Size size = UILabelHelper::reloadWrappedLabel(place, TextHelper::subLongString(caption, 28))->contentSize();
    if (size.width > room.width || size.height > room.height)
        UILabelHelper::reloadWrappedLabel(place, TextHelper::subLongString(caption, 15));
}

void LookBookLogItem::bindTaps()
{
    const PostActions& actions = style_->actions;
    // Hands this card to the list's action. A missing action stays null instead of becoming a
    // wrapper that calls nothing, so it can still be told apart.
    const auto forThis = [this](const PostActions::Action& action) {
        return action ? Action([this, action] { action(this); }) : nullptr;
    };
    onAreaTap("list_diary_img", forThis(actions.open));
    onTap("comment_icon_like_icon", forThis(actions.like));
    onAreaTap("comment_icon_layer_1", forThis(actions.presents));
    onTap("list_player_head_bg", forThis(actions.visit));
    onTap("list_follow", forThis(actions.follow));
    onTap("list_delete_icon", forThis(actions.remove));
    onTap("list_groupphoto_btn", forThis(actions.groupPhoto));
    onTap("groupphoto_name_layer", forThis(actions.partner));
    parts().show("list_delete_icon", static_cast<bool>(actions.remove));
    // A group photo can't be started from one's own post, so the action alone isn't enough. The
    // follow button is left to showState, because its state changes while the card is shown.
    parts().show("list_groupphoto_btn", actions.groupPhoto && !post_->attribute.isSelf());

    onTap("lb_event_vote_btn", [this] { vote(); });
    onTap("lbevent_icon", [this] { openEvent(); });
    onTap("lb_event_voted_icon", [] {
        // The name is the same as in vote(), so the icon and the vote button share one click
        // limit.
        if (!QzUtils::canClick("VOTEBTN", 500)) return;
        Screen::playButtonEffect();
        tell("700264");
    });
}

void LookBookLogItem::showState()
{
    const LookBookLogAttribute& about = post_->attribute;
    parts().show("list_follow", style_->actions.follow && !about.isSelf() && !about.isFollowed);
    parts().showPicture("comment_icon_like_icon",
                        lookBookPicture(about.isLiked ? "icon/like_icon" : "icon/unlike_icon"));
    parts().write("comment_icon_like_count", TextHelper::formatLookBookCount(about.likeCount));
    parts().write("comment_icon_like_count1", TextHelper::formatLookBookCount(about.present1Count));
    parts().write("comment_icon_like_count2", TextHelper::formatLookBookCount(about.present2Count));
    refreshVoteLayer();
}

// --- the event that the post was entered in ---

void LookBookLogItem::refreshVoteLayer()
{
    const bool isEntry = post_->isInRunningEvent();
    const bool hasVoted = post_->eventVoterId != 0;
    const int used = votesUsedIn(*post_);
    parts().show("lbevent_icon", isEntry);
    parts().show("lb_vote_icon", isEntry && hasVoted);
    parts().show("lb_event_voted_icon", isEntry && hasVoted && used != NoVotes);
    parts().show("lb_event_vote_btn", isEntry && !hasVoted && used != NoVotes);
    if (auto* button = parts().sprite("lb_event_vote_btn")) button->setGrayEnabled(used >= VotesAnEvent);
}

void LookBookLogItem::vote()
{
    if (!QzUtils::canClick("VOTEBTN", 500) || post_->eventVoterId != 0) return;
    Screen::playButtonEffect();
    // Asked again at the tap, because votes may have been spent on other cards since this one was
    // drawn.
    const int used = votesUsedIn(*post_);
    if (used == NoVotes) return;
    if (post_->isEventOver()) return tellEventIsOver();
    if (used >= VotesAnEvent) {
        // The button may still look active from an earlier drawing; this turns it gray.
        refreshVoteLayer();
        return tell("700259");
    }
    // The card may be gone when the answer comes, so the callback holds it weakly.
    LBEventModel::getInstance()->sendVoteLookBook(post_, [row = Weak(this)] {
        if (row) row->refrishView();
    });
}

void LookBookLogItem::openEvent()
{
    PBase* scene = PBase::getInstance();
    // Within the event's own scene the tap does nothing, as the player is there already.
    if (!QzUtils::canClick("LBEventCLICK", 500) || !scene || scene->getGameNumber() == GameNumber::LBEventScene) return;
    if (areLookBookEventsOff()) return tell("1154");
    if (post_->isEventOver()) return tellEventIsOver();
    Screen::playButtonEffect();
    LBEventModel::getInstance()->sendGetEventInfo(post_->eventId);
}

// Once the dialog calls back, the card is drawn again, and since isInRunningEvent is now false,
// all the event's marks disappear.
void LookBookLogItem::tellEventIsOver()
{
    if (PBase* scene = PBase::getInstance())
        showEventIsOver(scene, [row = Weak(this)] {
            if (row) row->refrishView();
        });
}
