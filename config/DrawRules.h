#pragma once

#include "config/ItemCount.h"

#include <functional>
#include <vector>

struct LatticeTemplat;

// What client and server must agree on before a draw, since the request names no payment.
namespace draw_rules {

constexpr int Tenfold = 10;
constexpr int LimitedPool = 4; // only the limited lottery draws from it

// By the numbers of the reply's "ctype" and of DrawTypeTemplate's `type`.
enum class PaidWith { Nothing = 0, Gold = 1, Diamonds = 2, Cards = 3 };

struct Payment {
    PaidWith kind = PaidWith::Nothing;
    ItemCount price{};
    int formerPrice = 0; // above 0 while the price is reduced
};

// An open event names the pool, and the pool has a collection for it.
bool isRateUp(int pool, const std::function<bool(int event)>& isOpen);

struct Means {
    int freeDraws = 0, cards = 0;
    bool isRateUp = false;
};
// A free draw (never for ten), else cards, else the price, which she may not have.
Payment paymentOf(int pool, bool tenfold, const Means& means);
// 0 for a free draw.
int itemOf(PaidWith kind, int pool);

// Of so many boxes bought in a row, one holds a piece that the player lacks. The number is the box's `dropId1Para`.
constexpr int boxesToGuarantee(int number) { return number + 2; }
constexpr int MostBoxesAtOnce = 999; // in one purchase

// What must be won on a lucky board before the next one opens.
std::vector<int> goalsOf(const LatticeTemplat& board);

} // namespace draw_rules
