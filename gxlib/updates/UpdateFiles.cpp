/*
 * Unpacks downloaded zips, moves the unpacked files into place and helps to judge names and
 * digests on the way. Unpacking goes entry by entry, and a name passes isSafeName before a path is
 * made of it. Moving renames files one by one and leaves the manifest for last, so that a new
 * manifest doesn't stand beside files that are still to come. Both stop at the first failure and
 * hand it up as an Outcome, whose system error tells a full device from a bad zip.
 */
#include "gxlib/updates/UpdateFiles.h"

#include "engine/data/Files.h"
#include "framework/crypto/ZvCryptUtils.h"

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <minizip/unzip.h>

using engine::Files;

namespace gxlib::updateFiles {
namespace {

constexpr std::size_t LongestName = 511;
constexpr uint64_t MostUnpacked = 4'000'000'000; // bytes of a whole zip, in which a few may stand for a thousand

// Also while such a file is being written under a longer name.
bool isReserved(std::string_view name)
{
    return name.starts_with('@') || name.starts_with(VersionFile) || name.starts_with(Manifest) ||
           name.starts_with(PackageRecord);
}

// 0, or the system's error.
int createFolderOf(const std::string& path)
{
    // Cutting at the last slash serves files and folders alike: "upgrade/a/b.png" and "upgrade/a/"
    // both create "upgrade/a". A folder that exists already is no error.
    std::error_code error;
    std::filesystem::create_directories(path.substr(0, path.rfind('/')), error);
    return error.value();
}

// The number tells which step of the unpacking failed. A system error is passed only where the
// system gave one, since isDeviceFull goes by it.
Outcome zipError(int number, const std::string& text, int systemError = 0)
{
    return {" DecompressError " + std::to_string(number) + " : " + text, systemError};
}

std::string withErrno(const std::string& text, int code) { return text + " (errno: " + std::to_string(code) + ')'; }

Outcome notWritten(const std::string& target, int code)
{
    return zipError(8, withErrno(" can not create decompress destination file " + target, code), code);
}

// The code is the zip library's and no errno, so it goes into the text alone.
Outcome notRead(const std::string& name, int code)
{
    return zipError(9, " can not read zip file " + name + ", error code is " + std::to_string(code));
}

Outcome copyEntry(unzFile zip, const std::string& name, const std::string& target)
{
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(target.c_str(), "wb"), &std::fclose);
    if (!file) return notWritten(target, errno);
    char buffer[8192];
    // 0 is the end of the entry, a negative count an error of the library.
    while (const int count = unzReadCurrentFile(zip, buffer, sizeof buffer)) {
        if (count < 0) return notRead(name, count);
        // The block is written as one item, so anything but 1 means that it was cut short.
        if (std::fwrite(buffer, count, 1, file.get()) != 1) return notWritten(target, errno);
    }
    // Buffered bytes may reach the disk only now, so a full device can show first at closing. The
    // pointer is released before, or the file would be closed twice.
    if (std::fclose(file.release()) != 0) return notWritten(target, errno);
    return {};
}

// The library gives no more than an entry has announced.
Outcome unpackEntry(unzFile zip, const std::string& folder, uint64_t& unpacked)
{
    char letters[LongestName + 1] = "";
    unz_file_info info{};
    // The library cuts a longer name to fit the buffer, hence the check of its announced size. The
    // name is judged in its full length, so that a zero byte inside it is noticed, too. The sum
    // runs over the whole zip and is checked before writing: after 3,000,000,000 bytes, an entry
    // of 1,500,000,000 is refused.
    if (unzGetCurrentFileInfo(zip, &info, letters, sizeof letters, nullptr, 0, nullptr, 0) != UNZ_OK ||
        info.size_filename > LongestName || !isSafeName({letters, info.size_filename}) ||
        (unpacked += info.uncompressed_size) > MostUnpacked)
        return zipError(4, " can not read compressed file info");

    const std::string name = letters, target = folder + name;
    const bool isFolder = name.ends_with('/');
    // Done for files as well, because a zip needn't have entries for its folders.
    if (const int code = createFolderOf(target))
        return zipError(isFolder ? 5 : 6, withErrno(" can not create directory " + target, code), code);
    if (isFolder) return {};

    if (const int code = unzOpenCurrentFile(zip); code != UNZ_OK)
        return zipError(7, withErrno(" can not extract file " + name, code));
    if (Outcome copied = copyEntry(zip, name, target); !copied) return copied;
    // The checksum is compared here, but only of an entry that was as long as it said.
    const int code = unzeof(zip) == 1 ? unzCloseCurrentFile(zip) : UNZ_BADZIPFILE;
    return code == UNZ_OK ? Outcome() : notRead(name, code);
}

// Nothing but the closing record. The library refuses to open that.
bool isEmptyZip(const std::string& path)
{
    // The signature and eighteen zeros make 22 bytes: no entries and no comment. The size is
    // compared first, so that a big file isn't read for this.
    const std::string record = "PK\5\6" + std::string(18, '\0');
    return Files::get().fileSize(path) == std::ssize(record) && Files::get().readText(path) == record;
}

Outcome unpackAll(const std::string& zipPath, const std::string& folder, const Progress& progress)
{
    if (zipPath.find_first_of("/\\") == std::string::npos)
        return zipError(1, "no root path specified for zip file " + zipPath);
    const std::unique_ptr<void, int (*)(unzFile)> zip(unzOpen(zipPath.c_str()), &unzClose);
    if (!zip && isEmptyZip(zipPath)) return {};
    if (!zip) return zipError(2, "can not open downloaded zip file " + zipPath);
    unz_global_info info{};
    if (unzGetGlobalInfo(zip.get(), &info) != UNZ_OK) return zipError(3, "can not read file global info of " + zipPath);

    uint64_t bytes = 0;
    // Opening the zip has already selected the first entry, so the step to the next one comes
    // after the work and is left out after the last. With three entries there are two steps and
    // three reports of progress.
    for (std::size_t entry = 1; entry <= info.number_entry; ++entry) {
        if (Outcome unpacked = unpackEntry(zip.get(), folder, bytes); !unpacked) return unpacked;
        if (progress) progress(entry, info.number_entry);
        if (entry < info.number_entry && unzGoToNextFile(zip.get()) != UNZ_OK)
            return zipError(10, " can not read next file for decompressing");
    }
    return {};
}

Outcome moveFile(const std::string& from, const std::string& to)
{
    int code = createFolderOf(to);
    if (code == 0 && !Files::get().rename(from, to)) code = errno;
    return code == 0 ? Outcome() : Outcome{withErrno("Unable to move file " + from, code), code};
}

} // namespace

std::string storageFolder() { return Files::get().writablePath() + "upgrade/"; }

bool dateStorage(const std::string& folder)
{
    Files& files = Files::get();
    if (files.exists(folder + Manifest)) return true;
    const std::string manifest = files.readText(std::filesystem::absolute(files.packageRoot() + PackagedManifest));
    // An empty text counts as a failure, so no empty manifest is stored.
    return !manifest.empty() && files.writeText(manifest, folder + Manifest);
}

std::string folderBeside(std::string folder, std::string_view suffix)
{
    // The suffix goes in before the closing slash, so the folder must not be empty.
    return folder.insert(folder.size() - 1, suffix);
}

bool isSafeName(std::string_view name)
{
    if (name.empty() || name.size() > LongestName || isReserved(name)) return false;
    if (name.find('\\') != name.npos || name.find('\0') != name.npos) return false;
    // With a slash at both ends, one search finds a step wherever it stands: "../a" becomes
    // "/../a/" and is refused, "a..b" becomes "/a..b/" and passes. An absolute "/a" shows as
    // "//a/".
    const std::string steps = '/' + std::string(name) + (name.ends_with('/') ? "" : "/");
    return steps.find("//") == name.npos && steps.find("/./") == name.npos && steps.find("/../") == name.npos;
}

std::string escapePath(std::string_view path)
{
    std::string escaped;
    for (const char letter : path) {
        // Letters beyond ASCII may be negative as char, which isalnum must not be given. They are
        // escaped byte by byte, while slashes stay, so that folders remain folders.
        const bool isPlain =
            letter > 0 && (std::isalnum(letter) || std::string_view("/-._~").find(letter) != path.npos);
        escaped += isPlain ? std::string(1, letter) : '%' + ZvCryptUtils::hexEncode({letter});
    }
    return escaped;
}

std::string digestOf(const std::string& path)
{
    if (Files::get().exactPath(path).empty()) return {};
    return ZvCryptUtils::MD5Digest(Files::get().readText(path));
}

bool Outcome::isDeviceFull() const { return systemError == ENOSPC; }

Outcome decompress(const std::string& zipPath, const std::string& folder, const Progress& progress)
{
    const Outcome outcome = unpackAll(zipPath, folder, progress);
    // Otherwise a half unpacked folder could pass for a finished one.
    if (!outcome) Files::get().removeFolder(folder);
    return outcome;
}

Outcome moveFiles(const std::string& from, const std::string& to, const Progress& progress,
                  const std::function<bool(const std::string&)>& wanted)
{
    Files& files = Files::get();
    // The names are gathered before the first move, which would change the folder under the
    // listing. Each is what follows `from`: "upgrade_temp/a/b.png" without its first 13 letters is
    // "a/b.png".
    std::vector<std::string> names;
    for (const std::string& path : files.listRecursively(from))
        if (std::string name = path.substr(from.size()); !name.ends_with('/') && !isReserved(name))
            names.push_back(std::move(name));
    // The loop above has skipped it as a reserved name. The other reserved files aren't moved and
    // go with the folder.
    if (files.exists(from + Manifest)) names.emplace_back(Manifest);

    Outcome outcome;
    for (std::size_t i = 0; outcome && i < names.size(); ++i) {
        // A refused file still counts as progress, and it stays behind to be removed with the
        // folder.
        if (!wanted || wanted(names[i])) outcome = moveFile(from + names[i], to + names[i]);
        if (progress) progress(i + 1, names.size());
    }
    files.purgeCachedPaths(); // or the files would go on being found where they were
    if (outcome) files.removeFolder(from);
    return outcome;
}

} // namespace gxlib::updateFiles
