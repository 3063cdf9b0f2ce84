// Several packages of clothes: the first that the player takes is free, the others cost tokens.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Purchases.h"
#include "engine/text/Label.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

// One of NotChosen, ChosenForFree or Bought, as the cases below tell them apart. It is asked anew
// each time, so tabs and buttons follow the model without a copy here.
int statusOf(int package) { return ActivityModel::getInstance()->getChooseStatus(package); }

// The page keeps one selected package, and select() redraws all that depends on it. Both buttons
// lead to onBuyBtnClick(), which asks the player first; take() then sends the claim, and the event
// that follows brings control back to select().
class ChooseOneOfThreeView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        if (!ActivityViewBase::init(request, "game/json/UI/System/event/event_43_3choose.json")) return false;
        putRichText(need<QzLayer>("event_explain_label"), activityTemplate->info1);
        write("package_included_label", TextHelper::translateEntryById("7136002"));
        // The free button and the price button share one handler, which itself finds out whether
        // the choice is free. showButtons() shows one of them at a time.
        freeButton_ = putButton(10105, [this] { onBuyBtnClick(); });
        onTap("buy_btn_layer", [this] { onBuyBtnClick(); });
        // Comes last, because it selects a package and so needs `freeButton_` to be set.
        initPkgTab();
        return true;
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Selecting the same package again is the refresh: it rereads each status, so the icons
        // and the buttons change after a claim.
        listen("EVENT_CHOOSE_CLAIM_PKG", [this](Event&) { select(current_); });
        // "0" marks the opening of the page; take() reports "1" or "2" under the same name.
        BrightmereHelper::trackSingleEvent("freeSketchs", {"0"});
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("event_explain_layer", {0, 1});
    }

    void initModelLayer() override { figure.show(layout, true, {}); }

    // Makes a tab for each package of this event and selects the first one to show.
    void initPkgTab()
    {
        // The map is filled before any node is made, so the tabs stand in the order of their ids,
        // whatever the order of the table.
        for (const ChooseTemplate& package : ChooseTemplate::all())
            if (package.activityID == activityId) tabs_[package.id()] = {};

        auto* pattern = need<QzLayer>("package01_btn_layer");
        std::vector<int> left;
        for (int place = 0; auto& [id, tab] : tabs_) {
            tab = copyBeside(pattern, place++, 0);
            tab.root()->setName("package_" + std::to_string(id));
            tab.showPicture("package01_btn_img", ChooseTemplate::get(id).banner);
            // The id is copied into the callback, as the tap comes after the loop has ended.
            onCellTap(dynamic_cast<QzBase*>(tab.root()), [this, package = id] { select(package); });
            if (statusOf(id) == ActivityModel::NotChosen) left.push_back(id);
        }

        // No package is favoured while the choice is free. Once she has them all, none is selected.
        if (left.empty()) return select(0);
        // A free choice draws one of those left at random. Otherwise it is the first, which has
        // the lowest id: with 4 and 6 left, 4 is selected.
        select(left[isFree() ? static_cast<std::size_t>(QzUtils::randomInt(static_cast<int>(left.size()))) : 0]);
    }

    // Expects the tabs to exist. A package without a row, such as the 0 from initPkgTab(), hides
    // the package's details and shows a general text in place of its name.
    void select(int package)
    {
        // Set before the rest, because showButtons() and the marks on the tabs read it.
        current_ = package;
        for (const auto& [id, tab] : tabs_) {
            tab.show("package01_claim_icon", statusOf(id) == ActivityModel::ChosenForFree);
            tab.show("package01_soldout_icon", statusOf(id) == ActivityModel::Bought);
            tab.show("package01_btn_choose", id == current_);
        }
        const ChooseTemplate* row = ChooseTemplate::find(current_);
        write("package_name_label", row ? row->name : TextHelper::translateEntryById("7136006"));
        need<Node>("package_layer")->setVisible(row);
        // Everything below reads the row. The tabs and the name are up to date by now.
        if (!row) return;
        showItems(itemsOf(row->ItemIdRun()));
        showButtons(*row);
    }

    // Dresses the figure in the whole package and lists its items in two columns, one cell for
    // each id, so cells and ids share their index.
    void showItems(const std::vector<int>& ids)
    {
        figure.dress(ids);
        const Cells list = putCells(
            {.area = need<Node>("item_rect"), .pattern = need<QzLayer>("item_layer"), .columns = 2, .topGap = 8},
            ids.size());
        for (std::size_t i = 0; i < ids.size(); ++i) {
            const LayoutPart cell(list.cells[i]);
            const ItemBase* item = ItemDataManager::getInstance()->getItemById(ids[i]);
            // The star count is read from the item, so an id without one must stop here.
            if (!item) continue;
            PBase::initItemIcon(cell.sprite("item_icon"), ids[i]);
            ItemMarks::showEventBadge(cell.sprite("item_event"), item);
            cell.write("item_name_label", ItemConfigHelper::getItemName(ids[i]));
            ItemMarks::showStars(cell.sprite("item_star_icon"), item->star);
            cell.show("item_owned_icon", owns(ids[i]));
        }
    }

    // Chooses between the free and the price button for the selected package.
    void showButtons(const ChooseTemplate& package)
    {
        const int status = statusOf(current_);
        // A package that was taken for free keeps the free button, grayed, even when the free
        // choice is used up. A bought one shows its price, grayed, unless a free choice is open.
        const bool showsFree = status == ActivityModel::ChosenForFree || isFree();
        auto* priceButton = need<QzLayer>("buy_btn_layer");
        freeButton_->setVisible(showsFree);
        priceButton->setVisible(!showsFree);
        freeButton_->setGrayEnabled(status != ActivityModel::NotChosen);
        PBase::initItemIcon(need<QzSprite>("token_icon"), package.TokenId);
        PBase::initItemIcon(need<QzSprite>("buy_price_old_icon"), package.TokenId);
        write("price_label", std::to_string(package.TokenNum));
        const Label* oldPrice = write("buy_price_old_label", std::to_string(package.Price));
        auto* stroke = need<Node>("buy_price_old");
        // The stroke through the old price gets the width of the text just written, so this must
        // follow write(). Its height stays that of the layout.
        stroke->setContentSize({oldPrice->contentSize().width, stroke->contentSize().height});
        priceButton->setGrayEnabled(status != ActivityModel::NotChosen);
    }

    // Checks everything that could make the claim pointless before it asks the player; nothing is
    // sent until she confirms.
    void onBuyBtnClick()
    {
        if (!QzUtils::canClick("BuyClick", 500) || !isStillOpen(ownerScene, *activityTemplate)) return;
        const ChooseTemplate* package = ChooseTemplate::find(current_);
        // Graying is only the look of the button, so the status is tested here as well. It also
        // covers the case that no package is selected.
        if (!package || statusOf(current_) != ActivityModel::NotChosen) return;
        // Tokens matter only when the choice is not free. If they fall short, the shortage is
        // shown and no question follows.
        if (!isFree() && !affordOrShowShortage(ownerScene, package->TokenId, package->TokenNum, TipDialog::ZOrder))
            return;

        // The package is fixed when the question opens, so a later change of the selection cannot
        // alter what is taken. whileShown() guards the callback, which uses the page.
        PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(
            isFree() ? 1150 : 1105, ownerScene, {}, whileShown([this, id = current_](TipDialog* dialog) {
                dialog->closeAndPlayCloseEffect();
                take(id);
            }));
        if (!popup) return;
        // The free dialog has a text of its own with a gap for the name; the paid one gets its
        // whole question from priceQuestion().
        if (isFree())
            popup->fillIn({{"<item>", package->name}});
        else
            popup->setContentTextNow(priceQuestion(*package));
        // The question's wording depends on whether the choice is free. The callback reads that
        // state when it is called, and holds the event's id instead of the page.
        popup->asksAbout([id = activityId] { return ActivityModel::getInstance()->canClaimChoose(id); });
        popup->show(ownerScene);
    }

    static std::string priceQuestion(const ChooseTemplate& package)
    {
        // The count is left empty, since a package is sold as one piece and its name says enough.
        return TextHelper::fillIn("1204", {{"<money_count>", TextHelper::getCurrencyDisplay(package.TokenNum)},
                                           {"<money_name>", ItemConfigHelper::getItemName(package.TokenId)},
                                           {"<item_count>", ""},
                                           {"<item_name>", package.name}});
    }

    void take(int package)
    {
        // The event may have closed while the question was open.
        if (!isStillOpen(ownerScene, *activityTemplate)) return;
        // Reported before the claim is sent, because the claim can use up the free choice and
        // isFree() would then give another answer.
        BrightmereHelper::trackSingleEvent("freeSketchs", {isFree() ? "1" : "2", std::to_string(package)});
        ActivityModel::getInstance()->sendClaimChoosePkg(activityId, package);
    }

    // Belongs to the event, not to a package: one free claim changes it for all tabs.
    bool isFree() const { return ActivityModel::getInstance()->canClaimChoose(activityId); }

    // Filled once by initPkgTab(); select() goes through it to refresh the marks.
    std::map<int, LayoutPart> tabs_; // by package
    TextButton* freeButton_ = nullptr;
    // 0 while none is selected.
    int current_ = 0;
};

} // namespace

ActivityViewBase* createChooseOneOfThreeView(const PageRequest& request)
{
    return create<ChooseOneOfThreeView>(request);
}
