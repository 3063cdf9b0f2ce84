#pragma once

#include <string>
#include <vector>

// The wire to the platform store: actions go there, and paid purchases come back through one entry point for each
// store, on whatever thread the phone likes.
class IapCallbackHandler {
public:
    enum Action : int { Buy = 400001, Finish = 400002, FetchPrices = 400003, Restore = 400004 };

    // Buy takes a product's key and Finish an order's id; what else the store needs is added here.
    static void iap_call_action_void(Action action, const std::string& text);
    // On the main thread. False for a code that isn't the result of a purchase.
    static bool iap_android_callback(int code, const std::string& text);

    // The store writes this into its receipt: so the game server knows whose purchase it is.
    static std::string hashUserCode(int userCode);
    // At every "|||"; empty fields count.
    static std::vector<std::string> splitIapParams(const std::string& text);
};
