/*
 * Clears a level again by asking the server, and turns the reply into a booked result. start
 * builds a deal: its booking step runs read on the reply and then book, and its granted step hands
 * the same LevelSweep to the caller. Both steps share that object through a shared pointer, so
 * booking has to come before showing. start itself checks neither rank, rounds nor stamina;
 * isAllowed, possibleRounds and hasStamina answer these for the caller beforehand.
 */
#include "Classes/game/scene/level/LevelSweep.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

#include <tuple>

namespace {

constexpr int DefaultRank = 10;
constexpr int ShortageZ = 3001;

void book(LevelSweep& sweep)
{
    // Taken before anything is booked, so that it tells how the level stood before this sweep.
    const bool firstClear =
        !TaskConfigHelper::isCleared(sweep.result.levelId) && sweep.result.score.rank > ScoreRank::F;
    handleStageClearData(ClearRoad::FastPass, sweep.result, static_cast<int>(sweep.rounds.size()));
    BrightmereHelper::handleStageClearData(sweep.result, {.played = false, .firstClear = firstClear});
    Events::get().dispatch("EVENT_FASTTASKCLEAR");
}

} // namespace

LevelSweep LevelSweep::read(const Json& reply, int levelId, int times)
{
    LevelSweep sweep;
    LevelResultRecord& result = sweep.result;
    result.levelId = levelId;
    result.score.total = -1;
    result.score.rank = Scorer::levelToRank(reply.getInt("level", DefaultRank));
    result.gold = bounded::amount(reply.getInt("gold"));
    result.expGained = bounded::amount(reply.getInt("exp"));
    result.newMaxStamina = bounded::amount(reply.getInt("stamina_max", -1));
    result.staminaCost = bounded::amount(reply.getInt("stacost", result.staminaCost));
    // Each item goes into its round and into the list of all rounds. What is owned doesn't change
    // in this loop, so an unowned item that comes in rounds 1 and 3 gets true as its third value
    // both times.
    for (const Json& round : reply.get("time_items")) {
        std::vector<ItemCount>& items = sweep.rounds.emplace_back();
        for (const Json& item : round) {
            const int id = save::idOf(item), count = bounded::amount(item.asInt());
            items.push_back({id, count});
            result.rewardItems.push_back({id, count, owned(id) == 0});
        }
        // False sorts before true, so clothes come first, and each group goes by id: clothes 300
        // and 20 with item 7 become 20, 300, 7.
        std::ranges::sort(items, {},
                          [](const ItemCount& item) { return std::tuple(!isDressItem(item.itemId), item.itemId); });
    }
    // They took place, whether or not it says what lay there.
    if (sweep.rounds.empty()) sweep.rounds.resize(times);
    return sweep;
}

// Rank A is the least, even for an item that a lower rank brings; an item listed for rank S raises
// the need to S. Without an item, or with one the level doesn't list, A is enough.
bool LevelSweep::isAllowed(int levelId, int forItem)
{
    ScoreRank needed = ScoreRank::A;
    for (const TaskConfigHelper::RewardInfo& reward : TaskConfigHelper::getTaskRewardInfo(levelId))
        if (forItem != 0 && reward.itemId == forItem) needed = std::max(reward.rank, ScoreRank::A);
    return GameManager::bestRank(levelId) >= needed;
}

bool LevelSweep::isMetered(int levelId)
{
    return TaskConfigHelper::isAdvancedTask(levelId) || TaskConfigHelper::isEventTask(levelId);
}

// With 3 passes left, 10 wanted rounds become 3; with none left the result is 0. Levels that
// aren't metered get the wanted number unchanged.
int LevelSweep::possibleRounds(int levelId, int wanted)
{
    return isMetered(levelId) ? std::min(wanted, GameManager::getInstance()->summaryData.getTaskFreePassTimes(levelId))
                              : wanted;
}

// Nothing is spent here. Three rounds at 12 need 36: owning 36 is enough, 35 opens the popup and
// gives false.
bool LevelSweep::hasStamina(PBase* scene, int levelId, int rounds)
{
    const int needed = rounds * TaskConfigHelper::getTaskStaminaCost(levelId);
    if (needed <= owned(ItemId::Stamina)) return true;
    showShortage(scene, ItemId::Stamina, levelId);
    return false;
}

void LevelSweep::showShortage(PBase* scene, int itemId, int levelId)
{
    // Going to the store from the chapter map replaces the map's entry command, so that it opens
    // this level again on return. The division drops the last two digits: level 1203 gives 12.
    const auto comeBackToLevel = [scene, levelId](int button) {
        constexpr int ToStore = 1;
        if (button == ToStore && scene->getGameNumber() == GameNumber::ChapterMap)
            SceneManager::getInstance()->updateTopEntryCommand(
                GameNumber::ChapterMap,
                ChapterMapCommand::create(ChapterMapCommand::OpenLevel, levelId / 100, levelId));
    };
    CommonGameDialog::showShortage(scene, itemId, ShortageZ, comeBackToLevel);
}

void LevelSweep::start(PBase* scene, int levelId, int rounds, std::function<void(const LevelSweep&)> onDone)
{
    // Read before the request goes out and captured by value, as the callbacks can run after start
    // has returned.
    ClothesSet outfit("");
    DataManager::getInstance()->getTaskBestSet(levelId, outfit);
    const auto sweep = std::make_shared<LevelSweep>();
    const auto bookRounds = [=](const Json& reply, Receipt& receipt) {
        *sweep = read(reply, levelId, rounds);
        sweep->result.outfit = outfit;
        book(*sweep);
        if (sweep->result.gold > 0) receipt.rewards.push_back({ItemId::Gold, sweep->result.gold});
    };
    const auto show = [sweep, onDone = std::move(onDone)](const Receipt&) { onDone(*sweep); };
    makeDeal({.send = [=](ReplyCallback reply) { NetworkDataHelper::stageSweep(levelId, reply, false, rounds); },
              .error = GameErrorCode::ClearLevel,
              .book = bookRounds,
              .booksItems = true,
              .onGranted = scene->whileShown(show),
              .show = Deal::Show::ByScreen});
}
