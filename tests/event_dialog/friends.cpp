/*
 * Plays the invitation page and the prize wheel, where rewards depend on sharing and on friends
 * who return. One account works the screen, while a second speaks to the server directly and can
 * try requests that no button would send. Items and sent requests are counted around each step to
 * show that a reward comes once. Changes made on the server are followed by a visit, since the
 * page has to show them.
 */
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "engine/text/Label.h"
#include "outside/server/friends/Returns.h"
#include "outside/server/lookbook/GreetingCards.h"
#include "tests/event_dialog/Browsing.h"
#include "tests/support/Wire.h"

namespace {

class Invitations : public Browsing {
protected:
    static constexpr char Spin[] = "/greetcarddraw";

    // Asks about one event and returns the server's answer, where 0 means granted. The extra
    // members are pasted right behind the number, so they must begin with a comma, as in
    // ,"receiver":200004.
    static int ask(wire::Player& who, const std::string& path, int event, const std::string& more = {})
    {
        return who.askAnew(path, R"("activity_id":)" + std::to_string(event) + more);
    }
    // Takes the texts of the labels directly under the three currency layers, in a fixed order, so
    // that two snapshots can be compared as a whole. The scene on show must have all three layers.
    static std::vector<std::string> amountsOnTheMap()
    {
        std::vector<std::string> amounts;
        for (const char* currency : {"stamina_layer", "gold_layer", "diamond_layer"})
            for (const auto& child : PBase::getInstance()->findByName(currency)->children())
                if (const auto* label = dynamic_cast<const Label*>(child.get())) amounts.push_back(label->text());
        return amounts;
    }
    void comeWithSpins(int spins)
    {
        // The spins are set on the server while she arrives, before the visit, so the page opens
        // with that number.
        arrive({.day = EveryPage, .prepare = [spins](outside::Player& her) {
                    her.state<outside::CardChances>().events[Cards].left = spins;
                }});
        visit(Cards);
    }
};

TEST_F(Invitations, SharingHerCodeBringsGoldOnceADay)
{
    come();
    visit(Recall);
    EXPECT_TRUE(player.sees(ActivityHelper::userCode2InvitationCode(code)));
    tap("recall_item_icon", 0.3);
    EXPECT_TRUE(player.sees("x4000"));
    EXPECT_EQ(sent("/sharerecallcode"), 0u);
    // The second round proves that the reward is renewed after nextDay(). Within a round a second
    // tap on the claimed reward must leave the gold at gold + 4000.
    for (int day = 0; day < 2; ++day) {
        tap("button_40068", 2);
        if (day == 0) player.takePicture("dialog-invitation");
        share();
        player.pressBack();
        player.wait(1.5);
        ASSERT_FALSE(player.find("invitation_picture"));
        // Counted after the sharing and before the claim, so that the difference of 4000 is the
        // claim's alone.
        const int gold = count(Gold);
        expectGrantedOnce("/sharerecallcode", "recall_item_icon");
        take();
        EXPECT_EQ(count(Gold), gold + 4000);
        EXPECT_TRUE(at("recall_item_claimed_icon"));
        tap("recall_item_icon");
        EXPECT_EQ(count(Gold), gold + 4000);
        nextDay();
        expectBooksBalance();
        visit(Recall);
    }
    EXPECT_EQ(read("reward_title_label"), "3 Back in the lane") << "residents have answered";
}

TEST_F(Invitations, AFriendWhoEntersTheCodeBringsHerGiftAndATier)
{
    arrive();
    wire::Player& away = secondAccount();
    // Together 15 days go by with comeAgain() after each stretch, while nothing is asked of the
    // second account until it enters the code.
    for (const int days : {8, 7}) {
        passTime(days * 86400);
        comeAgain();
    }
    // Set before the visit, so that the refusal meets the page as it opens. With no friend
    // returned yet, a tap on the present may only show what is in it.
    refuseNext("/getreceiverecallcodeinfo", 9);
    visit(Recall);
    tap("progress_gift_icon", 0.3);
    EXPECT_TRUE(at("present_preview"));
    EXPECT_EQ(sent(Claim), 0u);

    ASSERT_EQ(ask(away, "/receiverecallcode", Recall, R"(,"recall_code":)" + std::to_string(code)), 0);
    // Turning to the page before and back is all that happens between the friend's code and the
    // look at her row, so the turn itself has to bring the new state.
    tap("prev_layer");
    tap("next_layer", 2.5);
    const std::string row = "friend_" + std::to_string(away.code);
    const int diamonds = count(Diamonds);
    expectGrantedOnce("/sharerecallcodegetreward", row + "/reward_gift_icon");
    take();
    EXPECT_EQ(count(Diamonds), diamonds + 10);
    expectGrantedOnce(Claim, "progress_gift_icon");
    take();
    EXPECT_EQ(read("progress_text_label"), "Friends to bring back for this present: 3");

    static constexpr int MovedAway = 7;
    onServer([](outside::Player& her) {
        // A 0 marks a friend whose reward is still to be claimed, a 1 one whose reward was taken.
        // The friend claimed above keeps her entry, because insert only adds keys that are absent.
        her.state<outside::Recaller>().returned[Recall].insert({{200004, 0}, {200008, 0}, {200009, 1}, {MovedAway, 1}});
    });
    visit(Recall);
    // Starts above any row; exchange then hands each height on as the next limit. So the rows must
    // lie strictly below one another: 200008 before 200004, both unclaimed, and the claimed 200009
    // after them.
    float above = 9999;
    for (const int she : {200008, 200004, 200009}) {
        const float y = Player::middleOf(at("friend_" + std::to_string(she))).y;
        EXPECT_LT(y, std::exchange(above, y)) << she;
    }
    EXPECT_TRUE(at(row + "/reward_claimed_icon"));
    EXPECT_EQ(read("friend_" + std::to_string(MovedAway) + "/reward_playerlevel_label"), "Lv.1");
    player.takePicture("dialog-recalled");
}

TEST_F(Invitations, TheServerGivesNothingThatIsNotEarned)
{
    come();
    wire::Player& she = secondAccount(
        {.prepare = [](outside::Player& her) { her.state<outside::Recaller>().returned[Recall][200004] = 0; }});
    // Type 14 earns the spin and type 13 the gold for the code. The requests below are made in
    // between to show that neither kind of sharing pays for the other.
    const auto shareAs = [&](int type) {
        return she.ask("/fbshared", R"("stamina":0,"type":)" + std::to_string(type));
    };
    EXPECT_NE(ask(she, Spin, Cards), 0);
    ASSERT_EQ(shareAs(14), 0);
    EXPECT_NE(ask(she, "/sharerecallcode", Recall), 0) << "that was a card";
    EXPECT_NE(ask(she, Spin, Recall), 0);
    ASSERT_EQ(shareAs(13), 0);
    EXPECT_NE(ask(she, "/sharerecallcodegetreward", Recall, R"(,"receiver":200005)"), 0);
    EXPECT_NE(ask(she, Claim, Recall, R"(,"stamina":0,"reward_id":1)"), 0);

    // The refusals above must not have used up anything, as all four rights are still needed here.
    // Each is granted once and refused when asked for again.
    const std::tuple<const char*, int, const char*> earned[] = {
        {Spin, Cards, ""},
        {"/sharerecallcode", Recall, ""},
        {"/sharerecallcodegetreward", Recall, R"(,"receiver":200004)"},
        {Claim, Recall, R"(,"stamina":0,"reward_id":0)"}};
    for (const auto& [path, event, more] : earned) {
        EXPECT_EQ(ask(she, path, event, more), 0) << path;
        EXPECT_NE(ask(she, path, event, more), 0) << path;
    }
}

TEST_F(Invitations, ASharedCardSpinsTheWheelToWhatTheServerGave)
{
    comeWithSpins(0);
    tap("roll", 1.5);
    EXPECT_EQ(sent(Spin), 0u);
    PBase::getInstance()->showShareLayer(nullptr, {}, 14);
    share();
    player.pressBack();
    player.wait(1.5);
    visit(Cards);
    EXPECT_EQ(read("daily_count_label"), "1/3");

    const std::vector<ItemCount> prizes = AdsLotteryHelper::getDorpRewards(4201);
    // Which prize comes is known only when the wheel has stopped, so all that can come are counted
    // beforehand.
    std::map<int, int> before;
    for (const ItemCount& prize : prizes) before[prize.itemId] = count(prize.itemId);
    const auto purse = amountsOnTheMap();
    tapTwice("roll");
    player.wait(3);
    EXPECT_EQ(amountsOnTheMap(), purse) << "they would tell the prize before the wheel does";
    ASSERT_TRUE(player.waitFor("item_detail", 8));
    EXPECT_EQ(sent(Spin), 1u);
    // The winning segment is the one that stands highest at the end. The height is only the
    // projection: the result is the segment's number, and a 5 picks prizes.at(5), so the segments
    // and the table must share one order.
    const auto highest = std::ranges::max({0, 1, 2, 3, 4, 5, 6, 7}, {}, [this](int segment) {
        return Player::middleOf(at("segment_" + std::to_string(segment) + "/segment_count")).y;
    });
    const ItemCount shown = prizes.at(static_cast<std::size_t>(highest));
    EXPECT_EQ(count(shown.itemId), before[shown.itemId] + shown.count);
    take();
    EXPECT_EQ(read("cost_count_label"), "0");
    expectBooksBalance();
}

TEST_F(Invitations, TheWheelSurvivesWhatGoesWrong)
{
    comeWithSpins(3);
    expectGrantedOnce(Spin, "roll", 1.2);
    player.takePicture("dialog-wheel");
    take();
    EXPECT_EQ(read("cost_count_label"), "2");

    tap("roll", 2);
    dialog->closeDialog();
    take(); // she is told all the same
    expectBooksBalance();
    openList(); // no mask is left in the way
    backToMap();

    visit(Cards);
    // The scripted answer names a prize for which the wheel has no segment to stop at. The card
    // must still come and the button must be usable afterwards.
    script(Spin, R"("reward":{"10001":7})");
    tap("roll", 1.2);
    take();
    EXPECT_TRUE(at("roll")) << "after a prize that isn't on the wheel";
}

} // namespace
