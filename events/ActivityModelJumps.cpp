/*
 * Takes the player from an event task to the place where it can be done. A task type is first
 * looked up among the roads to scenes, then in a table of special jumps for story levels, advanced
 * levels, sign-in and item access. needJumpTask asks the same two sources, so its answer tells
 * whether jumpTask will find a way.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "config/LevelRules.h"
#include "events/ActivityModel.h"

namespace {

void openLevel(PBase* scene, int level)
{
    // The chapter is the level number without its last two digits: level 10101 opens chapter 101.
    scene->openScene(GameNumber::ChapterMap,
                     ChapterMapCommand::create(ChapterMapCommand::OpenLevel, level / 100, level));
}

void toStory(PBase* scene, const std::string&) { openLevel(scene, GameManager::getInstance()->maxMainTask); }

void toAdvancedLevels(PBase* scene, const std::string&)
{
    constexpr int First = 10101;
    // While the advanced chapters are closed she gets a tip naming the level that opens them, and
    // stays where she is.
    if (!ChapterConfigHelper::isAdvancedChapterPreConditionFinished())
        return scene->showTextTip(TextHelper::fillIn(
            "1309", {{"<level>", TaskConfigHelper::getTaskSerial(level_rules::opensAdvancedChapters())}}));
    // With no advanced level on record, the larger value is First, so she never lands below it.
    openLevel(scene, std::max(First, GameManager::getInstance()->maxOtherTask));
}

void toSignIn(PBase* scene, const std::string&)
{
    const int chapter = DataManager::getInstance()->getLastChapterEntered();
    scene->openScene(GameNumber::ChapterMap, ChapterMapCommand::create(ChapterMapCommand::Login, chapter, 0), true);
}

void toTickets(PBase* scene, const std::string&) { scene->showItemAccess(ItemId::ContestTickets); }
// Only the number at the front of the parameter is used as the item id.
void toItem(PBase* scene, const std::string& item) { scene->showItemAccess(leadingInt(item)); }

// Tasks that aren't done in a scene of their own, by type.
const std::map<int, void (*)(PBase*, const std::string&)> jumps = {
    {14, toStory},  {73, toStory},   {18, toAdvancedLevels}, {75, toAdvancedLevels},
    {54, toSignIn}, {40, toTickets}, {88, toItem},
};

} // namespace

bool ActivityModel::needJumpTask(int taskType) { return roadOfTask(taskType) || jumps.contains(taskType); }

void ActivityModel::jumpTask(int taskType, PBase* scene, const std::string& param)
{
    // A road wins over a special jump of the same type and takes no parameter. A type found in
    // neither does nothing.
    if (const Road* road = roadOfTask(taskType))
        road->take(scene);
    else if (jumps.contains(taskType))
        jumps.at(taskType)(scene, param);
}
