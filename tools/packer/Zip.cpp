/*
 * Packs named byte blocks into a zip archive through a temporary file, removed again before the
 * bytes are returned.
 */
#include "tools/packer/Zip.h"

#include "tools/packer/Sources.h"

#include <filesystem>
#include <minizip/zip.h>
#include <unistd.h>

namespace packer {

engine::Bytes zipOf(const std::map<std::string, engine::Bytes>& files)
{
    // The library writes only to files.
    std::string path = std::filesystem::temp_directory_path() / "zip-XXXXXX";
    const int descriptor = mkstemp(path.data());
    if (descriptor < 0) return {};
    // Only the unique name is needed; zipOpen opens the file itself.
    close(descriptor);

    const zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    bool good = true;
    for (const auto& [name, bytes] : files) {
        zip_fileinfo info{};
        // Months count from 0 but days from 1. A constant date keeps the clock out of the bytes.
        info.tmz_date.tm_mday = 1;
        good = good &&
               zipOpenNewFileInZip(zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                   Z_DEFAULT_COMPRESSION) == ZIP_OK &&
               zipWriteInFileInZip(zip, bytes.data(), bytes.size()) == ZIP_OK && zipCloseFileInZip(zip) == ZIP_OK;
    }
    // zipClose comes first so that it runs even after a failure. It writes the central directory,
    // so reading must wait.
    good = zipClose(zip, nullptr) == ZIP_OK && good;
    const std::string bytes = good ? readWhole(path) : "";
    std::filesystem::remove(path);
    return {bytes.begin(), bytes.end()};
}

} // namespace packer
