/*
 * Keeps one record per item in maps split by kind, and looks up, counts and changes them by id.
 * The general count methods go through getItemById, which picks a map from the number range of the
 * id. Two counts are tied to time and have methods of their own: changeStamina and setMaxStamina
 * pass the new state to ScheduleManager, while the free present works out its refills when it is
 * read. Getters return pointers into the maps, so none may be kept past clearAllData.
 */
#include "Classes/game/util/items/ItemDataManager.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"

using namespace engine;

namespace {

// The period is 28800 seconds, the unit in which server times are compared below.
constexpr int FreePresent = 1200003, RefillPeriod = 8 * 3600;

} // namespace

ItemDataManager::ItemDataManager() = default;
ItemDataManager::~ItemDataManager() = default;

// Visits maps of different value types, hence the generic lambdas. A new map of items must be
// added here, or clearAllData and restoreToConfigData pass it over.
template <class Visit>
void ItemDataManager::forEachMap(Visit visit)
{
    visit(dressMap);
    visit(recipeMap);
    visit(roomBgMap);
    visit(materialMap);
    visit(greetingCardsMap);
    visit(greetingCardTempMap);
    visit(valueMap);
    visit(lookBookPreMap);
    visit(outfitMap);
    visit(dyeingOutfitMap);
    visit(tokenMap);
    visit(skinMap);
    visit(boxItemMap);
    visit(couponItemMap);
    visit(avatarFrameMap);
}

void ItemDataManager::clearAllData()
{
    forEachMap([](auto& items) { items.clear(); });
    // forEachMap leaves out custom outfits and dress groups, so both are emptied separately.
    clearAllCustomOutfit();
    dressGroupMap.clear();
}

void ItemDataManager::restoreToConfigData()
{
    // Every save tells stamina, experience and level, and screens on their way out still show them.
    const auto staysUntilSave = [](int id) { return id >= ItemId::Stamina && id <= ItemId::PlayerLevel; };
    forEachMap([&](auto& items) {
        for (auto& [id, item] : items)
            if (!staysUntilSave(id)) item.restorePlayerData();
    });
}

ItemBase* ItemDataManager::getItemById(int itemId)
{
    // The range tests don't overlap, so one map decides. Ids outside them, such as 30001 for
    // stamina, are sought in valueMap and then among the presents, where 1200003 is found.
    if (isDressItem(itemId)) return lookUp(dressMap, itemId);
    if (isTokenItem(itemId)) return lookUp(tokenMap, itemId);
    if (isRecipe(itemId)) return lookUp(recipeMap, itemId);
    if (isRoomBackground(itemId)) return lookUp(roomBgMap, itemId);
    if (isMaterial(itemId)) return lookUp(materialMap, itemId);
    if (isGreetingCardsItem(itemId)) return lookUp(greetingCardsMap, itemId);
    if (isGreetingCardTemplateItem(itemId)) return lookUp(greetingCardTempMap, itemId);
    if (isBoxItem(itemId)) return lookUp(boxItemMap, itemId);
    if (isCouponItem(itemId)) return lookUp(couponItemMap, itemId);
    if (isAvatarFrame(itemId)) return lookUp(avatarFrameMap, itemId);
    if (ItemBase* value = lookUp(valueMap, itemId)) return value;
    return lookUp(lookBookPreMap, itemId);
}

DressItem* ItemDataManager::getDressById(int itemId) { return lookUp(dressMap, itemId); }
RecipeItem* ItemDataManager::getRecipeById(int itemId) { return lookUp(recipeMap, itemId); }
RoomBgItem* ItemDataManager::getRoomBgById(int itemId) { return lookUp(roomBgMap, itemId); }
MaterialItem* ItemDataManager::getMaterialById(int itemId) { return lookUp(materialMap, itemId); }
GreetingCardsItem* ItemDataManager::getGreetingCardsById(int itemId) { return lookUp(greetingCardsMap, itemId); }
GreetingCardTemplateItem* ItemDataManager::getGreetingCardTempById(int itemId)
{
    return lookUp(greetingCardTempMap, itemId);
}
ItemBase* ItemDataManager::getTokenById(int itemId) { return lookUp(tokenMap, itemId); }
OutfitBase* ItemDataManager::getOutfitById(int outfitId) { return lookUp(outfitMap, outfitId); }
DyeingOutfitBase* ItemDataManager::getDyeingOutfitById(int outfitId) { return lookUp(dyeingOutfitMap, outfitId); }
BoxItem* ItemDataManager::getBoxItemById(int itemId) { return lookUp(boxItemMap, itemId); }
CouponItem* ItemDataManager::getCouponItemById(int itemId) { return lookUp(couponItemMap, itemId); }
AvatarFrameItem* ItemDataManager::getAvatarFrameById(int itemId) { return lookUp(avatarFrameMap, itemId); }
CustomOutfitBase* ItemDataManager::getCustomOutfitByIndex(int box) { return lookUp(customOutfitMap, box); }
LookBookPreItem* ItemDataManager::getFreeLookBookPre() { return lookUp(lookBookPreMap, FreePresent); }

int ItemDataManager::getDressZOrderById(int itemId, bool secondPiece)
{
    const DressItem* dress = getDressById(itemId);
    return dress ? dress->getDressZOrder(secondPiece) : 0;
}

std::string ItemDataManager::getItemModelFile(const ItemBase* item)
{
    if (!item) return {};
    if (const auto* dress = dynamic_cast<const DressItem*>(item)) return dress->getModelPath(1);
    if (const auto* recipe = dynamic_cast<const RecipeItem*>(item)) return getItemModelFile(recipe->outcomeDress);
    if (const auto* background = dynamic_cast<const RoomBgItem*>(item)) return background->modelFile;

    // Without a slash find_last_of gives npos, and adding 1 wraps to 0, which keeps the whole
    // name.
    std::string name = item->iconFile.substr(item->iconFile.find_last_of("/\\") + 1);
    // Cuts nine characters without comparing them: "gold_icon.png" becomes "gold". The inner min
    // keeps a shorter name from underflowing; it becomes empty.
    name.resize(name.size() - std::min(name.size(), std::string_view("_icon.png").size()));
    return "game/ui/common/item/model/" + name + ".png";
}

std::string ItemDataManager::getItemModelFile(int itemId)
{
    return getItemModelFile(getInstance()->getItemById(itemId));
}

int ItemDataManager::getItemCountById(int itemId)
{
    const ItemBase* item = getItemById(itemId);
    return item ? item->count : 0;
}

void ItemDataManager::setItemCountById(int itemId, int count)
{
    if (ItemBase* item = getItemById(itemId)) item->count = count;
}

bool ItemDataManager::changeItemCount(int itemId, int delta)
{
    ItemBase* item = getItemById(itemId);
    if (!item) return false;
    // The free present takes its own path because spending from a full stock must also start its
    // refill clock.
    if (itemId == FreePresent)
        changeLBRedFreePreCount(delta);
    else
        item->changeItemCount(delta);
    return true;
}

void ItemDataManager::changeStamina(int delta, bool overMaximum)
{
    ItemBase* stamina = getItemById(ItemId::Stamina);
    if (!stamina) return;
    const int maximum = getItemCountById(ItemId::MaxStamina);
    // Cuts a gain to the room that is left: at 95 of 100, a gain of 10 becomes 5. At 120 of 100
    // the room is negative, so the inner max makes the gain 0 and the surplus stays.
    if (delta > 0 && !overMaximum) delta = std::min(delta, std::max(0, maximum - stamina->count));
    // A loss takes at most what is there, so the count stops at 0.
    stamina->changeItemCount(std::max(delta, -stamina->count));
    ScheduleManager::getInstance()->updateStaminaTiming(stamina->count, maximum);
}

void ItemDataManager::setMaxStamina(int maximum)
{
    const int former = getItemCountById(ItemId::MaxStamina);
    setItemCountById(ItemId::MaxStamina, maximum);
    // Writing the count sends no event, so a changed maximum is announced here, under the id of
    // stamina.
    if (maximum != former) engine::Events::get().dispatch("99TopItemUpdate", ItemId::Stamina);
    ScheduleManager::getInstance()->updateStaminaTiming(getItemCountById(ItemId::Stamina), maximum);
}

ItemBase* ItemDataManager::getLotteryCard(int drawType)
{
    if (drawType < 1 || drawType > 3) return nullptr;
    return getItemById(ItemId::FirstLotteryCard + drawType - 1);
}

int ItemDataManager::getLotteryCardCount(int drawType)
{
    const ItemBase* card = getLotteryCard(drawType);
    return card ? card->count : 0;
}

// Reading also books the refills that are due, so a call can change both the stock and its next
// refill time.
int ItemDataManager::getLBRedFreePreCount()
{
    LookBookPreItem* present = getFreeLookBookPre();
    if (!present) return 0;
    const int now = ScheduleManager::getServerTime(), missing = present->maxCount - present->count;
    if (missing <= 0 || now <= present->nextRefillTime) return std::min(present->count, present->maxCount);

    // The first refill is due at nextRefillTime itself, hence the 1. If 30000 seconds have passed
    // since then, two are due and 1200 seconds of the next period are used up, so the next one
    // comes in 27600.
    const int waited = now - present->nextRefillTime, due = waited / RefillPeriod + 1;
    // When more is due than fits, the clock is cleared; the next spending from the full stock sets
    // it again.
    present->nextRefillTime = due > missing ? 0 : now + RefillPeriod - waited % RefillPeriod;
    present->changeItemCount(std::min(due, missing));
    return present->count;
}

void ItemDataManager::changeLBRedFreePreCount(int delta)
{
    LookBookPreItem* present = getFreeLookBookPre();
    if (!present) return;
    // Must come before the count changes, as only leaving the full stock starts the clock. Later
    // spending keeps the running time, so it doesn't put off the next refill.
    if (delta < 0 && present->count == present->maxCount) present->nextRefillTime = save::timeAfter(RefillPeriod);
    present->changeItemCount(delta);
}

void ItemDataManager::setOutfitGetRewarded(int outfitId)
{
    if (OutfitBase* outfit = getOutfitById(outfitId)) outfit->isRewarded = true;
}

void ItemDataManager::setOutfitShowTipsed(int outfitId, bool store)
{
    OutfitBase* outfit = getOutfitById(outfitId);
    // An unknown outfit is not stored with DataManager either.
    if (!outfit) return;
    outfit->isTipsShown = true;
    if (store) DataManager::getInstance()->addShowedOutfit(outfitId);
}

bool ItemDataManager::isShowOutfitTips(int outfitId)
{
    const OutfitBase* outfit = getOutfitById(outfitId);
    return outfit && outfit->isTipsShown;
}

CustomOutfitBase* ItemDataManager::addCustomOutfit(int box, const std::string& name, std::vector<int> items)
{
    // Creates the box or reuses its record, so saving to the same box overwrites the outfit and
    // earlier pointers to it stay valid.
    CustomOutfitBase& outfit = customOutfitMap[box];
    outfit.id = outfit.index = box;
    outfit.type = ItemBase::CustomOutfitType;
    outfit.name = name;
    outfit.hideUntil = outfit.count = outfit.maxCount = 1;
    outfit.setCustomOutfitItems(std::move(items));
    return &outfit;
}

// The first dress that isn't the default ends the search, even behind a coat or top. Otherwise the
// last coat wins, then the last top that isn't the default. With none of them the id stays 0,
// which gives null.
DressItem* ItemDataManager::getCustomOutfitMainDress(const std::vector<int>& items)
{
    int coat = 0, top = 0;
    for (const int id : items) {
        const DressType type = ItemTypeToDressType(id / 10000);
        if (type == DressType::Dress && id != ClothesSet::defaultDress) return getInstance()->getDressById(id);
        if (type == DressType::Coat) coat = id;
        if (type == DressType::Top && id != ClothesSet::defaultTop) top = id;
    }
    return getInstance()->getDressById(coat ? coat : top);
}

std::vector<engine::Value> ItemDataManager::getDressGroupById(int groupId) const
{
    const DressGroup* group = lookUp(dressGroupMap, groupId);
    return group ? group->values : std::vector<engine::Value>();
}

bool ItemDataManager::isInDressGroupByType(int groupId, const engine::Value& value) const
{
    const DressGroup* group = lookUp(dressGroupMap, groupId);
    // Compares texts, so a number and a text match if they read the same.
    return group && std::ranges::find(group->values, value.asText(), &engine::Value::asText) != group->values.end();
}

// For colour tags one match is enough. A group of another type holds nothing. The dress must not
// be null once the group is found.
bool ItemDataManager::isInGroupByDress(int groupId, const DressItem* dress) const
{
    const DressGroup* group = lookUp(dressGroupMap, groupId);
    if (!group) return false;
    if (group->type == DressGroup::ItemTypes) return isInDressGroupByType(groupId, dress->type);
    return group->type == DressGroup::ColorTags && std::ranges::any_of(group->values, [&](const engine::Value& color) {
               return dress->isHaveColorTag(color.asText());
           });
}
