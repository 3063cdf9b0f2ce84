// The real program, started as ./run does.
#include "tests/support/Town.h"

#include <chrono>
#include <csignal>
#include <deque>
#include <gmock/gmock.h>
#include <random>
#include <sstream>
#include <thread>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using testing::HasSubstr;

// Runs one process at a time. process_ holds its id and is 0 when there is none to wait for, so a
// test ends one with kill or run before it starts the next.
class Program : public Town {
protected:
    ~Program() override
    {
        // An assertion that fails midway leaves the test with the program still running.
        if (process_) kill();
    }

    // Without a display, and with a data folder of its own.
    void start(std::vector<std::string> arguments)
    {
        // The game is looked for beside the folder of the test's own executable, so the working
        // directory doesn't matter here.
        arguments.insert(arguments.begin(), fs::read_symlink("/proc/self/exe").parent_path() / "../desktop/game");
        fs::create_directories(temporary);
        // These are all the variables that the program gets. Nothing is inherited from the test, a
        // display included.
        std::vector<std::string> variables{"XDG_DATA_HOME=" + home.string(), "TMPDIR=" + temporary.string(),
                                           "ASAN_OPTIONS=detect_leaks=0"};
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        // Each start empties the file, so output() shows the latest run alone. Errors are sent to
        // the same place by the next action.
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, output_.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
        ASSERT_EQ(posix_spawn(&process_, arguments[0].c_str(), &files, nullptr, pointersTo(arguments).data(),
                              pointersTo(variables).data()),
                  0);
        posix_spawn_file_actions_destroy(&files);
    }
    // SIGKILL can't be caught, so the program has no chance to save anything on its way out.
    // Waiting for it makes sure that its port and files are let go. Not to be called while
    // process_ is 0, as that would signal the test's whole process group.
    void kill()
    {
        ::kill(process_, SIGKILL);
        waitpid(std::exchange(process_, 0), nullptr, 0);
    }
    // Its exit status; -1 after a signal, and when it doesn't end.
    int run(const std::vector<std::string>& arguments)
    {
        start(arguments);
        int status = 0;
        // With WNOHANG waitpid gives 0 as long as the program runs. One that outlasts the wait is
        // killed, so that it can't hold up the tests.
        if (!waitUntil([&] { return waitpid(process_, &status, WNOHANG) != 0; })) return kill(), -1;
        // It has been waited for already, and the destructor must not signal an id that may belong
        // to another process by now.
        process_ = 0;
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    std::string output() const { return (std::ostringstream() << std::ifstream(output_).rdbuf()).str(); }

    // Tries 6000 times with 10 ms between, which makes a minute or somewhat more. The condition is
    // tested before the first pause.
    static bool waitUntil(const std::function<bool()>& condition)
    {
        for (int tries = 0; tries < 6000; ++tries, std::this_thread::sleep_for(10ms))
            if (condition()) return true;
        return false;
    }
    // Three in a row, below those that the system hands out by itself.
    static int freePorts()
    {
        // The listener is a temporary and closes at the end of the expression, which leaves the
        // port to the program. Port 0 means that it could not be opened.
        const auto isFree = [](int port) { return outside::HttpListener("probe", {}, "127.0.0.1", port).port() != 0; };
        // Process 4321 begins at 20000 + 1321 * 3 = 23963, and 28997 is the highest beginning.
        // Tests that run side by side thus mostly begin at different threes, and go on to the next
        // three if one is taken.
        int port = 20000 + getpid() % 3000 * 3;
        while (!isFree(port) || !isFree(port + 1) || !isFree(port + 2)) port += 3;
        return port;
    }

    // Read at each start, so a test that changes it gives the next run another data folder.
    fs::path home = folder.path / "home";
    const fs::path temporary = folder.path / "temporary";

private:
    // posix_spawn expects a null pointer at the end of both lists. The pointers lead into the
    // given strings, which must stay unchanged until the call is over.
    static std::vector<char*> pointersTo(std::vector<std::string>& texts)
    {
        std::vector<char*> pointers;
        for (std::string& text : texts) pointers.push_back(text.data());
        pointers.push_back(nullptr);
        return pointers;
    }

    const fs::path output_ = folder.path / "output";
    pid_t process_ = 0;
};

// Registers and buys, and remembers what she was told.
struct Customer : wire::Player {
    using Player::Player;

    // The number of the purchase is its tranid. Sent again with the same number it counts as the
    // same purchase and isn't paid for twice.
    bool buy(int purchase)
    {
        const std::string members = R"("channel":"","stamina":0,"bid":205,"tranid":")" + std::to_string(purchase) + '"';
        return ask("/mallbuy", members) == 0;
    }
    // False when the server has gone meanwhile.
    bool shop()
    {
        if (!begin()) return false;
        diamonds = number("/save/summary/diamond");
        // Counted after the reply has come. If the server goes in between, purchases is the number
        // of the one in doubt, and can be sent again.
        for (; purchases < 2; ++purchases) {
            if (!buy(purchases)) return false;
            price = number("/diamond");
        }
        return true;
    }

    // Still -1 when no reply to a registration has arrived.
    int64_t diamonds = -1, price = 0;
    int purchases = 0;
};

// Twelve rounds kill the server at some moment while customers shop, all on the same data folder.
// A last start then compares what they were told with what is stored.
TEST_F(Program, NothingThatWasAnsweredIsLostByAKill)
{
    const int port = freePorts();
    const auto serve = [&] {
        start({"--server", "127.0.0.1:" + std::to_string(port)});
        return waitUntil([this] { return output().find("Play with") != std::string::npos; });
    };
    std::mt19937 random(std::random_device{}());
    // A deque keeps its elements in place when it grows. The main thread and the crowd use it in
    // turn: the crowd has it to itself until the end of the round joins it.
    std::deque<Customer> customers;
    for (int round = 0; round < 12; ++round) {
        ASSERT_TRUE(serve()) << output();
        const auto next = [&] {
            // The right side is evaluated first, so the first customer is device0.
            customers.emplace_back(port).device = "device" + std::to_string(customers.size());
            return customers.back().shop();
        };
        // One customer per round is served to the end before the kill, so the front one knows the
        // price.
        ASSERT_TRUE(next());
        // The first time right after a reply.
        const std::jthread crowd([&] {
            while (round > 0 && next()) {
            }
        });
        // From the second round on the kill comes up to a tenth of a second later, in the midst of
        // the crowd's requests. It has to come before the round ends, because the crowd stops when
        // the server no longer answers.
        std::this_thread::sleep_for(std::chrono::microseconds(round > 0 ? random() % 100'000 : 0));
        kill();
    }

    ASSERT_TRUE(serve()) << output();
    const int64_t price = customers.front().price;
    ASSERT_GT(price, 0);
    for (Customer& customer : customers) {
        // Without a code she was told nothing that could have been lost.
        if (!customer.code) continue;
        SCOPED_TRACE(customer.code);
        if (customer.diamonds < 0) { // she was registered, and no more
            EXPECT_EQ(customer.ask("/reslogin", R"("deviceid":")" + customer.device + '"'), 1);
            continue;
        }
        ASSERT_EQ(customer.logIn(), 0);
        // The purchase that was under way may have been made or not: her second try settles it.
        if (customer.purchases < 2) EXPECT_TRUE(customer.buy(customer.purchases++));
        ASSERT_EQ(customer.ask("/getsave"), 0);
        // With 100 diamonds and two purchases, 100 - 2 * price must be left. More would mean a
        // lost purchase, less one that was paid for twice.
        EXPECT_EQ(customer.number("/save/summary/diamond"), customer.diamonds - customer.purchases * price);
    }
}

TEST_F(Program, EachStartHasLuckOfItsOwn)
{
    constexpr int Often = 5; // the same few may well come once
    const int port = freePorts();
    const auto recommendedInANewWorld = [&](const char* world) {
        // A folder without a world in it makes the server begin a new one.
        home = folder.path / world;
        start({"--server", "127.0.0.1:" + std::to_string(port)});
        EXPECT_TRUE(waitUntil([this] { return output().find("Play with") != std::string::npos; })) << output();
        wire::Player player(port);
        EXPECT_TRUE(player.begin());
        std::vector<std::string> codes;
        for (int times = 0; times < Often; ++times) {
            EXPECT_EQ(player.ask("/getfrecomm"), 0);
            // The members of flist are named by the players' codes.
            for (const auto& stranger : player.data()["flist"].GetObject())
                codes.emplace_back(stranger.name.GetString());
        }
        // The next world listens at the same port.
        kill();
        return codes;
    };
    const auto first = recommendedInANewWorld("first");
    // Five strangers come with each of five replies, 25 codes in all. Their order counts too when
    // the two worlds are compared.
    EXPECT_EQ(first.size(), Often * 5u);
    EXPECT_NE(recommendedInANewWorld("second"), first);
}

TEST_F(Program, TheServerListensAtANameAndEndsInTime)
{
    EXPECT_EQ(run({"--server", "localhost:" + std::to_string(freePorts()), "--seconds", "0.2"}), 0) << output();
    EXPECT_THAT(output(), HasSubstr("Play with"));
}

TEST_F(Program, WhatCannotWorkIsSaid)
{
    const auto expectComplaint = [&](const std::vector<std::string>& arguments, const char* complaint) {
        EXPECT_EQ(run(arguments), 1) << complaint;
        EXPECT_THAT(output(), HasSubstr(complaint));
    };
    // A reader that called itself for each of the 200,000 brackets would run out of stack. It
    // would end by a signal, and run would give -1 instead of 1.
    std::ofstream(folder.path / "deep") << R"({"states":{"x":)" << std::string(200'000, '[')
                                        << std::string(200'000, ']') << "}}";
    expectComplaint({"--headless", "--save", folder.path / "deep"}, "is no save");
    expectComplaint({"--headless", "--save", folder.path}, "is no save");
    expectComplaint({"--seconds", "1"}, "No window");

    fs::remove(home / "ribbon-lane/players.db.lock");
    fs::create_directory(home / "ribbon-lane/players.db.lock"); // no rights would stop root
    expectComplaint({"--headless"}, "Nothing can be written");
    home = folder.path / "start.json/home";
    expectComplaint({"--headless"}, "no data folder");
}

// Two that had anything in common would log in as one another.
TEST_F(Program, EachInstallationIsAnother)
{
    std::set<std::string> words;
    for (const char* name : {"hers", "his"}) {
        home = folder.path / name;
        fs::create_directories(home / "ribbon-lane");
        // It is as long as a real identifier, so its length alone doesn't give it away.
        std::ofstream(home / "ribbon-lane/installation") << std::string(36, '"'); // garbled, and replaced
        // The second start finds what the first has written, and must leave it well-formed.
        for (int start = 0; start < 2; ++start) ASSERT_EQ(run({"--headless", "--seconds", "0.1"}), 0) << output();
        std::string identifier, socialId;
        std::ifstream(home / "ribbon-lane/installation") >> identifier >> socialId;
        EXPECT_THAT(identifier, testing::MatchesRegex("[0-9a-f-]{36}"));
        EXPECT_THAT(socialId, testing::MatchesRegex("[0-9]{16}"));
        words.insert({identifier, socialId});
    }
    EXPECT_EQ(words.size(), 4u);
}

// Whoever runs a server could log in as her where she goes by the same.
TEST_F(Program, StrangersDontLearnWhoSheIsAtHome)
{
    // An empty folder name leads to the installation used at home. A file that isn't there reads
    // as an empty text.
    const auto installation = [this](const std::string& folder) {
        return (std::ostringstream() << std::ifstream(home / "ribbon-lane" / folder / "installation").rdbuf()).str();
    };
    const auto visit = [&](const std::string& server) {
        EXPECT_EQ(run({"--headless", "--seconds", "0.1", "--connect", server + ":1"}), 0) << output();
        return installation("elsewhere");
    };
    const std::string stranger = "203.0.113.1", another = "203.0.113.2"; // which nobody has
    const std::string second = visit(stranger);
    // The identifier, a separator, the 16 digits and the line end make 54 bytes.
    EXPECT_EQ(second.size(), 36u + 1 + 16 + 1);
    EXPECT_EQ(installation(""), "");
    EXPECT_EQ(visit(another), second) << "it may be the same server at a new address";
    EXPECT_EQ(visit("127.0.0.1"), second);
    const std::string own = installation("");
    EXPECT_EQ(own.size(), second.size()) << "to herself she is who she is at home";
    EXPECT_NE(own, second);
}

// Others on the machine could lay links where the game is going to write.
TEST_F(Program, ItsTemporaryFoldersAreItsOwn)
{
    // Started without waiting for its end, as the folder has to be looked at while the program
    // runs.
    start({"--headless", "--scene", "ChapterMap"});
    const auto folders = [this] { return fs::directory_iterator(temporary); };
    ASSERT_TRUE(waitUntil([&] { return folders() != fs::directory_iterator(); }));
    EXPECT_EQ(fs::status(folders()->path()).permissions(), fs::perms::owner_all);
}

} // namespace
