/*
 * Runs the workbench on which a piece is raised along its chain. A tab fills the grid; a tap in
 * the grid goes through select, which stores itemId_ and redraws the bench; the number buttons
 * change count_ through setCount, which also rewrites the costs. The upgrade button checks room
 * and costs before it sends the request, and an event redraws everything afterwards. An itemId_ of
 * 0 means that nothing is selected, and the bench is hidden then.
 */
#include "Classes/game/scene/studios/UpgradeScene.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/studios/GoodsItemPanel.h"
#include "Classes/game/scene/studios/StoreCategoryMenu.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/scene/studios/UpgradeChainView.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/studios/UpgradeModel.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

using namespace studios;

namespace {

constexpr char Layout[] = "game/json/UI/System/dressUpgrade/dress_upgrade_studio.json";
constexpr NeedStyles PieceStyles{205, 255}, MaterialStyles{204, 254};
constexpr int HelpZ = 10000;

bool isMoney(int itemId) { return itemId == ItemId::Gold || itemId == ItemId::Diamonds; }

// The piece itself, then one or two materials.
std::vector<ItemCount> costsOf(int itemId) { return studio_rules::costsOf(UpdateTemplate::get(itemId)); }

} // namespace

PBase* createUpgradeScene(SceneEnterCommand*) { return engine::create<UpgradeScene>(); }

void preloadUpgradeScene(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }

bool UpgradeScene::init()
{
    if (!initStudio(Layout, nullptr)) return false;
    onTap("help_btn", [this] { showHelpTipsLayer(TextHelper::translateEntryById("7128031"), HelpZ); });
    wireBench();
    initCategoryMenu();
    return true;
}

// --- the pieces ---

void UpgradeScene::initCategoryMenu()
{
    StoreCategoryMenu::Kinds kinds = StoreCategoryMenu::allKinds();
    // The event tab goes to the front, so it is also the first candidate when the scene picks a
    // tab to open.
    kinds.insert(kinds.begin(), UpgradeModel::EventTab);
    strip_ = engine::create<StoreCategoryMenu>(this, kinds, [this](SideDressType tab) { initStudioMenu(tab, 0); });
    strip_->onGrayTap = [this] { tell("500549"); };
    for (StoreMenuCategory* tab : strip_->categories())
        tab->setGray(UpgradeModel::getItemBySideType(tab->kind()).empty());

    // Opens the first tab that has pieces. If all are grey, itemId_ is still 0 and the redraw just
    // hides the bench.
    const auto first = std::ranges::find(strip_->categories(), false, &StoreMenuCategory::isGray);
    if (first == strip_->categories().end()) return refershUpgradeItem();
    strip_->showCategory((*first)->kind());
    initStudioMenu((*first)->kind(), 0);
}

void UpgradeScene::initStudioMenu(SideDressType tab, int itemId)
{
    grid()->setGoods(UpgradeModel::getItemBySideType(tab));
    // An itemId of 0 asks for the first piece of the tab. A piece that the grid doesn't hold isn't
    // selected, and the bench keeps the former one.
    if (itemId == 0 && !grid()->goods().empty()) itemId = grid()->goods().front();
    if (grid()->has(itemId)) select(itemId);
    grid()->scrollToItem(itemId);
}

void UpgradeScene::selectUpgradeItem(int itemId)
{
    // The id comes from an enter command, which holds 0 if it was stored with nothing selected, so
    // it is looked up with find before its tab is asked for.
    if (!UpdateTemplate::find(itemId)) return;
    const SideDressType tab = UpgradeModel::getTab(itemId);
    // If the strip can't show the tab, the grid and the selection stay as they are.
    if (strip_->showCategory(tab)) initStudioMenu(tab, itemId);
}

void UpgradeScene::select(int itemId)
{
    itemId_ = itemId;
    grid()->setSelectItem(itemId);
    refershUpgradeItem();
}

void UpgradeScene::markItem(GoodsItem& cell)
{
    const DressItem& piece = *ItemDataManager::getInstance()->getDressById(cell.itemId());
    cell.setLockStatus(piece.count == 0);
    cell.showMark("item_owned", piece.isActivated);
    cell.showMark("item_ready", UpgradeModel::canUpgrade(piece.id));
}

void UpgradeScene::onItemClick(GoodsItem& cell, bool isOnGetButton)
{
    // Selecting comes first, because showWays reads itemId_ and has to get the piece of this cell.
    select(cell.itemId());
    if (isOnGetButton) showWays(this, itemId_);
}

void UpgradeScene::refreshCounts()
{
    // refershUpgradeItem sets the count back to 1, so the chosen number is kept here and restored
    // below, cut to what is still possible: 5 chosen with a limit of 3 becomes 3.
    const int chosen = count_;
    grid()->refreshItems();
    refershUpgradeItem();
    // Without a selection there is no upgrade whose costs setCount could look up.
    if (itemId_ != 0) setCount(std::min(chosen, mostUpgrades()));
}

// --- the workbench ---

// It is hidden while nothing is selected, and takes no taps then. Grey buttons take them, and say why they can't.
void UpgradeScene::wireBench()
{
    const auto wire = [this](const char* name, std::function<void()> action) {
        onTap(name, std::move(action))->noClickMoveEffect();
    };
    wire("number_reduce", [this] {
        if (count_ > 1)
            setCount(count_ - 1);
        else
            tell("500546");
    });
    wire("number_plus", [this] {
        if (count_ < mostUpgrades())
            setCount(count_ + 1);
        else
            tell("500547");
    });
    wire("number_max", [this] {
        if (count_ != mostUpgrades())
            setCount(mostUpgrades());
        else
            tell("500548");
    });
    wire("level_button", [this] { onUpgradeClick(); });
    wire("item_detail", [this] { UpgradeChainView::showView(itemId_, this); });
    // These numbers are positions in the result of costsOf: 0 is the piece itself, 1 and 2 are the
    // materials.
    wire("item001_get", [this] { onCostClick(0); });
    wire("item002_get", [this] { onCostClick(1); });
    wire("item003_get", [this] { onCostClick(2); });
}

void UpgradeScene::refershUpgradeItem()
{
    need<Node>("upgrade_layer")->setVisible(itemId_ != 0);
    if (itemId_ == 0) return;
    const int resultId = UpgradeModel::getNextChainId(itemId_);
    for (const auto& [name, id] : {std::pair{"outcome_layer_left", itemId_}, {"outcome_layer_right", resultId}}) {
        showOutcome(need<Node>(name), id, "dressUpgrade_name_label");
        LayoutPart(need<Node>(name)).show("unavailable", owned(id) == 0);
    }
    need<Node>("status_change1")
        ->setVisible(ItemConfigHelper::getItemStar(itemId_) < ItemConfigHelper::getItemStar(resultId));
    write("owned_label", TextHelper::getItemCountText(owned(resultId)));

    const std::vector<ItemCount> costs = costsOf(itemId_);
    for (std::size_t row = 0; row < costs.size(); ++row)
        initItemIcon(need<QzSprite>("item00" + std::to_string(row + 1) + "_image"), costs[row].itemId);
    auto *first = need<QzLayer>("count_label_layer002"), *second = need<QzLayer>("count_label_layer003");
    second->setVisible(costs.size() > 2);
    // A single material is moved midway between the two places: saved x positions of 100 and 300
    // put it at 200. Working from the saved positions keeps the layer from drifting when this runs
    // again.
    first->setPosition(second->isVisible() ? first->getSavedPosition()
                                           : (first->getSavedPosition() + second->getSavedPosition()) * 0.5f);
    setCount(1);
}

// One can always be asked for; the button then says what is short.
int UpgradeScene::mostUpgrades() const
{
    // With enough for 7 and room for 3 the limit is 3; with enough for none it is 1, not 0.
    return std::max(1, std::min(UpgradeModel::getAffordableCount(itemId_), UpgradeModel::getRoom(itemId_)));
}

// Takes the count as it is, so callers must keep it between 1 and mostUpgrades(). The costs are
// rewritten here too, because they grow with the count.
void UpgradeScene::setCount(int count)
{
    count_ = count;
    write("number_label", std::to_string(count));
    need<QzSprite>("number_reduce")->setGrayEnabled(count <= 1);
    need<QzSprite>("number_plus")->setGrayEnabled(count >= mostUpgrades());
    for (int row = 1; const auto& [item, each] : costsOf(itemId_)) {
        auto* label = need<QzLayer>("count_count00" + std::to_string(row));
        // The comparison uses the row before it is raised, so the first cost gets the style of the
        // piece and later ones that of materials. The rows start at 1 to match the layer names.
        const NeedStyles styles = row++ == 1 ? PieceStyles : MaterialStyles;
        // Money shows just the total, such as 600 for 3 upgrades at 200 each; for other items
        // showNeed also gets the number owned.
        if (isMoney(item))
            showAmount(label, std::to_string(count * each), owned(item) >= count * each, styles);
        else
            showNeed(label, owned(item), count * each, styles);
    }
}

void UpgradeScene::onCostClick(std::size_t row)
{
    const std::vector<ItemCount> costs = costsOf(itemId_);
    // An upgrade with one material has two costs, so row 2 ends here.
    if (row >= costs.size()) return;
    if (costs[row].itemId == ItemId::Gold) return onBuyGoldButtonClick();
    if (costs[row].itemId == ItemId::Diamonds) return onBuyDiamondButtonClick();
    showWays(this, costs[row].itemId);
}

void UpgradeScene::onUpgradeClick()
{
    // count_ is 1 even when nothing can be paid or there is no room, so both limits are checked
    // again here. When both are exceeded, the full wardrobe is what gets told.
    if (count_ > UpgradeModel::getRoom(itemId_)) return tell(texts::WardrobeIsFull);
    if (count_ > UpgradeModel::getAffordableCount(itemId_)) return tell("1420");
    UpgradeModel::sendDressUpgrade(itemId_, count_);
}

// --- coming and going ---

void UpgradeScene::onEnter()
{
    StudioScene::onEnter();
    listen("EVENT_DRESSUPGRADE", [this](Event&) {
        // Reset before refreshCounts, which would otherwise carry the old number over to the next
        // upgrade.
        count_ = 1;
        refreshCounts();
    });
}

void UpgradeScene::executeEnterCommand()
{
    PBase::executeEnterCommand();
    // Replaces the tab and piece that init picked, if the command names a piece with an upgrade.
    if (const auto* command = commandAs<UpgradeCommand>(enterCommand())) selectUpgradeItem(command->itemId);
}

void UpgradeScene::updateEnterCommand(int)
{
    // Stores the selected piece in the form that executeEnterCommand reads.
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), UpgradeCommand::create(itemId_));
}
