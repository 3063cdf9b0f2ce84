#pragma once

#include "Classes/game/util/items/ItemKinds.h"
#include "framework/lists/QzScrollLayer.h"

#include <functional>
#include <vector>

class Screen;

// The tab of one kind of clothes.
class StoreMenuCategory : public QzLayer {
public:
    bool init(QzLayer* pattern, SideDressType kind);

    SideDressType kind() const { return kind_; }
    void setItemSelectStatus(bool selected);
    void setGray(bool gray);
    bool isGray() const { return isGray_; }
    // A dot, for any number of things that wait there.
    void initCategoryCount(int count);

private:
    SideDressType kind_{};
    bool isGray_ = false;
};

// A studio's strip of tabs. It fills the layout's "category_rect" with copies of "category_layer"; "tips_arrow" bobs
// while there are more to the right.
class StoreCategoryMenu : public QzHScrollLayer {
public:
    using Kinds = std::vector<SideDressType>;
    static const Kinds& allKinds();

    // `onChosen` hears of a tap that has selected another tab.
    bool init(Screen* screen, const Kinds& kinds, std::function<void(SideDressType)> onChosen);

    const std::vector<StoreMenuCategory*>& categories() const { return tabs_; }
    // Null for a kind without a tab.
    StoreMenuCategory* getCategory(SideDressType kind) const;
    // As guides name a kind: "shoes", "necklace".
    StoreMenuCategory* getCategory(const std::string& dressType) const;
    // Selects its tab and brings it into view. False, and nothing changes, without one.
    bool showCategory(SideDressType kind);

    // A grey tab is never selected by a tap.
    std::function<void()> onGrayTap;

private:
    void setSelectCategory(StoreMenuCategory* tab);
    void onCategoryClick(StoreMenuCategory* tab);

    std::vector<StoreMenuCategory*> tabs_; // children
    StoreMenuCategory* selectedTab_ = nullptr;
    std::function<void(SideDressType)> onChosen_;
};
