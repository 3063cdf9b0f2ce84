/*
 * Splits the packed files into those that ship and those that are downloaded, and writes the
 * manifest that tells the game about both. First chooseDownloads fills downloads_ with the paths
 * of each package, then addManifest lists all files and moves the chosen ones from package_ to
 * network_. The order matters: the choice looks through the files in package_, and the manifest
 * needs them there too.
 */
#include "tools/packer/Packing.h"

#include "config/Settings.h"
#include "engine/graphics/Image.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "tools/packer/JsonText.h"
#include "tools/packer/Zip.h"

#include <webp/encode.h>

using engine::Bytes;

namespace packer {

namespace {

std::string digestOf(const Bytes& bytes)
{
    return ZvCryptUtils::MD5Digest(bytes.data(), static_cast<int>(bytes.size()));
}

// A picture that can't be read gives empty bytes. The encoder allocates its own buffer, so the
// result is copied before WebPFree gives that back.
Bytes webpOf(const Bytes& png)
{
    engine::Image image;
    uint8_t* encoded = nullptr;
    if (!image.init(png, false)) return {};
    const auto size =
        WebPEncodeLosslessRGBA(image.pixels(), image.width(), image.height(), image.width() * 4, &encoded);
    const Bytes bytes(encoded, encoded + size);
    WebPFree(encoded);
    return bytes;
}

} // namespace

// Their pictures also lie on the network one by one, for players who wear them before they have the package.
void Packing::chooseDownloads()
{
    if (!sources_.has("packages.tsv")) return;
    for (const Sheet::Row& row : sources_.sheet("packages.tsv", complaints_).rows) {
        bool found = false;
        for (const auto& [path, bytes] : package_.files()) {
            // A row with the wrong number of cells matches no file and so ends in the complaint
            // below, which therefore names the columns as well.
            if (row.cells.size() != 2 || !path.starts_with(row.cells[1])) continue;
            found = true;
            downloads_[row.cells[0]].insert(path);
            // The single WebP pictures are made from the PNG files while these are still in the
            // package.
            if (path.ends_with(".png")) network_.add(engine::Files::asWebp(path), webpOf(bytes));
        }
        if (!found) complaints_.add(row.place, "no file begins so; the columns are: package, path");
    }
}

// The release that this package starts from: every file as it is stored, also those that are downloaded.
void Packing::addManifest()
{
    const Settings& values = settings();
    JsonText manifest;
    manifest.open();
    manifest.text("version", order_.version);
    manifest.text("packageUrl", values.addresses.contentNetwork);
    manifest.text("apkVersion", values.application.version);
    manifest.text("initResVersion", order_.version);
    manifest.number("initResSize", 0);
    manifest.open("assets");
    // Has to come before the downloads are moved, as the files leave package_ then and would be
    // missing from the list.
    for (const auto& [path, bytes] : package_.files()) {
        manifest.open(path.c_str());
        manifest.text("md5", digestOf(bytes));
        manifest.number("size", static_cast<double>(bytes.size()));
        manifest.close();
    }
    manifest.close();

    manifest.open("initRes");
    for (const auto& [name, paths] : downloads_) {
        const std::string file = "packages/" + name + ".zip";
        manifest.open(name.c_str());
        // The move happens within this line: the digest is that of the very zip that was put on
        // the network.
        manifest.text("md5", digestOf(moveToNetwork(paths, file)));
        manifest.text("url", values.addresses.contentNetwork + file);
        manifest.close();
    }
    manifest.close();
    manifest.close();
    // Added last, so the manifest doesn't list itself.
    package_.add("version/project.manifest", manifest.take());
}

Bytes Packing::moveToNetwork(const std::set<std::string>& paths, const std::string& zipFile)
{
    std::map<std::string, Bytes> files;
    // Extracting takes the entry out of the package and hands over its bytes without copying them.
    for (const std::string& path : paths) files.insert(package_.files().extract(path));
    for (const auto& [path, bytes] : files) network_.add(path, bytes); // a repair fetches single files
    const Bytes zip = zipOf(files);
    if (zip.empty()) complaints_.add({zipFile}, "the package can't be zipped");
    network_.add(zipFile, zip);
    return zip;
}

} // namespace packer
