#include "Classes/common/scene/PBase.h"

void PBase::setGuideCommand(const std::string&, int) {}
void PBase::showGuideLayer() {}
void PBase::removeGuideLayer() {}
void PBase::triggerGuideLayerNextStep() {}
void PBase::setGuideSwallowLayerDefaultCallback() {}
GuideCommand* PBase::guideCommand() const { return nullptr; }
GuideLayer* PBase::guideLayer() const { return nullptr; }
