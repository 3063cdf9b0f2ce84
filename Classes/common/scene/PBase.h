#pragma once

#include "Classes/common/scene/SceneEvents.h"
#include "Classes/common/scene/Screen.h"
#include "Classes/game/scene/GameNumber.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Json;
class Label;
} // namespace engine
class DressItem;
class GuideCommand;
class GuideLayer;
class ItemBase;
class QzLayerJson;
class QzSprite;
class QzSpriteImageView;
class RecipeItem;
class RoomBgItem;
class SceneEnterCommand;
class ShareLayer;
class TextButton;
class TipDialog;
class TopLayer;
class ZvModalDialog;
enum class ItemBaseAccess : int;

// The base of every full-screen scene. It gives a scene its frame (metrics, margins, layout, back key, busy cover, a
// ripple at every touch), opens what its enter command names, answers to what the rest of the game tells the scene on
// stage (SceneEvents.h), and has the services that all scenes share.
//
// A scene finds its nodes and handles taps with the operations of Screen:
//
//     class Lane : public PBase {
//     public:
//         GameNumber getGameNumber() const override { return GameNumber::Lane; }
//         bool init()
//         {
//             if (!PBase::init()) return false;
//             initSceneJson("game/json/UI/System/lane/lane.json");
//             initTopDisplay();
//             onButton("shop_button", [this] { openShop(); });
//             showLayoutTexts();
//             return true;
//         }
//     };
//     PBase* createLane(SceneEnterCommand*) { return create<Lane>(); }
//
// It needs a number (GameNumber.h), and its function a line in Scenes.h and a row in SceneTable.cpp.
//
// Each group of operations has a source file of its own, named in its heading.
class PBase : public QzLayer, public Screen {
public:
    // The scene layer is the engine scene's child with this tag.
    static constexpr int SceneTag = 404;

    PBase();
    ~PBase() override;
    bool init();

    virtual GameNumber getGameNumber() const = 0;
    std::string getGameName() const;

    // The scene on stage; null while there is none, as during every loading.
    static PBase* getInstance() { return m_instance; }
    // On the scene on stage, if there is one.
    static void addView(QzLayer* layer, int zOrder);

    // Nothing in the game calls this.
    static void setInstance(PBase* scene) { m_instance = scene; }

    // --- the frame ---

    // Once; later calls change nothing.
    virtual void initSceneJson(const std::string& path);
    QzLayerJson* sceneJson() const { return m_sceneJson; }
    float marginTop() const { return m_marginTop; }
    float marginBottom() const { return m_marginBottom; }

    // The busy cover; the back key rests below it.
    void showCoverLayer(bool animated);
    void hideCoverLayer();
    bool isCovered() const;
    // Dims what lies below a z-order, and takes its touches.
    void showMastLayer(int zOrder, Color4 color);
    void hideMastLayer();
    void setTouchEffectLayerVisible(bool visible);
    void showTouchEffect(Vec2 world);

    // Whether the screen is so low that layouts have to draw together; `tallOnly` leaves out the lowest ones, where
    // that would not be enough.
    static bool isAdaptOnResolution(bool tallOnly);
    // A new one for each purchase and each grant.
    static std::string getTransactionId();

    virtual void playGameBgMusic() {}

    // No scene starts a guide when it appears.
    // Nothing in the game calls this.
    static bool isOpenGuideFunction() { return false; }

    // --- the enter command ---

    virtual void setEnterCommand(SceneEnterCommand* command);
    SceneEnterCommand* enterCommand() const { return m_enterCommand; }
    // Opens what the command names. Call the base first; it counts.
    virtual void executeEnterCommand();
    // The scene is about to be covered: leave a command in the stack's entry that restores what is open and selected.
    virtual void updateEnterCommand(int) {}
    virtual void changeToExecuteEnterCommon();
    virtual void changeToExecuteGuide() {}

    // --- leaving (PBaseLeaving.cpp) ---

    // Opens another scene from a button of this one. This one takes no more taps, and is found again as it is now; the
    // hint goes to updateEnterCommand().
    virtual void openScene(GameNumber number, SceneEnterCommand* command = nullptr, bool withLoading = false,
                           int hint = 0);
    virtual void onBackButtonClick();
    // The back key first closes what is open in the scene. False when there is nothing, and it leaves.
    virtual bool stepBack() { return false; }
    // Takes no more taps, since another scene comes; and takes them again when it doesn't.
    void leave();
    void stay();
    // From a story that was read again the way back is a long one.
    virtual bool comesBackThroughLoading() const { return false; }
    // Everything that belongs to the account that was logged in is forgotten.
    static void logout();
    // With a word to the player, or without.
    static void showTitle(const std::string& word = {});
    // The server has ended the session: tells the player why, logs out, and shows the title after so many seconds.
    // Once, until the title talks to the server again.
    static void endSession(float delay, const std::string& reason = {});
    static constexpr float LogoutDelay = 2, MaintenanceDelay = 0.5f;
    virtual void onServerLogoutMsg(const std::string& message);
    virtual void onServerMaintenance(const std::string& message, const std::string& url);

    // --- what happens outside (PBaseListeners.cpp) ---

    virtual void onDailyUpdate() {}
    virtual void onHourlyUpdate() {}
    virtual void onStoreClosedAndPurchased() {}
    // "99Outfit" tells it, which nothing in the game raises yet.
    virtual void onOutfitCountChanged(int) {}
    // Which feature asks for the next advertisement.
    void setVideoSource(const std::string& source) { m_videoSource = source; }
    // Runs once, with 3 when an interstitial has started, 4 when it failed, 5 when it was closed.
    void setInterstitialCallback(std::function<void(int)> callback) { m_interstitialCallback = std::move(callback); }
    virtual void onGetFreeVideoClosed(const std::string&, bool) {}
    // A video was watched to its end.
    virtual void onGetFreeVideoUnlocked(const std::string& key);

    // --- currencies and purchases (PBaseTopDisplay.cpp) ---

    // Call it when the layout is there. Contest scenes have buttons of their own instead of the top bar.
    virtual void initTopDisplay();
    virtual void onTopDisplayUpdated(int itemId);
    void adaptOnResolutionTopDisplay();
    TopLayer* getTopLayer() const;

    // The purchase store shows an offer itself instead of opening the store.
    virtual bool showCurrencyOffer(int) { return false; }
    virtual void onBuyStaminaButtonClick();
    virtual void onBuyGoldButtonClick();
    virtual void onBuyDiamondButtonClick();
    virtual void onBuyTicketButtonClick();
    virtual void onTrophyShopButtonClick();
    virtual void onLotteryCardAddButtonClick(int itemId);

    // A layer that shows a currency: its label is made where "stamina_label" (and so on) stands, its button is
    // "stamina_add".
    static void initStaminaDisplay(QzLayer* layer);
    static void initGoldDisplay(QzLayer* layer);
    static void initDiamondDisplay(QzLayer* layer);
    static void initContestTicketDisplay(QzLayer* layer);
    static void initBuyContestTicketEvent(QzLayer* layer, std::function<void()> onClick);

    // Shows a button as locked while its feature is: grey in mode 1, else half transparent. True when it is locked.
    static bool lockFunctionButton(int functionId, QzSprite* button, int mode);
    // Says which level unlocks a feature. True when it is unlocked: first line of a button's handler.
    bool onLockFunctionButtonClick(int functionId);
    // Asks before a reward fills stamina beyond its maximum.
    static void showEnergyExceedLimitTips(Node* parent, PBase* scene, std::function<void()> onConfirm);

    // Nothing in the game calls these.
    virtual void setTopDisplayVisible(bool visible);
    static void initBuyStaminaEvent(QzLayer* layer, std::function<void()> onClick);
    static void initBuyGoldEvent(QzLayer* layer, std::function<void()> onClick);
    static void initBuyDiamondEvent(QzLayer* layer, std::function<void()> onClick);
    // Replies to a purchase of stamina and to a grant.
    virtual void onBuyStaminaCallback(int code, const Json* data, TipDialog* dialog);
    virtual void onAddItemCallback(int code, int itemId, int count);
    virtual void showItemUpperLimitDialog(const std::string&, const std::function<void()>&) {}

    // --- messages (PBaseTips.cpp) ---

    virtual void showTextTip(const std::string& text);
    // The text of this id, as a tip.
    void tell(const std::string& textId);
    virtual void showTextTipByErrorCode(const std::string& message, GameErrorCode code, int status);
    // Banners that wait for each other.
    void showGXTips(const std::string& text) { showGXTips(std::vector{text}); }
    void showGXTips(const std::vector<std::string>& texts);
    // A text on a panel of its own; a tap takes it away.
    virtual void showHelpTipsLayer(const std::string& text, int zOrder);
    void showTipsBubbleFrame(const std::string& text, Vec2 position);
    void hideTipsBubbleFrame();
    // Says that a task is done, one notice after the other.
    void queueTopTips(int kind);
    virtual void showIRateDialog(int zOrder);
    // The player is back from the store's page.
    virtual void onIRateCallBack() {}

    // Nothing in the game calls this.
    virtual void showDebugTextTip(const std::string&) {}

    // --- sharing and community (PBaseShare.cpp) ---

    // Of a node, or of the whole scene for null. Its hooks run for every share in the scene, also for an item's card.
    virtual void showShareLayer(Node* node, const std::string& background, int type,
                                std::function<void()> onClosed = {});
    virtual void onShareLayerBefore(Node* node);
    virtual void onShareLayerAfter(Node*) {}
    virtual void onShareLayerClosed(Node* node);
    virtual void onSharePhotoComplete();
    // A share has been booked, with what it brought, which may be nothing.
    virtual void showShareRewards(const std::vector<ItemCount>& rewards);
    virtual void initShareBonusButton() {}
    // Steps: 0 opened, 1 shared, 4 rewarded.
    virtual void trackShareEvent(int step);
    ShareLayer* getShareLayer() const;
    // What the next share brings, or nothing.
    static void showShareBonus(QzSprite* icon, Label* label, QzSprite* background = nullptr);
    void refrishShareReward();
    void setShareRewardVisible(bool visible);
    static void openFaceBookURL();
    static void openDiscordURL();
    static void openCommunityURL();
    // Without an address that one opens nothing.
    static bool hasCommunityURL();

    // --- items and rewards (PBaseItems.cpp, PBaseNotices.cpp) ---

    // Where they show unless something lies above, and how they come: see TipDialog::show().
    static constexpr int ItemZ = 2999, PopsIn = 2, PopsInCalmly = 4;
    virtual void showItemDetail(int itemId, int count, int zOrder, int showType, RibbonType ribbon, ButtonType button,
                                std::function<void()> onClosed = {});
    // One after the other. The first call begins at index 0.
    virtual void showItemDetailList(const std::vector<ItemCount>& rewards, int index, int zOrder,
                                    std::function<void()> onFinished = {});
    virtual void showItemPurchaseDetailList(const std::vector<ItemCount>& rewards, int index, int zOrder,
                                            std::function<void()> onFinished = {});
    virtual void showItemDetailListWithSkipBtn(const std::vector<ItemCount>& rewards, bool withSkip,
                                               bool showRewardsAtEnd, int index, int zOrder,
                                               std::function<void()> onFinished = {});
    virtual void showItemPurchaseDetailListWithSkipBtn(const std::vector<ItemCount>& rewards, bool withSkip,
                                                       bool showRewardsAtEnd, int index, int zOrder,
                                                       std::function<void()> onFinished = {});
    virtual void showItemDetailListWithCustomData(const GetRewardEvnetData& data);
    virtual void showItemPurchaseDetailListWithCustomData(const GetRewardEvnetData& data);
    // At once, or when she has put away the lists of cards that lie here.
    void afterRewards(std::function<void()> action);
    // Where an item can be got.
    virtual void showItemAccess(int itemId, int zOrder = ItemZ, int showType = PopsIn,
                                std::function<void(ZvModalDialog*)> onClosed = {},
                                std::function<void(ItemBase*, ItemBaseAccess)> onChosen = {});
    void showCongratNoticeDialog(const std::vector<CongratNotice>& notices, int index,
                                 std::function<void()> onFinished = {});
    virtual void showSkipButton(std::function<void()> onClick);
    virtual void hideSkipButton();
    // A panel of icons; `alignment` 0 to 3 says to which side its tip points.
    static QzLayer* createItemListLayer(const std::vector<ItemCount>& rewards, int alignment);
    // Wobbles for ever.
    static void runRewardAction(QzSprite* sprite, int actionTag);
    // The sound of an item that was got.
    static void playDetailAudio(int itemId, GameNumber scene);

    // --- item pictures (PBaseIcons.cpp) ---

    // Variant 0 of the default hair, dress and makeup is the player's own.
    static QzSprite* createItemIcon(const ItemBase* item, int variant = 0);
    static QzSprite* createItemIcon(int itemId, int variant = 0);
    static bool initItemIcon(QzSprite* sprite, const ItemBase* item, int variant = 0);
    static bool initItemIcon(QzSprite* sprite, int itemId, int variant = 0);
    static QzSprite* createRecipeIconSprite(const RecipeItem* recipe);
    static void initRecipeIconSprite(QzSprite* sprite, const RecipeItem* recipe);
    static void loadRoomBgImage(const RoomBgItem* background, QzSprite* sprite);
    static void loadRoomBgImage(int backgroundId, QzSprite* sprite);
    static QzSprite* createSpriteWithHSLChange(const std::string& file, float hue, float saturation, float lightness);
    struct Looks {
        int skin = 1, hair = 1, makeup = 1, dress = 1;
    };
    // As it is worn; some clothes have a second piece that lies behind the figure.
    static QzSprite* createDressItemModelSprite(const DressItem* item, bool secondPiece, const Looks& looks);
    static QzSprite* createDressItemModelSprite(int itemId, bool secondPiece, const Looks& looks);
    // Puts the item's picture where the placeholder is, fitted into it, also when it still has to arrive.
    static void loadDressItemImage(const ItemBase* item, Node* placeholder, int tag, bool customPicture = false);
    static void loadDressItemImage(int itemId, Node* placeholder, int tag, bool customPicture = false);
    static void loadSecondDressImage(const DressItem* item, Node* placeholder, bool isRecipe, int tag);

    // Nothing in the game calls this.
    static QzSprite* createItemIconByFrameName(const std::string& path);

    // --- around the nodes of a layout (PBaseDecorations.cpp) ---

    static QzSprite* copyJsonSprite(const QzLayerJson* layout, const std::string& name);
    // At the place of another node. Tag and z-order count from 1 on.
    static void addSiblingSpriteOnNode(QzSprite* sprite, Node* placeholder, int tag = 0, int zOrder = 0);
    static Label* addSiblingLabelOnNode(const std::string& text, Node* placeholder, const std::string& font, float size,
                                        Color4 color, int tag = 0, int zOrder = 0);
    static Label* addSiblingLabelOnNode(const std::string& text, Node* placeholder, int labelStyle, int tag = 0,
                                        int zOrder = 0);
    static void addMaskOnButton(QzSprite* button, Color4 color);
    static void removeMaskOnButton(QzSprite* button);
    // The badge with a number; 0 takes it away. On the button at this part of its size, or where the placeholder is.
    static void setCountOnButton(QzSprite* button, Node* placeholder, int count, float factor = 1, bool large = false);
    // The red dot that pulses from time to time.
    static void showRedTipsInButton(QzSprite* button, Node* placeholder, bool show, float factor = 1,
                                    bool doubleSize = false, Vec2 offset = {});
    static void showRedTipsInButton(QzSprite* button, Node* placeholder, bool show, const std::string& picture,
                                    float factor = 1, bool doubleSize = false, Vec2 offset = {});
    static void showRedPotEffect(QzSprite* sprite);
    // One flash.
    static void showSelectEffect(QzSprite* sprite);
    // On the placeholder "button_" + style.
    static TextButton* createTextButton(int buttonStyle, QzLayerJson* layout, const std::string& font);
    static void enlargeButtonTouchRect(QzBase* node, float widthFactor, float heightFactor);

    // Nothing in the game calls this.
    static QzSpriteImageView* copyJsonScale9Sprite(const QzLayerJson* layout, const std::string& name);

    // --- touch effects, menus and particles (PBaseEffects.cpp) ---

    // Another picture while it is pressed.
    static void setQzSpriteTouchEffact(QzSprite* sprite, const std::string& pressedPicture);
    // A veil while it is pressed.
    static void addQzSpriteTouchDefEffact(QzSprite* sprite);
    // The same, and only a real click counts: a finger that slides off lets go of the button.
    static void setDressUpButtonTouchEvents(QzSprite* sprite, TouchCallback onClick);
    virtual void playParticle(const std::string& file, Node* parent, Vec2 position, int zOrder, int tag = 0);
    virtual void repeatPlayParticle(const std::string& file, Node* parent, Vec2 position, float firstDelay,
                                    float interval, int zOrder, int tag = 0);

    // Nothing in the game calls these.
    virtual void adaptCategoryMenu(QzLayer* menu, float scale);
    virtual void adaptItemMenu(QzLayer* list, float scale);

    // --- guides (PBaseGuide.cpp) ---

    virtual void setGuideCommand(const std::string& name, int lastStep);
    // Starts the scripted guide that is due in this scene. Nothing in the game calls this.
    virtual void checkGuideLayerStatus() {}
    // Draws the command's present step.
    virtual void showGuideLayer();
    // A scene has one overlay: this takes the place of the former one.
    GuideLayer* addGuideLayer(uint8_t opacity = 0);
    virtual void removeGuideLayer();
    void releaseGuideCommand();
    virtual void triggerGuideLayerNextStep();
    GuideCommand* guideCommand() const;
    GuideLayer* guideLayer() const;

    void onEnter() override;
    void onEntered() override;
    void onLeave() override;

    // Server time when the entry transition was over, and when an advertisement and a stay in the background began.
    // Play-time timers read them and set the last two back to 0.
    int64_t m_enterTime = 0, m_adStartTime = 0, m_backgroundTime = 0;

    // Nothing in the game calls this.
    virtual void setGuideSwallowLayerDefaultCallback();

protected:
    QzLayerJson* screenLayout() const override { return m_sceneJson; }
    virtual void defEnterEvent();

    Size m_winSize, m_visibleSize;
    Rect m_visibleRect;
    Vec2 m_visibleOrigin;
    float m_marginTop = 0, m_marginBottom = 0;
    QzLayerJson* m_sceneJson = nullptr; // child
    bool m_isBackClicked = false;
    int m_shareType = 0;

private:
    static PBase* m_instance;

    void initMarginSize();
    void initMaskLayer();
    void initTouchEffectLayer();
    void onBackKey();
    void initContestDisplay();
    void buyCurrency(int tab, int itemId, int analyticsCode);
    void listenToAdvertising();
    void trackAdvertising(const std::string& action, int step, const std::string& reason = {});
    void tellInterstitial(int outcome);
    void endAdvertising();
    void onGetFreeClosed();
    void showTopTipsView();
    void showRewards(const GetRewardEvnetData& data, RibbonType ribbon);
    void showNextReward(const std::shared_ptr<GetRewardEvnetData>& data, RibbonType ribbon);
    void endRewards(const GetRewardEvnetData& data);
    void goOnAfterRewards();
    void skipRewards(GetRewardEvnetData data);
    void onShareReported(int code, const Json* data);
    std::vector<ItemCount> reportShareReward(const Json& items);

    Ref<SceneEnterCommand> m_enterCommand;
    std::string m_videoSource = "0";
    std::function<void(int)> m_interstitialCallback;

    // What the services above have put on this scene (PBaseWidgets.h).
    struct Widgets;
    std::unique_ptr<Widgets> widgets_;
};
