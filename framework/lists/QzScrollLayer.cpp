/*
 * Lays entries out in a row or a column and scrolls them by moving the whole layer behind a fixed
 * view. Building fills the entry list and measures it, and entering the scene shows the first
 * page. A touch stops a running scroll, drags beyond the ends are damped or limited, and the
 * release picks a page or a resting place. View, touch area and content length are in the parent's
 * space, entry sizes in the layer's, so the layer's scale converts them. Going on through the list
 * lowers x in a row and raises y in a column.
 */
#include "framework/lists/QzScrollLayer.h"

#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/QzTrackBar.h"

#include <algorithm>
#include <cmath>

namespace {

// How far the list has to be pulled beyond its end until it follows the finger by half.
constexpr float RubberBand = 50;
constexpr float PageFlipDistance = 100;
// A release counts as a fling only if it comes in less than this time and the drag was longer than
// FlingDistance.
constexpr int64_t FlingMilliseconds = 300;
constexpr float FlingDistance = 30;
constexpr int BackgroundTag = 32020, BackgroundZOrder = -1000;
// Touches and drags without a limit across the axis.
constexpr float Endless = 10000;

} // namespace

// --- entries ---

bool QzScrollItem::init(QzBase* base, float width, float height)
{
    contentBase = base;
    contentNode_ = base->nodeInstance();
    itemWidth = width;
    itemHeight = height;
    return true;
}

QzScrollItem* QzScrollItem::create(QzBase* base, float width, float height)
{
    return engine::create<QzScrollItem>(base, width, height);
}

ObjectList<QzScrollItem> QzScrollItem::create(const std::vector<std::string>& files, float x, float y, float scale)
{
    ObjectList<QzScrollItem> items;
    for (int i = 0; i < static_cast<int>(files.size()); ++i) {
        QzSprite* sprite = QzSprite::create(files[i]);
        // A file without a sprite is left out, so the tags can have gaps here; placeItems() later
        // numbers the entries without any.
        if (!sprite) continue;
        sprite->setTag(i);
        sprite->setPosition(x, y);
        sprite->setScale(scale);
        const Size size = sprite->getContentScaleSize();
        items.emplace_back(create(sprite, size.width, size.height));
    }
    return items;
}

// --- building ---

QzScrollLayer::QzScrollLayer()
{
    // isHScrollbox() is pure virtual and can't be asked during construction. So this switches
    // vertical drags off as a row needs it, and the column's constructor, which runs afterwards,
    // turns the axes round.
    setMoveAble(true);
    setVerticalMove(false);
    setMoveEffect(false);
    setRelativeMove(false);
}

QzVScrollLayer::QzVScrollLayer()
{
    setHorizontalMove(false);
    setVerticalMove(true);
}

QzScrollLayer* QzScrollLayer::create(bool horizontal)
{
    if (horizontal) return engine::create<QzHScrollLayer>();
    return engine::create<QzVScrollLayer>();
}

Vec2 QzScrollLayer::withAlong(Vec2 point, float value) const
{
    return isHScrollbox() ? Vec2{value, point.y} : Vec2{point.x, value};
}

void QzScrollLayer::initWithItems(ObjectList<QzScrollItem> items, const Rect& scrollRect, const ListOptions& options)
{
    builtFromSubNodes_ = false;
    scrollRect_ = scrollRect;
    touchRect_ = options.touchRect.value_or(scrollRect);
    preSelectedItem_ = -2;
    selectedItem_ = -1;
    lazyLoad_ = options.lazyLoad;
    setCustomizeTouchRect(touchRect_, true);
    itemSpacing_ = std::max(options.itemSpacing, 0.f);

    // The entries' nodes may hang in this very list.
    ObjectList<Node> nodes;
    // These references keep the nodes alive when removeAllChildren() lets go of them; otherwise an
    // entry handed back to its own list could be destroyed before addChild() below.
    for (const Ref<QzScrollItem>& item : items) nodes.emplace_back(item->getContentNode());
    items_ = std::move(items);
    removeAllChildren();
    background_ = nullptr;
    if (items_.empty()) return;
    if (options.clip) setClipArea(scrollRect_, true);

    // Placing comes first because prepareItem() reads the node's position and anchor for its touch
    // rectangle.
    placeItems(options.startOffset);
    for (const Ref<QzScrollItem>& item : items_) {
        prepareItem(*item, options);
        addChild(item->getContentNode());
    }
    contentWidth_ *= scaleX();
    contentHeight_ *= scaleY();
    updatePageCount();
}

// Places and numbers the entries anew but adds no child, so their nodes must already hang in the
// list.
void QzScrollLayer::reorderItems(ObjectList<QzScrollItem> items)
{
    items_ = std::move(items);
    placeItems(0);
    contentWidth_ *= scaleX();
    contentHeight_ *= scaleY();
}

// Walks a cursor from the leading edge, rightwards in a row and downwards in a column. With
// spacing the anchor is moved to the leading edge, so cursor and position are the same; without it
// the anchor stays and is allowed for. Two unspaced entries 100 wide with anchor 0.5 and the
// cursor at 0 land at x 50 and 150.
void QzScrollLayer::placeItems(float startOffset)
{
    const bool horizontal = isHScrollbox(), spaced = itemSpacing_ > 0;
    contentWidth_ = horizontal ? 0 : scrollRect_.width;
    contentHeight_ = horizontal ? scrollRect_.height : 0;
    float cursor = horizontal ? scrollRect_.left() + startOffset : scrollRect_.top() - startOffset;
    for (int i = 0; i < getItemCount(); ++i) {
        const QzScrollItem& item = *items_[i];
        Node* node = item.getContentNode();
        // The tag is the entry's index. getItemIndex() reads nothing else, so these nodes must not
        // be given other tags.
        node->setTag(i);
        if (horizontal) {
            if (spaced) node->setAnchor(0, node->anchor().y);
            node->setX(spaced ? cursor : cursor + item.itemWidth * node->anchor().x);
            cursor += item.itemWidth + itemSpacing_;
            // The spacing after the last entry counts too: three entries of 100 with spacing 10
            // make 330.
            contentWidth_ += item.itemWidth + itemSpacing_;
        } else {
            if (spaced) node->setAnchor(node->anchor().x, 1);
            node->setY(spaced ? cursor : cursor - item.itemHeight * (1 - node->anchor().y));
            cursor -= item.itemHeight + itemSpacing_;
            contentHeight_ += item.itemHeight + itemSpacing_;
        }
    }
}

void QzScrollLayer::prepareItem(QzScrollItem& item, const ListOptions& options)
{
    QzBase* base = item.contentBase;
    Node* node = item.getContentNode();
    base->saveCurrentProperties();
    // An entry that swallowed its touches would keep them from the list, and a drag begun on it
    // would not scroll.
    base->setTouchSwallowsTouches(false);
    if (getTouchPriority() != 0) base->setTouchPriority(getTouchPriority() - 1);
    base->setClickAble(options.clickable);
    if (options.effectOpacity == 255 && options.effectColor == White) {
        base->noClickMoveEffect();
    } else {
        base->setEffectOpacity(options.effectOpacity);
        base->setEffectColor(options.effectColor);
    }
    if (itemSuffix_) base->setSelectedSpriteSuffix(itemSuffix_->suffix, itemSuffix_->replacement.c_str(), false);

    if (options.itemTouchRect && base->getQzInstanceType() == LayerNode) {
        const bool spaced = itemSpacing_ > 0;
        if (isHScrollbox()) {
            const float before = spaced ? 0 : item.itemWidth * node->anchor().x;
            base->setCustomizeTouchRect({-before, touchRect_.y - node->y(), item.itemWidth, touchRect_.height}, true);
        } else {
            const float below = spaced ? 0 : item.itemHeight * (1 - node->anchor().y);
            base->setCustomizeTouchRect({touchRect_.x - node->x(), -below, touchRect_.width, item.itemHeight}, true);
        }
    }
    if (!options.clickable) return;
    // onItemClick_ is looked up at each click, so it can be set or changed after building.
    base->setOnClick([this](Node* clicked, QzTouchEvent& event) {
        // An entry that was scrolled out of the view doesn't react.
        const Vec2 inParent = parent() ? parent()->toNode(event.touch.location()) : event.touch.location();
        if (const ItemClick callback = onItemClick_; callback && touchRect_.contains(inParent))
            callback(clicked, event);
    });
}

// Makes entries of the children that convert to a QzBase and leaves them where they are. The
// present position becomes that of the first page, so the layer must stand at its start when this
// is called.
void QzScrollLayer::initWithSubNodes(bool clip)
{
    builtFromSubNodes_ = true;
    scrollRect_ = touchRect_ = boundingBox();
    if (clip) setClipArea(scrollRect_, true);
    setCustomizeTouchRect(touchRect_, true);
    selectedItem_ = -1;
    preSelectedItem_ = -2;
    items_.clear();

    const bool horizontal = isHScrollbox();
    ObjectList<Node> sorted = children();
    std::ranges::stable_sort(sorted, [horizontal](const Ref<Node>& a, const Ref<Node>& b) {
        return horizontal ? a->x() < b->x() : a->y() > b->y();
    });

    // Slots meet in the middle of the gaps. Distances grow in the direction in which the list goes on.
    const float start = horizontal ? 0 : contentSize().height;
    const auto nearEdge = [&](const Node& n) {
        return horizontal ? n.boundingBox().left() : start - n.boundingBox().top();
    };
    const auto farEdge = [&](const Node& n) {
        return horizontal ? n.boundingBox().right() : start - n.boundingBox().bottom();
    };
    float slotStart = 0, furthest = 0;
    const Node* former = nullptr;
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        Node& node = *sorted[i];
        QzBase* base = convertToQzBase(&node);
        if (!base) continue;
        base->setTouchSwallowsTouches(false);
        if (getTouchPriority() != 0) base->setTouchPriority(getTouchPriority() - 1);
        // Children spanning 0 to 100 and 120 to 220 meet at 110, which gives slots from 0 to 110
        // and from 110 to 220. The first slot begins at the list's edge, not at its node.
        if (former) slotStart = (farEdge(*former) + nearEdge(node)) / 2;
        const bool last = i + 1 == sorted.size();
        const float slotEnd = last ? farEdge(node) : (farEdge(node) + nearEdge(*sorted[i + 1])) / 2;
        node.setTag(getItemCount());
        items_.emplace_back(horizontal ? QzScrollItem::create(base, slotEnd - slotStart, contentSize().height)
                                       : QzScrollItem::create(base, contentSize().width, slotEnd - slotStart));
        furthest = std::max(furthest, farEdge(node));
        former = &node;
    }
    contentWidth_ = horizontal ? furthest * scaleX() : scrollRect_.width;
    contentHeight_ = horizontal ? scrollRect_.height : scrollRect_.height - (start - furthest) * scaleY();
    firstPagePosition_ = position();
    updatePageCount();
}

// A rest of up to a twentieth of a view is no page of its own: 2.04 views make 2 pages, 2.5 make
// 3. Clearing firstPageLoaded_ lets loadFirstPageOnce() show the new content from page 0.
void QzScrollLayer::updatePageCount()
{
    const float pages = viewLength() > 0 ? contentLength() / viewLength() : 0;
    pageCount_ = std::floor(pages) + (pages - std::floor(pages) > 0.05f ? 1 : 0);
    firstPageLoaded_ = false;
    currentPage_ = lastShownPage_ = 0;
}

void QzScrollLayer::setScrollRect(const Rect& rect)
{
    scrollRect_ = touchRect_ = rect;
    // Read before the clip area is set and put back after it, so that a list that didn't clip goes
    // on not clipping.
    const bool clips = isClipAreaEnabled();
    setClipArea(rect, true);
    setClipEnabled(clips);
    setCustomizeTouchRect(rect, true);
    updateScrollPosition(0, 0);
}

void QzScrollLayer::resetScrollRectWithBoundingBox()
{
    // This has to precede setScrollRect(), which settles the list between bounds measured from
    // firstPagePosition_.
    firstPagePosition_ = position();
    setScrollRect(boundingBox());
}

void QzScrollLayer::setScrollFirstLastSpace(float first, float last)
{
    firstSpace_ = first;
    lastSpace_ = last;
    updateScrollPosition(0, 0);
}

// Expects a length with the layer's scale already in it, as refreshScrollContent() passes it.
void QzScrollLayer::setScrollContentLength(float length) { (isHScrollbox() ? contentWidth_ : contentHeight_) = length; }

void QzScrollLayer::refreshScrollContent()
{
    float length = 0;
    for (const Ref<QzScrollItem>& item : items_) length += itemLength(*item) + itemSpacing_;
    setScrollContentLength(length * axisScale());
    if (!scrollPaused_) updateScrollPosition(0, 0);
}

void QzScrollLayer::setSpriteItemSelectedSuffix(const std::string& suffix, const std::string& replacement)
{
    // Only stored here. prepareItem() hands it to the entries, so it has to be set before
    // initWithItems().
    itemSuffix_ = Suffix{suffix, replacement};
}

// The background is a child and scrolls along. initWithItems() removes it with all other children,
// so set it afterwards.
void QzScrollLayer::setBackground(QzBase* background, float x, float y)
{
    if (background_) background_->removeFromParent();
    background_ = background ? background->nodeInstance() : nullptr;
    if (!background_) return;
    background_->setPosition(x, y);
    addChild(background_, BackgroundZOrder);
}

void QzScrollLayer::lockLayerJsonBackground()
{
    // update() uses the protected node without a check, so it is scheduled only when there is one.
    if (hasProtectedNode()) scheduleUpdate();
}

void QzScrollLayer::update(float)
{
    if (!transformChanged() || !parent()) return;
    // The view is fixed in the parent while the layer moves: a middle at x 200 and an unscaled
    // layer with its origin at -150 give 350.
    const Vec2 middle = toNode(parent()->toWorld(scrollRect_.center()));
    for (const Ref<Node>& child : getProtectedNode()->children())
        if (child->tag() == BackgroundTag) child->setPosition(middle);
}

void QzScrollLayer::setIsPageScrollAni(bool animated)
{
    isPageScrollAni_ = animated;
    setMoveAble(animated);
}

void QzScrollLayer::onEnter()
{
    QzLayer::onEnter();
    loadFirstPageOnce(true, false);
}

// From back to front. The entries stand in order along the axis, perhaps a little displaced by an animation.
std::vector<Node*> QzScrollLayer::entriesNearView() const
{
    // Brings the view into the space of the entries' positions. Negating y makes places grow along
    // a column too, so one comparison serves both axes.
    const Rect view = toParentTransform().inverse().apply(scrollRect_);
    const float start = isHScrollbox() ? view.left() : -view.top(),
                end = isHScrollbox() ? view.right() : -view.bottom();
    const float spare = (end - start) / 2;
    const auto before = [this](float edge) {
        return [this, edge](const Ref<QzScrollItem>& item) {
            const Vec2 place = item->getContentNode()->position();
            return (isHScrollbox() ? place.x : -place.y) < edge;
        };
    };
    // Two binary searches with half a view to spare on either side: a view from 1000 to 1400 finds
    // places from 800 up to 1600.
    auto first = std::ranges::partition_point(items_, before(start - spare));
    auto last = std::partition_point(first, items_.end(), before(end + spare));
    // Long ones reach into the view from further away.
    if (first != items_.begin()) --first;
    if (last != items_.end()) ++last;

    std::vector<Node*> near;
    for (; first != last; ++first) near.push_back((*first)->getContentNode());
    std::ranges::stable_sort(near, {}, &Node::zOrder);
    return near;
}

void QzScrollLayer::visitChildren(Renderer& renderer, const Transform& toWorld, bool moved, bool behind)
{
    // Entries may be picked only when nothing else hangs here. Another child, or an entry whose
    // node is gone, changes the count, and then the base class visits everything.
    const bool onlyEntries = children().size() == items_.size() + (background_ ? 1 : 0);
    if (!isClipAreaEnabled() || !onlyEntries) {
        // In the last frame some may have been left out.
        moved = moved || isClipAreaEnabled() || !drawn_.empty();
        if (!behind) drawn_.clear();
        return QzLayer::visitChildren(renderer, toWorld, moved, behind);
    }
    if (behind) {
        if (background_) background_->visit(renderer, toWorld, moved);
        return;
    }
    // Who was left out doesn't know how the list has moved since.
    const std::vector<Node*> formerly = std::exchange(drawn_, entriesNearView());
    for (Node* entry : drawn_)
        if (entry->parent() == this)
            entry->visit(renderer, toWorld, moved || std::ranges::find(formerly, entry) == formerly.end());
}

// --- pages and positions ---

float QzScrollLayer::getMinPosition() const
{
    // With the first page at 0, a view of 400 and content of 1000, a row ranges from -600 to 0 and
    // a column from 0 to 600. Content shorter than the view leaves no range, so the list rests at
    // its first position. firstSpace_ and lastSpace_ widen the two ends.
    const float first = along(firstPagePosition_), overhang = contentLength() - viewLength();
    return isHScrollbox() ? std::min(first, first - overhang) - lastSpace_ : first - firstSpace_;
}

float QzScrollLayer::getMaxPosition() const
{
    const float first = along(firstPagePosition_), overhang = contentLength() - viewLength();
    return isHScrollbox() ? first + firstSpace_ : std::max(first, first + overhang) + lastSpace_;
}

Vec2 QzScrollLayer::getLastPagePosition() const
{
    return withAlong(position(), isHScrollbox() ? getMinPosition() : getMaxPosition());
}

float QzScrollLayer::getCurrentPage() const
{
    // Outside page mode this can be a fraction: a row moved from 0 to -600 with a view of 400 is
    // at page 1.5.
    return isPageMode ? currentPage_ : getPageFromPosition(along(position()));
}

float QzScrollLayer::getPageFromPosition(float position) const
{
    const float moved = position - along(firstPagePosition_);
    const float page = (isHScrollbox() ? -moved : moved) / viewLength();
    return page >= pageCount_ ? pageCount_ - 1 : page;
}

// Adds lengths up until the page is covered; first is the earliest entry with more than half its
// length after the page start. With a view of 300 and unspaced entries of 100, page 1 runs from
// 300 to 599: first is 3, last is 5. A page past the content leaves first at -1.
QzScrollLayer::PageItems QzScrollLayer::getPageItems(float page) const
{
    PageItems result;
    const float view = viewLength(), scale = axisScale();
    const float pageStart = view * page, pageEnd = view * (page + 1) - 1;
    // showPage() negates the offset for a row, so the origin is negated here as well. With the
    // first page at 20, an entry starting 300 into the list gets offset 280 and target -280, which
    // is 20 - 300.
    const float origin = along(firstPagePosition_) * (isHScrollbox() ? -1 : 1);
    float end = 0, lengths = 0;
    for (int i = 0; i < getItemCount(); ++i) {
        const float length = itemLength(*items_[i]) * scale, slot = length + itemSpacing_ * scale;
        end += slot;
        lengths += length;
        if (result.first < 0 && lengths - pageStart > length * 0.5f) {
            result.first = i;
            result.offset = end - slot + origin;
        }
        if (pageEnd <= end) {
            result.last = i;
            return result;
        }
    }
    result.last = getItemCount() - 1;
    return result;
}

QzScrollItem* QzScrollLayer::getCurrentPageFirstItem() const { return getItem(getPageItems(getCurrentPage()).first); }

void QzScrollLayer::showPage(float page, bool async, bool animate)
{
    // With three pages, page 3 becomes 2 when animated but wraps to 0 otherwise, and -1 becomes 0
    // or wraps to 2. Without pages both ways end at 0.
    if (isPageScrollAni_)
        page = std::max(0.f, std::min(page, pageCount_ - 1));
    else if (page < 0)
        page = std::max(0.f, pageCount_ - 1);
    else if (page >= pageCount_)
        page = 0;
    currentPage_ = page;

    const PageItems items = getPageItems(page);
    if (lazyLoad_) lazyLoadPage(page, async);
    // A page without an entry of its own leaves the list where it is.
    const Vec2 target =
        items.first < 0 ? position() : withAlong(position(), isHScrollbox() ? -items.offset : items.offset);
    if (animate && isPageScrollAni_) {
        scrollTo({act::ease(act::moveTo(0.3f, target), Easing::SineOut)});
    } else {
        setPosition(target);
        doEventScrollStoped(this);
    }
    // An animated move is reported here as it starts; doEventScrollStoped() tells its end.
    // lastShownPage_ changes only after the callback, which needs the former page.
    if (currentPage_ != lastShownPage_) {
        if (trackBar_) trackBar_->setSelectIndex(static_cast<int>(currentPage_));
        if (const PageChange callback = onPageChange_)
            callback(this, static_cast<int>(currentPage_), static_cast<int>(lastShownPage_));
    }
    firstPageLoaded_ = true;
    lastShownPage_ = currentPage_;
}

void QzScrollLayer::loadFirstPageOnce(bool async, bool animate)
{
    if (!firstPageLoaded_) showPage(currentPage_, async, animate);
}

void QzScrollLayer::showPageAndHideOther(float page)
{
    // Has to come before the loop: with lazy loading it makes entries of the neighbouring pages
    // visible, and the loop hides them again.
    showPage(page, lazyLoad_, false);
    const PageItems shown = getPageItems(page);
    for (int i = 0; i < getItemCount(); ++i)
        if (i < shown.first || i > shown.last) items_[i]->getContentNode()->setVisible(false);
}

void QzScrollLayer::showLast(bool async, bool animate)
{
    if (isPageMode) return showPage(pageCount_ - 1, async, animate);
    setPosition(getLastPagePosition());
    updateScrollPosition(0, 0);
}

float QzScrollLayer::getItemScrollPosition(int index) const
{
    // The entry at index is included: index 1 with entries of 100 and spacing 10 gives 220, or
    // -220 in a row, as far as the end of the range allows.
    float sum = 0;
    for (int i = 0; i <= index && i < getItemCount(); ++i) sum += itemLength(*items_[i]) + itemSpacing_;
    sum *= axisScale();
    return isHScrollbox() ? std::max(-sum, getMinPosition()) : std::min(sum, getMaxPosition());
}

void QzScrollLayer::lazyLoadPage(float page, bool async)
{
    // The pages before and after are loaded too, so that a flip finds their textures already
    // requested. A page without a first entry gives -1, which is raised to 0.
    const int first = std::max(0, getPageItems(page > 0 ? page - 1 : page).first);
    const int last = getPageItems(page < pageCount_ - 1 ? page + 1 : page).last;
    for (int i = 0; i < getItemCount(); ++i) {
        const bool near = i >= first && i <= last;
        items_[i]->getContentNode()->setVisible(near);
        if (near) items_[i]->contentBase->loadSpriteTexture(async);
    }
}

void QzScrollLayer::setPageChangedTrackbar(QzTrackBar* bar)
{
    // Call this after building, because the page count is copied into the bar here.
    trackBar_ = bar;
    if (!bar) return;
    bar->setCount(static_cast<int>(pageCount_));
    bar->setSelectIndex(static_cast<int>(getCurrentPage()));
    bar->setVisible(pageCount_ > 1);
}

QzTrackBar* QzScrollLayer::getPageChangedTrackbar() const { return trackBar_; }

// --- touches and settling ---

bool QzScrollLayer::containsTouchLocation(const Touch& touch)
{
    // The layer moves, its view doesn't.
    const Vec2 inParent = parent() ? parent()->toNode(touch.location()) : touch.location();
    return touchRect_ == Rect() ? QzLayer::containsTouchLocation(touch) : touchRect_.contains(inParent);
}

bool QzScrollLayer::doEventTouchAble(Node* node, QzTouchEvent& event)
{
    // The stopped action doesn't reach its closing call, so a scroll caught by a finger reports no
    // stop until the release settles the list.
    stopActionsByTag(ScrollActionTag);
    lastTouchPosition_ = parent()->toNode(event.touch.location());
    return QzLayer::doEventTouchAble(node, event);
}

bool QzScrollLayer::doEventWillMoveTo(Node* node, QzTouchEvent& event)
{
    if (!limitScroll_) {
        const Vec2 touch = parent()->toNode(event.touch.location());
        // Only the movement since the last event is damped and added to the present position. A
        // step of 10 moves the list by 5 when it is 50 beyond its end, and by 2.5 when it is 150
        // beyond.
        const float step = along(touch) - along(lastTouchPosition_);
        lastTouchPosition_ = touch;
        const float place = along(position());
        const float beyond = std::max(getMinPosition() - place, place - getMaxPosition());
        if (beyond > 0) event.location = withAlong(event.location, place + step * RubberBand / (beyond + RubberBand));
    }
    return QzLayer::doEventWillMoveTo(node, event);
}

void QzScrollLayer::doEventMoveEnded(Node* node, QzTouchEvent& event)
{
    QzLayer::doEventMoveEnded(node, event);
    if (isEnabled() && !scrollPaused_) updateScrollPosition(along(event.worldMoveFromStart), event.duration);
}

void QzScrollLayer::scrollTo(std::vector<Action*> steps)
{
    // Two scrolls at once would both set the position, so the former one is stopped first.
    stopActionsByTag(ScrollActionTag);
    steps.push_back(act::call([this] { doEventScrollStoped(this); }));
    runAction(act::sequence(std::move(steps))->setTag(ScrollActionTag));
}

void QzScrollLayer::updateScrollPosition(float distance, int64_t milliseconds)
{
    if (!isPageScrollAni_) return;
    if (isPageMode) {
        // A horizontal list moves left to show what follows, a vertical one up.
        const float forward = isHScrollbox() ? -distance : distance;
        // A row dragged by -120 gives forward 120 and goes to the next page; 60 either way snaps
        // back.
        if (forward > PageFlipDistance) return showNextPage();
        if (forward < -PageFlipDistance) return showPrevPage();
        return showCurrPage(true);
    }

    const float place = along(position()), low = getMinPosition(), high = getMaxPosition();
    const auto move = [this](float duration, float to, Easing::Type easing) {
        return act::ease(act::moveTo(duration, withAlong(position(), to)), easing);
    };
    float target = place;
    // The lower limit of one millisecond keeps the division below from dividing by zero.
    const bool flung = milliseconds >= 1 && milliseconds < FlingMilliseconds && std::abs(distance) > FlingDistance;
    // A quicker release carries further: 60 in 50 ms has the factor 4 and aims 240 beyond the
    // present place.
    if (flung) target = place + distance * static_cast<float>(200 / milliseconds);
    const float bound = std::max(low, std::min(target, high));
    if (lazyLoad_) lazyLoadPage(getPageFromPosition(bound), true);

    if (flung && bound != target) {
        // A fling past the end runs 50 over it and comes back. Under a hard limit a delay of zero
        // takes the place of that overshoot.
        const float overshoot = target < bound ? -RubberBand : RubberBand;
        scrollTo({limitScroll_ ? act::delay(0) : move(0.1f, bound + overshoot, Easing::SineIn),
                  move(0.3f, bound, Easing::SineOut)});
    } else if (flung) {
        scrollTo({move(0.3f, target, Easing::SineOut)});
    } else if (bound != place) {
        scrollTo({move(0.2f, bound, Easing::SineOut)});
    } else {
        // No action runs in this case, so the stop is reported directly.
        doEventScrollStoped(this);
    }
}

// The range is worked out once from the present bounds, so call this again when the content or the
// spaces change. Bounds of -600 and 0 with beyondMin 20 and beyondMax 30 allow -620 to 30.
void QzScrollLayer::setLimitScroll(bool limit, float beyondMax, float beyondMin)
{
    limitScroll_ = limit;
    if (!limit) return setMoveAbleRect({});
    const float start = getMinPosition() - beyondMin;
    const float length = getMaxPosition() - getMinPosition() + beyondMin + beyondMax;
    if (isHScrollbox())
        setMoveAbleRect({start, -Endless, length, 2 * Endless});
    else
        setMoveAbleRect({-Endless, start, 2 * Endless, length});
}

void QzScrollLayer::doEventScrollStoped(Node*)
{
    // Calling a copy lets the callback replace or clear onScrollStoped_ while it runs.
    if (const ScrollStoped callback = onScrollStoped_) callback(this);
}

void QzScrollLayer::pauseScroll()
{
    // A resume still waiting would otherwise end this new pause.
    unschedule("resumeScroll");
    scrollPaused_ = true;
    setHorizontalMove(false);
    setVerticalMove(false);
    setEnabled(false, false);
}

void QzScrollLayer::resumeScroll()
{
    // scrollPaused_ stays set until the timer fires, so a release in between doesn't settle the
    // list. Only the list's own axis is opened again.
    scheduleOnce(
        "resumeScroll",
        [this](float) {
            scrollPaused_ = false;
            setHorizontalMove(isHScrollbox());
            setVerticalMove(!isHScrollbox());
            setEnabled(true, false);
        },
        0.1f);
}

// --- selection ---

QzScrollItem* QzScrollLayer::getItem(int index) const
{
    return index >= 0 && index < getItemCount() ? items_[index].get() : nullptr;
}

void QzScrollLayer::setSelectedItem(int index)
{
    preSelectedItem_ = selectedItem_;
    // The former entry is deselected first; the other way round, choosing the same index twice
    // would leave it deselected.
    if (QzScrollItem* former = getItem(selectedItem_)) former->contentBase->setIsSelected(false);
    selectedItem_ = index;
    if (QzScrollItem* item = getItem(index)) item->contentBase->setIsSelected(true);
}
