/*
 * Keeps a vertical list of entries together with their order, marks, touches and selection.
 * setViewData filters and sorts the items and clones an entry for each; from then on update runs
 * every frame, reports movement, and builds the views that come near the screen. entries_ stands
 * from top to bottom, with itemIndex one more than the position in it, which sorting, scrolling
 * and the search for visible entries depend on. selected_ lists the selected entries, so selection
 * has to change through this class and not on an entry directly.
 */
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"

#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "engine/core/Events.h"
#include "engine/graphics/View.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {

// Views are built this far outside the screen.
constexpr float LoadMargin = 200;

// Smaller ones stand first.
auto sortKey(const ItemBase& item, bool needBuy, ItemSortMethod order)
{
    const int merit = order == ItemSortMethod::ByStar ? item.star : item.activateTime;
    // Compared from left to right, with false before true: new items, then owned ones, then
    // missing ones that can be bought here, then higher merit. The id settles ties, so the order
    // is always the same. By stars, an owned item with 2 gives (true, false, true, -2, id) and
    // precedes a missing one with 5, whose second value is true.
    return std::tuple(!item.isNewItem, item.count <= 0, !(needBuy && item.count <= 0), -merit, item.id);
}

// Pieces of a set that she wears; none as long as one is missing that the player owns.
std::ptrdiff_t piecesWorn(const ClothesSet& outfit, const ItemBase* set)
{
    std::vector<int> pieces = outfitPieces(set);
    // Only owned pieces are asked for: with three of five owned, wearing those three is enough,
    // and they are what is counted. If none is owned, all_of holds for the empty list, but the
    // count is still 0.
    std::erase_if(pieces, [](int itemId) { return !owns(itemId); });
    const auto isWorn = [&](int itemId) { return outfit.isItemInClothesSetByItemId(itemId); };
    if (!std::ranges::all_of(pieces, isWorn)) return 0;
    // Everybody always wears these.
    return std::ranges::count_if(
        pieces, [](int itemId) { return itemId != ClothesSet::defaultHair && itemId != ClothesSet::defaultMakeup; });
}

} // namespace

RoomScrollLayer* RoomScrollLayer::create(RoomScrollType scrollType)
{
    return engine::create<RoomScrollLayer>(scrollType);
}

bool RoomScrollLayer::init(RoomScrollType scrollType)
{
    scrollType_ = scrollType;
    // Without this update would not run, and entries would get no views as they scroll in.
    scheduleUpdate();
    return QzVScrollLayer::init();
}

bool RoomScrollLayer::isForTrying() const
{
    return scrollType_ == RoomScrollType::Favorites || scrollType_ == RoomScrollType::SpecialModels;
}

// --- filling ---

void RoomScrollLayer::setViewData(std::vector<ItemBase*> items, const RoomScrollItem* entryTemplate, const Rect& view,
                                  ItemSortMethod order)
{
    std::erase_if(items, [](const ItemBase* item) { return ClothesSet::isPlaceholder(item->id); });
    // With no template there is nothing to clone, so the list stays empty.
    if (!entryTemplate) items.clear();
    if (order != ItemSortMethod::AsGiven)
        std::ranges::sort(items, {}, [order](const ItemBase* item) { return sortKey(*item, false, order); });

    // Every skin can be had, and outfits are listed when they are complete.
    const bool hasLocks = scrollType_ != RoomScrollType::Skins && scrollType_ != RoomScrollType::Outfits;
    entries_.clear();
    // Emptied along with entries_, since it would otherwise point to entries of the former list.
    selected_.clear();
    ObjectList<QzScrollItem> scrollItems;
    for (ItemBase* item : items) {
        RoomScrollItem* entry = entryTemplate->clone(item, static_cast<int>(entries_.size()) + 1);
        entry->setNewTag(item->isNewItem);
        entry->setLockStatus(hasLocks && item->count < 1);
        entries_.push_back(entry);
        scrollItems.emplace_back(QzScrollItem::create(entry, entry->contentSize().width, entry->contentSize().height));
    }
    ListOptions options;
    options.effectOpacity = 180;
    options.effectColor = Gray;
    options.clickable = false;
    initWithItems(std::move(scrollItems), view, options);
}

void RoomScrollLayer::sortItems(ItemSortMethod order)
{
    // The order in which the items were given is not recorded, so it cannot be restored, and the
    // present one stays.
    if (order == ItemSortMethod::AsGiven) return;
    std::ranges::sort(entries_, {}, [order](const RoomScrollItem* entry) {
        return sortKey(*entry->getItemBase(), entry->isNeedBuy(), order);
    });
    ObjectList<QzScrollItem> scrollItems;
    for (std::size_t i = 0; i < entries_.size(); ++i) {
        // itemIndex still holds the old place here and leads to the matching scroll item; it may
        // be overwritten only afterwards. An entry that moves from place 5 to 1 fetches
        // getItems()[4] and then becomes number 1.
        scrollItems.emplace_back(getItems()[static_cast<std::size_t>(entries_[i]->itemIndex() - 1)]);
        entries_[i]->setItemIndex(static_cast<int>(i) + 1);
    }
    reorderItems(std::move(scrollItems));
    // A scroll action still running would carry the list away from the start set below.
    stopActionsByTag(ScrollActionTag);
    setY(getMinPosition());
}

void RoomScrollLayer::setSpaces(float before, float after)
{
    // A list that is shorter than its view would otherwise scroll out of it.
    const float overhang = entriesLength() - getScrollRect().height;
    // With a view of 900, entries of 500, before 200 and after 300, overhang is -400 and furthest
    // is -100. That is 100 beyond -before, just what the total of 1000 exceeds the view by. With
    // entries of 300 everything fits, furthest equals -before, and nothing scrolls.
    const float furthest = std::max(-before, overhang + after);
    // furthest already contains a positive overhang, so it is taken off again: with an overhang of
    // 600 and after 300, furthest is 900 and the space passed is 300.
    setScrollFirstLastSpace(before, furthest - std::max(0.f, overhang));
    stopActionsByTag(ScrollActionTag);
    setY(getMinPosition());
}

void RoomScrollLayer::keepMarksTrue()
{
    Events::get().on(this, "EVENT_FASVORITES_REFRESH", [this](Event&) {
        for (RoomScrollItem* entry : entries_) entry->refreshFavoriteStatus();
    });
    for (const char* event : OwnedChangedEvents)
        Events::get().on(this, event, [this](Event&) {
            // The lock follows the count alone, without the exception setViewData makes for skins
            // and outfits, so this suits lists that have locks.
            for (RoomScrollItem* entry : entries_) entry->setLockStatus(entry->getItemBase()->count < 1);
        });
}

// Sets the flag but never clears it, and moves nothing: the entries take their new places at the
// next sortItems.
void RoomScrollLayer::setItemNeedBuy(int levelId)
{
    for (RoomScrollItem* entry : entries_)
        if (entry->getItemBase()->count < 1 &&
            ShopConfigHelper::isContainDisplayItemByLevelInStore(levelId, entry->itemId()))
            entry->setNeedBuy(true);
}

// Entries that nobody can see needn't listen to fingers.
void RoomScrollLayer::listenToTouches(RoomScrollItem* entry)
{
    entry->noClickMoveEffect();
    // Touches are passed on, so that a drag which begins on an entry can still scroll the list.
    entry->setTouchSwallowsTouches(false);
    entry->setCustomizeTouchRect({{}, entry->contentSize()}, true);
    // A finger that stops the list means no entry.
    entry->setOnTouchAble([this, entry](Node*, QzTouchEvent& event) {
        return !isMoving_ && (!events_.began || events_.began(entry, event));
    });
    // The entry itself stays where it is.
    entry->setOnWillMoveTo([this, entry](Node*, QzTouchEvent& event) {
        if (events_.moved) events_.moved(entry, event);
        return false;
    });
    entry->setOnTouchEnded([this, entry](Node*, QzTouchEvent& event) {
        if (events_.ended) events_.ended(entry, event);
    });
}

// Best called before the views are built, because showMarks decides whether the heart is visible
// and setting the callback does not trigger it.
void RoomScrollLayer::setItemFavoriteClickEvent(const std::function<void(RoomScrollItem*, QzTouchEvent&)>& onClick)
{
    for (RoomScrollItem* entry : entries_) entry->setFavoriteBtnClickCallback(onClick);
}

// --- entries ---

float RoomScrollLayer::entriesLength() const
{
    // Relies on equal heights, which clone ensures by taking the template's size: ten entries of
    // 120 make 1200.
    return entries_.empty() ? 0 : entries_.front()->contentSize().height * static_cast<float>(entries_.size());
}

RoomScrollItem* RoomScrollLayer::getRoomItemByIndex(int index) const
{
    // Places count from 1, so with five entries both 0 and 6 give null.
    return index >= 1 && index <= static_cast<int>(entries_.size()) ? entries_[static_cast<std::size_t>(index - 1)]
                                                                    : nullptr;
}

RoomScrollItem* RoomScrollLayer::getRoomItemByItemId(int itemId) const
{
    const auto found = std::ranges::find(entries_, itemId, &RoomScrollItem::itemId);
    return found == entries_.end() ? nullptr : *found;
}

void RoomScrollLayer::scrollToItemById(int itemId)
{
    const RoomScrollItem* entry = getRoomItemByItemId(itemId);
    if (!entry) return;
    // Leaves room for one entry above the target: number 5 at height 100 gives 300, which is three
    // entries. Number 1 gives -100, which the clamp below takes back to the start.
    const float above = static_cast<float>(entry->itemIndex() - 2) * entry->contentSize().height;
    // The second value is the position at which the entry's lower edge meets the bottom of the
    // view. It wins when space reserved before the entries would keep the target below the view.
    const float place = std::max(getMinPosition() + above, getScrollRect().y - entry->y());
    // A short list may have a maximum below its minimum, and std::clamp needs bounds in the right
    // order.
    setY(std::clamp(place, getMinPosition(), std::max(getMinPosition(), getMaxPosition())));
}

// --- selection ---

void RoomScrollLayer::setSelectStatus(RoomScrollItem* entry, bool selected)
{
    if (!entry) return;
    const auto sameType = [entry, selected](const RoomScrollItem* other) {
        // Ids that agree after division by 10000 exclude each other. Selecting 20340 releases
        // 20015, as both give 2, while 30001 stays. Deselecting affects only the entry itself.
        return other == entry || (selected && other->itemId() / 10000 == entry->itemId() / 10000);
    };
    for (RoomScrollItem* other : selected_)
        if (other != entry && sameType(other)) other->setSelectStatus(false);
    // The entry is taken out before it is added again, so it stands in selected_ at most once.
    std::erase_if(selected_, sameType);
    if (selected) selected_.push_back(entry);
    // Tested first so that the picture of an entry already selected does not hop again.
    if (entry->getSelectStatus() != selected) entry->setSelectStatus(selected);
    // Read afresh from the item, so the tag goes away once the item no longer counts as new.
    entry->setNewTag(entry->getItemBase()->isNewItem);
}

void RoomScrollLayer::clearAllSelectedStatus()
{
    for (RoomScrollItem* entry : selected_) entry->setSelectStatus(false);
    selected_.clear();
}

void RoomScrollLayer::setItemsStatusByClothes(const ClothesSet& outfit)
{
    if (scrollType_ == RoomScrollType::Backgrounds) return;
    // An outfit has a single skin, and selecting it is all there is to do.
    if (scrollType_ == RoomScrollType::Skins) return setSelectStatusById(outfit.skin, true);
    RoomScrollItem* set = scrollType_ == RoomScrollType::Outfits ? wornSet(outfit) : nullptr;
    const auto isWorn = [&](const RoomScrollItem* entry) {
        return entry == set || outfit.isItemInClothesSetByItemId(entry->itemId());
    };
    // Loops over a copy because setSelectStatus erases from selected_.
    for (RoomScrollItem* entry : std::vector(selected_))
        if (!isWorn(entry)) setSelectStatus(entry, false);
    for (const auto& [slot, itemId] : outfit.clothesMap()) setSelectStatusById(itemId, true);
    // Without a worn set this is null, which setSelectStatus ignores.
    setSelectStatus(set, true);
}

// Sets may be parts of others: the largest counts, and of equal ones that which is selected.
RoomScrollItem* RoomScrollLayer::wornSet(const ClothesSet& outfit) const
{
    RoomScrollItem* largest = nullptr;
    std::ptrdiff_t mostPieces = 0;
    for (RoomScrollItem* entry : entries_) {
        const std::ptrdiff_t pieces = piecesWorn(outfit, entry->getItemBase());
        // An equal count replaces the earlier find only if this entry is selected. Among sets with
        // 3, 5 and 5 pieces the second wins, unless the third is the selected one.
        if (pieces == 0 || pieces < mostPieces || (pieces == mostPieces && !entry->getSelectStatus())) continue;
        largest = entry;
        mostPieces = pieces;
    }
    return largest;
}

// --- every frame ---

void RoomScrollLayer::update(float)
{
    // Up to 2 units within a frame still count as standing still, so a list that has almost
    // stopped accepts a tap.
    isMoving_ = std::abs(y() - lastPosition_) > 2;
    // Reports even the smallest change, unlike isMoving_, so that whatever is aligned with the
    // list does not lag behind.
    if (y() != lastPosition_ && onChangePosition_) onChangePosition_();
    lastPosition_ = y();
    // Runs without movement too, since a list just filled or sorted needs its views while it
    // stands still.
    updateItemView();
}

void RoomScrollLayer::updateItemView()
{
    // The screen's edges are converted into the list's own coordinates, where they compare
    // directly with an entry's y.
    const float low = toNode({0, -LoadMargin}).y, high = toNode({0, View::get().windowSize().height + LoadMargin}).y;
    // Entries stand in order, from the top downwards.
    const auto above = [](const RoomScrollItem* entry, float height) { return entry->y() >= height; };
    // y falls along entries_, so a binary search with greater finds the first entry at or below
    // high. For y 500, 400, 300, 200 with high 350 and low 250, the loop starts at 300 and stops
    // before 200.
    for (auto entry = std::ranges::lower_bound(entries_, high, std::greater{}, &RoomScrollItem::y);
         entry != entries_.end() && above(*entry, low); ++entry)
        if ((*entry)->loadView()) listenToTouches(*entry);
}
