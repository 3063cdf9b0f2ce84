/*
 * Compares two views of the same event: its own page and the one in the dialog. A first reward is
 * claimed on the own page and must be gone in the dialog; a second is claimed there and must be
 * gone on the own page. The numbers told on the own page are kept as text and held against the
 * dialog's. One view is closed before the other opens, and whether a dialog exists decides how a
 * reward is tapped.
 */
#include "tests/event_dialog/Browsing.h"

namespace {

// An event whose rewards can be claimed on its own page and on the dialog's.
struct Twin {
    struct Page {
        // Nodes: a tap on the first shows the rewards, one on the second claims the reward whose number stands for "%",
        // and the third tells how far she is.
        std::string tab, reward, count;
    };

    int event, first, second; // two rewards that she can claim
    // The event's own scene, and the page of the dialog that lies over the map.
    Page own, over;
};

class Twins : public Browsing {
protected:
    void openTab(const std::string& tab)
    {
        // An empty name means that the rewards are in view without a tap.
        if (!tab.empty()) tap(tab);
    }
    void openOwnPage(const Twin& twin)
    {
        ASSERT_TRUE(openEvent(twin.event));
        player.wait(1);
        openTab(twin.own.tab);
    }
    void openPageOver(const Twin& twin)
    {
        visit(twin.event);
        openTab(twin.over.tab);
    }

    // How often a tap on the reward asks for it. What can't be seen isn't tapped.
    std::size_t claimsOf(std::string place, int reward)
    {
        const std::size_t before = sent(Claim);
        // Puts the number into the pattern: "tier_%/reward_icon" and 1 give "tier_1/reward_icon".
        // The pattern must hold a "%", as replace throws when find has come back with nothing.
        place.replace(place.find('%'), 1, std::to_string(reward));
        // On the own page "#" leads to tapReward(), which takes the number. In the dialog "#1" is
        // looked up like any other name, and a place that isn't there leaves the count at 0.
        if (!dialog && place.starts_with('#'))
            tapReward(reward);
        else if (at(place))
            tap(place);
        const std::size_t claims = sent(Claim) - before;
        // The card has to be put away before the next step, but it only comes when something was
        // claimed.
        if (claims > 0) take();
        return claims;
    }

    // The event's own page says "Daisies:14" and "Collected: 2/7", the dialog's only the numbers.
    std::array<std::string, 2> toldOnOwnPage(const Twin& twin) const
    {
        return {read(twin.own.count), read("collect_label")};
    }
    void expectSameNumbers(const Twin& twin, const std::array<std::string, 2>& own) const
    {
        // This label is named after the kind of page, so its name is built from the page's
        // template.
        const std::string collected = pageTemplateOf(page()->activityType)->name("$_collect_owned_label");
        // Needed before the comparison: every text ends with an empty one, so a label that can't
        // be read would pass as equal.
        EXPECT_FALSE(read(twin.over.count).empty());
        EXPECT_THAT(own[0], testing::EndsWith(read(twin.over.count)));
        EXPECT_THAT(own[1], testing::EndsWith(read(collected)));
    }
};

TEST_F(Twins, KnowWhatWasClaimedAMomentAgoOnTheOther)
{
    arrive({.items = {{Daisies, 90}}, .day = EveryPage, .prepare = [](outside::Player& her) {
                auto& progress = her.state<outside::EventProgress>();
                // Sets each event far enough for two rewards. The Apprentice's tasks are counted
                // by their own numbers, and 201 and 202 are the two that are claimed later.
                progress.counters = {{Hamper, {{0, 30}}},
                                     {LowTide, {{0, 30}}},
                                     {Marmalade, {{0, 85}}},
                                     {Apprentice, {{101, 2}, {102, 200}, {201, 1}, {202, 500}}},
                                     {Loyal, {{0, 3}}}};
                progress.shares = {{Bouquet, 3}};
            }});
    // Hamper and LowTide share these names, so they are written once.
    const Twin::Page tiers{"gift_switch_layer", "#%", "activity02_consumption_label"},
        tiersOver{"activity02_switch_bg", "#%", "activity02_consumption_num_text_label"};
    const Twin twins[] = {
        {Festival,
         1,
         2,
         {"gift_switch_layer", "#%", "activity01_consumption_label"},
         {"activity01_switch_bg", "#%", "activity01_consumption_num_text_label"}},
        {Hamper, 0, 1, tiers, tiersOver},
        {LowTide, 0, 1, tiers, tiersOver},
        {Bouquet,
         0,
         1,
         {"gift_switch_layer", "#%", "total_mine_label"},
         {"activity13_switch_bg", "#%", "mine_num_label"}},
        {Marmalade,
         0,
         1,
         {"", "tier_%/reward_icon", "lovepoint_txt_label"},
         {"activity11_switch_bg", "#%", "activity02_consumption_num_text_label"}},
        {Loyal,
         0,
         1,
         {"", "tier_%/reward_icon", "recharge_times_label"},
         {"", "#%/button_40102", "activity18_collect_label"}},
        {Apprentice,
         201,
         202,
         {"day_2", "claim_%", "all_task_num_label"},
         {"day_2/day_btn", "task_%/task_reward_layer", "task_200/task_num_label"}},
    };
    for (const Twin& twin : twins) {
        SCOPED_TRACE(twin.event);
        openOwnPage(twin);
        // The numbers are read after the claim and before the way back, while the own page is
        // still up. The dialog must then ask 0 times for the first reward and once for the second.
        EXPECT_EQ(claimsOf(twin.own.reward, twin.first), 1u);
        auto told = toldOnOwnPage(twin);
        backToMap();

        openPageOver(twin);
        expectSameNumbers(twin, told);
        EXPECT_EQ(claimsOf(twin.over.reward, twin.first), 0u);
        EXPECT_EQ(claimsOf(twin.over.reward, twin.second), 1u);
        leave();

        openOwnPage(twin);
        // The same in the other direction: what was claimed in the dialog must not be offered
        // here. The numbers are read afresh, since the second claim may have changed them.
        EXPECT_EQ(claimsOf(twin.own.reward, twin.second), 0u);
        told = toldOnOwnPage(twin);
        backToMap();
        openPageOver(twin);
        expectSameNumbers(twin, told);
        leave();
    }
    expectBooksBalance();
}

TEST_F(Twins, CountThePresentsOfTheGridThatAreStillThere)
{
    come();
    onServer([](outside::Player& her) {
        // Every task already in the player's counters is set to 5000. Coming again afterwards lets
        // the game learn of it before the page opens.
        for (auto& [task, done] : her.state<outside::EventProgress>().counters[Quilt]) done = 5000;
    });
    comeAgain();
    ASSERT_TRUE(openEvent(Quilt));
    tap("sudoku_reward_icon"); // its own page gives the grand one first
    take();
    backToMap();
    visit(Quilt);
    EXPECT_TRUE(at("sudoku_reward_claim_icon"));
    EXPECT_EQ(read("sudoku_reward_count_label"), "0/6");
}

} // namespace
