/*
 * Lists the portrait frames, tells which can be worn and changes the one worn. A change is sent as
 * a Deal; the player's data, the refresh event and the tip follow in its report step, so the old
 * frame stays until then.
 */
#include "Classes/game/util/settings/AvatarFrameModel.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"

#include <algorithm>

using engine::Events;

std::vector<int> AvatarFrameModel::framesToChooseFrom()
{
    std::vector<int> frames{0};
    for (const AvatarFrameItem* frame : ItemDataManager::getInstance()->getAvatarFrameBases())
        frames.push_back(frame->id);
    // Frame 0 counts as wearable and so stays in front. Of 0, 5, 6 and 7 with only 6 owned, this
    // makes 0, 6, 5, 7; the order within each group is kept.
    std::ranges::stable_partition(frames, canWear);
    return frames;
}

bool AvatarFrameModel::canWear(int frameId)
{
    const AvatarFrameItem* frame = ItemDataManager::getInstance()->getAvatarFrameById(frameId);
    return frameId == 0 || (frame && frame->count > 0);
}

void AvatarFrameModel::setAvatarFrameReq(int frameId)
{
    constexpr int NotOwned = 2;
    const auto wear = [frameId](const Receipt&) {
        GameManager::getInstance()->playerData.frameId = frameId;
        Events::get().dispatch("EVENT_AVATAR_FRAME_REFRESH");
        Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("401023"));
    };
    makeDeal({.send = countsOnce("/setframeid", {{"frame_id", frameId}}, {.addStamina = true}),
              .error = GameErrorCode::AvatarFrame,
              .refusals = {{NotOwned, "401024"}},
              .report = wear});
}
