#pragma once

#include "Classes/common/lists/CusTableScroll.h"

// Cells of different sizes, like bricks in a wall: each goes into the column that is shortest so far. A cell is asked
// for its content when it comes into view, and is told when it is more than the length of the view away.
class CusNonstandardScroll : public CusTableScroll {
public:
    static CusNonstandardScroll* create(CusTableScrollType type, const Rect& view, CusTableScrollItem* cellTemplate,
                                        int columns = 1);
    bool init(CusTableScrollType type, const Rect& view, CusTableScrollItem* cellTemplate, int columns);

    // For the next layout.
    void setColumns(int columns) { columns_ = columns; }
    // Below each cell, between columns, and left of the first column. In a horizontal list between lanes and behind
    // each cell.
    void setItemSpace(float first, float second, float third) override;
    void updateItemPos() override;
    void loadDefItems(int index) override;

protected:
    Vec2 placeOf(int index) const override { return places_[static_cast<std::size_t>(index)]; }
    float contentLength() const override;
    void onScrolled() override;

private:
    bool isFar(const QzListCell* cell) const;
    std::size_t laneFor(const Size& cell) const;

    int columns_ = 1;
    float firstSpace_ = 0, secondSpace_ = 0, thirdSpace_ = 0;
    std::vector<float> lanes_; // how long each is
    std::vector<Vec2> places_;
};
