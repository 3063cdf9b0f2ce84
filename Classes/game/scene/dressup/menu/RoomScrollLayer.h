#pragma once

#include "framework/lists/QzScrollLayer.h"

#include <functional>
#include <vector>

class ClothesSet;
class ItemBase;
class RoomScrollItem;
enum class RoomScrollType : int;

// How clothes are sorted: new ones always first, then owned ones, then these.
enum class ItemSortMethod : int { AsGiven = -1, ByStar = 1, Latest = 2 };

// A list of the wardrobe menu: an entry for each item, of which any number may be selected, but only one of each item
// type. Thousands of entries are fine, since only those near the screen have a view.
class RoomScrollLayer : public QzVScrollLayer {
public:
    static RoomScrollLayer* create(RoomScrollType scrollType);
    bool init(RoomScrollType scrollType);

    RoomScrollType scrollType() const { return scrollType_; }
    // Favourites and poses: nothing is lent there, and undoing passes over what is put on from them.
    bool isForTrying() const;

    // --- filling ---

    // Entries are clones of the template; without one the list stays empty. Default dress, top and bottom are left out.
    void setViewData(std::vector<ItemBase*> items, const RoomScrollItem* entryTemplate, const Rect& view,
                     ItemSortMethod order = ItemSortMethod::AsGiven);
    // The same entries in another order, shown from the first one on. The selection stays.
    void sortItems(ItemSortMethod order);
    // Room before the first and after the last entry. Short lists stay at the top.
    void setSpaces(float before, float after);
    // Hearts and locks follow what she does in dialogs over the list.
    void keepMarksTrue();
    // What the store suggests for a level and the player lacks.
    void setItemNeedBuy(int levelId);

    // What a touch on an entry does. A drag that begins there still moves the list.
    struct ItemEvents {
        std::function<bool(RoomScrollItem*, QzTouchEvent&)> began; // false: the entry doesn't want it
        std::function<void(RoomScrollItem*, QzTouchEvent&)> moved, ended;
    };
    void setItemTouchEvents(ItemEvents events) { events_ = std::move(events); }
    void setItemFavoriteClickEvent(const std::function<void(RoomScrollItem*, QzTouchEvent&)>& onClick);
    // Whenever the list stands somewhere else than in the last frame.
    void setOnChangePositionEvent(std::function<void()> callback) { onChangePosition_ = std::move(callback); }

    // --- entries ---

    const std::vector<RoomScrollItem*>& entries() const { return entries_; }
    float entriesLength() const;
    RoomScrollItem* getRoomItemByItemId(int itemId) const;
    // Puts the entry into view, with its predecessor above it.
    void scrollToItemById(int itemId);

    // From 1 on. Null for none.
    // Nothing in the game calls this.
    RoomScrollItem* getRoomItemByIndex(int index) const;

    // --- selection ---

    // Others of the same item type are no longer selected.
    void setSelectStatus(RoomScrollItem* entry, bool selected);
    void setSelectStatusById(int itemId, bool selected) { setSelectStatus(getRoomItemByItemId(itemId), selected); }
    // Exactly what the outfit wears: clothes, the skin, or a set as far as the player owns it.
    void setItemsStatusByClothes(const ClothesSet& outfit);
    // The one that was selected first, or null.
    RoomScrollItem* getSelectedItem() const { return selected_.empty() ? nullptr : selected_.front(); }

    void update(float elapsed) override;

    // Nothing in the game calls this.
    void clearAllSelectedStatus();

private:
    void updateItemView();
    void listenToTouches(RoomScrollItem* entry);
    RoomScrollItem* wornSet(const ClothesSet& outfit) const;

    RoomScrollType scrollType_{};
    std::vector<RoomScrollItem*> entries_, selected_; // children
    ItemEvents events_;
    std::function<void()> onChangePosition_;
    float lastPosition_ = 0;
    bool isMoving_ = false;
};
