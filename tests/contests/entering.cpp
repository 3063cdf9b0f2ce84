/*
 * Plays the way of a contest entry: choosing a contest, dressing, submitting, being refused,
 * entering again, and at last voting and the result. The fixture reads the room's bars and outfit
 * and the entry kept by the local server, so that a test can compare what the player sees with
 * what was stored. Most journeys start with arrive, go from scene to scene with the steps of
 * Contests, and move the clock when a phase has to change. Tests of competitions replace tables
 * before she arrives.
 */
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/map/HubFeatures.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "engine/core/Events.h"
#include "engine/nodes/ProgressNode.h"
#include "events/contests/ContestHelper.h"
#include "events/contests/ContestPortal.h"
#include "events/contests/entering/ContestList.h"
#include "events/contests/entering/ContestRoom.h"
#include "events/contests/entering/ContestSummary.h"
#include "events/contests/entering/DressSearchResultMenu.h"
#include "events/contests/results/ContestResult.h"
#include "events/contests/voting/ContestVote.h"
#include "mail/MailManager.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Contests.h"
#include "tests/contests/Contests.h"
#include "tests/support/OwnTables.h"

class Entering : public Contests {
protected:
    // The result is a percentage from 0 to 100, not the points the server gives.
    float bar(const std::string& name)
    {
        return LayoutPart(player.find("competition_task_layer")).bar(name)->percentage();
    }
    bool wears(int itemId) { return room().getRoomModel()->outfit().isItemInClothesSetByItemId(itemId); }
    // This may leave the open list, as entryOf opens the drawer of the piece when it has to. The
    // piece must be listed there, for the result is used without a check for null.
    bool isUnworn(int itemId) { return dynamic_cast<ContestDressScrollItem&>(*entryOf(itemId)).isUnworn(); }
    // Copies the row while the world is held by the callback. at() throws if there is no entry for
    // this contest and player, so use it only after an entry has been made.
    outside::ContestEntry entryOnServer(int contestId)
    {
        outside::ContestEntry entry;
        servers.game.change([&](outside::World& world) {
            entry = world.rows<outside::ContestEntry>().at({contestId, code});
        });
        return entry;
    }
    // Null when no search is open, which the tests use to see that it has been closed.
    RoomScrollLayer* searchList()
    {
        const Node* area = player.find("menu_scroll_rect");
        return area ? dynamic_cast<RoomScrollLayer*>(area->children().front().get()) : nullptr;
    }
    // It asks for the red dress.
    static void planCompetition(OwnTables& tables, int start)
    {
        std::vector<ItemTemplate> items(ItemTemplate::all().begin(), ItemTemplate::all().end());
        // The other rewards are cleared, so that the red dress is the only piece the competition
        // asks for.
        for (ItemTemplate& item : items) item.reward = item.id() == RedDress ? 5 : 0;
        tables.set(items);
        tables.set<ActivityTemplate>({{.Key = "3101",
                                       .ActivityType = 36,
                                       .TokenType = 53001,
                                       .OpenType = 1,
                                       .StartTime = start,
                                       .OpenTime = 240}});
    }
    // As the guide to her first contest does.
    void toListWithTutorial()
    {
        GuideModel* guides = GuideModel::getInstance();
        const int done = std::exchange(guides->guideIndex, 10800);
        guides->stepKey = "10801";
        go("challenge_layer", GameNumber::ContestList);
        guides->guideIndex = done;
        guides->stepKey.clear();
        ASSERT_TRUE(dynamic_cast<ContestList*>(PBase::getInstance())->getCompetitionBtn(Tutorial));
    }
    // The dress and the hat are used up in Sunset without a screen. She then stands in the room of
    // Lanterns, where they no longer count as unworn.
    void beginWithUsedClothes(int gold)
    {
        arrive({.items = {{ItemId::Gold, gold}}});
        enterDirectly(Sunset, {RedDress, StrawHat});
        toList();
        toRoom(Lanterns);
    }
};

TEST_F(Entering, SheSearchesIsRefusedEntersAndEntersAgainForFree)
{
    arrive();
    const int gold = count(ItemId::Gold);
    toPortal();
    player.takePicture("contest-portal");
    go("challenge_layer", GameNumber::ContestList);
    player.takePicture("contest-list");
    go("contest_31011", GameNumber::ContestSummary);
    player.takePicture("contest-summary");
    go("button_10010", GameNumber::ContestRoom);

    wear({Blouse, Skirt});
    EXPECT_FLOAT_EQ(bar("bonus_bar"), 50);
    tap("submit_button");
    player.takePicture("contest-refused");
    // The room itself refuses this outfit, before a request is sent.
    EXPECT_EQ(sent("/comenroll"), 0u);
    tap("button_40059");

    tap("hint_button");
    player.drag("info_scroll_rect", {0, 290});
    player.wait(1);
    EXPECT_EQ(player.read("requirement_entry_count"), "0/1");
    player.takePicture("contest-info");
    tap("requirement_entry_search_button", 1);
    ASSERT_EQ(room().getRoomMenu()->curScrollType(), RoomScrollType::Search);
    wear({StrawHat});
    player.takePicture("contest-room");
    // Read before submitting, since these are the values to compare with the stored entry.
    const float style = bar("bonus_bar"), unworn = bar("unused_bar");

    tap("submit_button");
    EXPECT_TRUE(says("1737"));
    player.takePicture("contest-entered");
    // She arrives with three tickets, so the entry has cost one.
    EXPECT_EQ(count(ItemId::ContestTickets), 2);
    EXPECT_EQ(count(ItemId::Gold), gold + 200);
    // The bars are percentages of different maxima: a full style bar is worth 60 points and a full
    // unworn bar 30. A style bar at 50 thus gives 30 points. Half a point is allowed for rounding.
    EXPECT_NEAR(entryOnServer(Sunset).para, style * 0.6, 0.5) << "the bars promise what the server gives";
    EXPECT_NEAR(entryOnServer(Sunset).unworn, unworn * 0.3, 0.5);
    go("save_btn", GameNumber::ContestList);
    EXPECT_TRUE(showsIn("contest_31011", "intro_entry_inprogress"));
    expectBooksBalance();

    toRoom(Sunset);
    // The room opens with the outfit she entered, so she only has to change what she wants to.
    EXPECT_TRUE(wears(StrawHat));
    wear({RedDress});
    tap("submit_button");
    // A change has a text of its own, costs no ticket and brings no second reward.
    EXPECT_TRUE(says("1738"));
    EXPECT_FALSE(player.find("submit_text_layer"));
    EXPECT_EQ(count(ItemId::ContestTickets), 2);
    EXPECT_EQ(count(ItemId::Gold), gold + 200);
    // The question is asked for Lanterns because a piece counts as used when another contest has
    // it. The blouse gave way to the dress in Sunset, so it is free again.
    EXPECT_FALSE(known().dressIsUsedInContest(Blouse, Lanterns));
    EXPECT_TRUE(known().dressIsUsedInContest(RedDress, Lanterns));
    expectBooksStayBalanced();
}

TEST_F(Entering, TheSummaryListsWhatSatisfiesARequirementAndRemembersItsSearch)
{
    arrive();
    toList();
    go("contest_31010", GameNumber::ContestSummary);
    player.takePicture("contest-summary-three");
    tap("requirement_entry_search_button"); // the last one: sunny colours
    ASSERT_TRUE(searchList());
    const auto entries = searchList()->entries();
    const auto isOwned = [](const RoomScrollItem* entry) { return count(entry->itemId()) > 0; };
    // Her own pieces come before those she doesn't have. The next line makes sure that there are
    // both kinds, as a list of one kind would pass anyway.
    EXPECT_TRUE(std::ranges::is_partitioned(entries, isOwned));
    ASSERT_TRUE(isOwned(entries.front()) && !isOwned(entries.back()));
    EXPECT_FALSE(searchList()->getRoomItemByItemId(340003)) << "jeans are blue";
    EXPECT_FALSE(player.find("ticket_layer"));
    player.takePicture("contest-search");

    // The id is kept rather than the entry, since the search is looked up anew after she has been
    // to another scene.
    const int second = entries[1]->itemId();
    player.tap(entries[0]->findByName("favorite_btn"));
    player.wait(0.5);
    EXPECT_TRUE(entries[0]->getItemBase()->isFavorite);
    // The count is changed behind the open list, and the event tells it to look again. The same
    // entry must lose its lock.
    ItemDataManager::getInstance()->setItemCountById(entries.back()->itemId(), 1);
    Events::get().dispatch("EVENT_FASTTASKCLEAR");
    EXPECT_FALSE(entries.back()->getLockStatus()) << "a level has brought it";
    player.tap(entries[1]);
    EXPECT_TRUE(player.waitFor("item_detail"));
    open(GameNumber::Achievement);
    player.pressBack();
    reaches(GameNumber::ContestSummary);
    player.wait(0.6);
    ASSERT_TRUE(searchList());
    // The upper edge of the scroll area in the coordinates of the screen. Only its height is used.
    const Vec2 top =
        player.find("menu_scroll_rect")->toWorld({113, player.find("menu_scroll_rect")->contentSize().height});
    // The middle of the tapped piece lies 107 below that edge, so the search has come back to the
    // piece where she left it.
    EXPECT_NEAR(Player::middleOf(searchList()->getRoomItemByItemId(second)).y, top.y - 107, 3);

    // A tap beside the search closes it and brings the tickets back. The back key below must do
    // the same, without leaving the summary.
    player.tap(Vec2{100, 600});
    player.wait(0.6);
    EXPECT_FALSE(searchList());
    EXPECT_TRUE(player.find("ticket_layer"));
    tap("requirement_entry_search_button", 1);
    ASSERT_TRUE(searchList());
    player.pressBack();
    player.wait(0.6);
    EXPECT_FALSE(searchList());
    EXPECT_TRUE(player.find("ticket_layer"));
    player.drag("detail_scroll_rect", {0, 360});
    player.wait(1);
    player.takePicture("contest-summary-rewards");
    tap("star_reward_item_layer_001");
    EXPECT_TRUE(player.find("item_detail"));
}

TEST_F(Entering, UsedPiecesHaveLostTheirMarkAndSheBuysOneBack)
{
    beginWithUsedClothes(1000);
    EXPECT_TRUE(isUnworn(BlueDress));
    EXPECT_FALSE(isUnworn(RedDress));
    // The value of the bar before she puts on a used piece, which must add nothing to it.
    const float bare = bar("unused_bar");
    wear({RedDress});
    EXPECT_EQ(bar("unused_bar"), bare);
    player.takePicture("contest-used");
    tap("unworn_btn");
    EXPECT_EQ(player.read("unworn_price_label"), "600");
    expectCountsOnce("/comresetunworn", [this] { tap("unworn_price_layer"); });
    // 400 of the 1000 gold are gone, and the request has been paid for only once.
    EXPECT_EQ(count(ItemId::Gold), 600);
    EXPECT_TRUE(isUnworn(RedDress));
    // Buying the mark back doesn't undress her, and the bar rises without putting the dress on
    // again.
    EXPECT_TRUE(wears(RedDress));
    EXPECT_FALSE(player.find("unworn_price_layer"));
    EXPECT_GT(bar("unused_bar"), bare);

    wear({StrawHat, Basket});
    enter();
    // The hat is worn too, but it is still used from Sunset and adds nothing. The four stars of
    // the others make the 8 points.
    EXPECT_EQ(entryOnServer(Lanterns).unworn, 8) << "dress and basket have two stars each";
    // Wearing the hat again doesn't move it: it stays with the contest that had it first.
    EXPECT_EQ(known().contestUsedDress.at(StrawHat), Sunset);
    expectBooksStayBalanced();
}

TEST_F(Entering, WithoutGoldAPieceStaysUsed)
{
    // One gold less than it takes, so she gets a popup and no request is sent.
    beginWithUsedClothes(399);
    wear({RedDress});
    tap("unworn_btn");
    tap("unworn_price_layer");
    EXPECT_TRUE(player.find("button_001"));
    EXPECT_EQ(sent("/comresetunworn"), 0u);
    expectBooksBalance();
}

TEST_F(Entering, WithoutATicketSheIsSentForOneAndHerOutfitWaits)
{
    arrive({.items = {{ItemId::ContestTickets, 0}}});
    toList();
    toRoom(Sunset);
    wear({RedDress, StrawHat});
    tap("submit_button");
    EXPECT_TRUE(says("922101"));
    EXPECT_EQ(sent("/comenroll"), 0u);
    go("button_002", GameNumber::ContestPortal);
    // Leaving for a ticket keeps the outfit, and the contest is remembered as dressed but not
    // entered.
    EXPECT_EQ(DataManager::getInstance()->getContestStatus(Sunset), ContestHelper::Dressed);
    go("back_button", GameNumber::ContestRoom);
    EXPECT_TRUE(wears(RedDress) && wears(StrawHat));
    go("shop_button", GameNumber::DressStore);
    player.pressBack();
    reaches(GameNumber::ContestRoom);
    EXPECT_TRUE(wears(RedDress) && wears(StrawHat));
    // The contest has closed by now and she still has no ticket. The closing must be looked at
    // first, or she would be sent for a ticket in vain.
    passTime(2 * Day);
    tap("submit_button");
    EXPECT_TRUE(says("1716")) << "a ticket wouldn't help";
}

TEST_F(Entering, ARefusalTellsWhyAndTakesNothing)
{
    arrive();
    toList();
    toRoom(Sunset);
    wear({StrawHat});
    tap("submit_button");
    EXPECT_TRUE(says("1005"));
    wear({RedDress});
    // Pairs of the server's refusal number and the id of the text that explains it to her.
    for (const auto& [refusal, text] : {std::pair(1, "1723"), {3, "1717"}, {4, "1111"}, {9, "400002"}}) {
        refuseNext("/comenroll", refusal);
        tap("submit_button");
        EXPECT_TRUE(says(text)) << refusal;
        // A cover left over the room would keep her from trying again, and the next turn of this
        // loop as well.
        EXPECT_FALSE(room().isCovered());
        player.wait(3);
    }
    passTime(2 * Day);
    tap("submit_button");
    EXPECT_TRUE(says("1716"));
    // After all these refusals she still has the three tickets she came with.
    EXPECT_EQ(count(ItemId::ContestTickets), 3);
    expectBooksBalance();
}

TEST_F(Entering, AnEntryCountsOnceEvenWhenSheChangesBeforeTheSecondTry)
{
    arrive();
    toList();
    toRoom(Sunset);
    wear({StrawHat, RedDress});
    // The first try is made in the red dress. Before the second she changes to the blue one, which
    // must not turn the repeated request into another entry.
    expectCountsOnce(
        "/comenroll", [this] { tap("submit_button"); },
        [this] {
            wear({BlueDress});
            tap("submit_button");
        });
    EXPECT_TRUE(says("7124051")) << "her change isn't sent";
    EXPECT_EQ(count(ItemId::ContestTickets), 2);
}

TEST_F(Entering, ACompetitionMarksItsPiecesUntilSheHasEnteredThem)
{
    OwnTables tables;
    // It starts at 11 on 7 January 2030, an hour before she arrives at noon, so it is already
    // running.
    planCompetition(tables, 2030010711);
    arrive();
    toList();
    toRoom(Sunset);
    wear({StrawHat});
    EXPECT_FALSE(player.find("event_icon"));
    player.tap(room().need<Node>("search_button"));
    player.wait(1);
    // The search finds just the one piece with a reward.
    ASSERT_EQ(room().getRoomMenu()->getCurViewRoomScrollLayer()->entries().size(), 1u);
    EXPECT_TRUE(player.find("event_icon"));
    wear({RedDress});
    player.takePicture("contest-competition");
    enter();

    // She comes back to the same contest. The entry has turned the mark of the competition into
    // that of a used piece.
    toRoom(Sunset);
    entryOf(RedDress);
    EXPECT_TRUE(player.find("used_icon"));
    EXPECT_FALSE(player.find("event_icon"));
}

TEST_F(Entering, APieceIsUsedAlsoWhenItsCompetitionBeginsWhileSheDresses)
{
    OwnTables tables;
    // An hour after she arrives. She is dressed before it begins, and passTime then moves the
    // clock to its start before she submits.
    planCompetition(tables, 2030010713);
    arrive();
    toList();
    toRoom(Sunset);
    wear({StrawHat, RedDress});
    passTime(Hour);
    enter();
    expectBooksBalance();
}

TEST_F(Entering, TheWayIntoTheRoomIsThereAsLongAsEntriesAreTaken)
{
    arrive();
    toList();
    go("contest_31012", GameNumber::ContestSummary);
    // Each turn looks at the button first and then moves on to the phase. Before Open the way is
    // closed, and between Open and Voting it is there. The line after the loop checks that it is
    // gone again once votes are taken.
    for (const auto phase : {ContestHelper::Open, ContestHelper::Voting}) {
        EXPECT_EQ(player.sees("Dress up"), phase != ContestHelper::Open);
        // The limit of 96 hours ends the search if the phase doesn't come.
        for (int hours = 0; hours < 96 && ContestHelper::getContestStatus(SnowDay) != phase; ++hours) passTime(Hour);
        player.wait(1.1);
    }
    EXPECT_FALSE(player.sees("Dress up"));
    player.takePicture("contest-summary-voting");
}

TEST_F(Entering, TheRewardPopupLeadsOutOfTheRoomAsWell)
{
    arrive();
    toList();
    toRoom(Sunset);
    // The popup is shown directly, without an entry, as only the way out of it matters here.
    room().showEnterReward(ItemId::Gold, 200);
    player.wait(1);
    go("item_detail", GameNumber::ContestList);
}

TEST_F(Entering, OrdinaryContestsOpenLaterAndTheDotComesBackEveryDay)
{
    arrive({.cleared = 204});
    // With progress only up to 204, Sunset is the one contest open to her. Lanterns asks for level
    // 3-2.
    EXPECT_EQ(ContestHelper::getOpeningContestList(), std::vector{Sunset});
    const auto door = std::ranges::find(hubFeatures(), GameNumber::ContestPortal, &HubFeature::scene);
    EXPECT_EQ(door->mark(), HubMark::Dot);
    toPortal();
    EXPECT_TRUE(player.find("challenge_hint_count"));
    go("challenge_layer", GameNumber::ContestList);
    EXPECT_TRUE(showsIn("contest_31010", "intro_lock"));
    EXPECT_FALSE(showsIn("contest_31011", "intro_lock"));
    // Heights grow upwards, so the open contest stands above the locked one.
    EXPECT_GT(Player::middleOf(player.find("contest_31011")).y, Player::middleOf(player.find("contest_31010")).y);
    player.takePicture("contest-list-locked");
    go("contest_31010", GameNumber::ContestSummary);
    EXPECT_TRUE(player.sees("Opens when you have cleared 3-2"));
    EXPECT_FALSE(dynamic_cast<ContestSummary*>(PBase::getInstance())->getStartBtn());
    go("back_button", GameNumber::ContestList);
    go("contest_31012", GameNumber::ContestSummary);
    // A contest that is still to come is not a locked one: she gets a message but no lock, and
    // there is no button to start.
    EXPECT_TRUE(says("1720"));
    EXPECT_FALSE(player.find("competition_lock_layer") ||
                 dynamic_cast<ContestSummary*>(PBase::getInstance())->getStartBtn());
    go("back_button", GameNumber::ContestList);
    go("back_button", GameNumber::ContestPortal);
    // Looking at the list has cleared the mark, here and at the door on the map. The next day
    // brings it back while the portal stays open.
    EXPECT_FALSE(player.find("challenge_hint_count"));
    EXPECT_EQ(door->mark(), HubMark::None);
    nextDay();
    EXPECT_TRUE(player.find("challenge_hint_count"));

    go("challenge_layer", GameNumber::ContestList);
    // Looks the entries up at each call, since their places change when the list is sorted anew.
    const auto isAboveTheNext = [this] {
        return Player::middleOf(player.find("contest_31011")).y > Player::middleOf(player.find("contest_31013")).y;
    };
    EXPECT_TRUE(isAboveTheNext());
    nextDay();
    EXPECT_FALSE(isAboveTheNext()) << "it takes votes now, also in a list that was left open";
    player.takePicture("contest-list-next-day");
}

TEST_F(Entering, AfterTheLastContestNothingIsListedOrVotedOn)
{
    arrive({.day = 400});
    toPortal();
    tap("vote_layer");
    EXPECT_TRUE(says("1741"));
    // The refused tap has left her in the portal, so the list can be opened from here.
    go("challenge_layer", GameNumber::ContestList);
    EXPECT_TRUE(player.find("empty_layer"));
    player.takePicture("contest-list-empty");
    // The guide to the first contest lets her do nothing else until she has entered one.
    go("back_button", GameNumber::ContestPortal);
    // The tutorial contest doesn't depend on the calendar: it is listed although the ordinary list
    // is empty.
    toListWithTutorial();
}

TEST_F(Entering, TheTutorialContestIsEnteredVotedOnAndJudgedAtOnce)
{
    arrive({.cleared = 204, .day = 20});
    toPortal();
    toListWithTutorial();
    toRoom(Tutorial);
    wear({RedDress, StrawHat, Basket});
    enter();
    EXPECT_FALSE(player.find("contest_31000"));

    go("back_button", GameNumber::ContestPortal);
    // Called before the booth is opened, which then starts with the tutorial contest. The button
    // it returns isn't needed.
    dynamic_cast<ContestPortal*>(PBase::getInstance())->getVoteBtn(Tutorial);
    go("vote_layer", GameNumber::ContestVote);
    tap("button_40020", 1.2);
    EXPECT_EQ(booth().contestId(), Tutorial);
    vote(0);
    EXPECT_EQ(known().voteCount, 1);

    // The result of a later contest has come already.
    const auto later = Ref<ContestMail>::adopt(new ContestMail);
    later->id = Sunset;
    later->mailType = MailBase::Contest;
    // Put into the player's own mailbox only. Its id is greater than the tutorial's, whose result
    // must still arrive.
    MailManager::getInstance()->insertMail(later);
    backToMap();
    tap("mail_button", 1.2);
    // Taken out before the tab is opened, so that the entry tapped there isn't the one of Sunset.
    MailManager::getInstance()->deleteMail(Sunset, MailBase::Contest);
    tap("competition_tab");
    go("competition_entry_bg", GameNumber::ContestResult);
    tap("content_layer");
    EXPECT_GE(count(ItemId::Trophies), 10);
    expectBooksStayBalanced();
}
