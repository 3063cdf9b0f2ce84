/*
 * Shows what the player owns at the top of a scene and leads from there to the stores. Contest
 * scenes wire the nodes of their own layout, while the others get one TopLayer that is bound to
 * the scene. Count labels and add buttons are found by the name of the currency, so all currencies
 * share showCount and wireAddButton. Clicks for stamina, gold and diamonds go through buyCurrency,
 * which shows an offer or opens the store. The callbacks for replies take down the busy cover
 * before they change any items.
 */
#include "Classes/common/scene/PBaseWidgets.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/data/Json.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// Marks the label that showCount adds, so that its next call on the same layer finds it again.
constexpr int CountLabelTag = 4848;
constexpr int TrophyStore = 4;
constexpr int StaminaOverflows = 1126;    // a popup
constexpr int NotEnough = 8, Refused = 9; // replies to a purchase and to a grant

// Contest scenes show tickets and trophies on their own layouts.
bool hasButtonsOfItsOwn(GameNumber scene)
{
    using enum GameNumber;
    return scene == ContestPortal || scene == ContestList || scene == ContestSummary || scene == ContestVote ||
           scene == ContestResult;
}

// The first call puts a label where the layout has a node whose name starts with, say,
// "gold_label", and takes over its font, position and order. Later calls just change the text, so
// the init functions below also serve to refresh a count. The tag is the same for all currencies:
// a layer can hold one count only.
void showCount(QzLayer* layer, const std::string& currency, const std::string& text)
{
    auto* label = dynamic_cast<Label*>(layer->childByTag(CountLabelTag));
    if (!label) {
        // A layer without such a node is left as it is, so callers need not know whether the
        // layout shows the count.
        const auto* place = dynamic_cast<QzLayer*>(QzUtils::findChildByNameStartWith(layer, currency + "_label"));
        if (!place) return;
        label = UILabelHelper::createLabelWithConfig("", UILabelHelper::getLabelFontId(place));
        label->setPosition(place->position());
        layer->addChild(label, place->zOrder(), CountLabelTag);
    }
    label->setText(text);
}

void wireAddButton(QzLayer* layer, const std::string& currency, std::function<void()> onClick)
{
    // The cast also passes over a node of that name that is no sprite; the layer then simply has
    // no add button.
    auto* button = dynamic_cast<QzSprite*>(QzUtils::findChildByNameStartWith(layer, currency + "_add"));
    if (!button) return;
    PBase::enlargeButtonTouchRect(button, 2, 2);
    PBase::setDressUpButtonTouchEvents(button, [onClick = std::move(onClick)](Node*, QzTouchEvent&) { onClick(); });
}

} // namespace

// --- the display ---

void PBase::initTopDisplay()
{
    // Contest scenes leave before a TopLayer is made, which is one reason why the methods below
    // test topLayer for null.
    if (hasButtonsOfItsOwn(getGameNumber())) return initContestDisplay();
    // A second call keeps the layer that is already bound.
    if (widgets_->topLayer) return;
    widgets_->topLayer = TopLayer::create();
    if (widgets_->topLayer) widgets_->topLayer->bindScene(this);
}

void PBase::initContestDisplay()
{
    if (!m_sceneJson) return;
    if (QzLayer* tickets = m_sceneJson->getSubLayer("ticket_layer")) {
        initContestTicketDisplay(tickets);
        tickets->noClickMoveEffect();
        tickets->setOnClick([this](Node*, QzTouchEvent&) { onBuyTicketButtonClick(); });
        // The add button leads to the same place as a tap on the layer around it.
        initBuyContestTicketEvent(tickets, [this] { onBuyTicketButtonClick(); });
    }
    QzSprite* shop = m_sceneJson->getSubSprite("trophy_shop_button");
    const bool inSummaryOrVote =
        getGameNumber() == GameNumber::ContestSummary || getGameNumber() == GameNumber::ContestVote;
    // In the summary and vote scenes the button gets no handler here, even if the layout has one.
    if (shop && !inSummaryOrVote)
        setDressUpButtonTouchEvents(shop, [this](Node*, QzTouchEvent&) { onTrophyShopButtonClick(); });
    if (QzSprite* back = m_sceneJson->getSubSprite("back_button"))
        setDressUpButtonTouchEvents(back, [this](Node*, QzTouchEvent&) { onBackButtonClick(); });
}

TopLayer* PBase::getTopLayer() const { return widgets_->topLayer; }

void PBase::adaptOnResolutionTopDisplay()
{
    if (widgets_->topLayer) widgets_->topLayer->adaptOnResolution();
}

// Works on the nodes of the scene's own layout and leaves the TopLayer alone. Names that the
// layout lacks are skipped, so one list serves all scenes.
void PBase::setTopDisplayVisible(bool visible)
{
    if (!m_sceneJson) return;
    for (const char* name : {"stamina_layer", "gold_layer", "diamond_layer", "ticket_layer", "back_button"})
        if (Node* node = m_sceneJson->getSubNode(name)) node->setVisible(visible);
}

void PBase::onTopDisplayUpdated(int itemId)
{
    // Reaches the TopLayer only. A count written by showCount changes when its init function is
    // called again.
    if (widgets_->topLayer) widgets_->topLayer->refreshCurrency(itemId);
}

// --- displays on layers ---

void PBase::initStaminaDisplay(QzLayer* layer)
{
    showCount(layer, "stamina", outOf(owned(ItemId::Stamina), owned(ItemId::MaxStamina)));
}
void PBase::initGoldDisplay(QzLayer* layer)
{
    showCount(layer, "gold", TextHelper::getCurrencyDisplay(owned(ItemId::Gold)));
}
void PBase::initDiamondDisplay(QzLayer* layer)
{
    showCount(layer, "diamond", TextHelper::getCurrencyDisplay(owned(ItemId::Diamonds)));
}
void PBase::initContestTicketDisplay(QzLayer* layer)
{
    showCount(layer, "ticket", std::to_string(owned(ItemId::ContestTickets)));
}

void PBase::initBuyStaminaEvent(QzLayer* layer, std::function<void()> onClick)
{
    wireAddButton(layer, "stamina", std::move(onClick));
}
void PBase::initBuyGoldEvent(QzLayer* layer, std::function<void()> onClick)
{
    wireAddButton(layer, "gold", std::move(onClick));
}
void PBase::initBuyDiamondEvent(QzLayer* layer, std::function<void()> onClick)
{
    wireAddButton(layer, "diamond", std::move(onClick));
}
void PBase::initBuyContestTicketEvent(QzLayer* layer, std::function<void()> onClick)
{
    wireAddButton(layer, "ticket", std::move(onClick));
}

// --- to the stores ---

void PBase::buyCurrency(int tab, int itemId, int analyticsCode)
{
    // Only clicks on the chapter map are reported, with 23, 24 or 25 for stamina, gold or
    // diamonds.
    if (getGameNumber() == GameNumber::ChapterMap)
        BrightmereHelper::trackSingleEvent("mainButton", {std::to_string(analyticsCode)});
    // When this is true the offer has been dealt with on the present scene, and no store is opened
    // below.
    const bool isInStore = showCurrencyOffer(itemId);
    // Gold with an offer shown here stays silent and returns, diamonds play the sound and return,
    // and any currency without such an offer plays the sound and goes on to the store.
    if (!isInStore || itemId == ItemId::Diamonds) playButtonEffect();
    if (isInStore) return;
    openScene(GameNumber::IapStore, IapStoreCommand::create(tab, itemId, 1));
    AppsflyerHelper::trackEvent("iapopen");
}

// The first number is the store's tab: diamonds have tab 1, while stamina, gold and the contest
// tickets open tab 2.
void PBase::onBuyStaminaButtonClick() { buyCurrency(2, ItemId::Stamina, 23); }
void PBase::onBuyGoldButtonClick() { buyCurrency(2, ItemId::Gold, 24); }
void PBase::onBuyDiamondButtonClick() { buyCurrency(1, ItemId::Diamonds, 25); }

void PBase::onBuyTicketButtonClick()
{
    playButtonEffect();
    // Tickets skip buyCurrency: no offer is tried first and nothing is tracked.
    openScene(GameNumber::IapStore, IapStoreCommand::create(2, ItemId::ContestTickets, 1));
}

void PBase::onTrophyShopButtonClick()
{
    playButtonEffect();
    openScene(GameNumber::DressStore, DressStoreCommand::create(TrophyStore, -1));
}

void PBase::onLotteryCardAddButtonClick(int itemId)
{
    // Both ends of the range count as lottery cards; other ids are ignored.
    if (itemId >= ItemId::FirstLotteryCard && itemId <= ItemId::LastLotteryCard) showItemAccess(itemId);
}

// --- replies ---

void PBase::onBuyStaminaCallback(int code, const Json* data, TipDialog* dialog)
{
    // Comes before the tests because each of them may return, and the cover would then stay up.
    hideCoverLayer();
    // Stamina is paid for in diamonds, so those are what the text says is lacking.
    if (code == NotEnough) return showTextTip(TextHelper::getItemNotEnoughFeedback(ItemId::Diamonds));
    // A reply of 0 without data counts as failed, since the amounts are read from it.
    if (code != 0 || !data) return tell(texts::DidNotWork);
    // The amounts come from the reply and not from the dialog: with "diamond" 20 and "stamina" 60,
    // 20 diamonds are taken and 60 stamina given.
    payItems({{ItemId::Diamonds, bounded::amount(data->getInt("diamond"))}});
    receiveItems({{ItemId::Stamina, bounded::amount(data->getInt("stamina"))}});
    if (dialog) dialog->closeDialog();
    tell("1113");
}

void PBase::onAddItemCallback(int code, int itemId, int count)
{
    hideCoverLayer();
    // count is a change and not a new total. Codes other than 0 and 9 neither change an item nor
    // show a text.
    if (code == 0) ItemDataManager::getInstance()->changeItemCount(itemId, count);
    if (code == Refused) tell(texts::DidNotWork);
}

// A video was watched for the free offer of stamina, gold or diamonds.
void PBase::onGetFreeVideoUnlocked(const std::string& key)
{
    if (key != "201" && key != "207" && key != "210") return;
    BrightmereHelper::trackSingleEvent("ads", {"0", "5", key, "", ""});
    // The key does not choose the purchase. s_lastGetFreeIapId does, so it must still hold the
    // offer whose video was watched.
    IapManager::getInstance()->internalPurchaseRequest(IapManager::s_lastGetFreeIapId);
}

// --- features that are still locked ---

bool PBase::lockFunctionButton(int functionId, QzSprite* button, int mode)
{
    // True means locked here, the reverse of onLockFunctionButtonClick. An unlocked button is not
    // touched, so an earlier dimming is not undone.
    if (FunctionConfigHelper::isFunctionUnlocked(functionId)) return false;
    // Only the look changes. The button can still be tapped, and its handler has to ask
    // onLockFunctionButtonClick.
    if (mode == 1)
        button->setGrayEnabled(true);
    else
        button->setOpacity(128);
    return true;
}

bool PBase::onLockFunctionButtonClick(int functionId)
{
    // True lets the caller go on with the click; false means that the player has been told which
    // task unlocks the feature.
    if (FunctionConfigHelper::isFunctionUnlocked(functionId)) return true;
    const int level = FunctionConfigHelper::getFunctionUnlockTask(functionId);
    showTextTip(TextHelper::fillIn("1167", {{"<level>", TaskConfigHelper::getTaskSerial(level)}}));
    return false;
}

void PBase::showEnergyExceedLimitTips(Node* parent, PBase* scene, std::function<void()> onConfirm)
{
    const auto confirm = [onConfirm = std::move(onConfirm)](TipDialog* dialog) {
        // Runs while the popup is still open, and may be empty. If no popup can be made, onConfirm
        // is never called.
        if (onConfirm) onConfirm();
        dialog->closeAndPlayCloseEffect();
    };
    const auto close = [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); };
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(StaminaOverflows, scene, confirm, close))
        popup->show(parent);
}
