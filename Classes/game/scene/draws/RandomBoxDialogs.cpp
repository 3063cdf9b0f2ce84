/*
 * Holds three dialogs about random boxes: one opens the boxes she owns, one shows what a box may
 * hold, and one sells packages with a box in them. The first and the last share a layout, and each
 * hides the parts that belong to the other. In both, a BoxCounter holds the chosen number, and its
 * callback updates the button or the price. Opening sends a request, and the dialog then follows
 * two events, one for the new stock and one for the rewards. The detail dialog has a single page
 * and no counter.
 */
#include "Classes/game/scene/draws/RandomBoxDialogs.h"

#include "Classes/common/lists/PagedList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/draws/BoxPageItem.h"
#include "Classes/game/scene/purchases/IapPackageItem.h"
#include "Classes/game/scene/purchases/PackageDialogs.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/draws/RandomBoxModel.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/DrawRules.h"
#include "engine/core/Events.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr char Layout[] = "game/json/UI/System/randombox/randombox.json";
constexpr uint8_t MaskOpacity = 96;

class OwnedBoxes : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init(Layout, scene)) return false;
        // The layer itself stays hidden: it is the model that reloadView hands to each page.
        need<Node>("randombox_layer")->setVisible(false);
        need<Node>("buy_btn_layer")->setVisible(false);
        // The button is made before the counter, whose callback reaches for it.
        openButton_ = putButton(40110, [this] { onOpenBoxClick(); });
        counter_.init(*this, [this] { openButton_->setGrayEnabled(counter_.count() < 1); });
        setDialogTouchRect("common_popup");
        reloadView(0);
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_RANDOM_BOX_REFRESH", [this](Event& event) {
            // Once the last box is gone the dialog is closing, and a further refresh must neither
            // close it again nor rebuild its pages.
            if (isEmptied_) return;
            isEmptied_ = !RandomBoxModel::haveBoxItems();
            if (isEmptied_)
                closeAndPlayCloseEffect();
            else
                reloadView(event.valueOr(0));
        });
        // After the last box the dialog is closing already, but still on stage.
        listen("EVENT_RANDOM_BOX_SHOW_REWARDS", [this](Event& event) {
            const auto* rewards = event.get<std::vector<ItemCount>>();
            if (!rewards || rewards->empty()) return;
            const bool areSeveral = rewards->size() > 1;
            ownerScene->showItemDetailListWithSkipBtn(*rewards, areSeveral, areSeveral, 0, PBase::ItemZ);
        });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // At the page of that box, or else at the first.
    void reloadView(int boxId)
    {
        // pages_ merely points at the pages that the list gets in the same order, so an index in
        // it is also a page number. The old pointers go before new pages are made.
        pages_.clear();
        for (const auto& [id, count] : RandomBoxModel::getOwnedBoxItems())
            pages_.push_back(engine::create<BoxPageItem>(need<QzLayer>("randombox_layer"), id, ownerScene));
        PagedList* list =
            PagedList::createIn(need<QzLayer>("randombox_rect"), {pages_.begin(), pages_.end()}, need<Node>("page"));
        list->setArrows(need<QzSprite>("prev_button"), need<QzSprite>("next_button"), true);
        need<Node>("open_layer")->setVisible(!pages_.empty());
        openButton_->setVisible(!pages_.empty());

        // With boxes 7, 9 and 12, a wanted 9 gives index 1. A box that isn't there, such as one
        // whose last piece was just opened, gives 0.
        const auto wanted = std::ranges::find(pages_, boxId, &BoxPageItem::boxId);
        const int first = wanted == pages_.end() ? 0 : static_cast<int>(wanted - pages_.begin());
        list->setOnTurned([this](int page) { showPage(page); });
        if (first > 0) list->openAt(first);
        // Called directly, because openAt is skipped for the first page, and that page needs its
        // content, title and counter too.
        showPage(first);
    }

    void showPage(int index)
    {
        // Also covers an empty list, where reloadView still asks for page 0. std::ssize is signed,
        // so a negative index compares correctly.
        if (index < 0 || index >= std::ssize(pages_)) return;
        BoxPageItem* page = pages_[static_cast<std::size_t>(index)];
        // The content is loaded when its page is shown, not for all pages when the list is built.
        page->loadContent();
        boxId_ = page->boxId();
        write("title_text_label", ItemConfigHelper::getItemName(boxId_));
        // The number starts at all she owns of this box, which is also the most she can choose.
        counter_.reset(owned(boxId_), owned(boxId_));
    }

    void onOpenBoxClick()
    {
        playButtonEffect();
        // Nothing on the dialog changes here; the events heard in onEnter do that. A count of 0 or
        // a dialog that is already closing sends no request.
        if (counter_.count() > 0 && !isEmptied_) RandomBoxModel::openOwnedBoxItemsReq(boxId_, counter_.count());
    }

    std::vector<BoxPageItem*> pages_; // children
    TextButton* openButton_ = nullptr;
    BoxCounter counter_;
    int boxId_ = 0;
    bool isEmptied_ = false;
};

class BoxDetail : public TipDialog {
public:
    bool init(PBase* scene, int boxId)
    {
        if (!TipDialog::init("game/json/UI/System/tips/box_check_popup.json", scene)) return false;
        write("title_text_label", ItemConfigHelper::getItemName(boxId));
        // This layer is both the model of the page and the mark for its place. It is hidden, and
        // the page goes into the same parent at the same position, one step above it.
        auto* place = need<QzLayer>("randombox_layer");
        place->setVisible(false);
        auto* page = engine::create<BoxPageItem>(place, boxId, nullptr);
        page->loadContent();
        page->setPosition(place->position());
        place->parent()->addChild(page, place->zOrder() + 1);
        setDialogTouchRect("common_popup");
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

// Sells a package whose first reward is a box, several at a time where that is possible. init
// prepares the frame without a package; fill then shows one and resets the counter, whose callback
// writes the price.
class RandomBoxGiftBuyDialog : public PackageDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init(Layout, scene)) return false;
        for (const char* name : {"button_40110", "prev_button", "next_button", "page"})
            need<Node>(name)->setVisible(false);
        auto* promise = need<QzLayer>("draw_lucky_label");
        // The label's user string is the id of its text, so it is read before the label is loaded
        // again with the translation.
        UILabelHelper::reloadWrappedLabel(promise, TextHelper::translateEntryById(promise->getUserString()));
        write("randombox_tips_label", TextHelper::translateEntryById("600503"));
        counter_.init(*this, [this] { showPrice(); });
        onButton("buy_btn", [this] { onBuyBtnClick(); });
        setDialogTouchRect("common_popup");
        return true;
    }

private:
    // The package is looked up by its id at each use instead of being kept, and the callers check
    // for null.
    IapGiftPackageItem* package() const
    {
        return IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(packageId_);
    }

    void fill(IapGiftPackageItem& package) override
    {
        // A package without rewards looks up id 0. If no box is found, the layer is hidden and the
        // counter gets 0 as its most.
        const int boxId = package.rewardItems.empty() ? 0 : package.rewardItems.front().itemId;
        const BoxItem* box = ItemDataManager::getInstance()->getBoxItemById(boxId);
        need<Node>("randombox_layer")->setVisible(box);
        if (box) showBox(LayoutPart(need<Node>("randombox_layer")), *box, ownerScene);
        showGuarantee(package);
        counter_.reset(1, box ? mostOf(package) : 0);
    }

    // The first is offered even if she can't pay for it: the tap then tells her where to get the money.
    static int mostOf(IapGiftPackageItem& package)
    {
        // A limited package allows what is left of its limit, whatever money she has: 5 with 2
        // bought leaves 3. Otherwise her money decides: 950 at a price of 200 gives 4, unless
        // MostBoxesAtOnce is lower. A price of 0 gives 1 and is kept away from the division.
        if (package.limitType != IapGiftPackageItem::Unlimited) return package.limitTimes - package.getBuyedCount();
        return package.price > 0
                   ? std::clamp(owned(package.getCurrencyId()) / package.price, 1, draw_rules::MostBoxesAtOnce)
                   : 1;
    }

    void showGuarantee(const IapGiftPackageItem& package)
    {
        const int bought = IapGiftPackageManager::getInstance()->getPkgGuaranteedTimes(package.id);
        const int needed = draw_rules::boxesToGuarantee(IapPackageItem::getRandomBoxGuaranteedNum(package));
        auto* ring = need<QzSprite>("lucky_progress_bar");
        barOf(ring)->setKind(ProgressNode::Kind::Radial);
        barOf(ring)->setMidpoint({0.5f, 0.5f});
        showProgress(ring, bought, needed);
        write("lucky_count_label", outOf(bought, needed));
        // The guarantee is shown while something is left to collect: at 7 of 8 it is still there,
        // at 8 of 8 it is gone.
        need<Node>("lucky_progress_layer")
            ->setVisible(IapPackageItem::getRandomBoxCollectedNum(package) <
                         IapPackageItem::getRandomBoxAllNum(package));
    }

    void showPrice()
    {
        IapGiftPackageItem* offer = package();
        if (!offer) return;
        PriceTag price = PackageParts(layoutJson, *offer).priceTag();
        if (price.currency != 0) {
            // Multiplied in 64 bits, as price times count might not fit into an int. A price of
            // 300 for 5 boxes gives 1500.
            price.amount = std::to_string(int64_t{offer->price} * counter_.count());
        } else if (offer->priceType == IapGiftPackageItem::RealMoney) {
            // The tag of a real-money price is text, so its number is cut out, multiplied and put
            // back behind the sign. If the parts are "$" and "1.99", three boxes give "$5.97".
            // atof reads text that isn't a number as 0.
            const auto [sign, number] = IapManager::splitCurrencyStr(price.amount);
            char total[32];
            std::snprintf(total, sizeof total, "%.2f", std::atof(number.c_str()) * counter_.count());
            price.amount = sign + total;
        }
        PriceRow{.icon = "price_icon", .amount = "price_label"}.show(layoutJson, price);
        need<QzSprite>("buy_btn")->setGrayEnabled(counter_.count() < 1, false);
    }

    // The platform store sells one thing at a time, and its report knows nothing of the guarantee.
    void onBuyBtnClick()
    {
        // The null test comes first, since priceType is read from the offer. A missing offer, a
        // count of 0 or a price in real money ends in a tracked tap without a purchase; other
        // offers are bought with the chosen count.
        const IapGiftPackageItem* offer = package();
        if (!offer || counter_.count() < 1 || offer->priceType == IapGiftPackageItem::RealMoney)
            return trackPackage(PackageStep::BuyTapped, packageId_);
        playButtonEffect();
        onBuyButtonClickEvent(counter_.count());
    }

    BoxCounter counter_;
};

} // namespace

TipDialog* RandomBoxDialog::showView(PBase* scene)
{
    // The result is null if the dialog's init failed, for instance because its layout didn't load.
    auto* dialog = engine::create<OwnedBoxes>(scene);
    if (dialog) dialog->show(scene, TipDialog::ZOrder, true, MaskOpacity);
    return dialog;
}

TipDialog* RandomBoxDetailDialog::showView(int boxId, PBase* scene)
{
    auto* dialog = engine::create<BoxDetail>(scene, boxId);
    if (dialog) dialog->show(scene, PBase::ItemZ, true, MaskOpacity);
    return dialog;
}

PackageDialog* createRandomBoxGiftBuyDialog(PBase* scene) { return engine::create<RandomBoxGiftBuyDialog>(scene); }
