#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <string>

class ItemBase;

// An entry of a wardrobe list. A list clones its template once for every item, which costs next to nothing: an entry
// builds its view when it comes near the screen. Marks that were set before then show as well.
//
// The view is a copy of a layer of the room's layout, whose parts are known by their names: icon, name, star, index,
// and the marks selected, unlock, new_tag. A part that a layout lacks is left out.
class RoomScrollItem : public QzLayer {
public:
    // A template. False without the layer.
    bool init(QzLayer* view);
    // An entry of the same kind, as large as the template.
    RoomScrollItem* clone(ItemBase* item, int index) const;
    // False when the view is there already.
    bool loadView();

    int itemId() const;
    ItemBase* getItemBase() const { return item_; }
    // From 1 on.
    int itemIndex() const { return index_; }
    void setItemIndex(int index);
    // The item has been renamed.
    void setStringName(const std::string& name) { parts().write("name", name); }

    // The picture hops when it is chosen.
    void setSelectStatus(bool selected);
    bool getSelectStatus() const { return selected_; }
    void setNewTag(bool isNew) { setMark(new_, isNew); }
    bool isNewTag() const { return new_; }
    // Not in the wardrobe. A chosen entry shows no lock.
    void setLockStatus(bool locked) { setMark(locked_, locked); }
    bool getLockStatus() const { return locked_; }
    // The level suggests it and the player lacks it, but can buy it right here.
    void setNeedBuy(bool needBuy) { setMark(needBuy_, needBuy); }
    bool isNeedBuy() const { return needBuy_; }
    // Which of them a default hair, dress or face is, on somebody else than the player. Before the view is built.
    void setVariant(int variant) { variant_ = variant; }
    // For lists with clothes of all kinds.
    void setShowCategory(bool show) { setMark(showsCategory_, show); }

    // The heart of favourites; there is none without it.
    using FavoriteClick = std::function<void(RoomScrollItem*, QzTouchEvent&)>;
    void setFavoriteBtnClickCallback(FavoriteClick callback) { onFavorite_ = std::move(callback); }
    void refreshFavoriteStatus();

protected:
    virtual RoomScrollItem* newEntry() const { return new RoomScrollItem; }
    virtual std::string iconPath() const;
    // Fills what only this kind has.
    virtual void showItem();
    virtual void showMarks();

    LayoutPart parts() const { return LayoutPart(view_); }
    void setMark(bool& mark, bool value);

    bool selected_ = false, new_ = false, locked_ = false, needBuy_ = false, showsCategory_ = false;
    FavoriteClick onFavorite_;

private:
    void showIcon();

    Ref<QzLayer> templateView_;
    QzLayer* view_ = nullptr; // child
    ItemBase* item_ = nullptr;
    int index_ = 0, variant_ = 0;
};

// Clothes: the two strongest styles, a heart for favourites, the category.
class RoomDressScrollItem : public RoomScrollItem {
protected:
    RoomScrollItem* newEntry() const override { return new RoomDressScrollItem; }
    void showItem() override;
    void showMarks() override;
};

// Clothes in a contest: some count as fresh there, until they were worn in another one.
class ContestDressScrollItem : public RoomDressScrollItem {
public:
    void setUnworn(bool unworn, bool animated);
    bool isUnworn() const { return unworn_; }
    // While a competition runs, some pieces bring its tokens the first time that they are entered.
    enum class EventMark { None, Pays, HasPaid };
    void setEventMark(EventMark mark);

protected:
    RoomScrollItem* newEntry() const override { return new ContestDressScrollItem; }
    void showMarks() override;

private:
    bool unworn_ = false;
    EventMark eventMark_ = EventMark::None;
};

class RoomSkinScrollItem : public RoomScrollItem {
protected:
    RoomScrollItem* newEntry() const override { return new RoomSkinScrollItem; }
    std::string iconPath() const override;
};

// Backgrounds say whether they can be bought, and what they cost.
class RoomBgScrollItem : public RoomScrollItem {
protected:
    RoomScrollItem* newEntry() const override { return new RoomBgScrollItem; }
    void showItem() override;
    void showMarks() override;

private:
    bool isForSale() const;
};
