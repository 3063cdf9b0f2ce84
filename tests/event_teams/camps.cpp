/*
 * Plays a tug of war between two camps from both ends: through the client's own buttons, and
 * through requests that extra accounts send straight to the game server. The scenes choose a camp,
 * hand items in for Pennants and let the clock run past the close of scoring to the end of the
 * event, when unclaimed prizes arrive in a letter. Time moves for client and server together, so
 * whatever belongs to one phase must be done before passTime leads into the next.
 */
#include "outside/server/events/Events.h"
#include "tests/event_teams/Teams.h"

namespace {

// From day 7 four days, and from day 9 two, lead to day 11, when scoring is closed and a winner is
// named. One more day ends the event and brings the letter.
constexpr int Choice = 3805, Fight = 3806, FirstDay = 7, ThirdDay = 9;
constexpr int Sun = ActivityModel::Bright, Moon = ActivityModel::Dark;
constexpr char Letter[] = "The Great Tug of War is over";
constexpr int Sash = 433801; // of the winners

// Gives the inside of a request body, without the outer braces, as askAnew expects it here. The id
// is written out and must stay equal to Fight.
std::string handIn(const std::string& items) { return R"("activity_id":3806,"items":{)" + items + "}"; }

class Camps : public Teams {
protected:
    // Puts the camp straight into the saved progress, so no choosing request is needed. The lambda
    // copies camp because it runs after this function has returned.
    static Start memberOf(int camp, int seashells)
    {
        return {.items = {{Seashells, seashells}}, .day = FirstDay, .prepare = [camp](outside::Player& her) {
                    her.state<outside::EventProgress>().camp = camp;
                }};
    }
    void tapRow(int row, const std::string& button)
    {
        tapIn("popup_contribution_quantity0" + std::to_string(row) + "_layer", button);
    }
    // If the event won't open, the ASSERT ends only this helper; the test that called it runs on.
    void comeBackAfter(int64_t seconds)
    {
        closePopups();
        backToMap();
        passTime(seconds);
        comeAgain();
        ASSERT_TRUE(openEvent(Fight));
        player.wait(1);
    }
};

TEST_F(Camps, SheJoinsHandsInAndWins)
{
    arrive({.items = {{Seashells, 8}, {Lanterns, 60}}, .day = ThirdDay});
    const int diamonds = count(ItemId::Diamonds);
    openList();
    player.wait(1);
    player.takePicture("camps-popup");
    tap("camp_title_text01_icon");
    tap("button_001");
    EXPECT_EQ(sent("/choosehalloweencamp"), 0u);
    expectCountsOnce("/choosehalloweencamp", [this] { tap("camp_title_text02_icon"), tap("button_002"); });
    EXPECT_EQ(model().selectedCamp, Sun);
    EXPECT_EQ(count(ItemId::Diamonds), diamonds);
    player.takePicture("camps-welcome");
    tap("button_001");
    EXPECT_FALSE(player.find("camp_choose_bg"));

    ASSERT_TRUE(openFromList(Fight));
    player.wait(1);
    EXPECT_EQ(player.read("secondcamp_name_label"), "Sun Camp:361");
    EXPECT_TRUE(player.find("camp_choice_icon") && !player.find("camp_choice01_icon"));
    tapReward(0);
    EXPECT_TRUE(player.sees("First earn more Pennants. Still missing: 5"));
    tap("activity_contribution_icon");
    tap("exchange_btn");
    EXPECT_EQ(sent("/halloweencampredeem"), 0u);
    // Three steps up and one down select 2 of 8 seashells. The second row is already at its
    // maximum, so the further plus must leave it at 60. Each item is worth one Pennant: 2 + 60 =
    // 62, which lifts the camp from 361 to 423.
    for (const char* button : {"plus_icon", "plus_icon", "plus_icon", "reduce_icon"}) tapRow(1, button);
    for (const char* button : {"max_icon", "plus_icon"}) tapRow(2, button);
    EXPECT_TRUE(player.sees("2/8") && player.sees("60/60"));
    player.takePicture("camps-hand-in");
    tap("exchange_btn");
    tap("cancel_btn");
    EXPECT_EQ(sent("/halloweencampredeem"), 0u);
    tap("exchange_btn");
    tap("frame_bg");
    player.takePicture("camps-warning");
    expectCountsOnce(
        "/halloweencampredeem", [this] { tap("ok_btn"); }, [this] { tapTwice("exchange_btn"); });
    EXPECT_EQ(player.read("popup_num_label"), "Pennants:62");
    EXPECT_TRUE(player.sees("0/6") && player.sees("0/0"));
    tapRow(2, "plus_icon");
    EXPECT_TRUE(says("2745"));
    tap("popup_close_icon", 3);
    EXPECT_EQ(player.read("secondcamp_name_label"), "Sun Camp:423");
    player.takePicture("camps-fight");

    tap("camp_title_text01_icon");
    player.takePicture("camps-ranking");
    EXPECT_TRUE(player.find("dark_emblem") && player.sees("36"));
    tapBeside();
    tap("camp_title_text02_icon");
    tap("title_refresh", 1.2);
    EXPECT_EQ(sent("/halloweencampranking"), 3u);
    EXPECT_TRUE(player.find("bright_emblem") && player.sees("62"));
    tapIn("item01_layer", "item_reward");
    EXPECT_TRUE(player.sees("x4000"));
    tapBeside();
    tapBeside();
    EXPECT_FALSE(player.find("top_popup_bg"));

    expectCountsOnce("/rcvactivityreward", [this] { tapReward(0); });
    takeRewards();
    EXPECT_EQ(model().campContribution, 62);
    tap("claim_btn");
    EXPECT_TRUE(says("2738"));

    comeBackAfter(2 * Day);
    EXPECT_EQ(player.read("secondcamp_name_label"), "Sun Camp:659") << "its neighbours have pulled, too";
    EXPECT_EQ(player.read("wincampname_label"), "Sun Camp");
    player.takePicture("camps-won");
    tap("activity_contribution_icon");
    EXPECT_TRUE(says("2412"));
    expectCountsOnce("/halloweencampreceive", [this] { tapTwice("claim_btn"); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 50);
    EXPECT_TRUE(player.find("receive_claimed_icon") && !player.find("claim_btn"));
    EXPECT_TRUE(lettersCalled(Letter).empty());

    passTime(Day);
    // The earlier message has to be gone, or the check after the tap could pass on the old text.
    EXPECT_FALSE(says("2412", 0));
    const std::size_t asked = sent("/halloweencampranking");
    tap("camp_title_text01_icon");
    EXPECT_TRUE(says("2412")) << "the event has ended under her eyes";
    EXPECT_EQ(sent("/halloweencampranking"), asked);
    expectBooksStayBalanced();
    const auto letters = lettersCalled(Letter);
    ASSERT_EQ(letters.size(), 1u);
    // Her letter joins the prize of the first rank and the goals she left unclaimed. Both hold
    // diamonds, so the amounts are added: 80 + 20 = 100. The winners' share is absent because she
    // has claimed it.
    const outside::Items ofTheFirst{{ItemId::Gold, 4000}, {ItemId::Diamonds, 80}, {363501, 1}};
    outside::Items expected{{30001, 15}, {ItemId::Diamonds, 20}, {383802, 1}, {323803, 1}}; // all goals but one
    for (const auto& [item, count] : ofTheFirst) expected[item] += count;
    EXPECT_EQ(letters.front().items, expected);
}

TEST_F(Camps, ACoinChoosesOnThePageAndBringsAPresent)
{
    arrive({.day = FirstDay});
    const int diamonds = count(ItemId::Diamonds);
    ASSERT_TRUE(openEvent(Choice));
    player.takePicture("camps-choice");
    tap("random_bg");
    tap("button_002");
    player.waitFor("item_detail");
    player.wait(1);
    tapBeside();
    player.wait(1);
    tap("button_001");
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 20);
    // The coin may land on either camp, so the expected picture follows the model. Sun is the
    // first camp on this page, though the fight page names it in secondcamp_name_label.
    EXPECT_TRUE(player.find(model().selectedCamp == Sun ? "first_camp_bg" : "second_camp_bg"));
    EXPECT_FALSE(player.find("random_bg"));
    player.takePicture("camps-chosen");
    go("back_button", GameNumber::ActivityListScene);
    EXPECT_FALSE(player.find("camp_choose_bg"));
    expectBooksStayBalanced();
}

TEST_F(Camps, WhoeverHandsInIsAskedToJoinFirst)
{
    arrive({.items = {{Seashells, 1}}, .day = FirstDay});
    ASSERT_TRUE(openEvent(Fight));
    player.wait(1);
    tap("activity_contribution_icon");
    EXPECT_FALSE(player.find("exchange_btn"));
    // The page behind the popup has an icon of the same name, which opens a ranking, so the search
    // is limited to the popup.
    tapIn("event_42_camp_choose_popup", "camp_title_text01_icon");
    tap("button_002");
    tap("button_001");
    EXPECT_TRUE(player.find("camp_choice01_icon")) << "the page marks her camp";
    tap("activity_contribution_icon");
    EXPECT_TRUE(player.find("exchange_btn"));
}

TEST_F(Camps, TheLosersGetATipUnlessOthersDrawLevel)
{
    arrive(memberOf(Sun, 6));
    wire::Player &friend1 = secondAccount(memberOf(Sun, 50)), &rival = secondAccount(memberOf(Moon, 50));
    ASSERT_EQ(friend1.askAnew("/halloweencampredeem", handIn(R"("53002":3)")), 0);
    ASSERT_EQ(rival.askAnew("/halloweencampredeem", handIn(R"("53002":1)")), 0);
    ASSERT_TRUE(openEvent(Fight));
    player.wait(1);
    EXPECT_EQ(player.read("secondcamp_name_label"), "Sun Camp:140");
    EXPECT_EQ(player.read("firstcamp_name_label"), "Moon Camp:152");
    tap("activity_contribution_icon");
    // All 6 seashells less one make 5, which lifts Sun from 140 to 145. The rival reads that total
    // from the server, so the check doesn't rest on what the client shows.
    for (const char* button : {"max_icon", "reduce_icon"}) tapRow(1, button);
    tap("exchange_btn");
    tap("ok_btn");
    rival.askAnew("/halloweencampinfo", R"("activity_id":3806)");
    EXPECT_EQ(rival.number("/campbright"), 145);

    // The last seashell is selected and the warning opened before the clock moves. Confirming it
    // and trying again from the popup must both be stopped in the client, so the number of sent
    // requests stays the same.
    tapRow(1, "max_icon");
    tap("exchange_btn");
    const std::size_t handedIn = sent("/halloweencampredeem");
    passTime(4 * Day);
    tap("ok_btn");
    EXPECT_TRUE(says("2412")) << "scoring has closed while she read the warning";
    player.wait(3);
    tap("exchange_btn");
    EXPECT_TRUE(says("2412")) << "scoring has closed over her popup";
    EXPECT_EQ(sent("/halloweencampredeem"), handedIn);
    closePopups();
    player.wait(1);
    EXPECT_EQ(player.read("wincampname_label"), "Moon Camp");
    comeBackAfter(0);
    tap("claim_btn");
    EXPECT_TRUE(says("2738"));
    EXPECT_EQ(sent("/halloweencampreceive"), 0u);
    EXPECT_NE(friend1.askAnew("/halloweencampreceive", R"("activity_id":3806)"), 0);
    EXPECT_NE(friend1.askAnew("/halloweencampredeem", handIn(R"("53002":5)")), 0) << "scoring has closed";

    // She hears of it only when the page asks.
    go("back_button", GameNumber::ActivityListScene);
    // This closes the gap exactly and makes a draw. The row is changed directly because the server
    // no longer takes items by now.
    servers.game.change([&](outside::World& world) {
        world.rows<outside::CampFighter>().at({Fight, friend1.code}).contribution += 43;
    });
    ASSERT_TRUE(openFromList(Fight));
    player.wait(1);
    EXPECT_EQ(player.read("wincampname_label"), "Moon Camp & Sun Camp");
    tap("reward_icon");
    takeRewards();
    EXPECT_EQ(rival.askAnew("/halloweencampreceive", R"("activity_id":3806)"), 0);
    EXPECT_NE(rival.askAnew("/halloweencampreceive", R"("activity_id":3806)"), 0);
    EXPECT_NE(secondAccount(memberOf(Moon, 0)).askAnew("/halloweencampreceive", R"("activity_id":3806)"), 0);
    expectBooksBalance();

    passTime(Day);
    for (wire::Player* she : {&friend1, &rival}) {
        she->askAnew("/halloweencampinfo", R"("activity_id":3806)");
        ASSERT_EQ(lettersCalled(Letter, she->code).size(), 1u);
        // The draw made friend1 a winner after her claim had been refused, so her letter holds the
        // sash. The rival has claimed hers and gets a letter without it.
        EXPECT_EQ(lettersCalled(Letter, she->code).front().items.contains(Sash), she == &friend1)
            << "only what wasn't claimed is sent";
    }
}

TEST_F(Camps, TheServerTakesOnlyWhatCountsAndEachRunBeginsAnew)
{
    // Two choice rows stand for two runs. The second starts later, but within the four days that
    // pass below, so it is refused at first and accepted at the end, when the camp of the first
    // run has been cleared.
    ActivityTemplate again = eventRow(3, ActivityType::CampChoice), first = eventRow(1, ActivityType::CampChoice);
    first.OpenTime = 48;
    again.StartTime = 2030011011;
    tables.set<ActivityTemplate>({first, again, eventRow(Fight, ActivityType::CampFight)});
    arrive();
    wire::Player& she = secondAccount({.items = {{Seashells, 5}, {Lanterns, 5}, {Daisies, 5}}});
    EXPECT_NE(she.askAnew("/halloweencampredeem", handIn(R"("53002":1)")), 0) << "she has no camp";
    for (const char* wrong : {R"("activity_id":1,"camp_id":3)", R"("activity_id":3,"camp_id":1)"})
        EXPECT_NE(she.askAnew("/choosehalloweencamp", wrong), 0) << wrong;
    ASSERT_EQ(she.askAnew("/choosehalloweencamp", R"("activity_id":1,"camp_id":2)"), 0);
    EXPECT_NE(she.askAnew("/choosehalloweencamp", R"("activity_id":1,"camp_id":1)"), 0);
    // The last body asks for 6 of an item she owns 5 of. Its valid seashell must not be taken
    // either, since the next request needs all 5.
    for (const char* wrong : {"", R"("53001":1)", R"("53002":0)", R"("53002":-1)", R"("53002":1,"53003":6)"})
        EXPECT_NE(she.askAnew("/halloweencampredeem", handIn(wrong)), 0) << wrong;
    ASSERT_EQ(she.askAnew("/halloweencampredeem", handIn(R"("53002":5,"53003":2)")), 0);
    EXPECT_EQ(she.number("/myscore"), 7);

    passTime(4 * Day);
    she.ask("/getsave");
    EXPECT_EQ(she.number("/save/camp"), 0);
    EXPECT_EQ(she.askAnew("/choosehalloweencamp", R"("activity_id":3,"camp_id":1)"), 0);
}

} // namespace
