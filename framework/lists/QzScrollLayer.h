#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class QzTrackBar;

// One entry of a list and the room it takes. The list's children keep the entry's node alive.
class QzScrollItem : public Object {
public:
    static QzScrollItem* create(QzBase* base, float width, float height);
    // A sprite for each file, all at one place.
    static ObjectList<QzScrollItem> create(const std::vector<std::string>& files, float x, float y, float scale);
    bool init(QzBase* base, float width, float height);

    Node* getContentNode() const { return contentNode_; }

    QzBase* contentBase = nullptr;
    float itemWidth = 0, itemHeight = 0;

    // Nothing in the game calls this.
    QzBase* getContentBase() const { return contentBase; }

private:
    Node* contentNode_ = nullptr;
};

// A row or a column of entries that moves as a whole inside a fixed view. In free mode it follows the finger, resists
// beyond its ends, can be flung and eases back into range; in page mode a release flips to the next page or snaps back.
// Positions below count along the axis; the other coordinate is never changed by scrolling.
class QzScrollLayer : public QzLayer {
public:
    using ItemClick = TouchCallback;
    using PageChange = std::function<void(QzScrollLayer*, int page, int formerPage)>;
    using ScrollStoped = std::function<void(QzScrollLayer*)>;
    static constexpr int ScrollActionTag = 3101;

    QzScrollLayer();
    static QzScrollLayer* create(bool horizontal);
    virtual bool isHScrollbox() const = 0;
    bool isHorizontal() const { return isHScrollbox(); }

    // --- building ---
    struct ListOptions {
        std::optional<Rect> touchRect; // in the parent's space; without one the scroll rectangle counts
        bool lazyLoad = false;
        // White and 255 give the entries no click effect at all.
        uint8_t effectOpacity = 255;
        Color3 effectColor = White;
        bool clickable = true;
        bool itemTouchRect = false; // entries take touches over the whole breadth of the list
        bool clip = true;
        float itemSpacing = 0;
        float startOffset = 0;
    };
    void initWithItems(ObjectList<QzScrollItem> items, const Rect& scrollRect, const ListOptions& options);
    // The same entries in another order.
    void reorderItems(ObjectList<QzScrollItem> items);
    // From the layer's own children, which a layout placed.
    void initWithSubNodes(bool clip);
    void setScrollRect(const Rect& rect);
    // More room before the first and after the last entry.
    void setScrollFirstLastSpace(float first, float last);
    void setScrollContentLength(float length);
    // After the sizes of entries changed.
    void refreshScrollContent();
    // Keeps backgrounds from the layout in the middle of the view.
    void lockLayerJsonBackground();

    void setPageMode(bool pages) { isPageMode = pages; }
    bool isPageMode = false;

    // Nothing in the game calls these.
    void resetScrollRectWithBoundingBox();
    void setSpriteItemSelectedSuffix(const std::string& suffix, const std::string& replacement);
    void setBackground(QzBase* background, float x, float y);
    // Off: the list can't be dragged, pages are shown without animation and wrap around.
    void setIsPageScrollAni(bool animated);
    bool getIsPageScrollAni() const { return isPageScrollAni_; }

    // --- pages and positions ---
    struct PageItems {
        int first = -1, last = -1;
        // From the start of the first entry to the first page position.
        float offset = 0;
    };
    float getCurrentPage() const;
    float getPageFromPosition(float position) const;
    virtual PageItems getPageItems(float page) const;
    void showPage(float page, bool async, bool animate);
    void showCurrPage(bool animate) { showPage(currentPage_, true, animate); }
    void showNextPage() { showPage(currentPage_ + 1, true, true); }
    void showPrevPage() { showPage(currentPage_ - 1, true, true); }
    void loadFirstPageOnce(bool async, bool animate);
    float getMinPosition() const;
    float getMaxPosition() const;
    Vec2 getLastPagePosition() const;
    // The layer's position that brings entry i + 1 to the start of the view.
    float getItemScrollPosition(int index) const;
    void lazyLoadPage(float page, bool async);
    void setPageChangedTrackbar(QzTrackBar* bar);
    QzTrackBar* getPageChangedTrackbar() const;
    const Rect& getScrollRect() const { return scrollRect_; }
    // Settles after a release; (0, 0) only brings the list back into its bounds.
    void updateScrollPosition(float distance, int64_t milliseconds);

    // Nothing in the game calls these.
    float getPageCount() const { return pageCount_; }
    void setFirstPageLoaded(bool loaded) { firstPageLoaded_ = loaded; }
    void showPageAndHideOther(float page);
    void showLast(bool async, bool animate);
    Vec2 getFirstPagePosition() const { return firstPagePosition_; }
    const Rect& getTouchRect() const { return touchRect_; }
    // Null when the page holds none.
    QzScrollItem* getCurrentPageFirstItem() const;

    // --- entries and selection ---
    const ObjectList<QzScrollItem>& getItems() const { return items_; }
    int getItemCount() const { return static_cast<int>(items_.size()); }
    QzScrollItem* getItem(int index) const;
    QzScrollItem* getItem(const Node* node) const { return getItem(getItemIndex(node)); }
    int getItemIndex(const Node* node) const { return node->tag(); }
    int getSelectedItem() const { return selectedItem_; }
    void setOnPageChange(PageChange callback) { onPageChange_ = std::move(callback); }
    void setOnScrollStoped(ScrollStoped callback) { onScrollStoped_ = std::move(callback); }
    virtual void doEventScrollStoped(Node* node);
    void pauseScroll();
    // A tenth of a second later.
    void resumeScroll();

    // Nothing in the game calls these.
    int getPreSelectedItem() const { return preSelectedItem_; }
    void setOnItemClick(ItemClick callback) { onItemClick_ = std::move(callback); }
    bool isScrollPaused() const { return scrollPaused_; }
    // An index outside the list selects nothing.
    void setSelectedItem(int index);
    // A hard range for drags instead of the rubber band.
    void setLimitScroll(bool limit, float beyondMax, float beyondMin);

    // --- editing with animation (QzScrollLayerEdit.cpp) ---
    // Gives the place that the new entry will take.
    Vec2 insertItem(int index, QzScrollItem* item, float moveDuration, ScrollStoped onDone, float delay);
    Vec2 addItem(QzScrollItem* item, float moveDuration, ScrollStoped onDone, float delay)
    {
        return insertItem(getItemCount(), item, moveDuration, std::move(onDone), delay);
    }
    void removeItem(int index, float duration, bool removeNode, ScrollStoped onDone);
    void removeItem(const QzScrollItem* item, float duration, bool removeNode, ScrollStoped onDone);
    void removeItem(const Node* node, float duration, bool removeNode, ScrollStoped onDone)
    {
        removeItem(getItemIndex(node), duration, removeNode, std::move(onDone));
    }

    bool containsTouchLocation(const Touch& touch) override;
    void onEnter() override;
    void update(float elapsed) override;

protected:
    bool doEventTouchAble(Node* node, QzTouchEvent& event) override;
    bool doEventWillMoveTo(Node* node, QzTouchEvent& event) override;
    void doEventMoveEnded(Node* node, QzTouchEvent& event) override;
    // Entries far outside the view cost no time: those near it are searched for.
    void visitChildren(Renderer& renderer, const Transform& toWorld, bool moved, bool behind) override;

private:
    // The coordinate along the axis, and a point with another one.
    float along(Vec2 point) const { return isHScrollbox() ? point.x : point.y; }
    Vec2 withAlong(Vec2 point, float value) const;
    float viewLength() const { return isHScrollbox() ? scrollRect_.width : scrollRect_.height; }
    float contentLength() const { return isHScrollbox() ? contentWidth_ : contentHeight_; }
    float itemLength(const QzScrollItem& item) const { return isHScrollbox() ? item.itemWidth : item.itemHeight; }
    float axisScale() const { return isHScrollbox() ? scaleX() : scaleY(); }
    void placeItems(float startOffset);
    void prepareItem(QzScrollItem& item, const ListOptions& options);
    void updatePageCount();
    std::vector<Node*> entriesNearView() const;
    void scrollTo(std::vector<Action*> steps);

    ObjectList<QzScrollItem> items_;
    Rect scrollRect_, touchRect_;
    float itemSpacing_ = 0, contentWidth_ = 0, contentHeight_ = 0;
    float pageCount_ = 0, currentPage_ = 0, lastShownPage_ = 0;
    Vec2 firstPagePosition_, lastTouchPosition_;
    float firstSpace_ = 0, lastSpace_ = 0;
    bool isPageScrollAni_ = true, lazyLoad_ = false, limitScroll_ = false, scrollPaused_ = false;
    bool firstPageLoaded_ = false, builtFromSubNodes_ = false;
    int selectedItem_ = -1, preSelectedItem_ = -2;
    Weak<QzTrackBar> trackBar_;
    Ref<Node> background_;
    std::vector<Node*> drawn_; // entries in the last frame; only compared, never used
    std::optional<Suffix> itemSuffix_;
    ItemClick onItemClick_;
    PageChange onPageChange_;
    ScrollStoped onScrollStoped_;
};

class QzHScrollLayer : public QzScrollLayer {
public:
    bool isHScrollbox() const override { return true; }
};

class QzVScrollLayer : public QzScrollLayer {
public:
    QzVScrollLayer();
    bool isHScrollbox() const override { return false; }
};
