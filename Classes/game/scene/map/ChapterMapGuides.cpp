/*
 * Starts the guides on the map and finds the nodes that they point at. Task ids hold chapter and
 * level as chapter * 100 + level, so 305 is level 5 of chapter 3. The lookups for levels and boxes
 * scroll the map first and give null when there is nothing to point at.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/core/Lookup.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

// Every road ends here. A guide that can't go on now has lost its way, and must not hold back the map's popups.
void ChapterMap::startGuides()
{
    GuideModel* guides = GuideModel::getInstance();
    const int level = GameManager::getInstance()->maxMainTask;
    if (!GuideModel::viewAppeared("ChapterMap", this)) {
        guides->abandon();
        // Comes after abandon, so that the old guide is out of the way when a new one is looked
        // for.
        guides->check(GuideTriggerType::MapEntered, level);
    }
    guides->checkWeak(WeakTriggerType::MapEntered, level);
}

QzBase* ChapterMap::hubButton(const char* name)
{
    auto* button = menu_->need<QzSprite>(name);
    menu_->bringIntoView(button);
    return button;
}

QzBase* ChapterMap::getNextLevelBtn()
{
    // One past the last level stands for the button of the next chapter.
    return ChapterConfigHelper::isNextChapterOpen(chapter_) ? levelButton(taskCount_ + 1) : nullptr;
}

void ChapterMap::bringIntoView(int taskId)
{
    // Chapter 1 stays where it is, and so does an id without a level such as 300.
    if (taskId / 100 != 1 && taskId % 100 > 0) moveToLevelToFocus(taskId % 100);
}

QzBase* ChapterMap::getChapterNode(int taskId)
{
    bringIntoView(taskId);
    const int level = taskId % 100;
    // The upper limit matters: levelButton would answer a number beyond taskCount_ with the next
    // chapter's button.
    return taskId / 100 == chapter_ && level >= 1 && level <= taskCount_ ? levelButton(level) : nullptr;
}

QzBase* ChapterMap::getChapterBox(int taskId)
{
    bringIntoView(taskId);
    QzSprite* present = valueOr(presents_, taskId);
    return present && present->isVisible() ? present : nullptr;
}

bool ChapterMap::isclaimChapterBoxReward(int taskId) const
{
    const QzSprite* present = valueOr(presents_, taskId);
    // A box that exists but is hidden counts as claimed, while a task without a box gives false.
    return present && !present->isVisible();
}

void ChapterMap::setNextChapterAniVisible(bool visible)
{
    for (const std::string light : {"ani_02", "ani_03", "ani_04", "ani_05", "ani_06", "glow", "arrow", "particle"})
        if (Node* node = sceneJson()->getSubNode("next_chapter_" + light)) node->setVisible(visible);
    // The rings are there only while the next chapter is marked as entered.
    for (const int tag : {InnerRing, OuterRing})
        if (Node* ring = levelLayer(taskCount_ + 1)->childByTag(tag)) ring->setVisible(visible);
}
