#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/LevelDeals.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/LevelRules.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

// From the submit button to the result scene.
void Room::onModelOKButtonClick()
{
    if (!QzUtils::canClick("ROOM_ONMODELOKBUTTONCLICK", 500)) return;
    // Before she buys anything for it. "Repeat" may have used up her last try while she dressed.
    if (!isLevelStillOpen(this, m_taskId)) return;
    if (LevelSweep::possibleRounds(m_taskId, 1) < 1) return tell("1166");
    if (!areRequirementsMet()) return showSubmitDialog();
    if (!offerMissingItems()) stageClear();
}

bool Room::areRequirementsMet() const { return std::ranges::all_of(m_requirmentRows, &RequirementRow::isMet); }

// Without what the player neither owns nor has got from the level.
ClothesSet Room::getVaildClothesSet() const
{
    ClothesSet result = m_pRoomModel->outfit();
    for (const DressType slot : result.getKeyList())
        if (const int itemId = result.getItem(slot); !owns(itemId) && !isLent(itemId)) result.removeItem(slot);
    return result;
}

void Room::stageClear()
{
    if (!Scorer::validate(getVaildClothesSet())) return showTextTip(TextHelper::translateEntryByParamName("undressed"));
    // A whole outfit may bring more than she could put on piece by piece.
    if (limitsAccessories() && accessoryCount() > level_rules::MostAccessories) return tell("2542");
    if (isMakeover()) return submitMakeover();
    if (isWorldBoss()) return attackBoss();
    // No other event judges outfits.
    if (m_taskId == 0) return tell(texts::DidNotWork);
    if (TaskConfigHelper::getTaskStaminaCost(m_taskId) > owned(ItemId::Stamina)) return showShortage(ItemId::Stamina);

    AudioHelper::getInstance()->playGameEffect("Common:button2");
    submitOutfit(m_taskId, m_pRoomModel->outfit(), s_hintShowTimes,
                 whileShown([this](const LevelResultRecord& result) { onStageClearCallback(result); }));
}

// To the result. The map below learns where the player comes from.
void Room::onStageClearCallback(const LevelResultRecord& result)
{
    using enum ChapterMapFields::EnterType;
    // A reason that only a newer game knows.
    if (result.score.rank == ScoreRank::F && result.score.failDetail.kind == FScoreDetail::Unknown)
        return showTextTip("Server Response in wrong format. ");
    leave();
    stopTimers();
    triggerGuideLayerNextStep();
    SceneManager* scenes = SceneManager::getInstance();
    scenes->popSceneEntry();
    SceneEntry* below = scenes->topSceneEntry();
    // From an earlier try the end of the level's story may still be to come.
    if (below && below->number() == GameNumber::Dialogue) below = scenes->lastEntry();
    if (below && below->number() == GameNumber::ChapterMap && !TaskConfigHelper::isEventTask(m_taskId)) {
        int firstCleared = 0;
        DataManager::getInstance()->getTaskFirstCleared(firstCleared);
        ChapterMapFields arrival{firstCleared > 0 ? LevelCleared : Visit, m_taskId / 100, m_taskId};
        const auto package = IapGiftPackageManager::getInstance()->isActivateTaskGiftPush(m_taskId);
        if (package && arrival.enterType == Visit) arrival = {WithLevelPackage, arrival.chapter, *package};
        below->setCommand(ChapterMapCommand::create(ChapterMapFields(arrival)));
    }
    scenes->pushScene(GameNumber::RatingNewScene,
                      RatingNewCommand::create(std::make_shared<const LevelResultRecord>(result)));
    scenes->showTopEntryScene(false);
}
