/*
 * Puts load on servers that run inside this process, once with default options and once with 10
 * 000 accounts in a progress file, and holds speed, memory and bytes written against goals.
 * Clients ask through wire::Player, while populate and the disk bench also reach into the world
 * through game.change. Memory and bytes are counters of the whole process, so they include the
 * clients, and each growth is the difference of two readings.
 */
#include "benches/Bench.h"
#include "config/tables/Purchases.h"
#include "outside/LocalServers.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/Wire.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <filesystem>
#include <fstream>
#include <limits>
#include <thread>

#include <unistd.h>

namespace {

double residentMegabytes()
{
    long pages = 0;
    // The first number is the whole address space, the second the resident part; reading both into
    // one variable keeps the second. 25 600 pages of 4096 bytes make 100 MB.
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return static_cast<double>(pages) * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// Lets all players ask at once; how many requests were answered in a second.
double askTogether(std::deque<wire::Player>& players, int requests)
{
    std::atomic<int> answered = 0;
    const auto start = std::chrono::steady_clock::now();
    std::vector<std::thread> threads;
    for (wire::Player& player : players) {
        threads.emplace_back([&] {
            // Every tenth request, from the first, reads the save. Eight players share 100 000
            // requests as 12 500 each, and a remainder would be dropped. Only a reply of 0 is
            // counted, so failures lower the rate.
            for (int i = 0; i < requests / static_cast<int>(players.size()); ++i)
                answered += (i % 10 ? player.ask("/flist", R"("type":1)") : player.ask("/getsave")) == 0;
        });
    }
    for (std::thread& thread : threads) thread.join();
    return answered / std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double millisecondsOf(const bench::Work& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// To files; what is sent over the network doesn't count there.
double writtenBytes()
{
    std::string name;
    double bytes = 0;
    // The second line, wchar, is what remains: bytes handed to write calls, whether or not they
    // have reached the disk.
    std::ifstream("/proc/self/io") >> name >> bytes >> name >> bytes;
    return bytes;
}

// Fills the progress file with players who have cleared a dozen levels. Answers their codes.
std::vector<int> populate(const outside::LocalServers::Options& options, int count)
{
    outside::LocalServers servers(options);
    wire::Player first(servers.game.listener().port());
    first.begin();
    std::vector<int> codes;
    servers.game.change([&](outside::World& world) {
        outside::Player pattern = world.players.at(first.code);
        for (int level = 101; level <= 112; ++level) {
            pattern.levels[level] = {.score = 50'000, .rank = outside::A};
            pattern.bestOutfits[level] = pattern.image;
        }
        for (int i = 0; i < count; ++i) {
            outside::Player& player = *world.addPlayer();
            // The pattern takes the new code before it overwrites the new player; otherwise all of
            // them would carry the first player's code.
            codes.push_back(pattern.code = player.code);
            player = pattern;
            world.bindAccount("device", std::to_string(i), player.code);
        }
    });
    return codes;
}

} // namespace

BENCH(server)
{
    const ConfigWorld world;
    outside::LocalServers servers({});
    std::deque<wire::Player> players;
    for (int i = 0; i < 8; ++i) {
        // The number gives each client a device name of its own.
        players.emplace_back(servers.game.listener().port()).device += std::to_string(i);
        players.back().begin();
    }
    askTogether(players, 60'000); // what the server keeps for a while is then full
    const double before = residentMegabytes();
    const double rate = askTogether(players, 100'000);
    figure("Enciphered requests from 8 clients", rate, bench::Goal::AtLeast, 2000, "a second");
    figure("Memory gained over 100 000 requests", residentMegabytes() - before, bench::Goal::AtMost, 1, "MB");
}

BENCH(server_on_disk)
{
    const std::filesystem::path folder = "build/bench-server";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    const outside::LocalServers::Options options{.progressFile = folder / "players.db"};
    ConfigWorld world;
    world.addSampleGame();
    IAPTemplate gold;
    // The purchases below ask for this row by its key, as bid 201.
    gold.Key = "201", gold.PriceType = 2, gold.Price = 1, gold.ItemId = outside::Gold, gold.ItemNum = 1;
    world.set<IAPTemplate>({gold});
    const std::vector<int> codes = populate(options, 10'000);

    std::optional<outside::LocalServers> servers;
    // The optional lets the server start inside the timed call and live on after it.
    figure("Start with 10 000 accounts", millisecondsOf([&] { servers.emplace(options); }), bench::Goal::AtMost, 1000,
           "ms");

    std::deque<wire::Player> players;
    servers->game.change([&](outside::World& known) {
        // Every fiftieth account makes 200 clients, which get their sessions straight from the
        // world.
        for (std::size_t i = 0; i < codes.size(); i += 50)
            players.emplace_back(servers->game.listener().port()).token = known.openSession(known.players.at(codes[i]));
    });
    std::vector<double> times;
    for (int attempt = 0; attempt < 10; ++attempt) {
        const std::string purchase = R"("channel":"","stamina":0,"bid":201,"tranid":")" + std::to_string(attempt) + '"';
        for (wire::Player& player : players) {
            int rt = 0;
            const double time = millisecondsOf([&] { rt = player.ask("/mallbuy", purchase); });
            // A refused purchase counts as infinitely slow and sorts to the end. Of 2000 times the
            // figure takes index 1980, so 20 failures are enough to make it infinite.
            times.push_back(rt == 0 ? time : std::numeric_limits<double>::infinity());
        }
    }
    std::ranges::sort(times);
    figure("99 of 100 purchases, on the disk", times[times.size() * 99 / 100], bench::Goal::AtMost, 10, "ms");

    const double before = writtenBytes();
    for (int i = 0; i < 10; ++i)
        for (wire::Player& player : players) player.ask("/getsave");
    figure("Written for a request that only reads", (writtenBytes() - before) / (10.0 * players.size()),
           bench::Goal::AtMost, 100, "bytes");
    // The server goes before the folder that holds its progress file.
    servers.reset();
    std::filesystem::remove_all(folder);
}
