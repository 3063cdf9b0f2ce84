#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>

class ClothesSet;
class QzSprite;

// A round portrait of somebody in an outfit, with the frame that the player has chosen.
class CircleAvatar : public QzLayer {
public:
    // Frame 0 is the ordinary one.
    static CircleAvatar* create(const ClothesSet& outfit, int frameId, bool showBackground, bool showFrame);
    // With its frame, as wide as a node of a layout that becomes its parent.
    static CircleAvatar* createOn(Node* place, const ClothesSet& outfit, int frameId);
    // Again for another outfit or frame.
    bool init(const ClothesSet& outfit, int frameId, bool showBackground, bool showFrame);

    // Another picture as frame; "" changes nothing.
    // Nothing in the game calls this.
    void setForeground(const std::string& picture);

private:
    void addFigure(const ClothesSet& outfit);
    void addFrame(int frameId);

    QzSprite* frame_ = nullptr; // child
};
