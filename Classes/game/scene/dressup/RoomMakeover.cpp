// The room of the makeover event: its theme is the hint, and the event judges the outfit and remembers the best one.
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "config/ActivityType.h"
#include "config/MakeoverRules.h"
#include "config/tables/Events.h"
#include "events/TransformationActivityModel.h"
#include "events/collections/MakeoverDialogs.h"
#include "events/pieces/EventTips.h"

#include <utility>

namespace {

TransformationActivityModel& model() { return *TransformationActivityModel::getInstance(); }

} // namespace

bool Room::isMakeover() const { return ActivityType{m_activityType} == ActivityType::Transformation; }

// She is judged by the theme of the day, also when she began on another one or comes back from another scene.
void Room::listenToMakeover()
{
    listen("EVENT_TRANSFORMATION_REFRESHVIEW", [this, theme = model().curThemes](Event&) mutable {
        const int former = std::exchange(theme, model().curThemes);
        if (former != theme) showMakeoverTheme();
    });
    // An attempt whose answer comes late is used up, and she is still here.
    for (const char* event : {"99DailyUpdate", "EVENT_LATE_ANSWER"}) listen(event, [](Event&) { model().askAgain(); });
    if (!model().isOfToday()) model().askAgain();
}

void Room::showMakeoverTheme()
{
    TransformationStartDialog::showView(ActivityTemplate::get(m_activityTaskId), this, false);
}

void Room::wearBestMakeover()
{
    const ClothesSet& best = model().collocation;
    if (best.clothesMap().empty())
        tell("2552");
    else
        wearOutfit(best);
}

void Room::submitMakeover()
{
    if (!isStillOpen(this, ActivityTemplate::get(m_activityTaskId))) return;
    if (model().isOfToday()) return sendMakeover();
    model().askAgain(whileShown([this, theme = model().curThemes] {
        if (theme == model().curThemes) sendMakeover();
    }));
}

void Room::sendMakeover()
{
    if (model().times < 1) return tell("2592");
    if (owned(ItemId::Stamina) < makeover_rules::StaminaCost) {
        keepOutfit();
        return showShortage(ItemId::Stamina);
    }
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    model().sendAttack(m_pRoomModel->outfit());
}
