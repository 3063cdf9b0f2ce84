#pragma once

#include "Classes/common/lists/CusScrollLayer.h"

#include <functional>
#include <vector>

class Screen;

// One item of a studio's grid: a copy of the layout's "item_entry_layer" with icon, name and event badge. Its other
// marks are the studio's.
class GoodsItem : public QzLayer {
public:
    bool init(QzLayer* pattern, int itemId);

    int itemId() const { return itemId_; }
    void setSelectStatus(bool selected);
    // One that the player lacks has a paler frame, and its button "item_get".
    void setLockStatus(bool locked);
    void showMark(std::string_view name, bool visible);
    bool isOnGetButton(Vec2 world) const;
    void bounce();

private:
    int itemId_ = 0;
};

// The grid of all four studios, four items in a row, in the layout's "item_scroll_rect". Only rows near the view have
// cells, so a cell knows nothing of its own: its studio marks it when it is built, and again at refreshItems().
class GoodsItemPanel : public CusScrollLayer {
public:
    struct Handlers {
        std::function<void(GoodsItem&)> mark;
        std::function<void(GoodsItem&, bool isOnGetButton)> onClick;
    };
    bool init(Screen* screen, Handlers handlers);

    // The list is at its start, and nothing is selected.
    void setGoods(std::vector<int> itemIds);
    const std::vector<int>& goods() const { return goods_; }
    bool has(int itemId) const { return indexOf(itemId) >= 0; }
    // Built now, if it isn't yet. Null for an item that isn't listed.
    GoodsItem* getGoodsItemById(int itemId);
    // Those that exist.
    std::vector<GoodsItem*> getAllItems() const;
    void refreshItems();

    // One that isn't listed selects none.
    void setSelectItem(int itemId);
    int selectedId() const { return selectedId_; }
    // Its row comes as near to the top as it can.
    void scrollToItem(int itemId);
    // The rows in view appear one after the other.
    void playEnterAni();

private:
    class Row;
    int indexOf(int itemId) const;
    void fill(Row& row);

    QzLayer* pattern_ = nullptr; // of the layout, which outlives the grid
    Handlers handlers_;
    std::vector<int> goods_;
    int selectedId_ = 0;
};
