#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>

class LabelScale9Layer;
class QzSprite;

// A swatch: one colour of a piece or an outfit, flat or as a picture, with a frame and a badge for how many the player
// owns. Its owner places it and says what a tap does.
class ColorBlockNode : public QzLayer {
public:
    static ColorBlockNode* create(Color4 color, Size size);
    static ColorBlockNode* create(const std::string& picture, Size size);
    // As tables write a colour: "#e86a92", or the file of a picture.
    static ColorBlockNode* createFromText(const std::string& colorOrPicture, Size size);
    bool init(Node* content, Size size);

    // No badge below 1.
    void setCountView(int count);
    int count() const { return count_; }
    void setSelectedView(bool selected);
    bool isSelectedView() const { return isChosen_; }

    int index = -1; // in the owner's list
    int goodsId = 0;

    // Of a flat one.
    // Nothing in the game calls this.
    void setColorLayerColor(Color4 color);

private:
    ColorLayer* colorLayer_ = nullptr; // children
    LabelScale9Layer* badge_ = nullptr;
    QzSprite* frame_ = nullptr;
    bool isChosen_ = false;
    int count_ = 0;
};
