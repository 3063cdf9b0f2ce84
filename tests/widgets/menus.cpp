/*
 * Puts plain entries into a menu that groups them in rows, then checks where they stand, which of
 * them takes a tap and how selection moves. The last test leaves the menu out and fills one entry
 * from the nodes of a layout file. Entries are 100 by 80 and rows 20 apart, so rows repeat every
 * 100 units down from the view's top at y 300, and two of them are in view.
 */
#include "Classes/game/menu/MultiItemRowMenu.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

namespace {

class Entry : public MenuItemBase {
public:
    bool init()
    {
        setContentSize({100, 80});
        return true;
    }
    // The loaders get the address of this pointer and of the one below, and store the node they
    // make there, or null.
    QzSprite* icon = nullptr;
    Label* name = nullptr;
};

class Menus : public testing::Test {
protected:
    MultiItemRowMenu<Entry>* show(int count, ScrollRowInfo info)
    {
        std::vector<Entry*> entries;
        for (int i = 0; i < count; ++i) entries.push_back(create<Entry>());
        auto* menu = create<MultiItemRowMenu<Entry>>(Rect(100, 100, 500, 200), entries, info, 20.f, 0.f);
        player.scene()->addChild(menu);
        return menu;
    }

    Player player;
};

} // namespace

TEST_F(Menus, StandInRows)
{
    auto* menu = show(10, {.perRowCount = 4, .itemSpace = 10, .edgeSpace = 5});
    EXPECT_EQ(menu->getMenuItemCount(), 10);
    EXPECT_EQ(menu->getItemCount(), 3);
    // Two edges of 5, four entries of 100 and three gaps of 10 make 440. The last row has the same
    // width although it holds only two entries.
    for (const Ref<QzScrollItem>& row : menu->getItems()) EXPECT_EQ(row->itemWidth, 440);
    const Entry* last = menu->getMenuItemByIndex(9);
    EXPECT_EQ(last->tag(), 1001);
    // Entry 9 is the second in its row: 5 + 100 + 10 = 115.
    EXPECT_EQ(last->x(), 115);
    EXPECT_EQ(last->parent(), menu->getItem(2)->getContentNode());
    EXPECT_EQ(menu->getMenuItemByIndex(10), nullptr);
    // From the top of the view down.
    EXPECT_EQ(menu->getMenuItemByIndex(0)->toWorld({0, 80}), (Vec2{105, 300}));
    EXPECT_EQ(menu->getMenuItemByIndex(4)->toWorld({0, 80}), (Vec2{105, 200}));

    // Eight entries fill two rows exactly, and no empty third row follows.
    EXPECT_EQ(show(8, {.perRowCount = 4})->getItemCount(), 2);
    EXPECT_EQ(show(0, {.perRowCount = 4})->getMenuItemCount(), 0);
}

TEST_F(Menus, SelectOneEntryAndTakeTapsInView)
{
    auto* menu = show(10, {.perRowCount = 4});
    // The event brings the node and not its index, so the handler searches for it; selecting one
    // entry releases the one before.
    menu->setMenuItemClickEvent([menu](Node* entry, QzTouchEvent&) {
        for (int i = 0; i < menu->getMenuItemCount(); ++i)
            if (menu->getMenuItemByIndex(i) == entry) menu->setSelectMenuItem(i);
    });
    player.tap(Vec2{350, 250});
    EXPECT_TRUE(menu->getMenuItemByIndex(2)->getSelectStatus());
    player.tap(Vec2{150, 150});
    EXPECT_FALSE(menu->getMenuItemByIndex(2)->getSelectStatus());
    EXPECT_EQ(menu->getSelectedMenuIndex(), 4);
    player.tap(Vec2{150, 70}); // the third row, below the view
    EXPECT_EQ(menu->getSelectedMenuIndex(), 4);
    // -1 takes the selection away without choosing another entry.
    menu->setSelectMenuItem(-1);
    EXPECT_FALSE(menu->getMenuItemByIndex(4)->getSelectStatus());
}

TEST_F(Menus, EntriesLookLikeTheirTemplate)
{
    QzLayerJson* layout = QzLayerJson::create("game/json/UI/System/popup/popup_two.json");
    ASSERT_TRUE(layout);
    const QzSprite* like = nullptr;
    std::string name;
    // Stops at the first sprite. The name is set in the same turn, so it belongs to that very node
    // when the loop ends.
    for (int i = 0; i < layout->getSubNodeCount() && !like; ++i) {
        like = dynamic_cast<QzSprite*>(layout->getSubNodeByIndex(i));
        name = layout->getSubKeyByIndex(i);
    }
    ASSERT_TRUE(like && !like->getSpriteFileName().empty());

    Entry* entry = create<Entry>();
    // The second round must replace the nodes of the first: two children remain and not four.
    for (int times = 0; times < 2; ++times) {
        entry->loadSpriteFromTemplate(layout, name, like->getSpriteFileName(), &entry->icon);
        entry->loadLabelFromTemplate(layout, name, "Ada", "any name", 20, {}, &entry->name);
    }
    EXPECT_EQ(entry->children().size(), 2u);
    EXPECT_EQ(entry->icon->position(), like->position());
    EXPECT_EQ(entry->icon->scale(), like->scale());
    EXPECT_EQ(entry->name->position(), like->position());
    // The label takes over the template's position but not its scale.
    EXPECT_EQ(entry->name->scale(), 1);
    entry->loadSpriteFromTemplate(layout, "no such node", like->getSpriteFileName(), &entry->icon);
    // An unknown name clears the pointer and also removes the sprite loaded before, so only the
    // label is left.
    EXPECT_EQ(entry->icon, nullptr);
    EXPECT_EQ(entry->children().size(), 1u);

    entry->initBgSprite(like->getSpriteFileName(), {}, 0.5f);
    EXPECT_EQ(entry->contentSize(), QzSprite::create(like->getSpriteFileName())->contentSize() * 0.5f);
}
