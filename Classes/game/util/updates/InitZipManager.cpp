/*
 * Carries one package download through its states, from the player's request to the installed
 * files, and tells listeners of each step. begin() asks the base class for an assets manager; once
 * that is ready it gets the group's name and is started, and its events then move state_ onward
 * through onAssetsManagerEvent(). Pausing and most retries act on that same manager, while
 * ZIP_FAILED needs a fresh one. state_ changes only in enter(), which also raises the event, so
 * the figures have to be stored before it is called.
 */
#include "Classes/game/util/updates/InitZipManager.h"

#include "Classes/game/util/text/TextHelper.h"
#include "framework/bridge/QzUtils.h"
#include "gxlib/updates/GXAssetsManagerEx.h"

using namespace gxlib;

bool InitZipManager::isUpdateZip(const std::string& group) { return GXAssetsManagerEx::isUpdateInitRes(group); }

bool InitZipManager::offerMissingClothes(PBase* scene)
{
    if (hasAllClothes()) return false;
    showNeedUpdateZipDialog(scene);
    return true;
}

std::string InitZipManager::withNetworkName(std::string text)
{
    // Without any network the text is the one for a line other than Wi-Fi, entry 401011.
    const bool isWifi = QzUtils::isNetworkAvailable() && QzUtils::isWifiNetworkAvailable();
    TextHelper::replacePattern(text, "<network>", TextHelper::translateEntryById(isWifi ? "401010" : "401011"));
    return text;
}

bool InitZipManager::hasFailed() const
{
    return state_ == ZIP_VERSION_FAILED || state_ == ZIP_DOWNLOAD_FAILED || state_ == ZIP_FAILED ||
           state_ == ZIP_NO_SPACE;
}

// --- what the player asks for ---

bool InitZipManager::startUpdateZip(const std::string& group)
{
    if (state_ == ZIP_IDLE || state_ == ZIP_DONE) {
        // The name has to be in place before begin(), because onAssetsManagerReady() reads it when
        // the manager arrives.
        groupName_ = group;
        begin();
        return true;
    }
    if (group != groupName_) return false;
    // pauseUpdate() is a switch, so from ZIP_PAUSED it resumes. restartUpdate() does nothing
    // unless a failure is showing, so a second request during a running download changes nothing.
    if (state_ == ZIP_PAUSED)
        pauseUpdate();
    else
        restartUpdate();
    return false;
}

void InitZipManager::begin()
{
    percent_ = 0;
    percentText_ = sizeText_ = {};
    buildAssetsManager(true);
    enter(ZIP_STARTED);
}

void InitZipManager::onAssetsManagerReady()
{
    assetsManager_->selectedInitRes = {groupName_};
    assetsManager_->update();
}

void InitZipManager::pauseUpdate()
{
    if (state_ == ZIP_DOWNLOADING && percent_ < 100) {
        assetsManager_->pauseInitRes();
        enter(ZIP_PAUSED);
    } else if (state_ == ZIP_PAUSED) {
        // The state changes first, since download events that arrive while it is still ZIP_PAUSED
        // are dropped.
        enter(ZIP_DOWNLOADING);
        assetsManager_->reDownloadInitRes();
    }
}

void InitZipManager::restartUpdate()
{
    // Here the whole run starts over with a new manager; the other failures keep theirs and fetch
    // the package again.
    if (state_ == ZIP_FAILED) return begin();
    if (!hasFailed()) return;
    enter(ZIP_DOWNLOADING);
    assetsManager_->reDownloadInitRes();
}

// --- how it goes ---

void InitZipManager::onAssetsManagerEvent(const GXEventAssetsManagerEx& event)
{
    using enum GXEventAssetsManagerEx::EventCode;
    // What was on its way when she paused doesn't end the pause.
    const bool isPaused = state_ == ZIP_PAUSED;
    switch (event.code) {
    case VERSION_DOWNLOAD_FAILED:
        if (isPaused) return;
        if (!triesAgain()) return enter(ZIP_VERSION_FAILED);
        return assetsManager_->update();
    case INIT_RES_DOWNLOAD_FAILED:
        if (isPaused) return;
        if (!triesAgain()) return enter(ZIP_DOWNLOAD_FAILED);
        return assetsManager_->reDownloadInitRes();
    case DOWNLOAD_PROGRESS:
        if (isPaused) return;
        // Files other than the package only show that the download is under way; the percentage
        // stays as it was.
        if (event.assetId != GXAssetsManagerEx::INITRES_ID) {
            if (state_ == ZIP_STARTED) enter(ZIP_DOWNLOADING);
            return;
        }
        notePackageProgress(event);
        return showProgress(ZIP_DOWNLOADING, event.percent, sizeTextOf(event));
    case UNZIP_PROGRESS:
        return showProgress(ZIP_UNZIPPING, event.percent, event.message);
    case MOVE_PROGRESS:
        return showProgress(ZIP_COPYING, event.percent, event.message);
    case INIT_RES_UPDATED:
        return enter(ZIP_DONE);
    case NO_LOCAL_MANIFEST:
    case INIT_RES_FAILED:
        return enter(ZIP_FAILED);
    case STORAGE_FULL:
        return enter(ZIP_NO_SPACE);
    default:
        return;
    }
}

void InitZipManager::showProgress(ZipUpdateState state, float percent, std::string sizeText)
{
    percent_ = percent;
    percentText_ = percentTextOf(percent);
    sizeText_ = std::move(sizeText);
    enter(state);
}

void InitZipManager::enter(ZipUpdateState state)
{
    state_ = state;
    engine::Events::get().dispatch("EVENT_ZIP_DOWNLOAD");
}
