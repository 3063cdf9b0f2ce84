#pragma once

#include "Classes/common/widgets/LayoutPart.h"

#include <functional>

class BoxItem;
class PBase;
class Screen;

// What the dialogs of random boxes have in common.

// Fills randombox/page.part: the box, a figure or a picture of its outfit, and all that it may hold. With a scene, a
// tap on one of those tells about it. May be repeated for another box.
void showBox(const LayoutPart& view, const BoxItem& box, PBase* opensDetailsOn);

// A copy of that part for one box, which also says how many the player has. It is empty until it is loaded.
class BoxPageItem : public QzLayer {
public:
    bool init(QzLayer* pattern, int boxId, PBase* opensDetailsOn);
    void loadContent();
    int boxId() const { return boxId_; }

private:
    Ref<QzLayer> pattern_; // until it is loaded
    int boxId_ = 0;
    PBase* opensDetailsOn_ = nullptr;
};

// The row with minus and plus, by which a number of boxes is chosen.
class BoxCounter {
public:
    void init(Screen& dialog, std::function<void()> onChanged);
    // Taps keep it between 0 and the most.
    void reset(int count, int most);
    int count() const { return count_; }

private:
    void set(int count);

    Screen* dialog_ = nullptr;
    std::function<void()> onChanged_;
    int count_ = 0, most_ = 0;
};
