/*
 * Runs the frame of the clothes store: fitting the layout to the screen, showing the right
 * currency, entering and leaving, and finding cells for guides. init() loads the layout first,
 * because the later steps look up their nodes in it. With a command, opening a shop is left to
 * executeEnterCommand(). updateEnterCommand() writes such a command back, so that the shop, the
 * bag and either the open cart or the selection can be restored. storeType_ decides which money is
 * shown and what a tap on it does.
 */
#include "Classes/game/scene/store/DressStore.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"
#include "Classes/game/scene/store/ShopCartDialog.h"
#include "Classes/game/scene/store/SynthesizeDialog.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "config/ConfigColumns.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr char GuideName[] = "DressStore";
constexpr int LeaveTheBag = 1117, LeaveTheBagZ = 2050; // a popup

// Null for an id that the table doesn't list.
StoreCell* inView(StoreTable* table, int id)
{
    StoreCell* cell = table->getItemById(id);
    if (!cell) return nullptr;
    const Rect box = cell->boundingBox(), view = table->getViewRect();
    // Two opposite corners decide whether the whole cell is seen. They are moved in by 1 so that a
    // cell flush with the edge counts: for one from 0 to 100, the points 1 and 99 are tested.
    const auto isSeen = [&](Vec2 corner) { return view.contains(table->toNode(cell->parent()->toWorld(corner))); };
    if (!isSeen(box.origin() + Vec2{1, 1}) || !isSeen({box.right() - 1, box.top() - 1}))
        table->scrollToItemByIndex(table->indexOf(id));
    return cell;
}

} // namespace

PBase* createDressStore(SceneEnterCommand* command)
{
    return engine::create<DressStore>(commandAs<DressStoreCommand>(command));
}

// --- the screen ---

bool DressStore::init(const DressStoreCommand* command)
{
    if (!PBase::init()) return false;
    initSceneJson("game/json/UI/System/shop/generalshop.json");
    if (!m_sceneJson) return false;
    adaptOnResolution();
    initPreviewModel();
    tipsHelper_.init(m_sceneJson);
    initShelves();
    initMysteryViews();
    onButton("general_shop_bag_btn", [this] { onShopBagButtonEvent(); });
    // Stays disabled until shortly after the scene is entered, when onEntered() enables it.
    need<QzSprite>("general_shop_bag_btn")->setEnabled(false, true);
    onButton("fliter_btn", [this] { onDressFilterBtnClicked(); });
    onButton("reset_btn", [this] {
        playButtonEffect();
        onResertButtonEvent();
    });
    initTopDisplay();
    initTokenLayer();
    // Without a command executeEnterCommand() opens no shop, so the first one is chosen here.
    if (!command) {
        changeShop(DressStoreType::Boutique);
        setSelectedItemByItemId(0);
    }
    return true;
}

void DressStore::adaptOnResolution()
{
    const Size layout = m_sceneJson->contentSize();
    // Half of the extra height lies above the layout, half below. With a screen of 1480, a layout
    // of 1280 and a bottom margin of 30, beyond is 100 and below 70. If pushedFromAbove() gives
    // 20, the areas gain 50. On a short screen below stops at 0, and more can turn negative, which
    // shrinks them.
    const float beyond = (m_visibleSize.height - layout.height) / 2, aside = (m_visibleSize.width - layout.width) / 2;
    const float below = std::max(0.f, beyond - m_marginBottom);
    const float more = below - pushedFromAbove(*this, 40);
    shift(need<Node>("tab_layer"), {0, m_marginBottom - beyond});
    shift(need<Node>("shelf_layer"), {aside / 2, -below}); // the figure stays on her pedestal
    for (const char* name : {"shelf_bg", "item_rect", "general_item_rect", "menu_rect"}) {
        auto* area = need<Node>(name);
        area->setContentSize({area->contentSize().width, area->contentSize().height + more});
        // A node grows around its anchor, so this shift keeps the lower edge in place: with an
        // anchor of 0.5 and 50 more, the area moves up by 25.
        shift(area, {0, more * area->anchor().y});
    }
    for (const char* name : {"title_bg", "title_text_label", "fliter_btn", "mysteryshop_item_rect"})
        shift(need<Node>(name), {0, more});
    for (const char* name : {"all_get_layer", "mysteryshop_offers"}) shift(need<Node>(name), {0, more / 2});
}

void DressStore::initPreviewModel()
{
    auto* place = need<Node>("model");
    place->setVisible(false);
    previewModel_ = RoomModel::create();
    // The hidden placeholder lends its transform, which fits because the model joins the same
    // parent.
    copyNodeTransform(previewModel_, place);
    place->parent()->addChild(previewModel_);
}

// --- money ---

void DressStore::initTokenLayer()
{
    if (TopLayer* bar = getTopLayer())
        bar->setOnTokenClick([this](Node*, QzTouchEvent&) { onTokenAddBtnClickEvent(); });
}

void DressStore::showMoney()
{
    TopLayer* bar = getTopLayer();
    if (!bar) return;
    // Relies on the order of the enum: shops from Crown upward are paid in tokens, and the token
    // replaces gold, diamonds and stamina in the bar. A new shop has to take its place in the enum
    // accordingly.
    const bool takesTokens = storeType_ >= DressStoreType::Crown;
    bar->setCrownLayerVisible(takesTokens);
    bar->setDiamondLayerVisible(!takesTokens);
    bar->setGoldLayerVisible(!takesTokens);
    bar->setStaminaLayerVisible(!takesTokens);
    if (takesTokens) bar->setTokenLayerIconView(money());
    if (storeType_ == DressStoreType::Crown) bar->initCrownData();
    if (storeType_ == DressStoreType::Trophy) bar->initTrophyData();
    if (storeType_ == DressStoreType::HeartValue) bar->initHeartValueData();
}

void DressStore::onTopDisplayUpdated(int itemId)
{
    PBase::onTopDisplayUpdated(itemId);
    if (isTokenItem(itemId)) showMoney();
}

void DressStore::onTokenAddBtnClickEvent()
{
    if (storeType_ == DressStoreType::Crown) return openSynthesizeDialog(this);
    CommonGameDialog::showShortage(this, money());
}

// --- coming and going ---

void DressStore::defEnterEvent()
{
    PBase::defEnterEvent();
    listen("EVENT_REFRESH_STOREITEM", [this](Event&) { onSalesChanged(); });
    listen("EVENT_LATE_ANSWER", [this](Event&) { onLateAnswer(); });
}

void DressStore::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<DressStoreCommand>(enterCommand());
    if (!command) return;
    shopBag_.restore(command->bag);
    // A shop that has no tab falls back to the Boutique, and the command's item is dropped with
    // it.
    const bool hasTab = tabMenu_->indexOf(command->store) >= 0;
    changeShop(hasTab ? static_cast<DressStoreType>(command->store) : DressStoreType::Boutique);
    tabMenu_->scrollToItemByIndex(tabMenu_->getSelectedIndex());
    if (storeType_ == DressStoreType::Mystery)
        openMysteryShop();
    else
        setSelectedItemByItemId(hasTab ? command->itemId : 0);
    // Comes last, so that the cart opens after its shop is in place. Zero stands for no cart.
    if (command->cartStore > 0) showShopCartDialog(static_cast<DressStoreType>(command->cartStore));
}

void DressStore::onEntered()
{
    PBase::onEntered();
    runActionDelay(1, [this] { need<QzSprite>("general_shop_bag_btn")->setEnabled(true, true); });
    GuideModel::viewAppeared(GuideName, this);
}

void DressStore::onLeave()
{
    GuideModel::viewLeft(GuideName, this);
    PBase::onLeave();
}

void DressStore::updateEnterCommand(int)
{
    auto* command =
        DressStoreCommand::create({.store = static_cast<int>(storeType_), .itemId = 0, .bag = shopBag_.stored()});
    // An open cart wins over the selection: itemId then stays 0, and the cart is reopened on its
    // current tab.
    if (const ShopCartDialog* cart = openCart())
        command->cartStore = static_cast<int>(cart->currentTab());
    else if (const StoreCell* selected = itemTable_->getSelectedItem())
        command->itemId = selected->getItemId();
    SceneManager::getInstance()->updateTopEntryCommand(GameNumber::DressStore, command);
}

void DressStore::onBackButtonClick()
{
    if (shopBag_.isEmpty()) return leaveStore();
    PopupDialog* question = CommonGameDialog::createCommonTipsDialog(
        LeaveTheBag, this, [this](TipDialog*) { leaveStore(); },
        [](TipDialog* popup) { popup->closeAndPlayCloseEffect(); });
    if (!question) return;
    question->show(this, LeaveTheBagZ);
    question->setClickOutsideCloseByTipModalDialog(true);
}

// A room below opens the list of what was bought last.
void DressStore::leaveStore()
{
    bringToRoomBelow(lastBoughtItemId_);
    // Names the base on purpose: this class's own onBackButtonClick() would ask about the bag
    // again.
    PBase::onBackButtonClick();
}

void DressStore::trackShareEvent(int step)
{
    enum { Opened = 0, Shared = 1, Rewarded = 4 };
    const std::string store = BrightmereHelper::getShareSource(getGameNumber());
    const std::string shop = storeType_ == DressStoreType::Crown || storeType_ == DressStoreType::Trophy ? "3" : "2";
    // Opening is counted for both the shop and the store, sharing for the store alone, the reward
    // for the shop alone. Other steps send nothing.
    if (step == Opened)
        BrightmereHelper::trackEvent({BrightmereEvent("share", {shop, "0"}), BrightmereEvent("share", {store, "0"})});
    if (step == Shared) BrightmereHelper::trackSingleEvent("share", {store, "1"});
    if (step == Rewarded) BrightmereHelper::trackSingleEvent("share", {shop, "1"});
}

// --- guides ---

QzBase* DressStore::getCategoryBtn(const std::string& dressTypeName) const
{
    // The guide's type name is turned into a menu category, whose number is the cell's id.
    return inView(categoryMenu_, static_cast<int>(DressTypeToSideDressType(StringTypeToDressType(dressTypeName))));
}

QzBase* DressStore::getDressBtn(const std::string& itemId) const { return inView(itemTable_, leadingInt(itemId)); }

QzBase* DressStore::getDressBuyBtn(const std::string& itemId) const
{
    // Going through getDressBtn() scrolls the cell into view first. A missing cell stays null
    // through the cast.
    auto* cell = dynamic_cast<DressStoreScrollItem*>(getDressBtn(itemId));
    return cell ? cell->getBuyButton() : nullptr;
}

QzBase* DressStore::getBackBtn() const { return getTopLayer() ? getTopLayer()->getBackBtn() : nullptr; }
