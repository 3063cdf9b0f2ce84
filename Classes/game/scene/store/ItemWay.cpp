/*
 * Turns an item's access table into a list of ways to get it, and answers for each way its icon,
 * name, required feature and destination. ItemWay::of() builds the list: it drops values that the
 * game data doesn't know, thins out closed events, and adds a past event if nothing remains. The
 * other methods look up the row of their kind in one table, whose last column is the function that
 * works out where the way leads. Those functions read the player's progress and the open events at
 * the moment of the call, so the same way can give a tip now and a scene later.
 */
#include "Classes/game/scene/store/ItemWay.h"

#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/AchievementHelper.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Purchases.h"
#include "config/tables/Tasks.h"
#include "events/ActivityHelper.h"
#include "events/ActivityPages.h"

namespace {

using enum ItemBaseAccess;
using Destination = ItemWay::Destination;

// Two values of the Event kind that toEvent() answers before it asks about running events.
// PastEvent is what of() puts in for an item without any way.
constexpr int PastEvent = -1, FirstRecharge = 100002;

std::string text(std::string_view id) { return TextHelper::translateEntryById(id); }
Destination tip(std::string_view id) { return {.tip = text(id)}; }

// The text has a "<level>" in it, which gets the level's serial from TaskConfigHelper, not the raw
// number used in the code.
Destination levelTip(std::string_view id, int level)
{
    return {.tip = TextHelper::fillIn(id, {{"<level>", TaskConfigHelper::getTaskSerial(level)}})};
}

Destination toMap(ChapterMapCommand::EnterType arrival, int level)
{
    // The hundreds of a level number are its chapter: level 1203 opens chapter 12.
    return {GameNumber::ChapterMap, ChapterMapCommand::create(arrival, level / 100, level)};
}

const IapGiftPackageItem* packageOf(int id) { return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(id); }
// One without a page in the store is sold by a task or an event while that lasts.
bool isTimed(int packageId)
{
    // Either sign is enough. Both callers come here only after packageOf() has found the package.
    const PackageTemplate& package = PackageTemplate::get(packageId);
    return package.OpenTime != 0 || package.page == 0;
}

// --- where the kinds lead ---

// Shops have the numbers of their kinds.
Destination toShop(const ItemWay& way)
{
    // The kind's own number picks the shop, so renumbering ItemBaseAccess would open other shops.
    // The mystery shop gets 0 in place of the item.
    return {GameNumber::DressStore,
            DressStoreCommand::create(static_cast<int>(way.kind), way.kind == MysteryShop ? 0 : way.itemId)};
}

Destination toDraw(const ItemWay& way)
{
    // Draws count from 1: Lottery1 gives 1, and Lottery2 gives 2 as long as the kinds follow each
    // other in the enum.
    return {GameNumber::Lottery, LotteryCommand::create(static_cast<int>(way.kind) - static_cast<int>(Lottery1) + 1)};
}

Destination toDesign(const ItemWay& way) { return {GameNumber::DesignStudio, DesignStudioCommand::create(way.value)}; }

Destination toAchievement(const ItemWay& way)
{
    // The scene is opened by task type, so the achievement's first parameter is translated; the
    // achievement's own id isn't passed on.
    const int taskType = GameTaskUtils::stringTypeToGameTaskType(AchievementTemplate::get(way.value).Para1);
    return {GameNumber::Achievement, AchievementCommand::create(taskType)};
}

Destination toAlbum(const ItemWay& way) { return {GameNumber::OutfitPortal, OutfitPortalCommand::create(way.value)}; }

Destination toDyeing(const ItemWay& way)
{
    return {GameNumber::DyeingStudio, DyeingStudioItemCommand::create(way.value, way.itemId)};
}

Destination toExchange(const ItemWay& way)
{
    // The studio is asked by item here; way.value plays no part.
    constexpr int ByItem = 1;
    return {GameNumber::SyntheticDrawStudio, SyntheticStudioCommand::create(way.itemId, ByItem)};
}

// The two special values come first, as they have tips of their own. Any other event must have its
// feature unlocked and be among the open ones; only then does it lead to a scene.
Destination toEvent(const ItemWay& way)
{
    if (way.value == PastEvent) return tip("1319");
    if (way.value == FirstRecharge)
        return tip(FirstChargeModel::getInstance()->isOpenedFirstCharge() ? "401022" : "2411");
    // A locked feature and an event that isn't running end in the same tip.
    const bool isOpen = FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::SeasonalEvents) &&
                        std::ranges::count(ActivityHelper::getOpenActivitys(), way.value) > 0;
    if (!isOpen) return tip("2411");
    // Some events have their page over the chapter map, so the map is opened with that page
    // instead of the event scene.
    if (hasPageOverMap(way.value)) return {GameNumber::ChapterMap, mapWithEvent(way.value)};
    return {GameNumber::ActivityScene, ActivityCommand::create(way.value)};
}

Destination toLevelPresent(const ItemWay& way)
{
    const int level = way.value;
    // The question is put to the chapter before: for level 1203 it asks whether the one after
    // chapter 11 is open.
    if (!ChapterConfigHelper::isNextChapterOpen(level / 100 - 1)) return levelTip("1310", level);
    // Passed, but with no reward ready, means that there is nothing left to collect. A level not
    // yet passed, or one whose reward still waits, goes on to the map.
    if (GameManager::getInstance()->isPassChapterTask(level) &&
        !DataManager::getInstance()->isOnetimeRewardReady(level))
        return levelTip("1311", level);
    return toMap(ChapterMapCommand::LevelCleared, level);
}

Destination toPackage(const ItemWay& way)
{
    constexpr int PackagesTab = 3, Clothes = 1;
    // An unknown package gives an empty destination: no scene, no tip, no level.
    if (!packageOf(way.value)) return {};
    // A timed package gets a tip only, since it may have no page in the store to open.
    if (isTimed(way.value)) return tip("1332");
    return {GameNumber::IapStore, IapStoreCommand::create(PackagesTab, way.value, Clothes)};
}

Destination toLevel(const ItemWay& way)
{
    const int level = way.value;
    // A chapter's first level has none before it that could have been played.
    const bool isReached = TaskConfigHelper::isCanInTask(level) || TaskConfigHelper::isTaskOpen(level);
    // Both the chapter and the level must be open to the player; if either isn't, the tip depends
    // on whether the level is an advanced one.
    if (ChapterConfigHelper::isChapterOpen(level / 100, true) != ChapterConfigHelper::Open || !isReached)
        return levelTip(TaskConfigHelper::isAdvancedTask(level) ? "7122005" : "1309", level);
    // For a fast clear only levelToClear is set and the scene stays None, so the caller has to
    // start the clearing itself. Otherwise the map opens at the level.
    return way.allowsFastClear() ? Destination{.levelToClear = level} : toMap(ChapterMapCommand::OpenLevel, level);
}

Destination toBox(const ItemWay& way)
{
    // A box brings its own text on how to get it. An unknown box gives an empty tip, which is the
    // same as no destination.
    const BoxItem* box = ItemDataManager::getInstance()->getBoxItemById(way.value);
    return {.tip = box ? box->approach : ""};
}

Destination toLatestLevel(const ItemWay&)
{
    // Any level will do, so the value is ignored and the player is taken to the furthest main
    // level.
    return toMap(ChapterMapCommand::OpenLevel, GameManager::getInstance()->maxMainTask);
}
Destination toUpgrade(const ItemWay& way) { return {GameNumber::UpgradeScene, UpgradeCommand::create(way.value)}; }

using features::AlwaysOpen;

// One row for each kind. A new kind needs a row here, and also a case in getNameText() if its name
// depends on the value.
struct Kind {
    ItemBaseAccess kind;
    // Without folder and extension, which getIconFilename() adds.
    const char* icon;
    const char* nameId; // none where the name depends on the value
    // Only handed out by ItemWay::function(). destination() doesn't check it, so that is left to
    // the caller.
    MenuFunctionCode function;
    // A plain function pointer, so the lambdas in the table must not capture anything.
    Destination (*lead)(const ItemWay&);
};

// clang-format off
constexpr Kind kinds[] = {
    {DressShop,           "fashionShop",   "1301",   AlwaysOpen,               toShop},
    {MysteryShop,         "mysteryshop",   "1333",   AlwaysOpen,               toShop},
    {CrownShop,           "lottery_crown", "1314",   features::CrownStore,     toShop},
    {TrophyShop,          "trophy",        "1317",   features::TrophyStore,    toShop},
    {HeartShop,           "heartshop",     "700083", features::LookBook,       toShop},
    {Lottery1,            "lotteryn",      "1335",   features::Lottery,        toDraw},
    {Lottery2,            "lotteryn",      "1336",   features::Lottery,        toDraw},
    {Lottery3,            "lotteryn",      "1334",   features::Lottery,        toDraw},
    {Recipe,              "designShop",    "1302",   features::DesignStudio,   toDesign},
    {Achievement,         "achievements",  nullptr,  AlwaysOpen,               toAchievement},
    {Outfit,              "outfits",       nullptr,  AlwaysOpen,               toAlbum},
    {Dyeing,              "dyeing",        "1322",   features::DyeingStudio,   toDyeing},
    {Synthesis,           "exchange",      "1323",   features::ExchangeStudio, toExchange},
    {ItemBaseAccess::Event, "activity",    nullptr,  AlwaysOpen,               toEvent},
    {SignIn,              "dailyLogin",    "1327",   AlwaysOpen,               [](const ItemWay&) { return tip("1328"); }},
    {Contest,             "activity",      "1326",   AlwaysOpen,               [](const ItemWay&) { return tip("1329"); }},
    {OneTimeReward,       "level_bonus",   nullptr,  AlwaysOpen,               toLevelPresent},
    {GiftPackage,         "activity",      nullptr,  AlwaysOpen,               toPackage},
    {TimedReward,         "timereward",    "1337",   features::TimeRewards,    [](const ItemWay&) { return tip("7122001"); }},
    {LevelReward1,        "level_get",     nullptr,  AlwaysOpen,               toLevel},
    {RandomBox,           "coming",        nullptr,  AlwaysOpen,               toBox},
    {ItemWay::ComingSoon, "coming",        "1305",   AlwaysOpen,               [](const ItemWay&) { return tip("1312"); }},
    {ItemWay::AnyLevel,   "level_get",     "1303",   AlwaysOpen,               toLatestLevel},
    {Upgrade,             "coming",        "1340",   AlwaysOpen,               toUpgrade},
};
// clang-format on

const Kind& rowOf(ItemBaseAccess kind)
{
    // For a kind without a row: it has an icon, but an empty name, and it leads nowhere.
    static constexpr Kind unknown{{}, "coming", nullptr, AlwaysOpen, [](const ItemWay&) { return Destination{}; }};
    // All kinds of level reward share the row of LevelReward1, so they are folded into it before
    // the search.
    const Kind* row = std::ranges::find(kinds, isRewardAccess(kind) ? LevelReward1 : kind, &Kind::kind);
    return row == std::end(kinds) ? unknown : *row;
}

// Tables may name what isn't there, or not yet.
bool exists(const ItemWay& way)
{
    // A hidden recipe counts as missing. Kinds without a case pass unchecked; events are sorted
    // out later by leaveOutClosedEvents().
    ItemDataManager* items = ItemDataManager::getInstance();
    switch (way.kind) {
    case Recipe:
        return items->getRecipeById(way.value) && !items->getRecipeById(way.value)->isHide();
    case Outfit:
        return items->getOutfitById(way.value);
    case GiftPackage:
        return packageOf(way.value);
    case RandomBox:
        return items->getBoxItemById(way.value);
    default:
        return true;
    }
}

// Events go by one name: one that doesn't run is listed only when there is no other.
void leaveOutClosedEvents(std::vector<ItemWay>& ways)
{
    const auto isOpen = [](const ItemWay& way) {
        return way.kind == ItemBaseAccess::Event && ActivityHelper::isOpen(way.value);
    };
    // Starts as true if any event is open, wherever it stands in the list, so closed ones before
    // it are dropped too.
    bool hasEvent = std::ranges::any_of(ways, isOpen);
    std::vector<ItemWay> listed;
    for (const ItemWay& way : ways) {
        // The first recharge is not treated as closed, so it stays beside other events.
        const bool isClosed = way.kind == ItemBaseAccess::Event && way.value != FirstRecharge && !isOpen(way);
        if (isClosed && hasEvent) continue;
        // The first closed event that is kept sets the flag, and later ones are dropped. With
        // events 5 and 7 both closed, 5 stays and 7 goes; if 7 is open, 5 goes and 7 stays.
        hasEvent |= isClosed;
        listed.push_back(way);
    }
    ways = std::move(listed);
}

std::string nameOf(const ItemBase* item) { return item ? item->name : ""; }

} // namespace

std::vector<ItemWay> ItemWay::of(const ItemBase& item)
{
    std::vector<ItemWay> ways;
    for (const auto& [kind, values] : item.accessMap) {
        const std::span all(values);
        // Of several gift packages only the last counts: from 3, 8, 9 just 9 is looked at. The
        // check for empty is needed because last(1) on an empty span is undefined.
        for (const int value : kind == GiftPackage && !all.empty() ? all.last(1) : all)
            if (const ItemWay way{item.id, kind, value}; exists(way)) ways.push_back(way);
    }
    // Must come before the check for an empty list. It can't empty a list itself, since one closed
    // event is kept when no event is open.
    leaveOutClosedEvents(ways);
    // Callers can rely on at least one entry. This one is named like any other event and leads to
    // the tip for events that are over.
    if (ways.empty()) ways.push_back({item.id, ItemBaseAccess::Event, PastEvent});
    return ways;
}

std::string ItemWay::getIconFilename() const
{
    return std::string("game/ui/system/location/") + rowOf(kind).icon + ".png";
}

std::string ItemWay::getNameText() const
{
    // A fixed name from the table wins. What follows is for the rows without one, where the value
    // decides the name.
    if (const char* id = rowOf(kind).nameId) return text(id);
    if (kind == OneTimeReward || isRewardAccess(kind)) return ItemMarks::levelText(value);
    switch (kind) {
    case Achievement:
        return AchievementHelper::getAchievementName(value);
    case Outfit:
        return nameOf(ItemDataManager::getInstance()->getOutfitById(value));
    case ItemBaseAccess::Event:
        return text(value == FirstRecharge ? "1339" : "1318");
    case GiftPackage:
        // The package is looked up again, because a way can also be put together without of() and
        // its checks.
        return packageOf(value) ? text(isTimed(value) ? "1330" : "1331") : "";
    case RandomBox:
        return nameOf(ItemDataManager::getInstance()->getBoxItemById(value));
    default:
        return {};
    }
}

MenuFunctionCode ItemWay::function() const { return rowOf(kind).function; }

// The kind is asked first, since for other kinds the value may be a recipe, an outfit or an event
// rather than a level.
bool ItemWay::allowsFastClear() const { return isRewardAccess(kind) && LevelSweep::isAllowed(value, itemId); }

// Works out the answer anew at each call and may create a scene command, so ask when the player is
// about to go rather than keeping an old answer.
Destination ItemWay::destination() const { return rowOf(kind).lead(*this); }
