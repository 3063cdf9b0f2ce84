/*
 * Collects the items for each kind of list, builds the list with its template, order and touch
 * handlers, and keeps it up to date. A request goes through showList, which waits for the menu to
 * be outside, then takes items from itemsOf, hands them to addList and makes the result the panel
 * with setPanel. Categories of several slots get their slot buttons first and a list once a slot
 * is opened. m_pScroll is the one present list, null when there is none, and addList replaces it.
 * After purchases the list is either built anew or just unlocked in place.
 */
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollSelectModelLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"

#include <algorithm>
#include <functional>

// The lists of clothes, skins, backgrounds and outfits.
namespace {

constexpr float SpaceBefore = 6, SpaceAfter = 20;
constexpr int ListZOrder = 1000;
constexpr int NoFavorites = 810009, NoOutfits = 810010, NothingFiltered = 2336;

template <class Items>
std::vector<ItemBase*> asItems(const Items& items)
{
    return {items.begin(), items.end()};
}

// Relies on the order of the enum: the kinds from Hair to Special must stay together, with no
// other list among them.
bool isCategory(RoomScrollType kind) { return kind >= RoomScrollType::Hair && kind <= RoomScrollType::Special; }

} // namespace

std::vector<ItemBase*> RoomMenuLayer::itemsOf(RoomScrollType kind) const
{
    using enum RoomScrollType;
    ItemDataManager* items = ItemDataManager::getInstance();
    // Works on its own copy, so erasing leaves the caller's dresses alone. Favorites and special
    // models pass through it; the lists of single categories hand the level to the manager
    // instead.
    const auto allowed = [this](ItemDataManager::Dresses dresses) {
        std::erase_if(dresses, [this](const DressItem* dress) { return !isAllowed(*dress); });
        return asItems(dresses);
    };
    switch (kind) {
    case Backgrounds: {
        // Owned ones first.
        std::vector<RoomBgItem*> backgrounds = items->getRoomBgVec();
        // False sorts before true, and the minus puts a higher arrange first. Owned backgrounds
        // with arrange 3 and 7 and an unowned one with 9 come out as 7, 3, 9. Equal ones keep
        // their order.
        std::ranges::stable_sort(backgrounds, {}, [](const RoomBgItem* background) {
            return std::pair(background->count <= 0, -background->arrange);
        });
        return asItems(backgrounds);
    }
    case Skins:
        return asItems(items->getSkinItemBases());
    case Outfits:
        return outfits();
    case Favorites:
        return allowed(items->getDressByFavoritesAndFilter(m_filterMap, false));
    case SpecialModels:
        return allowed(items->getDressBySpecialModelAndFilter(m_filterMap, true));
    default:
        return asItems(items->getDressByRoomScrollTypeAndFilter(kind, m_filterMap, true, levelId()));
    }
}

// The player's own, then complete ones of the album, then dyed ones.
std::vector<ItemBase*> RoomMenuLayer::outfits() const
{
    ItemDataManager* items = ItemDataManager::getInstance();
    std::vector<ItemBase*> result;
    // The list gets pointers to the outfits inside the map, not copies, so they must stay there
    // while the list is shown. Boxes without items are left out.
    for (auto& [box, outfit] : items->customOutfitMap)
        if (!outfit.itemIds.empty()) result.push_back(&outfit);
    std::vector<OutfitBase*> complete = items->getAllActivatedOutfit();
    // The highest page comes first; outfits of one page keep the manager's order.
    std::ranges::stable_sort(complete, std::greater{}, &OutfitBase::pageId);
    std::ranges::copy(complete, std::back_inserter(result));
    std::ranges::copy(items->getAllActivatedDyeingOutfit(), std::back_inserter(result));
    return result;
}

const RoomScrollItem* RoomMenuLayer::templateOf(RoomScrollType kind) const
{
    if (kind == RoomScrollType::Backgrounds) return m_pBgItemTemplate;
    if (kind == RoomScrollType::Skins) return m_pSkinItemTemplate;
    return kind == RoomScrollType::Outfits ? m_pOutfitItemTemplate : m_pDressItemTemplate;
}

// Skins, backgrounds, outfits and the pieces of an outfit keep the order they are given in and
// show no sort menu.
bool RoomMenuLayer::isSortable(RoomScrollType kind)
{
    return isCategory(kind) || kind == RoomScrollType::Search || kind == RoomScrollType::Favorites ||
           kind == RoomScrollType::SpecialModels;
}

ItemSortMethod RoomMenuLayer::sortMethodFor(RoomScrollType kind)
{
    if (!isSortable(kind)) return ItemSortMethod::AsGiven;
    int method = static_cast<int>(ItemSortMethod::ByStar);
    DataManager::getInstance()->getItemSortMethod(method);
    // Whatever else is stored counts as ByStar, so an unexpected value can't lead to an order that
    // the player isn't offered.
    return method == static_cast<int>(ItemSortMethod::Latest) ? ItemSortMethod::Latest : ItemSortMethod::ByStar;
}

void RoomMenuLayer::showEmptyListText(RoomScrollType kind)
{
    std::string text = TextHelper::translateEntryByParamName("partempty");
    if (kind == RoomScrollType::Favorites) text = TextHelper::translateEntryById(NoFavorites);
    if (kind == RoomScrollType::Outfits) text = TextHelper::translateEntryById(NoOutfits);
    // Comes last so that it wins: with a filter open, empty favorites speak of the filter and not
    // of missing favorites. Outfits aren't sortable and keep their own text.
    if (isOpenClothesFilter() && isSortable(kind) && kind != RoomScrollType::Search)
        text = TextHelper::translateEntryById(NothingFiltered);
    Label* label = UILabelHelper::reloadWrappedLabel(need<QzLayer>("empty_list_label"), text);
    label->setHAlign(HAlign::Center);
    label->setVisible(true);
}

// The caller still has to make the list the panel: removeList clears m_pCurPanel if the old list
// was the panel, and nothing here sets it again. Under slot buttons the panel remains the layer
// with the buttons.
RoomScrollLayer* RoomMenuLayer::addList(RoomScrollType kind, std::vector<ItemBase*> items, ItemSortMethod order)
{
    removeList();
    auto* area = need<QzLayer>("scroll_layer");
    m_pScroll = RoomScrollLayer::create(kind);
    m_pScroll->setViewData(std::move(items), templateOf(kind), {{}, area->contentSize()}, order);
    area->addChild(m_pScroll, ListZOrder); // which shows the first page, without the space before it
    m_pScroll->setSpaces(SpaceBefore, SpaceAfter);
    m_pScroll->setItemsStatusByClothes(m_pRoom->getRoomModel()->outfit());
    // A background isn't part of the clothes that were marked just before, so its mark comes from
    // the room.
    if (kind == RoomScrollType::Backgrounds) m_pScroll->setSelectStatusById(m_pRoom->roomBackground(), true);

    RoomBase* room = m_pRoom;
    // The room decides whether the end of a touch was a click, and the handler runs just then.
    // Both lambdas hold the room and the handler by value, as they outlive this function.
    const auto clicked = [room](void (RoomBase::*handler)(RoomScrollItem*)) {
        return [room, handler](RoomScrollItem* entry, QzTouchEvent& event) {
            if (room->isEntryClicked(entry, event)) (room->*handler)(entry);
        };
    };
    RoomScrollLayer::ItemEvents events{.began = std::bind_front(&RoomBase::onDressEntryTouchAble, room),
                                       .moved = std::bind_front(&RoomBase::onDressEntryTouchMoved, room),
                                       .ended = std::bind_front(&RoomBase::onDressEntryTouchEnded, room)};
    // These three kinds replace the end of a touch alone; its beginning and its moves go to the
    // same handlers as for clothes.
    if (kind == RoomScrollType::Skins) events.ended = clicked(&RoomBase::onSkinEntryClicked);
    if (kind == RoomScrollType::Backgrounds) events.ended = clicked(&RoomBase::onBgEntryClicked);
    if (kind == RoomScrollType::Outfits) events.ended = clicked(&RoomBase::onOutfitEntryClicked);
    m_pScroll->setItemTouchEvents(std::move(events));
    // Checked while the list is made, so a list that is already there doesn't react to favorites
    // being opened later.
    if (isOpenFunction(RoomMenuStatus::Favorites))
        m_pScroll->setItemFavoriteClickEvent(std::bind_front(&RoomBase::onDressEntryFavoriteClickEvent, room));
    if (kind == RoomScrollType::SpecialModels)
        for (RoomScrollItem* entry : m_pScroll->entries()) entry->setShowCategory(true);
    if (m_pScroll->entries().empty()) showEmptyListText(kind);
    onListFilled(m_pScroll);
    refreshPriceLayerByByClothes(m_pScroll);
    return m_pScroll;
}

void RoomMenuLayer::removeList()
{
    if (!m_pScroll) return;
    // Before the list goes, so that the room doesn't keep hold of an entry that leaves with it.
    m_pRoom->releaseEntry();
    // Otherwise setPanel would try to hide a list that is gone.
    if (m_pCurPanel == m_pScroll) m_pCurPanel = nullptr;
    m_pScroll->removeFromParent();
    m_pScroll = nullptr;
    LayoutPart(screenLayout()).show("empty_list_label", false);
}

void RoomMenuLayer::showList(RoomScrollType kind, int itemId)
{
    // Asking for the kind that is already shown changes nothing and doesn't scroll either;
    // refreshList is the way to build it anew.
    if (kind == RoomScrollType::None || kind == m_curScrollType) return;
    slide([this, kind, itemId] {
        removeList();
        removeSubCategoryMenu();
        lookInto(kind);
        // The item's slot is found from its id: the division drops the last four digits, so 123456
        // gives type 12. Without an item the slots stay folded and there is no list yet, hence the
        // check before scrolling.
        if (isCategory(kind) && getDressTypesByScrollType(kind).size() > 1) {
            initSubCategoryLayer(kind);
            setPanel(m_pSubCategoryLayer, RoomMenuStatus::List, kind, {.sort = true});
            if (itemId != 0) showSubRoomScrollByDressType(ItemTypeToDressType(itemId / 10000));
        } else {
            addList(kind, itemsOf(kind), sortMethodFor(kind));
            setPanel(m_pScroll, RoomMenuStatus::List, kind, {.sort = isSortable(kind)});
        }
        if (m_pScroll) m_pScroll->scrollToItemById(itemId);
    });
}

void RoomMenuLayer::showDefaultItemMenu(int itemId)
{
    const DressItem* dress = ItemDataManager::getInstance()->getDressById(itemId);
    if (dress) showList(dress->roomScrollType, itemId);
}

void RoomMenuLayer::showOutfitDetailsScroll(int outfitId, bool specialModel)
{
    slide([this, outfitId, specialModel] {
        ItemDataManager* catalogue = ItemDataManager::getInstance();
        const ItemBase* outfit = catalogue->getOutfitById(outfitId);
        if (!outfit) outfit = catalogue->getDyeingOutfitById(outfitId);
        std::vector<ItemBase*> pieces;
        // A special model lists just the pieces that are owned, an outfit also those that aren't.
        // Of three known pieces with counts 1, 1 and 0, the model shows two and the outfit three.
        // Ids that aren't clothes are skipped.
        for (const int itemId :
             specialModel ? OutfitConfigHelper::getOutfitSpecailModelClothes(outfitId) : outfitPieces(outfit))
            if (DressItem* dress = catalogue->getDressById(itemId); dress && (dress->count > 0 || !specialModel))
                pieces.push_back(dress);
        addList(RoomScrollType::OutfitDetails, std::move(pieces), ItemSortMethod::AsGiven);
        setPanel(m_pScroll, RoomMenuStatus::List, RoomScrollType::OutfitDetails, {});
    });
}

bool RoomMenuLayer::showSelectionModelLayer(RoomScrollItem* entry)
{
    if (!m_pSelectModelLayer || !RoomScrollSelectModelLayer::hasSpecialModel(entry)) return false;
    m_pSelectModelLayer->setRoomScrollItemItem(entry);
    return true;
}

// The member's reference keeps the layer for the next question.
void RoomMenuLayer::hideSelectionModelLayer() { m_pSelectModelLayer->removeFromParent(); }

void RoomMenuLayer::refreshList()
{
    refreshCategories();
    refreshSlots();
    // Neither list can be made again from its kind, since the requirement or the outfit's id isn't
    // kept here. They are unlocked in place, as is a list during a slide, whose pending change may
    // replace it anyway.
    const bool answersQuestion =
        m_curScrollType == RoomScrollType::Search || m_curScrollType == RoomScrollType::OutfitDetails;
    if (!m_pScroll) return;
    if (m_isSliding || answersQuestion) return unlockOwned();
    // Read before the old list goes, and given to the new one, so the player stays where she had
    // scrolled to.
    const float place = m_pScroll->y();
    if (m_openSlot >= 0) {
        // Copied before closing, so that reopening doesn't depend on what closing does to the open
        // slot.
        const DressType slot = m_slots[static_cast<std::size_t>(m_openSlot)].type;
        closeCurSelectedSubRoomScroll();
        showSubRoomScrollByDressType(slot);
        if (!m_pScroll) return;
    } else {
        addList(m_curScrollType, itemsOf(m_curScrollType), sortMethodFor(m_curScrollType));
        // Set directly and not through setPanel: the head stays as it is, and the room isn't told
        // of a change of list.
        m_pCurPanel = m_pScroll;
    }
    m_pScroll->setY(place);
    m_pScroll->updateScrollPosition(0, 0);
}

void RoomMenuLayer::showBought(const std::vector<int>& itemIds)
{
    const auto isListed = [this](int itemId) { return m_pScroll->getRoomItemByItemId(itemId); };
    // The check for null has to come first because isListed uses the list. One item that isn't
    // listed is enough for a full refresh; no items at all count as listed.
    if (!m_pScroll || !std::ranges::all_of(itemIds, isListed)) return refreshList();
    refreshCategories();
    refreshSlots();
    unlockOwned();
}

// Needs a list. It takes locks away and never sets one, so entries that aren't owned stay as they
// were.
void RoomMenuLayer::unlockOwned()
{
    for (RoomScrollItem* entry : m_pScroll->entries()) {
        if (entry->getItemBase()->count < 1) continue;
        entry->setLockStatus(false);
        entry->setNeedBuy(false);
    }
    refreshPriceLayerByByClothes(m_pScroll);
}

void RoomMenuLayer::setScrollSelectedByClothesSet(const ClothesSet& outfit)
{
    if (!m_pScroll) return;
    // The marks have to be set before the prices are refreshed, as that step reads from them what
    // is worn.
    m_pScroll->setItemsStatusByClothes(outfit);
    refreshPriceLayerByByClothes(m_pScroll);
}

void RoomMenuLayer::refreshScrollFavorites(int itemId)
{
    // Updates the entry's sign alone. A piece that is no longer a favorite stays in the list of
    // favorites until that is made anew.
    if (RoomScrollItem* entry = m_pScroll ? m_pScroll->getRoomItemByItemId(itemId) : nullptr)
        entry->refreshFavoriteStatus();
}
