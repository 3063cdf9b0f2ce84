// The way into the review of the player's year.
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/stories/ExperienceReviewShowView.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

// One of three panels is on show. doShowEvent picks Ready or Locked by the player's level, start()
// turns to Waiting while the figures are fetched, and onFigures ends the wait when
// "EVENT_ANNIVERSARY" comes. The figures themselves stay in ActivityModel; this page keeps no
// copy.
class ExperienceReviewView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/activity/anniversary_review_intro.json");
    }

    void doShowEvent() override
    {
        // Also drops a pending call of `open` from onFigures, which would otherwise open the
        // review by itself on a page that has just been shown again.
        bar()->stopAllActions();
        const bool isReady = TaskConfigHelper::isCanInTask(neededLevel());
        trackReview(activityId, isReady ? ReviewStep::Ready : ReviewStep::Locked);
        showPanel(isReady ? Ready : Locked);
        refreshDot();
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_ANNIVERSARY", [this](Event& event) { onFigures(event.valueOr(0)); });
        listen("EVENT_RECEIVE_ANNIVERSARY", [this](Event&) { refreshDot(); });
    }

private:
    // The numbers are part of node names: Waiting is 2 and so stands for "tips02_layer". A new
    // order here would show the wrong panels.
    enum Panel { Ready = 1, Waiting, Locked };

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        write("tips03_text_label",
              TextHelper::fillIn("7134106", {{"<level>", TaskConfigHelper::getTaskSerial(neededLevel())}}));
        onTap("tips01_start_icon", [this] { start(); })->noClickMoveEffect();
        onTap("tips03_goto_icon", [this] { goToMap(); })->noClickMoveEffect();
    }

    int neededLevel() const { return leadingInt(activityTemplate->Para); }
    ProgressNode* bar() { return barOf(need<QzSprite>("tips02_progressbar02_bg")); }

    void showPanel(Panel shown)
    {
        for (const Panel panel : {Ready, Waiting, Locked})
            need<Node>("tips0" + std::to_string(panel) + "_layer")->setVisible(panel == shown);
    }

    void refreshDot()
    {
        need<Node>("tips01_reddot_icon")->setVisible(ActivityModel::getInstance()->anniversaryStatus == 0);
    }

    void start()
    {
        ActivityModel* model = ActivityModel::getInstance();
        trackReview(activityId, ReviewStep::Started);
        // Figures that are already held need neither a request nor the Waiting panel.
        if (model->anniversaryReviewData) return ExperienceReviewShowView::showView(activityId, ownerScene);
        showPanel(Waiting);
        bar()->setPercentage(0);
        // The bar creeps to 95 percent in 30 seconds and rests there; the last stretch is left to
        // onFigures, so it isn't full before the answer is in.
        bar()->runAction(act::progressTo(30, 95));
        model->sendGetExperienceReviewInfo(activityId); // last, as it may be refused at once
    }

    void onFigures(int code)
    {
        bar()->stopAllActions();
        // A failure brings the start button back, so that she can try again. An event without a
        // value counts as 0, a success.
        if (code != 0) return showPanel(Ready);
        const auto open = [this] {
            // She may have stepped on to another event meanwhile.
            if (isVisible()) ExperienceReviewShowView::showView(activityId, ownerScene);
            // Runs for a hidden page too, which would otherwise be left on Waiting.
            showPanel(Ready);
            refreshDot();
        };
        bar()->runAction(act::sequence({act::progressTo(0.5f, 100), act::call(open)}));
    }

    void goToMap()
    {
        if (!QzUtils::canClick("GOTOBTNCLICK", 500)) return;
        playButtonEffect();
        trackReview(activityId, ReviewStep::ToMap);
        // A task number of 312 gives chapter 3; if chapter 4 is open already, the map opens there
        // instead.
        int chapter = GameManager::getInstance()->maxMainTask / 100;
        if (ChapterConfigHelper::isChapterOpen(chapter + 1, true) == ChapterConfigHelper::Open) ++chapter;
        ownerScene->openScene(GameNumber::ChapterMap, ChapterMapCommand::create({.chapter = chapter}));
    }
};

} // namespace

ActivityViewBase* createExperienceReviewView(const PageRequest& request)
{
    return create<ExperienceReviewView>(request);
}
