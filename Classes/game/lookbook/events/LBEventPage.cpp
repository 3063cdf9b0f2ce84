/*
 * Builds the frame that the event pages derive from: it loads a named layout, centres it in the
 * window, fits it to the screen and wires the back button. A subclass calls init before it touches
 * its own nodes, because those come out of the layout loaded here. Turning to another page goes
 * through a short delayed action that holds the scene, not the page.
 */
#include "Classes/game/lookbook/events/LBEventPage.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/graphics/View.h"
#include "framework/layouts/QzLayerJson.h"

bool LBEventPage::init(LBEventScene* scene, const std::string& layout, ScreenFit fit, bool isFull)
{
    if (!QzLayer::init()) return false;
    scene_ = scene;
    layout_ = QzLayerJson::create(lbevent::layoutPath(layout));
    if (!layout_) return false;
    layout_->useAnchor(0.5f, 0.5f);
    const Size window = View::get().windowSize();
    layout_->setPosition(window.width / 2, window.height / 2);
    addChild(layout_);
    setName(layout);

    // The back button keeps to two edges, so it stands in both lists. They are completed before
    // shrinkWith reads the same fit.
    fit.top.insert(fit.top.end(), {"event_title", "btn_back"});
    fit.left.push_back("btn_back");
    fit.apply(*this, *scene);
    moveShadesToEdges(*this);
    if (isFull) shrinkWith(fit);
    showLayoutTexts();
    onGuardedTap("btn_back", [this] { runActionDelay(TurnDelay, [scene = scene_] { scene->backView(); }); });
    return true;
}

// With 40 taken, a centred node 900 high becomes 940 high and moves by 20, half of its growth.
void LBEventPage::shrinkWith(const ScreenFit& fit)
{
    const float taken = shrinkBelowMargin(layout_, *scene_);
    for (const char* name : fit.top) shift(need<Node>(name), {0, taken});
    for (const char* name : fit.centred) {
        Node* node = need<Node>(name);
        const Size size = node->contentSize();
        node->setContentSize({size.width, size.height + taken});
        shift(node, {0, taken / 2});
    }
    // Divided by the layout's scale: at 0.8, 40 becomes 50, which is 40 again once scaled.
    shift(need<Node>("top_blackbg"), {0, taken / layout_->scale()});
}

void LBEventPage::onLeave()
{
    dropCallbacks();
    QzLayer::onLeave();
}

void LBEventPage::onGuardedTap(const std::string& name, std::function<void()> action)
{
    onTap(name, lbevent::guarded(std::move(action)))->noClickMoveEffect();
}

void LBEventPage::showHelp(const char* textId) const
{
    constexpr int AboveAll = 10000;
    scene_->showHelpTipsLayer(TextHelper::translateEntryById(textId), AboveAll);
}

void LBEventPage::keepWeekly(const std::string& label, int LBEventModel::*count, int limit)
{
    // Reads the member anew on each run, so a changed count shows within a second.
    const auto show = [=, this](float) { write(label, outOf(model().*count, limit)); };
    show(0);
    schedule(label, show, 1);
}

void LBEventPage::goToSponsorPage()
{
    if (scene_->checkMaySponsor())
        runActionDelay(TurnDelay, [scene = scene_] { scene->showView(LBEventPageType::Sponsor); });
}

void LBEventPage::openEvent(const LBEventInfo& event, std::function<void()> refresh)
{
    // For a running event only the request goes out here. The scene turns the page when it hears
    // EVENT_LBEVENT_GETEVENTINFO.
    if (event.isOver())
        showEventIsOver(scene_, whileShown(std::move(refresh)));
    else
        model().sendGetEventInfo(event.id);
}
