/*
 * Leads the title from asking for the game server's address, through the version check, downloads
 * and validation, to the account check, and handles sessions that the server ends on the way.
 * getSeverReq is the start and the point to which most interruptions return; checkVersionOver is
 * where the ways through an update, a validation or no change meet again. The version manager
 * reports through onGameUpdateEvent. m_phase says how far the road has come, m_needValidate that a
 * validation is due, and needLoadConfigData that the tables must be loaded before the account
 * check.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/Common.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/BulletinSystem.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/state/GameConfig.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "config/Settings.h"
#include "engine/data/Json.h"
#include "engine/platform/Http.h"
#include "framework/bridge/QzUtils.h"
#include "gxlib/GXRemoteTextureManager.h"

namespace {

enum Popup {
    NewApplication = 1003,
    UpdateFailed = 1004,
    ValidationFailed = 1024,
    NoStorage = 1026,
    Repair = 1125,
    InitialResources = 1127,
    Maintenance = 1128,
};
enum AndroidAction { FreeStorage = 138, OpenStorageSettings = 139 };
enum DownloadStep {
    StorageShort = 9,
    AddressAsked = 11,
    AddressKnown = 12,
    VersionAsked = 13,
    VersionKnown = 14,
    ResourcesOffered = 22,
    ResourcesAccepted = 23,
    AddressFailed = 43,
    VersionFailed = 44,
    UpdateFound = 45,
};

constexpr float Pause = 0.5f, LongPause = 1;
constexpr int EmergencyMessage = 4050;
constexpr const char* EmergencyTitle = "Silk Parade";
const std::vector storagePermissions{AndroidPermission{3}, AndroidPermission{4}};

std::string resultText(int code) { return "resCode = " + std::to_string(code); }

void openStorageSettings(TipDialog*) { QzUtils::callaction_void(OpenStorageSettings, ""); }

} // namespace

// --- the address of the game server ---

void Homepage::getSeverReq()
{
    // Taken off first, so that downloads of an earlier round can't report into the new one.
    VersionManager::getInstance()->removeListener();
    closeAccountDialog();
    // The road may begin anew while a new player is still choosing looks; the title has to be back
    // before it shows anything.
    leaveUserInfoInitScene();
    setButtonVisible("start_label", false);
    setButtonVisible("logout_btn", false);
    showCoverLayer(true);
    m_asksSocialNetwork = false;
    m_phase = Phase::Asking;
    // Opens the gate again: while this is true, onServerLogoutMsg and onServerMaintenance ignore
    // what comes.
    SceneManager::s_inServerLogoutProcess = false;
    NetworkHelper::s_server = GameConfig::getInstance()->getServerUrl(); // until it names another one
    LoginHelper::getSeverUrlReq(whileShown([this](int code, const Json* data) { onServerAddress(code, data); }));
    BrightmereHelper::trackDownload(AddressAsked);
}

void Homepage::onServerAddress(int code, const Json* data)
{
    hideCoverLayer();
    if (code != ReplyCode::Success) {
        BrightmereHelper::trackDownload(AddressFailed, resultText(code));
        // Failed leads to a retry of the same request. Any other code makes the game look for an
        // emergency notice first.
        return code == ReplyCode::Failed ? showRetry([this] { getSeverReq(); }) : askForEmergency();
    }
    BrightmereHelper::trackDownload(AddressKnown, resultText(code));
    // A reply that names no address keeps the one set in getSeverReq.
    NetworkHelper::s_server = data->getText("addr", NetworkHelper::s_server);
    nameServer("Con Server : [%s]", NetworkHelper::s_server, {180, 20});
    onGetServerSuccees();
}

// A page of the maker says where players read what has happened; without one the game tries to go on.
void Homepage::askForEmergency()
{
    const auto answered = whileShown([this](const HttpResponse& response) {
        std::string page = response.body;
        // The text is used as an address, so a line break at its end has to go.
        if (page.ends_with('\n')) page.pop_back();
        // Only status 200 with a text that starts with "http" counts as a notice. An error page or
        // an empty answer lets the game go on with the address it has.
        if (response.status != 200 || !page.starts_with("http")) return onGetServerSuccees();
        QzUtils::showMessage3Button(EmergencyTitle, TextHelper::translateEntryById("400007"), {"OK", "Details", ""},
                                    EmergencyMessage, whileShown([this, page](int, const std::string& button) {
                                        // Both buttons start the road anew; the second one opens
                                        // the page first.
                                        if (button == "2") QzUtils::openURL(page);
                                        getSeverReq();
                                    }));
    });
    auto* request = create<HttpRequest>(settings().addresses.website + "/emergency.jsp", "", answered);
    request->setPatience(10);
    Http::get().send(request);
}

// --- versions ---

void Homepage::onGetServerSuccees() { VersionManager::getInstance()->initAssetsManager(); }

// The answer to initAssetsManager, which arrives as InitSucceeded or InitFailed through
// onGameUpdateEvent.
void Homepage::onInitVersionManangerBack(bool ok)
{
    if (!ok) return showRetry([this] { onGetServerSuccees(); });
    initVersionLabel();
    checkVersion();
}

void Homepage::checkVersion()
{
    if (!m_sceneJson) return;
    showUpdateLoadingLayer(LoadingUpdateType::Version);
    showCoverLayer(true);
    // The cover is up before this pause, so the title is already covered when the request goes
    // out.
    runActionDelay(Pause, [this] {
        BrightmereHelper::trackDownload(VersionAsked, VersionManager::getInstance()->resVersion);
        LoginHelper::checkVersion(
            whileShown([this](int code, const Json* data) { onCheckVersionCallback(code, data); }));
    });
}

void Homepage::onCheckVersionCallback(int code, const Json* data)
{
    enum { UpToDate = 0, Outdated = 1 };
    hideCoverLayer();
    // Set from every answer, so a mark from an earlier round can't survive. It waits through the
    // download until checkVersionOver uses it.
    m_needValidate = code == Outdated;
    if (code != UpToDate && code != Outdated) {
        BrightmereHelper::trackDownload(VersionFailed, resultText(code));
        return showRetry([this] { checkVersion(); });
    }
    // From here on a lost session restarts the road without asking the player, see
    // onServerLogoutMsg.
    m_phase = Phase::Answered;
    VersionManager* versions = VersionManager::getInstance();
    versions->updateUrl = data->getText("test_url");
    // An address in the reply comes before the one from the settings.
    if (versions->updateUrl.empty()) versions->updateUrl = settings().addresses.contentNetwork;

    if (code == Outdated) {
        // The road stops here until the version manager reports the end of the download, which
        // leads to onUpdateFinish.
        BrightmereHelper::trackDownload(UpdateFound, resultText(code));
        // Should the road begin anew while the files are moved, nobody would hear that they have changed.
        ItemDataManager::getInstance()->needLoadConfigData = true;
        showUpdateLoadingLayer(LoadingUpdateType::Version);
        return versions->startUpgradeDownloads();
    }
    BrightmereHelper::trackDownload(VersionKnown, resultText(code));
    // The package address is fetched once; when it is known, the check is over at once.
    if (gxlib::GXRemoteTextureManager::getInstance()->getPackageUrl().empty())
        remoteTextureManagerUpdateVersion(versions->updateUrl);
    else
        checkVersionOver();
}

void Homepage::remoteTextureManagerUpdateVersion(const std::string& baseAddress)
{
    gxlib::GXRemoteTextureManager::getInstance()->updateVersion(
        baseAddress, whileShown([this, baseAddress](int code) {
            // Any other result shows a popup whose button tries again with the same address, so
            // the road can't go on without it.
            if (code == gxlib::GXRemoteTextureManager::Known) return checkVersionOver();
            showPopup(UpdateFailed, [this, baseAddress](TipDialog* dialog) {
                dialog->closeAndPlayCloseEffect();
                remoteTextureManagerUpdateVersion(baseAddress);
            });
        }));
}

void Homepage::checkVersionOver()
{
    // The mark is taken down as it is read. After an update this first starts the validation; when
    // that succeeds, onValidateResourcesBack calls this method again, finds false and goes on. If
    // the mark stayed, the files would be validated over and over.
    if (std::exchange(m_needValidate, false)) return validateResources(true);
    showActivityDialog();
}

void Homepage::onBulletinReq()
{
    NetworkDataHelper::getBulletin(whileShown([this](int code, const Json* data) { onBulletinRsp(code, data); }));
}

void Homepage::onBulletinRsp(int code, const Json* data)
{
    // No news is an ordinary answer and passes without a message.
    constexpr int NoNews = 1;
    if (code == ReplyCode::Success) {
        const std::string date = BulletinSystem::dateOf(bounded::time(data->getInt("ntime")));
        if (BulletinSystem* news = BulletinSystem::create(this, date, data->getText("msg"))) news->show(this);
    } else if (code != NoNews) {
        showTextTipByErrorCode(TextHelper::translateEntryById("2207"), GameErrorCode::News, code);
    }
    // Reached with news, without news and after a failure, so the bulletin can't hold up the road.
    showActivityDialog();
}

void Homepage::showActivityDialog()
{
    // The account check must not run on old tables, so loadGameData takes over while the mark is
    // set.
    if (ItemDataManager::getInstance()->needLoadConfigData) return loadGameData();
    hideUpdateLoadingLayer();
    checkAccount();
}

// --- updates ---

void Homepage::onGameUpdateEvent(const UpdateInfo& info)
{
    using enum UpdateInfoType;
    switch (info.updateType) {
    case Progress:
        return refreshUpdateLoadingPercent(static_cast<int>(info.percent), info);
    case NeedApkUpdate:
        return onNeedApkUpdate();
    case UpdateFinished:
        return onUpdateFinish();
    // Written out in full because a popup id in this file has the same name.
    case UpdateInfoType::UpdateFailed:
        return onUpdateFailed();
    case NeedInitResUpdate:
        return onNeedInitResourcesUpdate();
    case NoMemory:
        return onNoMemory();
    // The two results of a validation, and below those of the setup, share a handler that is told
    // which one it was.
    case ValidateSucceeded:
    case ValidateFailed:
        return onValidateResourcesBack(info.updateType == ValidateSucceeded);
    case InitSucceeded:
    case InitFailed:
        return onInitVersionManangerBack(info.updateType == InitSucceeded);
    // Nothing on the title depends on these two.
    case PlainProgress:
    case ShowUpdateUrl:
        break;
    }
}

// The new files may hold other tables.
void Homepage::onUpdateFinish()
{
    initVersionLabel();
    // The tables in memory come from the old files; they are released before the mark has them
    // loaded again.
    VersionManager::releaseAllConfigFilesInMemory();
    ItemDataManager::getInstance()->needLoadConfigData = true;
    checkVersionOver();
}

void Homepage::onUpdateFailed()
{
    runActionDelay(LongPause, [this] {
        showPopup(UpdateFailed, [](TipDialog* dialog) {
            // The download starts again directly, with the version answer and address already
            // known.
            dialog->closeAndPlayCloseEffect();
            VersionManager::getInstance()->startUpgradeDownloads();
        });
    });
}

// The popup stays: there is no way on but the store.
void Homepage::onNeedApkUpdate()
{
    showPopup(NewApplication, [](TipDialog* dialog) {
        dialog->playButtonEffect();
        const CommonTemplate* page = CommonTemplate::find("Google:THIS_APP_STORE_URL_LONG");
        // If the entry is missing, or on the channel excluded here, a tap does no more than play
        // the button's effect.
        if (page && SDKManager::getChannel() != "NOWGG") QzUtils::openURL(page->Value);
    });
}

void Homepage::onNeedInitResourcesUpdate()
{
    BrightmereHelper::trackDownload(ResourcesOffered);
    // The first button opens the settings and leaves the popup open, so the player can make room
    // and then accept. The second one closes it and goes on to the permission.
    PopupDialog* popup = showPopup(InitialResources, openStorageSettings, [this](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        BrightmereHelper::trackDownload(ResourcesAccepted);
        checkReadExternalStorage();
    });
    if (!popup) return;
    // The size is counted in megabytes, the unit checkStorage relies on too: 300 is shown as
    // "300M".
    popup->fillIn({{"<size>", std::to_string(VersionManager::getInstance()->initResSize) + "M"}});
}

void Homepage::onNoMemory()
{
    runActionDelay(LongPause, [this] {
        showPopup(
            NoStorage,
            [](TipDialog* dialog) {
                dialog->closeAndPlayCloseEffect();
                VersionManager::getInstance()->startUpgradeDownloads();
            },
            openStorageSettings);
    });
}

// What is given for a login can't be kept, so it would be refused.
void Homepage::onNoRoomToLogin()
{
    hideCoverLayer();
    showPopup(
        NoStorage, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); }, openStorageSettings);
}

// True for the check after an update and for a repair asked for by the player; false for the
// repeat after a failed validation.
void Homepage::validateResources(bool all)
{
    showUpdateLoadingLayer(LoadingUpdateType::Unchanged);
    VersionManager::getInstance()->startResValidate(all);
}

void Homepage::onValidateResourcesBack(bool ok)
{
    // Back to the meeting point, where the mark is down by now.
    if (ok) return checkVersionOver();
    runActionDelay(LongPause, [this] {
        showPopup(ValidationFailed, [this](TipDialog* dialog) {
            dialog->closeAndPlayCloseEffect();
            validateResources(false);
        });
    });
}

void Homepage::onClearClick()
{
    PopupDialog* popup = showPopup(
        Repair, {},
        [this](TipDialog* dialog) {
            BrightmereHelper::trackSingleEvent("touchToStart", {"6"});
            // Emptied before the popup closes, so that showDefault doesn't run while the
            // validation starts.
            static_cast<PopupDialog*>(dialog)->setCloseDialogEvent({});
            dialog->playButtonEffect();
            dialog->closeDialog();
            validateResources(true);
        },
        ShowClose::Yes);
    // Closing the popup without a repair brings the title back as it was.
    if (popup) popup->setCloseDialogEvent([this] { showDefault(); });
}

// --- room for a download ---

void Homepage::checkReadExternalStorage()
{
    runActionDelay(LongPause, [this] {
        if (QzUtils::hasAndroidPermission(storagePermissions)) return checkStorage();
        // Marks that the player is being asked for the permission; checkStorage takes it back. The
        // download waits for that answer.
        m_asksForStorage = true;
        QzUtils::requestAndroidPermission(storagePermissions);
    });
}

// Also after a refusal: the game's own folder needs no permission.
void Homepage::checkStorage()
{
    m_asksForStorage = false;
    const std::string answer = QzUtils::callaction_retstr(FreeStorage);
    // Text that isn't a number becomes 0, which the next test takes as unknown.
    const int64_t free = std::atoll(answer.c_str());
    // Unknown space doesn't stop the download. The shift turns megabytes into bytes: 300 becomes
    // 314572800. Widening to 64 bits comes first, because 2048 would already give 2147483648, one
    // more than a 32-bit int can hold.
    if (free <= 0 || free >= int64_t{VersionManager::getInstance()->initResSize} << 20)
        return VersionManager::getInstance()->startUpgradeDownloads();
    BrightmereHelper::trackDownload(StorageShort, answer);
    if (PopupDialog* popup = showPopup(NoStorage, {}, openStorageSettings, ShowClose::Yes))
        popup->setCloseDialogEvent([this] { checkReadExternalStorage(); });
}

// --- when the server ends the session ---

// On the way to the map she is in the game already, where a session ends as everywhere.
bool Homepage::isBeforeGame() const { return m_phase != Phase::Before && SceneManager::getInstance()->isEmpty(); }

void Homepage::onServerLogoutMsg(const std::string& reason)
{
    if (!isBeforeGame()) return PBase::onServerLogoutMsg(reason);
    // Several requests may report the same lost session. The first report sets the flag and is
    // handled; later ones are dropped until getSeverReq clears it.
    if (std::exchange(SceneManager::s_inServerLogoutProcess, true)) return;
    // What still waits belongs to the session that has ended.
    NetworkMsgQueue::clearQueue();
    hideCoverLayer();
    // The road isn't restarted here, so the flag stays set and later reports don't cover the
    // popup.
    if (reason == "Force Upgrade") return onNeedApkUpdate();
    // If the server ends the session before the version is answered, or the reply couldn't be
    // decrypted, starting over at once could meet the same end again and again. The player's tap
    // breaks that circle.
    if (m_phase == Phase::Asking || reason == "Decrypt Exception") return showRetry([this] { getSeverReq(); });
    getSeverReq();
}

void Homepage::onServerMaintenance(const std::string& message, const std::string& address)
{
    if (!isBeforeGame()) return PBase::onServerMaintenance(message, address);
    if (std::exchange(SceneManager::s_inServerLogoutProcess, true)) return;
    NetworkMsgQueue::clearQueue();
    hideCoverLayer();
    // With neither a message nor an address there is nothing to announce, so a plain retry is
    // offered.
    if (message.empty() && address.empty()) return showRetry([this] { getSeverReq(); });
    showServerMaintenanceMessage(address);
}

void Homepage::showServerMaintenanceMessage(const std::string& address)
{
    // Shared by both buttons and copied into the second one's callback, as the popup outlives this
    // method.
    const auto closeAndGoOn = [this](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        getSeverReq();
    };
    PopupDialog* popup = showPopup(Maintenance, closeAndGoOn, [closeAndGoOn, address](TipDialog* dialog) {
        QzUtils::openURL(address);
        closeAndGoOn(dialog);
    });
    // With an address both buttons make sense, and the popup stays as it was laid out.
    if (!popup || !address.empty()) return;
    // There is nothing to read: the other button takes the middle, with its placeholder.
    Node *again = popup->getButtonByIndex(1), *readMore = popup->getButtonByIndex(2);
    // With buttons at 100 and 300 the middle is 200. It is worked out before anything moves, since
    // it needs both old positions.
    const float middle = (again->x() + readMore->x()) / 2;
    readMore->setVisible(false);
    for (Node* node : {again, popup->need<Node>("button_001")}) node->setX(middle);
}
