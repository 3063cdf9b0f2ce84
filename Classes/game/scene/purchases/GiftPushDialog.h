#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <vector>

class IapGiftPackageItem;
class PagedList;

// Gift packages that are put before the player, a page each, with one buy button for the page that is shown.
//
//     GiftPushDialog* dialog = GiftPushDialog::create(scene);
//     if (dialog && dialog->reload(packageId, false, source)) dialog->show(scene);
class GiftPushDialog : public TipDialog {
public:
    static GiftPushDialog* create(PBase* scene);
    bool init(PBase* scene);

    // Those that are marked for it and can be bought; sorted ones begin with the newest.
    static std::vector<IapGiftPackageItem*> getShowGiftPushItems(bool sorted);

    // The given packages, else the requested one alone, else all that are pushed; it opens at the requested one, or for
    // 0 at the first. The source says to analytics who has opened it. False when that isn't on offer: there is nothing
    // to show then.
    bool reload(int requestedId, bool single, int source, const std::vector<int>& packageIds = {});
    void onBuyedGiftPackageEnd(int result, int packageId);
    // For the opener's close callback.
    void sendCloseBM() const;

    void onEnter() override;

private:
    enum Step { Loaded = 0, BuyTapped = 1, Bought = 2, Closed = 3 };

    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
    void onPageTurned();
    void setViewByGiftPkgItem(int packageId);
    void showTimeLeft() const;
    void onBuyButtonClickEvent();
    int shownPackage() const;
    void track(Step step, int packageId) const;

    PagedList* pages_ = nullptr; // child
    std::vector<int> packageIds_;
    bool isSingle_ = false;
    int source_ = 0;
};
