/*
 * Takes the place of the C functions rename and mkdir in the whole test program, so that a
 * DiskWatch can look on or refuse, and moves maps of files to and from folders and zips. Both
 * replacements ask first and then work through renameat and mkdirat, which aren't replaced and so
 * don't lead back here. The question is shared by all threads and guarded by the mutex.
 */
#include "tests/updates/Disk.h"

#include "tools/packer/Sources.h"
#include "tools/packer/Zip.h"

#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <sys/stat.h>

namespace fs = std::filesystem;

namespace {

std::mutex mutex;
const DiskWatch::Question* question = nullptr;

// False, with errno set, for what shall fail.
bool isAllowed(const char* target)
{
    // A question may itself rename files or make folders. Those calls pass unasked, or they would
    // ask without end. The flag belongs to one thread, so the others are still asked meanwhile.
    thread_local bool isAsking = false;
    std::unique_lock lock(mutex);
    if (!question || isAsking) return true;
    // Asked through a copy and without the lock, because a question may block for long, and other
    // threads must be able to go on renaming.
    const DiskWatch::Question ask = *question;
    lock.unlock();
    isAsking = true;
    // An answer of ENOSPC, for instance, makes rename return -1 with that errno, just as a full
    // disk would.
    errno = ask(target);
    isAsking = false;
    return errno == 0;
}

} // namespace

extern "C" int rename(const char* from, const char* to) noexcept
{
    return isAllowed(to) ? renameat(AT_FDCWD, from, AT_FDCWD, to) : -1;
}

extern "C" int mkdir(const char* path, mode_t mode) noexcept
{
    return isAllowed(path) ? mkdirat(AT_FDCWD, path, mode) : -1;
}

DiskWatch::DiskWatch(Question asked)
{
    const std::lock_guard lock(mutex);
    // There is room for one question, so two watches must not live at the same time.
    question = new Question(std::move(asked));
}

DiskWatch::~DiskWatch()
{
    const std::lock_guard lock(mutex);
    delete std::exchange(question, nullptr);
}

void writeFiles(const std::string& folder, const Texts& files)
{
    for (const auto& [path, content] : files) {
        // Folder and path are joined as they are, so the folder has to end with a slash.
        fs::create_directories(fs::path(folder + path).parent_path());
        std::ofstream(folder + path, std::ios::binary) << content;
    }
}

Texts readFiles(const std::string& folder)
{
    Texts files;
    std::error_code error;
    // With the error code a missing folder yields an empty map instead of an exception.
    for (fs::recursive_directory_iterator entry(folder, error), end; entry != end; entry.increment(error))
        if (entry->is_regular_file(error))
            files[entry->path().lexically_relative(folder)] = packer::readWhole(entry->path());
    return files;
}

std::string zipped(const Texts& files)
{
    std::map<std::string, engine::Bytes> entries;
    for (const auto& [path, content] : files) entries[path].assign(content.begin(), content.end());
    const engine::Bytes zip = packer::zipOf(entries);
    return {zip.begin(), zip.end()};
}
