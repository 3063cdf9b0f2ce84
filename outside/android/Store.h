#pragma once

#include "outside/Receipts.h"

#include <string>
#include <vector>

namespace outside {

// The store application: who buys there has paid. A purchase stays open until the game has finished it, also over a
// restart, since it is kept in a file.
class Store {
public:
    struct Purchase : StoreReceipt {
        bool finished = false;

        static void members(auto& purchase, auto member)
        {
            member("product", purchase.product), member("order", purchase.order), member("tag", purchase.accountTag);
            member("finished", purchase.finished);
        }
    };

    explicit Store(std::string file);

    const std::vector<Purchase>& purchases() const { return purchases_; }
    const Purchase& buy(const std::string& product, const std::string& accountTag);
    // By its id, or by that of its receipt.
    void finish(const std::string& order);

    // Tells the game the prices of these products, joined by "||". It knows them from the product list in the package.
    static void writePrices(const std::string& products);

private:
    void save() const;

    std::string file_;
    std::vector<Purchase> purchases_;
};

} // namespace outside
