/*
 * Runs the listed topics one after another and checks their figures against goals. bench::list()
 * gathers the topics; main() keeps those whose name contains its argument, sorts them and has each
 * measured in a forked child. There, figure() prints a value with its limit and clears allGoalsMet
 * on a miss, and ratio() and milliseconds() reach it by way of shortestTimes(). The parent learns
 * the verdict from the child's exit status, since memory isn't shared after the fork.
 */
#include "benches/Bench.h"

#include "engine/core/Log.h"
#include "engine/graphics/DeferredImage.h"

#include <benchmark/benchmark.h>
#include <fstream>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <vector>

#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Topic {
    std::string name;
    void (*measure)();
};

std::vector<Topic>& topics()
{
    // Made at the first call, so list() works even from initializers that run before main(), in
    // whatever order the files get their turn.
    static std::vector<Topic> all;
    return all;
}

// A child changes its own copy; the parent's stays true.
bool allGoalsMet = true;

// Keeps the shortest time of each benchmark: everything else that the machine does only adds to it.
class ShortestTimes : public benchmark::BenchmarkReporter {
public:
    explicit ShortestTimes(std::size_t count) : nanoseconds(count, std::numeric_limits<double>::max()) {}

    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) {
            // With repetitions, aggregates such as mean and deviation are reported as well, and a
            // deviation could pass for the shortest time.
            if (run.run_type != Run::RT_Iteration) continue;
            // All benchmarks bear the name "work", so the family index, which follows the order of
            // registration, has to tell them apart.
            double& shortest = nanoseconds[run.family_index];
            shortest = std::min(shortest, run.GetAdjustedRealTime());
        }
    }

    std::vector<double> nanoseconds;
};

std::vector<double> shortestTimes(const std::vector<bench::Work>& works)
{
    constexpr int repetitions = 7;
    // Benchmarks of an earlier call would run again, shift the indexes and refer to works that are
    // gone.
    benchmark::ClearRegisteredBenchmarks();
    for (const auto& work : works)
        benchmark::RegisterBenchmark("work",
                                     [&work](benchmark::State& state) {
                                         for (auto _ : state) work();
                                     })
            ->Repetitions(repetitions)
            ->MinTime(0.1)
            ->UseRealTime(); // some work is waiting for the server
    ShortestTimes times(works.size());
    benchmark::RunSpecifiedBenchmarks(&times);
    return times.nanoseconds;
}

// In a process of its own: no topic finds what another has left behind. False when a goal was missed.
bool measureApart(const Topic& topic)
{
    std::fflush(nullptr); // or the child would print it again
    const pid_t child = fork();
    if (child == 0) {
        topic.measure();
        std::fflush(nullptr);
        const bool found = testing::UnitTest::GetInstance()->ad_hoc_test_result().Passed(); // what players looked for
        // _Exit runs no exit handlers or static destructors on the state inherited from the
        // parent. It needn't flush the streams either, hence the fflush above.
        std::_Exit(allGoalsMet && found ? EXIT_SUCCESS : EXIT_FAILURE);
    }
    int end = 0;
    waitpid(child, &end, 0);
    if (!WIFEXITED(end)) std::printf("%s: ended by signal %d\n", topic.name.c_str(), WTERMSIG(end));
    // Zero means a normal exit with EXIT_SUCCESS; a missed goal, a failed check and a signal all
    // give something else.
    return end == 0;
}

double megabytesOf(std::string_view field)
{
    std::ifstream status("/proc/self/status");
    // With "VmRSS:  2048 kB" the result is 2: stod skips the blanks and stops before the unit, and
    // kilobytes become megabytes. A missing field gives 0.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(field)) return std::stod(line.substr(field.size())) / 1024;
    return 0;
}

} // namespace

bool bench::list(const char* topic, void (*measure)())
{
    topics().push_back({topic, measure});
    return true;
}

double bench::megabytesUsed() { return megabytesOf("VmRSS:"); }
double bench::mostMegabytesUsed() { return megabytesOf("VmHWM:"); }

double bench::megabytesAllocated()
{
    // Blocks that malloc maps on their own aren't part of uordblks, so hblkhd is added.
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20);
}

double bench::millisecondsWorked()
{
    timespec time{};
    // This clock counts the processor time of the calling thread, so waiting and the work of other
    // threads are left out. 2 s and 500,000,000 ns give 2500.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

void bench::figure(const std::string& name, double value, Goal goal, double limit, const std::string& unit)
{
    // A value equal to the limit meets the goal; a NaN fails either kind.
    const bool isMet = goal == Goal::AtMost ? value <= limit : value >= limit;
    allGoalsMet = allGoalsMet && isMet;
    std::printf("%-70s %10.4g %-6s at %s %g%s\n", name.c_str(), value, unit.c_str(),
                goal == Goal::AtMost ? "most" : "least", limit, isMet ? "" : "   MISSED");
    std::fflush(stdout);
}

void bench::ratio(const std::string& name, double atMost, const Work& work, const Work& yardstick)
{
    // Both are timed in one run, so that they can take turns. 300 ns against 200 ns gives 1.5.
    const auto times = shortestTimes({work, yardstick});
    figure(name, times[0] / times[1], Goal::AtMost, atMost, "times");
}

void bench::milliseconds(const std::string& name, double atMost, const Work& work)
{
    // The times are in nanoseconds: 2,500,000 becomes 2.5 ms.
    figure(name, shortestTimes({work})[0] / 1e6, Goal::AtMost, atMost, "ms");
}

int main(int count, char** arguments)
{
    // Works take turns, so that a slow moment of the machine meets all of them.
    char program[] = "bench", takeTurns[] = "--benchmark_enable_random_interleaving=true";
    char* options[] = {program, takeTurns, nullptr};
    int optionCount = 2;
    benchmark::Initialize(&optionCount, options);

    engine::Log::setPrinted(engine::Log::Error);   // the figures stand alone
    engine::DeferredImage::setDecodingAhead(true); // unlike in tests
    const std::string wanted = count > 1 ? arguments[1] : "";
    std::ranges::sort(topics(), {}, &Topic::name);
    std::erase_if(topics(), [&](const Topic& topic) { return topic.name.find(wanted) == std::string::npos; });
    if (topics().empty()) std::fprintf(stderr, "No topic's name contains %s.\n", wanted.c_str());
    bool good = !topics().empty();
    // measureApart() stands before the &&, so the remaining topics still run after a miss.
    for (const Topic& topic : topics()) good = measureApart(topic) && good;
    return good ? EXIT_SUCCESS : EXIT_FAILURE;
}
