/*
 * Serves the game's files over HTTP and makes the manifests that list them. Publishing a release
 * surveys it once, hashing its files into a Published that isn't changed afterwards. Each request
 * takes the present one and works with it to the end, so a release published meanwhile can't mix
 * into the reply. The mutex guards only the pointer to it. Files are looked for in the release's
 * folder first, then in the packed folder, then in the package.
 */
#include "outside/cdn/ContentNetwork.h"

#include "engine/data/Files.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "outside/Journal.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <vector>

namespace outside {

namespace {

namespace fs = std::filesystem;

std::optional<std::string> readFile(const fs::path& path)
{
    std::error_code error;
    // A folder or a missing path gives nothing, while an empty file gives an empty text; callers
    // tell a 404 from an empty body by this.
    if (!fs::is_regular_file(path, error)) return std::nullopt;
    std::ostringstream content;
    content << std::ifstream(path, std::ios::binary).rdbuf();
    return content.str();
}

std::string unescaped(std::string_view text)
{
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        int letter = 0;
        // Needs two hex digits after the sign: "%41b" becomes "Ab", while "%4g" and a "%4" at the
        // end stay as they are.
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 3], letter, 16).ptr == &text[i + 3])
            i += 2;
        else
            letter = text[i];
        result += static_cast<char>(letter);
    }
    return result;
}

// Only a whole component counts, so "a..b/c" passes while "a/../b" and "/a" don't.
bool staysInFolder(const fs::path& path) { return path.is_relative() && std::ranges::find(path, "..") == path.end(); }

rapidjson::Document packagedManifest(const std::string& packageRoot)
{
    rapidjson::Document manifest;
    manifest.Parse(readFile(packageRoot + "version/project.manifest").value_or(""));
    // A missing or broken manifest becomes an empty object, since members can be looked up only in
    // an object.
    if (!manifest.IsObject()) manifest.SetObject();
    return manifest;
}

Json::ConstObject membersOf(const Json& object, const char* name)
{
    // Static because the returned view refers to it after the function has ended.
    static const Json none(rapidjson::kObjectType);
    return (object.HasMember(name) && object[name].IsObject() ? object[name] : none).GetObject();
}

Release releaseOf(const Json& manifest)
{
    Release release;
    // A member that isn't there leaves the release's own default.
    const auto read = [&](const char* name, std::string& text) {
        if (manifest.HasMember(name)) readJson(manifest[name], text);
    };
    read("version", release.version);
    read("apkVersion", release.applicationVersion);
    read("initResVersion", release.packagesVersion);
    for (const auto& package : membersOf(manifest, "initRes")) {
        const std::string name(textOf(package.name));
        release.packages[name] = "packages/" + name + ".zip";
    }
    return release;
}

// Four numbers, missing ones are 0.
std::array<int, 4> numbersOf(std::string_view version)
{
    // Reading stops at the first part that doesn't fit, so "1.2" gives 1, 2, 0, 0.
    std::array<int, 4> numbers{};
    std::sscanf(std::string(version).c_str(), "%d.%d.%d.%d", &numbers[0], &numbers[1], &numbers[2], &numbers[3]);
    return numbers;
}

// "bytes=1000-": downloads that go on where they stopped.
std::size_t startOf(std::string_view range)
{
    std::size_t start = 0;
    // Only the open form counts: "bytes=1000-" gives 1000, while "bytes=0-499" and "bytes=-500"
    // give 0, which means the whole file.
    if (range.starts_with("bytes=") && range.ends_with('-'))
        std::from_chars(range.data() + 6, range.data() + range.size(), start);
    return start;
}

} // namespace

// survey() reads the two folders and releaseOf() the packaged manifest, so those members have to
// be declared before published_, and listener_ after it, as handle() needs a release.
ContentNetwork::ContentNetwork(Journal& journal, const std::string& host, int port)
    : packageRoot_(engine::Files::get().packageRoot()), packedFolder_(packedFolder()),
      packaged_(packagedManifest(packageRoot_)), journal_(journal), published_(survey(releaseOf(packaged_))),
      listener_(
          "content network", [this](const HttpRequest& request) { return handle(request); }, host, port)
{
}

std::string ContentNetwork::packedFolder()
{
    // Puts the suffix before the closing slash: "assets/" becomes "assets-network/". An empty root
    // stays empty, as size() - 1 would wrap around.
    std::string folder = engine::Files::get().packageRoot();
    return folder.empty() ? folder : folder.insert(folder.size() - 1, "-network");
}

// --- releases ---

void ContentNetwork::publish(Release release)
{
    // Hashing may take long, so it is done before the lock and requests go on with the old release
    // meanwhile.
    auto surveyed = survey(std::move(release));
    std::lock_guard lock(mutex_);
    published_ = std::move(surveyed);
}

std::shared_ptr<const ContentNetwork::Published> ContentNetwork::published() const
{
    std::lock_guard lock(mutex_);
    return published_;
}

std::shared_ptr<const ContentNetwork::Published> ContentNetwork::survey(Release release) const
{
    const auto published = std::make_shared<Published>();
    std::error_code error;
    // With the error code a folder that isn't there gives no entries instead of an exception, so a
    // release may consist of packages and listed assets alone.
    for (const auto& entry : fs::recursive_directory_iterator(release.folder, error)) {
        const std::string path = entry.path().lexically_relative(release.folder);
        // These are left out of the list only; find() still serves them when asked.
        if (!entry.is_regular_file() || path.ends_with(".webp") || path.ends_with(".manifest")) continue;
        const std::string content = readFile(entry.path()).value_or("");
        published->assets[path] = {ZvCryptUtils::MD5Digest(content), content.size(), path.ends_with(".zip")};
    }
    // Packages are listed under "initRes", so they leave the assets. They are hashed through the
    // same find() that serves them, thus the digest fits what a client receives. A package that
    // isn't found gets the digest of an empty text.
    for (const auto& [name, path] : release.packages) {
        published->assets.erase(path);
        published->packages[name] = ZvCryptUtils::MD5Digest(find(release, path).value_or(""));
    }
    // Comes last so that digests named by the release win over those of files. Their size is
    // unknown here and given as 0.
    for (const auto& [path, digest] : release.assets) published->assets[path] = {digest, 0, path.ends_with(".zip")};
    // Moved only now, as the loops above still read it.
    published->release = std::move(release);
    return published;
}

bool ContentNetwork::isNewerThan(std::string_view version) const
{
    // Compared number by number: 1.10 is newer than 1.9, though as text it would come first. Equal
    // versions aren't newer.
    return numbersOf(published()->release.version) > numbersOf(version);
}

// --- requests ---

std::optional<std::string> ContentNetwork::find(const Release& release, const std::string& path) const
{
    if (!staysInFolder(path)) return std::nullopt;
    for (const std::string& folder : {release.folder, packedFolder_, packageRoot_}) {
        if (folder.empty()) continue;
        if (auto file = readFile(fs::path(folder) / path)) return file;
    }
    return std::nullopt;
}

HttpReply ContentNetwork::handle(const HttpRequest& request) const
{
    const auto present = published();
    // The path has to begin with a slash, which is cut off. It is decoded before find(), so that
    // "%2e%2e" is checked as "..".
    const std::string path = unescaped(request.path.substr(1));
    std::optional<std::string> file = find(present->release, path);
    // A manifest is made only when no file of that name was found; one lying in a folder goes
    // first.
    if (!file && path == "version.manifest") file = manifest(*present, addressFor(request), false);
    if (!file && path == "project.manifest") file = manifest(*present, addressFor(request), true);

    HttpReply reply{.status = file ? 200 : 404, .body = std::move(file).value_or(""), .headers = {}};
    // With 1000 bytes a start of 400 gives 206, the last 600 bytes and "bytes 400-999/1000". A
    // start of 1000 or more gives 416 and an empty body. Errors and a start of 0 are left as they
    // are.
    if (const std::size_t size = reply.body.size(), start = startOf(request.header("Range"));
        start > 0 && reply.status == 200) {
        reply.status = start < size ? 206 : 416;
        reply.body.erase(0, start);
        if (start < size)
            reply.headers.push_back("Content-Range: bytes " + std::to_string(start) + '-' + std::to_string(size - 1) +
                                    '/' + std::to_string(size));
    }
    journal_.add({.host = "cdn", .path = '/' + path, .sent = {}, .answered = {}, .status = reply.status});
    return reply;
}

std::string ContentNetwork::manifest(const Published& published, const std::string& address, bool withAssets) const
{
    const Release& release = published.release;
    JsonObject manifest, packages;
    manifest("version", release.version);
    manifest("packageUrl", address);
    manifest("apkVersion", release.applicationVersion);
    manifest("initResVersion", release.packagesVersion);
    manifest("initResSize", release.packagesMegabytes);
    // survey() has filled in a digest for each of these names, which at() relies on. Address and
    // path are joined without a slash between them.
    for (const auto& [name, path] : release.packages) {
        JsonObject package;
        package("md5", published.packages.at(name));
        package("url", address + path);
        packages(name, package);
    }
    manifest("initRes", packages);
    manifest("groupVersions", JsonObject());
    // The short manifest differs from the full one only in lacking these two members.
    if (withAssets) {
        manifest("assets", assetsOf(published));
        manifest("searchPaths", std::vector<std::string>());
    }
    return toJson(manifest);
}

JsonObject ContentNetwork::assetsOf(const Published& published) const
{
    JsonObject assets;
    // Packaged assets go in unchanged unless the release has its own entry for the path, so each
    // of the release's paths is listed once, with the new digest.
    for (const auto& [path, asset] : membersOf(packaged_, "assets"))
        if (!published.assets.contains(std::string(textOf(path)))) assets(textOf(path), asset);
    for (const auto& [path, asset] : published.assets) {
        JsonObject entry;
        entry("md5", asset.md5);
        entry("size", asset.size);
        // Raw, to get a JSON boolean without quotes.
        entry.addRaw("compressed", asset.compressed ? "true" : "false");
        assets(path, entry);
    }
    return assets;
}

} // namespace outside
