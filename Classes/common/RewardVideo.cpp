/*
 * Plays a rewarded video once the player has agreed to advertising. playRewardVideo() hands its
 * whole work to withAdvertisingConsent(), which runs it at once or after the consent dialog.
 */
#include "Classes/common/RewardVideo.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr float Patience = 5; // not every phone tells that no video comes

bool isAllowed() { return GdprManager::getInstance()->functionIsOpen(GdprFunction::Advertising); }

} // namespace

void withAdvertisingConsent(PBase* scene, const std::function<void()>& action)
{
    if (isAllowed()) return action();
    // The action is copied because the dialog closes after this function has returned. Consent is
    // read again, as closing the dialog doesn't mean agreeing.
    openGDPRDialog(scene, GDPRPageType::Entry, [action] {
        if (isAllowed()) action();
    });
}

void playRewardVideo(PBase* scene, const std::string& key, const std::string& source)
{
    withAdvertisingConsent(scene, [scene, key, source] {
        scene->setVideoSource(source);
        // Cleared before playing, so an earlier unlock of this key doesn't count for the new
        // video.
        QzUtils::setGetFreeUnlocked(key, false);
        if (QzUtils::playGetFreeRewardVideo(key)) {
            scene->showCoverLayer(true);
            // Lifts the cover after 5 seconds, so a video that never opens can't leave the scene
            // blocked.
            scene->scheduleOnce(
                AwaitedRewardVideo, [scene](float) { scene->hideCoverLayer(); }, Patience);
        }
        BrightmereHelper::trackSingleEvent("ads", {"0", "3", source, "", ""});
    });
}
