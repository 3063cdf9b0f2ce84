/*
 * Holds the dialogs around a vote. The first introduces a contest and reports through a callback
 * whether she wants to vote. The second shows both players after a vote and lets her befriend
 * them. Its button depends on the relation to the player, which is looked up anew for each drawing
 * and each tap, so a change in the friend lists shows after the next refresh.
 */
#include "events/contests/voting/ContestVoteDialogs.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/contests/ContestPieces.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr int CancelButton = 40019, VoteButton = 40020;

// Asked means that she has sent a request to the player, Asking that the player has sent one to
// her.
enum class Relation { Friends, Asked, Asking, Strangers };

// Friendship is tested first, so a request left over in the lists doesn't hide it. Whoever is
// found nowhere is a stranger.
Relation relationTo(int code)
{
    FriendManager* friends = FriendManager::instance();
    if (friends->getFriendByIdInGameAndFaceList(code)) return Relation::Friends;
    if (friends->relationTo(code) == FriendType::Asked) return Relation::Asked;
    return friends->isInFriendListByFriendType(code, FriendType::Asking) ? Relation::Asking : Relation::Strangers;
}

} // namespace

// --- before a series ---

bool ContestVoteStartDialog::init(int contestId, PBase* scene, std::function<void(bool)> onAnswer)
{
    if (!TipDialog::init(contestLayout("competition_voting_in"), scene)) return false;
    showLayoutTexts();
    write("title_text_label", ContestHelper::getContestName(contestId));
    putBanner(need<QzLayer>("summary_scene"), contestId);
    putScrollingText(need<QzLayer>("desp_label"), ContestHelper::getContestDescription(contestId),
                     need<QzSprite>("page"));

    // Makes the handler for a button. Each handler holds its own copy of onAnswer, as three of
    // them are made. The dialog closes before the answer is passed on, so the scene can go on or
    // leave without it. The cross counts as a no.
    const auto answer = [this, onAnswer = std::move(onAnswer)](bool wantsToVote) {
        return [=, this] {
            closeDialog();
            onAnswer(wantsToVote);
        };
    };
    voteButton_ = putButton(VoteButton, answer(true));
    putButton(CancelButton, answer(false));
    onTap("title_close", answer(false));
    return true;
}

QzBase* ContestVoteStartDialog::getVoteBtn() const { return voteButton_; }

void ContestVoteStartDialog::onEnter()
{
    TipDialog::onEnter();
    // Reported after the base has entered, and taken back in onLeave() before the base leaves, so
    // guides know of the dialog only while it is up.
    GuideModel::viewAppeared("ContestVoteStartDialog", this);
}

void ContestVoteStartDialog::onLeave()
{
    GuideModel::viewLeft("ContestVoteStartDialog", this);
    TipDialog::onLeave();
}

// --- after a vote ---

bool ContestVoteFinishDialog::init(const ContestRequests::Pair& pair, PBase* scene)
{
    if (!TipDialog::init(contestLayout("competition_voting_finish"), scene)) return false;
    showLayoutTexts();
    initPlayerLayer("player001", pair[0]);
    initPlayerLayer("player002", pair[1]);
    setDialogTouchRect("dialog_bg");
    return true;
}

void ContestVoteFinishDialog::initPlayerLayer(const std::string& prefix, const ContestPlayer& player)
{
    CircleAvatar::createOn(need<QzLayer>(prefix + "_icon"), player.image, player.frameId);
    write(prefix + "_level_label", std::to_string(player.level));
    write(prefix + "_info_label", player.nick);
    // The hearts come from the player's ranking through the same helper as the vote part of a
    // result.
    putHearts(need<QzSprite>(prefix + "_star"), ContestHelper::getContestPlayerRankingScore(player.ranking), true);
    // Only the code is kept for the tap. The relation may change while the dialog is open, so
    // onAddFriendButtonClick() looks it up again.
    onTap(prefix + "_add_button", [this, prefix, code = player.code] {
        onAddFriendButtonClick(prefix, code);
    })->noClickMoveEffect();
    showRelation(prefix, player.code);
}

// Draws the button for the present relation, also after a request was answered. Picture, opacity
// and label are all set each time, because the former state may have changed any of them. Friends
// and strangers share a picture, but for friends it is pale.
void ContestVoteFinishDialog::showRelation(const std::string& prefix, int code)
{
    constexpr uint8_t Pale = 90;
    const Relation relation = relationTo(code);
    auto* button = need<QzSprite>(prefix + "_add_button");
    button->loadSpriteTexture(relation == Relation::Asked    ? "game/ui/system/friends/sent_icon.png"
                              : relation == Relation::Asking ? "game/ui/system/competition/accept_vote.png"
                                                             : "game/ui/system/friends/add_icon.png");
    button->setOpacity(relation == Relation::Friends ? Pale : 255);
    write(prefix + "_accept_label", relation == Relation::Asking ? TextHelper::translateEntryById("1743") : "");
}

void ContestVoteFinishDialog::onAddFriendButtonClick(const std::string& prefix, int code)
{
    const Relation relation = relationTo(code);
    // Nothing is left to do for a friend or for a player she has already asked, so such a tap
    // makes no sound and sends nothing.
    if (relation == Relation::Friends || relation == Relation::Asked) return;
    if (!QzUtils::canClick("add_friend_menu_entry", 1000)) return;
    playButtonEffect();
    FriendManager* friends = FriendManager::instance();
    const auto refresh = whileShown([this, prefix, code] { showRelation(prefix, code); });
    // If the player has already asked her, the tap accepts that request instead of sending one
    // back.
    if (relation == Relation::Asking)
        return friends->acceptRequests({code}, [show = refresh](const FriendManager::Answer&) mutable { show(); });
    friends->askPlayers({code}, [code, show = refresh](const FriendManager::Answer&) mutable {
        // Has to come before show(), which reads the relation again and would otherwise still draw
        // the button for a stranger.
        FriendManager::instance()->addFriend(code, FriendType::Asked); // also when she had asked before
        AppsflyerHelper::trackEvent("voteaddfriend");
        show();
    });
}
