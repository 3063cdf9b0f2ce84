/*
 * Lets the player choose a chest, fill the slots with spare pieces of its star level, and exchange
 * them for prizes. Opening a chest lists the fitting pieces and empties the slots; taps or the
 * fill button put pieces in, and showSlots() redraws slots, buttons and grid marks after such
 * changes. Once the slots are full, the exchange button takes the place of the fill button. For a
 * guide, samples are lent by really raising the owned count, so they have to be taken back after
 * the exchange or on leaving.
 */
#include "Classes/game/scene/studios/SyntheticDrawStudio.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/studios/GoodsItemPanel.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/draws/DropConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/studios/StudioDeals.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/StudioRules.h"
#include "config/tables/Draws.h"
#include "config/tables/Studios.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

using namespace studios;
using studio_rules::ForFree;

namespace {

constexpr int FillButton = 10008, ExchangeButton = 10009;
constexpr std::size_t Slots = studio_rules::ExchangeSlots;
// The size at which a slot's icon rests after its bounce.
constexpr float SlotIconScale = 0.64f;
// Tells what goodsId means in an enter command: an item to be won, or the chest itself.
enum CommandMode { ByItem = 1, ByChest = 2 };

// The list that is opened for lent samples, whichever chest is on show.
constexpr int GuideStars = 2;

bool isLocked(const SyntheticDrawTemplate& chest) { return chest.Lock == "TRUE"; }

void showChest(QzSprite* sprite, const SyntheticDrawTemplate& chest)
{
    sprite->loadSpriteTexture("game/ui/common/icon/exchange_box/" + chest.icon + ".png");
}

std::string slotName(std::size_t slot) { return "item_layer00" + std::to_string(slot + 1); }

} // namespace

PBase* createSyntheticDrawStudio(SceneEnterCommand*) { return engine::create<SyntheticDrawStudio>(); }

bool SyntheticDrawStudio::init()
{
    if (!initStudio("game/json/UI/System/syntheticDraw/syntheticDraw.json", "SyntheticDrawStudio")) return false;
    // Moved before the cards are filled; only the chest list is shifted here.
    shift(need<Node>("box_layer"), {0, -pushedFromAbove(*this, 20)});
    fillButton_ = putButton(FillButton, [this] { randomAddGoodsItem(); });
    fillButton_->setName("fill_button");
    exchangeButton_ = putButton(ExchangeButton, [this] { onSyntheticDrawReq(); });
    exchangeButton_->setName("exchange_button");
    for (std::size_t slot = 0; slot < Slots; ++slot)
        onCellTap(need<QzLayer>(slotName(slot)), [this, slot] {
            // Slots is passed as the first new slot below, which is past the last one, so nothing
            // bounces after a removal.
            slots_.remove(slot);
            showSlots(Slots);
        });
    initChangeChestsLayer();
    showChestList(true);
    return true;
}

// --- the chests ---

void SyntheticDrawStudio::initChangeChestsLayer()
{
    // Places count from 1 in the order of the table, so the layout needs a card "box_001",
    // "box_002" and so on for each chest.
    for (int place = 0; const SyntheticDrawTemplate& chest : SyntheticDrawTemplate::all()) {
        const std::string number = std::to_string(++place);
        auto* card = need<QzLayer>("box_00" + number);
        card->setVisible(true);
        showChest(need<QzSprite>("box_image00" + number), chest);
        write("boxtitle_label00" + number, chest.info);
        ItemMarks::showStars(need<QzSprite>("box_star" + number), isLocked(chest) ? 0 : chest.star);
        LayoutPart(card).show("box_locked", isLocked(chest));
        LayoutPart(card).show("box_open", !isLocked(chest));
        // A locked card gets no handler at all, so a tap on it does nothing.
        if (isLocked(chest)) continue;
        onCellTap(card, [this, id = chest.id()] {
            playButtonEffect();
            setSyntheticDrawLayerViewByTreasureChestId(id);
        });
    }
    putRichText(need<QzLayer>("box_tips_txt"), TextHelper::translateEntryById("7128020"));
}

// One of the two layers is visible at a time, and onBackButtonClick() reads from this which one it
// is.
void SyntheticDrawStudio::showChestList(bool shown)
{
    need<Node>("box_layer")->setVisible(shown);
    need<Node>("synthetic_layer")->setVisible(!shown);
}

void SyntheticDrawStudio::setSyntheticDrawLayerViewByTreasureChestId(int chestId)
{
    const SyntheticDrawTemplate* chest = SyntheticDrawTemplate::find(chestId);
    // An unknown or locked chest changes nothing, so an enter command that names one leaves the
    // list of chests on show.
    if (!chest || isLocked(*chest)) return;
    chestId_ = chestId;
    showChestList(false);
    showChest(need<QzSprite>("box_image"), *chest);
    setDropScrollLayerView(*chest);
    putRichText(need<QzLayer>("synthetic_tips_txt"), chest->tips);
    refreshGoodsItemPanel(chest->star);
}

void SyntheticDrawStudio::setDropScrollLayerView(const SyntheticDrawTemplate& chest)
{
    std::vector<std::pair<std::string, std::string>> drops{{chest.drop1icon, chest.drop1text},
                                                           {chest.drop2icon, chest.drop2text},
                                                           {chest.drop3icon, chest.drop3text},
                                                           {chest.drop4icon, chest.drop4text}};
    // A drop without an icon is left out and the others move up, so there are no gaps between the
    // cells.
    std::erase_if(drops, [](const auto& drop) { return drop.first.empty(); });
    const Cells list =
        putCells({.area = need<Node>("drop_layer"), .pattern = need<QzLayer>("frame_layer001")}, drops.size());
    for (std::size_t i = 0; i < drops.size(); ++i) {
        auto* picture = LayoutPart(list.cells[i]).sprite("image001");
        // Measured before the new texture is loaded, since that may change the sprite's size.
        const Size box = picture->boundingBox().size();
        picture->loadSpriteTexture(drops[i].first + ".png");
        // The smaller ratio keeps the whole picture inside: 160 by 100 in a box of 80 by 60 gives
        // the smaller of 0.5 and 0.6, so 80 by 50.
        picture->setScale(
            std::min(box.width / picture->contentSize().width, box.height / picture->contentSize().height));
        LayoutPart(list.cells[i]).write("frame_txt001", drops[i].second);
    }
}

// --- the pieces and the slots ---

void SyntheticDrawStudio::refreshGoodsItemPanel(int star)
{
    star_ = star;
    // Emptied before the grid is filled, because markItem() asks the slots how many of a piece are
    // in use.
    slots_.clear();
    grid()->setGoods(ExchangeSlots::getItemListByStar(star));
    Label* none = UILabelHelper::reloadWrappedLabel(need<QzLayer>("null_tips_label"),
                                                    TextHelper::fillIn("2054", {{"<num>", std::to_string(star)}}));
    none->setHAlign(HAlign::Center);
    none->setVisible(grid()->goods().empty());
    showSlots(Slots);
}

// What she has chosen stays in the slots as far as it is still spare.
void SyntheticDrawStudio::refreshCounts()
{
    // No chest has been opened yet, so there is no list to bring up to date.
    if (chestId_ == 0) return;
    // A save that is read meanwhile knows nothing of samples, and the guide waits until they are exchanged.
    if (owned(samples_.itemId) < ownedWithSamples_) addSamples();
    // A copy, as the slots are cleared right after.
    const std::vector<int> chosen = slots_.pieces();
    slots_.clear();
    // The list stays where she has dragged it.
    if (grid()->goods() != ExchangeSlots::getItemListByStar(star_)) refreshGoodsItemPanel(star_);
    // Each piece has to pass slots_.add() again, which is how those that are no longer spare drop
    // out.
    putIntoSlots(chosen);
}

void SyntheticDrawStudio::putIntoSlots(const std::vector<int>& pieces)
{
    // A refused piece is simply skipped, so fewer may arrive than were asked for.
    for (const int piece : pieces) slots_.add(piece);
    showSlots(Slots);
}

// The badges warn of pieces that other studios have a use for.
void SyntheticDrawStudio::markItem(GoodsItem& cell)
{
    const int id = cell.itemId();
    // The last piece of a kind is kept, so 4 owned with 1 in the slots reads as 1 of 3. The lower
    // bound keeps an item she has none of at 0 instead of -1.
    LayoutPart(&cell).write("item_count_label", outOf(slots_.getCurUseCount(id), std::max(0, owned(id) - 1)));
    const bool isMaterial = DesignStudioConfigHelper::isRecipeMaterial(id);
    cell.showMark("design_icon", isMaterial);
    cell.showMark("dye_icon", DyeingTemplate::find(id) != nullptr);
    // The dye badge moves into the free place of the design badge. It needn't move back, since a
    // cell keeps its item for life.
    if (!isMaterial) LayoutPart(&cell).find("dye_icon")->setPosition(LayoutPart(&cell).find("design_icon")->position());
}

void SyntheticDrawStudio::onItemClick(GoodsItem& cell, bool)
{
    cell.bounce();
    grid()->setSelectItem(cell.itemId());
    // A refused piece is still selected and bounces, but makes no sound and leaves the slots as
    // they were.
    if (!slots_.add(cell.itemId())) return;
    playSound("Common:button3");
    // The piece just added is the last one, so it alone bounces: with 3 pieces that is slot 2.
    showSlots(slots_.pieces().size() - 1);
}

void SyntheticDrawStudio::randomAddGoodsItem()
{
    // Counted before filling, so that just the slots filled now bounce.
    const std::size_t filled = slots_.pieces().size();
    slots_.fillFrom(grid()->goods());
    showSlots(filled);
}

// Slots from firstNew on bounce; passing Slots redraws without any motion.
void SyntheticDrawStudio::showSlots(std::size_t firstNew)
{
    const std::vector<int>& pieces = slots_.pieces();
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        const LayoutPart place(need<Node>(slotName(slot)));
        place.show("slot_piece", slot < pieces.size());
        if (slot >= pieces.size()) continue;
        auto* icon = place.sprite("slot_icon");
        initItemIcon(icon, pieces[slot]);
        if (slot >= firstNew)
            icon->runAction(act::sequence({act::scaleTo(0.1f, 1.4f), act::scaleTo(0.3f, SlotIconScale)}));
    }
    // The two conditions are opposites, so exactly one of the buttons is on show.
    fillButton_->setVisible(!slots_.isFull());
    exchangeButton_->setVisible(slots_.isFull());
    // The cells show how many of each piece are in use, which has changed with the slots.
    grid()->refreshItems();
}

// --- exchanging ---

void SyntheticDrawStudio::onSyntheticDrawReq()
{
    if (!slots_.isFull()) return;
    // With samples lent, the exchange is the free one and no pieces are handed over; the samples
    // go back when it is done.
    if (samples_.count > 0)
        exchange(ForFree, {});
    else
        exchange(chestId_, slots_.pieces());
}

void SyntheticDrawStudio::exchange(int chestId, const std::vector<int>& pieces)
{
    const auto onDone = [this](const std::vector<ItemCount>& prizes) {
        // Must come before the list is built again, or the samples would still be counted in it.
        takeSamplesBack();
        if (!prizes.empty()) showItemDetailList(prizes, 0, ItemZ);
        // Also empties the slots, so the next exchange starts from nothing.
        refreshGoodsItemPanel(star_);
        // The member is meant, not the parameter, which is ForFree in a guide.
        AppsflyerHelper::trackEvent("syntheticdraw", {{"chestid", chestId_}});
        guides::goOnIn(this, {"SyntheticDraw_Studio"}, 7);
    };
    StudioDeals::exchange(chestId, pieces, whileShown(onDone));
}

// --- coming and going ---

void SyntheticDrawStudio::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<SyntheticStudioCommand>(enterCommand());
    if (!command) return;
    if (command->mode == ByChest) setSyntheticDrawLayerViewByTreasureChestId(command->goodsId);
    if (command->mode == ByItem)
        setSyntheticDrawLayerViewByTreasureChestId(
            SyntheticDrawConfigHelper::getTreasureChestIdByDropGoodsId(command->goodsId));
    // Comes last, because opening a chest empties the slots.
    putIntoSlots(command->chosen);
}

void SyntheticDrawStudio::updateEnterCommand(int)
{
    SceneManager::getInstance()->updateTopEntryCommand(
        getGameNumber(), SyntheticStudioCommand::create(chestId_, static_cast<int>(ByChest), slots_.pieces()));
}

void SyntheticDrawStudio::onBackButtonClick()
{
    // From an open chest the button leads back to the list; only from the list does it leave the
    // studio.
    if (need<Node>("box_layer")->isVisible()) return StudioScene::onBackButtonClick();
    playButtonEffect();
    showChestList(true);
}

void SyntheticDrawStudio::onEnter()
{
    StudioScene::onEnter();
    listen("EVENT_PIECES_EXCHANGED", [this](Event& event) {
        // Pieces given away leave the slots here. Otherwise refreshCounts() would put the same
        // kinds in again as long as she has more to spare. Nothing is redrawn until the next
        // showSlots().
        if (const auto* given = event.get<std::vector<int>>()) slots_.takeOut(*given);
    });
}

void SyntheticDrawStudio::onLeave()
{
    // Samples are lent for this visit only, so they go back even if the guide was broken off.
    takeSamplesBack();
    StudioScene::onLeave();
}

// --- guides ---

void SyntheticDrawStudio::lendSamples(const ItemCount& samples)
{
    // Earlier samples go back first; otherwise their amount would be forgotten and stay with the
    // player.
    takeSamplesBack();
    samples_ = samples;
    addSamples();
    refreshGoodsItemPanel(GuideStars);
}

void SyntheticDrawStudio::addSamples()
{
    ItemDataManager::getInstance()->changeItemCount(samples_.itemId, samples_.count);
    // Read after the change, as the mark that tells whether the samples are still there: 2 of her
    // own and 6 lent give 8.
    ownedWithSamples_ = owned(samples_.itemId);
}

// After a log-out or with a new save they have gone.
void SyntheticDrawStudio::takeSamplesBack()
{
    // Both members are cleared before the count changes. A second call then finds nothing to take,
    // and a refreshCounts() set off by the change doesn't add the samples again.
    const auto [itemId, count] = std::exchange(samples_, {});
    const int withThem = std::exchange(ownedWithSamples_, 0);
    // With 8 noted and 8 owned, the 6 lent are taken and 2 remain. If a new save left her with 2,
    // that is below 8, and nothing is taken from her own pieces.
    if (count > 0 && owned(itemId) >= withThem) ItemDataManager::getInstance()->changeItemCount(itemId, -count);
}

// The guide's argument isn't used: it is led to the button that fills all slots at once.
QzBase* SyntheticDrawStudio::getResolveItem(const std::string&) const { return fillButton_; }

QzBase* SyntheticDrawStudio::getResolveSureBtn() const { return exchangeButton_; }

QzBase* SyntheticDrawStudio::getResolveItemLayer() { return need<QzLayer>("item_layer"); }

QzBase* SyntheticDrawStudio::getDesignRequirmentLayer() { return need<QzLayer>("drop_guide_layer"); }

QzBase* SyntheticDrawStudio::getResolveBoxBtn(const std::string& number) const
{
    // The number is the card's place counted from 1, as in initChangeChestsLayer().
    return sceneJson()->getSubLayer("box_00" + number);
}

QzBase* SyntheticDrawStudio::createClaimResolveItem(const std::string& itemId)
{
    // The popup names as many pieces as there are slots, so that the samples alone can fill them.
    const ItemCount shown{leadingInt(itemId), Slots};
    // One more than she is shown: the last piece of a kind is never exchanged.
    return offerSamples({shown}, [this, lent = ItemCount{shown.itemId, Slots + 1}] { lendSamples(lent); });
}
