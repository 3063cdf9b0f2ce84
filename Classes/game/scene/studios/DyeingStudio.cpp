/*
 * Lets the player pick an undyed piece, a colour for it and the piece to use up, and sends the
 * request to dye. The grid holds the undyed piece and bench_ the target and source; chooseDress
 * sets both sides together. onDyeButtonClick checks the bench and calls dye, whose answer
 * refreshes the counts, shows the target and moves a guide on. The enter command restores piece,
 * colour and source in that order.
 */
#include "Classes/game/scene/studios/DyeingStudio.h"

#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/studios/ChooseDyeingDressDialog.h"
#include "Classes/game/scene/studios/GoodsItemPanel.h"
#include "Classes/game/scene/studios/StoreCategoryMenu.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/studios/DyeingConfigHelper.h"
#include "Classes/game/util/studios/StudioDeals.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"

using namespace studios;

namespace {

constexpr int DyeButton = 10007;

// Gives 0 for an id without a dyeing template, the same value that init passes when no particular
// piece is wanted.
int undyedOf(int goodsId)
{
    const DyeingTemplate* color = DyeingTemplate::find(goodsId);
    return color ? studio_rules::undyedOf(*color) : 0;
}

} // namespace

PBase* createDyeingStudio(SceneEnterCommand*) { return engine::create<DyeingStudio>(); }

bool DyeingStudio::init()
{
    if (!initStudio("game/json/UI/System/dyeStudio/dyeStudio.json", "DyeingStudio")) return false;
    StoreCategoryMenu::Kinds kinds = StoreCategoryMenu::allKinds();
    // Kinds with nothing to dye get no tab, so showCategory may refuse a kind that a command asks
    // for.
    std::erase_if(kinds,
                  [](SideDressType kind) { return DyeingConfigHelper::getDyeingStudioItemsByType(kind, 0).empty(); });
    // isGuided is asked at each tap, so the guide's shoes are requested just while a guide is
    // active.
    strip_ = engine::create<StoreCategoryMenu>(
        this, kinds, [this](SideDressType kind) { initStudioMenu(kind, isGuided() ? GuideShoes : 0); });
    dyeButton_ = putButton(DyeButton, [this] { onDyeButtonClick(); });
    dyeButton_->setName("dye_button");

    onTap("original_choose_btn", [this] {
        openChooseDyeingDressDialog(this, bench_.targetId(), bench_.sourceId(),
                                    [this](int id) { bench_.setSource(id); });
    });
    // The first frame is the piece used up, treated as a material with a count of 1; frames 002
    // and 003 therefore stand for materials 0 and 1.
    onTap("count_frame001", [this] { showMaterialWays(this, bench_.targetId(), {bench_.sourceId(), 1}); });
    onTap("count_frame002", [this] { onMaterialClick(0); });
    onTap("count_frame003", [this] { onMaterialClick(1); });

    // If no kind is left, Hair stands in; its list is empty, so initStudioMenu ends up choosing 0.
    const SideDressType first = kinds.empty() ? SideDressType::Hair : kinds.front();
    strip_->showCategory(first);
    initStudioMenu(first, 0);
    return true;
}

// --- the pieces ---

void DyeingStudio::initStudioMenu(SideDressType kind, int goodsId)
{
    std::vector<int> pieces;
    for (const ItemCount& entry : DyeingConfigHelper::getDyeingStudioItemsByType(kind, undyedOf(goodsId)))
        pieces.push_back(entry.itemId);
    grid()->setGoods(pieces);
    // Takes the front entry, so goodsId has its effect through the order in which the helper lists
    // the pieces. An empty list chooses 0, which greys the dye button.
    chooseDress(pieces.empty() ? 0 : pieces.front());
}

void DyeingStudio::chooseDress(int dressId)
{
    grid()->setSelectItem(dressId);
    bench_.setViewByGoodsId(dressId);
    // Both reasons for grey are tested again in onDyeButtonClick, so the look of the button isn't
    // what prevents the dyeing.
    dyeButton_->setGrayEnabled(dressId == 0 || StudioDeals::isLockedForDyeing(dressId));
}

void DyeingStudio::markItem(GoodsItem& cell)
{
    // Goes by the count for the whole colour group, not by the undyed piece alone.
    cell.setLockStatus(DyeingConfigHelper::getDyeingItemGroupCountByGoodsId(cell.itemId()) < 1);
}

void DyeingStudio::onItemClick(GoodsItem& cell, bool isOnGetButton)
{
    // A tap on the get button also selects the piece, so the bench already shows it when the ways
    // open.
    if (cell.itemId() != grid()->selectedId()) {
        cell.bounce();
        playSound("Common:button3");
        chooseDress(cell.itemId());
    }
    if (isOnGetButton) showWays(this, cell.itemId());
}

void DyeingStudio::refreshCounts()
{
    grid()->refreshItems();
    bench_.refreshCounts();
}

void DyeingStudio::onMaterialClick(std::size_t row)
{
    const std::vector<ItemCount> materials = studio_rules::materialsOf(DyeingTemplate::get(bench_.targetId()));
    // A colour can take fewer materials than there are frames: with one material, row 1 does
    // nothing.
    if (row < materials.size()) showMaterialWays(this, bench_.targetId(), materials[row]);
}

// --- dyeing ---

void DyeingStudio::onDyeButtonClick()
{
    if (bench_.targetId() == 0) return;
    if (StudioDeals::isLockedForDyeing(grid()->selectedId())) return tell("401044");
    // Stands after the lock check and before the others: the guide's colour is dyed free, without
    // looking at source or materials, but a locked piece is still refused.
    if (isGuided() && bench_.targetId() == GuideColor) return dye(true);
    if (bench_.sourceId() == bench_.targetId()) return tell("1425");
    // The helper is asked about the target's materials and owns() about the source piece; a lack
    // of either gives the same message.
    if (!owns(bench_.sourceId()) ||
        DyeingConfigHelper::cheakDyeingMaterialEnoughByGoodsId(bench_.targetId()) != DyeingConfigHelper::Enough)
        return tell("1420");
    dye(false);
}

void DyeingStudio::dye(bool isFree)
{
    // target is copied when the request is made, so the piece shown afterwards is the one asked
    // for even if the bench has changed by then.
    const auto onDone = [this, target = bench_.targetId()](const std::vector<ItemCount>&) {
        refreshCounts();
        showNewPiece(target);
        guides::goOnIn(this, {"Dyeing_Studio"}, 6);
    };
    StudioDeals::dyeItem(bench_.targetId(), bench_.sourceId(), isFree, whileShown(onDone));
}

// --- coming and going ---

void DyeingStudio::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<DyeingStudioItemCommand>(enterCommand());
    if (!command || !strip_->showCategory(kindOf(command->itemId))) return;
    // Must come first, because it resets the bench through chooseDress and would overwrite a
    // colour or source set earlier.
    initStudioMenu(kindOf(command->itemId), command->itemId);
    bench_.chooseColor(command->goodsId);
    // The source may have been used up since the command was stored; then the bench keeps the one
    // it has chosen.
    if (owns(command->sourceId)) bench_.setSource(command->sourceId);
}

void DyeingStudio::updateEnterCommand(int)
{
    SceneManager::getInstance()->updateTopEntryCommand(
        getGameNumber(), DyeingStudioItemCommand::create(grid()->selectedId(), bench_.targetId(), bench_.sourceId()));
}

void DyeingStudio::onEntered()
{
    StudioScene::onEntered();
    GameManager::getInstance()->materialCollectTips.clear();
}

// --- guides ---

// A guide whose request has failed shows nothing, but still waits for the result.
bool DyeingStudio::isGuided() const
{
    const GuideModel* guides = GuideModel::getInstance();
    return guides->strongView || guides->isInterruptStep() || guideLayer();
}

void DyeingStudio::showSamples(int targetId, int sourceId)
{
    bench_.setGuideMaterialLayerViewByGoodsId(targetId);
    bench_.setGuideOriginalMaterialLabelView(sourceId);
    // Changes the look of this cell alone. markItem sets the lock from the group's count again
    // when it next runs.
    if (GoodsItem* cell = grid()->getGoodsItemById(sourceId)) cell->setLockStatus(false);
}

QzBase* DyeingStudio::getCategoryBtn(const std::string& dressType) const { return strip_->getCategory(dressType); }

QzBase* DyeingStudio::getDyeBtn() const { return dyeButton_; }

QzBase* DyeingStudio::getMaterialLayer() { return need<QzLayer>("material_reguired_layer"); }

QzBase* DyeingStudio::getDyeItem(const std::string& itemId) const
{
    return grid()->getGoodsItemById(leadingInt(itemId));
}

QzBase* DyeingStudio::createClaimDyeItem(const std::string& goodsId)
{
    const DyeingTemplate* color = DyeingTemplate::find(goodsId);
    // The id comes in as text, so one without a template is answered with null.
    if (!color) return nullptr;
    std::vector<ItemCount> samples = studio_rules::materialsOf(*color);
    // The piece used up goes in front: materials A and B become consumeId, A, B.
    samples.insert(samples.begin(), {color->consumeId, 2});
    // The callback keeps the two ids by value, as it runs after this function has returned.
    return offerSamples(samples,
                        [this, target = color->id(), source = color->consumeId] { showSamples(target, source); });
}
