// The page of the guessing: attempts, ranking, and the way to the first pair.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventTips.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/guessing/GuessScoreDialogs.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

ActivityModel& model() { return *ActivityModel::getInstance(); }

// Requests go out through the model and come back as events; the handlers then read the result
// from the model. A pair requested by start() leads to the vote scene, a ranking to showRanking(),
// and a purchase made in the attempts dialog to a new count of attempts.
class GuessScoreView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_35_quiz/event_35_quiz.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_GUESSSCORE_GETPLAYERS", [this](Event&) {
            // The vote scene sends the same request and listens for the same event, which does not
            // tell who asked. The page therefore opens the scene only while it is visible itself.
            if (isVisible()) ownerScene->openScene(GameNumber::GuessScoreVoteScene, nullptr, true);
        });
        listen("EVENT_GUESSSCORE_GETRANK", [this](Event&) {
            if (isVisible()) showRanking();
            // The flag is cleared as it is read, so a refresh by button is confirmed once. The
            // request sent on entering leaves it false and brings no message.
            if (std::exchange(refreshRequested_, false)) ownerScene->tell("400008");
        });
        listen("EVENT_GUESSSCORE_BUYTIMES", [this](Event&) { refreshQuizLayer(); });
        // The request follows the listeners, so its answer finds them in place.
        model().sendGuessScoreGetRank(activityId);
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        refreshQuizLayer();
    }

private:
    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        for (const char* name : {"event_explain_layer", "quiz_layer"}) keepToEdge(name, {0, -1});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        putRichText(need<QzLayer>("event_explain_label"), activityTemplate->info1);
        onTap("ranking_refresh_btn", [this] { refreshRanking(); })->noClickMoveEffect();
        onTap("exchange_btn", [this] { goToStall(); })->noClickMoveEffect();
        onTap("addtimes_btn", [this] {
            // Whether the event is still open is asked at the tap, since it may have ended after
            // the page was built.
            if (isStillOpen(ownerScene, *activityTemplate)) GuessScoreBuyTimesView::showView(ownerScene);
        })->noClickMoveEffect();
        putButton(10103, [this] { start(); });
    }

    void initRewardLayer() override
    {
        // The second value is the key by which the rewards are looked up: a single place for the
        // first three layers, "100%" for the reward of attending.
        constexpr std::pair<const char*, const char*> previews[] = {{"1st_reward_layer", "1"},
                                                                    {"2nd_reward_layer", "2"},
                                                                    {"3rd_reward_layer", "3"},
                                                                    {"attending_reward_layer", "100%"}};
        // `rank` points to a string literal, which lasts as long as the program, so the handler
        // may keep the pointer.
        for (const auto& preview : previews)
            onTap(preview.first, [this, rank = preview.second] {
                playButtonEffect();
                ActivityRewardDetailDialog::showView(ActivityModel::getGuessScoreRankAwardList(rank), ownerScene);
            })->noClickMoveEffect();
    }

    // --- refreshing ---

    void refreshTokenData() override
    {
        if (PBase::initItemIcon(need<QzSprite>("exchange_token_icon"), activityTemplate->TokenType))
            write("exchange_token_num_label", std::to_string(tokenCount()));
    }

    void refreshQuizLayer()
    {
        // The label's user string keeps the marker <num>, so each refresh starts from the pattern:
        // with 3 attempts, the marker becomes 3.
        write("quizzes_times_label", TextHelper::fillIn(need<QzLayer>("quizzes_times_label")->getUserString(),
                                                        {{"<num>", std::to_string(model().guessVoteNum)}}));
    }

    void showRanking()
    {
        // Each row copies its entry, because the model's list may be replaced by the next answer
        // while rows made from the old one are still in use.
        std::vector<RankRow> rows;
        for (const GuessScoreRank& entry : model().guessRankList)
            rows.push_back({need<QzLayer>("ranking_list_layer"),
                            [entry](const LayoutPart& row) { showLine(row, "ranking", entry); }});
        putRankList(need<Node>("ranking_list_rect"), std::move(rows));

        const LayoutPart own(need<Node>("selfrank_layer"));
        own.root()->setVisible(model().guessMyRank.has_value());
        // Without an own entry the bar has just been hidden, and there is no value in the optional
        // to read, so the rest is skipped.
        if (!model().guessMyRank) return;
        // This is a copy, so that the name from the player's data can be put in without changing
        // the model.
        GuessScoreRank entry = *model().guessMyRank;
        entry.playerName = GameManager::getInstance()->playerData.name;
        showLine(own, "selfranking", entry);
        // Ranks 1 to 10 stay as showLine() has drawn them. For others, such as 0 or 11, the
        // background and the number are taken away again, which has to come after showLine()
        // because that draws the rank.
        if (entry.rank >= 1 && entry.rank <= 10) return;
        own.show("selfranking_rank_bg", false);
        own.write("selfranking_rank_label", "");
    }

    // The prefix lets the list's rows and the own bar share this code: "ranking" leads to
    // ranking_rank_label, "selfranking" to selfranking_rank_label.
    static void showLine(const LayoutPart& line, const std::string& prefix, const GuessScoreRank& entry)
    {
        showRank(line.root(), {prefix + "_rank_rank123", prefix + "_rank_bg", prefix + "_rank_label"}, entry.rank);
        line.write(prefix + "_character_label", entry.playerName);
        line.write(prefix + "_point_label", std::to_string(entry.score));
    }

    // --- buttons ---

    void start()
    {
        if (!QzUtils::canClick("GUESSSCOREVIEW_CLICK", 500) || !isStillOpen(ownerScene, *activityTemplate)) return;
        playButtonEffect();
        // Without an attempt left the sale opens instead, and neither the tracking call nor the
        // request for a pair is made. Otherwise the scene is not opened here but by the listener,
        // once the pair has come.
        if (model().guessVoteNum < 1) return GuessScoreBuyTimesView::showView(ownerScene);
        BrightmereHelper::trackSingleEvent("fashionistasQuiz", {std::to_string(activityId), "2"});
        model().sendGuessScoreGetPlayers();
    }

    void refreshRanking()
    {
        // This button has a key of its own and a longer interval than start(), so refreshing does
        // not hold up the start.
        if (!QzUtils::canClick("GUESSSCOREVIEW_RANKING_REFRESH", 2000)) return;
        playButtonEffect();
        // Set before the request, so that the handler finds it whenever the answer comes.
        refreshRequested_ = true;
        model().sendGuessScoreGetRank(activityId);
    }

    void goToStall()
    {
        playButtonEffect();
        // The stall is an event of its own, tied to this one only by the same token type. The
        // first match is shown; if none is open, the tap does nothing beyond its sound.
        for (const int id : ActivityHelper::getOpenActivitysByType(ActivityType::Exchange))
            if (ActivityTemplate::get(id).TokenType == activityTemplate->TokenType)
                return ownerScene->showActivityView(id);
    }

    bool refreshRequested_ = false;
};

} // namespace

ActivityViewBase* createGuessScoreView(const PageRequest& request) { return create<GuessScoreView>(request); }
