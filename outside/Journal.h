#pragma once

#include <condition_variable>
#include <cstddef>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace outside {

// What the client sent and got, in order, so that tests can read it and wait for it. It lives in memory only and
// forgets the oldest entries when it grows. Any thread may call everything.
class Journal {
public:
    struct Entry {
        std::string host; // "game", "cdn", "region" ...
        std::string path;
        std::string sent;     // the body as plain text
        std::string answered; // likewise; empty for files and dropped connections
        int status = 0;       // of the reply, 0 for a dropped connection
    };

    void add(Entry entry);

    // The entries of a path, or all of them.
    std::vector<Entry> entries(std::string_view path = {}) const;
    std::size_t count(std::string_view path) const;
    std::optional<Entry> last(std::string_view path) const;
    void clear();

    // Waits until a path was asked for `count` times since the start or the last clear(). False after `seconds`.
    bool wait(std::string_view path, std::size_t count = 1, double seconds = 10) const;

private:
    std::size_t countOf(std::string_view path) const;

    mutable std::mutex mutex_;
    mutable std::condition_variable added_;
    std::deque<Entry> entries_;
    std::size_t bytes_ = 0;
};

} // namespace outside
