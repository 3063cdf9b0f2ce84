// Two entries of a past contest, of which the player picks the one that has scored more. The pair is the model's, and
// each answer brings the next: from a guess until that one stands, the scene is covered or its dialog is up. If none
// has come, the old one stays on the scene and a tap asks for another.
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/Owned.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "events/ActivityModel.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/voting/LookPair.h"
#include "events/pieces/EventTips.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/guessing/GuessScoreDialogs.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Both the preloading and the scene's init() use this path, so what is loaded ahead is the layout
// the scene needs.
constexpr char Layout[] = "game/json/UI/System/event/event_35_quiz/event_35_vote.json";
constexpr char GuessClick[] = "GUESS_SCORE";

ActivityModel& model() { return *ActivityModel::getInstance(); }

// Half a pair counts as none, and both pointers must be set before startVoteProcess() reads their
// images.
bool hasPair() { return model().guessPlayerA && model().guessPlayerB; }

// Sides count from 0 in the code and from 1 in the layout: side 0 with the higher score and the
// part "layer" gives model001_high_score_layer.
std::string scoreName(int side, bool isHigher, const char* part)
{
    return "model00" + std::to_string(side + 1) + (isHigher ? "_high_score_" : "_low_score_") + part;
}

class GuessScoreFinishView : public PanelDialog {
public:
    bool init(const GuessScoreVoteResult& result, PBase* scene)
    {
        if (!PanelDialog::init("game/json/UI/System/event/event_35_quiz/event_35_vote_finish.json", "finish_popup_bg",
                               scene))
            return false;
        // The totals already include the reward, so it is subtracted for display: a total of 120
        // with a reward of 20 reads "100(+20)". The same reward count is used for the points and
        // for the tokens.
        const auto withGain = [&](int total) {
            return std::to_string(total - result.rewardCount) + "(+" + std::to_string(result.rewardCount) + ")";
        };
        need<Node>("congrats")->setVisible(result.correct);
        need<Node>("fail")->setVisible(!result.correct);
        write("eventpoint_label", withGain(result.totalScore));
        write("reward_token_label", withGain(owned(result.rewardItemId)));
        PBase::initItemIcon(need<QzSprite>("token_icon"), result.rewardItemId);
        return true;
    }
};

class GuessScoreVoteScene : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::GuessScoreVoteScene; }

    bool init()
    {
        // The pair must be in the model before the scene is created; without it init() fails.
        if (!hasPair() || !PBase::init()) return false;
        initSceneJson(Layout);
        moveShadesToEdges(*this);
        moveWithEdge(need<Node>("top_layer"), {0, 1}, *this);
        moveWithEdge(need<Node>("back_button"), {-1, 1}, *this);
        showLayoutTexts();
        onButton("back_button", [this] { onBackButtonClick(); });
        looks_.init(this, [this](int side) { onLikeButtonClick(side); });
        return true;
    }

    void onEnter() override
    {
        PBase::onEnter();
        listen("EVENT_GUESSSCORE_GETPLAYERS", [this](Event&) { startVoteProcess(); });
        listen("EVENT_GUESSSCORE_VOTE", [this](Event&) { showScores(*model().guessVoteResult); });
        // The first pair is already there, so the round starts without waiting for an event. Later
        // pairs come through the listener above.
        startVoteProcess();
    }

private:
    void startVoteProcess()
    {
        // The last round left one score layer visible on each side, so all four are hidden before
        // anything else.
        for (const int side : {0, 1})
            for (const bool isHigher : {false, true}) need<Node>(scoreName(side, isHigher, "layer"))->setVisible(false);
        if (!hasPair()) {
            // The cover that goOn() put up has to come off here, or the player could not tap to
            // ask again. One request is sent at once.
            hideCoverLayer();
            return model().sendGuessScoreGetPlayers();
        }
        const int contest = model().guessCompetitionId;
        write("voting_theme_label", ContestHelper::getContestVoteInfo(contest));
        need<QzSprite>("vote_bg")->loadSpriteTexture(ContestHelper::getContestBackgroundPath(contest));
        // The callback counts as a click although nobody has tapped, so the interval tested in
        // onLikeButtonClick() starts anew with this pair.
        looks_.show(model().guessPlayerA->comImage, model().guessPlayerB->comImage,
                    [] { QzUtils::countAsClicked(GuessClick); });
    }

    void onLikeButtonClick(int side)
    {
        if (!isStillOpen(this, ActivityTemplate::get(activityId_))) return;
        if (!hasPair()) return model().sendGuessScoreGetPlayers();
        // A finger that has tapped its way here guesses nothing before she can have seen the pair.
        if (!QzUtils::canClick(GuessClick, 700)) return;
        // This follows the click test, so a tap too early does not open the sale either. The model
        // takes sides as 1 and 2, hence the addition below.
        if (model().guessVoteNum < 1) return GuessScoreBuyTimesView::showView(this);
        model().sendGuessScoreVote(side + 1, activityId_);
    }

    void showScores(const GuessScoreVoteResult& result)
    {
        constexpr float Before = 0.3f, Counting = 0.5f, After = 0.5f;
        // The cover stays up through the counting until showVoteFinishDialog() removes it, so no
        // second guess is made meanwhile.
        showCoverLayer(false);
        for (const int side : {0, 1}) {
            // With scores of 4.2 and 3.9, side 0 compares true with true and is the higher, side 1
            // compares true with false and is the lower. A tie makes the first comparison false,
            // so side 1 then takes the high layer; exactly one side does in each case.
            const bool isHigher = (result.scoreA > result.scoreB) == (side == 0);
            const auto score = static_cast<float>(side == 0 ? result.scoreA : result.scoreB);
            need<Node>(scoreName(side, isHigher, "layer"))->setVisible(true);
            write(scoreName(side, isHigher, "num_label"), "0")
                ->runAction(act::sequence({act::delay(Before), LabelChange::create(Counting, 0, score, "%3.2f")}));
        }
        // The dialog follows after 0.3 + 0.5 + 0.5 = 1.3 seconds. The result is copied, since the
        // reference leads into the model, which may change by then.
        runActionDelay(Before + Counting + After, [this, result] { showVoteFinishDialog(result); });
    }

    void showVoteFinishDialog(const GuessScoreVoteResult& result)
    {
        // Covers the scene again for the half second before the next round, so the old pair cannot
        // be tapped in between.
        const auto goOn = [this](ZvModalDialog*) {
            showCoverLayer(false);
            runActionDelay(0.5f, [this] { startVoteProcess(); });
        };
        hideCoverLayer();
        auto* dialog = openDialog<GuessScoreFinishView>(this, result);
        // The next round hangs on the dialog's closing. If no dialog could be opened, goOn() is
        // called directly, or the scene would stop here.
        if (dialog)
            dialog->setOnDialogCloseByTipModalDialog(goOn);
        else
            goOn(nullptr);
    }

    const int activityId_ = openGuessScoreEvent();
    LookPair looks_;
};

} // namespace

PBase* createGuessScoreVoteScene(SceneEnterCommand*) { return create<GuessScoreVoteScene>(); }

void preloadGuessScoreVoteScene(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }
