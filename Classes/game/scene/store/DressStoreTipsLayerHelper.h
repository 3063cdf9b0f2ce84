#pragma once

#include "Classes/common/widgets/LayoutPart.h"

class DressItem;
class ItemBase;

// The panel that describes the selected good: what it is like on one page, its story on the other. It fills the nodes
// of shop/tips.part in its owner's layout, and must live as long as they do.
class DressStoreTipsLayerHelper {
public:
    // Begins empty, on its first page.
    void init(Node* layout);

    // Null empties it.
    void setItemView(const ItemBase* item);
    void updateItemCount(const ItemBase* item) const;
    // 0 while it is empty.
    int itemId() const { return itemId_; }

private:
    void showPage(bool isMain);
    void showTags(const DressItem* dress) const;
    void showParameters(const DressItem* dress) const;

    LayoutPart panel_;
    int itemId_ = 0;
    bool showsMainPage_ = true;
};
