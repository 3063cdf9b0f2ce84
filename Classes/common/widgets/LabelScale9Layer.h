#pragma once

#include "Classes/game/util/text/UILabelHelper.h"
#include "framework/nodes/QzLayer.h"

#include <string>

namespace engine {
class NineSlice;
}

// A text on a picture that grows with it: badges, name plates, bubbles.
class LabelScale9Layer : public QzLayer {
public:
    // `space` is what lies between the text and the edges on each side.
    static LabelScale9Layer* create(const std::string& picture, const std::string& text, UILabelConfig style,
                                    Size space = {5.5f, 2});
    static LabelScale9Layer* create(const std::string& picture, const std::string& text, const std::string& font,
                                    float fontSize, Color4 color, Size space = {5.5f, 2});
    bool init(const std::string& picture, Label* label, Size space);

    void setLabelText(const std::string& text);
    // The size counts from the next change on.
    void setLabelFontSize(float size);
    Label* label() const { return label_; }

    void setMinWidth(float width);
    void setMinHight(float height);
    void setMinSizeBySelfBgSprite();
    // After a change of the label itself.
    void updateScale9SpriteSize();

    // Nothing in the game calls these.
    void setLabelFontColor(Color4 color);
    void setSpaceSize(Size space);
    void setC9SpriteCapInsets(const Rect& insets);
    // As the picture is before it is stretched.
    void setMinWidthBySelfBgSprite();
    void setMinHightBySelfBgSprite();

private:
    Label* label_ = nullptr; // children
    NineSlice* background_ = nullptr;
    Size space_, least_;
};
