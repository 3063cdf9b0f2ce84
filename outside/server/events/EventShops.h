#pragma once

#include "outside/server/Player.h"

#include <cstdint>
#include <map>

struct PackageTemplate;

// The timed events that sell by requests of their own: shop, recycle shop and bargain.
namespace outside {

struct Call;

// What they remember of a player, by event.
struct EventShopping {
    static constexpr auto word = "eventShopping";

    // Her offers in a recycle shop.
    struct Shelf {
        struct Offer {
            int percent = 100; // of the table's price
            int bought = 0;
            static void members(auto& offer, auto member)
            {
                member("percent", offer.percent), member("bought", offer.bought);
            }
        };
        std::map<int, Offer> offers; // by item
        int64_t until = 0;
        int wish = 0; // an outfit

        static void members(auto& shelf, auto member)
        {
            member("offers", shelf.offers), member("until", shelf.until), member("wish", shelf.wish);
        }
    };

    std::map<int, std::map<int, int>> bought; // how often each good of a shop
    std::map<int, Shelf> shelves;
    std::map<int, std::map<int, int>> paidIn; // tokens, by the rows of DiscountTemplate

    static void members(auto& shopping, auto member)
    {
        member("bought", shopping.bought), member("shelves", shopping.shelves), member("paidIn", shopping.paidIn);
    }
};

// What all players have paid into the outfits of a bargain. Its row is that of its event.
struct Bargain {
    static constexpr auto word = "bargainTotals";
    std::map<int, int> totals; // by the rows of DiscountTemplate

    static void members(auto& bargain, auto member) { member("totals", bargain.totals); }
};

// "/buy", when it names an event.
int buyInEventShop(Call& call);
// The table's price, unless the bargain that began last has lowered it.
int priceOfPackage(const Call& call, const PackageTemplate& package);
// Until when a player who has come back is offered packages of her own; 0 when she never was away for long.
int64_t endOfRecallOffers(const Player& player);

} // namespace outside
