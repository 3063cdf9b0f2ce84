/*
 * Plays a player's return after a long absence, first through the game's screens and then through
 * bare server requests. The stories move the server's clock to create the gap, so the greeting,
 * the daily gifts, the tasks and the friend's code all depend on how much time has passed since
 * she was last seen. Counts are compared exactly, which is why the starting items are set by hand.
 * The last story leaves the return aside and checks the order of the popups on arrival.
 */
#include "outside/server/friends/Returns.h"
#include "events/ActivityHelper.h"
#include "tests/event_stories/Stories.h"
#include "tests/support/Wire.h"

namespace {

constexpr int Thread = 1002801, Lace = 1002802, Dye = 1102801;

class Returning : public StoryJourney {
protected:
    // The clock has to move before she comes again, because the gap is measured at that entry.
    void comeBackAfter(int days)
    {
        servers.game.shiftClock(int64_t{days} * Day);
        comeAgain(true);
    }
    static std::string task(int number) { return "task_detail_layer_" + std::to_string(number); }
    // A failed assertion leaves this helper alone, not the story that called it, so later steps
    // still run and may fail in turn.
    void tapAway()
    {
        ASSERT_TRUE(player.waitFor("item_detail"));
        player.wait(1);
        player.tap(Vec2{10, 10});
        player.wait(1);
    }
    void enterCode(const std::string& text)
    {
        tap("code_enter_note_label_field");
        player.type(text);
        player.wait(0.5);
    }
};

TEST_F(Returning, WhatElseTheMapHasForHerWaitsForTheGreeting)
{
    // The greeting is left in two ways: with the back key, or by going on to the tasks. In the
    // second case the other popup has to wait until the task page is closed as well.
    for (const bool turnsToTasks : {false, true}) {
        // Setting lastSeen 14 days back while the player is being prepared makes her very first
        // arrival a return, without a second visit.
        arrive({.day = 20, .popups = true, .prepare = [this](outside::Player& her) {
                    her.state<outside::Homecoming>().lastSeen = now() - 14 * Day;
                }});
        ASSERT_TRUE(player.waitFor("jump_btn"));
        player.wait(2);
        EXPECT_FALSE(player.find("recharge_button"));
        if (!turnsToTasks) player.pressBack();
        player.wait(2);
        if (turnsToTasks) {
            tap("jump_btn", 2);
            EXPECT_TRUE(player.find("checkin_gift_layer_1"));
            EXPECT_FALSE(player.find("recharge_button"));
            player.tap(Vec2{10, 10});
            player.wait(2);
        }
        EXPECT_TRUE(player.find("recharge_button"));
        closePopups();
    }
}

TEST_F(Returning, SheIsGreetedWithGiftsAndTasks)
{
    // Diamonds start at 0 so that the later totals of 20 and 50 are exactly what the return has
    // paid.
    arrive({.items = {{Thread, 1}, {Lace, 1}, {ItemId::Diamonds, 0}}});
    const int friendCode = secondAccount().code;
    onServer([](outside::Player& her) { her.name = "<br>Ivy"; }, friendCode);
    comeBackAfter(14);
    ASSERT_TRUE(player.waitFor("jump_btn"));
    player.wait(1);
    player.takePicture("stories-welcome");
    tap("jump_btn", 1.5);

    tapIn("checkin_gift_layer_2", "checkin_gift_icon");
    EXPECT_EQ(readIn("checkin_gift_layer_2", "gift_count_label"), "x2000") << "tomorrow's is only shown";
    player.takePicture("stories-return");
    expectCountsOnce("/getrecalltasksignreward", [this] { tapIn("checkin_gift_layer_1", "checkin_gift_icon", 0); });
    tapAway();
    EXPECT_TRUE(findIn("checkin_gift_layer_1", "reward_icon"));

    // The second tab holds the next day's tasks. They carry the limit icon until midnight has
    // passed, which the end of this story checks.
    tapIn("page_tab_layer_2", "tab_touch");
    EXPECT_TRUE(findIn(task(1), "limit_icon"));
    player.takePicture("stories-return-locked");
    tapIn("page_tab_layer_1", "tab_touch");
    EXPECT_FALSE(findIn(task(2), "button_40070")) << "materials are found by the way";
    tapIn(task(1), "button_40070", 0);
    ASSERT_TRUE(reaches(GameNumber::DesignStudio));
    player.wait(1);
    tap("tab_dress");
    tap("make_button", 4);
    tapAway();
    // One dress made and one level cleared must finish all three tasks of the day, since the loop
    // below claims them with nothing done in between.
    clearLevel(101, {{Thread, 3}, {Dye, 1}});
    player.pressBack();
    ASSERT_TRUE(player.waitFor(task(1)));
    player.wait(2);
    player.takePicture("stories-return-done");

    for (const int number : {1, 2, 3}) {
        // The button for the whole day must stay away until the third task is claimed; after the
        // loop it is tapped.
        EXPECT_FALSE(player.find("button_40007"));
        expectCountsOnce("/getrecalltaskreward", [&] { tapIn(task(number), "button_40069", 0); });
        tapAway();
    }
    player.tap("button_40007");
    tapAway();
    EXPECT_EQ(count(ItemId::Diamonds), 20);

    // Three entries get the same tip: a text that is no valid code, her own code, and her friend's
    // plain number instead of its invitation form.
    for (const std::string& wrong :
         {std::string("GBRR"), ActivityHelper::userCode2InvitationCode(code), std::to_string(friendCode)}) {
        enterCode(wrong);
        expectTip("button_40071", "2480");
    }
    std::string typed = ActivityHelper::userCode2InvitationCode(friendCode);
    std::ranges::transform(typed, typed.begin(), [](char letter) { return std::tolower(letter); });
    enterCode(typed);
    // The refusal keeps the code unused, so the same code can be entered a second time, now with a
    // blank at its end.
    refuseNext("/receiverecallcode");
    const std::size_t before = sent("/receiverecallcode");
    tap("button_40071", 4);
    EXPECT_EQ(sent("/receiverecallcode"), before + 1) << "small letters pass for capitals";
    enterCode(typed + " ");
    expectCountsOnce("/receiverecallcode", [this] { player.tap("button_40071"); });
    tapAway();
    // The 20 from the tasks and 30 for the code.
    EXPECT_EQ(count(ItemId::Diamonds), 50);
    EXPECT_FALSE(player.find("code_submit_layer"));
    EXPECT_TRUE(player.sees("<br>Ivy Lv.1 has called you back.")) << "her name is no markup";
    onServer(
        [this](outside::Player& her) { EXPECT_TRUE(her.state<outside::Recaller>().returned[3413].contains(code)); },
        friendCode);

    expectBooksStayBalanced();
    closePopups();
    tap("return_button", 1.5);
    tapIn("page_tab_layer_2", "tab_touch");
    EXPECT_TRUE(findIn(task(1), "limit_icon"));
    nextDay(); // under her eyes
    player.wait(1);
    EXPECT_TRUE(findIn("checkin_gift_layer_2", "Sprite_154"));
    EXPECT_FALSE(findIn(task(1), "limit_icon"));
    // With the day that has just passed this makes five days since her return, and by then the
    // page and its button must be gone.
    passTime(4 * Day);
    player.wait(2);
    EXPECT_FALSE(player.find("checkin_gift_layer_2") || player.find("return_button"));
}

TEST_F(Returning, TheServerWelcomesOnlyWhoWasAwayAndGivesEachThingOnce)
{
    arrive();
    wire::Player &away = secondAccount(), &regular = secondAccount();
    const auto codeOf = [](int who) { return R"("activity_id":3413,"recall_code":)" + std::to_string(who); };
    // Asking counts as a visit. The regular player is refused after 13 days and again 2 days
    // later, while the other one, silent for all 15, is welcomed below.
    for (const int days : {13, 2}) {
        passTime(days * Day);
        EXPECT_NE(regular.ask("/getrecalltaskstatus"), 0);
    }
    EXPECT_NE(regular.askAnew("/receiverecallcode", codeOf(code)), 0);

    ASSERT_EQ(away.ask("/getrecalltaskstatus"), 0);
    EXPECT_FALSE(away.has("/recall_task_sign/2"));
    EXPECT_NE(away.askAnew("/getrecalltasksignreward", R"("sign_id":2)"), 0);
    EXPECT_EQ(away.askAnew("/getrecalltasksignreward", R"("sign_id":1)"), 0);
    EXPECT_NE(away.askAnew("/getrecalltasksignreward", R"("sign_id":1)"), 0);
    // Nothing has been done yet, as progress is first written further down.
    for (const char* task : {R"("taskid":101)", R"("taskid":100)"})
        EXPECT_NE(away.askAnew("/getrecalltaskreward", task), 0) << task;
    for (const int nobody : {away.code, 987654}) EXPECT_NE(away.askAnew("/receiverecallcode", codeOf(nobody)), 0);
    // A return has room for one caller: the second code belongs to a real player too and is still
    // refused.
    EXPECT_EQ(away.askAnew("/receiverecallcode", codeOf(code)), 0);
    EXPECT_NE(away.askAnew("/receiverecallcode", codeOf(regular.code)), 0);

    onServer(
        [](outside::Player& her) {
            her.state<outside::Homecoming>().progress = {{101, 1}, {102, 3}, {103, 1}, {202, 4}};
        },
        away.code);
    // Task 103 is claimed and 101 is not, so the letter at the end has taken and untaken rewards
    // to tell apart.
    EXPECT_EQ(away.askAnew("/getrecalltaskreward", R"("taskid":103)"), 0);
    passTime(Day);
    EXPECT_EQ(away.ask("/getrecalltaskstatus"), 0); // the gift of this day stays where it is
    passTime(4 * Day);
    EXPECT_NE(away.askAnew("/getrecalltasksignreward", R"("sign_id":2)"), 0);
    passTime(Day);
    EXPECT_NE(away.askAnew("/getrecalltaskreward", R"("taskid":101)"), 0);
    const auto letters = lettersCalled("It's good to have you back", away.code);
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters.front().items,
              (outside::Items{{ItemId::Gold, 2500}, {ItemId::Stamina, 15}, {ItemId::Diamonds, 20}}))
        << "what she has done and not taken";
}

TEST_F(Returning, TheSeasonIsAnnouncedOnArrivalAndOtherPopupsFollow)
{
    arrive({.day = 38, .popups = true});
    // Up to three other popups may come first. Each round waits up to 2 seconds and presses back
    // only if the season's popup hasn't appeared, so that one is never closed by the loop.
    for (int popups = 0; popups < 3 && !player.waitUntil([this] { return player.find("popup01_layer"); }, 2); ++popups)
        player.pressBack();
    ASSERT_TRUE(player.find("popup01_layer"));
    EXPECT_FALSE(player.find("popup02_layer"));
    player.wait(1);
    player.takePicture("stories-season");
    tap("close_btn", 2);
    EXPECT_FALSE(player.find("popup01_layer"));
    EXPECT_TRUE(player.find("title_close")) << "the next one in the queue";
}

} // namespace
