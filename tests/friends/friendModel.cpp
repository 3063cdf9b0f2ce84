/*
 * Checks the client's friend lists against a running sample server, without any scene. The fixture
 * logs in a second account, bo, beside ann and removes the other residents, so that a search or
 * recommendation can bring up nobody else. A test changes the server's world through change(),
 * sends a request through FriendManager, lets wait() bring the reply, and then reads the lists.
 * The reply codes gathered by noteCode() and the request counts of the journal tell whether the
 * server was asked at all. Clock is moved by hand where a list or a request grows old.
 */
#include "tests/support/Home.h"

#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/friend/GameFriend.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameAnswers.h"
#include "config/tables/Levels.h"
#include "outside/server/friends/Friends.h"
#include "tests/support/ConfigWorld.h"

namespace {

class FriendModel : public Home {
protected:
    FriendModel()
    {
        // Has to be set before begin(), so that this session starts under another device name than
        // the default one.
        bo.device += '2';
        EXPECT_TRUE(bo.begin());
        // The two of them are alone in the lane.
        servers.game.change([this](outside::World& world) {
            // The codes are gathered first, because erasing an entry of world.players inside the
            // loop over it would invalidate the loop's iterator.
            std::vector<int> residents;
            for (const auto& [code, other] : world.players)
                if (code != ann.code && code != bo.code) residents.push_back(code);
            for (const int code : residents) world.players.erase(code);
        });
        // The tests depend on these values: the search for "o" matches the name, and the import of
        // social friends matches the id 77.
        change(bo.code, [](outside::Player& player) {
            player.name = "Bo";
            player.socialName = "Bo B.";
            player.socialId = 77;
            player.greeting = "Hi";
        });
    }

    void change(int code, const std::function<void(outside::Player&)>& change)
    {
        servers.game.change([&](outside::World& world) { change(world.players.at(code)); });
    }
    // Counts from the start of the test, so expectations on it are running totals and not the
    // requests of a single step.
    std::size_t asked(const char* path) const { return servers.journal.count(path); }
    FriendManager::Callback noteCode()
    {
        // The callback keeps a pointer to the fixture and appends, so codes shows the order of the
        // replies as well as their number. Call wait() before reading it, unless the reply is due
        // within the call itself.
        return [this](int code) { codes.push_back(code); };
    }

    wire::Player bo{servers.game.listener().port()};
    FriendManager& friends = *FriendManager::instance();
};

} // namespace

TEST_F(FriendModel, AreAskedForEveryHalfHour)
{
    change(ann.code, [&](outside::Player& player) { player.friends = {bo.code}; });
    // Puts bo on the client's own list of asked players, so that the fetched friend list has an
    // entry to clear away.
    friends.addFriend(bo.code, FriendType::Asked);
    // Returns the total of /flist requests so far. A total that doesn't grow means that the held
    // list was good enough; the callback still gets 0 then, which is why codes ends up with six
    // entries for five requests.
    const auto refresh = [&](bool force = false) {
        friends.refreshFriendList(FriendType::Game, force, noteCode());
        wait();
        return asked("/flist");
    };
    EXPECT_EQ(refresh(), 1);
    const Friend* found = friends.getFriendById(bo.code);
    ASSERT_TRUE(found);
    EXPECT_EQ(found->nickname + found->greeting + found->socialNickname, "BoHiBo B.");
    EXPECT_EQ(found->clothes.getItem(DressType::Hair), 310001);
    EXPECT_EQ(found->background, 2000001);
    EXPECT_TRUE(GameAnswers().isFriend(bo.code));
    EXPECT_FALSE(GameAnswers().isSocialFriend(bo.code));
    EXPECT_THAT(friends.getFriendsByFriendType(FriendType::Asked), IsEmpty()) << "she has agreed";

    // 1799 seconds are one short of the half hour, so the total stays at 1 until the refresh is
    // forced. After 1800 more the list is due by itself, and that request meets the fault with
    // code 5.
    Clock::advance(1799);
    EXPECT_EQ(refresh(), 1);
    EXPECT_EQ(refresh(true), 2);
    Clock::advance(1800);
    servers.game.listener().addFault({.path = "/flist", .rt = 5});
    EXPECT_EQ(refresh(), 3);
    EXPECT_TRUE(friends.getFriendById(bo.code)) << "a failure takes nobody away";
    EXPECT_EQ(refresh(), 4) << "it is still due";
    friends.resetRefreshTimes();
    EXPECT_EQ(refresh(), 5);
    EXPECT_THAT(codes, ElementsAre(0, 0, 0, 5, 0, 0));
}

TEST_F(FriendModel, BeginWithARequest)
{
    change(bo.code, [&](outside::Player& player) { outside::ask(player, ann.code, servers.game.now()); });
    int updates = 0;
    // The listener writes to a local variable, so it must be removed before the test returns.
    const Ref<EventListener> listener = Events::get().on("99ReqFriendUpdate", [&](Event&) { ++updates; });
    friends.refreshFriendList(FriendType::Asking, false);
    wait();
    Events::get().remove(listener);
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(friends.getFriendById(bo.code)->getFriendStatus(), Friend::IsAsking);

    EXPECT_EQ(friends.acceptFriend(bo.code)->getFriendStatus(), Friend::IsFriend);
    EXPECT_TRUE(friends.getFriendById(bo.code, FriendType::Game));
    EXPECT_THAT(friends.getFriendsByFriendType(FriendType::Asking), IsEmpty());
    // Puts bo among those asking while she is already a friend. Accepting must then give back the
    // known friend and leave a single entry in the Game list.
    friends.addFriend(bo.code, FriendType::Asking);
    EXPECT_EQ(friends.acceptFriend(bo.code)->nickname, "Bo") << "she was a friend before";
    EXPECT_THAT(friends.getFriendsByFriendType(FriendType::Game), testing::SizeIs(1));
    EXPECT_FALSE(friends.acceptFriend(5));
    EXPECT_TRUE(friends.removeFriendById(bo.code));
    EXPECT_FALSE(friends.removeFriendById(bo.code));
}

TEST_F(FriendModel, AreFoundByNameAndByCode)
{
    // at(0) throws on an empty list, so bo has to be found each time. Her status comes from the
    // lists that the client holds at that moment, not from the search alone.
    const auto search = [&] {
        friends.reqSearchFriendById(bo.code, noteCode());
        wait();
        return friends.getFriendsByFriendType(FriendType::Found).at(0)->getFriendStatus();
    };
    EXPECT_EQ(search(), Friend::IsStranger);
    friends.addFriend(bo.code, FriendType::Asked);
    // A request stays open for 3 * 86400 = 259200 seconds. One second earlier bo still counts as
    // asked; with the next one she is a stranger and has left the Asked list.
    Clock::advance(3 * 86400 - 1);
    EXPECT_EQ(search(), Friend::IsAsked);
    Clock::advance(1);
    EXPECT_EQ(search(), Friend::IsStranger) << "she may be asked again";
    EXPECT_FALSE(friends.isInFriendListByFriendType(bo.code, FriendType::Asked));
    friends.addFriend(bo.code, FriendType::Game);
    EXPECT_EQ(search(), Friend::IsFriend);

    friends.reqSearchFriend("o", noteCode());
    friends.refreshFriendList(FriendType::Recommended, false);
    wait();
    EXPECT_THAT(friends.getFriendsByFriendType(FriendType::Found), testing::SizeIs(1));
    EXPECT_THAT(friends.getFriendsByFriendType(FriendType::Recommended), testing::SizeIs(1));
}

TEST_F(FriendModel, OfTheSocialNetworkAreKnownOnceTheyAreImported)
{
    // There is no wait() here: the callback has to come within the call, since no request is sent.
    friends.refreshFriendList(FriendType::Social, true, noteCode());
    EXPECT_THAT(codes, ElementsAre(0)) << "without an account there nobody is asked";
    GameManager::getInstance()->playerData.fbName = "Ann";

    // Neither of the two results, 1 for success and 0 for failure, so an event that never came
    // would show.
    int result = -1;
    const Ref<EventListener> listener =
        Events::get().on("99SocialFriendRefreshResult", [&](Event& event) { result = event.valueOr(-1); });
    SocialManager& network = *SocialManager::getInstance();
    network.facebookFriendIds = {"5", "77"};
    network.isFriendRefreshPending = true;
    network.importFacebookFriendToServer();
    wait();
    EXPECT_EQ(result, 1);
    // It isn't forced, and yet bo arrives: the earlier call without an account doesn't use up the
    // interval.
    friends.refreshFriendList(FriendType::Social, false);
    wait();
    EXPECT_EQ(friends.getFriendViewName(bo.code), "Bo B.");
    EXPECT_TRUE(GameAnswers().isSocialFriend(bo.code));

    servers.game.listener().addFault({.path = "/importfbf", .rt = 5});
    network.importFacebookFriendToServer();
    wait();
    EXPECT_EQ(result, 0);
    // Bo was known through the social list alone, so dropping that list makes her unknown.
    network.onUnbindFacebookAccountSuccess("new password");
    EXPECT_FALSE(friends.getFriendById(bo.code));
    Events::get().remove(listener);
    // Keeps the ids and the pending flag set above from reaching the next test.
    SocialManager::destoryInstance();
}

TEST_F(FriendModel, IncludeThePlayerAndARobot)
{
    constexpr int robotId = 2000000001;
    PlayerData& player = GameManager::getInstance()->playerData;
    player.name = "Ann";
    // Id 0 stands for the player herself. The entry follows playerData, so a new name shows at the
    // next call without any refresh.
    EXPECT_EQ(friends.getFriendById(0)->nickname, "Ann");
    player.name = "Anna";
    EXPECT_EQ(friends.getFriendViewName(0), "Anna");
    EXPECT_EQ(GameFriend::createAsPlayer().nickname, "Anna");

    ConfigWorld world;
    world.addSampleGame();
    world.set<RobotTemplate>({});
    EXPECT_EQ(friends.getFriendById(robotId)->nickname, "") << "there is none in the tables";
    RobotTemplate row;
    row.Key = "0"; // nothing is passed yet
    row.robotName = "Pin";
    row.dress1 = 310002;
    world.set<RobotTemplate>({row});
    // The robot is found in the Game list although nobody has added it; its name and clothes come
    // from the table row.
    const Friend* robot = friends.getFriendById(robotId, FriendType::Game);
    EXPECT_EQ(robot->nickname, "Pin");
    EXPECT_EQ(robot->clothes.itemIds(), std::vector{310002});
    EXPECT_EQ(robot->getFriendStatus(), Friend::IsFriend);
    EXPECT_EQ(GameFriend::createByRobot().nickname, "Pin");
    // Removing reports success, yet the robot is still in the list afterwards. Callers can't take
    // the return value as proof that the id is gone.
    EXPECT_TRUE(friends.removeFriendById(robotId));
    EXPECT_TRUE(friends.isInFriendListByFriendType(robotId, FriendType::Game)) << "one can't get rid of it";
}
