/*
 * Plays contests through to their results on a simulated device with a local server, and checks
 * what the result letter, the ranking lists and the world ranking show. Most tests begin with
 * takePart or arrive, move the clock or the scene on, tap nodes by name, and then compare the
 * screen with the client's own data and with the number of requests sent. The same ranking data
 * serves the world pages and the result scene, so several checks are about when it is fetched and
 * when it is reused. The last suite repeats the journey on other screen sizes.
 */
#include "Classes/common/dialogs/ShareLayer.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/LookPiecesList.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/graphics/View.h"
#include "engine/text/Label.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/results/ContestResult.h"
#include "events/contests/results/RankingRows.h"
#include "mail/MailManager.h"
#include "outside/LocalServers.h"
#include "outside/server/friends/Friends.h"
#include "tests/contests/Contests.h"

Vec2 onThePage() { return {384, View::get().visibleSize().height - 313}; }

class Results : public Contests {
protected:
    using Contests::Contests;

    // The letter must already be in the mailbox, because the result is dereferenced at once. A
    // mail of another type makes the cast throw std::bad_cast.
    static ContestMail& letterOf(int contestId)
    {
        return dynamic_cast<ContestMail&>(*MailManager::getInstance()->getMail(contestId, MailBase::Contest));
    }
    // Works the score out from the votes, para and unworn kept in the letter, so expectations
    // follow the actual outcome instead of a fixed number.
    static float scoreIn(int contestId)
    {
        const ContestMail& letter = letterOf(contestId);
        return ContestHelper::getContestPlayerScore(letter.vote, letter.para, letter.unworn);
    }
    // Looks the list up on each call and takes the first child at that moment. Call it again after
    // changing tabs instead of keeping the reference.
    ContestResultScroll& ranking()
    {
        return dynamic_cast<ContestResultScroll&>(*player.find("game_scroll_rect")->children().front());
    }
    // From the card of something that she has got meanwhile.
    void shareAnItem()
    {
        constexpr int Gown = 322202;
        PBase::getInstance()->showItemDetail(Gown, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::Purchase,
                                             ButtonType::Share);
        player.wait(1);
        tap("share_button", 2);
        ShareLayer* page = PBase::getInstance()->getShareLayer();
        ASSERT_TRUE(page && page->isVisible());
        player.tap(Vec2{384, View::get().visibleSize().height - 200});
        EXPECT_TRUE(player.waitUntil([&] { return !page->isVisible(); }));
        closePopups();
    }
    // A good outfit at sunset and a thoughtless one among the lanterns; then both contests are over.
    void takePart()
    {
        arrive();
        enterDirectly(Sunset, {Braids, Blouse, Skirt, RosyShoes, StrawHat, Basket});
        enterDirectly(Lanterns, {330003, 340003, Braids, RosyShoes, StrawHat, Basket});
        passTime(4 * Day);
        player.wait(1);
        closePopups();
    }
    void openLetter(int contestId)
    {
        tap("mail_button", 1.2);
        tap("competition_tab");
        Node* list = player.find("competition_scroll_rect")->children().back();
        // Rows are told apart by their title alone. If none matches, nothing is tapped and the
        // check for the result scene below fails.
        for (LazyRow* row : dynamic_cast<LazyRowList&>(*list).rows<LazyRow>()) {
            const auto* title = row->parts().find<Node>("competition_entry_title_label")->userObjectAs<Label>();
            if (title->text() != ContestHelper::getContestName(contestId)) continue;
            player.tap(row);
            break;
        }
        ASSERT_TRUE(reaches(GameNumber::ContestResult));
        ASSERT_EQ(player.read("contest_title_label"), ContestHelper::getContestName(contestId));
    }
};

// Opens Sunset and lets it play, skips through Lanterns, then opens Sunset again to see that
// nothing is paid twice. The trophies counted before the first letter are the base for the later
// sums.
TEST_F(Results, SheWatchesOneSkipsAnotherAndLooksAtTheRankings)
{
    takePart();
    constexpr int Friend = 200020;
    // Befriended on the server before the letter is opened, so that the friends list has two rows:
    // this friend and the player herself.
    servers.game.change(
        [&](outside::World& world) { outside::befriend(world.players.at(code), world.players.at(Friend), now()); });
    const int trophies = count(ItemId::Trophies);
    openLetter(Sunset);
    player.wait(2);
    EXPECT_TRUE(player.find("vote_results"));
    EXPECT_FALSE(player.find("total_title_layer"));
    // After two seconds the votes are still being shown and the reward has not been claimed. The
    // item dialog awaited next comes only after that.
    EXPECT_EQ(sent("/comrcvreward"), 0u);
    ASSERT_TRUE(player.waitFor("item_detail"));
    closePopups();
    ASSERT_GE(scoreIn(Sunset), 5);
    // The three parts make 50. The check after the Lanterns letter expects the same 50, so the
    // poor result must add nothing.
    EXPECT_EQ(count(ItemId::Trophies), trophies + 10 + 15 + 25);
    EXPECT_EQ(player.read("total_score_label"), '+' + heartsText(scoreIn(Sunset)));
    player.takePicture("contest-result");

    tap("friends_tab_layer");
    ASSERT_EQ(ranking().getItemCount(), 2);
    tap("high_rank_tab_layer");
    const ContestData::Ranking& best = known().getContestResultRankData().at(Sunset);
    EXPECT_TRUE(std::ranges::is_sorted(best, std::greater{}, &RankEntity::score));
    // The ranking holds pointers, and the projection reaches through them to the player code. The
    // iterator is needed again below to pick a row that is not hers.
    const auto own = std::ranges::find(best, code, &RankEntity::playerCode);
    ASSERT_NE(own, best.end());
    EXPECT_EQ(heartsText((*own)->score), heartsText(scoreIn(Sunset)));
    EXPECT_TRUE(player.find("player_self_selected"));
    player.takePicture("contest-ranking");

    // Row 0 or row 1 is tapped next, so the list goes back to its top first.
    ranking().scrollToRow(0);
    player.step();
    // The comparison serves as an index: 0, the best entry, unless that is her own, and then 1.
    const int other = own == best.begin();
    player.tap(ranking().getItemByIndex(other));
    EXPECT_TRUE(player.sees(best[other]->getViewName()));
    EXPECT_FALSE(player.find("player_self_selected"));
    tap("player_look");
    const auto& pieces = dynamic_cast<LookPiecesList&>(*player.find("scroll_rect_layer")->children().front()).entries();
    // The equal count together with the membership test below ties the displayed pieces to that
    // entrant's outfit, not to the player's.
    EXPECT_EQ(pieces.size(), best[other]->contestClothesSet.clothesMap().size());
    for (const RoomScrollItem* piece : pieces)
        EXPECT_TRUE(best[other]->contestClothesSet.isItemInClothesSetByItemId(piece->itemId()));
    player.takePicture("contest-look");
    tap("result_tab_layer"); // only closes the list
    EXPECT_TRUE(player.find("ranking_info_layer"));
    go("lookbook_btn", GameNumber::LookBookOther);

    backToMap();
    openLetter(Lanterns);
    // Tapped right after opening, this cuts the show short. The letter must still count as
    // received, although there is no reward to display.
    tap("content_layer");
    EXPECT_LT(scoreIn(Lanterns), 4);
    EXPECT_TRUE(player.find("reward_null_layer"));
    EXPECT_TRUE(letterOf(Lanterns).received);
    EXPECT_EQ(count(ItemId::Trophies), trophies + 50);
    player.takePicture("contest-result-poor");

    expectBooksStayBalanced();
    openLetter(Sunset);
    EXPECT_TRUE(player.find("reward_title_layer"));
    // Long enough for a show to run through and claim, if the reopened letter did so. The two
    // requests are the earlier ones, one for each contest.
    player.wait(8);
    EXPECT_EQ(sent("/comrcvreward"), 2u);
    tap("high_rank_tab_layer");
    shareAnItem();
    EXPECT_TRUE(player.find("ranking_info_layer")) << "the view stays where it was";
    tap("result_tab_layer");
    tap("common_share", 1.5);
    EXPECT_TRUE(PBase::getInstance()->getShareLayer());
}

// Without the letter the friends tab only gives a message. Once the letter is back, the same tab
// must list her, so the earlier empty answer may not stick.
TEST_F(Results, SheIsAmongHerFriendsAlsoWhenSheLookedBeforeHerLetterCame)
{
    takePart();
    // Taken before the deletion and held across it, so that the very same letter can be put back
    // later.
    const Ref<ContestMail> letter = &letterOf(Sunset);
    MailManager::getInstance()->deleteMail(Sunset, MailBase::Contest);
    open(GameNumber::ContestResult, ContestIdCommand::create(Sunset, ContestResult::FromRanking));
    tap("friends_tab_layer");
    EXPECT_TRUE(says("1766"));
    backToMap();
    MailManager::getInstance()->insertMail(letter);
    openLetter(Sunset);
    tap("content_layer", 3);
    closePopups();
    tap("friends_tab_layer");
    // No friend was added in this test, so the single row has to be her own.
    ASSERT_EQ(ranking().getItemCount(), 1);
    EXPECT_EQ(ranking().getItemByIndex(0)->entry().playerCode, code);
}

// The first way claims by opening the letter. The second only returns to the map and taps the mail
// button, so the reward has to arrive without the letter being opened again. It is worth 50
// trophies once, not 100.
TEST_F(Results, ARewardWhoseReplyWasLostComesAtHerNextVisit)
{
    takePart();
    const int trophies = count(ItemId::Trophies);
    const auto claim = [this] {
        openLetter(Sunset);
        tap("content_layer");
    };
    expectCountsOnce("/comrcvreward", claim, [this] {
        backToMap();
        tap("mail_button");
    });
    EXPECT_TRUE(player.find("item_detail"));
    EXPECT_EQ(count(ItemId::Trophies), trophies + 50);
}

TEST_F(Results, OnHerFirstDaySheOpensTheWorldRankingAndResultsFromAPageAndARow)
{
    arrive();
    toPortal();
    go("rank_layer", GameNumber::ContestRank);
    player.wait(4);
    // Three requests fill the three pages. The count is still three after a page has been tapped,
    // so the result scene uses the rankings already loaded.
    EXPECT_EQ(sent("/comgettops"), 3u);
    EXPECT_FALSE(says("1905", 0));
    EXPECT_TRUE(player.sees("PICNIC IN THE MEADOW"));
    EXPECT_TRUE(player.sees("Closed on January 7th"));
    for (const std::string page : {"1", "2", "3"}) {
        player.takePicture("contest-world-" + page);
        if (page != "3") tap("next_button");
    }
    EXPECT_FALSE(player.find("next_button"));
    // The last page has no next button. Finding one again after nine idle seconds means that
    // another page has come up.
    player.wait(9);
    EXPECT_TRUE(player.find("next_button")) << "the pages turn by themselves";

    player.tap(onThePage());
    ASSERT_TRUE(reaches(GameNumber::ContestResult));
    // She has only just arrived and entered nothing, so there is neither a result of her own nor a
    // row for herself.
    EXPECT_FALSE(player.find("result_tab_layer") || player.find("ranking_player_self_layer"));
    EXPECT_EQ(sent("/comgettops"), 3u);
    EXPECT_GT(ranking().getItemCount(), 50);
    player.takePicture("contest-ranking-visitor");
    // The second visit to the tab must repeat the message without another request, as the count of
    // one after the loop shows.
    for (int i = 0; i < 2; ++i) {
        tap("friends_tab_layer");
        EXPECT_TRUE(says("1766"));
        player.wait(3);
    }
    EXPECT_EQ(sent("/comgetfinfos"), 1u);

    ranking().scrollToRow(3);
    player.tap(ranking().getItemByIndex(3));
    shareAnItem();
    EXPECT_TRUE(player.find("ranking_info_layer") && player.find("player_look"));

    go("back_button", GameNumber::ContestRank);
    // Only the next request is refused. The first tap on the older contest therefore reports the
    // failure and leaves the screen uncovered, and the second tap opens it.
    refuseNext("/comgettops", 9);
    bringIntoView("contest_31004");
    tap("contest_31004");
    EXPECT_TRUE(player.sees("Get World Rank Data Faill."));
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    go("contest_31004", GameNumber::ContestResult);
    EXPECT_EQ(player.read("contest_title_label"), "A Walk by Lamplight");
}

// Each half refuses a single request. On the world page a tap gives a message instead of opening a
// ranking, and in the result scene the list stays empty until the tab is tapped and asks again.
TEST_F(Results, AFailedRankingIsAskedForAgain)
{
    arrive();
    refuseNext("/comgettops", 9);
    open(GameNumber::ContestRank);
    player.wait(2);
    player.tap(onThePage());
    EXPECT_TRUE(player.sees("The request has been sent.Please try again later."));
    EXPECT_TRUE(says("1905"));

    refuseNext("/comgettops", 9);
    open(GameNumber::ContestResult, ContestIdCommand::create(LastClosed, ContestResult::FromRanking));
    player.wait(0.5);
    EXPECT_FALSE(PBase::getInstance()->isCovered() || player.find("player_look"));
    EXPECT_EQ(ranking().getItemCount(), 0);
    tap("high_rank_tab_layer");
    EXPECT_GT(ranking().getItemCount(), 50);
}

TEST_F(Results, APageIsDrawnWhenItsClothesHaveCome)
{
    arrive();
    loseClothesPackage();
    ClothesSet outfit = ClothesSet::getDefaultSet();
    outfit.setItem(DressType{39}, HatOfPackage);
    // The check collects the files the outfit lacks, so an empty list means that the hat can be
    // drawn.
    const auto isOnDevice = [&] {
        std::vector<std::string> missing;
        RoomModel::checkItemMissRes(outfit, HatOfPackage, missing);
        return missing.empty();
    };
    ASSERT_FALSE(isOnDevice());
    const auto entry = std::make_shared<RankEntity>(RankEntity{.nick = "Ada", .contestClothesSet = outfit, .rank = 1});
    // Each finished contest gets a prepared ranking whose outfits need the lost package, so
    // whichever page comes up first depends on it.
    for (const int contest : known().contestLists[ContestType::Finished])
        known().setContestResultRankData(contest, {entry, entry});

    PBase::getInstance()->openScene(GameNumber::ContestRank);
    // The order matters: the name is awaited first, and at that moment the clothes must already be
    // there.
    ASSERT_TRUE(player.seesSoon("Ada"));
    EXPECT_TRUE(isOnDevice());
}

// Builds a list by hand because the ranks 3 and 4 lie on either side of the medal limit: rank 3
// shows the medal node, rank 4 does not.
TEST_F(Results, AShortRankingShowsMedalsAndNumbersAndIsFilledAnew)
{
    arrive();
    PBase* scene = open(GameNumber::ContestResult, ContestIdCommand::create(LastClosed, ContestResult::FromRanking));
    const auto entry = [](int rank) {
        return std::make_shared<RankEntity>(RankEntity{.nick = "Ada", .score = 4.5f, .level = 7, .rank = rank});
    };
    auto* list = engine::create<RankScroll>(ContestData::Ranking{entry(3), entry(4)}, Rect(0, 0, 376, 400),
                                            scene->need<QzLayer>("ranking_player_layer"));
    scene->addChild(list, 100);
    EXPECT_TRUE(list->getRankEntityByIndex(0)->parts().find<Node>("ranking_player_rank123")->isVisible());
    EXPECT_FALSE(list->getRankEntityByIndex(1)->parts().find<Node>("ranking_player_rank123")->isVisible());
    EXPECT_TRUE(player.sees("Lv.7 Ada") && player.sees("4.50"));
    // Filling again must replace the rows, not add to them. Two rows carried this text before, and
    // exactly one may remain.
    list->initByRankEntitys({entry(1)});
    EXPECT_FALSE(list->getRankEntityByIndex(1));
    EXPECT_EQ(std::ranges::count(player.texts(), "Lv.7 Ada"), 1);
}

// Pictures fail on buttons that are out of reach.
class OtherScreens : public Results, public testing::WithParamInterface<engine::Size> {
protected:
    OtherScreens() : Results(GetParam()) {}
    // The width picks the prefix, 540 giving "tall-" and 900 giving "tablet-", so the two runs
    // don't write to the same picture names.
    void look(const std::string& name)
    {
        player.wait(2);
        player.takePicture("contest-" + std::string(GetParam().width > 768 ? "tablet-" : "tall-") + name);
    }
};

// Takes part first, so that the ranking opened near the end has the result tab, which a visitor's
// view lacks.
TEST_P(OtherScreens, EverySceneFits)
{
    takePart();
    toList();
    look("list");
    go("contest_31015", GameNumber::ContestSummary);
    look("summary");
    go("button_10010", GameNumber::ContestRoom);
    look("room");
    backToMap();
    toBooth();
    look("vote");
    go("back_button", GameNumber::ContestPortal);
    go("rank_layer", GameNumber::ContestRank);
    look("world");
    go("contest_31011", GameNumber::ContestResult);
    look("ranking");
    // Eight seconds let the result play to its end. The reward dialogs are then closed, as they
    // would cover the picture.
    tap("result_tab_layer", 8);
    closePopups();
    look("result");
}

INSTANTIATE_TEST_SUITE_P(, OtherScreens, testing::Values(engine::Size{540, 1200}, engine::Size{900, 1200}));
