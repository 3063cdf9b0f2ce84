#pragma once

#include <mutex>
#include <set>
#include <string>
#include <tuple>
#include <vector>

namespace packer {

// Where something is written, for messages. Line 0 stands for the whole file.
struct Place {
    std::string file;
    int line = 0;

    std::string text() const { return line > 0 ? file + ":" + std::to_string(line) : file; }
};

// What is wrong in the sources. Everything is collected, so that one run shows all of it.
class Complaints {
public:
    void add(const Place& place, std::string what);
    bool empty() const;
    // "file:line: what is wrong", by file and line, each once.
    std::vector<std::string> lines() const;

private:
    mutable std::mutex mutex_;
    std::set<std::tuple<std::string, int, std::string>> all_;
};

} // namespace packer
