/*
 * Builds a pager inside an area of a layout and keeps its arrows and dots in step with the page.
 * createIn first clears away the pager that an earlier call left as the area's user object, then
 * makes the new one and stores it there. Each page change arrives in onTurned, which plays the
 * sound, updates the arrows and calls the owner's callback last.
 */
#include "Classes/common/lists/PagedList.h"

#include "Classes/common/widgets/Arrows.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/QzTrackBar.h"

PagedList* PagedList::createIn(QzLayer* area, const std::vector<QzLayer*>& pages, Node* dotsPlace)
{
    if (auto* former = area->userObjectAs<PagedList>()) {
        // The dots hang beside their placeholder and not in the list, so removing the list alone
        // would leave them behind.
        if (QzTrackBar* dots = former->getPageChangedTrackbar()) dots->removeFromParent();
        former->removeFromParent();
    }
    const Size size = area->contentSize();
    ObjectList<QzScrollItem> items;
    for (QzLayer* page : pages) {
        page->useAnchor(0, 0);
        page->setPosition(0, 0);
        page->setVisible(true);
        items.emplace_back(QzScrollItem::create(page, size.width, size.height));
    }
    auto* list = engine::create<PagedList>();
    list->setPageMode(true);
    list->initWithItems(std::move(items), {{}, size}, {.clickable = false});
    list->setOnPageChange([list](QzScrollLayer*, int page, int) { list->onTurned(page); });
    if (dotsPlace) list->addDots(dotsPlace);
    area->addChild(list);
    area->setUserObject(list);
    return list;
}

void PagedList::addDots(Node* place)
{
    constexpr float BetweenDots = 9;
    QzTrackBar* dots = QzTrackBar::create();
    dots->setSpriteFile("game/ui/common/ui/page.png", "game/ui/common/ui/page_choose.png", 1, BetweenDots);
    copyNodeTransform(dots, place);
    place->parent()->addChild(dots);
    place->setVisible(false);
    setPageChangedTrackbar(dots);
}

void PagedList::setArrows(QzSprite* previous, QzSprite* next, bool turnPages)
{
    previous_ = previous;
    next_ = next;
    showArrows();
    if (!turnPages) return;
    // Both arrows have to exist when they turn pages; without that, showArrows accepts a missing
    // one.
    for (const auto& [arrow, step] : {std::pair(previous, -1), {next, 1}}) {
        arrow->noClickMoveEffect();
        // The arrows lie outside the list and may outlive it, hence the weak reference.
        arrow->setOnClick([list = Weak(this), step = step](Node*, QzTouchEvent&) {
            if (list) list->showPage(list->getCurrentPage() + static_cast<float>(step), true, true);
        });
        // A second call, or an arrow that moves already, doesn't get another animation on top.
        if (arrow->runningActionCount() == 0) swayArrow(arrow, step);
    }
}

void PagedList::showArrows()
{
    // Of 5 pages, page 0 shows only the next arrow and page 4 only the previous one. A single page
    // shows neither.
    if (previous_) previous_->setVisible(page() > 0);
    if (next_) next_->setVisible(page() < pageCount() - 1);
}

void PagedList::onTurned(int page)
{
    if (!isSilent_) AudioHelper::getInstance()->playGameEffect("Common:button2");
    showArrows();
    if (onTurned_) onTurned_(page);
}
