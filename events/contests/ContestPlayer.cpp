/*
 * Turns the JSON of one entrant into a ContestPlayer, copying the plain fields first and then
 * having NetworkDataHelper read the two outfits.
 */
#include "events/contests/ContestPlayer.h"

#include "Classes/game/util/net/NetworkDataHelper.h"
#include "engine/data/Json.h"

ContestPlayer parseContestPlayer(const engine::Json& entrant)
{
    ContestPlayer player{.code = entrant.getInt("code"),
                         .nick = entrant.getText("nick"),
                         .level = entrant.getInt("level"),
                         .ranking = entrant.getInt("ranking"),
                         .win = entrant.getInt("win"),
                         .lose = entrant.getInt("lose"),
                         .frameId = entrant.getInt("frame_id")};
    // The parser writes into a set that must exist already, so the outfits can't be part of the
    // initializer above.
    NetworkDataHelper::parseClothesSet(entrant.get("com_image"), player.comImage);
    NetworkDataHelper::parseClothesSet(entrant.get("image"), player.image);
    return player;
}
