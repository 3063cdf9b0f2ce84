/*
 * Times the daily tasks and the achievements of a player with much to claim, and checks that
 * opening task dialogs over and over gains hardly any memory. Busy sets its tables before it
 * arrives in the game and adds the progress afterwards. The dialogs are opened from the chapter
 * map, so they are measured before the achievements replace that scene.
 */
#include "config/tables/Tasks.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/tasks/DailyTaskDialog.h"
#include "Classes/game/scene/tasks/TaskList.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "benches/Bench.h"
#include "engine/graphics/Renderer.h"
#include "framework/nodes/ZvModalDialog.h"
#include "tests/support/Journey.h"
#include "tests/support/OtherTables.h"

namespace {

constexpr int Climbs = 60, Steps = 20, DailyTasks = 40;

// A player with much to claim.
struct Busy : Journey {
    using Journey::closePopups, Journey::player;
    // Empty, as the constructor sets everything up and the bench drives the player itself.
    void TestBody() override {}

    Busy()
    {
        // Climb 2 and step 5 give the key 205. Keys stay distinct as long as Steps is at most 100.
        std::vector<AchievementTemplate> steps;
        for (int climb = 1; climb <= Climbs; ++climb)
            for (int step = 1; step <= Steps; ++step)
                steps.push_back({.Key = std::to_string(climb * 100 + step),
                                 .Para1 = std::to_string(climb),
                                 .Para2 = std::to_string(100 + step),
                                 .Name = "Climb " + std::to_string(climb),
                                 .Description = "Do it <num> times.",
                                 .RewardId = ItemId::Gold,
                                 .RewardNum = step});
        std::vector<DailyTaskTemplate> tasks;
        for (int id = 1; id <= DailyTasks; ++id)
            tasks.push_back({.Key = std::to_string(id),
                             .Para1 = "80",
                             .Para2 = std::to_string(id % 2),
                             .Description = "Task " + std::to_string(id),
                             .Point = 10,
                             .RewardId = ItemId::Gold,
                             .RewardNum = 100,
                             .TaskStart = 101});
        tables.set(steps);
        tables.set(tasks);
        arrive();
        // 999 lies above the highest Para2, 120, so it covers every step of a climb.
        for (int climb = 1; climb <= Climbs; ++climb)
            AchievementManager::getInstance()->addAchievementPlane(climb, 999);
    }

    // Frames are drawn, but nothing reaches the graphics card. Rows are made anew on each way through the list.
    void measureFrames(const std::string& name, const char* frame)
    {
        // The list must be the first child of the named frame; the cast gives null for any other
        // node.
        auto* list = dynamic_cast<TaskList*>(player.find(frame)->children().front().get());
        player.setDrawing(true);
        Renderer::get().setDropsCalls(true);
        int row = 0;
        milliseconds(name, 4, [&] {
            // Goes 1, 2 and on to the last row, then wraps to 0, where the list is refreshed
            // before the frame is drawn.
            list->scrollToItemByIndex(row = (row + 1) % list->getItemCount());
            if (row == 0) list->refresh();
            player.step();
        });
        // The renderer is shared and the player goes on to other measurements, so both switches go
        // back.
        Renderer::get().setDropsCalls(false);
        player.setDrawing(false);
    }

    OtherTables tables;
};

} // namespace

BENCH(tasks)
{
    Busy busy;
    Player& player = busy.player;
    // Arrival has to end on the chapter map. The pointer must not be used once openAchievements
    // has replaced the scene.
    auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());

    const auto openDaily = [&] {
        DailyTaskDialog* dialog = DailyTaskDialog::showView(map, DailyTaskPage::Daily);
        player.step();
        return dialog->getTipModalDialog();
    };
    openDaily()->removeFromParent(); // brings the pictures
    milliseconds("Opening the daily page with 40 tasks", 100, [&] { openDaily()->removeFromParent(); });
    openDaily();
    busy.measureFrames("A frame while it is scrolled by a row", "daily_task_scroll_rect");
    busy.closePopups();

    // Each pass opens four dialogs and closes them together. Memory is read only after the last
    // touch and wait, when closed dialogs have had time to go.
    const auto openAll = [&](int times) {
        for (int i = 0; i < times; ++i) {
            map->showDailyTaskDialog(1, {});
            map->showDailyTaskDialog(2, {});
            map->showDailyGoalTaskDialog(0, {});
            map->showLimitTaskView(0, {});
            player.wait(0.5);
            busy.closePopups();
        }
        player.tap(Vec2{1, 1}); // listeners of what has gone are forgotten at the next touch
        player.wait(2);
        return bench::megabytesAllocated();
    };
    const double before = openAll(5);
    // Memory can also shrink between the readings, so a negative difference counts as 0.
    figure("Memory gained by opening the dialogs of tasks 50 times", std::max(0., openAll(50) - before),
           bench::Goal::AtMost, 0.1, "MB");

    const auto openAchievements = [&] {
        SceneManager::replaceScene(createAchievement(nullptr));
        player.step(2);
    };
    openAchievements();
    // That makes 1200 steps. Each run puts a new scene in place of the one from the run before.
    milliseconds("Opening 60 achievements of 20 steps, all claimable", 100, openAchievements);
    player.wait(1);
    busy.measureFrames("A frame while they are scrolled by a row", "achievement_scroll_rect");
}
