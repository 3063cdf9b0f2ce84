#pragma once

#include "engine/platform/Downloader.h"
#include "gxlib/updates/GXEventAssetsManagerEx.h"
#include "gxlib/updates/GXManifest.h"
#include "gxlib/updates/UpdateFiles.h"

#include <atomic>
#include <optional>

namespace gxlib {

// Keeps the game's files in step with the release on the content delivery network:
//
//     version file -> packages, if theirs is newer -> manifest -> the files that differ -> into the storage folder
//
// Files gather in a temporary folder and move only when all are there, so that the game always starts on one whole
// release. Every step is told as a GXEventAssetsManagerEx, after the state has been set: a listener may go on at once.
// All of it is called on the main thread. Whatever reads or writes more than a little is a job, on one queue for all
// managers; a job holds its manager.
class GXAssetsManagerEx : public engine::Object {
public:
    enum class State {
        UNCHECKED = 0,
        VERSION_PENDING = 1,
        VERSION_DOWNLOADING = 2,
        VERSION_LOADED = 3,
        INIT_RES_PENDING = 4,
        INIT_RES_DOWNLOADING = 5,
        INIT_RES_UNZIPPING = 6,
        INIT_RES_READY = 8,
        MANIFEST_PENDING = 9,
        MANIFEST_DOWNLOADING = 10,
        MANIFEST_LOADED = 11,
        NEED_UPDATE = 12,
        UPDATING = 13,
        UP_TO_DATE = 15,
        VALIDATING = 16,
        VALIDATED = 17,
        FAILED_TO_UPDATE = 18,
    };
    // Stand in events where others have the key of an asset.
    static constexpr char VERSION_ID[] = "@version", MANIFEST_ID[] = "@manifest", INITRES_ID[] = "@initResVersion";

    // --- what is installed (GXAssetsManagerExStorage.cpp) ---

    // At launch, before any asset is read: ends a move that was cut off, drops what is older than the application
    // package, and puts the rest on the search paths. `manifestUrl` is the manifest's name in the package.
    static void openStorage(const std::string& manifestUrl, const std::string& storagePath);
    // The manager comes later, when the jobs of former ones are done and its manifest is read. With `initResOnly` it
    // fetches packages and nothing else, and leaves the release that the game runs on alone.
    static void create(const std::string& manifestUrl, const std::string& storagePath, bool initResOnly,
                       std::function<void(GXAssetsManagerEx*)> ready);
    ~GXAssetsManagerEx() override;
    // For good: transfers end, and nothing more is begun or told. A job that is running comes to its end.
    void stop();

    // Not loaded when the application package has none that can be read.
    const GXManifest* getLocalManifest() const { return localManifest_; }
    // Where an update stores this asset; "" for one that the release doesn't have.
    std::string get(const std::string& key) const;
    void destroyDownloadedVersion();

    // Looks whether all files are there, and with `byMd5` whether they are whole. Ends in ASSETS_VALID, or goes on as
    // an update of those that are not.
    void startAssetsValidate(bool byMd5);

    // Nothing in the game calls these.
    const GXManifest* getRemoteManifest() const { return remoteManifest_; }
    const std::string& getStoragePath() const { return storagePath_; }

    // --- updating (GXAssetsManagerEx.cpp) ---

    // Begins, or goes on from the step that has failed. Does nothing while it is at work.
    void update();
    State getState() const { return state_; }
    void setState(State state) { state_ = state; }
    std::string appVersion;

    // Only until it is known whether there is a newer release.
    // Nothing in the game calls this.
    void checkUpdate();

    // --- its files (GXAssetsManagerExFiles.cpp) ---

    // The way on from FAILED_TO_UPDATE.
    void downloadFailedAssets() { updateAssets(failedUnits_); }
    void updateAssets(DownloadUnits batch);
    // Some of them were not what the manifest says, or not there: the network may have another release by now.
    bool doubtsManifest() const { return batch_.doubtsManifest; }
    int filesTotal() const { return static_cast<int>(batch_.units.size()); }
    int filesWaiting() const { return batch_.filesWaiting; }

    // Nothing in the game calls this.
    const DownloadUnits& getFailedAssets() const { return failedUnits_; }

    // --- packages (GXAssetsManagerExPackages.cpp) ---

    // Whether the package is installed; "2" always is.
    static bool isUpdateInitRes(const std::string& name);
    // Which ones to fetch; none: all that the release has.
    std::vector<std::string> selectedInitRes;
    // Also holds back a package that the phone hasn't been asked for yet.
    void pauseInitRes();
    // After a pause, and after INIT_RES_DOWNLOAD_FAILED.
    void reDownloadInitRes();

private:
    using EventCode = GXEventAssetsManagerEx::EventCode;
    using Task = engine::Downloader::Task;
    enum Request { REQUEST_NONE, REQUEST_CHECK, REQUEST_UPDATE };
    struct Failure {
        std::string message;
        int code = 0, internalCode = 0;
        bool isDeviceFull = false, doubtsManifest = false;
    };
    // The files that are fetched in one go.
    struct Batch {
        DownloadUnits units;
        std::vector<std::string> pendingKeys; // taken from the back
        std::map<std::string, double> receivedBytes;
        double allReceived = 0;
        int filesWaiting = 0, runningTasks = 0, sizesUnknown = 0;
        bool isDeviceFull = false, doubtsManifest = false;
    };
    static constexpr char Queue[] = "updates";
    static constexpr int MaxTasks = 32;

    GXAssetsManagerEx(const std::string& storagePath, bool initResOnly);
    void dispatchUpdateEvent(EventCode code, const std::string& assetId = {}, const std::string& message = {},
                             int errorCode = 0, int internalErrorCode = 0);
    // Runs the job on the queue and then `done` with its result, unless the manager has been stopped.
    template <class Job, class Done>
    void work(Job job, Done done);
    void enqueue(std::function<void()> job, std::function<void()> done);
    // For a job: tells how far it is, at every other percent and at its end, unless it has no more than `quietUpTo`.
    updateFiles::Progress progressAs(EventCode code, std::size_t quietUpTo = 0);
    static float percentOf(double part, double whole);

    bool checkManifestRes(bool byMd5);

    bool accept(Request request);
    void connectDownloader();
    void onProgress(const Task& task, double received, double total);
    void onSuccess(const Task& task);
    void onError(const Task& task, const Failure& failure);
    void downloadVersion();
    void parseVersion();
    void chooseWay();
    void downloadManifest();
    void parseManifest();
    void goOnWithManifest();
    bool needsNewerApplication();
    void endUpToDate();

    void startUpdate();
    std::size_t markDifferences();
    void batchDownload(DownloadUnits units);
    void queueDowload();
    void onFileProgress(const std::string& key, double received, double total);
    void verifyFile(const std::string& key);
    void decompressDownloadedZip(const std::string& key);
    updateFiles::Outcome unpackAsset(const std::string& zipPath, const updateFiles::Progress& progress) const;
    void fileSuccess(const std::string& key);
    void fileError(const std::string& key, const Failure& failure);
    void onDownloadUnitsFinished();
    void updateSucceed();
    updateFiles::Outcome copyTempFile();

    void startDownloadInitRes();
    void downloadInitRes();
    void askPhoneForPackage();
    bool awaitsPackage() const;
    void onZipProgress(double total, double received);
    void onZipSuccess(const std::string& zipPath);
    void onZipError(int code, const std::string& message);
    void decompressInitResZip();
    updateFiles::Outcome installPackage(const ManifestInitRes& package, const std::string& version);
    void updateInitResSucceed();

    const std::string storagePath_, tempStoragePath_;
    const std::string unpackPath_; // of one zip at a time, and gone when its job ends
    const bool initResOnly_;
    engine::Ref<GXManifest> localManifest_ = GXManifest::create(), remoteManifest_ = GXManifest::create();
    engine::Ref<engine::Downloader> downloader_;

    State state_ = State::UNCHECKED;
    Request pendingRequest_ = REQUEST_NONE;
    std::atomic<bool> stopped_ = false;
    int jobs_ = 0;
    float percent_ = 0, percentByFile_ = 0;
    double totalBytes_ = 0;

    Batch batch_;
    DownloadUnits failedUnits_;

    GXManifest::Packages initResList_; // the first is the present one; it leaves when it is installed
    std::size_t initResTotal_ = 0;
    bool paused_ = false;
};

template <class Job, class Done>
void GXAssetsManagerEx::work(Job job, Done done)
{
    const auto result = std::make_shared<std::optional<decltype(job())>>();
    enqueue([=] { *result = job(); }, [=] { done(std::move(**result)); });
}

} // namespace gxlib
