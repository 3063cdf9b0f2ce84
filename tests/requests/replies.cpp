/*
 * Makes a test server answer badly, late or not at all, and checks which codes, events and player
 * data come out of the networking layer. A test queues a Fault for a path, sends a request with
 * NetworkDataHelper, lets the game run with wait() and compares what has gathered in codes and
 * events. A fault has to be queued before the request it is meant for. Both lists keep growing
 * during a test unless cleared, so later expectations include earlier results. The purchase tests
 * read the server's snapshot instead, since what was charged there is what counts.
 */
#include "tests/support/Home.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Purchases.h"
#include "tests/support/ConfigWorld.h"

using outside::Fault;

namespace {

// Translates by id as the game does, so the expected line does not depend on the wording or
// language of the text table.
std::string tip(const char* textId) { return "EVENT_SHOW_TEXTTIPS: " + TextHelper::translateEntryById(textId); }

// Has to differ from the real codes in the table, because the loop turns it into an empty list
// instead of comparing it.
constexpr int Silence = 12345; // nothing reaches the caller

} // namespace

TEST_F(Home, EveryReplyHasItsEffect)
{
    // The code is expected to be the same for both ways of sending; what is shown to the player
    // may differ, hence two lists of events.
    struct Case {
        const char* name;
        Fault fault;
        int code;
        std::vector<std::string> events, autoEvents;
    };
    const auto logout = [](const char* reason) { return std::vector{std::string("zvServerLogout: ") + reason}; };
    const auto same = [](const char* name, Fault fault, int code, std::vector<std::string> events) {
        return Case{name, std::move(fault), code, events, events};
    };
    // A reply that can't be read gives both tips, in this order. An automatic request leaves out
    // the second one, and a plain server error then shows nothing.
    const std::string unreadable = tip("400004"), failed = tip("400001");
    // 203 and 409 end the session whether they come as status or as rt. The letter in the auth
    // header decides how the body is read: text made with 'N' passes under Auth:X, but under
    // Auth:T it ends in a logout.
    const Case cases[] = {
        same("success", {.rt = 0}, 0, {}),
        same("refusal", {.rt = 5}, 5, {}),
        same("old session", {.status = 203}, Silence, logout("Login Session TimeOut")),
        same("old session by code", {.rt = 203}, Silence, logout("Login Session TimeOut")),
        same("other device", {.status = 409}, Silence, logout("Other Device Login")),
        same("other device by code", {.rt = 409}, Silence, logout("Other Device Login")),
        same("upgrade", {.rt = 700}, Silence, logout("Force Upgrade")),
        same("maintenance", {.rt = 999, .message = "Closed"}, Silence, {"zvServerMaintenance: Closed"}),
        same("maintenance with a page", {.rt = 999, .message = "Closed", .url = "http://x"}, Silence,
             {"zvServerMaintenance: Closed|||http://x"}),
        same("undecipherable", {.cipher = 'N', .auth = "Auth:T"}, Silence, logout("Decrypt Exception")),
        same("a blank before the letter", {.rt = 5, .cipher = 'C', .auth = "auth: C"}, 5, {}),
        same("plain text", {.rt = 5, .cipher = 'N', .auth = "Auth:X"}, 5, {}),
        {"no cipher named", {.auth = ""}, -1, {unreadable, failed}, {unreadable}},
        {"no JSON", {.text = "oops"}, -1, {unreadable, failed}, {unreadable}},
        {"no data", {.text = "{}"}, -1, {unreadable, failed}, {unreadable}},
        {"no code", {.text = R"({"data":{}})"}, -1, {unreadable, failed}, {unreadable}},
        {"server error", {.status = 500}, -1, {failed}, {}},
        {"server's disk full", {.status = 507}, -1, {tip("400005")}, {}},
        same("no answer", {.dropBefore = true}, -1000, {}),
    };
    for (const bool isAuto : {false, true}) {
        for (const Case& expected : cases) {
            SCOPED_TRACE(std::string(expected.name) + (isAuto ? ", auto" : ""));
            // A copy, because the path is filled in here and the const case is needed again for
            // the automatic pass.
            Fault fault = expected.fault;
            fault.path = "/getdrawstatus";
            servers.game.listener().addFault(fault);
            events.clear();
            codes = {};
            NetworkDataHelper::sendMessage("/getdrawstatus", {}, note(), {.addToken = true}, isAuto);
            wait();
            EXPECT_EQ(codes, expected.code == Silence ? std::vector<int>() : std::vector{expected.code});
            EXPECT_EQ(events, isAuto ? expected.autoEvents : expected.events);
        }
    }
}

// The header announces a cipher that the body doesn't have, so reading it fails and the client
// reports that to /writeclog. The report may give the path and the length, here 11 bytes for my
// "secret" with its quotes, but neither the text nor the token.
TEST_F(Home, AReportOfABrokenReplyHoldsNoSecret)
{
    servers.game.listener().addFault({.path = "/getsave", .cipher = 'N', .auth = "Auth:T", .text = "my \"secret\""});
    NetworkDataHelper::getSave(note());
    wait();
    const auto report = servers.journal.last("/writeclog");
    ASSERT_TRUE(report);
    EXPECT_EQ(report->sent.find("secret"), std::string::npos);
    EXPECT_EQ(report->sent.find(ann.token), std::string::npos);
    const auto json = Json::parse(report->sent);
    ASSERT_TRUE(json);
    EXPECT_THAT(json->find("data")->getText("msg"), testing::HasSubstr("/getsave, 11 bytes"));
}

TEST_F(Home, RepliesReachOnlyThoseWhoStillWait)
{
    NetworkDataHelper::getLotteryInfo(note());
    // Pushes 2 instead of using note(), so the list shows which of the two callbacks ran. Leaving
    // a scene drops the first and keeps this one.
    NetworkDataHelper::getLoadingInfoDataReq(2, [this](int, const Json*) { codes.push_back(2); });
    NetworkMsgQueue::clearQueue(); // the scene is left
    wait();
    EXPECT_THAT(codes, ElementsAre(2));

    // What the reply says of the player counts all the same.
    ItemDataManager::getInstance()->setItemCountById(30001, 3);
    const auto ask = [this] {
        NetworkDataHelper::sendMessage("/getdrawstatus", {}, note(),
                                       {.addUserCode = true, .addStamina = true, .addToken = true});
    };
    ask();
    NetworkMsgQueue::clearQueue();
    wait();
    EXPECT_THAT(codes, ElementsAre(2));
    // The local 3 has become the server's 30, so the reply was taken in although its callback had
    // been dropped.
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(30001), 30);

    // But not for the next player.
    ItemDataManager::getInstance()->setItemCountById(30001, 3);
    // Would bring a logout event if the reply were still heeded. Together with the count set back
    // to 3, it makes leftovers of the old session visible.
    servers.game.listener().addFault({.path = "/getloadingres", .status = 409});
    ask();
    NetworkDataHelper::getLoadingInfoDataReq(2, note());
    NetworkMsgQueue::clearAutoQueue(); // logged out
    wait();
    EXPECT_THAT(codes, ElementsAre(2));
    EXPECT_THAT(events, IsEmpty());
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(30001), 3);
}

TEST_F(Home, TheCoverStaysUntilTheReplyIsThere)
{
    std::string cover;
    const Ref<EventListener> listeners[] = {
        Events::get().on("EVENT_SHOW_COVERLAYER", [&](Event&) { cover += "up "; }),
        Events::get().on("EVENT_HIDE_COVERLAYER", [&](Event&) { cover += "down "; })};
    // No answer comes at all, so this also checks that the cover is lifted after a failure.
    servers.game.listener().addFault({.path = "/getdrawstatus", .dropBefore = true});
    NetworkDataHelper::sendMessage("/getdrawstatus", {}, note(), {.showCoverLayer = true});
    // Checked before wait(): the cover has to be up by the time sendMessage returns.
    EXPECT_EQ(cover, "up ");
    wait();
    EXPECT_EQ(cover, "up down ");
    // The listeners hold a reference to the local cover, so they must not outlive this test.
    for (EventListener* listener : listeners) Events::get().remove(listener);
}

TEST_F(Home, APurchaseWhoseReplyWasLostIsChargedOnce)
{
    ConfigWorld world;
    world.addSampleGame();
    IAPTemplate offer;
    offer.Key = "1", offer.PriceType = 1, offer.Price = 150;
    world.set<IAPTemplate>({offer});
    const auto gold = [this] { return servers.game.snapshot().players.at(ann.code).count(10001); };
    const int before = gold();

    // mood and stamina change from one attempt to the next, yet it has to count as the same
    // purchase: the attempt with 2 goes out with "repeat":1 after the one with 1 was lost.
    const auto buy = [this](int mood) {
        NetworkDataHelper::sendMessage(
            "/mallbuy", {{"channel", "GOOGLE_PLAY"}, {"bid", 1}, {"mood", mood}, {"stamina", mood}}, note(),
            {.addUserCode = true, .addToken = true, .addTransactionId = true, .addRepeat = true, .unsteady = "mood"});
    };
    servers.game.listener().addFault({.path = "/gettransaction", .times = -1, .rt = 9001}); // a server that can't say
    const auto buyAndLoseTheReply = [&] {
        // With dropAfter the server has already charged when the answer is lost; with dropBefore
        // it would not have.
        servers.game.listener().addFault({.path = "/mallbuy", .dropAfter = true});
        buy(1);
        wait();
    };

    // Several attempts, one charge: the first pays 150 and ends with -1000, and the two taps after
    // it bring a single 0 and cost nothing.
    buyAndLoseTheReply();
    buy(2);
    buy(3);                        // a double tap
    NetworkMsgQueue::clearQueue(); // and the scene is left
    wait();
    EXPECT_THAT(dataOf("/mallbuy"), testing::HasSubstr(R"("repeat":1)"));
    EXPECT_THAT(codes, ElementsAre(-1000, 0));
    EXPECT_EQ(gold(), before - 150);

    // What has been answered is over, and so is what was tried yesterday.
    buyAndLoseTheReply();
    EXPECT_EQ(gold(), before - 300);
    // 86400 seconds are one day. The lost attempt is then too old to be repeated, so the next
    // purchase is charged as a new one, 450 in all.
    ScheduleManager::getInstance()->setServerTime(ScheduleManager::getServerTime() + 86400, Clock::uptime());
    buy(1);
    wait();
    EXPECT_EQ(gold(), before - 450);
}

TEST_F(Home, ALogoutAtTheTurnOfTheDayEndsWhatWasAsked)
{
    bool hasLeft = false;
    // Logs out from inside the daily event, while the request sent below is still unanswered.
    const Ref<EventListener> leaves = Events::get().on("99DailyUpdate", [&](Event&) {
        hasLeft = true;
        PBase::logout();
    });
    ScheduleManager::getInstance()->startBackgroundUpdate();
    wait(); // what it asks for by itself
    NetworkDataHelper::sendMessage("/getfinvites", {}, note(), {.addUserCode = true, .addToken = true});
    // Without a wait() since the request, so the day changes before its reply has been handled.
    Clock::advance(86400);
    wait();
    // Without this, an event that didn't come would go unnoticed, and the empty codes below would
    // prove less.
    EXPECT_TRUE(hasLeft);
    EXPECT_THAT(codes, IsEmpty());
    Events::get().remove(leaves.get());
}

TEST_F(Home, WhoseReplyGetsLostPaysOnce)
{
    ConfigWorld world;
    world.addSampleGame();
    world.set<IAPTemplate>({{.Key = "1", .ItemId = 10001, .ItemNum = 500, .PriceType = 2, .Price = 30}});
    const auto known = [this](int item) { return servers.game.snapshot().players.at(ann.code).count(item); };
    const int diamonds = known(outside::Diamonds), stamina = known(outside::Stamina);
    const auto play = [this] {
        NetworkDataHelper::stageClear(101, ClothesSet("32:320001;"), note());
        player.step(6);
    };
    const auto buy = [this] {
        NetworkDataHelper::internalPurchase("/mallbuy", 1, note());
        player.step(6);
    };
    // One lost reply for each path. Unlike in the test with the failing /gettransaction, the
    // client can find out here what became of its request.
    for (const char* path : {"/stageclear", "/mallbuy"})
        servers.game.listener().addFault({.path = path, .dropAfter = true});
    play();
    // Taken after the lost reply, so that a second deduction for the same level would show below.
    const int tired = known(outside::Stamina);
    EXPECT_LT(tired, stamina);
    buy();
    EXPECT_THAT(codes, ElementsAre(0, 0)) << "the server was asked what it had said";
    EXPECT_EQ(known(outside::Stamina), tired);
    // One price of 30 is gone despite the lost reply; the purchase after it brings the sum to 60.
    EXPECT_EQ(known(outside::Diamonds), diamonds - 30);
    buy();
    EXPECT_EQ(known(outside::Diamonds), diamonds - 60) << "the next one is a new one";
}
