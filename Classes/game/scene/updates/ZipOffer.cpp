/*
 * Asks whether to download the package, with a popup and a tracking step that depend on where the
 * offer is made. Accepting closes the popup and starts the update for Clothes; the step is tracked
 * only if that call returns true. An offer at a feature opens the progress dialog in either case,
 * so a failed start can be seen there.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/updates/ZipDownloadDialog.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "framework/bridge/QzUtils.h"

void InitZipManager::showNeedUpdateZipDialog(PBase* scene, Offer offer)
{
    struct Words {
        int popup, acceptedStep;
    };
    const Words words = offer == Offer::InSettings ? Words{1138, 25} : Words{1140, 26};
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(words.popup, scene, {}, [=](TipDialog* dialog) {
        if (!QzUtils::canClick("UpdateZip", 1000)) return;
        dialog->closeAndPlayCloseEffect();
        if (getInstance()->startUpdateZip(Clothes)) BrightmereHelper::trackDownload(words.acceptedStep);
        // The settings have a place of their own for it.
        if (offer == Offer::AtFeature) ZipDownloadDialog::showView(scene);
    });
    if (!popup) return;
    popup->setContentTextNow(withNetworkName(popup->contentText()));
    popup->show(scene);
}
