/*
 * Shows the same step of a guide over one button again and again, to see how much memory the views
 * leave behind and how long one takes. Each showStep creates the view and lets one frame pass.
 */
#include "Classes/common/guides/GuideView.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "benches/Bench.h"
#include "benches/Scenes.h"
#include "framework/nodes/QzSprite.h"

namespace {

class Stage : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::ChapterMap; }
};

} // namespace

// Each step has a mask as large as the window.
BENCH(guides)
{
    Player player;
    PBase* stage = enter(player, create<Stage>());
    QzSprite* button = QzSprite::create("game/ui/kit/round_next.png");
    button->setPosition(384, 700);
    stage->addChild(button);
    GuideModel* model = GuideModel::getInstance();
    model->stepKey = "100102";
    const auto showStep = [&] {
        model->createGuideView(button);
        player.step();
    };

    player.setDrawing(true);
    // What is loaded only once is in memory after these ten steps, so the difference below shows
    // growth per step.
    for (int step = 0; step < 10; ++step) showStep();
    const double before = bench::megabytesUsed();
    for (int step = 0; step < 100; ++step) showStep();
    figure("Memory that 100 steps of a guide add", bench::megabytesUsed() - before, bench::Goal::AtMost, 4, "MB");

    // Memory was measured with real draw calls; they are dropped for the time alone.
    Renderer::get().setDropsCalls(true);
    milliseconds("Showing a step of a guide, draw calls dropped", 16, showStep);
    Renderer::get().setDropsCalls(false);
    // The model is a singleton and outlives this bench, so the guide is ended here.
    model->abandon();
}
