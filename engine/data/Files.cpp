#include "engine/data/Files.h"

#include <cstdio>
#include <filesystem>

namespace fs = std::filesystem;

namespace engine {
namespace {

std::unique_ptr<Files>& installed()
{
    static auto* files = new std::unique_ptr<Files>(std::make_unique<Files>());
    return *files;
}

std::string withSlash(std::string folder)
{
    if (!folder.empty() && !folder.ends_with('/')) folder += '/';
    return folder;
}

bool isFile(const std::string& path)
{
    std::error_code error;
    return fs::is_regular_file(path, error);
}

Bytes readWhole(const std::string& path)
{
    Bytes bytes;
    std::FILE* file = path.empty() ? nullptr : std::fopen(path.c_str(), "rb");
    if (!file) return bytes;
    std::error_code error;
    const auto size = fs::file_size(path, error);
    if (!error) bytes.resize(size);
    bytes.resize(std::fread(bytes.data(), 1, bytes.size(), file));
    std::fclose(file);
    return bytes;
}

} // namespace

Files& Files::get() { return *installed(); }

void Files::install(std::unique_ptr<Files> files) { installed() = std::move(files); }

Files::Files() = default;
Files::~Files() = default;

void Files::setPackageRoot(std::string folder)
{
    packageRoot_ = withSlash(std::move(folder));
    purgeCachedPaths();
}

void Files::setWritablePath(std::string folder)
{
    writablePath_ = withSlash(std::move(folder));
    createFolder(writablePath_);
}

Bytes Files::read(const std::string& name) { return readWhole(fullPath(name)); }

std::string Files::readText(const std::string& name)
{
    const Bytes bytes = readRaw(name);
    return {bytes.begin(), bytes.end()};
}

Bytes Files::readRaw(const std::string& name) { return readWhole(fullPath(name)); }

std::string Files::exactPath(const std::string& name)
{
    if (name.empty()) return {};
    if (isAbsolute(name)) return isFile(name) ? name : std::string();

    const std::lock_guard lock(mutex_);
    if (const auto found = found_.find(name); found != found_.end()) return found->second;
    const auto at = [&](const std::string& folder) {
        const std::string path = (isAbsolute(folder) ? folder : packageRoot_ + folder) + name;
        return isFile(path) ? found_[name] = path : std::string();
    };
    for (const std::string& folder : searchPaths_) {
        if (std::string path = at(folder); !path.empty()) return path;
    }
    return at({});
}

std::string Files::fullPath(const std::string& name)
{
    std::string path = exactPath(name);
    if (path.empty() && name.ends_with(".png")) path = exactPath(name.substr(0, name.size() - 4) + ".webp");
    return path;
}

std::string Files::relativeTo(std::string_view file, std::string_view name)
{
    return std::string(file.substr(0, file.rfind('/') + 1)).append(name);
}

std::string Files::asWebp(std::string path)
{
    if (const std::size_t ending = path.rfind(".png"); ending != std::string::npos)
        path.replace(ending, std::string::npos, ".webp");
    return path;
}

std::vector<std::string> Files::searchPaths() const
{
    const std::lock_guard lock(mutex_);
    return searchPaths_;
}

void Files::setSearchPaths(std::vector<std::string> paths)
{
    const std::lock_guard lock(mutex_);
    searchPaths_ = std::move(paths);
    found_.clear();
}

void Files::addSearchPath(std::string path, bool front)
{
    const std::lock_guard lock(mutex_);
    searchPaths_.insert(front ? searchPaths_.begin() : searchPaths_.end(), std::move(path));
    found_.clear();
}

void Files::purgeCachedPaths()
{
    const std::lock_guard lock(mutex_);
    found_.clear();
}

bool Files::folderExists(const std::string& path) const
{
    std::error_code error;
    return fs::is_directory(isAbsolute(path) ? path : packageRoot_ + path, error);
}

bool Files::createFolder(const std::string& path) const
{
    std::error_code error;
    fs::create_directories(path, error);
    return fs::is_directory(path, error);
}

bool Files::removeFolder(const std::string& path) const
{
    std::error_code error;
    fs::remove_all(path, error);
    return !error;
}

bool Files::removeFile(const std::string& path) const
{
    std::error_code error;
    fs::remove(path, error);
    return !error;
}

bool Files::rename(const std::string& from, const std::string& to) const
{
    return std::rename(from.c_str(), to.c_str()) == 0;
}

int64_t Files::fileSize(const std::string& name)
{
    std::error_code error;
    const auto size = fs::file_size(fullPath(name), error);
    return error ? 0 : static_cast<int64_t>(size);
}

bool Files::writeText(std::string_view text, const std::string& path) const
{
    return writeBytes(text.data(), text.size(), path);
}

bool Files::writeBytes(const void* data, std::size_t size, const std::string& path) const
{
    // A reader never meets half a file.
    const std::string unfinished = path + ".part";
    std::FILE* file = std::fopen(unfinished.c_str(), "wb");
    if (!file) return false;
    const bool written = std::fwrite(data, 1, size, file) == size;
    if (std::fclose(file) != 0 || !written || !rename(unfinished, path)) {
        removeFile(unfinished);
        return false;
    }
    return true;
}

std::vector<std::string> Files::listRecursively(const std::string& folder) const
{
    std::vector<std::string> paths;
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
    for (; entry != fs::recursive_directory_iterator(); entry.increment(error))
        paths.push_back(entry->is_directory(error) ? withSlash(entry->path()) : entry->path().string());
    return paths;
}

} // namespace engine
