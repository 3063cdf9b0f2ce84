/*
 * Checks where a scrolling list stands, what it reports and which entries it shows or draws. The
 * fixture builds a list of equal entries and puts it on the stage; a test then moves it with a
 * simulated finger or by direct calls, lets the stage's time run on and compares. Clicks and page
 * changes are collected as notes, which reading empties, while halts go to a counter. In the
 * fixture's lists an entry is 100 units long, and the view reaches from 100 to 400.
 */
#include "engine/graphics/Renderer.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzTrackBar.h"
#include "tests/framework/Stage.h"
#include "tests/support/Canvas.h"

using testing::ElementsAre;

namespace {

class ScrollLayers : public Stage {
protected:
    // Entries of 100 units in a view of 300.
    QzScrollLayer* list(int count, bool horizontal = true, QzScrollLayer::ListOptions options = {}, bool pages = false)
    {
        ObjectList<QzScrollItem> items;
        for (int i = 0; i < count; ++i) {
            QzSprite* entry = square({});
            entry->removeFromParent();
            if (!horizontal) entry->setX(100);
            entry->setName(std::to_string(i));
            entry->setY(horizontal ? 100 : 0);
            items.emplace_back(QzScrollItem::create(entry, 100, 100));
        }
        QzScrollLayer* layer = QzScrollLayer::create(horizontal);
        // The page mode is set before the entries are handed over, and the callbacks before the
        // list comes on stage, so that the halt reported on coming there is counted, too.
        layer->isPageMode = pages;
        layer->initWithItems(std::move(items), {100, 100, 300, 300}, options);
        layer->setOnItemClick([this](Node* node, QzTouchEvent&) { notes.push_back(node->name()); });
        layer->setOnScrollStoped([this](QzScrollLayer*) { ++stops; });
        player.scene()->addChild(layer);
        return layer;
    }
    float place(const QzScrollLayer* layer) const { return layer->isHScrollbox() ? layer->x() : layer->y(); }

    int stops = 0;
};

TEST_F(ScrollLayers, EntriesStandInARowAndTakeTaps)
{
    QzScrollLayer* layer = list(10, true, {.itemSpacing = 10, .startOffset = 20});
    EXPECT_EQ(stops, 1) << "the first page is shown when it comes on stage";
    EXPECT_EQ(layer->getItem(2)->getContentNode()->x(), 100 + 20 + 220);
    // Entry 0 covers 120 to 220 and entry 2 covers 340 to 440. Entry 3 begins at 450, but the view
    // ends at 400, so the last tap reaches nothing.
    player.tap(Vec2{130, 150});
    player.tap(Vec2{380, 150});
    player.tap(Vec2{450, 150}); // beside the view
    EXPECT_THAT(taken(), ElementsAre("0", "2"));
    layer->setPosition(-330, 0);
    player.tap(Vec2{130, 150});
    EXPECT_THAT(taken(), ElementsAre("3"));
    player.drag(Vec2{380, 150}, {350, 150});
    EXPECT_THAT(taken(), ElementsAre()) << "a drag is no tap";
}

// Five entries leave 500 - 300 = 200 units to scroll. The drag goes the other way from the resting
// place at 0, to the right in a row and towards smaller y in a column, hence the axis and the
// sign.
TEST_F(ScrollLayers, ResistBeyondTheirEndsAndComeBack)
{
    for (const bool horizontal : {true, false}) {
        QzScrollLayer* layer = list(5, horizontal);
        const Vec2 axis = horizontal ? Vec2{1, 0} : Vec2{0, -1};
        const float sign = horizontal ? 1 : -1;
        const Vec2 start{250, 250};
        press(start);
        slide(start + axis * 50);
        EXPECT_EQ(place(layer) * sign, 50) << "the step that leaves the range is whole";
        // Outside the range a step counts half: 10 more units of the finger add 5 to the 50.
        slide(start + axis * 60);
        EXPECT_EQ(place(layer) * sign, 55) << "half as fast";
        // After a second's rest the lift is too slow for a fling, and what is left is the way back
        // to 0.
        Clock::advance(1);
        lift(start + axis * 60);
        player.wait(0.3);
        EXPECT_EQ(place(layer), 0);
        layer->removeFromParent();
    }
}

TEST_F(ScrollLayers, CanBeFlung)
{
    QzScrollLayer* layer = list(20);
    // The range is 300 - 20 * 100 = -1700 to 0. The distance and the time are the finger's, and
    // from is where the list stands when it is let go. The quick one runs on by 160 units. Those
    // that overrun the range go 50 past its end and then return.
    const struct {
        const char* what;
        float from, distance;
        int64_t milliseconds;
        float furthest, rest; // on the way, and in the end
    } cases[] = {
        {"quick", -500, -40, 50, -660, -660},
        {"slow, but still a fling", -500, -80, 250, -500, -500},
        {"too slow", -500, -80, 300, -500, -500},
        {"too short", -500, -30, 50, -500, -500},
        {"beyond the end", -1600, -100, 20, -1750, -1700},
        {"back beyond the start", -100, 100, 20, 50, 0},
    };
    for (const auto& one : cases) {
        layer->setPosition(one.from, 0);
        stops = 0;
        layer->updateScrollPosition(one.distance, one.milliseconds);
        float furthest = one.from;
        // Going frame by frame catches the furthest point, which can't be told from the final
        // position once the list has sprung back.
        for (int frame = 0; frame < 36; ++frame) {
            player.step();
            if (std::abs(layer->x() - one.from) > std::abs(furthest - one.from)) furthest = layer->x();
        }
        EXPECT_NEAR(furthest, one.furthest, 3) << one.what;
        EXPECT_EQ(layer->x(), one.rest) << one.what;
        EXPECT_EQ(stops, 1) << one.what;
    }
    // With a hard range there is nothing beyond the end.
    layer->setLimitScroll(true, 0, 0);
    layer->setPosition(-1600, 0);
    layer->updateScrollPosition(-100, 20);
    player.wait(0.15);
    EXPECT_GE(layer->x(), -1700);
    press({200, 200});
    EXPECT_EQ(layer->actionByTag(QzScrollLayer::ScrollActionTag), nullptr) << "a finger holds it";
    slide({100, 200});
    slide({-900, 200});
    EXPECT_EQ(layer->x(), -1700);
    lift({-900, 200});
}

TEST_F(ScrollLayers, FlipTheirPages)
{
    for (const bool horizontal : {true, false}) {
        QzScrollLayer* layer = list(9, horizontal, {}, true);
        TextureCache::get().add(Canvas::image("rr"), "dot.png");
        const engine::Ref<QzTrackBar> bar = QzTrackBar::create();
        bar->setSpriteFile("dot.png", "dot.png", 1, 0);
        layer->setPageChangedTrackbar(bar);
        EXPECT_EQ(bar->getCount(), 3);
        layer->setOnPageChange([this](QzScrollLayer*, int page, int former) {
            notes.push_back(std::to_string(former) + ">" + std::to_string(page));
        });
        const float forward = horizontal ? -1 : 1;
        // With 500 milliseconds these are no flings, so the distance decides, and it must be more
        // than 100: 150 leads to page 1, 100 stays there, 150 leads to page 2, the next 150 finds
        // no further page, and -101 goes back to page 1.
        for (const float distance : {150, 100, 150, 150, -101}) {
            layer->updateScrollPosition(forward * distance, 500);
            player.wait(0.4);
        }
        EXPECT_THAT(taken(), ElementsAre("0>1", "1>2", "2>1"));
        EXPECT_EQ(place(layer), forward * 300);
        EXPECT_EQ(bar->getSelectedIndex(), 1);

        layer->setIsPageScrollAni(false);
        layer->showPage(-1, false, true);
        EXPECT_EQ(layer->getCurrentPage(), 2) << "without animation they go round";
        layer->showPage(3, false, true);
        EXPECT_EQ(layer->getCurrentPage(), 0);
        taken();
        layer->removeFromParent();
    }
}

TEST_F(ScrollLayers, CountPagesThatAreWorthOne)
{
    // A small remainder gets no page: 2.04 views are 612 units, and the 12 left over don't count,
    // while the 18 of 2.06 views make a third page. Less than a view is still one page.
    const struct {
        float length, pages;
    } cases[] = {{2.04f, 2}, {2.06f, 3}, {0.5f, 1}};
    for (const auto& one : cases) {
        ObjectList<QzScrollItem> items;
        items.emplace_back(QzScrollItem::create(QzSprite::create(), one.length * 300, 10));
        QzScrollLayer* layer = QzScrollLayer::create(true);
        layer->initWithItems(std::move(items), {0, 0, 300, 300}, {});
        EXPECT_EQ(layer->getPageCount(), one.pages) << one.length;
    }
}

TEST_F(ScrollLayers, LoadWhatIsNearThePageShown)
{
    // Five pages of three entries. The page shown and its direct neighbours are visible: pages 0
    // and 1 at first, 0 to 2 from page 1, 3 and 4 from the last. What was visible before is hidden
    // again.
    QzScrollLayer* layer = list(15, true, {.lazyLoad = true}, true);
    const auto visible = [&] {
        std::string shown;
        for (const Ref<QzScrollItem>& item : layer->getItems())
            shown += item->getContentNode()->isVisible() ? 'x' : '-';
        return shown;
    };
    EXPECT_EQ(visible(), "xxxxxx---------");
    layer->showPage(1, true, false);
    EXPECT_EQ(visible(), "xxxxxxxxx------");
    EXPECT_EQ(layer->getCurrentPageFirstItem(), layer->getItem(3));
    layer->showPage(4, true, false);
    EXPECT_EQ(visible(), "---------xxxxxx");
}

TEST_F(ScrollLayers, DrawOnlyWhatIsNearTheView)
{
    // Keeps the x at which it was last drawn; -1 means that it hasn't been drawn yet.
    struct Entry : QzLayer {
        void draw(Renderer&, const Transform& toWorld, bool) override { drawnAt = toWorld.tx; }
        float drawnAt = -1;
    };
    ObjectList<QzScrollItem> items;
    std::vector<Entry*> entries;
    for (int i = 0; i < 100; ++i) {
        entries.push_back(create<Entry>());
        items.emplace_back(QzScrollItem::create(entries.back(), 100, 100));
    }
    auto* frame = create<Node>();
    player.scene()->addChild(frame);
    QzScrollLayer* layer = QzScrollLayer::create(true);
    layer->initWithItems(std::move(items), {100, 100, 300, 300}, {});
    frame->addChild(layer);
    player.setDrawing(true);
    player.step();
    EXPECT_GT(entries[2]->drawnAt, 0);
    EXPECT_EQ(entries[50]->drawnAt, -1);
    // An entry that comes back stands where the list has moved to meanwhile.
    const float before = entries[0]->drawnAt;
    // Entry 51 now stands at 100 + 5100 - 5000 = 200, inside the view, and entry 0 far outside.
    // The frame moves while entry 0 isn't drawn, so a place remembered from before would be wrong
    // by 30 on its return.
    layer->setX(-5000);
    player.step();
    frame->setX(30);
    player.step();
    EXPECT_GT(entries[51]->drawnAt, 0);
    EXPECT_EQ(entries[0]->drawnAt, before);
    layer->setX(0);
    player.step(2);
    EXPECT_EQ(entries[0]->drawnAt, before + 30);

    // A child that is no entry has them all drawn again, each where it is now.
    const float inView = entries[0]->drawnAt;
    layer->setX(-5000);
    player.step(2);
    layer->addChild(create<Node>());
    player.step();
    EXPECT_EQ(entries[0]->drawnAt, inView - 5000);
}

TEST_F(ScrollLayers, HaveOneSelectedEntry)
{
    QzScrollLayer* layer = list(6);
    const auto selected = [&](int index) { return layer->getItem(index)->contentBase->isSelected(); };
    // Choosing 5 releases 2 and remembers it as the former choice. Choosing 99, which has no
    // entry, still makes 5 the former one.
    layer->setSelectedItem(2);
    layer->setSelectedItem(5);
    EXPECT_FALSE(selected(2));
    EXPECT_TRUE(selected(5));
    EXPECT_EQ(layer->getPreSelectedItem(), 2);
    layer->removeItem(5, 0.1f, true, {});
    layer->setSelectedItem(99);
    EXPECT_EQ(layer->getPreSelectedItem(), 5) << "it is gone, and nobody asks for it";
    EXPECT_EQ(layer->getItem(99), nullptr);
    layer->pauseScroll();
    player.drag(Vec2{380, 150}, {200, 150});
    EXPECT_EQ(layer->x(), 0);
    layer->resumeScroll();
    player.wait(0.2);
    player.drag(Vec2{380, 150}, {340, 150});
    EXPECT_LT(layer->x(), 0);
}

TEST_F(ScrollLayers, CloseAndOpenGapsWhileTheyAreSeen)
{
    QzScrollLayer* layer = list(5, true, {.itemSpacing = 10});
    int done = 0;
    const auto count = [&](QzScrollLayer*) { ++done; };
    layer->removeItem(2, 0.3f, true, count);
    layer->removeItem(-1, 0.3f, true, count);
    layer->removeItem(4, 0.3f, true, count);
    EXPECT_EQ(layer->getItem(2)->getContentNode()->tag(), 2);
    player.wait(0.4);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(layer->getItem(3)->getContentNode()->x(), 100 + 330);
    EXPECT_EQ(layer->getMinPosition(), -(4 * 110 - 300));

    QzSprite* entry = square({});
    entry->removeFromParent();
    entry->setAnchor(0.5f, 0.5f);
    layer->insertItem(1, QzScrollItem::create(entry, 100, 100), 0.3f, count, 0.1f);
    EXPECT_FALSE(entry->parent());
    // This is longer than the 0.3 s and 0.1 s together. The new entry is anchored at its centre,
    // so it stands 50 units right of its left edge at 210.
    player.wait(0.5);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(entry->x(), 100 + 110 + 50);
    EXPECT_EQ(layer->getItem(2)->getContentNode()->x(), 100 + 220) << "the gap is as wide as an entry and its spacing";
}

} // namespace
