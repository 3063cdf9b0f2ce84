// The player shares her invitation code. There is a present for that, one for each friend who enters it, and tiers for
// their number.
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "events/dialog/Invitations.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"

namespace {

// Looked up anew on each call and returned by reference, so the page reads the current state and
// keeps no copy that could go stale.
const ActivityData& recall() { return GameManager::getInstance()->activityData; }

// setRecalledFriendScrollItems builds the rows and refreshRewardsLayer marks them, so a new list
// of friends needs both, in that order. The picture for sharing is made at the first share and
// reused after that.
class RecallFriendActivityLayer : public ActivityLayerBase {
public:
    void onEnter() override
    {
        ActivityLayerBase::onEnter();
        // Hidden and not removed, because onShareButtonClick shows the same picture again.
        listen("CHAPTERMAP_SHARE_CLOSE", [this](Event&) {
            if (sharePicture) sharePicture->setVisible(false);
        });
        listen("share_recall_code_nof", [this](Event&) { refreshAreas(); });
    }

    void onLeave() override
    {
        // Not at once: the scene may be leaving too, and going through its children.
        if (sharePicture) sharePicture->runActionDelayRemoveSelf(0);
        ActivityLayerBase::onLeave();
    }

private:
    void doFristShowEvent() override
    {
        // A copy, because replacePattern changes its argument in place and the template row has to
        // keep its <code> mark.
        std::string rule = activityTemplate->info2;
        TextHelper::replacePattern(rule, "<code>", invitations::ownCode());
        putScrollingText(need<QzLayer>(named("$_rule_text_label")), rule, need<Node>("rule_dropdown"));
        onButton("progress_gift_icon", [this] { onProgressGiftClicked(); });
        onTap("recall_item_icon", [this] { onShareGiftClicked(); })->noClickMoveEffect();
        putButton(40068, [this] { onShareButtonClick(); });
        setRecalledFriendScrollItems();
    }

    void doShowEvent() override
    {
        // std::exchange sets the flag and returns its former value, so showing the page again
        // while an answer is outstanding sends no second request.
        if (std::exchange(isAsking_, true)) return;
        // The rows are rebuilt before the areas are refreshed, since the answer may name friends
        // who have no row yet and refreshRewardsLayer looks them up in friendRows_.
        invitations::askForFriends(activityId, whileShown([this] {
                                       isAsking_ = false;
                                       setRecalledFriendScrollItems();
                                       refreshAreas();
                                   }));
    }

    // --- friends ---

    void setRecalledFriendScrollItems()
    {
        const std::vector<RecalledFriend>& friends = recall().recalledFriends;
        const Cells rows =
            putCells({need<Node>("reward_list_rect"), need<QzLayer>("reward_list"), need<Node>("reward_down_icon")},
                     friends.size());
        // The entries point at cells of the former list, and a friend who is no longer in it must
        // not keep one.
        friendRows_.clear();
        for (std::size_t place = 0; place < friends.size(); ++place) {
            // Copied out of the list, because the click handler below outlives the loop and the
            // place of a friend may change when the list is replaced.
            const int code = friends[place].userId;
            const LayoutPart row = friendRows_[code] = LayoutPart(rows.cells[place]);
            row.root()->setName("friend_" + std::to_string(code));
            row.write("reward_playername_label", friends[place].name);
            row.write("reward_playerlevel_label", "Lv." + std::to_string(friends[place].level));
            onCellButton(row.sprite("reward_gift_icon"), [this, code] {
                invitations::claimForFriend(activityId, code, whileShown([this] { onGiftTaken(); }));
            });
        }
        // With 3 friends the title begins with "3 "; with none the number is left out and the
        // label for an empty list appears.
        write("reward_title_label", (friends.empty() ? "" : std::to_string(friends.size()) + " ") + text("2461"));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("reward_nobody_label"), text("2495"))
            ->setVisible(friends.empty());
    }

    // Runs after both kinds of claim made through invitations, the one for a friend and the one
    // for sharing.
    void onGiftTaken()
    {
        refreshAreas();
        refreshEventDot();
    }

    // --- the presents ---

    // None when she has had them all.
    std::optional<ActivityAwardInfo> nextTier() const
    {
        return ActivityHelper::getReward(*activityTemplate, recall().getClaimedRewardMaxIdx(activityId));
    }

    // Marks three things from the current data: the friends' presents, the next tier and the
    // present for sharing. It creates no rows.
    void refreshRewardsLayer() override
    {
        for (const RecalledFriend& she : recall().recalledFriends) {
            // operator[] inserts an empty LayoutPart for a code it does not know, so the rows have
            // to match the friend list before this loop runs.
            friendRows_[she.userId].show("reward_gift_icon", !she.flag);
            friendRows_[she.userId].show("reward_claimed_icon", she.flag);
        }

        const std::optional<ActivityAwardInfo> tier = nextTier();
        // A next tier with a tokenCount of 5 puts "5" in place of <num>; without a next tier
        // another text stands here.
        std::string goal =
            tier ? TextHelper::fillIn("2463", {{"<num>", std::to_string(tier->tokenCount)}}) : text("2478");
        TextHelper::replaceLineBreak(goal);
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("progress_text_label"), goal);
        show("progress_claimed_icon", !tier);
        need<QzSprite>("progress_gift_icon")->setEnabled(tier.has_value(), true);
        showWobble(need<QzSprite>("progress_gift_icon"), tier && tier->state == RewardState::Available);

        show("recall_item_claimed_icon", recall().shareCodeShareRewarded);
        // The present wobbles between sharing and claiming: not before the code was shared, and no
        // longer once the reward was taken.
        showWobble(need<QzSprite>("recall_item_icon"), recall().shareCodeShared && !recall().shareCodeShareRewarded);
    }

    void preview(const char* gift, ItemCount contents)
    {
        constexpr int PointsDown = 1;
        previewPresent(need<Node>(gift), {contents}, pageLayout, {0, 100}, PointsDown);
    }

    void onProgressGiftClicked()
    {
        // Asked again at the click, because the tier may have changed since the icon was drawn. An
        // available tier is claimed, one not yet available shows its contents.
        const std::optional<ActivityAwardInfo> tier = nextTier();
        if (!tier) return;
        if (tier->state == RewardState::Available) return claim(tier->rewardIndex, {.refusal = claimedAlreadyText});
        preview("progress_gift_icon", {tier->itemId, tier->itemCount});
    }

    void onShareGiftClicked()
    {
        // Before sharing, a tap shows what the present holds. After sharing it claims, provided
        // the event is still open, and once claimed it does nothing.
        if (!recall().shareCodeShared) return preview("recall_item_icon", event_rules::InvitationPresent);
        if (!recall().shareCodeShareRewarded && isStillOpen(scene(), *activityTemplate))
            invitations::claimForShare(activityId, whileShown([this] { onGiftTaken(); }));
    }

    void onShareButtonClick()
    {
        constexpr int PictureZ = 3000, InvitationShare = 13;
        if (!QzUtils::canClick("RecallShare", 500) || !isStillOpen(scene(), *activityTemplate)) return;
        // createPicture may give null, and then nothing is shared and the next click tries again.
        // A picture that was made stays with the scene for later clicks.
        if (!sharePicture) {
            QzSprite* picture = invitations::createPicture(*activityTemplate);
            if (!picture) return;
            scene()->addChild(picture, PictureZ);
            sharePicture = picture;
        }
        sharePicture->setVisible(true);
        scene()->showShareLayer(sharePicture, {}, InvitationShare);
    }

    // Keyed by userId and not by place, so a friend's marks find the right row whatever the order
    // of the list.
    std::map<int, LayoutPart> friendRows_; // nodes of the layout, by her code
    // Weak, because the scene owns the picture and may drop it before the page goes.
    Weak<QzSprite> sharePicture;           // a child of the scene
    bool isAsking_ = false;
};

} // namespace

ActivityLayerBase* createRecallFriendActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<RecallFriendActivityLayer>(layout, row);
}
