// Opens each scene and each event page, and lets one thing happen there in a copy of the running game. Afterwards the
// screen takes touches, the books balance, back keys lead home, and nothing is left of a player whose session ended.
//
// Each screen meets one of the happenings, by turns. With INTERRUPT=all it meets all of them; with INTERRUPT=NAME, of a
// scene or event, only that screen does.
#include "Classes/GameApplication.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/tables/Contests.h"
#include "config/tables/Events.h"
#include "desktop/Openings.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/data/Files.h"
#include "events/ActivityHelper.h"
#include "events/ActivityPages.h"
#include "events/contests/ContestHelper.h"
#include "framework/layouts/QzLayerJson.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "outside/server/Player.h"
#include "outside/server/Rules.h"
#include "tests/support/Journey.h"
#include "tests/support/Sight.h"
#include "tests/support/Twins.h"
#include "tests/support/Wire.h"
#include "tests/support/Wish.h"

#include <unistd.h>

namespace {

constexpr int Day = 86400;
constexpr char HerName[] = "Quillabelle";

struct Screen {
    std::string name;
    GameNumber scene;
    int number = 0;                        // of the event or contest that it shows
    std::vector<std::string> buttons = {}; // lead from there to a scene that has no other way

    // A contest has a number too, but event() is 0 for it. So a number without an event means a
    // contest, which is how endOfTheEvent tells them apart.
    bool isEvent() const { return scene == GameNumber::ActivityScene || scene == GameNumber::ChapterMap; }
    int event() const { return isEvent() ? number : 0; }
};

class Interruptions;
// The name becomes the test's name and is looked up in the table, so it has to be unique and fit
// for an identifier. GoogleTest finds PrintTo by itself and prints the name in place of raw bytes.
struct Happening {
    const char* name;
    void (Interruptions::*happen)(const Screen& screen);

    friend void PrintTo(const Happening& happening, std::ostream* to) { *to << happening.name; }
};

class Interruptions : public Journey, public testing::WithParamInterface<Happening> {
public:
    void backgroundForAMoment(const Screen&) { leaveFor(3); }
    void backgroundForADay(const Screen&) { leaveFor(Day); }
    void turnOfTheDay(const Screen&) { letPass(static_cast<double>(outside::secondsToNextDay(now()) + 1)); }

    // What it has changed is learnt from the save, which comes while she is there.
    void purchaseOverTheTurnOfTheDay(const Screen& screen)
    {
        // Sent before the clock moves, with no wait for the answer, so the day can turn while the
        // request is under way.
        NetworkDataHelper::lbAddLogLimitReq(1, {});
        turnOfTheDay(screen);
    }

    // Or of the contest that is shown; elsewhere of the next event that ends. She came a minute before.
    void endOfTheEvent(const Screen& screen)
    {
        std::vector<int64_t> left;
        for (const int event : screen.event() ? std::vector{screen.event()} : ActivityHelper::getOpenActivitys())
            left.push_back(ActivityHelper::getActivityCD(ActivityTemplate::get(event)));
        if (screen.number && !screen.event()) {
            // Here `since` is used as the time gone by since entries opened. With 1000 seconds for
            // entries, 500 for votes and 200 gone, the ends are 800 and 1300 seconds away; with
            // 1100 gone they are -100 and 400, and the first is dropped below.
            const int64_t entries = ContestHelper::getContestOpenTime(screen.number);
            const int64_t since = ContestHelper::getContestCountDownTime(screen.number);
            left = {entries - since, entries + ContestHelper::getContestVoteTime(screen.number) - since};
        }
        // Ends already past are negative. Those within a minute go too, as the leap to a minute
        // before them would be zero or backwards.
        std::erase_if(left, [](int64_t seconds) { return seconds <= 60; });
        if (left.empty()) return; // it has none
        // With the nearest end 800 seconds away, 740 pass here and 62 once she has entered, so the
        // page is opened before the end and is still there when it has gone by.
        letPass(static_cast<double>(std::ranges::min(left) - 60));
        comeAgain();
        enter(screen);
        letPass(62);
    }

    void endOfTheSession(const Screen& screen)
    {
        // A second client logs in with her code and password. The request after it makes the game
        // speak to the server again, which is when it can learn that its session has ended;
        // repair_btn then has to appear.
        wire::Player elsewhere(servers.game.listener().port());
        elsewhere.code = code;
        DataManager::getInstance()->getFormalAppPassword(elsewhere.password);
        ASSERT_EQ(elsewhere.logIn(), 0);
        NetworkDataHelper::getSave({});
        ASSERT_TRUE(player.waitFor("repair_btn", 30));
        player.wait(1);

        code = other->code;
        DataManager::getInstance()->setFormalAppCode(other->code);
        DataManager::getInstance()->setFormalAppPassword(other->password);
        if (player.find("notice_close")) tap("notice_close");
        tap(Middle);
        ASSERT_TRUE(reaches(GameNumber::ChapterMap));
        player.wait(2);
        expectNothingOfHers();
        goHome();
        expectBooksBalance();
        enter(screen);
        expectNothingOfHers();
    }

    void backKeyTwice(const Screen&)
    {
        player.pressBack();
        player.pressBack();
    }

    void latePurchase(const Screen&)
    {
        // Bought in the store directly, so the game hears of it only through the report raised
        // below. `before` is read ahead of that report, since the diamonds may come as soon as it
        // is raised.
        const auto paid = android.store().buy("diamonds_60", outside::StoreReceipt::accountTagOf(code));
        const int before = count(ItemId::Diamonds);
        android.raise(android.report(paid, false));
        EXPECT_TRUE(player.waitUntil([=] { return count(ItemId::Diamonds) == before + 60; }, 5)) << "it doesn't come";
    }

protected:
    static constexpr Vec2 Middle{384, 700};

    using Journey::tap;
    void tap(Vec2 point)
    {
        player.tap(point);
        player.wait(0.8);
    }

    // The servers' clock stays behind, in the first process.
    void letPass(double seconds)
    {
        Clock::advance(seconds);
        setServersClock();
    }
    void setServersClock()
    {
        // Only the difference since the last report is sent: with told at 1000 and the clock at
        // 87400, that is 86400. A call without a leap before it still passes on the time that went
        // by in waits.
        twins->atHome(Clock::seconds() - told);
        told = Clock::seconds();
    }
    void leaveFor(double seconds)
    {
        Application::get()->enteringBackground();
        letPass(seconds);
        Application::get()->backInForeground();
    }

    void enter(const Screen& screen)
    {
        // For a page over the map the scene shown proves nothing, as the map is there without the
        // page too; so it is opened in any case. Elsewhere a scene that is already shown is kept.
        if (hasPageOverMap(screen.event()))
            open(screen.scene, mapWithEvent(screen.event()));
        else if (shown() != screen.scene)
            open(screen.scene, openings::commandFor(screen.scene, screen.number));
        player.wait(1);
        for (const std::string& button : screen.buttons) {
            closePopups();
            tap(button, 2);
        }
        // Buttons may lead through a conversation, which is tapped away, with a limit so that a
        // stuck one can't hang the test. Screens without buttons are left out, because one of them
        // may be the Dialogue scene itself.
        for (int taps = 0; taps < 20 && !screen.buttons.empty() && shown() == GameNumber::Dialogue; ++taps) tap(Middle);
    }
    static bool showsCloseButton()
    {
        const Sight sight;
        for (const Sight::Spot& spot : sight.spots())
            for (const engine::Node* node : sight.nodes())
                if (const auto* layout = dynamic_cast<const QzLayerJson*>(node))
                    if (const std::string* name = layout->getSubKeyByNode(spot.node);
                        name && name->find("close") != std::string::npos)
                        return true;
        return false;
    }
    // By back keys. Only dialogs that want an answer get one.
    void goHome()
    {
        constexpr int TooMany = 40;
        std::string way;
        for (int keys = 0; keys < TooMany; ++keys) {
            // The wait may run out, so rest is asked for again below before the map counts as
            // home.
            player.waitUntil([] { return Sight().isAtRest(); }, 5);
            const Sight sight;
            if (Sight::scene() == GameNumber::ChapterMap && !sight.dialog() && sight.isAtRest()) return;
            if (keys < 8) way += ", " + sight.place();
            player.pressBack();
            player.wait(0.9);
            // Another dialog, or none, means that the key did its work. If the same one is still
            // there, it must have no close button, since the key should have pressed that, and it
            // is answered by a tap.
            if (!sight.dialog() || Sight().dialog() != sight.dialog()) continue;
            EXPECT_FALSE(showsCloseButton()) << "the back key doesn't press it in " << sight.place();
            answer(keys);
        }
        ADD_FAILURE() << "back keys don't lead home" << way;
    }
    // Each time by another one of its buttons.
    void answer(int turn)
    {
        std::vector<Sight::Spot> buttons = Sight().spots();
        std::erase_if(buttons, [](const Sight::Spot& spot) { return !spot.takesTaps; });
        // Starts from the last button and goes round: with three of them, turns 0, 1, 2 and 3 take
        // indices 2, 1, 0 and 2. So an answer that leads nowhere isn't given forever. The empty
        // case is excluded first, as the remainder would divide by zero.
        if (!buttons.empty()) tap(buttons[buttons.size() - 1 - turn % buttons.size()].point);
    }
    void expectNothingOfHers() { EXPECT_FALSE(player.sees(HerName)); }

    // In the copy, which ends with a report of what is wrong.
    bool survive(const Screen& screen)
    {
        // The copy also inherits the failures of screens visited earlier, so only parts added
        // after `before` count.
        const testing::TestResult* result = testing::UnitTest::GetInstance()->current_test_info()->result();
        const int before = result->total_part_count();
        told = Clock::seconds();
        enter(screen);
        // If the screen couldn't even be entered, the happening would only add misleading
        // failures.
        if (result->total_part_count() == before) (this->*GetParam().happen)(screen);
        player.wait(2.2); // the game looks at its clock once a second
        EXPECT_TRUE(player.waitUntil([] { return Sight().isAtRest() && !Sight().spots().empty(); }, 10))
            << "no touches at " << Sight().place();
        setServersClock();
        expectBooksBalance();
        goHome();
        setServersClock();
        expectBooksBalance();
        if (result->total_part_count() == before) return true;
        for (int part = before; part < result->total_part_count(); ++part)
            std::fprintf(stderr, "%s\n", result->GetTestPartResult(part).message());
        // Ends the copy at once, without the exit handlers and static destructors it inherited,
        // and without going on to the next screen.
        _exit(1);
    }

    void interrupt(const Screen& screen)
    {
        // The game's changes vanish with the copy, but the servers live in this process and keep
        // theirs. So their world and clock are taken before and put back after: if 86401 seconds
        // were reported, the shift back is about -86401.
        const outside::World world = servers.game.snapshot();
        const int64_t time = servers.game.now();
        const std::string fate = twins->run([&] { return survive(screen); });
        servers.game.listener().clearFaults();
        servers.game.restore(world);
        servers.game.shiftClock(time - servers.game.now());
        if (!fate.empty()) ADD_FAILURE() << GetParam().name << " at " << screen.name << ": " << fate;
    }

    void arriveOn(int day)
    {
        arrive({.items = {{ItemId::Gold, 7654321}, {ItemId::Diamonds, 5000}},
                .cleared = 304,
                .day = day,
                .prepare = [](outside::Player& her) { her.name = HerName; }});
        Director::get().setFrameInterval(1 / 20.f); // a slow phone: the waits cost less
        other = &secondAccount({.cleared = 304});
        twins = std::make_unique<Twins>(Files::get().writablePath());
        twins->onMessage = [this](int64_t seconds) { servers.game.shiftClock(seconds); };
    }

    static std::vector<Screen> scenes()
    {
        // Looks at the contests as they stand at the moment, so scenes() needs arriveOn first.
        // Gives 0 when none has the status.
        const auto contest = [](ContestHelper::Status status) {
            for (const CompetitionTemplate& row : CompetitionTemplate::all())
                if (ContestHelper::getContestStatus(row.id()) == status) return row.id();
            return 0;
        };
        std::vector<Screen> all{{"WorldBossScene", GameNumber::ActivityScene, 3801, {"button_40089"}},
                                {"GuessScoreVoteScene", GameNumber::ActivityScene, 3802, {"button_10103"}}};
        for (const GameNumber scene : openings::scenes()) {
            int number = 0;
            if (scene == GameNumber::ContestSummary || scene == GameNumber::ContestRoom)
                number = contest(ContestHelper::Open);
            if (scene == GameNumber::ContestVote) number = contest(ContestHelper::Voting);
            // ActivityScene needs an event, and the test visits those one by one; the two entries
            // above are there for the scenes behind their buttons.
            if (scene != GameNumber::ActivityScene) all.push_back({sceneName(scene), scene, number});
        }
        return all;
    }

    std::unique_ptr<Twins> twins;
    wire::Player* other = nullptr;
    int64_t told = 0;
};

constexpr Happening happenings[] = {
    {"AMomentInTheBackground", &Interruptions::backgroundForAMoment},
    {"ADayInTheBackground", &Interruptions::backgroundForADay},
    {"TheTurnOfTheDay", &Interruptions::turnOfTheDay},
    {"APurchaseOverTheTurnOfTheDay", &Interruptions::purchaseOverTheTurnOfTheDay},
    {"TheEndOfAnEvent", &Interruptions::endOfTheEvent},
    {"TheEndOfTheSession", &Interruptions::endOfTheSession},
    {"TheBackKeyTwice", &Interruptions::backKeyTwice},
    {"ALatePurchase", &Interruptions::latePurchase},
};

TEST_P(Interruptions, AreSurvivedOnEachScreen)
{
    const char* wanted = std::getenv("INTERRUPT");
    const std::size_t mine = std::ranges::find(happenings, std::string(GetParam().name), &Happening::name) - happenings;
    android.setExitQuestion([] { return false; });
    std::set<int> seen;
    std::set<std::string> names{"all"};
    std::size_t turn = 0;
    const auto visit = [&](const Screen& screen) {
        // Counts visits that are skipped as well. All eight tests walk the same list, so the
        // second happening takes visits 1, 9, 17 and so on, counted from 0, and together they
        // leave none out.
        const bool isTurn = turn++ % std::size(happenings) == mine;
        names.insert(screen.name);
        if (wanted ? wanted == std::string("all") || wanted == screen.name : isTurn) interrupt(screen);
    };
    for (const int day : {7, 16, 28}) { // on which each kind of event page has its event
        arriveOn(day);
        if (seen.empty())
            for (const Screen& screen : scenes()) visit(screen);
        for (const int event : ActivityHelper::getOpenActivitys())
            if (seen.insert(event).second)
                visit({std::to_string(event),
                       hasPageOverMap(event) ? GameNumber::ChapterMap : GameNumber::ActivityScene, event});
    }
    wishedWord("INTERRUPT", names);
}

INSTANTIATE_TEST_SUITE_P(, Interruptions, testing::ValuesIn(happenings),
                         [](const auto& info) { return info.param.name; });

} // namespace
