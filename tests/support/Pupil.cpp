/*
 * Plays a running guide through by tapping the spot that each step shows. The loop in follow()
 * waits for a view to be displayed, records and checks the step, fidgets if asked to, and taps;
 * while there is no view, goOnAlone() makes a move that suits the scene. All of them read the
 * shared guide model afresh, because a tap can replace the view or end the guide. A failed ASSERT
 * leaves only the method it stands in, so the loop goes on after one in a helper.
 */
#include "tests/support/Pupil.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/guides/GuideView.h"
#include "engine/graphics/View.h"

#include <gtest/gtest.h>

namespace {

// Close to the left edge. fidget() taps it only where the hole doesn't reach.
constexpr Vec2 Beside{10, 400};

GameNumber place() { return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None; }

// Tests two opposite corners, each moved inwards by 1, so a rectangle that sticks out by half a
// unit still passes.
bool isWithin(const Rect& inner, const Rect& outer)
{
    return outer.contains(inner.origin() + Vec2{1, 1}) && outer.contains({inner.right() - 1, inner.top() - 1});
}

} // namespace

void Pupil::follow(const std::string& until)
{
    ASSERT_TRUE(player_.waitUntil([] { return guideModel().isRunning(); }, 3)) << "no guide begins";
    for (int idle = 0; guideModel().isRunning(); ++idle) {
        ASSERT_LT(idle, 60) << "she is stuck at step " << guideModel().stepKey;
        // Weak, since the waits below run frames in which the view can be destroyed.
        const Weak<GuideView> view = guideModel().strongView;
        if (!view || !view->isDisplayed()) {
            if (view)
                player_.wait(0.2);
            else
                goOnAlone();
            continue;
        }
        player_.wait(0.55);
        if (!view) continue; // the scene has completed it
        if (guideModel().stepKey == until) return;
        // A step may be shown three times; the fourth fails. The list is never cleared here, so
        // earlier calls of follow() count too.
        ASSERT_LT(std::ranges::count(steps, guideModel().stepKey), 3) << guideModel().stepKey;
        steps.push_back(guideModel().stepKey);
        lookAtStep();
        if (fidgets) fidget();
        tapSpot();
        idle = 0;
    }
    EXPECT_EQ(until, "") << "this step never came";
    player_.wait(1);
}

void Pupil::tapSpot()
{
    ASSERT_TRUE(guideModel().strongView);
    // Copied before tapping, as the first tap may already take this view away.
    const Vec2 spot = guideModel().strongView->spot();
    player_.tap(spot);
    if (fidgets) player_.tap(spot);
    player_.wait(0.1);
}

void Pupil::lookAtStep()
{
    SCOPED_TRACE("step " + guideModel().stepKey);
    const GuideView* view = guideModel().strongView;
    const Rect screen{{}, View::get().windowSize()};
    EXPECT_TRUE(screen.contains(view->spot()));
    if (const Node* comment = view->childByName("guide_comment")) {
        EXPECT_TRUE(isWithin(comment->boundingBox(), screen));
        EXPECT_FALSE(comment->boundingBox().contains(view->spot())) << "the comment hides the target";
        if (view->childByName("guide_frame"))
            EXPECT_LT(comment->boundingBox().intersection(view->focus()).height, 30) << "it hides what is framed";
    }
    if (pictures) player_.takePicture("guide-" + guideModel().stepKey + *pictures);
}

void Pupil::fidget()
{
    const std::string step = guideModel().stepKey;
    SCOPED_TRACE("step " + step);
    const Weak<GuideView> view = guideModel().strongView;
    const Weak<PBase> scene = PBase::getInstance();
    const Weak<TipDialog> dialog = guides::openDialog<TipDialog>(scene);
    // Only compared at the end, never followed, so it does no harm if that dialog is gone by then.
    // Null means that none may have opened either.
    const TipDialog* before = dialog;
    player_.pressBack();
    if (GuideStep::get(step).haveHand == 1)
        for (const Vec2 point : {Vec2{50, View::get().windowSize().height - 50}, Vec2{384, 60}, Beside})
            if (!view->focus().contains(point)) player_.tap(point);
    player_.wait(0.9);
    ASSERT_TRUE(view && scene);
    EXPECT_EQ(guideModel().strongView, view.get());
    EXPECT_EQ(guides::openDialog<TipDialog>(scene), before);
}

// Nothing points anywhere: she reads the story, looks at what she got, or watches her score.
void Pupil::goOnAlone()
{
    // One move a round at most, and the first match wins. Where nothing matches, only time passes.
    if (Node* detail = player_.find("item_detail"); detail && guideModel().isInterruptStep())
        player_.tap(detail);
    else if (place() == GameNumber::Dialogue && player_.find("skip_button"))
        player_.tap("skip_button");
    else if (player_.find("save_btn"))
        player_.tap("save_btn");
    else if (place() == GameNumber::ContestList || place() == GameNumber::ContestVote)
        player_.pressBack();
    else if (place() == GameNumber::RatingNewScene || place() == GameNumber::ContestRoom)
        player_.tap(Beside);
    player_.waitUntil([] { return guideModel().strongView != nullptr; }, 0.7);
}
