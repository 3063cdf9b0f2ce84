#pragma once

#include <cstdint>
#include <set>
#include <vector>

namespace outside {

struct Call;
struct Player;

// What the clothes store and the album remember of a player.
struct StoreRecord {
    static constexpr auto word = "store";

    std::vector<int> offers; // of the mystery shop
    int64_t offersUntil = 0;
    int filmsWatched = 0; // for new offers, today
    std::set<int> rewardedOutfits;

    static void members(auto& record, auto member)
    {
        member("offers", record.offers), member("offersUntil", record.offersUntil);
        member("filmsWatched", record.filmsWatched), member("rewardedOutfits", record.rewardedOutfits);
    }
};

int mysteryFilmsLeft(const Player& player);

// --- for all shops ---

// Whether the player may own so many more of it.
bool hasRoomFor(const Player& player, int item, int count);
struct BillLine {
    int item = 0, pieces = 0;
    int currency = 0;
    int64_t price = 0; // of all its pieces
};
// Takes the money, gives the pieces and names the sums in this member of the reply. False, and nothing changes hands,
// when the bill is empty, the sender can't pay all of it or has no room for a piece.
bool settle(Call& call, const std::vector<BillLine>& bill, const char* costsMember = "costs");

} // namespace outside
