/*
 * Leads into the story of an event level, with the chapter's picture as background, and requests
 * friends' results for a chapter. Level ids hold the chapter in front of the last two digits.
 */
#include "Classes/game/scene/level/EventLevels.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/nodes/QzSprite.h"

namespace {

void showEventBackground(int levelId)
{
    const auto looks = TaskConfigHelper::getEventChapterBgs(levelId / 100);
    // Level 1203 is the third of chapter 12, so it takes entry 2; outside the list the background
    // stays as it was.
    const int index = levelId % 100 - 1;
    if (index < 0 || index >= static_cast<int>(looks.size())) return;
    const auto* picture =
        QzSprite::create(ItemDataManager::getItemModelFile(std::atoi(looks[index].background.c_str())));
    if (!picture) return;
    const Ref<SpriteFrame> frame = engine::create<SpriteFrame>(picture->texture(), Rect({}, picture->contentSize()));
    GameManager::getInstance()->mapSnapshot = GameManager::getInstance()->dialogueBackground = frame;
}

} // namespace

void enterEventStory(PBase* scene, int levelId)
{
    scene->leave();
    // Has to come before the dialogue scene is pushed, so that the new background is already set.
    showEventBackground(levelId);
    SceneManager::getInstance()->pushScene(GameNumber::Dialogue, DialogueCommand::create(1, levelId));
    SceneManager::getInstance()->showTopEntryScene(true);
}

void askForFriendsIn(int eventChapterId)
{
    GameManager* game = GameManager::getInstance();
    // The chapter's second level answers for the whole chapter: 1202 for chapter 12.
    if (!game->isHavaFriendLevelData(eventChapterId * 100 + 2)) game->scheduleFriendLevelDataUpdate(eventChapterId);
}
