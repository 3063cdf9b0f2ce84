/*
 * Builds a strip with one tab per kind of clothes and keeps one of them selected. A tap on a grey
 * tab goes to a callback of its own, while a tap on another tab selects it and then tells the
 * studio. Selecting from code takes the same inner step but doesn't tell the studio, so the caller
 * has to bring its grid in line itself.
 */
#include "Classes/game/scene/studios/StoreCategoryMenu.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/Screen.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

using namespace studios;

bool StoreMenuCategory::init(QzLayer* pattern, SideDressType kind)
{
    // Must be known before setItemSelectStatus(), which builds the name of the icon from it.
    kind_ = kind;
    setName("tab_" + getSideEntryNameBySideDressType(kind));
    useAnchor(0, 0);
    setContentSize(pattern->contentSize());
    setCustomizeTouchRect({{}, contentSize()}, true);
    // The parts that the status methods look up by name come with this copy, so it has to be added
    // before the first of them is called.
    addChild(copyOf(pattern));
    setItemSelectStatus(false);
    return true;
}

void StoreMenuCategory::setItemSelectStatus(bool selected)
{
    const std::string icon = "game/ui/system/fashionStudio/tab_btn/" + getSideEntryNameBySideDressType(kind_);
    LayoutPart(this).sprite("category_icon")->loadSpriteTexture(icon + (selected ? "_choose.png" : ".png"));
    LayoutPart(this).show("category_choose_bg", selected);
}

// Changes the look and the flag only. A selected tab stays selected, and taps are turned away in
// onCategoryClick().
void StoreMenuCategory::setGray(bool gray)
{
    isGray_ = gray;
    LayoutPart(this).show("category_unable_select_bg", gray);
}

void StoreMenuCategory::initCategoryCount(int count) { LayoutPart(this).show("category_dot", count > 0); }

// --- the strip ---

const StoreCategoryMenu::Kinds& StoreCategoryMenu::allKinds()
{
    using enum SideDressType;
    static const Kinds kinds{Hair, Dress, Top, Bottom, Coat, Socks, Shoes, Accessories, Bag, Special, Makeup};
    return kinds;
}

bool StoreCategoryMenu::init(Screen* screen, const Kinds& kinds, std::function<void(SideDressType)> onChosen)
{
    onChosen_ = std::move(onChosen);
    auto *area = screen->need<QzLayer>("category_rect"), *pattern = screen->need<QzLayer>("category_layer");
    ObjectList<QzScrollItem> entries;
    for (const SideDressType kind : kinds) {
        tabs_.push_back(engine::create<StoreMenuCategory>(pattern, kind));
        entries.push_back(
            QzScrollItem::create(tabs_.back(), pattern->contentSize().width, pattern->contentSize().height));
    }
    // The list's own clicks are off; each tab gets its tap handler below.
    initWithItems(entries, {{}, area->contentSize()}, {.clickable = false, .itemSpacing = 1, .startOffset = 1});
    for (StoreMenuCategory* tab : tabs_) onCellTap(tab, [this, tab] { onCategoryClick(tab); });
    area->addChild(this);

    Node* arrow = screen->need<Node>("tips_arrow");
    arrow->runAction(act::repeatForever(act::sequence({act::moveBy(0.5f, {-10, 0}), act::moveBy(0.5f, {10, 0})})));
    // The strip moves to the left as later tabs come into view, so x falls towards the minimum.
    // One unit of tolerance hides the arrow at the very end in spite of small remainders.
    const auto showArrow = [this, arrow](float) { arrow->setVisible(!tabs_.empty() && x() > getMinPosition() + 1); };
    // Called once by hand, so that the arrow is right before the schedule first runs.
    showArrow(0);
    schedule("arrow", showArrow, 0);
    return true;
}

StoreMenuCategory* StoreCategoryMenu::getCategory(SideDressType kind) const
{
    const auto tab = std::ranges::find(tabs_, kind, &StoreMenuCategory::kind);
    return tab == tabs_.end() ? nullptr : *tab;
}

StoreMenuCategory* StoreCategoryMenu::getCategory(const std::string& dressType) const
{
    return getCategory(DressTypeToSideDressType(StringTypeToDressType(dressType)));
}

bool StoreCategoryMenu::showCategory(SideDressType kind)
{
    StoreMenuCategory* tab = getCategory(kind);
    if (!tab) return false;
    // The list wants a position counted from 0, hence the tag less one.
    setX(getItemScrollPosition(tab->tag() - 1));
    updateScrollPosition(0, 0);
    // Neither onChosen_ is called nor grey looked at: code may select a tab that a tap can't.
    setSelectCategory(tab);
    return true;
}

void StoreCategoryMenu::setSelectCategory(StoreMenuCategory* tab)
{
    // There is no tab yet at the first selection. Selecting the same one again turns it off and
    // on, and it ends selected.
    if (selectedTab_) selectedTab_->setItemSelectStatus(false);
    selectedTab_ = tab;
    tab->setItemSelectStatus(true);
}

void StoreCategoryMenu::onCategoryClick(StoreMenuCategory* tab)
{
    // Grey comes before canClick(), so such taps don't count towards its limit.
    if (tab->isGray()) {
        if (onGrayTap) onGrayTap();
        return;
    }
    if (!QzUtils::canClick("studio_category_entry", 500) || tab == selectedTab_) return;
    playSound("Common:button2");
    // The strip is up to date before the studio hears of it, so a showCategory() from within the
    // handler has the last word.
    setSelectCategory(tab);
    onChosen_(tab->kind());
}
