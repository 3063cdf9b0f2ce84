/*
 * Claims rewards on the pages of the event dialog and checks what the player sees, what the server
 * was asked and what she owns in the end. Items and counters are put in place first, then the page
 * is visited and tapped; take() clears the reward popups before the next tap. Progress changed on
 * the server in mid-test is followed by comeAgain() and a new visit(). Counts of Claim run through
 * a whole test, and expectGrantedOnce() adds two to them, one refused and one granted.
 */
#include "events/ActivityModel.h"
#include "tests/event_dialog/Browsing.h"

namespace {

class Claims : public Browsing {};

TEST_F(Claims, TokensAreExchangedAndCountOnThePageBeside)
{
    // 39 is one short of the 40 Daisies for #0, and the 25 for #1 leave 14. Those 25 are then the
    // amount spent that the page of Hamper shows.
    come({{Daisies, 39}});
    visit(Hamper);
    flip();
    expectTip("#0", "First spend more Daisies. Still missing: 10");
    tap("prev_layer");
    ASSERT_EQ(page()->activityId, Festival);
    flip();
    expectTip("#0", "don't have enough");
    expectGrantedOnce(Claim, "#1");
    take();
    EXPECT_EQ(count(313001), 1);
    EXPECT_EQ(read("activity01_consumption_num_text_label"), "14");
    EXPECT_EQ(read("activity01_collect_owned_label"), "1/7");
    EXPECT_TRUE(at("#1/activity01_exchange_item_claimed"));
    expectTip("#1", "already had this one");

    tap("next_layer");
    EXPECT_EQ(read("activity02_consumption_num_text_label"), "25");
    EXPECT_EQ(read("#1/activity02_receive_list_text01_label"), "Tap to claim");
    const std::size_t before = sent(Claim);
    tapTwice("#1");
    take();
    EXPECT_EQ(sent(Claim), before + 1);
    EXPECT_EQ(read("#1/activity02_receive_list_text01_label"), "Claimed");
    expectTip("#1", "already had this present");
    // The server's refusal with 3 must reach her as words, not as a reward.
    refuseNext(Claim, 3);
    tap("#0", 0.4);
    EXPECT_TRUE(player.sees("claimed already"));
    expectBooksBalance();
}

TEST_F(Claims, AReplyIsBookedWhenItsPageHasGone)
{
    come({{Daisies, 40}});
    visit(Festival);
    // Called directly, and the dialog is turned at once without a wait, so that the reply finds
    // its page gone. The 40 Daisies must still be spent and the item booked.
    page()->onRewardClicked(0);
    dialog->reload(Hamper);
    take();
    EXPECT_EQ(count(323001), 1);
    EXPECT_EQ(count(Daisies), 0);
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    expectBooksBalance();
}

TEST_F(Claims, AnEventThatEndsUnderHerHandsSaysSo)
{
    using enum ActivityType;
    const std::pair<ActivityType, std::vector<std::string>> pages[] = {
        {Exchange, {"#0"}},
        {TreasureMap, {"giftrefresh_button", "chapter_icon"}},
        {FavorPoints, {"jump_btn"}},
        {RecallFriends, {"button_40068"}},
        {GreetingCards, {"jump_btn"}}};
    std::vector<ActivityTemplate> rows;
    for (const auto& [type, buttons] : pages) {
        // The size is read before the row is added, so the events are numbered 1 to 5 in the order
        // of pages. The loop below counts on that order as it turns from page to page.
        rows.push_back(eventRow(static_cast<int>(rows.size()) + 1, type, {{Gold, 5, 1}}));
        rows.back().OpenTime = 2;
    }
    tables.set(rows);
    arrive({.items = {{Daisies, 1}}});
    visit(1);
    flip();
    passTime(3700);
    EXPECT_EQ(read("activity01_time_text_label"), "Time is up");
    for (const auto& [type, buttons] : pages) {
        for (const std::string& button : buttons) expectTip(button, "This event is over");
        if (at("next_layer")) tap("next_layer", 1.2);
    }
}

TEST_F(Claims, TheCalendarGivesOneDayAtATime)
{
    come();
    visit(Mornings);
    flip();
    EXPECT_EQ(read("#0/activity07_reward_list_claim_label"), "Tap to claim");
    // The second day isn't due yet, so the tap must send nothing; after midnight the same cell can
    // be claimed on the page that stayed open.
    tap("#1");
    EXPECT_EQ(sent(Claim), 0u);
    expectGrantedOnce(Claim, "#0");
    take();
    EXPECT_EQ(read("#1/activity07_reward_list_tips_label"), "Tomorrow");
    EXPECT_EQ(read("activity07_collect_owned_label"), "1/7");
    player.takePicture("dialog-calendar");
    expectTip("#0", "already had this present");
    tap("#1");
    EXPECT_EQ(sent(Claim), 2u);
    nextDay();
    EXPECT_EQ(read("#1/activity07_reward_list_claim_label"), "Tap to claim") << "she hasn't left the page";
    tap("#1");
    take();
    expectBooksBalance();
}

TEST_F(Claims, ADaysTasksAreClaimedAndLaterDaysWait)
{
    // 2 finishes task 101, while 50 of 200 leaves 102 unfinished: a tap on the one claims, and on
    // the other sends nothing.
    const auto count = [](outside::Player& her) {
        her.state<outside::EventProgress>().counters[Apprentice] = {{101, 2}, {102, 50}};
    };
    arrive({.day = 8, .prepare = count});
    visit(Apprentice);
    EXPECT_FALSE(at("activity12_tasklist_layer"));
    EXPECT_TRUE(at("day_1/day_reddot") && at("day_2/day_reward_icon") && at("day_3/day_locked_layer"));
    EXPECT_FALSE(at("day_2/day_locked_layer")) << "its date has come";
    tap("day_3/day_btn");
    EXPECT_TRUE(at("task_301/task_locked_layer"));
    // Lets the countdowns run before they are compared, so that the task and its day must keep the
    // same time.
    passTime(100);
    player.wait(1);
    EXPECT_EQ(read("task_301/task_opentime_label"), read("day_3/day_locked_time_label"));
    tap("inf_btn");
    player.takePicture("dialog-days-locked");
    tap("inf_btn");
    EXPECT_FALSE(at("inf_btn_choose"));
    tap("day_1/day_btn");
    EXPECT_EQ(read("task_100/task_num_label"), "1/2");
    EXPECT_EQ(read("task_102/task_num_label"), "50/200");
    player.takePicture("dialog-days");
    tap("task_102/task_reward_layer");
    EXPECT_EQ(sent(Claim), 0u);
    expectGrantedOnce(Claim, "task_101/task_reward_layer");
    take();
    EXPECT_TRUE(at("task_101/reward_claimed_icon"));
    EXPECT_TRUE(at("task_100/task_claim_layer")) << "the gold of the reward has finished the other task";
    // A second tap on the chosen day folds its list of tasks away.
    tap("day_1/day_btn");
    EXPECT_FALSE(at("activity12_tasklist_layer"));
    expectBooksBalance();
}

TEST_F(Claims, TheGridShowsItsTasksAndGivesLinesAndThenTheGrandReward)
{
    come();
    visit(Quilt);
    EXPECT_TRUE(at("guide_finger"));
    tap("line_reward_4/vertical_reward_icon", 0.3);
    EXPECT_TRUE(at("present_preview"));
    tap("sudoku_task_4");
    EXPECT_EQ(read("text_task_count_label"), "0/500");
    EXPECT_FALSE(at("guide_finger"));
    player.takePicture("dialog-grid-chosen");
    tap("time_bg");
    EXPECT_FALSE(at("activity06_text_task_layer"));
    EXPECT_EQ(sent(Claim), 0u);

    // Raises the tasks that the server already counts for this event to the number that
    // leadingInt() reads from their Para3. A task without a counter gets none here.
    onServer([](outside::Player& her) {
        for (auto& [task, value] : her.state<outside::EventProgress>().counters[Quilt])
            value = leadingInt(ActivityTaskTemplate::get(task).Para3);
    });
    comeAgain();
    visit(Quilt);
    EXPECT_FALSE(at("sudoku_task_5") || at("sudoku_frame") || at("guide_finger"));
    tap("sudoku_reward_icon");
    EXPECT_EQ(sent(Claim), 0u) << "the lines come first";
    player.takePicture("dialog-grid-bare");
    player.wait(2);
    // take() follows each line, since an open popup would be in the way of the next tap. All six
    // are claimed before the grand reward is tried again.
    for (int line = 0; line < 6; ++line) {
        tap("line_reward_" + std::to_string(line));
        take();
    }
    EXPECT_EQ(read("sudoku_reward_count_label"), "6/6");
    expectGrantedOnce(Claim, "sudoku_reward_icon");
    take();
    EXPECT_EQ(count(323502), 1);

    nextDay();
    EXPECT_TRUE(at("sudoku_task_5")) << "the next grid";
    EXPECT_TRUE(at("sudoku_reward_claim_icon"));
    expectBooksBalance();
}

TEST_F(Claims, AGoalOfTheWholeServerTakesAShareOfHerOwn)
{
    come();
    // The whole server has its 50, but she has added nothing herself, so the tip is about her own
    // share. Once that is 6, the same cell pays out.
    servers.game.change([](outside::World& world) { world.rows<outside::EventTotal>()[Bunting].sum = 50; });
    comeAgain();
    visit(Bunting);
    flip();
    EXPECT_TRUE(at("activity13_0point_layer"));
    expectTip("#0", "your own share is too small");

    onServer([](outside::Player& her) { her.state<outside::EventProgress>().shares[Bunting] = 6; });
    comeAgain();
    visit(Bunting);
    flip();
    expectGrantedOnce(Claim, "#0");
    take();
    EXPECT_TRUE(at("#0/reward_claimed_icon"));
    EXPECT_EQ(read("mine_num_label"), "6");
    tap("#4");
    // Both are from #0, so the tap on #4 has sent nothing.
    EXPECT_EQ(sent(Claim), 2u);
    EXPECT_FALSE(player.sees("x20")) << "the count of the goal before";
    player.takePicture("dialog-whole-server");
}

TEST_F(Claims, PurchasesBringTheGownAndTheTiers)
{
    come({}, {{Gown, {{0, 1}}}, {Loyal, {{0, 1}}}});
    visit(Gown);
    expectGrantedOnce(Claim, "button_40016");
    take();
    EXPECT_EQ(count(323601) + count(383601), 2);
    EXPECT_TRUE(at("activity05_claim"));

    visit(Loyal);
    player.takePicture("dialog-tiers-open");
    tap("#1/button_40102");
    // Both are from the page of Gown; the tap on #1 adds none.
    EXPECT_EQ(sent(Claim), 2u);
    expectGrantedOnce(Claim, "#0/button_40102");
    take();
    EXPECT_EQ(count(313601), 1);
    EXPECT_TRUE(at("#0/claimed_icon"));
    const float open = Player::middleOf(at("#0")).y;
    // Folding moves the list by 304. The second quick tap must not open it again, which would
    // bring the difference back to 0.
    tapTwice("list_turn_btn");
    EXPECT_NEAR(open - Player::middleOf(at("#0")).y, 304, 1) << "it folds, once";
}

TEST_F(Claims, RecipesCostTokensAndGiftBoxesNothing)
{
    arrive({.items = {{Lanterns, 20}}, .day = EveryPage, .prepare = [](outside::Player& her) {
                her.state<outside::EventProgress>().designs[Atelier][1413701] = 1;
            }});
    visit(Atelier);
    // 20 Lanterns are too few for #0; #1 costs 15 and leaves 5, which the gift box must not touch.
    expectTip("#0/button_40101", "don't have enough");
    expectGrantedOnce(Claim, "#1/button_40101");
    take();
    EXPECT_EQ(count(Lanterns), 5);
    expectGrantedOnce(Claim, "gift_100/gift_box");
    take();
    EXPECT_EQ(count(Lanterns), 5);
    EXPECT_EQ(read("activity17_collect_owned_label"), "1/5");
    tap("gift_300/gift_box");
    EXPECT_TRUE(at("gift_300/reward_check_layer"));
    player.takePicture("dialog-designs");
    tap("#1/studio_icon");
    EXPECT_TRUE(reaches(GameNumber::DesignStudio));
}

} // namespace
