/*
 * Turns the dialog's pages by arrow and by swipe, reloads them, and follows their buttons into
 * other scenes. The event table or the server's state is set before the dialog opens, because the
 * list of pages follows from it. The page on show is then compared with dialog->pages() or with an
 * expected event, and counts of nodes and listeners tell whether a page that was replaced is
 * really gone.
 */
#include "engine/core/Events.h"
#include "tests/event_dialog/Browsing.h"
#include "tests/support/OwnTables.h"

#include <set>

namespace {

class Paging : public Browsing {
protected:
    using Browsing::Browsing;
    // Drags level across x = 384: a value of 300 goes from 234 to 534, to the right, which asks
    // for the page before, and a negative one asks for the next. The wait lets the turn finish
    // before page() is read.
    void swipe(float by)
    {
        player.drag(Vec2{384 - by / 2, 1150}, {384 + by / 2, 1150});
        player.wait(0.6);
    }
    // Counts the node itself and everything below it, hidden nodes included.
    static int nodesIn(const Node* node)
    {
        int nodes = 1;
        for (const Ref<Node>& child : node->children()) nodes += nodesIn(child);
        return nodes;
    }
};

TEST_F(Paging, TheArrowLeadsThroughEveryKindOfPage)
{
    std::vector<ActivityTemplate> events(ActivityTemplate::all().begin(), ActivityTemplate::all().end());
    // The sample has one hunt after the other.
    std::ranges::find(events, int{TwoFriends}, &ActivityTemplate::id)->StartTime =
        ActivityTemplate::get(Trail).StartTime;
    tables.set(events);
    come({{Daisies, 14}, {Lanterns, 20}, {53406, 9}, {53501, 3}, {53402, 1}},
         {{Hamper, {{0, 30}}}, {TwoFriends, {{1, 45}}}});
    dialog = ActivityDialog::open(PBase::getInstance());
    player.wait(1);
    EXPECT_FALSE(at("prev_layer"));
    std::set<ActivityType> seen;
    // The pages are compared by address, so each tap on the arrow must lead to exactly the next
    // one in the list. Pictures are taken only for the first page of a type, when insert reports
    // something new.
    for (ActivityLayerBase* expected : dialog->pages()) {
        ASSERT_EQ(page(), expected);
        EXPECT_EQ(read("title_text_label"), page()->activityTemplate->Name);
        if (seen.insert(page()->activityType).second) {
            // Pads the type to two digits: 7 becomes 107 and, without its first digit, "07". This
            // holds for types below 100.
            const std::string name = "dialog-" + std::to_string(100 + page()->activityTemplate->ActivityType).substr(1);
            player.takePicture(name);
            if (page()->findByName(pageTemplateOf(page()->activityType)->name("$_switch_bg"))) {
                flip();
                player.takePicture(name + "-rewards");
            }
        }
        if (expected != dialog->pages().back()) tap("next_layer", 1.2);
    }
    EXPECT_FALSE(at("next_layer"));
    EXPECT_EQ(seen.size(), 26u);
    expectBooksBalance();
}

TEST_F(Paging, SwipesTurnThePagesOfTheListedEventsThatHaveOne)
{
    using enum ActivityType;
    // Three of the six rows get a page, in the order 3, 6, 1. Row 2 is of a kind without one, 4 is
    // not displayed, 5 has not begun, and the 9 in arrange puts 1 last.
    std::vector<ActivityTemplate> rows{eventRow(1, Exchange, {{Gold, 1, 1}}),
                                       eventRow(2, WebBox),
                                       eventRow(3, GainedTokens),
                                       eventRow(4, Exchange),
                                       eventRow(5, Exchange),
                                       eventRow(6, SpentTokens)};
    rows[0].arrange = 9;
    rows[3].DisplayType = 0;
    rows[4].StartTime = 2031010111;
    tables.set(rows);
    arrive();
    dialog = ActivityDialog::open(PBase::getInstance(), 2);
    player.wait(1);
    // Event 2 has no page to open at, and the first swipe shows 3. Then -300 leads to 6, -60 is
    // too short to turn, -300 leads to 1, a further -300 stays at this last page, and 300 returns
    // to 6.
    for (const auto& [by, event] : {std::pair(300.f, 3), {-300, 6}, {-60, 6}, {-300, 1}, {-300, 1}, {300, 6}}) {
        swipe(by);
        EXPECT_EQ(page()->activityId, event) << by;
    }
    tap("prev_layer");
    EXPECT_EQ(page()->activityId, 3);

    // By now all the events are over. A dialog without a page must still bear a swipe and let
    // itself be closed.
    passTime(31 * 86400);
    closePopups();
    dialog = ActivityDialog::open(PBase::getInstance());
    player.wait(1);
    EXPECT_FALSE(page() || at("next_layer") || at("prev_layer"));
    swipe(-300);
    leave();
    EXPECT_FALSE(dialog);
}

TEST_F(Paging, ReloadingLeavesNothingBehind)
{
    come();
    // The map listens for this event too, so what must be left at the end is the map's own count
    // and not 0. It has to be taken before the dialog opens.
    const int ofTheMap = Events::get().count("FindTreatureRefrishSuccess");
    visit(Trail);
    const int nodes = nodesIn(dialog), listeners = Events::get().count("activityRefrishTokenEvent");
    // Reloads three times without a pause, so that each starts before the last has settled. The
    // arrow and the second visit then replace the page in the usual way, and the totals must still
    // be the same.
    for (int times = 0; times < 3; ++times) dialog->reload(Trail);
    player.wait(1.2);
    tap("next_layer");
    visit(Trail);
    EXPECT_EQ(nodesIn(dialog), nodes);
    EXPECT_EQ(Events::get().count("activityRefrishTokenEvent"), listeners);
    leave();
    EXPECT_EQ(Events::get().count("FindTreatureRefrishSuccess"), ofTheMap);
    EXPECT_EQ(Events::get().count("activityRefrishTokenEvent"), 0);
}

TEST_F(Paging, EachButtonLeadsToItsScene)
{
    come();
    using enum GameNumber;
    // Each row gives the event, the button on its page and the scene behind it. The way back to
    // the map after each row lets the next visit start from there.
    const std::tuple<int, const char*, GameNumber> roads[] = {
        {Mystery, "button_40057", DressStore},   {Sale, "button_40090", DressStore},
        {CrownSale, "button_40090", DressStore}, {Sunset, "button_40090", Lottery},
        {Gown, "button_40063", IapStore},        {Loyal, "button_40103", IapStore},
        {Bunting, "button_40085", IapStore},     {Bouquet, "button_40085", LookBookHomePage},
        {Cards, "jump_btn", GreetingCardScene},  {Marmalade, "jump_btn", EventChapterScene},
    };
    for (const auto& [event, button, scene] : roads) {
        SCOPED_TRACE(event);
        visit(event);
        tap(button);
        ASSERT_TRUE(reaches(scene));
        backToMap();
    }
    visit(Trail);
    tap("chapter_icon");
    ASSERT_TRUE(reaches(ChapterMap));
    EXPECT_FALSE(dialog);
    visit(Bosses);
    tap("button_40089");
    EXPECT_TRUE(player.waitUntil([] { return shown() == Dialogue || shown() == GameNumber{35}; }));
}

class PagingOnATablet : public Paging {
protected:
    PagingOnATablet() : Paging({768, 1024}) {}
};

TEST_F(PagingOnATablet, AllOfItIsWithinReach)
{
    come({{Daisies, 40}});
    visit(Festival);
    flip();
    player.takePicture("dialog-tablet");
    tap("#0");
    take();
    // Owning the item proves that the tap reached the first reward on this screen of 3 to 4.
    EXPECT_EQ(count(323001), 1);
    leave();
    EXPECT_FALSE(dialog);
}

} // namespace
