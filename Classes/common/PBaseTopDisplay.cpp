/*
 * Answers calls about the top bar, its currencies and its buttons without changing anything on
 * screen. getTopLayer() returns null, so callers have to check it before use.
 */
#include "Classes/common/PBase.h"

void PBase::initTopDisplay() {}
void PBase::setTopDisplayVisible(bool) {}
void PBase::onTopDisplayUpdated(int) {}
void PBase::adaptOnResolutionTopDisplay() {}
TopLayer* PBase::getTopLayer() const { return nullptr; }
void PBase::onBuyStaminaButtonClick() {}
void PBase::onBuyGoldButtonClick() {}
void PBase::onBuyDiamondButtonClick() {}
void PBase::onBuyTicketButtonClick() {}
void PBase::onTrophyShopButtonClick() {}
void PBase::onLotteryCardAddButtonClick(int) {}
void PBase::onBuyStaminaCallback(int, const Json*, TipDialog*) {}
void PBase::onAddItemCallback(int, int, int) {}
void PBase::initStaminaDisplay(QzLayer*) {}
void PBase::initGoldDisplay(QzLayer*) {}
void PBase::initDiamondDisplay(QzLayer*) {}
void PBase::initContestTicketDisplay(QzLayer*) {}
// This and the three methods below drop their callback, so a click on those layers isn't connected
// to it here.
void PBase::initBuyStaminaEvent(QzLayer*, std::function<void()>) {}
void PBase::initBuyGoldEvent(QzLayer*, std::function<void()>) {}
void PBase::initBuyDiamondEvent(QzLayer*, std::function<void()>) {}
void PBase::initBuyContestTicketEvent(QzLayer*, std::function<void()>) {}
// The two lock questions have fixed and opposite answers for any button: false here, true for the
// click below.
bool PBase::lockFunctionButton(int, QzSprite*, int) { return false; }
bool PBase::onLockFunctionButtonClick(int) { return true; }
void PBase::showEnergyExceedLimitTips(Node*, PBase*, std::function<void()>) {}
