/*
 * Gives a layer of the layout a state and the marks that go with it. setContent and setLocked
 * change the state, and refresh derives opacity, empty mark and lock from it. The mark for new
 * items can show only in the state HasItems.
 */
#include "Classes/game/scene/dressup/menu/CategoryButton.h"

#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int MarkZOrder = 1000;
constexpr uint8_t Faint = 128;

// The copy keeps its distance from the upper edge: a mark at y 90 in a parent 100 high goes to 130
// on a button 140 high.
QzSprite* addMark(QzLayer* layer, QzSprite* original)
{
    auto* mark = dynamic_cast<QzSprite*>(original->clone(false, true));
    mark->setVisible(false);
    // Buttons differ in height: the marks hang from the upper edge.
    mark->setY(mark->y() + layer->contentSize().height - original->parent()->contentSize().height);
    layer->addChild(mark, MarkZOrder);
    return mark;
}

} // namespace

CategoryButton::CategoryButton(QzLayer* layer, QzSprite* icon, QzSprite* newMark, QzSprite* emptyMark)
    : layer_(layer), icon_(icon), newMark_(addMark(layer, newMark)), emptyMark_(addMark(layer, emptyMark)),
      lock_(QzSprite::create("game/ui/common/icon/unlock_icon.png"))
{
    icon->setTouchSwallowsTouches(true);
    // The whole card takes taps.
    icon->setCustomizeTouchRect(Rect(icon->toNode(layer->toWorld({})), layer->contentSize()), true);
    // The button also works without the lock's picture; refresh checks for null too.
    if (!lock_) return;
    lock_->setAnchor(1, 1);
    lock_->setPosition(layer->contentSize().width, layer->contentSize().height);
    lock_->setVisible(false);
    layer->addChild(lock_, MarkZOrder);
}

void CategoryButton::setContent(bool hasItems, bool hasNewItems)
{
    if (state_ == Locked) return;
    state_ = hasItems ? HasItems : Empty;
    refresh();
    setNewMark(hasNewItems);
}

void CategoryButton::setLocked(bool locked)
{
    // An empty drawer can't be locked, so refreshCategories sets the content first and the lock
    // afterwards.
    if (state_ == Empty) return;
    state_ = locked ? Locked : HasItems;
    refresh();
    if (locked) setNewMark(false);
}

void CategoryButton::refresh()
{
    layer_->setOpacity(state_ == HasItems ? 255 : Faint);
    emptyMark_->setVisible(state_ == Empty);
    if (lock_) lock_->setVisible(state_ == Locked);
}

void CategoryButton::setNewMark(bool visible) { newMark_->setVisible(visible && state_ == HasItems); }

bool CategoryButton::hasNewMark() const { return newMark_ && newMark_->isVisible(); }
