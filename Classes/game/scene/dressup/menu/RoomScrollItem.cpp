#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr float HeartReach = 1.3f; // hearts are small

} // namespace

bool RoomScrollItem::init(QzLayer* view)
{
    templateView_ = view;
    return view && QzLayer::init();
}

RoomScrollItem* RoomScrollItem::clone(ItemBase* item, int index) const
{
    RoomScrollItem* entry = newEntry();
    entry->autorelease();
    entry->templateView_ = templateView_;
    entry->item_ = item;
    entry->index_ = index;
    entry->setAnchor(0, 0);
    entry->setContentSize(templateView_->contentSize());
    return entry;
}

int RoomScrollItem::itemId() const { return item_ ? item_->id : 0; }

bool RoomScrollItem::loadView()
{
    if (view_) return false;
    view_ = dynamic_cast<QzLayer*>(templateView_->clone(false, true)->nodeInstance());
    view_->setVisible(true);
    view_->setPosition(0, 0);
    addChild(view_);

    showIcon();
    showText("name", item_->name);
    showText("index", std::to_string(index_));
    ItemMarks::showStars(part<QzSprite>("star"), item_->star);
    showItem();
    showMarks();
    return true;
}

void RoomScrollItem::showIcon()
{
    auto* icon = part<QzSprite>("icon");
    if (!icon) return;
    if (const std::string path = iconPath(); !path.empty())
        icon->loadSpriteTexture(path, false);
    else
        PBase::initItemIcon(icon, item_, variant_);
}

std::string RoomScrollItem::iconPath() const { return {}; }

// What only clothes have.
void RoomScrollItem::showItem()
{
    for (const char* name : {"style_01", "style_02", "favorite_btn"}) showPart(name, false);
}

void RoomScrollItem::setItemIndex(int index)
{
    index_ = index;
    showText("index", std::to_string(index));
}

void RoomScrollItem::setSelectStatus(bool selected)
{
    setMark(selected_, selected);
    auto* icon = part<QzSprite>("icon");
    if (!selected || !icon) return;
    icon->stopAllActions();
    icon->runAction(act::sequence({act::scaleTo(0.08f, 1.12f), act::ease(act::scaleTo(0.2f, 1), Easing::BackOut)}));
}

void RoomScrollItem::setMark(bool& mark, bool value)
{
    mark = value;
    if (view_) showMarks();
}

void RoomScrollItem::showMarks()
{
    showPart("selected", selected_);
    showPart("new_tag", new_);
    showPart("unlock", locked_ && !selected_);
    showPart("unget_tag", needBuy_);
}

void RoomScrollItem::showPart(std::string_view name, bool visible) const
{
    if (auto* node = part<Node>(name)) node->setVisible(visible);
}

void RoomScrollItem::showText(std::string_view name, const std::string& text) const
{
    if (auto* place = part<QzLayer>(name)) UILabelHelper::reloadLabelWithLayerTemplate(place, text);
}

void RoomScrollItem::refreshFavoriteStatus()
{
    if (auto* heart = part<QzSprite>("favorite_btn"))
        heart->loadSpriteTexture(item_->isFavorite ? "game/ui/system/dressup/favorite_btn.png"
                                                   : "game/ui/system/dressup/none_favorite_btn.png",
                                 false);
}

// --- clothes ---

void RoomDressScrollItem::showItem()
{
    const auto* dress = dynamic_cast<const DressItem*>(getItemBase());
    const auto [first, second] = dress ? dress->getMainPara() : std::pair(ParaType::None, ParaType::None);
    for (const auto& [name, style] : {std::pair("style_02", first), std::pair("style_01", second)}) {
        const std::string picture = getParaIconFileByParaType(style);
        showPart(name, !picture.empty());
        if (auto* sprite = part<QzSprite>(name); sprite && !picture.empty()) sprite->loadSpriteTexture(picture, false);
    }
    if (dress) showText("item_category", getDressTypeViewName(ItemTypeToDressType(dress->type)));

    refreshFavoriteStatus();
    if (auto* heart = part<QzSprite>("favorite_btn")) {
        PBase::enlargeButtonTouchRect(heart, HeartReach, HeartReach);
        heart->setTouchSwallowsTouches(true);
        heart->setOnClick([this](Node*, QzTouchEvent& event) {
            if (onFavorite_) onFavorite_(this, event);
        });
    }
}

void RoomDressScrollItem::showMarks()
{
    RoomScrollItem::showMarks();
    showPart("favorite_btn", onFavorite_ && dynamic_cast<const DressItem*>(getItemBase()));
    const auto* category = part<QzLayer>("item_category");
    if (auto* label = category ? category->userObjectAs<Node>() : nullptr)
        label->setVisible(showsCategory_ && !isNewTag()); // they have the same corner
}

void ContestDressScrollItem::setUnworn(bool unworn, bool animated)
{
    setMark(unworn_, unworn);
    auto* tag = part<Node>("unworn_tag");
    if (!tag || !animated) return;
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
    showPart("unworn_tag", unworn_);
    showPart("event_icon", eventMark_ == EventMark::Pays);
    showPart("used_icon", eventMark_ == EventMark::HasPaid);
}

// --- skins and backgrounds ---

std::string RoomSkinScrollItem::iconPath() const { return "game/ui/system/dressup/" + getItemBase()->iconFile; }

bool RoomBgScrollItem::isForSale() const
{
    const auto* background = dynamic_cast<const RoomBgItem*>(getItemBase());
    return background && background->isForSale();
}

void RoomBgScrollItem::showItem()
{
    if (auto* icon = part<QzSprite>("price_icon")) PBase::initItemIcon(icon, getItemBase()->currency);
    showText("price_label", std::to_string(getItemBase()->price));
    showText("hint_label", TextHelper::translateEntryById(isForSale() ? "1610" : "1611"));
}

void RoomBgScrollItem::showMarks()
{
    RoomScrollItem::showMarks();
    showPart("price_layer", locked_ && isForSale());
    showPart("hint_layer", locked_);
}
