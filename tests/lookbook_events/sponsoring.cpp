/*
 * Plays a sponsor at the game's own screens: she fills in the form, pays, and later finds her
 * event, her fame and her prizes. Sponsoring adds helpers for opening the form, choosing styles or
 * tags and reading back a typed text. The tests press buttons and then compare the screen with the
 * model, the server's event or the count of requests sent. Several end by checking that the books
 * balance, so that a wrong or repeated payment would show.
 */
#include "gxlib/GXEditBox.h"
#include "tests/lookbook_events/InEvents.h"
#include "tests/support/Tracked.h"

using testing::ElementsAre;

class Sponsoring : public InEvents {
protected:
    void openForm()
    {
        openEvents();
        press("button_10048");
        ASSERT_EQ(page(), "sponsor");
    }
    void choose(std::initializer_list<std::string> values)
    {
        for (const std::string& value : values) press("choice_" + value);
    }
    // The field must be on the screen: find's result is dereferenced, and the cast to a reference
    // throws for another kind of node.
    std::string typedIn(const std::string& field) const
    {
        return dynamic_cast<gxlib::GXEditBox&>(*player.find(field + "_label_field")).getText();
    }
};

TEST_F(Sponsoring, HerEventRunsAsTypedAndBringsHerFameAndARank)
{
    // Quotes, a backslash, markup and a line break must come through the request and the labels
    // unchanged, not be read as JSON or as tags.
    const std::string title = R"("Hats" \ <br/>&)", description = "One line\n<font size=\"99\">and \\another\\";
    arrive();
    const int gold = count(ItemId::Gold);
    openEvents();
    servers.game.listener().addFault({.path = "/lbprocessingevent", .without = "/data/events"});
    press("button_10049");
    EXPECT_TRUE(player.sees(text(911132))) << "nothing is running";
    press("button_001"), press("i_sponsor_frame");
    EXPECT_TRUE(player.sees(text(911135)));
    press("button_002");
    fillIn("set_name", "  " + title + ' ');
    dynamic_cast<gxlib::GXEditBox&>(*player.find("set_description_label_field")).setText(description);

    press("set_style_layer");
    // Four styles are the most, so E1 stays unmarked. A2 then takes the place of A1, which has the
    // same letter, and D1, picked first, ends up last: the event holds A2,B1,C1,D1.
    choose({"D1", "A1", "B1", "C1", "E1"});
    EXPECT_FALSE(player.find("choice_E1")->findByName("cell_choose")->isVisible());
    choose({"A2"});
    player.takePicture("lbevent-styles");
    press("tags_tab_layer");
    // Only two tags fit, so Royal is ignored, and the two are stored in order as Garden,Sailor.
    choose({"Sailor", "Garden", "Royal"});
    player.takePicture("lbevent-tags");
    press("button_40145");
    press("item_01_layer");
    player.wait(3);
    player.takePicture("lbevent-form");

    press("button_10048");
    player.takePicture("lbevent-preview");
    Tracked tracked(servers.journal);
    expectCountsOnce("/spontactivitycreate", [this] { press("button_40128"); });
    EXPECT_THAT(tracked.take({"LBEvent"}), ElementsAre("LBEvent 2 1 A2,B1,C1,D1 Garden,Sailor"));
    EXPECT_EQ(count(ItemId::Gold), gold - 1000);
    const outside::SponsoredEvent event = eventCalled(title);
    EXPECT_EQ(event.description, description);
    EXPECT_EQ(event.styles, "A2,B1,C1,D1");
    EXPECT_EQ(event.tags, "Garden,Sailor");

    press("button_002");
    ASSERT_EQ(page(), "i_sponsor");
    EXPECT_EQ(player.read("week_num_label"), "1/4");
    player.takePicture("lbevent-sponsored");
    press(rowOf(event.id), "ongoing_event_bg");
    player.takePicture("lbevent-own");
    EXPECT_TRUE(player.sees(title) && player.sees(description));
    EXPECT_EQ(player.read("vote_label"), "3/3");
    EXPECT_FALSE(player.find("visit_btn"));
    press("btn_back"), press("btn_back");
    EXPECT_EQ(page(), "homepage") << "the form is done with";

    passTime(2 * Day);
    press("i_sponsor_frame");
    EXPECT_EQ(textIn(rowOf(event.id), "finish_event_participant_label"), "7") << "the neighbours have come";
    press("btn_back"), press("hall_of_fame");
    player.takePicture("lbevent-fame");
    EXPECT_EQ(player.read("fame_integral_i_label"), "10");
    EXPECT_EQ(player.read("fame_rank4_i_label"), "11") << "with two others, behind ten who paid more";

    passTime(Week);
    player.wait(1);
    EXPECT_EQ(model().createCount, 0);
    EXPECT_THAT(claimPrizes(), ElementsAre("100%"));
    // The claimed prize brings back 500 of the 1000 gold, so the event costs her 500 in the end.
    EXPECT_EQ(count(ItemId::Gold), gold - 1000 + 500);
    expectBooksBalance();
}

TEST_F(Sponsoring, TheFormWantsATitleAndATierAndShowsThePrizes)
{
    arrive();
    openForm();
    EXPECT_THAT(Tracked(servers.journal).take({"LBEvent"}), ElementsAre("LBEvent 1"));
    // Spaces alone are no title, and that takes in the ideographic space U+3000.
    fillIn("set_name", " \u3000 ");
    press("button_10048");
    EXPECT_TRUE(player.sees(text(700229)));
    fillIn("set_name", "Hats");
    // The second press takes the choice back, so no tier is left and the form asks for one.
    press("item_02_layer"), press("item_02_layer"), press("button_10048");
    EXPECT_TRUE(player.sees(text(700182)));
    player.wait(3);

    press("item_02_layer"), press("reward_check_btn");
    player.takePicture("lbevent-prizes");
    EXPECT_EQ(player.read("rank_fourth_label"), "5");
    press("title_close"), press("item_05_layer"), press("reward_check_btn");
    EXPECT_FALSE(player.find("rank_fourth_plate")) << "three prizes and a gap make three places";
    EXPECT_EQ(sent("/spontactivitycreate"), 0);
}

TEST_F(Sponsoring, ShortOfThePriceSheGoesToTheStoreAndFindsHerFormAgain)
{
    arrive({.items = {{ItemId::Diamonds, 49}}});
    openForm();
    fillIn("set_name", "Hats");
    fillIn("set_description", "Big ones");
    press("set_tag_layer"), choose({"Royal"}), press("property_tab_layer"), choose({"E2"}), press("button_40145");
    press("item_03_layer"), press("button_10048");
    go("button_001", GameNumber::IapStore);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LBEventScene));
    player.wait(0.6);

    EXPECT_EQ(typedIn("set_name"), "Hats");
    EXPECT_EQ(typedIn("set_description"), "Big ones");
    EXPECT_TRUE(player.find("E2") && player.sees("Royal"));
    // One check mark moves between the tiers; its parent tells which one is chosen.
    EXPECT_EQ(player.find("item_check")->parent()->name(), "item_03_layer");
    press("btn_back"), press("button_10048");
    EXPECT_EQ(typedIn("set_name"), "") << "it comes back once";
    expectBooksBalance();
}

TEST_F(Sponsoring, AnEventThatWasPaidLateHasLeftTheForm)
{
    arrive({.items = {{ItemId::Diamonds, 49}, {ItemId::Gold, 5000}}});
    openForm();
    fillIn("set_name", "Hats");
    press("item_01_layer"), press("button_10048");
    // The server makes the event but its reply is lost, so the game cannot know yet that it was
    // paid. The form stays filled and goes along to the store as a draft.
    loseNextReply("/spontactivitycreate");
    press("button_40128");
    closePopups();
    press("item_03_layer"), press("button_10048");
    go("button_001", GameNumber::IapStore);
    tap("tab_special_layer"), tap("offer_205"), tap("button_002"); // begins with the question what became of the event
    closePopups();
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LBEventScene));
    player.wait(0.6);
    // The lost event has been found in the meantime: it counts as one of four, and the draft must
    // be empty or she could pay for the same event twice.
    EXPECT_EQ(player.read("sponsor_number_now_label"), "1/4");
    EXPECT_EQ(typedIn("set_name"), "");
    expectBooksBalance();
}

TEST_F(Sponsoring, LimitsOfTheWeekAndOfTheLookbookCostHerNothing)
{
    arrive();
    const auto confirm = [this] { press("button_10048"), press("button_40128"); };
    openForm();
    fillIn("set_name", "Hats");
    press("item_01_layer");
    // Eight extra events fill the lookbook for an hour, so the refusal here has nothing to do with
    // her own count of the week.
    for (int i = 0; i < 8; ++i) addEvent({.title = "Crowd"}, Hour);
    confirm();
    EXPECT_TRUE(player.sees(text(911032)));
    press("button_001");

    passTime(Hour);
    setWeek(3, 0);
    comeAgain();
    openForm();
    fillIn("set_name", "Hats");
    press("item_01_layer"), press("button_10048");
    // The second tap follows at once. The two requests counted below are the one refused in the
    // crowd and a single one from here.
    player.tap("button_40128"), press("button_40128");
    EXPECT_EQ(sent("/spontactivitycreate"), 2) << "a double tap is one";
    press("button_001");
    EXPECT_EQ(player.read("sponsor_number_label"), "4/4");

    // The form has three doors: the home page itself, her own events and the hall of fame. Each
    // must refuse a fifth event.
    for (const auto& [door, button] :
         {std::pair("", "button_10048"), {"i_sponsor_frame", "sponsor_btn_frame"}, {"hall_of_fame", "button_10056"}}) {
        if (*door) press(door);
        press(button);
        EXPECT_TRUE(player.sees(text(911033))) << button;
        press("button_001");
        if (*door) press("btn_back");
    }
    expectBooksBalance();
}

TEST_F(Sponsoring, TheHallOfFameSharesRanksAndShowsItsBoxes)
{
    arrive();
    for (const int sponsor : {200058, 200057}) addEvent({.sponsor = sponsor, .title = "Dear", .tier = 8}, -1);
    openEvents();
    press("hall_of_fame");
    EXPECT_TRUE(player.sees("No rank"));
    // Two sponsors were added above, so a third was already level with them. Three share rank 1
    // and the next player is 4, not 2; at(2) throws if fewer are listed.
    EXPECT_EQ(model().ranking.players.at(2).rank, 1) << "three have paid the same";
    EXPECT_EQ(textIn(player.find("player_200010"), "fame_rank4_label"), "4");

    press(player.find("reward_rect"), "rank_item_1_layer");
    EXPECT_TRUE(player.sees("Twilight Casket"));
    closePopups();
    press(player.find("player_200057"), "fame_visit_icon");
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    // Coming back from a visit must lead to the fame page she left, not to the home page.
    go("btn_back", GameNumber::LBEventScene);
    EXPECT_EQ(page(), "fame");
}
