/*
 * Chooses, shows and offers the picture behind the figure. A tap on an owned entry stores the
 * choice and slides the picture in; one on an entry that can be had opens the offer, which only
 * shows the background and hides the controls. Closing the offer goes back to whatever
 * roomBackground returns, so a purchase has to be stored before that. m_hiddenNodes and
 * m_figurePlace keep what must be restored afterwards.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/game/scene/dressup/BuyRoomBgItemLayer.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

// What is behind her. The player sees a background that she doesn't own as it would be: without the wardrobe, the
// figure in the middle.
namespace {

constexpr float SlideTime = 0.5f, StepTime = 0.2f;
// Marks the figure's moves, so that a new one can stop the one before.
constexpr int StepAction = 211;

} // namespace

int RoomBase::roomBackground()
{
    // The default stands unless a stored choice is written over it.
    int background = DefaultBackground;
    DataManager::getInstance()->getRoomBackground(background);
    return background;
}

void RoomBase::setRoomBackground(int itemId) { DataManager::getInstance()->setRoomBackground(itemId); }

void RoomBase::initBackground()
{
    auto* background = need<QzSprite>("dressup_bg");
    loadRoomBgImage(roomBackground(), background);
    background->noClickMoveEffect();
    background->setOnClick([this](Node*, QzTouchEvent& event) { onBackgroundClick(event); });
}

void RoomBase::showBackground(int itemId)
{
    loadRoomBgImage(itemId, need<QzSprite>("dressup_bg"));
    AudioHelper::getInstance()->playGameBgMusic(TaskConfigHelper::getRoomBgMusicKey(itemId), false);
}

void RoomBase::onBgEntryClicked(RoomScrollItem* entry)
{
    auto* background = dynamic_cast<RoomBgItem*>(entry->getItemBase());
    // onBackgroundClick asks with the same key, so the tap that opens an offer and the one that
    // closes it share one time limit.
    if (!background || m_isBackgroundSliding || !QzUtils::canClick("click_bg_entry", 500)) return;
    playButtonEffect();
    // Not owned: it is offered if it can be had, otherwise the tap only makes its sound. Nothing
    // is stored either way.
    if (background->count < 1) {
        constexpr int FoundElsewhere = 2;
        if (background->isForSale() || background->getType == FoundElsewhere) showBuyBgEntryLayer(background);
        return;
    }
    if (entry->getSelectStatus()) return;
    setRoomBackground(background->id);
    m_pRoomMenu->getCurViewRoomScrollLayer()->setSelectStatus(entry, true);
    slideBackgroundIn(background->id);
}

void RoomBase::slideBackgroundIn(int itemId)
{
    // Bars further taps on entries until the new picture has arrived. A second slide in between
    // would take a position on the way for the place of rest.
    m_isBackgroundSliding = true;
    auto* picture = need<QzSprite>("dressup_bg");
    // Copied before showBackground changes the picture, so the copy still shows the former one.
    Node* former = picture->clone(false, true)->nodeInstance();
    picture->parent()->addChild(former, picture->zOrder());
    showBackground(itemId);
    // The width is the one on screen, scale included. With rest at x = 500 and a width of 1000,
    // the new picture starts at 1500 while the former leaves for -500; both take SlideTime, so
    // their edges stay together.
    const Vec2 rest = picture->position(), width{picture->contentSize().width * picture->scaleX(), 0};
    picture->setPosition(rest + width);
    picture->runAction(
        act::sequence({act::moveTo(SlideTime, rest), act::call([this] { m_isBackgroundSliding = false; })}));
    former->runAction(act::sequence({act::moveTo(SlideTime, rest - width), act::removeSelf()}));
}

// --- backgrounds to have ---

void RoomBase::showBuyBgEntryLayer(RoomBgItem* background)
{
    if (m_pBuyBgLayer) return;
    // The id is captured by value, so the callback doesn't need the item to be there still when
    // the purchase is made.
    m_pBuyBgLayer =
        BuyRoomBgItemLayer::offer(this, background, [this, id = background->id] { onBackgroundBought(id); });
    if (!m_pBuyBgLayer) return;

    m_hiddenNodes = hideControls();
    // It may be among the nodes just hidden, but the player needs it to leave the offer.
    need<Node>("back_button")->setVisible(true);
    // Shown, not stored: roomBackground still gives the former choice, which hideBuyBgEntryLayer
    // returns to.
    showBackground(background->id);
    moveFigureToMiddle();
}

bool RoomBase::hideBuyBgEntryLayer()
{
    if (!m_pBuyBgLayer) return false;
    m_pBuyBgLayer->removeFromParent();
    m_pBuyBgLayer = nullptr;
    // Only nodes that hideControls itself hid come back. The member is emptied at once, ready for
    // the next offer.
    for (const Ref<Node>& node : std::exchange(m_hiddenNodes, {})) node->setVisible(true);
    showBackground(roomBackground());
    moveFigureBack();
    return true;
}

std::vector<Node*> RoomBase::controls()
{
    std::vector<Node*> controls;
    for (const Ref<Node>& node : sceneJson()->children())
        if (node != need<Node>("dressup_bg") && node != m_pRoomModel) controls.push_back(node);
    return controls;
}

std::vector<Ref<Node>> RoomBase::hideControls()
{
    std::vector<Ref<Node>> hidden;
    for (Node* control : controls()) {
        // What was out of sight already is left out of the list, or closing the offer would bring
        // it up.
        if (!control->isVisible()) continue;
        control->setVisible(false);
        hidden.emplace_back(control);
    }
    return hidden;
}

void RoomBase::moveFigureToMiddle(std::function<void()> onArrived)
{
    // Kept only once, so a second call, or one while she is still on her way back, doesn't take
    // her present position for her place. From x = 300 she goes to 640 in a layout 1280 wide, and
    // 300 remains the way back.
    if (!m_figurePlace) m_figurePlace = m_pRoomModel->position();
    moveFigure({sceneJson()->contentSize().width / 2, m_figurePlace->y}, std::move(onArrived));
}

void RoomBase::moveFigureBack()
{
    // The place is forgotten on arrival only. If she is sent to the middle again before that, it
    // is still known.
    if (m_figurePlace) moveFigure(*m_figurePlace, [this] { m_figurePlace.reset(); });
}

void RoomBase::moveFigure(Vec2 place, std::function<void()> onArrived)
{
    // Stopping the former move also drops its onArrived, which is the last step of the same
    // sequence.
    m_pRoomModel->stopActionsByTag(StepAction);
    m_pRoomModel->runAction(act::sequence({act::moveTo(StepTime, place), act::call(std::move(onArrived))}))
        ->setTag(StepAction);
}

void RoomBase::showShortage(int itemId, int zOrder)
{
    updateEnterCommand(0); // the player may leave for the shop
    CommonGameDialog::showShortage(this, itemId, zOrder);
}

void RoomBase::onBackgroundBought(int itemId)
{
    // Has to come before hideBuyBgEntryLayer, which shows what roomBackground returns and would
    // otherwise bring back the former picture.
    setRoomBackground(itemId);
    m_pRoomMenu->refreshList();
    // After the refresh, so that it is the new list that scrolls to the item.
    if (RoomScrollLayer* list = m_pRoomMenu->getCurViewRoomScrollLayer()) list->scrollToItemById(itemId);
    hideBuyBgEntryLayer();
}
