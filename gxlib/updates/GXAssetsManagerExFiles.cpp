#include "config/ConfigTable.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"
#include "gxlib/updates/GXAssetsManagerEx.h"
#include "gxlib/updates/UpdateSteps.h"

#include <set>

using namespace engine;

namespace gxlib {

using enum GXAssetsManagerEx::State;
using enum GXEventAssetsManagerEx::EventCode;
using updateFiles::Outcome;

// --- what is to be fetched ---

void GXAssetsManagerEx::startUpdate()
{
    struct Plan {
        std::size_t differences;
        DownloadUnits units;
        bool resumes;
    };
    const auto plan = [this] {
        const std::size_t differences = markDifferences();
        const bool resumes = std::ranges::any_of(remoteManifest_->getAssets(), [](const auto& asset) {
            return asset.second.downloadState == DownloadState::Downloaded;
        });
        return Plan{differences, remoteManifest_->genResumeAssetsList(), resumes};
    };
    state_ = UPDATING;
    failedUnits_.clear();
    work(plan, [this](Plan planned) {
        track(UpdateStep::FilesAsked, std::to_string(planned.differences));
        const std::string count = std::to_string(planned.units.size());
        batchDownload(std::move(planned.units));
        if (batch_.units.empty()) return;
        dispatchUpdateEvent(DOWNLOAD_PROGRESS, {},
                            planned.resumes ? "Resuming from previous unfinished update, " + count +
                                                  " files remains to be finished."
                                            : "Start to update " + count + " files from remote package.");
    });
}

// A job. Of what a former run has left in the temporary folder, for whichever release, only digests are believed: what
// this release wants stays and counts as downloaded, everything else goes.
std::size_t GXAssetsManagerEx::markDifferences()
{
    Files& files = Files::get();
    files.removeFile(tempStoragePath_ + updateFiles::Manifest); // the folder is not complete any more
    remoteManifest_->forgetDownloadStates();
    const auto differences = localManifest_->genDiff(*remoteManifest_);

    std::set<std::string> kept{tempStoragePath_ + updateFiles::UnfinishedManifest};
    std::map<std::string, std::string> zips;
    for (const auto& [key, difference] : differences) {
        if (difference.kind == GXManifest::DiffKind::Deleted) continue;
        const std::string path = tempStoragePath_ + difference.asset.path, digest = updateFiles::digestOf(path);
        const bool isThere = !digest.empty() && digest == difference.asset.md5;
        remoteManifest_->setAssetDownloadState(key, isThere ? DownloadState::Downloaded : DownloadState::Pending);
        if (isThere) kept.insert(path);
        if (isThere && difference.asset.compressed) zips[key] = path;
    }
    const std::vector<std::string> left = files.listRecursively(tempStoragePath_);
    for (auto path = left.rbegin(); path != left.rend(); ++path) // a folder goes when it has become empty
        if (!kept.contains(*path)) files.removeFile(*path);
    for (const auto& [key, path] : zips)
        if (!unpackAsset(path, {})) remoteManifest_->setAssetDownloadState(key, DownloadState::Pending);
    return differences.size();
}

void GXAssetsManagerEx::updateAssets(DownloadUnits batch)
{
    if (stopped_ || state_ == UPDATING || !localManifest_->isLoaded() || !remoteManifest_->isLoaded()) return;
    state_ = UPDATING;
    batchDownload(std::move(batch));
}

// --- fetching ---

void GXAssetsManagerEx::batchDownload(DownloadUnits units)
{
    batch_ = {.units = std::move(units)};
    batch_.filesWaiting = filesTotal();
    totalBytes_ = percent_ = percentByFile_ = 0;
    for (const auto& [key, unit] : batch_.units) {
        batch_.pendingKeys.push_back(key);
        if (unit.size > 0)
            totalBytes_ += unit.size;
        else
            ++batch_.sizesUnknown;
    }
    if (!batch_.units.empty()) track(UpdateStep::FilesAsked);
    queueDowload();
}

void GXAssetsManagerEx::queueDowload()
{
    if (stopped_) return;
    if (batch_.filesWaiting == 0) return onDownloadUnitsFinished();
    for (; batch_.runningTasks < MaxTasks && !batch_.pendingKeys.empty(); batch_.pendingKeys.pop_back()) {
        const std::string& key = batch_.pendingKeys.back();
        const DownloadUnit& unit = batch_.units.at(key);
        ++batch_.runningTasks;
        downloader_->start({key, unit.sourceUrl, unit.storagePath, LongestFile});
    }
}

void GXAssetsManagerEx::onFileProgress(const std::string& key, double received, double total)
{
    const auto [bytes, isFirst] = batch_.receivedBytes.try_emplace(key);
    batch_.allReceived += received - std::exchange(bytes->second, received);
    if (isFirst && batch_.units.at(key).size <= 0) {
        totalBytes_ += total;
        --batch_.sizesUnknown;
    }
    const float percent = percentOf(batch_.allReceived, totalBytes_);
    if (batch_.sizesUnknown > 0 || static_cast<int>(percent) == static_cast<int>(percent_)) return;
    percent_ = percent;
    dispatchUpdateEvent(DOWNLOAD_PROGRESS, key);
}

void GXAssetsManagerEx::verifyFile(const std::string& key)
{
    const auto found = remoteManifest_->getAssets().find(key);
    if (found == remoteManifest_->getAssets().end()) return fileSuccess(key);
    work([path = batch_.units.at(key).storagePath] { return updateFiles::digestOf(path); },
         [this, key, asset = found->second](const std::string& digest) {
             if (digest == asset.md5) return asset.compressed ? decompressDownloadedZip(key) : fileSuccess(key);
             track(UpdateStep::WrongDigest, key);
             fileError(key, {.message = "Asset file verification failed after downloaded", .doubtsManifest = true});
         });
}

void GXAssetsManagerEx::decompressDownloadedZip(const std::string& key)
{
    const std::string path = batch_.units.at(key).storagePath;
    work([this, path] { return unpackAsset(path, progressAs(UNZIP_PROGRESS)); },
         [this, key, path](const Outcome& unpacked) {
             if (unpacked) return fileSuccess(key);
             const std::string message = "Unable to decompress file " + path;
             dispatchUpdateEvent(UNZIP_FAILED, {}, message);
             fileError(key, {.message = message, .isDeviceFull = unpacked.isDeviceFull()});
         });
}

// A good zip stays until all files are there: its digest is what the next run would know it by.
Outcome GXAssetsManagerEx::unpackAsset(const std::string& zipPath, const updateFiles::Progress& progress) const
{
    Outcome outcome = updateFiles::decompress(zipPath, unpackPath_, progress);
    if (outcome) outcome = updateFiles::moveFiles(unpackPath_, tempStoragePath_);
    if (outcome) return outcome;
    Log::write(Log::Warning, Queue, outcome.error);
    Files::get().removeFolder(unpackPath_);
    Files::get().removeFile(zipPath);
    return outcome;
}

void GXAssetsManagerEx::fileSuccess(const std::string& key)
{
    failedUnits_.erase(key);
    --batch_.filesWaiting;
    --batch_.runningTasks;
    percentByFile_ = percentOf(filesTotal() - filesWaiting(), filesTotal());
    dispatchUpdateEvent(DOWNLOAD_PROGRESS);
    dispatchUpdateEvent(FILE_READY, key);
    queueDowload();
}

void GXAssetsManagerEx::fileError(const std::string& key, const Failure& failure)
{
    Log::print(Log::Warning, Queue, "no %s: %s", key.c_str(), failure.message.c_str());
    track(UpdateStep::FileFailed, remoteManifest_->getVersion(),
          "errorCode = " + std::to_string(failure.code) + "\terrorStr = " + failure.message + "\tfilename = " + key);
    failedUnits_.emplace(key, batch_.units.at(key));
    --batch_.filesWaiting;
    --batch_.runningTasks;
    batch_.isDeviceFull |= failure.isDeviceFull;
    batch_.doubtsManifest |= failure.doubtsManifest;
    dispatchUpdateEvent(FILE_FAILED, key, failure.message, failure.code, failure.internalCode);
    queueDowload();
}

void GXAssetsManagerEx::onDownloadUnitsFinished()
{
    if (failedUnits_.empty()) return updateSucceed();
    state_ = FAILED_TO_UPDATE;
    dispatchUpdateEvent(batch_.isDeviceFull ? STORAGE_FULL : UPDATE_INCOMPLETE);
}

// --- installing ---

void GXAssetsManagerEx::updateSucceed()
{
    percent_ = percentByFile_ = 100;
    dispatchUpdateEvent(DOWNLOAD_PROGRESS);
    track(UpdateStep::FilesFetched, remoteManifest_->getVersion());
    work([this] { return copyTempFile(); },
         [this](const Outcome& moved) {
             if (!moved) {
                 Log::write(Log::Warning, Queue, moved.error);
                 state_ = FAILED_TO_UPDATE;
                 return dispatchUpdateEvent(moved.isDeviceFull() ? STORAGE_FULL : UPDATE_INCOMPLETE);
             }
             track(UpdateStep::FilesInstalled);
             localManifest_ = std::exchange(remoteManifest_, GXManifest::create());
             localManifest_->setRootDirectory(storagePath_);
             localManifest_->prependSearchPaths();
             state_ = UP_TO_DATE;
             dispatchUpdateEvent(UPDATE_DONE);
         });
}

// A job. Once the manifest has its final name the release is complete, and the move will be finished whatever happens:
// by another try, or by the next launch.
Outcome GXAssetsManagerEx::copyTempFile()
{
    constexpr std::size_t TooQuickToShow = 300;
    Files& files = Files::get();
    for (const auto& [key, asset] : remoteManifest_->getAssets())
        if (asset.compressed) files.removeFile(tempStoragePath_ + asset.path);
    const std::string complete = tempStoragePath_ + updateFiles::Manifest;
    if (!files.exists(complete) && !files.rename(tempStoragePath_ + updateFiles::UnfinishedManifest, complete))
        return {"The manifest can't be renamed", errno};

    const Outcome moved =
        updateFiles::moveFiles(tempStoragePath_, storagePath_, progressAs(MOVE_PROGRESS, TooQuickToShow));
    // An owner who has left meanwhile doesn't hear that the tables are others now.
    Scheduler::get().runOnMainThread([self = Ref(this)] {
        if (self->stopped_) ConfigTable::releaseAll();
    });
    return moved;
}

} // namespace gxlib
