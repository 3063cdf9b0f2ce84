/*
 * Plays through the friends scene as the player does, by tapping, and checks the outcome on the
 * screen and on the sample server. Lane supplies the journey: a test arrives, opens the scene,
 * taps in a row or searches, and then calls settle() or isTold() before the next touch, since
 * touches don't count while a reply is awaited. Changes by other players are made straight in the
 * server's world or sent by a second account over the wire, and reach the client with a later poll
 * or request. Many tests end with expectBothAgree(), which compares the client's lists with the
 * server's. The last suite repeats the main views on a tall and a wide screen.
 */
#include "tests/friends/Lane.h"

#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "engine/core/Events.h"
#include "outside/android/Android.h"

using enum FriendScroll::Kind;
using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::SizeIs, testing::UnorderedElementsAre;
using Menu = FriendScene::MenuStatus;

namespace {

// Names of nodes inside a row. The same name occurs in several rows, so tapIn() needs the list and
// the player's id as well.
constexpr char Accept[] = "requested_accept_button", Refuse[] = "requested_refuse_button",
               Add[] = "requested_add_button", Send[] = "social_entry_energy_button",
               Delete[] = "social_entry_delete_button";

class Friends : public Lane {
protected:
    // Expects the add menu to be open and leaves the search result open; callers return with
    // tapRoom(). The first settle() lets the row appear, the second lets the request be answered.
    void askByCode(int playerCode)
    {
        search(std::to_string(playerCode), true);
        settle();
        tapIn(SearchResult, playerCode, Add);
        settle();
    }
};

TEST_F(Friends, SheAnswersRequestsAndAsksOthers)
{
    arrive({.cleared = 104});
    openFriends();
    EXPECT_THAT(idsIn(GameFriends), ElementsAre(Friend::PlayerId));
    player.takePicture("friends-none");
    openAddMenu();
    EXPECT_THAT(idsIn(Requests), UnorderedElementsAre(Hazel, Juniper, Odette));
    ASSERT_THAT(idsIn(Recommended), SizeIs(5));
    // Without a tap the scene shows the first of those who ask. After the shown player has been
    // refused it moves on to one who is left, as the check for Odette below confirms.
    EXPECT_EQ(scene()->shownPlayerId(), idsIn(Requests).front());
    tapIn(Requests, Juniper, "requested_entry_icon");
    player.wait(1);
    EXPECT_EQ(scene()->shownPlayerId(), Juniper);
    player.takePicture("friends-add");

    tapIn(Requests, Hazel, Accept);
    EXPECT_TRUE(isTold("1663"));
    tapIn(Requests, Juniper, Refuse);
    settle();
    EXPECT_THAT(idsIn(Requests), ElementsAre(Odette));
    EXPECT_EQ(scene()->shownPlayerId(), Odette);
    // A refusal also has to take her code out of the other player's own list of requests on the
    // server.
    EXPECT_FALSE(known(Juniper).asked.contains(code));

    // The comparison gives 0 or 1 and serves as the index. If the first recommended player is
    // Dormouse, who never answers, the second is taken; otherwise the first. The size asserted
    // above makes index 1 valid.
    const int stranger = idsIn(Recommended)[idsIn(Recommended)[0] == Dormouse];
    tapIn(Recommended, stranger, Add);
    EXPECT_TRUE(isTold("1662"));
    EXPECT_TRUE(player.sees("Asked"));
    EXPECT_THAT(known().asked, ElementsAre(stranger));

    search("rosa "); // as a phone completes it
    settle();
    EXPECT_THAT(idsIn(SearchResult), SizeIs(2)) << "Rosalind and Rosamund";
    player.takePicture("friends-search");
    // Odette has asked her: they are friends at once.
    askByCode(Odette);
    // Going back takes two steps: this tap leaves the search result for the add menu, and the next
    // one leaves the add menu for the list of friends.
    tapRoom();
    EXPECT_EQ(scene()->menuStatus(), Menu::AddFriend);
    EXPECT_THAT(idsIn(Requests), IsEmpty());
    player.takePicture("friends-add-without-requests");
    tapRoom();
    EXPECT_THAT(idsIn(GameFriends), UnorderedElementsAre(Friend::PlayerId, Hazel, Odette));

    passTime(301);
    EXPECT_THAT(known().friends, Contains(stranger)) << "she accepts after a moment";
    expectBothAgree();
}

TEST_F(Friends, NewsOfOthersComesByItself)
{
    arrive();
    // These three ask every newcomer. Their requests must go, or the dot would be there from the
    // start and prove nothing about bo.
    for (const int resident : {Hazel, Juniper, Odette})
        onServer([this](outside::Player& other) { other.asked.erase(code); }, resident);
    // The requests were removed on the server alone, so the client has to start again to hold
    // lists without them.
    comeAgain();
    wire::Player& bo = secondAccount();
    const auto hasDot = [this] {
        constexpr int DotTag = 24545;
        const Node* dot = player.find("friend_button")->childByTag(DotTag);
        // A dot that was never made and one that is hidden both count as no dot.
        return dot && dot->isVisible();
    };
    EXPECT_FALSE(hasDot());
    // The piece of JSON that names her in bo's requests: for the code 123 it reads "fcode":[123].
    const std::string her = "\"fcode\":[" + std::to_string(code) + ']';
    // Goes straight from bo to the server, so the client learns of it no sooner than with its next
    // poll.
    EXPECT_EQ(bo.ask("/frequest", her), 0);
    passTime(301);
    EXPECT_TRUE(hasDot());

    openFriends();
    openAddMenu();
    EXPECT_THAT(idsIn(Requests), ElementsAre(bo.code));
    tapIn(Requests, bo.code, Refuse);
    settle();
    backToMap();
    EXPECT_FALSE(hasDot());

    FriendManager::instance()->askPlayers({bo.code}, {});
    // The request has to reach the server before bo can accept it.
    player.wait(0.5);
    EXPECT_EQ(bo.ask("/faccept", her), 0);
    passTime(301);
    // Read before the friends scene is opened again, so the poll alone has to bring the count up
    // to date.
    EXPECT_EQ(GameManager::getInstance()->summaryData.friendCount, 1) << "goals of days to come begin with it";
    openFriends();
    EXPECT_THAT(idsIn(GameFriends), Contains(bo.code));
}

TEST_F(Friends, WhoAcceptsIsKnownAtOnce)
{
    // Without her first letters, what the mailbox shows comes from the friends made here.
    arrive({.prepare = [](outside::Player& her) { her.mails.clear(); }});
    // She asks, the other one accepts and sends stamina.
    const auto makeFriend = [this](const std::string& name) {
        wire::Player& other = secondAccount();
        onServer([&](outside::Player& player) { player.name = name; }, other.code);
        FriendManager::instance()->askPlayers({other.code}, {});
        player.wait(0.5);
        const std::string her = "\"fcode\":[" + std::to_string(code) + ']';
        EXPECT_EQ(other.ask("/faccept", her), 0);
        EXPECT_EQ(other.ask("/sendstamina", her), 0);
    };
    makeFriend("Bo");
    openMailbox();
    // The gift's sender has to be shown by name although the friends scene hasn't been opened
    // since bo accepted.
    EXPECT_TRUE(player.seesSoon("Bo"));
    player.takePicture("mail-new-friend");
    EXPECT_FALSE(player.sees("DELETED FRIEND"));

    backToMap();
    makeFriend("Cy");
    // Makes the fetch at the opening of the scene fail. The error is told, but the tab opened
    // afterwards still counts both Bo and Cy.
    servers.game.listener().addFault({.path = "/flist", .rt = 5});
    player.tap("friend_button");
    ASSERT_TRUE(reaches(GameNumber::FriendScene));
    EXPECT_TRUE(isTold("400002"));
    player.tap("friends_game_btn_layer");
    settle();
    EXPECT_EQ(player.read("game_friend_count_label"), "Friends: 2/50");
    makeFriend("Di");
    passTime(301);
    EXPECT_EQ(player.read("game_friend_count_label"), "Friends: 3/50") << "while she looks at them";
    EXPECT_TRUE(player.sees("Di"));
}

// The lists have only just been fetched when the two do something about each other.
TEST_F(Friends, WhoSitsBesideHerIsThereAtOnce)
{
    arrive();
    wire::Player &bo = secondAccount(), &cy = secondAccount();
    const std::string her = "\"fcode\":[" + std::to_string(code) + ']';
    openFriends();
    openAddMenu();
    askByCode(bo.code);
    // No time passes between this answer and the check of the list. Going back to the friends has
    // to be enough to show bo, however fresh the lists are; the same holds for cy's request when
    // the add menu opens.
    EXPECT_EQ(bo.ask("/faccept", her), 0);
    tapRoom();
    tapRoom();
    ASSERT_EQ(scene()->menuStatus(), Menu::GameFriends);
    EXPECT_THAT(idsIn(GameFriends), Contains(bo.code));

    EXPECT_EQ(cy.ask("/frequest", her), 0);
    openAddMenu();
    EXPECT_THAT(idsIn(Requests), Contains(cy.code));
}

TEST_F(Friends, OneKeyDoesItForAll)
{
    arrive();
    openFriends();
    // She has no friends yet, so the button has nobody to send to and gives a tip. Further down
    // the same button sends stamina to three friends.
    player.tap("button_40149");
    EXPECT_TRUE(isTold("401021"));
    openAddMenu();
    expectCountsOnce("/faccept", [this] { player.tap("friend_add_allaccept_btn"); });
    EXPECT_TRUE(isTold("1663"));
    EXPECT_THAT(known().friends, UnorderedElementsAre(Hazel, Juniper, Odette));
    // With the last request answered, the whole section disappears and not just its rows.
    EXPECT_FALSE(player.find("requested_layer"));

    // Kept before the tap, to be compared both with those the server says were asked and with
    // those who come after the refresh.
    const std::vector<int> shown = idsIn(Recommended);
    player.tap("button_40152");
    EXPECT_TRUE(isTold("1662"));
    EXPECT_THAT(known().asked, testing::UnorderedElementsAreArray(shown));
    // Everyone shown has been asked by now, so a second tap gets another tip.
    player.tap("button_40152");
    EXPECT_TRUE(isTold("1688"));
    player.tap("recommended_refresh_button");
    settle();
    EXPECT_THAT(idsIn(Recommended), testing::Each(testing::Not(testing::AnyOfArray(shown))));
    EXPECT_EQ(scene()->shownPlayerId(), idsIn(Recommended).front());

    tapRoom();
    expectCountsOnce("/sendstamina", [this] { player.tap("button_40149"); });
    EXPECT_TRUE(isTold("1690"));
    // One letter at Hazel's shows that the gift was counted once.
    EXPECT_THAT(known(Hazel).mails, SizeIs(1));
    EXPECT_FALSE(player.find(Send));
    passTime(301);
    expectBothAgree();

    // Arrives anew, without the friends made above, so that refusing can be tried on waiting
    // requests.
    arrive();
    openFriends();
    openAddMenu();
    player.tap("friend_add_allrefuse_btn");
    settle();
    EXPECT_THAT(idsIn(Requests), IsEmpty());
    EXPECT_FALSE(known(Hazel).asked.contains(code));
    EXPECT_THAT(known().friends, IsEmpty());
    expectBothAgree();
}

// The buttons for all of them answer those that she sees.
TEST_F(Friends, TheOpenListOfRequestsFollowsThePolls)
{
    arrive();
    wire::Player& bo = secondAccount();
    openFriends();
    openAddMenu();
    // Selects a row before the poll brings another request. The selection must survive the
    // rebuilding of the list.
    tapIn(Requests, Juniper, "requested_entry_icon");
    player.wait(1);
    EXPECT_EQ(bo.ask("/frequest", "\"fcode\":[" + std::to_string(code) + ']'), 0);
    passTime(301);
    EXPECT_THAT(idsIn(Requests), UnorderedElementsAre(Hazel, Juniper, Odette, bo.code));
    EXPECT_TRUE(scene()->scroll(Requests)->getFriendById(Juniper)->getSelectStatus());
    player.takePicture("friends-one-more-request");

    // Withdraws a request on the server while the client still shows its row.
    const auto forget = [this](int asking) {
        onServer([this](outside::Player& other) { other.asked.erase(code); }, asking);
    };
    forget(Juniper);
    // The server no longer knows of this request. The player is told so, the stale row leaves, and
    // the view moves to somebody else.
    tapIn(Requests, Juniper, Accept);
    EXPECT_TRUE(isTold("400002"));
    EXPECT_THAT(idsIn(Requests), UnorderedElementsAre(Hazel, Odette, bo.code));
    EXPECT_NE(scene()->shownPlayerId(), Juniper);
    for (const int asking : {Hazel, Odette, bo.code}) forget(asking);
    passTime(301);
    EXPECT_THAT(idsIn(Requests), IsEmpty());
    EXPECT_FALSE(player.find("requested_layer"));
    expectBothAgree();
}

TEST_F(Friends, AfterAnAnswerInTheSearchResultNobodyIsRecommended)
{
    arrive();
    openFriends();
    openAddMenu();
    search("Hazel");
    settle();
    scene()->onFriendAcceptButtonClick(Hazel); // no row there has the button
    settle();
    tapRoom();
    EXPECT_THAT(idsIn(Requests), UnorderedElementsAre(Juniper, Odette));
    // The list stays empty after this answer until the refresh button fills it again with five.
    EXPECT_THAT(idsIn(Recommended), IsEmpty());
    player.tap("recommended_refresh_button");
    settle();
    EXPECT_THAT(idsIn(Recommended), SizeIs(5));
    expectBothAgree();
}

TEST_F(Friends, SheAcceptsSomebodyWhoIsAFriendByNow)
{
    arrive();
    openFriends();
    openAddMenu();
    // Odette becomes a friend on the server while the client still shows her request. Accepting
    // all must succeed and leave both sides with the same lists.
    onWorld([this](outside::World& world) { befriend(world.players.at(code), world.players.at(Odette), now()); });
    player.tap("friend_add_allaccept_btn");
    EXPECT_TRUE(isTold("1663"));
    expectBothAgree();
}

TEST_F(Friends, SheLooksAtAnOutfitKeepsAFavouriteAndSaysGoodbye)
{
    arriveWithFriends(8);
    // Name and greeting contain markup, to show that players' texts appear as plain words. In
    // worn, the key is the item id divided by 10000, so 310002 belongs under 31.
    onServer(
        [](outside::Player& tilly) {
            tilly.name = "Ti&lt;y";
            tilly.greeting = "<size:90>\nHi";
            tilly.image.worn = {{31, 310002}, {32, 320007}, {38, 389999}, {51, 510001}};
            tilly.image.makeup = 2;
        },
        Tilly);
    passTime(301);
    openFriends();
    tapIn(GameFriends, Saffron, "social_entry_icon");
    player.wait(1);
    player.takePicture("friends-list");
    tapIn(GameFriends, Tilly, "social_entry_icon");
    // The size tag is shown as it was typed, and the line break has become a space.
    EXPECT_TRUE(player.sees("<size:90> Hi"));

    player.tap("detail_button");
    settle();
    EXPECT_TRUE(player.sees("Strawberry Pinafore") && player.sees("Garden Braids"));
    const auto* pieces = dynamic_cast<RoomScrollLayer*>(player.find("menu_scroll_rect")->children()[0].get());
    const Node* face = pieces->getRoomItemByItemId(ClothesSet::defaultMakeup)->findByName("icon");
    // The face in the list follows her makeup: the value 2 set above ends up as the picture "_02".
    EXPECT_THAT(dynamic_cast<const QzSprite*>(face)->getSpriteFileName(), testing::EndsWith("_02.png"));
    Node* heart = player.find("favorite_btn");
    // The heart sits two levels below its row, and the row knows the item id. It is read before
    // the tap, to be compared with the bookmark on the server.
    const int piece = dynamic_cast<RoomScrollItem*>(heart->parent()->parent())->itemId();
    player.tap(heart);
    settle();
    EXPECT_THAT(known().bookmarks, ElementsAre(piece));
    EXPECT_THAT(dynamic_cast<QzSprite*>(heart)->getSpriteFileName(), testing::EndsWith("/favorite_btn.png"));
    player.takePicture("friends-outfit");
    auto* entry = dynamic_cast<RoomScrollItem*>(heart->parent()->parent());
    // The open row has to follow the item count without being built again: a count of 0 locks it
    // and a count of 1 unlocks it, each time when the event is sent.
    ItemDataManager::getInstance()->setItemCountById(piece, 0);
    Events::get().dispatch("EVENT_FASTTASKCLEAR");
    EXPECT_TRUE(entry->getLockStatus());
    ItemDataManager::getInstance()->setItemCountById(piece, 1);
    Events::get().dispatch("EVENT_FASTTASKCLEAR");
    EXPECT_FALSE(entry->getLockStatus()) << "a level has brought it";
    tapRoom();
    EXPECT_EQ(scene()->shownPlayerId(), Tilly);

    tapIn(GameFriends, Tilly, Delete);
    EXPECT_TRUE(player.seesSoon("Ti&lt;y off"));
    player.wait(0.5);
    player.takePicture("friends-delete");
    // Declines the question, so no /fdelete may be sent.
    player.tap("button_002");
    settle();
    EXPECT_EQ(servers.journal.count("/fdelete"), 0u);

    tapIn(GameFriends, Tilly, Delete);
    // The poll replaces the records behind the open question. The answer must still concern Tilly,
    // and one of the eight friends goes, which leaves 7.
    passTime(301); // a poll brings other records while she thinks it over
    player.tap("button_001");
    settle();
    EXPECT_EQ(player.read("game_friend_count_label"), "Friends: 7/50");
    EXPECT_NE(scene()->shownPlayerId(), Tilly);
    EXPECT_FALSE(known(Tilly).friends.contains(code));
    player.tap(player.find("game_friend_layer")->children().back()); // her own entry below the list
    EXPECT_EQ(scene()->shownPlayerId(), Friend::PlayerId);
    expectBothAgree();
}

TEST_F(Friends, AFullListOfFavouritesTakesNoMore)
{
    arrive({.prepare = [](outside::Player& her) {
        const int limit = ParaConfigTemplate::get(1001).para;
        for (const DressTemplate& piece : DressTemplate::all()) {
            // Pieces she may be wearing stay out of the favourites: 310001 gives the place 31 and
            // the rest 1, so it is skipped if something is worn at 31.
            const bool isWorn = her.image.worn.contains(piece.id() / 10000) && piece.id() % 10000 <= 1;
            const bool isHidden = ItemTemplate::get(piece.id()).hide != 1;
            // Once the limit is reached, the remaining pieces are skipped too, so the list is
            // exactly full if the tables hold enough pieces.
            if (isWorn || isHidden || piece.id() % 10000 == 0 || std::ssize(her.bookmarks) == limit) continue;
            her.items[piece.id()] = 1;
            her.bookmarks.insert(piece.id());
        }
    }});
    openFriends();
    player.tap("detail_button");
    settle();
    // The first heart belongs to a piece that isn't a favourite yet. The client itself must
    // refuse, as the request count below shows.
    player.tap("favorite_btn");
    EXPECT_TRUE(player.seesSoon("So many favourites!", 2));
    EXPECT_EQ(servers.journal.count("/addwearitemtobookmark"), 0u);
}

TEST_F(Friends, StaminaGoesOnceADayAndReachesARealPlayer)
{
    arrive();
    wire::Player& bo = secondAccount();
    const std::string her = std::to_string(code);
    openFriends();
    openAddMenu();
    askByCode(bo.code);
    // Bo's own poll has to carry the new request before she accepts it.
    ASSERT_EQ(bo.ask("/getfinvites"), 0);
    EXPECT_TRUE(bo.has("/flist/" + her));
    ASSERT_EQ(bo.ask("/faccept", "\"fcode\":[" + her + "]"), 0);

    comeAgain();
    openFriends();
    tapIn(GameFriends, bo.code, Send);
    EXPECT_TRUE(isTold("1690"));
    const std::string wait = player.read("social_entry_energy_label");
    // The wait shown right after sending is a little under 23 hours.
    EXPECT_THAT(wait, testing::StartsWith("22:59:"));
    player.wait(2);
    // Comparing the texts works because the hours stay at two digits and the format is fixed:
    // "22:59:55" sorts before "22:59:57".
    EXPECT_LT(player.read("social_entry_energy_label"), wait);
    player.takePicture("friends-waiting");
    ASSERT_EQ(bo.ask("/maillist", R"("lastnotifyid":0,"lastmailid":0,"lastgameid":0,"lastfmid":0,"lastcomid":0,)"
                                  R"("lastrankid":0,"lastspontid":0)"),
              0);
    EXPECT_EQ(bo.text("/mailList/friend/0/sender"), her);

    nextDay();
    player.wait(1);
    tapIn(GameFriends, bo.code, Send);
    EXPECT_TRUE(isTold("1690"));
    // One gift from each of the two days.
    EXPECT_EQ(std::ranges::count(known(bo.code).mails, outside::Mail::Gift, &outside::Mail::kind), 2);
    expectBothAgree();
}

TEST_F(Friends, WhoIsAFriendNoMoreGetsNoGift)
{
    arriveWithFriends(3);
    openFriends();
    // Ends the friendship on both sides of the server, while the row with its button is still on
    // her screen.
    onWorld([this](outside::World& world) {
        world.players.at(code).friends.erase(Tilly);
        world.players.at(Tilly).friends.erase(code);
    });
    tapIn(GameFriends, Tilly, Send);
    EXPECT_TRUE(isTold("1676"));
    EXPECT_THAT(known(Tilly).mails, IsEmpty());
}

TEST_F(Friends, HerSocialAccountBringsFriends)
{
    constexpr int Login = 700001, Failed = 700102, Cancelled = 700103;
    // The friends run from Tilly on, so four of them are 200004 to 200007, and Saffron is the
    // last.
    arriveWithFriends(4); // Saffron is a friend twice over
    onServer([](outside::Player& her) { her.socialName = "Saffron\n\nB."; }, Saffron);
    openFriends();
    player.tap("friends_social_btn_layer");
    settle();
    player.takePicture("friends-social-unbound");
    // Sets how the phone's login ends next time. Cancelling is checked for no tip, failing gives
    // one.
    android.react(Login, {{.code = Cancelled}});
    player.tap("social_bind_fb_button");
    settle();
    android.react(Login, {{.code = Failed}});
    player.tap("social_bind_fb_button");
    EXPECT_TRUE(isTold("1527"));
    // Here the login works but the server refuses the account. It must stay unconnected, so the
    // button for inviting is still missing.
    servers.game.listener().addFault({.path = "/bindfb", .rt = 8});
    player.tap("social_bind_fb_button");
    EXPECT_TRUE(isTold("1525"));
    EXPECT_FALSE(player.find("friend_invite_button"));

    player.tap("social_bind_fb_button");
    settle();
    EXPECT_THAT(idsIn(SocialFriends), testing::AllOf(SizeIs(5), Contains(Odette), Contains(Saffron)));
    EXPECT_TRUE(player.find("friend_invite_button"));
    EXPECT_TRUE(player.sees("Saffron  B.")) << "in one line";
    tapIn(SocialFriends, Saffron, Send);
    EXPECT_TRUE(isTold("1690"));
    player.takePicture("friends-social");
    // Saffron stands in both lists. A gift sent from one of them has to hide the button in the
    // other too.
    for (const auto list : {GameFriends, SocialFriends})
        EXPECT_FALSE(scene()->scroll(list)->getFriendById(Saffron)->parts().find<Node>(Send)->isVisible()) << list;

    player.tap("social_refresh_button");
    EXPECT_TRUE(isTold("1677"));
    player.wait(5);
    // An hour passes with the scene open. A refresh in that time must not bring the tip that
    // belongs to her own tap.
    passTime(3600);
    EXPECT_FALSE(isTold("1677")) << "she didn't ask";
    const auto* refresh = scene()->need<QzSprite>("social_refresh_button");
    // The button stays disabled after the result 1 and is free again after the result 2.
    Events::get().dispatch("99SocialFriendRefreshResult", 1);
    settle();
    EXPECT_FALSE(refresh->isEnabled());
    Events::get().dispatch("99SocialFriendRefreshResult", 2);
    EXPECT_TRUE(refresh->isEnabled());

    backToMap();
    openMailbox();
    player.tap("friends_bg");
    player.wait(0.5);
    EXPECT_FALSE(player.sees("DELETED FRIEND"));
    EXPECT_TRUE(player.sees("Yuki Mori") || player.sees("Noor Amin"));
    expectBothAgree();

    const auto tapSocialAccount = [this] { tap("button_10019"); };
    closePopups();
    open(GameNumber::GameSettings);
    tapSocialAccount();
    tap("button_002");
    tapSocialAccount(); // and connects it again
    backToMap();
    openFriends();
    player.tap("friends_social_btn_layer");
    settle();
    EXPECT_THAT(idsIn(SocialFriends), Contains(Odette));
}

TEST_F(Friends, TheGuideBringsTheRobot)
{
    arrive({.cleared = 202, .guideIndex = 10500}); // no guide starts there by itself
    GuideModel::getInstance()->guideKey = "10600";
    openFriends();
    // These three return null until there is a button for the guide to point at, so callers must
    // check them.
    EXPECT_FALSE(scene()->getFriendBtn() || scene()->getSendEnergyBtn() || scene()->getPlayerAddBtn());
    openAddMenu();
    EXPECT_THAT(idsIn(Recommended), SizeIs(5));
    EXPECT_EQ(scene()->shownPlayerId(), Friend::RobotId);
    // Fails the first attempt. The button has to remain usable, because the second tap adds the
    // robot.
    servers.game.listener().addFault({.path = "/faddnpc", .rt = 1});
    player.tap(scene()->getPlayerAddBtn()->nodeInstance());
    EXPECT_TRUE(isTold("1678"));
    player.tap(scene()->getPlayerAddBtn()->nodeInstance());
    settle();
    tapRoom();
    EXPECT_EQ(player.read("game_friend_count_label"), "Friends: 1/50");
    player.tap(scene()->getSendEnergyBtn()->nodeInstance());
    EXPECT_TRUE(isTold("1690"));
    EXPECT_FALSE(player.find(Delete) || player.find(Send));

    expectBothAgree();
    // expectBothAgree() includes a new start of the client, so the scene has to be opened again.
    openFriends();
    EXPECT_TRUE(player.sees("Posy"));
    EXPECT_FALSE(player.find(Send)) << "the save knows of the wait";
}

TEST_F(Friends, WhatCannotBeIsToldAndChangesNothing)
{
    // One place of the fifty is left, while three residents are asking.
    arriveWithFriends(49);
    openFriends();
    openAddMenu();
    // Too short a name, an unknown name, a number that is too long, one with a letter in it, and a
    // well-formed code that nobody has. The last gets the same tip as the unknown name, and the
    // add menu stays open throughout.
    for (const auto& [text, byId, tip] : {std::tuple("Al", false, "1655"),
                                          {"Nobody at all", false, "1675"},
                                          {"123456789012345678901234567890", true, "700157"},
                                          {"12x", true, "700157"},
                                          {"7", true, "1675"}}) {
        search(text, byId);
        EXPECT_TRUE(isTold(tip)) << text;
        EXPECT_EQ(scene()->menuStatus(), Menu::AddFriend);
    }
    // Withdraws Hazel's request behind the client's back. Accepting it fails and uses up no place,
    // so Juniper and Odette are left for the one that is free.
    onServer([this](outside::Player& hazel) { hazel.asked.erase(code); }, Hazel);
    tapIn(Requests, Hazel, Accept);
    EXPECT_TRUE(isTold("400002"));
    EXPECT_THAT(idsIn(Requests), SizeIs(2));

    search("Celeste");
    settle();
    tapIn(SearchResult, Celeste, Add);
    EXPECT_TRUE(isTold("1660"));
    EXPECT_THAT(known().asked, IsEmpty());
    EXPECT_THAT(known().friends, SizeIs(49));

    tapRoom();
    // Odette takes the last place, which makes 50, and Juniper stays in the list. Accepting her
    // alone then gives the tip for a full list.
    player.tap("friend_add_allaccept_btn"); // there is room for one
    EXPECT_TRUE(isTold("1685"));
    tapIn(Requests, Juniper, Accept);
    EXPECT_TRUE(isTold("1659"));
    EXPECT_THAT(known().friends, SizeIs(50));
    player.tap("friend_add_allrefuse_btn"); // it answers as many as there is room for
    EXPECT_TRUE(isTold("1687"));
    EXPECT_THAT(idsIn(Requests), ElementsAre(Juniper));
    tapIn(Requests, Juniper, Refuse);
    settle();
    EXPECT_THAT(idsIn(Requests), IsEmpty());

    servers.game.listener().addFault({.path = "/getfrecomm", .dropBefore = true});
    player.tap("recommended_refresh_button");
    settle();
    EXPECT_THAT(idsIn(Recommended), SizeIs(5));
    expectBothAgree();
}

TEST_F(Friends, ALookbookOpensOnlyWithoutABlock)
{
    arrive();
    bool isWelcome = false;
    // The flag is set by the callback alone, so it shows whether the visit was let through.
    const auto knock = [&] { LookBookVisit::whenWelcome(PBase::getInstance(), Hazel, [&] { isWelcome = true; }); };
    for (const auto& [reply, tip] : {std::pair(R"("rt":0,"black_flag":10)", "700143"),
                                     {R"("rt":0,"black_flag":11)", "700144"},
                                     {R"("rt":3)", "400002"}}) {
        // The text replaces the server's whole reply, so each refusal can be tried without
        // changing Hazel. The last knock has no such reply and must succeed.
        servers.game.listener().addFault({.path = "/getblackflag", .text = "{\"data\":{" + std::string(reply) + "}}"});
        knock();
        EXPECT_TRUE(isTold(tip));
    }
    EXPECT_FALSE(isWelcome);
    knock();
    EXPECT_TRUE(player.waitUntil([&] { return isWelcome; }));
}

class FriendsOnOtherScreens : public Lane, public testing::WithParamInterface<Size> {
protected:
    FriendsOnOtherScreens() : Lane(GetParam()) {}
};

TEST_P(FriendsOnOtherScreens, EverythingIsInSight)
{
    // The height keeps the pictures of the two screens apart, as in "friends-1600-list" and
    // "friends-1024-list".
    const std::string name = "friends-" + std::to_string(static_cast<int>(GetParam().height));
    arriveWithFriends(12);
    openFriends();
    player.takePicture(name + "-list");
    openAddMenu();
    player.takePicture(name + "-add");
    player.tap("detail_button");
    settle();
    player.takePicture(name + "-outfit");
    tapRoom();
    EXPECT_EQ(scene()->menuStatus(), Menu::AddFriend);
}

INSTANTIATE_TEST_SUITE_P(TallAndWide, FriendsOnOtherScreens, testing::Values(Size{720, 1600}, Size{768, 1024}));

} // namespace
