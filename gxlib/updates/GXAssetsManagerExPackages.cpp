#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"
#include "framework/bridge/QzUtils.h"
#include "gxlib/updates/GXAssetsManagerEx.h"
#include "gxlib/updates/UpdateSteps.h"
#include "gxlib/updates/ZipDownloaderHelper.h"

using namespace engine;

namespace gxlib {
namespace {

using enum GXAssetsManagerEx::State;
using enum GXEventAssetsManagerEx::EventCode;
using updateFiles::Outcome;

constexpr char PartOfTheApplication[] = "2";

// Which packages are installed.
Ref<GXManifest> readRecord(const std::string& storagePath)
{
    const Ref<GXManifest> record = GXManifest::create();
    record->parseVersion(storagePath + updateFiles::PackageRecord);
    return record;
}

bool hasRoomFor(double bytes)
{
    constexpr int FreeStorage = 138;
    const std::string free = QzUtils::callaction_retstr(FreeStorage);
    return free.empty() || std::atof(free.c_str()) >= bytes;
}

} // namespace

bool GXAssetsManagerEx::isUpdateInitRes(const std::string& name)
{
    return name == PartOfTheApplication || readRecord(updateFiles::storageFolder())->isUpdateInitRes(name);
}

void GXAssetsManagerEx::startDownloadInitRes()
{
    state_ = INIT_RES_PENDING;
    const auto isUnknown = [this](const std::string& name) {
        return !remoteManifest_->getInitRes().contains(name) && !isUpdateInitRes(name);
    };
    if (initResOnly_ && std::ranges::any_of(selectedInitRes, isUnknown))
        return dispatchUpdateEvent(INIT_RES_FAILED, {}, "The release has no such package");
    initResList_ = readRecord(storagePath_)->getUpdateInitResList(*remoteManifest_, selectedInitRes);
    initResTotal_ = initResList_.size();
    downloadInitRes();
}

// --- the phone fetches it ---

void GXAssetsManagerEx::downloadInitRes()
{
    if (initResList_.empty()) return updateInitResSucceed();
    const ManifestInitRes& package = initResList_.begin()->second;
    if (package.url.empty())
        return initResOnly_ ? dispatchUpdateEvent(INIT_RES_FAILED, {}, "The package has no address")
                            : downloadManifest();
    state_ = INIT_RES_DOWNLOADING;
    track(UpdateStep::PackageAsked, package.url);
    if (!paused_) askPhoneForPackage();
}

void GXAssetsManagerEx::askPhoneForPackage()
{
    ZipDownloaderHelper* phone = ZipDownloaderHelper::getInstance();
    phone->receiver = this;
    phone->successCallback = [this](const std::string& path) { onZipSuccess(path); };
    phone->progressCallback = [this](double total, double received) { onZipProgress(total, received); };
    phone->errorCallback = [this](int code, const std::string& message) { onZipError(code, message); };
    const ManifestInitRes& package = initResList_.begin()->second;
    phone->DownloadZip(package.url, package.md5);
}

bool GXAssetsManagerEx::awaitsPackage() const { return state_ == INIT_RES_DOWNLOADING && !initResList_.empty(); }

void GXAssetsManagerEx::pauseInitRes()
{
    paused_ = true;
    if (awaitsPackage()) ZipDownloaderHelper::getInstance()->pauseDownload();
}

void GXAssetsManagerEx::reDownloadInitRes()
{
    paused_ = false;
    if (stopped_) return;
    if (awaitsPackage())
        askPhoneForPackage();
    else
        update();
}

void GXAssetsManagerEx::onZipProgress(double total, double received)
{
    if (!awaitsPackage()) return;
    totalBytes_ = total;
    percent_ = percentOf(received, total);
    const std::size_t number = initResTotal_ - initResList_.size() + 1;
    dispatchUpdateEvent(DOWNLOAD_PROGRESS, INITRES_ID, std::to_string(number) + '/' + std::to_string(initResTotal_));
}

void GXAssetsManagerEx::onZipError(int code, const std::string& message)
{
    if (!awaitsPackage()) return;
    if (code != ZipDownloaderHelper::NotInstallable) return dispatchUpdateEvent(INIT_RES_DOWNLOAD_FAILED, INITRES_ID);
    track(UpdateStep::PackageDamaged, message);
    // The phone has one code for a damaged package and for one that it can't store.
    dispatchUpdateEvent(hasRoomFor(totalBytes_) ? INIT_RES_FAILED : STORAGE_FULL, {}, message);
}

void GXAssetsManagerEx::onZipSuccess(const std::string& zipPath)
{
    if (!awaitsPackage()) return;
    paused_ = false; // too late
    ManifestInitRes& package = initResList_.begin()->second;
    package.localPath = zipPath;
    track(UpdateStep::PackageFetched, package.url);
    dispatchUpdateEvent(FILE_READY, INITRES_ID);
    decompressInitResZip();
}

// --- installing it ---

void GXAssetsManagerEx::decompressInitResZip()
{
    state_ = INIT_RES_UNZIPPING;
    const ManifestInitRes package = initResList_.begin()->second;
    track(UpdateStep::PackageUnpacking, package.localPath);
    work([this, package, version = remoteManifest_->getVersion()] { return installPackage(package, version); },
         [this, path = package.localPath](const Outcome& installed) {
             if (installed) {
                 track(UpdateStep::PackageInstalled);
                 initResList_.erase(initResList_.begin());
                 return downloadInitRes();
             }
             Log::write(Log::Warning, Queue, installed.error);
             track(UpdateStep::PackageNotUnpacked, installed.error, path);
             dispatchUpdateEvent(installed.isDeviceFull() ? STORAGE_FULL : INIT_RES_FAILED, {},
                                 "Unable to decompress file " + path);
         });
}

// One job from the zip to the record, so that no other manager meets half a package. The zip stays for another try
// until it is recorded.
Outcome GXAssetsManagerEx::installPackage(const ManifestInitRes& package, const std::string& version)
{
    Files& files = Files::get();
    if (Outcome unpacked = updateFiles::decompress(package.localPath, unpackPath_, progressAs(UNZIP_PROGRESS));
        !unpacked)
        return unpacked;
    Scheduler::get().runOnMainThread([path = package.localPath] { track(UpdateStep::PackageUnpacked, path); });

    // A package may be older than a file of the application or of an update.
    const auto isWanted = [&](const std::string& name) {
        const ManifestAsset* asset = lookUp(localManifest_->getAssets(), name);
        return !asset || files.exactPath(name).empty() || updateFiles::digestOf(unpackPath_ + name) == asset->md5;
    };
    if (!updateFiles::dateStorage(storagePath_)) return {"The release can't be noted", errno};
    const Outcome moved = updateFiles::moveFiles(unpackPath_, storagePath_, progressAs(MOVE_PROGRESS), isWanted);
    files.removeFolder(unpackPath_);
    if (!moved) return moved;

    const Ref<GXManifest> record = readRecord(storagePath_);
    if (!record->isVersionLoaded()) record->startWithVersion(version);
    record->setInitResDownloadState(package.name, DownloadState::Downloaded);
    if (!record->saveToFile(storagePath_ + updateFiles::PackageRecord)) return {"The package can't be recorded", errno};
    files.removeFile(package.localPath);
    return {};
}

void GXAssetsManagerEx::updateInitResSucceed()
{
    state_ = INIT_RES_READY;
    if (initResOnly_) return dispatchUpdateEvent(INIT_RES_UPDATED);
    localManifest_->setInitResVersion(remoteManifest_->getInitResVersion());
    // Should it not be saved, the next start finds the packages in their record and comes here again.
    enqueue([this] { localManifest_->saveToFile(storagePath_ + updateFiles::Manifest); },
            [this] { goOnWithManifest(); });
}

} // namespace gxlib
