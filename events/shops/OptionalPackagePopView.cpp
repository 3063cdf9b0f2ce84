/*
 * Lets the player put candidate packages into a fixed number of slots and passes the result on as
 * an event. showView creates a Composer, which works on its own copy of the choice made so far.
 * Taps on candidates and on filled slots both end in toggle, which changes that copy and redraws
 * slots and marks from it. confirm refuses while a slot is empty, and otherwise dispatches the
 * copy and closes the dialog. If the dialog is closed in another way, the caller's choice stays as
 * it was.
 */
#include "events/shops/OptionalPackagePopView.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "config/tables/Purchases.h"
#include "engine/core/Events.h"
#include "events/shops/PackageInfoDialog.h"
#include "framework/bridge/QzUtils.h"

namespace {

// Stands in a selection for a slot without a package. It is looked up like an id when the slots
// are drawn, so no package may have it.
constexpr int Empty = 0;

// Those that are sold out come last.
std::vector<int> candidatesOf(const DesirePurchaseTemplate& package)
{
    std::vector<const DesireSupplyTemplate*> rows;
    // Rows whose package can't be found are dropped here. initCandidates relies on that when it
    // uses the result of packageById without a check.
    for (const DesireSupplyTemplate& row : DesireSupplyTemplate::all())
        if (row.activityNum == package.activityNum && row.GearType == package.GearType && packageById(row.PackageId))
            rows.push_back(&row);
    // The order is descending and true counts as more than false, so (true, 2, 4101) comes before
    // (true, 1, 4107), and both come before (false, 9, 4203). The package id settles ties.
    std::ranges::sort(rows, std::greater(), [](const DesireSupplyTemplate* row) {
        return std::tuple(canBuyPackage(row->PackageId), row->arrange, row->PackageId);
    });
    std::vector<int> ids;
    for (const DesireSupplyTemplate* row : rows) ids.push_back(row->PackageId);
    return ids;
}

class Composer : public TipDialog {
public:
    bool init(const OptionalPackageChoice& soFar, PBase* scene)
    {
        constexpr int Confirm = 40137;
        const IapGiftPackageItem* package = packageById(soFar.packageId);
        if (!package || !TipDialog::init("game/json/UI/System/event/event_31_customize/event_31_popup.json", scene))
            return false;
        setDialogTouchRect("popup_bg");
        write("title_text_label", package->packageName);
        writeOwnText("choose_tips_label");

        const DesirePurchaseTemplate& row = DesirePurchaseTemplate::get(package->id);
        choice_ = soFar;
        // Makes one entry for each slot: with a RangeNum of 3, a choice of 4101 alone becomes
        // 4101, 0, 0. A longer choice is cut, and a negative RangeNum counts as 0.
        choice_.selection.resize(static_cast<std::size_t>(std::max(0, row.RangeNum)), Empty);
        // Ids that no longer name a package free their slot. One that is merely sold out stays.
        std::ranges::replace_if(choice_.selection, std::not_fn(packageById), Empty);
        // The selection must have its final size by now, since a slot is built for each entry.
        // Slots and candidates must both exist before refreshSelectItem goes through them.
        initSlots();
        initCandidates(candidatesOf(row));
        putButton(Confirm, [this] { confirm(); });
        refreshSelectItem();
        return true;
    }

private:
    // Side by side in the middle of their area, smaller if they must be.
    void initSlots()
    {
        auto* area = need<Node>("package_show_rect");
        auto* pattern = need<QzLayer>("show_item_layer");
        const float room = area->contentSize().width, width = pattern->contentSize().width;
        // With a room of 400 and five slots of 100, 500 are needed and the area shrinks to 0.8.
        const float needed = width * static_cast<float>(choice_.selection.size());
        if (needed > room) area->setScale(room / needed);
        for (std::size_t i = 0; i < choice_.selection.size(); ++i) {
            const LayoutPart& slot = slots_.emplace_back(LayoutPart::copy(pattern, area));
            slot.root()->setName("chosen_" + std::to_string(i));
            // The row is centred: three slots of 150 in a room of 600 need 450 and start at 75,
            // 225 and 375.
            slot.root()->setX((room - needed) / 2 + width * static_cast<float>(i));
            slot.writeOwnText("show_item_selected_tips_label");
            // Bound to the slot's index and not to a package, because what is in the slot changes
            // with each choice.
            onCellTap(slot.find<QzLayer>("show_item_area"), [this, i] {
                if (choice_.selection[i] != Empty) toggle(choice_.selection[i]);
            });
        }
        pattern->setVisible(false);
    }

    void initCandidates(const std::vector<int>& ids)
    {
        // Cells and ids run in parallel: cell i shows ids[i].
        const Cells grid = putCells(
            {.area = need<Node>("package_item_rect"), .pattern = need<QzLayer>("package_item_layer"), .columns = 3},
            ids.size());
        for (std::size_t i = 0; i < ids.size(); ++i) {
            const int id = ids[i];
            const LayoutPart cell = candidates_[id] = LayoutPart(grid.cells[i]);
            cell.root()->setName("candidate_" + std::to_string(id));
            PackageParts::showPicture(cell.root(), "package_item_icon", packageById(id)->iconFile);
            cell.write("package_item_name_label", packageById(id)->packageName);
            for (const char* name : {"selected_label", "selected_tips_label", "soldout_label"}) cell.writeOwnText(name);
            cell.show("soldout_icon", !canBuyPackage(id));
            cell.onClick(
                "package_item_check_btn", [this, id](Node*, QzTouchEvent&) { showContents(id); }, true);
            // A sold out candidate gets no tap and so can't be chosen, though its check button
            // still shows what is in it. If it is in a slot already, a tap on that slot takes it
            // out.
            if (canBuyPackage(id)) onCellTap(grid.cells[i], [this, id] { toggle(id); });
        }
    }

    void refreshSelectItem()
    {
        for (std::size_t i = 0; i < slots_.size(); ++i) {
            // Looked up anew at each refresh, because packages may be rebuilt in between. For an
            // empty slot this is null, which clears picture and name and hides the mark.
            const IapGiftPackageItem* chosen = packageById(choice_.selection[i]);
            PackageParts::showPicture(slots_[i].root(), "show_item_icon", chosen ? chosen->iconFile : "");
            slots_[i].write("show_item_name_label", chosen ? chosen->packageName : "");
            slots_[i].show("show_item_selected_tips_bg", chosen);
        }
        for (const auto& [id, cell] : candidates_)
            cell.show("package_item_selected", std::ranges::count(choice_.selection, id) > 0);
    }

    // Out of its slot, or into the first empty one.
    void toggle(int candidate)
    {
        playButtonEffect();
        std::vector<int>& selection = choice_.selection;
        // Looking for the candidate first keeps a package from being put into two slots. The
        // others don't move up: from 4101, 0, 4107 a tap on 4101 leaves 0, 0, 4107, and a tap on
        // 4203 then gives 4203, 0, 4107. If all slots are taken by others, the player gets a
        // message and nothing is redrawn.
        if (const auto taken = std::ranges::find(selection, candidate); taken != selection.end())
            *taken = Empty;
        else if (const auto free = std::ranges::find(selection, Empty); free != selection.end())
            *free = candidate;
        else
            return ownerScene->tell("2639");
        refreshSelectItem();
    }

    void showContents(int candidate)
    {
        playButtonEffect();
        if (IapGiftPackageItem* package = packageById(candidate)) PackageInfoDialog::showView(*package, ownerScene);
    }

    void confirm()
    {
        // Asked before anything else, so that a quick second tap doesn't raise the event twice.
        if (!mayTapOptionalPackage()) return;
        playButtonEffect();
        // The dialog stays open until each slot is filled. A package with no slots passes at once.
        if (std::ranges::count(choice_.selection, Empty) > 0) return ownerScene->tell("2636");
        // The choice is a member of this dialog, so it has to be sent before the dialog closes.
        Events::get().dispatch("EVENT_OPTIONALPACKAGE_CHOOSE_ITEM", choice_);
        closeDialog();
    }

    OptionalPackageChoice choice_;
    std::vector<LayoutPart> slots_; // nodes of the layout
    std::map<int, LayoutPart> candidates_;
};

} // namespace

void OptionalPackagePopView::showView(const OptionalPackageChoice& soFar, PBase* scene)
{
    // If init fails, for instance because the id names no package, there is no dialog and nothing
    // is shown.
    if (auto* dialog = engine::create<Composer>(soFar, scene)) dialog->show(scene);
}

bool mayTapOptionalPackage() { return QzUtils::canClick("OPTIONALPACKAGE_CLICK", 500); }
