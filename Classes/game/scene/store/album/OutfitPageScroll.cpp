/*
 * Builds the tabs of the album's pages and keeps track of the open one. A tap on a tab only
 * reports its page id through onChosen; the tab changes its look when setSelectedPage is called.
 * The same pages_ list serves the lookup by id, the selection and the scrolling, in the order of
 * the configured pages.
 */
#include "Classes/game/scene/store/album/OutfitPageScroll.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "config/tables/Outfits.h"
#include "engine/text/Label.h"

bool OutfitPageItem::init(QzLayer* design, const OutfitsNameTemplate& page)
{
    pageId_ = page.id();
    setName("page_" + page.Key);
    useAnchor(0, 0);
    setContentSize(design->contentSize());
    setCustomizeTouchRect({{}, contentSize()}, true);
    noClickMoveEffect();
    setTouchSwallowsTouches(false);
    face_ = LayoutPart::copy(design, this);
    nameLabel = face_.write("outfit_page_text", page.name);
    refreshRewardCount();
    // Gives the new tab the look of a closed one; needs the face and the label from above.
    setSelectStatus(false);
    return true;
}

void OutfitPageItem::setSelectStatus(bool selected)
{
    constexpr UILabelConfig OpenTab = 805, OtherTab = 105;
    MenuItemBase::setSelectStatus(selected);
    face_.show("outfit_page_selected", selected);
    // The two states differ in their label style too, so the same text is set again with the other
    // style.
    if (nameLabel)
        UILabelHelper::reloadLabelWithConfig(nameLabel, std::string(nameLabel->text()), selected ? OpenTab : OtherTab);
}

void OutfitPageItem::refreshRewardCount()
{
    const std::size_t count = ItemDataManager::getInstance()->getAllCanGetRewardOutfitByPage(pageId_, false).size();
    // The badge is hidden when no outfit of the page has a reward to collect.
    face_.show("outfit_page_count_bg", count > 0);
    face_.write("outfit_page_count_label", std::to_string(count));
}

bool OutfitPageScroll::init(const Rect& view, QzLayer* design, std::function<void(int)> onChosen)
{
    design->setVisible(false);
    ObjectList<QzScrollItem> entries;
    for (const OutfitsNameTemplate* row : OutfitConfigHelper::getOutfitPageList()) {
        OutfitPageItem* page = pages_.emplace_back(engine::create<OutfitPageItem>(design, *row));
        page->setOnClick([this, page, onChosen](Node*, QzTouchEvent& event) {
            // Tabs scrolled out of the view and the tab already open don't report a tap.
            if (containsTouchLocation(event.touch) && !page->getSelectStatus()) onChosen(page->pageId());
        });
        entries.emplace_back(QzScrollItem::create(page, page->contentSize().width, page->contentSize().height));
    }
    // No tab follows the last one, so it needs no line; without pages there is no last one.
    if (!pages_.empty()) pages_.back()->hideLine();
    initWithItems(std::move(entries), view, {.clickable = false, .itemSpacing = 1, .startOffset = 5});
    // Comes after initWithItems, which was told that the entries aren't clickable.
    for (OutfitPageItem* page : pages_) page->setClickAble(true); // by their own handlers
    return true;
}

OutfitPageItem* OutfitPageScroll::getPageById(int pageId) const
{
    const auto page = std::ranges::find(pages_, pageId, &OutfitPageItem::pageId);
    return page == pages_.end() ? nullptr : *page;
}

void OutfitPageScroll::setSelectedPage(int pageId)
{
    // Goes through all tabs, so the former one closes in the same pass; an unknown id closes every
    // tab.
    for (OutfitPageItem* page : pages_) page->setSelectStatus(page->pageId() == pageId);
}

void OutfitPageScroll::scrollToPage(int pageId)
{
    // An id that isn't found gives the size of the list, and is left alone like the first page.
    const auto index = std::ranges::find(pages_, pageId, &OutfitPageItem::pageId) - pages_.begin();
    if (index == 0 || index == std::ssize(pages_)) return;
    // Aims at the tab before the wanted one, so that it stays in sight: for index 3 the position
    // of entry 2. The limits keep the list from being moved past its ends.
    setX(std::min(std::max(getItemScrollPosition(static_cast<int>(index) - 1), getMinPosition()), getMaxPosition()));
    updateScrollPosition(0, 0);
}
