// What the server allows, whatever a client asks for.
#include "outside/server/Rules.h"
#include "outside/LocalServers.h"
#include "outside/server/friends/Friends.h"
#include "tests/support/Player.h"
#include "tests/support/Wire.h"

#include "config/Settings.h"
#include "engine/data/Files.h"
#include "framework/crypto/ZvDecryptFileUtils.h"

#include <gmock/gmock.h>

using namespace outside;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

namespace {

// The residents' codes run without a gap from Hazel's to Celeste's, 200001 to 200060. That makes
// 60, and some tests loop over them with at(), which throws if one is missing.
constexpr int Hazel = 200001, Tilly = 200004, Dormouse = 200059, Celeste = 200060;

// Two players, ann and bo, talk to the server by bare requests, without the game's screens. The
// tests read its numeric answers, look into its world, and move its clock instead of waiting.
class FriendRules : public testing::Test {
protected:
    FriendRules()
    {
        // Another device makes bo a player of her own, so this must come before begin(). The check
        // is an EXPECT because ASSERT can't be used in a constructor.
        bo.device[0] = '0';
        EXPECT_TRUE(ann.begin() && bo.begin());
    }
    // A piece of JSON without braces, to be put into a request: list({7, 8}) gives "fcode":[7,8].
    static std::string list(std::vector<int> codes) { return "\"fcode\":" + toJson(codes); }
    outside::Player known(int code)
    {
        outside::Player copy;
        // The player is copied inside the change, so the caller holds a state that later requests
        // don't touch. The code must exist, as the result of look() is dereferenced.
        servers.game.change([&](World& world) { copy = *world.look(code); });
        return copy;
    }
    bool isListed(wire::Player& asker, const char* path, int code)
    {
        EXPECT_EQ(asker.ask(path, R"("type":1)"), 0);
        return asker.has("/flist/" + std::to_string(code));
    }

    ::Player stage; // for the package, which has the tables
    // Members are made in the order in which they stand: the tables and their unscrambling must be
    // there before the servers start, and the servers before the players ask for the port.
    const bool scrambled = ZvDecryptFileUtils::install(settings().assetScramble);
    LocalServers servers{{}};
    wire::Player ann{servers.game.listener().port()}, bo{servers.game.listener().port()};
};

TEST_F(FriendRules, ARequestLastsThreeDays)
{
    EXPECT_EQ(ann.ask("/frequest", list({ann.code, 7})), 1) << "herself, and nobody";
    EXPECT_EQ(ann.ask("/frequest", list({Celeste})), 2);
    // A list succeeds as soon as one of its codes does. Celeste's refusal, the 2 of the line
    // above, is then reported in id_fail.
    EXPECT_EQ(ann.ask("/frequest", list({bo.code, Celeste, Dormouse, Tilly})), 0);
    EXPECT_EQ(ann.number("/id_fail/0"), 2);
    EXPECT_EQ(ann.ask("/frequest", list({bo.code})), 3);
    EXPECT_EQ(ann.number("/id_success/0"), bo.code);
    EXPECT_FALSE(isListed(ann, "/flist", Tilly)) << "she takes a moment";

    // The limit is tested from both sides: ten seconds before requestLife the request is still
    // listed, at requestLife it is gone and can't be accepted any more.
    servers.game.shiftClock(requestLife - 10);
    EXPECT_TRUE(isListed(bo, "/getfinvites", ann.code));
    servers.game.shiftClock(10);
    EXPECT_FALSE(isListed(bo, "/getfinvites", ann.code));
    EXPECT_EQ(bo.ask("/faccept", list({ann.code})), 1);
    EXPECT_TRUE(isListed(ann, "/flist", Tilly)) << "she answered in time, though nobody looked";
    EXPECT_THAT(known(ann.code).friends, ElementsAre(Tilly));
    EXPECT_THAT(known(ann.code).asked, IsEmpty());
}

TEST_F(FriendRules, BothListsMustHaveRoom)
{
    // The first resident beyond those befriended below, whose codes end at Tilly + mostFriends -
    // 2. Bo asks her and ann while she still has room, since a full list refuses new requests.
    constexpr int neighbour = Tilly + mostFriends;
    ASSERT_EQ(bo.ask("/frequest", list({ann.code, neighbour})), 0);
    servers.game.change([&](World& world) {
        for (int i = 0; i < mostFriends - 1; ++i)
            befriend(world.players.at(bo.code), world.players.at(Tilly + i), servers.game.now());
    });
    // The first call fills the last place with the robot. The second also answers 0, and so does
    // deleting a friend twice.
    for (int times = 0; times < 2; ++times) EXPECT_EQ(bo.ask("/faddnpc"), 0);
    EXPECT_EQ(ann.ask("/faccept", list({bo.code})), 2) << "the robot has taken the last place";
    EXPECT_EQ(bo.ask("/faccept", list({Hazel})), 1);
    EXPECT_EQ(bo.ask("/frequest", list({Dormouse})), 1);
    // Time enough for the neighbour to answer and find no room, but the request to ann is still
    // alive.
    servers.game.shiftClock(requestLife / 2);

    for (int times = 0; times < 2; ++times) EXPECT_EQ(bo.ask("/fdelete", "\"fcode\":" + std::to_string(Tilly)), 0);
    EXPECT_EQ(ann.ask("/faccept", list({bo.code})), 0);
    // Accepting uses the request up, so neither a second accept nor a refusal finds it.
    EXPECT_EQ(ann.ask("/faccept", list({bo.code})), 4);
    EXPECT_EQ(ann.ask("/frefuse", list({bo.code})), 4);
    EXPECT_TRUE(isListed(bo, "/flist", ann.code)) << "no neighbour has waited for the place";
}

TEST_F(FriendRules, AFullListIsRecommendedToNobody)
{
    servers.game.change([&](World& world) {
        // With all the others in ann's list, bo is the only one left to recommend. Otherwise she
        // might be missing merely because others were chosen.
        std::set<int>& known = world.players.at(ann.code).friends;
        for (const auto& [code, player] : world.players)
            if (code != ann.code && code != bo.code) known.insert(code);
        for (int i = 0; i < mostFriends - 1; ++i) world.players.at(bo.code).friends.insert(Tilly + i);
    });
    EXPECT_TRUE(isListed(ann, "/getfrecomm", bo.code));
    ASSERT_EQ(bo.ask("/faddnpc"), 0);
    EXPECT_FALSE(isListed(ann, "/getfrecomm", bo.code));
}

TEST_F(FriendRules, NoTrickGivesMoreStamina)
{
    // Each asks the other, which makes them friends without an accept. The sum is 0 only if both
    // requests succeed.
    const auto befriendBoth = [&] {
        return ann.ask("/frequest", list({bo.code})) + bo.ask("/frequest", list({ann.code}));
    };
    const auto receive = [](wire::Player& her, int mail) {
        const std::string gift = "{\"id\":" + std::to_string(mail) + ",\"friend\":1}";
        // The same gift stands twice in one request, so that each call also tests that it is paid
        // once.
        EXPECT_EQ(her.ask("/rcvstamina", "\"return\":0,\"fmails\":[" + gift + "," + gift + "]"), 0);
        return her.number("/total");
    };
    EXPECT_EQ(ann.ask("/sendstamina", list({bo.code, ann.code, robotFriend})), 1) << "none of them is her friend";
    ASSERT_EQ(befriendBoth(), 0);
    EXPECT_EQ(ann.ask("/sendstamina", list({bo.code, bo.code})), 0);
    ASSERT_EQ(ann.ask("/fdelete", "\"fcode\":" + std::to_string(bo.code)), 0);
    ASSERT_EQ(befriendBoth(), 0);
    // The day's gift to bo has been sent already, and parting and making up again doesn't bring a
    // second one.
    EXPECT_EQ(ann.ask("/sendstamina", list({bo.code})), 1);

    const int gift = known(bo.code).lastMail;
    EXPECT_EQ(receive(ann, gift), 0) << "it isn't hers";
    EXPECT_EQ(receive(bo, gift - 1), 0) << "a letter is no gift";
    servers.game.change([&](World& world) {
        std::vector<Mail>& mails = world.players.at(bo.code).mails;
        // It goes to the front so that a search by number alone would meet this letter before the
        // gift. Kind and number have to match.
        mails.insert(mails.begin(), {.id = gift, .kind = Mail::HotRank}); // whose number is that of its week
    });
    EXPECT_EQ(receive(bo, gift), staminaOfGift);
    EXPECT_EQ(receive(bo, gift), 0);

    servers.game.shiftClock(secondsADay);
    ASSERT_EQ(ann.ask("/sendstamina", list({bo.code})), 0);
    servers.game.change([&](World& world) {
        // The day is set together with the amount, because an amount of an earlier day wouldn't
        // count against today's allowance.
        world.players.at(bo.code).day = dayOf(servers.game.now());
        world.players.at(bo.code).state<Friendships>().received = giftStaminaADay;
    });
    EXPECT_EQ(receive(bo, gift + 1), 0) << "she has had enough today";
    servers.game.shiftClock(giftLife);
    EXPECT_EQ(receive(bo, gift + 1), 0) << "it has expired";
}

TEST_F(FriendRules, ASearchFindsTheWholeNameAmongTooManyHits)
{
    servers.game.change([](World& world) {
        // 59 residents contain the word and Celeste, with the highest code, has it as her whole
        // name. Of these 60 hits only 20 are sent, and she must be among them. The search is in
        // small letters, so case doesn't matter.
        for (int code = Hazel; code < Celeste; ++code) world.players.at(code).name += " Lane";
        world.players.at(Celeste).name = "Lane";
    });
    ASSERT_EQ(ann.ask("/usearch", R"("search":"lane")"), 0);
    EXPECT_EQ(ann.data()["flist"].MemberCount(), 20u);
    EXPECT_TRUE(ann.has("/flist/" + std::to_string(Celeste)));
}

TEST_F(FriendRules, AnOldWorldGainsTheResidentsAndKeepsThem)
{
    const std::string file = engine::Files::get().writablePath() + "progress.db";
    {
        // Each of these servers lives in its own block, so it has let go of the file before the
        // next one opens it. This one starts from a world with a single player and no residents.
        LocalServers old({.progressFile = file, .startFile = "tests/content/start.json"});
        ASSERT_TRUE(wire::Player(old.game.listener().port()).begin());
        ASSERT_THAT(old.game.snapshot().players, SizeIs(1));
    }
    {
        LocalServers first({.progressFile = file});
        first.game.change([](World& world) { world.players.at(Hazel).name = "Hazelnut"; });
    }
    LocalServers second({.progressFile = file});
    const World world = second.game.snapshot();
    // The one player and 60 residents. Hazel's new name shows that they are added once and not
    // written over at the next start.
    EXPECT_EQ(world.players.size(), 61u);
    EXPECT_EQ(world.look(Hazel)->name, "Hazelnut");

    // Ann still speaks to the fixture's own server, not to second. A resident is no account that
    // one can enter.
    ann.code = Hazel;
    ann.password = "";
    EXPECT_NE(ann.logIn(), 0);
}

} // namespace
