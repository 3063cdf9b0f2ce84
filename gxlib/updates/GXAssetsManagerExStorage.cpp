#include "config/ConfigTable.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/data/Files.h"
#include "gxlib/updates/GXAssetsManagerEx.h"

#include <filesystem>

using namespace engine;

namespace gxlib {
namespace {

using enum GXAssetsManagerEx::State;
using enum GXEventAssetsManagerEx::EventCode;

// The pictures of clothes may come with this package.
constexpr char ClothesPackage[] = "3", ClothesFolder[] = "character/";

// True when there was one to finish.
bool finishMove(const std::string& storagePath)
{
    const std::string temporary = updateFiles::folderBeside(storagePath, "_temp");
    if (!Files::get().exists(temporary + updateFiles::Manifest)) return false;
    if (const auto moved = updateFiles::moveFiles(temporary, storagePath); !moved)
        Log::write(Log::Error, "updates", moved.error);
    return true;
}

void emptyFolder(const std::string& folder)
{
    Files& files = Files::get();
    // What is cut off here must be taken up again: the record goes first, and the manifest that shows the age last.
    files.removeFile(folder + updateFiles::PackageRecord);
    for (const std::string& path : files.listRecursively(folder))
        if (path != folder + updateFiles::Manifest) files.removeFile(path);
    files.removeFolder(folder);
    files.createFolder(folder);
    files.purgeCachedPaths();
}

struct Installed {
    Ref<GXManifest> manifest;
    bool filesChanged = false;

    // On the main thread.
    void use(const std::string& storagePath) const
    {
        manifest->setRootDirectory(storagePath);
        manifest->prependSearchPaths();
        if (filesChanged) ConfigTable::releaseAll();
    }
};

// Applications of one version may hold different files: then nothing says that the stored ones are newer.
bool isNewer(const GXManifest& stored, const GXManifest& packaged)
{
    if (!stored.versionGreater(packaged)) return false;
    return !packaged.versionGreater(stored) || stored.genDiff(packaged).empty();
}

// The manifest of the last update, or that of the application package if there is none or the package is newer. Only
// with `tidy` files are moved and removed.
Installed loadLocalManifest(const std::string& manifestUrl, const std::string& storagePath, bool tidy)
{
    Files& files = Files::get();
    files.createFolder(storagePath);
    const bool moved = tidy && finishMove(storagePath);
    const Ref<GXManifest> stored = GXManifest::create(storagePath + updateFiles::Manifest);
    const Ref<GXManifest> packaged = GXManifest::create(std::filesystem::absolute(files.packageRoot() + manifestUrl));
    if (!stored->isLoaded()) files.removeFile(storagePath + updateFiles::Manifest);
    if (!stored->isLoaded() || !packaged->isLoaded()) return {packaged, moved};
    if (isNewer(*stored, *packaged)) return {stored, moved};
    if (tidy) emptyFolder(storagePath);
    return {packaged, tidy};
}

} // namespace

void GXAssetsManagerEx::openStorage(const std::string& manifestUrl, const std::string& storagePath)
{
    Files& files = Files::get();
    files.createFolder(storagePath);
    finishMove(storagePath);
    // Without an update there is nothing to compare, and no manifest needs to be read so early.
    if (!files.exists(storagePath + updateFiles::Manifest)) return Installed{GXManifest::create()}.use(storagePath);
    Installed{loadLocalManifest(manifestUrl, storagePath, true).manifest, true}.use(storagePath);
}

void GXAssetsManagerEx::create(const std::string& manifestUrl, const std::string& storagePath, bool initResOnly,
                               std::function<void(GXAssetsManagerEx*)> ready)
{
    const std::string folder = storagePath.ends_with('/') ? storagePath : storagePath + '/';
    const auto manager = Ref<GXAssetsManagerEx>::adopt(new GXAssetsManagerEx(folder, initResOnly));
    const auto load = [self = manager.get(), manifestUrl] {
        Files::get().removeFolder(self->unpackPath_);
        return loadLocalManifest(manifestUrl, self->storagePath_, !self->initResOnly_);
    };
    manager->work(load, [self = manager.get(), ready = std::move(ready)](const Installed& installed) {
        installed.use(self->storagePath_);
        self->localManifest_ = installed.manifest;
        self->connectDownloader();
        if (!installed.manifest->isLoaded()) self->dispatchUpdateEvent(NO_LOCAL_MANIFEST);
        ready(self);
    });
}

std::string GXAssetsManagerEx::get(const std::string& key) const
{
    const ManifestAsset* asset = lookUp(localManifest_->getAssets(), key);
    return asset ? storagePath_ + asset->path : std::string();
}

void GXAssetsManagerEx::destroyDownloadedVersion()
{
    Files::get().removeFolder(tempStoragePath_);
    emptyFolder(storagePath_);
}

// --- checking ---

void GXAssetsManagerEx::startAssetsValidate(bool byMd5)
{
    if (!accept(REQUEST_NONE)) return;
    state_ = VALIDATING;
    work([this, byMd5] { return checkManifestRes(byMd5); },
         [this](bool isValid) {
             state_ = VALIDATED;
             if (isValid) return dispatchUpdateEvent(ASSETS_VALID);
             localManifest_->setVersion("0"); // so that any release is newer
             goOnWithManifest();
         });
}

// A job. A file that is missing or damaged gets a digest in the manifest that differs from that of every release.
bool GXAssetsManagerEx::checkManifestRes(bool byMd5)
{
    Files& files = Files::get();
    files.purgeCachedPaths();
    const bool hasClothes = isUpdateInitRes(ClothesPackage);
    const auto isWhole = [&](const ManifestAsset& asset) {
        if (asset.compressed) return true; // the zip isn't kept
        const std::string path = files.exactPath(asset.path);
        if (path.empty()) return !hasClothes && asset.path.find(ClothesFolder) != std::string::npos;
        return !byMd5 || updateFiles::digestOf(path) == asset.md5;
    };

    const updateFiles::Progress progress = progressAs(CHECK_PROGRESS);
    const GXManifest::Assets& assets = localManifest_->getAssets();
    bool isValid = true;
    std::size_t done = 0;
    for (const auto& [key, asset] : assets) {
        if (stopped_) break;
        if (!isWhole(asset)) {
            Log::print(Log::Warning, Queue, "missing or damaged: %s", key.c_str());
            localManifest_->setFileMd5(key, "0");
            isValid = false;
        }
        progress(++done, assets.size());
    }
    return isValid;
}

} // namespace gxlib
