#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {
class Node;
}

// What something costs, as it is written.
struct PriceTag {
    int currency =
        0; // the item whose icon stands before the amounts; 0 when they speak for themselves: "$4.99", "Free"
    std::string amount;
    std::optional<std::string> formerAmount; // crossed out
};

// A price in a layout or in a copied part of one, by the names of its nodes; all but the amount's may be missing.
//
// Icon and amount stand side by side around the middle of the amount's placeholder, however long the amount is. The
// former price does the same around its own placeholder; when both are on one line, it goes before the present price
// and the whole row stands around the middle. Icons keep the height that they have in the layout.
//
//     PriceRow().show(layoutJson, {ItemId::Diamonds, "60", "90"});
//     PriceRow{.icon = "price_icon", .amount = "price_label"}.show(entry, {ItemId::Gold, "900"});
struct PriceRow {
    std::string_view icon = "sale_price_icon", amount = "sale_price_new_label";
    std::string_view formerIcon = "sale_price_old_icon", formerAmount = "sale_price_old_label";
    std::string_view strike = "sale_price_old";

    // As often as the price changes.
    void show(const engine::Node* part, const PriceTag& price) const;
};
