/*
 * Takes requests to show items, rewards and notices without opening a dialog. Callbacks given to
 * these methods are dropped and never run, so a caller must not make its next step depend on them.
 */
#include "Classes/common/PBase.h"

void PBase::showItemDetail(int, int, int, int, RibbonType, ButtonType, std::function<void()>) {}
void PBase::showItemDetailList(const std::vector<ItemCount>&, int, int, std::function<void()>) {}
void PBase::showItemPurchaseDetailList(const std::vector<ItemCount>&, int, int, std::function<void()>) {}
void PBase::showItemDetailListWithSkipBtn(const std::vector<ItemCount>&, bool, bool, int, int, std::function<void()>) {}
void PBase::showItemPurchaseDetailListWithSkipBtn(const std::vector<ItemCount>&, bool, bool, int, int,
                                                  std::function<void()>)
{
}
void PBase::showItemDetailListWithCustomData(const GetRewardEvnetData&) {}
void PBase::showItemPurchaseDetailListWithCustomData(const GetRewardEvnetData&) {}
// Neither the closing callback nor the one for a chosen access is called.
void PBase::showItemAccess(int, int, int, std::function<void(ZvModalDialog*)>,
                           std::function<void(ItemBase*, ItemBaseAccess)>)
{
}
void PBase::showCongratNoticeDialog(const std::vector<CongratNotice>&, int, std::function<void()>) {}
void PBase::showSkipButton(std::function<void()>) {}
void PBase::hideSkipButton() {}
// An empty layer instead of null, so a caller can add it to a scene without a check. The items
// don't affect its content.
QzLayer* PBase::createItemListLayer(const std::vector<ItemCount>&, int) { return engine::create<QzLayer>(); }
void PBase::runRewardAction(QzSprite*, int) {}
void PBase::playDetailAudio(int, GameNumber) {}
