#pragma once

#include "outside/HttpListener.h"
#include "outside/Json.h"

#include <map>
#include <mutex>
#include <string>
#include <string_view>

namespace outside {

class Journal;

// What the manifests say, beside the files that lie in the folder.
struct Release {
    std::string version = "0";
    std::string applicationVersion; // the lowest that can use it
    std::string packagesVersion;    // of the initial-resource packages
    int packagesMegabytes = 0;
    std::map<std::string, std::string> packages; // "3" -> "packages/3.zip" in the folder
    std::map<std::string, std::string> assets;   // paths and their digests, whether such files exist and fit or not
};

// The content delivery network: serves the files of a folder as they are at that moment. "version.manifest" and
// "project.manifest" describe the present release: all files of the folder, archives as compressed ones. At first it is
// the release that the application package holds, so that nothing is newer.
class ContentNetwork {
public:
    ContentNetwork(std::string folder, Journal& journal, const std::string& host = "127.0.0.1", int port = 0);

    HttpListener& listener() { return listener_; }
    const HttpListener& listener() const { return listener_; }
    // Base address for the sender of a request, ending in "/".
    std::string addressFor(const HttpRequest& request) const { return listener_.addressFor(request) + '/'; }

    void publish(Release release);
    Release release() const;
    // Whether a client with this resource version has something to load.
    bool isNewerThan(std::string_view version) const;

private:
    HttpReply handle(const HttpRequest& request) const;
    std::string manifest(const std::string& address, bool withAssets) const;
    JsonObject assetsOf(const Release& release) const;

    const std::string folder_;
    Journal& journal_;
    const Release packaged_;
    mutable std::mutex mutex_;
    Release release_;
    HttpListener listener_;
};

} // namespace outside
