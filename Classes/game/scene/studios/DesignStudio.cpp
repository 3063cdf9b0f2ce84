/*
 * Lets the player pick a recipe from a grid, shows what it makes and takes, and sends the request
 * to make it. The grid holds the selection, and showSelection redraws the details from it, so it
 * has to run after each change. Tabs and the enter command refill the grid through initStudioMenu.
 * The make button passes the checks in onMakeButtonClick before make sends the request, whose
 * answer refreshes the counts, shows the piece and moves a guide on.
 */
#include "Classes/game/scene/studios/DesignStudio.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/studios/GoodsItemPanel.h"
#include "Classes/game/scene/studios/StoreCategoryMenu.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/studios/StudioDeals.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>
#include <tuple>

using namespace studios;

namespace {

constexpr char Layout[] = "game/json/UI/System/studio/fashionStudio.json";
constexpr int MakeButton = 10005, MaterialRows = 4, ShortageZ = 2700;

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }

// isRecipeExecutable returns a code rather than a yes or no; whatever differs from Executable
// counts as not ready.
bool isReady(int recipeId)
{
    return DesignStudioConfigHelper::isRecipeExecutable(recipeId) == DesignStudioConfigHelper::Executable;
}

// Owned ones first; of those what can be made now, and then what makes a piece that she lacks.
std::vector<int> recipesOf(SideDressType kind)
{
    // false sorts before true, so each flag states what moves a recipe down. Of two owned and
    // ready recipes, 7 with a lacking piece gives (0, 0, 0, 7) and 3 with an owned one gives (0,
    // 0, 1, 3), so 7 comes first. The id at the end settles ties.
    std::vector<std::tuple<bool, bool, bool, int>> ranked;
    for (const RecipeItem* recipe : catalogue().getRecipesBySideType(kind, false)) {
        const bool isOwned = recipe->count > 0;
        // The third flag stays false for recipes that aren't owned, so those are ordered by
        // readiness and then by id alone.
        ranked.emplace_back(!isOwned, !isReady(recipe->id), isOwned && recipe->outcomeDress->count > 0, recipe->id);
    }
    std::ranges::sort(ranked);
    std::vector<int> ids;
    for (const auto& [isLocked, isShort, isMade, id] : ranked) ids.push_back(id);
    return ids;
}

} // namespace

PBase* createDesignStudio(SceneEnterCommand*) { return engine::create<DesignStudio>(); }

void preloadDesignStudio(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }

bool DesignStudio::init()
{
    if (!initStudio(Layout, "DesignStudio")) return false;
    strip_ = engine::create<StoreCategoryMenu>(this, StoreCategoryMenu::allKinds(), [this](SideDressType kind) {
        // Runs before initStudioMenu replaces the goods, because the tags to clear are those of
        // the kind being left.
        resetStudioMenuItemNewTag();
        initStudioMenu(kind, 0);
    });
    makeButton_ = putButton(MakeButton, [this] { onMakeButtonClick(); });
    makeButton_->setName("make_button");

    QzBase* paper = onTap("paper", [this] {
        // Reacts just while the selected recipe isn't owned. In a kind without recipes the pointer
        // is null and the tap does nothing.
        if (const RecipeItem* recipe = selectedRecipe(); recipe && recipe->count < 1) showWays(this, recipe->id);
    });
    paper->noClickMoveEffect();
    enlargeButtonTouchRect(paper, 0.8f, 0.8f);

    countReadyRecipes();
    // The tab and the grid are set by separate calls, here and in executeEnterCommand, so both
    // need the same kind.
    strip_->showCategory(SideDressType::Hair);
    initStudioMenu(SideDressType::Hair, 0);
    return true;
}

// --- the recipes ---

void DesignStudio::initStudioMenu(SideDressType kind, int recipeId)
{
    grid()->setGoods(recipesOf(kind));
    // Keeps recipeId if this kind has it and takes the first otherwise: with goods 7, 3, 12 an id
    // of 3 stays and 0 gives 7. The check for an empty grid comes first, as front() needs an
    // element.
    if (!grid()->goods().empty()) grid()->setSelectItem(grid()->has(recipeId) ? recipeId : grid()->goods().front());
    grid()->scrollToItem(getDisplayRecipeId());
    showSelection();
}

void DesignStudio::resetStudioMenuItemNewTag()
{
    for (const int id : grid()->goods())
        if (RecipeItem* recipe = catalogue().getRecipeById(id); recipe->isNewItem) recipe->setIsNewItem(false, true);
}

void DesignStudio::markItem(GoodsItem& cell)
{
    const RecipeItem& recipe = *catalogue().getRecipeById(cell.itemId());
    // The lock depends on the recipe's count and item_owned on the count of the piece it makes, so
    // a locked cell can still carry the owned mark.
    cell.setLockStatus(recipe.count <= 0);
    cell.showMark("item_owned", recipe.outcomeDress->count > 0);
    cell.showMark("item_ready", isReady(recipe.id));
    // A recipe can be flagged as new before she owns it; the mark waits until then.
    cell.showMark("item_new", recipe.count > 0 && recipe.isNewItem);
}

void DesignStudio::onItemClick(GoodsItem& cell, bool isOnGetButton)
{
    // The get button leaves the selection alone and opens the ways for the tapped cell.
    if (isOnGetButton) return showWays(this, cell.itemId());
    if (cell.itemId() == getDisplayRecipeId()) return;
    cell.bounce();
    playSound("Common:button3");
    // Comes before showSelection, which reads the id back from the grid.
    grid()->setSelectItem(cell.itemId());
    showSelection();
}

// recipesOf isn't called again, so cells keep their places after something is made or gained. The
// new ranking shows when a kind is next opened.
void DesignStudio::refreshCounts()
{
    grid()->refreshItems();
    countReadyRecipes();
    showSelection();
}

void DesignStudio::countReadyRecipes()
{
    // All tabs are counted again, not just the open one, since making one piece can use up
    // materials that recipes of other kinds need.
    for (StoreMenuCategory* tab : strip_->categories())
        tab->initCategoryCount(static_cast<int>(catalogue().getRecipeExecutableItems(tab->kind()).size()));
}

// --- the selected recipe ---

int DesignStudio::getDisplayRecipeId() const { return grid()->selectedId(); }

// Null when the grid has no recipe selected; callers test for it before they use the result.
const RecipeItem* DesignStudio::selectedRecipe() const { return catalogue().getRecipeById(getDisplayRecipeId()); }

void DesignStudio::showSelection()
{
    const RecipeItem* recipe = selectedRecipe();
    need<Node>("outcome_layer")->setVisible(recipe != nullptr);
    need<Node>("material_layer")->setVisible(recipe != nullptr);
    need<Node>("no_recipe_layer")->setVisible(recipe == nullptr);
    // Grey just when there is no recipe. One that can't be made yet leaves the button normal,
    // because the click then tells what is short.
    makeButton_->setGrayEnabled(recipe == nullptr);
    if (!recipe) return;
    initOutcomeLayer(*recipe);
    initRecipeLayer(*recipe);
}

void DesignStudio::initOutcomeLayer(const RecipeItem& recipe)
{
    const DressItem& piece = *recipe.outcomeDress;
    showOutcome(need<Node>("outcome_layer"), piece.id, "name_label");
    write("count_label", TextHelper::getItemCountText(piece.count));
    // Goes by the recipe's count, while count_label above shows how many of the finished piece she
    // has.
    need<Node>("unavailable")->setVisible(recipe.count < 1);

    const auto [first, second] = piece.getMainPara();
    need<QzSprite>("tips_maintag1")->loadSpriteTexture(getParaIconFileByParaType(first));
    need<QzSprite>("tips_maintag2")->loadSpriteTexture(getParaIconFileByParaType(second));

    using enum DressItem::DressTagAttrType;
    const std::vector<std::string> tags = piece.getDressTagAttrVec({Styles, Materials});
    // There is room for two tags: with one, the first place is filled and the second hidden, and
    // tags[i] isn't read beyond the end.
    for (std::size_t i = 0; i < 2; ++i) {
        const std::string number = std::to_string(i + 1);
        need<Node>("tips_specialtag" + number)->setVisible(i < tags.size());
        if (i < tags.size()) write("tag" + number + "_label", TextHelper::translateEntryByParamName(tags[i]));
    }
}

void DesignStudio::initRecipeLayer(const RecipeItem& recipe)
{
    const std::vector<ItemCount> materials = DesignStudioConfigHelper::getRecipeDetail(recipe.id);
    for (std::size_t row = 0; row < MaterialRows; ++row) {
        // Row 0 gives "001", the ending shared by the layer, image, name, count and frame of that
        // row.
        const std::string number = "00" + std::to_string(row + 1);
        need<Node>("material_layer" + number)->setVisible(row < materials.size());
        if (row >= materials.size()) continue;
        // A copy, since the button handler runs after the vector is gone. The recipe id is instead
        // read from the grid at the tap.
        const ItemCount needed = materials[row];
        initItemIcon(need<QzSprite>("material_image" + number), needed.itemId);
        write("material_name" + number, shortName(needed.itemId));
        showNeed(need<QzLayer>("material_count" + number), owned(needed.itemId), needed.count, recipeStyles());
        onButton("material_frame" + number, [this, needed] {
            if (QzUtils::canClick("DesignMaterialAdd", 1000)) showMaterialWays(this, getDisplayRecipeId(), needed);
        });
    }
    write("recipe_cost_label", TextHelper::translateEntryById("1402") + ": " + std::to_string(recipe.cost));
}

// --- making ---

void DesignStudio::onMakeButtonClick()
{
    const int recipeId = getDisplayRecipeId();
    if (recipeId == 0) return;
    playButtonEffect();
    // Besides the named codes any other value reaches the default branch, where it picks the
    // feedback text for what is short.
    switch (const int obstacle = DesignStudioConfigHelper::isRecipeExecutable(recipeId)) {
    case DesignStudioConfigHelper::Executable:
        break;
    case DesignStudioConfigHelper::NoRecipe:
        return showWays(this, recipeId);
    case DesignStudioConfigHelper::NotEnoughGold:
        // A guide command or a guide layer is enough to get past a lack of gold here, while the
        // making is free when both are present.
        if (guideCommand() || guideLayer()) break;
        CommonGameDialog::showShortage(this, ItemId::Gold, ShortageZ);
        return;
    default:
        return showTextTip(TextHelper::getItemNotEnoughFeedback(obstacle));
    }
    // The room for one finished piece is checked last, just before the request; without it nothing
    // is sent.
    if (hasRoomOrTell(this, {{DesignStudioConfigHelper::getRecipeOutcome(recipeId), 1}}))
        make(guideCommand() && guideLayer());
}

void DesignStudio::make(bool isFree)
{
    const auto onDone = [this](const std::vector<ItemCount>& gained) {
        // An empty result changes nothing: the counts stay, no piece is shown and the guide
        // doesn't move on.
        if (gained.empty()) return;
        // Remembered until the scene is left, when onBackButtonClick hands it to the room below.
        lastMadeItemId_ = gained.front().itemId;
        refreshCounts();
        showNewPiece(lastMadeItemId_);
        triggerGuideLayerNextStep();
    };
    StudioDeals::makeItem(getDisplayRecipeId(), isFree, whileShown(onDone));
}

// --- coming and going ---

void DesignStudio::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<DesignStudioCommand>(enterCommand());
    // Without a recipe in the command the Hair page that init has set up stays.
    if (!command || command->recipeId == 0) return;
    const SideDressType kind = kindOf(DesignStudioConfigHelper::getRecipeOutcome(command->recipeId));
    // The grid is refilled just when the strip has accepted the kind, so the tab and the recipes
    // can't disagree.
    if (strip_->showCategory(kind)) initStudioMenu(kind, command->recipeId);
}

void DesignStudio::updateEnterCommand(int)
{
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(),
                                                       DesignStudioCommand::create(getDisplayRecipeId()));
}

void DesignStudio::onEntered()
{
    StudioScene::onEntered();
    GameManager::getInstance()->materialCollectTips.clear();
}

void DesignStudio::onBackButtonClick()
{
    // Comes before the base class handles leaving. The id is 0 if nothing was made in this visit.
    bringToRoomBelow(lastMadeItemId_);
    StudioScene::onBackButtonClick();
}

// --- guides ---

QzBase* DesignStudio::getDesignCategoryBtn(const std::string& dressType) const
{
    return strip_->getCategory(dressType);
}

QzBase* DesignStudio::getDesignDressBtn(const std::string& recipeId) const
{
    const int id = std::atoi(recipeId.c_str());
    // Scrolls first, so that the guide points at a cell that is in view.
    grid()->scrollToItem(id);
    return grid()->getGoodsItemById(id);
}

QzBase* DesignStudio::getDesignBackBtn() const { return getTopLayer() ? getTopLayer()->getBackBtn() : nullptr; }

QzBase* DesignStudio::getDesignMakeBtn() const { return makeButton_; }
