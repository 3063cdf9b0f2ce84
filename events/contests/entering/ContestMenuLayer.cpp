/*
 * Gives the clothes lists of a dressing room contest-aware entries, and lays one shared purchase
 * layer over an entry that isn't unworn. Filling a list sets the entries' marks first, because
 * showing the layer reads them to decide whether it is needed. The layer's confirm button hands
 * the item id to a callback from outside, and markUnworn later takes the layer off and changes the
 * mark.
 */
#include "events/contests/entering/ContestMenuLayer.h"

#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/ItemBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "events/ActivityModel.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

ContestDressScrollItem* entryOf(const RoomScrollLayer* list, int itemId)
{
    return list ? dynamic_cast<ContestDressScrollItem*>(list->getRoomItemByItemId(itemId)) : nullptr;
}

} // namespace

bool ContestMenuLayer::init(RoomBase* room, int contestId, bool inCompetition)
{
    contestId_ = contestId;
    inCompetition_ = inCompetition;
    // Made before the base class is set up. The methods below use this layer without a null check,
    // so init fails if it can't be created.
    unwornLayer_ = engine::create<ContestUnwornLayer>(room->getRoomLayout()->getSubLayer("unworn_layer"));
    return unwornLayer_ && RoomMenuLayer::init(room);
}

RoomScrollItem* ContestMenuLayer::createClothesEntry(QzLayer* view) const
{
    return engine::create<ContestDressScrollItem>(view);
}

void ContestMenuLayer::onListFilled(RoomScrollLayer* list)
{
    using enum ContestDressScrollItem::EventMark;
    const ContestData& contests = GameManager::getInstance()->contestData;
    for (RoomScrollItem* any : list->entries()) {
        auto* entry = dynamic_cast<ContestDressScrollItem*>(any);
        // Ends the whole pass, not just this entry: a list with entries of another type gets no
        // layer.
        if (!entry) return;
        entry->setUnworn(!contests.dressIsUsedInContest(entry->itemId(), contestId_), false);
        if (inCompetition_ && entry->getItemBase()->reward > 0)
            entry->setEventMark(ActivityModel::getInstance()->isUsedDress(entry->itemId()) ? HasPaid : Pays);
    }
    if (!list->entries().empty()) showUnwornLayer(list->entries().front()->itemId());
}

void ContestMenuLayer::showUnwornLayer(int itemId)
{
    // One layer serves the whole list, so it leaves its old entry first. A piece that is unworn or
    // not in the present list therefore ends with no layer.
    hideUnwornLayer();
    ContestDressScrollItem* entry = entryOf(getCurViewRoomScrollLayer(), itemId);
    if (!entry || entry->isUnworn()) return;
    unwornLayer_->setPrice(0, entry->getItemBase()->price);
    unwornLayer_->initState();
    unwornLayer_->layOver(entry);
}

void ContestMenuLayer::hideUnwornLayer() { unwornLayer_->removeFromParent(); }

void ContestMenuLayer::setBuyUnwornBtnCallBack(std::function<void(int)> onConfirm)
{
    unwornLayer_->setComfirmBtnEvent([onConfirm = std::move(onConfirm)](RoomScrollItem* entry) {
        playButtonEffect();
        if (entry) onConfirm(entry->itemId());
    });
}

void ContestMenuLayer::markUnworn(int itemId)
{
    hideUnwornLayer();
    if (ContestDressScrollItem* entry = entryOf(getCurViewRoomScrollLayer(), itemId)) entry->setUnworn(true, true);
}
