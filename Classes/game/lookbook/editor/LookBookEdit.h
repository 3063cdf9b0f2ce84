#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/editor/EditStage.h"

#include <map>

class BuyRoomBgItemLayer;
class CusTableScroll;
struct LookBookEditFields;
namespace gxlib {
class GXEditBox;
}

enum class LookBookEditTab : int { None, Models, Props, Effects, Backgrounds, Text };

// Where the player composes a post and publishes it. The stage holds what is arranged; whatever changes it or the
// selection ends in refreshControls(), from which panel, side slots and lists follow.
//
// Each group of operations has a source file of its own, named in its heading.
class LookBookEdit : public PBase {
public:
    using Filter = std::map<int, std::vector<std::string>>;

    bool init();
    GameNumber getGameNumber() const override { return GameNumber::LookBookEdit; }
    // The back key first ends whatever hides the controls.
    void onBackButtonClick() override;
    void initShareBonusButton() override { refrishShareReward(); }
    void onShareLayerBefore(Node*) override;
    void onShareLayerClosed(Node* node) override;

    // --- coming and going (LookBookEditEntering.cpp) ---

    void executeEnterCommand() override;
    void updateEnterCommand(int hint) override;
    void onEnter() override;
    // The post as it would be published now.
    LookBookComposition composition() const;
    // The player's side of a group photo gives way to the models of that post of hers.
    void changeModelViewByLogString(const std::string& view);

    // --- the lists (LookBookEditLists.cpp) ---

    // Of the props. False, and nothing changes, when none of hers passes it.
    bool setFilter(const Filter& filter);

    std::vector<int> tagIds; // that go out with the post

private:
    // All but the first hide the controls.
    enum class State { Editing, Preview, Cropping, Offering, Sharing };

    void adaptOnResolution();
    void initButtons();
    void initEditPanel();
    // Its words below it take taps as well.
    void onIcon(const std::string& name, std::function<void()> action);
    void setState(State state);
    void onBackgroundTap(const Touch& touch);
    void showBackground(int itemId);
    void share();
    // Null for none.
    void select(EditItem* item);
    void removeFromStage(EditItem* item);
    void resetStage();
    void refreshControls();
    void updateEditPanleView();

    // --- (LookBookEditEntering.cpp) ---

    LookBookComposition compositionFor(const LookBookEditFields& command) const;
    void offerUnownedBackground();

    // --- (LookBookEditLists.cpp) ---

    void initEditTabLayer();
    void changeEditTab(LookBookEditTab tab);
    std::vector<ItemBase*> itemsOfTab() const;
    std::vector<ItemBase*> props(const Filter& filter) const;
    void createEditScrollLayer();
    void refreshEditRows();
    void chooseItem(int itemId);
    void chooseBackground(int itemId);
    void toggleFavourites();
    void openFilter();
    void initSideItemLayer();
    void refreshSideItemLayer();
    void showBuyBgEntryLayer(int itemId);
    void hideBuyBgEntryLayer();

    // --- models (LookBookEditModels.cpp) ---

    void initModelList();
    void createModelScrollLayer();
    void refreshModelRows();
    void onModelIconClicked(int key);
    void addModel(int key);
    void deleteModel(int key);
    void offerModelSlot();
    void dressSelectedModel();

    // --- cropping and publishing (LookBookEditPublishing.cpp) ---

    void initSelectRectLayer(int rectType);
    QzLayer* selectRectLayer(int rectType) const;
    Vec2 keptOnScreen(const Node* frame, Vec2 position) const;
    void startCropping();
    void onSavePlayerLogReq();
    void publish();
    bool tellWhyNotPublished(int code);
    void leaveAfterPublishing();

    EditStage stage_;
    Ref<EditItem> selected_;
    int selectedModelKey_ = LookBookComposition::FirstModel; // that was chosen last
    int backgroundId_ = 0, entryBackgroundId_ = 0;
    int rectType_ = LookBookComposition::Square;
    int eventId_ = 0;
    bool isTemplateFromEntry_ = false;

    bool isGroupPhoto_ = false;
    int coOwnerId_ = 0;
    LookBookLogKey partnerPost_;

    State state_ = State::Editing;
    LookBookEditTab tab_ = LookBookEditTab::None;
    Filter filter_;
    bool favouritesOnly_ = false;
    int offeredBackgroundId_ = 0;

    // Children, or in the layout.
    CusTableScroll *modelList_ = nullptr, *editList_ = nullptr;
    gxlib::GXEditBox* textBox_ = nullptr;
    TipDialog* filterDialog_ = nullptr;
    BuyRoomBgItemLayer* offer_ = nullptr;
};
