/*
 * Holds what a figure wears, one item to a slot, along with the numbers of her look, and turns it
 * into text and back. The items are kept twice: by slot in clothesMap_, and as a list of ids in
 * itemIds_ which also keeps the order in which they were put on. Both must change together, so
 * changes go through setItem, removeItem or setClothesMap.
 */
#include "Classes/game/util/ClothesSet.h"

#include "Classes/game/util/TextHelper.h"
#include "engine/Json.h"

#include <algorithm>
#include <cstdlib>

// Reads groups of key and number, with a look's name or a slot's number as the key. From
// "skin:2;3:30012;" skin becomes 2 and slot 3 gets item 30012. No text at all gives the default
// hair, dress and makeup.
ClothesSet::ClothesSet(const std::string& text)
{
    if (text.empty()) {
        setItem(DressType::Hair, defaultHair);
        setItem(DressType::Dress, defaultDress);
        setItem(DressType::Makeup, defaultMakeup);
        return;
    }

    const std::map<std::string, int*, std::less<>> looks{{"skin", &skin},
                                                         {"makeup_type", &makeupType},
                                                         {"hair_type", &hairType},
                                                         {"dress_type", &dressType},
                                                         {"modelchangeid", &modelChangeId}};
    for (std::size_t begin = 0; begin < text.size();) {
        // Without a further semicolon the group runs to the end of the text, so the last one needs
        // none.
        const std::size_t end = std::min(text.find(';', begin), text.size());
        const std::string group = text.substr(begin, end - begin);
        begin = end + 1;

        const std::size_t colon = group.find(':');
        // A group without a colon is skipped, such as the empty one between two semicolons.
        if (colon == std::string::npos) continue;
        const std::string key = group.substr(0, colon);
        const int value = std::atoi(group.c_str() + colon + 1);
        if (const auto look = looks.find(key); look != looks.end())
            *look->second = value;
        else
            setItem(static_cast<DressType>(std::atoi(key.c_str())), value);
    }
    checkNudity();
}

void ClothesSet::setClothesMap(std::map<DressType, int> clothes)
{
    clothesMap_ = std::move(clothes);
    itemIds_.clear();
    // The map has no order of dressing, so the list starts out in the order of the slots.
    for (const auto& [slot, itemId] : clothesMap_) itemIds_.push_back(itemId);
}

void ClothesSet::setItem(DressType slot, int itemId)
{
    if (slot == DressType::None) return;
    // Takes the old item out of the list too. Even the same item put on again moves to the end.
    removeItem(slot);
    clothesMap_[slot] = itemId;
    itemIds_.push_back(itemId);
}

void ClothesSet::removeItem(DressType slot)
{
    clothesMap_.erase(slot);
    // The list has no slots, so the slot is worked out from the id: 30012 / 10000 = 3. An item
    // must be put in the slot that its id gives, or it would stay in the list after leaving the
    // map.
    const auto inSlot = [slot](int itemId) { return static_cast<DressType>(itemId / 10000) == slot; };
    const auto item = std::ranges::find_if(itemIds_, inSlot);
    if (item != itemIds_.end()) itemIds_.erase(item);
}

int ClothesSet::getItem(DressType slot) const
{
    const auto item = clothesMap_.find(slot);
    // 0 stands for an empty slot.
    return item == clothesMap_.end() ? 0 : item->second;
}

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

bool ClothesSet::checkIsDressClothes() const
{
    const auto wears = [this](DressType slot, int defaultItem) {
        return getItem(slot) > 0 && getItem(slot) != defaultItem;
    };
    // A dress of her own is enough; otherwise both top and bottom must differ from the defaults.
    return wears(DressType::Dress, defaultDress) ||
           (wears(DressType::Top, defaultTop) && wears(DressType::Bottom, defaultBottom));
}

void ClothesSet::checkNudity()
{
    // These looks count from 1, so a 0 that was read becomes 1. modelChangeId may stay 0.
    for (int* look : {&skin, &makeupType, &hairType, &dressType}) {
        if (*look == 0) *look = 1;
    }
}

std::string ClothesSet::print() const
{
    // The same form that the constructor reads. Items come out by slot, so the order of dressing
    // is lost on the way.
    std::string text;
    const auto add = [&text](const std::string& key, int value) { text += key + ":" + std::to_string(value) + ";"; };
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
        // A slot without a translated name goes by its number. If two slots share a name, emplace
        // keeps the first.
        map.emplace(name.empty() ? number : engine::escapeJson(name), itemId);
    }
}

bool ClothesSet::operator==(const ClothesSet& other) const
{
    // The other looks and the order of dressing make no difference here.
    return skin == other.skin && clothesMap_ == other.clothesMap_;
}
