/*
 * Draws a goal outfit for the player and follows its pieces until all are made. The goal itself is
 * kept by DesignGuide; the scene holds the selected piece, the figure and the list entries. init
 * and drawGoal call showOutfitLayer, which falls back to the draw page without a goal and
 * otherwise builds the goal page in full. After that refresh rewrites marks, progress and
 * materials in place, on a tap or when owned items change. Giving up and finishing both end in
 * dropGoal.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/OutfitModel.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/studios/DesignGuide.h"
#include "Classes/game/util/studios/DesignStudioConfigHelper.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJsonPreload.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

using namespace studios;

namespace {

constexpr char Layout[] = "game/json/UI/System/designguide/designguide_01.json";
constexpr int FinishedPopup = 1045, MaterialRows = 4;

// The draw, give-up, studio and material buttons ask with the same key, so they share one limit on
// taps instead of having one each.
bool takesTap() { return QzUtils::canClick("RANDOW_BTN", 500); }

// Gives the player an outfit to work towards. One page draws it; the other shows its pieces, and what they take.
class DesignGuideScene : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::DesignGuideScene; }

    // Fails when the base or the layout can't be set up. selectedId is stored before
    // showOutfitLayer runs, because listPieces looks it up among the goal's pieces.
    bool init(int selectedId)
    {
        if (!PBase::init()) return false;
        initSceneJson(Layout);
        if (!sceneJson()) return false;
        selectedId_ = selectedId;
        moveWithEdge(need<Node>("back_button"), {-1, 1}, *this);
        for (const char* name : {"title_layer", "activity_progressbar_layer"})
            moveWithEdge(need<Node>(name), {0, 1}, *this);
        moveWithEdge(need<Node>("activity_content_below_layer"), {0, -1}, *this);
        showLayoutTexts();

        onButton("back_button", [this] { onBackButtonClick(); });
        onButton("random_btn", [this] { drawGoal(); });
        onButton("reset_btn", [this] { giveUp(); });
        onButton("design_btn", [this] { openStudio(); });
        showOutfitLayer();
        return true;
    }

    // Listening starts after init has filled the page, so refresh finds an entry for each piece of
    // the goal.
    void onEnter() override
    {
        PBase::onEnter();
        for (const char* event : OwnedChangedEvents) listen(event, [this](Event&) { refresh(); });
    }

    // Keeps the selected piece in the scene's entry; a scene created from that command gets it
    // back and listPieces selects it again.
    void updateEnterCommand(int) override
    {
        SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), DesignGuideCommand::create(selectedId_));
    }

private:
    void showPage(bool hasGoal)
    {
        need<Node>("designguide_01_layer")->setVisible(!hasGoal);
        need<Node>("designguide_02_layer")->setVisible(hasGoal);
    }

    // --- without a goal ---

    void showRandomLayer()
    {
        showPage(false);
        // Without a candidate the button is hidden and text 3027 takes the place of 3026, so the
        // page stays usable as a plain message.
        const bool canDraw = DesignGuide::hasCandidate();
        need<Node>("random_btn")->setVisible(canDraw);
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("dialogue_label"),
                                          TextHelper::translateEntryById(canDraw ? "3026" : "3027"))
            ->setHAlign(HAlign::Center);
    }

    void drawGoal()
    {
        if (!takesTap()) return;
        BrightmereHelper::trackSingleEvent("designGuide", {"2"});
        const int outfitId = DesignGuide::randomOutfitId(QzUtils::randomInt);
        // An id of 0 or less means that nothing was drawn: the page stays as it is and no goal is
        // stored.
        if (outfitId <= 0) return;
        // Must come before showOutfitLayer, which reads the goal back through getGoal.
        DesignGuide::setGoal(outfitId);
        // Forgets the piece selected in an earlier goal, so that listPieces starts with the first
        // entry of the new one.
        selectedId_ = 0;
        showOutfitLayer();
    }

    // Shared by giving up and by the finished popup. The figure and the entries stay on the hidden
    // page until the next showOutfitLayer replaces them.
    void dropGoal()
    {
        DesignGuide::setGoal(0);
        showRandomLayer();
    }

    // --- with one ---

    void showOutfitLayer()
    {
        const OutfitBase* outfit = DesignGuide::getGoal();
        if (!outfit) return showRandomLayer();
        showPage(true);
        write("event_title_label", outfit->name);
        showModel(*outfit);
        listPieces(*outfit);
        // Has to follow listPieces, which fills entries_ and settles selectedId_: refreshDress
        // uses at(), which throws for a piece without an entry.
        refresh();
        // Checked whenever the page is built, so a goal completed in another scene is noticed on
        // opening this one. With 5 parts the popup comes once getPlane gives 5.
        if (outfit->getPlane() >= std::ssize(outfit->parts)) congratulate(*outfit);
    }

    void congratulate(const OutfitBase& outfit)
    {
        BrightmereHelper::trackSingleEvent("designGuide", {"4", outfit.id});
        PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(FinishedPopup, this, [this](TipDialog* dialog) {
            dialog->closeAndPlayCloseEffect();
            dropGoal();
        });
        // Without a popup the goal stays set, since dropGoal runs from the popup's callback.
        if (!popup) return;
        // Hidden so that the popup can't be closed by this button with the goal still set.
        popup->need<Node>("title_close")->setVisible(false);
        popup->show(this);
    }

    void showModel(const OutfitBase& outfit)
    {
        if (model_) model_->removeFromParent();
        // Assigned even when creation gives null, so model_ doesn't go on pointing to the figure
        // just removed.
        model_ = OutfitModel::create(1, &outfit, true);
        if (!model_) return;
        // event_model serves as a placeholder: the figure becomes its sibling and takes over its
        // scale, corner and z order. The anchor of 0, 0 makes the position mean the corner of the
        // box rather than its middle.
        Node* place = need<Node>("event_model");
        model_->useAnchor(0, 0);
        model_->setScale(place->scale());
        model_->setPosition(place->boundingBox().origin());
        place->parent()->addChild(model_, place->zOrder());
    }

    // Those that are still to be made come first.
    void listPieces(const OutfitBase& outfit)
    {
        // A copy, because the sorting must not change the order in the shared outfit.
        std::vector<DressItem*> pieces = outfit.parts;
        // false sorts before true and the id settles ties: with 12 activated and 30 and 20 not,
        // the order is 20, 30, 12.
        std::ranges::sort(pieces, {}, [](const DressItem* piece) { return std::pair(piece->isActivated, piece->id); });
        auto selected = std::ranges::find(pieces, selectedId_, &DressItem::id);
        // An id that isn't in this goal, 0 included, falls back to the first piece. With no pieces
        // begin() equals end(), and the next line gives 0 without dereferencing it.
        if (selected == pieces.end()) selected = pieces.begin();
        selectedId_ = pieces.empty() ? 0 : (*selected)->id;

        auto *pattern = need<QzLayer>("exhibit_content_layer"), *area = need<QzLayer>("daylist_rect");
        // The pointers belong to the old list, which removeAllChildren takes off below, so they
        // are dropped before new ones go in.
        entries_.clear();
        ObjectList<QzScrollItem> items;
        for (const DressItem* piece : pieces) {
            QzLayer* entry = entries_[piece->id] = copyOf(pattern);
            entry->setName("piece_" + std::to_string(piece->id));
            initItemIcon(LayoutPart(entry).sprite("exhibit_content_icon"), piece);
            LayoutPart(entry).write("exhibit_text_label", shortName(piece->id));
            items.push_back(QzScrollItem::create(entry, pattern->contentSize().width, pattern->contentSize().height));
        }
        QzScrollLayer* list = QzScrollLayer::create(true);
        // The list's own clicks are off because each entry gets its tap handlers further down.
        list->initWithItems(items, {{}, area->contentSize()}, {.clickable = false});
        area->removeAllChildren();
        area->addChild(list);
        // Lists begin at their start when they come on stage.
        list->runActionDelay(0.01f, [list, place = static_cast<int>(selected - pieces.begin())] {
            // Scrolls to the entry before the selected one: for place 3 it asks for the position
            // of entry 2, which leaves a neighbour in view.
            list->setX(list->getItemScrollPosition(place - 1));
            list->updateScrollPosition(0, 0);
        });

        for (const auto& [pieceId, entry] : entries_) {
            // The handlers run long after the loop, so they hold a copy of the id.
            onCellTap(entry, [this, id = pieceId] {
                selectedId_ = id;
                refresh();
            });
            onCellTap(LayoutPart(entry).sprite("exhibit_content_add_icon"),
                      [this, id = pieceId] { showWays(this, id); });
        }
    }

    // Works on the existing entries, so the order and scroll position stay even when a piece has
    // just been made. Events also arrive while no goal is set, and then there is nothing to
    // update.
    void refresh()
    {
        const OutfitBase* outfit = DesignGuide::getGoal();
        if (!outfit) return;
        for (const DressItem* piece : outfit->parts) refreshDress(*piece);
        write("recond_schedule_label", outOf(outfit->getPlane(), outfit->parts.size()));
        const float percentage = outfit->getOutfitProgress();
        barOf(need<QzSprite>("progressbar02_bg"))->setPercentage(percentage);
        // The cast cuts the fraction off: 99.9 reads 99%, while the bar gets the exact value.
        write("progressbar_text_label", std::to_string(static_cast<int>(percentage)) + "%");
        refreshMaterial();
    }

    void refreshDress(const DressItem& piece)
    {
        const LayoutPart marks(entries_.at(piece.id));
        marks.show("exhibit_content_selected_bg", piece.id == selectedId_);
        marks.show("exhibit_content_finished_bg", piece.isActivated);
        marks.show("exhibit_content_add_icon", !piece.isActivated);
        // The dot needs both conditions: a piece that is already activated shows none, even if its
        // recipe could be made again.
        marks.show("exhibit_content_dot", !piece.isActivated && DesignGuide::canBeDesigned(piece));
    }

    void refreshMaterial()
    {
        // 0 means that no recipe makes this piece. The material list is then empty, which hides
        // all rows below.
        const int recipeId = DesignStudioConfigHelper::getRecipeIdByOutcome(selectedId_);
        need<Node>("design_btn")->setVisible(recipeId != 0);
        need<Node>("no_recipe_layer")->setVisible(recipeId == 0);
        const auto materials =
            recipeId != 0 ? DesignStudioConfigHelper::getRecipeDetail(recipeId) : std::vector<ItemCount>();
        // The rows are named times01_layer to times04_layer. With 2 materials, i = 0 and 1 are
        // filled and i = 2 and 3 are hidden; the second size check keeps materials[i] in range.
        for (std::size_t i = 0; i < MaterialRows; ++i) {
            Node* row = need<Node>("times0" + std::to_string(i + 1) + "_layer");
            row->setVisible(i < materials.size());
            if (i < materials.size()) initMaterialLayer(row, materials[i]);
        }
    }

    void initMaterialLayer(Node* row, ItemCount needed)
    {
        initItemIcon(LayoutPart(row).sprite("activity_item_icon"), needed.itemId);
        LayoutPart(row).write("activity_times_label", shortName(needed.itemId));
        showNeed(LayoutPart(row).find<QzLayer>("activity_number_label"), owned(needed.itemId), needed.count,
                 recipeStyles());
        // needed is copied into the handler, which outlives this call, while selectedId_ is read
        // at the time of the tap.
        onCellTap(LayoutPart(row).sprite("activity_add_icon"), [this, needed] {
            if (takesTap()) showMaterialWays(this, selectedId_, needed);
        });
    }

    void giveUp()
    {
        if (!takesTap()) return;
        BrightmereHelper::trackSingleEvent("designGuide", {"3"});
        dropGoal();
    }

    void openStudio()
    {
        // The studio's command takes a recipe id, whereas selectedId_ is the id of a piece, hence
        // the lookup.
        const int recipeId = DesignStudioConfigHelper::getRecipeIdByOutcome(selectedId_);
        if (takesTap() && recipeId != 0)
            openScene(GameNumber::DesignStudio, DesignStudioCommand::create(recipeId), true);
    }

    // Id of a piece in the goal, or 0 for none. A value from a command counts as unchecked until
    // listPieces has run.
    int selectedId_ = 0;
    OutfitModel* model_ = nullptr; // children
    std::map<int, QzLayer*> entries_;
};

} // namespace

PBase* createDesignGuideScene(SceneEnterCommand* command)
{
    // No command, or one of another type, gives 0, for which listPieces selects the first piece.
    const auto* selection = commandAs<DesignGuideCommand>(command);
    return engine::create<DesignGuideScene>(selection ? selection->itemId : 0);
}

void preloadDesignGuideScene(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }
