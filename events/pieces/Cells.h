#pragma once

#include "Classes/common/widgets/LayoutPart.h"

#include <functional>

class TextButton;

// For the copied parts of a page.

// A copy, so far from the pattern, which is hidden.
LayoutPart copyBeside(QzLayer* pattern, Vec2 offset);
// So many steps of its own size to the right and down.
LayoutPart copyBeside(QzLayer* pattern, int right, int down);
// The text button of that style, where the part has "button_" + style.
TextButton* putButtonIn(LayoutPart part, int style, std::function<void()> action);
// Over the picture of a present that waits.
void showSparkles(Node* present, bool shown);
// A number in the middle of a node, and no wider. Each digit has a picture in the folder.
void showDigits(Node* place, int number, const std::string& folder);
