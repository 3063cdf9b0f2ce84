/*
 * Plays the dress-up room through taps, drags, the back key and events, then compares the figure,
 * the menu, the client's item counts and the requests that reached the test's server. A typical
 * test prepares the catalogue, enters a level with an outfit written as "type:id;" pairs, acts,
 * lets the menu settle and checks worn(). Preparations mostly come before enter(), since the room
 * reads them while it opens. Faults are set on the server by path and stay until they are cleared.
 * Derived fixtures exchange config tables or change the screen size.
 */
#include "tests/room/Dressing.h"
#include "tests/support/OnScreen.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/ConfigTableWriter.h"
#include "config/tables/Outfits.h"
#include "config/tables/Shops.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Touch.h"

#include <filesystem>
#include <gmock/gmock.h>

using enum DressType;
using testing::ElementsAre;

// --- from the figure to the server ---

TEST_F(Dressing, FromAnEmptyOutfitToASubmittedOne)
{
    enter(101);
    player.takePicture("room");
    open("dress");
    tapItem(320007);
    EXPECT_EQ(worn(Dress), 320007);
    EXPECT_TRUE(entry(320007)->getSelectStatus());
    tapAndSettle("back_block");
    open("hair");
    tapItem(310002);
    tapAndSettle("back_block");
    open("shoes");
    tapItem(380001);
    player.takePicture("room_dressed");

    // Read before the tap, because clearing the level can move highestLevelCleared() on, while the
    // report has to carry the former value.
    const std::string levelBefore = BrightmereHelper::brightmereLevel(GameQuestions::get().highestLevelCleared());
    player.tap("submit_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::RatingNewScene; }));
    const auto isReported = [&](const outside::Journal::Entry& entry) {
        // The comma closes the number. Without it a level of 1 would also be found in a report
        // about 10 or 12.
        return entry.sent.find(R"("$action":"dressDetail","level":)" + levelBefore + ',') != std::string::npos;
    };
    EXPECT_TRUE(std::ranges::any_of(servers.journal.entries(), isReported)) << "as it was when she handed it in";
    // The score and outfit are read from the command that opened the rating scene, so this checks
    // what the room handed over rather than what the scene draws from it.
    const auto* command = commandAs<RatingNewCommand>(SceneManager::getInstance()->topSceneEntry()->command());
    ASSERT_TRUE(command);
    EXPECT_EQ(command->result->levelId, 101);
    EXPECT_GT(command->result->score.total, 0);
    EXPECT_EQ(command->result->outfit.getItem(Dress), 320007);

    // Both sides have booked the same.
    const outside::World world = servers.game.snapshot();
    const auto& known = world.players.at(server.code);
    EXPECT_EQ(catalogue.getItemCountById(ItemId::Gold), known.items.at(ItemId::Gold));
    // She starts with 30, as the failed submissions below show by ending with 30. This asks just
    // that something was paid, and leaves the price of a level to the tables.
    EXPECT_LT(catalogue.getItemCountById(ItemId::Stamina), 30);
    int score = 0;
    std::string rank;
    // Score and rank come back through the arguments. The stored best must equal the score in the
    // rating's command, or the map and the rating would tell her different things.
    EXPECT_EQ(DataManager::getInstance()->getTaskBestScoreAndRank(101, score, rank), 0);
    EXPECT_EQ(score, command->result->score.total);
    EXPECT_EQ(SceneManager::getInstance()->lastEntry()->number(), GameNumber::ChapterMap);
}

TEST_F(Dressing, SubmissionsThatFailLeaveTheRoomAsItWas)
{
    enter({.taskId = 101, .clothesSet = ClothesSet("31:310002;32:320007;51:510001;")});
    const std::string outfit = worn();
    // The request fails in three ways: with an error status, with the connection dropped before,
    // and with it dropped after. In all three the outfit must stay on and the stamina must still
    // be 30.
    for (const outside::Fault& fault : {outside::Fault{.path = "/stageclear", .status = 500},
                                        outside::Fault{.path = "/stageclear", .dropBefore = true},
                                        outside::Fault{.path = "/stageclear", .dropAfter = true}}) {
        servers.game.listener().addFault(fault);
        // The client asks here what became of a submission. With that question failing too it gets
        // no answer from anywhere, and still has to uncover the room.
        servers.game.listener().addFault({.path = "/gettransaction", .dropBefore = true});
        player.wait(1);
        player.tap("submit_button");
        EXPECT_TRUE(player.waitUntil([this] { return !room->isCovered(); }, 60));
        // Cleared within the loop, so that each round meets its own pair of faults and the
        // submission after the loop meets none.
        servers.game.listener().clearFaults();
        EXPECT_EQ(shown(), GameNumber::Room);
        EXPECT_EQ(worn(), outfit);
        EXPECT_EQ(catalogue.getItemCountById(ItemId::Stamina), 30);
    }
    player.wait(3);
    // The same room submits once more without a fault, which shows that three failures have left
    // nothing behind that blocks the button.
    player.tap("submit_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::RatingNewScene; }));
}

TEST_F(Dressing, AReplyThatNeverComesIsGivenUp)
{
    enter({.taskId = 101, .clothesSet = ClothesSet("31:310002;32:320007;51:510001;")});
    // The reply is held back until release() further down. That differs from a dropped connection:
    // the client hears nothing at all, and its own patience has to end the wait.
    servers.game.listener().addFault({.path = "/stageclear", .hold = true});
    servers.game.listener().addFault({.path = "/gettransaction", .dropBefore = true});
    const Vec2 submit = Player::middleOf(player.find("submit_button"));
    // The touch is fed in by hand because the request leaves when the finger lifts. The player's
    // steps are fine between the two halves, but not after the second.
    Input::get().touchBegan(0, submit);
    player.step(3);
    Input::get().touchEnded(0, submit);
    EXPECT_TRUE(servers.journal.wait("/stageclear"));
    // The player's own steps would wait for the reply.
    const auto pass = [](int seconds) {
        for (; seconds > 0; --seconds) {
            Clock::advance(1);
            Director::get().frame(1);
        }
    };
    pass(20);
    // Giving up too early would be wrong as well: after 20 seconds the room must still be waiting.
    EXPECT_TRUE(room->isCovered());
    // Beside its clock the client needs a moment to notice, and to ask what became of it.
    for (int seconds = 0; seconds < 80 && room->isCovered(); ++seconds) {
        pass(1);
        servers.journal.wait("/gettransaction", 2, 0.05);
    }
    EXPECT_FALSE(room->isCovered());
    // The late reply is let go only after the client has given up. The room must still be on top
    // then, with the dress on, and ready for another submission.
    servers.game.listener().release();
    EXPECT_EQ(shown(), GameNumber::Room);
    EXPECT_EQ(worn(Dress), 320007);

    player.wait(3);
    player.tap("submit_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::RatingNewScene; }));
}

TEST_F(Dressing, NobodyGoesOutUndressedOrTired)
{
    enter(101);
    player.tap("submit_button");
    EXPECT_TRUE(player.seesSoon("She can't go out like this! A dress, or a top and a bottom, please."));

    open("dress");
    tapItem(320007);
    // One point of stamina is too little for the level. The outfit is complete by now, so nothing
    // but the stamina can hold her back.
    catalogue.setItemCountById(ItemId::Stamina, 1);
    player.wait(1);
    player.tap("submit_button");
    player.wait(1);
    player.takePicture("room_tired");
    EXPECT_EQ(servers.journal.count("/stageclear"), 0);
    // The room was entered with an empty outfit, yet its command now holds the dress. Whoever
    // builds the room again from this command finds her dressed as she was.
    EXPECT_EQ(
        commandAs<RoomCommand>(SceneManager::getInstance()->topSceneEntry()->command())->clothesSet.getItem(Dress),
        320007);
}

// --- dressing ---

TEST_F(Dressing, ChangesAreUndoneAndMadeAgain)
{
    enter(101);
    const std::string bare = worn();
    open("dress");
    tapItem(320007);
    tapItem(320008);
    tapItem(320008);
    EXPECT_EQ(worn(), bare) << "a second tap takes it off";

    const auto press = [this](const char* button) {
        player.tap(button);
        player.step(2);
        return worn(Dress);
    };
    // The three taps have left the steps bare, 320007, 320008 and bare. Going back therefore gives
    // 320008, then 320007, then the default dress; a fourth press finds nothing earlier and
    // changes nothing.
    EXPECT_EQ(press("prev_button"), 320008);
    EXPECT_TRUE(entry(320008)->getSelectStatus());
    EXPECT_EQ(press("prev_button"), 320007);
    EXPECT_FALSE(entry(320008)->getSelectStatus());
    EXPECT_EQ(press("prev_button"), ClothesSet::defaultDress);
    EXPECT_EQ(press("prev_button"), ClothesSet::defaultDress);
    EXPECT_EQ(press("next_button"), 320007);
    // She stands at 320007 with 320008 and the bare step still ahead. The tap cuts both off and
    // adds its own 320008, so forward stays there and back leads to 320007.
    tapItem(320008);
    EXPECT_EQ(press("next_button"), 320008) << "a new change has no future";
    EXPECT_EQ(press("prev_button"), 320007);
    // Clearing is a step like any other: one press back returns the 320007 that was on before it.
    press("clear_button");
    EXPECT_EQ(worn(), bare);
    EXPECT_EQ(press("prev_button"), 320007);
    player.takePicture("room_undone");
    player.tap("back_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::ChapterMap; }));
}

TEST_F(Dressing, TheBackKeyClosesAListBeforeItLeavesTheOutfitBehind)
{
    enter(101);
    open("dress");
    tapItem(320007);
    // The open list uses up the first press, which leads to the main menu with the dress still on.
    // The second press finds no list and leaves the room.
    player.pressBack();
    player.wait(1);
    EXPECT_EQ(shown(), GameNumber::Room);
    EXPECT_TRUE(player.find("choose_main"));
    EXPECT_EQ(worn(Dress), 320007);
    player.pressBack();
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::ChapterMap; }));
}

TEST_F(Dressing, ADressPushesOutTopAndBottom)
{
    enter({.taskId = 101, .clothesSet = ClothesSet("31:310001;33:330001;34:340001;51:510001;")});
    open("dress");
    tapItem(320007);
    EXPECT_EQ(worn(), "310001 320007 510001");
    tapAndSettle("back_block");
    open("top");
    tapItem(330003);
    // With the dress gone, a top alone would leave the lower half empty, so 340000 fills the
    // bottom slot. Once the top comes off as well, the pair gives way to 320000, the default
    // dress.
    EXPECT_EQ(worn(), "310001 330003 340000 510001");
    tapItem(330003);
    EXPECT_EQ(worn(), "310001 320000 510001");
}

TEST_F(Dressing, HairAndFaceStayOn)
{
    enter({.taskId = 101, .clothesSet = ClothesSet("31:310002;32:320007;51:510001;")});
    open("hair");
    // Hair that is taken off falls back to the default, 310001. A tap on 310001 itself then
    // changes nothing, since there is no other hair to fall back to, and its entry stays marked.
    tapItem(310002);
    EXPECT_EQ(worn(Hair), ClothesSet::defaultHair);
    tapItem(310001);
    EXPECT_EQ(worn(Hair), ClothesSet::defaultHair);
    EXPECT_TRUE(entry(310001)->getSelectStatus());
}

// --- the level's rules ---

TEST_F(Dressing, ALevelShutsDrawersAndLendsClothes)
{
    catalogue.setItemCountById(350001, 1);
    // The saved outfit includes the hat 390002, which level 204 lends. Wearing the best outfit
    // again further down must not complain about it.
    DataManager::getInstance()->saveTaskBestSet(204, 100, "C", ClothesSet("31:310001;32:320007;39:390002;51:510001;"));
    enter(203);
    player.tap("coat_icon");
    EXPECT_TRUE(player.seesSoon("This level leaves this place as it is."));
    // A locked drawer answers with a message and the menu stays where it was. The empty drawer of
    // level 204 has a message of its own, so she can tell the two cases apart.
    EXPECT_EQ(menu->menuStatus(), RoomMenuStatus::Main);
    player.takePicture("room_locked");
    enter(204);
    player.tap("socks_icon");
    EXPECT_TRUE(player.seesSoon("There is nothing to show here. Levels and the shop have more."));

    enter({.taskId = 204, .clothesSet = ClothesSet("31:310002;32:320007;51:510001;")});
    // The outfit given to enter() has no hat; the level has put it on. As it came with the room
    // and not by a tap, neither undoing nor clearing takes it away.
    EXPECT_EQ(worn(Head), 390002);
    player.tap("prev_button");
    player.tap("clear_button");
    player.step(2);
    EXPECT_EQ(worn(), "310001 320000 390002 510001");
    player.takePicture("room_lent");
    tapAndSettle("memory_button");
    player.tap("best_button");
    player.step(2);
    EXPECT_EQ(worn(), "310001 320007 390002 510001");
    EXPECT_FALSE(player.seesSoon("Some pieces of this outfit aren't in your wardrobe.", 1)) << "the hat is lent";
}

TEST_F(Dressing, RequirementsAreListedSearchedAndMet)
{
    servers.game.change([this](outside::World& world) { world.players.at(server.code).levels[102].rank = outside::A; });
    enter({.taskId = 103, .clothesSet = ClothesSet("31:310002;32:320007;51:510001;")});
    player.takePicture("room_requirement");
    player.tap("hint_button");
    player.wait(1);
    player.takePicture("room_hint");
    // A point at the edge, 384 of 768 across and 1340 of 1363 up, dismisses the panel without
    // pressing anything in it.
    player.tap(Vec2{384, 1340});
    player.wait(1);
    player.tap("requirment_title_open_btn");
    player.wait(0.5);
    player.takePicture("room_aside");
    player.tap("requirment_title_open_btn");
    player.wait(0.5);
    player.tap("submit_button");
    player.wait(1);
    player.takePicture("room_unmet");
    // An unmet requirement is noticed in the room, before a request is made. After the search has
    // brought 320008 the same button goes through.
    EXPECT_EQ(servers.journal.count("/stageclear"), 0);
    player.tap(Vec2{384, 1340});
    player.wait(1);

    player.tap(room->getRequirmentSearchBtn()->nodeInstance());
    settle();
    player.takePicture("room_search");
    EXPECT_EQ(menu->curScrollType(), RoomScrollType::Search);
    tapItem(320008);
    EXPECT_EQ(room->getRoomModelDressLimitStatisfied(room->getTaskRequirment().front()), 2) << "a dress counts twice";

    // Covered by another scene and back again, the search is still open.
    room->updateEnterCommand(0);
    const auto* command = commandAs<RoomCommand>(SceneManager::getInstance()->topSceneEntry()->command());
    EXPECT_EQ(command->searchIndex, 0);
    EXPECT_EQ(command->searchItemId, 320008);

    player.tap("submit_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::RatingNewScene; }));
}

TEST_F(Dressing, TheRoomOpensWhereItWasLeft)
{
    enter({.taskId = 103, .clothesSet = ClothesSet(""), .searchIndex = 0, .searchItemId = 320008});
    settle();
    EXPECT_EQ(menu->curScrollType(), RoomScrollType::Search);

    enter({.taskId = 101, .clothesSet = ClothesSet(""), .focusItemId = 380002});
    settle();
    EXPECT_EQ(menu->curScrollType(), RoomScrollType::Shoes);

    // The search outranks the piece to focus on. Alone, 380002 opened the shoes just before;
    // together with the index 5, for which the level has no requirement, the menu stays closed and
    // doesn't fall back to the shoes.
    enter({.taskId = 101, .clothesSet = ClothesSet(""), .focusItemId = 380002, .searchIndex = 5});
    settle();
    EXPECT_EQ(menu->curScrollType(), RoomScrollType::None) << "a requirement that isn't there opens nothing";

    // What a studio has used up meanwhile stays off. The lent hat and what she tries on from the boutique stay on.
    catalogue.setItemCountById(320001, 0);
    enter({.taskId = 204, .clothesSet = ClothesSet("31:310001;32:320001;36:360003;39:390002;51:510001;")});
    // Of the four pieces in question 320001 is replaced by the default dress, because its count is
    // 0. 360003 and 390002 aren't touched.
    EXPECT_EQ(worn(), "310001 320000 360003 390002 510001");
    EXPECT_TRUE(player.sees("aren't in your wardrobe"));
    // What was removed while entering isn't a change she made. If it were recorded, a press on the
    // undo button would put the used-up dress back on.
    EXPECT_FALSE(room->getRoomModel()->hasPrevDressRecord());
}

// Outfits come from posts and from former days.
TEST_F(Dressing, WhatShesNotGotIsTakenOutOfAnOutfit)
{
    catalogue.setItemCountById(320008, 0);
    catalogue.setItemCountById(330001, 0);
    // The bottom is hers and only the top is missing. When both vanish in the last case below, it
    // is the rule about pairs that removes the bottom, not its count.
    catalogue.setItemCountById(340001, 1);
    // checkClothesSet() edits the outfit it is given, so each case builds a fresh one from its
    // text. The result lists dress, top and bottom, where 0 is an empty slot.
    const auto cleaned = [](const char* text, const std::vector<int>& lent = {}) {
        ClothesSet outfit{std::string(text)};
        RoomBase::checkClothesSet(outfit, lent);
        return std::vector{outfit.getItem(Dress), outfit.getItem(Top), outfit.getItem(Bottom)};
    };
    EXPECT_THAT(cleaned("32:320008;"), ElementsAre(ClothesSet::defaultDress, 0, 0));
    EXPECT_THAT(cleaned("32:320008;", {320008}), ElementsAre(320008, 0, 0));
    EXPECT_THAT(cleaned("33:330001;34:340001;"), ElementsAre(ClothesSet::defaultDress, 0, 0)) << "never half a pair";
}

// As the suggestions of a level ask for it.
TEST_F(Dressing, OthersDressHerByEvents)
{
    for (const int itemId : {410001, 410002}) catalogue.setItemCountById(itemId, 1);
    // The mark of this one necklace is enough to show a badge on the main menu. It has to be set
    // before enter().
    catalogue.getDressById(410002)->setIsNewItem(true, false);
    enter(101);
    EXPECT_TRUE(player.find("new"));
    const auto ask = [this](const char* event, int itemId) {
        Events::get().dispatch(event, itemId);
        player.wait(1);
    };
    ask("EVENT_WEAR_CLOTH", 410002);
    EXPECT_EQ(worn(Necklace), 410002);
    // entry() looks in the list that is open, so this also shows that the event has led the menu
    // to the necklaces.
    EXPECT_TRUE(entry(410002)->getSelectStatus());
    menu->closeCurSelectedSubRoomScroll();
    ask("EVENT_WEAR_CLOTH", 410001);
    EXPECT_EQ(worn(Necklace), 410001) << "also while the slots are folded";
    ask("EVENT_TAKEOFF_CLOTH", 410001);
    // A necklace has no default to fall back to, unlike hair or a dress: its slot is simply empty.
    EXPECT_EQ(worn(Necklace), 0);
    tapAndSettle("back_block");
    EXPECT_EQ(menu->menuStatus(), RoomMenuStatus::Accessories);
    // The event has put 410002 on, which counts as having seen it. The badge goes although no
    // finger touched the entry.
    EXPECT_FALSE(player.find("new"));
}

TEST_F(Dressing, TheMakeoverEventCountsAccessories)
{
    enter({.taskId = 240001, .clothesSet = ClothesSet("31:310002;32:320007;39:390001;51:510001;"), .activityType = 24});
    // The outfit has four pieces, but hair, dress and 510001 are no accessories. Just 390001
    // counts towards the twelve.
    EXPECT_EQ(player.read("limit_count_label"), "1/12");
    player.takePicture("room_makeover");
    // The event's number and type must both be in the command. Without the type, a room that is
    // opened again would treat 240001 as a common level.
    room->updateEnterCommand(0);
    const auto* command = commandAs<RoomCommand>(SceneManager::getInstance()->topSceneEntry()->command());
    EXPECT_EQ(command->taskId, 240001);
    EXPECT_EQ(command->activityType, 24);
    player.tap("submit_button");
    player.wait(1);
    EXPECT_EQ(servers.journal.count("/stageclear"), 0) << "its outfits go elsewhere";

    enter({.taskId = 240001, .clothesSet = ClothesSet("31:310002;32:320007;39:390001;51:510001;"), .activityType = 24});
    player.tap("shop_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::DressStore; }));
    player.wait(1);
    player.tap("back_button");
    EXPECT_TRUE(player.waitUntil([] { return shown() == GameNumber::Room; }));
    player.wait(1);
    // The label exists for the event and its number comes from the outfit, so "1/12" proves that
    // both survived the visit to the shop.
    EXPECT_EQ(player.read("limit_count_label"), "1/12") << "the event's room, and what she wore";
}

TEST_F(Dressing, AWholeOutfitMayBringTooManyAccessoriesForTheMakeover)
{
    std::string outfit = "31:310002;32:320007;51:510001;";
    // Thirteen accessories, one more than the event takes. Each has a slot of its own, since a
    // second piece for the same slot would replace the first and leave only twelve.
    for (const int piece :
         {390001, 400001, 413501, 430001, 443501, 473001, 480001, 493201, 533201, 543201, 553201, 583201, 593201}) {
        // They must be hers before the room opens, because entering takes out what she doesn't
        // own, and the count would fall short.
        ItemDataManager::getInstance()->setItemCountById(piece, 1);
        // The type is the number without its last four digits: 413501 / 10000 is 41, which gives
        // "41:413501;".
        outfit += std::to_string(piece / 10000) + ':' + std::to_string(piece) + ';';
    }
    enter({.taskId = 240001, .clothesSet = ClothesSet(outfit), .activityType = 24});
    EXPECT_EQ(player.read("limit_count_label"), "13/12");
    player.tap("submit_button");
    EXPECT_TRUE(player.seesSoon("Twelve accessories"));
    EXPECT_EQ(servers.journal.count("/challenges"), 0);
}

// --- under the finger ---

TEST_F(Dressing, ALongPressShowsTheItemAndChangesNothing)
{
    enter(101);
    open("dress");
    const std::string before = worn();
    bool wasShown = false;
    // press() returns only after the finger has lifted, when the tip is gone again. The look is
    // therefore scheduled beforehand and happens after one second, in the middle of a press that
    // lasts 1.5.
    room->scheduleOnce(
        "look",
        [&](float) {
            player.takePicture("room_tip");
            wasShown = player.sees("Strawberry Pinafore") && player.find("item_detail");
        },
        1);
    player.press(Player::middleOf(entry(320007)), 1.5);
    player.step(2);
    EXPECT_TRUE(wasShown);
    EXPECT_FALSE(player.find("item_detail"));
    EXPECT_EQ(worn(), before);

    tapAndSettle("back_block");
    tapAndSettle("skin_button");
    // Where there is no tip to show, a long press has to work as a tap, and the skin is chosen.
    player.press(Player::middleOf(entry(2)), 1.5);
    player.step(2);
    EXPECT_EQ(room->getRoomModel()->outfit().skin, 2) << "a skin has nothing to show";
}

TEST_F(Dressing, ListsFollowTheFingerAndTheMenuComesBackToItsPlace)
{
    // Eight dresses make the list longer than its window. A shorter one would have nowhere to
    // scroll.
    for (int itemId = 320001; itemId <= 320008; ++itemId) catalogue.setItemCountById(itemId, 1);
    enter(101);
    const Vec2 rest = menu->position();
    open("dress");
    const std::string before = worn();
    RoomScrollLayer* list = menu->getCurViewRoomScrollLayer();
    const float place = list->y();
    player.drag("scroll_layer", {0, 300}, 1);
    // The finger moves 300 and the list must follow by more than 200, which leaves room for the
    // distance a drag needs before it is taken for one.
    EXPECT_GT(list->y(), place + 200);
    EXPECT_EQ(worn(), before);
    // Whoever stops a list that still moves means no piece in it.
    player.drag("scroll_layer", {0, 400}, 0.1);
    player.step(4);
    player.tap(Player::middleOf(player.find("scroll_layer")));
    EXPECT_EQ(worn(), before);
    player.wait(1);
    player.takePicture("room_scrolled");

    // One round could hide a menu that comes back slightly off. Over three rounds such an error
    // adds up, and the exact comparison with rest below finds it.
    for (int i = 0; i < 3; ++i) {
        tapAndSettle("back_block");
        open("shoes");
    }
    // Impatient fingers.
    player.tap("back_block");
    // The second tap arrives while the menu is still sliding from the first. It mustn't carry her
    // out of the room or leave the menu halfway.
    player.tap("back_block");
    settle();
    EXPECT_EQ(menu->menuStatus(), RoomMenuStatus::Main);
    EXPECT_EQ(menu->position(), rest);
    menu->moveOutMenu();
    settle();
    EXPECT_GT(menu->position().x, rest.x + 200);
    menu->moveInMenu();
    settle();
    EXPECT_EQ(menu->position(), rest);

    // A card is a button up to its edges, and a tap beside the menu leads back.
    player.tap(Player::middleOf(player.find("hair_name")));
    settle();
    EXPECT_EQ(menu->curScrollType(), RoomScrollType::Hair);
    player.tap(Vec2{200, 300});
    settle();
    EXPECT_EQ(menu->menuStatus(), RoomMenuStatus::Main);
}

TEST_F(Dressing, ListsHaveTheOrderThatThePlayerChose)
{
    for (const int itemId : {320001, 320003, 320007}) catalogue.setItemCountById(itemId, 1);
    // Among these dresses this one alone gets a time here. Newest first must move it from third
    // place to the first, while the others keep the order of their numbers.
    catalogue.getDressById(320007)->activateTime = 1000;
    enter(101);
    open("dress");
    const auto order = [this] {
        std::vector<int> ids;
        for (const RoomScrollItem* found : menu->getCurViewRoomScrollLayer()->entries()) ids.push_back(found->itemId());
        return ids;
    };
    EXPECT_THAT(order(), testing::ElementsAre(320001, 320003, 320007, 320008));
    player.tap("sort_button");
    player.wait(0.5);
    player.takePicture("room_sort");
    player.tap("latest_btn");
    player.step(2);
    EXPECT_THAT(order(), testing::ElementsAre(320007, 320001, 320003, 320008));
    EXPECT_EQ(player.read("sort_status_label"), "Newest first");

    // It lasts, and what is new stands first in any order.
    catalogue.setItemCountById(320002, 1);
    catalogue.getDressById(320002)->setIsNewItem(true, false);
    menu->refreshList();
    // 320002 has no time set, so newest first alone wouldn't put it ahead of 320007. Its mark as
    // new does.
    EXPECT_THAT(order(), testing::ElementsAre(320002, 320007, 320001, 320003, 320008));
    player.step(2);
    tapItem(320002);
    EXPECT_FALSE(entry(320002)->isNewTag());
    // The tap clears the mark in the catalogue as well as on the entry; otherwise it would be back
    // when the list is next built.
    EXPECT_FALSE(catalogue.getDressById(320002)->isNewItem);

    // Further down she would see the middle of the new order.
    for (const int itemId : {320004, 320005, 320006}) catalogue.setItemCountById(itemId, 1);
    menu->refreshList();
    RoomScrollLayer* list = menu->getCurViewRoomScrollLayer();
    // Scrolls to the far end, so that the jump to the start after sorting can be seen.
    list->setY(list->getMaxPosition());
    player.tap("sort_button");
    player.wait(0.5);
    player.tap("star_btn");
    player.step(2);
    EXPECT_FLOAT_EQ(list->y(), list->getMinPosition());
    // Guards the check above: in a list too short to scroll, start and end are the same place and
    // the jump would prove nothing.
    EXPECT_LT(list->getMinPosition(), list->getMaxPosition());
}

TEST_F(Dressing, WhatIsntOwnedIsShownButNotWorn)
{
    // Naming the key is enough: operator[] adds an empty entry for it, and the dress has a source
    // that can be shown.
    catalogue.getDressById(320003)->accessMap[ItemBaseAccess::Lottery1];
    enter({.taskId = 103, .clothesSet = ClothesSet(""), .searchIndex = 0, .searchItemId = 320003});
    settle();
    const std::string before = worn();
    tapItem(320003);
    player.wait(1);
    player.takePicture("room_unowned");
    // A tap on a piece she lacks opens its details in place of putting it on, and from there a
    // button leads to the ways of getting it.
    EXPECT_TRUE(player.find("item_detail"));
    EXPECT_EQ(worn(), before);
    player.tap("button_40002");
    EXPECT_TRUE(player.seesSoon("Where to get it"));
}

TEST_F(Dressing, SlotsUnfoldUnderTheirButtons)
{
    for (const int itemId : {400001, 410001, 410002, 440001, 480001}) catalogue.setItemCountById(itemId, 1);
    catalogue.getDressById(410002)->setIsNewItem(true, false);
    enter(101);
    open("access");
    player.takePicture("room_accessories");
    open("neck");
    player.takePicture("room_slots");
    // While all the slots are folded no list is in view, and the menu answers null. Code that asks
    // for the current list has to expect that.
    EXPECT_EQ(menu->getCurViewRoomScrollLayer(), nullptr);
    menu->showSubRoomScrollByDressType(Necklace);
    player.step(3);
    player.takePicture("room_slot_open");
    tapItem(410002);
    EXPECT_EQ(worn(Necklace), 410002);
    menu->closeCurSelectedSubRoomScroll();
    EXPECT_EQ(menu->getCurViewRoomScrollLayer(), nullptr);
    tapAndSettle("back_block");
    // Back goes up one level at a time, from the slots to the accessories and not straight to the
    // main menu.
    EXPECT_EQ(menu->menuStatus(), RoomMenuStatus::Accessories);

    // The last of eleven slots can be reached, and what was dragged out of sight comes back.
    for (const int itemId : {480001, 593201}) catalogue.setItemCountById(itemId, 1);
    tapAndSettle("special_icon");
    const Vec2 middle = Player::middleOf(player.find("scroll_layer"));
    // Taps a slot's button at a distance from the middle of the list, then the piece that unfolds
    // beneath it. The slot is worked out from the number, so 593201 is looked for under type 59.
    const auto openAndWear = [&](float button, int itemId) {
        player.tap(middle + Vec2{0, button});
        player.wait(1);
        player.tap(Player::middleOf(entry(itemId)));
        player.wait(1);
        EXPECT_EQ(worn(ItemTypeToDressType(itemId / 10000)), itemId);
    };
    openAndWear(-490, 593201);
    player.tap(Player::middleOf(entry(593201)) + Vec2{0, 140}); // its button closes it
    player.wait(1);
    openAndWear(490, 480001);
    // Drags the open slot out of sight by 300 and back by the same. If either drag counted as a
    // tap the glasses would change, and the tap that follows wouldn't leave the slot empty.
    player.drag(Player::middleOf(entry(480001)), Player::middleOf(entry(480001)) + Vec2{0, 300});
    player.wait(1);
    player.drag(middle, middle - Vec2{0, 300});
    player.wait(1);
    player.tap(Player::middleOf(entry(480001)));
    player.step(2);
    EXPECT_EQ(worn(Glasses), 0);
    tapAndSettle("back_block");
    tapAndSettle("back_block");
    EXPECT_EQ(menu->menuStatus(), RoomMenuStatus::Main);
}

TEST_F(Dressing, SkinsOutfitsAndFormerLooks)
{
    for (const int itemId : {310002, 320001, 390001, 360001, 380001, 460001}) catalogue.changeItemCount(itemId, 1);
    DataManager::getInstance()->saveTaskBestSet(101, 100, "C", ClothesSet("31:310002;32:320007;51:510001;"));
    enter(101);
    tapAndSettle("skin_button");
    player.takePicture("room_skins");
    tapItem(2);
    EXPECT_EQ(room->getRoomModel()->outfit().skin, 2);
    EXPECT_FALSE(room->getRoomModel()->hasPrevDressRecord()) << "a skin isn't undone";
    tapAndSettle("outfit_button");
    player.takePicture("room_outfits");
    tapItem(1001);
    EXPECT_EQ(worn(Dress), 320001);
    settle();
    player.takePicture("room_outfit_pieces");
    tapItem(460001);
    EXPECT_EQ(worn(Bag), 0) << "each piece can be taken off";
    // Puts the bag back on, so that the whole outfit is worn again when its mark is checked in the
    // list.
    tapItem(460001);
    tapAndSettle("back_block");
    EXPECT_TRUE(entry(1001)->getSelectStatus());
    tapAndSettle("memory_button");
    player.takePicture("room_memory");
    player.tap("best_button");
    player.step(2);
    EXPECT_EQ(worn(), "310002 320007 510001");
    // The former look brings its clothes only. The skin that she chose meanwhile stays.
    EXPECT_EQ(room->getRoomModel()->outfit().skin, 2);
}

TEST_F(Dressing, OutfitsOfHerOwnAreWornAndTakenOffAgain)
{
    for (const int itemId : {310002, 330001, 340001, 380001}) catalogue.setItemCountById(itemId, 1);
    // These are the numbers of the outfits in the catalogue, counted from 0. The save below counts
    // them from 1, so its "1" is Picnic.
    enum Box { Picnic, PicnicInShoes, Half };
    catalogue.addCustomOutfit(Picnic, "Picnic", {310002, 330001, 340001, 510001});
    catalogue.addCustomOutfit(PicnicInShoes, "Picnic in shoes", {310002, 330001, 340001, 380001, 510001});
    catalogue.addCustomOutfit(Half, "A top and a lost bow", {310001, 330001, 340000, 430001, 510001});
    enter(101);
    tapAndSettle("outfit_button");
    // A save may be read anew while they are listed.
    save::readOutfits(*engine::Json::parse(R"({"custom_outfit_status":{
        "1":{"name":"Picnic","items":[310002,330001,340001,510001]},
        "2":{"name":"Picnic in shoes","items":[310002,330001,340001,380001,510001]},
        "3":{"name":"A top and a lost bow","items":[310001,330001,340000,430001,510001]}}})"));
    // The first outfit lies wholly within the second, so with the shoes on only the second may be
    // marked. The third has a bow, 430001, that she doesn't own: it is worn without it and still
    // marked, and a further tap takes off the rest.
    const std::tuple<Box, const char*, bool> taps[] = {
        {Picnic, "310002 330001 340001 510001", true},
        {PicnicInShoes, "310002 330001 340001 380001 510001", true},
        {Half, "310001 330001 340000 510001", true},
        {Half, "310001 320000 510001", false},
    };
    // The rows build on each other: every tap starts from the outfit that the row before has left,
    // and the last one undoes the tap of the fourth.
    for (const auto& [tapped, outfit, isMarked] : taps) {
        tapItem(tapped);
        EXPECT_EQ(worn(), outfit);
        for (const Box box : {Picnic, PicnicInShoes, Half})
            EXPECT_EQ(entry(box)->getSelectStatus(), isMarked && box == tapped) << tapped << " " << box;
    }
    // Of a dress that is used up nothing is left to be worn.
    catalogue.addCustomOutfit(Half, "A lost dress", {310001, 320001, 510001});
    catalogue.setItemCountById(320001, 0);
    tapAndSettle("back_block");
    tapAndSettle("outfit_button");
    // Without the lost dress 310001 and 510001 remain, and she wears these two anyway. Comparing
    // just what is left would mark the outfit although nothing of it was put on.
    EXPECT_FALSE(entry(Half)->getSelectStatus());
    catalogue.clearAllCustomOutfit();
}

TEST_F(Dressing, FavouritesWaitInAListOfTheirOwn)
{
    for (auto& [id, dress] : catalogue.dressMap) dress.isFavorite = false;
    enter(101);
    tapAndSettle("favorite_button");
    player.takePicture("room_no_favourites");
    EXPECT_TRUE(player.sees("Give your favourite clothes a heart, and they wait here."));
    tapAndSettle("back_block");
    open("dress");
    const auto tapHeart = [this](int itemId) {
        player.tap(entry(itemId)->findByName("favorite_btn"));
        player.wait(0.5);
    };
    const std::string before = worn();
    tapHeart(320007);
    // The heart lies on the entry, but a tap on it mustn't reach the entry beneath, or the dress
    // would go on.
    EXPECT_EQ(worn(), before);
    EXPECT_THAT(servers.game.snapshot().players.at(server.code).bookmarks, testing::ElementsAre(320007));
    tapAndSettle("favorite_button");
    player.takePicture("room_favourites");
    EXPECT_FALSE(player.sees("they wait here"));
    tapItem(320007);
    EXPECT_EQ(worn(Dress), 320007);
    tapHeart(320007);
    EXPECT_FALSE(catalogue.getDressById(320007)->isFavorite);

    // A list that is full leads to itself.
    for (auto& [id, dress] : catalogue.dressMap)
        if (id != 320008 && !ClothesSet::isPlaceholder(id)) dress.isFavorite = true;
    tapAndSettle("back_block");
    open("dress");
    menu->setFilterMap({{3, {"2"}}}); // stars
    settle();
    tapHeart(320008);
    player.takePicture("room_many_favourites");
    // The refused piece must not keep its heart. The question that comes up instead offers the way
    // to the favourites through its button.
    EXPECT_FALSE(catalogue.getDressById(320008)->isFavorite);
    tapAndSettle("button_002");
    player.waitUntil([this] { return menu->curScrollType() == RoomScrollType::Favorites; }, 2);
    EXPECT_EQ(menu->curScrollType(), RoomScrollType::Favorites);
    EXPECT_FALSE(menu->isOpenClothesFilter()) << "it would hide some of what she came for";
}

TEST_F(Dressing, UndoingPassesOverWhatIsPutOnFromFavourites)
{
    constexpr int Suggested = 360003; // by the boutique, for this level
    // The two flags decide what the list of favourites holds: one dress that she owns, and one
    // piece that the boutique merely suggests.
    for (auto& [id, dress] : catalogue.dressMap) dress.isFavorite = id == 320008 || id == Suggested;
    enter(203);
    const std::string bare = worn();
    open("dress");
    tapItem(320007);
    const auto press = [this](const char* button) {
        player.tap(button);
        player.step(2);
        return worn(Dress);
    };
    tapAndSettle("favorite_button");
    tapItem(320008);
    EXPECT_EQ(worn(Dress), 320008);
    // The steps so far are bare and 320007; 320008 came from the favourites and isn't among them.
    // Back therefore goes from 320007 to bare, and forward to 320007, never to 320008.
    press("prev_button");
    EXPECT_EQ(worn(), bare);
    EXPECT_EQ(press("next_button"), 320007);
    tapItem(320008);
    // Clearing is recorded even while a favourite is on. The press back then returns 320007, the
    // last recorded dress, and not the 320008 that was cleared away.
    press("clear_button");
    EXPECT_EQ(worn(), bare);
    EXPECT_EQ(press("prev_button"), 320007);

    tapItem(Suggested);
    player.wait(0.5);
    EXPECT_TRUE(player.find("item_detail")) << "only the drawers lend it";
    EXPECT_EQ(worn(DressType::Socks), 0);
}

TEST_F(Dressing, AFilterNarrowsTheLists)
{
    for (const int itemId : {320001, 320003, 320005}) catalogue.setItemCountById(itemId, 1);
    enter(101);
    open("dress");
    const auto press = [this](std::initializer_list<const char*> names) {
        for (const char* name : names) {
            player.tap(name);
            player.wait(0.5);
        }
    };
    const auto listed = [this] {
        std::vector<int> ids;
        for (const RoomScrollItem* found : menu->getCurViewRoomScrollLayer()->entries()) ids.push_back(found->itemId());
        return ids;
    };
    const std::vector<int> all = listed();
    // The three dresses added above and the two she has from the start, 320007 and 320008.
    EXPECT_EQ(all.size(), 5u);

    press({"search_button", "button_40145"});
    EXPECT_TRUE(player.sees("Choose up to four")) << "it stays open without a choice";
    press({"A1", "B1", "C1", "D1", "A2", "E1"});
    EXPECT_TRUE(player.sees("Four traits are enough."));
    // The four traits still hold while Blue is added from another tab. All conditions apply
    // together, no dress meets them, and the filter stays open with a message.
    press({"color_tab_layer", "Blue", "button_40145"});
    EXPECT_TRUE(player.sees("Nothing here is like that."));
    // After the first button Blue is chosen alone, and three of the five dresses pass.
    press({"button_40185", "Blue"});
    player.takePicture("room_filter");
    press({"button_40145"});
    player.takePicture("room_filtered");
    EXPECT_THAT(listed(), testing::UnorderedElementsAre(320003, 320005, 320008));
    EXPECT_EQ(player.read("search_label"), "Filtered");

    player.wait(0.5);
    tapAndSettle("back_block");
    player.tap("bag_icon");
    // The filter stays in force when she goes back, so a drawer without a match counts as empty
    // and doesn't open.
    EXPECT_TRUE(player.seesSoon("There is nothing to show here. Levels and the shop have more."));
    // While a filter is set this button takes it off. The dresses must then be listed in full and
    // in their former order.
    press({"search_button"});
    open("dress");
    EXPECT_EQ(listed(), all);
}

// --- with other tables than the sample game's ---

TEST_F(Dressing, BackgroundsAreSeenBeforeTheyAreBought)
{
    catalogue.setItemCountById(2000003, 1);
    catalogue.setItemCountById(ItemId::Gold, 100);
    enter(101);
    // Looks the node up anew on every call, so no pointer is kept across a change of background.
    const auto background = [this] { return player.find("dressup_bg"); };
    const Vec2 place = background()->position(), figure = room->getRoomModel()->position();
    const auto chosen = [this] { return room->roomBackground(); };
    tapAndSettle("bg_button");
    player.takePicture("backgrounds");
    EXPECT_THAT(player.texts(), testing::Contains("For sale"));
    EXPECT_TRUE(entry(2000001)->getSelectStatus());
    tapItem(2000003);
    // Ten steps catch the picture in the middle of the slide. After a further second the
    // background must rest exactly where the former one did.
    player.step(10);
    player.takePicture("background_slides");
    player.wait(1);
    EXPECT_EQ(chosen(), 2000003);
    EXPECT_FALSE(entry(2000001)->getSelectStatus());
    EXPECT_EQ(background()->position(), place);

    tapItem(2000002);
    player.wait(1);
    player.takePicture("background_for_sale");
    // 2000002 isn't hers: the tap shows it, but the room's own background remains 2000003 until
    // she pays.
    EXPECT_EQ(chosen(), 2000003);
    player.tap("background_button");
    player.wait(1);
    player.takePicture("background_too_dear");
    player.tap(Vec2{384, 1340});
    player.wait(1);
    player.tap("back_button");
    player.wait(1);
    // Trying out a background may move the figure. Leaving the view has to bring her back to the
    // very same spot.
    EXPECT_EQ(room->getRoomModel()->position(), figure);
    player.takePicture("background_left");

    catalogue.setItemCountById(ItemId::Gold, 5000);
    // Client and server each keep their own count of gold, so both get 5000. Raising one alone
    // would leave the purchase with two different balances.
    servers.game.change([this](outside::World& world) { world.players.at(server.code).items[ItemId::Gold] = 5000; });
    tapItem(2000002);
    player.wait(1);
    player.tap("background_button");
    EXPECT_TRUE(player.seesSoon("All yours. Enjoy!"));
    player.takePicture("background_bought");
    EXPECT_EQ(chosen(), 2000002);
    EXPECT_TRUE(entry(2000002)->getSelectStatus());
    // 3000 of the 5000 have been paid.
    EXPECT_EQ(catalogue.getItemCountById(ItemId::Gold), 2000);
    enter(101);
    EXPECT_EQ(chosen(), 2000002) << "the room keeps it";
}

class DressingElsewhere : public Dressing {
protected:
    // The paths go back first and the tables are released afterwards. In the other order a table
    // read in between would come from the test's folder again and stay loaded for later tests.
    ~DressingElsewhere() override
    {
        Files::get().setSearchPaths(formerPaths_);
        for (const auto release : releases_) release();
    }

    // Replaces a whole config table by the given rows. They are written to a folder that is
    // searched before the others, and the loaded table is released, so that its next use reads the
    // new file. Call it before enter(), and copy any rows of the old table that are still needed
    // first.
    template <class Row>
    void setTable(const std::vector<Row>& rows)
    {
        const std::string folder = Files::get().writablePath() + "elsewhere/";
        const auto table = writeConfigTable(rows);
        std::filesystem::create_directories(folder + "configXml");
        Files::get().writeBytes(table.data(), table.size(), folder + Row::table.file());
        Files::get().addSearchPath(folder, true);
        releases_.push_back(&Row::Release);
        Row::Release();
    }

private:
    // Taken when the fixture is built, before setTable() can add its folder.
    const std::vector<std::string> formerPaths_ = Files::get().searchPaths();
    std::vector<void (*)()> releases_;
};

TEST_F(DressingElsewhere, WhatTheBoutiqueSuggestsIsTriedOnWithItsPrice)
{
    std::vector<FashionshopTemplate> rows;
    // Each row is copied, so the change stays out of the loaded table. With ";101;" in all of them
    // the boutique offers its whole range in level 101.
    for (FashionshopTemplate row : FashionshopTemplate::all()) {
        row.levelshow = ";101;";
        rows.push_back(std::move(row));
    }
    setTable(rows);
    enter(101);
    open("dress");
    tapItem(320002);
    EXPECT_EQ(worn(Dress), 320002);
    player.tap(menu->getPriceLayerBuyBtn()->nodeInstance());
    player.wait(0.5);
    player.takePicture("room_price");
    EXPECT_TRUE(player.sees("2400"));
    tapItem(320007);
    // The price belongs to what she has on, not to what she has looked at: her own 320007 takes
    // the place of the offer and the sum goes.
    EXPECT_FALSE(player.sees("2400"));
    tapItem(320002);

    const int place = entry(320002)->itemIndex();
    catalogue.setItemCountById(ItemId::Gold, 5000);
    servers.game.change([this](outside::World& world) { world.players.at(server.code).items[ItemId::Gold] = 5000; });
    player.tap("submit_button");
    player.wait(1);
    player.takePicture("room_purchase");
    // The tap on submit leads to the purchase first. The level is sent only when nothing on her is
    // still unpaid.
    EXPECT_EQ(servers.journal.count("/stageclear"), 0) << "not before it is paid for";
    // The connection breaks after the purchase was sent, and the question about its fate fails as
    // well. The client can't know whether she has paid, and offers another try.
    servers.game.listener().addFault({.path = "/buy", .dropAfter = true});
    servers.game.listener().addFault({.path = "/gettransaction", .dropBefore = true});
    player.tap("button_40064");
    player.wait(5);
    player.takePicture("room_purchase_failed");
    servers.game.listener().clearFaults();
    player.tap("button_001");
    player.wait(3);
    player.takePicture("room_bought");
    EXPECT_EQ(catalogue.getItemCountById(320002), 1);
    // 5000 less 2400. Had the second try been booked as a new purchase, 200 would be left.
    EXPECT_EQ(catalogue.getItemCountById(ItemId::Gold), 2600) << "paid once";
    // Buying must not sort the piece to another place while she is looking at it.
    EXPECT_EQ(entry(320002)->itemIndex(), place);
}

TEST_F(DressingElsewhere, APieceBoughtFromASearchIsHersAtOnce)
{
    constexpr int Skirt = 340006;
    FashionshopTemplate offer = FashionshopTemplate::get(Skirt);
    offer.levelshow = ";103;";
    offer.price = 800;
    // One row is the whole table now: the skirt is the boutique's single offer.
    setTable(std::vector{offer});
    DataManager::getInstance()->saveTaskBestSet(101, 60000, "A", ClothesSet(""));
    // exchange() gives the skirt a new source and hands back the old one. The search reads the
    // sources when it builds its list, so the change is needed only until then.
    const auto formerAccess =
        std::exchange(catalogue.getDressById(Skirt)->accessMap, {{ItemBaseAccess::DressShop, {101}}});
    enter(103);
    player.tap(room->getRequirmentSearchBtn()->nodeInstance());
    settle();
    // Restored before the ASSERT below, which would leave the test at once and the catalogue
    // changed.
    catalogue.getDressById(Skirt)->accessMap = formerAccess;
    ASSERT_TRUE(entry(Skirt));
    // Among the locked pieces the skirt has to come first: none of them may have a smaller index.
    // Pieces that aren't locked may stand anywhere.
    for (RoomScrollItem* other : menu->getCurViewRoomScrollLayer()->entries())
        if (other->getLockStatus()) EXPECT_GE(other->itemIndex(), entry(Skirt)->itemIndex()) << other->itemId();

    tapItem(Skirt);
    player.tap(menu->getPriceLayerBuyBtn()->nodeInstance());
    player.wait(0.5);
    player.tap(menu->getPriceLayerConfirmBtn()->nodeInstance());
    player.wait(0.6);
    player.tap("button_002");
    ASSERT_TRUE(player.waitUntil([this] { return catalogue.getItemCountById(Skirt) == 1; }, 2));
    // The list isn't opened anew after the purchase, so the entry itself has to drop its lock and
    // its price.
    EXPECT_FALSE(entry(Skirt)->getLockStatus());
    EXPECT_FALSE(entry(Skirt)->isNeedBuy());
    player.wait(1); // the question has gone
    EXPECT_FALSE(player.sees("800"));
}

TEST_F(DressingElsewhere, AnOutfitIsWornInOneOfTwoWays)
{
    // This row gives outfit 1001 a second way, with the hair 310006 and the dress 320007. Without
    // a choice to make, as in SkinsOutfitsAndFormerLooks, a tap dresses her at once.
    setTable<OutfitsViewTemplate>({{.Key = "1001", .part1 = 310006, .part2 = 320007}});
    for (const int itemId : {310002, 320001, 390001, 360001, 380001, 460001, 310006})
        catalogue.changeItemCount(itemId, 1);
    enter(101);
    for (const auto& [button, hair] : {std::pair("special_icon_bg", 310006), std::pair("default_icon_bg", 310002)}) {
        tapAndSettle("outfit_button");
        tapItem(1001);
        // The tap has only raised the question. The menu stays with the outfits until one of the
        // two buttons is pressed, and then shows the pieces of the chosen way.
        EXPECT_EQ(menu->curScrollType(), RoomScrollType::Outfits);
        player.takePicture("room_two_ways");
        tapAndSettle(button);
        EXPECT_EQ(worn(Hair), hair);
        EXPECT_EQ(menu->curScrollType(), RoomScrollType::OutfitDetails);
        EXPECT_TRUE(entry(hair)->getSelectStatus());
    }
}

TEST_F(DressingElsewhere, ADressBringsItsPoseAndTakesItAway)
{
    constexpr int Waving = 324301;
    for (const int itemId : {Waving, 320001}) catalogue.changeItemCount(itemId, 1);
    enter(101);
    // Searches the figure and everything beneath it for a sprite of the pose. A lambda can't call
    // itself by name, so it gets itself as the first argument, and it states its result type
    // because the recursion needs it.
    const auto waves = [](const auto& self, const Node* node) -> bool {
        const auto* sprite = dynamic_cast<const QzSprite*>(node);
        return (sprite && sprite->getSpriteFileName().find("top/waving") != std::string::npos) ||
               std::ranges::any_of(node->children(), [&](const Ref<Node>& child) { return self(self, child); });
    };
    tapAndSettle("posture_button");
    // This drawer lists dresses that bring a pose. 320001 is hers too, but has none and must be
    // absent.
    EXPECT_FALSE(menu->getCurViewRoomScrollLayer()->getRoomItemByItemId(320001));
    tapItem(Waving);
    player.wait(1);
    player.takePicture("room_pose");
    EXPECT_TRUE(waves(waves, room->getRoomModel()));
    tapItem(Waving);
    player.wait(1);
    EXPECT_FALSE(waves(waves, room->getRoomModel()));
}

// --- screens ---

class DressingOnOtherScreens : public Dressing {
protected:
    using Dressing::Dressing;
    // The same checks for each screen: the fixed buttons, a card of the menu, and then an entry of
    // an opened list have to lie within the visible area.
    void expectEverythingInItsPlace(const std::string& screen)
    {
        enter(103);
        player.takePicture("room_" + screen);
        for (const char* name : {"submit_button", "back_button", "prev_button", "next_button", "dress_icon"})
            EXPECT_TRUE(isOnScreen(player.find(name))) << name;
        open("dress");
        player.takePicture("room_" + screen + "_list");
        EXPECT_TRUE(isOnScreen(entry(320007)));
    }
};

class DressingOnAPhone : public DressingOnOtherScreens {
protected:
    // As wide as the usual 768 x 1363 but 429 higher, so what hangs on the upper or lower edge
    // moves apart.
    DressingOnAPhone() : DressingOnOtherScreens({768, 1792}) {}
};
class DressingOnATablet : public DressingOnOtherScreens {
protected:
    // As high as usual but 254 wider, which tests what hangs on the sides.
    DressingOnATablet() : DressingOnOtherScreens({1022, 1363}) {}
};

TEST_F(DressingOnAPhone, EverythingHasItsPlace) { expectEverythingInItsPlace("phone"); }
TEST_F(DressingOnATablet, EverythingHasItsPlace) { expectEverythingInItsPlace("tablet"); }

TEST_F(Dressing, SuggestedClothesArePutOnAtOnce)
{
    enter(101);
    EXPECT_FALSE(player.find("suggestion_tips_button")) << "it opens after the first level";
    // A stored result for level 101 is what makes the button appear. The room looks for it while
    // opening, hence the second enter().
    DataManager::getInstance()->saveTaskBestSet(101, 60000, "A", ClothesSet(""));
    enter(101);
    player.takePicture("room_with_tips");
    player.tap("suggestion_tips_button");
    player.wait(0.6);
    player.takePicture("room_suggestions");
    // The tap below would prove nothing if she had the dress on already.
    ASSERT_NE(worn(Dress), 320007);
    const auto* command = commandAs<RoomCommand>(SceneManager::getInstance()->topSceneEntry()->command());
    EXPECT_EQ(command->clothesSet, room->getRoomModel()->outfit()) << "kept for whoever looks for a piece elsewhere";
    player.tap("wear_320007");
    EXPECT_TRUE(player.waitUntil([this] { return worn(Dress) == 320007; }, 3));
    player.takePicture("room_suggestion_worn");

    // Quickly, one after the other, while the wardrobe still slides.
    player.tap("wear_390001");
    // 0.2 seconds is less than the wardrobe needs to slide. The second request must wait its turn
    // or overtake, but neither may be lost: hat and shoes are both on in the end.
    player.wait(0.2);
    player.tap("wear_380001");
    player.wait(2);
    EXPECT_EQ(worn(Head), 390001);
    EXPECT_EQ(worn(Shoes), 380001);

    // Another dress takes its place; the button that would take off the first must leave that one alone.
    Events::get().dispatch("EVENT_WEAR_CLOTH", 320008);
    ASSERT_TRUE(player.waitUntil([this] { return worn(Dress) == 320008; }, 3));
    settle();
    player.tap("take_off_320007");
    player.wait(2);
    EXPECT_EQ(worn(Dress), 320008);

    player.tap("wear_320007");
    player.wait(2);
    // Again the dress changes without its button. Taking off the hat afterwards has to bring all
    // buttons up to date, so that 320007 can be put on again and not taken off.
    Events::get().dispatch("EVENT_WEAR_CLOTH", 320008);
    player.wait(2);
    player.tap("take_off_390001");
    player.wait(2);
    EXPECT_TRUE(player.find("wear_320007")) << "each change shows what she wears by now";
}
