#pragma once

#include "engine/core/Object.h"

#include <string>

class QzLayer;
class QzSprite;

// A drawer of the wardrobe as a button. It shows whether something is in it, whether something in it is new, and
// whether the level leaves it shut.
class CategoryButton {
public:
    enum State { HasItems, Empty, Locked };

    CategoryButton() = default;
    // The marks are copied from these, which stand in the layout as they shall stand on a button.
    CategoryButton(QzLayer* layer, QzSprite* icon, QzSprite* newMark, QzSprite* emptyMark);

    QzLayer* layer() const { return layer_; }
    QzSprite* icon() const { return icon_; }
    State state() const { return state_; }

    // A locked drawer stays as it is.
    void setContent(bool hasItems, bool hasNewItems);
    void setLocked(bool locked);
    void setNewMark(bool visible);
    bool hasNewMark() const;

private:
    void refresh();

    QzLayer* layer_ = nullptr;
    QzSprite* icon_ = nullptr;
    QzSprite *newMark_ = nullptr, *emptyMark_ = nullptr, *lock_ = nullptr; // children of the layer
    State state_ = HasItems;
};
