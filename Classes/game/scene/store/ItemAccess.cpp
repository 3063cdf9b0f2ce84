/*
 * Shows one item with a scrolling list of the ways to get it, and carries out the way that is
 * tapped. Everything on show comes from reloadContent(): init() ends with it, and a later call
 * turns the open dialog to another item. Each row's handler keeps its own way and passes it to
 * onAccessMenuEntryClick(), which gives a tip, clears a level or opens a scene. The list and the
 * panel's height are worked out together, since the panel shrinks when there are few rows.
 */
#include "Classes/game/scene/store/ItemAccess.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/ItemPicture.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"
#include "Classes/game/scene/level/FastPassDialog.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/scene/store/ItemWay.h"
#include "Classes/game/scene/studios/UpgradeScene.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "config/ConfigColumns.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"
#include "gxlib/GXUtils.h"

namespace {

constexpr char GuideName[] = "ItemAccess";
constexpr float BetweenEntries = 10;
constexpr uint8_t LockedOpacity = 128;

} // namespace

ItemAccess* ItemAccess::create(int itemId, PBase* scene, Chosen onChosen)
{
    return engine::create<ItemAccess>(itemId, scene, std::move(onChosen));
}

bool ItemAccess::init(int itemId, PBase* scene, Chosen onChosen)
{
    if (!TipDialog::init("game/json/UI/System/access/access.json", scene)) return false;
    setName("item_access");
    // This row is only the pattern that createEntry() clones, so it stays hidden itself.
    need<Node>("access_item_layer")->setVisible(false);
    writeOwnText("title_text_label");
    return reloadContent(itemId, std::move(onChosen));
}

void ItemAccess::onShow() { setClickOutsideCloseByTipModalDialog(true); }

void ItemAccess::onEnter()
{
    TipDialog::onEnter();
    // Only the count is drawn again on this event. The ways and their dimming stay as the last
    // reloadContent() left them.
    listen("EVENT_LATE_ANSWER", [this](Event&) { showCount(); });
    GuideModel::viewAppeared(GuideName, this);
}

void ItemAccess::onLeave()
{
    TipDialog::onLeave();
    GuideModel::viewLeft(GuideName, this);
}

// --- what it shows ---

bool ItemAccess::reloadContent(int itemId, Chosen onChosen)
{
    // Looked up before any member changes, so a failure leaves the dialog as it was. In init() a
    // failure ends the creation, which is why the other methods use item_ without a null check.
    ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    if (!item) return false;
    item_ = item;
    onChosen_ = std::move(onChosen);

    ItemPicture::on(need<Node>("image"))->show(item);
    need<Node>("recipe_bg")->setVisible(isRecipe(itemId));
    ItemMarks::showStars(need<QzSprite>("star"), item->star);
    write("name_labe", item->name);
    showCount();
    const std::string type = getItemTypeString();
    write("type_label", type)->setVisible(!type.empty());
    initAccessMenu();
    return true;
}

void ItemAccess::showCount() { write("count_label", TextHelper::getItemCountText(item_->countToShow())); }

// Empty for an item that is no dress, recipe or material; reloadContent() then hides the label.
std::string ItemAccess::getItemTypeString() const
{
    if (isDressItem(item_->id))
        return TextHelper::translateEntryById("1308") + ": " + getDressTypeViewName(ItemTypeToDressType(item_->type));
    if (isRecipe(item_->id)) return TextHelper::translateEntryById("1320");
    return isMaterial(item_->id) ? TextHelper::translateEntryById("1321") : "";
}

void ItemAccess::initAccessMenu()
{
    auto* area = need<QzLayer>("access_scroll_rect");
    area->removeAllChildren();
    // The entries were children of the area just emptied, so their pointers must go with them.
    entries_.clear();
    auto* list = engine::create<QzVScrollLayer>();
    ObjectList<QzScrollItem> rows;
    for (const ItemWay& way : ItemWay::of(*item_)) {
        QzLayer* entry = createEntry(way);
        // The way is copied into the handler, which outlives this loop. The touch must also lie
        // within the list, because a row that is scrolled out of view still has its handler.
        entry->setOnClick([this, list, way](Node*, QzTouchEvent& event) {
            if (list->containsTouchLocation(event.touch)) onAccessMenuEntryClick(way);
        });
        entries_.emplace_back(way.kind, entry);
        rows.emplace_back(QzScrollItem::create(entry, entry->contentSize().width, entry->contentSize().height));
    }
    // Has to come before initWithItems(), which takes the size of its view from the area that is
    // resized here.
    fitTo(rows.size());
    list->initWithItems(std::move(rows), {{}, area->contentSize()},
                        {.clickable = false, .itemSpacing = BetweenEntries});
    for (const auto& [kind, entry] : entries_) entry->setClickAble(true); // by their own handlers
    area->addChild(list);
}

// Few ways need less room.
void ItemAccess::fitTo(std::size_t ways)
{
    auto* area = need<QzLayer>("access_scroll_rect");
    const Size room = area->contentSize();
    const float row = need<QzLayer>("access_item_layer")->contentSize().height + BetweenEntries;
    // An empty list still gets the room of one row.
    const float needed = row * static_cast<float>(std::max<std::size_t>(ways, 1));
    const float spare = std::max(room.height + spareHeight_ - needed, 0.f);
    // Only the difference from the last call is applied, so reloads don't add up. With a full
    // height of 400 and rows of 100, 2 ways leave 200 spare and the panel shrinks by 200. If 3
    // ways follow, 200 + 200 - 300 leaves 100 spare, more is -100, and the panel grows back by
    // 100.
    const float more = spare - std::exchange(spareHeight_, spare);
    shrinkPanel("location_bg", {0, more});
    area->setContentSize({room.width, room.height - more});
    area->setY(area->y() + more);
    // The panel has a new size, so the area that counts as inside the dialog is set again.
    setDialogTouchRect("location_bg");
}

QzLayer* ItemAccess::createEntry(const ItemWay& way)
{
    auto* entry = static_cast<QzLayer*>(need<QzLayer>("access_item_layer")->clone(false, true));
    // The entry isn't in entries_ yet, hence the + 1: the first one is "way_1".
    entry->setName("way_" + std::to_string(entries_.size() + 1));
    entry->setVisible(true);
    entry->useAnchor(0, 0);
    entry->setPosition(0, 0);
    entry->noClickMoveEffect();
    // Lets the touch go on to the list beneath, so that a drag which begins on a row can still
    // scroll.
    entry->setTouchSwallowsTouches(false);
    LayoutPart(entry).write("access_desp", way.getNameText());
    LayoutPart(entry).writeOwnText("access_clear_label");
    if (QzSprite* icon = gxlib::GXUtils::getSubSprite(entry, "access_icon"))
        icon->loadSpriteTexture(way.getIconFilename());
    if (Node* mark = entry->findByName("access_clear_btn")) mark->setVisible(way.allowsFastClear());
    // A locked way is dimmed but can still be tapped; the click handler then leaves the answer to
    // the scene.
    if (way.function() != features::AlwaysOpen && !FunctionConfigHelper::isFunctionUnlocked(way.function()))
        entry->setOpacityAndChildren(LockedOpacity);
    return entry;
}

// --- going there ---

void ItemAccess::onAccessMenuEntryClick(const ItemWay& way)
{
    if (!QzUtils::canClick("access_menu_entry", 500)) return;
    playButtonEffect();
    // Called before the lock check and the tips, so the listener also hears of ways that lead
    // nowhere.
    if (onChosen_) onChosen_(item_, way.kind);
    // A timed reward skips the lock check even if its function is locked, and so does a way that
    // needs no function.
    const bool leadsToFeature = way.function() != features::AlwaysOpen && way.kind != ItemBaseAccess::TimedReward;
    if (leadsToFeature && !ownerScene->onLockFunctionButtonClick(way.function())) return;

    const ItemWay::Destination to = way.destination();
    // The order decides: a tip wins over a level to clear, and a level wins over a scene. With
    // none of them the tap ends here.
    if (!to.tip.empty()) return ownerScene->showTextTip(to.tip);
    if (to.levelToClear != 0) return clearTask(to.levelToClear);
    if (to.scene == GameNumber::None) return;
    // The player is already in the upgrade scene, so the item is selected there and the dialog
    // closes, instead of the scene being opened once more.
    if (auto* studio = dynamic_cast<UpgradeScene*>(ownerScene); studio && to.scene == GameNumber::UpgradeScene) {
        studio->selectUpgradeItem(way.value);
        return closeDialog();
    }
    const bool isAlbum = to.scene == GameNumber::OutfitPortal;
    // True means that the scene has made an offer instead, so the album isn't opened now.
    if (isAlbum && InitZipManager::offerMissingClothes(ownerScene)) return;
    ownerScene->openScene(to.scene, to.command, isAlbum);
}

void ItemAccess::clearTask(int levelId)
{
    // Rounds are checked before stamina, so a player who lacks both is offered more rounds first.
    if (LevelSweep::possibleRounds(levelId, 1) < 1) return offerTaskPassTimes(ownerScene, levelId);
    if (!LevelSweep::hasStamina(ownerScene, levelId, 1)) return;
    // The callback closes this dialog before it opens the next one, so it carries its own copies
    // of the scene and the item id and reads no member after close().
    LevelSweep::start(ownerScene, levelId, 1,
                      [close = whileShown([this] { closeDialog(); }), scene = ownerScene,
                       itemId = item_->id](const LevelSweep& sweep) mutable {
                          close();
                          openFastPassDialog(scene, sweep, itemId);
                      });
    BrightmereHelper::trackSingleEvent("cilckLevel", {BrightmereHelper::brightmereLevel(levelId), "2"});
}

// --- guides ---

QzBase* ItemAccess::getAccessBtn(const std::string& kind) const
{
    // The text must begin with the number of the kind. Any two reward kinds match each other, so
    // the result is the first reward entry in the list, whichever of them was asked for.
    const auto wanted = static_cast<ItemBaseAccess>(leadingInt(kind));
    for (const auto& [listed, entry] : entries_)
        if (listed == wanted || (isRewardAccess(listed) && isRewardAccess(wanted))) return entry;
    return nullptr;
}

QzBase* ItemAccess::getBgSprite() const { return layoutJson->getSubBase("location_bg"); }
