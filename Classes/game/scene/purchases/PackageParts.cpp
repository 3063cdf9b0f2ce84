/*
 * Writes the data of one gift package into a layout, or a copied part of one, whose nodes are
 * looked up by name at each call. A node that is missing, or of another type than expected, makes
 * its step do nothing. What must last between calls hangs on the placeholder nodes as their user
 * object: the first size of a sprite, the dressed figure, the list of items. That is how a
 * repeated call replaces what the former one made. PackageParts itself keeps only the layout part
 * and a reference to the package.
 */
#include "Classes/game/scene/purchases/PackageParts.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/menu/MultiItemRowMenu.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/purchases/IapPackageItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/purchases/IapGiftPackageHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Purchases.h"
#include "engine/text/Label.h"
#include "events/ActivityHelper.h"
#include "framework/nodes/QzSprite.h"

namespace {

// An empty name counts as "not wanted" and gives null, as does a node of another type than T, so
// callers need only one check.
template <class T>
T* find(const Node* part, std::string_view name)
{
    return name.empty() ? nullptr : dynamic_cast<T*>(part->findByName(name));
}

// The size that a sprite had in its layout.
struct Frame : Object {
    bool init(Size shown)
    {
        size = shown;
        return true;
    }
    Size size;
};

// Scales the newly loaded picture to fit the room the sprite had at first, keeping its
// proportions. With a room of 100 x 80, a picture of 200 x 100 gets min(0.5, 0.8, 1) = 0.5, and
// one of 50 x 40 stays at 1.
void exchangePicture(QzSprite* sprite, const std::function<void()>& load)
{
    // Measured before the first load and then kept. Measured anew each time, the room would shrink
    // to whatever the last picture filled.
    if (!sprite->userObject()) sprite->setUserObject(create<Frame>(sprite->boundingBox().size()));
    load();
    const Size room = sprite->userObjectAs<Frame>()->size, size = sprite->contentSize();
    // A picture without a size would mean a division by zero, so the scale then stays as it was.
    if (size.width > 0 && size.height > 0)
        sprite->setScale(std::min({room.width / size.width, room.height / size.height, 1.f}));
}

// A package may show itself by other pieces than its own.
std::vector<int> clothesOf(const IapGiftPackageItem& package)
{
    std::vector<int> items;
    // The view template replaces the package's own rewards here; the two are not merged.
    if (const PackageViewTemplate* view = PackageViewTemplate::find(package.id))
        for (const auto& part : IapGiftPackageHelper::getGiftPackageRewardItems(*view)) items.push_back(part.itemId);
    else
        for (const ItemCount& item : package.rewardItems) items.push_back(item.itemId);
    // Rewards that can't be worn, such as currency, would have no slot on the figure.
    std::erase_if(items, [](int id) { return !isDressItem(id); });
    return items;
}

// Wraps a copy of the template in a menu item. The copy sits at the origin and keeps its own
// scale, so the unscaled item around it takes the scaled size: a template of 200 x 100 at scale
// 0.5 makes an entry of 100 x 50.
MenuItemBase* createEntry(QzLayer* original, const ItemCount& item, const PackageParts::Contents& contents)
{
    QzLayer* look = PackageParts::copyOf(original);
    look->useAnchor(0, 0);
    look->setPosition(0, 0);
    if (auto* icon = find<QzSprite>(look, contents.icon))
        exchangePicture(icon, [&] { PBase::initItemIcon(icon, item.itemId); });
    ItemMarks::showEventBadge(find<QzSprite>(look, contents.eventMark),
                              ItemDataManager::getInstance()->getDressById(item.itemId));
    LayoutPart(look).write(contents.count, "x" + std::to_string(item.count));

    auto* entry = create<MenuItemBase>();
    entry->setName("content_" + std::to_string(item.itemId));
    entry->setContentSize(original->contentSize() * original->scale());
    entry->addChild(look);
    return entry;
}

} // namespace

// --- notes ---

void PackageParts::showNote(const Node* part, Name back, Name label, const std::optional<std::string>& text)
{
    // No text and an empty text are treated alike.
    const bool isShown = text && !text->empty();
    if (Node* plate = find<Node>(part, back)) plate->setVisible(isShown);
    auto* place = find<QzLayer>(part, label);
    // A placeholder that has no user object and gets no text is left alone. One that has a user
    // object is reloaded even with an empty text, so that the words of the former package don't
    // stay.
    if (place && (isShown || place->userObject()))
        UILabelHelper::reloadLabelWithLayerTemplate(place, text.value_or(""))->setVisible(isShown);
}

// Unlike showNote, this hides nothing when the text is empty.
void PackageParts::showLines(const Node* part, Name label, const std::string& text)
{
    if (auto* place = find<QzLayer>(part, label))
        UILabelHelper::reloadWrappedLabel(place, text)->setHAlign(HAlign::Center);
}

void PackageParts::showBadge(Name back, Name label) const
{
    // A type of zero hides the badge even if the package has a text for it. The text is a copy
    // because the line breaks are replaced in place.
    std::string text = package_.topLeftType ? package_.topLeftText : "";
    TextHelper::replaceLineBreak(text);
    showNote(part_, back, label, text);
}

void PackageParts::showCountdown(Name back, Name label) const
{
    // Writes the time as it is at this moment; the caller has to repeat the call to make it count
    // down.
    showNote(part_, back, label, IapPackageItem::getCooldownStr(package_));
}

void PackageParts::showLimit(Name back, Name label) const
{
    showNote(part_, back, label, IapPackageItem::getLimitCountStr(package_));
}

void PackageParts::showContribution() const
{
    // Both must hold: a contribution above zero and the event being open. Otherwise the empty text
    // hides the note.
    const bool counts = package_.contribution > 0 && ActivityHelper::isOpen(ActivityType::FullServerPackages);
    showNote(part_, "contribution_layer", "contribution_label",
             counts ? TextHelper::translateEntryById("1237") + std::to_string(package_.contribution) : "");
}

PriceTag PackageParts::priceTag() const
{
    // Being free changes only the new price, which becomes a word; currency and old price are
    // passed on as for other packages.
    const bool isFree = package_.priceType == IapGiftPackageItem::Free;
    return {package_.getCurrencyId(),
            isFree ? TextHelper::translateEntryById("1238") : IapPackageItem::getNewPriceStr(package_),
            IapPackageItem::getOldPriceStr(package_)};
}

// --- pictures ---

QzLayer* PackageParts::copyOf(QzLayer* original)
{
    auto* copy = static_cast<QzLayer*>(original->clone(false, true)->nodeInstance());
    // showItems hides the template before it is copied, so the copy has to be made visible again.
    copy->setVisible(true);
    return copy;
}

void PackageParts::showPicture(const Node* part, Name name, const std::string& file)
{
    auto* sprite = find<QzSprite>(part, name);
    if (!sprite) return;
    sprite->setVisible(!file.empty());
    if (!file.empty()) exchangePicture(sprite, [&] { sprite->loadSpriteTexture(file); });
}

// The figure is built once per placeholder and added beside it, not under it, so hiding the
// placeholder leaves the figure visible.
void PackageParts::showModel(Name name) const
{
    Node* place = find<Node>(part_, name);
    if (!place) return;
    auto* model = place->userObjectAs<RoomModel>();
    if (!model) {
        model = RoomModel::create();
        copyNodeTransform(model, place);
        place->parent()->addChild(model);
        // Both the next showModel and hideModel find the figure through this.
        place->setUserObject(model);
        place->setVisible(false);
    }
    model->setVisible(true);
    // Takes off what the former package put on; pieces in slots that the new one doesn't use would
    // otherwise remain.
    model->resetToDefault();
    for (const int itemId : clothesOf(package_)) {
        // The item type is the id without its last four digits: 1020034 / 10000 gives 102.
        const DressType slot = ItemTypeToDressType(itemId / 10000);
        model->onModelItemChange(slot, itemId, slot == DressType::Top || slot == DressType::Bottom, true);
    }
}

void PackageParts::hideModel(Name name) const
{
    Node* place = find<Node>(part_, name);
    if (!place) return;
    // The placeholder is hidden even if no figure was ever made for it.
    place->setVisible(false);
    if (auto* model = place->userObjectAs<RoomModel>()) model->setVisible(false);
}

// --- contents ---

void PackageParts::showContents(Name area, const Contents& contents) const
{
    // Lists the real rewards, whereas showModel may dress the figure by the view template.
    showItems(part_, area, package_.rewardItems, contents);
}

void PackageParts::showItems(const Node* part, Name areaName, const std::vector<ItemCount>& items,
                             const Contents& contents)
{
    auto* area = find<QzLayer>(part, areaName);
    if (!area) return;
    // The former list goes first, so an area never holds two of them.
    if (auto* former = area->userObjectAs<Node>()) former->removeFromParent();
    // The template is looked up in the whole part, so it may lie outside the area.
    auto* original = find<QzLayer>(part, contents.entry);
    if (!original) return;
    original->setVisible(false);

    std::vector<MenuItemBase*> entries;
    for (const ItemCount& item : items) entries.push_back(createEntry(original, item, contents));
    // Copies bear the template's name. If they kept it, a later search by that name under the same
    // part could find a copy instead of the template.
    for (MenuItemBase* entry : entries) entry->childByName(contents.entry)->setName({}); // only the template has it
    auto* list = create<MultiItemRowMenu<MenuItemBase>>(Rect{{}, area->contentSize()}, entries,
                                                        ScrollRowInfo{contents.perRow}, contents.rowSpacing, 0.f);
    list->setTouchSwallowsTouches(false); // it may lie on a page that is turned sideways
    area->addChild(list);
    area->setUserObject(list);
    if (!contents.opensDetailsOn) return;
    // Entries and items are copied in the same order, so the index of the tapped node is also that
    // of its item, and equal items stay distinct. Of the contents only the scene is taken, because
    // the names are views that may not outlast this call.
    list->setMenuItemClickEvent([list, entries, items, scene = contents.opensDetailsOn](Node* node, QzTouchEvent& tap) {
        // Entries that are scrolled out of the list still exist, so a tap outside its visible area
        // must not count for them.
        if (!list->containsTouchLocation(tap.touch)) return;
        const ItemCount& item = items[std::ranges::find(entries, node) - entries.begin()];
        scene->showItemDetail(item.itemId, item.count, PBase::ItemZ, PBase::PopsInCalmly, RibbonType::None,
                              ButtonType::Get);
    });
}
