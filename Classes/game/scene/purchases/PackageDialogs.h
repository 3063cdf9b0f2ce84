#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/util/purchases/IapPurchaseListener.h"

#include <map>

class IapGiftPackageItem;

// A dialog that shows one gift package and sells it.
class PackageDialog : public TipDialog {
public:
    enum Kind { Info, Item, Batch, RandomBox };
    static Kind kindFor(const IapGiftPackageItem& package, bool allowsBatch);
    // Empty and not shown yet.
    static PackageDialog* create(Kind kind, PBase* scene);

    void reload(IapGiftPackageItem& package);

    // A new one for the package, which goes when it is closed.
    // Nothing in the game calls this.
    static PackageDialog* showGiftPackageDialog(IapGiftPackageItem& package, PBase* scene);

protected:
    virtual void fill(IapGiftPackageItem& package) = 0;
    void onBuyButtonClickEvent(int count);
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    int packageId_ = 0;

private:
    void followTime();

    std::optional<std::string> limit_; // as shown
};

// For scenes that sell packages. Each kind of dialog is built once, and filled anew for the next package.
class IapGiftPackageDelegate : public IapPurchaseListener {
public:
    // Null when there is no such package.
    TipDialog* showGiftPackageBuyDialog(int packageId, PBase* scene, int zOrder = TipDialog::ZOrder);
    // The one that was shown last.
    void closeGiftPackageBuyDialog();

protected:
    ~IapGiftPackageDelegate() = default;
    virtual bool sellsInBatches() const { return false; }

private:
    std::map<PackageDialog::Kind, Weak<PackageDialog>> dialogs_;
    PackageDialog::Kind shownLast_ = PackageDialog::Info;
};
