/*
 * Fills the editor's item list for the open tab and acts on what is tapped there. changeEditTab
 * sets tab_, from which createEditScrollLayer picks and sorts the items and hooks up their rows,
 * while refreshEditRows only renews the marks on rows that exist. The filter and the favourites
 * narrow the list by having it rebuilt. The slots at the side follow stage_.propIds() by position.
 * A background that she doesn't own is only previewed, and backgroundId_ keeps the former one
 * until she has bought it.
 */
#include "Classes/game/lookbook/editor/LookBookEdit.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/editor/LookbookFilterDialog.h"
#include "Classes/game/lookbook/rows/LookBookEditorRows.h"
#include "Classes/game/scene/dressup/BuyRoomBgItemLayer.h"
#include "Classes/game/scene/dressup/menu/FilterChoice.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Lookup.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

using Tab = LookBookEditTab;
using Row = LookBookEditMenu;

// The name goes into the names of the tab's nodes, the picture into its texture path, and the two
// can differ: "prop" gives control_tab_prop_layer, but edit_tab_special.
struct TabInfo {
    Tab tab;
    const char *name, *picture;
};
constexpr TabInfo tabs[] = {{Tab::Models, "model", "model"},
                            {Tab::Props, "prop", "special"},
                            {Tab::Effects, "effect", "effect"},
                            {Tab::Backgrounds, "bg", "bg"},
                            {Tab::Text, "text", "txt"}};

constexpr Vec2 NewItemPlace{400, 400};
constexpr int FilterOrder = 3000;
// On the effects tab the filter button is hidden, and the favourites button moves right by this
// much.
constexpr float FilterButtonWidth = 97;

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }
void playEffect(const char* name) { AudioHelper::getInstance()->playGameEffect(name); }
void playMusicOf(int background)
{
    AudioHelper::getInstance()->playGameBgMusic(TaskConfigHelper::getRoomBgMusicKey(background), false);
}

// What has a piece before the body and one behind it can't stand by itself.
std::vector<ItemBase*> standingAlone(const ItemDataManager::Dresses& dresses)
{
    std::vector<ItemBase*> items;
    for (DressItem* dress : dresses)
        if (dress->modelPathAndPos.size() <= 1 || dress->isSecondPieceOnly()) items.push_back(dress);
    return items;
}

// Index 0 gives widget_item01_layer, as the layout counts from 1.
std::string slotName(int index) { return "widget_item0" + std::to_string(index + 1) + "_layer"; }

} // namespace

// --- tabs ---

void LookBookEdit::initEditTabLayer()
{
    for (const TabInfo& info : tabs) {
        onTap(std::string("control_tab_") + info.name + "_layer", [this, tab = info.tab] {
            playEffect("Common:button2");
            changeEditTab(tab);
        })->noClickMoveEffect();
    }
    onIcon("decos_filter_btn", [this] { openFilter(); });
    onIcon("control_collect_btn", [this] { toggleFavourites(); });
    // changeEditTab reckons the button's place from this saved position, so it has to be saved
    // before the first tab is opened.
    need<QzSprite>("control_collect_btn")->saveCurrentPosition();

    Node *area = need<Node>("control_rect"), *arrow = need<Node>("control_item_more_button001");
    editList_ = CusTableScroll::create(CusTableScrollType::Horizontal, {{}, area->contentSize()},
                                       createRow<Row>(need<QzLayer>("control_item_layer")));
    editList_->setName("edit_list");
    // The arrow shows that there is more to scroll to. createEditScrollLayer calls this by hand as
    // well, so that the arrow is right before she has moved the list.
    editList_->moveCallback = [this, arrow] { arrow->setVisible(!editList_->isViewedLastItem()); };
    area->addChild(editList_);
    arrow->runAction(act::repeatForever(act::sequence({act::moveBy(0.3f, {5, 0}), act::moveBy(0.3f, {-5, 0})})));
    // Comes last, since it fills editList_. tab_ has to start as something other than Models, or
    // this call returns at once.
    changeEditTab(Tab::Models);
}

void LookBookEdit::changeEditTab(Tab tab)
{
    // tab_ takes the new value here already, because itemsOfTab reads it when the list is rebuilt
    // at the end. Tapping the open tab changes nothing.
    if (std::exchange(tab_, tab) == tab) return;
    for (const TabInfo& info : tabs) {
        const std::string picture =
            std::string("btn/edit_control_tab/edit_tab_") + info.picture + (info.tab == tab ? "_choose" : "");
        need<QzSprite>(std::string("control_tab_") + info.name + "_icon")->loadSpriteTexture(lookBookPicture(picture));
    }
    need<Node>("control_player_layer")->setVisible(tab == Tab::Models);
    need<Node>("control_rect")->setVisible(tab != Tab::Models && tab != Tab::Text);
    need<Node>("control_text_layer")->setVisible(tab == Tab::Text);
    need<Node>("decos_filter_btn")->setVisible(tab == Tab::Props);
    auto* favourites = need<QzSprite>("control_collect_btn");
    favourites->setVisible(tab == Tab::Props || tab == Tab::Effects);
    // Reckoned from the saved position and not from the present one, so going back and forth
    // doesn't add up: saved at 300, it stands at 397 for effects and at 300 again for props.
    favourites->setX(favourites->getSavedPosition().x + (tab == Tab::Effects ? FilterButtonWidth : 0));
    createEditScrollLayer();
}

// --- props, effects and backgrounds ---

std::vector<ItemBase*> LookBookEdit::props(const Filter& filter) const
{
    // The filter holds its slots as text, which must be numbers, as std::stoi throws on anything
    // else. With no slot chosen, all of propSlots count.
    std::vector<DressType> types;
    for (const std::string& slot : valueOr(filter, FilterChoice::Slots)) types.push_back(DressType{std::stoi(slot)});
    if (types.empty())
        for (const PropSlot& slot : propSlots) types.push_back(slot.type);
    return standingAlone(catalogue().getDressByDressTypeAndFilter(RoomScrollType::None, types, filter, true, 0));
}

std::vector<ItemBase*> LookBookEdit::itemsOfTab() const
{
    std::vector<ItemBase*> items;
    if (tab_ == Tab::Props) items = props(filter_);
    if (tab_ == Tab::Effects) items = standingAlone(catalogue().getDressByType(DressType::Effect, true));
    // Stands before the backgrounds are added, so they are listed whether or not favourites are
    // asked for. On the models and text tabs the list stays empty.
    if (favouritesOnly_) std::erase_if(items, [](const ItemBase* item) { return !item->isFavorite; });
    if (tab_ == Tab::Backgrounds) std::ranges::copy(catalogue().getRoomBgVec(), std::back_inserter(items));
    std::ranges::sort(items, {}, [](const ItemBase* item) {
        // false sorts before true: what she owns comes first, and within that what is new. An
        // owned item that isn't new therefore still precedes a new one she lacks. The id at the
        // end settles ties, as this sort doesn't keep equal items in order.
        return std::tuple(item->count < 1, !item->isNewItem, item->type, item->star, item->id);
    });
    return items;
}

void LookBookEdit::createEditScrollLayer()
{
    std::vector<Row::Entry> entries;
    for (const ItemBase* item : itemsOfTab()) entries.push_back({item->getIconFile(), item->id, item->count < 1});
    // No row is selected yet; refreshEditRows sets the selection and the other marks on the new
    // rows.
    editList_->setItems(loadDataOf(entries), -1);
    for (Row* row : rowsOf<Row>(editList_)) {
        const int id = row->entry.itemId;
        row->setItemEvent(
            [this, id] {
                if (isRoomBackground(id))
                    chooseBackground(id);
                else
                    chooseItem(id);
            },
            [this, id] { playButtonEffect(), removeFromStage(stage_.find(id)); });
    }
    refreshEditRows();
    editList_->moveCallback();

    Label* empty = UILabelHelper::reloadWrappedLabel(need<QzLayer>("control_item_empty_label"),
                                                     TextHelper::translateEntryById(favouritesOnly_ ? 700332 : 700073));
    empty->setVisible(entries.empty());
}

void LookBookEdit::refreshEditRows()
{
    const bool hasBackgrounds = tab_ == Tab::Backgrounds;
    // If the chosen item isn't in this list, say an effect while the props are open, chosenRow
    // stays -1 and no row is marked.
    const int chosen = hasBackgrounds ? backgroundId_ : selected_ ? selected_->getItemId() : 0;
    int chosenRow = -1;
    for (Row* row : rowsOf<Row>(editList_)) {
        const int id = row->entry.itemId;
        row->setDelBtnVisible(stage_.find(id));
        // Backgrounds are ruled out first, so their ids are never looked up with getItemById here.
        row->setNew(!hasBackgrounds && catalogue().getItemById(id)->isNewItem);
        if (id == chosen) chosenRow = row->index;
    }
    editList_->setSelectedByIndex(chosenRow);
}

void LookBookEdit::chooseItem(int itemId)
{
    playEffect("Common:button3");
    const bool isProp = tab_ == Tab::Props;
    EditItem* item = stage_.find(itemId);
    // A second tap lets go of a prop, whereas an effect stays selected.
    if (item && item->isSelected() && isProp) return select(nullptr);
    // The limit holds only for a prop that isn't on the stage yet. With all places taken, one that
    // is there can still be selected.
    if (!item && isProp && std::ssize(stage_.propIds()) >= EditStage::MostProps) return tell("700036");
    if (!item) item = stage_.addItem({.id = itemId, .position = NewItemPlace});
    catalogue().getItemById(itemId)->setIsNewItem(false, false);
    select(item);
}

void LookBookEdit::chooseBackground(int itemId)
{
    if (itemId == backgroundId_) return;
    // backgroundId_ stays as it is until she buys, so declining leads back to it.
    if (!owns(itemId)) return showBuyBgEntryLayer(itemId);
    playButtonEffect();
    showBackground(backgroundId_ = itemId);
    refreshEditRows();
}

// --- narrowing them ---

void LookBookEdit::toggleFavourites()
{
    favouritesOnly_ = !favouritesOnly_;
    need<QzSprite>("control_collect_btn")
        ->loadSpriteTexture(lookBookPicture(favouritesOnly_ ? "btn/edit_collect_using_btn" : "btn/edit_collect_btn"));
    createEditScrollLayer();
}

// The dialog keeps its choices, so it is only hidden.
void LookBookEdit::openFilter()
{
    // If no dialog could be made, filterDialog_ is still null and the next tap tries again.
    if (filterDialog_) return filterDialog_->showByTipModalDialog();
    filterDialog_ = createLookbookFilterDialog(this, [this](const Filter& filter) { return setFilter(filter); });
    if (filterDialog_) filterDialog_->show(this, FilterOrder, false);
}

bool LookBookEdit::setFilter(const Filter& filter)
{
    // A choice that matches no prop is refused with false, and the former filter stays. An empty
    // filter is accepted in any case. Favourites aren't considered here, so together with them the
    // list may still come out empty.
    if (!filter.empty() && props(filter).empty()) return false;
    filter_ = filter;
    need<QzSprite>("decos_filter_btn")
        ->loadSpriteTexture(lookBookPicture(filter.empty() ? "btn/edit_fliter_btn" : "btn/edit_filter_using_btn"));
    createEditScrollLayer();
    return true;
}

// --- the props on the stage, at the side ---

void LookBookEdit::initSideItemLayer()
{
    for (int index = 0; index < EditStage::MostProps; ++index) {
        const LayoutPart slot(need<Node>(slotName(index)));
        const auto withProp = [this, index](std::function<void(EditItem*)> action) {
            return [=, this](Node*, QzTouchEvent&) {
                playButtonEffect();
                // The prop is looked up at the time of the tap, because the slots are hooked up
                // once while propIds() changes. The check covers a slot that has been emptied.
                if (index < std::ssize(stage_.propIds())) action(stage_.find(stage_.propIds()[index]));
            };
        };
        slot.onClick("decoration_item_icon",
                     withProp([this](EditItem* prop) { select(prop->isSelected() ? nullptr : prop); }), true);
        // The next prop moves up into the slot, and with it under an impatient finger.
        const auto remove = [this, bin = "PROP_BIN" + std::to_string(index)](EditItem* prop) {
            // Each slot has a key of its own, PROP_BIN0 for the first.
            if (QzUtils::canClick(bin, 600)) removeFromStage(prop);
        };
        slot.onClick("decoration_item_delete", withProp(remove), true);
    }
}

void LookBookEdit::refreshSideItemLayer()
{
    const std::vector<int>& ids = stage_.propIds();
    for (int index = 0; index < EditStage::MostProps; ++index) {
        const LayoutPart slot(need<Node>(slotName(index)));
        slot.root()->setVisible(index < std::ssize(ids));
        // Past the last prop there is no id to read. With 2 props, slots 0 and 1 are filled and
        // the rest hidden.
        if (index >= std::ssize(ids)) continue;
        initItemIcon(slot.sprite("decoration_item_icon"), ids[index]);
        slot.show("decoration_choose_frame", selected_ && selected_->getItemId() == ids[index]);
    }
}

// --- a background that she doesn't own ---

void LookBookEdit::showBuyBgEntryLayer(int itemId)
{
    // The order matters: backgroundId_ first, because hideBuyBgEntryLayer goes back to whatever it
    // holds. The list is rebuilt, not just refreshed, since an item she now owns sorts further
    // forward.
    const auto take = [this, itemId] {
        backgroundId_ = itemId;
        createEditScrollLayer();
        hideBuyBgEntryLayer();
    };
    offer_ = BuyRoomBgItemLayer::offer(this, catalogue().getRoomBgById(itemId), take);
    // Without an offer nothing has changed yet, so the editor simply goes on.
    if (!offer_) return;
    // updateEnterCommand notes this id if she has to leave for want of money.
    offeredBackgroundId_ = itemId;
    setState(State::Offering);
    showBackground(itemId);
    playMusicOf(itemId);
}

void LookBookEdit::hideBuyBgEntryLayer()
{
    // offer_ is emptied before the layer is removed, so it doesn't keep pointing to a layer that
    // is gone.
    if (offer_) std::exchange(offer_, nullptr)->removeFromParent();
    offeredBackgroundId_ = 0;
    showBackground(backgroundId_);
    playMusicOf(backgroundId_);
    setState(State::Editing);
}
