#include "Classes/game/scene/story/Dialogue.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/purchases/LimitTimeRewardHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "framework/layouts/QzLayerJson.h"

void Dialogue::endDialogue() { TaskConfigHelper::isStoryOnly(levelId_) ? clearStoryLevel() : enterDressingRoom(); }

void Dialogue::enterDressingRoom()
{
    leave();
    AppsflyerHelper::trackEvent("stage_enter", {{"stage", levelId_}});
    BrightmereHelper::trackSingleEvent("levelStart", {BrightmereHelper::brightmereLevel(levelId_), "1"});
    if (TaskConfigHelper::isStoryTask(levelId_) || TaskConfigHelper::isAdvancedTask(levelId_)) {
        GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::Level);
        GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::LevelRoom);
    }
    // The room takes the story's place, so the way back leads past it.
    SceneManager* scenes = SceneManager::getInstance();
    scenes->popSceneEntry();
    scenes->pushScene(GameNumber::Room,
                      RoomCommand::create({.taskId = levelId_, .clothesSet = ClothesSet::getDefaultSet()}));
    scenes->showTopEntryScene(false);
}

// The story is the whole level.
void Dialogue::clearStoryLevel()
{
    if (TaskConfigHelper::isCleared(levelId_)) return onBackButtonClick();
    showCoverLayer(true);
    NetworkDataHelper::stageClear(levelId_, GameManager::getInstance()->playerData.getClothesSet(),
                                  whileShown([this](int code, const Json* data) { onStageClearCallback(code, data); }));
}

void Dialogue::onStageClearCallback(int code, const Json* data)
{
    hideCoverLayer();
    const ClothesSet outfit = GameManager::getInstance()->playerData.getClothesSet();
    LevelResultRecord result{.levelId = levelId_, .outfit = outfit};
    // After a failure a tap tries again, and the back button leaves.
    if (code != 0) {
        showTextTipByErrorCode(TextHelper::translateEntryById(code == 1 ? "1166" : "400002"), GameErrorCode::ClearLevel,
                               code);
        return sceneJson()->setEnabled(true, false);
    }
    if (!NetworkDataHelper::parseLevelResult(data, result)) {
        showTextTip("Server Response in wrong format. ");
        return sceneJson()->setEnabled(true, false);
    }
    const int diamonds = bounded::amount(data->getInt("diamond"));
    LimitTimeRewardHelper::keepNewOnes(*data);
    book(result, diamonds);
    showRewards(result, diamonds, bounded::amount(data->getInt("stamina")));
}

void Dialogue::book(LevelResultRecord& result, int diamonds)
{
    const bool isFirstClear = result.score.rank != ScoreRank::F;
    handleStageClearData(ClearRoad::Played, result);
    receiveItems({{ItemId::Diamonds, diamonds}});
    BrightmereHelper::handleStageClearData(result, {.firstClear = isFirstClear});
}

void Dialogue::showRewards(const LevelResultRecord& result, int diamonds, int stamina)
{
    GetRewardEvnetData shown;
    for (const EarnedItem& item : result.rewardItems) shown.rewards.push_back({item.itemId, item.count});
    const std::pair<int, int> others[] = {
        {ItemId::Diamonds, diamonds}, {ItemId::Stamina, stamina}, {ItemId::Gold, result.gold}};
    for (const auto& [itemId, count] : others)
        if (count > 0) shown.rewards.push_back({itemId, count});
    if (shown.rewards.empty()) return onBackButtonClick();
    shown.onFinished = whileShown([this] { onBackButtonClick(); });
    Events::get().dispatch("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA", shown);
}
