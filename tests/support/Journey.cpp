/*
 * Runs the whole game against local servers and steers it as a player would. arrive sets the
 * server's clock, starts the application once, makes an account and enters the map; comeAgain logs
 * out and enters with the same account. Both end in enter, which puts the login into the data
 * classes, reads the save and pushes the map. The other methods touch, wait and compare, mostly by
 * way of reaches, and use faults on the server's listener to refuse, hold or lose replies.
 */
#include "tests/support/Journey.h"

#include "Classes/GameApplication.h"
#include "Classes/common/scene/Loading.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Settings.h"
#include "config/tables/Levels.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/data/Files.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "framework/nodes/ZvModalDialog.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "outside/cdn/Preinstall.h"
#include "outside/server/Rules.h"
#include "tests/support/Books.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/Wire.h"

#include <list>

namespace {

constexpr int OpeningDay = 2030010700;
constexpr int Age = 25, Score = 1000;
constexpr int WithoutPopups = -1; // no EnterType, so the map does nothing
constexpr double BetweenPopups = 1;

// From back to front.
void collectDialogs(Node* node, std::vector<Ref<ZvModalDialog>>& dialogs)
{
    // A hidden node ends its branch. Parents come before their children and siblings in their
    // order, so the last dialog found is taken as the topmost.
    if (!node || !node->isVisible()) return;
    if (auto* dialog = dynamic_cast<ZvModalDialog*>(node)) dialogs.emplace_back(dialog);
    for (const Ref<Node>& child : node->children()) collectDialogs(child, dialogs);
}

std::vector<Ref<ZvModalDialog>> dialogsOn(Node* scene)
{
    std::vector<Ref<ZvModalDialog>> dialogs;
    collectDialogs(scene, dialogs);
    return dialogs;
}

bool isLoading(const Node* scene)
{
    // Looks at the scene's direct children only; a loading screen deeper down isn't noticed.
    return std::ranges::any_of(scene->children(), [](Node* child) { return dynamic_cast<Loading*>(child); });
}

// Marks as seen what would otherwise pop up over the map: the first recharge, achievements that
// are done and outfits whose reward is ready.
void hasSeenEverything()
{
    DataManager::getInstance()->savePopupState(static_cast<int>(MapPopup::FirstRecharge), 0);
    AchievementManager* achievements = AchievementManager::getInstance();
    for (const int step : achievements->getAllCanShowAchievement())
        achievements->updateAchievementStateNewDoneToDone(step);
    ItemDataManager* items = ItemDataManager::getInstance();
    for (const OutfitBase* outfit : items->getAllCanGetRewardOutfitByPage(0, false))
        items->setOutfitShowTipsed(outfit->id, true);
}

} // namespace

// What lies around the game. The order of the members matters: the former settings are kept before
// the constructor's body changes them, and the servers stand before accounts are made on their
// port.
struct Journey::Outside {
    Outside()
    {
        Settings local = former;
        servers.enterAddresses(local);
        useSettings(std::move(local));
    }
    ~Outside() { useSettings(former); }

    const Settings former = settings();
    const bool scrambled = ZvDecryptFileUtils::install(former.assetScramble);
    outside::Android android{Files::get().writablePath() + "phone/"};
    outside::LocalServers servers{{}};
    // A list, because its elements stay where they are: hers and the references given to tests
    // remain valid when another account is added.
    std::list<wire::Player> accounts;
    wire::Player* hers = nullptr;
};

// The two references point into outside_, which therefore has to be initialised before them.
Journey::Journey(Size screen)
    : player(screen), outside_(std::make_unique<Outside>()), servers(outside_->servers), android(outside_->android)
{
    outside::preinstallClothes();
}

// Runs before the members are destroyed, so the servers are still up while the game ends. Outside
// puts the former settings back after that.
Journey::~Journey() { endGame(player); }

// --- coming and going ---

wire::Player& Journey::createAccount(const Start& start)
{
    wire::Player& account = outside_->accounts.emplace_back(servers.game.listener().port());
    // Gives each account a device of its own, 1001 for the first and 1002 for the second, and has
    // to happen before begin() registers it.
    account.device.replace(0, 4, std::to_string(1000 + outside_->accounts.size()));
    if (!account.begin()) {
        ADD_FAILURE() << "the server makes no new player";
        return account;
    }

    std::map<int, int> ranks = start.ranks;
    for (const LevelScoreTemplate& level : LevelScoreTemplate::all())
        if (level.id() <= start.cleared) ranks.try_emplace(level.id(), outside::A);
    const auto furnish = [&, time = now()](outside::Player& known) {
        known.age = Age;
        known.guideStage = start.guideIndex;
        known.counters["grade_flag"] = 1;
        for (const auto& [level, rank] : ranks) {
            known.levels[level] = {.score = Score, .rank = rank};
            // A level failed with F is on record but opens nothing.
            if (rank != outside::F) outside::openWithLevel(known, level, time);
        }
        for (const auto& [item, count] : start.items) {
            known.items[item] = count;
            // An item with the count 0 is on record, but a piece of clothing counts as once owned
            // only if there is at least one.
            if (outside::isClothing(item) && count > 0) known.firstTimes.try_emplace(item, time);
        }
        // Comes last, so the test's own changes can override what was set above.
        if (start.prepare) start.prepare(known);
    };
    onServer(furnish, account.code);
    return account;
}

void Journey::arrive() { arrive({}); }

void Journey::arrive(const Start& start)
{
    // The clock is moved by the difference to the wanted moment, whatever it shows now. Day 1 at
    // hour 5 is 29 hours, or 104400 seconds, after the opening day.
    servers.game.shiftClock(outside::secondsOf(OpeningDay) + (start.day * 24LL + start.hour) * 3600 - now());
    // On a second arrival the application is already running, so the former player is logged out
    // and the start is skipped.
    if (outside_->hers) {
        PBase::logout();
    } else {
        // The application gets no first scene, as enter puts up the stage itself.
        player.start(std::make_unique<GameApplication>([]() -> PBase* { return nullptr; }));
        NetworkHelper::s_server = settings().addresses.gameServer;
        ItemDataManager::getInstance()->initConfigData();
        ItemDataManager::getInstance()->needLoadConfigData = false;
        GdprManager::getInstance()->setGdprState(GdprState::NotRequired);
        GdprManager::getInstance()->saveToUserDefault();
    }
    // hers and code must be set before enter, which takes the code, password and token from them.
    outside_->hers = &createAccount(start);
    code = outside_->hers->code;
    enter(start.chapter, start.popups);
}

void Journey::comeAgain(bool popups)
{
    ASSERT_TRUE(outside_->hers) << "nobody has arrived";
    // The phone gets a new password when she gives up an account.
    int onPhone = 0;
    DataManager::getInstance()->getFormalAppCode(onPhone);
    // Has to be read before enter, which writes the password of hers back to the phone. If another
    // code is on the phone, its password isn't hers and is left alone.
    if (onPhone == code) DataManager::getInstance()->getFormalAppPassword(outside_->hers->password);
    PBase::logout();
    // Once she is bound to an account the device alone can't log in; her session goes on instead.
    constexpr int BelongsToAccount = 5;
    const int answer = outside_->hers->logIn();
    ASSERT_TRUE(answer == 0 || answer == BelongsToAccount) << answer;
    enter(1, popups);
}

// What the title does between a login and the map.
void Journey::enter(int chapter, bool popups)
{
    constexpr int DeviceLogin = 1;
    // An empty scene takes the place of the old one, and a step lets the change happen before the
    // player's data are swapped beneath it.
    Director::get().replaceScene(create<Scene>());
    player.step();
    SceneManager::s_inServerLogoutProcess = false;
    DataManager* data = DataManager::getInstance();
    data->setUserLoggedOut(false);
    data->setLoginAccountType(DeviceLogin);
    data->setFormalAppCode(code);
    data->setFormalAppPassword(outside_->hers->password);
    data->setFormalToken(outside_->hers->token);
    data->createPersonalTablesInLocalDB();
    GameManager::getInstance()->playerData.userCode = code;
    ScheduleManager::getInstance()->setServerTime(static_cast<int>(now()), static_cast<int>(Clock::uptime()));

    // Shared with the callback, because the reply may still come after the wait has failed and
    // this function has returned.
    const auto read = std::make_shared<bool>(false);
    NetworkDataHelper::getSave([read](int, const Json* reply) {
        *read = reply && NetworkDataHelper::parseSaveInHttpResponse(reply->find("save"));
    });
    ASSERT_TRUE(player.waitUntil([read] { return *read; }, 2)) << "she gets no save";
    // Updates and purchases start only now that the save has been read.
    ScheduleManager::getInstance()->startBackgroundUpdate();
    IapManager::getInstance()->start();

    // Has to be done before the map is pushed, so that it finds nothing new to show when it comes
    // up.
    if (!popups) hasSeenEverything();
    SceneManager::getInstance()->pushScene(
        GameNumber::ChapterMap,
        ChapterMapCommand::create(popups ? int{ChapterMapCommand::Login} : WithoutPopups, chapter, 0));
    SceneManager::getInstance()->showTopEntryScene(false);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    player.wait(0.3); // it fades in
    // Popups that come in spite of this are closed, so the test begins on a bare map.
    if (!popups && !dialogsOn(player.scene()).empty()) closePopups();
}

wire::Player& Journey::secondAccount(const Start& start) { return createAccount(start); }
wire::Player& Journey::secondAccount() { return createAccount({}); }

// --- scenes ---

GameNumber Journey::shown() { return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None; }

PBase* Journey::reaches(GameNumber number)
{
    const bool came = player.waitUntil([&] {
        const PBase* scene = PBase::getInstance();
        // The number is compared first: without a scene it is None, so the pointer isn't touched.
        // The rest makes sure that a touch would arrive: the scene is enabled and uncovered,
        // nothing is loading and touches aren't blocked.
        return shown() == number && scene->isEnabled() && !scene->isCovered() && !isLoading(player.scene()) &&
               !Input::get().touchesBlocked();
    });
    EXPECT_TRUE(came) << "scene " << static_cast<int>(number) << " doesn't come; on stage is "
                      << static_cast<int>(shown());
    // The failure doesn't stop the test, so callers get null and have to check it before they use
    // the scene.
    return came ? PBase::getInstance() : nullptr;
}

PBase* Journey::open(GameNumber number, SceneEnterCommand* command)
{
    // Without a present scene nothing is opened, and reaches reports the failure.
    if (PBase* present = PBase::getInstance()) present->openScene(number, command);
    return reaches(number);
}

void Journey::closePopups()
{
    constexpr int TooMany = 50;
    for (int closed = 0; closed < TooMany; ++closed) {
        // Popups may come one after another, so a full second without one is taken as the end of
        // the row.
        if (!player.waitUntil([this] { return !dialogsOn(player.scene()).empty(); }, BetweenPopups)) return;
        // Held by a reference, as it is still asked about after it has left the stage.
        const Ref<ZvModalDialog> top = dialogsOn(player.scene()).back();
        top->close();
        // A dialog counts as closed when it is hidden or has left its parent, whichever comes
        // first.
        player.waitUntil([&] { return !top->isVisible() || !top->parent(); }, BetweenPopups);
    }
    ADD_FAILURE() << "the popups never end";
}

void Journey::backToMap()
{
    // Bounded by the number of entries at the start, so a back button that leads nowhere can't
    // keep the loop going.
    for (auto left = SceneManager::getInstance()->entries().size(); left > 1 && shown() != GameNumber::ChapterMap;
         --left) {
        const SceneEntry* below = SceneManager::getInstance()->lastEntry();
        if (!below || !PBase::getInstance()) break;
        // Read before the button is pressed, while the entry is still in place.
        const GameNumber next = below->number();
        // The qualified name calls the base version, past an override in the scene, so the way
        // back is the same from each of them.
        PBase::getInstance()->PBase::onBackButtonClick();
        ASSERT_TRUE(reaches(next));
    }
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    closePopups();
}

// --- touches ---

void Journey::tap(const std::string& name, double seconds)
{
    player.tap(name);
    player.wait(seconds);
}

void Journey::tapTwice(const std::string& name)
{
    const Node* button = player.waitFor(name);
    ASSERT_TRUE(button) << name;
    // Kept from before the first tap, which may move or remove the button; the second has to land
    // on the same spot.
    const Vec2 place = Player::middleOf(button);
    player.tap(place);
    player.tap(place);
    player.wait(0.8);
}

void Journey::tapIn(const std::string& owner, const std::string& name, double seconds)
{
    const Node* around = player.waitFor(owner, 3);
    ASSERT_TRUE(around && showsIn(owner, name)) << owner << " shows no " << name;
    player.tap(around->findByName(name));
    player.wait(seconds);
}

bool Journey::showsIn(const std::string& owner, const std::string& name) const
{
    const Node* around = player.find(owner);
    Node* node = around ? around->findByName(name) : nullptr;
    return node && QzUtils::isVisibleInParent(node);
}

std::string Journey::readIn(const std::string& owner, const std::string& name) const
{
    const Label* label = showsIn(owner, name) ? player.find(owner)->findByName(name)->userObjectAs<Label>() : nullptr;
    // A missing label, a hidden one and an empty text all read as "".
    return label && label->isVisible() ? label->text() : "";
}

bool Journey::says(const std::string& textId, double atMost)
{
    constexpr std::size_t ShortestLine = 18;
    const std::string text = TextHelper::translateEntryById(textId);
    // Looks for the beginning only, up to a placeholder or to the first space from index 18 on,
    // since names are filled in and lines may break. "You have received a new dress" is cut to
    // "You have received a".
    const std::string words = text.substr(0, std::min(text.find('<'), text.find(' ', ShortestLine)));
    // A text that begins with a placeholder leaves no words to look for and counts as not said.
    return !words.empty() && player.seesSoon(words, atMost);
}

PBase* Journey::go(const std::string& button, GameNumber number)
{
    // Failures inside reaches then name the button that led there.
    SCOPED_TRACE(button);
    player.tap(button);
    PBase* scene = reaches(number);
    player.wait(1);
    return scene;
}

// --- time ---

int64_t Journey::now() const { return servers.game.now(); }

void Journey::passTime(int64_t seconds)
{
    Clock::advance(static_cast<double>(seconds));
    player.wait(1.1); // the game looks at its clock once a second
}

// One second more than is left of the day, so that the clock stands inside the new one and not on
// its border.
void Journey::nextDay() { passTime(outside::secondsToNextDay(now()) + 1); }

// --- the books ---

int Journey::count(int itemId) { return ItemDataManager::getInstance()->getItemCountById(itemId); }

void Journey::onServer(const std::function<void(outside::Player&)>& visit, int playerCode)
{
    servers.game.change([&](outside::World& world) {
        // The code 0 means the player who has arrived. The visitor runs inside the change, so the
        // reference it gets must not be kept; callers copy what they need.
        outside::Player* known = world.find(playerCode ? playerCode : code);
        ASSERT_TRUE(known) << "the server knows no such player";
        visit(*known);
    });
}

std::vector<outside::Mail> Journey::lettersCalled(const std::string& title, int playerCode)
{
    std::vector<outside::Mail> letters;
    onServer([&](outside::Player& her) { letters = her.mails; }, playerCode);
    std::erase_if(letters, [&](const outside::Mail& letter) { return letter.title != title; });
    return letters;
}

void Journey::expectBooksBalance() { ::expectBooksBalance(player, servers); }

void Journey::expectBooksStayBalanced()
{
    expectBooksBalance();
    // The return reads the save from the server again, so the second comparison also finds what
    // had been right only in the game's memory.
    comeAgain();
    expectBooksBalance();
}

// --- requests, refusals and lost replies ---

std::size_t Journey::sent(const std::string& path) const { return servers.journal.count(path); }

void Journey::refuseNext(const std::string& path, int rt)
{
    servers.game.listener().addFault({.path = path, .rt = rt});
}

void Journey::tapUnanswered(const std::string& button, const std::string& path)
{
    // Counted before the touch, so earlier requests to this path don't pass for the new one.
    const std::size_t before = sent(path);
    servers.game.listener().addFault({.path = path, .hold = true});
    const Vec2 place = Player::middleOf(player.waitFor(button));
    // The touch is given by hand, and afterwards the game moves on frame by frame while the
    // journal is watched. With 60 rounds of up to 0.05 seconds, that lasts about three seconds at
    // most.
    Input::get().touchBegan(0, place);
    player.step(3);
    Input::get().touchEnded(0, place);
    constexpr int Enough = 60;
    for (int frames = 0; frames < Enough && !servers.journal.wait(path, before + 1, 0.05); ++frames) player.stepOn();
    ASSERT_GT(sent(path), before) << button << " sends nothing";
}

void Journey::expectNoHasteAfterSlowAnswer(const std::string& button, const std::string& path)
{
    constexpr int LongerThanADoubleTap = 45, ForTheAnswer = 5;
    // Noted while the button is still there, as the second tap goes to this place whatever is
    // shown by then.
    const Vec2 place = Player::middleOf(player.waitFor(button));
    tapUnanswered(button, path);
    player.stepOn(LongerThanADoubleTap);
    // The held reply goes out now, and with the faults cleared a further request would be answered
    // as usual.
    servers.game.listener().release();
    servers.game.listener().clearFaults();
    player.step(ForTheAnswer);
    const std::size_t before = sent(path);
    player.tap(place);
    player.wait(1);
    // A tap shortly after a late answer must send nothing, even though the first tap lies more
    // than 45 frames back.
    EXPECT_EQ(sent(path), before) << button << " was tapped in haste";
}

static constexpr char Question[] = "/gettransaction";

void Journey::loseNextReply(const std::string& path)
{
    // The request is carried out and its reply is lost, so the server has booked what the game
    // knows nothing of. The first question about it is dropped before the server sees it, so the
    // game can't learn the outcome at once.
    servers.game.listener().addFault({.path = path, .dropAfter = true});
    servers.game.listener().addFault({.path = Question, .dropBefore = true});
}

// Checks that a request whose reply was lost isn't booked twice. Her items on the server are noted
// after the first try and compared after the second; the test supplies the touch, and a different
// one for the repeat if needed.
void Journey::expectCountsOnce(const std::string& path, const std::function<void()>& attempt,
                               const std::function<void()>& again)
{
    SCOPED_TRACE("the reply to " + path + " is lost");
    constexpr double Patience = 5, BeforeNextTry = 2.1; // some buttons rest for two seconds
    // Both paths are added up, as either can carry the second try, and earlier requests are taken
    // off.
    const std::size_t before = sent(path) + sent(Question);
    // The second try begins with the question, or is the request once more where polls and the like repeat it.
    const auto wasSent = [&](std::size_t times) { return sent(path) + sent(Question) >= before + times; };
    const auto possessions = [this] {
        // A copy, so the later bookings don't change what was noted.
        outside::Items items;
        onServer([&](outside::Player& known) { items = known.items; });
        return items;
    };

    loseNextReply(path);
    attempt();
    ASSERT_TRUE(player.waitUntil([&] { return wasSent(1); }, Patience)) << "she never sends it";
    const outside::Items once = possessions();
    // If the game tries again by itself in time, nothing is pressed. Otherwise the repeat is used,
    // or the first attempt once more if the test gave none.
    if (!player.waitUntil([&] { return wasSent(2); }, BeforeNextTry)) again ? again() : attempt();
    ASSERT_TRUE(player.waitUntil([&] { return wasSent(2); }, Patience)) << "she can't try again";
    // Leaves time for the second try to be booked, so that a double booking would show in the
    // comparison.
    player.wait(0.5);
    EXPECT_EQ(possessions(), once) << "the second try counted as well";
    expectBooksBalance();
}
