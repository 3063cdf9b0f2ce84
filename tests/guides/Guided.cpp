/*
 * Brings a player quickly to the place where a guide begins, and from one level to the next
 * between guides. arriveAt() derives the saved progress from the guide's trigger and, if it starts
 * in a room, walks there with enterLevel(). The walking works by trial: each round looks at the
 * present scene, does the one thing that leads on, and gives up after a fixed number of rounds.
 */
#include "tests/guides/Guided.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "config/tables/Guides.h"
#include "outside/server/Player.h"

namespace {

constexpr Vec2 Beside{10, 400};

// Between two scenes there may be none at all, and None then matches no place that is waited for.
GameNumber place() { return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None; }

} // namespace

void HastyPupil::closePopups()
{
    // Closing one dialog may bring up the next, so it looks again after each, once there was time
    // for it to appear.
    for (player_.wait(1); auto* dialog = guides::openDialog<TipDialog>(PBase::getInstance()); player_.wait(1.2))
        dialog->closeDialog();
}

void HastyPupil::enterLevel(int level)
{
    for (int tries = 0; tries < 20 && place() != GameNumber::Room; ++tries) {
        if (player_.find("button_40001"))
            player_.tap("button_40001");
        else if (auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance()); map && tries > 3)
            return; // a story without dressing
        else if (map)
            map->showLevelSummaryByLevel(level);
        else if (place() == GameNumber::Dialogue && player_.find("skip_button"))
            player_.tap("skip_button");
        else
            player_.tap(Beside);
        player_.waitUntil([] { return place() == GameNumber::Room; }, 1.2);
    }
    ASSERT_EQ(place(), GameNumber::Room);
    player_.wait(0.5);
}

void HastyPupil::finishLevel()
{
    // After a story without dressing she isn't in a room, and only the way back to the map
    // remains.
    if (auto* room = dynamic_cast<Room*>(PBase::getInstance())) {
        constexpr int BluePinafore = 320008;
        closePopups();
        room->dressClothes(BluePinafore);
        if (room->taskId() == 302) room->dressClothes(Scarf);
        player_.wait(0.6);
        player_.tap("submit_button");
        ASSERT_TRUE(player_.waitUntil([] { return place() == GameNumber::RatingNewScene; }, 3));
    }
    for (int tries = 0; tries < 40 && place() != GameNumber::ChapterMap; ++tries) {
        auto* dialog = PBase::getInstance() ? guides::openDialog<TipDialog>(PBase::getInstance()) : nullptr;
        // A dialog gets three rounds to be left in the ordinary way and is closed by force in the
        // fourth.
        if (dialog && tries % 4 == 3) dialog->closeDialog();
        goOnAlone();
    }
    ASSERT_EQ(place(), GameNumber::ChapterMap);
}

void Guided::arriveAt(int guide, std::map<int, int> items)
{
    const int level = Guide::get(guide).trigger_value;
    const bool isInRoom = Guide::get(guide).trigger_type == "3";
    // A guide in the room of 302 gives cleared 301, so that 302 is the next level, and chapter 302
    // / 100 = 3. On the map the level itself is cleared. The maximum keeps the chapter at 1 for
    // levels below 100.
    arrive({.items = std::move(items),
            .cleared = isInRoom ? level - 1 : level,
            .chapter = std::max(level / 100, 1),
            .guideIndex = guide - 1,
            .prepare = [](outside::Player& known) { known.waitingRewards.insert(102); }});
    if (isInRoom) pupil.enterLevel(level);
}

int Guided::indexOnServer()
{
    int index = 0;
    onServer([&](outside::Player& known) { index = known.guideStage; });
    return index;
}
