/*
 * Makes list entries in two steps: clone creates a light entry with an item and a place, and
 * loadView later copies the template layer into it and fills its parts. loadView is shared by the
 * different kinds, which vary it by overriding iconPath, showItem and showMarks. Setters that go
 * through setMark store a flag and redraw the marks only if a view exists; loadView ends with
 * showMarks to catch up on the rest.
 */
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr float HeartReach = 1.3f; // hearts are small

} // namespace

bool RoomScrollItem::init(QzLayer* view)
{
    templateView_ = view;
    // A missing layer is refused here because clone and loadView use templateView_ without a
    // check.
    return view && QzLayer::init();
}

RoomScrollItem* RoomScrollItem::clone(ItemBase* item, int index) const
{
    // newEntry is virtual, so a template for clothes yields entries for clothes although this
    // method knows only the base class.
    RoomScrollItem* entry = newEntry();
    entry->autorelease();
    entry->templateView_ = templateView_;
    entry->item_ = item;
    entry->index_ = index;
    entry->setAnchor(0, 0);
    // The size is known before there is a view, so a list can place its entries and compute its
    // length without building any.
    entry->setContentSize(templateView_->contentSize());
    return entry;
}

// A template has no item and answers 0.
int RoomScrollItem::itemId() const { return item_ ? item_->id : 0; }

// True just once for an entry. RoomScrollLayer relies on that to attach its touch handlers a
// single time.
bool RoomScrollItem::loadView()
{
    if (view_) return false;
    view_ = dynamic_cast<QzLayer*>(templateView_->clone(false, true)->nodeInstance());
    view_->setVisible(true);
    view_->setPosition(0, 0);
    addChild(view_);

    showIcon();
    parts().write("name", item_->name);
    parts().write("index", std::to_string(index_));
    ItemMarks::showStars(parts().sprite("star"), item_->star);
    showItem();
    showMarks();
    return true;
}

void RoomScrollItem::showIcon()
{
    auto* icon = parts().sprite("icon");
    if (!icon) return;
    // A path from the subclass wins. An empty one leaves the picture to initItemIcon, the only
    // place where the variant counts.
    if (const std::string path = iconPath(); !path.empty())
        icon->loadSpriteTexture(path);
    else
        PBase::initItemIcon(icon, item_, variant_);
}

std::string RoomScrollItem::iconPath() const { return {}; }

// What only clothes have.
void RoomScrollItem::showItem()
{
    for (const char* name : {"style_01", "style_02", "favorite_btn"}) parts().show(name, false);
}

void RoomScrollItem::setItemIndex(int index)
{
    // Stored as well as written, because a view built after a new sorting takes its number from
    // index_.
    index_ = index;
    parts().write("index", std::to_string(index));
}

void RoomScrollItem::setSelectStatus(bool selected)
{
    setMark(selected_, selected);
    auto* icon = parts().sprite("icon");
    if (!selected || !icon) return;
    // Stops a hop that is still running, so quick taps do not mix two scalings. The new one ends
    // at scale 1 from whatever size it started.
    icon->stopAllActions();
    icon->runAction(act::sequence({act::scaleTo(0.08f, 1.12f), act::ease(act::scaleTo(0.2f, 1), Easing::BackOut)}));
}

// The mark is a reference to one of the entry's own flags, so one method serves them all. A change
// before the view exists is only remembered.
void RoomScrollItem::setMark(bool& mark, bool value)
{
    mark = value;
    if (view_) showMarks();
}

void RoomScrollItem::showMarks()
{
    parts().show("selected", selected_);
    parts().show("new_tag", new_);
    parts().show("unlock", locked_ && !selected_);
    parts().show("unget_tag", needBuy_);
}

void RoomScrollItem::refreshFavoriteStatus()
{
    if (auto* heart = parts().sprite("favorite_btn"))
        heart->loadSpriteTexture(item_->isFavorite ? "game/ui/system/dressup/favorite_btn.png"
                                                   : "game/ui/system/dressup/none_favorite_btn.png");
}

// --- clothes ---

void RoomDressScrollItem::showItem()
{
    const auto* dress = dynamic_cast<const DressItem*>(getItemBase());
    // An item that is not a DressItem counts as having no styles, and the loop can run unchanged.
    const auto [first, second] = dress ? dress->getMainPara() : std::pair(ParaType::None, ParaType::None);
    // The names run against the order: the first style goes into style_02, the second into
    // style_01.
    for (const auto& [name, style] : {std::pair("style_02", first), std::pair("style_01", second)}) {
        const std::string picture = getParaIconFileByParaType(style);
        parts().show(name, !picture.empty());
        if (auto* sprite = parts().sprite(name); sprite && !picture.empty()) sprite->loadSpriteTexture(picture);
    }
    if (dress) parts().write("item_category", getDressTypeViewName(ItemTypeToDressType(dress->type)));

    refreshFavoriteStatus();
    if (auto* heart = parts().sprite("favorite_btn")) {
        PBase::enlargeButtonTouchRect(heart, HeartReach, HeartReach);
        // The heart lies on the entry, which lets touches through. Swallowing them here keeps a
        // tap on the heart from choosing the clothes too.
        heart->setTouchSwallowsTouches(true);
        heart->setOnClick([this](Node*, QzTouchEvent& event) {
            // Read at the moment of the tap, so a callback that was replaced after the view was
            // built is the one that runs.
            if (onFavorite_) onFavorite_(this, event);
        });
    }
}

void RoomDressScrollItem::showMarks()
{
    RoomScrollItem::showMarks();
    // The heart needs both a callback and an item that is really a DressItem.
    parts().show("favorite_btn", onFavorite_ && dynamic_cast<const DressItem*>(getItemBase()));
    const auto* category = parts().find<QzLayer>("item_category");
    if (auto* label = category ? category->userObjectAs<Node>() : nullptr)
        label->setVisible(showsCategory_ && !isNewTag()); // they have the same corner
}

void ContestDressScrollItem::setUnworn(bool unworn, bool animated)
{
    setMark(unworn_, unworn);
    auto* tag = parts().find("unworn_tag");
    if (!tag || !animated) return;
    // The fade changes only the opacity. Whether the tag is visible at all was settled by setMark
    // before.
    tag->setOpacity(0);
    tag->runAction(act::fadeIn(1));
}

void ContestDressScrollItem::setEventMark(EventMark mark)
{
    eventMark_ = mark;
    showMarks();
}

void ContestDressScrollItem::showMarks()
{
    RoomDressScrollItem::showMarks();
    parts().show("unworn_tag", unworn_);
    // eventMark_ holds one value, so at most one of these two icons shows, and None hides both.
    parts().show("event_icon", eventMark_ == EventMark::Pays);
    parts().show("used_icon", eventMark_ == EventMark::HasPaid);
}

// --- skins and backgrounds ---

std::string RoomSkinScrollItem::iconPath() const { return "game/ui/system/dressup/" + getItemBase()->iconFile; }

bool RoomBgScrollItem::isForSale() const
{
    // An item of another class counts as not for sale.
    const auto* background = dynamic_cast<const RoomBgItem*>(getItemBase());
    return background && background->isForSale();
}

void RoomBgScrollItem::showItem()
{
    // This icon pictures the currency of the price, not the background.
    if (auto* icon = parts().sprite("price_icon")) PBase::initItemIcon(icon, getItemBase()->currency);
    parts().write("price_label", std::to_string(getItemBase()->price));
    parts().write("hint_label", TextHelper::translateEntryById(isForSale() ? "1610" : "1611"));
}

void RoomBgScrollItem::showMarks()
{
    RoomScrollItem::showMarks();
    // A locked background has its hint in any case, and a price only if it is for sale. An
    // unlocked one shows neither.
    parts().show("price_layer", locked_ && isForSale());
    parts().show("hint_layer", locked_);
}
