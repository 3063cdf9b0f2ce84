#pragma once

#include "framework/lists/ScrollEasing.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <utility>
#include <vector>

enum class QzScrollType : int { Vertical, Horizontal };

// A cell of a list. Lists clone one template for all their cells and fill them when they come near the view.
class QzListCell : public QzLayer {
public:
    // The content is what the cell shows, a part of a layout. Placing it in the cell is up to the kind of cell.
    bool init(QzBase* content, Size size);
    // Another cell of this class around a copy of the content.
    virtual QzListCell* clone() = 0;

    virtual void setIsSelected(bool on) { selected = on; }
    // Forgets what is shown, before the cell gets other data.
    virtual void removeLoadedData() {}

    QzBase* content = nullptr;
    Size cellSize;
    bool loaded = false; // kept by the kind of cell
    bool selected = false;
    int index = -1;

private:
    friend class QzCellList;
    Ref<Node> heldContent_;
    bool entered_ = false;
};

// Cells in rows that a finger drags through a window, with inertia. Let go beyond an end, the list eases back and rests
// exactly on it. Only cells in view are drawn. A vertical list has several cells in a row, a horizontal one is a single
// line. How cells get their data and when they are filled is up to the lists that derive from it.
class QzCellList : public QzLayer {
public:
    bool init(QzScrollType type, const Rect& view, QzListCell* cellTemplate, int perLine, bool swallowsTouches = true);

    const Rect& getViewRect() const { return view_; }
    // Another window; the list is at its start again.
    void setRect(const Rect& view);
    // The gap between rows, or between the cells of a horizontal list, that between the cells of a row, and the room
    // before the first one.
    virtual void setItemSpace(float rows, float columns, float start);
    // Off: the list can't be dragged; its cells still take taps.
    void setDragEnabled(bool on);

    // --- cells ---
    const ObjectList<QzListCell>& getItems() const { return items_; }
    int getItemCount() const { return static_cast<int>(items_.size()); }
    // Null for an index outside the list.
    QzListCell* getItem(int index) const;
    template <class Cell>
    Cell* getItem(int index) const
    {
        return dynamic_cast<Cell*>(getItem(index));
    }
    // At the end without an index.
    void addItem(QzListCell* cell, int index = -1);
    void removeItem(int index);
    // Leaves a gap until updateItemPos(). False for an index outside the list.
    bool deleteItem(int index);
    // The list is at its start again.
    void removeAllItems();
    void clear() { removeAllItems(); }

    int getRowByIndex(int index) const { return index / perLine_; }
    int getColByIndex(int index) const { return index % perLine_; }
    int getMaxRowCount() const { return (getItemCount() + perLine_ - 1) / perLine_; }
    std::vector<QzListCell*> getItemsByRow(int row) const;

    // -1 selects none; an index past the end changes nothing.
    void setSelectedByIndex(int index);
    int getSelectedIndex() const { return selected_ ? selected_->index : -1; }

    // Nothing in the game calls this.
    void sortItem(const std::function<bool(const QzListCell*, const QzListCell*)>& comesBefore);

    // --- positions ---
    // Puts all cells into their places, after sizes or spaces changed.
    virtual void updateItemPos();
    // Brings the row to the start of the view, or as near as the end of the list allows.
    void scrollToItemByIndex(int index);
    // Where the cell hangs now: its upper left corner, in a horizontal list the lower left one.
    Vec2 getItemPos(int index) const;
    // How far the cells have moved: up in a vertical list, to the left, below 0, in a horizontal one.
    float getOffset() const;
    bool isInScreen(const QzListCell* cell) const;
    bool isViewedLastItem() const { return scrolled_ >= farEnd(); }
    bool isOverSize() const { return scrolled_ < 0 || scrolled_ > farEnd(); }

    // Whether there are cells before and after those in view. The indicators are seen only then.
    bool isInTop() const { return scrolled_ > 0 && farEnd() > 0; }
    bool isInBotton() const { return scrolled_ < farEnd(); }
    Weak<Node> prevIndicator, nextIndicator;
    // After every move.
    std::function<void()> moveCallback;

protected:
    // --- what lists decide ---
    // Where cells stand while the list is at its start, and how much room all of them take.
    virtual Vec2 placeOf(int index) const;
    virtual float contentLength() const;
    // The finger went so far towards the end of the list.
    virtual void drag(float distance) = 0;
    // How far the list goes in the next frame towards a bound that is `gap` away.
    virtual float returnStep(float gap) const { return gap * 0.2f; }
    virtual void onScrolled() {}
    // The finger is off and the glide is over.
    virtual void onReleased() {}

    // Existing cells are used again, in their order; missing ones are cloned. The list is at its start and nothing is
    // selected.
    void refill(std::size_t count, const std::function<void(QzListCell*, std::size_t)>& setData);
    QzListCell* getTemplate() const { return template_; }
    // The first row that begins in view, -1 when none does near its start.
    int firstRow() const;
    // True when the cell hasn't been asked for its content since it came or left.
    static bool enter(QzListCell* cell) { return !std::exchange(cell->entered_, true); }
    static void leave(QzListCell* cell) { cell->entered_ = false; }
    // The nearest cell within reach that can be entered, and is now; null without one.
    QzListCell* enterNearest(int index, int reach);

    bool isHorizontal() const { return horizontal_; }
    int perLine() const { return perLine_; }
    float viewLength() const { return horizontal_ ? view_.width : view_.height; }
    float cellLength() const { return horizontal_ ? cellSize_.width : cellSize_.height; }
    // Cells that fill the view, a started one included.
    int cellsInView() const;
    float farEnd() const;
    // From the start of the list, forwards. Cells stand on whole units only.
    float scrolled() const { return scrolled_; }
    void scrollTo(float scrolled);

private:
    class Cells;
    // Forwards, as a finger moves the list.
    float along(const Touch& touch) const;
    // From the start of the view to that of the cell.
    float startOf(Vec2 place) const { return horizontal_ ? place.x : view_.height - place.y; }
    bool isNear(const Node* cell, float spare) const;
    bool touchBegan(const Touch& touch);
    void touchMoved(const Touch& touch);
    void touchEnded(const Touch& touch);
    void startMoving();
    void nextFrame();
    void endGesture();
    void insert(QzListCell* cell, std::size_t index);

    bool horizontal_ = false;
    Rect view_;
    Ref<QzLayer> cells_; // moves as a whole
    ObjectList<QzListCell> items_;
    Ref<QzListCell> template_;
    Size cellSize_;
    QzListCell* selected_ = nullptr;
    int perLine_ = 1;
    float rowSpace_ = 0, columnSpace_ = 0, startSpace_ = 0;
    float scrolled_ = 0;
    float lastTouch_ = 0;
    bool held_ = false; // by a finger
    ScrollEasing easing_;
    Ref<TouchListener> touches_;
};
