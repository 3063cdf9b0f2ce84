#pragma once

// A scene that wants to hear of purchases that end while it is on stage.
class IapPurchaseListener {
public:
    // A result of 0 is a success; the id is that of an offer or of a package, of which so many were bought at once.
    virtual void onBuyedGiftPackageEnd(int result, int goodsId, int count) = 0;

protected:
    ~IapPurchaseListener() = default;
};
