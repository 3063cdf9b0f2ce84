#pragma once

#include "framework/lists/QzScrollLayer.h"

// Pages side by side that a finger turns, with a dot for each. It fills an area of a layout; the dots stand where the
// layout has a sprite for them. A second list in the same area takes the place of the first.
//
//     pages_ = PagedList::createIn(need<QzLayer>("ads_rect"), pages, need<QzSprite>("page001"));
//     pages_->setArrows(need<QzSprite>("prev_button"), need<QzSprite>("next_button"));
//     pages_->setOnTurned([this](int page) { showPriceOf(page); });
//     pages_->openAt(2);
class PagedList : public QzHScrollLayer {
public:
    // Pages are as large as the area, and may be hidden copies of a layout's template. The dots may be null.
    static PagedList* createIn(QzLayer* area, const std::vector<QzLayer*>& pages, Node* dotsPlace);

    // Each is seen while there are pages on its side. Those that turn them beckon, too.
    void setArrows(QzSprite* previous, QzSprite* next, bool turnPages = false);
    // Whenever another page is shown.
    void setOnTurned(std::function<void(int page)> callback) { onTurned_ = std::move(callback); }
    // The sound of a page that turns; there is one unless it is switched off.
    void setSilent(bool silent) { isSilent_ = silent; }

    // At once.
    void openAt(int page) { showPage(static_cast<float>(page), false, false); }
    int page() const { return static_cast<int>(getCurrentPage()); }
    int pageCount() const { return getItemCount(); }

private:
    void addDots(Node* place);
    void onTurned(int page);
    void showArrows();

    Weak<Node> previous_, next_;
    std::function<void(int)> onTurned_;
    bool isSilent_ = false;
};
