/*
 * Takes entries out of a scroll list and puts new ones in while the neighbours slide to their new
 * places. Both edits change items_ and the node tags at once but only start the movement. A
 * one-shot timer, set to the length of the slide, then refreshes the scroll content and runs the
 * caller's callback. Until that timer fires, items_ is ahead of what the screen shows.
 */
#include "framework/lists/QzScrollLayer.h"

#include "engine/animation/Action.h"

#include <algorithm>

namespace {

// Each edit has a timer of its own, so that every completion runs.
std::string newKey(const char* kind)
{
    static int counter;
    return kind + std::to_string(++counter);
}

void glide(Node* node, Vec2 shift, float delay, float duration)
{
    node->runAction(act::sequence({act::delay(delay), act::moveBy(duration, shift), act::callWithNode([](Node* moved) {
                                       QzBase::convertToQzBase(moved)->saveCurrentPosition();
                                   })}));
}

} // namespace

void QzScrollLayer::removeItem(int index, float duration, bool removeNode, ScrollStoped onDone)
{
    // The reference keeps the item alive after it leaves items_. With no item at this index,
    // nothing changes and onDone doesn't run.
    const Ref<QzScrollItem> removed = getItem(index);
    if (!removed) return;
    const float length = itemLength(*removed) + itemSpacing_;
    const Vec2 shift = isHScrollbox() ? Vec2{-length, 0} : Vec2{0, length};
    // This runs before the erase, so i is still the old index and i - 1 the coming one. An item
    // 100 long with a spacing of 10 pulls each later node back by 110.
    for (int i = index + 1; i < getItemCount(); ++i) {
        Node* node = items_[i]->getContentNode();
        node->setTag(i - 1);
        glide(node, shift, 0, duration);
    }
    items_.erase(items_.begin() + index);
    if (removeNode) removed->getContentNode()->removeFromParent();
    scheduleOnce(
        newKey("scrollRemoveItemKey"),
        [this, onDone = std::move(onDone)](float) {
            refreshScrollContent();
            if (onDone) onDone(this);
        },
        duration);
}

void QzScrollLayer::removeItem(const QzScrollItem* item, float duration, bool removeNode, ScrollStoped onDone)
{
    const auto found = std::ranges::find(items_, item, &Ref<QzScrollItem>::get);
    if (found != items_.end())
        removeItem(static_cast<int>(found - items_.begin()), duration, removeNode, std::move(onDone));
}

Vec2 QzScrollLayer::insertItem(int index, QzScrollItem* item, float moveDuration, ScrollStoped onDone, float delay)
{
    index = std::clamp(index, 0, getItemCount());
    items_.emplace(items_.begin() + index, item);

    // Where the new entry's slot begins, and the middle of its node in it.
    const bool horizontal = isHScrollbox();
    float before = 0;
    for (int i = 0; i < index; ++i) before += itemLength(*items_[i]) + itemSpacing_;
    const float half = itemLength(*item) / 2;
    const float top = builtFromSubNodes_ ? contentSize().height : scrollRect_.top();
    // In a vertical list positions fall from the top: with top 500, 220 taken by earlier entries
    // and a half length of 50, the middle lands at 230.
    const float place =
        horizontal ? (builtFromSubNodes_ ? 0 : scrollRect_.left()) + before + half : top - before - half;

    Node* node = item->getContentNode();
    node->setTag(index);
    const float length = itemLength(*item) + itemSpacing_;
    const Vec2 shift = horizontal ? Vec2{length, 0} : Vec2{0, -length};
    for (int i = index + 1; i < getItemCount(); ++i) {
        items_[i]->getContentNode()->setTag(i);
        glide(items_[i]->getContentNode(), shift, delay, moveDuration);
    }
    scheduleOnce(
        newKey("scrollInsertItemKey"),
        [this, held = Ref<Node>(node), place, onDone = std::move(onDone)](float) {
            if (held->parent() != this) addChild(held);
            held->setPosition(withAlong(held->position(), place));
            convertToQzBase(held)->saveCurrentPosition();
            refreshScrollContent();
            if (onDone) onDone(this);
        },
        delay + moveDuration);
    return withAlong(node->position(), place);
}
