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
#include <iterator>
#include <optional>
#include <set>
#include <vector>

namespace outside {

namespace {

namespace fs = std::filesystem;

std::optional<std::string> readFile(const fs::path& path)
{
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    return std::string{std::istreambuf_iterator<char>(file), {}};
}

std::string unescaped(std::string_view text)
{
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        int letter = 0;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 3], letter, 16).ptr == &text[i + 3])
            i += 2;
        else
            letter = text[i];
        result += static_cast<char>(letter);
    }
    return result;
}

bool staysInFolder(const fs::path& path) { return path.is_relative() && std::ranges::find(path, "..") == path.end(); }

Release packagedRelease()
{
    Release release;
    const engine::Bytes bytes = engine::Files::get().readPackaged("version/project.manifest");
    rapidjson::Document manifest;
    manifest.Parse(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    if (!manifest.IsObject()) return release;
    const auto read = [&](const char* name, std::string& text) {
        if (manifest.HasMember(name) && manifest[name].IsString()) text = manifest[name].GetString();
    };
    read("version", release.version);
    read("apkVersion", release.applicationVersion);
    read("initResVersion", release.packagesVersion);
    return release;
}

// Four numbers, missing ones are 0.
std::array<int, 4> numbersOf(std::string_view version)
{
    std::array<int, 4> numbers{};
    std::sscanf(std::string(version).c_str(), "%d.%d.%d.%d", &numbers[0], &numbers[1], &numbers[2], &numbers[3]);
    return numbers;
}

// "bytes=1000-": downloads that go on where they stopped.
std::size_t startOf(std::string_view range)
{
    std::size_t start = 0;
    if (range.starts_with("bytes=") && range.ends_with('-'))
        std::from_chars(range.data() + 6, range.data() + range.size(), start);
    return start;
}

} // namespace

ContentNetwork::ContentNetwork(std::string folder, Journal& journal, const std::string& host, int port)
    : folder_(std::move(folder)), journal_(journal), packaged_(packagedRelease()), release_(packaged_),
      listener_(
          "content network", [this](const HttpRequest& request) { return handle(request); }, host, port)
{
}

void ContentNetwork::publish(Release release)
{
    std::lock_guard lock(mutex_);
    release_ = std::move(release);
}

Release ContentNetwork::release() const
{
    std::lock_guard lock(mutex_);
    return release_;
}

bool ContentNetwork::isNewerThan(std::string_view version) const
{
    const Release present = release();
    return numbersOf(present.version) > numbersOf(version) ||
           numbersOf(present.packagesVersion) > numbersOf(packaged_.packagesVersion);
}

HttpReply ContentNetwork::handle(const HttpRequest& request) const
{
    const std::string path = unescaped(request.path.substr(1));
    std::optional<std::string> file;
    if (!folder_.empty() && staysInFolder(path)) file = readFile(fs::path(folder_) / path);
    if (!file && path == "version.manifest") file = manifest(addressFor(request), false);
    if (!file && path == "project.manifest") file = manifest(addressFor(request), true);

    HttpReply reply{.status = file ? 200 : 404, .body = std::move(file).value_or(""), .headers = {}};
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

std::string ContentNetwork::manifest(const std::string& address, bool withAssets) const
{
    const Release release = this->release();
    JsonObject manifest, packages;
    manifest("version", release.version);
    manifest("packageUrl", address);
    manifest("apkVersion", release.applicationVersion);
    manifest("initResVersion", release.packagesVersion);
    manifest("initResSize", release.packagesMegabytes);
    for (const auto& [name, path] : release.packages) {
        JsonObject package;
        package("md5", ZvCryptUtils::MD5Digest(readFile(fs::path(folder_) / path).value_or("")));
        package("url", address + path);
        packages(name, package);
    }
    manifest("initRes", packages);
    manifest("groupVersions", JsonObject());
    if (withAssets) {
        manifest("assets", assetsOf(release));
        manifest("searchPaths", std::vector<std::string>());
    }
    return toJson(manifest);
}

JsonObject ContentNetwork::assetsOf(const Release& release) const
{
    JsonObject assets;
    const auto add = [&](const std::string& path, const std::string& digest, std::size_t size) {
        JsonObject asset;
        asset("md5", digest);
        asset("size", size);
        asset.addRaw("compressed", path.ends_with(".zip") ? "true" : "false");
        assets(path, asset);
    };
    std::set<std::string> packages;
    for (const auto& [name, path] : release.packages) packages.insert(path);
    std::error_code error;
    for (const auto& entry : fs::recursive_directory_iterator(folder_, error)) {
        const std::string path = fs::relative(entry.path(), folder_).string();
        if (!entry.is_regular_file() || packages.contains(path) || release.assets.contains(path)) continue;
        const std::string content = readFile(entry.path()).value_or("");
        add(path, ZvCryptUtils::MD5Digest(content), content.size());
    }
    for (const auto& [path, digest] : release.assets) add(path, digest, 0);
    return assets;
}

} // namespace outside
