/*
 * Holds an outfit: the looks of the body and one item for each slot. It is read from a text of
 * "key:value;" groups, and print writes the same form, so the key names in both have to agree. The
 * items are kept twice, by slot in clothesMap_ and as a plain list in itemIds_, and changes go
 * through setItem, removeItem or setClothesMap to keep the two in step. checkAvailable takes off
 * what the player may not wear and fills the gaps with default clothes.
 */
#include "Classes/game/util/items/ClothesSet.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"

#include <algorithm>

using namespace engine;

// Starts from the default clothes and sets the looks: a positive argument is taken, while 0 or
// less means the player's own.
ClothesSet ClothesSet::getDefaultSet(int skin, int makeup, int hair, int dress)
{
    const PlayerData& player = GameManager::getInstance()->playerData;
    ClothesSet outfit{std::string()};
    outfit.skin = skin > 0 ? skin : player.getSkin();
    outfit.makeupType = makeup > 0 ? makeup : player.getMakeup();
    outfit.hairType = hair > 0 ? hair : player.getHair();
    outfit.dressType = dress > 0 ? dress : player.getDress();
    return outfit;
}

ClothesSet::ClothesSet(const std::string& text)
{
    // No text means the default outfit. The looks keep their initial values, as checkNudity isn't
    // reached.
    if (text.empty()) {
        setItem(DressType::Hair, defaultHair);
        setItem(DressType::Dress, defaultDress);
        setItem(DressType::Makeup, defaultMakeup);
        return;
    }

    // These keys set a look; other keys are read as slot numbers.
    const std::map<std::string, int*, std::less<>> looks{{"skin", &skin},
                                                         {"makeup_type", &makeupType},
                                                         {"hair_type", &hairType},
                                                         {"dress_type", &dressType},
                                                         {"modelchangeid", &modelChangeId}};
    // "skin:2;junk;1:10001" sets skin to 2, passes over the group without a colon and puts item
    // 10001 into slot 1. A slot that comes twice keeps the later item.
    for (std::size_t begin = 0; begin < text.size();) {
        // The last group may lack its semicolon: find then gives npos, and min cuts that to the
        // end of the text.
        const std::size_t end = std::min(text.find(';', begin), text.size());
        const std::string group = text.substr(begin, end - begin);
        begin = end + 1;

        const std::size_t colon = group.find(':');
        if (colon == std::string::npos) continue;
        const std::string key = group.substr(0, colon);
        const int value = leadingInt(std::string_view(group).substr(colon + 1));
        if (const auto look = looks.find(key); look != looks.end())
            *look->second = value;
        else
            setItem(static_cast<DressType>(leadingInt(key)), value);
    }
    // Only now, since the text may have left out some of the looks or given them as 0.
    checkNudity();
}

void ClothesSet::setClothesMap(std::map<DressType, int> clothes)
{
    clothesMap_ = std::move(clothes);
    // The list is rebuilt in the order of the slots, whereas setItem adds a new item at its end.
    itemIds_.clear();
    for (const auto& [slot, itemId] : clothesMap_) itemIds_.push_back(itemId);
}

void ClothesSet::setItem(DressType slot, int itemId)
{
    if (slot == DressType::None) return;
    // Without this, the item that was in the slot would stay in itemIds_.
    removeItem(slot);
    clothesMap_[slot] = itemId;
    itemIds_.push_back(itemId);
}

void ClothesSet::removeItem(DressType slot)
{
    clothesMap_.erase(slot);
    // The slot is the item's id divided by 10000: 20015 belongs to slot 2. An item therefore has
    // to be put into the slot that its id names, or it won't be found here.
    const auto inSlot = [slot](int itemId) { return static_cast<DressType>(itemId / 10000) == slot; };
    const auto item = std::ranges::find_if(itemIds_, inSlot);
    if (item != itemIds_.end()) itemIds_.erase(item);
}

int ClothesSet::getItem(DressType slot) const { return valueOr(clothesMap_, slot); }

bool ClothesSet::isItemInClothesSetByItemId(int itemId) const
{
    return std::ranges::any_of(clothesMap_, [itemId](const auto& worn) { return worn.second == itemId; });
}

std::vector<DressType> ClothesSet::getKeyList() const
{
    std::vector<DressType> slots;
    for (const auto& [slot, itemId] : clothesMap_) slots.push_back(slot);
    return slots;
}

int ClothesSet::getAccessaryCount() const
{
    return static_cast<int>(
        std::ranges::count_if(clothesMap_, [](const auto& worn) { return isAccessaryType(worn.first); }));
}

int ClothesSet::getDressLimitStatisfied(const DressLimitStruct& requirement) const
{
    int satisfied = 0;
    for (const auto& [slot, itemId] : clothesMap_) {
        if (isPlaceholder(itemId)) continue;
        const DressItem* item = ItemDataManager::getInstance()->getDressById(itemId);
        // A fitting dress counts double, as it takes the place of a top and a bottom. With one
        // other fitting item the result is 3.
        if (item && item->isItemSatisfyDressLimitInfo(requirement))
            satisfied += ItemTypeToDressType(item->type) == DressType::Dress ? 2 : 1;
    }
    return satisfied;
}

// Returns false when something had to be taken off, even though the gaps have been filled by then.
// Items that the level lends count as available; a levelId of 0 or less lends none.
bool ClothesSet::checkAvailable(int levelId)
{
    const std::vector<int> lent = levelId > 0 ? TaskConfigHelper::getTaskLimit(levelId).itemIds : std::vector<int>();
    bool isAvailable = true;
    // Goes through a copy, because removeItem erases from the map itself.
    for (const auto& [slot, itemId] : std::map(clothesMap_)) {
        const bool isOwned = owns(itemId);
        if (isOwned || isPlaceholder(itemId) || std::ranges::count(lent, itemId) > 0) continue;
        removeItem(slot);
        isAvailable = false;
    }
    // An outfit that loses nothing is left as it is, even if it has empty slots.
    if (isAvailable) return true;

    const auto has = [this](DressType slot) { return isItemInClothesSet(slot); };
    if (!has(DressType::Hair)) setItem(DressType::Hair, defaultHair);
    if (!has(DressType::Makeup)) setItem(DressType::Makeup, defaultMakeup);
    // A dress needs neither top nor bottom. Without one, a lone top gets the default bottom, a
    // lone bottom gets the default top, and if both are missing the default dress takes their
    // place.
    if (has(DressType::Dress)) return false;
    if (!has(DressType::Top) && !has(DressType::Bottom))
        setItem(DressType::Dress, defaultDress);
    else if (!has(DressType::Bottom))
        setItem(DressType::Bottom, defaultBottom);
    else if (!has(DressType::Top))
        setItem(DressType::Top, defaultTop);
    return false;
}

// True for a dress of the player's choice, or for a top and a bottom that are both not the
// defaults. One default half is enough to make it false.
bool ClothesSet::checkIsDressClothes() const
{
    const auto wears = [this](DressType slot, int defaultItem) {
        return getItem(slot) > 0 && getItem(slot) != defaultItem;
    };
    return wears(DressType::Dress, defaultDress) ||
           (wears(DressType::Top, defaultTop) && wears(DressType::Bottom, defaultBottom));
}

// Turns a look of 0 into 1. modelChangeId isn't among them and may stay 0.
void ClothesSet::checkNudity()
{
    for (int* look : {&skin, &makeupType, &hairType, &dressType}) {
        if (*look == 0) *look = 1;
    }
}

std::string ClothesSet::print() const
{
    std::string text;
    const auto add = [&text](std::string_view key, int value) {
        text.append(key).append(":").append(std::to_string(value)).append(";");
    };
    add("skin", skin);
    add("makeup_type", makeupType);
    add("hair_type", hairType);
    add("dress_type", dressType);
    add("modelchangeid", modelChangeId);
    for (const auto& [slot, itemId] : clothesMap_) add(std::to_string(static_cast<int>(slot)), itemId);
    return text;
}

void ClothesSet::printToValueMap(engine::ValueMap& map) const
{
    map.insert({{"skin", skin},
                {"hair_type", hairType},
                {"makeup_type", makeupType},
                {"dress_type", dressType},
                {"modelchangeid", modelChangeId}});
    for (const auto& [slot, itemId] : clothesMap_) {
        const std::string number = std::to_string(static_cast<int>(slot));
        const std::string name = TextHelper::translateEntryById(number, false);
        // A slot without a translated name goes under its number. If two slots had the same name,
        // emplace would keep the first.
        map.emplace(name.empty() ? number : engine::escapeJson(name), itemId);
    }
}

bool ClothesSet::operator==(const ClothesSet& other) const
{
    // Outfits that differ only in makeup, hair or dress type, modelChangeId or the order of
    // itemIds_ count as equal.
    return skin == other.skin && clothesMap_ == other.clothesMap_;
}
