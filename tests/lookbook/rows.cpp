// The rows that the dialogs and the editor list, on patterns made here.
#include "Classes/game/lookbook/rows/LookBookEditorRows.h"
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"
#include "engine/data/Json.h"
#include "framework/nodes/QzSprite.h"
#include "tests/support/InLookbook.h"

namespace {

using testing::ElementsAre;
using Names = std::vector<std::string>;

// Tests rows without the dialogs they belong to. A case names the parts of its pattern, show()
// puts a table of such rows over the page, and the case then examines or presses them. The content
// of a row is built only after a short wait.
class ListRows : public InLookbook {
protected:
    void SetUp() override { arrive(); }

    // Parts side by side: those that end in "_label" are labels, all others pictures.
    template <class Row>
    std::vector<Row*> show(const Names& parts, const std::vector<CusTableLoadData>& records)
    {
        auto* pattern = create<QzLayer>();
        pattern->setContentSize({760, 100});
        // x grows before it is used, so the parts stand at 60, 120 and so on, and a press on one
        // doesn't hit its neighbour. The width of 760 has room for twelve.
        for (float x = 0; const std::string& name : parts) {
            Node* part = QzSprite::create("game/ui/kit/small_add.png");
            if (name.ends_with("_label")) (part = create<QzLayer>())->setContentSize({60, 30});
            part->setName(name);
            part->setPosition(x += 60, 50);
            pattern->addChild(part);
        }
        auto* area = create<QzLayer>();
        area->setContentSize({760, 1000});
        // The high order puts the table above the page, so that presses reach the rows and not
        // what lies beneath.
        PBase::getInstance()->addChild(area, 3000);
        table = putList<CusTableScroll, Row>(area, pattern);
        table->setItems(records, -1);
        return rowsOf<Row>(table);
    }
    // Keeps the order of the given names. Each must be a part of the row, because the result of
    // findByName is used without a check.
    static Names shownOf(const Node* row, Names parts)
    {
        std::erase_if(parts, [row](const std::string& name) { return !row->findByName(name)->isVisible(); });
        return parts;
    }
    static std::string pictureOf(const Node* row, const char* name)
    {
        return dynamic_cast<QzSprite&>(*row->findByName(name)).getSpriteFileName();
    }

    CusTableScroll* table = nullptr;
    Names taps;
    // The action holds the pointer and not a copy of the text, so it should be given a literal.
    // The calls gather in taps, in their order.
    LookBookRow::Action note(const char* what)
    {
        return [this, what] { taps.push_back(what); };
    }
};

TEST_F(ListRows, LikesAndPresentsShowWhoGaveWhat)
{
    // "b" comes before "a" on purpose: the rows must keep the order of the reply and not sort by
    // key.
    const auto reply = Json::parse(R"({"id":"5","bcom":3,"cominfo":{"b":{"type":3,"pname":"Ida","plv":9},)"
                                   R"("a":{"type":105,"pname":"Nell"}}})");
    const LookBookCommentInfoStruct info(*reply);
    const Names layers = {"details_present_layer", "details_comment_layer"};
    const auto rows =
        show<LookBookCommentItem>({layers[0], layers[1], "details_present_icon", "details_present_name_label",
                                   "comment_details_text_label", "comment_details_head_icon"},
                                  loadDataOf(info.items));
    rows[0]->setVisitBtnEvent(note("visit"));
    // Nothing is built yet, so the event set above has to be kept until there is a button for it.
    EXPECT_FALSE(rows[0]->content);
    player.wait(0.1);
    EXPECT_THAT(shownOf(rows[0], layers), ElementsAre(layers[0]));
    EXPECT_THAT(pictureOf(rows[0], "details_present_icon"), testing::EndsWith("present02_icon.png"));
    EXPECT_EQ(textIn(rows[0], "details_present_name_label"), "Ida");
    EXPECT_THAT(shownOf(rows[1], layers), ElementsAre(layers[1]));
    EXPECT_EQ(textIn(rows[1], "comment_details_text_label"), text(700102));
    // Only the first row was given an event. A press on the other must do nothing, and taps holds
    // a single entry.
    for (const Node* row : rows) press(row, "comment_details_head_icon");
    EXPECT_THAT(taps, ElementsAre("visit"));
}

TEST_F(ListRows, AFollowedPlayerHasOneFollowerMore)
{
    // The key of the entry is the player's id. The name is too long for a label 60 wide, so it
    // must end in dots.
    const auto reply = Json::parse(R"({"1024":{"nick":"Wilhelmina the Third","fecount":9}})");
    const Names buttons = {"list_follow_btn", "list_unfollowing_btn"};
    auto* row = show<LookBookFollowItem>({buttons[0], buttons[1], "list_followers_label", "list_player_name_label"},
                                         loadDataOf(std::vector{LookBookPlayerStruct(*reply->firstChild())}))[0];
    // The action answers the press at once by changing the row, which must add one to the
    // followers, 9 to 10, and swap the buttons.
    row->setItemEvent([row] { row->setFollowButtonStatus(true); }, {});
    player.wait(0.1);
    EXPECT_EQ(row->player.playerId, 1024);
    EXPECT_THAT(textIn(row, "list_player_name_label"), testing::EndsWith("..."));
    press(row, buttons[0]);
    EXPECT_EQ(textIn(row, "list_followers_label"), "Followers 10");
    EXPECT_THAT(shownOf(row, buttons), ElementsAre(buttons[1]));
}

TEST_F(ListRows, OnlyFurtherSlotsCanBeFilledOrEmptied)
{
    const Names buttons = {"control_player_add_icon", "control_player_close_icon"};
    const auto rows =
        show<LookBookModelMenu>({buttons[0], buttons[1], "control_player_01_icon"}, {{101}, {100}, {99}, {102}});
    rows[1]->setActivate(true);
    rows[1]->setItemEvent(note("choose"), note("remove"), note("add"));
    player.wait(0.1);
    // By row: 101 has neither button, the filled slot 100 can be emptied, 99 can be filled, and
    // 102 again has neither.
    const Names expected[] = {{}, {buttons[1]}, {buttons[0]}, {}};
    for (const LookBookModelMenu* row : rows) EXPECT_EQ(shownOf(row, buttons), expected[row->index]);
    EXPECT_NE(pictureOf(rows[3], "control_player_01_icon"), pictureOf(rows[0], "control_player_01_icon"));
    // The button must keep its press to itself: "remove" comes alone, and "choose" only with the
    // tap on the middle of the row.
    press(rows[1], buttons[1]);
    player.tap(rows[1]);
    EXPECT_THAT(taps, ElementsAre("remove", "choose"));
}

TEST_F(ListRows, AnItemKeepsWhatWasSetBeforeItWasSeen)
{
    using Entries = std::vector<LookBookEditMenu::Entry>;
    const Names marks = {"control_item_lock", "control_item_choose", "control_item_now", "control_item_delete"};
    Names parts = marks;
    parts.push_back("control_item_icon");
    auto* row = show<LookBookEditMenu>(parts, loadDataOf(Entries{{"game/ui/icon/lock.png", 553201, true}}))[0];
    // Both marks are set before the row has any content, and must appear once it is built.
    row->setIsSelected(true);
    row->setNew(true);
    player.wait(0.1);
    EXPECT_THAT(shownOf(row, marks), ElementsAre(marks[0], marks[1], marks[2]));
    EXPECT_EQ(row->findByName("control_item_icon")->contentSize().width, 80);

    // The same row now gets another entry. The lock and the choice must go with the old one,
    // though only the mark for new things is taken back here.
    table->setItems(loadDataOf(Entries{{"game/ui/kit/bow.png", 583201, false}}), -1);
    row->setNew(false);
    player.wait(0.1);
    EXPECT_THAT(shownOf(row, marks), testing::IsEmpty());
    // The size of the icon depends on the entry: 80 wide for the first, 120 for this one, so it
    // must be set anew when a row is used again.
    EXPECT_EQ(row->findByName("control_item_icon")->contentSize().width, 120);
}

} // namespace
