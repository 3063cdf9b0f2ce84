#include "tests/bridge/Phone.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/appsflyersdk/FBEventHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/GameNumber.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "engine/data/Json.h"
#include "outside/HttpListener.h"
#include "outside/Journal.h"
#include "outside/hosts/Neighbours.h"
#include "tests/support/ServerTime.h"

namespace {

constexpr char TrackPath[] = "/v1/track/1180";

// A player in the middle of the second chapter, known to the hosts outside.
class Analytics : public Phone, protected GameQuestions {
protected:
    Analytics() : former_(settings())
    {
        Settings changed = former_;
        changed.addresses.analytics = changed.addresses.regionService = neighbours.listener().address();
        useSettings(changed);
        GameQuestions::answerWith(this);
        BrightmereHelper::initABType();
    }
    ~Analytics() override
    {
        GdprManager::destroyInstance();
        UserDefaults::remove("UserGdprState");
        GameQuestions::answerWith(nullptr);
        useSettings(former_);
    }

    int playerId() const override { return 4711; }
    int highestLevelCleared() const override { return 203; }
    int highestAdvancedLevelCleared() const override { return 10101; }
    int itemCount(int itemId) const override { return itemId == 10001 ? 900 : 40; }
    bool isFirstOfItsKind(int itemId) const override { return itemId == 310002; }
    bool ownsDressFor(DressType slot) const override { return slot <= DressType::Bottom; }

    // The body of the last request, once there are so many.
    std::unique_ptr<Json> sent(std::size_t count)
    {
        player.waitUntil([&] { return journal.count(TrackPath) >= count; }, 5);
        const auto entry = journal.last(TrackPath);
        EXPECT_EQ(journal.count(TrackPath), count);
        if (!entry) return nullptr;
        EXPECT_EQ(entry->status, 200) << "signed";
        return Json::parse(entry->sent);
    }
    // "gotCoin 5 3 ..." for each event of a request, without the level that stands before all parameters.
    static std::vector<std::string> lines(const Json& body)
    {
        std::vector<std::string> lines;
        for (const Json& event : *body.find("$events")) {
            std::string line = event.getText("$action");
            for (int i = 2; const char* value = event.findText("v" + std::to_string(i)); ++i)
                line += " " + std::string(value);
            lines.push_back(line);
        }
        return lines;
    }

    outside::Journal journal;
    outside::Neighbours neighbours{journal};
    ServerTime clock;

private:
    Settings former_;
};

} // namespace

TEST_F(Analytics, SendsSignedEventsWithDeviceAndPlayer)
{
    android.setAnswer(105, "device-7");
    android.setAnswer(104, "");
    BrightmereEvent event("pay", {"says \"hi\"", 5});
    event.addPropParam_Tidal("shop", "a");
    event.addParam_Tidal("extra", "b");
    BrightmereHelper::trackEvent({event, BrightmereEvent("rewardedVideo", {"a", "b"})});

    const auto body = sent(1);
    ASSERT_TRUE(body);
    EXPECT_EQ(body->getText("$client"), "Android");
    EXPECT_EQ(body->getText("$uid"), "device-7");
    EXPECT_EQ(body->getInt("$conf_version"), 1440002);
    EXPECT_EQ(body->getText("$app_version"), settings().application.version);
    EXPECT_EQ(body->getText("$network_type"), "Mobile Data");
    EXPECT_EQ(body->getText("$timezone"), "+00:00");
    EXPECT_EQ(body->getText("$fb_id"), "4711");

    const Json& paid = *body->find("$events")->at(0);
    const Json& watched = *body->find("$events")->at(1);
    EXPECT_EQ(paid.getText("$action"), "$pay");
    EXPECT_EQ(paid.getInt("level"), 20003);
    EXPECT_EQ(paid.find("$props")->getText("shop"), "a");
    EXPECT_EQ(paid.getInt64("$time"), ScheduleManager::getServerTime());
    EXPECT_EQ(paid.getText("extra"), "b");
    EXPECT_EQ(paid.getText("v1"), "1010001");
    EXPECT_EQ(paid.getText("v2"), "says \"hi\"");
    EXPECT_EQ(paid.getText("v3"), "5");
    EXPECT_EQ(watched.getInt("$seq"), paid.getInt("$seq") + 1);
    EXPECT_EQ(watched.getText("v1"), "a");
    EXPECT_EQ(watched.getText("v3"), "1010001");
}

TEST_F(Analytics, AreSilentWithoutConsent)
{
    GdprManager* consent = GdprManager::getInstance();
    EXPECT_EQ(consent->getGdprState(), GdprState::Undecided);
    EXPECT_TRUE(consent->functionIsOpen(GdprFunction::Analytics));
    consent->setGdprState(GdprState::Chosen);
    consent->setFunctionIsOpen(GdprFunction::Analytics, false);
    consent->saveToUserDefault();
    GdprManager::destroyInstance();
    UserDefaults::reload();

    BrightmereHelper::trackSingleEvent("quiet");
    AppsflyerHelper::trackLoginEvent(3);
    EXPECT_EQ(android.last("trackAppsFlyerEvent").text, "");
    EXPECT_TRUE(GdprManager::getInstance()->functionIsOpen(GdprFunction::Advertising));
    EXPECT_FALSE(GdprManager::getInstance()->functionIsOpen(GdprFunction(9)));

    GdprManager::getInstance()->functionAllOpen();
    BrightmereHelper::trackSingleEvent("loud", {1});
    EXPECT_THAT(lines(*sent(1)), ElementsAre("loud 1"));
}

TEST_F(Analytics, KnowWhetherThePlayerIsInsideTheEu)
{
    const auto ask = [this] {
        int answer = -2;
        GdprManager::getInstance()->getUserStateToServer([&](int region) { answer = region; });
        player.waitUntil([&] { return answer != -2; });
        return answer;
    };
    EXPECT_EQ(ask(), 0);
    neighbours.setInsideEu(true);
    EXPECT_EQ(ask(), 1);
    neighbours.listener().addFault({.path = "/iseu", .status = 500});
    EXPECT_EQ(ask(), -1);

    // A network that wants a login first answers everything with its own page.
    const outside::HttpListener portal(
        "portal", [](const outside::HttpRequest&) { return outside::HttpReply{.status = 200, .body = "<html>"}; });
    Settings behindPortal = settings();
    behindPortal.addresses.regionService = portal.address();
    useSettings(behindPortal);
    EXPECT_EQ(ask(), -1);
}

TEST_F(Analytics, TellWhatIsGainedAndSpent)
{
    using Source = BrightmereSource;
    std::vector<BrightmereEvent> events = BrightmereHelper::genRewardItemEvents(
        {{20001, 5}, {50100, 1}, {310002, 1}, {1000000, 2}, {30001, 6}, {40001, 3}}, Source::Mail, 9);
    events.push_back(BrightmereHelper::genSingleRewardItemEvent(20001, 5, Source::DailyTask));
    events.push_back(BrightmereHelper::genSingleRewardItemEvent(20001, 5, Source(77)));
    for (const int destination : {1002, 10147, 10000, 147})
        events.push_back(BrightmereHelper::genConsumptionEvent(10001, 50, destination));
    events.push_back(BrightmereHelper::genConsumptionEvent(1200001, 1, 1));
    BrightmereHelper::trackEvent(events);
    EXPECT_THAT(lines(*sent(1)),
                ElementsAre("gotDiamond 5 12 40 9", "gotToken 1 6 50100 40 9", "gotClothing 31 310002 17 1",
                            "gotItem 2 1000000 17", "gotEnergy 6 9", "gotItem 3 40001 6", "gotDiamond 5 3 40 0",
                            "gotDiamond 5 77 40 0", "useCoin 50 2 0 10001", "useCoin 50 147 0 10001",
                            "useCoin 50 10000 0 10001", "useCoin 50 147 0 10001", "useredflower 1 1 0 1200001"));
    EXPECT_EQ(BrightmereHelper::getConsumptionEventName(1200001), "");
    EXPECT_EQ(BrightmereHelper::getConsumptionEventName(50299), "useToken");
}

TEST_F(Analytics, TellHowALevelEnded)
{
    GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::LevelRoom);
    clock.pass(42);
    LevelResultRecord result{.levelId = 203,
                             .score = {.rank = ScoreRank::A, .points = {{"A1", 70}, {"B2", 55}}},
                             .newMaxStamina = 31,
                             .gold = 120,
                             .rewardItems = {{310002, 1}}};
    result.outfit.setItem(DressType::Hair, 310002);
    BrightmereHelper::handleStageClearData(result, {.firstClear = true, .hintsShown = 2});
    EXPECT_THAT(lines(*sent(1)), ElementsAre("levelEnd 20003 40.900 40 3 1 2.5 A1.70;B2.55 42", "levelDetail 1.4 2 0 1",
                                             "roleLevelUp 40", "gotCoin 120 13 900 0", "gotClothing 31 310002 4 1"));
    EXPECT_TRUE(android.last("trackAppsFlyerEvent").text.starts_with("event:level0203_achieved;"));

    android.clearCalls();
    const LevelResultRecord failure{.levelId = 204, .outfit = result.outfit, .score = {.rank = ScoreRank::F}};
    BrightmereHelper::handleStageClearData(failure, {.played = false, .hintsShown = 2});
    EXPECT_THAT(lines(*sent(2)),
                ElementsAre("levelEnd 20004 40.900 40 1 0 0  ", "levelDetail 1.4 0 0 0", "gotCoin 0 13 900 0"));
    EXPECT_EQ(android.last("trackAppsFlyerEvent").text, "");
}

TEST_F(Analytics, GoToAttributionAndSocialNetworkAsTexts)
{
    const std::string id = AppsflyerHelper::getAppsFlyerUniqueID();
    AppsflyerHelper::trackLoginEvent(3);
    EXPECT_EQ(android.last("trackAppsFlyerEvent").text,
              "event:AFEventLogin;user:i_4711;aid:s_" + id + ";type:s_AFEventLogin;source:i_3");
    AppsflyerHelper::trackIapEvent(12, 4.99f, "EUR");
    EXPECT_TRUE(android.last("trackAppsFlyerEvent")
                    .text.ends_with("AFEventParamContentId:s_12;AFEventParamContentType:s_Diamond;"
                                    "AFEventParamRevenue:d_4.990;AFEventParamCurrency:s_EUR"));
    FBEventHelper::logIapEvent(0.99f, "EUR");
    EXPECT_EQ(android.last("logFacebookEvent").text, "Purchase,Currency||EUR||Price||0.990000");
}

TEST_F(Analytics, CountPlayTime)
{
    GameTimerManager& timers = *GameTimerManager::getInstance();
    timers.resetAll();
    const auto seconds = [&](GameTimerType type) { return timers.getDurationAndReset(type); };

    timers.checkOnSceneEnter(GameNumber::ContestList, GameNumber::ChapterMap);
    clock.pass(10);
    timers.checkOnSceneExit(GameNumber::ContestList);
    clock.pass(100);
    timers.checkOnSceneEnter(GameNumber::ContestRoom, GameNumber::ContestList);
    clock.pass(5);
    EXPECT_EQ(seconds(GameTimerType::Contests), 15);
    clock.pass(7); // still there, but read
    timers.checkOnSceneExit(GameNumber::ContestRoom);
    EXPECT_EQ(seconds(GameTimerType::Contests), 0);

    // An advertisement of 30 seconds, which also sent the game to the background, counts for no timer.
    timers.checkOnEnterByType(GameTimerType::Level);
    timers.checkOnSceneEnter(GameNumber::DressStore, GameNumber::ChapterMap);
    clock.pass(20);
    const int64_t start = ScheduleManager::getServerTime();
    clock.pass(30);
    timers.checkOnAdsEnd(start);
    timers.checkOnBackgroundEnd(start + 1);
    clock.pass(1);
    EXPECT_EQ(seconds(GameTimerType::Level), 21);
    EXPECT_EQ(seconds(GameTimerType::DressStore), 21);

    for (const GameNumber below : {GameNumber::ChapterMap, GameNumber::LookBookHomePage}) {
        timers.checkOnSceneEnter(GameNumber::FreeDressRoom, below);
        clock.pass(3);
        timers.checkOnSceneExit(GameNumber::FreeDressRoom);
        EXPECT_EQ(seconds(GameTimerType::LookBook), below == GameNumber::LookBookHomePage ? 3 : 0);
    }
}

TEST_F(Analytics, TellWhichAdvertisementWasTapped)
{
    struct Lane : PBase {
        GameNumber getGameNumber() const override { return GameNumber::GameSettings; }
    };
    player.scene()->addChild(create<Lane>());
    android.raise({122, "2"});
    player.wait(0.2);
    const auto body = sent(1);
    ASSERT_TRUE(body);
    EXPECT_EQ(lines(*body).front().substr(0, 13), "interstitial ");
}
