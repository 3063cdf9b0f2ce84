#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "framework/lists/QzCellList.h"

#include <functional>
#include <vector>

class ItemBase;

// An entry of a grid: a copy of a layer of the layout, which shows one item after another.
class ItemGridEntry : public QzListCell {
public:
    using ItemTap = std::function<void(int itemId)>;

    bool init(QzLayer* design, ItemTap onTap);
    // Null hides the entry.
    void setItem(const ItemBase* item);
    int itemId() const { return itemId_; }

protected:
    virtual void show(const ItemBase& item) = 0;
    // For the entry and its buttons: what is scrolled out of sight takes no touches.
    void keepTouchesInView(QzBase* node);

    QzLayer* design_ = nullptr; // held as the cell's content
    ItemTap onTap_;
    LayoutPart face_;

private:
    int itemId_ = 0;
};

// Items in rows. However many there are, it has only the entries that fill its view and one more row: a row that leaves
// at one end comes back at the other, with other items.
class ItemGrid : public QzCellList {
public:
    // It fills a node of a layout, and becomes its child.
    bool init(Node* area, ItemGridEntry* entryTemplate, int columns);

    // With the row of that item at the start of the view, or from the beginning.
    void setItems(std::vector<int> itemIds, int firstItemId = 0);
    const std::vector<int>& itemIds() const { return itemIds_; }
    // The items' counts have changed.
    void refresh();

private:
    float contentLength() const override;
    void drag(float distance) override { scrollTo(scrolled() + distance); }
    void onScrolled() override;
    void fillEntries(bool all);

    std::vector<int> itemIds_;
    int fills_ = 0; // since icons were last let go
};
