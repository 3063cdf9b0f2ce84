#pragma once

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/RequirementDialog.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/purchases/PackageDialogs.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"

#include <string>
#include <vector>

class TaskRoomMenuLayer;

struct DressStoreItemPriceStruct;
struct LevelResultRecord;

// The dressing room of a level: the player dresses the figure as the level asks and submits the outfit to be judged. It
// needs a RoomCommand, which also says what she wears on arrival and which list is open.
//
// A room may belong to an event. That of the makeover event and those of the world boss limit the accessories and send
// their outfits elsewhere.
class Room : public RoomBase, public IapGiftPackageDelegate {
public:
    bool init(RoomCommand* command);
    GameNumber getGameNumber() const override { return GameNumber::Room; }

    // How many item tips the player has opened here.
    static int s_hintShowTimes;

    int taskId() const { return m_taskId; }

    // --- what guides point at; null for what isn't there ---

    // A hidden hint shows as soon as she is dressed and wears something in the named slot ("dress", "top" ...).
    QzBase* getSaveBtn(const std::string& slotName);
    QzBase* getHintBtn() const;
    QzBase* getBoutiqueBtn() const;
    QzBase* getBgSprite() const;
    QzBase* getRequirmentLayer() const;
    QzBase* getRequirmentSearchBtn() const;
    // Its scripted guides (RoomGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    // --- arriving and being covered (RoomEntering.cpp) ---

    void executeEnterCommand() override;
    void updateEnterCommand(int hint) override;

    // --- requirements (RoomRequirements.cpp) ---

    // How many pieces satisfy it; a dress counts as two. What the level brings itself doesn't count.
    int getRoomModelDressLimitStatisfied(const DressLimitStruct& requirement) const override;
    void showTaskHintDialog();

    // --- submitting (RoomSubmission.cpp) ---

    void onModelOKButtonClick();

    // Asks whether the player wants it at its price, and buys it (RoomPurchases.cpp).
    void buyDressItem(int itemId);
    void buyDressItems(const std::vector<DressStoreItemPriceStruct>& lines);
    // Opens the cart with what she wears, doesn't own and can buy. False when there is nothing of the kind.
    bool offerMissingItems();
    void onDressStoreButtonClick();
    void onDiyButtonClick();

    // The level's package has been bought (RoomOffer.cpp).
    void onBuyedGiftPackageEnd(int result, int goodsId, int count) override;
    bool hideBuyBgEntryLayer() override;

    void onBackButtonClick() override;
    void onClearButtonClicked() override;
    void onMemoryEntryClicked(const std::string& name) override;
    void dressClothes(int itemId) override;
    void onChangeScrollType(RoomScrollType former, RoomScrollType kind) override;

    void onEntered() override;
    void onLeave() override;

protected:
    void defEnterEvent() override;
    void onItemChanged() override;
    void showItemTipLayer(int itemId) override;
    bool canBorrow(RoomScrollItem* entry) override;
    std::vector<int> borrowedItems(const ClothesSet& outfit) const override;

private:
    // A requirement as the panel shows it.
    struct RequirementRow {
        QzLayer* layer;
        QzSprite* searchButton;
        bool isMet = false;
    };

    bool isWorldBoss() const { return TaskConfigHelper::isWorldBossTask(m_taskId); }
    bool limitsAccessories() const;
    int accessoryCount() const;
    bool isLent(int itemId) const;
    // In the boutique. Such clothes may be tried on.
    static bool isForSale(int itemId);
    void track(const char* clickCode) const;
    void stopTimers() const;
    void startGuides();
    void showGuideHint();
    void hideGuideBubble();
    bool isHeldByGuide() const;

    void adaptOnResolution();
    bool initRoomMenu();
    void initButtons();
    void initOfferButton();
    void iapGiftPkgTaskUpdate();
    void onLookBookButtonEvent();
    ClothesSet withLentItems(ClothesSet outfit) const;
    void wearOutfit(ClothesSet outfit);

    // --- in the makeover event (RoomMakeover.cpp) ---

    bool isMakeover() const;
    void listenToMakeover();
    void showMakeoverTheme();
    void wearBestMakeover();
    // Once it is sure that she has seen the theme of the day.
    void submitMakeover();
    void sendMakeover();

    RoomCommand* presentCommand() const;
    // For whoever comes back from another scene.
    void keepOutfit() const;

    void initRequirmentLayer();
    RequirementRow addRequirement(const DressLimitStruct& requirement, QzLayer* original);
    void reloadRequirementSatisfiedStatus();
    void slideRequirements();
    // Of the panel or the count of accessories, in the layout; beyond its top without either.
    float requirementsBottom();
    void reloadBossLimitLayer();

    bool areRequirementsMet() const;
    ClothesSet getVaildClothesSet() const;
    void showSubmitDialog();
    void showRequirementDialog(Ref<RequirementDialog>& dialog, const std::function<RequirementDialog*()>& make);
    void stageClear();
    void onStageClearCallback(const LevelResultRecord& result);

    // --- against a world boss (RoomWorldBoss.cpp) ---

    void listenToBoss();
    void showBossTheme();
    void askForBestAgainstBoss() const;
    void attackBoss();
    void goBackToBoss();

    int m_taskId = 0; // 0 in a room that belongs to an event
    int m_activityType = 0, m_activityTaskId = 0;
    TaskConfigHelper::TaskLimit m_limit;      // its items are lent by the level, and stay on
    TaskRoomMenuLayer* m_pTaskMenu = nullptr; // the room's menu

    std::vector<RequirementRow> m_requirmentRows;
    bool m_isPanelAside = false;
    std::string m_guideSlotName;
    Ref<RequirementDialog> m_pTaskHintDialog, m_pSubmitDialog;
};
