#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace outside {

// The platform store's word that an order has been paid. The phone writes it and the game server reads it; they share
// the key in content/server/receipts.json, which the client doesn't have.
struct StoreReceipt {
    std::string product, order;
    std::string accountTag; // as the game gave it when it asked for the payment

    std::string text() const; // JSON
    std::string signature() const;
    // Both in one word, for the store that only hands out ids.
    std::string id() const;

    // None for what the store hasn't signed.
    static std::optional<StoreReceipt> check(const std::string& text, std::string_view signature);
    static std::optional<StoreReceipt> checkId(const std::string& id);
    static std::string accountTagOf(int playerCode);

    static void members(auto& receipt, auto member)
    {
        member("productId", receipt.product), member("orderId", receipt.order), member("account", receipt.accountTag);
    }
};

} // namespace outside
