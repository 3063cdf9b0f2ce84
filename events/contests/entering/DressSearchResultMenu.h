#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <vector>

class DressItem;
class ItemBase;
class PBase;
class QzSprite;
class RoomScrollItem;
class RoomScrollLayer;
struct DressLimitStruct;

// Slides in at the right edge of a scene and lists all clothes that satisfy a requirement of a contest. A tap beside it
// sends it away.
class DressSearchResultMenu : public QzLayer {
public:
    DressSearchResultMenu();
    ~DressSearchResultMenu() override;
    // Hidden and empty. Add it to the scene itself.
    bool init(PBase* scene);

    void initItemScroll(const DressLimitStruct& requirement);
    // What she owns, and then the rest by how soon it can be had.
    static std::vector<ItemBase*> sortData(const std::vector<DressItem*>& items);
    RoomScrollLayer* list() const { return list_; }
    // To the upper edge, as far as the list allows.
    void setScrollToItemByItemId(int itemId);

    // Keep the selection in step with an outfit.
    void dressClothes(int itemId);

    // The scene is covered meanwhile.
    void showSearchMenu();
    void hideSearchMenu();

    std::function<void(int itemId)> onItemClick;
    std::function<void()> onHidden;

    // Nothing in the game calls this.
    void unDressClothes(int itemId);

private:
    void slideTo(float x, std::function<void()> then);

    PBase* scene_ = nullptr;
    QzSprite* frame_ = nullptr; // children
    RoomScrollLayer* list_ = nullptr;
    Ref<RoomScrollItem> entryTemplate_;
};
