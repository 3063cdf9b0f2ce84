/*
 * Steps that the task journeys share, done by tapping through the running game. `playUpToResult`
 * first tells the local server how the level shall end, then goes from the map through dialogue
 * and dressing room to the rating; `leaveResult` returns to the map. The helpers for rows and
 * rewards find nodes by name and wait for what appears.
 */
#include "tests/tasks/TaskJourney.h"

#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "framework/nodes/QzSprite.h"

void TaskJourney::openWith(const char* button)
{
    player.tap(button);
    player.wait(0.8);
}

// A part that exists but is hidden counts as missing, just like a missing row.
Node* TaskJourney::partOf(const std::string& row, const std::string& name)
{
    const Node* shown = player.find(row);
    Node* part = shown ? shown->findByName(name) : nullptr;
    return part && part->isVisible() ? part : nullptr;
}

void TaskJourney::tapIn(const std::string& row, const std::string& name)
{
    Node* part = partOf(row, name);
    ASSERT_TRUE(part) << row << " shows no " << name;
    player.tap(part);
}

void TaskJourney::takeRewards()
{
    ASSERT_TRUE(player.waitFor("item_detail", 3));
    // The first popup must come; further ones are taken until none shows up in time, so any number
    // of rewards is handled.
    while (player.waitUntil([this] { return player.find("item_detail"); }, 1)) {
        player.wait(0.6);
        player.tap(Vec2{384, 700});
        ASSERT_TRUE(player.waitUntil([this] { return !player.find("item_detail"); }, 3));
    }
}

bool TaskJourney::isMarked(const char* button)
{
    const Node* shown = player.find(button);
    // Only direct children count, and only visible sprites.
    return shown && std::ranges::any_of(shown->children(), [](const Node* child) {
               return child->isVisible() && dynamic_cast<const QzSprite*>(child);
           });
}

void TaskJourney::playUpToResult(int level, int rank)
{
    // The outcome must be waiting at the server before the level is played.
    servers.game.change([&](outside::World& world) { world.scripts[level].push_back({.total = 50000, .rank = rank}); });
    // The summary may already be open, for instance after a notice; then its button is there.
    if (!player.find("button_40001")) map()->showLevelSummaryByLevel(level);
    player.wait(1);
    player.tap("button_40001");
    ASSERT_TRUE(reaches(GameNumber::Dialogue));
    player.wait(1);
    player.tap("skip_button");
    ASSERT_TRUE(reaches(GameNumber::Room));
    player.wait(1);
    player.tap("dress_icon");
    player.wait(1);
    const auto* list = static_cast<Room*>(PBase::getInstance())->getRoomMenu()->getCurViewRoomScrollLayer();
    player.tap(list->entries()[1]); // which is blue
    player.wait(0.5);
    player.tap("submit_button");
    ASSERT_TRUE(reaches(GameNumber::RatingNewScene));
}

void TaskJourney::leaveResult()
{
    // The way back varies, so each round looks at the present scene and taps what leads on. The
    // limit of 30 rounds keeps a stuck scene from hanging the test.
    for (int taps = 0; taps < 30 && shown() != GameNumber::ChapterMap; ++taps) {
        if (shown() == GameNumber::Dialogue) player.tap("skip_button");
        if (shown() == GameNumber::RatingNewScene) player.tap(Vec2{10, 10});
        player.waitUntil([] { return shown() == GameNumber::ChapterMap; }, 1.5);
    }
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    player.wait(1);
}

void TaskJourney::play(int level, int rank)
{
    // A failed ASSERT returns only from the helper it stands in, so it has to be passed on here.
    ASSERT_NO_FATAL_FAILURE(playUpToResult(level, rank));
    leaveResult();
}
