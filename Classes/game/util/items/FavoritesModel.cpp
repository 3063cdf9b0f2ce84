#include "Classes/game/util/items/FavoritesModel.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"

namespace {

void send(const char* path, int itemId, bool favorite)
{
    NetworkDataHelper::sendMessage(
        path, {{"item_id", itemId}},
        [itemId, favorite](int code, const engine::Json*) {
            if (code != 0)
                return engine::Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("400002"));
            if (ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId)) item->isFavorite = favorite;
            engine::Events::get().dispatch("EVENT_FASVORITES_REFRESH", itemId);
        },
        {.addUserCode = true, .addToken = true, .addTransactionId = true, .showCoverLayer = true});
}

} // namespace

void FavoritesModel::addToFavoritesReq(int itemId) { send("/addwearitemtobookmark", itemId, true); }
void FavoritesModel::removeFromFavoritesReq(int itemId) { send("/deletewearitemtobookmark", itemId, false); }
