#pragma once

#include "outside/HttpListener.h"
#include "outside/Json.h"

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

namespace outside {

class Journal;

// A release is what the packer has made, with the files of a folder laid over it.
struct Release {
    std::string version = "0";
    std::string applicationVersion; // the lowest that can use it
    std::string packagesVersion;    // of the initial-resource packages; raise the version with it
    int packagesMegabytes = 0;
    // Its files are listed, archives as compressed ones. Packages and ".webp" pictures are only served. A manifest in
    // it is served instead of the network's own.
    std::string folder;
    std::map<std::string, std::string> packages; // "3" -> "packages/3.zip"
    std::map<std::string, std::string> assets;   // paths and their digests, whether such files exist and fit or not
};

// The content delivery network. "version.manifest" and "project.manifest" describe the present release as it was when
// it was published; files are served as they are at that moment. At first it is the release that the application
// package holds, so that nothing is newer.
class ContentNetwork {
public:
    explicit ContentNetwork(Journal& journal, const std::string& host = "127.0.0.1", int port = 0);

    // Where the packer puts what only the network has: beside the application package. Ends in "/".
    static std::string packedFolder();

    HttpListener& listener() { return listener_; }
    const HttpListener& listener() const { return listener_; }
    // Base address for the sender of a request, ending in "/".
    std::string addressFor(const HttpRequest& request) const { return listener_.addressFor(request) + '/'; }

    void publish(Release release);
    Release release() const { return published()->release; }
    // Whether a client with this resource version has something to load.
    bool isNewerThan(std::string_view version) const;

private:
    struct Asset {
        std::string md5;
        std::size_t size = 0;
        bool compressed = false;
    };
    struct Published {
        Release release;
        std::map<std::string, Asset> assets;         // beyond the packed ones
        std::map<std::string, std::string> packages; // names and digests
    };

    std::shared_ptr<const Published> published() const;
    std::shared_ptr<const Published> survey(Release release) const;
    std::optional<std::string> find(const Release& release, const std::string& path) const;
    HttpReply handle(const HttpRequest& request) const;
    std::string manifest(const Published& published, const std::string& address, bool withAssets) const;
    JsonObject assetsOf(const Published& published) const;

    const std::string packageRoot_, packedFolder_;
    const rapidjson::Document packaged_; // the manifest
    Journal& journal_;
    mutable std::mutex mutex_;
    std::shared_ptr<const Published> published_;
    HttpListener listener_;
};

} // namespace outside
