#include "Classes/common/RewardVideo.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "framework/bridge/QzUtils.h"

namespace {

bool isAllowed() { return GdprManager::getInstance()->functionIsOpen(GdprFunction::Advertising); }

} // namespace

void playRewardVideo(PBase* scene, const std::string& key, const std::string& source)
{
    const auto play = [scene, key, source] {
        if (!isAllowed()) return;
        scene->setVideoSource(source);
        QzUtils::setGetFreeUnlocked(key, false);
        QzUtils::playGetFreeRewardVideo(key);
        BrightmereHelper::trackSingleEvent("ads", {"0", "3", source, "", ""});
    };
    if (isAllowed())
        play();
    else
        openGDPRDialog(scene, GDPRPageType::Switches, play);
}
