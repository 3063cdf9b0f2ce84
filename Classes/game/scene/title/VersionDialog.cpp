/*
 * Offers a new version in a dialog with a button to go on and one for later. An application leads
 * to its store address; resources are downloaded at once if they are small or Wi-Fi is there, and
 * otherwise after a second question. Both questions come from ask, which builds, fills and shows
 * the dialog.
 */
#include "Classes/game/scene/title/VersionDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "framework/bridge/QzUtils.h"

namespace {

enum Button { Later = 70000, GoOn = 70001 };
constexpr int TextStyle = 2018;
// 1 << 20 is 1,048,576 bytes. A download of exactly this size still starts without the second
// question.
constexpr int SmallDownload = 1 << 20;

TipDialog* ask(Homepage* title, const std::string& text, std::function<void(TipDialog*)> goOn)
{
    auto* dialog = TipDialog::create("game/json/UI/System/level/level_confirm_dialog.json", title);
    if (!dialog) return nullptr;
    dialog->setDialogText("text_label", text, TextStyle);
    dialog->initButton(true, GoOn);
    dialog->initButton(false, Later);
    dialog->setOnYesButtonCallBack(std::move(goOn));
    dialog->show(title);
    return dialog;
}

void download(TipDialog* dialog)
{
    dialog->closeAndPlayCloseEffect();
    VersionManager::getInstance()->startUpgradeDownloads();
}

} // namespace

void openVersionDialog(Homepage* title, const NewVersion& version)
{
    const std::string text =
        version.isApplication ? "A new version has been released.\nPlease upgrade the game in the App Store."
                              : TextHelper::fillIn("2114", {{"<size>", TextHelper::bytesToDisplaySize(version.bytes)}});
    // The capture copies version, because the tap comes after this function has returned and the
    // caller's object may be gone by then.
    TipDialog* dialog = ask(title, text, [=](TipDialog* shown) {
        if (version.isApplication) return QzUtils::openURL(version.storeAddress);
        if (version.bytes <= SmallDownload || QzUtils::isWifiNetworkAvailable()) return download(shown);
        shown->closeAndPlayCloseEffect();
        // The second dialog waits until the first has had its time to leave, so the two don't
        // overlap.
        title->runActionDelay(TipDialog::TimeToLeave,
                              [title] { ask(title, TextHelper::translateEntryById("2115"), download); });
    });
    if (dialog && version.isForced) dialog->hideNoButtonAndPutYesButtonInCenter();
}
