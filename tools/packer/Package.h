#pragma once

#include "engine/data/Files.h"

#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

namespace packer {

// Results of slow work, kept in a folder between runs under a digest of what they were made from.
class Cache {
public:
    explicit Cache(std::string folder);

    // `content` is everything that the result depends on.
    engine::Bytes get(const std::string& content, const std::function<engine::Bytes()>& make);
    // Removes what this run didn't ask for.
    void tidy() const;

private:
    std::string folder_;
    std::mutex mutex_;
    std::set<std::string> used_;
};

// The files of a package while it is made. May be filled from several threads.
class Package {
public:
    void add(const std::string& path, engine::Bytes bytes);
    void add(const std::string& path, const std::string& text);
    bool has(const std::string& path) const;
    std::map<std::string, engine::Bytes>& files() { return files_; }

    // Makes the folder hold these files and no others. Files that are the same already stay untouched. Returns how many
    // were written, or -1 when a file can't be.
    int write(const std::string& folder) const;

private:
    mutable std::mutex mutex_;
    std::map<std::string, engine::Bytes> files_;
};

// Runs all of it on all processors and returns when everything is done.
void runAll(const std::vector<std::function<void()>>& jobs);

} // namespace packer
