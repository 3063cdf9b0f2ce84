/*
 * Builds the menu from its layout, fits it to the screen and finds the nodes that touches and
 * guides ask about. init loads the layout first, since the later steps look up nodes in it, then
 * prepares the templates for list entries, wires the buttons and at last shows the main panel. The
 * templates come from the room's own layout, so the room must have loaded that before it creates
 * the menu.
 */
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"

#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/ClothesFilterDialog.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollSelectModelLayer.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "engine/core/Lookup.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>
#include <functional>

namespace {

template <class Entry>
Ref<RoomScrollItem> entryTemplate(QzLayer* view)
{
    return engine::create<Entry>(view);
}

} // namespace

// Defined here, where the classes that the header merely declares are complete.
RoomMenuLayer::RoomMenuLayer() = default;
RoomMenuLayer::~RoomMenuLayer() = default;

RoomMenuLayer* RoomMenuLayer::create(RoomBase* room) { return engine::create<RoomMenuLayer>(room); }

bool RoomMenuLayer::init(RoomBase* room)
{
    m_pRoom = room;
    if (!QzLayer::init() || !initLayout()) return false;
    initTemplates();
    initCategoryButtons();
    initSideMenu();
    initSortLayer();
    initFilterButton();
    showLayoutTexts();
    QzBase* back = onTap("back_block", [this] {
        playButtonEffect();
        stepBack();
    });
    PBase::enlargeButtonTouchRect(back, 1.3f, 1.3f);
    // Set without a slide, so the panel is there at once. setPanel also calls the room's
    // onChangeScrollType, so the room gets that call while the menu is still in init.
    setPanel(need<QzLayer>("choose_main"), RoomMenuStatus::Main, RoomScrollType::None, {.back = false});
    return true;
}

bool RoomMenuLayer::initLayout()
{
    m_pLayerJson = QzLayerJson::create("game/json/UI/System/dressup/UI_Dressup.json");
    if (!m_pLayerJson) return false;
    addChild(m_pLayerJson);
    setContentSize(m_pLayerJson->contentSize());
    // setPanel hides just the panel it replaces, so the three panels have to start out hidden.
    for (const char* hidden : {"choose_main", "choose_acces", "choose_memory", "new", "empty"})
        need<Node>(hidden)->setVisible(false);
    return true;
}

// Called from init and not from the constructor, so an override in a derived menu takes effect.
RoomScrollItem* RoomMenuLayer::createClothesEntry(QzLayer* view) const
{
    return engine::create<RoomDressScrollItem>(view);
}

void RoomMenuLayer::initTemplates()
{
    QzLayerJson* layout = m_pRoom->getRoomLayout();
    QzLayer* clothes = layout->getSubLayer("scroll_item_layer");
    QzLayer* backgrounds = layout->getSubLayer("bg_item_layer");
    m_pDressItemTemplate = createClothesEntry(clothes);
    m_pOutfitItemTemplate = entryTemplate<RoomScrollItem>(clothes);
    m_pSkinItemTemplate = entryTemplate<RoomSkinScrollItem>(clothes);
    m_pBgItemTemplate = entryTemplate<RoomBgScrollItem>(backgrounds);
    QzLayer* models = layout->getSubLayer("switch_suit_layer");
    m_pSelectModelLayer = engine::create<RoomScrollSelectModelLayer>(models);
    // Without this layer showSelectionModelLayer returns false and no question is asked.
    if (m_pSelectModelLayer)
        m_pSelectModelLayer->setSelectBtnEvent(
            std::bind_front(&RoomBase::onOutfitSelectDefaultModelBtnClicked, m_pRoom),
            std::bind_front(&RoomBase::onOutfitSelectSpecialModelBtnClicked, m_pRoom));
    for (QzLayer* layer : {clothes, backgrounds, models})
        if (layer) layer->setVisible(false);
}

void RoomMenuLayer::adaptOnResolution(float moreAbove, float moreBelow)
{
    // The largest margin ends above the frame, but not above the filter's button.
    constexpr float AboveFilter = 50;
    Node* filter = need<Node>("filter_layer");
    // Done before moreAbove is cut off at 0. With moreAbove at -80 the filter moves by -30, with
    // -30 it stays; a positive value moves it in the last loop.
    filter->setY(filter->y() + std::min(0.f, moreAbove + AboveFilter));
    moreAbove = std::max(0.f, moreAbove);
    const float more = moreAbove + moreBelow;
    for (const char* name : {"dressup_frame", "scroll_layer"}) {
        auto* area = need<Node>(name);
        area->setContentSize({area->contentSize().width, area->contentSize().height + more});
        // Growth spreads around the anchor, so the position has to make up for it. With 40 more
        // above, 60 more below and an anchor at 0.5, the height grows by 100 and y drops by 10:
        // the lower edge goes down 60 and the upper one up 40. Where the anchor is ignored, y
        // drops by the full 60.
        const float below = moreBelow - more * (area->ignoresAnchor() ? 0 : area->anchor().y);
        area->setY(area->y() - below);
    }
    for (const char* name : {"back_block", "sort_layer", "search_scroll_layer", "filter_layer"})
        need<Node>(name)->setY(need<Node>(name)->y() + moreAbove);
}

bool RoomMenuLayer::isTouchInEnableRect(const Touch& touch)
{
    const auto isTouched = [&](const char* name) {
        auto* node = need<QzSprite>(name);
        // Hidden buttons don't count, so a touch where an unopened function would stand isn't the
        // menu's.
        return node->isVisible() && node->containsTouchLocation(touch);
    };
    return std::ranges::any_of(std::array{"dressup_frame", "skin_button", "bg_button", "memory_button", "outfit_button",
                                          "favorite_button", "posture_button", "clear_button", "prev_button",
                                          "next_button"},
                               isTouched);
}

QzBase* RoomMenuLayer::getMenuBtn(const std::string& category) const
{
    const CategoryButton* button = lookUp(m_categories, category);
    return button ? button->icon() : nullptr;
}

QzBase* RoomMenuLayer::getMenuItem(int itemId)
{
    // Compared with an index: entry 3 is left where it is, entry 4 is scrolled to before it is
    // returned.
    constexpr int SeenWithoutScrolling = 3;
    RoomScrollItem* entry = m_pScroll ? m_pScroll->getRoomItemByItemId(itemId) : nullptr;
    if (entry && entry->itemIndex() > SeenWithoutScrolling) m_pScroll->scrollToItemById(itemId);
    return entry;
}
