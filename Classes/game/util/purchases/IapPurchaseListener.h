#pragma once

// A scene that wants to hear of purchases that end while it is on stage.
class IapPurchaseListener {
public:
    // A result of 0 is a success; the id is that of an offer or of a package.
    virtual void onBuyedGiftPackageEnd(int result, int goodsId) = 0;

protected:
    ~IapPurchaseListener() = default;
};
