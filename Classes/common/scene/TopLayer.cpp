/*
 * Fills a strip of currency displays from a JSON layout and leads taps on it to the handlers of
 * the bound scene. Nodes are found by slot name plus suffix: "_layer" and "_add" take taps,
 * "_label" shows the amount. bindScene() has to come before adaptOnResolution() and before taps,
 * since both go through scene_. Amounts leave out the prizes in heldBack_, and an explicit list in
 * currencies_ replaces the fixed link between item and slot.
 */
#include "Classes/common/scene/TopLayer.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// The position in the list picks the slot, whatever the slot is called: with two ids the first
// goes to "diamond", the second to "gold", and "stamina" stays hidden.
constexpr const char* slots[] = {"diamond", "gold", "stamina"}; // as an explicit list fills them
// These layers shift sideways together on wide screens, and showCurrencyList() hides them all
// before it shows the ones it needs.
constexpr const char* movable[] = {"diamond_layer", "gold_layer", "stamina_layer", "crown_layer", "giftcard_layer"};

} // namespace

TopLayer::TopLayer() = default;
TopLayer::~TopLayer() = default;

TopLayer* TopLayer::create() { return engine::create<TopLayer>(); }

bool TopLayer::init()
{
    layout_ = QzLayerJson::create("game/json/UI/System/toplayer/toplayer.json");
    return layout_;
}

void TopLayer::bindScene(PBase* scene)
{
    scene_ = scene;
    const bool isLottery = scene->getGameNumber() == GameNumber::Lottery;
    // In the lottery the gift cards take the place of stamina. The crown layer starts hidden in
    // either case.
    setLotteryCardLayerVisible(isLottery);
    setStaminaLayerVisible(!isLottery);
    setCrownLayerVisible(false);
    if (isLottery) {
        // The item is read from the layer's tag at the time of the tap, so a later
        // initLotteryCardData() changes where the button leads without wiring it again.
        const auto showAccess = [this](Node*, QzTouchEvent&) {
            scene_->onLotteryCardAddButtonClick(static_cast<int>(layout_->getSubBase("giftcard_layer")->getUserTag()));
        };
        wire("giftcard", showAccess);
    }
    initStaminaData();
    initGoldData();
    initDiamondData();
    for (const auto& [slot, itemId] : {std::pair("stamina", ItemId::Stamina), std::pair("gold", ItemId::Gold),
                                       std::pair("diamond", ItemId::Diamonds)})
        wire(slot, [this, itemId](Node*, QzTouchEvent&) { onCurrencyAddButtonClick(itemId); });
    if (QzSprite* back = layout_->getSubSprite("back_button"))
        PBase::setDressUpButtonTouchEvents(back, [this](Node*, QzTouchEvent&) { scene_->onBackButtonClick(); });

    layout_->useAnchor(0.5f, 0.5f);
    layout_->setPosition(scene->contentSize().width / 2, scene->contentSize().height / 2);
    scene->addChild(layout_);
    // Needs scene_ for the top margin, so it can't run before the scene is stored.
    adaptOnResolution();
}

// The whole display leads to the store, its button as well.
void TopLayer::wire(const std::string& slot, const QzBase::TouchCallback& onClick)
{
    // Layer and add button are looked up separately, so a slot that has just one of them still
    // works.
    if (QzLayer* layer = layout_->getSubLayer(slot + "_layer")) {
        layer->noClickMoveEffect();
        layer->setOnClick(onClick);
    }
    if (QzSprite* add = layout_->getSubSprite(slot + "_add")) {
        PBase::enlargeButtonTouchRect(add, 2, 2);
        PBase::setDressUpButtonTouchEvents(add, onClick);
    }
}

void TopLayer::adaptOnResolution()
{
    // Half of the extra room lies on each side. With 200 by 100 to spare and a top margin of 30,
    // the strip rises by 50 - 30 = 20, the back button goes 100 left and the currencies 100 right.
    // Distances are added to the saved positions, not the current ones, so they don't add up over
    // several calls.
    const float aside = roomBeyondDesign().width / 2, above = roomBeyondDesign().height / 2;
    const auto moveBy = [this](const char* name, Vec2 distance) {
        if (QzBase* node = layout_->getSubBase(name))
            node->nodeInstance()->setPosition(node->getSavedPosition() + distance);
    };
    moveBy("top_layer", {0, above - scene_->marginTop()});
    moveBy("back_button", {-aside, 0});
    for (const char* name : movable) moveBy(name, {aside, 0});
}

// --- an explicit list ---

void TopLayer::setShown(bool shown) { layout_->setVisible(shown); }

void TopLayer::showCurrencyList(const std::vector<int>& itemIds)
{
    // A list that isn't empty makes refreshCurrency() look for items here alone. An empty one
    // hides the layers and brings back the fixed slots there.
    currencies_ = itemIds;
    for (const char* name : movable) setVisible(name, false);
    // Ids beyond the third are ignored.
    for (std::size_t i = 0; i < std::min(itemIds.size(), std::size(slots)); ++i) {
        const std::string slot = slots[i];
        const int itemId = itemIds[i];
        setVisible(slot + "_layer", true);
        setLabel(slot, amount(itemId));
        if (QzSprite* icon = layout_->getSubSprite(slot + "_icon")) {
            // The drawn height is taken before the picture changes, so that the new one fills the
            // same height: 40 drawn and a new picture of 80 give a scale of 0.5.
            const float height = icon->boundingBox().height;
            if (PBase::initItemIcon(icon, itemId)) icon->setScale(height / icon->contentSize().height);
        }
        wire(slot, [this, itemId](Node*, QzTouchEvent&) { onCurrencyAddButtonClick(itemId); });
    }
}

void TopLayer::onCurrencyAddButtonClick(int itemId)
{
    switch (itemId) {
    case ItemId::Diamonds:
        return scene_->onBuyDiamondButtonClick();
    case ItemId::Gold:
        return scene_->onBuyGoldButtonClick();
    case ItemId::Stamina:
        return scene_->onBuyStaminaButtonClick();
    default:
        scene_->showItemAccess(itemId);
    }
}

// --- amounts ---

int TopLayer::shownCount(int itemId) const
{
    // Each held-back entry counts, also several of one item: 500 owned with 100 and 50 held back
    // shows 350.
    int count = owned(itemId);
    for (const ItemCount& prize : heldBack_)
        if (prize.itemId == itemId) count -= prize.count;
    return count;
}

std::string TopLayer::amount(int itemId) const
{
    const int count = shownCount(itemId);
    // The maximum goes through shownCount() too, so a held-back rise of it stays hidden as well.
    return itemId == ItemId::Stamina ? outOf(count, shownCount(ItemId::MaxStamina))
                                     : TextHelper::getCurrencyDisplay(count);
}

void TopLayer::holdBack(std::vector<ItemCount> prizes)
{
    // After the swap prizes has the former list. Both lists are refreshed, so that newly held
    // amounts drop and released ones appear. The swap comes first because the labels are computed
    // from heldBack_.
    heldBack_.swap(prizes);
    for (const auto* list : {&heldBack_, &prizes})
        for (const ItemCount& prize : *list) refreshCurrency(prize.itemId);
}

void TopLayer::refreshCurrency(int itemId)
{
    for (std::size_t i = 0; i < std::min(currencies_.size(), std::size(slots)); ++i)
        if (currencies_[i] == itemId) setLabel(slots[i], amount(itemId));
    // With an explicit list, items that aren't on it change nothing.
    if (!currencies_.empty()) return;
    switch (itemId) {
    case ItemId::Gold:
        return initGoldData();
    case ItemId::Diamonds:
        return initDiamondData();
    case ItemId::Stamina:
    // The stamina label shows both numbers, so a change of either rewrites it.
    case ItemId::MaxStamina:
        return initStaminaData();
    case ItemId::HeartValue:
        return initHeartValueData();
    default:
        break;
    }
}

void TopLayer::setLabel(const std::string& slot, const std::string& text)
{
    if (QzLayer* placeholder = layout_->getSubLayer(slot + "_label"))
        UILabelHelper::reloadLabelWithLayerTemplate(placeholder, text);
}

void TopLayer::initGoldData() { setLabel("gold", amount(ItemId::Gold)); }
void TopLayer::initDiamondData() { setLabel("diamond", amount(ItemId::Diamonds)); }
void TopLayer::initStaminaData() { setLabel("stamina", amount(ItemId::Stamina)); }
// Crowns, trophies and heart value share the "crown" label; the last one written is what shows.
void TopLayer::initCrownData() { setLabel("crown", std::to_string(shownCount(ItemId::Crowns))); }
void TopLayer::initTrophyData() { setLabel("crown", std::to_string(shownCount(ItemId::Trophies))); }
void TopLayer::initHeartValueData() { setLabel("crown", std::to_string(shownCount(ItemId::HeartValue))); }

void TopLayer::initLotteryCardData(int itemId)
{
    setLabel("giftcard", std::to_string(shownCount(itemId)));
    PBase::initItemIcon(layout_->getSubSprite("giftcard_icon"), itemId);
    // The tap handler from bindScene() reads this tag to know which card is meant.
    if (QzLayer* layer = layout_->getSubLayer("giftcard_layer")) layer->setUserTag(static_cast<float>(itemId));
}

void TopLayer::setTokenLayerIconView(int itemId)
{
    QzSprite* icon = layout_->getSubSprite("crown_icon");
    if (!icon) return;
    // Keeps the drawn height of the icon across the change of picture, as showCurrencyList() does.
    const float height = icon->boundingBox().height;
    if (PBase::initItemIcon(icon, itemId)) icon->setScale(height / icon->contentSize().height);
}

// --- what is to be seen ---

void TopLayer::setVisible(const std::string& name, bool visible)
{
    if (Node* node = layout_->getSubNode(name)) node->setVisible(visible);
}

void TopLayer::setGoldLayerVisible(bool visible) { setVisible("gold_layer", visible); }
void TopLayer::setDiamondLayerVisible(bool visible) { setVisible("diamond_layer", visible); }
void TopLayer::setStaminaLayerVisible(bool visible) { setVisible("stamina_layer", visible); }
void TopLayer::setCrownLayerVisible(bool visible) { setVisible("crown_layer", visible); }
void TopLayer::setLotteryCardLayerVisible(bool visible) { setVisible("giftcard_layer", visible); }

QzBase* TopLayer::getBackBtn() const { return layout_->getSubBase("back_button"); }

QzLayerJson* TopLayer::layout() const { return layout_; }
