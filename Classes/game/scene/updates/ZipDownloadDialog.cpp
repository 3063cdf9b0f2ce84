/*
 * Shows the state of the package download that InitZipManager runs, and passes the player's taps
 * on to it. The dialog keeps no state of its own: on creation and at each download event it reads
 * the manager again and chooses between the failed, the done and the progress view. Closing it
 * doesn't touch the download.
 */
#include "Classes/game/scene/updates/ZipDownloadDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int CloseButton = 40140, RetryButton = 40143;

// States with a text of their own are answered first. The others, such as downloading and paused,
// share the default branch, where a failure goes before the text of the group.
const char* statusText(const InitZipManager& download)
{
    switch (download.state()) {
    case ZIP_NO_SPACE:
        return "401008";
    case ZIP_DONE:
        return "1570";
    case ZIP_COPYING:
        return "401018";
    case ZIP_UNZIPPING:
        return "401016";
    default:
        if (download.hasFailed()) return "401007";
        return download.groupName() == "2" ? "401002" : "401004";
    }
}

// Every tap sounds, but a double one acts once.
std::function<void()> guarded(const char* guard, std::function<void()> action)
{
    // The guard is kept as a bare pointer, so it must outlive the button; the callers here pass
    // string literals.
    return [guard, action = std::move(action)] {
        Screen::playButtonEffect();
        if (QzUtils::canClick(guard, 500)) action();
    };
}

} // namespace

void ZipDownloadDialog::showView(PBase* scene)
{
    if (auto* dialog = engine::create<ZipDownloadDialog>(scene)) dialog->show(scene);
}

bool ZipDownloadDialog::init(PBase* scene)
{
    if (!TipDialog::init("game/json/UI/System/settings/autodownload_popup.json", scene)) return false;
    initView();
    // This writes to the bar and the buttons that initView stores, so it has to come second.
    // Without it the dialog would show no state until the next event.
    onDownloadEvent();
    return true;
}

void ZipDownloadDialog::initView()
{
    write("network_label", InitZipManager::withNetworkName(TextHelper::translateEntryById("401005")));
    showLayoutTexts();

    progressBar_ = barOf(need<QzSprite>("download_progress_bar"));

    // Close and retry share one guard name. They replace each other on screen, and a quick second
    // tap shouldn't set off the one that has just appeared.
    closeButton_ = putButton(CloseButton, guarded("button_10055", [this] { closeDialog(); }));
    retryButton_ =
        putButton(RetryButton, guarded("button_10055", [] { InitZipManager::getInstance()->restartUpdate(); }));
    // Hidden here as well, because onDownloadEvent returns early while the manager is idle and
    // would leave it visible.
    retryButton_->setVisible(false);
    onTap("pause_btn", guarded("pause_btn", [] { InitZipManager::getInstance()->pauseUpdate(); }))->noClickMoveEffect();
}

void ZipDownloadDialog::onEnter()
{
    TipDialog::onEnter();
    listen("EVENT_ZIP_DOWNLOAD", [this](Event&) { onDownloadEvent(); });
}

void ZipDownloadDialog::onDownloadEvent()
{
    const InitZipManager& download = *InitZipManager::getInstance();
    if (download.state() == ZIP_IDLE) return;
    // Under way means neither failed nor done, so copying and unzipping keep the progress view
    // too.
    const bool failed = download.hasFailed(), isDone = download.state() == ZIP_DONE, isUnderWay = !failed && !isDone;
    Label* status = write("autotext_label", TextHelper::translateEntryById(statusText(download)));
    status->setScale(1);
    status->setDimensions({need<QzLayer>("autotext_label")->contentSize().width, 0});
    status->setHAlign(HAlign::Center);
    closeButton_->setVisible(!failed);
    retryButton_->setVisible(failed);
    need<QzSprite>("failed_picture")->setVisible(failed);
    need<QzSprite>("done_picture")->setVisible(isDone);
    need<QzLayer>("download_progress_layer")->setVisible(isUnderWay);
    if (isUnderWay) showProgress();
}

void ZipDownloadDialog::showProgress()
{
    const InitZipManager& download = *InitZipManager::getInstance();
    write("download_size_label", download.sizeText())->setVisible(!download.sizeText().empty());
    write("download_progress_label", download.percentText())->setVisible(!download.percentText().empty());
    progressBar_->setPercentage(download.percent());

    const bool isPaused = download.state() == ZIP_PAUSED;
    write("downloading_label", TextHelper::translateEntryById(isPaused ? "7121002" : "7121001"));
    auto* pause = need<QzSprite>("pause_btn");
    // A paused download keeps the button, with the other picture. While copying or unzipping it is
    // hidden.
    pause->setVisible(isPaused || download.state() == ZIP_DOWNLOADING);
    const std::string picture =
        std::string("game/ui/common/button/") + (isPaused ? "pause_02_btn.png" : "pause_01_btn.png");
    // This runs at each progress event, so the texture is loaded only when the picture changes.
    if (pause->getSpriteFileName() != picture) pause->loadSpriteTexture(picture);
}
