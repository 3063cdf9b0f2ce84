/*
 * Builds, fills and refreshes the dialogs in which gift packages are bought. The package decides
 * the kind of dialog; reload writes what all kinds have in common and leaves the rest to the fill
 * of the class. From then on a tick each second looks the package up by its id, updates the
 * countdown and fills again when the limit text has changed. The scene's delegate holds a dialog
 * for each kind and uses it for one package after another, so fill has to set everything that an
 * earlier package may have left behind.
 */
#include "Classes/game/scene/purchases/PackageDialogs.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/draws/RandomBoxDialogs.h"
#include "Classes/game/scene/purchases/IapPackageItem.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"

#include <algorithm>

namespace {

const std::string Folder = "game/json/UI/System/iap/";

// The package's picture, or a figure in its clothes, and a list of what is in it.
class IapPackageInfoDialog : public PackageDialog {
public:
    bool init(PBase* scene, bool withModel)
    {
        // The two layouts differ in their nodes: the help button, the item icon and the monthly
        // card's layers are asked for just in the one without a figure.
        if (!TipDialog::init(Folder + (withModel ? "iap_sale_detail.json" : "iap_sale_detail_item.json"), scene))
            return false;
        withModel_ = withModel;
        showLayoutTexts();
        onButton("sale_iap_button", [this] { onBuyButtonClickEvent(1); });
        if (withModel) return true;
        onButton("help_btn", [scene] {
            constexpr int HelpZ = 10000;
            scene->showHelpTipsLayer(TextHelper::translateEntryById("4000"), HelpZ);
        });
        return true;
    }

private:
    void fill(IapGiftPackageItem& package) override
    {
        const PackageParts parts(layoutJson, package);
        PackageParts::showPicture(layoutJson, "sale_item", package.modelFile);
        parts.showLimit();
        need<QzSprite>("sale_iap_button")->setGrayEnabled(!package.isHavaBuyCount(), false);
        if (withModel_) {
            // A package with a picture of its own shows that in place of the figure. The figure is
            // hidden explicitly, since the dialog may have shown one for the package before.
            if (package.modelFile.empty())
                parts.showModel("outfit_model");
            else
                parts.hideModel("outfit_model");
            return parts.showContents("item_scroll_rect", {.opensDetailsOn = ownerScene});
        }
        // Set both ways round each time, because a monthly card and an ordinary package may follow
        // each other in the same dialog.
        const bool isCard = package.packageClass == IapGiftPackageItem::MonthlyCard;
        need<Node>("item_icon_layer")->setVisible(!isCard);
        need<Node>("monthlycard_layer")->setVisible(isCard);
        need<Node>("help_btn")->setVisible(isCard);
        if (isCard) PackageParts::showLines(layoutJson, "monthlycard_txt_label", package.text);
        parts.showContents(isCard ? "monthlycard_item_rect" : "item_scroll_rect",
                           {.perRow = 4, .rowSpacing = 30, .opensDetailsOn = ownerScene});
    }

    bool withModel_ = false;
};

// One item for diamonds, and a counter.
class IapPackageInfoBatchDialog : public PackageDialog {
public:
    bool init(PBase* scene)
    {
        constexpr int BuyButton = 10024;
        if (!TipDialog::init(Folder + "iap_sale_detail_item2.json", scene)) return false;
        auto* cost = need<QzLayer>("cost_tips_label");
        // Made once with an empty text; setCount loads each new text into it.
        costText_ = CusTomRichTextHelper::createCustomRichText(cost, "", nullptr, cost->contentSize().width,
                                                               RichTextAlign::Center);
        showLayoutTexts();
        // Reads count_ when it is tapped, so it buys the number shown at that moment.
        buyButton_ = putButton(BuyButton, [this] { onBuyButtonClickEvent(count_); });
        onTap("reduce_min_btn", [this] { setCount(1); })->noClickMoveEffect();
        // Going down is bounded here at 1, while going up is bounded by raiseCount.
        onTap("reduce_btn", [this] { setCount(std::max(1, count_ - 1)); })->noClickMoveEffect();
        onTap("add_btn", [this] { raiseCount(count_ + 1); })->noClickMoveEffect();
        onTap("add_max_btn", [this] { raiseCount(maxCount_); })->noClickMoveEffect();
        return true;
    }

private:
    void fill(IapGiftPackageItem& package) override
    {
        // Needs at least one item. kindFor chooses this dialog just for packages that have one.
        const ItemCount content = package.rewardItems.front();
        if (const ItemBase* item = ItemDataManager::getInstance()->getItemById(content.itemId)) {
            PBase::initItemIcon(need<QzSprite>("sale_item_icon"), item);
            write("item_name_label", item->name);
            PackageParts::showLines(layoutJson, "item_tips_label", item->description);
        }
        write("sale_item_count_label", "x" + std::to_string(content.count));
        PackageParts(layoutJson, package).showLimit("availabel_bg", "availabel_label");
        buyButton_->setGrayEnabled(!package.isHavaBuyCount());

        name_ = package.packageName;
        price_ = package.price;
        const int diamonds = owned(ItemId::Diamonds);
        // With a price of 60, 200 diamonds are enough for 3. Too few for even one still counts as
        // 1, so that the buy button can go ahead and buyPackage deal with the shortage. A price of
        // 0 gives 0 and avoids the division.
        const int affordable = diamonds < price_ ? 1 : price_ > 0 ? diamonds / price_ : 0;
        const int left = package.limitTimes - package.getBuyedCount();
        // If 5 may be bought and 3 have been, 2 are left; when the diamonds are enough for 3, the
        // limit is what stops the counter, at 2. When both allow the same number the flag stays
        // false, and the diamonds are given as the reason.
        isLimitReached_ = package.limitType != IapGiftPackageItem::Unlimited && left < affordable;
        maxCount_ = isLimitReached_ ? left : affordable;
        // Comes last because it reads the name, the price and the maximum set above. Each fill
        // therefore puts the counter back to 1.
        setCount(1);
    }

    void raiseCount(int count)
    {
        // Tests the present count, not the one asked for. This is enough as the callers ask for
        // one more or for the maximum itself, neither of which can then exceed maxCount_. At the
        // maximum the player is told which of the two bounds was met.
        if (count_ < maxCount_) return setCount(count);
        ownerScene->tell(isLimitReached_ ? texts::NothingLeft : "500061");
    }

    void setCount(int count)
    {
        count_ = count;
        write("set_count_label", std::to_string(count));
        // The layer's user string is the pattern and is never overwritten, so its placeholders are
        // there again for the next count. For 3 pieces at 60 the money is 180.
        const auto* cost = need<QzLayer>("cost_tips_label");
        const std::string text =
            TextHelper::fillIn(cost->getUserString(),
                               {{"<money_count>", std::to_string(count * price_)},
                                {"<money_name>", ItemDataManager::getInstance()->getItemById(ItemId::Diamonds)->name},
                                {"<package_count>", std::to_string(count)},
                                {"<package_name>", name_}});
        CusTomRichTextHelper::reloadCustomRichText(costText_, text, cost, 0, RichTextAlign::Center);
        for (const char* name : {"reduce_min_btn", "reduce_btn"})
            need<QzSprite>(name)->setGrayEnabled(count < 2, false);
        for (const char* name : {"add_btn", "add_max_btn"})
            need<QzSprite>(name)->setGrayEnabled(count >= maxCount_, false);
    }

    TextButton* buyButton_ = nullptr; // children
    CusTomRichText* costText_ = nullptr;
    std::string name_;
    int price_ = 0, count_ = 1, maxCount_ = 1;
    // Decides which message raiseCount gives at the maximum.
    bool isLimitReached_ = false; // before the diamonds are used up
};

} // namespace

// --- any of them ---

PackageDialog::Kind PackageDialog::kindFor(const IapGiftPackageItem& package, bool allowsBatch)
{
    // Tested first, so a random box gets its own dialog even if it could be bought in batches.
    if (package.packageClass == IapGiftPackageItem::RandomBox) return RandomBox;
    // The check for contents protects the batch dialog, which reads the first item without asking.
    if (allowsBatch && package.isBatchBuy() && !package.rewardItems.empty()) return Batch;
    return package.type ? Info : Item;
}

PackageDialog* PackageDialog::create(Kind kind, PBase* scene)
{
    if (kind == RandomBox) return createRandomBoxGiftBuyDialog(scene);
    if (kind == Batch) return engine::create<IapPackageInfoBatchDialog>(scene);
    // Info and Item are one class with two layouts: Info is the one with the figure.
    return engine::create<IapPackageInfoDialog>(scene, kind == Info);
}

PackageDialog* PackageDialog::showGiftPackageDialog(IapGiftPackageItem& package, PBase* scene)
{
    // Makes a new dialog at each call and always allows batches, unlike the delegate below, which
    // reuses its dialogs and asks sellsInBatches.
    PackageDialog* dialog = create(kindFor(package, true), scene);
    if (!dialog) return nullptr;
    dialog->reload(package);
    dialog->show(scene);
    return dialog;
}

void PackageDialog::reload(IapGiftPackageItem& package)
{
    // Must be set before followTime runs, which finds the package by it.
    packageId_ = package.id;
    write("title_text_label", package.packageName);
    const PackageParts parts(layoutJson, package);
    parts.showBadge();
    parts.showContribution();
    parts.showPrice();
    // Forgets the previous package's limit text. The first followTime then just notes the new one,
    // where a leftover would differ and cause a second fill.
    limit_.reset();
    fill(package);
    followTime();
    schedule(
        "time", [this](float) { followTime(); }, 1);
}

// A new day may bring back what was sold out.
void PackageDialog::followTime()
{
    // Looked up by id on each tick, not kept as a pointer, since the package may close while the
    // dialog is open. In that case the dialog stays as it was last filled.
    IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(packageId_);
    if (!package) return;
    PackageParts(layoutJson, *package).showCountdown();
    const std::string limit = IapPackageItem::getLimitCountStr(*package).value_or("");
    // Filling just on a change also spares the batch dialog's counter, which fill sets back to 1
    // and which would otherwise be lost each second.
    if (limit_ && *limit_ != limit) fill(*package);
    limit_ = limit;
}

void PackageDialog::onBuyButtonClickEvent(int count)
{
    trackPackage(PackageStep::BuyTapped, packageId_);
    buyPackage(ownerScene,
               {.packageId = packageId_, .count = count, .onShortage = whileShown([this] { closeDialog(); })});
}

// --- the scene's ---

TipDialog* IapGiftPackageDelegate::showGiftPackageBuyDialog(int packageId, PBase* scene, int zOrder)
{
    constexpr uint8_t Light = 96, Dark = 127;
    IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(packageId);
    if (!package) return nullptr;
    // Remembered so that closeGiftPackageBuyDialog knows which of the dialogs to close.
    shownLast_ = PackageDialog::kindFor(*package, sellsInBatches());
    Weak<PackageDialog>& dialog = dialogs_[shownLast_];
    // The pointer is weak: it turns empty when the dialog is destroyed, and a new one is then made
    // here.
    if (!dialog) dialog = PackageDialog::create(shownLast_, scene);
    if (!dialog) return nullptr;
    dialog->reload(*package);
    // A dialog that already has its modal host is shown again through it, so zOrder and the shade
    // count just when it is first shown.
    if (dialog->getTipModalDialog())
        dialog->showByTipModalDialog();
    else
        dialog->show(scene, zOrder, false, shownLast_ == PackageDialog::RandomBox ? Light : Dark);
    return dialog;
}

void IapGiftPackageDelegate::closeGiftPackageBuyDialog()
{
    PackageDialog* dialog = dialogs_[shownLast_];
    // Buying a free package opens no dialog, yet onBuyPackageSuccess calls this all the same, so
    // an empty pointer is an ordinary case.
    if (!dialog) return;
    if (shownLast_ == PackageDialog::RandomBox) Events::get().dispatch("EVENT_RANDOM_BOX_REFRESH");
    dialog->closeDialog();
}
