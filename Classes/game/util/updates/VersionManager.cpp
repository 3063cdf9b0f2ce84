/*
 * Runs the update of the game's files and turns the assets manager's events into UpdateInfo
 * messages, dispatched as "QzVersionManager". initAssetsManager() has to come first and be
 * answered, as startUpgradeDownloads() does nothing without a manager. Failed packages and
 * incomplete updates draw on the base class's one count of tries before UpdateFailed is posted. A
 * successful end refreshes resVersion and lets go of the config tables before listeners hear of
 * it.
 */
#include "Classes/game/util/updates/VersionManager.h"

#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/data/Files.h"
#include "gxlib/updates/GXAssetsManagerEx.h"
#include "gxlib/updates/UpdateSteps.h"

using namespace engine;
using namespace gxlib;

namespace {

using State = GXAssetsManagerEx::State;
using enum UpdateInfoType;

// The values are the ids that say() looks up among the translated texts, so they have to match the
// entries there.
enum Text {
    LookingForNews = 2128,
    ReadingManifest = 2129,
    Checking = 2133,
    NewerApplication = 2135,
    AllInPlace = 2136,
    Fetching = 401015,
    Unpacking = 401016,
    Lost = 401017,
    Moving = 401018,
};

std::string say(Text text) { return TextHelper::translateEntryById(text); }

void post(const UpdateInfo& info) { Events::get().dispatch("QzVersionManager", info); }

} // namespace

// --- the folder ---

void VersionManager::openUpdateDir()
{
    GXAssetsManagerEx::openStorage(updateFiles::PackagedManifest, updateFiles::storageFolder());
}

void VersionManager::removeUpdateDir()
{
    Files& files = Files::get();
    // The empty folder is made again at once. Cached paths and loaded tables are dropped because
    // they may still stem from the deleted files.
    files.removeFolder(updateFiles::storageFolder());
    files.createFolder(updateFiles::storageFolder());
    files.purgeCachedPaths();
    releaseAllConfigFilesInMemory();
}

void VersionManager::releaseAllConfigFilesInMemory()
{
    for (ConfigTable* table : ConfigTable::all())
        if (table->name() != "CommonTemplate") table->release();
}

// --- the manager ---

void VersionManager::initAssetsManager()
{
    // Each call from outside allows one rebuild. build() leaves the flag alone, or
    // onAssetsManagerReady() could go round without end.
    builtAgain_ = false;
    build();
}

void VersionManager::build()
{
    track(UpdateStep::ManagerAsked);
    buildAssetsManager(false);
}

// A manifest with a version means success. Without one the downloaded version is destroyed and, if
// the manifest did load, a manager is built a second time. When that one has no version either, or
// the manifest didn't load at all, InitFailed is posted.
void VersionManager::onAssetsManagerReady()
{
    const GXManifest* manifest = assetsManager_->getLocalManifest();
    // The argument also stores the version in resVersion.
    if (manifest->isLoaded()) track(UpdateStep::ManagerReady, resVersion = manifest->getVersion());
    if (!manifest->getVersion().empty()) return post({.updateType = InitSucceeded, .text = "finish to update assets."});

    assetsManager_->destroyDownloadedVersion();
    if (manifest->isLoaded() && !std::exchange(builtAgain_, true)) return build();
    track(UpdateStep::ManagerFailed);
    post({.updateType = InitFailed, .text = "Fail to update assets, step skipped."});
}

void VersionManager::startUpgradeDownloads()
{
    if (!assetsManager_) return;
    const bool hasFailed = assetsManager_->getState() == State::FAILED_TO_UPDATE;
    // After a failure with a manifest that isn't in doubt, just the failed files are fetched
    // again. With a doubtful one the state goes back to UNCHECKED and update() starts over.
    if (hasFailed && !assetsManager_->doubtsManifest()) return assetsManager_->downloadFailedAssets();
    // Files that have arrived stay, as far as the release that is found still wants them.
    if (hasFailed || assetsManager_->getState() == State::UP_TO_DATE) assetsManager_->setState(State::UNCHECKED);
    assetsManager_->update();
}

void VersionManager::startResValidate(bool byMd5)
{
    // Without a manager or a loaded manifest no check runs, and success is posted at once.
    if (assetsManager_ && assetsManager_->getLocalManifest()->isLoaded())
        return assetsManager_->startAssetsValidate(byMd5);
    post({ValidateSucceeded, 100, say(AllInPlace), "100%"});
}

// --- what it tells ---

void VersionManager::onAssetsManagerEvent(const GXEventAssetsManagerEx& event)
{
    using enum GXEventAssetsManagerEx::EventCode;
    // event.message lands in sizeText here, whereas a package download puts it in countText, after
    // the size.
    const auto postStep = [&event](Text text) {
        post({Progress, event.percent, say(text), percentTextOf(event.percent), event.message});
    };
    switch (event.code) {
    case NEW_VERSION_FOUND:
        return post({Progress, 10, "new version found."});
    case DOWNLOAD_PROGRESS:
        return onDownloadProgress(event);
    case FILE_READY:
        if (event.assetId == GXAssetsManagerEx::INITRES_ID) post({Progress, 100, say(Fetching)});
        return;
    case UNZIP_PROGRESS:
        return postStep(Unpacking);
    case MOVE_PROGRESS:
        return postStep(Moving);
    case CHECK_PROGRESS:
        return postStep(Checking);
    case ALREADY_UP_TO_DATE:
    case UPDATE_DONE:
        return onUpgradeSuccess();
    case ASSETS_VALID:
        return post({ValidateSucceeded, 100, say(AllInPlace), "100%"});
    case NEED_APP_UPGRADE:
        return post({NeedApkUpdate, 100, say(NewerApplication), "100%"});
    case VERSION_DOWNLOAD_FAILED:
    case MANIFEST_DOWNLOAD_FAILED:
    case MANIFEST_PARSE_FAILED:
        return post({UpdateFailed, 0, say(Lost), "1%"});
    case INIT_RES_DOWNLOAD_FAILED:
        // Shares its count with UPDATE_INCOMPLETE: two failed packages followed by an incomplete
        // update post UpdateFailed, unless the package got further in between.
        return triesAgain() ? assetsManager_->reDownloadInitRes() : post({UpdateFailed, 0, say(Lost)});
    case UPDATE_INCOMPLETE:
        return triesAgain() ? assetsManager_->downloadFailedAssets() : post({UpdateFailed, 0, say(Lost)});
    case INIT_RES_FAILED:
        // The same package would fail the same way; the network may have a better one by the next try.
        assetsManager_->setState(State::UNCHECKED);
        return post({UpdateFailed, 0, say(Lost)});
    case STORAGE_FULL:
        return post({NoMemory, 0, say(Lost)});
    default:
        return;
    }
}

void VersionManager::onDownloadProgress(const GXEventAssetsManagerEx& event)
{
    const std::string& id = event.assetId;
    if (id == GXAssetsManagerEx::INITRES_ID) {
        notePackageProgress(event);
        return post(
            {Progress, event.percent, say(Fetching), percentTextOf(event.percent), sizeTextOf(event), event.message});
    }
    if (id == GXAssetsManagerEx::VERSION_ID || id == GXAssetsManagerEx::MANIFEST_ID) {
        const Text text = id == GXAssetsManagerEx::VERSION_ID ? LookingForNews : ReadingManifest;
        return post({Progress, event.percent, say(text), percentTextOf(event.percent)});
    }
    // With 40 files in all and 30 still waiting, outOf() gets 10 and 40.
    const int total = assetsManager_->filesTotal(), done = total - assetsManager_->filesWaiting();
    post({Progress, event.percentByFile, say(Fetching) + ' ' + outOf(done, total), percentTextOf(event.percentByFile)});
}

// Also reached when the manager reports ALREADY_UP_TO_DATE. UpdateFinished comes last, so whoever
// hears it finds the new version in place and the old tables released.
void VersionManager::onUpgradeSuccess()
{
    forgetTries();
    resVersion = assetsManager_->getLocalManifest()->getVersion();
    DataManager::getInstance()->setResVersion(resVersion);
    releaseAllConfigFilesInMemory();
    IapManager::syncIapInfo();
    post({.updateType = UpdateFinished});
}
