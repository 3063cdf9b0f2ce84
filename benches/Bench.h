#pragma once

#include <functional>
#include <string>

// Rows of ./bench: a name, a figure and its goal. One function for each topic, which runs in a process of its own,
// prepares what it needs and measures:
//
//     BENCH(shop)
//     {
//         const auto goods = manyGoods();
//         ratio("Sorting 1 000 goods, against std::sort", 1.5, [&] { sortGoods(goods); }, [&] { plainSort(goods); });
//     }
//
// `./bench shop` runs the functions whose name contains "shop".
#define BENCH(topic)                                                                                                   \
    static void bench_##topic();                                                                                       \
    static const bool topic##_isListed = ::bench::list(#topic, bench_##topic);                                         \
    static void bench_##topic()

namespace bench {

using Work = std::function<void()>;

// How many times as long as the yardstick some work takes. Prefer this: machines differ, and are busy.
void ratio(const std::string& name, double atMost, const Work& work, const Work& yardstick);
void milliseconds(const std::string& name, double atMost, const Work& work);

// Any other figure.
enum class Goal { AtMost, AtLeast };
void figure(const std::string& name, double value, Goal goal, double limit, const std::string& unit = "");

// Of this thread alone, whatever else the machine does.
double millisecondsWorked();
// Of the whole process.
double megabytesUsed();
double mostMegabytesUsed();
// What has been allocated and not freed: unlike the figures above it shows a small leak.
double megabytesAllocated();
// The same of new and delete alone, to the byte: the heap rounds blocks up as they happen to lie.
long bytesOfObjects();
long allocations(); // calls of new so far

bool list(const char* topic, void (*measure)());

} // namespace bench

using bench::figure, bench::milliseconds, bench::ratio;
