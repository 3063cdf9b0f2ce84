/*
 * Works out the drawing order of a piece of clothing from its item id, its adjustment number and
 * whether the main or the second piece is meant. The id picks a row of the table, the piece picks
 * one of the row's two layers, and the adjustment may replace that layer's usual order. The
 * default bottom gets a special order at the end. The table is built on the first call and doesn't
 * change afterwards.
 */
#include "Classes/game/util/items/ItemKinds.h"

#include <array>
#include <vector>

namespace {

struct Layer {
    int usual;
    std::vector<std::pair<int, int>> adjusted; // by adjustment

    // A number that the layer doesn't list gives the usual order: for the main piece of a dress,
    // 11 gives 2570 and 0 gives 2800.
    int at(int adjustment) const
    {
        for (const auto& [number, order] : adjusted)
            if (number == adjustment) return order;
        return usual;
    }
};

struct Slot {
    Layer main, second;
};

// From hair on. Pieces of socks, tattoos, makeup and face lie together; most second pieces are behind the body.
const std::array<Slot, 29>& slots()
{
    // Where both pieces share a layer, one adjustment moves both. In the other rows a number moves
    // one piece at most: 11 lowers a dress's main piece and leaves its second at 1500.
    static const Layer sockDecoration{2500, {{10, 2650}}}, tattoo{2300, {{16, 3550}}}, makeup{3500, {{13, 3850}}},
        face{4200, {{7, 3750}, {12, 4070}}}, behindDress{1500, {{17, 450}, {18, 850}}};
    // Rows are found by position, so they must follow the numbers of DressType from Hair on
    // without a gap; a row in the wrong place shifts all that come after it.
    static const std::array<Slot, 29> all{{
        {{3800, {}}, {900, {}}},                                  // hair
        {{2800, {{11, 2570}, {14, 3110}}}, behindDress},          // dress
        {{2800, {{1, 2650}, {14, 3110}}}, behindDress},           // top
        {{2700, {{2, 2550}, {4, 2850}}}, {1400, {}}},             // bottom
        {{3300, {}}, {1200, {{20, 2150}}}},                       // coat
        {{2400, {}}, {2400, {}}},                                 // socks
        {sockDecoration, sockDecoration},                         //
        {{2600, {}}, {1600, {}}},                                 // shoes
        {{4000, {{6, 4650}}}, {700, {}}},                         // head
        {{3900, {}}, {800, {}}},                                  // ear
        {{3200, {{23, 4050}, {26, 2750}}}, {750, {}}},            // necklace
        {{3700, {{24, 3250}}}, {1100, {}}},                       // shoulder
        {{2900, {{9, 3350}}}, {1300, {}}},                        // waist
        {{3000, {{3, 2750}, {5, 3850}}}, {2100, {}}},             // wrist
        {{3100, {}}, {2150, {}}},                                 // bracelet
        {{3400, {}}, {1000, {}}},                                 // bag
        {{2200, {{8, 2950}, {22, 3050}, {27, 3450}}}, {600, {}}}, // hand
        {{4100, {{28, 3950}}}, {3600, {}}},                       // glasses
        {{4700, {{15, 2950}}}, {100, {{21, 210}}}},               // effect
        {tattoo, tattoo},                                         //
        {makeup, makeup},                                         //
        {face, face},                                             //
        {{4600, {}}, {300, {{25, 450}}}},                         // set: head
        {{4500, {}}, {400, {}}},                                  // shoulder
        {{4310, {}}, {200, {}}},                                  // foot
        {{4300, {}}, {500, {}}},                                  // wings
        {{4250, {}}, {550, {}}},                                  // tail
        {{4320, {}}, {230, {}}},                                  // front left
        {{4370, {}}, {130, {{19, 250}}}},                         // front right
    }};
    return all;
}

constexpr int DefaultBottom = 340000, DefaultBottomOrder = 2350;

} // namespace

int GetDressItemZOrder(int itemId, bool secondPiece, int adjustment)
{
    // Has to come before the lookup, as other ids would give an index outside the table.
    if (!isDressItem(itemId)) return 0;
    // The id without its last four digits is the slot: 340000 gives 34, which is row 3, the
    // bottom, counted from hair at 31.
    const Slot& slot = slots()[static_cast<std::size_t>(itemId / 10000 - static_cast<int>(DressType::Hair))];
    const int order = (secondPiece ? slot.second : slot.main).at(adjustment);
    // The special order applies while the main piece has its usual place: the default bottom then
    // gets 2350 instead of 2700, which puts it below socks at 2400 and shoes at 2600. With
    // adjustment 2 it keeps 2550.
    const bool usual = !secondPiece && order == slot.main.usual;
    return itemId == DefaultBottom && usual ? DefaultBottomOrder : order;
}
