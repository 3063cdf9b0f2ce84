/*
 * Downloads missing pictures into a temporary folder, checks them and moves them into the storage
 * folder, from which the texture caches load them again. A request passes addUpdatePath and fetch;
 * the downloader answers with onSuccess or onError, and finish follows once the picture has
 * arrived or its attempts are used up. The version file takes the same downloader and is told
 * apart by its task id. pending_ holds a path from its request to finish. The package address has
 * to be known before pictures can be requested.
 */
#include "gxlib/GXRemoteTextureManager.h"

#include "Classes/game/util/items/CustomTextureManager.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/platform/Downloader.h"
#include "gxlib/updates/GXManifest.h"
#include "gxlib/updates/UpdateFiles.h"

#include <algorithm>

using namespace engine;

namespace gxlib {
namespace {

using updateFiles::VersionFile;

constexpr char Tag[] = "GXRemoteTextureManager", Placeholder[] = "default.png";
constexpr int Attempts = 3;

GXRemoteTextureManager* instance = nullptr;

} // namespace

GXRemoteTextureManager* GXRemoteTextureManager::getInstance()
{
    if (!instance) instance = new GXRemoteTextureManager;
    return instance;
}

void GXRemoteTextureManager::destoryInstance()
{
    delete instance;
    instance = nullptr;
}

GXRemoteTextureManager::GXRemoteTextureManager()
    : folder_(updateFiles::storageFolder()), temporaryFolder_(updateFiles::folderBeside(folder_, "_texture_temp"))
{
    // What a former run left half done is of no use.
    Files& files = Files::get();
    files.removeFolder(temporaryFolder_);
    files.createFolder(temporaryFolder_);
    files.createFolder(folder_);
    // The destructor leaves the search path in place, so a manager that is made again may find its
    // folder already listed.
    if (std::ranges::count(files.searchPaths(), folder_) == 0) files.addSearchPath(folder_, true);

    const auto ask = [this](const std::string& path) { addUpdatePath(path); };
    TextureCache::get().setMissingPictures({ask, folder_, Placeholder});
    CustomTextureManager::getInstance()->setRemoteUpdateCall(ask, folder_, Placeholder, true);

    downloader_ = create<Downloader>(Downloader::Hints{.transfers = 32, .timeout = 60});
    downloader_->onFinished = [this](const Downloader::Task& task) {
        Log::print(Log::Debug, Tag, "fetched %s", task.id.c_str());
        if (task.id == VersionFile)
            readVersion();
        else
            onSuccess(task.id);
    };
    downloader_->onError = [this](const Downloader::Task& task, int, int, const std::string& text) {
        Log::print(Log::Warning, Tag, "no %s: %s", task.id.c_str(), text.c_str());
        if (task.id == VersionFile)
            tellVersion(NotFetched);
        else
            onError(task.id);
    };
}

GXRemoteTextureManager::~GXRemoteTextureManager()
{
    // Both caches hold functions that capture this object, so they have to let go of it before it
    // is gone.
    TextureCache::get().setMissingPictures({});
    CustomTextureManager::getInstance()->setRemoteUpdateCall({}, {}, {}, false);
}

void GXRemoteTextureManager::updateVersion(const std::string& url, std::function<void(int)> callback)
{
    onVersion_ = std::move(callback);
    downloader_->start({VersionFile, url + VersionFile, temporaryFolder_ + VersionFile});
}

void GXRemoteTextureManager::readVersion()
{
    const Ref<GXManifest> manifest = GXManifest::create();
    manifest->parseVersion(temporaryFolder_ + VersionFile);
    if (!manifest->isVersionLoaded()) return tellVersion(NotReadable);
    // The address is set before the callback runs, so that the callback can already request
    // pictures.
    setPackageUrl(manifest->getPackageUrl());
    tellVersion(Known);
}

void GXRemoteTextureManager::tellVersion(VersionResult result)
{
    // The member is emptied before the call: a callback runs once, and may itself start
    // updateVersion with a new one.
    if (const auto callback = std::exchange(onVersion_, {})) callback(result);
}

bool GXRemoteTextureManager::addUpdatePath(const std::string& path)
{
    if (packageUrl_.empty()) return false;
    if (!updateFiles::isSafeName(path) || path.ends_with('/')) {
        Log::print(Log::Warning, Tag, "no picture can have this name: %s", path.c_str());
        return false;
    }
    // The set is keyed by the name that asWebp gives, the same one that isPending looks up. A path
    // that is already pending also returns true, since its end will be reported as well.
    const auto [picture, isNew] = pending_.insert(Files::asWebp(path));
    if (isNew) fetch(*picture);
    return true;
}

bool GXRemoteTextureManager::isPending(const std::string& path) const { return pending_.contains(Files::asWebp(path)); }

void GXRemoteTextureManager::fetch(const std::string& path)
{
    downloader_->start({path, packageUrl_ + updateFiles::escapePath(path), temporaryFolder_ + path, LongestFile});
}

void GXRemoteTextureManager::onSuccess(const std::string& path)
{
    // Some networks answer with a page of their own. Stored as a picture it would be in the way for good.
    if (!create<Image>(temporaryFolder_ + path)) return onError(path);

    Files& files = Files::get();
    const std::string target = folder_ + path;
    // A picture may lie in a folder of its own: for a/b.webp the part up to the last slash is
    // created first, or the rename would have no place to go.
    files.createFolder(target.substr(0, target.rfind('/')));
    updateFiles::dateStorage(folder_);
    if (files.rename(temporaryFolder_ + path, target)) {
        TextureCache::get().reload(target);
        CustomTextureManager::getInstance()->reloadTextureNoadd(target);
    }
    // Runs after a failed rename, too, since jobs that wait for this path would otherwise never go
    // on.
    finish(path);
}

void GXRemoteTextureManager::onError(const std::string& path)
{
    // The first and second failure of a path each start another download; the third reaches
    // Attempts and gives the picture up.
    if (++failures_[path] < Attempts) return fetch(path);
    finish(path);
}

void GXRemoteTextureManager::finish(const std::string& path)
{
    // Erased before the callback, which asks isPending to find out which jobs are complete.
    pending_.erase(path);
    if (onPictureDone_) onPictureDone_();
}

} // namespace gxlib
