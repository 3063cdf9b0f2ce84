/*
 * Shows the player's outfit boxes as a vertical list and puts the item ids it was opened with into
 * the box she selects. The list has one cell for each box, then a cell for sale while fewer than
 * OutfitBoxes::Most exist. A cell keeps only a key and looks its box up again on each load, so
 * reloading it is enough to show a change. Taps travel from the cell to the dialog, which either
 * selects the box or offers a new one. Buying, filling and renaming finish in callbacks wrapped in
 * whileShown, and these refresh the cells and the name label.
 */
#include "Classes/game/scene/wardrobe/CustomOutfitDialog.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/CusTableScroll.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Arrows.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/settings/GameHelpDialog.h"
#include "Classes/game/scene/wardrobe/TextPopups.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"

namespace {

constexpr int DialogZOrder = 2500, QuestionZOrder = 2505, PurchaseZOrder = 2510;
constexpr int CloseButton = 40003, SaveButton = 40062;
constexpr int BuyPopup = 1021, OverwritePopup = 1022, HelpTopic = 302;
// No real box may have this index, because loadItemData() tells the two faces apart by whether the
// lookup finds a box.
constexpr int ForSale = 9999; // in the place of a box's index

// Callers rely on null for an index without a box, ForSale included.
const CustomOutfitBase* boxAt(int index) { return ItemDataManager::getInstance()->getCustomOutfitByIndex(index); }

void playChoiceEffect() { AudioHelper::getInstance()->playGameEffect("Common:button3"); }

// A box, or the one that is for sale.
class CustomOutfitItem : public CusTableScrollItem {
public:
    bool init(QzLayer* design, std::function<void(const CustomOutfitItem&)> onTap)
    {
        if (!QzListCell::init(design, design->contentSize())) return false;
        // Kept so that clone() can build further cells from the same design.
        design_ = design;
        onTap_ = std::move(onTap);
        face_ = LayoutPart::copy(design, this);
        return true;
    }

    // Hands on only the design and the tap handler. A clone has no box until setLoadData() gives
    // it a key.
    CustomOutfitItem* clone() override { return engine::create<CustomOutfitItem>(design_, onTap_); }
    void onItemEnter(CusTableItemLoadType) override {}

    void setLoadData(const CusTableLoadData& data) override
    {
        loadData = data;
        // The key goes into the node's name: key 3 gives "box_3".
        setName(data.key == ForSale ? "box_for_sale" : "box_" + std::to_string(data.key));
        loadItemData();
    }

    void loadItemData() override
    {
        // The key ForSale finds no box, so the null result also selects the face with the price.
        const CustomOutfitBase* box = boxAt(loadData.key);
        face_.show("pop_item_null_layer", !box);
        face_.show("pop_item_show_layer", box);
        if (!box) {
            face_.writeOwnText("pop_item_buy_label");
            face_.write("pop_item_price_label", std::to_string(OutfitBoxes::Price));
            return;
        }
        const bool isEmpty = box->itemIds.empty();
        face_.write("pop_item__name", box->name);
        // The label and the icon exclude each other: a box without items shows its name and the
        // empty text, and initItemIcon() is not called for it.
        face_.writeOwnText("pop_item_empty_label")->setVisible(isEmpty);
        face_.show("pop_item_icon", !isEmpty);
        if (!isEmpty) PBase::initItemIcon(face_.sprite("pop_item_icon"), box);
    }

    void setIsSelected(bool on) override
    {
        selected = on;
        face_.showPicture("pop_item__bg", on ? "game/ui/system/lookbook/frame/event_ranklist02_bg.png"
                                             : "game/ui/system/lookbook/frame/event_ranklist_bg.png");
    }

    // What is scrolled out of the view takes no touches.
    void setItemEvent(QzLayer* view)
    {
        // Scales the plus sign on the cell for sale and the picture on a box. It does nothing if
        // the layout lacks that node.
        const auto grow = [this](float scale) {
            if (Node* picture = face_.find(loadData.key == ForSale ? "pop_item_plus" : "pop_item_picture"))
                picture->setScale(scale);
        };
        noClickMoveEffect();
        // The touch is not swallowed, so a drag that starts on a cell can still reach the list
        // under it.
        setTouchSwallowsTouches(false);
        setCustomizeTouchRect({{}, cellSize}, true);
        setOnTouchAble([=](Node*, QzTouchEvent& event) {
            // The touch is converted into the view's own space, where the visible area starts at
            // (0, 0). A touch at y = -5 is refused, so that cell neither grows nor takes the
            // click.
            const bool isInView = Rect({}, view->contentSize()).contains(view->toNode(event.touch.location()));
            if (isInView) grow(1.1f);
            return isInView;
        });
        // Ending and cancelling both restore the scale. Without the second, a touch taken over by
        // scrolling could leave the picture at 1.1.
        setOnTouchEnded([=](Node*, QzTouchEvent&) { grow(1); });
        setOnTouchCancelled([=](Node*, QzTouchEvent&) { grow(1); });
        setOnClick([this](Node*, QzTouchEvent&) { onTap_(*this); });
    }

private:
    QzLayer* design_ = nullptr; // held as the cell's content
    LayoutPart face_;
    std::function<void(const CustomOutfitItem&)> onTap_;
};

// Owns the item ids for the visit. The selection lives in the table, and selectedBox() derives the
// record from it each time.
class CustomOutfitDialog : public TipDialog {
public:
    bool init(PBase* scene, std::vector<int> itemIds)
    {
        if (!TipDialog::init("game/json/UI/System/dressup/free/customoutfit_save.json", scene)) return false;
        itemIds_ = std::move(itemIds);
        writeOwnText("title_text_label");
        onButton("popup_help_button", [scene] { GameHelpDialog::open(HelpTopic, scene, QuestionZOrder); });
        putButton(CloseButton, [this] { closeAndPlayCloseEffect(); });
        putButton(SaveButton, [this] { onSaveClick(); });
        onTap("popup_editname_layer", [this] { rename(); })->noClickMoveEffect();
        // The table must exist before showBoxes() fills it.
        createItemScroll();
        // With no boxes, position 0 would be the cell for sale, so -1 asks for no selection.
        showBoxes(OutfitBoxes::count() > 0 ? 0 : -1);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void createItemScroll()
    {
        constexpr float Space = 22;
        auto* area = need<QzLayer>("popup_outfitlist_rect");
        // A prototype: the table makes its cells from it, and each clone carries the same tap
        // handler.
        auto* cell = engine::create<CustomOutfitItem>(
            need<QzLayer>("pop_item_layer"), [this](const CustomOutfitItem& tapped) { onCustomOutfitClick(tapped); });
        table_ = CusTableScroll::create(CusTableScrollType::Vertical, {{}, area->contentSize()}, cell);
        table_->setItemSpace(Space, Space, 0);
        table_->nextIndicator = need<Node>("popup_down_icon");
        area->addChild(table_);
        bob(need<Node>("popup_down_icon"));
    }

    // Takes a position in the table, not a box's index. Three boxes and an offer fill positions 0
    // to 3, and the last one has the key 9999.
    void showBoxes(int selectedCell)
    {
        std::vector<CusTableLoadData> cells;
        for (const auto& [index, box] : ItemDataManager::getInstance()->customOutfitMap)
            cells.push_back({.key = index});
        if (OutfitBoxes::count() < OutfitBoxes::Most) cells.push_back({.key = ForSale});
        table_->setItems(cells, selectedCell);
        // Handlers are attached after every setItems(), and the loop ends at the first position
        // without a cell.
        for (int i = 0; auto* cell = table_->getItem<CustomOutfitItem>(i); ++i)
            cell->setItemEvent(need<QzLayer>("popup_outfitlist_rect"));
        showSelectedName();
    }

    CustomOutfitItem* selectedCell() const { return table_->getItem<CustomOutfitItem>(table_->getSelectedIndex()); }
    // Null when no cell is selected and also when the cell has no box behind it, so callers must
    // check.
    const CustomOutfitBase* selectedBox() const
    {
        return selectedCell() ? boxAt(selectedCell()->loadData.key) : nullptr;
    }

    void showSelectedName()
    {
        if (const CustomOutfitBase* box = selectedBox()) write("popup_editname_name_label", box->name);
    }

    void onCustomOutfitClick(const CustomOutfitItem& cell)
    {
        // Returns before the selection changes, so tapping the offer leaves the chosen box as it
        // was.
        if (cell.loadData.key == ForSale) return offerBox();
        playChoiceEffect();
        table_->setSelectedByIndex(cell.index);
        showSelectedName();
    }

    // `action` runs when the player agrees.
    PopupDialog* ask(int popupId, int zOrder, std::function<void()> action)
    {
        // Agreeing runs the action first and then closes the question. The popup can be null, so
        // callers that change its text must check the result.
        PopupDialog* popup =
            CommonGameDialog::createCommonTipsDialog(popupId, ownerScene, {}, [action](TipDialog* question) {
                action();
                question->closeAndPlayCloseEffect();
            });
        if (popup) popup->show(ownerScene, zOrder);
        return popup;
    }

    void offerBox()
    {
        if (!affordOrShowShortage(ownerScene, ItemId::Diamonds, OutfitBoxes::Price, PurchaseZOrder)) return;
        // Runs once the purchase calls back. The cells are rebuilt with the same position
        // selected, then the list scrolls to the last box: with three boxes that is position 2,
        // ahead of any offer.
        const auto showNewBox = whileShown([this] {
            showBoxes(table_->getSelectedIndex());
            table_->scrollToItemByIndex(OutfitBoxes::count() - 1);
        });
        if (PopupDialog* popup = ask(BuyPopup, PurchaseZOrder, [showNewBox] { OutfitBoxes::buyNext(showNewBox); }))
            popup->setContentTextNow(
                TextHelper::fillIn("600033", {{"<num>", std::to_string(OutfitBoxes::Price)},
                                              {"<money>", ItemConfigHelper::getItemName(ItemId::Diamonds)}}));
    }

    void onSaveClick()
    {
        const CustomOutfitBase* box = selectedBox();
        if (!box) return;
        const auto onSaved = whileShown([this] {
            ownerScene->tell("600035");
            selectedCell()->loadItemData();
            closeDialog();
        });
        // Copies the index and the items, because the question may run this long after
        // onSaveClick() has returned and its box pointer has gone.
        const auto save = [index = box->index, itemIds = itemIds_, onSaved] {
            OutfitBoxes::fill(index, itemIds, onSaved);
        };
        // Only a box that already holds items needs a question. An empty one is filled at once.
        if (!box->itemIds.empty()) {
            ask(OverwritePopup, QuestionZOrder, save);
            return;
        }
        playChoiceEffect();
        save();
    }

    void rename()
    {
        // The name stands both in the cell and in the field for editing, so both are refreshed.
        const auto showName = [this] {
            selectedCell()->loadItemData();
            showSelectedName();
        };
        if (const CustomOutfitBase* box = selectedBox())
            openUpdateOutfitNameDialog(ownerScene, box->index, PurchaseZOrder, whileShown(showName));
    }

    std::vector<int> itemIds_;
    CusTableScroll* table_ = nullptr; // in the layout
};

} // namespace

void openCustomOutfitDialog(PBase* scene, std::vector<int> itemIds)
{
    // If init() fails there is no dialog, and nothing is shown.
    if (auto* dialog = engine::create<CustomOutfitDialog>(scene, std::move(itemIds))) dialog->show(scene, DialogZOrder);
}
