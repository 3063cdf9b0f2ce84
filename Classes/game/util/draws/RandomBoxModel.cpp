/*
 * Lists the boxes that the player owns and asks the server to open some of them. The questions
 * about boxes all go through getOwnedBoxItems, which builds a new map from the catalogue on each
 * call, so the answers follow the catalogue's counts. Opening is a deal whose results reach the
 * screens as events.
 */
#include "Classes/game/util/draws/RandomBoxModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"

namespace RandomBoxModel {

using engine::Events;

std::map<int, int> getOwnedBoxItems()
{
    std::map<int, int> owned;
    // Boxes with a count of 0 are left out, and haveBoxItems and haveBoxItemById rely on that:
    // being in the map means being owned.
    for (const BoxItem* box : ItemDataManager::getInstance()->getBoxItemBases())
        if (box->count > 0) owned[box->id] = box->count;
    return owned;
}

int getOwnedBoxItemTotal()
{
    int total = 0;
    for (const auto& [id, count] : getOwnedBoxItems()) total += count;
    return total;
}

bool haveBoxItems() { return !getOwnedBoxItems().empty(); }
bool haveBoxItemById(int boxId) { return getOwnedBoxItems().contains(boxId); }

void openOwnedBoxItemsReq(int boxId, int count)
{
    constexpr BrightmereSource OpenedBox{12007};
    const auto refused = [](int, const engine::Json*) {
        Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById(texts::DidNotWork));
        return true;
    };
    // In its dialog, which shows them itself.
    const auto showRewards = [](const Receipt& receipt) {
        Events::get().dispatch("EVENT_RANDOM_BOX_SHOW_REWARDS", receipt.rewards);
    };
    // The request and the price name the same box and count, and have to stay in step.
    makeDeal({.send = countsOnce("/opentreasurebox", {{"item_id", boxId}, {"num", count}}, {.addStamina = true}),
              .price = {{boxId, count}},
              .onRefused = refused,
              .source = OpenedBox,
              .report = announcing("EVENT_RANDOM_BOX_REFRESH", boxId),
              .onGranted = showRewards,
              .show = Deal::Show::ByScreen});
}

} // namespace RandomBoxModel
