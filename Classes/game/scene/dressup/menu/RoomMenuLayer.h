#pragma once

#include "Classes/common/scene/Screen.h"
#include "Classes/game/scene/dressup/menu/CategoryButton.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

class ClothesFilterDialog;
class ClothesSet;
class DressItem;
class ItemBase;
class RoomBase;
class RoomScrollItem;
class RoomScrollLayer;
class RoomScrollSelectModelLayer;
struct DressLimitStruct;
enum class DressType : int;
enum class ItemSortMethod : int;
enum class RoomScrollType : int;

// What the menu can show beside lists, and the function buttons at its side.
enum class RoomMenuStatus : int {
    List = 0,
    Main = 1,
    Accessories = 3,
    Memory = 5, // outfits that were worn before
    Background = 6,
    Skin = 7,
    Outfit = 8,
    Favorites = 10,
    SpecialModel = 12,
};

// The wardrobe at the right edge of a dressing room. It shows one panel at a time, the categories of clothes or a list,
// and slides out and in again to show another; requests during a slide are dropped. Taps in its lists go to the room,
// which dresses the figure and tells the menu what she wears.
//
// A list is made when it is shown and goes when another panel comes, so it always has the present clothes, marks, order
// and filter.
class RoomMenuLayer : public QzLayer, public Screen {
public:
    RoomMenuLayer();
    ~RoomMenuLayer() override;
    static RoomMenuLayer* create(RoomBase* room);
    bool init(RoomBase* room);

    // The right edge stays where it is; the lists get longer on tall screens.
    void adaptOnResolution(float moreAbove, float moreBelow);

    RoomMenuStatus menuStatus() const { return m_menuStatus; }
    // None while no list is shown. A category of several slots counts as soon as its slots are shown.
    RoomScrollType curScrollType() const { return m_curScrollType; }
    bool isSliding() const { return m_isSliding; }
    RoomScrollLayer* getCurViewRoomScrollLayer() const { return m_pScroll; }
    // Whether a touch is the menu's business.
    bool isTouchInEnableRect(const Touch& touch);

    // What guides point at. Null for what isn't there.
    QzBase* getMenuBtn(const std::string& category) const;
    QzBase* getMenuItem(int itemId);
    virtual QzBase* getPriceLayerBuyBtn() const { return nullptr; }
    virtual QzBase* getPriceLayerConfirmBtn() const { return nullptr; }

    // --- panels (RoomMenuPanels.cpp) ---

    void showMenuByRoomMenuStatus(RoomMenuStatus status);
    // One step back: from outfit details to outfits, from accessories to their menu, else to the main menu.
    void stepBack();
    // By names as in layouts: "hair", "access", "neck" ...
    void pressCategory(const std::string& name);

    // Nothing in the game calls these.
    void moveOutMenu();
    void moveInMenu();

    // --- function buttons (RoomMenuFunctions.cpp) ---

    // They are hidden until they are opened, and stand without gaps.
    void openFunction(RoomMenuStatus function);
    bool isOpenFunction(RoomMenuStatus function) const { return m_openFunctions.contains(function); }
    // For levels with which ready-made outfits don't go together.
    void setOutfitFunctionEnabled(bool enabled);

    // Pale ones have nothing to do.
    void showUndoButtons(bool canUndo, bool canRedo);

    // --- what the drawers hold (RoomMenuCategories.cpp) ---

    // Which of them are empty, and which hold something new.
    void refreshCategories();
    // Drawers without any slot that may be worn are shut.
    void lockCategories(std::function<bool(DressType)> mayBeWorn);

    // --- lists (RoomMenuLists.cpp) ---

    void showRoomScrollByRoomScrollType(RoomScrollType kind) { showList(kind, 0); }
    // The list that holds the item, at the item. A category of several slots unfolds the right one.
    void showDefaultItemMenu(int itemId);
    // The pieces of an outfit, or of its special model.
    void showOutfitDetailsScroll(int outfitId, bool specialModel);
    // Asks in which way an outfit is to be worn. False for those that have no special model.
    bool showSelectionModelLayer(RoomScrollItem* entry);
    void hideSelectionModelLayer();
    // Fills the present list anew, for instance after a purchase.
    void refreshList();
    // The same after these were bought; but what stands in the present list is unlocked where it stands.
    void showBought(const std::vector<int>& itemIds);
    // Selects what is worn.
    void setScrollSelectedByClothesSet(const ClothesSet& outfit);
    void refreshScrollFavorites(int itemId);

    // --- categories of several slots (RoomMenuSlots.cpp) ---

    // One button for each slot, under which its list unfolds.
    void showSubRoomScrollByDressType(DressType slot);
    void closeCurSelectedSubRoomScroll();

    // --- requirements (RoomMenuSearch.cpp) ---

    // What satisfies one and is owned or can be had now.
    void showSearchScroll(const DressLimitStruct& requirement, int itemId);

    // --- filter (RoomMenuFilter.cpp) ---

    void showClothesFilterDialog();
    // Lists of clothes hold only what passes it.
    void setFilterMap(std::map<int, std::vector<std::string>> filter);
    void clearFilter();
    bool isOpenClothesFilter() const;

protected:
    // What the menus of levels and contests do otherwise.
    virtual int levelId() const { return 0; }
    // Whether lists with clothes of all kinds may hold it.
    virtual bool isAllowed(const DressItem&) const { return true; }
    // The template of the entries for clothes, from this layer of the room's layout.
    virtual RoomScrollItem* createClothesEntry(QzLayer* view) const;
    // Whether the list for a requirement may hold it: it is owned, or can be had now.
    virtual bool isWorthFinding(const DressItem& item) const;
    virtual void onListFilled(RoomScrollLayer*) {}
    // The marks on the list's entries say what is worn now.
    virtual void refreshPriceLayerByByClothes(RoomScrollLayer*) {}
    virtual void trackClick(const char*) const {}

    QzLayerJson* screenLayout() const override { return m_pLayerJson; }
    RoomBase* m_pRoom = nullptr;

private:
    // A list is shown together with these parts of the menu's head.
    struct Head {
        bool back = true, sort = false, title = false;
    };
    struct Drawer {
        bool hasItems = false, hasNewItems = false;
    };
    struct Slot {
        DressType type;
        CategoryButton button;
    };

    bool initLayout();
    void initTemplates();
    void initCategoryButtons();
    void initSideMenu();
    void initFilterButton();

    // Out, change, in, and then it takes touches again.
    void slide(std::function<void()> change);
    void slideOnce(bool out);
    float slideDistance();
    void setPanel(Node* panel, RoomMenuStatus status, RoomScrollType kind, const Head& head);
    void setPanelEnabled(bool enabled);
    void refreshAccessMark();

    void onFunctionClicked(RoomMenuStatus function);
    void refreshFunctionButtons();

    std::map<DressType, Drawer> drawers() const;
    // The player has seen what is new there.
    void lookInto(RoomScrollType drawer);

    void showList(RoomScrollType kind, int itemId);
    std::vector<ItemBase*> itemsOf(RoomScrollType kind) const;
    std::vector<ItemBase*> outfits() const;
    const RoomScrollItem* templateOf(RoomScrollType kind) const;
    static bool isSortable(RoomScrollType kind);
    // The player's choice, where there is one.
    static ItemSortMethod sortMethodFor(RoomScrollType kind);
    RoomScrollLayer* addList(RoomScrollType kind, std::vector<ItemBase*> items, ItemSortMethod order);
    void removeList();
    void unlockOwned();
    // In the place of entries.
    void showEmptyListText(RoomScrollType kind);

    void initSubCategoryLayer(RoomScrollType kind);
    void refreshSlots();
    void subCategoryMenuClicked(std::size_t index);
    void openSlot(std::size_t index);
    void adjustSubCategoryMenuItemPos();
    void removeSubCategoryMenu();

    // The order of the lists (RoomMenuSort.cpp).
    void initSortLayer();
    void refreshSortStatus();
    void chooseSortMethod(ItemSortMethod method);
    void foldSortMenu(bool folded);

    QzLayerJson* m_pLayerJson = nullptr; // child
    RoomMenuStatus m_menuStatus = RoomMenuStatus::Main;
    RoomScrollType m_curScrollType{};
    bool m_isSliding = false;
    Vec2 m_restPosition;
    Node* m_pCurPanel = nullptr;          // in the layout, or the list
    RoomScrollLayer* m_pScroll = nullptr; // child of the layout's scroll layer
    std::map<std::string, CategoryButton> m_categories;
    std::function<bool(DressType)> m_mayBeWorn; // empty: everything
    Ref<RoomScrollSelectModelLayer> m_pSelectModelLayer;
    Ref<RoomScrollItem> m_pDressItemTemplate, m_pOutfitItemTemplate, m_pSkinItemTemplate, m_pBgItemTemplate;

    std::set<RoomMenuStatus> m_openFunctions;
    std::vector<Vec2> m_sideButtonPositions;
    bool m_isOutfitEnabled = true;

    QzLayer* m_pSubCategoryLayer = nullptr; // child of the layout's scroll layer
    std::vector<Slot> m_slots;
    int m_openSlot = -1;
    std::set<DressType> m_seenSlots; // whose new clothes the player has looked at

    std::map<int, std::vector<std::string>> m_filterMap;
    Ref<ClothesFilterDialog> m_pFilterDialog;
    bool m_isSortMenuFolded = true;
};
