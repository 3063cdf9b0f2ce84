#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/menu/MenuItemBase.h"
#include "framework/lists/QzScrollLayer.h"

struct OutfitsNameTemplate;

// The tab of a page of the album, with a badge for its rewards that wait.
class OutfitPageItem : public MenuItemBase {
public:
    bool init(QzLayer* design, const OutfitsNameTemplate& page);
    int pageId() const { return pageId_; }

    void setSelectStatus(bool selected) override;
    // Counts them again.
    void refreshRewardCount();
    void hideLine() { face_.show("outift_page_line", false); }

private:
    int pageId_ = 0;
    LayoutPart face_;
};

// All pages side by side.
class OutfitPageScroll : public QzHScrollLayer {
public:
    // `onChosen` hears of taps on other pages than the selected one.
    bool init(const Rect& view, QzLayer* design, std::function<void(int pageId)> onChosen);

    // Null for a page that isn't there.
    OutfitPageItem* getPageById(int pageId) const;
    void setSelectedPage(int pageId);
    // To the start of the view, or as near as the end of the strip allows.
    void scrollToPage(int pageId);

private:
    std::vector<OutfitPageItem*> pages_; // children
};
