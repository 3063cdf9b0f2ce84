/*
 * Holds the files of a package in memory, brings a folder in line with them, keeps slow results
 * between runs and spreads jobs over threads. Jobs started by runAll() may call Cache::get() and
 * Package::add() at the same time, since both lock their shared state. Cache::tidy() and
 * Package::write() take no lock, so they have to wait until the jobs are done.
 */
#include "tools/packer/Package.h"

#include "framework/crypto/ZvCryptUtils.h"
#include "tools/packer/Sources.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <thread>
#include <unistd.h>

namespace packer {

namespace {

// To be raised when the same sources shall give other pictures or sounds than before.
constexpr char makersVersion[] = "1";

engine::Bytes readBytes(const std::string& path)
{
    const std::string text = readWhole(path);
    return {text.begin(), text.end()};
}

// Whoever reads the file meanwhile sees the old content or the new one.
bool writeFile(const std::string& path, const engine::Bytes& bytes)
{
    // The draft lies beside its target because a rename can replace a file in one step only within
    // one file system. The process number keeps two packers from writing into the same draft.
    const std::string draft = path + "." + std::to_string(getpid()) + ".new";
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
    {
        std::ofstream file(draft, std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        // Flushing here brings a write error, such as a full disk, to light before the draft
        // replaces the old file.
        if (!file.flush()) return false;
    }
    std::filesystem::rename(draft, path, error);
    return !error;
}

} // namespace

Cache::Cache(std::string folder) : folder_(std::move(folder)) {}

engine::Bytes Cache::get(const std::string& content, const std::function<engine::Bytes()>& make)
{
    // With the version in front of the content, raising it changes every name, so nothing kept
    // earlier is found again.
    const std::string name = ZvCryptUtils::hexEncode(ZvCryptUtils::SHA256Digest(makersVersion + content)).substr(0, 40);
    {
        // The lock covers only the set of names. Reading and making happen outside it, or slow
        // jobs would wait for each other.
        std::lock_guard lock(mutex_);
        used_.insert(name);
    }
    const std::string path = folder_ + "/" + name;
    engine::Bytes bytes = readBytes(path);
    // An empty result counts as not kept, so it is made anew each time.
    if (bytes.empty()) {
        bytes = make();
        writeFile(path, bytes);
    }
    return bytes;
}

void Cache::tidy() const
{
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder_, error))
        if (!used_.contains(entry.path().filename())) std::filesystem::remove(entry.path(), error);
}

void Package::add(const std::string& path, engine::Bytes bytes)
{
    std::lock_guard lock(mutex_);
    // A later file with the same path replaces the earlier one.
    files_[path] = std::move(bytes);
}

void Package::add(const std::string& path, const std::string& text)
{
    add(path, engine::Bytes(text.begin(), text.end()));
}

bool Package::has(const std::string& path) const
{
    std::lock_guard lock(mutex_);
    return files_.contains(path);
}

int Package::write(const std::string& folder) const
{
    namespace fs = std::filesystem;
    std::error_code error;
    fs::create_directories(folder, error);
    // Collected first and removed afterwards, so that the folder doesn't change under the
    // iterator.
    std::vector<fs::path> strangers;
    for (const auto& entry : fs::recursive_directory_iterator(folder, error))
        if (entry.is_regular_file() && !files_.contains(entry.path().lexically_relative(folder).generic_string()))
            strangers.push_back(entry.path());
    for (const fs::path& stranger : strangers) fs::remove(stranger, error);

    int written = 0;
    for (const auto& [path, bytes] : files_) {
        const std::string target = folder + "/" + path;
        // The size is compared first, which spares reading files that differ in length. A missing
        // file sets `error` and so gets written.
        if (fs::file_size(target, error) == bytes.size() && !error && readBytes(target) == bytes) continue;
        if (!writeFile(target, bytes)) return -1;
        ++written;
    }
    return written;
}

void runAll(const std::vector<std::function<void()>>& jobs)
{
    std::atomic<std::size_t> next = 0;
    const auto work = [&] {
        // Each thread takes the next free index until none is left. With 3 jobs and 8 threads,
        // five threads end at once.
        for (std::size_t i; (i = next++) < jobs.size();) jobs[i]();
    };
    // The processor count may be reported as 0. Declared last, the threads are destroyed first,
    // and that joins them while `next` and `work` still exist.
    std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency()));
    for (std::jthread& thread : threads) thread = std::jthread(work);
}

} // namespace packer
