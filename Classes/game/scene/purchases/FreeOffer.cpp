/*
 * Starts a reward video for an offer, with the offer's id as its source.
 */
#include "Classes/game/scene/purchases/FreeOffer.h"

#include "Classes/common/RewardVideo.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "framework/bridge/QzUtils.h"

bool watchVideoForOffer(PBase* scene, int offerId)
{
    const std::string source = std::to_string(offerId);
    if (!QzUtils::isGetFreeRewardVideoReady(source)) {
        scene->tell("1228");
        return false;
    }
    // Stored before playing, so the id is in place whenever the video ends.
    IapManager::s_lastGetFreeIapId = offerId;
    playRewardVideo(scene, source, source);
    return true;
}
