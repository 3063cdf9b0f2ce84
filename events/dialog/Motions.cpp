/*
 * Moves the nodes of the pages: bobbing arrows, wobbling presents, brief previews and lists that
 * fold. showWobble() and previewPresent() tag their actions and look for the tag first, so that
 * repeated calls don't pile up. FoldingList keeps one flag, isOpen_, from which resetUIPosition()
 * derives the arrow, the tray, the scrolling and the places of list and rider. init() calls it
 * once without animation, and each accepted tap on the arrow flips the flag and calls it again.
 */
#include "events/dialog/Motions.h"

#include "Classes/common/scene/PBase.h"
#include "engine/animation/Action.h"
#include "engine/nodes/Sprite.h"
#include "framework/bridge/QzUtils.h"
#include "framework/lists/QzScrollLayer.h"

void beckon(Node* node, Vec2 by, float seconds)
{
    // The second move is the exact opposite of the first, so the node doesn't drift. A full round
    // takes twice `seconds`.
    node->runAction(act::repeatForever(act::sequence({act::moveBy(seconds, by), act::moveBy(seconds, by * -1)})));
}

void showWobble(QzSprite* present, bool wobbles)
{
    constexpr int Wobbling = 550;
    // Nothing to do if the present is already as wanted. Without this, each redraw would start the
    // wobble afresh.
    if (wobbles == (present->actionByTag(Wobbling) != nullptr)) return;
    if (wobbles) return PBase::runRewardAction(present, Wobbling);
    present->stopActionsByTag(Wobbling);
    // The action can be stopped in mid-swing, which would leave the present askew.
    present->setRotation(0);
}

void previewPresent(Node* present, const std::vector<ItemCount>& items, Node* page, Vec2 distance, int alignment,
                    Vec2 anchor)
{
    constexpr int Previewing = 9090, PreviewZ = 1000;
    constexpr float Stays = 1.5f, Fades = 0.7f;
    if (items.empty() || present->actionByTag(Previewing)) return;
    // This delay moves nothing. It carries the tag for 2.2 seconds, as long as the panel lives,
    // and so turns away further calls in that time.
    present->runAction(act::delay(Stays + Fades))->setTag(Previewing);

    QzLayer* panel = PBase::createItemListLayer(items, alignment);
    panel->setName("present_preview");
    panel->setAnchor(anchor);
    // The present may hang under another node than the page, so its place goes through world
    // coordinates.
    panel->setPosition(page->toNode(present->parent()->toWorld(present->position())) + distance);
    page->addChild(panel, PreviewZ);
    panel->runActionFadeOut(Fades, Stays);
    panel->runActionDelayRemoveSelf(Stays + Fades);
}

// --- folding ---

void initFoldArrow(QzSprite* arrow, std::function<void()> onTap)
{
    beckon(arrow, {0, 20}, 0.5f);
    arrow->noClickMoveEffect();
    arrow->setOnClick([onTap = std::move(onTap)](Node*, QzTouchEvent&) {
        if (QzUtils::canClick("OPEN_BTN", 1000)) onTap();
    });
}

void turnFoldArrow(Node* arrow, bool isOpen) { arrow->setRotation(isOpen ? 90 : -90); }

void slideTo(Node* node, Vec2 place, bool animated)
{
    // Ends an earlier slide, or two moves would pull at the node. It ends all other actions too,
    // so a node that bobs or wobbles would stop doing so.
    node->stopAllActions();
    if (!animated) return node->setPosition(place);
    node->runAction(act::ease(act::moveTo(0.3f, place), Easing::SineIn));
}

namespace {

// One for all rows: what stands behind the list doesn't show between them.
Node* putTrayUnder(QzScrollLayer* list)
{
    constexpr int BelowRows = -1;
    const auto placeOf = [list](int row) { return list->getItem(row)->getContentNode()->boundingBox(); };
    // The first and the last row span all those between them. There must be at least one row,
    // which init() has checked.
    const Rect rows = placeOf(0).united(placeOf(list->getItemCount() - 1));
    auto* tray = create<NineSlice>("game/ui/kit/inset.png", Rect(24, 24, 32, 26));
    tray->setContentSize(rows.size());
    tray->setPosition(rows.center());
    list->addChild(tray, BelowRows);
    return tray;
}

} // namespace

void FoldingList::init(QzScrollLayer* list, Node* rider, QzSprite* arrow, bool isOpen, int row)
{
    // Comes before all else because the code below needs row 0. The members stay null, which is
    // harmless as no tap handler has been set.
    if (list->getItemCount() == 0) return arrow->setVisible(false);
    list_ = list;
    rider_ = rider;
    arrow_ = arrow;
    // The rider's place beside the open list, noted before anything moves it. Each later place is
    // counted from here.
    riderPlace_ = rider->position();
    tray_ = putTrayUnder(list);
    isOpen_ = isOpen;
    // The handler keeps `this`, so the FoldingList has to stay where it is for as long as the
    // arrow can be tapped.
    initFoldArrow(arrow, [this] {
        isOpen_ = !isOpen_;
        resetUIPosition(true);
    });
    resetUIPosition(false);
    // How far the bottom of the wanted row lies below the view. With rows 100 high, a view of 250
    // and row 3 it is 400 - 250 = 150, and the list goes up by that much. This has to follow
    // resetUIPosition(), which sets the list's y.
    const float hidden = static_cast<float>(row + 1) * list->getItem(0)->itemHeight - list->getScrollRect().height;
    if (isOpen && hidden > 0) list->setY(list->y() + hidden);
}

void FoldingList::resetUIPosition(bool animated)
{
    // How deep the folded list sinks: with a view of 250 and rows of 100 it is 150, which leaves
    // one row to be seen.
    const float sunk = isOpen_ ? 0 : list_->getScrollRect().height - list_->getItem(0)->itemHeight;
    turnFoldArrow(arrow_, isOpen_);
    tray_->setVisible(isOpen_);
    if (isOpen_)
        list_->resumeScroll();
    else
        list_->pauseScroll();
    // Counted from getMinPosition() and not from the present y, so folding and unfolding both undo
    // any scrolling.
    slideTo(list_, {list_->x(), list_->getMinPosition() - sunk}, animated);
    slideTo(rider_, riderPlace_ - Vec2{0, sunk}, animated);
}
