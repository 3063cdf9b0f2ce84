#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <string>

namespace engine {
class Label;
}
class QzSprite;
struct ButtonTemplate;

// The game's button: a picture with a text on it, as large as its picture. It plays no sound and takes every tap:
// sounds and guards belong to what it does.
//
//     auto* button = TextButton::createFromConfig(40301);
//     button->setClickCallback([this] { confirm(); });
//     button->addByPlaceHolder(layout->getSubLayer("button_40301"));
class TextButton : public QzLayer {
public:
    enum ClickEffectType { NoEffect, Highlight };

    static TextButton* create(const std::string& picture, const std::string& text, const std::string& font,
                              float fontSize, Color4 color);
    // In one of the styles of ButtonTemplate. Without a font it has the usual one of buttons.
    static TextButton* createFromConfig(int styleId, const std::string& font = {});
    bool init(const std::string& picture, const std::string& text, const std::string& font, float fontSize,
              Color4 color);

    void setClickCallback(std::function<void()> callback);
    // A veil while it is pressed.
    TextButton* setClickEffectType(ClickEffectType type);
    // Its text as well.
    void setGrayEnabled(bool gray, bool withChildren = true) override;
    // Grey, and takes no taps.
    void setTouchEnabledGrayEffect(bool enabled);
    // In place of a node of the layout, with the press effect.
    void addByPlaceHolder(Node* placeholder);

    // Another style, but for its ray of light.
    void setViewByConfig(int styleId, const std::string& font = {});
    void setBgSprite(const std::string& picture);
    QzSprite* getBgSprite() const { return background_; }

    void setText(const std::string& text);
    void setTextLabel(const std::string& text, const std::string& font, float fontSize, Color4 color);
    void enableTextLabelShadow(Color4 color, Vec2 offset);
    void enableTextLabelOutline(Color4 color, int width);
    void setLabelPosition(Vec2 position);
    // As parts of the picture's size.
    void setLabelPercentPosition(Vec2 part);

protected:
    bool doEventTouchAble(Node* node, QzTouchEvent& event) override;
    bool doEventWillMoveTo(Node* node, QzTouchEvent& event) override;
    void doEventTouchEnded(Node* node, QzTouchEvent& event) override;

private:
    void setStyle(const ButtonTemplate& style, const std::string& font);
    void addRayOfLight();

    QzSprite* background_ = nullptr; // children
    Label* label_ = nullptr;
    std::string font_;
    ClickEffectType clickEffect_ = NoEffect;
};
