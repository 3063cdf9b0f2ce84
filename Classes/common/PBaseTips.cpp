/*
 * Takes tips, banners, help and error codes without displaying them, and gives the caller no sign
 * of that.
 */
#include "Classes/common/PBase.h"

void PBase::showTextTip(const std::string&) {}
void PBase::showTextTipByErrorCode(const std::string&, GameErrorCode, int) {}
void PBase::showGXTips(const std::vector<std::string>&) {}
void PBase::showHelpTipsLayer(const std::string&, int) {}
void PBase::showTipsBubbleFrame(const std::string&, Vec2) {}
void PBase::hideTipsBubbleFrame() {}
void PBase::queueTopTips(int) {}
void PBase::showIRateDialog(int) {}
