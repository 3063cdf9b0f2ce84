/*
 * Covers how a player finds events: in the list of running ones, by search, by sorting and by
 * walking back after a visit. The helpers read the titles from the rows that the list holds at the
 * moment, so a test has to pull for further pages before it can count them. Other tests feed the
 * pages refused requests and malformed events, and a last fixture opens them on a tall screen.
 */
#include "engine/text/Label.h"
#include "tests/lookbook_events/InEvents.h"

using testing::ElementsAre;

class Finding : public InEvents {
protected:
    using InEvents::InEvents;

    // Gives null while the page has no such list, so it is of use only after the list is open.
    CusTableScroll* events() const { return dynamic_cast<CusTableScroll*>(player.find("event_list")); }
    std::vector<std::string> titles() const
    {
        std::vector<std::string> all;
        for (const auto* row : rowsOf<CusTableScrollItem>(events()))
            all.push_back(row->loadData.as<LBEventInfo>().title);
        return all;
    }
    void search(const std::string& words)
    {
        fillIn("search_event_name", words);
        press("search_btn");
    }
    void sort(const std::string& type, const std::string& order)
    {
        press("event_sort_btn"), press(type), press(order + "_select_bg"), press("button_40130");
    }
};

TEST_F(Finding, RunningEventsComeInPagesAndAreSearched)
{
    arrive();
    // These 11 join the 12 events that are there from the start and make 23, shown in pages of 10:
    // 10, 20, 23, and no more after that. Red 1 has an hour left and Red 11 has eleven, so the
    // latest end stands first.
    for (int i = 1; i <= 11; ++i) addEvent({.title = "Red " + std::to_string(i)}, i * Hour);
    openEvents();
    press("button_10049");
    player.takePicture("lbevent-running");
    EXPECT_EQ(player.read("ongoing_num_label"), "23/20");
    for (const int rows : {10, 20, 23, 23}) {
        EXPECT_EQ(events()->getItemCount(), rows);
        pullUp(events());
    }
    EXPECT_EQ(titles().back(), "Red 1") << "it ends first";

    search("Red 1");
    EXPECT_THAT(titles(), ElementsAre("Red 11", "Red 10", "Red 1"));
    // Red 1 ends while it is among the results. Pressing it brings the message, and only then does
    // the row leave the list.
    passTime(Hour);
    press(rowOf(eventCalled("Red 1").id), "event_bg");
    EXPECT_TRUE(player.sees(text(911038)));
    press("button_001");
    EXPECT_THAT(titles(), ElementsAre("Red 11", "Red 10"));

    search("Red ");
    EXPECT_EQ(titles().size(), 10u);
    // Capitals count, and a space at the end is not trimmed, so neither finds anything. The wait
    // keeps the next turn from reading this turn's message.
    for (const char* notFound : {"red", "Red 11 "}) {
        search(notFound);
        EXPECT_TRUE(titles().empty() && player.sees(text(700097))) << notFound;
        player.wait(4);
    }
    press("search_sponsor_btn");
    search("Haz");
    EXPECT_THAT(titles(), ElementsAre(Hottest));
    // One request has to serve all the pages and searches above.
    EXPECT_EQ(sent("/lbprocessingevent"), 1);
}

TEST_F(Finding, EveryOrderHasItsEventsAndOutlastsThePage)
{
    arrive();
    openEvents();
    press("button_10049");
    press("event_sort_btn");
    player.takePicture("lbevent-sort");
    press("type_gold_layer"), press("button_40129");
    EXPECT_TRUE(player.sees(text(700239)));
    press("title_close");

    const struct {
        const char *type, *order;
        std::size_t events;
        const char *first, *last;
    } orders[] = {
        {"type_time_layer", "ascending", 12, "Love Letters", "Market Morning"},
        {"type_particpant_layer", "descending", 12, Hottest, "Skating Lessons"},
        {"type_diamond_layer", "descending", 3, "A Night at the Ball", "Lantern Party"},
        {"type_gold_layer", "ascending", 4, "Lazy Sunday", "Market Morning"},
        {"type_present01layer", "descending", 3, "First Snow", "Skating Lessons"},
        {"type_present02_layer", "ascending", 2, "Anything Goes", "Captain for a Day"},
    };
    // This search is left standing on purpose. The first order still has to bring all 12 events,
    // so sorting may not be confined to what was found.
    search("Tea");
    for (const auto& [type, order, number, first, last] : orders) {
        SCOPED_TRACE(type);
        sort(type, order);
        // A page holds 10 rows, so an order with 12 events shows its last one only after a pull.
        if (number > 10) pullUp(events());
        ASSERT_EQ(titles().size(), number);
        EXPECT_EQ(titles().front(), first);
        EXPECT_EQ(titles().back(), last);
    }

    press("btn_back"), press("button_10049");
    EXPECT_EQ(player.read("event_filter_type_label"), text(700233));
    // The chosen order is still on after leaving the page. Button 40133 ends it, and the first
    // page of 10 replaces the 2 events of the last order.
    press("event_sort_btn"), press("button_40133");
    EXPECT_EQ(titles().size(), 10);

    sort("type_gold_layer", "ascending");
    comeAgain();
    EXPECT_EQ(model().sortType, LBEventModel::ByEnd);
    EXPECT_TRUE(model().processingEvents.empty());
}

TEST_F(Finding, AfterAVisitSheWalksBackPageByPageToTheSameEvent)
{
    arrive();
    // Hazel's entry in another event gives the visited page a card with an icon to follow, one
    // event further from the first.
    const std::string elsewhere = addEntry(addEvent({.title = "Another one"}), Hazel);
    openEvents();
    openEvent(Hottest);
    go("visit_btn", GameNumber::LookBookOther);
    press(list()->rowOf(elsewhere), "lbevent_icon");
    ASSERT_TRUE(reaches(GameNumber::LBEventScene));
    player.wait(0.6);
    EXPECT_EQ(player.read("event_name_label"), "Another one");

    // Each step back undoes one visit: to Hazel's page, to the first event with its 12 entries, to
    // the list and then to the first page.
    go("btn_back", GameNumber::LookBookOther);
    go("btn_back", GameNumber::LBEventScene);
    EXPECT_EQ(player.read("event_name_label"), Hottest);
    EXPECT_EQ(list()->getItemCount(), 12);
    press("btn_back");
    EXPECT_EQ(page(), "enter");
    player.pressBack();
    player.wait(0.5);
    EXPECT_EQ(page(), "homepage") << "the key goes the same way";
    go("btn_back", GameNumber::LookBookHomePage);
    expectBooksBalance();
}

TEST_F(Finding, AFailedRequestOpensNoPage)
{
    arrive();
    openEvents();
    const struct {
        const char *button, *path;
        int code;
        const char* number;
    } failures[] = {{"button_10049", "/lbprocessingevent", 9, "48109"},
                    {"hall_of_fame", "/lbsponsorrank", 9, "47309"},
                    {"lb_hot01_layer", "/lbeventcheck", 0, "484"}}; // a success without an event
    // The last case is answered with 0, yet without an event, and must be treated as a failure
    // like the two refusals. The wait lets one number go before the next is looked for.
    for (const auto& [button, path, rt, number] : failures) {
        servers.game.listener().addFault({.path = path, .rt = rt});
        press(button);
        EXPECT_TRUE(shows(number)) << path;
        EXPECT_EQ(page(), "homepage") << path;
        player.wait(4);
    }
}

TEST_F(Finding, NonsenseInAnEventBreaksNoPage)
{
    arrive();
    std::string tags = "Odd<br/>";
    for (int i = 0; i < 200; ++i) tags += ",Garden";
    // The styles hold seven fields, one of them empty, of which 4 may be shown, and the 201 tags
    // have to shrink to 2. Tier 99 is not 0, so addEvent keeps it, and no prizes may appear for
    // it.
    const int event = addEvent({.title = "Nonsense",
                                .description = std::string(150, 'W'),
                                .styles = "Z9,,A2,A1,B1,C1,D1",
                                .tags = tags,
                                .tier = 99});
    addEntry(event, code);
    comeAgain();
    openEvents();
    press("i_enter_frame");
    EXPECT_FALSE(player.find("item_icon"));
    press(rowOf(event), "event_bg");
    player.takePicture("lbevent-nonsense");
    EXPECT_EQ(player.find("style_icon")->children().size(), 4);
    EXPECT_EQ(player.find("tag_icon")->children().size(), 2);
    EXPECT_TRUE(player.sees("Odd<br/>"));
    // The 150 wide letters may be scaled down to fit, but not to 0.6 or less.
    EXPECT_GT(player.find("description_label")->userObjectAs<engine::Label>()->scaleX(), 0.6f) << "it can be read";
    press("event_reward_btn");
    EXPECT_FALSE(player.find("reward_rank_bg"));
}

class FindingOnATallScreen : public Finding {
protected:
    FindingOnATallScreen() : Finding({768, 1664}) {}
};

TEST_F(FindingOnATallScreen, NothingLeavesIt)
{
    arrive();
    // With herself as sponsor and an entry of her own, the lists of what she sponsored and entered
    // both have a row to lay out.
    addEntry(addEvent({.sponsor = code, .title = "Hers"}), code);
    openEvents();
    player.takePicture("lbevent-tall-main");
    for (const std::string button :
         {"button_10049", "lb_hot01_layer", "i_enter_frame", "i_sponsor_frame", "hall_of_fame", "button_10048"}) {
        // Each page is opened from the first one and left again, so a page that does not lead back
        // would spoil the next turn as well.
        press(button);
        player.takePicture("lbevent-tall-" + page());
        press("btn_back");
        EXPECT_EQ(page(), "homepage") << button;
    }
}
