/*
 * Shows the paid awards of an event as recipes and lets the state of each decide what a tap does.
 * A recipe for sale leads to a question and then to the request for the award, a bought one to a
 * question and then to the design studio, and a made one to nothing. The state is asked of
 * design_event both when a cell is filled and again when it is tapped, so a tap goes by the state
 * of that moment and not by what the cell shows.
 */
#include "events/draws/LimitClothingPopView.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/draws/DesignEvent.h"
#include "events/draws/DrawPieces.h"

namespace {

using design_event::RecipeState;

class RecipeShop : public EventGoodsDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!EventGoodsDialog::init("game/json/UI/System/event/event_23_shop_popup.json", "sketch_shop_bg", event,
                                    scene))
            return false;
        writeOwnText("tips_label");
        onTap("material_gettips_btn", [this] {
            ownerScene->showHelpTipsLayer(TextHelper::translateEntryById("2576"), 10000);
        })->noClickMoveEffect();
        // Awards for which isPaid is false are left out of the grid. The names tell the base
        // dialog which parts of a cell it looks after, and fill does the rest.
        initItemScroll(
            {.grid = {.columns = 4},
             .names = {.tokenCount = "cost_material_num_label",
                       .tokenIcon = "cost_material_icon",
                       .claimed = "item_owned_icon",
                       .available = "item_exchange_tips_icon"},
             .isListed = &ActivityAwardInfo::isPaid,
             .fill = [this](QzLayer* cell, const ActivityAwardInfo& recipe) { fill(LayoutPart(cell), recipe); }});
        return true;
    }

private:
    void refreshToken() override
    {
        showBalance(*this, activityTemplate->TokenType, "mateiral_icon", "material_num_label");
    }

    // Each part is switched on or off outright, so filling a cell again after a change of state
    // leaves nothing of the former one.
    void fill(const LayoutPart& cell, const ActivityAwardInfo& recipe) const
    {
        const RecipeState state = design_event::stateOf(activityTemplate->id(), recipe);
        // The icon is that of the piece belonging to the recipe, while the questions below name
        // the recipe item itself.
        PBase::initItemIcon(cell.sprite("item_icon"), pieceOf(recipe.itemId));
        cell.show("cost_layer", state == RecipeState::ForSale);
        cell.show("goto_design_btn", state == RecipeState::Bought);
        cell.show("item_mask", state == RecipeState::Made);
        cell.show("design_completed_icon", state == RecipeState::Made);
        cell.writeOwnText("goto_design_label");
        cell.writeOwnText("design_completed_label");
    }

    void onReceiveItemClicked(int rewardId) override
    {
        // The award is looked up afresh by its id, and an id that isn't found ends the tap.
        const std::optional<ActivityAwardInfo> recipe = ActivityHelper::getReward(*activityTemplate, rewardId);
        if (!recipe) return;
        const RecipeState state = design_event::stateOf(activityTemplate->id(), *recipe);
        // A made recipe returns before the sound, so the tap has no effect at all.
        if (state == RecipeState::Made) return;
        playButtonEffect();
        if (state == RecipeState::ForSale)
            offerPurchase(*recipe);
        else
            offerStudio(recipe->itemId);
    }

    void offerPurchase(const ActivityAwardInfo& recipe)
    {
        // The tokens are checked before the question is put, so the player isn't asked to confirm
        // a purchase that can't be paid.
        if (!hasTokens(ownerScene, *activityTemplate, recipe.tokenCount)) return;
        // The answer captures the scene, the event and the award's id instead of this dialog, so
        // it doesn't need the shop to be there still. The event is held by pointer and has to
        // outlive the popup.
        ask(1141,
            {{"<money_count>", std::to_string(recipe.tokenCount)},
             {"<money_name>", ActivityHelper::getTokenName(*activityTemplate)},
             {"<item_name>", ItemConfigHelper::getItemName(recipe.itemId)},
             {"<item_count>", "1"}},
            [scene = ownerScene, event = activityTemplate, id = recipe.rewardIndex](TipDialog* popup) {
                design_event::sendGetActivityAward(scene, *event, id);
                popup->closeDialog();
            });
    }

    void offerStudio(int recipeId)
    {
        ask(1142, {{"<cloth>", ItemConfigHelper::getItemName(recipeId)}}, [scene = ownerScene, recipeId](TipDialog*) {
            scene->openScene(GameNumber::DesignStudio, DesignStudioCommand::create(recipeId));
        });
    }

    void ask(int popupId, const TextHelper::Words& words, CommonGameDialog::Answer onYes)
    {
        // Without a popup nothing is asked, and the answer is not run in its place.
        PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(popupId, ownerScene, {}, std::move(onYes));
        if (!popup) return;
        popup->fillIn(words);
        popup->show(ownerScene);
    }
};

} // namespace

void LimitClothingPopView::showView(const ActivityTemplate& event, PBase* scene)
{
    // The dialog may be null, as when its init returns false, and then nothing is shown.
    if (auto* dialog = engine::create<RecipeShop>(event, scene)) dialog->show(scene);
}
