/*
 * Runs the voting from one pair to the next. The start dialog leads to requestPair(), and a tap on
 * a look sends a ballot. A counted vote comes back in two ways: the event reaches onVoted(), which
 * counts it and retires the pair, and the reply reaches showCounted(), which shows the players,
 * then a gift if there is one, and goes on to the next pair. When a series is full, goOnWith()
 * changes to another contest or begins again in the same one.
 */
#include "events/contests/voting/ContestVote.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/voting/ContestVoteDialogs.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int ContestOverPopup = 1104, ContestOverZOrder = 2050;
constexpr float Moment = 0.5f;

ContestData& contests() { return GameManager::getInstance()->contestData; }
ContestVoteCheatAI::Side sideOf(int side) { return side == 0 ? ContestVoteCheatAI::Left : ContestVoteCheatAI::Right; }

} // namespace

PBase* createContestVote(SceneEnterCommand* command)
{
    return create<ContestVote>(commandAs<ContestIdCommand>(command)->contestId);
}

bool ContestVote::init(int contestId)
{
    if (!initFrame("competition_vote")) return false;
    contestId_ = contestId;
    DataManager::getInstance()->getVoteContestTimes(seriesVotes_);
    // A full series that was stored starts again at 0: with ten votes to a series, 10 becomes 0
    // and 7 stays 7. Otherwise the test for the last vote in onLikeButtonClick() could never be
    // met.
    seriesVotes_ %= ContestHelper::Series;
    moveWith({"daily_bonus_layer", "random_bonus_layer", "debuff_layer"}, {0, 1});

    looks_.init(this, [this](int side) { onLikeButtonClick(side); });
    onButton("equal_icon", [this] { onEqualButtonClick(); });
    takeTapsOn(need<Node>("equal_bg"), need<QzSprite>("equal_icon"));
    initVoteRewardLayer();
    initCheatView();
    showTheme();
    return true;
}

void ContestVote::showTheme()
{
    auto* background = need<QzSprite>("vote_bg");
    const std::string picture = ContestHelper::getContestBackgroundPath(contestId_);
    // Frees the former background, but not when the same picture is about to be loaded again.
    if (background->getSpriteFileName() != picture) TextureCache::get().remove(background->getSpriteFileName());
    background->loadSpriteTexture(picture);
    write("voting_theme_label", ContestHelper::getContestVoteInfo(contestId_));
}

void ContestVote::playGameBgMusic()
{
    AudioHelper::getInstance()->playGameBgMusic(ContestHelper::getContestSoundKey(contestId_), false);
}

void ContestVote::onEnter()
{
    ContestScene::onEnter();
    listen("EVENT_CONTEST_VOTED", [this](Event& event) {
        // An event without a ballot is ignored.
        if (const auto* ballot = event.get<ContestRequests::Ballot>()) onVoted(*ballot);
    });
}

void ContestVote::onEntered()
{
    ContestScene::onEntered();
    onGetVoteCheatInfo();
}

void ContestVote::afterAMoment(std::function<void()> goOn)
{
    showCoverLayer(false);
    runActionDelay(Moment, [this, goOn = std::move(goOn)] {
        hideCoverLayer();
        goOn();
    });
}

void ContestVote::leaveSoon()
{
    afterAMoment([this] { onBackButtonClick(); });
}

// --- a series ---

void ContestVote::showVoteStartDialog()
{
    // Only a yes sets voteContestId and asks for the first pair; any other answer leaves the
    // scene.
    const auto onAnswer = [this](bool wantsToVote) {
        if (!wantsToVote) return leaveSoon();
        contests().voteContestId = contestId_;
        afterAMoment([this] { requestPair(); });
    };
    if (auto* dialog = create<ContestVoteStartDialog>(contestId_, this, onAnswer)) dialog->show(this);
}

// Sets the count back both here and in storage, so that they agree when the scene is opened again.
void ContestVote::beginSeries(int contestId)
{
    contestId_ = contestId;
    seriesVotes_ = 0;
    DataManager::getInstance()->setVoteContest(contestId);
    DataManager::getInstance()->setVoteContestTimes(0);
    contests().votedUsers.clear();
}

// -1 for none: she leaves.
void ContestVote::switchContest(int contestId)
{
    if (contestId < 0) return leaveSoon();
    // This comes first, because the theme, the music and the dialog below all read contestId_.
    beginSeries(contestId);
    // The old pair and a ballot still waiting belong to the former contest. If they stayed, a tap
    // could send that pair under the new contest's id.
    pair_.reset();
    unanswered_.reset();
    looks_.hide();
    showTheme();
    playGameBgMusic();
    showVoteStartDialog();
}

// pair_ stays until the new pair has come, so a skip that fails leaves her the old one to vote on.
void ContestVote::requestPair(bool isSkipping)
{
    showCoverLayer(!isSkipping);
    ContestRequests::fetchPair(contestId_, whileShown([this, isSkipping](const Pair& pair) {
                                   int stored = 0;
                                   DataManager::getInstance()->getVoteContest(stored);
                                   // Storage changes to this contest only when a pair has come for
                                   // it, and its count starts at 0, so votes from another contest
                                   // aren't carried over.
                                   if (stored != contestId_) {
                                       DataManager::getInstance()->setVoteContest(contestId_);
                                       DataManager::getInstance()->setVoteContestTimes(0);
                                   }
                                   showPair(pair);
                                   if (!isSkipping) return;
                                   AppsflyerHelper::trackEvent("com_equal", {{"competition", contestId_},
                                                                             {"candidate1", pair[0].code},
                                                                             {"candidate2", pair[1].code}});
                               }));
}

void ContestVote::showPair(const Pair& pair)
{
    pair_ = pair;
    // The time for judging haste starts when the looks call back, not when the pair arrives.
    looks_.show(pair[0].comImage, pair[1].comImage, [this] { cheatAI_.showLikeButton(); });
}

// --- a vote ---

void ContestVote::onLikeButtonClick(int side)
{
    if (isOver()) return showContestOver();
    if (!pair_) return requestPair(); // she has voted on these, and the next ones didn't come
    AudioHelper::getInstance()->playGameEffect("Common:voting_like");
    // seriesVotes_ holds the votes already counted, so with ten to a series the ballot sent at 9
    // ends it. isCheat() is asked before sending, as the ballot carries its verdict.
    sendVote({.contestId = contestId_,
              .pair = *pair_,
              .liked = side,
              .endsSeries = seriesVotes_ == ContestHelper::Series - 1,
              .isSpam = cheatAI_.isCheat(sideOf(side))});
}

// A pair on which she has voted can't be skipped: only the answer to that vote brings its count and its gift.
void ContestVote::onEqualButtonClick()
{
    playButtonEffect();
    if (unanswered_) return sendVote(*unanswered_);
    if (isOver())
        showContestOver();
    else
        requestPair(true);
}

// A tutorial contest is never over, whatever its status.
bool ContestVote::isOver() const
{
    return !ContestHelper::isTutorial(contestId_) &&
           ContestHelper::getContestStatus(contestId_) == ContestHelper::Closed;
}

// The ballot is taken by value because onEqualButtonClick() passes *unanswered_, which the reset
// destroys. It is kept again only if this attempt fails, so that the same ballot can be sent once
// more.
void ContestVote::sendVote(ContestRequests::Ballot ballot)
{
    unanswered_.reset();
    ContestRequests::vote(
        ballot, whileShown([this, ballot](const ContestRequests::Counted& counted) { showCounted(ballot, counted); }),
        whileShown([this, ballot] { unanswered_ = ballot; }));
}

void ContestVote::showContestOver()
{
    // Makes the handlers for the two answers. One passes -1 and leaves; the other looks for a
    // contest that is open for voting, and also leaves if it gets -1.
    const auto goTo = [this](bool another) {
        return [this, another](TipDialog* popup) {
            popup->closeDialog();
            switchContest(another ? ContestHelper::getNextVotingContest(-1) : -1);
        };
    };
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(ContestOverPopup, this, goTo(false), goTo(true)))
        popup->show(this, ContestOverZOrder);
}

// Nobody votes on a pair twice, even when she hears late of the first time.
void ContestVote::onVoted(const ContestRequests::Ballot& ballot)
{
    if (ballot.contestId != contestId_) return;
    // Counts even if another pair is on show by now; the comparison below only decides whether the
    // current pair is used up.
    ++seriesVotes_;
    showVoteRewards();
    const auto codes = [](const Pair& pair) { return std::pair(pair[0].code, pair[1].code); };
    if (!pair_ || codes(*pair_) != codes(ballot.pair)) return;
    // Without a pair the next tap on a look asks for a new one instead of voting again.
    pair_.reset();
    unanswered_.reset();
}

void ContestVote::showCounted(const ContestRequests::Ballot& ballot, const ContestRequests::Counted& counted)
{
    constexpr uint8_t LightMask = 96;
    // The next pair is copied into the handlers, since they run after the dialog is closed, when
    // counted may be gone.
    const auto goOn = [this, counted] {
        const auto next = [this, pair = counted.next] { goOnWith(pair); };
        if (counted.reward)
            showVoteReward(*counted.reward, next);
        else
            next();
    };
    auto* dialog = create<ContestVoteFinishDialog>(ballot.pair, this);
    // Without the dialog nothing would call goOn later, so it runs at once.
    if (!dialog) return goOn();
    dialog->show(this, TipDialog::ZOrder, true, LightMask, PopsIn, false);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    dialog->setOnDialogCloseByTipModalDialog([this, goOn](ZvModalDialog*) { afterAMoment(goOn); });
    // A vote marked as spam isn't added to the streak. The streak stays as it was, so another vote
    // for the same side is judged against the same count.
    if (ballot.isSpam)
        showPenalty();
    else
        cheatAI_.vote(sideOf(ballot.liked));
    CustomTextureManager::getInstance()->removeUnusedTextures();
}

void ContestVote::goOnWith(const std::optional<Pair>& next)
{
    if (next) return showPair(*next);
    // Reached only without a next pair. If the following contest is another one, or -1,
    // switchContest() takes over; if it is the same, a new series begins without the start dialog.
    if (seriesVotes_ >= ContestHelper::Series) {
        const int following = ContestHelper::getNextVotingContest(contestId_);
        if (following != contestId_) return switchContest(following);
        beginSeries(contestId_);
    }
    requestPair();
}
