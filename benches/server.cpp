#include "benches/Bench.h"
#include "outside/LocalServers.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/Wire.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <fstream>
#include <thread>

#include <unistd.h>

namespace {

double residentMegabytes()
{
    long pages = 0;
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
            for (int i = 0; i < requests / static_cast<int>(players.size()); ++i)
                answered += (i % 10 ? player.ask("/flist", R"("type":1)") : player.ask("/getsave")) == 0;
        });
    }
    for (std::thread& thread : threads) thread.join();
    return answered / std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

} // namespace

BENCH(server)
{
    const ConfigWorld world;
    outside::LocalServers servers({});
    std::deque<wire::Player> players;
    for (int i = 0; i < 8; ++i) {
        players.emplace_back(servers.game.listener().port()).device += std::to_string(i);
        players.back().begin();
    }
    askTogether(players, 60'000); // what the server keeps for a while is then full
    const double before = residentMegabytes();
    const double rate = askTogether(players, 100'000);
    figure("Enciphered requests from 8 clients", rate, bench::Goal::AtLeast, 2000, "a second");
    figure("Memory gained over 100 000 requests", residentMegabytes() - before, bench::Goal::AtMost, 1, "MB");
}
