#pragma once

#include <cstdint>

namespace outside {

// What a player has of the limited orders, and the one that she holds.
struct OrderBook {
    static constexpr auto word = "orders";
    int event = 0;
    int64_t day = 0; // that the counts belong to
    int freeToCome = 0, paidToCome = 0, exchanged = 0, bought = 0;
    // The one that she holds. Without a row there is none.
    int serial = 0, row = 0;
    bool isPaid = false;
    int64_t finish = 0; // 0 until it is started

    static void members(auto& book, auto member)
    {
        member("event", book.event), member("day", book.day), member("freeToCome", book.freeToCome);
        member("paidToCome", book.paidToCome), member("exchanged", book.exchanged), member("bought", book.bought);
        member("serial", book.serial), member("row", book.row), member("isPaid", book.isPaid);
        member("finish", book.finish);
    }
};

} // namespace outside
