/*
 * Shows the sketches of an event as a grid of the pieces they make. One pop-up lets the player
 * select a sketch, see which materials she lacks, and go to the studio; the other merely presents
 * sketches she has just received. In the first, the selected recipe drives everything: taps and
 * changes in what she owns both end in refresh(), which redraws the marks and the materials. The
 * selection is also handed to the scene before she leaves, so that she can return to it.
 */
#include "events/draws/LimitClothingNewPopView.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "events/draws/DesignEvent.h"
#include "events/draws/DrawPieces.h"
#include "framework/bridge/QzUtils.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

namespace {

// Used for the grid and for finding a sketch's row when scrolling, so the two can't disagree.
constexpr int Columns = 4;
// As many as the layout has nodes for, "material_layer001" to "material_layer004".
constexpr std::size_t MaterialSlots = 4;

// A cell for the piece of each recipe.
Cells putSketches(Screen& dialog, const std::vector<int>& recipes)
{
    const Cells made = putCells({.area = dialog.need<Node>("item_list_rect"),
                                 .pattern = dialog.need<QzLayer>("item_layer"),
                                 .columns = Columns},
                                recipes.size());
    for (std::size_t i = 0; i < recipes.size(); ++i) {
        const LayoutPart cell(made.cells[i]);
        // The cells show the piece and not the recipe: recipe 5010203 gives piece 10203.
        const int piece = pieceOf(recipes[i]);
        PBase::initItemIcon(cell.sprite("item_icon"), piece);
        cell.write("item_name_label", studios::shortName(piece));
        ItemMarks::showStars(cell.sprite("item_star"), ItemConfigHelper::getItemStar(piece));
        ItemMarks::showEventBadge(cell.sprite("item_event"), ItemDataManager::getInstance()->getItemById(piece));
    }
    return made;
}

class SketchPopup : public TipDialog {
public:
    bool init(int activityId, PBase* scene, int recipeId)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_37_freesketch/event_37_design_popup.json", scene))
            return false;
        activityId_ = activityId;
        // Must be set before the list is built, which picks a sketch itself if this is 0 and
        // scrolls to the one selected.
        selected_ = recipeId;
        setDialogTouchRect("popup_bg");
        showLayoutTexts();
        putButton(40156, [this] { goToStudio(); });
        initItemScroll();
        refresh();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        // Materials that come or go change the counts and the red dots, so the pop-up follows
        // whatever changes her possessions.
        for (const char* event : OwnedChangedEvents) listen(event, [this](Event&) { refresh(); });
    }

private:
    bool isMade(int recipeId) const { return design_event::isMade(activityId_, recipeId); }

    void initItemScroll()
    {
        std::vector<int> recipes = design_event::sketchesOf(activityId_);
        // Sketches still to be made move to the front, and both groups keep their order: with A
        // made and B and C not, the list is B, C, A.
        std::ranges::stable_partition(recipes, [this](int recipe) { return !isMade(recipe); });
        // After the partition the first sketch is a made one only if all are. Then nothing is
        // selected, and showMaterialsLayer() shows the finished text. A sketch that the caller
        // asked for stays selected even if it is made.
        if (selected_ == 0 && !recipes.empty() && !isMade(recipes.front())) selected_ = recipes.front();

        const Cells made = putSketches(*this, recipes);
        for (int i = 0; i < std::ssize(recipes); ++i) {
            const int recipe = recipes[i];
            cells_.emplace(recipe, made.cells[i]);
            onCellTap(made.cells[i], [this, recipe] { onItemClicked(recipe); });
            // The first row is in view anyway. The tenth sketch has i = 9 and so lies in row 2,
            // counted from 0.
            if (recipe == selected_ && i >= Columns) scrollTo(made.list, i / Columns);
        }
    }

    // When the list has come on stage and taken its first place.
    static void scrollTo(QzScrollLayer* list, int row)
    {
        // Aims one row higher than the sketch's own, so for row 2 at the position of 1. The caller
        // comes here only from row 1 on, so the index never falls below 0.
        list->runAction(act::sequence(
            {act::delay(0.01f), act::call([list, row] { list->setY(list->getItemScrollPosition(row - 1)); })}));
    }

    // --- refreshing ---

    void refresh()
    {
        for (const auto& [recipe, cell] : cells_) {
            const bool canBeMade =
                DesignStudioConfigHelper::isRecipeExecutable(recipe) == DesignStudioConfigHelper::Executable;
            cell.show("item_choose_bg", recipe == selected_);
            cell.show("item_owned_icon", isMade(recipe));
            // The dot marks a sketch that could be made right now and hasn't been.
            cell.show("item_design_reddot", canBeMade && !isMade(recipe));
        }
        showMaterialsLayer();
    }

    // Shows either the finished text or the materials, never both, depending on whether a sketch
    // is selected.
    void showMaterialsLayer()
    {
        writeOwnText("finished_label")->setVisible(selected_ == 0);
        need<Node>("materials_layer")->setVisible(selected_ != 0);
        const std::vector<ItemCount> materials = DesignStudioConfigHelper::getRecipeDetail(selected_);
        // Slots are numbered from 001. Those without a material are hidden, since an earlier
        // sketch may have filled them: with three materials, slot 004 disappears.
        for (std::size_t slot = 0; slot < MaterialSlots; ++slot) {
            const std::string number = "00" + std::to_string(slot + 1);
            need<Node>("material_layer" + number)->setVisible(slot < materials.size());
            if (slot < materials.size()) initMaterialLayer(number, materials[slot]);
        }
    }

    void initMaterialLayer(const std::string& number, ItemCount needed)
    {
        // The function needs its global name here, because the variable being declared already
        // hides it.
        const int owned = ::owned(needed.itemId);
        PBase::initItemIcon(need<QzSprite>("material_image" + number), needed.itemId);
        write("material_name" + number, studios::shortName(needed.itemId));
        studios::showNeed(need<QzLayer>("material_count" + number), owned, needed.count, studios::recipeStyles());
        need<Node>("material_ok" + number)->setVisible(owned >= needed.count);
        // Set again at each refresh, because the slot may now stand for another material or count.
        onTap("material_frame" + number, [this, needed] { showWays(needed); })->noClickMoveEffect();
    }

    // --- taps. Whoever leaves the scene finds this sketch again ---

    void onItemClicked(int recipeId)
    {
        playButtonEffect();
        selected_ = recipeId;
        refresh();
    }

    void showWays(ItemCount needed)
    {
        if (!QzUtils::canClick("DesignMaterialAdd", 1000)) return;
        // Runs only when she picks a way to get the item, so it works on copies of scene, recipe
        // and need instead of reading the pop-up. It makes the scene return to this sketch and
        // notes the recipe, the item and the count that she is collecting for.
        const auto onChosen = [scene = ownerScene, recipe = selected_, needed](ItemBase* item, ItemBaseAccess) {
            scene->updateEnterCommand(recipe);
            GameManager::getInstance()->materialCollectTips = {recipe, item->id, needed.count};
        };
        ownerScene->showItemAccess(needed.itemId, PBase::ItemZ, PBase::PopsInCalmly, {}, onChosen);
    }

    void goToStudio()
    {
        playButtonEffect();
        // With all sketches made there is nothing to take to the studio, and the button only makes
        // its sound.
        if (selected_ == 0) return;
        // Must precede the change of scene, so that the way back leads to this sketch.
        ownerScene->updateEnterCommand(selected_);
        BrightmereHelper::trackSingleEvent("limitedDesign", {activityId_, 3});
        ownerScene->openScene(GameNumber::DesignStudio, DesignStudioCommand::create(selected_), true);
    }

    int activityId_ = 0;
    // 0 while none is selected, which happens when the list is empty or all sketches are made.
    int selected_ = 0;                // a recipe
    std::map<int, LayoutPart> cells_; // by recipe
};

// Only presents the sketches: its cells have no tap handlers, and it listens for no events.
class NewSketchesPopup : public TipDialog {
public:
    bool init(const std::vector<int>& recipes, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_37_freesketch/event_37_freesketch_claim_popup.json",
                             scene))
            return false;
        setDialogTouchRect("popup_bg");
        writeOwnText("title_text_label");
        auto* text = need<QzLayer>("claim_txt_label");
        // The text is set through the wrapping helper, as it may need more than one line.
        UILabelHelper::reloadWrappedLabel(text, TextHelper::translateEntryById(text->getUserString()));
        putSketches(*this, recipes);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

// A recipe of 0 leaves the choice to the pop-up, which takes the first sketch not yet made.
void LimitClothingNewPopView::showView(const ActivityTemplate& event, PBase* scene, int recipeId)
{
    if (auto* dialog = engine::create<SketchPopup>(event.id(), scene, recipeId)) dialog->show(scene);
}

void LimitClothingNewClaimPopView::showView(const std::vector<ItemCount>& recipes, PBase* scene)
{
    std::vector<int> ids;
    // The counts are dropped: an entry gets one cell, however many of the recipe it brings.
    for (const ItemCount& recipe : recipes) ids.push_back(recipe.itemId);
    if (auto* dialog = engine::create<NewSketchesPopup>(ids, scene)) dialog->show(scene);
}
