/*
 * Plays the timed events as a player meets them: the button on the map, the list, the pages with
 * their gifts, and the way back. Most steps are real taps, while levels, server replies and the
 * passing of time are set by the test. After paying out, many of the tests compare the client's
 * books with the server's, so a gift that is only shown or paid twice comes to light. A small page
 * made for one test shows how a page leaves for a task and is found again, and the last class
 * repeats the list and a page on other screens.
 */
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "config/tables/Tasks.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityPages.h"
#include "events/ActivityRewardDetailDialog.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "outside/LocalServers.h"
#include "tests/support/EventJourney.h"
#include "tests/support/OnScreen.h"

#include <gmock/gmock.h>

namespace {

constexpr int Festival = 3001, Hamper = 3002, LowTide = 3003, Letters = 3004, LanternNights = 3005;
constexpr int SeasonDay = 38;

class TimedEvents : public EventJourney {
protected:
    using EventJourney::EventJourney;

    std::string title() { return player.read("event_title_label"); }
    // Waits until the change of page is over, because a second tap that comes too soon isn't
    // taken.
    void step(const char* arrow)
    {
        player.tap(arrow);
        player.wait(0.6);
    }
    // Tips carry more than their text.
    bool isTold(const std::string& words)
    {
        // All texts are joined without a gap, so words that are spread over several labels are
        // found as well. It keeps looking for up to a second.
        return player.waitUntil(
            [&] {
                std::string all;
                for (const std::string& text : player.texts()) all += text;
                return all.find(words) != all.npos;
            },
            1);
    }
    std::size_t claimsSent() { return servers.journal.count("/rcvactivityreward"); }
    // False also when the button or its dot isn't there at all, so a test that expects no dot
    // should first make sure of the button.
    bool buttonHasDot() const
    {
        constexpr int DotTag = 24545;
        const Node* button = player.find("event_halloween_button");
        const Node* dot = button ? button->childByTag(DotTag) : nullptr;
        return dot && dot->isVisible();
    }
};

TEST_F(TimedEvents, ALevelBringsTheButtonAndTheFirstTokens)
{
    // The next level is 104, and the event button must not be there until that level has been
    // cleared.
    arrive({.cleared = 103});
    EXPECT_FALSE(player.find("event_halloween_button"));
    player.tap("level_button_004");
    player.wait(1);
    player.takePicture("events-level-drops");
    player.tap("button_40001");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    player.wait(1);
    player.tap("skip_button");
    putOnADress();
    // The result has to be in place before the dress is handed in, for the level is judged then.
    servers.game.change([](outside::World& world) {
        world.scripts[104].push_back({.total = 9000, .rank = outside::A, .items = {{Daisies, 4}}});
    });
    player.tap("submit_button");
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
    // What comes between the rating and the map varies, so dialogues are skipped and anything else
    // is tapped at the corner, for a minute of waiting at most.
    for (int taps = 0; taps < 40 && shown() != GameNumber::ChapterMap; ++taps) {
        if (shown() == GameNumber::Dialogue)
            player.tap("skip_button");
        else
            player.tap(Vec2{10, 10});
        player.wait(1.5);
    }
    backToMap();
    ASSERT_TRUE(player.find("event_halloween_button"));
    EXPECT_TRUE(buttonHasDot());
    player.takePicture("events-map");
    EXPECT_EQ(count(Daisies), 4);
    expectBooksBalance();
}

// By itself: among the other events there is always one that asks for her.
TEST_F(TimedEvents, TheButtonsDotFollowsWhatWaitsEvenInAnEventWithoutEnd)
{
    ActivityTemplate festival = ActivityTemplate::get(Festival);
    // No hours of length means that the event has no end.
    festival.OpenTime = 0;
    tables.set(std::vector{festival});
    arrive({.items = {{Daisies, 3}}});
    ASSERT_TRUE(player.find("event_halloween_button"));
    EXPECT_FALSE(buttonHasDot());
    // Together with the three she has this makes 45 daisies, enough for a gift.
    clearLevel(104, {{Daisies, 42}});
    // The dot needn't follow at once, so a little more than a second is allowed.
    player.wait(1.1);
    EXPECT_TRUE(buttonHasDot());
    // After a new login the dot must come from the save alone, without a level just played.
    comeAgain();
    EXPECT_TRUE(buttonHasDot());
}

TEST_F(TimedEvents, TokensAreExchangedAndWhatIsSpentCounts)
{
    arrive({.items = {{Daisies, 3}}});
    EXPECT_FALSE(ActivityHelper::isHaveCanGetActivityReward(ActivityTemplate::find(Festival)));
    clearLevel(104, {{Daisies, 42}});
    EXPECT_TRUE(ActivityHelper::isHaveCanGetActivityReward(ActivityTemplate::find(Festival)));
    openList();
    EXPECT_TRUE(player.find("activity_reddot"));
    player.takePicture("events-list");
    ActivityScene* scene = openFromList(Festival);
    ASSERT_TRUE(scene);
    EXPECT_TRUE(player.find("gift_switch_count_icon"));
    EXPECT_FALSE(player.find("activity01_consumption_layer"));
    player.takePicture("events-exchange-about");
    player.tap("gift_switch_layer");

    // The first gift costs 40 of the 45 daisies, so 5 are left, and it counts only once.
    expectCountsOnce("/rcvactivityreward", [this] { tapReward(0); });
    takeRewards();
    EXPECT_EQ(count(323001), 1);
    EXPECT_EQ(player.read("activity01_consumption_label"), "Daisies:5");
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/7");
    player.wait(4);
    player.takePicture("events-exchange-gifts");

    // Both refusals, for a gift already taken and for one too dear, have to come from the client
    // itself, so the number of claims must not grow.
    const std::size_t sent = claimsSent();
    tapReward(0);
    EXPECT_TRUE(isTold("already had"));
    // The first tip needs time to go before the next is looked for.
    player.wait(2);
    tapReward(1);
    EXPECT_TRUE(isTold("enough Daisies"));
    EXPECT_EQ(claimsSent(), sent);

    // The last one has to be scrolled to, and a double tap pays once.
    EXPECT_TRUE(player.find("activity01_receive_dropdown"));
    const int gold = count(ItemId::Gold);
    player.drag("activity01_exchange_item_rect", {0, 300}, 1);
    player.wait(1);
    // Two clicks straight on the seventh cell, with nothing in between, so the second comes before
    // the first can be answered. One payment takes 4 of the 5 daisies and gives 300 gold.
    for (int taps = 0; taps < 2; ++taps) scene->currentView()->tierList().cell(6)->click();
    takeRewards();
    EXPECT_FALSE(player.find("activity01_receive_dropdown"));
    EXPECT_EQ(count(ItemId::Gold), gold + 300);
    EXPECT_EQ(count(Daisies), 1);
    // With one daisy left there is no gift that she could still take, so the count on the switch
    // has gone too.
    EXPECT_FALSE(player.find("gift_switch_count_icon"));

    scene->showActivityView(Hamper);
    player.tap("gift_switch_layer");
    // The 40 and the 4 spent on the other page count here.
    EXPECT_EQ(player.read("activity02_consumption_label"), "Spent so far: 44");
    tapReward(0);
    takeRewards();
    player.takePicture("events-collect-gifts");
    // This gift wants 50 spent, and 50 - 44 = 6 are missing. No claim goes through, so the gold
    // has grown only by the 300 from before and the 500 of the first gift here.
    tapReward(2);
    EXPECT_TRUE(isTold("First spend more Daisies. Still missing: 6"));
    EXPECT_EQ(count(ItemId::Gold), gold + 800);
    expectBooksBalance();
}

TEST_F(TimedEvents, TokensFoundAndNewClothesCount)
{
    arrive();
    clearLevel(203, {{Seashells, 25}, {320001, 1}, {320003, 1}});
    clearLevel(203, {{320001, 1}}); // the second of a kind is no news
    ActivityScene* scene = openEvent(LowTide);
    ASSERT_TRUE(scene);
    EXPECT_FALSE(player.find("time_bg")) << "it has no end";
    player.tap("gift_switch_layer");
    tapReward(1);
    takeRewards();
    // This event only looks at how many were found; the gift doesn't take them away.
    EXPECT_EQ(count(Seashells), 25);
    player.takePicture("events-collect-found");

    scene->showActivityView(Letters);
    player.takePicture("events-collect-about");
    player.tap("gift_switch_layer");
    EXPECT_EQ(player.read("activity02_consumption_label"),
              "Your points: 15"); // 10 to begin with, the dress, and the sash of player level 2
    tapReward(0);
    takeRewards();
    EXPECT_EQ(player.read("collect_label"), "Collected: 1/4");
    expectBooksBalance();

    ActivityRewardDetailDialog::showView({{323001, 1}, {Daisies, 12}, {ItemId::Gold, 3000}, {393001, 1}}, scene);
    player.wait(1);
    EXPECT_TRUE(player.sees("x12"));
    // A single item is shown without a number. The matcher compares whole texts, so "x12" doesn't
    // count as "x1".
    EXPECT_THAT(player.texts(), testing::Not(testing::Contains("x1")));
    EXPECT_TRUE(player.sees("Lagoon Sailor Hat"));
    player.takePicture("events-reward-detail");
}

TEST_F(TimedEvents, ARefusalShowsOneTipAndChangesNothing)
{
    arrive({.items = {{Daisies, 50}}});
    openEvent(Festival);
    player.tap("gift_switch_layer");
    // Only the server's count is lowered. The client still believes in 50 daisies and sends the
    // claim, so the refusal is the server's.
    onServer([](outside::Player& known) { known.items[Daisies] = 1; });
    tapReward(0);
    EXPECT_TRUE(isTold("enough Daisies"));
    EXPECT_TRUE(isTold("28001"));
    // After the refusal the client keeps its own count and has neither the gift nor a step
    // forward.
    EXPECT_EQ(count(Daisies), 50);
    EXPECT_EQ(count(323001), 0);
    EXPECT_EQ(player.read("collect_label"), "Collected: 0/7");
}

TEST_F(TimedEvents, SheStepsBothWaysAndFindsTheListAsSheLeftIt)
{
    std::vector<ActivityTemplate> rows;
    for (int id = 1; id <= 13; ++id) rows.push_back(eventRow(id, ActivityType::Exchange, {{ItemId::Gold, 5, 5}}));
    // Index 11 is event 12, so the step from 11 has to pass over it and land on 13, the last one.
    rows[11].ActivityType = static_cast<int>(ActivityType::GreetingCards); // it has no page there
    tables.set(rows);
    arrive();
    ActivityScene* scene = openEvent(11);
    ASSERT_TRUE(scene);
    const ActivityViewBase* first = scene->currentView();
    step("next_btn");
    EXPECT_EQ(title(), "Event 13");
    EXPECT_FALSE(player.find("next_btn"));
    // Tapped without a wait, so the second tap falls into the change of page and is dropped.
    // Otherwise she would be two pages back, on 10.
    player.tap("prev_btn");
    step("prev_btn"); // too soon
    // The same object as before: a page she returns to is kept and not built again.
    EXPECT_EQ(scene->currentView(), first);

    // While the event is open, the place in the list is kept in the command of the scene before
    // it. It must be well down the list, or finding it again would prove nothing.
    const int offset = commandAs<ActivityListCommand>(SceneManager::getInstance()->lastEntry()->command())->offset;
    EXPECT_GT(offset, 1000);
    player.tap("back_button");
    ASSERT_TRUE(reaches(GameNumber::ActivityListScene));
    player.wait(1);
    // The list is in its old place when its content lies at the offset that was stored.
    EXPECT_NEAR(player.find("event_entry_rect")->children().front()->y(), offset, 1);
    openFromList(1);
    EXPECT_FALSE(player.find("prev_btn"));
}

// Its help button is the go button of a task, and its tab a sprite for a bar.
class TaskPage : public ActivityViewBase {
public:
    // Static, because the pages are built by the factory and the test never holds them at that
    // moment.
    static inline std::vector<std::pair<int, int>> made; // event and number

    bool init(const PageRequest& request)
    {
        // Noted before the layout is loaded, so each attempt to build a page is in the list, in
        // order.
        made.emplace_back(request.event.id(), request.number);
        if (!ActivityViewBase::init(request, "game/json/UI/System/event/event_02_claim.json")) return false;
        onTap("gift_switch_layer", [this] {
            // The number has to be put into the scene's command before leaving, since the page is
            // built from that command when she comes back.
            ownerScene->updateEnterCommand(7);
            ActivityModel::jumpTask(73, ownerScene);
        });
        onTap("info_switch_layer", [this] { onReceiveItemClicked(101); });
        return true;
    }
    void refreshTokenData() override
    {
        // The reward is taken without a check, so the event must have a task 101 in the tables.
        const ActivityAwardInfo task = *ActivityHelper::getReward(*activityTemplate, 101);
        showProgress(need<QzSprite>("divider"), task.progress, task.tokenCount);
    }
    float bar() { return barOf(need<QzSprite>("divider"))->percentage(); }
};

TEST_F(TimedEvents, AGoButtonLeadsToTheTaskAndBackToThePage)
{
    // The factories outlast the test, so the former one is kept here and put back at the end.
    const PageFactory former =
        exchangeActivityPage(ActivityType::DayTasks,
                             [](const PageRequest& request) -> ActivityViewBase* { return create<TaskPage>(request); });
    tables.set<ActivityTemplate>({eventRow(1, ActivityType::DayTasks), eventRow(2, ActivityType::DayTasks)});
    // The task wants two clears and pays three lanterns.
    tables.set<EventTaskTemplate>({{.Key = "101", .para1 = "73", .para3 = "2", .rewardId = Lanterns, .rewardNum = 3}});
    arrive();
    EXPECT_TRUE(ActivityModel::needJumpTask(73));
    for (const int nowhere : {10, 48, 62}) EXPECT_FALSE(ActivityModel::needJumpTask(nowhere));

    // She enters at event 1 with the number 5. The step to event 2 builds its page with 0, and the
    // return from the map builds it with 7.
    ASSERT_TRUE(open(GameNumber::ActivityScene, ActivityCommand::create(1, 5)));
    step("next_btn");
    player.tap("gift_switch_layer");
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    player.wait(2);
    closePopups();
    clearLevel(101);
    player.tap("back_button");
    auto* scene = dynamic_cast<ActivityScene*>(reaches(GameNumber::ActivityScene));
    ASSERT_TRUE(scene);
    // A number belongs to the event that it was given for.
    EXPECT_THAT(TaskPage::made, testing::ElementsAre(std::pair(1, 5), std::pair(2, 0), std::pair(2, 7)));
    // One clear of two fills half of the bar; the second clear below completes the task, and only
    // then is the reward taken.
    EXPECT_EQ(dynamic_cast<TaskPage*>(scene->currentView())->bar(), 50);

    clearLevel(101);
    player.tap("info_switch_layer");
    takeRewards();
    EXPECT_EQ(count(Lanterns), 3);
    expectBooksBalance();
    exchangeActivityPage(ActivityType::DayTasks, former);
}

TEST_F(TimedEvents, OneEndsWhileSheLooksAtIt)
{
    ActivityTemplate brief = eventRow(2, ActivityType::Exchange, {{ItemId::Gold, 5, 5}});
    // Two hours long, of which a little less than one is left when she opens it. An hour later it
    // is over while its page is still open.
    brief.OpenTime = 2;
    tables.set<ActivityTemplate>({eventRow(1, ActivityType::Exchange), brief, eventRow(3, ActivityType::Exchange),
                                  eventRow(4, ActivityType::Exchange)});
    arrive({.items = {{Daisies, 50}}});
    openEvent(2);
    player.tap("gift_switch_layer");
    EXPECT_THAT(player.read("time_label"), testing::StartsWith("Ends in 59"));
    passTime(3600);
    player.wait(1.1);
    EXPECT_EQ(player.read("time_label"), "Time is up");
    // The gift could be paid for, but after the end the tap must not reach the server.
    tapReward(0);
    EXPECT_EQ(claimsSent(), 0u);
    // The page that is over stays a place to step on from.
    step("next_btn");
    EXPECT_EQ(title(), "Event 3");

    backToMap();
    // An event that is over can still be asked for directly. She is then told so in a popup
    // without a close button, and its only button leads to the map.
    ASSERT_TRUE(open(GameNumber::ActivityScene, ActivityCommand::create(2)));
    player.wait(1);
    EXPECT_FALSE(player.find("title_close"));
    player.takePicture("events-over");
    player.tap("button_001");
    EXPECT_TRUE(reaches(GameNumber::ChapterMap));
    expectBooksBalance();
}

TEST_F(TimedEvents, TheSpecialSeasonHasAnEntranceOfItsOwn)
{
    arrive({.items = {{Lanterns, 20}}, .day = SeasonDay});
    openList();
    player.wait(1.5);
    closePopups();
    EXPECT_TRUE(player.sees("Low Tide")) << "an event without an end";
    EXPECT_TRUE(player.sees("Loyal Customer")) << "it has prizes, the other event of its panel has none";
    // Each open event with a page over the map must have its name in the list. The others are let
    // through, as they are reached in another way.
    for (const int event : ActivityHelper::getOpenActivitys())
        EXPECT_TRUE(!hasPageOverMap(event) || player.sees(ActivityTemplate::get(event).Name))
            << "no other way: " << event;
    player.takePicture("events-season");
    player.tap("errand01_layer");
    auto* scene = dynamic_cast<ActivityScene*>(reaches(GameNumber::ActivityScene));
    ASSERT_TRUE(scene);
    EXPECT_EQ(scene->currentEvent(), LanternNights);
    player.tap("gift_switch_layer");
    tapReward(1);
    takeRewards();
    EXPECT_EQ(count(473001), 1);
    scene->showTopLayer();
    player.takePicture("events-season-page");
    expectBooksBalance();

    player.tap("back_button");
    ASSERT_TRUE(reaches(GameNumber::ActivityListScene));
    closePopups();
    // The answer has to be laid down before the choice is sent; it decides the camp she gets.
    script("/choosehalloweencamp", R"("camp":2)");
    ActivityModel::getInstance()->sendChooseCamp(1, ActivityModel::Dark);
    EXPECT_TRUE(player.waitFor("camp_sign"));
    EXPECT_FALSE(player.find("vs_layer"));
    passTime(4 * 24 * 3600);
    player.wait(1.1);
    // The entrance has to go by itself while she is looking at the list, without her coming back
    // to it.
    EXPECT_FALSE(player.find("errand01_layer"));
    player.takePicture("events-season-camp");
}

// Runs the same fixture at the size given by the parameter.
class EventsOnScreens : public TimedEvents, public testing::WithParamInterface<Size> {
protected:
    EventsOnScreens() : TimedEvents(GetParam()) {}
};

TEST_P(EventsOnScreens, AllIsInSight)
{
    // The height tells the pictures of the two sizes apart, so the second run doesn't overwrite
    // those of the first.
    const std::string size = std::to_string(static_cast<int>(GetParam().height));
    arrive();
    openList();
    player.takePicture("events-list-" + size);
    // An event with neighbours on both sides is needed, or one of the two arrows would be missing.
    openFromList(Hamper);
    for (const char* name : {"prev_btn", "next_btn", "title_sign", "panel", "collect_bg"})
        EXPECT_TRUE(isOnScreen(player.find(name))) << name;
    player.takePicture("events-page-" + size);
}
INSTANTIATE_TEST_SUITE_P(TabletAndTallPhone, EventsOnScreens, testing::Values(Size{768, 1024}, Size{720, 1600}));

} // namespace
