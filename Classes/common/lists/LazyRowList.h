#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/menu/MenuItemBase.h"
#include "framework/lists/QzScrollLayer.h"

#include <functional>
#include <string_view>
#include <vector>

// A row that costs next to nothing until it comes near the screen. Then it copies a layer of a layout as its view and
// fills in the parts, which it knows by their names.
class LazyRow : public MenuItemBase {
public:
    // As large as the layer. False without one.
    bool init(QzLayer* model);
    // False when the view is there already.
    bool loadView();
    bool hasView() const { return view_; }

    // What the row shows: nothing before the view is there.
    LayoutPart parts() const { return LayoutPart(view_); }

protected:
    virtual void fillView() = 0;

    // A button, or the whole row. A drag that begins there still moves the list.
    void onPartTap(std::string_view name, std::function<void()> action) const;
    void onRowTap(std::function<void(const Touch&)> action);

private:
    Ref<QzLayer> model_;
    QzLayer* view_ = nullptr; // child
};

// Rows from the top downwards. Hundreds are fine: those in view have their views at once, their neighbours get them one
// in each frame.
class LazyRowList : public QzVScrollLayer {
public:
    bool init(const std::vector<LazyRow*>& rows, const Rect& view, float spacing = 0);

    // Null outside the list.
    template <class Row>
    Row* rowAt(int index) const
    {
        const QzScrollItem* item = getItem(index);
        return item ? dynamic_cast<Row*>(item->getContentNode()) : nullptr;
    }
    template <class Row>
    std::vector<Row*> rows() const
    {
        std::vector<Row*> all;
        for (int i = 0; i < getItemCount(); ++i)
            if (Row* row = rowAt<Row>(i)) all.push_back(row);
        return all;
    }

    // As near to the upper edge as the end of the list allows.
    void scrollToRow(int index);
    // Any number at once; the others close up.
    void removeRows(const std::function<bool(const LazyRow*)>& leaves);

    void update(float elapsed) override;
};
