/*
 * Takes the player from one scene to another once the conditions for it are met. A fixed table
 * ties task types to roads, and taking a road goes through the lock, the clothes and the free
 * draws before the scene opens. The remaining functions work on the scene stack: they either
 * rebuild it with the map alone or change the command of a waiting entry, which its scene finds
 * when it is built again.
 */
#include "Classes/game/scene/Roads.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/data/Json.h"

#include <algorithm>

namespace {

// Makes a plain function out of constants, so that a table row can name its command and each trip
// gets a new one. with<DressStoreCommand, 2> calls DressStoreCommand::create(2), which leaves the
// other fields at their defaults.
template <class Command, int... Values>
SceneEnterCommand* with()
{
    return Command::create(Values...);
}

struct TaskRoad {
    std::vector<int> types;
    Road road;
};

using enum GameNumber;
using enum Road::Need;
constexpr bool Loads = true, AtOnce = false;

// clang-format off
const TaskRoad taskRoads[] = {
    // task types; scene, unlocked by, need, how it comes in, what it opens
    {{1}, {DyeingStudio, features::DyeingStudio}},
    {{3}, {ContestList, features::FriendsAndContests}},
    {{5, 42, 43, 44, 81}, {LookBookHomePage, features::LookBook, AllClothes}},
    {{19}, {DesignStudio, features::DesignStudio, Nothing, Loads}},
    {{22}, {Cloakroom, features::AlwaysOpen, Nothing, Loads}},
    {{23}, {OutfitPortal, features::AlwaysOpen, AllClothes, Loads}},
    {{37, 38, 85}, {ContestPortal, features::FriendsAndContests}},
    {{41}, {SyntheticDrawStudio, features::ExchangeStudio}},
    {{46}, {GameSettings}},
    {{47, 57}, {FriendScene, features::Friends, Nothing, Loads}},
    {{52}, {Lottery, features::Lottery, FreeDraws, AtOnce, with<LotteryCommand, 1>}},
    {{53, 66}, {Lottery, features::Lottery, FreeDraws, AtOnce, with<LotteryCommand, 2>}},
    {{58}, {DressStore, features::AlwaysOpen, Nothing, AtOnce, with<DressStoreCommand, 1>}},
    {{59}, {DressStore, features::AlwaysOpen, Nothing, AtOnce, with<DressStoreCommand, 2>}},
    {{61}, {DressStore, features::LookBook, Nothing, AtOnce, with<DressStoreCommand, 5>}},
    {{79}, {LBEventScene, features::LookBook, AllClothes, AtOnce, with<LBEventCommand, 1>}},
    {{82}, {IapStore, features::AlwaysOpen, Nothing, AtOnce, with<IapStoreCommand, 1, ItemId::Diamonds, 1>}},
    {{83}, {DressStore, features::TrophyStore, Nothing, AtOnce, with<DressStoreCommand, 4>}},
    {{84}, {IapStore, features::AlwaysOpen, Nothing, AtOnce, with<IapStoreCommand, 4, ItemId::Stamina, 1>}},
};
// clang-format on

} // namespace

void Road::take(PBase* from, std::function<void()> onLeaving) const
{
    // The lock is asked first, so nobody is offered clothes for a feature that is still closed.
    if (function != features::AlwaysOpen && !from->onLockFunctionButtonClick(function)) return;
    if (need == AllClothes && InitZipManager::offerMissingClothes(from)) return;

    // Holds copies of the road and the callback, because it may run from the server's reply, long
    // after take() has returned. The command is made after onLeaving, so it sees what that has
    // changed.
    const auto go = [road = *this, from, onLeaving = std::move(onLeaving)] {
        if (onLeaving) onLeaving();
        from->openScene(road.scene, road.command ? road.command() : nullptr, road.withLoading);
    };
    if (need != FreeDraws) return go();

    // The cover stays up while the reply is awaited. The callback lifts it before it looks at the
    // code, so a failed request doesn't leave the scene covered.
    from->showCoverLayer(true);
    NetworkDataHelper::getLotteryInfo(from->whileShown([from, go](int code, const Json* data) {
        from->hideCoverLayer();
        if (code != ReplyCode::Success) return from->tell(texts::DidNotWork);
        save::readFreeDraws(*data);
        go();
    }));
}

// The first row that lists the type wins: 43 leads to the lookbook's home page, 2 is in no row and
// gives null. The pointer leads into the static table, so the caller must not delete it.
const Road* roadOfTask(int taskType)
{
    for (const TaskRoad& row : taskRoads)
        if (std::ranges::count(row.types, taskType) > 0) return &row.road;
    return nullptr;
}

SceneEnterCommand* mapWithEvent(int event)
{
    return ChapterMapCommand::create(ChapterMapCommand::FromEvent, DataManager::getInstance()->getLastChapterEntered(),
                                     event);
}

void returnToMap(PBase* from, int event)
{
    from->leave();
    SceneManager* scenes = SceneManager::getInstance();
    // Cleared before the push, so the map becomes the only entry and lastEntry() is null there.
    scenes->clear();
    scenes->pushScene(ChapterMap, mapWithEvent(event));
    scenes->showTopEntryScene(true);
}

void openOnReturn(const SceneEntry* map, int event)
{
    if (!map || map->number() != ChapterMap) return;
    // Changed in place, so the chapter that the map has noted is kept. An entry without a command
    // stays as it is.
    if (auto* command = commandAs<ChapterMapCommand>(map->command())) {
        command->enterType = ChapterMapCommand::FromEvent;
        command->argument = event;
    }
}

void bringToRoomBelow(int itemId)
{
    // The top still has to be the scene that is being left; after a pop this would reach one entry
    // too deep. An itemId of 0 is written as well and wipes an earlier choice.
    const SceneEntry* below = SceneManager::getInstance()->lastEntry();
    if (!below) return;
    if (auto* room = commandAs<RoomCommand>(below->command())) room->focusItemId = itemId;
    if (auto* room = commandAs<ContestRoomCommand>(below->command())) {
        room->itemId = itemId;
        AudioHelper::getInstance()->returnsToRoom = true;
    }
}
