#pragma once

#include <cstddef>
#include <vector>

// The pieces that the player is about to give for a draw from a chest. Her last copy of a piece is never among them.
class ExchangeSlots {
public:
    // What she has more than once with so many stars; what she is least likely to miss comes first.
    static std::vector<int> getItemListByStar(int star);

    // From the first slot on, without gaps.
    const std::vector<int>& pieces() const { return pieces_; }
    bool isFull() const;
    // How many more copies may go into slots.
    int getCurUseCount(int itemId) const;

    // False when no slot is free or no copy is spare.
    bool add(int itemId);
    // As many as fit, in this order.
    void fillFrom(const std::vector<int>& itemIds);
    // Those behind it move up.
    void remove(std::size_t slot);
    void clear() { pieces_.clear(); }
    // These have been given; others that she has chosen since stay.
    void takeOut(const std::vector<int>& given);

private:
    std::vector<int> pieces_;
};
