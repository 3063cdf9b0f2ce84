/*
 * Moves fingers over several kinds of scrolling lists and reads back offsets, cell positions and
 * the notes that the test cells write as they are filled, built or let go. Vertical offsets start
 * at 0 with the first cell at the top and grow as the finger pulls up; horizontal ones run from 0
 * into the negative. takeNotes() returns the notes gathered so far and empties them, so a test
 * calls it once for its effect before the step it wants to compare. Offsets change only as frames
 * pass, which is why pulls and waits come before the checks.
 */
#include "engine/core/Touch.h"
#include "tests/support/Player.h"
#include "tests/widgets/Cells.h"

#include <gtest/gtest.h>

using namespace cells;
using gxlib::GXItemData;
using gxlib::GXTableScroll;

namespace {

constexpr Size CellSize{100, 100};
// With the list at (100, 100) this view covers x 100 to 400 and y 100 to 500 of the screen. Four
// cells of 100 fit in its height and three in its width, and the tap points and expected offsets
// below rest on that.
const Rect View{0, 0, 300, 400};

std::vector<CusLoadData> records(int count)
{
    std::vector<CusLoadData> all;
    for (int i = 0; i < count; ++i) all.push_back({.key = i});
    return all;
}

std::vector<GXItemData*> goods(int count)
{
    std::vector<GXItemData*> all;
    for (int i = 0; i < count; ++i) all.push_back(GXItemData::create(i));
    return all;
}

Goods* goodsTemplate()
{
    auto* content = create<QzLayer>();
    content->setContentSize(CellSize);
    return create<Goods>(content);
}

class Lists : public testing::Test {
protected:
    // Lists stand at the lower left of the screen, 100 units off its edges.
    template <class List>
    List* show(List* list)
    {
        list->setPosition(100, 100);
        player.scene()->addChild(list);
        return list;
    }
    template <class Cell = Table>
    static Cell* cell()
    {
        return create<Cell>(nullptr, CellSize);
    }
    CusTableScroll* table(int count, int perLine = 1, QzScrollType type = QzScrollType::Vertical)
    {
        auto* list = show(CusTableScroll::create(type, View, cell(), perLine));
        list->setItems(records(count), -1);
        // Throws away what filling the list has noted, so that a test sees only its own steps.
        takeNotes();
        return list;
    }

    // Puts a finger down in the middle and moves it in small steps; it rests there until lift().
    void pull(Vec2 by, int steps = 20)
    {
        // The middle of the view: halfway between 100 and 400 across, and between 100 and 500
        // upwards.
        point = {250, 300};
        Input::get().touchBegan(0, point);
        for (int i = 0; i < steps; ++i) {
            point = point + by * (1.f / static_cast<float>(steps));
            Input::get().touchMoved(0, point);
            player.step();
        }
        // The finger rests before it can be lifted, so no speed is left and the list doesn't glide
        // on. Exact offsets after pullAndRest() depend on this.
        player.wait(0.2);
    }
    void lift() { Input::get().touchEnded(0, point); }
    void pullAndRest(Vec2 by)
    {
        pull(by);
        lift();
        // Long enough for a list pulled past its end to come back before the offset is read.
        player.wait(3);
    }

    // The notes live outside the fixture, so those of an earlier test have to go first.
    Lists() { takeNotes(); }

    Player player;
    Vec2 point;
};

} // namespace

TEST_F(Lists, RestExactlyOnTheirBounds)
{
    struct {
        const char* name;
        // The kinds differ in how they are created and filled; returning the common base lets one
        // loop check them all.
        std::function<QzCellList*(QzScrollType, int)> create;
    } kinds[] = {
        {"table",
         [&](QzScrollType type, int count) -> QzCellList* {
             auto* list = CusTableScroll::create(type, View, cell());
             list->setItems(records(count), -1);
             return list;
         }},
        {"bricks",
         [&](QzScrollType type, int count) -> QzCellList* {
             auto* list = CusNonstandardScroll::create(type, View, cell());
             list->setItems(records(count), -1);
             return list;
         }},
        {"line",
         [&](QzScrollType type, int count) -> QzCellList* {
             auto* list = CusScrollLayer::create(type, View, cell<Line>(), true);
             list->setItems(records(count));
             return list;
         }},
        {"goods",
         [&](QzScrollType type, int count) -> QzCellList* {
             auto* list = GXTableScroll::create(type, View, goodsTemplate());
             list->setItems(goods(count), -1);
             return list;
         }},
    };
    for (const auto& kind : kinds) {
        for (const int count : {0, 2, 12}) {
            SCOPED_TRACE(std::string(kind.name) + " of " + std::to_string(count));
            const auto length = static_cast<float>(count) * 100;

            QzCellList* column = show(kind.create(QzScrollType::Vertical, count));
            pullAndRest({0, 60});
            pullAndRest({0, 3000});
            // Twelve cells are 1200 long and the view 400, so the last offset is 800; none or two
            // cells fit in the view and must stay at 0. Across, the view is 300 wide and twelve
            // cells end at 300 - 1200 = -900.
            EXPECT_EQ(column->getOffset(), std::max(length - 400, 0.f));
            EXPECT_TRUE(column->isViewedLastItem());
            pullAndRest({0, -3000});
            EXPECT_EQ(column->getOffset(), 0);
            // Both lists stand in the same place, so the first has to leave before the next one is
            // pulled.
            column->removeFromParent();

            QzCellList* line = show(kind.create(QzScrollType::Horizontal, count));
            pullAndRest({-3000, 0});
            EXPECT_EQ(line->getOffset(), std::min(300 - length, 0.f));
            pullAndRest({3000, 0});
            EXPECT_EQ(line->getOffset(), 0);
            line->removeFromParent();
        }
    }
}

TEST_F(Lists, GlideOnAfterAFastFinger)
{
    CusTableScroll* list = table(100);
    const auto fling = [&] {
        point = {250, 200};
        Input::get().touchBegan(0, point);
        for (int i = 0; i < 6; ++i) {
            player.step();
            // Six moves of 30, one in each frame, and the lift follows the last at once. Without a
            // rest the finger still has speed, unlike in pull().
            Input::get().touchMoved(0, point = point + Vec2{0, 30});
        }
        lift();
    };
    fling();
    const float left = list->getOffset();
    player.wait(2);
    // The glide alone must carry the list between 60 and 135 units beyond where the finger left
    // it.
    EXPECT_GT(list->getOffset(), left + 60);
    EXPECT_LT(list->getOffset(), left + 135);

    // A finger anywhere stops it.
    fling();
    player.step(2);
    Input::get().touchBegan(1, {700, 1300});
    const float stopped = list->getOffset();
    player.wait(1);
    EXPECT_EQ(list->getOffset(), stopped);
    Input::get().touchEnded(1, {700, 1300});
}

TEST_F(Lists, OfGoodsResistBeyondTheirEnds)
{
    auto* list = show(GXTableScroll::create(QzScrollType::Vertical, View, goodsTemplate()));
    list->setItems(goods(10), -1); // 600 more than the view
    pull({0, 9}, 1);
    // The list doesn't follow the finger one to one: 9 units of finger give 6 of offset.
    EXPECT_EQ(list->getOffset(), 6);
    lift();

    // 500 moves of 10 go far past the end at 600, yet the list gives way by less than 100.
    pull({0, 5000}, 500);
    EXPECT_GT(list->getOffset(), 650);
    EXPECT_LT(list->getOffset(), 700);
    lift();

    // A fifth of the way in each frame, the last bit at once.
    player.wait(2);
    pull({0, 100}, 1);
    const float released = list->getOffset();
    lift();
    float expected = released;
    // From 632, for example, the step is 6.4 and 625.6 is cut to 625. Once less than 5 units
    // remain the step falls below 1 and the list jumps to 600. The offsets are whole numbers after
    // each step, so they can be compared exactly.
    while (expected != 600) {
        player.step();
        const float step = (expected - 600) * 0.2f;
        expected = step < 1 ? 600 : std::trunc(expected - step);
        ASSERT_EQ(list->getOffset(), expected);
    }
}

TEST_F(Lists, AskForWhatComesNear)
{
    // Twice the view on both sides; then row by row.
    auto* table = show(CusTableScroll::create(QzScrollType::Vertical, View, cell(), 2));
    table->setItems(records(60), -1);
    // Eighteen cells are nine rows of two, while the view shows only four rows.
    EXPECT_EQ(takeNotes(), "+0 +1 +2 +3 +4 +5 +6 +7 +8 +9 +10 +11 +12 +13 +14 +15 +16 +17 ");
    pull({0, 95});
    EXPECT_EQ(takeNotes(), ">18 >19 ");
    lift();
    table->scrollToItemByIndex(40);
    takeNotes();
    pull({0, 95});
    // Cell 40 begins row 20. Almost one row further, the row of 58 and 59 comes in at one end and
    // the row of 26 and 27 goes at the other.
    EXPECT_EQ(takeNotes(), ">58 >59 -26 -27 ");
    lift();
    table->removeFromParent();

    // One in each frame, from the first one in view.
    auto* line = show(CusScrollLayer::create(QzScrollType::Vertical, {0, 0, 300, 300}, cell<Line>(), true));
    line->setItems(records(20));
    line->setScrollToPosByIndex(7);
    EXPECT_EQ(line->getOffset(), 700);
    takeNotes();
    player.step();
    EXPECT_EQ(takeNotes(), "+7 ");
    player.step(10);
    // Starting from 7 the cells are taken in turns before and after it, so the nearest come first.
    // Ten frames pass but only six notes appear: beyond 4 and 10 nothing is near enough.
    EXPECT_EQ(takeNotes(), "+6 +8 +5 +9 +4 +10 ");
    line->clear(); // while others would still wait
    player.step(3);
    line->removeFromParent();

    auto* store = show(GXTableScroll::create(QzScrollType::Vertical, View, goodsTemplate(), 2));
    store->setItems(goods(5), 2);
    EXPECT_EQ(takeNotes(), "");
    player.step(2);
    // The second argument of setItems() names the cell to begin with; then the neighbours follow
    // in turns, one in each frame. Nothing is built during setItems() itself.
    EXPECT_EQ(takeNotes(), "built +2 built +1 ");
    store->removeItem(3); // it waited
    player.step(5);
    // The order would have been 2, 1, 3, 0, 4. With 3 gone, 4 moves up into its place and so comes
    // before 0.
    EXPECT_EQ(takeNotes(), "built +4 built +0 ");
    // Cells are used again and not built twice.
    store->setItems(goods(3), -1);
    player.step(5);
    EXPECT_EQ(takeNotes(), "+0 +1 +2 ");
}

TEST_F(Lists, CostNothingOutOfView)
{
    player.setDrawing(true);
    table(5000);
    // The counter is static, so it is cleared after the list has been made and counts just the
    // next frame.
    Table::drawn = 0;
    player.step();
    EXPECT_GE(Table::drawn, 4);
    // Four rows fill the view; two more allow for cells that touch its edges.
    EXPECT_LE(Table::drawn, 6);
}

TEST_F(Lists, TakeTapsOnlyWhereTheyAreSeen)
{
    CusTableScroll* list = table(10);
    std::vector<int> taps;
    for (const Ref<QzListCell>& cell : list->getItems()) {
        cell->setTouchSwallowsTouches(false);
        cell->setCustomizeTouchRect({{}, CellSize}, true);
        // Captures the plain pointer by value, because the loop's reference is gone when a tap
        // arrives.
        cell->setOnClick([&, cell = cell.get()](Node*, QzTouchEvent&) { taps.push_back(cell->index); });
    }
    player.tap(Vec2{150, 450});
    player.tap(Vec2{150, 50}); // cell 4 hangs here, below the view
    list->scrollToItemByIndex(5);
    player.wait(0.5);
    // With the list at offset 500, cell 5 now covers y 400 to 500, where cell 0 was before.
    player.tap(Vec2{150, 450});
    player.tap(Vec2{150, 550}); // and 4 now here, above it
    EXPECT_EQ(taps, (std::vector{0, 5}));

    // A drag is no tap, and a hidden list can't be dragged.
    pullAndRest({0, 40});
    list->setVisible(false);
    const float offset = list->getOffset();
    pullAndRest({0, -100});
    EXPECT_EQ(list->getOffset(), offset);
    EXPECT_EQ(taps.size(), 2u);
}

TEST_F(Lists, AskForMoreAtTheirEnd)
{
    CusTableScroll* list = table(10);
    int asked = 0;
    list->endReachedCallback = [&] {
        ++asked;
        list->insertItem({.key = 10});
    };
    pullAndRest({0, 640});
    // The list ends at 600, and a pull 40 beyond that isn't enough to ask for more; the next one,
    // 80 beyond, is.
    EXPECT_EQ(asked, 0);
    pullAndRest({0, 80});
    EXPECT_EQ(asked, 1);
    // The eleventh cell moves the end from 600 to 700, so the list stays where the finger left it
    // and doesn't spring back.
    EXPECT_EQ(list->getOffset(), 680); // the new cell is within reach
    pullAndRest({0, 10});
    EXPECT_EQ(asked, 1);
}

TEST_F(Lists, CloseTheGapThatRemovedCellsLeave)
{
    CusTableScroll* list = table(10);
    list->scrollToItemByIndex(9);
    // Cell 9 begins at 900, but the list can't go further than 1000 - 400 = 600.
    EXPECT_EQ(list->getOffset(), 600);
    list->removeItem(9);
    player.wait(1);
    EXPECT_EQ(list->getOffset(), 500);

    pullAndRest({0, 10});
    list->removeItem(8);
    player.wait(1);
    EXPECT_EQ(list->getOffset(), 400) << "also after a finger has moved the list";

    list->removeAllItems();
    for (int i = 0; i < 9; ++i) list->insertItem({.key = i});
    // Positions name a cell's upper left corner, so the first one stands at the view's height. An
    // emptied list starts from there again.
    EXPECT_EQ(list->getItemPos(0), (Vec2{0, 400}));
}

TEST_F(Lists, KeepTheSelectedCell)
{
    CusTableScroll* list = table(5);
    list->setSelectedByIndex(3);
    QzListCell* chosen = list->getItem(3);
    list->insertItem({.key = 9}, 0);
    // The selection belongs to the cell and not to its index. The new cell pushes it from 3 to 4,
    // and sorting to the keys 9, 4, 3, 2, 1, 0 brings it to 2.
    EXPECT_EQ(list->getSelectedIndex(), 4);
    list->sortItem([](const QzListCell* one, const QzListCell* other) {
        return static_cast<const Table*>(one)->loadData.key > static_cast<const Table*>(other)->loadData.key;
    });
    EXPECT_EQ(list->getSelectedIndex(), 2);
    // An index out of range changes nothing, so the earlier choice stays.
    list->setSelectedByIndex(99);
    EXPECT_TRUE(chosen->selected);
    list->setSelectedByIndex(0);
    EXPECT_FALSE(chosen->selected);
    list->removeItem(0);
    // Removing the selected cell leaves no selection; it doesn't pass to the cell that moves up.
    EXPECT_EQ(list->getSelectedIndex(), -1);
    EXPECT_EQ(list->getItemPos(1), (Vec2{0, 300}));
}

TEST_F(Lists, BeginAnewWithOtherContents)
{
    auto* list = show(GXTableScroll::create(QzScrollType::Vertical, View, goodsTemplate(), 1));
    list->setItems(goods(9), -1);
    player.step(10);
    list->scrollToItemByIndex(5);
    takeNotes();
    list->setItems(goods(9), -1);
    EXPECT_EQ(list->getOffset(), 0);
    EXPECT_FALSE(list->getItem(5)->loaded);
    player.step(10);
    // Loading starts over from the first cell, and no note says "built", since the cells of the
    // first round are used again.
    EXPECT_EQ(takeNotes(), "+0 +1 +2 +3 +4 +5 +6 +7 +8 ");
}

TEST_F(Lists, StackBricksUnderTheShortestColumn)
{
    auto* wall = show(CusNonstandardScroll::create(QzScrollType::Vertical, {0, 0, 300, 600}, cell(), 2));
    wall->setItemSpace(5, 10, 10);
    std::vector<CusLoadData> bricks = records(5);
    for (int i = 0; const int height : {200, 100, 150, 120, 400}) bricks[static_cast<std::size_t>(i++)].value = height;
    bricks.push_back({.key = 5, .value = 10});
    wall->setItems(bricks, -1);
    // The columns begin at 10 and at 10 + 100 + 10 = 120, and bricks in a column are 5 apart.
    // Brick 2 goes under the shorter brick 1, at 600 - 100 - 5 = 495; brick 3 under brick 0, at
    // 600 - 200 - 5 = 395.
    const Vec2 places[] = {{10, 600}, {120, 600}, {120, 495}, {10, 395}, {120, 340}, {10, 270}};
    for (int i = 0; const Vec2 place : places) EXPECT_EQ(wall->getItemPos(i++), place) << i;
    EXPECT_EQ(takeNotes(), ">0 >1 >2 >3 >4 >5 ");
    // The longer column can be read to its end, although the last cell hangs higher.
    pullAndRest({0, 300});
    // Brick 4 reaches down to 340 - 400 = -60, and the gap of 5 beneath it counts as well. Brick 5
    // ends at 260, so going by the last cell would leave nothing to scroll.
    EXPECT_EQ(wall->getOffset(), 65);
}
