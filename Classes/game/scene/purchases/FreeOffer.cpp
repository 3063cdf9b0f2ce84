#include "Classes/game/scene/purchases/FreeOffer.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/bridge/QzUtils.h"

namespace {

bool isAllowed() { return GdprManager::getInstance()->functionIsOpen(GdprFunction::Advertising); }

void playVideo(PBase* scene, const std::string& source)
{
    if (!isAllowed()) return;
    scene->setVideoSource(source);
    QzUtils::setGetFreeUnlocked(source, false);
    QzUtils::playGetFreeRewardVideo(source);
    BrightmereHelper::trackSingleEvent("ads", {"0", "3", source, "", ""});
}

} // namespace

bool watchVideoForOffer(PBase* scene, int offerId)
{
    const std::string source = std::to_string(offerId);
    if (!QzUtils::isGetFreeRewardVideoReady(source)) {
        scene->showTextTip(TextHelper::translateEntryById("1228"));
        return false;
    }
    IapManager::s_lastGetFreeIapId = offerId;
    if (isAllowed())
        playVideo(scene, source);
    else
        openGDPRDialog(scene, GDPRPageType::Switches, [scene, source] { playVideo(scene, source); });
    return true;
}
