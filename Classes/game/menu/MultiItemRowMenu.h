#pragma once

#include "Classes/game/menu/MenuItemBase.h"
#include "framework/lists/QzScrollLayer.h"

#include <algorithm>
#include <concepts>
#include <functional>
#include <span>
#include <vector>

// How entries stand in a row.
struct ScrollRowInfo {
    int perRowCount = 1;
    float itemSpace = 0;
    // Before the first entry and after the last one.
    float edgeSpace = 0;
};

// Entries side by side. A short last row is as wide as a full one.
class MenuItemRow : public QzLayer {
public:
    bool init(std::span<MenuItemBase* const> entries, const ScrollRowInfo& info);
};

// A vertical list with several entries in each row, addressed by one index for all of them.
template <std::derived_from<MenuItemBase> T>
class MultiItemRowMenu : public QzVScrollLayer {
public:
    bool init(const Rect& rect, const std::vector<T*>& entries, const ScrollRowInfo& info, float rowSpace,
              float startOffset)
    {
        entries_ = entries;
        const std::vector<MenuItemBase*> all(entries.begin(), entries.end());
        const auto perRow = static_cast<std::size_t>(std::max(info.perRowCount, 1));
        ObjectList<QzScrollItem> rows;
        for (std::size_t first = 0; first < all.size(); first += perRow) {
            const std::span row = std::span(all).subspan(first, std::min(perRow, all.size() - first));
            auto* layer = engine::create<MenuItemRow>(row, info);
            layer->setX(rect.x);
            rows.emplace_back(QzScrollItem::create(layer, layer->contentSize().width, layer->contentSize().height));
        }
        ListOptions options;
        options.effectOpacity = 180;
        options.effectColor = Gray;
        options.clickable = false;
        options.itemSpacing = rowSpace;
        options.startOffset = startOffset;
        initWithItems(std::move(rows), rect, options);
        return true;
    }

    int getMenuItemCount() const { return static_cast<int>(entries_.size()); }
    // Null for an index outside the menu.
    T* getMenuItemByIndex(int index) const
    {
        return index >= 0 && index < getMenuItemCount() ? entries_[static_cast<std::size_t>(index)] : nullptr;
    }
    void setMenuItemSelectStatusByIndex(int index, bool selected)
    {
        if (T* entry = getMenuItemByIndex(index)) entry->setSelectStatus(selected);
    }
    void setMenuItemClickEvent(const TouchCallback& onClick)
    {
        for (T* entry : entries_) {
            entry->noClickMoveEffect();
            entry->setTouchSwallowsTouches(false);
            entry->setCustomizeTouchRect({{}, entry->contentSize()}, true);
            entry->setOnClick(onClick);
        }
    }

    int getSelectedMenuIndex() const { return selectedMenuIndex_; }

    // Nothing in the game calls these.
    void setMenuItemLockStatusByIndex(int index, bool locked)
    {
        if (T* entry = getMenuItemByIndex(index)) entry->setLockStatus(locked);
    }
    // A negative index selects nothing.
    void setSelectMenuItem(int index)
    {
        if (index == selectedMenuIndex_) return;
        setMenuItemSelectStatusByIndex(selectedMenuIndex_, false);
        selectedMenuIndex_ = index;
        setMenuItemSelectStatusByIndex(index, true);
    }

private:
    std::vector<T*> entries_; // the rows hold them
    int selectedMenuIndex_ = -1;
};
