/*
 * Turns the achievement table into task objects, first filling them and then linking each to its
 * successor, which must exist by then.
 */
#include "Classes/game/util/tasks/GameTaskMananger.h"

#include "config/tables/Tasks.h"

void GameTaskMananger::initWithConfig()
{
    engine::ObjectMap<int, GameTaskBase>& chains = tasks[GameTaskSystem::Achievements];
    chains.clear();
    for (const AchievementTemplate& row : AchievementTemplate::all()) {
        auto* task = engine::create<ChainTask>();
        task->taskId = row.id();
        task->chainId = row.id() / 100;
        task->taskType = row.Type;
        task->param = row.Para1;
        task->target = leadingInt(row.Para2);
        task->taskName = row.Name;
        task->taskDesc = row.Description;
        task->rewardId = row.RewardId;
        task->rewardNum = row.RewardNum;
        chains[task->taskId] = task;
    }
    // The map is sorted by id, so 102 is followed by 103 while its chain goes on. If 201 or
    // nothing follows, 102 is the last and gets 0.
    for (auto task = chains.begin(); task != chains.end(); ++task) {
        const auto next = std::next(task);
        const bool goesOn = next != chains.end() && next->second->chainId == task->second->chainId;
        task->second->nextTaskId = goesOn ? task->first + 1 : 0;
    }
}
