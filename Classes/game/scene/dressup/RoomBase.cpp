/*
 * Dresses the figure with single items or whole outfits and keeps the wardrobe's marks and the
 * undo records in step with her. Changes go straight to the model; update then compares it with
 * m_shownOutfit, saves a record if the change may be undone, and calls onItemChanged. When the
 * player's belongings change, takeOffWhatIsGone checks a copy of the outfit and loads it again
 * only if something had to go. Menu and model must be set before the room is entered, since the
 * listeners and update work on both.
 */
#include "Classes/game/scene/dressup/RoomBase.h"

#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Events.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

// The menu has opened an item's list by then.
constexpr float WearDelay = 0.6f, TakeOffDelay = 0.3f;

// New clothes are new until they were tried.
void markAsSeen(int itemId)
{
    DressItem* dress = ItemDataManager::getInstance()->getDressById(itemId);
    if (dress && dress->isNewItem) dress->setIsNewItem(false, true);
}

// Placeholders pass without a look at the item data. Anything else must be known, owned at least
// once and not hidden.
bool isWearable(int itemId)
{
    const DressItem* dress = ItemDataManager::getInstance()->getDressById(itemId);
    return ClothesSet::isPlaceholder(itemId) || (dress && dress->count > 0 && !dress->isHide());
}

// Relies on the order of the DressType values: whatever is declared between Hair and Coat counts,
// both ends included.
bool coversBody(DressType slot) { return slot >= DressType::Hair && slot <= DressType::Coat; }

} // namespace

// --- building ---

bool RoomBase::addRoomMenu(RoomMenuLayer* menu, int zOrder)
{
    m_pRoomMenu = menu;
    if (!menu) return false;
    menu->useAnchor(1, 0.5f);
    menu->setPosition(sceneJson()->contentSize().width, sceneJson()->contentSize().height / 2);
    sceneJson()->addChild(menu, zOrder);
    return true;
}

void RoomBase::placeFigure(const Rect& area)
{
    const Size figure = RoomModel::ModelSize;
    // The smaller ratio wins, so neither side sticks out. A figure of 400 x 800 in an area of 300
    // x 400 gives 0.75 and 0.5, and is shown at 0.5.
    const float scale = std::min(area.width / figure.width, area.height / figure.height);
    m_pRoomModel->useAnchor(0.5f, 0);
    m_pRoomModel->setScale(scale);
    // The anchor is at her feet, so half of the scaled height is taken off to centre her. With the
    // area's centre at y = 500 and 800 * 0.5 = 400 in height, her feet are at 300.
    m_pRoomModel->setPosition(area.center().x, area.center().y - figure.height * scale / 2);
}

// --- towards the lookbook ---

bool RoomBase::leadsToLookBook() { return FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::LookBook); }

bool RoomBase::mayPostOutfit()
{
    if (!m_pRoomModel->outfit().checkIsDressClothes()) {
        tell("1005");
        return false;
    }
    showLookBookSlotLimitDialog(this);
    return hasFreeLookSlot();
}

// --- on stage ---

void RoomBase::defEnterEvent()
{
    PBase::defEnterEvent();
    listenForItem("EVENT_WEAR_CLOTH",
                  [this](int itemId) { afterListOpened(itemId, WearDelay, &RoomBase::dressClothes); });
    listenForItem("EVENT_TAKEOFF_CLOTH",
                  [this](int itemId) { afterListOpened(itemId, TakeOffDelay, &RoomBase::undressClothes); });
    listenForItem("EVENT_FASVORITES_REFRESH", [this](int itemId) { m_pRoomMenu->refreshScrollFavorites(itemId); });
    for (const char* event : OwnedChangedEvents)
        listen(event, [this](Event&) {
            // Clothes go before the list is built again, so that the list is refreshed after the
            // outfit was checked.
            takeOffWhatIsGone();
            m_pRoomMenu->refreshList();
        });
}

void RoomBase::listenForItem(const char* event, std::function<void(int)> handler)
{
    listen(event, [handler = std::move(handler)](Event& event) {
        // An event that carries no int is ignored.
        if (const int* itemId = event.get<int>()) handler(*itemId);
    });
}

void RoomBase::afterListOpened(int itemId, float delay, void (RoomBase::*change)(int))
{
    m_pRoomMenu->showDefaultItemMenu(itemId);
    // The call through the member pointer is virtual, so a room that overrides dressClothes gets
    // its own version here too.
    runActionDelay(delay, [this, itemId, change] { (this->*change)(itemId); });
}

void RoomBase::onEntered()
{
    PBase::onEntered();
    scheduleUpdate();
}

void RoomBase::playGameBgMusic()
{
    // Reading the flag also clears it, so it counts for one start of the music only.
    const bool isReturning = std::exchange(AudioHelper::getInstance()->returnsToRoom, false);
    AudioHelper::getInstance()->playGameBgMusic(TaskConfigHelper::getRoomBgMusicKey(roomBackground()), !isReturning);
}

void RoomBase::onBackButtonClick()
{
    if (!m_isBackClicked) AudioHelper::getInstance()->playGameEffect("Common:button2");
    PBase::onBackButtonClick();
}

bool RoomBase::stepBack()
{
    // While a background is offered, a guide is running or the menu is at its top, there is
    // nothing to step back from here, and false tells the caller so.
    if (m_pBuyBgLayer || guideCommand() || m_pRoomMenu->menuStatus() == RoomMenuStatus::Main) return false;
    playButtonEffect();
    m_pRoomMenu->stepBack();
    return true;
}

void RoomBase::showSearchMenu(const DressLimitStruct& requirement, int index, int itemId)
{
    m_searchIndex = index;
    m_pRoomMenu->showSearchScroll(requirement, itemId);
}

// --- dressing ---

void RoomBase::dressClothes(int itemId)
{
    // The type is the id without its last four digits: 120034 / 10000 gives 12.
    const DressType slot = ItemTypeToDressType(itemId / 10000);
    m_pRoomModel->onModelItemChange(slot, itemId, slot == DressType::Top || slot == DressType::Bottom, true);
    m_pRoomModel->playItemChangeParticle(itemId);
    markAsSeen(itemId);
}

void RoomBase::undressClothes(int itemId)
{
    if (itemId == ClothesSet::defaultHair || itemId == ClothesSet::defaultMakeup) return;
    const DressType slot = ItemTypeToDressType(itemId / 10000);
    m_pRoomModel->onModelItemChange(slot, 0, coversBody(slot), true);
    markAsSeen(itemId);
}

void RoomBase::dressOutfit(const std::vector<int>& itemIds)
{
    // Starts from the default set, so a slot keeps its default when its piece is missing or not
    // owned. An empty list therefore dresses her in the defaults, without a message.
    ClothesSet outfit = ClothesSet::getDefaultSet();
    bool isComplete = true;
    for (const int itemId : itemIds) {
        // Placeholders are no pieces to own, so they don't make the outfit incomplete.
        if (ClothesSet::isPlaceholder(itemId)) continue;
        const bool isOwned = owns(itemId);
        isComplete &= isOwned;
        if (!isOwned) continue;
        DressingRules::changeItem(outfit, ItemTypeToDressType(itemId / 10000), itemId, false);
        markAsSeen(itemId);
    }
    m_pRoomModel->loadClothesSet(outfit, false, true);
    if (!isComplete) tell("1016");
}

bool RoomBase::checkClothesSet(ClothesSet& outfit, const std::vector<int>& lentItems)
{
    const ClothesSet defaults("");
    bool isComplete = true, isPairBroken = false;
    for (const DressType slot : outfit.getKeyList()) {
        const int itemId = outfit.getItem(slot);
        // Lent items pass even when they are hidden or not owned.
        if (isWearable(itemId) || std::ranges::find(lentItems, itemId) != lentItems.end()) continue;
        isComplete = false;
        isPairBroken |= slot == DressType::Top || slot == DressType::Bottom;
        // A slot that has a default falls back to it; the others are left empty.
        if (defaults.isItemInClothesSet(slot))
            outfit.setItem(slot, defaults.getItem(slot));
        else
            outfit.removeItem(slot);
    }
    // Judged after the loop, because the other half may be looked at before or after the broken
    // one. If she owns the top but not the bottom, both go and the default dress takes their
    // place.
    if (!isPairBroken) return isComplete;
    outfit.removeItem(DressType::Top);
    outfit.removeItem(DressType::Bottom);
    outfit.setItem(DressType::Dress, ClothesSet::defaultDress);
    return false;
}

void RoomBase::arriveIn(const ClothesSet& outfit, bool isComplete)
{
    if (!isComplete) tell("1016");
    // forgetDressRecords records what the model wears at that moment, so it is handed to the load
    // as a callback instead of being called here.
    m_pRoomModel->loadClothesSet(outfit, true, true, whileShown([this] { forgetDressRecords(); }));
}

void RoomBase::takeOffWhatIsGone()
{
    // A copy, so the model stays as it is until arriveIn loads the checked outfit. If nothing had
    // to go, there is no reload and the undo records survive; otherwise arriveIn has them started
    // anew.
    ClothesSet outfit = m_pRoomModel->outfit();
    if (!checkClothesSet(outfit, borrowedItems(outfit))) arriveIn(outfit, false);
}

// --- what she wears is shown everywhere ---

void RoomBase::update(float elapsed)
{
    PBase::update(elapsed);
    const RoomScrollLayer* list = m_pRoomMenu->getCurViewRoomScrollLayer();
    // What she puts on from a list that is for trying is shown like any other change but leaves no
    // undo record.
    followOutfit(!list || !list->isForTrying());
    watchPress(elapsed);
}

void RoomBase::followOutfit(bool canBeUndone)
{
    const ClothesSet& outfit = m_pRoomModel->outfit();
    // This is how nearly every frame ends, so the marks and buttons are only worked on after a
    // change.
    if (outfit == m_shownOutfit) return;
    // Skins aren't undone.
    if (canBeUndone && outfit.clothesMap() != m_shownOutfit.clothesMap()) m_pRoomModel->saveDressRecord();
    // Also reached by changes that left no record, such as a new skin, since the lists must show
    // those too.
    refreshOutfit();
}

void RoomBase::refreshOutfit()
{
    // Set before onItemChanged: should an override dress her differently, the next frame still
    // finds a difference and follows it.
    m_shownOutfit = m_pRoomModel->outfit();
    onItemChanged();
}

void RoomBase::onItemChanged()
{
    m_pRoomMenu->setScrollSelectedByClothesSet(m_pRoomModel->outfit());
    m_pRoomMenu->showUndoButtons(m_pRoomModel->hasPrevDressRecord(), m_pRoomModel->hasNextDressRecord());
}

void RoomBase::forgetDressRecords()
{
    m_pRoomModel->clearDressRecord();
    // The present outfit has to be the first record, because followOutfit saves an outfit only
    // after it was put on. With A saved here and B worn next, the records are A, B, and undoing
    // leads back to A.
    m_pRoomModel->saveDressRecord();
    // Makes this outfit the shown one, so that the next update doesn't save it a second time.
    refreshOutfit();
}
