/*
 * Groups the pieces of a dyeing event into outfits, tells which of them are unlocked, and sells
 * them for diamonds. Grouping reads the whole table at each call and hands out pointers to its
 * rows. Whether a piece is unlocked is decided by the studio rules, which are given wasEverOwned
 * to ask about items.
 */
#include "events/draws/DyeingEvent.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "config/StudioRules.h"
#include "config/tables/Events.h"
#include "config/tables/Studios.h"
#include "events/ActivityModel.h"
#include "events/draws/DrawPieces.h"

namespace dyeing_event {

std::vector<ActivityOutfitData> outfitsOf(int activityId)
{
    std::vector<ActivityOutfitData> outfits;
    for (const DyeingActivity& row : DyeingActivity::all()) {
        if (row.activityId != activityId) continue;
        auto outfit = std::ranges::find(outfits, row.Outfit, &ActivityOutfitData::id);
        // The first row of an outfit creates it and gives it its name. The insertion returns the
        // new entry, so the next line works for a new outfit and a known one alike.
        if (outfit == outfits.end()) outfit = outfits.insert(outfit, {.id = row.Outfit, .name = row.name});
        outfit->rows.push_back(&row);
    }
    std::ranges::sort(outfits, {}, &ActivityOutfitData::id);
    // Stable, so pieces with the same place in the chain keep the order of the table.
    for (ActivityOutfitData& outfit : outfits) std::ranges::stable_sort(outfit.rows, {}, &DyeingActivity::unlockSeq);
    return outfits;
}

int itemOf(const DyeingActivity& piece, int colour)
{
    // The run starts with colour 1, so colour 3 is its entry 2.
    return colour == 0 ? piece.id() : piece.colourRun().at(static_cast<std::size_t>(colour - 1));
}

bool wasEverOwned(int itemId)
{
    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    return item && item->isActivated;
}

bool isUnlocked(const DyeingActivity& piece) { return studio_rules::isUnlocked(piece, wasEverOwned); }

void offerPiece(PBase* scene, const DyeingActivity& piece)
{
    // The event is checked before the price, so that nobody is offered diamonds for an event that
    // is over.
    if (!isStillOpen(scene, ActivityTemplate::get(piece.activityId))) return;
    if (!affordOrShowShortage(scene, ItemId::Diamonds, piece.Price)) return;
    PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(scene, piece.id(), 1, ItemId::Diamonds, piece.Price);
    if (!popup) return;
    // The request goes out only from this button. Both ids are copied, since the tap comes after
    // this function has returned.
    popup->setButtonEvent(2, [event = piece.activityId, item = piece.id()](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        ActivityModel::sendBuyItemByLimitDyeing(event, item, 0);
    });
    popup->show(scene);
}

} // namespace dyeing_event
