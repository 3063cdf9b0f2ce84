#pragma once

#include "Classes/common/widgets/CusTomRichText.h"

#include <functional>
#include <string>
#include <vector>

class QzScrollLayer;

// Lists and texts that scroll inside a node of a layout. Each takes the place of the one that the node had before. Its
// arrow, if it has one, bobs while there is more below.
//
// Which list is for what:
//
//     putCells              equal cells, copies of a layer, all made at once: most dialogs and pages
//     QzScrollLayer         rows of any kind and size, all made at once
//     PagedList             pages side by side, with dots
//     LazyRowList           hundreds of rows, one below the other
//     CusTableScroll        hundreds of equal cells, filled when they come near the view
//     CusNonstandardScroll  the same for cells of different sizes, like bricks in a wall
//     CusScrollLayer        equal cells in a single line, filled one in each frame
//     GXTableScroll         a grid whose cells are all filled, one in each frame: the store's shelves

// For a list of a page's own: the arrow goes when no more than `slack` of it is still to come.
void pointOnwards(QzScrollLayer* list, Node* arrow, float slack);

struct CellGrid {
    Node* area = nullptr;
    QzLayer* pattern = nullptr; // of a cell; it is hidden
    Node* arrow = nullptr;
    int columns = 1; // they stand in the middle of the area, and a last row that isn't full begins at the left
    float columnGap = 0, rowGap = 0;
    float topGap = 0;
};
struct Cells {
    QzScrollLayer* list = nullptr;
    std::vector<QzLayer*> cells;
};
// So many copies of the pattern, to be filled in.
Cells putCells(const CellGrid& grid, std::size_t count);
// The same in one row that scrolls sideways. Cells that all fit stand still, in the middle.
Cells putCellsSideways(const CellGrid& grid, std::size_t count);
// A cell, or a node of one, takes taps and leaves drags to its list. What is scrolled out of sight takes none.
void onCellTap(QzBase* cell, std::function<void()> action);
// The same for a button in a cell, which darkens while it is pressed.
void onCellButton(QzSprite* button, std::function<void()> action);

// Anything that is as wide as the area.
QzScrollLayer* putScrolling(Node* area, Node* content, Node* arrow);

// Rich text in the style of its placeholder and as wide, hanging from its upper edge.
CusTomRichText* putRichText(QzLayer* place, const std::string& markup, RichTextAlign align = RichTextAlign::Center);
// The same, and it scrolls inside the placeholder.
QzScrollLayer* putScrollingText(QzLayer* place, const std::string& markup, Node* arrow,
                                RichTextAlign align = RichTextAlign::Left);
