/*
 * Builds the post editor's screen and answers its buttons. init() loads the layout, hands the
 * model layer to the stage and sets up panel, lists and crop frames. From then on state_ decides
 * which controls are seen, and selected_ is what the tools of the edit panel work on. A tool
 * changes the selected item and refreshes the panel alone; selecting, removing and resetting go
 * through refreshControls(), which brings the lists up to date as well.
 */
#include "Classes/game/lookbook/editor/LookBookEdit.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/lookbook/cards/GreetingCardTempDialog.h"
#include "Classes/game/lookbook/dialogs/LookBookGroupPhotoChangeDialog.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/BuyRoomBgItemLayer.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr int SmallestScale = 20, LargestScale = 150, ScaleStep = 10; // percent
constexpr float TurnStep = 10;
constexpr int LongestCaption = 150;

void zoom(EditItem& item, int by)
{
    // At 145 percent a step up gives 150 and not 155; a step down from there gives 140.
    item.setItemScale(std::clamp(item.getItemScale() + by, SmallestScale, LargestScale));
}
void turn(EditItem& item, float by) { item.node()->setRotation(item.node()->rotation() + by); }

// The buttons of the edit panel. All need a selected item, some more than that.
struct Tool {
    const char* button;
    void (*use)(EditStage&, EditItem&);
    // Null for a tool that has no end, such as turning; it is usable whenever something is
    // selected.
    bool (*isSpent)(const EditStage&, const EditItem&) = nullptr;
};
// Lambdas without captures become plain function pointers, so the table can be constant, and its
// entries outlive the button callbacks that refer to them.
constexpr Tool tools[] = {
    {"btn_minus", [](EditStage&, EditItem& item) { zoom(item, -ScaleStep); },
     [](const EditStage&, const EditItem& item) { return item.getItemScale() <= SmallestScale; }},
    {"btn_add", [](EditStage&, EditItem& item) { zoom(item, ScaleStep); },
     [](const EditStage&, const EditItem& item) { return item.getItemScale() >= LargestScale; }},
    {"btn_left_rotate", [](EditStage&, EditItem& item) { turn(item, -TurnStep); }},
    {"btn_right_rotate", [](EditStage&, EditItem& item) { turn(item, TurnStep); }},
    {"btn_flip", [](EditStage&, EditItem& item) { item.setFlipX(!item.isFlipX()); }},
    {"btn_up", [](EditStage& stage, EditItem& item) { stage.raise(&item); },
     [](const EditStage& stage, const EditItem& item) { return stage.isHighest(&item); }},
    {"btn_down", [](EditStage& stage, EditItem& item) { stage.lower(&item); },
     [](const EditStage& stage, const EditItem& item) { return stage.isLowest(&item); }},
};

} // namespace

PBase* createLookBookEdit(SceneEnterCommand*) { return create<LookBookEdit>(); }

bool LookBookEdit::init()
{
    if (!PBase::init()) return false;
    initSceneJson("game/json/UI/System/lookbook/lb_edit.json");
    if (!m_sceneJson) return false;
    adaptOnResolution();
    stage_.init(need<Node>("model_operation_layer"));
    textBox_ = InputField{.longest = LongestCaption, .hintId = "700035"}.putOn(need<QzLayer>("control_text_label"));

    initButtons();
    initEditPanel();
    initSideItemLayer();
    initModelList();
    initEditTabLayer();
    // setState() looks up the frames of all three formats, so each is made here, whichever is
    // chosen later.
    for (const int rectType : {LookBookComposition::Square, LookBookComposition::Upright, LookBookComposition::Wide})
        initSelectRectLayer(rectType);
    return true;
}

void LookBookEdit::adaptOnResolution()
{
    moveShadesToEdges(*this);
    ScreenFit{.top = {"btn_layer", "btn_back", "btn_design", "btn_boutique"},
              .bottom = {"widget_layer", "control_layer", "group_newlook_layer", "share_layer", "btn_hidden",
                         "btn_model", "btn_cover"},
              .left = {"btn_back", "btn_design", "btn_boutique", "group_newlook_layer", "widget_layer",
                       "control_player_layer", "control_text_layer", "control_rect", "control_tab_model_layer",
                       "decos_filter_btn", "control_collect_btn"},
              .right = {"share_layer", "btn_hidden", "btn_model", "btn_cover", "btn_layer", "lb_show_button",
                        "control_item_more_button001", "control_tab_text_layer"}}
        .apply(*this, *this);
    moveWithEdge(need<Node>("control_tab_prop_layer"), {-0.5f, 0}, *this);
    moveWithEdge(need<Node>("control_tab_bg_layer"), {0.5f, 0}, *this);
    moveWithEdge(need<Node>("control_player_add"), {2, 0}, *this);
    // These areas are stretched and not just moved: 400 wide with 80 of extra room becomes 480.
    for (const char* name : {"control_player_layer", "control_rect", "control_text_bg", "control_text_label"}) {
        Node* area = need<Node>(name);
        area->setContentSize({area->contentSize().width + roomBeyondDesign().width, area->contentSize().height});
    }
}

// --- buttons ---

void LookBookEdit::onIcon(const std::string& name, std::function<void()> action)
{
    QzSprite* icon = onButton(name, std::move(action));
    // For btn_up the words are btn_up_label; a button without such a layer takes taps on its icon
    // alone.
    if (const Node* words = m_sceneJson->getSubLayer(name + "_label")) takeTapsOn(words, icon);
}

void LookBookEdit::initButtons()
{
    onIcon("btn_back", [this] { onBackButtonClick(); });
    onIcon("btn_boutique",
           withSound([this] { openScene(GameNumber::DressStore, DressStoreCommand::create(1, -1), true); }));
    onIcon("btn_design", withSound([this] { openScene(GameNumber::DesignStudio, nullptr, true); }));
    onIcon("btn_model", withSound([this] { dressSelectedModel(); }));
    onIcon("btn_hidden", withSound([this] { setState(State::Preview); }));
    onIcon("btn_share", withSound([this] { share(); }));
    onIcon("btn_reset", withSound([this] { resetStage(); }));
    onIcon("lb_show_button", withSound([this] { startCropping(); }));
    onIcon("btn_cover", withSound([this] {
               showGreetingCardTempDialog(this, stage_.cardTemplateId());
               BrightmereHelper::trackSingleEvent("lookbook", {"", "11", "", "", ""});
           }));
    onTap("group_newlook_layer", [this] { showGroupPhotoSwapDialog(this); })->noClickMoveEffect();
    for (const char* name :
         {"newlook_label", "lb_show_label", "btn_model_label", "btn_cover_label", "btn_hidden_label"})
        writeOwnText(name);
    refrishShareReward();

    // A tap on the background leads out of the preview, where the button that began it is hidden.
    auto* background = need<QzSprite>("bg_img");
    background->noClickMoveEffect();
    background->setOnClick([this](Node*, QzTouchEvent& event) { onBackgroundTap(event.touch); });
}

void LookBookEdit::onBackgroundTap(const Touch& touch)
{
    // Goes on in the preview, or when an offer is open and the tap is outside it. While editing or
    // cropping without an offer, a tap here does nothing.
    if (state_ != State::Preview && (!offer_ || offer_->containsTouchLocation(touch))) return;
    playButtonEffect();
    if (offer_)
        hideBuyBgEntryLayer();
    else
        setState(State::Editing);
}

void LookBookEdit::onBackButtonClick()
{
    if (state_ == State::Editing) return PBase::onBackButtonClick();
    // Sharing ends in onShareLayerClosed(), so the back key must not bring the controls into the
    // picture.
    if (state_ == State::Sharing) return;
    if (offer_)
        hideBuyBgEntryLayer();
    else
        setState(State::Editing);
}

void LookBookEdit::setState(State state)
{
    state_ = state;
    const bool isEditing = state == State::Editing;
    for (const char* name : {"btn_back", "btn_hidden", "btn_model", "btn_boutique", "btn_design", "btn_layer",
                             "control_layer", "buttom_blackbg", "top_blackbg", "widget_layer"})
        need<Node>(name)->setVisible(isEditing);
    setShareRewardVisible(isEditing);
    // Never both: a group photo has the swap of models in place of the card cover.
    need<Node>("btn_cover")->setVisible(isEditing && !isGroupPhoto_);
    need<Node>("group_newlook_layer")->setVisible(isEditing && isGroupPhoto_);
    for (const int rectType : {LookBookComposition::Square, LookBookComposition::Upright, LookBookComposition::Wide})
        selectRectLayer(rectType)->setVisible(state == State::Cropping && rectType == rectType_);
    // The item stays selected while its frame is hidden, so that coming back to editing shows the
    // frame again. Until then the item can't be dragged either, since dragging depends on the
    // frame.
    if (selected_) selected_->setSelected(isEditing);
}

// Changes the picture only; backgroundId_ is left to the caller.
void LookBookEdit::showBackground(int itemId) { loadRoomBgImage(itemId, need<QzSprite>("bg_img")); }

// --- sharing ---

// A moment later, so that the picture has no pressed button in it.
void LookBookEdit::share()
{
    setState(State::Sharing);
    runActionDelay(0.01f, [this] {
        showShareLayer(nullptr, {}, 0);
        // When no layer came up, nothing would report its closing and the controls would stay
        // hidden, so the handler is called by hand.
        if (!getShareLayer()) onShareLayerClosed(nullptr);
    });
}

void LookBookEdit::onShareLayerBefore(Node*) { setTouchEffectLayerVisible(false); }

void LookBookEdit::onShareLayerClosed(Node* node)
{
    PBase::onShareLayerClosed(node);
    refrishShareReward();
    // A layer that closes in another state leaves that state alone.
    if (state_ == State::Sharing) setState(State::Editing);
}

// --- the selected item ---

void LookBookEdit::initEditPanel()
{
    for (const char* name : {"btn_up_label", "btn_down_label", "btn_flip_label", "btn_reset_label"}) writeOwnText(name);
    write("btn_zoom_label", "100%");
    write("btn_rotate_label", "0");
    for (const Tool& tool : tools) {
        onIcon(tool.button, [this, &tool] {
            if (!selected_) return;
            playButtonEffect();
            tool.use(stage_, *selected_);
            // The tools change neither the selection nor what is on the stage, so the lists
            // needn't follow.
            updateEditPanleView();
        });
    }
}

void LookBookEdit::updateEditPanleView()
{
    for (const Tool& tool : tools) {
        // Spent means at its limit, as zooming in is at 150 percent; the button stays grey until a
        // change leads away from it.
        const bool isUsable = selected_ && !(tool.isSpent && tool.isSpent(stage_, *selected_));
        auto* button = need<QzSprite>(tool.button);
        button->setEnabled(isUsable, true);
        button->setGrayEnabled(!isUsable);
    }
    if (!selected_) return;
    write("btn_zoom_label", std::to_string(selected_->getItemScale()) + '%');
    // Cut off towards zero: -12.5 shows as -12.
    write("btn_rotate_label", std::to_string(static_cast<int>(selected_->node()->rotation())));
}

void LookBookEdit::select(EditItem* item)
{
    // The old frame goes first, so that choosing the same item again ends with its frame shown.
    if (selected_) selected_->setSelected(false);
    selected_ = item;
    if (item) item->setSelected(true);
    // A prop or null leaves the key alone, so the last chosen model is still known. The cast gives
    // null for null.
    if (dynamic_cast<EditModel*>(item)) selectedModelKey_ = item->getItemId();
    refreshControls();
}

void LookBookEdit::removeFromStage(EditItem* item)
{
    // Let go before the refresh, or the panel would still work on an item that has left the stage.
    if (selected_ == item) selected_ = nullptr;
    stage_.remove(item);
    refreshControls();
}

void LookBookEdit::resetStage()
{
    // This may take away the selected prop. selected_ holds a reference to it, so that
    // select(nullptr) can still hide its frame below.
    stage_.reset();
    showBackground(backgroundId_ = entryBackgroundId_);
    select(nullptr);
    // Without a selection the panel keeps its last figures, so they are set back here.
    write("btn_zoom_label", "100%");
    write("btn_rotate_label", "0");
}

void LookBookEdit::refreshControls()
{
    updateEditPanleView();
    refreshSideItemLayer();
    refreshModelRows();
    refreshEditRows();
}
