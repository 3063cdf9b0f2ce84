// What her votes bring: the gifts of the day, the surprises after them, and for spam a penalty.
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/VoteRewardConfigHelper.h"
#include "events/contests/voting/ContestVote.h"

namespace {

constexpr int Gifts = 4, VotesForSurprise = 10;
constexpr int SpamPopup = 1023, SpamZOrder = 2001;
constexpr float Tiny = 0.001f;

// Read anew on each call, so counters, ticks and the starting point of a reward follow the count
// as it stands at that moment.
int votesToday() { return GameManager::getInstance()->contestData.voteCount; }
int votesFor(int gift) { return ContestHelper::getContestVoteRewardRequirement(gift, 0); }
LayoutPart giftOf(Screen& scene, int gift)
{
    return LayoutPart(scene.need<Node>("daily_bonus_gift00" + std::to_string(gift)));
}

void showBubble(Node* bubble)
{
    // Taps are ignored for the 2.9 seconds a bubble is up (0.2 + 2.5 + 0.2), so two sequences
    // never scale the same bubble at once. The final hide() is what lets the next tap through.
    if (bubble->isVisible()) return;
    Screen::playButtonEffect();
    bubble->setScale(Tiny);
    bubble->setVisible(true);
    bubble->runAction(act::sequence({act::scaleTo(0.2f, 1), act::delay(2.5f), act::scaleTo(0.2f, Tiny), act::hide()}));
}

// The goal is a divisor and must not be zero. With 3 votes of 10 the bar stands at 30.
void showCounter(const LayoutPart& layer, const std::string& kind, const std::string& caption, int votes, int goal)
{
    layer.write(kind + "_bonus_count_txt", caption + outOf(votes, goal));
    layer.bar(kind + "_gift_progress")->setPercentage(100.f * static_cast<float>(votes) / static_cast<float>(goal));
}

} // namespace

// --- gifts ---

void ContestVote::initVoteRewardLayer()
{
    for (int i = 1; i <= Gifts; ++i) {
        const LayoutPart gift = giftOf(*this, i);
        const ItemCount reward = ContestHelper::getContestVoteRewardInfo(i, 0);
        gift.write("daily_gift_count_label", std::to_string(votesFor(i)));
        gift.write("bonus_count", std::to_string(reward.count));
        initItemIcon(gift.sprite("bonus_icon"), reward.itemId);
        // The handler keeps its own copy of the LayoutPart, because this one ends with its pass of
        // the loop.
        gift.onClick(
            "daily_gift_icon", [gift](Node*, QzTouchEvent&) { showBubble(gift.find("bonus_layer")); }, true);
    }
    showVoteRewards();
}

void ContestVote::showVoteRewards()
{
    // Below the daily limit the gifts show, from there up to the reward limit the surprises, and
    // at the reward limit neither. With limits of 20 and 60, vote 20 would bring the change and
    // vote 60 would hide both.
    const int votes = votesToday();
    const bool isDaily = votes < VoteRewardConfigHelper::getMaxDailyRewardCount();
    const bool bringsMore = votes < VoteRewardConfigHelper::getMaxRewardCount();
    auto *daily = need<QzLayer>("daily_bonus_layer"), *random = need<QzLayer>("random_bonus_layer");
    daily->setVisible(bringsMore && isDaily);
    random->setVisible(bringsMore && !isDaily);
    showCounter(LayoutPart(daily), "daily", TextHelper::translateEntryById("1710") + "  ", votes,
                ContestHelper::DailyVotes);
    // Only the votes since the last full ten count here: 23 votes show 3 of 10, and 30 show 0 of
    // 10.
    showCounter(LayoutPart(random), "random", TextHelper::translateEntryById("1725") + ' ', votes % VotesForSurprise,
                VotesForSurprise);
    for (int i = 1; i <= Gifts; ++i) giftOf(*this, i).show("bonus_claimed_icon", votes >= votesFor(i));
}

// The caller's next step hangs on then, so it runs in both cases: at once when no dialog could be
// made, otherwise a moment after the dialog closes.
void ContestVote::showVoteReward(ItemCount reward, std::function<void()> then)
{
    ItemDetail* detail = ItemDetail::create(this, reward.itemId, reward.count, RibbonType::Reward, ButtonType::Share);
    if (!detail) return then();
    const QzBase* source = need<QzSprite>("random_bonus_icon");
    // The dialog grows out of the gift whose requirement equals today's count exactly, or else out
    // of the surprise icon. So the count must already include the vote that brought the reward.
    // Going downwards lets the lowest gift win if two ask for the same number.
    for (int i = Gifts; i >= 1; --i)
        if (votesFor(i) == votesToday()) source = giftOf(*this, i).sprite("daily_gift_icon");
    playDetailAudio(reward.itemId, getGameNumber());
    detail->showByPoint(this, TipDialog::ZOrder, source->getPositionWorld());
    detail->setOnDialogCloseByTipModalDialog([this, then = std::move(then)](ZvModalDialog*) { afterAMoment(then); });
}

// --- the penalty ---

void ContestVote::onGetVoteCheatInfo()
{
    showCoverLayer(true);
    NetworkDataHelper::getContestCheatInfo(whileShown([this](int code, const Json* reply) {
        // The cover comes off before either branch, since a retry runs the whole method again and
        // puts up its own.
        hideCoverLayer();
        if (code != ReplyCode::Success)
            return CommonGameDialog::showNetRetryDialog(this, [this] { onGetVoteCheatInfo(); });
        cheatEndTime_ = bounded::time(reply->getInt("time"));
        showVoteStartDialog();
    }));
}

void ContestVote::initCheatView()
{
    auto* detail = need<QzLayer>("debuff_detail_layer");
    detail->setCascadesOpacity(true);
    onAreaTap(need<QzLayer>("debuff_btn"), [detail] {
        if (detail->isVisible()) return;
        // The last fade left the opacity at 0, so without this the layer would be visible but
        // fully transparent the second time.
        detail->setOpacity(255);
        detail->setVisible(true);
        detail->runAction(act::sequence({act::delay(1.8f), act::fadeOut(0.5f), act::hide()}));
    });
    const auto tick = [this](float) {
        // The time left is worked out from the server clock on every tick, so a new cheatEndTime_
        // from the reply or from showPenalty() appears without restarting the schedule.
        const int64_t left = cheatEndTime_ - ScheduleManager::getServerTime();
        need<QzLayer>("debuff_layer")->setVisible(left > 0);
        if (left > 0) write("debuff_time_label", TextHelper::formatDuring(left));
    };
    schedule("vote_debuff_update", tick, 0.25f);
}

void ContestVote::showPenalty()
{
    // The new end is stored before the popup is tried, so the penalty counts even when no popup
    // can be made.
    cheatEndTime_ = ContestVoteCheatAI::lengthenPenalty(cheatEndTime_, ScheduleManager::getServerTime());
    cheatAI_.clear();
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(SpamPopup, this)) popup->show(this, SpamZOrder);
}
