/*
 * Exercises the game's local databases on real files in a temporary folder: restarts, several
 * users, missing tables, damage and sudden death. A restart only destroys the DataManager, and the
 * next data() call opens the files again, so whatever is read after it comes from disk. Results
 * follow one pattern: 0 for success, -4 for a value that is not there and -1 when the database or
 * the user's tables cannot be used. Personal data needs a login first, while login data does not.
 */
#include "Classes/game/util/items/ClothesSet.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Value.h"
#include "tests/storage/Device.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

using testing::ElementsAre;

namespace {

TEST_F(Device, remembersTheLoginAfterARestart)
{
    bool loggedOut = true;
    int code = 7;
    EXPECT_EQ(data().isUserLoggedOut(loggedOut), -4);
    // The two getters differ when nothing is stored: this one writes false to its argument,
    // getFormalAppCode leaves the caller's value alone.
    EXPECT_FALSE(loggedOut);
    EXPECT_EQ(data().getFormalAppCode(code), -4);
    EXPECT_EQ(code, 7);

    data().setLoginAccountType(4);
    // Quotes and SQL in a value must come back unchanged, which fails if values are pasted into
    // statements.
    data().setFormalAppPassword("it's \"quoted\"; DROP TABLE");
    data().setFormalToken("123456789");
    data().setFormalPreToken(-5);
    data().setUserLoggedOut(true);
    logIn(123456);
    restart();

    int type = 0, preToken = 0;
    std::string password, token;
    EXPECT_EQ(data().getLoginAccountType(type), 0);
    EXPECT_EQ(type, 4);
    EXPECT_EQ(data().getFormalAppCode(code), 0);
    EXPECT_EQ(code, 123456);
    EXPECT_EQ(data().getFormalAppPassword(password), 0);
    EXPECT_EQ(password, "it's \"quoted\"; DROP TABLE");
    EXPECT_EQ(data().getFormalToken(token), 0);
    EXPECT_EQ(token, "123456789");
    EXPECT_EQ(data().getFormalPreToken(preToken), 0);
    EXPECT_EQ(preToken, -5);
    EXPECT_EQ(data().isUserLoggedOut(loggedOut), 0);
    EXPECT_TRUE(loggedOut);
}

TEST_F(Device, keepsNothingInTheClear)
{
    data().setFormalToken("a token that must not be seen");
    data().setNickname("a name that must not be seen");
    restart();
    for (const char* name : {"local.db", "data.db"}) {
        std::ifstream file(folder.path() + name, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        // An empty file would pass the searches below without proving anything.
        EXPECT_GT(bytes.size(), 0u);
        EXPECT_EQ(bytes.find("must not be seen"), std::string::npos) << name;
        // Unencrypted SQLite files begin with these words, so even the header must be unreadable.
        EXPECT_EQ(bytes.find("SQLite format"), std::string::npos) << name;
    }
}

TEST_F(Device, keepsItsUsersApart)
{
    for (int user : {11, 22}) {
        logIn(user);
        data().setItemSortMethod(user);
        data().setIsNewTagItem(310000 + user, true);
        data().addAchievementFlagByAchievementId(user);
        // Numbering begins at 1 for each user, so the second one also gets 1 instead of 2.
        EXPECT_EQ(data().setItemDBIndex(320000 + user), 1);
    }
    logIn(11);
    int method = 0;
    std::vector<int> newItems, achievements;
    data().getItemSortMethod(method);
    data().getNewTagItemList(newItems);
    data().getAchievementFlags(achievements);
    EXPECT_EQ(method, 11);
    EXPECT_THAT(newItems, ElementsAre(310011));
    EXPECT_THAT(achievements, ElementsAre(11));
    // Item 320022 belongs to user 22; for user 11 it has no index, which reads as 0.
    EXPECT_EQ(data().getItemDBIndex(320022), 0);
}

TEST_F(Device, findsNothingOfAUserBeforeTheFirstLogin)
{
    // Starts as true to show that the getter writes its default even without a login.
    bool mute = true;
    data().isBgMusicMute(mute);
    EXPECT_FALSE(mute);
    EXPECT_EQ(data().getLastTaskEntered(), -1);
    EXPECT_EQ(data().getLastChapterEntered(), 1);

    std::string value;
    ClothesSet outfit;
    std::vector<int> ids;
    EXPECT_EQ(data().getLocalTabelValueForKey("key", value), -4);
    EXPECT_EQ(data().getTaskLastSet(101, outfit), -4);
    EXPECT_EQ(data().getShowedOutfit(ids), -4);

    EXPECT_EQ(data().setBgMusicMute(true), -1);
    EXPECT_EQ(data().addShowedOutfit(1), -1);
    EXPECT_EQ(data().createPersonalTablesInLocalDB(), -1);
    // The token is kept for the device rather than for a user, so it can be stored before a login.
    EXPECT_EQ(data().setFormalToken("still works"), 0);
}

TEST_F(Device, makesMissingTablesAtTheNextLoginAndKeepsTheSettings)
{
    logIn(5);
    data().setItemSortMethod(3);
    // Two whole tables and a single row go missing, because a login has to restore both kinds
    // without resetting the sort method in the table that stayed.
    tamper("DROP TABLE newtag_table_5; DROP TABLE index_table_5;"
           "DELETE FROM local_misc_table_5 WHERE key = 'game_first_clear';");

    logIn(5);
    EXPECT_EQ(data().setIsNewTagItem(310001, true), 0);
    // The index table is new, so its numbering starts at 1 again.
    EXPECT_EQ(data().setItemDBIndex(310001), 1);
    int method = 0;
    std::string firstClear;
    data().getItemSortMethod(method);
    EXPECT_EQ(method, 3);
    EXPECT_EQ(data().getMiscTableValue(DataManager::Misc::User, "game_first_clear", firstClear), 0);
}

TEST_F(Device, beginsAnewWhenItsDatabaseIsDamaged)
{
    const std::string path = folder.path() + "local.db";
    const auto damagedFiles = [&] {
        const auto files = std::filesystem::directory_iterator(folder.path());
        return std::count_if(begin(files), end(files), [](const auto& entry) {
            return entry.path().filename().string().starts_with("local.db.damaged");
        });
    };
    struct {
        const char* what;
        std::function<void()> damage;
    } const cases[] = {
        {"other content", [&] { std::ofstream(path) << std::string(5000, 'x'); }},
        {"cut off", [&] { std::filesystem::resize_file(path, 1500); }},
        {"one page overwritten",
         [&] {
             // Opening for reading and writing keeps the content. Six bytes change at offset 3 *
             // 1024 + 100 = 3172 while the length stays, so neither the start of the file nor its
             // size gives the damage away.
             std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
             file.seekp(3 * 1024 + 100);
             file << "damage";
         }},
    };
    for (const auto& [what, damage] : cases) {
        SCOPED_TRACE(what);
        data().setFormalToken("lost");
        // Closes the file before it is damaged; otherwise an open connection could still write to
        // it.
        restart();
        damage();
        const auto size = std::filesystem::file_size(path);
        engine::Log::clearRecent();

        std::string token;
        // This first access finds the damage, puts the file aside and starts an empty database,
        // hence -4 for a missing value and not -1.
        EXPECT_EQ(data().getFormalToken(token), -4);
        EXPECT_EQ(data().setFormalToken("new"), 0);
        restart();
        EXPECT_EQ(data().getFormalToken(token), 0);
        EXPECT_EQ(token, "new");

        EXPECT_EQ(damagedFiles(), 1);
        ASSERT_FALSE(engine::Log::recent().empty());
        EXPECT_THAT(engine::Log::recent().front().text, testing::HasSubstr("local.db is damaged"));
        for (const auto& entry : std::filesystem::directory_iterator(folder.path())) {
            if (entry.path().string().find("damaged") == std::string::npos) continue;
            // The damaged file is kept whole under its new name. Removing it afterwards lets the
            // next case count 1 again.
            EXPECT_EQ(entry.file_size(), size);
            std::filesystem::remove(entry.path());
        }
    }
}

TEST_F(Device, reportsFailuresWhenNothingCanBeOpened)
{
    // Nothing has been opened up to here, so the first access already meets the missing folder. A
    // read then gives -1, not the -4 of an absent value.
    std::filesystem::remove_all(folder.path());
    std::string token;
    EXPECT_EQ(data().setFormalToken("x"), -1);
    EXPECT_EQ(data().getFormalToken(token), -1);
    EXPECT_EQ(data().setNickname("x"), -1);
}

TEST_F(Device, beginsItsCacheAnewAtEachLaunch)
{
    data().setNickname("Ann");
    data().setResVersion("10001");
    restart();
    std::string name = "before", version;
    // The nickname is part of the cache and is gone after a restart, while the resource version
    // stays.
    EXPECT_EQ(data().getNickname(name), -4);
    EXPECT_EQ(name, "before");
    data().getResVersion(version);
    EXPECT_EQ(version, "10001");
}

// A child writes pairs of equal numbers and says which it has committed, until it is killed in the middle of its work.
TEST_F(Device, losesNothingCommittedWhenItIsKilled)
{
    logIn(1);
    // SQLite connections must not be carried across a fork, so the parent closes its own and the
    // child opens a new one.
    restart();
    int committed = 0;
    for (int round = 0; round < 30; ++round) {
        int reports[2];
        ASSERT_EQ(pipe(reports), 0);
        const pid_t child = fork();
        if (child == 0) {
            for (int number = committed + 1;; ++number) {
                data().beginLocalTransaction();
                data().setLocalTabelValueForKey("first", number);
                data().setLocalTabelValueForKey("second", number);
                if (data().commitLocalTransaction() != 0) _exit(1);
                // Reports a number only after its commit has succeeded, so whatever the parent
                // reads must be in the database.
                if (write(reports[1], &number, sizeof number) < 0) _exit(1);
            }
        }
        // While the parent holds a writing end, the last read loop would never see the end of the
        // pipe and would hang.
        close(reports[1]);
        // Waits for 1 to 7 reports, depending on the round, so that the kill comes at different
        // stages of the work.
        for (int i = 0; i <= round % 7; ++i) ASSERT_GT(read(reports[0], &committed, sizeof committed), 0);
        kill(child, SIGKILL);
        // Waits until the child is really gone and its file locks are released before the parent
        // opens the database.
        waitpid(child, nullptr, 0);
        while (read(reports[0], &committed, sizeof committed) > 0) continue;
        close(reports[0]);

        std::string first, second;
        ASSERT_EQ(data().getLocalTabelValueForKey("first", first), 0);
        ASSERT_EQ(data().getLocalTabelValueForKey("second", second), 0);
        EXPECT_EQ(first, second);
        // The kill may fall between a commit and its report, so the stored number may be ahead of
        // the last reported one but never behind it.
        EXPECT_GE(std::stoi(first), committed);
        restart();
    }
}

} // namespace
