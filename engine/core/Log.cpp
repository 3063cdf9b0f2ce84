/*
 * Stores log lines in a bounded queue and prints those of sufficient priority to stderr.
 * Everything ends in write(), which locks the shared state; print() formats its text before that.
 */
#include "engine/core/Log.h"

#include <cstdarg>
#include <cstdio>
#include <deque>
#include <mutex>

namespace engine::Log {
namespace {

constexpr std::size_t Kept = 2000;

struct State {
    std::mutex mutex;
    std::deque<Line> lines;
    int printed = Info;
};

State& state()
{
    static auto* s = new State;
    return *s;
}

} // namespace

void write(int priority, std::string_view tag, std::string_view text)
{
    State& s = state();
    const std::lock_guard lock(s.mutex);
    // The oldest line makes room, so the queue never exceeds 2000.
    if (s.lines.size() == Kept) s.lines.pop_front();
    s.lines.push_back({priority, std::string(tag), std::string(text)});
    if (priority < s.printed) return;
    // The mask keeps the index within the eight letters; Info, 4, gives I. Lengths are passed
    // because a string_view need not end in a zero.
    std::fprintf(stderr, "%c/%.*s: %.*s\n", "??VDIWEF"[priority & 7], static_cast<int>(tag.size()), tag.data(),
                 static_cast<int>(text.size()), text.data());
}

void print(int priority, const char* tag, const char* format, ...)
{
    va_list arguments, again;
    va_start(arguments, format);
    // The first vsnprintf only measures and uses up its argument list, so the second needs a copy.
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    // A formatting error gives a negative length and thus an empty text.
    std::string text(length > 0 ? length : 0, '\0');
    std::vsnprintf(text.data(), text.size() + 1, format, again);
    va_end(again);
    va_end(arguments);
    write(priority, tag, text);
}

void assertionFailed(const char* file, const char* operation, int line)
{
    print(Error, "assert", "%s function:%s line:%d", file, operation, line);
}

std::vector<Line> recent()
{
    State& s = state();
    const std::lock_guard lock(s.mutex);
    return {s.lines.begin(), s.lines.end()};
}

void clearRecent()
{
    State& s = state();
    const std::lock_guard lock(s.mutex);
    s.lines.clear();
}

void setPrinted(int lowestPriority)
{
    State& s = state();
    const std::lock_guard lock(s.mutex);
    s.printed = lowestPriority;
}

} // namespace engine::Log
