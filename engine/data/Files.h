#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

using Bytes = std::vector<unsigned char>;

// Finds and reads files. The application may install its own, derived from this. Everything may be called from several
// threads at once. A full path is search path + name, nothing normalised; a relative search path counts from the
// package root. A miss is never remembered, since files arrive while the game runs.
class Files {
public:
    static Files& get();
    // Replaces the present object, which dies. Roots and search paths are the new object's own.
    static void install(std::unique_ptr<Files> files);

    Files();
    virtual ~Files();

    // Where the application package and the player's own files lie; both end in "/". The writable folder is created.
    void setPackageRoot(std::string folder);
    const std::string& packageRoot() const { return packageRoot_; }
    void setWritablePath(std::string folder);
    const std::string& writablePath() const { return writablePath_; }

    // Whole file. Missing, unreadable and empty look alike: no bytes.
    virtual Bytes read(const std::string& name);
    std::string readText(const std::string& name);
    // The bytes as they are stored, without what a derived class does to them.
    Bytes readRaw(const std::string& name);

    // "" when the file doesn't exist. A missing name ending in ".png" is answered by the same name with ".webp".
    std::string fullPath(const std::string& name);
    // The exact name only, without the answer by ".webp".
    std::string exactPath(const std::string& name);
    bool exists(const std::string& name) { return !fullPath(name).empty(); }
    static bool isAbsolute(std::string_view path) { return path.starts_with('/'); }
    static std::string relativeTo(std::string_view file, std::string_view name);
    // From the last ".png" on the path becomes ".webp", the form in which pictures travel.
    static std::string asWebp(std::string path);

    std::vector<std::string> searchPaths() const;
    void setSearchPaths(std::vector<std::string> paths);
    void addSearchPath(std::string path, bool front = false);
    // Forgets where files were found.
    void purgeCachedPaths();

    // Success is true; an existing folder and a missing file to remove are successes.
    bool folderExists(const std::string& path) const;
    bool createFolder(const std::string& path) const;
    bool removeFolder(const std::string& path) const;
    bool removeFile(const std::string& path) const;
    bool rename(const std::string& from, const std::string& to) const;
    int64_t fileSize(const std::string& name);
    bool writeText(std::string_view text, const std::string& path) const;
    bool writeBytes(const void* data, std::size_t size, const std::string& path) const;
    // Everything below the folder, full paths; folders end in "/" and come before their content.
    std::vector<std::string> listRecursively(const std::string& folder) const;

private:
    std::string find(const std::string& name);

    std::string packageRoot_, writablePath_;
    mutable std::mutex mutex_;
    std::vector<std::string> searchPaths_;
    std::map<std::string, std::string, std::less<>> found_;
};

} // namespace engine
