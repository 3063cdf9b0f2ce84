#include "Classes/common/scene/Screen.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/core/Events.h"
#include "engine/core/Log.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

Screen::Screen() = default;
Screen::~Screen() = default;

void Screen::listen(const std::string& event, std::function<void(Event&)> handler)
{
    // The cast searches the complete object, so it gives null for a screen class that is not also
    // an Object.
    listeners_.emplace_back(Events::get().on(dynamic_cast<Object*>(this), event, std::move(handler)));
}

void Screen::dropCallbacks()
{
    // The old flag is released here: whoever watches it through a weak pointer finds it gone,
    // while later callbacks can hold the new one.
    shown_ = std::make_shared<bool>(true);
    for (const Ref<EventListener>& listener : listeners_) Events::get().remove(listener);
    listeners_.clear();
}

// --- the layout ---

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
    // Reached when the name is missing or its node cannot be converted.
    if (!node) node = need<QzLayer>(name);
    node->setOnClick([action = std::move(action)](Node*, QzTouchEvent&) { action(); });
    return node;
}

QzSprite* Screen::onButton(const std::string& name, std::function<void()> action)
{
    auto* button = need<QzSprite>(name);
    PBase::setDressUpButtonTouchEvents(button, [action = std::move(action)](Node*, QzTouchEvent&) { action(); });
    return button;
}

TextButton* Screen::putButton(int style, std::function<void()> action)
{
    TextButton* button = PBase::createTextButton(style, screenLayout(), "game_arial");
    button->setClickEffectType(TextButton::Highlight);
    button->setClickCallback(std::move(action));
    return button;
}

Label* Screen::write(const std::string& name, const std::string& text)
{
    return UILabelHelper::writeOn(need<QzLayer>(name), text);
}

Label* Screen::writeOwnText(const std::string& name) { return UILabelHelper::writeOwnText(need<QzLayer>(name)); }

void Screen::playButtonEffect() { AudioHelper::getInstance()->playGameEffect("Common:button"); }

std::function<void()> Screen::withSound(std::function<void()> action)
{
    // Captures the action alone. playButtonEffect is static, so the returned function may outlive
    // the screen.
    return [action = std::move(action)] {
        playButtonEffect();
        action();
    };
}

void Screen::showLayoutTexts()
{
    const QzLayerJson* layout = screenLayout();
    for (int i = 0; layout && i < layout->getSubNodeCount(); ++i) {
        auto* place = dynamic_cast<QzLayer*>(layout->getSubNodeByIndex(i));
        // Leaves out places that carry a user object and those whose user string has no
        // translation.
        if (place && !place->userObject() && !TextHelper::translateEntryById(place->getUserString()).empty())
            UILabelHelper::createLabel(place);
    }
}
