/*
 * Turns touches on wardrobe entries, and taps on the buttons and the background, into changes of
 * the figure. A touch runs from onDressEntryTouchAble through moves to onDressEntryTouchEnded,
 * while watchPress, called in each update, counts how long the finger rests and opens the tip.
 * m_pressedItemId links them: 0 means that no press is being timed. Most handlers just change the
 * model and leave the marks and undo records to followOutfit; the undo buttons refresh them
 * themselves.
 */
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/game/scene/dressup/BuyRoomBgItemLayer.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/items/FavoritesModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "framework/bridge/QzUtils.h"

// What touches in the wardrobe do.
namespace {

constexpr float LongPress = 0.5f;
constexpr int TipZOrder = 3000, FavoritesFullPopup = 1131;

} // namespace

// --- clothes ---

// Parts of an entry may stand outside it.
bool RoomBase::isInListView(const QzTouchEvent& event) const
{
    RoomScrollLayer* list = m_pRoomMenu->getCurViewRoomScrollLayer();
    return list && list->containsTouchLocation(event.touch);
}

bool RoomBase::onDressEntryTouchAble(RoomScrollItem* entry, QzTouchEvent& event)
{
    if (!isInListView(event)) return false;
    // Must come before the next line, because it also sets m_pressedItemId to 0.
    releaseEntry(); // an earlier touch may have left a tip
    m_pressedItemId = entry->itemId();
    m_pressTime = 0;
    return true;
}

void RoomBase::onDressEntryTouchMoved(RoomScrollItem*, QzTouchEvent& event)
{
    // Whoever drags the list doesn't look at an item.
    if (!event.isClick()) m_pressedItemId = 0;
}

bool RoomBase::isEntryClicked(const RoomScrollItem* entry, const QzTouchEvent& event)
{
    m_lastItemId = entry->itemId();
    // Read before releaseEntry hides the tip; afterwards each touch would look like a click
    // without one.
    const bool wasTipShown = m_pItemTipLayer && m_pItemTipLayer->isVisible();
    releaseEntry();
    return event.isClick() && !wasTipShown;
}

void RoomBase::onDressEntryTouchEnded(RoomScrollItem* entry, QzTouchEvent& event)
{
    if (!isEntryClicked(entry, event)) return;
    playButtonEffect();

    const bool isWearable = entry->getItemBase()->count > 0 || canBorrow(entry);
    // Asked first, so what she wears can be taken off even if it is neither owned nor lent.
    // Otherwise it is put on if owned or lent, and if not, the player sees where to get it.
    if (entry->getSelectStatus())
        undressClothes(entry->itemId());
    else if (isWearable)
        dressClothes(entry->itemId());
    else
        showWhereToGet(entry->itemId());
}

void RoomBase::releaseEntry()
{
    m_pressedItemId = 0;
    // The tip is only hidden, and showItemTipLayer fills the same one for the next item.
    if (m_pItemTipLayer) m_pItemTipLayer->setVisible(false);
}

void RoomBase::watchPress(float elapsed)
{
    if (m_pressedItemId == 0) return;
    // True up to the one frame in which the time passes LongPress. From 0.49 with 0.02 elapsed it
    // becomes 0.51, and the tip opens; in the next frame wasShort is false, so one press opens one
    // tip and is tracked once.
    const bool wasShort = m_pressTime <= LongPress;
    m_pressTime += elapsed;
    if (!wasShort || m_pressTime <= LongPress) return;
    showItemTipLayer(m_pressedItemId);
    AppsflyerHelper::trackEvent("longtouchtips");
}

void RoomBase::showItemTipLayer(int itemId)
{
    // Skins and outfits are no items.
    if (!ItemDataManager::getInstance()->getItemById(itemId)) return;
    if (!m_pItemTipLayer) {
        m_pItemTipLayer = ItemDetail::create(this, itemId, 1, RibbonType::None, ButtonType::None);
        // Without a tip layer the press just stays without effect, and the next long press tries
        // again.
        if (!m_pItemTipLayer) return;
        addChild(m_pItemTipLayer, TipZOrder);
    }
    m_pItemTipLayer->reload(itemId, 1);
    m_pItemTipLayer->setPosition(m_winSize.width / 2 - 50, m_winSize.height / 2);
    m_pItemTipLayer->setVisible(true);
}

void RoomBase::showWhereToGet(int itemId)
{
    showItemDetail(itemId, 1, ItemZ, PopsIn, RibbonType::None, ButtonType::Get);
}

void RoomBase::onDressEntryFavoriteClickEvent(RoomScrollItem* entry, QzTouchEvent& event)
{
    if (!isInListView(event)) return;
    playButtonEffect();
    // True means that the mark was changed and nothing is left to do. Otherwise the popup leads to
    // the list of favourites, where some can be removed.
    if (FavoritesModel::toggle(*entry->getItemBase())) return;

    PopupDialog* popup =
        CommonGameDialog::createCommonTipsDialog(FavoritesFullPopup, this, {}, [this](TipDialog* full) {
            full->closeDialog();
            m_pRoomMenu->clearFilter(); // all of them are in question
            m_pRoomMenu->showRoomScrollByRoomScrollType(RoomScrollType::Favorites);
        });
    if (!popup) return;
    popup->show(this);
    popup->setClickOutsideCloseByTipModalDialog(true);
}

// --- outfits and skins ---

void RoomBase::onOutfitEntryClicked(RoomScrollItem* entry)
{
    playButtonEffect();
    if (entry->getItemBase()->type != ItemBase::CustomOutfitType) {
        // Where there is no choice of models to show, the outfit is put on at once as its pieces
        // are.
        if (!m_pRoomMenu->showSelectionModelLayer(entry)) onOutfitSelectDefaultModelBtnClicked(entry);
    } else if (entry->getSelectStatus()) {
        // A second tap on a selected outfit of the player's own takes it off as a whole.
        m_pRoomModel->resetToDefault();
    } else {
        dressOutfit(outfitPieces(entry->getItemBase()));
        // Another box may hold the same.
        m_pRoomMenu->getCurViewRoomScrollLayer()->setSelectStatus(entry, true);
    }
}

void RoomBase::onOutfitSelectDefaultModelBtnClicked(RoomScrollItem* entry)
{
    dressOutfit(outfitPieces(entry->getItemBase()));
    m_pRoomMenu->showOutfitDetailsScroll(entry->itemId(), false);
}

void RoomBase::onOutfitSelectSpecialModelBtnClicked(RoomScrollItem* entry)
{
    const int outfitId = entry->itemId(), specialItem = OutfitConfigHelper::getSepcialModelItemId(outfitId);
    // An id of 0 or less means that no item is needed for the special model. If one is needed and
    // not owned, the selection closes and she keeps what she wears.
    if (specialItem > 0 && !owns(specialItem)) {
        m_pRoomMenu->hideSelectionModelLayer();
        return showWhereToGet(specialItem);
    }
    dressOutfit(OutfitConfigHelper::getOutfitSpecailModelClothes(outfitId));
    m_pRoomMenu->showOutfitDetailsScroll(outfitId, true);
}

void RoomBase::onSkinEntryClicked(RoomScrollItem* entry)
{
    playButtonEffect();
    // followOutfit notices the new skin in the next update and refreshes the lists, without an
    // undo record.
    m_pRoomModel->setSkin(entry->itemId());
}

// --- buttons ---

void RoomBase::onClearButtonClicked()
{
    playButtonEffect();
    m_pRoomModel->resetToDefault();
    // Called here instead of waiting for update, which would pass false while a list for trying is
    // open. So clearing can be undone there too.
    followOutfit(true);
}

void RoomBase::onMemoryEntryClicked(const std::string&) { playButtonEffect(); }

void RoomBase::onPrevButtonClicked()
{
    playButtonEffect();
    m_pRoomModel->prevDressRecord();
    // A record may hold clothes that the player no longer has. If so, they come off and arriveIn
    // has the records started anew.
    takeOffWhatIsGone();
    // Marks the outfit as shown already. Otherwise the next update would take the step back for a
    // new change and save it as one.
    refreshOutfit();
}

void RoomBase::onNextButtonClicked()
{
    playButtonEffect();
    m_pRoomModel->nextDressRecord();
    takeOffWhatIsGone();
    // As with a step back, keeps update from recording the step as a new change.
    refreshOutfit();
}

void RoomBase::onBackgroundClick(QzTouchEvent& event)
{
    // While a background is offered, a tap beside the offer closes it and the menu keeps its
    // place.
    if (m_pBuyBgLayer) {
        // The second tap of two that opened it isn't meant.
        if (m_pBuyBgLayer->containsTouchLocation(event.touch) || !QzUtils::canClick("click_bg_entry", 500)) return;
        playButtonEffect();
        hideBuyBgEntryLayer();
        return;
    }
    if (!m_pRoomMenu->isTouchInEnableRect(event.touch)) m_pRoomMenu->stepBack();
}
