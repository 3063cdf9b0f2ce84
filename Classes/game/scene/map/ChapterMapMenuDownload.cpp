/*
 * Shows how a package download stands: a running arrow while it proceeds, a failure icon and text
 * when it has failed, and nothing when idle or done. The state is read from the download manager
 * at each refresh.
 */
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/scene/updates/ZipDownloadDialog.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

void ChapterMapMenu::initDownloadBtn()
{
    onTap("download_layer", [this] {
        playButtonEffect();
        if (QzUtils::canClick("download_layer", 500)) ZipDownloadDialog::showView(map_);
    })->noClickMoveEffect();
    auto* arrow = need<QzSprite>("download_ani_mask");
    // The start is stored once and set outright, so repeated falls of 60 units cannot carry the
    // arrow away from its place.
    const auto jumpBack = [arrow, start = arrow->position()] { arrow->setPosition(start); };
    arrow->runAction(act::repeatForever(act::sequence({act::moveBy(1, {0, -60}), act::call(jumpBack)})));
    refreshDownloadBtn();
}

// It is there from the start of a download until its package is installed.
void ChapterMapMenu::refreshDownloadBtn()
{
    const InitZipManager* download = InitZipManager::getInstance();
    const ZipUpdateState state = download->state();
    need<QzLayer>("download_layer")->setVisible(state != ZIP_IDLE && state != ZIP_DONE);
    // A pause stops the animation without showing the failure marks; a failure swaps one for the
    // other.
    need<QzLayer>("download_ani")->setVisible(!download->hasFailed() && state != ZIP_PAUSED);
    for (const char* mark : {"failed_icon", "failed_tips"}) need<Node>(mark)->setVisible(download->hasFailed());
}
