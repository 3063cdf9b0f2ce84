/*
 * Shows running events one at a time and lets the player step through the list. The command names
 * the event on display and holds what its page was told, while told_ keeps the same for the other
 * events. Turning to an event swaps these fields, hides the other pages and then refreshes a known
 * page or creates a new one. Since the list is read anew each time, index_ only remembers the last
 * known place.
 */
#include "events/ActivityScene.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityPages.h"
#include "events/ActivityViewBase.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/event/event_common.json";

// Those of the list that have a page here.
std::vector<int> listedEvents()
{
    std::vector<int> events = ActivityHelper::getOpenActivitys();
    std::erase_if(events, std::not_fn(hasActivityPage));
    return events;
}

// Empty when the event isn't open or has no page, so callers must choose what to do then.
std::optional<int> placeInList(int id)
{
    const std::vector<int> events = listedEvents();
    const auto found = std::ranges::find(events, id);
    return found == events.end() ? std::nullopt : std::optional(static_cast<int>(found - events.begin()));
}

} // namespace

PBase* createActivityScene(SceneEnterCommand* command)
{
    return create<ActivityScene>(commandAs<ActivityCommand>(command));
}

void preloadActivityScene(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }

bool ActivityScene::init(ActivityCommand* command)
{
    if (!PBase::init()) return false;
    command_ = command;
    // An event outside the list can still be shown; the arrows then start from place 0.
    index_ = placeInList(currentEvent()).value_or(0);
    initSceneJson(Layout);
    adaptOnResolution();
    setActivityIcon();
    onButton("back_button", [this] { onBackButtonClick(); });
    onTap("prev_btn", [this] { step(-1); })->noClickMoveEffect();
    onTap("next_btn", [this] { step(1); })->noClickMoveEffect();
    showActivityView();
    return true;
}

void ActivityScene::adaptOnResolution()
{
    moveShadesToEdges(*this);
    moveWithEdge(need<Node>("back_button"), {-1, 1}, *this);
    moveWithEdge(need<Node>("prev_btn"), {-1, 1}, *this);
    moveWithEdge(need<Node>("next_btn"), {1, 1}, *this);
    Node* pages = need<Node>("event_layer");
    // Puts the layer at the origin of the whole scene, whatever its parent's offset, since pages
    // place themselves by the size of the scene.
    pages->setPosition(pages->parent()->toNode({}));
}

void ActivityScene::setActivityIcon()
{
    if (!ActivityModel::isInSpecialActivity()) return;
    need<QzSprite>("back_button")->loadSpriteTexture("game/ui/common/button/halloween/back_btn.png");
    need<QzSprite>("prev_btn")->loadSpriteTexture("game/ui/common/button/halloween/prev_btn.png");
    need<QzSprite>("next_btn")->loadSpriteTexture("game/ui/common/button/halloween/next_btn.png");
}

// --- from page to page ---

void ActivityScene::step(int by)
{
    if (!QzUtils::canClick("ActivitySceneCLICK", 500)) return;
    playButtonEffect();
    // Events may have come and gone since the last step.
    const std::vector<int> events = listedEvents();
    // Events of other display types may be missing from the list without having left it, so only
    // type 1 is judged by its absence.
    const bool hasLeftList = ActivityTemplate::get(currentEvent()).DisplayType == 1 && !placeInList(currentEvent());
    // When the event at place 2 leaves, its successor moves up to 2. A step forward must therefore
    // stay at 2, and a step back goes to 1. Otherwise the step is counted from the event's present
    // place, or from the last known one if it has none.
    const int place = hasLeftList ? index_ + std::min(by, 0) : placeInList(currentEvent()).value_or(index_) + by;
    if (place >= 0 && place < std::ssize(events))
        showActivityView(events[static_cast<std::size_t>(place)]);
    else if (by < 0 && place > 0 && !events.empty())
        showActivityView(events.front());
    else
        showActivityView();
}

void ActivityScene::showActivityView(int id)
{
    const std::optional<int> place = placeInList(id);
    // An event outside the list changes nothing, neither the place nor the command.
    if (!place) return;
    index_ = *place;
    if (id != currentEvent()) {
        // The page may still be there, with what it has told.
        ActivityFields& shown = *command_;
        // The present fields must be put away before they are overwritten. On a first visit told_
        // gives default fields, which is why the id is set after the copy.
        told_[shown.eventId] = shown;
        shown = told_[id];
        shown.eventId = id;
    }
    showActivityView();
}

void ActivityScene::showActivityView()
{
    const int id = currentEvent();
    // Checked before anything changes, so the last page stays visible behind the message.
    if (!ActivityHelper::isOpen(id)) return showThatItIsOver();
    // Hidden before the page is shown, so that a page which calls showTopLayer while showing keeps
    // its bar.
    hideTopLayer();
    need<Node>("prev_btn")->setVisible(index_ > 0);
    need<Node>("next_btn")->setVisible(index_ + 1 < std::ssize(listedEvents()));
    BrightmereHelper::trackSingleEvent("eventInterface", {id, 1});

    // Pages that are left are only hidden. They keep their state, and coming back needs no new
    // page.
    for (const auto& [event, view] : views_) view->setVisible(event == id);
    if (ActivityViewBase* known = currentView()) return known->doShowEvent();
    // Number and text reach a page only here, when it is created; a known page is merely
    // refreshed.
    ActivityViewBase* view = createActivityPage({ActivityTemplate::get(id), this, command_->number, command_->text});
    if (!view) return;
    // Entered before it is added, so that code running during addChild already finds the page
    // through currentView.
    views_[id] = view;
    need<Node>("event_layer")->addChild(view);
}

ActivityViewBase* ActivityScene::viewOf(int event) const { return valueOr(views_, event); }

void ActivityScene::showThatItIsOver()
{
    constexpr int EventIsOver = 1031;
    PopupDialog* popup =
        CommonGameDialog::createCommonTipsDialog(EventIsOver, this, [this](TipDialog*) { onBackButtonClick(); });
    if (!popup) return;
    popup->need<Node>("title_close")->setVisible(false);
    popup->show(this);
}

// --- for the pages ---

void ActivityScene::showTopLayer()
{
    // Must come before the bar is fetched, which may still be null afterwards.
    initTopDisplay();
    TopLayer* bar = getTopLayer();
    if (!bar) return;
    bar->setShown(true);
    // The scene has both, below the bar.
    for (const char* own : {"back_button", "top_shadow"}) LayoutPart(bar->layout()).show(own, false);
    // An event without currencies of its own shows diamonds and gold.
    const std::vector<int> currencies = ShopConfigHelper::getCurrencyListInEventStore(currentEvent());
    bar->showCurrencyList(currencies.empty() ? std::vector<int>{ItemId::Diamonds, ItemId::Gold} : currencies);
}

void ActivityScene::hideTopLayer()
{
    if (TopLayer* bar = getTopLayer()) bar->setShown(false);
}

void ActivityScene::updateEnterCommand(int number)
{
    command_->number = number;
    // Number and text exclude each other: setting one resets the other, here and in the method
    // below.
    command_->text.clear();
}

void ActivityScene::updateEnterCommandByString(const std::string& text, int event)
{
    // For the event on display the command itself must be written. An entry in told_ would be
    // overwritten by the command's fields at the next turn of the page.
    ActivityFields& told = event == currentEvent() ? *command_ : told_[event];
    told.number = 0;
    told.text = text;
}
