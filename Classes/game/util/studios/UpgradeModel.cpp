/*
 * Reads upgrade chains from the config table, in which each row names the item that it turns into,
 * and sends the upgrade request. The studio's lists are filtered by tab and start time and ranked
 * by ownership. getAffordableCount() and getRoom() give two separate limits for one upgrade, by
 * cost and by space for the result; sendDressUpgrade() checks neither, so its caller has to.
 */
#include "Classes/game/util/studios/UpgradeModel.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"

#include <algorithm>
#include <limits>
#include <tuple>

namespace {

bool isListed(const UpdateTemplate& row, int64_t now)
{
    // A StartTime of 1 is listed at once, a larger one after that moment has passed, and 0 or less
    // not at all.
    return row.StartTime == 1 || (row.StartTime > 1 && TextHelper::configTimeToUTCTime(row.StartTime) < now);
}

SideDressType tabOf(const UpdateTemplate& row)
{
    // The event comes first: a piece with one stands in the event tab and not under its clothing
    // category.
    return row.event != 0 ? UpgradeModel::EventTab : DressTypeToSideDressType(ItemTypeToDressType(row.id() / 10000));
}

} // namespace

int UpgradeModel::getNextChainId(int itemId)
{
    const UpdateTemplate* row = UpdateTemplate::find(itemId);
    return row ? row->upid : 0;
}

int UpgradeModel::getPrevChainId(int itemId)
{
    // Rows point forwards only, so the way back is a search through the whole table for the first
    // row that leads to this item.
    const auto rows = UpdateTemplate::all();
    const auto row = std::ranges::find(rows, itemId, &UpdateTemplate::upid);
    return row == rows.end() ? 0 : row->id();
}

std::vector<int> UpgradeModel::getUpgradeChain(int itemId)
{
    std::vector<int> chain{itemId};
    // Stops at the end of the chain and at an id already in it, without which a ring in the table
    // would loop forever. From B in A, B, C the list grows from B to B, C and then to A, B, C.
    const auto goesOn = [&chain](int id) { return id != 0 && std::ranges::count(chain, id) == 0; };
    for (int id = getNextChainId(itemId); goesOn(id); id = getNextChainId(id)) chain.push_back(id);
    for (int id = getPrevChainId(itemId); goesOn(id); id = getPrevChainId(id)) chain.insert(chain.begin(), id);
    return chain;
}

SideDressType UpgradeModel::getTab(int itemId) { return tabOf(UpdateTemplate::get(itemId)); }

std::vector<int> UpgradeModel::getItemBySideType(SideDressType tab)
{
    const int64_t now = ScheduleManager::getServerTime();
    std::vector<std::tuple<bool, int, int, int>> ranked;
    for (const UpdateTemplate& row : UpdateTemplate::all()) {
        if (tabOf(row) != tab || !isListed(row, now)) continue;
        if (const DressItem* piece = ItemDataManager::getInstance()->getDressById(row.id()))
            ranked.emplace_back(piece->count > 0, row.event, row.arrange, piece->id);
    }
    // Descending in every part: owned pieces first, then the higher event, arrange and id.
    std::ranges::sort(ranked, std::greater());
    std::vector<int> ids;
    for (const auto& [isOwned, event, arrange, id] : ranked) ids.push_back(id);
    return ids;
}

int UpgradeModel::getAffordableCount(int itemId)
{
    const UpdateTemplate* row = UpdateTemplate::find(itemId);
    if (!row) return 0;
    // The scarcest item decides: 7 owned at 2 each allow 3, 6 owned at 3 each allow 2, so the
    // answer is 2. A row without any positive cost gives the largest int, which a caller must
    // limit by other means.
    int most = std::numeric_limits<int>::max();
    for (const auto& [item, count] : studio_rules::costsOf(*row))
        if (count > 0) most = std::min(most, owned(item) / count);
    return most;
}

int UpgradeModel::getRoom(int itemId)
{
    const ItemBase* result = ItemDataManager::getInstance()->getItemById(getNextChainId(itemId));
    // Counts the space for the piece that comes out, not for the one put in; 0 when there is no
    // such piece.
    return result ? result->maxCount - result->count : 0;
}

void UpgradeModel::sendDressUpgrade(int itemId, int count)
{
    constexpr int SpentOnUpgrade = 1003;
    // Rewards and costs are both taken from the reply, under the two keys given, and not worked
    // out from the table.
    makeDeal({.send = countsOnce("/dressUpgrade", {{"item_id", itemId}, {"num", count}}),
              .error = GameErrorCode::DressUpgrade,
              .rewardsKey = "reward",
              .costsKey = "consume",
              .source = BrightmereSource::DressUpgrade,
              .destination = SpentOnUpgrade,
              .report = announcing("EVENT_DRESSUPGRADE")});
}
