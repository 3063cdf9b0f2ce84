/*
 * Lets the client's event models talk to the game server without opening an event page. A test
 * fills the config tables, sends a request through a model, waits for the reply and then compares
 * the model, the items and the errors that were reported. Client and server each keep a clock and
 * a count of items, so the fixture sets both sides alike. Loading the save again shows what the
 * server has really kept.
 */
#include "tests/support/Home.h"

#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "config/ActivityType.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "events/ActivityFixedManager.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/TransformationActivityModel.h"
#include "tests/support/ConfigWorld.h"

namespace {

using testing::Pair;

// Makes an event that is open from the start; a test that needs another kind of opening or an end
// changes the row afterwards.
ActivityTemplate event(int id, ActivityType type)
{
    ActivityTemplate row;
    row.Key = std::to_string(id);
    row.ActivityType = static_cast<int>(type);
    row.OpenType = 1;
    row.StartTime = 2020010100; // for ever
    return row;
}

// At the real game server, in a world with events.
class AskedEvents : public Home {
protected:
    // The tables come first, then the clock and the items, so that each test begins with 50
    // diamonds and no gold on both sides.
    AskedEvents()
    {
        tables.addSampleGame();
        startClock();
        own(ItemId::Diamonds, 50);
        own(ItemId::Gold, 0);
        // Errors are gathered in the order they come, and an event that carries no ErrorTip is
        // passed over.
        errors_ = Events::get().on("EVENT_SHOW_ERROR_TIPS", [this](Event& event) {
            if (const auto* tip = event.get<ErrorTip>()) errors.emplace_back(static_cast<int>(tip->code), tip->status);
        });
    }
    // The listener holds a pointer to this fixture and must go before the fixture does. The two
    // models are single instances that would otherwise carry their state into the next test.
    ~AskedEvents() override
    {
        Events::get().remove(errors_.get());
        ActivityModel::destroyInstance();
        TransformationActivityModel::destroyInstance();
    }

    // Gives the client the server's time together with the uptime at which it was true. It has to
    // be called again whenever the ScheduleManager is made anew.
    void startClock()
    {
        ScheduleManager::getInstance()->setServerTime(static_cast<int>(servers.game.now()),
                                                      static_cast<int>(Clock::uptime()));
    }
    // Here and on the server.
    void own(int item, int count)
    {
        // Were only one side set, the client would judge a price by another count than the server.
        items().setItemCountById(item, count);
        servers.game.change([&](outside::World& world) { world.players.at(ann.code).items[item] = count; });
    }
    // The save is read in the callback, so the models are up to date only after the wait.
    void load()
    {
        NetworkDataHelper::getSave(
            [](int, const Json* data) { EXPECT_TRUE(NetworkDataHelper::parseSaveInHttpResponse(data->find("save"))); });
        wait();
    }
    static ItemDataManager& items() { return *ItemDataManager::getInstance(); }
    static ActivityModel& model() { return *ActivityModel::getInstance(); }

    ConfigWorld tables;
    std::vector<std::pair<int, int>> errors; // kind and reply code

private:
    Ref<EventListener> errors_;
};

} // namespace

TEST_F(AskedEvents, AttemptsAtEventLevelsCanBeBought)
{
    // Event 2 is open too but of another type, to show that attempts are sold only where there are
    // levels.
    tables.set<ActivityTemplate>({event(1, ActivityType::EventChapter), event(2, ActivityType::Exchange)});
    // The first value is what she starts with, the second what one purchase adds: 5 + 3 = 8.
    tables.set<ParaConfigTemplate>({{.Key = "1204", .para = 5}, {.Key = "1205", .para = 3}});
    // The price rises with each purchase. The first takes 30 of her 50 diamonds, and the remaining
    // 20 don't pay for the second at 40.
    tables.set<StepChargeTemplate>({{.Key = "501", .type = 5, .priceType = ItemId::Diamonds, .priceNum = 30},
                                    {.Key = "502", .type = 5, .priceType = ItemId::Diamonds, .priceNum = 40}});
    load();
    EXPECT_EQ(model().chapterLastNum, 5);
    model().sendChapterBuyTimes(1);
    wait();
    EXPECT_EQ(model().chapterLastNum, 8);
    EXPECT_EQ(model().chapterBuyNum, 1);
    EXPECT_EQ(items().getItemCountById(ItemId::Diamonds), 20);

    model().sendChapterBuyTimes(1); // too dear
    wait();
    model().sendChapterBuyTimes(2); // an event without levels
    wait();
    // Both refusals are of the same kind, and the reply code tells them apart: 1 for too few
    // diamonds, 9 for the wrong event.
    EXPECT_THAT(errors, ElementsAre(Pair(741, 1), Pair(741, 9)));
    EXPECT_EQ(model().chapterLastNum, 8);
    EXPECT_EQ(items().getItemCountById(ItemId::Diamonds), 20);

    // The next day begins with what is left.
    servers.game.shiftClock(24 * 3600);
    // The 8 attempts are neither cut back to 5 nor raised to 13; only the count of purchases
    // starts again at 0.
    load();
    EXPECT_EQ(model().chapterLastNum, 8);
    EXPECT_EQ(model().chapterBuyNum, 0);
}

TEST_F(AskedEvents, OnePackageIsFreeAndTheOthersCost)
{
    tables.set<ActivityTemplate>({event(7, ActivityType::ChooseOneOfThree)});
    // Packages 1 and 2 cost the same, so which of them is free depends on the order she takes them
    // in, not on the row.
    tables.set<ChooseTemplate>(
        {{.Key = "1", .activityID = 7, .TokenId = ItemId::Diamonds, .TokenNum = 40, .ItemId1 = ItemId::Gold},
         {.Key = "2", .activityID = 7, .TokenId = ItemId::Diamonds, .TokenNum = 40, .ItemId1 = ItemId::Gold},
         {.Key = "3", .activityID = 8}});
    const auto choose = [&](int activity, int package) {
        model().sendClaimChoosePkg(activity, package);
        wait();
    };
    choose(8, 3); // an event that isn't open
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_TRUE(model().canClaimChoose(7));
    // The first choice is free and leaves the 50 diamonds alone. The free choice is kept for each
    // event, so event 8 still has its own.
    choose(7, 2);
    EXPECT_FALSE(model().canClaimChoose(7));
    EXPECT_TRUE(model().canClaimChoose(8));
    EXPECT_EQ(items().getItemCountById(ItemId::Diamonds), 50);
    // The second package of the event costs 40, which leaves 10, and each of the two has brought
    // one gold. Taking it once more is refused.
    choose(7, 1);
    EXPECT_EQ(items().getItemCountById(ItemId::Diamonds), 10);
    EXPECT_EQ(items().getItemCountById(ItemId::Gold), 2);
    choose(7, 1);
    EXPECT_EQ(errors.size(), 2u);
    load();
    // Sorted by package and not by the time of choosing: package 2 was taken first.
    EXPECT_THAT(model().chooseMap, ElementsAre(Pair(1, ActivityModel::Bought), Pair(2, ActivityModel::ChosenForFree)));
}

TEST_F(AskedEvents, OfLevelsAreStillOpenAfterANewLogin)
{
    constexpr int level = 102;
    ActivityTemplate row = event(7, ActivityType::FirstRecharge);
    row.OpenType = ActivityFixedManager::ByLevel;
    // For an event that opens by level, StartTime holds the level and not a date; OpenTime is its
    // length in hours.
    row.StartTime = level;
    row.OpenTime = 24;
    tables.set<ActivityTemplate>({row});
    load();
    // Event and charge model are compared as a pair, because both have to change together.
    const auto standing = [] { return std::pair(ActivityHelper::isOpen(7), FirstChargeModel::getInstance()->state); };
    EXPECT_EQ(standing(), std::pair(false, int{FirstChargeModel::Unknown}));

    servers.game.change(
        [&](outside::World& world) { world.scripts[level].push_back({.total = 1, .rank = outside::S}); });
    // The reply goes the same way as after a played level, and that alone has to open the event,
    // without a new save.
    NetworkDataHelper::stageClear(level, {}, [&](int, const Json* data) {
        LevelResultRecord result{.levelId = level};
        NetworkDataHelper::parseLevelResult(data, result);
        handleStageClearData(ClearRoad::Played, result);
    });
    wait();
    EXPECT_EQ(standing(), std::pair(true, int{FirstChargeModel::Open}));

    PBase::logout();
    // Set back by hand, so that an open state further down can only come from the loaded save.
    FirstChargeModel::getInstance()->state = FirstChargeModel::Unknown;
    EXPECT_FALSE(ActivityHelper::isOpen(7));
    startClock();
    load();
    EXPECT_EQ(standing(), std::pair(true, int{FirstChargeModel::Open}));
    // The 24 hours count from the clearing of the level; a few seconds are allowed for the time
    // the test itself takes.
    EXPECT_NEAR(ActivityHelper::getActivityCD(row), 24 * 3600, 5);
}

TEST_F(AskedEvents, TheServerIsAskedOnlyForWhatIsOpen)
{
    ScheduleManager& clock = *ScheduleManager::getInstance();
    // Neither of these events is in the tables yet, so nothing may be asked about them.
    clock.firstRequest();
    wait();
    EXPECT_FALSE(servers.journal.last("/getbossrewardstatus"));
    EXPECT_FALSE(servers.journal.last("/openactivityrefrom"));

    tables.set<ActivityTemplate>({event(8, ActivityType::WorldBoss), event(9, ActivityType::Transformation),
                                  event(10, ActivityType::FullServer), event(11, ActivityType::FullServerPackages)});
    // Fixed replies make the numbers known: sum has to end up as the common progress, self_sum as
    // her own share.
    for (const char* path : {"/getflowerserver", "/getbuyserver"})
        servers.game.listener().addFault({.path = path, .text = R"({"data":{"rt":0,"sum":900,"self_sum":4}})"});
    servers.game.listener().addFault({.path = "/getbossrewardstatus", .text = R"({"data":{"rt":0,"isReward":1}})"});
    // A new instance is needed to make the first requests again. The reference from above must not
    // be used from here on, and the new one has no server time until the clock is started.
    ScheduleManager::destroyInstance();
    startClock();
    ScheduleManager::getInstance()->firstRequest();
    player.step(10); // one request after the other
    const ActivityData& progress = GameManager::getInstance()->activityData;
    EXPECT_EQ(progress.getActivityPlane(8, 0), 1);
    for (const int together : {10, 11}) {
        EXPECT_EQ(progress.getActivityPlane(together, 0), 900);
        EXPECT_EQ(progress.getFullActivityPlane(together), 4);
    }
    EXPECT_EQ(TransformationActivityModel::getInstance()->times, 3);
    EXPECT_THAT(errors, IsEmpty());
}
