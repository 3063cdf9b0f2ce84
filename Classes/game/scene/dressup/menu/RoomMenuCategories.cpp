/*
 * Keeps the buttons of the drawers in step with the items that pass the current filter. drawers()
 * sums up the items by dress type, and refreshCategories translates each button's name into its
 * dress types and sets content and lock from the sums. The rule for locking is stored, so that
 * later refreshes apply it again.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/util/items/ItemDataManager.h"

#include <algorithm>
#include <array>

// The drawers of the wardrobe: what is in them, what is new, what the level leaves shut.
namespace {

constexpr std::array mainNames = {"hair",  "dress", "top", "bottom", "coat",
                                  "socks", "shoes", "bag", "makeup", "access"};
constexpr std::array accessoryNames = {"head", "ear", "neck", "waist", "wrist", "hand", "special"};

// One button may stand for several dress types: access for all accessories, another name for the
// types that share its list.
std::vector<DressType> slotsOf(const std::string& name)
{
    if (name == "access") return getAccessaryTypes();
    return getDressTypesByScrollType(DressTypeToRoomScrollType(StringTypeToDressType(name)));
}

} // namespace

void RoomMenuLayer::initCategoryButtons()
{
    const auto add = [this](const std::string& name) {
        auto* icon = need<QzSprite>(name + "_icon");
        // All buttons copy their marks from the same two nodes, new and empty.
        m_categories[name] =
            CategoryButton(need<QzLayer>(name + "_button_layer"), icon, need<QzSprite>("new"), need<QzSprite>("empty"));
        PBase::setDressUpButtonTouchEvents(icon, [this, name](Node*, QzTouchEvent&) { pressCategory(name); });
    };
    std::ranges::for_each(mainNames, add);
    std::ranges::for_each(accessoryNames, add);
}

std::map<DressType, RoomMenuLayer::Drawer> RoomMenuLayer::drawers() const
{
    std::map<DressType, Drawer> result;
    // One query over all drawers, split up by type afterwards. Types of which nothing passes the
    // filter are missing from the result.
    for (const DressItem* item : ItemDataManager::getInstance()->getDressByRoomScrollTypeAndFilter(
             RoomScrollType::None, m_filterMap, true, levelId())) {
        Drawer& drawer = result[ItemTypeToDressType(item->type)];
        drawer.hasItems = true;
        drawer.hasNewItems |= item->isNewItem;
    }
    return result;
}

void RoomMenuLayer::refreshCategories()
{
    std::map<DressType, Drawer> contents = drawers();
    for (auto& [name, button] : m_categories) {
        // A drawer with several types is full, or new, as soon as one of them is, and gets locked
        // only if none may be worn. Of two types with one allowed, it stays open.
        const std::vector<DressType> slots = slotsOf(name);
        // The menu of accessories can always be opened.
        button.setContent(name == "access" || std::ranges::any_of(slots, [&](auto s) { return contents[s].hasItems; }),
                          std::ranges::any_of(slots, [&](auto s) { return contents[s].hasNewItems; }));
        // One that was empty so far may be full now.
        if (m_mayBeWorn) button.setLocked(std::ranges::none_of(slots, m_mayBeWorn));
    }
}

void RoomMenuLayer::lookInto(RoomScrollType drawer)
{
    // Only the mark goes. The items stay as they are, so refreshCategories can set it again while
    // one still counts as new.
    for (auto& [name, button] : m_categories)
        if (DressTypeToRoomScrollType(StringTypeToDressType(name)) == drawer) button.setNewMark(false);
}

void RoomMenuLayer::refreshAccessMark()
{
    // Depends on the marks of the accessory buttons, so it has to run after those have changed. It
    // also needs initCategoryButtons first, because looking up an unknown name would add a button
    // without nodes.
    m_categories["access"].setNewMark(
        std::ranges::any_of(accessoryNames, [this](const char* name) { return m_categories[name].hasNewMark(); }));
}

void RoomMenuLayer::lockCategories(std::function<bool(DressType)> mayBeWorn)
{
    m_mayBeWorn = std::move(mayBeWorn);
    refreshCategories();
}
