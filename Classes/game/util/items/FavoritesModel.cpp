/*
 * Asks the server to add or remove a favourite and changes the item's own flag when the answer
 * says that it worked. toggle picks the direction from the present flag and checks the limit
 * before adding, so until the answer comes a second call still sees the old flag.
 */
#include "Classes/game/util/items/FavoritesModel.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "engine/core/Events.h"

namespace {

void send(const char* path, int itemId, bool favorite)
{
    NetworkDataHelper::sendMessage(
        path, {{"item_id", itemId}}, alsoLate([itemId, favorite](int code, const engine::Json*) {
            // Any code but 0 leaves the flag alone and shows a message.
            if (code != 0)
                return engine::Events::get().dispatch("EVENT_SHOW_TEXTTIPS",
                                                      TextHelper::translateEntryById(texts::DidNotWork));
            // Looked up by id when the answer comes, so no pointer to the item has to outlive the
            // request.
            if (ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId)) item->isFavorite = favorite;
            engine::Events::get().dispatch("EVENT_FASVORITES_REFRESH", itemId);
        }),
        {.addUserCode = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true});
}

} // namespace

void FavoritesModel::addToFavoritesReq(int itemId) { send("/addwearitemtobookmark", itemId, true); }
void FavoritesModel::removeFromFavoritesReq(int itemId) { send("/deletewearitemtobookmark", itemId, false); }

bool FavoritesModel::toggle(const ItemBase& item)
{
    constexpr int FavoriteLimit = 1001;
    const auto count = std::ssize(ItemDataManager::getInstance()->getDressByFavoritesAndFilter({}, false));
    // The limit holds back adding, not removing: with a limit of 100, the 100th favourite is sent
    // and the 101st refused.
    if (!item.isFavorite && count >= ParaConfigTemplate::get(FavoriteLimit).para) return false;
    if (item.isFavorite)
        removeFromFavoritesReq(item.id);
    else
        addToFavoritesReq(item.id);
    // True means that a request was sent, not that the server accepted it.
    return true;
}
