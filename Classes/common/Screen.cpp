#include "Classes/common/Screen.h"

#include "Classes/game/util/TextHelper.h"
#include "Classes/game/util/UILabelHelper.h"
#include "engine/Log.h"
#include "framework/QzLayerJson.h"

Node* Screen::findNode(const std::string& name) const
{
    const QzLayerJson* layout = screenLayout();
    return layout ? layout->getSubNode(name) : nullptr;
}

void Screen::reportMissing(const std::string& name, Node* standIn)
{
    QzLayerJson* layout = screenLayout();
    Log::print(Log::Error, LogTag, "%s has no %s of the kind that is needed",
               layout ? layout->getJsonFileName().c_str() : "a screen without a layout", name.c_str());
    standIn->setVisible(false);
    if (layout) {
        layout->addChild(standIn);
        layout->setSubNode(name, standIn);
    } else
        standIns_.push_back(standIn);
}

QzBase* Screen::onTap(const std::string& name, std::function<void()> action)
{
    QzBase* node = QzBase::convertToQzBase(findNode(name));
    if (!node) node = need<QzLayer>(name);
    node->setOnClick([action = std::move(action)](Node*, QzTouchEvent&) { action(); });
    return node;
}

void Screen::showLayoutTexts()
{
    const QzLayerJson* layout = screenLayout();
    for (int i = 0; layout && i < layout->getSubNodeCount(); ++i) {
        auto* place = dynamic_cast<QzLayer*>(layout->getSubNodeByIndex(i));
        if (place && !place->userObject() && !TextHelper::translateEntryById(place->getUserString()).empty())
            UILabelHelper::createLabel(place);
    }
}
