#pragma once

#include "Classes/common/scene/CusLoadData.h"
#include "framework/lists/QzCellList.h"

#include <functional>
#include <vector>

using CusTableScrollType = QzScrollType;

// Moving: the list is on the move, so the cell builds its content in the next frame.
enum class CusTableItemLoadType : int { Now, Moving };

class CusTableScrollItem : public QzListCell {
public:
    CusTableScrollItem* clone() override = 0;
    virtual void setLoadData(const CusTableLoadData& data) { loadData = data; }
    // The cell comes near the view: it shows its content unless it is loaded. When it is far again, it may drop it.
    virtual void onItemEnter(CusTableItemLoadType type) = 0;
    virtual void onItemLeave() {}
    // Builds the content; the cell calls it itself.
    virtual void loadItemData() {}

    CusTableLoadData loadData;
};

// Cells of one size in rows, filled when they come near the view.
class CusTableScroll : public QzCellList {
public:
    static CusTableScroll* create(CusTableScrollType type, const Rect& view, CusTableScrollItem* cellTemplate,
                                  int perLine = 1);

    // -1 selects none. The list is at its start.
    virtual void setItems(const std::vector<CusTableLoadData>& records, int selected);
    // At the end without an index.
    CusTableScrollItem* insertItem(const CusTableLoadData& record, int index = -1);
    // Asks the cells around this one for their content.
    virtual void loadDefItems(int index);

    // Once for each time that the list is pulled more than 50 units past its end and let go.
    std::function<void()> endReachedCallback;

protected:
    void drag(float distance) override;
    void onScrolled() override;
    void onReleased() override;
    void askForContent(const std::vector<QzListCell*>& cells, CusTableItemLoadType type);

private:
    void loadAround(int row, CusTableItemLoadType type);
    // Rows that are kept loaded on both sides.
    int window() const { return 2 * cellsInView(); }

    int activeRow_ = 0;
};
