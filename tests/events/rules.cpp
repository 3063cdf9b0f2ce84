// What the client offers, the server must give; and what it doesn't offer, the server must refuse.
#include "outside/server/Rules.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Levels.h"
#include "config/tables/Purchases.h"
#include "config/tables/Studios.h"
#include "config/tables/Tasks.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/pieces/Countdown.h"
#include "events/pieces/Ranks.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Events.h"
#include "outside/server/events/Orders.h"
#include "outside/server/events/Teams.h"
#include "outside/server/friends/Returns.h"
#include "outside/server/shops/Purchases.h"
#include "tests/support/EventJourney.h"
#include "tests/support/Wire.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using enum ActivityType;
using Ids = std::vector<int>;
constexpr int Gold = ItemId::Gold;

class EventRules : public EventJourney {
protected:
    // What the client would offer, as the indexes of the rewards that can be taken now. The event
    // must have a row.
    static Ids available(int event)
    {
        Ids ids;
        for (const ActivityAwardInfo& reward : ActivityHelper::getRewards(ActivityTemplate::get(event)))
            if (reward.state == RewardState::Available) ids.push_back(reward.rewardIndex);
        return ids;
    }
    static bool hasDot(int event) { return ActivityHelper::isHaveCanGetActivityReward(ActivityTemplate::find(event)); }
    // The server's code.
    int claim(int event, int reward)
    {
        // Forgets earlier claims, so that the wait below and the reply that is read belong to this
        // one.
        servers.journal.clear();
        // Sent without asking whether the client would offer it, because the server has to refuse
        // such claims by itself.
        ActivityModel::sendGetActivityRewardReq(ActivityTemplate::get(event), reward);
        player.waitUntil([this] { return servers.journal.count("/rcvactivityreward") > 0; });
        // Gives the client a few frames to book the reply before a test looks at her items.
        player.step(3);
        const std::string reply = servers.journal.last("/rcvactivityreward")->answered;
        // The 5 skips the key with its quotes and colon, and stoi stops at the first character
        // that is no digit.
        return std::stoi(reply.substr(reply.find("\"rt\":") + 5));
    }
};

TEST_F(EventRules, BothSidesJudgeEveryTypeAlike)
{
    // The rewards in available can be taken, and the one in refused must be turned down with the
    // code given. An event with none available also proves that its dot stays dark.
    struct Case {
        ActivityType type;
        Ids available;
        int refused, code;
    };
    const Case cases[] = {
        {Exchange, {0}, 1, 1},
        {TreasureMap, {0}, 2, 9},
        {FavorPoints, {0}, 1, 2},
        {ActivityType::RechargeReward, {0}, 1, 9},
        {AccumulatedRecharge, {0}, 1, 2},
        {LoginRewards, {0}, 1, 2},
        {LimitedLottery, {0}, 1, 2},
        {FullServer, {0}, 1, 2},
        {FullServerPackages, {}, 0, 2},
        {ClothingDesign, {0, 100}, 200, 2},
        {TreasureHunt, {0}, 1, 2},
        {LimitedDyeing, {0}, 1, 2},
        {ClothingDesignNew, {0}, 1, 2},
        {CampExchange, {100}, 0, 1},
        {CampFight, {0}, 1, 2},
        {PassAward, {0}, 100000, 2},
        {MysteryShop, {}, 0, 9},
    };
    const auto idOf = [](ActivityType type) { return static_cast<int>(type); };
    std::vector<ActivityTemplate> rows;
    for (const Case& one : cases) {
        // The id of each event is the number of its type, so the ids used further down lead to
        // these rows. The first reward has a goal or price of 2, which she meets, and the last one
        // of 500, which she doesn't.
        rows.push_back(eventRow(idOf(one.type), one.type, {{Gold, 5, 2}, {0, 0, 0}, {Gold, 7, 500}}));
        // The share she gets below is 3. It meets the 3 of FullServer and misses the 4 of
        // FullServerPackages, so the second has nothing to give.
        rows.back().Para = one.type == PassAward ? "102401" : one.type == FullServerPackages ? "4" : "3";
    }
    tables.set(rows);
    // An entry under the id of the reward's item replaces it: the accumulated recharge brings two
    // lanterns and no gold.
    tables.set<::RechargeReward>({{.Key = std::to_string(Gold), .item1ID = Lanterns, .item1Num = 2}});
    // Key 9 is written second and would also sort second as text. It still has to be reward 0, as
    // that is the one she can take; reward 1 with its 500 is out of reach.
    tables.set<ActivityAwardTemplate>({{.Key = "10", .activityId = 12, .itemId = Gold, .itemNum = 1, .tokenNum = 500},
                                       {.Key = "9", .activityId = 12, .itemId = Gold, .itemNum = 1, .tokenNum = 90}});
    tables.set<DesignReward>({{.Key = "1", .ItemId1 = Gold, .ItemNum1 = 1, .Num = 2},
                              {.Key = "2", .ItemId1 = Gold, .ItemNum1 = 1, .Num = 3}});
    // Rewards of the second column start at index 100000 and belong to those who bought the pass.
    // She has the 2 tokens but no purchase, so she gets the first column alone.
    tables.set<PassTemplate>(
        {{.Key = "1", .TokenNum = 2, .ItemA1 = Gold, .NumA1 = 1, .ItemB1 = Gold, .NumB1 = 9, .ActivityId = 30}});
    tables.set<DyeingActivity>({{.Key = "1", .colour1 = 320007, .colour2 = 320008, .activityId = 28}});
    // The camps have goods of their own. She is in camp 2, so index 100 is offered and index 0,
    // which belongs to camp 1, is refused.
    tables.set<ExchangeTemplate>({{.Key = "320002", .TokenNum = 333, .Discount = 85, .Camp = 1, .activityId = 38},
                                  {.Key = "320004", .TokenNum = 333, .Discount = 85, .Camp = 2, .activityId = 38}});
    servers.game.change([](outside::World& world) {
        // The goal of 2 thus becomes 2 * 6 = 12, just reached, while 500 becomes 3000.
        for (const int event : {17, 25}) world.rows<outside::EventTotal>()[event].sum = 12; // the tables scale by 6
    });
    // The server's record is prepared before she arrives, so the client learns of this progress in
    // the usual way when it logs in.
    arrive({.items = {{Daisies, 100}}, .prepare = [](outside::Player& known) {
                auto& progress = known.state<outside::EventProgress>();
                // Exactly the goal of the first reward, so a comparison that asked for more than
                // the goal would fail.
                for (const int event : {15, 7, 22, 30}) progress.add(event, 2);
                progress.add(26, 2, 1);
                progress.shares = {{17, 3}, {25, 3}};
                progress.designs[23] = progress.designs[37] = {{1320001, 1}, {1320002, 4}};
                progress.camp = 2;
            }});
    servers.game.change([this](outside::World& world) {
        // The fight keeps its members in the world's rows, under the event and her player code,
        // and not in her own progress.
        world.rows<outside::CampFighter>()[{40, code}] = {.camp = 2, .contribution = 2};
    });
    // The client would hear of her contribution in a reply that isn't asked for here, so it is set
    // to the server's number by hand.
    ActivityModel::getInstance()->campContribution = 2;

    for (const Case& one : cases) {
        const int event = idOf(one.type);
        SCOPED_TRACE(event);
        EXPECT_EQ(available(event), one.available);
        // The dot is computed separately from the list of rewards, so the two have to be compared.
        EXPECT_EQ(hasDot(event), !one.available.empty());
        for (const int reward : one.available) {
            EXPECT_EQ(claim(event, reward), 0);
            // Asking again gets 3, whatever the type: nothing is given twice.
            EXPECT_EQ(claim(event, reward), 3);
        }
        // A goal that isn't reached gets 2 and a reward that doesn't exist gets 9, as the index -1
        // shows for every type.
        EXPECT_EQ(claim(event, one.refused), one.code);
        EXPECT_EQ(claim(event, -1), 9);
        // Her claims must be remembered by the client as well, or it would go on offering what the
        // server now refuses.
        EXPECT_EQ(available(event), Ids());
    }
    // Three claims cost 2 each. The goods of the camp cost 333 less 85 percent, which is 49.95 and
    // is charged as 50, so 44 daisies are left.
    EXPECT_EQ(count(Daisies), 100 - 3 * 2 - 50);
    EXPECT_EQ(count(Lanterns), 2);
    expectBooksBalance();

    nextDay();
    // The login calendar opens its second reward with the day. The same index was refused the day
    // before.
    EXPECT_EQ(available(10), Ids{1});
    EXPECT_EQ(claim(10, 1), 0);
    expectBooksBalance();
    passTime(31 * 24 * 3600);
    // The second account hasn't taken this reward, so the answer can't be the 3 of a repeated
    // claim.
    EXPECT_EQ(secondAccount().askAnew("/rcvactivityreward", R"("activity_id":6,"reward_id":0)"), 9) << "it is over";
}

TEST_F(EventRules, WhatSheHasReachedAndNotTakenComesByMailOnce)
{
    using outside::Items;
    struct Case {
        ActivityType type;
        // An empty list means that no letter may come at all; such a case gets no entry in
        // expected.
        Items left; // when she has taken the first reward of the hunt
        const char* para = "";
    };
    // Some sums come from several parts. The recharge gives its whole row as one reward, 5 + 7 =
    // 12. The pass gives both columns, 1 + 9 = 10, because it was bought this time. The daily
    // goals add a lantern for the finished day to the 4 gold of its goal.
    const Case cases[] = {
        {Exchange, {}}, // she can pay for the goods, and hasn't
        {SpentTokens, {{Gold, 5}}},
        {ActivityType::RechargeReward, {{Gold, 12}}},
        {TaskGrid, {{Gold, 5}}},
        {LoginRewards, {{Gold, 5}}},
        {LimitedLottery, {{Gold, 1}}},
        {RecallFriends, {{Gold, 5}, {ItemId::Diamonds, 10}}},
        {DayTasks, {{Lanterns, 3}}},
        {FullServer, {{Gold, 12}}, "3"}, // the neighbours have done the rest
        {AccumulatedRecharge, {{Lanterns, 2}}},
        {ClothingDesign, {{Gold, 1}}},
        {FullServerPackages, {}, "4"}, // her own share is too small
        {TreasureHunt, {}},
        {PassAward, {{Gold, 10}}, "102401"},
        {ClothingDesignNew, {{Gold, 5}}},
        {LimitedOrders, {{Gold, 8}}},
        {AnniversaryReview, {{Gold, 9}}},
        {EventChapter, {{Gold, 6}}},
        {DailyGoals, {{Gold, 4}, {Lanterns, 1}}},
    };
    std::vector<ActivityTemplate> rows;
    std::map<std::string, Items> expected;
    for (const auto& [type, left, para] : cases) {
        rows.push_back(eventRow(static_cast<int>(type), type, {{Gold, 5, 2}, {Gold, 7, 500}}));
        rows.back().Para = para;
        // The letters are recognised by their titles, which are made of the event's name, so each
        // row needs a name of its own.
        if (!left.empty()) expected[rows.back().Name + " is over"] = left;
    }
    rows.back().OpenType = 2; // a level opens the week
    tables.set(rows);
    tables.set<::RechargeReward>({{.Key = std::to_string(Gold), .item1ID = Lanterns, .item1Num = 2}});
    // Four tasks are enough here: the first three make up the top row, and the fourth keeps the
    // line below it unfinished.
    tables.set<ActivityTaskTemplate>({{.Key = "1", .Para1 = "11", .Para3 = "1", .Index = 1, .ActivityId = 9},
                                      {.Key = "2", .Para1 = "11", .Para3 = "1", .Index = 2, .ActivityId = 9},
                                      {.Key = "3", .Para1 = "11", .Para3 = "1", .Index = 3, .ActivityId = 9},
                                      {.Key = "4", .Para1 = "11", .Para3 = "9", .Index = 4, .ActivityId = 9}});
    tables.set<ActivityAwardTemplate>({{.Key = "9", .activityId = 12, .itemId = Gold, .itemNum = 1, .tokenNum = 90}});
    // She finishes 101 and not 201, so the gold of the second day must be missing from the letter.
    tables.set<EventTaskTemplate>({{.Key = "101", .para1 = "11", .para3 = "2", .rewardId = Lanterns, .rewardNum = 3},
                                   {.Key = "201", .para1 = "11", .para3 = "1", .rewardId = Gold, .rewardNum = 3}});
    tables.set<DesignReward>({{.Key = "1", .ItemId1 = Gold, .ItemNum1 = 1, .Num = 2}});
    // Her 2 tokens reach the first row and not the second, which would add another 10 gold.
    tables.set<PassTemplate>(
        {{.Key = "1", .TokenNum = 2, .ItemA1 = Gold, .NumA1 = 1, .ItemB1 = Gold, .NumB1 = 9, .ActivityId = 30},
         {.Key = "2", .TokenNum = 9, .ItemA1 = Gold, .NumA1 = 1, .ItemB1 = Gold, .NumB1 = 9, .ActivityId = 30}});
    tables.set<LimitOrderTemplate>({{.Key = "1", .RewardID1 = Gold, .RewardNum1 = 8, .EventID = 44}});
    tables.set<MemoryActivity>({{.Key = "1", .Type = "FriendsNum", .Para2 = "0", .RewardId = Gold, .RewardNum = 9}});
    // The goals of the first day can be finished, while 201 names another level and stays open.
    // Its gold and the lantern of 200 must not be sent.
    tables.set<DailyGoalTemplate>({{.Key = "100", .para1 = "200", .rewardId = Lanterns, .rewardNum = 1},
                                   {.Key = "101", .para1 = "10", .para2 = "101", .rewardId = Gold, .rewardNum = 4},
                                   {.Key = "200", .para1 = "200", .rewardId = Lanterns, .rewardNum = 1},
                                   {.Key = "201", .para1 = "10", .para2 = "999", .rewardId = Gold, .rewardNum = 4}});
    tables.set<ActivityChapterTemplate>({{.Key = "41", .activityId = 41}});
    tables.set<LevelRewardTemplate>({{.Key = "4101", .Onetime1id = "10001", .Onetime1amounts = 6}});
    servers.game.change([](outside::World& world) {
        for (const int event : {17, 25}) world.rows<outside::EventTotal>()[event].sum = 12;
    });
    arrive({.items = {{Daisies, 100}}, .prepare = [this](outside::Player& known) {
                auto& progress = known.state<outside::EventProgress>();
                for (const int event : {2, 7, 22, 30}) progress.add(event, 2);
                // Task 4 has no progress, so the top row is the one complete line, and its 5 gold
                // are all that the grid owes.
                progress.counters[9] = {{1, 1}, {2, 1}, {3, 1}, {4, 0}};
                progress.add(16, 2, 101);
                progress.add(26, 2, 1);
                progress.shares = {{17, 3}, {25, 3}};
                progress.designs[23] = progress.designs[37] = {{1320001, 1}, {1320002, 4}};
                // The purchase that Para of the pass refers to. Without it the letter would hold 1
                // gold and not 10.
                known.state<outside::Purchases>().packages[102401].count = 1;
                known.state<outside::Recaller>().returned[13] = {{200001, 0}, {200002, 1}};
                // The order is finished the moment she arrives, so its reward is ready but not
                // collected.
                known.state<outside::OrderBook>() = {.event = 44, .row = 1, .finish = now()};
                known.eventStarts[102] = now();
                known.goals[101] = 0;
                known.waitingRewards = {102, 4101};
            }});
    // One reward is taken by hand, to show that a letter brings just what is left. An assertion,
    // because all that follows depends on it.
    ASSERT_EQ(claim(26, 0), 0);

    const auto letters = [this] {
        std::map<std::string, Items> found;
        onServer([&](outside::Player& her) {
            // Letters with the same title are added together, so an event that wrote twice would
            // show double the items and fail the comparison.
            for (const outside::Mail& mail : her.mails)
                if (mail.title.ends_with(" is over")) outside::add(found[mail.title], mail.items);
        });
        return found;
    };
    // Coming back while the events still run must bring nothing, since she can yet take the
    // rewards herself.
    comeAgain();
    EXPECT_TRUE(letters().empty());
    passTime(40 * 24 * 3600);
    comeAgain();
    // The whole maps are compared, so a letter too many fails just like one that is missing or
    // holds the wrong items.
    EXPECT_EQ(letters(), expected);
    expectBooksBalance();

    // The same events come again, long after those letters have gone.
    for (ActivityTemplate& row : rows) row.StartTime = 2030022011;
    tables.set(rows);
    // The first visit falls into the second run and the next one after its end. She did nothing in
    // it, so no letter is due.
    for (const int days : {10, 40}) {
        passTime(days * 24 * 3600);
        comeAgain();
    }
    EXPECT_TRUE(letters().empty());
}

TEST_F(EventRules, ABeginnerGetsNoLettersAboutEventsThatSheHasNotSeen)
{
    std::vector<ActivityTemplate> rows{eventRow(1, LoginRewards, {{Gold, 5, 0}}),
                                       eventRow(3, ActivityType::RechargeReward, {{Gold, 5, 2}}),
                                       eventRow(2, DailyGoals)};
    rows.back().OpenType = 2; // a level opens the week
    tables.set(rows);
    tables.set<DailyGoalTemplate>({{.Key = "101", .para1 = "10", .para2 = "101", .rewardId = Gold, .rewardNum = 4}});
    // Level 104 makes the difference for the login event: with 103 cleared she couldn't see it and
    // gets no letter, and with 104 she gets one.
    for (const auto& [cleared, letters] : {std::pair(103, 0u), std::pair(104, 1u)}) {
        arrive({.cleared = cleared, .prepare = [this](outside::Player& known) {
                    // The level's event counts from her own start and needs this entry. It was
                    // opened for her and has a finished goal, so its letter comes in both rounds.
                    known.eventStarts[2] = now();
                    known.goals[101] = 0;
                    // Progress that she paid for is owed to her however far she has played.
                    known.state<outside::EventProgress>().add(3, 2);
                }});
        comeAgain();
        passTime(40 * 24 * 3600);
        comeAgain();
        EXPECT_EQ(lettersCalled(rows.front().Name + " is over").size(), letters) << cleared;
        EXPECT_EQ(lettersCalled(rows[1].Name + " is over").size(), 1u) << "she has paid for it";
        EXPECT_EQ(lettersCalled(rows.back().Name + " is over").size(), 1u) << cleared;
    }
}

TEST_F(EventRules, ADaysTasksCountWhenItHasComeAndTheDayBeforeIsDone)
{
    tables.set<ActivityTemplate>({eventRow(1, DayTasks)});
    // Type 11 counts cleared levels, and type 200 is finished by the other tasks of its day, which
    // is why its goal can be 0.
    const auto task = [](int id, int type, int goal) {
        return EventTaskTemplate{.Key = std::to_string(id),
                                 .para1 = std::to_string(type),
                                 .para3 = std::to_string(goal),
                                 .rewardId = Lanterns,
                                 .rewardNum = 1};
    };
    tables.set<EventTaskTemplate>({task(101, 11, 1), task(102, 200, 0), task(201, 11, 2), task(202, 200, 0),
                                   task(301, 11, 1), task(302, 200, 0)});
    arrive();
    // A goal of 0 must not make the task of the whole day free: 101 is still open, so the server
    // refuses.
    EXPECT_EQ(claim(1, 102), 2);
    clearLevel(101);
    // The second clear would take 201 to 1 of 2 if it counted ahead of time. That 201 later needs
    // two more clears and not one is what tells the difference.
    clearLevel(101); // too early for day 2
    EXPECT_EQ(available(1), (Ids{101, 102}));
    EXPECT_EQ(claim(1, 102), 0);
    expectBooksBalance();

    // Two days on it is day 3, so the dates alone would allow all tasks. What still holds back 301
    // is the unfinished second day.
    passTime(2 * 24 * 3600);
    clearLevel(101);
    clearLevel(101); // finishes day 2, and doesn't count for day 3 yet
    // 102 was taken before and is gone from the list. 201 and 202 came together with the second
    // clear.
    EXPECT_EQ(available(1), (Ids{101, 201, 202}));
    // The clear that finished day 2 isn't counted a second time for day 3, and the server must see
    // this as the client does.
    EXPECT_EQ(claim(1, 301), 2);
    // The first clear after day 2 is done, and 301 wants no more than one.
    clearLevel(101);
    EXPECT_EQ(claim(1, 301), 0);
    expectBooksBalance();
}

TEST_F(EventRules, BothSidesDrawTheSameGrids)
{
    ActivityTemplate grid = eventRow(1, TaskGrid, std::vector<std::array<int, 3>>(8, {Lanterns, 1, 0}));
    grid.StartTime = 2030010811;
    // Ends an hour before the next event begins two days later, so the two grids are never open
    // together.
    grid.OpenTime = 47;
    ActivityTemplate nextEvent = grid;
    nextEvent.Key = "2";
    nextEvent.StartTime = 2030011011;
    tables.set<ActivityTemplate>({grid, nextEvent});
    std::vector<ActivityTaskTemplate> tasks;
    // The keys run from 11 to 22 for the first event and from 31 to 42 for the second, so an id
    // tells both the event and the place in the grid.
    for (const int event : {1, 2})
        for (int n = 1; n <= 12; ++n) // the first column takes one level, all others two
            tasks.push_back({.Key = std::to_string(event * 20 - 10 + n),
                             .Para1 = "11",
                             .Para3 = n % 3 == 1 ? "1" : "2",
                             .Index = n,
                             .ActivityId = event});
    tables.set(tasks);
    arrive();
    // Must leave no trace. If it counted, the clear of the next day would be the second one and
    // finish the whole grid at once.
    clearLevel(101); // before it opens
    nextDay();
    clearLevel(101);
    EXPECT_EQ(available(1), Ids{3});
    EXPECT_EQ(claim(1, 0), 2);
    // Reward 6 is for the whole grid, and it can't be had while lines are open.
    EXPECT_EQ(claim(1, 6), 2);
    // The second level finishes the two other columns, and with them all the rows.
    clearLevel(101);
    for (int line = 0; line < 6; ++line) EXPECT_EQ(claim(1, line), 0);
    expectBooksBalance();

    nextDay();
    // The grid has moved on overnight: its last task is now the twelfth, 10 + 12 = 22, and was not
    // among the first nine.
    EXPECT_EQ(ActivityHelper::getTask9BoxConfigByActivityId(1).back()->id(), 22);
    // The reward for a finished grid is there to be taken on the day after, when the new grid is
    // already shown.
    EXPECT_EQ(available(1), Ids{6});
    EXPECT_EQ(claim(1, 6), 0);
    EXPECT_EQ(count(Lanterns), 8);
    expectBooksBalance();

    nextDay();
    comeAgain();
    EXPECT_EQ(available(2), Ids{}) << "a grid finished in one event is none in the next";
    // The server has to agree, although her record of the first event still holds a finished grid.
    EXPECT_EQ(claim(2, 6), 2);
}

TEST_F(EventRules, DotsTellOfThingsToDoAndPagesCountToTheirLastHours)
{
    std::vector<ActivityTemplate> rows;
    for (const ActivityType type : {Bargain, CampFight, CampChoice, LimitedOrders, RecycleShop, WorldBoss})
        rows.push_back(eventRow(static_cast<int>(type), type));
    // Bargaining stops 24 hours before the event ends, which is why the two countdowns below are a
    // day apart.
    rows[0].Para = "24";
    tables.set(rows);
    arrive({.items = {{Daisies, 1}}});
    ActivityModel& model = *ActivityModel::getInstance();
    // Starts from what the client lists as open, so an event that is hidden or over can't have a
    // dot here.
    const auto dots = [] {
        Ids ids = ActivityHelper::getOpenActivitys();
        std::erase_if(ids, std::not_fn(hasDot));
        return ids;
    };
    // The order still has a minute to run, so there is nothing to collect and event 44 shows no
    // dot yet.
    model.limitOrderInfo = {
        .orderId = 1, .finishTime = static_cast<int>(now()) + 60, .status = LimitOrderInfo::Running};
    EXPECT_EQ(dots(), (Ids{20, 42, 46}));
    EXPECT_THAT(countdownText(rows[0], CountTo::NextPhase), testing::StartsWith("Bargaining ends in 28"));
    EXPECT_THAT(countdownText(rows[0]), testing::StartsWith("Ends in 29"));

    // Brings the events into their last day. The minute of the order is long over, so 44 gets its
    // dot.
    passTime(29 * 24 * 3600);
    model.selectedCamp = model.campContribution = 1;
    // A tie counts as a win for both camps, and she has contributed, so the reward of event 40 can
    // be claimed.
    model.campScoreMap = {{1, 5}, {2, 5}};
    GameManager::getInstance()->activityData.setActivityPlane(18, 1, 0);
    EXPECT_EQ(dots(), (Ids{18, 40, 44, 46}));
    // The total must agree with the dots: one for each of the four events.
    EXPECT_EQ(ActivityHelper::getAllCanClaimCount(), 4);
    EXPECT_THAT(countdownText(rows[1], CountTo::NextPhase), testing::StartsWith("Results stay for 22"));

    // The ending doesn't follow from the last digit alone: 12 takes th while 22 takes nd. From a
    // thousand on, the digits are grouped with commas.
    for (const auto& [rank, text] : std::map<int, std::string>{
             {1, "1st"}, {12, "12th"}, {22, "22nd"}, {1003, "1,003rd"}, {1000000, "1,000,000th"}})
        EXPECT_EQ(ActivityModel::numTransformRank(rank), text);
}

TEST(InvitationCodes, NameOnePlayerOrNobody)
{
    // The largest value is the limit of a 32-bit int, where a careless sum while decoding would
    // overflow.
    for (const int player : {7, 1000, 123456, 2147483647}) {
        const std::string code = ActivityHelper::userCode2InvitationCode(player);
        EXPECT_GE(code.size(), 5u);
        // Each code has to lead back to the player it was made from.
        EXPECT_EQ(ActivityHelper::invitationCode2UserCode(code), player) << code;
    }
    // Leaving out a character must not lead to some other player.
    std::string tooShort = ActivityHelper::userCode2InvitationCode(123456);
    tooShort.pop_back();
    std::string tooLarge = ActivityHelper::userCode2InvitationCode(2147483647);
    // Changes just the last character of the code with the largest number. The result must be
    // turned down and not wrap round to another player's number.
    tooLarge.back() = ActivityHelper::userCode2InvitationCode(1008).back();
    // 0 stands for nobody, so text that a player has mistyped is answered without an exception.
    for (const std::string& code : {tooShort, tooLarge, {""}, {"B"}, {"A0000"}, {"LRRRRRRRRRRR"}, {"bB000"}, {"B1000"}})
        EXPECT_EQ(ActivityHelper::invitationCode2UserCode(code), 0) << code;
}

TEST(Ranks, AreSharedByEqualScores)
{
    const auto ranksOf = [](AfterTie after) {
        std::vector<GuessScoreRank> rows;
        // The rows go in sorted from the highest score down, as equal scores are neighbours here.
        for (const int score : {9, 9, 7, 7, 0}) rows.push_back({.score = score});
        rankWithTies(rows, after);
        Ids ranks;
        for (const GuessScoreRank& row : rows) ranks.push_back(row.rank);
        return ranks;
    };
    // Skip counts the rows above, so after two firsts comes the third. Next counts the different
    // scores, so the same row is second. The rank is written into the rows themselves, and a score
    // of 0 gets one too.
    EXPECT_THAT(ranksOf(AfterTie::Skip), ElementsAre(1, 1, 3, 3, 5));
    EXPECT_THAT(ranksOf(AfterTie::Next), ElementsAre(1, 1, 2, 2, 3));
}

} // namespace
