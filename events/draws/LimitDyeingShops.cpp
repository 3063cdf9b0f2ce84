/*
 * Sells the dyeing pieces of an event in two dialogs: a shop with every outfit's pieces one by
 * one, and an offer of one outfit as a whole. Both work on rows of DyeingActivity, which they hold
 * by pointer or reference, so the rows have to outlive the dialogs. Single pieces are sold through
 * dyeing_event, a whole outfit through ActivityModel. Both dialogs listen for the same purchase
 * event: the shop stays open and rewrites its owned counts, while the offer closes.
 */
#include "events/draws/LimitDyeingShops.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "engine/text/Label.h"
#include "events/ActivityModel.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/DyeingEvent.h"
#include "events/pieces/EventFigure.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

namespace {

class PieceShop : public TipDialog {
public:
    bool init(int activityId, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_28_shop_popup.json", scene)) return false;
        setDialogTouchRect("shop_bg");
        write("title_text_label", TextHelper::translateEntryById("2612"));
        // The cells have to be there first, because refreshItems walks through the map that the
        // building fills.
        initPackageScroll(activityId);
        refreshItems();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_BUY_ITEM_LIMITDYEING", [this](Event&) { refreshItems(); });
    }

private:
    static constexpr int Columns = 4;
    // The distance from one cell to the next, across and down.
    static constexpr Size Step{140, 217};

    void initPackageScroll(int activityId)
    {
        ObjectList<QzScrollItem> entries;
        for (const ActivityOutfitData& outfit : dyeing_event::outfitsOf(activityId)) {
            QzLayer* entry = createPackageScrollEntry(outfit);
            entries.push_back(QzScrollItem::create(entry, entry->contentSize().width, entry->contentSize().height));
        }
        Node* area = need<Node>("scroll_rect");
        QzScrollLayer* list = QzScrollLayer::create(false);
        // The entries themselves don't take clicks; the buy button in each cell does.
        list->initWithItems(std::move(entries), Rect({}, area->contentSize()), {.clickable = false, .itemSpacing = 5});
        area->addChild(list);
        // This layer only lends its width to the entries, so it is hidden once they are built.
        need<Node>("outfit_layer")->setVisible(false);
    }

    // The outfit's name, and its pieces in rows below it.
    QzLayer* createPackageScrollEntry(const ActivityOutfitData& outfit)
    {
        auto* entry = engine::create<QzLayer>();
        entry->useAnchor(0, 0);
        // Height of the rows, with the number of lines rounded up: five pieces in four columns
        // give (5 + 3) / 4 = 2 lines, so 434.
        const float top = Step.height * static_cast<float>((std::ssize(outfit.rows) + Columns - 1) / Columns);
        int placed = 0;
        for (const DyeingActivity* piece : outfit.rows) {
            // Rows that aren't dress items get no cell. The position goes by the cells placed and
            // not by the rows seen, so no gap is left for them.
            if (!isDressItem(piece->id())) continue;
            const LayoutPart cell = LayoutPart::copy(need<QzLayer>("item_layer"), entry);
            // Lines are filled from the top down, while y grows upward. With a top of 434 the
            // sixth cell has 5 placed before it, so it stands in the second column of the second
            // line, at x 141 and y 2.
            cell.root()->setPosition(Step.width * static_cast<float>(placed % Columns) + 1,
                                     top - Step.height * static_cast<float>(placed / Columns + 1) + 2);
            ++placed;
            fillPackageItem(cell, *piece);
        }
        const LayoutPart title = LayoutPart::copy(need<QzLayer>("outfit_title_bg"), entry);
        // The title stands just above the cells, and the entry's height is measured up to the
        // title's upper edge. The list takes its item sizes from the entry, so the size has to be
        // set before the entry is returned.
        title.root()->setY(top + 4);
        title.write("outfit_name_label", outfit.name);
        entry->setContentSize(
            {need<Node>("outfit_layer")->contentSize().width, title.root()->y() + title.root()->contentSize().height});
        return entry;
    }

    void fillPackageItem(const LayoutPart& cell, const DyeingActivity& piece)
    {
        // A piece is open if it is unlocked, or if the player's activity data has its reward as
        // claimed.
        const bool isOpen =
            dyeing_event::isUnlocked(piece) ||
            GameManager::getInstance()->activityData.isClaimActivityReward(piece.activityId, piece.id());
        PBase::initItemIcon(cell.sprite("item_icon"), piece.id());
        cell.write("item_name_label", studios::shortName(piece.id()));
        cell.show("item_unlock_icon", !isOpen);
        cell.write("item_unlock_label", isOpen ? "" : TextHelper::translateEntryById("2609"));
        // A piece is for sale only when it is open and has a price above 0. An open piece with a
        // price of 0 shows neither the lock nor the buy layer.
        cell.show("item_buy_layer", isOpen && piece.Price > 0);
        cell.write("buy_count_label", std::to_string(piece.Price));
        // The row is captured by reference and read at the tap, long after this method has
        // returned.
        cell.onClick(
            "buy_btn", [this, &piece](Node*, QzTouchEvent&) { dyeing_event::offerPiece(ownerScene, piece); }, false);
        // There is one cell for each piece id, so the refresh counts on a piece being listed once.
        cells_[piece.id()] = cell;
    }

    void refreshItems() const
    {
        // Only the owned count is written again. Locks and prices stay as they were when the cells
        // were filled.
        for (const auto& [item, cell] : cells_)
            cell.write("item_owned_label", TextHelper::translateEntryById("2610") + std::to_string(owned(item)));
    }

    std::map<int, LayoutPart> cells_; // by piece
};

class OutfitOffer : public TipDialog {
public:
    bool init(int activityId, int outfitId, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_28_limitdyeing_popup.json", scene)) return false;
        // The rows keep the order of the table. That matters later, since the first one supplies
        // the outfit's price and discount and the last one its name.
        for (const DyeingActivity& row : DyeingActivity::all())
            if (row.activityId == activityId && row.Outfit == outfitId) pieces_.push_back(&row);
        setDialogTouchRect("background");
        writeOwnText("include_label");
        onButton("sale_iap_button", [this] { onBuyButtonClickEvent(); });
        // Pieces and prices are both read from the rows gathered above, so these calls have to
        // follow the search.
        showPieces();
        showPrices();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        // The tap on the buy button doesn't close the offer; this event does.
        listen("EVENT_BUY_ITEM_LIMITDYEING", [this](Event&) { closeDialog(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void showPieces()
    {
        // One cell is made for each piece, so the same index serves for the cell and its row.
        const Cells made = putCells({.area = need<Node>("item_scroll_rect"),
                                     .pattern = need<QzLayer>("item_entry_layer"),
                                     .columns = 2,
                                     .rowGap = 30},
                                    pieces_.size());
        std::vector<int> items;
        for (std::size_t i = 0; i < pieces_.size(); ++i) {
            const int item = pieces_[i]->id();
            items.push_back(item);
            const LayoutPart cell(made.cells[i]);
            PBase::initItemIcon(cell.sprite("item_entry_icon"), item);
            ItemMarks::showEventBadge(cell.sprite("item_event"), ItemDataManager::getInstance()->getItemById(item));
            cell.write("item_count_label", "x1");
            // The item id is captured by value, since the tap comes after the loop is over.
            onCellTap(made.cells[i], [this, item] {
                ownerScene->showItemDetail(item, 1, PBase::ItemZ, PBase::PopsInCalmly, RibbonType::None,
                                           ButtonType::Get);
            });
        }
        // The ids gathered in the loop go to the figure together, so it wears the whole outfit.
        EventFigure::dress(EventFigure::putModel(need<Node>("outfit_model")), items);
    }

    // The first row has those of the whole outfit.
    void showPrices()
    {
        need<Node>("sale_layer")->setVisible(!pieces_.empty());
        // Without rows there is no first or last one to read, so the sale layer stays hidden and
        // nothing is written.
        if (pieces_.empty()) return;
        // The former price is the sum of the single prices: pieces at 100, 150 and 50 give 300.
        int64_t singly = 0;
        for (const DyeingActivity* piece : pieces_) singly += piece->Price;
        write("title_text_label", pieces_.back()->name);
        // The field holds the percentage that is still to be paid, so 70 is shown as "-30%". It
        // comes from the table and isn't worked out from the two prices.
        write("sale_discount_label", "-" + std::to_string(100 - pieces_.front()->Account) + "%");
        write("sale_price_new_label", std::to_string(pieces_.front()->OutfitsPrice));
        const Label* former = write("sale_price_old_label", std::to_string(singly));
        Node* stroke = need<Node>("sale_price_old");
        // The stroke gets the width the old price has on screen, so it can be measured only after
        // the text is written. A label 80 wide at a scale of 0.5 gives a stroke of 40.
        stroke->setContentSize({former->contentSize().width * former->scaleX(), stroke->contentSize().height});
    }

    void onBuyButtonClickEvent()
    {
        // An offer without rows has no price and no outfit to ask for, so the tap ends here.
        if (pieces_.empty()) return;
        const DyeingActivity& first = *pieces_.front();
        // The event is checked before the diamonds, so a shortage isn't shown for an event that is
        // over. The amount compared is the outfit's price from the first row, the same one the
        // label shows.
        if (isStillOpen(ownerScene, ActivityTemplate::get(first.activityId)) &&
            affordOrShowShortage(ownerScene, ItemId::Diamonds, first.OutfitsPrice))
            ActivityModel::sendBuyItemByLimitDyeing(first.activityId, 0, first.Outfit);
    }

    std::vector<const DyeingActivity*> pieces_;
};

} // namespace

void LimitDyeingShopView::showView(int activityId, PBase* scene)
{
    if (auto* dialog = engine::create<PieceShop>(activityId, scene)) dialog->show(scene);
}

void LimitDyeingBuyView::showView(int activityId, int outfitId, PBase* scene)
{
    if (auto* dialog = engine::create<OutfitOffer>(activityId, outfitId, scene)) dialog->show(scene);
}
