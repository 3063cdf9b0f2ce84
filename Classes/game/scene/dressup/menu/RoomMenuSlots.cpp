/*
 * Builds the slot buttons, opens and closes the list of one slot, and keeps both aligned while
 * they scroll. initSubCategoryLayer fills m_slots, openSlot adds a list with room reserved for the
 * buttons, and adjustSubCategoryMenuItemPos places the buttons from the list's scroll position.
 * m_openSlot is an index into m_slots, or -1 when none is open. A value from 0 on requires a
 * living m_pScroll, so removing the list and resetting the index belong together, with no
 * repositioning in between.
 */
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

// Categories of several slots: a column of buttons in which the list of one slot unfolds below its button. Buttons and
// entries move as one column; the open slot's button stays at the top, and its clothes end below it.
namespace {

constexpr int ButtonsZOrder = 10000; // above the list

} // namespace

void RoomMenuLayer::initSubCategoryLayer(RoomScrollType kind)
{
    auto* area = need<QzLayer>("scroll_layer");
    m_pSubCategoryLayer = engine::create<QzLayer>();
    m_pSubCategoryLayer->setContentSize(area->contentSize());
    m_pSubCategoryLayer->setClipArea({{}, area->contentSize()});
    area->addChild(m_pSubCategoryLayer, ButtonsZOrder);

    auto* original = need<QzLayer>("slot_button_layer");
    // Without an open slot nothing scrolls, so all of them have to fit.
    const float length = original->contentSize().height * static_cast<float>(getDressTypesByScrollType(kind).size());
    // Shrinks the buttons but never enlarges them. Ten slots of height 120 need 1200, so an area
    // of 900 gives a scale of 0.75.
    const float scale = std::min(1.f, area->contentSize().height / length);
    for (const DressType type : getDressTypesByScrollType(kind)) {
        auto* layer = dynamic_cast<QzLayer*>(original->clone(false, true)->nodeInstance());
        layer->setVisible(true);
        layer->useAnchor(0.5f, 0);
        layer->setX(area->contentSize().width / 2);
        layer->setScale(scale);
        m_pSubCategoryLayer->addChild(layer);
        auto* icon = dynamic_cast<QzSprite*>(layer->findByName("slot_icon"));
        if (!icon) continue;
        icon->loadSpriteTexture(getSpecCategoryItemIconByDressType(type));
        m_slots.push_back({type, CategoryButton(layer, icon, need<QzSprite>("new"), need<QzSprite>("empty"))});
        layer->setClickAble(true);
        layer->noClickMoveEffect();
        layer->setCustomizeTouchRect({{}, layer->contentSize()}, true);
        // The index is taken after push_back, so it is this slot's own place. It stays valid
        // because m_slots is only appended to here and later cleared as a whole.
        layer->setOnClick([this, index = m_slots.size() - 1](Node*, QzTouchEvent&) { subCategoryMenuClicked(index); });
    }
    refreshSlots();
    adjustSubCategoryMenuItemPos();
}

void RoomMenuLayer::refreshSlots()
{
    std::map<DressType, Drawer> contents = drawers();
    for (Slot& slot : m_slots) {
        const Drawer& drawer = contents[slot.type];
        // A slot opened before keeps its new mark off, even while its drawer still reports new
        // items.
        slot.button.setContent(drawer.hasItems, drawer.hasNewItems && !m_seenSlots.contains(slot.type));
        // Without an m_mayBeWorn callback the lock state is left alone.
        if (m_mayBeWorn) slot.button.setLocked(!m_mayBeWorn(slot.type));
    }
}

void RoomMenuLayer::subCategoryMenuClicked(std::size_t index)
{
    playButtonEffect();
    const CategoryButton::State state = m_slots[index].button.state();
    if (state != CategoryButton::HasItems)
        return m_pRoom->showTextTip(
            TextHelper::translateEntryByParamName(state == CategoryButton::Empty ? "partempty" : "partlimit"));
    // Remembered before closing, which resets m_openSlot to -1. Otherwise a tap on the open slot
    // would open it again at once.
    const bool wasOpen = static_cast<int>(index) == m_openSlot;
    closeCurSelectedSubRoomScroll();
    if (!wasOpen) openSlot(index);
}

// Opens a slot without a tap. One that is absent, or whose state is not HasItems, is passed over
// without the tip that subCategoryMenuClicked shows.
void RoomMenuLayer::showSubRoomScrollByDressType(DressType slot)
{
    const auto found = std::ranges::find(m_slots, slot, &Slot::type);
    if (found != m_slots.end() && found->button.state() == CategoryButton::HasItems)
        openSlot(static_cast<std::size_t>(found - m_slots.begin()));
}

void RoomMenuLayer::openSlot(std::size_t index)
{
    const DressType type = m_slots[index].type;
    std::vector<ItemBase*> items = itemsOf(m_curScrollType);
    // itemsOf delivers the whole category, so the clothes of the other slots are dropped here.
    std::erase_if(items, [type](const ItemBase* item) { return ItemTypeToDressType(item->type) != type; });
    addList(m_curScrollType, std::move(items), sortMethodFor(m_curScrollType));

    m_openSlot = static_cast<int>(index);
    m_seenSlots.insert(type);
    // m_seenSlots only takes effect at the next refreshSlots, so the mark is also removed
    // directly.
    m_slots[index].button.setNewMark(false);
    const float pitch = m_slots[index].button.layer()->boundingBox().height;
    // Reserves space in the list for the buttons. With five slots of height 100 and index 1, 200
    // is kept before the clothes for buttons 0 and 1, and 300 after them for the other three.
    m_pScroll->setSpaces(pitch * static_cast<float>(index + 1), pitch * static_cast<float>(m_slots.size() - index - 1));
    // A low button would leave them out of sight.
    const std::size_t shown = std::min<std::size_t>(2, m_pScroll->entries().size());
    // The target is the second entry, or the first if it is the only one. For an empty list shown
    // - 1 would wrap around, hence the test.
    if (shown > 0) m_pScroll->scrollToItemById(m_pScroll->entries()[shown - 1]->itemId());
    m_pScroll->setOnChangePositionEvent([this] { adjustSubCategoryMenuItemPos(); });
    // The callback waits for the list to move, so the first placement is made by hand.
    adjustSubCategoryMenuItemPos();
}

void RoomMenuLayer::adjustSubCategoryMenuItemPos()
{
    const float top = m_pSubCategoryLayer->contentSize().height;
    // Zero at the start of the list and without a list, where the first button touches the top.
    const float scrolled = m_pScroll ? m_pScroll->y() - m_pScroll->getMinPosition() : 0;
    float place = top + scrolled;
    for (std::size_t i = 0; i < m_slots.size(); ++i) {
        QzLayer* button = m_slots[i].button.layer();
        const bool isOpen = static_cast<int>(i) == m_openSlot;
        const float height = button->boundingBox().height;
        // Only the open button is held at the top; place itself is not clamped, so the buttons
        // after it move on with the clothes. With top 900, height 100, index 1 and 250 scrolled,
        // place is 1050, and the button gets y 800 instead of 950.
        button->setY((isOpen ? std::min(place, top) : place) - height);
        button->setVisible(button->y() < top && button->y() > -height);
        // Clothes lie below the open one. A drag that begins on another one moves the column.
        button->setTouchSwallowsTouches(isOpen || m_openSlot < 0);
        place -= height;
        if (!isOpen) continue;
        // Leaves a gap as long as the clothes, so the next button follows the last entry.
        place -= m_pScroll->entriesLength();
        // The clip ends at the open button's lower edge, so clothes scrolled further up do not
        // show behind it.
        m_pScroll->setClipArea({0, 0, m_pSubCategoryLayer->contentSize().width, button->y()}, true);
    }
}

void RoomMenuLayer::closeCurSelectedSubRoomScroll()
{
    removeList();
    // Has to be reset before the placement, which reads m_pScroll for an open slot.
    m_openSlot = -1;
    adjustSubCategoryMenuItemPos();
}

void RoomMenuLayer::removeSubCategoryMenu()
{
    if (!m_pSubCategoryLayer) return;
    // Cleared so that m_pCurPanel does not go on pointing to the removed layer.
    if (m_pCurPanel == m_pSubCategoryLayer) m_pCurPanel = nullptr;
    m_pSubCategoryLayer->removeFromParent();
    m_pSubCategoryLayer = nullptr;
    m_slots.clear();
    m_openSlot = -1;
}
