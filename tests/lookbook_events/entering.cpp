/*
 * Follows a player who votes in the lookbook's events, enters them and collects her prizes. Most
 * tests place events and entries on the server first, then walk the pages and compare labels,
 * marks and messages with the server's posts and votes. Time is moved by hand with passTime, which
 * is how events end and weeks turn while a page or the editor is open. Where the server is changed
 * after she has arrived, comeAgain usually comes before the pages are opened, except where the
 * test is about what a client learns without it.
 */
#include "Classes/game/scene/Roads.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Tasks.h"
#include "outside/server/levels/Tasks.h"
#include "tests/lookbook_events/InEvents.h"
#include "tests/support/OtherTables.h"
#include "tests/support/Tracked.h"

using testing::ElementsAre;

class Entering : public InEvents {
protected:
    // Eight players, Hazel + 1 to Hazel + 8, each give the post a large present, so that it turns
    // up in the feed where cardOf looks for it.
    void makePopular(const std::string& post)
    {
        servers.game.change([&](outside::World& world) {
            for (int fan = 1; fan < 9; ++fan)
                outside::present(world, Hazel + fan, std::stoi(post), outside::Present::Large, now());
        });
    }
    // In the feed that is shown; it comes into view.
    LookBookLogItem* cardOf(const std::string& post)
    {
        // A post that is not in the feed ends the test with an exception instead of a null row.
        // The card is scrolled into view because the callers press buttons on it.
        LookBookLogItem* card = list()->rowOf(post);
        if (!card) throw std::runtime_error("no such post in the feed");
        list()->scrollToItemByIndex(card->index);
        player.wait(0.3);
        return card;
    }
};

TEST_F(Entering, ShePagesThroughAHotEventAndHasThreeVotes)
{
    arrive();
    openEvents();
    player.takePicture("lbevent-main");
    EXPECT_EQ(player.read("lb_hot01_sponsor_label"), Hottest);
    EXPECT_TRUE(shows("Looks entered: 15"));
    press("lb_event_help_btn");
    player.takePicture("lbevent-help");
    player.tap(Vec2{384, 60});

    press("lb_hot01_layer");
    ASSERT_EQ(page(), "information");
    player.takePicture("lbevent-information");
    EXPECT_EQ(list()->getItemCount(), 12);
    // The page opens with 12 of the 15 entries and the first pull adds the other 3. Pulling on
    // after that may only bring a message.
    pullUp(list());
    EXPECT_EQ(list()->getItemCount(), 15);
    pullUp(list());
    EXPECT_TRUE(player.sees(text(700051)));
    pullUp(list());
    EXPECT_EQ(sent("/lbevententerlookbooks"), 3);

    press("lb_switch_layout02");
    EXPECT_EQ(player.read("vote_label"), "3/3");
    expectCountsOnce("/lbsponsorvote", [this] { voteOn(0); });
    EXPECT_EQ(player.read("vote_label"), "2/3");
    player.takePicture("lbevent-two-columns");
    // One vote is already spent, so entries 1 and 2 take the last two and the vote for entry 3 is
    // turned down. The loop below confirms on the server that only rows 0 to 2 carry her vote.
    voteOn(1), voteOn(2), voteOn(3);
    EXPECT_TRUE(player.sees(text(700259)));
    EXPECT_EQ(player.read("vote_label"), "0/3");
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(postOf(row(i)->post()->attribute.key.logId).voters.contains(code), i < 3) << i;

    list()->scrollToItemByIndex(0);
    player.wait(0.3);
    press(row(0), "comment_icon_like_icon");
    EXPECT_EQ(textIn(row(0), "comment_icon_like_count"), "1");
    press(row(0), "list_diary_img");
    EXPECT_TRUE(player.waitFor("vote_icon")) << "the open post says that she has voted for it";
    expectBooksBalance();
}

TEST_F(Entering, SheTakesPartAndWinsAndTheWeekBeginsAnew)
{
    arrive();
    const int event = addEvent({.title = "Two of us"});
    // A rival is needed for a win: an event with a single entry ends up marked event_invalid, as
    // the test of ended events shows.
    addEntry(event, Hazel);
    comeAgain();
    openEvents();
    press("i_enter_frame");
    EXPECT_TRUE(player.sees(text(911035)));
    press("button_001");

    openEvent("Two of us");
    // Created only now, so that what it takes belongs to the entry and not to the way here.
    Tracked tracked(servers.journal);
    makeEntry();
    go("button_70040", GameNumber::LookBookHomePage);
    EXPECT_THAT(tracked.take({"LBEvent"}), ElementsAre("LBEvent 3", "LBEvent 4", "LBEvent 4"));
    expectBooksBalance();

    go("lbevent_bg", GameNumber::LBEventScene);
    EXPECT_EQ(player.read("enter_number_label"), "1/50");
    press("i_enter_frame");
    press(rowOf(event), "event_bg");
    EXPECT_TRUE(player.find("event_attending_icon"));
    EXPECT_FALSE(player.sees("Take part"));
    press("lb_switch_layout02");
    // She has just this one post, so the first in her book is the entry.
    LookBookLogItem* hers = list()->rowOf(std::to_string(*bookOf(code).posts.begin()));
    voteOn(hers->index);
    // The like is given on the card, and the opened post has to show the same count without the
    // card being loaded again.
    press(hers, "comment_icon_like_icon");
    ASSERT_EQ(textIn(hers, "comment_icon_like_count"), "1");
    press("button_10058");
    ASSERT_TRUE(player.waitFor("post_detail"));
    player.wait(1);
    EXPECT_FALSE(player.find("event_information_layer")) << "the post hides the page";
    EXPECT_EQ(textIn(player.find("post_detail"), "comment_icon_like_count"), "1") << "as on its card";

    // Read before the week passes, so that the difference of 2000 is the prize for the first place
    // named by the single letter.
    const int gold = count(ItemId::Gold);
    passTime(Week);
    player.wait(1);
    EXPECT_EQ(model().enterCount, 0);
    EXPECT_THAT(claimPrizes(), ElementsAre("1"));
    EXPECT_EQ(count(ItemId::Gold), gold + 2000);
    expectBooksBalance();
}

TEST_F(Entering, EventsThatAreOverShowHerPlace)
{
    arrive();
    // The rivals enter before her, and nobody votes, so her place is her turn: for place 4, Hazel
    // + 1 to Hazel + 3 go first. Place 1 has no rivals at all, which makes the event invalid
    // instead of won.
    const auto enterAs = [this](const char* title, int place, int secondsLeft = Hour) {
        const int event = addEvent({.title = title}, secondsLeft);
        for (int i = 1; i < place; ++i) addEntry(event, Hazel + i);
        addEntry(event, code);
        return event;
    };
    const int second = enterAs("Second", 2), fourth = enterAs("Fourth", 4, 2 * Hour),
              sixth = enterAs("Sixth", 6, 3 * Hour);
    const int alone = enterAs("Alone", 1, 4 * Hour), running = enterAs("Still on", 2, Day);
    // Five hours end the first four events, which had one to four hours left, and leave the one
    // with a day running.
    passTime(5 * Hour);
    comeAgain();
    openEvents();
    press("i_enter_frame");
    player.takePicture("lbevent-attended");
    // Gathers the names of the visible marks in a row. The prefix "ev" is short enough to catch
    // both "event_" and "evnet_", and names ending in "label" are left out because they hold the
    // number, not a mark.
    const auto marksOf = [this](int event) {
        std::vector<std::string> marks;
        for (const Ref<Node>& mark : rowOf(event)->findByName("event_ranking_layer")->children())
            if (mark->isVisible() && mark->name().starts_with("ev") && !mark->name().ends_with("label"))
                marks.push_back(mark->name());
        return marks;
    };
    EXPECT_THAT(marksOf(second), ElementsAre("event_ranking_first"));
    EXPECT_EQ(textIn(rowOf(fourth), "event_ranking_label"), "4");
    EXPECT_THAT(marksOf(sixth), ElementsAre("evnet_ranking_fail"));
    EXPECT_THAT(marksOf(alone), ElementsAre("event_invalid"));

    // The last event ends while its row is on screen. The client has to notice this by its own
    // clock, since no /lbeventcheck may be sent.
    passTime(Day);
    press(rowOf(running), "event_bg");
    EXPECT_TRUE(player.sees(text(911038)));
    press("button_001");
    EXPECT_THAT(marksOf(running), ElementsAre("event_settlement"));
    EXPECT_EQ(sent("/lbeventcheck"), 0);
}

TEST_F(Entering, AnEventThatEndsOnScreenTakesNothingMore)
{
    arrive();
    // Each event gets one hour and an entry of Hazel's, so that passTime(Hour) ends it with
    // something on the page to vote for.
    const auto begin = [this](const std::string& title) {
        addEntry(addEvent({.title = title}, Hour), Hazel);
        comeAgain();
        openEvents();
        openEvent(title);
    };
    const auto readsThatItIsOver = [this] {
        EXPECT_TRUE(player.sees(text(911038)));
        press("button_001");
    };

    begin("On its page");
    passTime(Hour);
    player.wait(1);
    EXPECT_EQ(player.read("event_end_time_label"), text(1954));
    // Both the vote and the attempt to take part must be stopped on the client. The second one
    // also leads away from the ended event, to the list of her entries.
    voteOn(0);
    readsThatItIsOver();
    press("button_10057");
    readsThatItIsOver();
    EXPECT_EQ(page(), "enter");
    EXPECT_EQ(sent("/lbsponsorvote"), 0);

    begin("In the editor");
    makeEntry();
    // The event ends between making the look and sending it. She falls back to the dressing room
    // and is told once more when she tries again; only after that does the same button make an
    // ordinary post.
    passTime(Hour);
    press("button_70040");
    readsThatItIsOver();
    ASSERT_TRUE(reaches(GameNumber::FreeDressRoom));
    press("done_button");
    readsThatItIsOver();
    EXPECT_TRUE(bookOf(code).posts.empty());
    EXPECT_EQ(model().enterCount, 0);
    go("done_button", GameNumber::LookBookEdit); // for everybody to see
    press("lb_show_button");
    press("diary_frame_ok_btn");
    go("button_70040", GameNumber::LookBookHomePage);
    // The ordinary post must have cut the way back to the event, so the key may not lead to its
    // scene.
    player.pressBack();
    player.wait(2);
    EXPECT_NE(shown(), GameNumber::LBEventScene) << "where she would meet the ended event";
    expectBooksBalance();

    comeAgain();
    openEvents();
    passTime(2 * Day);
    press("lb_hot01_layer");
    readsThatItIsOver();
    EXPECT_FALSE(player.find("lb_hot01_layer"));
}

TEST_F(Entering, TheFirstPageFollowsTheWeek)
{
    arrive();
    setWeek(2, 50);
    comeAgain();
    openEvents();
    EXPECT_EQ(player.read("enter_number_label"), "50/50");
    passTime(Week);
    player.wait(1);
    // The labels are joined: "0/50" entries and "0/4" sponsored events give "0/500/4".
    EXPECT_EQ(player.read("enter_number_label") + player.read("sponsor_number_label"), "0/500/4");
}

TEST_F(Entering, FiftyEntriesOrFullSlotsKeepHerOnThePage)
{
    arrive();
    setWeek(0, 50);
    comeAgain();
    openEvents();
    press("lb_hot01_layer");
    press("button_10057");
    EXPECT_TRUE(player.sees(text(911037)));

    // One post fewer than the free places, as the entry added below fills the last one. The 48
    // keeps her under the limit of 50, so that it is the full diary that stops her this time.
    for (int i = 1; i < outside::freePostSlots; ++i) publish(code, viewOf("A look"));
    setWeek(0, 48);
    addEntry(addEvent({.title = "Entered"}), code);
    comeAgain();
    openEvents();
    press("lb_hot01_layer");
    press("button_10057");
    EXPECT_TRUE(player.sees(text(912105)));
    press("button_001");
    // The message leads to the choice of posts to take down. Her entry has the event's icon there,
    // but no button to vote.
    const Node* mark = player.find("lbevent_icon");
    ASSERT_TRUE(mark);
    EXPECT_FALSE(mark->parent()->findByName("lb_event_vote_btn"))
        << "among the posts to take down, her entry is marked";
}

TEST_F(Entering, AnEntryWhoseAnswerWasLostIsHersOnTheEventsPage)
{
    arrive();
    openEvents();
    press("lb_hot01_layer");
    makeEntry();
    // Only the reply is lost, so the server has the entry while the editor reports a failure. Back
    // on the event's page it must appear all the same, as number 16 after the 15 that were there.
    loseNextReply("/lbreleaselog");
    press("button_70040");
    press("diary_frame_close");
    go("btn_back", GameNumber::FreeDressRoom);
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LBEventScene));
    EXPECT_TRUE(player.seesSoon("My entry", 3));
    EXPECT_FALSE(player.sees("Take part"));
    EXPECT_EQ(player.read("event_participant_label"), "16");
}

TEST_F(Entering, EventsThatBeginWhileSheIsHereHaveVotes)
{
    arrive();
    player.wait(1);
    // With the whole Duration left, these events begin at this moment, after she has arrived.
    // There is no comeAgain here on purpose: the votes have to be there without it.
    const int event = addEvent({.title = "Just begun"}, lookbook_events::Duration);
    for (const int owner : {Hazel, Hazel + 2}) addEntry(event, owner);
    const std::string popular = addEntry(addEvent({.title = "Likewise"}, lookbook_events::Duration), Hazel + 1);
    makePopular(popular);
    openEvents();
    openEvent("Just begun");
    EXPECT_EQ(player.read("vote_label"), "3/3");
    voteOn(0);
    EXPECT_EQ(player.read("vote_label"), "2/3");
    // The owners block her while their entries are still on her screen, so the second vote is
    // refused by a message. Once the event is opened anew, both entries are gone and the count is
    // 0.
    servers.game.change([&](outside::World& world) {
        for (const int owner : {Hazel, Hazel + 2}) outside::block(world, owner, code);
    });
    voteOn(1);
    EXPECT_TRUE(player.sees(text(700145)));
    backToMap();
    openEvents();
    openEvent("Just begun");
    EXPECT_TRUE(player.find("event_look_empty_layer"));
    EXPECT_EQ(player.read("event_participant_label"), "0");

    backToMap();
    openLookbook();
    press(cardOf(popular), "lb_event_vote_btn");
    EXPECT_TRUE(postOf(popular).voters.contains(code)) << "in the feed";
    expectBooksBalance();
}

TEST_F(Entering, TheIconOfAPostInTheFeedLeadsToItsEvent)
{
    arrive();
    const std::string entry = addEntry(addEvent({.title = "From the feed"}), Hazel);
    makePopular(entry);
    comeAgain();
    openLookbook();
    LookBookLogItem* card = cardOf(entry);
    press(card, "lb_event_vote_btn");
    EXPECT_TRUE(postOf(entry).voters.contains(code));

    press(card, "lbevent_icon");
    ASSERT_TRUE(reaches(GameNumber::LBEventScene));
    player.wait(0.6);
    EXPECT_EQ(player.read("event_name_label"), "From the feed");
    // The vote given on the card in the feed comes off the same three that the event's page
    // counts.
    EXPECT_EQ(player.read("vote_label"), "2/3");
    go("btn_back", GameNumber::LookBookHomePage);
    expectBooksBalance();
}

TEST_F(Entering, TheServersSwitchClosesTheDoor)
{
    arrive();
    // Set after arriving, so that it acts on the client that is already running. A value of 1
    // shuts the events, and she stays on the home page.
    GameManager::getInstance()->functionSwitches["lb_spont_atv"] = 1;
    openLookbook();
    press("lbevent_bg");
    EXPECT_TRUE(player.sees(text(1154)));
    EXPECT_EQ(shown(), GameNumber::LookBookHomePage);
}

TEST_F(Entering, ATaskLeadsThereAndBothSidesCountSponsoringAndEntering)
{
    enum { Sponsor = 1, Enter = 2 };
    OtherTables tables;
    std::vector<DailyTaskTemplate> tasks{DailyTaskTemplate::get(Sponsor), DailyTaskTemplate::get(Enter)};
    // The two daily tasks are turned into the types 78 and 79 before she arrives, so that client
    // and server both work with the changed table from the start.
    tasks[0].Para1 = "78", tasks[1].Para1 = "79";
    tables.set(tasks);
    arrive();
    roadOfTask(79)->take(PBase::getInstance());
    ASSERT_TRUE(reaches(GameNumber::LBEventScene));
    player.wait(0.6);
    press("button_10048");
    fillIn("set_name", "Hers");
    press("item_01_layer"), press("button_10048"), press("button_40128"), press("button_001");
    openEvent("Hers");
    makeEntry();
    go("button_70040", GameNumber::LookBookHomePage);
    for (const int task : {Sponsor, Enter})
        EXPECT_EQ(GameManager::getInstance()->dailyTasks.at(task).progress, 1) << task;
    // The client counts progress by task and the server counts by type, so each side is checked
    // with its own keys.
    onServer([](outside::Player& her) {
        for (const int type : {78, 79}) EXPECT_EQ(her.state<outside::Tasks>().day.counts[type], 1) << type;
    });
    expectBooksBalance();
}
