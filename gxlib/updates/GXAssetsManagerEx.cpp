/*
 * Steers an update as a chain of states. A request passes accept(), which lets in one at a time,
 * and state_ then tells which step comes next. Each step starts a transfer or queues a job; its
 * end comes back on the main thread, sets the state and tells an event, and a closing event frees
 * the manager for the next request. The version file decides between packages, the manifest and
 * nothing to do, and the manifest leads on to the single files. Once stopped_ is set, no event is
 * told and no further job does its work.
 */
#include "gxlib/updates/GXAssetsManagerEx.h"

#include "Classes/game/util/updates/VersionManager.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/TaskPool.h"
#include "engine/data/Files.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "gxlib/updates/UpdateSteps.h"
#include "gxlib/updates/ZipDownloaderHelper.h"

using namespace engine;

namespace gxlib {
namespace {

using enum GXAssetsManagerEx::State;
using enum GXEventAssetsManagerEx::EventCode;

constexpr char Unreadable[] = "10001"; // for analytics

// After these the manager takes a new request.
constexpr GXEventAssetsManagerEx::EventCode closingEvents[] = {
    NO_LOCAL_MANIFEST,
    INIT_RES_DOWNLOAD_FAILED,
    MANIFEST_DOWNLOAD_FAILED,
    VERSION_DOWNLOAD_FAILED,
    MANIFEST_PARSE_FAILED,
    ALREADY_UP_TO_DATE,
    FILE_FAILED,
    UPDATE_DONE,
    UPDATE_INCOMPLETE,
    UNZIP_FAILED,
    INIT_RES_FAILED,
    STORAGE_FULL,
    INIT_RES_UPDATED,
};

} // namespace

GXAssetsManagerEx::GXAssetsManagerEx(const std::string& storagePath, bool initResOnly)
    : storagePath_(storagePath), tempStoragePath_(updateFiles::folderBeside(storagePath, "_temp")),
      unpackPath_(updateFiles::folderBeside(storagePath, "_unpack_temp")), initResOnly_(initResOnly)
{
}

GXAssetsManagerEx::~GXAssetsManagerEx() { stop(); }

void GXAssetsManagerEx::stop()
{
    // Set before all else, so that whatever the calls below set off is no longer told. It is
    // atomic because jobs read it on the queue.
    stopped_ = true;
    // The helper is shared, so it is left alone while it serves another receiver.
    if (ZipDownloaderHelper* phone = ZipDownloaderHelper::getInstance(); phone->receiver == this) {
        if (awaitsPackage() && !paused_) phone->pauseDownload();
        phone->clearData();
    }
    if (!downloader_) return;
    // The callbacks hold a bare pointer to this manager. They are cleared before the downloader is
    // let go, so that none can reach a manager that is gone.
    downloader_->onFinished = nullptr;
    downloader_->onProgress = nullptr;
    downloader_->onError = nullptr;
    downloader_ = nullptr;
}

// --- telling and working ---

void GXAssetsManagerEx::dispatchUpdateEvent(EventCode code, const std::string& assetId, const std::string& message,
                                            int errorCode, int internalErrorCode)
{
    if (stopped_) return;
    // The request is cleared before the event goes out, so that a listener can make a new one from
    // within it. NEW_VERSION_FOUND ends only a check; for an update it is a stage on the way.
    if (std::ranges::count(closingEvents, code) > 0 || (code == NEW_VERSION_FOUND && pendingRequest_ == REQUEST_CHECK))
        pendingRequest_ = REQUEST_NONE;

    GXEventAssetsManagerEx event(GXEventListenerAssetsManagerEx::LISTENER_ID);
    event.code = code;
    event.manager = this;
    event.assetId = assetId;
    event.message = message;
    event.errorCode = errorCode;
    event.internalErrorCode = internalErrorCode;
    event.percent = percent_;
    event.percentByFile = percentByFile_;
    event.totalBytes = totalBytes_;
    // With 2000 bytes in total and 25 percent this tells 500.
    event.downloadedBytes = totalBytes_ * percent_ / 100;
    Ref(this).handOver(); // a listener may let go of it
    Events::get().dispatch(event);
}

void GXAssetsManagerEx::enqueue(std::function<void()> job, std::function<void()> done)
{
    // Counted up and down on the main thread, around the whole job. accept() refuses requests
    // until the count is back at 0.
    ++jobs_;
    TaskPool::enqueue(
        Queue,
        [this, job = std::move(job)] {
            // The manager stays alive through the reference in the second closure. A job skipped
            // here leaves no result, but its `done` is skipped too, as a stop is for good.
            if (!stopped_) job();
        },
        [self = Ref(this), done = std::move(done)] {
            // Lowered before `done`, whose events may lead a listener to make a new request.
            --self->jobs_;
            if (!self->stopped_) done();
        });
}

updateFiles::Progress GXAssetsManagerEx::progressAs(EventCode code, std::size_t quietUpTo)
{
    // `told` lives in the closure, so each job needs one of its own. With 200 steps, step 2 makes
    // 1 percent and stays quiet, step 4 makes 2 and is told, and the next is told at 4. The last
    // step passes even when the percentage has hardly moved.
    return [this, code, quietUpTo, told = 0](std::size_t done, std::size_t total) mutable {
        const float percent = percentOf(static_cast<double>(done), static_cast<double>(total));
        if (total <= quietUpTo || (static_cast<int>(percent) <= told + 1 && done < total)) return;
        told = static_cast<int>(percent);
        // The job runs on the queue, but percent_ and the listeners belong to the main thread.
        Scheduler::get().runOnMainThread([=, self = Ref(this)] {
            self->percent_ = percent;
            self->dispatchUpdateEvent(code, {}, std::to_string(done) + '/' + std::to_string(total));
        });
    };
}

float GXAssetsManagerEx::percentOf(double part, double whole)
{
    // A size that is unknown or zero gives 0, and more than the whole is held at 100: 50 of 200
    // gives 25, 300 of 200 gives 100.
    return whole > 0 && part > 0 ? static_cast<float>(std::min(100., part * 100 / whole)) : 0;
}

// --- requests ---

bool GXAssetsManagerEx::accept(Request request)
{
    // A refusal for being busy or stopped is silent. Only a missing local manifest is told, and it
    // leaves no request pending.
    if (stopped_ || pendingRequest_ != REQUEST_NONE || jobs_ > 0) return false;
    if (!localManifest_->isLoaded()) {
        dispatchUpdateEvent(NO_LOCAL_MANIFEST);
        return false;
    }
    pendingRequest_ = request;
    return true;
}

void GXAssetsManagerEx::checkUpdate()
{
    if (!accept(REQUEST_CHECK)) return;
    // The version file is fetched only while the answer isn't known. A known one is told again at
    // once, and that event closes the request.
    if (state_ == UNCHECKED || state_ == VERSION_PENDING) return downloadVersion();
    if (state_ == NEED_UPDATE || state_ == FAILED_TO_UPDATE) return dispatchUpdateEvent(NEW_VERSION_FOUND);
    if (state_ == UP_TO_DATE) return dispatchUpdateEvent(ALREADY_UP_TO_DATE);
    // In the other states a check has nothing to tell. Without this the request would stay pending
    // and block all later ones.
    pendingRequest_ = REQUEST_NONE;
}

void GXAssetsManagerEx::update()
{
    if (!accept(REQUEST_UPDATE)) return;
    // A failed step sets the state back to the one before it, so that the same call both begins an
    // update and repeats just the step that failed.
    switch (state_) {
    case UNCHECKED:
    case VERSION_PENDING:
    case VALIDATED:
        return downloadVersion();
    case VERSION_LOADED:
        return parseVersion();
    case INIT_RES_PENDING:
        return startDownloadInitRes();
    case INIT_RES_DOWNLOADING:
        return downloadInitRes();
    case INIT_RES_UNZIPPING:
        return decompressInitResZip();
    case INIT_RES_READY:
        return updateInitResSucceed();
    case MANIFEST_PENDING:
        return downloadManifest();
    case MANIFEST_LOADED:
        return parseManifest();
    case NEED_UPDATE:
        // After the version file alone the remote manifest has no list of files yet, so that must
        // come first.
        return remoteManifest_->isLoaded() ? startUpdate() : downloadManifest();
    case VERSION_DOWNLOADING:
    case MANIFEST_DOWNLOADING:
    case VALIDATING:
        return;
    // Nothing is begun from here, so the request is given back at once.
    case UPDATING:
    case UP_TO_DATE:
    case FAILED_TO_UPDATE:
        pendingRequest_ = REQUEST_NONE;
    }
}

// --- transfers ---

void GXAssetsManagerEx::connectDownloader()
{
    downloader_ = Ref<Downloader>::adopt(new Downloader); // not in the release pool: it ends at once with stop()
    downloader_->init({.transfers = MaxTasks, .timeout = 40});
    downloader_->onFinished = [this](const Task& task) { onSuccess(task); };
    downloader_->onProgress = [this](const Task& task, int64_t received, int64_t total) {
        onProgress(task, static_cast<double>(received), static_cast<double>(total));
    };
    downloader_->onError = [this](const Task& task, int code, int innerCode, const std::string& text) {
        constexpr int NotFound = 404;
        // A file that the server doesn't have casts doubt on the manifest that names it; other
        // refusals don't.
        onError(task, {text, code, innerCode, code == Downloader::NotStored,
                       code == Downloader::Refused && innerCode == NotFound});
    };
}

// A task's id is one of the two markers or the key of an asset. All that isn't a marker goes to
// the handling of single files.
void GXAssetsManagerEx::onProgress(const Task& task, double received, double total)
{
    if (task.id != VERSION_ID && task.id != MANIFEST_ID) return onFileProgress(task.id, received, total);
    percent_ = percentOf(received, total);
    dispatchUpdateEvent(DOWNLOAD_PROGRESS, task.id);
}

void GXAssetsManagerEx::onSuccess(const Task& task)
{
    if (task.id != VERSION_ID && task.id != MANIFEST_ID) return verifyFile(task.id);
    // Set outright, so that the bar is full even if the last progress fell short or no size was
    // known.
    percent_ = 100;
    dispatchUpdateEvent(DOWNLOAD_PROGRESS, task.id);
    if (task.id == VERSION_ID)
        parseVersion();
    else
        parseManifest();
}

void GXAssetsManagerEx::onError(const Task& task, const Failure& failure)
{
    if (task.id != VERSION_ID && task.id != MANIFEST_ID) return fileError(task.id, failure);
    const bool isVersion = task.id == VERSION_ID;
    Log::print(Log::Warning, Queue, "no %s: %s", task.id.c_str(), failure.message.c_str());
    track(isVersion ? UpdateStep::VersionFailed : UpdateStep::ManifestFailed, std::to_string(failure.code),
          failure.message);
    // The next update() then repeats this transfer and nothing before it.
    state_ = isVersion ? VERSION_PENDING : MANIFEST_PENDING;
    const EventCode code = isVersion ? VERSION_DOWNLOAD_FAILED : MANIFEST_DOWNLOAD_FAILED;
    // A full device takes precedence over the code of the step, as trying again wouldn't help.
    // Both codes close the request.
    dispatchUpdateEvent(failure.isDeviceFull ? STORAGE_FULL : code, task.id, failure.message, failure.code,
                        failure.internalCode);
}

// --- the version file ---

void GXAssetsManagerEx::downloadVersion()
{
    const std::string address = GXManifest::getVersionFileUrl();
    state_ = address.empty() ? VERSION_PENDING : VERSION_DOWNLOADING;
    // Without an address nothing is sent. The state is already back at VERSION_PENDING, so the
    // listener can ask again.
    if (address.empty()) return dispatchUpdateEvent(VERSION_DOWNLOAD_FAILED);
    track(UpdateStep::VersionAsked);
    downloader_->start({VERSION_ID, address, tempStoragePath_ + updateFiles::VersionFile});
}

void GXAssetsManagerEx::parseVersion()
{
    state_ = VERSION_LOADED;
    // Runs on the queue, so it takes a copy of the path and fills a new manifest instead of
    // touching members. The main thread puts it in place afterwards.
    const auto read = [path = tempStoragePath_ + updateFiles::VersionFile] {
        const Ref<GXManifest> manifest = GXManifest::create();
        manifest->parseVersion(path);
        manifest->forgetDownloadStates();
        return manifest;
    };
    work(read, [this](Ref<GXManifest> manifest) {
        remoteManifest_ = manifest;
        if (!manifest->isVersionLoaded()) {
            track(UpdateStep::VersionFailed, Unreadable, "Fail to parse version file");
            state_ = VERSION_PENDING;
            return dispatchUpdateEvent(VERSION_DOWNLOAD_FAILED);
        }
        GXRemoteTextureManager::getInstance()->setPackageUrl(manifest->getPackageUrl());
        // A manager for packages alone skips all comparisons, also the one with the application's
        // version.
        if (initResOnly_)
            startDownloadInitRes();
        else
            chooseWay();
    });
}

// The order counts: a release that needs a newer application stops everything, then an older
// package is replaced, and only then are the versions of the files compared.
void GXAssetsManagerEx::chooseWay()
{
    track(UpdateStep::VersionRead, remoteManifest_->getVersion());
    VersionManager::getInstance()->initResSize = remoteManifest_->getInitResSize();
    if (needsNewerApplication()) return;
    if (!localManifest_->initResVersionGreater(*remoteManifest_)) {
        track(UpdateStep::Outdated, "2", localManifest_->getInitResVersion());
        // Replaces whatever choice of packages was made before.
        selectedInitRes = {"1"};
        return startDownloadInitRes();
    }
    if (localManifest_->versionGreater(*remoteManifest_)) {
        track(UpdateStep::UpToDate, localManifest_->getVersion());
        return endUpToDate();
    }
    track(UpdateStep::Outdated, "3", localManifest_->getVersion());
    state_ = NEED_UPDATE;
    // A check ends with this answer, while an update goes straight on to the manifest.
    if (pendingRequest_ == REQUEST_CHECK)
        dispatchUpdateEvent(NEW_VERSION_FOUND);
    else
        goOnWithManifest();
}

// The request then stays pending for good.
bool GXAssetsManagerEx::needsNewerApplication()
{
    // NEED_APP_UPGRADE isn't among the closing events, so accept() turns down whatever is asked
    // afterwards.
    if (!remoteManifest_->apkVersionGreater(appVersion)) return false;
    track(UpdateStep::Outdated, "1", appVersion);
    dispatchUpdateEvent(NEED_APP_UPGRADE);
    return true;
}

void GXAssetsManagerEx::endUpToDate()
{
    // The folder is cleared on the queue, and the state changes only after that, so no new request
    // can write into it meanwhile.
    enqueue([this] { Files::get().removeFolder(tempStoragePath_); },
            [this] {
                state_ = UP_TO_DATE;
                dispatchUpdateEvent(ALREADY_UP_TO_DATE);
            });
}

// --- the manifest ---

void GXAssetsManagerEx::goOnWithManifest()
{
    // Set before the event, which would otherwise count as the end of a check and clear the
    // request.
    pendingRequest_ = REQUEST_UPDATE;
    dispatchUpdateEvent(NEW_VERSION_FOUND);
    // A listener may have called stop(), and then there is no downloader to start anything with.
    if (!stopped_) downloadManifest();
}

void GXAssetsManagerEx::downloadManifest()
{
    const std::string address = GXManifest::getManifestFileUrl();
    // Without an address the state falls back to UNCHECKED, so the next update begins again with
    // the version file.
    state_ = address.empty() ? UNCHECKED : MANIFEST_DOWNLOADING;
    if (address.empty()) return dispatchUpdateEvent(MANIFEST_DOWNLOAD_FAILED);
    track(UpdateStep::ManifestAsked);
    downloader_->start({MANIFEST_ID, address, tempStoragePath_ + updateFiles::UnfinishedManifest});
}

void GXAssetsManagerEx::parseManifest()
{
    state_ = MANIFEST_LOADED;
    const auto read = [path = tempStoragePath_ + updateFiles::UnfinishedManifest] { return GXManifest::create(path); };
    work(read, [this](Ref<GXManifest> manifest) {
        // Takes the place of the manifest that held only the version file's data, even if it can't
        // be read.
        remoteManifest_ = manifest;
        if (!manifest->isLoaded()) {
            track(UpdateStep::ManifestFailed, Unreadable, "Fail to parse manifest file");
            // Goes further back than a failed transfer, which repeats only the manifest: here the
            // version file is fetched anew as well.
            state_ = UNCHECKED;
            return dispatchUpdateEvent(MANIFEST_PARSE_FAILED);
        }
        track(UpdateStep::ManifestRead, manifest->getVersion());
        // Compared once more, as the manifest may name another version than the version file did.
        if (localManifest_->versionGreater(*manifest)) return endUpToDate();
        if (needsNewerApplication()) return; // a repair comes here without a version file
        state_ = NEED_UPDATE;
        dispatchUpdateEvent(NEW_VERSION_FOUND);
        startUpdate();
    });
}

} // namespace gxlib
