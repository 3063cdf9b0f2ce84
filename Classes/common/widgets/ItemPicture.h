#pragma once

#include "framework/nodes/QzLayer.h"

class ItemBase;

// The large picture of one item, fitted into a box: clothes as they are worn, hair on a head, a recipe as the grey
// sketch of its piece. Pictures that aren't on the device are fetched first; until then the box is empty.
//
//     ItemPicture::on(need<Node>("tips_model"))->show(item);
class ItemPicture : public QzLayer {
public:
    // The one that stands in the place of this node of a layout, and is as large. Made at the first call.
    static ItemPicture* on(Node* placeholder);
    bool init(Size box);

    // Null, or an unknown id, empties the box.
    void show(const ItemBase* item);
    void show(int itemId);
    // Another picture than that of an item.
    void showFile(const std::string& file);
    // 0 while it shows none.
    int itemId() const { return itemId_; }

private:
    void clear();
    void drawItem(const ItemBase& item);
    void drawHair(int itemId);

    int itemId_ = 0;
};
