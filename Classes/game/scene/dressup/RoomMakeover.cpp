// The room of the makeover event: its theme is the hint, and the event judges the outfit and remembers the best one.
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "config/ActivityType.h"
#include "config/MakeoverRules.h"
#include "config/tables/Events.h"
#include "events/TransformationActivityModel.h"
#include "events/collections/MakeoverDialogs.h"
#include "events/pieces/EventTips.h"

bool Room::isMakeover() const { return ActivityType{m_activityType} == ActivityType::Transformation; }

void Room::showMakeoverTheme()
{
    TransformationStartDialog::showView(ActivityTemplate::get(m_activityTaskId), this, false);
}

void Room::wearBestMakeover()
{
    const ClothesSet& best = TransformationActivityModel::getInstance()->collocation;
    if (!best.clothesMap().empty()) wearOutfit(best);
}

void Room::submitMakeover()
{
    if (!isStillOpen(this, ActivityTemplate::get(m_activityTaskId))) return;
    if (ItemDataManager::getInstance()->getItemCountById(ItemId::Stamina) < makeover_rules::StaminaCost) {
        keepOutfit();
        return showShortage(ItemId::Stamina);
    }
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    TransformationActivityModel::getInstance()->sendAttack(m_pRoomModel->outfit());
}
