/*
 * Lists the clothes that fit one requirement in a panel that slides in from the right, built from
 * pieces of the dressing room's layout. The owner calls initItemScroll to fill and sort the list,
 * then showSearchMenu; hiding ends with onHidden, once the panel is out of view. Pieces are sorted
 * by how they can be obtained, with owned ones first. Taps on entries go out through onItemClick,
 * while selection marks are set from outside through dressClothes and unDressClothes.
 */
#include "events/contests/entering/DressSearchResultMenu.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/dressup/LookPiecesList.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Shops.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "events/contests/ContestPieces.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr float SlideTime = 0.2f;
constexpr std::size_t TitleLength = 8;

// The order of these names is the order of the list, since the enum values are compared when
// sorting. Moving a name moves its whole group.
enum class Way { Owned, Boutique, OwnRecipe, AffordableRecipe, CrownShop, Level, Other };

// The way, and the level that opens it.
std::pair<Way, int> wayTo(const DressItem& item, int crowns)
{
    // The first way that fits wins. A piece she owns counts as owned even if the boutique sells it
    // too.
    if (item.count > 0) return {Way::Owned, 0};
    if (item.accessMap.contains(ItemBaseAccess::DressShop)) {
        // Without an offer in the table the level is 0, which puts the piece at the front of the
        // boutique group.
        const auto* offer = FashionshopTemplate::find(item.id);
        return {Way::Boutique, offer ? offer->levellimit : 0};
    }
    if (item.recipeItem && item.recipeItem->count > 0) return {Way::OwnRecipe, 0};
    if (item.accessMap.contains(ItemBaseAccess::CrownShop)) {
        const auto* offer = item.recipeItem ? TokenshopTemplate::find(item.recipeItem->id) : nullptr;
        // Crowns equal to the price are enough. At a price of 50, 50 crowns give the affordable
        // group with the offer's level; 49, or no offer at all, give the crown shop group with
        // level 0.
        if (offer && crowns >= offer->price) return {Way::AffordableRecipe, offer->levellimit};
        return {Way::CrownShop, 0};
    }
    return {item.accessMap.contains(ItemBaseAccess::LevelReward1) ? Way::Level : Way::Other, 0};
}

void grow(Node* node, float by) { node->setContentSize({node->contentSize().width, node->contentSize().height + by}); }

} // namespace

DressSearchResultMenu::DressSearchResultMenu() = default;
DressSearchResultMenu::~DressSearchResultMenu() = default;

bool DressSearchResultMenu::init(PBase* scene)
{
    QzLayerJson* room = QzLayerJson::create("game/json/UI/System/dressup/UI_Dressup_002.json");
    frame_ = room ? room->getSubSprite("menu_frame") : nullptr;
    if (!frame_ || !QzLayer::init()) return false;
    scene_ = scene;
    entryTemplate_ = create<ContestDressScrollItem>(room->getSubLayer("scroll_item_layer"));

    // The origin is the middle of its right edge.
    const float more = roomBeyondDesign().height - scene->marginTop() - scene->marginBottom();
    Node *title = frame_->findByName("menu_title_label"), *area = frame_->findByName("menu_scroll_rect");
    // The frame is taken out of the borrowed layout and becomes a child of this menu, so the rest
    // of the dressing room isn't shown.
    frame_->moveTo(this);
    // Centres the frame between the margins. With 200 extra height, 80 margin at the top and 40 at
    // the bottom, it grows by 80 and sits 20 below the middle.
    frame_->setPosition(0, (scene->marginBottom() - scene->marginTop()) / 2);
    frame_->setVisible(true);
    frame_->noClickMoveEffect();
    // Does nothing on purpose: a tap on the frame belongs to the frame, not to the layer behind it
    // that closes the menu.
    frame_->setOnClick([](Node*, QzTouchEvent&) {});
    grow(frame_, more);
    grow(area, more);
    title->setY(title->y() + more);

    list_ = RoomScrollLayer::create(RoomScrollType::Search);
    list_->setItemTouchEvents({.ended = [this](RoomScrollItem* entry, QzTouchEvent& event) {
        // A touch that ends a drag isn't a click, so scrolling the list doesn't open an item.
        if (event.isClick() && onItemClick) onItemClick(entry->itemId());
    }});
    area->addChild(list_);
    list_->keepMarksTrue();

    const Size window = View::get().windowSize();
    auto* beside = create<QzLayer>();
    beside->setContentSize(window);
    beside->setPosition(-window.width, -window.height / 2);
    onAreaTap(beside, [this] {
        Screen::playButtonEffect();
        hideSearchMenu();
    });
    addChild(beside, frame_->zOrder() - 1);
    // Waits one frame width beyond the right edge of the visible part. With a window of 1000, 900
    // of it visible and a frame of 220, x is 950 + 220 = 1170, and showing slides it to 950.
    setPosition((window.width + View::get().visibleSize().width) / 2 + frame_->contentSize().width, window.height / 2);
    setVisible(false);
    return true;
}

// --- the list ---

std::vector<ItemBase*> DressSearchResultMenu::sortData(const std::vector<DressItem*>& items)
{
    const int crowns = owned(ItemId::Crowns);
    // Compared from left to right: way, then level, then item id. A boutique piece for level 5
    // thus comes before one for level 9, and pieces equal in both follow their ids.
    std::vector<std::tuple<std::pair<Way, int>, int, ItemBase*>> keyed;
    for (DressItem* item : items) keyed.emplace_back(wayTo(*item, crowns), item->id, item);
    std::ranges::sort(keyed);
    std::vector<ItemBase*> sorted;
    for (const auto& [way, id, item] : keyed) sorted.push_back(item);
    return sorted;
}

void DressSearchResultMenu::initItemScroll(const DressLimitStruct& requirement)
{
    LayoutPart(frame_).write("menu_title_label", TextHelper::subLongString(requirement.text, TitleLength));
    // AsGiven keeps the order from sortData; another sort method would undo the grouping.
    list_->setViewData(sortData(ItemDataManager::getInstance()->getDressByDressLimit(requirement)), entryTemplate_,
                       {{}, list_->parent()->contentSize()}, ItemSortMethod::AsGiven);
    list_->setSpaces(0, 0);
    list_->setItemFavoriteClickEvent(
        [this](RoomScrollItem* entry, QzTouchEvent&) { LookPiecesList::onFavoriteClick(scene_, entry); });
    const ContestData& contests = GameManager::getInstance()->contestData;
    // Set after setViewData, because the marks belong to the entries it has just provided. The
    // cast relies on these being of the same class as entryTemplate_.
    for (RoomScrollItem* entry : list_->entries())
        static_cast<ContestDressScrollItem*>(entry)->setUnworn(
            !contests.dressIsUsedInContest(entry->itemId(), requirement.taskId), false);
}

void DressSearchResultMenu::setScrollToItemByItemId(int itemId)
{
    // Aims two places before the piece, so index 5 scrolls to the position of 3. An id that isn't
    // in the list leaves the scroll where it is.
    if (const RoomScrollItem* entry = list_->getRoomItemByItemId(itemId))
        list_->setY(list_->getItemScrollPosition(entry->itemIndex() - 2));
}

void DressSearchResultMenu::dressClothes(int itemId)
{
    const auto slotOf = [](int id) { return ItemTypeToDressType(id / 10000); };
    const auto isHalf = [&](int id) { return slotOf(id) == DressType::Top || slotOf(id) == DressType::Bottom; };
    const auto replaces = [&](int dress, int half) { return slotOf(dress) == DressType::Dress && isHalf(half); };
    // A dress and separate halves exclude each other. Choosing a dress clears a selected top and
    // bottom; choosing a top clears a selected dress but leaves the bottom alone.
    for (RoomScrollItem* entry : list_->entries())
        if (entry->getSelectStatus() && (replaces(itemId, entry->itemId()) || replaces(entry->itemId(), itemId)))
            list_->setSelectStatus(entry, false);
    list_->setSelectStatusById(itemId, true);
}

void DressSearchResultMenu::unDressClothes(int itemId)
{
    list_->setSelectStatusById(itemId, false);
    // Hair and makeup fall back to their defaults: taking off a piece of either type selects the
    // default one, if the list has it. Other types are simply deselected.
    for (const int own : {ClothesSet::defaultHair, ClothesSet::defaultMakeup})
        if (own / 10000 == itemId / 10000) list_->setSelectStatusById(own, true);
}

// --- coming and going ---

void DressSearchResultMenu::showSearchMenu()
{
    setVisible(true);
    // The target is counted from the present x, as it is in hideSearchMenu, so the two have to
    // alternate. Showing twice in a row would carry the panel a frame width too far.
    slideTo(x() - frame_->contentSize().width, [] {});
}

void DressSearchResultMenu::hideSearchMenu()
{
    slideTo(x() + frame_->contentSize().width, [this] {
        // Hidden after the slide rather than before, or the panel would vanish at once. The owner
        // is told last, when it is already invisible.
        setVisible(false);
        if (onHidden) onHidden();
    });
}

void DressSearchResultMenu::slideTo(float x, std::function<void()> then)
{
    scene_->showCoverLayer(false);
    // The cover stays up for the slide and is taken off before `then` runs, so onHidden finds the
    // scene uncovered.
    runAction(act::sequence({act::moveTo(SlideTime, {x, y()}), act::call([this] { scene_->hideCoverLayer(); }),
                             act::call(std::move(then))}));
}
