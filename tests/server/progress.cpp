/*
 * Checks that the world outlives restarts, a full disk and a damaged file, and that its calendar
 * keeps going. Progress runs servers of its own beside those of Town, on a progress file in the
 * test's folder. restart() closes them and opens the file again, so what the new ones know has
 * come from it. Tests compare the text of all rows before and after. Some set the clock of the
 * whole process, and give it back at their end.
 */
#include "engine/core/Clock.h"
#include "outside/server/Rules.h"
#include "tests/support/Town.h"

#include <csignal>
#include <sstream>

#include <sys/resource.h>

namespace {

namespace fs = std::filesystem;
using outside::World;

std::string bytesOf(const fs::path& file) { return (std::ostringstream() << std::ifstream(file).rdbuf()).str(); }

// Replaces every occurrence and expects at least one, so a damage that no longer fits the file's
// format is noticed.
std::string replaced(std::string text, std::string_view part, std::string_view by)
{
    const std::size_t first = text.find(part);
    EXPECT_NE(first, std::string::npos) << part;
    // The search goes on behind the inserted text, which may thus contain the part itself.
    for (std::size_t place = first; place != std::string::npos; place = text.find(part, place + by.size()))
        text.replace(place, part.size(), by);
    return text;
}

// While it lives, no file of this process takes another byte.
struct FullDisk {
    FullDisk()
    {
        getrlimit(RLIMIT_FSIZE, &former);
        // The hard limit stays as it was, since without privileges it could not be raised again.
        const rlimit none{0, former.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    // The reverse of the way in: the signal gets its former handler back when writing is possible
    // again.
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &former);
        std::signal(SIGXFSZ, handler);
    }
    rlimit former{};
    // Set before the constructor's body lowers the limit. By default the first write beyond it
    // would end the process with SIGXFSZ; ignored, the write merely fails.
    void (*handler)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

// Serves both as a player's state and, by its Key, as rows of the world. The check of stored names
// passes over words that begin with "test ".
struct Vote {
    static constexpr auto word = "test votes";
    using Key = std::pair<int, int>;
    int hearts = 0;
    static void members(auto& vote, auto member) { member("hearts", vote.hearts); }
};

class Progress : public Town {
protected:
    // The new servers may get another port, so bo is made anew and has lost code and token. Tests
    // that need the code keep it beforehand.
    void restart()
    {
        own.reset();
        own.emplace(outside::LocalServers::Options{.progressFile = file, .startFile = folder.path / "start.json"});
        bo.emplace(own->game.listener().port());
    }
    int buy(const std::string& attempt)
    {
        return bo->ask("/mallbuy", R"("channel":"","stamina":0,"bid":201,"tranid":")" + attempt + '"');
    }
    std::string everything() { return outside::toJson(own->game.snapshot().allRows()); }

    const fs::path file = folder.path / "players.db";
    std::optional<outside::LocalServers> own;
    std::optional<wire::Player> bo;
};

TEST_F(Progress, PlayersAndSharedThingsOutliveTheServer)
{
    restart();
    ASSERT_TRUE(bo->begin());
    ASSERT_EQ(bo->ask("/stageclear", R"("stage":101,"stamina":30,"a":310001)"), 0);
    const World earlier = own->game.snapshot();
    own->game.change([&](World& world) {
        world.players.at(bo->code).state<Vote>().hearts = 3;
        for (const Vote::Key& key : {Vote::Key{1, 9}, {2, 9}, {2, 10}, {3, 1}}) world.rows<Vote>()[key].hearts = 5;
    });
    // Of the four rows {1, 9}, {2, 10} and {3, 1} remain, so one lies between {2, 0} and {2, 99}.
    own->game.change([](World& world) { world.rows<Vote>().erase({2, 9}); });
    const int code = bo->code;

    restart();
    own->game.change([&](World& world) { world.players.at(code).age = 30; }); // while her record is still text
    restart();
    const World world = own->game.snapshot();
    EXPECT_TRUE(world.players.at(code).levels.contains(101));
    EXPECT_EQ(world.players.at(code).state<Vote>().hearts, 3);
    EXPECT_EQ(world.rows<Vote>().size(), 3u);
    EXPECT_EQ(std::ranges::distance(world.rows<Vote>().between({2, 0}, {2, 99})), 1);

    // Going back must reach the file too: the votes stored since then have to be gone from it
    // after the restart.
    own->game.restore(earlier);
    restart();
    EXPECT_EQ(everything(), outside::toJson(earlier.allRows()));
}

TEST_F(Progress, OnAFullDiskARequestFailsAndChangesNothing)
{
    restart();
    ASSERT_TRUE(bo->begin());
    wire::Player newcomer(own->game.listener().port());
    // With a device of her own, nothing but the disk stands in the way of her registration.
    newcomer.device = "another";
    const std::string before = everything();
    int bought = 0, read = 0;
    bool registered = false;
    {
        // Results are collected here and judged after the block, as the limit would also stop a
        // test report that goes to a file.
        const FullDisk full;
        bought = buy("1");
        registered = newcomer.begin();
        read = bo->ask("/getsave", R"("tranid":"2")");
    }
    EXPECT_EQ(bought, -1);
    EXPECT_EQ(own->journal.last("/mallbuy")->status, 507);
    EXPECT_FALSE(registered);
    EXPECT_EQ(read, 0) << "reading needs no room";
    EXPECT_EQ(everything(), before);

    // The same attempt goes through now, so the failure was not kept as its reply.
    EXPECT_EQ(buy("1"), 0);
    EXPECT_TRUE(newcomer.begin());
    const std::string after = everything();
    EXPECT_NE(after, before);
    restart();
    EXPECT_EQ(everything(), after);
}

TEST_F(Progress, ADamagedFileIsSetAsideAsItIs)
{
    restart();
    ASSERT_TRUE(bo->begin());
    // Closes the file, so that it is complete when it is read.
    own.reset();
    const std::string sound = bytesOf(file);
    // Some damages hit names, one an amount in otherwise readable text, one cuts the file in half,
    // and the last is no database at all.
    const std::string damages[] = {
        replaced(sound, "players", "playerz"),
        replaced(sound, "\"last\"", "\"lost\""),
        replaced(sound, ":2000,", ":9000,"),
        replaced(sound, "checksum", "checksun"),
        replaced(sound, "TABLE world", "TABLE w,"),
        sound.substr(0, sound.size() / 2),
        "This is no database, but it is long enough to be taken for one.",
    };
    int number = 0;
    for (const std::string& damaged : damages) {
        SCOPED_TRACE(++number);
        own.reset();
        std::ofstream(file) << damaged;
        restart();
        EXPECT_TRUE(own->running());
        EXPECT_TRUE(own->game.snapshot().players.empty());
        // The copies are named .damaged, .damaged2 and so on up to .damaged7, so none replaces an
        // earlier one.
        EXPECT_TRUE(bytesOf(file.string() + ".damaged" + (number > 1 ? std::to_string(number) : "")) == damaged);
    }
}

TEST_F(Progress, ANewWorldBeginsOnTheOpeningDayAndKeepsItsCalendar)
{
    constexpr int opening = 2030010711, day = outside::secondsADay;
    std::ofstream(folder.path / "start.json") << R"({"opening":)" << opening << '}';
    engine::Clock::useManual();
    // The steps add up: the worlds begin 0, 10, 11, 23 and 48023 hours after the clock was set.
    // Neither the hour nor the date may move the opening day.
    for (const int hours : {0, 10, 1, 12, 24 * 2000}) {
        own.reset();
        fs::remove(file);
        engine::Clock::advance(hours * 3600.0);
        restart();
        EXPECT_EQ(outside::dayOf(own->game.now()), outside::dayOf(outside::secondsOf(opening))) << hours;
        // The date is the lane's own, but the time of day is the machine's.
        EXPECT_EQ(own->game.now() % day, engine::Clock::seconds() % day);
    }
    const int64_t then = own->game.now();
    engine::Clock::advance(3 * day);
    restart();
    EXPECT_EQ(own->game.now(), then + 3 * day);
    engine::Clock::useMachine();
}

TEST_F(Progress, AWorldThatBeganWithoutADateLosesNoYears)
{
    constexpr int day = outside::secondsADay;
    const int64_t opening = outside::secondsOf(2030010711), packed = outside::secondsOf(2026060111);
    std::ofstream(folder.path / "start.json") << R"({"opening":2030010711})";
    const fs::path manifest = folder.path / "version/project.manifest";
    fs::create_directories(manifest.parent_path());
    std::ofstream(manifest) << "{}";
    // The manifest's time tells when the game was packed, and a machine that shows an earlier date
    // must be wrong.
    fs::last_write_time(manifest, std::chrono::file_clock::from_sys(
                                      std::chrono::sys_time<std::chrono::seconds>(std::chrono::seconds(packed))));
    engine::Files::get().setPackageRoot(folder.path);
    const auto dayInTheLane = [&](int64_t machineTime) {
        engine::Clock::useManual(machineTime * 1000);
        restart();
        return outside::dayOf(own->game.now()) - outside::dayOf(opening);
    };
    // The machine is 2000 days behind the package.
    const int64_t lost = packed - 2000 * day;
    EXPECT_EQ(dayInTheLane(lost), 0);
    EXPECT_EQ(dayInTheLane(lost + 3 * day), 3) << "it goes by this date as long as there is no better one";
    // By the machine 2001 days have passed since the world began. The lane stays at day 3 instead,
    // and counts on from there: two days later it is day 5.
    EXPECT_EQ(dayInTheLane(packed + 1 * day), 3);
    EXPECT_EQ(dayInTheLane(packed + 3 * day), 5);
    engine::Clock::useMachine();
}

} // namespace
