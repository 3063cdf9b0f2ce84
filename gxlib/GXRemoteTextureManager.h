#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <map>
#include <set>
#include <string>

namespace engine {
class Downloader;
}

namespace gxlib {

// Brings pictures that are not on the device, one by one, when the game first needs them. Both texture caches ask it;
// the placeholder that stands in meanwhile turns into the picture when it arrives. A picture path is relative and
// serves as address below the package address, too.
class GXRemoteTextureManager {
public:
    static GXRemoteTextureManager* getInstance();
    static void destoryInstance();

    // Where the pictures lie; ends in "/". Without it nothing can be fetched.
    void setPackageUrl(const std::string& url) { packageUrl_ = url; }
    const std::string& getPackageUrl() const { return packageUrl_; }
    enum VersionResult { Known = 0, NotFetched = 1, NotReadable = 2 };
    // Learns the package address from the version file below `url`.
    void updateVersion(const std::string& url, std::function<void(int result)> callback);

    // False when nothing can be fetched. A picture that is on its way is not asked for twice.
    bool addUpdatePath(const std::string& path);
    bool isPending(const std::string& path) const;
    // Runs whenever a picture has arrived or was given up.
    void setModelTextureCallBack(std::function<void()> callback) { onPictureDone_ = std::move(callback); }

private:
    GXRemoteTextureManager();
    ~GXRemoteTextureManager();
    void fetch(const std::string& path);
    void onSuccess(const std::string& path);
    void onError(const std::string& path);
    void finish(const std::string& path);
    void readVersion();
    void tellVersion(VersionResult result);

    const std::string folder_, temporaryFolder_;
    std::string packageUrl_;
    engine::Ref<engine::Downloader> downloader_;
    std::function<void(int)> onVersion_;
    std::function<void()> onPictureDone_;
    std::set<std::string> pending_;
    std::map<std::string, int> failures_;
};

} // namespace gxlib
