/*
 * Lets the player choose, from the clothes she owns, what to put aside for one requirement of her
 * order. showView makes a HandInDialog, which lists the fitting pieces once and then works on its
 * own copy of the counts. Only confirm() writes that copy back to ActivityModel and dispatches
 * "EVENT_REFRESH_ORDERITEM"; closing the dialog in another way leaves the model as it was. The
 * lookup of the current order and the drawing of a requirement are shared with other screens
 * through the header.
 */
#include "events/stories/LimitOrderPopView.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "events/ActivityModel.h"
#include "framework/bridge/QzUtils.h"

#include <numeric>

using story_rules::Requirement;

namespace {

constexpr char Pictures[] = "game/ui/system/activity/44_order/";
constexpr std::size_t Columns = 4;
constexpr int MostStars = 6;

// The star is a minimum. The style is one text for two things: isParaString tells whether it names
// a parameter or a style. A requirement without a style is met by nothing.
bool fits(const DressItem& piece, const Requirement& requirement)
{
    if (piece.star < requirement.star || requirement.style.empty()) return false;
    return isParaString(requirement.style) ? piece.isHaveParam(stringToParaType(requirement.style))
                                           : piece.isHaveStyle(requirement.style);
}

// What she has of each piece that fits, beside what lies ready for the other requirement.
std::vector<ItemCount> getDressVec(const Requirement& requirement, int index)
{
    std::vector<ItemCount> pieces;
    for (const auto& [id, piece] : ItemDataManager::getInstance()->dressMap) {
        if (piece.count <= 0 || !fits(piece, requirement) || story_rules::isIgnoreItem(id)) continue;
        // Of 3 owned, with 1 put aside for the other requirement, 2 can be chosen here, so that no
        // piece is promised twice.
        const int available = piece.count - ActivityModel::getInstance()->getOtherUsedItemCount(id, index);
        if (available > 0) pieces.push_back({id, available});
    }
    // Gives the list a fixed order by id, however dressMap is ordered.
    std::ranges::sort(pieces, {}, &ItemCount::itemId);
    return pieces;
}

// Makes its cells when it comes near the screen.
class PieceRow : public LazyRow {
public:
    bool init(QzLayer* model, std::function<void(Node* row)> fill)
    {
        fill_ = std::move(fill);
        return LazyRow::init(model);
    }

private:
    void fillView() override { fill_(this); }

    std::function<void(Node*)> fill_;
};

// The rows fill themselves late and look into pieces_ by position, so it must be complete before
// initList and stay unchanged afterwards. putAside_ maps item ids to chosen counts and changes
// with each accepted tap.
class HandInDialog : public TipDialog {
public:
    bool init(int index, int activityId, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_44_order_popup.json", scene)) return false;
        index_ = index;
        // Remembered so that confirm() can tell whether the order has been replaced while the
        // dialog was open.
        orderId_ = heldOrder();
        putAside_ = ActivityModel::getInstance()->getOrderItemMap(index);
        setDialogTouchRect("popup_bg");
        showLayoutTexts();
        // The pattern from which fillRow copies its cells.
        need<Node>("popup_object_layer")->setVisible(false);
        onTap("popup_close_icon", [this] { closeDialog(); })->noClickMoveEffect();
        onTap("popup_boutique_btn", [this, activityId] { goShopping(activityId); })->noClickMoveEffect();

        const LimitOrderTemplate* order = currentOrder();
        const auto requirements = order ? story_rules::requirementsOf(*order) : std::vector<Requirement>();
        // Without an order the list is empty, so this stops that case too, before `index - 1` is
        // used. showView then shows nothing.
        if (index < 1 || index > std::ssize(requirements)) return false;
        const Requirement& requirement = requirements[static_cast<std::size_t>(index - 1)];
        required_ = requirement.pieces;
        showRequirement(LayoutPart(layoutJson), requirement,
                        {"activity_quantity_tag_icon", "activity_quantity_tag_label", "popup_quantity_type_icon",
                         "popup_quantity_star_icon"});
        refreshTotal();
        onTap("exchange_btn", [this] { confirm(); })->noClickMoveEffect();
        pieces_ = getDressVec(requirement, index);
        need<Node>("none_layer")->setVisible(pieces_.empty());
        initList();
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void initList()
    {
        auto* model = need<QzLayer>("popup_row_layer");
        std::vector<LazyRow*> rows;
        // Ten pieces make three rows, which begin at 0, 4 and 8.
        for (std::size_t first = 0; first < pieces_.size(); first += Columns)
            rows.push_back(engine::create<PieceRow>(model, [this, first](Node* row) { fillRow(row, first); }));
        Node* area = need<Node>("popup_object_rect");
        if (!rows.empty()) area->addChild(engine::create<LazyRowList>(rows, Rect({}, area->contentSize())));
    }

    void fillRow(Node* row, std::size_t first)
    {
        for (std::size_t i = first; i < std::min(first + Columns, pieces_.size()); ++i) {
            const LayoutPart cell = LayoutPart::copy(need<QzLayer>("popup_object_layer"), row);
            // Counted from the row's own start: in the row that begins at 4, piece 6 stands two
            // cell widths in.
            cell.root()->setX(cell.root()->contentSize().width * static_cast<float>(i - first));
            fillCell(cell, pieces_[i]);
        }
    }

    void fillCell(const LayoutPart& cell, ItemCount piece)
    {
        const DressItem* dress = ItemDataManager::getInstance()->getDressById(piece.itemId);
        cell.root()->setName("piece_" + std::to_string(piece.itemId));
        PBase::initItemIcon(cell.sprite("popup_object_icon"), dress);
        // A piece of 4 stars gets star_03.png on the first four nodes and star_04.png on the other
        // two.
        for (int star = 1; star <= MostStars; ++star)
            cell.showPicture("activity_object_star0" + std::to_string(star) + "_icon",
                             std::string(Pictures) + (dress->star >= star ? "star_03.png" : "star_04.png"));
        // A step of 0 only writes the present count into the new cell.
        change(cell, piece, 0);
        onCellTap(cell.sprite("popup_object_add01_btn"), [=, this] { change(cell, piece, -1); });
        onCellTap(cell.sprite("popup_object_add02_btn"), [=, this] { change(cell, piece, 1); });
    }

    // Refused are counts below 0, more than she has available, and more than the requirement asks
    // for in all. The upper limits hold only for adding, so a count that is already too high can
    // still be lowered: 3 chosen with 2 available goes down to 2.
    void change(const LayoutPart& cell, ItemCount piece, int by)
    {
        const int wanted = valueOr(putAside_, piece.itemId) + by;
        if (wanted < 0 || (by > 0 && wanted > piece.count)) return;
        if (by > 0 && total() >= required_) return ownerScene->tell("600072");
        cell.write("popup_object_number_label", outOf(wanted, piece.count));
        cell.show("popup_object_chosen", wanted > 0);
        // The first showing ends here, as it changes neither the map nor the total.
        if (by == 0) return;
        putAside_[piece.itemId] = wanted;
        refreshTotal();
    }

    int total() const
    {
        return std::accumulate(putAside_.begin(), putAside_.end(), 0,
                               [](int sum, const auto& piece) { return sum + piece.second; });
    }

    void refreshTotal()
    {
        write("popup_quantity_text_label", outOf(total(), required_));
        need<Node>("quantity_ok_icon")->setVisible(total() >= required_);
    }

    // 0 stands for no order, as in currentOrder().
    static int heldOrder()
    {
        const auto& order = ActivityModel::getInstance()->limitOrderInfo;
        return order ? order->orderId : 0;
    }

    // With a new day comes another order, which asks for other clothes.
    void confirm()
    {
        if (heldOrder() == orderId_) {
            ActivityModel::getInstance()->setOrderItemMap(index_, putAside_);
            Events::get().dispatch("EVENT_REFRESH_ORDERITEM");
        }
        closeDialog();
    }

    void goShopping(int activityId)
    {
        if (!QzUtils::canClick("Boutique", 5000)) return;
        BrightmereHelper::trackSingleEvent("limitOrder", {std::to_string(activityId), "7"});
        ownerScene->openScene(GameNumber::DressStore, DressStoreCommand::create({.store = 1}));
    }

    int index_ = 0, required_ = 0, orderId_ = 0;
    std::vector<ItemCount> pieces_;
    ActivityModel::ItemCounts putAside_;
};

} // namespace

// There may be order information without an order, which orderId 0 marks. The row of the table is
// found by orderTaskId; orderId isn't its key.
const LimitOrderTemplate* currentOrder()
{
    const auto& order = ActivityModel::getInstance()->limitOrderInfo;
    return order && order->orderId != 0 ? LimitOrderTemplate::find(order->orderTaskId) : nullptr;
}

// Shows the style either as a written tag or as a parameter's icon, and hides the other, so that a
// layout used again for another order keeps nothing of the last one. Below 1 star the star icon is
// hidden as well.
void showRequirement(const LayoutPart& layout, const Requirement& requirement, const RequirementNames& names)
{
    const bool isParameter = isParaString(requirement.style);
    layout.show(names.tagIcon, !isParameter);
    layout.write(names.tagLabel, isParameter ? "" : requirement.style);
    layout.show(names.parameterIcon, isParameter);
    if (isParameter)
        layout.showPicture(names.parameterIcon, getParaIconFileByParaType(stringToParaType(requirement.style)));
    layout.show(names.starIcon, requirement.star >= 1);
    // The inner brackets make a std::string first, since two character arrays can't be added.
    // Three stars give "star03_icon.png".
    if (requirement.star >= 1)
        layout.showPicture(names.starIcon, Pictures + ("star0" + std::to_string(requirement.star)) + "_icon.png");
}

void LimitOrderPopView::showView(int requirementIndex, int activityId, PBase* scene)
{
    if (auto* dialog = engine::create<HandInDialog>(requirementIndex, activityId, scene)) dialog->show(scene);
}
