// A room in which the outfit is an attack on a world boss.
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "config/BossRules.h"
#include "engine/core/Events.h"
#include "events/teams/WorldBossModel.h"
#include "events/teams/boss/WorldBossDialogs.h"

#include <utility>

namespace {

WorldBossModel& model() { return *WorldBossModel::getInstance(); }

int themeOf(int bossId)
{
    const WorldBossInfo* boss = model().findBoss(bossId);
    return boss ? boss->curThemesId : 0;
}

} // namespace

void Room::listenToBoss()
{
    listen("EVENT_WORLDBOSS_ONGETBEST", [this](Event& event) {
        const auto* outfit = event.get<ClothesSet>();
        if (!outfit || outfit->clothesMap().empty()) return tell("2552");
        wearOutfit(*outfit);
    });
    // She has paid for another theme, and hears of it only now.
    listen("EVENT_WORLDBOSS_ONREFRESH", [this, theme = themeOf(m_taskId)](Event&) mutable {
        const int former = std::exchange(theme, themeOf(m_taskId));
        if (former != theme) showBossTheme();
    });
    listen("EVENT_WORLDBOSS_DIE", [this](Event&) { tellBossIsBeaten(this); });
}

void Room::showBossTheme() { WorldBossThemeView::showView(model().indexOf(m_taskId), this); }

void Room::askForBestAgainstBoss() const
{
    if (const WorldBossInfo* boss = model().findBoss(m_taskId))
        model().sendGetBossBestClothesSet(boss->bossId, boss->curThemesId);
}

void Room::attackBoss()
{
    const WorldBossInfo* boss = model().findBoss(m_taskId);
    if (!boss) return;
    // The answer to her attack came late, and she rests now.
    if (model().lastAttackBossId == m_taskId) return model().sendGetInfo();
    if (owned(ItemId::Stamina) < boss_rules::AttackStamina) return showShortage(ItemId::Stamina);
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    model().sendAttackBoss(m_taskId, boss->curThemesId, m_pRoomModel->outfit());
}

// The boss scene is to show how the fight stands by now.
void Room::goBackToBoss()
{
    playButtonEffect();
    model().sendGetInfo();
}
