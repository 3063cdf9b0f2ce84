/*
 * Leads a tap on a buy button through its checks and questions to the order. buyPackage asks about
 * stamina, pay checks the money and asks about a running monthly card, and order hands over to
 * IapManager. Questions are answered later, so the callbacks carry the purchase as a copy and each
 * stage looks the package up again by its id instead of keeping a pointer. A stage that fails ends
 * the whole purchase.
 */
#include "Classes/game/scene/purchases/PackagePurchase.h"
#include "Classes/game/util/purchases/Shortage.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "framework/bridge/QzUtils.h"

#include <climits>

namespace {

// Null for one that can't be had now, and she is told. Asked again after every question, which may have stood for long.
IapGiftPackageItem* onSale(int packageId)
{
    // An unknown id gives null without a tip. One that is closed or sold out brings a tip if there
    // is a current scene, and being closed takes precedence over being sold out.
    IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(packageId);
    if (!package || (package->isOpen() && package->isHavaBuyCount())) return package;
    if (PBase* scene = PBase::getInstance()) scene->tell(package->isOpen() ? texts::NothingLeft : "1224");
    return nullptr;
}

void order(const PackagePurchase& purchase)
{
    const IapGiftPackageItem* package = onSale(purchase.packageId);
    if (!package) return;
    IapManager& manager = *IapManager::getInstance();
    // Without a source of its own the purchase leaves the manager's value as it is.
    if (purchase.source) manager.m_purchaseSource = *purchase.source;
    // Free packages take this way too. Only here is the count passed on.
    if (package->priceType != IapGiftPackageItem::RealMoney)
        return manager.internalPackagePurchaseRequest(package->id, purchase.count, purchase.indexs);
    // Chosen packages make it an optional package. The key of a coupon, if given, takes the place
    // of the package's own product.
    manager.purchasePackageIap(purchase.indexs.empty() ? IapManager::GiftPackage : IapManager::OptionalPackage,
                               package->id, purchase.productKey.empty() ? package->iapId1 : purchase.productKey,
                               purchase.indexs);
}

void askAboutRunningCard(PBase* scene, const PackagePurchase& purchase)
{
    constexpr int CardStillRuns = 1115, PopupZ = 3000;
    // Runs after this function has returned, hence the copy of the purchase.
    const auto prolong = [purchase](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        order(purchase);
    };
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(CardStillRuns, scene, {}, prolong);
    if (!popup) return;
    popup->show(scene, PopupZ);
    popup->setClickOutsideCloseByTipModalDialog(true, false);
}

void pay(PBase* scene, const PackagePurchase& purchase)
{
    const IapGiftPackageItem* package = onSale(purchase.packageId);
    if (!package) return;
    if (package->priceType == IapGiftPackageItem::RealMoney) {
        // Only real money has this brake: a tap that it refuses ends here without a word.
        if (!QzUtils::canClick("APPSTORE_PACKAGE_IAP", 1000)) return;
        Screen::playButtonEffect();
    } else if (!affordOrShowShortage(scene, package->getCurrencyId(), int64_t{package->price} * purchase.count)) {
        if (purchase.onShortage) purchase.onShortage();
        return;
    }
    // Asked only after the money check, so she isn't asked to prolong a card she can't pay for.
    const bool isRunningCard = package->packageClass == IapGiftPackageItem::MonthlyCard &&
                               GameManager::getInstance()->monthlyCardData.isOpen(package->id);
    if (isRunningCard)
        askAboutRunningCard(scene, purchase);
    else
        order(purchase);
}

} // namespace

void buyPackage(PBase* scene, const PackagePurchase& purchase)
{
    const IapGiftPackageItem* package = onSale(purchase.packageId);
    if (!package) return;
    // A copy, since the rewards of the chosen packages are added to it and the package itself must
    // not change.
    std::vector<ItemCount> goods = package->rewardItems;
    // With "12;15" the rewards of packages 12 and 15 join the goods. An id that isn't found is
    // skipped.
    for (const std::string& chosen : StringUtils4Me::split(purchase.indexs, ";"))
        if (const auto* part = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(std::atoi(chosen.c_str())))
            goods.insert(goods.end(), part->rewardItems.begin(), part->rewardItems.end());
    askAboutStamina(scene, std::move(goods), purchase.count, [scene, purchase] { pay(scene, purchase); });
}

// Expects the goods of a single purchase and multiplies them here: 60 stamina with a count of 5
// are checked as 300. Results beyond the int range are held at INT_MAX instead of wrapping to a
// negative number.
void askAboutStamina(PBase* scene, std::vector<ItemCount> goods, int count, const std::function<void()>& buy)
{
    for (ItemCount& item : goods)
        item.count = static_cast<int>(std::min<int64_t>(int64_t{item.count} * count, INT_MAX));
    if (overflowsStamina(goods))
        PBase::showEnergyExceedLimitTips(scene, scene, buy);
    else
        buy();
}

void trackPackage(PackageStep step, int packageId)
{
    // The number of the step is what gets sent, so renumbering PackageStep would change the
    // meaning of the recorded events.
    BrightmereHelper::trackSingleEvent("package", {static_cast<int>(step), "", "", packageId});
}
