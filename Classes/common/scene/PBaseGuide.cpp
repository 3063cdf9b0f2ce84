/*
 * Leads through a guide: the command keeps the progress, the layer takes the taps, and each tap it
 * accepts advances the command and calls showGuideLayer, which does nothing here.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/common/guides/GuideParts.h"

GuideCommand* PBase::guideCommand() const { return widgets_->guideCommand; }
GuideLayer* PBase::guideLayer() const { return widgets_->guideLayer; }

void PBase::setGuideCommand(const std::string& name, int lastStep)
{
    widgets_->guideCommand = GuideCommand::create(name, lastStep);
}

void PBase::releaseGuideCommand() { widgets_->guideCommand = nullptr; }

void PBase::showGuideLayer() {}

void PBase::triggerGuideLayerNextStep()
{
    if (!guideCommand()) return;
    guideCommand()->advance();
    showGuideLayer();
}

GuideLayer* PBase::addGuideLayer(uint8_t opacity)
{
    removeGuideLayer();
    widgets_->guideLayer = GuideLayer::create(opacity);
    addChild(guideLayer(), guides::ZOrder);
    return guideLayer();
}

// It may be in the middle of a tap, so it stays a little longer, unseen.
void PBase::removeGuideLayer()
{
    GuideLayer* layer = guideLayer();
    if (!layer) return;
    layer->setVisible(false);
    layer->stopAllActions();
    // Must come after stopAllActions, which would cancel the removal too.
    layer->runActionDelayRemoveSelf(0.1f);
    // Cleared at once, so addGuideLayer can put up a new layer while the old one is still leaving.
    widgets_->guideLayer = nullptr;
}

void PBase::setGuideSwallowLayerDefaultCallback()
{
    if (GuideLayer* layer = guideLayer())
        layer->setSwallowLayerClickEvent([this, layer](Node*, QzTouchEvent&) {
            // Off before the step, so that a second quick tap doesn't skip one.
            layer->setSwallowLayerEnabled(false);
            triggerGuideLayerNextStep();
        });
}
