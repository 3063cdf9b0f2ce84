/*
 * Gives a rehearsal of the event dialog its two halves. The first fills a player's record with
 * levels, items and event state directly, measured against the time it is handed. The second works
 * on the game's side: it polls through the Scheduler until the map is the current scene, then
 * opens the dialog over it, so it may be called before there is a map.
 */
#include "desktop/EventDialogRehearsal.h"

#include "Classes/game/scene/map/ChapterMap.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "engine/core/Scheduler.h"
#include "events/dialog/ActivityDialog.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/friends/Returns.h"
#include "outside/server/lookbook/GreetingCards.h"

namespace event_dialog_rehearsal {

void furnish(outside::Player& player, int64_t now)
{
    constexpr int LastLevel = 304, Tokens = 30, Adult = 25;
    player.age = Adult;
    for (const LevelScoreTemplate& level : LevelScoreTemplate::all()) {
        if (level.id() > LastLevel) continue;
        player.levels.try_emplace(level.id(), outside::LevelRecord{1, outside::A});
        outside::openWithLevel(player, level.id(), now);
    }
    player.items[outside::Diamonds] = 1000;
    for (const GiftTemplate& gift : GiftTemplate::all()) player.items[gift.id()] = 5;
    for (const ActivityTemplate& event : ActivityTemplate::all())
        if (event.TokenType) player.items[event.TokenType] = Tokens;
    for (const ActivityTemplate* event : outside::openEvents(player, ActivityType::GreetingCards, now))
        player.state<outside::CardChances>().events[event->id()].left = 3;
    for (const ActivityTemplate* event : outside::openEvents(player, ActivityType::RecallFriends, now))
        player.state<outside::Recaller>().firstShares[event->id()] = now - 2 * outside::secondsADay;
}

void openOnMap(int activityId)
{
    const auto look = [activityId](float) {
        // The cast gives null both without a scene and with another one than the map. The task
        // then stays scheduled and looks again 0.1 seconds later.
        auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());
        if (!map) return;
        ActivityDialog::open(map, activityId);
        // Without this the dialog would open anew at each tick.
        Scheduler::get().unschedule(Name, Name);
    };
    Scheduler::get().schedule(Name, Name, look, 0.1f);
}

} // namespace event_dialog_rehearsal
