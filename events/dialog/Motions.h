#pragma once

#include "config/ItemCount.h"
#include "framework/nodes/QzSprite.h"

#include <functional>
#include <vector>

class QzScrollLayer;

// How things move on the pages of the dialog.

// There and back for ever, each way in so many seconds.
void beckon(Node* node, Vec2 by, float seconds);
// A present that can be taken.
void showWobble(QzSprite* present, bool wobbles);
// Shows for a moment what a present holds, unless it is doing so. The panel's anchor comes to lie at this distance from
// the present, and above all else of the page.
void previewPresent(Node* present, const std::vector<ItemCount>& items, Node* page, Vec2 distance, int alignment,
                    Vec2 anchor = {0.5f, 0.5f});

// A list that can sink until only its first row is left, with what rides on it and the arrow that does it.
class FoldingList {
public:
    // It begins open at this row, or folded.
    void init(QzScrollLayer* list, Node* rider, QzSprite* arrow, bool isOpen, int row = 0);

private:
    void resetUIPosition(bool animated);

    QzScrollLayer* list_ = nullptr; // nodes of the page
    Node *rider_ = nullptr, *arrow_ = nullptr, *tray_ = nullptr;
    Vec2 riderPlace_;
    bool isOpen_ = false;
};

// The arrow of something that folds. It bobs, and takes one tap a second.
void initFoldArrow(QzSprite* arrow, std::function<void()> onTap);
void turnFoldArrow(Node* arrow, bool isOpen);
void slideTo(Node* node, Vec2 place, bool animated = true);
