/*
 * Lets list tests compare a whole sequence of calls with one string. The cells write into one
 * shared stream, in the order in which the list calls them, and takeNotes() hands the text over
 * and empties it. A test that scrolls from record 3 to 4 might read "+4 -3 ".
 */
#pragma once

#include "Classes/common/lists/CusNonstandardScroll.h"
#include "Classes/common/lists/CusScrollLayer.h"
#include "Classes/common/lists/CusTableScroll.h"
#include "gxlib/GXTableScroll.h"

#include <sstream>
#include <string>

// Cells for each kind of list that write down what the list asks of them: "+3" to show the content of record 3, "-3" to
// drop it.
namespace cells {

// An inline function has one static across all files that include it, so cells and tests share the
// same notes.
inline std::ostringstream& notes()
{
    static std::ostringstream all;
    return all;
}

inline std::string takeNotes()
{
    const std::string all = notes().str();
    notes().str("");
    return all;
}

class Table : public CusTableScrollItem {
public:
    Table* clone() override { return engine::create<Table>(nullptr, cellSize); }
    // A ">" marks content asked for with any load type other than Now.
    void onItemEnter(CusTableItemLoadType type) override
    {
        notes() << (type == CusTableItemLoadType::Now ? "+" : ">") << loadData.key << " ";
    }
    void onItemLeave() override { notes() << "-" << loadData.key << " "; }
    void draw(Renderer&, const Transform&, bool) override { ++drawn; }
    // Bricks are as high as their value says.
    void setLoadData(const CusTableLoadData& data) override
    {
        // A value of 0 or less keeps the height the cell was created with.
        CusTableScrollItem::setLoadData(data);
        if (data.value > 0) cellSize.height = static_cast<float>(data.value);
    }

    // Nothing here sets it back, so compare it with an earlier reading.
    static inline int drawn = 0;
};

class Line : public CusScrollLayerItem {
public:
    Line* clone() override { return engine::create<Line>(nullptr, cellSize); }
    void onItemEnter() override { notes() << "+" << loadData.key << " "; }
    void onItemLeave() override { notes() << "-" << loadData.key << " "; }
};

class Goods : public gxlib::GXTableScrollItem {
public:
    Goods* clone() override { return cloneAs<Goods>(); }
    void onClone() override {}
    // Noted apart from "+", so a cell that is reused can be told from a new one.
    void onLoad() override { notes() << "built "; }
    void loadItemData() override
    {
        GXTableScrollItem::loadItemData();
        notes() << "+" << data->id << " ";
    }
};

} // namespace cells
