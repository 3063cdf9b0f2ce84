/*
 * Plays from start-up to the map, through a level and back while requests fail, and checks that
 * the player still gets there and that the books balance. goOn looks at the scene shown and makes
 * one move; goOnTo repeats that until a wanted scene appears or its steps run out. The tests arm
 * faults on the listeners ahead of the request they are meant for, and empty the journal first
 * where they count requests. Server state and the phone's files carry over from one play to the
 * next unless beginAnew wipes them.
 */
#include "tests/road/Road.h"

#include "Classes/game/util/net/NetworkDataHelper.h"
#include "engine/core/Application.h"
#include "engine/core/Director.h"
#include "engine/core/Touch.h"
#include "tests/support/Wish.h"

#include <functional>

using outside::Fault;

namespace {

// A player who doesn't give up: she touches whatever leads on, until she has a result and is back on the map.
class Faults : public Road {
protected:
    static GameNumber shown()
    {
        // There may be no scene yet just after the start; None then sends goOn into its default
        // case.
        return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None;
    }

    // The order of the names is their priority: one touch at most, on the first name found. False
    // means that nothing was touched, so the caller can try something else.
    bool tapFirst(std::initializer_list<const char*> names)
    {
        for (const char* name : names)
            if (player.find(name)) return player.tap(name), true;
        return false;
    }

    void goOn()
    {
        const Vec2 beside{10, 10};
        switch (shown()) {
        case GameNumber::ChapterMap:
            // The corner is touched only when no known button is there, so that a step still gives
            // the game some input.
            if (!tapFirst({"button_001", "button_40001", "level_button_001"})) player.tap(beside);
            break;
        case GameNumber::Dialogue:
            if (!tapFirst({"skip_button"})) player.tap(beside);
            break;
        case GameNumber::Room:
            // Without the icon she is not dressed, and the step goes straight to the submit
            // button. With it, the waits let the list open and the piece go on before she submits.
            if (tapFirst({"dress_icon"})) {
                player.wait(1);
                player.tap(firstPiece);
                player.wait(0.5);
            }
            tapFirst({"submit_button"});
            break;
        default:
            // Runs on each step that finds this button, even if notice_close or button_001 comes
            // first in the list below and takes the touch.
            if (player.find("confirm_btn")) putGuidesBehind(servers);
            if (!tapFirst({"notice_close", "button_001", "confirm_btn", "play_btn", "start_label"})) player.tap(beside);
        }
        player.wait(1.5);
    }

    // Neither server nor phone know the player.
    void beginAnew(const outside::World& nobody)
    {
        // Both sides have to be wiped together, or one would still know a player whom the other
        // has forgotten. The folder is made again at once, so the next start finds it empty but
        // present.
        servers.game.restore(nobody);
        Files::get().removeFolder(Files::get().writablePath());
        Files::get().createFolder(Files::get().writablePath());
    }

    void rest()
    {
        servers.game.change([](outside::World& world) {
            // Writing through at() while looping is fine here: it changes players who are already
            // in the map and adds none, so the iteration stays valid. Full stamina keeps the many
            // plays of one test from running out of it.
            for (const auto& [code, known] : world.players)
                world.players.at(code).items[ItemId::Stamina] = known.count(ItemId::MaxStamina);
        });
    }

    bool goOnTo(GameNumber goal)
    {
        // The scene is checked before each step, so a goal already reached costs none. Sixty
        // steps, each with a wait of 1.5 at its end, make at least 90 before it gives up.
        for (int steps = 0; steps < 60 && shown() != goal; ++steps) goOn();
        return shown() == goal;
    }
};

// One thing goes wrong, once. The player goes on, and what she has is what the server knows.
TEST_F(Faults, NothingWonIsLostOrPaidTwice)
{
    // First wipes server and phone before the case. Next keeps the player whom the cases before it
    // left behind, so the First cases have to stand ahead in the table.
    enum Start { First, Next };
    struct Trouble {
        const char* name;
        Start start;
        Fault fault;
    };
    // dropBefore loses the request before the server acts on it, dropAfter loses only the reply,
    // so the server has already booked what the phone doesn't hear of. Fields that aren't named
    // keep their defaults.
    const Trouble troubles[] = {
        {"a server that is away for a while", First, {.path = "/getaddr", .times = 3, .dropBefore = true}},
        {"no account", First, {.path = "/aregist", .dropBefore = true}},
        {"an account that she doesn't hear of", First, {.path = "/aregist", .dropAfter = true}},
        {"a save that she doesn't hear of", First, {.path = "/initsave", .dropAfter = true}},
        {"a session that ends before the save", First, {.path = "/initsave", .status = 203}},
        {"no ticket for the login", Next, {.path = "/getatoken", .status = 500}},
        {"a login that she doesn't hear of", Next, {.path = "/alogin", .dropAfter = true}},
        {"maintenance", Next, {.path = "/alogin", .rt = 999, .message = "We're ironing."}},
        {"half a save", Next, {.path = "/getsave", .cut = 100}},
        {"no save", Next, {.path = "/getsave", .dropBefore = true}},
        {"a session that ends at once", Next, {.path = "/getsave", .status = 203}},
        {"an outfit that never arrives", Next, {.path = "/stageclear", .dropBefore = true}},
        {"a result that gets lost", Next, {.path = "/stageclear", .dropAfter = true}},
        {"a result that gets lost twice", Next, {.path = "/stageclear", .times = 2, .dropAfter = true}},
        {"a server that stumbles", Next, {.path = "/stageclear", .status = 500}},
        {"a session that ends in the room", Next, {.path = "/stageclear", .status = 203}},
        {"another phone", Next, {.path = "/stageclear", .status = 409}},
    };
    // Taken before any game has started, so it is the state to which each new player goes back.
    const outside::World nobody = servers.game.snapshot();
    for (const Trouble& trouble : troubles) {
        SCOPED_TRACE(trouble.name);
        if (trouble.start == First) beginAnew(nobody);
        rest();
        servers.journal.clear();
        // Has to be in place before the start, as some of these requests are made on the way to
        // the map.
        servers.game.listener().addFault(trouble.fault);
        player.start(std::make_unique<GameApplication>());
        EXPECT_TRUE(goOnTo(GameNumber::ChapterMap));
        // This request is made only when an outfit is submitted, so reaching the map wouldn't meet
        // the fault; a level has to be played as well.
        if (trouble.fault.path == "/stageclear") {
            EXPECT_TRUE(goOnTo(GameNumber::RatingNewScene));
            EXPECT_TRUE(goOnTo(GameNumber::ChapterMap));
        }
        expectBooksBalance();
        // Proves that the request was made at all. Without it, a case whose path is never asked
        // for would pass and show nothing.
        EXPECT_GE(servers.journal.count(trouble.fault.path), 1u);
        servers.game.listener().clearFaults();
        endGame(player);
    }
}

// Each request of the road fails once, each in another way. FAULTS=all tries every way with every request.
TEST_F(Faults, AnyRequestMayFail)
{
    const Fault ways[] = {{.dropBefore = true},
                          {.dropAfter = true},
                          {.status = 500},
                          {.status = 203},
                          {.cut = 40},
                          {.delay = 2},
                          {.rt = 999, .message = "We're ironing."}};
    outside::HttpListener* const listeners[] = {&servers.game.listener(), &servers.contentNetwork.listener(),
                                                &servers.neighbours.listener()};
    // One way for each path by default, all seven with FAULTS=all.
    const std::size_t waysEach = wishedWord("FAULTS", {"all"}) ? std::size(ways) : 1;
    const outside::World nobody = servers.game.snapshot();
    const auto play = [&](bool isNew) {
        if (isNew) beginAnew(nobody);
        rest();
        player.start(std::make_unique<GameApplication>());
        EXPECT_TRUE(goOnTo(GameNumber::ChapterMap));
        EXPECT_TRUE(goOnTo(GameNumber::RatingNewScene));
        EXPECT_TRUE(goOnTo(GameNumber::ChapterMap));
        for (outside::HttpListener* listener : listeners) listener->clearFaults();
        expectBooksBalance();
        endGame(player);
    };
    // Keeps counting over all paths and both rounds, so the ways take turns. With one way each,
    // the first path gets way 0, the second way 1, the eighth way 0 again; with seven each, a path
    // meets every way once.
    std::size_t turn = 0;
    for (const bool isNew : {true, false}) {
        servers.journal.clear();
        // A play without faults, to learn which paths this kind of player asks for. They are
        // copied into a set, so each counts once and the later plays, which add to the journal,
        // don't change the loop.
        play(isNew);
        std::set<std::string> paths;
        for (const auto& entry : servers.journal.entries()) paths.insert(entry.path);
        for (const std::string& path : paths) {
            for (std::size_t i = 0; i < waysEach; ++i) {
                const std::size_t way = turn++ % std::size(ways);
                SCOPED_TRACE(path + ", way " + std::to_string(way) + (isNew ? ", a new player" : ", the next time"));
                Fault fault = ways[way];
                fault.path = path;
                // The journal's path doesn't say here which server was asked, so all three get the
                // fault, and play clears all three again.
                for (outside::HttpListener* listener : listeners) listener->addFault(fault);
                play(isNew);
            }
        }
    }
}

TEST_F(Faults, ASweepWhoseResultGotLostCountsOnce)
{
    player.start(std::make_unique<GameApplication>());
    createPlayer();
    clearLevel("level_button_001");
    const auto experience = [this] {
        // Reads the server's side, since the phone may not know yet what was booked.
        return servers.game.snapshot().players.at(NetworkHelper::getAppUserCode()).count(ItemId::Experience);
    };
    const auto sweep = [this] {
        int answer = ReplyCode::Success;
        // The callback writes to a local of this lambda, so the answer has to come within the wait
        // below.
        NetworkDataHelper::stageSweep(
            101, [&answer](int code, const Json*) { answer = code; }, false, 1);
        player.wait(1);
        return answer;
    };
    servers.game.change([](outside::World& world) {
        world.players.at(NetworkHelper::getAppUserCode()).levels.at(101).rank = outside::S; // others can't be swept
    });
    const int before = experience();
    servers.game.listener().addFault({.path = "/stagesweep", .dropAfter = true});
    // With this question dropped too, the phone can't learn that the sweep was booked, and the
    // first call has to end without success although experience has risen.
    servers.game.listener().addFault({.path = "/gettransaction", .dropBefore = true});
    EXPECT_NE(sweep(), ReplyCode::Success);
    const int once = experience();
    EXPECT_GT(once, before);
    // The second call succeeds but adds nothing: it settles the sweep that was already booked.
    // Only the third is booked anew.
    EXPECT_EQ(sweep(), ReplyCode::Success);
    EXPECT_EQ(experience(), once);
    EXPECT_EQ(sweep(), ReplyCode::Success);
    EXPECT_GT(experience(), once) << "the next one is a new one";
}

// The outfit is on its way when the player turns to something else.
TEST_F(Faults, AnOutfitOnItsWayArrivesWhateverThePlayerDoes)
{
    player.start(std::make_unique<GameApplication>());
    EXPECT_TRUE(goOnTo(GameNumber::ChapterMap));
    const std::function<void()> turns[] = {
        [] {
            Application::get()->enteringBackground();
            Application::get()->backInForeground();
        },
        [] { Input::get().keyReleased(KeyListener::Back); },
    };
    for (const auto& turnAway : turns) {
        EXPECT_TRUE(goOnTo(GameNumber::Room));
        player.wait(1);
        player.tap("dress_icon");
        player.wait(1);
        player.tap(firstPiece);
        player.wait(1);
        servers.journal.clear();
        // Holds the answer back until release() below, so that the turn surely falls between
        // request and result.
        servers.game.listener().addFault({.path = "/stageclear", .hold = true});
        const Vec2 submit = Player::middleOf(player.find("submit_button"));
        Input::get().touchBegan(0, submit);
        player.step(3);
        Input::get().touchEnded(0, submit);
        // The request must have reached the server before she turns away, or the test would be
        // about an outfit that was never sent.
        EXPECT_TRUE(servers.journal.wait("/stageclear"));
        turnAway();
        // Gives the game 30 frames to react to the turn while the answer is still held.
        for (int frames = 0; frames < 30; ++frames) Director::get().frame(Director::get().frameInterval());
        servers.game.listener().release();
        EXPECT_TRUE(goOnTo(GameNumber::RatingNewScene));
        // In the room goOn would submit again, so a result that was dropped on the way shows up as
        // a second request.
        EXPECT_EQ(servers.journal.count("/stageclear"), 1u) << "she had to submit it again";
        EXPECT_TRUE(goOnTo(GameNumber::ChapterMap));
        expectBooksBalance();
    }
}

} // namespace
