#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

// What updates do with files. Nothing here keeps a state, and any thread may call it. Folders end in "/".
namespace gxlib::updateFiles {

inline constexpr char PackagedManifest[] = "version/project.manifest"; // of the application
inline constexpr char VersionFile[] = "version.manifest", Manifest[] = "project.manifest",
                      UnfinishedManifest[] = "project.manifest.temp", PackageRecord[] = "initRes.manifest";

// "upgrade/" in the writable folder: what lies there wins over the application package.
std::string storageFolder();
// Comes before any file is stored: the manifest beside it tells a newer application that the file is older. A folder
// without one gets the application's.
bool dateStorage(const std::string& folder);
// "upgrade/" and "_temp" give "upgrade_temp/".
std::string folderBeside(std::string folder, std::string_view suffix);

// Whether a name that came from the network may be joined to a folder: it stays inside, and is neither one of the files
// above nor one of the identifiers that begin with "@". The name of a folder may end in "/".
bool isSafeName(std::string_view name);
// As a part of an address.
std::string escapePath(std::string_view path);
// Of the bytes as they are stored; "" for a missing file. The path is a full one, and no ".webp" answers for it.
std::string digestOf(const std::string& path);

using Progress = std::function<void(std::size_t done, std::size_t total)>;

struct Outcome {
    std::string error; // empty: all went well
    int systemError = 0;

    explicit operator bool() const { return error.empty(); }
    bool isDeviceFull() const;
};

// The folder is the unpacking's own: after a failure it is gone.
Outcome decompress(const std::string& zipPath, const std::string& folder, const Progress& progress = {});

// Renames each file over its namesake, a manifest last, and removes the emptied folder. After a failure the rest stays
// where it is. Files that `wanted` refuses, by their relative path, are dropped.
Outcome moveFiles(const std::string& from, const std::string& to, const Progress& progress = {},
                  const std::function<bool(const std::string&)>& wanted = {});

} // namespace gxlib::updateFiles
