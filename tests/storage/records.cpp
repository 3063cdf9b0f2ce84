/*
 * Drives the store of local records through the Device fixture, after short checks of ClothesSet
 * and Scorer on their own. Getters hand out values by reference and report a code: 0 for success,
 * -4 for no such row, -1 for a failure, -5 for a count that would fall too low. Variables often
 * start at odd values, which shows whether a getter wrote to them or left them alone. logIn picks
 * the player whose records are meant, restart parts lasting data from the rest, and tamper runs
 * SQL past the store to set up failures or to look at a table.
 */
#include "Classes/game/friend/GameFriend.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/DressType.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "engine/core/Events.h"
#include "engine/data/Value.h"
#include "tests/storage/Device.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/ServerTime.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

const ClothesSet outfit("skin:2;31:310002;32:320005;");

TEST(ClothesSet, remembersInWhichOrderItWasPutOn)
{
    ClothesSet set;
    // The dress is changed after the hair went on, so it moves behind it: 320001, 310002, 320005
    // leaves the hair first and the new dress second. The piece for slot None is dropped.
    set.setItem(DressType::Dress, 320001);
    set.setItem(DressType::Hair, 310002);
    set.setItem(DressType::Dress, 320005);
    set.setItem(DressType::None, 5);
    EXPECT_THAT(set.itemIds(), ElementsAre(310002, 320005));
    set.removeItem(DressType::Hair);
    EXPECT_THAT(set.itemIds(), ElementsAre(320005));
    EXPECT_EQ(set.getItem(DressType::Hair), 0);
}

TEST(Scorer, comparesRanks)
{
    EXPECT_TRUE(Scorer::rankNoLessThan(ScoreRank::S, ScoreRank::C));
    EXPECT_FALSE(Scorer::rankNoLessThan(ScoreRank::F, ScoreRank::C));
    // As a threshold None isn't the lowest rank: even B doesn't meet it.
    EXPECT_FALSE(Scorer::rankNoLessThan(ScoreRank::B, ScoreRank::None));
    // The two parsers differ: this one takes a small s for no rank, the other reads it as S.
    EXPECT_EQ(Scorer::stringToRank("s"), ScoreRank::None);
    EXPECT_EQ(stringToScoreRank("s"), ScoreRank::S);
}

TEST_F(Device, answersWithItsDefaultsUntilSomethingIsStored)
{
    logIn(5);
    // The 7 is no default, so 2000001 and -1 below were written by the getters. With nothing
    // stored they still report 0, not -4.
    int value = 7;
    EXPECT_EQ(data().getRoomBackground(value), 0);
    EXPECT_EQ(value, 2000001);
    EXPECT_EQ(data().getLastNormalTaskEntered(value), 0);
    EXPECT_EQ(value, -1);
    EXPECT_TRUE(data().isOpenGreetLayer());
    EXPECT_TRUE(data().isShowChapterRightMenu());
    EXPECT_FALSE(data().isPopuped(3, 4));

    data().setIsOpenGreetLayer(false);
    // The chapter read back below follows from the level: 1203 / 100 = 12.
    data().setLastTaskEntered(1203);
    data().savePopupState(3, 4);
    data().setLocalTabelValueForKey("ShowEnterGameDialog", 1'700'000'000);
    EXPECT_FALSE(data().isOpenGreetLayer());
    EXPECT_EQ(data().getLastChapterEntered(), 12);
    EXPECT_TRUE(data().isPopuped(3, 4));
    EXPECT_FALSE(data().isPopuped(4, 3));
    EXPECT_EQ(data().getLocalTabelValueForKey("ShowEnterGameDialog").asInt(), 1'700'000'000);
}

TEST_F(Device, remembersThePlayerUntilTheNextLaunchAndTheDeviceForGood)
{
    logIn(5);
    std::string text = "before";
    int count = 7;
    bool validated = true;
    EXPECT_EQ(data().getDefaultSkinColor(), 1);
    EXPECT_EQ(data().getNickname(text), -4);
    EXPECT_EQ(text, "before");
    // The apostrophe would end an SQL literal early if it were pasted in as it is. An unknown
    // address isn't an error: the call succeeds and writes false over the true.
    EXPECT_EQ(data().isEmailAccountValidated("d'arcy@example.org", validated), 0);
    EXPECT_FALSE(validated);
    EXPECT_EQ(data().getQueenRoomGuideFlag(), -4);
    data().getResVersion(text);
    EXPECT_EQ(text, "10000");

    data().setDefaultSkinColor(3);
    data().setNickname("D'Arcy");
    data().setUserClothesSet(outfit);
    for (int i = 0; i < 2; ++i) data().increaseNicknameEditCount();
    data().setEmailAccountValidated("d'arcy@example.org");
    data().setQueenRoomGuideFlag();
    data().setResVersion("10001");
    ClothesSet stored;
    EXPECT_EQ(data().getDefaultSkinColor(), 3);
    EXPECT_EQ(data().getNickname(text), 0);
    EXPECT_EQ(text, "D'Arcy");
    EXPECT_EQ(data().getUserClothesSet(stored), 0);
    EXPECT_EQ(stored.print(), outfit.print());
    EXPECT_EQ(data().getNicknameEditCount(count), 0);
    EXPECT_EQ(count, 2);

    // From here the two lifetimes part. The nickname answers -4 again, while the validated
    // address, the guide flag and the version come back.
    restart();
    EXPECT_EQ(data().getNickname(text), -4);
    EXPECT_EQ(data().isEmailAccountValidated("d'arcy@example.org", validated), 0);
    EXPECT_TRUE(validated);
    EXPECT_EQ(data().getQueenRoomGuideFlag(), 0);
    data().getResVersion(text);
    EXPECT_EQ(text, "10001");
}

TEST_F(Device, refusesToCountBelowTheMinimum)
{
    logIn(5);
    int times = 0;
    // The count starts at 0, so a step of -1 is refused and leaves it there. Two steps up then
    // give 2; had the refused one been kept, they would give 1.
    EXPECT_EQ(data().increaseVoteContestTimes(-1), -5);
    EXPECT_EQ(data().increaseVoteContestTimes(1), 0);
    EXPECT_EQ(data().increaseVoteContestTimes(1), 0);
    EXPECT_EQ(data().getVoteContestTimes(times), 0);
    EXPECT_EQ(times, 2);
}

TEST_F(Device, splitsWhatIsStoredOfTheMakersAccount)
{
    std::string id = "before", password = "before";
    int activation = 5;
    // With no account stored, password and activation are reset but id keeps its old text, so a
    // caller has to go by the code and not by id.
    EXPECT_EQ(data().getOrvelAccountInfo(id, password, activation), -4);
    EXPECT_EQ(id, "before");
    EXPECT_EQ(password, "");
    EXPECT_EQ(activation, 0);

    logIn(5);
    // The first case has a semicolon and a quote inside the password, so the text can't be cut at
    // the first semicolon. Without the act part the activation is 0, and without the pw prefix the
    // whole text is the password.
    struct {
        const char *info, *password;
        int activation;
    } const cases[] = {
        {"pw:se;cr'et;act:1", "se;cr'et", 1},
        {"pw:secret", "secret", 0},
        {"secret", "secret", 0},
        {"", "", 0},
    };
    for (const auto& [info, expected, act] : cases) {
        data().insertFormalUserAccountInfo(1, "ann@example.com", info);
        EXPECT_EQ(data().getOrvelAccountInfo(id, password, activation), 0);
        EXPECT_EQ(id, "ann@example.com");
        EXPECT_EQ(password, expected);
        EXPECT_EQ(activation, act);
    }
}

TEST_F(Device, linksAccountsToTheStoredAppCode)
{
    std::string id, info;
    // Leaves accounts 51 and 52 for player 5, 61 and 62 for player 6. Player 6 logged in last, so
    // the calls after the loop work on 61 and 62.
    for (int user : {5, 6}) {
        logIn(user);
        for (int type : {1, 2}) data().insertFormalUserAccountInfo(type, std::to_string(user * 10 + type), "info");
    }
    data().clearFormalUserAccountInfo(2);
    EXPECT_EQ(data().getFormalUserAccountInfo(2, id, info), -4);
    EXPECT_EQ(data().getFormalUserAccountInfo(1, id, info), 0);
    EXPECT_EQ(id, "61");

    // Takes away the login together with the accounts linked to it. Player 6 finds none after
    // logging in again; those of player 5 stay.
    EXPECT_EQ(data().removeFormalUserLoginInfo(), 0);
    int code = 0;
    EXPECT_EQ(data().getFormalAppCode(code), -4);
    logIn(6);
    EXPECT_EQ(data().getFormalUserAccountInfo(1, id, info), -4);
    logIn(5);
    EXPECT_EQ(data().getFormalUserAccountInfo(1, id, info), 0);
}

TEST_F(Device, removesTheLoginWholeOrNotAtAll)
{
    logIn(5);
    data().insertFormalUserAccountInfo(1, "ann", "");
    // Makes the delete from the login table fail, so that the removal breaks off. The account must
    // still be there afterwards.
    tamper("CREATE TRIGGER refuse BEFORE DELETE ON formal_login_info_table BEGIN SELECT RAISE(ABORT, 'no'); END;");

    EXPECT_EQ(data().removeFormalUserLoginInfo(), -1);
    std::string id, info;
    EXPECT_EQ(data().getFormalUserAccountInfo(1, id, info), 0);
    // SQLite refuses BEGIN inside a running transaction, so the 0 shows that the failed removal
    // ended its own.
    EXPECT_EQ(data().beginLocalTransaction(), 0); // none was left open
}

TEST_F(Device, knowsTheBestResults)
{
    // Scores are twice the level, which ties each to its row. Scope 1 takes in 101 to 104, scope 2
    // takes in 10101 and 10102, and 200001 counts in the total alone.
    const std::pair<int, const char*> results[] = {{101, "S"},   {102, "A"},   {103, "F"},   {104, "C"},
                                                   {10101, "S"}, {10102, "B"}, {200001, "A"}};
    for (const auto& [level, rank] : results) EXPECT_EQ(data().saveTaskBestSet(level, level * 2, rank, outfit), 0);

    int score = 0;
    std::string rank;
    ClothesSet worn;
    EXPECT_EQ(data().getTaskBestScoreAndRank(102, score, rank), 0);
    EXPECT_EQ(score, 204);
    EXPECT_EQ(rank, "A");
    EXPECT_EQ(data().getTaskBestSet(102, worn), 0);
    EXPECT_EQ(worn.print(), outfit.print());
    EXPECT_EQ(data().getTaskBestScoreAndRank(105, score, rank), -4);
    EXPECT_EQ(score, 204);

    const auto finished = [](int scope) {
        int count = -1;
        data().getTotalTaskFinished(scope, count);
        return count;
    };
    const auto ranked = [](int scope, const char* least) {
        int count = -1;
        data().getTotalTaskFinishedWithRankNoLessThan(scope, least, count);
        return count;
    };
    // Rank F isn't finished, so 103 drops out: 101, 102 and 104 make 3, 10101 and 10102 make 2,
    // and 200001 brings the total to 6.
    EXPECT_THAT((std::vector{finished(0), finished(1), finished(2)}), ElementsAre(6, 3, 2));
    EXPECT_THAT((std::vector{ranked(0, "A"), ranked(1, "A"), ranked(1, "S"), ranked(2, "A")}), ElementsAre(4, 2, 1, 1));
    // B isn't taken as a least rank; what comes back is the -1 that the helper starts with.
    EXPECT_EQ(ranked(0, "B"), -1);
}

TEST_F(Device, followsAPlayerThroughAChapter)
{
    // Lets the chapter helpers read from the same store that the test fills. Any code but 0
    // becomes nullopt, so a level without a result isn't mistaken for one with score 0.
    struct Answers : GameQuestions {
        std::optional<LevelResult> bestResult(int level) const override
        {
            int score = 0;
            std::string rank;
            if (data().getTaskBestScoreAndRank(level, score, rank) != 0) return std::nullopt;
            return LevelResult{score, Scorer::stringToRank(rank)};
        }
    } answers;
    GameQuestions::answerWith(&answers);
    ConfigWorld world;
    world.set<ChapterTemplate>({{.Key = "1", .FirstSubline = 5, .SublineNum = 3}});

    EXPECT_EQ(ChapterConfigHelper::getChapterProgress(1), 0);
    EXPECT_EQ(ChapterConfigHelper::getChapterSideProgress(1), -1);
    const std::pair<int, const char*> results[] = {{101, "S"}, {102, "A"}, {103, "A"}, {105, "F"}, {106, "F"}};
    for (const auto& [level, rank] : results) data().saveTaskBestSet(level, 100, rank, outfit);
    // Progress is the number of the last level within the chapter: 103 gives 3. Side levels begin
    // at 5 here, and 106 gives 6 although its rank is F.
    EXPECT_EQ(ChapterConfigHelper::getChapterProgress(1), 3);
    EXPECT_EQ(ChapterConfigHelper::getChapterSideProgress(1), 6);
    EXPECT_EQ(ChapterConfigHelper::getChapterTaskTotalStar(1), 8);
    EXPECT_EQ(ChapterConfigHelper::getChapterTaskCountWithRankNoLessThan(1, ScoreRank::A), 3);
    int count = 0;
    // Unlike getTotalTaskFinished, this count takes in rank F, so 105 and 106 make 2.
    EXPECT_EQ(data().getTotalSideTaskFinished(1, count), 0);
    EXPECT_EQ(count, 2);
    // The questions hold a pointer to the local answers, so it is taken back before that object
    // goes. Failing expectations don't end the test, so this line is still reached.
    GameQuestions::answerWith(nullptr);
}

TEST_F(Device, listsTheRewardsOfAChapterUntilTheyAreClaimed)
{
    std::vector<int> levels;
    // 101 is given twice but listed once. 205 belongs to chapter 2 and 103 is removed next, which
    // leaves 101. A chapter with nothing to claim answers -4.
    EXPECT_EQ(data().bulkInsertOnetimeRewardReadyTask({101, 205, 103, 101}), 0);
    EXPECT_EQ(data().removeOnetimeRewardReadyTask(103), 0);
    EXPECT_EQ(data().getOnetimeRewardReadyTaskListInChapter(1, levels), 0);
    EXPECT_THAT(levels, ElementsAre(101));
    EXPECT_EQ(data().getOnetimeRewardReadyTaskListInChapter(3, levels), -4);
}

TEST_F(Device, numbersClothesInTheOrderOfTheirArrival)
{
    logIn(5);
    // A piece gets its number on first arrival and keeps it: the third call repeats 1 instead of
    // giving 3. The answer 0 means that it has none.
    EXPECT_EQ(data().setItemDBIndex(320001), 1);
    EXPECT_EQ(data().setItemDBIndex(310001), 2);
    EXPECT_EQ(data().setItemDBIndex(320001), 1);
    EXPECT_EQ(data().getItemDBIndex(330001), 0);

    data().setIsNewTagItem(310001, true);
    data().setIsNewTagItem(320001, true);
    data().setIsNewTagItem(320001, false);
    restart();
    EXPECT_EQ(data().getItemDBIndex(310001), 2);
    EXPECT_TRUE(data().isNewTagItem(310001));
    EXPECT_FALSE(data().isNewTagItem(320001));
}

TEST_F(Device, givesNoNumberWhenItCannotReadTheOldOnes)
{
    logIn(5);
    data().setItemDBIndex(320001);
    // With the table out of reach the numbers in use can't be read. Starting over at 1 would give
    // 320002 the number of 320001, so the call answers 0 and stores nothing.
    tamper("ALTER TABLE index_table_5 RENAME TO away;");
    EXPECT_EQ(data().setItemDBIndex(320002), 0);
    tamper("ALTER TABLE away RENAME TO index_table_5;");
    EXPECT_EQ(data().getItemDBIndex(320002), 0);
    EXPECT_EQ(data().getItemDBIndex(320001), 1);
}

TEST_F(Device, countsItemsUpToTheirLimits)
{
    ConfigWorld world;
    world.set<ItemTemplate>({{.Key = "10001"}, {.Key = "30002"}, {.Key = "320001", .limit = 1}});
    logIn(5);
    std::vector<int> updated;
    // The listener writes to updated by reference, so it has to be removed before that vector
    // goes.
    const auto* listener =
        engine::Events::get().on("99TopItemUpdate", [&](engine::Event& event) { updated.push_back(event.valueOr(0)); });

    EXPECT_EQ(data().changeGold(50), 0);
    // 50 - 60 would fall below 0, so the change is refused whole: the count stays at 50 and no
    // second event goes out.
    EXPECT_EQ(data().changeGold(-60), -5);
    EXPECT_EQ(data().getItemCount(10001), 50);
    EXPECT_THAT(updated, ElementsAre(10001));
    // Three are added to a piece with limit 1. The count is cut to 1 and the call still succeeds.
    EXPECT_EQ(data().changeItemCount(320001, 3), 0);
    EXPECT_EQ(data().getItemCount(320001), 1);
    EXPECT_TRUE(data().isNewTagItem(320001));
    EXPECT_EQ(data().setMaxStamina(40), 0);
    EXPECT_THAT(updated, ElementsAre(10001, 30002, 30001)) << "stamina is shown with its maximum";

    engine::Events::get().remove(const_cast<engine::EventListener*>(listener));
}

TEST_F(Device, sortsOwnedClothesByCategory)
{
    ConfigWorld world;
    // The leading digits tell the category: 320007 / 10000 = 32, a dress. A million more makes a
    // recipe, as in 1400001. The edge cases are ids that end in 0000, a count of 0 for 370001, and
    // 570001, which no list shows.
    const std::vector<std::pair<int, int>> items{{320000, 1},  {320007, 1}, {330000, 1},  {370001, 0},
                                                 {400001, 1},  {410001, 1}, {1320007, 1}, {570001, 1},
                                                 {1400001, 1}, {20001, 9},  {510002, 1}};
    std::vector<ItemTemplate> rows;
    for (const auto& [itemId, count] : items) rows.push_back({.Key = std::to_string(itemId)});
    world.set(rows);
    EXPECT_EQ(data().bulkInsertItem(items), 0);

    const auto closet = [](int category) {
        std::vector<int> ids;
        data().getClosetItemList(static_cast<DressType>(category), ids);
        return ids;
    };
    int count = -1;
    EXPECT_EQ(data().getClosetTotalItemCount(count), 0);
    // Ids that end in 0000 aren't counted, which leaves 320007, 400001, 410001 and 510002.
    EXPECT_EQ(count, 4);
    EXPECT_EQ(data().getClosetItemCount(DressType::Dress, count), 0);
    EXPECT_EQ(count, 1);
    EXPECT_EQ(data().getClosetItemCount(DressType::Ear, count), -1);
    EXPECT_THAT(closet(32), UnorderedElementsAre(320000, 320007));
    EXPECT_THAT(closet(39), UnorderedElementsAre(400001, 410001));
    EXPECT_THAT(closet(51), ElementsAre(510002));
    EXPECT_THAT(closet(36), IsEmpty());
    EXPECT_THAT(closet(57), IsEmpty());
    // Category 0 lists the whole closet. Unlike the count it includes 320000 and 330000, hence 6
    // against 4.
    EXPECT_EQ(closet(0).size(), 6u);

    std::vector<int> recipes, listed, marks;
    EXPECT_EQ(data().getRecipeList(DressType::Head, recipes), 0);
    EXPECT_THAT(recipes, ElementsAre(1400001));
    EXPECT_EQ(data().getScrollItemList(DressType::Necklace, listed, marks), 0);
    EXPECT_THAT(listed, ElementsAre(410001));
    EXPECT_THAT(marks, ElementsAre(0));
    EXPECT_EQ(data().getScrollItemList(DressType::Shoulder, listed, marks), -1);
}

TEST_F(Device, copiesTheClothesTableOnce)
{
    const auto imported = [] {
        return tamper("SELECT dress_id || dress_name || dress_param_1 || dress_param_5 FROM local_dress_table;");
    };
    ConfigWorld world;
    world.set<DressTemplate>({{.Key = "320001", .name = "it's", .paraA1 = 3}, {.Key = "99", .paraE1 = 1}});
    EXPECT_EQ(data().importDressInfoIntoLocalDB(false), 0);
    EXPECT_THAT(imported(), ElementsAre("9929", "320001it's110"));

    // Without force the filled table is left alone and keeps its two rows. With true the old rows
    // go first; merely adding the new one would make three.
    world.set<DressTemplate>({{.Key = "5"}});
    EXPECT_EQ(data().importDressInfoIntoLocalDB(false), 0);
    EXPECT_EQ(imported().size(), 2u);
    EXPECT_EQ(data().importDressInfoIntoLocalDB(true), 0);
    EXPECT_EQ(imported().size(), 1u);
}

TEST_F(Device, findsFriendsByTypeAndStatus)
{
    const GameFriend ann{.id = 11, .type = 1, .status = 1, .level = 7, .nickname = "Ann's", .clothes = "32:320005;"};
    std::vector<GameFriend> friends{ann, {.id = 12, .type = 2, .status = 3}, {.id = 13, .type = 3, .status = 3}};
    EXPECT_EQ(data().bulkInsertFriend("friend_table", friends), 0);
    EXPECT_EQ(data().insertFriend(ann), 0);

    GameFriend found;
    EXPECT_EQ(data().getFriend("friend_table", 11, found), 0);
    EXPECT_EQ(found, ann);
    EXPECT_EQ(data().getFriend("friend_table", 99, found), -4);

    const auto count = [](int type, int status) {
        int number = -1;
        data().getFriendCount(type, status, number);
        return number;
    };
    // Status 0 takes any status. Type 2 also finds the friend of type 3, so 12 and 13 make 2, and
    // type 5 finds two as well.
    EXPECT_THAT((std::vector{count(1, 0), count(2, 1), count(2, 3), count(5, 3)}), ElementsAre(1, 0, 2, 2));
    data().updateFriendStatus(12, 4);
    // Type 0 removes nobody: 13 still has status 3. The call with type 3 below takes it out and
    // leaves 11 and 12.
    data().bulkRemoveFriend(0, 3);
    EXPECT_THAT((std::vector{count(2, 3), count(2, 4)}), ElementsAre(1, 1));
    data().bulkRemoveFriend(3, 3);
    friends.clear();
    EXPECT_EQ(data().getFullFriendList("friend_table", friends), 0);
    EXPECT_EQ(friends.size(), 2u);

    bool requested = false;
    data().bulkInsertRequestedFriend({11, 12, 14});
    // 11 and 12 are friends by now, so only the request to 14 remains. Clearing the tables of the
    // save must not touch it.
    data().removeAcceptedFriendInRequestedTable(friends);
    data().clearTablesInDataDB(); // a new save
    EXPECT_EQ(data().isFriendRequested(14, requested), 0);
    EXPECT_TRUE(requested);
    EXPECT_EQ(data().isFriendRequested(11, requested), 0);
    EXPECT_FALSE(requested);
}

TEST_F(Device, keepsDraftsAndEntriesOfContests)
{
    logIn(5);
    int status = 9, entered = 9;
    ClothesSet worn;
    EXPECT_EQ(data().getContestStatus(7), 0);
    EXPECT_EQ(data().getContestCommitInfo(7, status, worn), -4);
    data().setContestCommitInfo(7, 2, ClothesSet());
    data().setContestCommitInfo(7, 1, outfit);
    data().setContestCommitInfo(8, 2, outfit);
    EXPECT_EQ(data().getContestCommitInfo(7, status, worn), 0);
    EXPECT_EQ(status, 1);
    EXPECT_EQ(worn, outfit);
    // Removes the record with status 2 and keeps the one with status 1. Contest 8 then answers 0,
    // like a contest that was unknown from the start.
    data().clearContestCommitInfoTable();
    EXPECT_EQ(data().getContestStatus(7), 1);
    EXPECT_EQ(data().getContestStatus(8), 0);

    data().setContestEntered(7);
    data().isContestEntered(7, entered);
    EXPECT_EQ(entered, 1);
    data().isContestEntered(8, entered);
    EXPECT_EQ(entered, 0);
}

TEST_F(Device, remembersWhenAContestWasLookedAt)
{
    // Sets the server's clock, since the call below is given no time and the stored moment has to
    // be known exactly.
    const ServerTime clock(1'700'000'000);
    EXPECT_EQ(data().getContestReddotRefreshTime(7), 0);
    EXPECT_EQ(data().setContestReddotRefreshTime(7), 0);
    restart();
    EXPECT_EQ(data().getContestReddotRefreshTime(7), 1'700'000'000);
}

} // namespace
