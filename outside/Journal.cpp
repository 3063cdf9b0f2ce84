/*
 * Appends exchanges to a deque behind one mutex and keeps a running byte total beside it, so that
 * trimming needs no recount. An addition also wakes the waiting threads, which count again under
 * the lock. Readers get copies, which stay valid when entries are dropped.
 */
#include "outside/Journal.h"

#include <algorithm>
#include <chrono>
#include <iterator>

namespace outside {

namespace {

constexpr std::size_t mostBytes = 8 << 20;

// The same entry must give the same size when it goes as when it came, or bytes_ drifts.
std::size_t bytesOf(const Journal::Entry& entry)
{
    return sizeof entry + entry.path.size() + entry.sent.size() + entry.answered.size();
}

} // namespace

void Journal::add(Entry entry)
{
    {
        std::lock_guard lock(mutex_);
        bytes_ += bytesOf(entry);
        entries_.push_back(std::move(entry));
        // The newest entry stays, even if it alone exceeds the limit.
        while (bytes_ > mostBytes && entries_.size() > 1) {
            bytes_ -= bytesOf(entries_.front());
            entries_.pop_front();
        }
    }
    added_.notify_all();
}

std::vector<Journal::Entry> Journal::entries(std::string_view path) const
{
    std::lock_guard lock(mutex_);
    std::vector<Entry> found;
    std::ranges::copy_if(entries_, std::back_inserter(found),
                         [&](const Entry& entry) { return path.empty() || entry.path == path; });
    return found;
}

// Takes no lock: its callers hold mutex_, which can't be locked twice.
std::size_t Journal::countOf(std::string_view path) const { return std::ranges::count(entries_, path, &Entry::path); }

std::size_t Journal::count(std::string_view path) const
{
    std::lock_guard lock(mutex_);
    return countOf(path);
}

std::optional<Journal::Entry> Journal::last(std::string_view path) const
{
    std::lock_guard lock(mutex_);
    const auto found =
        std::find_if(entries_.rbegin(), entries_.rend(), [&](auto& entry) { return entry.path == path; });
    if (found == entries_.rend()) return std::nullopt;
    return *found;
}

void Journal::clear()
{
    std::lock_guard lock(mutex_);
    entries_.clear();
    bytes_ = 0;
}

bool Journal::wait(std::string_view path, std::size_t count, double seconds) const
{
    std::unique_lock lock(mutex_);
    // Checks before the first sleep too, so earlier entries count.
    return added_.wait_for(lock, std::chrono::duration<double>(seconds), [&] { return countOf(path) >= count; });
}

} // namespace outside
