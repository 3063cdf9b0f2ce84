#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/dressup/RequirementRoom.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"

#include <string>
#include <vector>

class BuyRoomBgItemLayer;
class ItemDetail;
class RoomBgItem;
class RoomMenuLayer;
class RoomModel;
class RoomScrollItem;
enum class RoomScrollType : int;

// The base of the dressing rooms: a figure, and a wardrobe whose lists dress her.
//
// Whoever dresses the figure need not tell anybody. The room looks at her in every frame; when she wears something
// else, lists and requirements follow (onItemChanged) and the change can be undone.
//
// The rest of the game dresses her by events, each with an item id (int): "EVENT_WEAR_CLOTH" and "EVENT_TAKEOFF_CLOTH"
// open the item's list first. "EVENT_FASVORITES_REFRESH" tells that the item became a favourite or is none any more.
class RoomBase : public PBase, public RequirementRoom {
public:
    static constexpr int DefaultBackground = 2000001;

    // Figure and wardrobe are made by the rooms' initialisers.
    RoomModel* getRoomModel() const { return m_pRoomModel; }
    RoomMenuLayer* getRoomMenu() const { return m_pRoomMenu; }
    // Holds the entries of the wardrobe's lists.
    virtual QzLayerJson* getRoomLayout() const { return sceneJson(); }

    const std::vector<DressLimitStruct>& getTaskRequirment() const override { return m_taskRequirment; }
    int getRoomModelDressLimitStatisfied(const DressLimitStruct&) const override { return 0; }
    // The list of clothes that satisfy a requirement, at this item.
    void showSearchMenu(const DressLimitStruct& requirement, int index, int itemId) override;

    // --- dressing ---

    virtual void dressClothes(int itemId);
    // Default hair and face stay on.
    void undressClothes(int itemId);
    // An outfit as a whole, without what the player doesn't own.
    void dressOutfit(const std::vector<int>& itemIds);
    // Takes out what the player doesn't own or what is hidden. Half an outfit goes as a whole. False when something had
    // to go.
    static bool checkClothesSet(ClothesSet& outfit, const std::vector<int>& lentItems);

    // --- what the wardrobe tells (RoomBaseEntries.cpp) ---

    virtual bool onDressEntryTouchAble(RoomScrollItem* entry, QzTouchEvent& event);
    virtual void onDressEntryTouchMoved(RoomScrollItem* entry, QzTouchEvent& event);
    virtual void onDressEntryTouchEnded(RoomScrollItem* entry, QzTouchEvent& event);
    // To be asked at the end of a touch. One that only put the item's tip away is no click.
    bool isEntryClicked(const RoomScrollItem* entry, const QzTouchEvent& event);
    // The list under the finger has gone.
    void releaseEntry();
    void onDressEntryFavoriteClickEvent(RoomScrollItem* entry, QzTouchEvent& event);
    virtual void onOutfitEntryClicked(RoomScrollItem* entry);
    // Outfits of the album are worn as their pieces are, or as their special model shows them.
    void onOutfitSelectDefaultModelBtnClicked(RoomScrollItem* entry);
    void onOutfitSelectSpecialModelBtnClicked(RoomScrollItem* entry);
    void onSkinEntryClicked(RoomScrollItem* entry);
    // "last" or "best"
    virtual void onMemoryEntryClicked(const std::string& name);
    virtual void onClearButtonClicked();
    void onPrevButtonClicked();
    void onNextButtonClicked();
    virtual void onChangeScrollType(RoomScrollType, RoomScrollType) {}
    // A tap beside the menu leads one step back in it.
    virtual void onBackgroundClick(QzTouchEvent& event);

    // --- backgrounds (RoomBaseBackgrounds.cpp) ---

    // That of the player's choice.
    virtual int roomBackground();
    void onBgEntryClicked(RoomScrollItem* entry);
    // Shows one that can be had, with its price and without the wardrobe.
    void showBuyBgEntryLayer(RoomBgItem* background);
    // False when none is shown.
    virtual bool hideBuyBgEntryLayer();

    void onEntered() override;
    void onBackButtonClick() override;
    // In the wardrobe, so that nobody loses an outfit who only means to close a list.
    bool stepBack() override;
    void update(float elapsed) override;
    void playGameBgMusic() override;

protected:
    void defEnterEvent() override;
    // To events that carry an item's id.
    void listenForItem(const char* event, std::function<void(int)> handler);
    // The figure wears something else.
    virtual void onItemChanged();
    // Whether something may be worn that the player doesn't own.
    virtual bool canBorrow(RoomScrollItem*) { return false; }
    // A long press on an entry shows the item.
    virtual void showItemTipLayer(int itemId);
    // Dresses her as she comes in, and tells the player when that isn't all of it.
    void arriveIn(const ClothesSet& outfit, bool isComplete);
    void takeOffWhatIsGone();
    // What of an outfit she may wear in this room without owning it.
    virtual std::vector<int> borrowedItems(const ClothesSet&) const { return {}; }
    // Lists and requirements show what she wears now.
    void followOutfit(bool canBeUndone);
    // What she wears now is where undoing ends.
    void forgetDressRecords();
    // What there is too little of, and where to get more.
    void showShortage(int itemId, int zOrder = 2000);

    // At the right edge of the layout. False without a menu.
    bool addRoomMenu(RoomMenuLayer* menu, int zOrder);
    // As large as she fits into this part of the layout.
    void placeFigure(const Rect& area);
    void moveFigureToMiddle(std::function<void()> onArrived = [] {});
    void moveFigureBack();

    // Whether the room has a button to the lookbook's editor.
    static bool leadsToLookBook();
    // She is dressed and has a place for another post. Otherwise the player is told.
    bool mayPostOutfit();

    // Shows that of the player's choice on "dressup_bg", which takes the taps beside the menu.
    void initBackground();
    // The level's rooms keep it on the phone.
    virtual void setRoomBackground(int itemId);
    // With its music.
    void showBackground(int itemId);

    // What is no part of the picture that she makes in her room.
    virtual std::vector<Node*> controls();
    // Then there are no controls.
    bool isBackgroundOffered() const { return m_pBuyBgLayer; }
    // Gives those that were in sight.
    std::vector<Ref<Node>> hideControls();

    RoomMenuLayer* m_pRoomMenu = nullptr; // children
    RoomModel* m_pRoomModel = nullptr;
    std::vector<DressLimitStruct> m_taskRequirment;
    int m_searchIndex = -1; // of the requirement whose list is open
    int m_lastItemId = 0;   // that was touched last

private:
    void afterListOpened(int itemId, float delay, void (RoomBase::*change)(int));
    void refreshOutfit();
    // What can't be worn.
    void showWhereToGet(int itemId);
    void watchPress(float elapsed);
    bool isInListView(const QzTouchEvent& event) const;

    void slideBackgroundIn(int itemId);
    void moveFigure(Vec2 place, std::function<void()> onArrived);
    void onBackgroundBought(int itemId);

    ClothesSet m_shownOutfit;
    int m_pressedItemId = 0; // while a finger rests on an entry
    float m_pressTime = 0;
    ItemDetail* m_pItemTipLayer = nullptr; // child

    BuyRoomBgItemLayer* m_pBuyBgLayer = nullptr; // child, while a background is shown that can be had
    std::vector<Ref<Node>> m_hiddenNodes;        // meanwhile
    std::optional<Vec2> m_figurePlace;           // while the figure stands in the middle instead
    bool m_isBackgroundSliding = false;
};
