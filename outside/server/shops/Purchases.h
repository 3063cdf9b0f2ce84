#pragma once

#include "outside/server/Player.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace outside {

struct Call;

// What a player has bought, and what waits for her.
struct Purchases {
    static constexpr auto word = "purchases";

    // A package that she is about to pay in the platform store.
    struct Prepared {
        int package = 0, type = 0;
        std::string indexs;
        bool isGiven = false;

        static void members(auto& prepared, auto member)
        {
            member("package", prepared.package), member("type", prepared.type), member("indexs", prepared.indexs);
            member("given", prepared.isGiven);
        }
    };
    // All that she was about to pay with one product.
    struct Payments {
        Prepared last;
        std::vector<Prepared> before; // those that no order has come for yet, oldest first

        static void members(auto& payments, auto member)
        {
            Prepared::members(payments.last, member);
            member("before", payments.before);
        }
    };
    struct TimedGift {
        int64_t from = 0;
        bool claimed = false;

        static void members(auto& gift, auto member) { member("from", gift.from), member("claimed", gift.claimed); }
    };

    bool hasPaid = false; // with real money
    std::map<int, Uses> packages;
    std::map<int, int64_t> cards;             // when the monthly cards end, by their packages
    std::map<std::string, Payments> prepared; // by product
    std::map<int, TimedGift> gifts;

    bool isCardRunning(int package, int64_t now) const { return cards.contains(package) && cards.at(package) >= now; }

    static void members(auto& purchases, auto member)
    {
        member("hasPaid", purchases.hasPaid), member("packages", purchases.packages), member("cards", purchases.cards);
        member("prepared", purchases.prepared), member("gifts", purchases.gifts);
    }
};

// An order of the platform store whose goods have been given. It is kept for good.
struct HonouredOrder {
    static constexpr auto word = "orders";
    using Key = std::string;

    int player = 0, goods = 0;
    int64_t time = 0;

    static void members(auto& order, auto member)
    {
        member("player", order.player), member("goods", order.goods), member("time", order.time);
    }
};

// The first clear of a level hands out its timed gifts; the reply names them.
void handOutTimedGifts(Call& call, int level);
// What is kept aside for players who come back can be bought once for each return.
void renewRecallOffers(Player& player);
// It makes nothing cheaper any more.
bool isLapsedCoupon(int item, int64_t now);

} // namespace outside
